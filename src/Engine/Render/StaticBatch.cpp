#include "Engine/Render/StaticBatch.h"

#include <algorithm>
#include <array>
#include <limits>
#include <map>
#include <tuple>
#include <unordered_map>

#include "Engine/Scene/Loading.h"

namespace Tornik
{
namespace
{
// What is out of sight is left out: the nearer, the less of it one sees at a time.
struct Layer
{
    float Until;  // metres away from the viewer's side
    float Length; // of a piece, metres along x
};
constexpr std::array<Layer, 3> Layers = {{{14, 20}, {40, 40}, {std::numeric_limits<float>::max(), 80}}};

constexpr int ManyCopies = 6;
constexpr int SolidQueue = 2500;

bool StandsStill(const Object& object, const Object& root)
{
    for (const Object* above = &object; above && above != &root; above = above->Parent())
        if (above->ActsInFrames())
            return false;
    return true;
}

// The triangles of each stretch of that length.
std::map<int, std::vector<std::uint32_t>> Cut(const MeshData& data, const std::vector<std::uint32_t>& triangles,
                                              const Matrix& place, float length)
{
    std::map<int, std::vector<std::uint32_t>> parts;
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
    {
        const float x = place.Point(data.Positions[triangles[i]]).X;
        auto& part = parts[FloorToInt(x / length)];
        part.insert(part.end(), {triangles[i], triangles[i + 1], triangles[i + 2]});
    }
    return parts;
}

bool IsSolid(const MeshRenderer& renderer)
{
    return std::all_of(renderer.Materials.begin(), renderer.Materials.end(),
                       [](const MaterialPtr& material) { return material && material->Queue() <= SolidQueue; });
}
}

bool StaticBatch::Member::HasChanged() const
{
    return !Held || !Of->IsRunning() || Of->Owner().Stamp() != Stamp || Of->Mesh.get() != Shape ||
           Shape->Version() != MeshVersion || Of->Materials != Materials || !Of->Properties.IsEmpty();
}

void StaticBatch::Enabled()
{
    Gather();
    Merge();
}

void StaticBatch::Disabled()
{
    for (Member& member : _members)
        Release(member);
    _members.clear();
    Merge();
}

void StaticBatch::LateFrame()
{
    const auto changed = std::stable_partition(_members.begin(), _members.end(),
                                               [](const Member& member) { return !member.HasChanged(); });
    if (changed == _members.end())
        return;
    std::for_each(changed, _members.end(), [this](Member& member) { Release(member); });
    _members.erase(changed, _members.end());
    Merge();
}

void StaticBatch::Release(Member& member)
{
    if (member.Held)
        member.Of->IsMerged = false;
}

void StaticBatch::Gather()
{
    const auto all = Owner().GetAllBelow<MeshRenderer>();
    std::unordered_map<const Mesh*, int> copies;
    for (const MeshRenderer* renderer : all)
        ++copies[renderer->Mesh.get()];
    for (MeshRenderer* renderer : all)
    {
        const bool isFit = renderer->GetKind() == Renderer::Kind::Mesh && renderer->IsRunning() && renderer->Mesh &&
                           !renderer->IsMerged && !renderer->Materials.empty() && renderer->Properties.IsEmpty() &&
                           copies[renderer->Mesh.get()] < ManyCopies && IsSolid(*renderer) &&
                           StandsStill(renderer->Owner(), Owner());
        if (!isFit)
            continue;
        renderer->IsMerged = true;
        _members.push_back({renderer, renderer, renderer->Owner().Stamp(), renderer->Mesh->Version(),
                            renderer->Mesh.get(), renderer->Materials});
    }
    // What is near is drawn first: what it hides then needs no colour.
    std::ranges::stable_sort(_members, {}, [](const Member& member) { return member.Of->WorldBounds().Center().Z; });
}

void StaticBatch::Merge()
{
    for (const auto& old : _merged)
        if (old)
            old->Destroy();
    _merged.clear();

    // What can share a mesh: a stretch of the course, a layer, a material and its shadows.
    using Key = std::tuple<std::size_t, int, int, MaterialPtr, bool, bool>;
    std::map<Key, MeshData> pieces;
    const Matrix toOwner = Owner().WorldToLocal();
    for (const Member& member : _members)
    {
        Loading::Pause();
        const MeshData& data = member.Shape->Data();
        const Matrix place = toOwner * member.Of->Owner().LocalToWorld();
        const Bounds around = member.Of->WorldBounds();
        std::size_t depth = 0;
        while (around.Center().Z > Layers[depth].Until)
            ++depth;
        const float length = Layers[depth].Length;
        const auto add = [&](int stretch, const MaterialPtr& material, const MeshData& part)
        {
            pieces[{depth, stretch, member.Of->Owner().Layer, material, member.Of->CastsShadows,
                    member.Of->ReceivesShadows}]
                .Append(part, place);
        };
        for (std::size_t submesh = 0; submesh < data.Submeshes.size(); ++submesh)
        {
            const auto& triangles = data.Submeshes[submesh];
            const auto& material = member.Materials[std::min(submesh, member.Materials.size() - 1)];
            if (around.Size().X > 3 * length) // land: it is cut up
                for (const auto& [stretch, own] : Cut(data, triangles, place, length))
                    add(stretch, material, data.Only(own));
            else
                add(FloorToInt(around.Center().X / length), material,
                    data.Submeshes.size() == 1 ? data : data.Only(triangles));
        }
    }
    for (auto& [key, data] : pieces)
    {
        Loading::Pause();
        const auto& [depth, stretch, layer, material, casts, receives] = key;
        Object& merged = Owner().AddChild("Merged");
        merged.Layer = layer;
        auto& renderer = merged.Add<MeshRenderer>(std::make_shared<Mesh>("Merged", std::move(data)), material);
        renderer.CastsShadows = casts;
        renderer.ReceivesShadows = receives;
        _merged.emplace_back(&merged);
    }
}
}
