/*
 * Enters renderers with the WorldRenderer while they are enabled, and works out where each kind
 * stands and what it hands to a DrawList. Plain meshes give their mesh with the object's matrix;
 * skinned ones first build a matrix for each bone with Pose, which drawing, bounds and baking
 * share. Boxes that cost something to measure are kept with the mesh and version they came from,
 * and are measured again when either differs. The free functions at the end measure renderers from
 * outside.
 */
#include "Engine/Render/Renderer.h"

#include <algorithm>

#include "Engine/Render/DrawList.h"
#include "Engine/Render/WorldRenderer.h"

namespace Tornik
{
void Renderer::Enabled()
{
    WorldRenderer::Get().Add(*this);
}
void Renderer::Disabled()
{
    WorldRenderer::Get().Remove(*this);
}
bool Renderer::WasVisible() const
{
    // Seen in the current picture or the one before. The initial -2 keeps a renderer that was
    // never seen invisible even at picture 0, where the limit is -1.
    return _seenInFrame >= WorldRenderer::Get().Picture() - 1;
}

MeshRenderer::MeshRenderer(MeshPtr mesh, MaterialPtr material) : Mesh(std::move(mesh))
{
    SetMaterial(std::move(material));
}

Bounds MeshRenderer::WorldBounds() const
{
    const std::uint32_t stamp = Owner().Stamp();
    if (!Mesh)
        return {Owner().Position(), Owner().Position()};
    // The pointer tells a swapped mesh, the version an edited one and the stamp a change of the
    // object. An edit that leaves the version as it was would go on showing the old box.
    if (_boundsOf != Mesh.get() || _boundsVersion != Mesh->Version() || _boundsStamp != stamp)
    {
        // The mesh's box is carried over, not its vertices, so for a turned object this can be
        // larger than what TightBounds finds.
        _bounds = Owner().LocalToWorld().Around(Mesh->GetBounds());
        _boundsOf = Mesh.get();
        _boundsVersion = Mesh->Version();
        _boundsStamp = stamp;
    }
    return _bounds;
}

void MeshRenderer::Draw(DrawList& list)
{
    // A merged one is skipped only here; its bounds can still be asked for.
    if (Mesh && !IsMerged)
        list.Add(*this, *Mesh, Owner().LocalToWorld());
}

SkinnedRenderer::SkinnedRenderer(MeshPtr mesh, MaterialPtr material, std::vector<Ref<Object>> bones)
    : Mesh(std::move(mesh)), Bones(std::move(bones))
{
    SetMaterial(std::move(material));
}

// Needs a mesh; the callers check for one first. Each matrix takes a vertex from the mesh to the
// bone by the bind pose, then to the world by where the bone is now.
void SkinnedRenderer::Pose(std::vector<Matrix>& matrices) const
{
    const auto& binds = Mesh->Data().BindPoses;
    matrices.resize(std::min<std::size_t>(binds.size(), MostBones));
    for (std::size_t i = 0; i < matrices.size(); ++i)
    {
        // A bone that is missing from the list or no longer exists is replaced by the object
        // itself, so its vertices still go along with the object.
        const Object* bone = i < Bones.size() ? Bones[i].Get() : nullptr;
        matrices[i] = (bone ? bone->LocalToWorld() : Owner().LocalToWorld()) * binds[i];
    }
}

void SkinnedRenderer::Draw(DrawList& list)
{
    if (!Mesh)
        return;
    // One buffer for all skinned renderers, to save allocating at each drawing. It holds a pose
    // only until the next Draw, and drawing must stay on one thread at a time.
    static std::vector<Matrix> pose;
    Pose(pose);
    // The pose leads to the world already, so the object's matrix is left out.
    list.Add(*this, *Mesh, {}, pose);
}

Bounds SkinnedRenderer::WorldBounds() const
{
    if (!Mesh || Mesh->Data().BindPoses.empty())
        return {Owner().Position(), Owner().Position()};
    if (_boxesOf != Mesh.get() || _boxesVersion != Mesh->Version())
        MeasureBones();
    static std::vector<Matrix> pose;
    Pose(pose);
    Bounds bounds;
    bool isFirst = true;
    for (std::size_t i = 0; i < pose.size(); ++i)
    {
        // No vertex follows this bone: its box is still reversed, as MeasureBones set it up, and
        // would spoil the sum.
        if (_boxes[i].Max.X < _boxes[i].Min.X)
            continue;
        const Bounds box = pose[i].Around(_boxes[i]);
        if (std::exchange(isFirst, false))
            bounds = box;
        bounds.Include(box.Min);
        bounds.Include(box.Max);
    }
    return bounds;
}

// A vertex stays between where its bones would carry it, so the boxes around each bone's own vertices hold them all.
void SkinnedRenderer::MeasureBones() const
{
    const MeshData& data = Mesh->Data();
    constexpr float most = 3.4e38f;
    // Starting reversed, with Max below Min, lets the first vertex set both corners. A bone
    // without vertices stays that way, which WorldBounds looks for.
    _boxes.assign(data.BindPoses.size(), {{most, most, most}, {-most, -most, -most}});
    // A vertex counts fully for each bone that pulls at it: with weights 0.7 and 0.3 it enlarges
    // two boxes.
    for (std::size_t i = 0; i < data.Bones.size(); ++i)
        for (std::size_t k = 0; k < 4; ++k)
            if (data.Bones[i].Weights[k] > 0 && data.Bones[i].Bones[k] < _boxes.size())
                _boxes[data.Bones[i].Bones[k]].Include(data.Positions[i]);
    _boxesOf = Mesh.get();
    _boxesVersion = Mesh->Version();
}

void SkinnedRenderer::BakePose(MeshData& into) const
{
    if (!Mesh)
    {
        into = {};
        return;
    }
    std::vector<Matrix> pose;
    Pose(pose);
    // The scale is left at 1 in what gets undone, so it stays in the vertices: at scale 2, a point
    // 1 m from the origin is baked at 2 m.
    const Matrix toObject = Matrix::FromParts(Owner().Position(), Owner().Rotation(), Vec3::One()).Inverse();
    for (Matrix& matrix : pose)
        matrix = toObject * matrix;
    into = Mesh->Data();
    for (std::size_t i = 0; i < into.Positions.size(); ++i)
    {
        // All zeros rather than the identity, since the weighted bone matrices are summed into it.
        // The weights should add up to 1, or the vertex would shrink towards the origin.
        Matrix blend{{}};
        for (std::size_t k = 0; k < 4; ++k)
            for (std::size_t m = 0; m < 16; ++m)
                blend.M[m] += pose[into.Bones[i].Bones[k]].M[m] * into.Bones[i].Weights[k];
        into.Positions[i] = blend.Point(into.Positions[i]);
        if (!into.Normals.empty())
            into.Normals[i] = Normalized(blend.Direction(into.Normals[i]));
        if (!into.Tangents.empty())
        {
            const Vec4 t = into.Tangents[i];
            const Vec3 turned = Normalized(blend.Direction({t.X, t.Y, t.Z}));
            // W isn't part of the direction, only the sign for the third axis, so it is kept
            // unturned.
            into.Tangents[i] = {turned.X, turned.Y, turned.Z, t.W};
        }
    }
    // The vertices are posed now; with its bones left in, the mesh could be posed a second time.
    into.Bones.clear();
    into.BindPoses.clear();
}

Bounds TightBounds(const Renderer& renderer)
{
    const auto* plain = dynamic_cast<const MeshRenderer*>(&renderer);
    // Other kinds, and meshes without vertices, fall back to their ordinary box.
    if (!plain || !plain->Mesh || plain->Mesh->Data().Positions.empty())
        return renderer.WorldBounds();
    const Matrix& place = renderer.Owner().LocalToWorld();
    const auto& positions = plain->Mesh->Data().Positions;
    const Vec3 first = place.Point(positions.front());
    Bounds bounds{first, first};
    // Goes through the whole mesh at each call and keeps nothing.
    for (const Vec3 position : positions)
        bounds.Include(place.Point(position));
    return bounds;
}

Bounds WorldBoundsOf(Object& object, Object::Which which)
{
    static std::vector<Renderer*> renderers;
    object.GetAllBelow(renderers, which);
    Bounds bounds;
    bool isEmpty = true;
    for (const Renderer* renderer : renderers)
    {
        // Skipped before isEmpty is touched, so an object with nothing but particles gets the box
        // of size 1.
        if (renderer->GetKind() == Renderer::Kind::Particles)
            continue;
        const Bounds one = renderer->WorldBounds();
        if (std::exchange(isEmpty, false))
            bounds = one;
        bounds.Include(one.Min);
        bounds.Include(one.Max);
    }
    const Vec3 half{0.5f, 0.5f, 0.5f};
    return isEmpty ? Bounds{object.Position() - half, object.Position() + half} : bounds;
}
}
