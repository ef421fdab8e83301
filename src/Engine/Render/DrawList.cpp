#include "Engine/Render/DrawList.h"

#include <algorithm>
#include <epoxy/gl.h>
#include <tuple>

#include "Engine/Render/BuiltTextures.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/ShaderGlobals.h"
#include "Engine/Scene/Loading.h"

namespace Tornik
{
namespace
{
constexpr int SeeThroughQueue = 2501;
constexpr float InkDistance = 60; // metres; beyond them outlines are thinner than a pixel

const PropertyId s_baseColor("_BaseColor");
const PropertyId s_emission("_EmissionColor");
const PropertyId s_outlineWidth("_OutlineWidth");
const PropertyId s_sourceBlend("_SrcBlend");
const PropertyId s_targetBlend("_DstBlend");
const PropertyId s_writesDepth("_ZWrite");
const PropertyId s_culling("_Cull");

// What a material's blend factors stand for.
unsigned BlendFactor(float number)
{
    static constexpr unsigned factors[] = {GL_ZERO,
                                           GL_ONE,
                                           GL_DST_COLOR,
                                           GL_SRC_COLOR,
                                           GL_ONE_MINUS_DST_COLOR,
                                           GL_SRC_ALPHA,
                                           GL_ONE_MINUS_SRC_COLOR,
                                           GL_DST_ALPHA,
                                           GL_ONE_MINUS_DST_ALPHA,
                                           GL_SRC_ALPHA_SATURATE,
                                           GL_ONE_MINUS_SRC_ALPHA};
    return factors[std::clamp(TruncateToInt(number), 0, 10)];
}

template <typename Use>
void TexturesOf(const Material& material, const PropertyBlock* overrides, Use&& use)
{
    for (const auto& property : material.GetShader()->Properties())
    {
        if (property.Is != Shader::Property::Kind::Texture)
            continue;
        TexturePtr texture = overrides ? overrides->GetTexture(property.Name) : nullptr;
        if (!texture)
            texture = material.GetTexture(property.Name);
        use(property.Place, texture ? *texture : *BuiltTextures::Get(property.Picture));
    }
}

void SetCulling(const Material& material, bool isMirrored, bool isInk)
{
    Shader::Cull cull = material.GetShader()->Culling();
    if (material.Values.Has(s_culling))
        cull = static_cast<Shader::Cull>(std::clamp(TruncateToInt(material.GetFloat(s_culling)), 0, 2));
    if (isInk) // only what looks over the edge of the thing itself
        cull = Shader::Cull::Front;
    (cull == Shader::Cull::Off ? glDisable : glEnable)(GL_CULL_FACE);
    glCullFace(cull == Shader::Cull::Front ? GL_FRONT : GL_BACK);
    glFrontFace(isMirrored ? GL_CCW : GL_CW);
}
}

void DrawList::Begin(const Matrix& view, Vec3 eye, ShaderPass pass, const Frustum& seen)
{
    _seen = seen;
    Eye = eye;
    Right = {view.M[0], view.M[4], view.M[8]};
    Up = {view.M[1], view.M[5], view.M[9]};
    Forward = {view.M[2], view.M[6], view.M[10]};
    IsForShadows = pass == ShaderPass::Depth;
    _pass = pass;
    _surfaces.clear();
    _surfaceOf.clear();
    _instances.clear();
    _bones.clear();
    _solidItems.clear();
    _seeThroughItems.clear();
}

std::uint32_t DrawList::MakeSurface(const Material& material, const PropertyBlock* overrides, bool isSkinned)
{
    const Shader& shader = *material.GetShader();
    const auto value = [&](PropertyId name)
    { return overrides && overrides->Has(name) ? overrides->GetVector(name) : material.GetVector(name); };
    std::uint32_t keywords = material.Keywords() | ShaderGlobals::Keywords() | shader.Features(material, overrides);
    if (isSkinned)
        keywords |= Shader::SkinnedBit();
    Surface surface{&material, overrides, &shader.Program(_pass, keywords), nullptr, 0, {}, {}, material.Queue()};
    if (_pass == ShaderPass::Color)
    {
        surface.BaseColor = LinearOf(material.Has(s_baseColor) ? material.GetVector(s_baseColor) : Vec4{1, 1, 1, 1});
        surface.Emission = LinearOf(material.GetVector(s_emission));
        if (shader.Declared(s_outlineWidth) && value(s_outlineWidth).X > 0)
            surface.Ink = &shader.Program(ShaderPass::Outline, keywords);
    }
    if (Loading::CanPause()) // a texture that is made now needn't be in the middle of the drawing
        TexturesOf(material, overrides,
                   [](int, const Texture& texture)
                   {
                       (void)texture.Id();
                       Loading::Pause();
                   });
    _surfaces.push_back(surface);
    return static_cast<std::uint32_t>(_surfaces.size() - 1);
}

std::uint32_t DrawList::SurfaceFor(const Material& material, const PropertyBlock& overrides, bool isSkinned)
{
    const auto& entries = overrides.Entries();
    const bool isOwn = std::any_of(entries.begin(), entries.end(),
                                   [](const PropertyBlock::Entry& entry)
                                   { return entry.Name != s_baseColor && entry.Name != s_emission; });
    if (isOwn)
        return MakeSurface(material, &overrides, isSkinned);
    auto& known = _surfaceOf[&material][isSkinned ? 1 : 0];
    if (known < 0)
        known = static_cast<std::int32_t>(MakeSurface(material, nullptr, isSkinned));
    return static_cast<std::uint32_t>(known);
}

// The camera sees one piece of a long mesh.
GpuMesh::Stretches DrawList::SeenOf(const Mesh& mesh, const Matrix& place) const
{
    GpuMesh::Stretches seen = GpuMesh::AllOf(mesh);
    Bounds stretch = mesh.GetBounds();
    const float start = stretch.Min.X;
    const auto isSeen = [&](int i)
    {
        stretch.Min.X = start + static_cast<float>(i) * GpuMesh::StretchLength;
        stretch.Max.X = stretch.Min.X + GpuMesh::StretchLength;
        return _seen->Shows(place.Around(stretch));
    };
    while (seen.First < seen.Last && !isSeen(seen.First))
        ++seen.First;
    while (seen.First < seen.Last && !isSeen(seen.Last))
        --seen.Last;
    return seen;
}

void DrawList::Add(const Renderer& renderer, const Mesh& mesh, const Matrix& place, std::span<const Matrix> bones)
{
    if (renderer.Materials.empty() || mesh.Data().Positions.empty())
        return;
    Item item{};
    item.Gpu = &GpuMesh::Of(mesh);
    item.Bones = -1;
    if (!bones.empty())
    {
        item.Bones = static_cast<std::int32_t>(_bones.size());
        _bones.insert(_bones.end(), bones.begin(), bones.end());
        _bones.resize(static_cast<std::size_t>(item.Bones) + MostBones);
    }
    item.Seen = bones.empty() ? SeenOf(mesh, place) : GpuMesh::AllOf(mesh);
    item.IsMirrored = place.Determinant3() < 0;
    item.Depth = Dot(renderer.WorldBounds().Center() - Eye, Forward);

    const Matrix& m = place;
    Instance instance{
        {{m.M[0], m.M[4], m.M[8], m.M[12]}, {m.M[1], m.M[5], m.M[9], m.M[13]}, {m.M[2], m.M[6], m.M[10], m.M[14]}},
        {},
        {}};
    for (std::size_t submesh = 0; submesh < mesh.Data().Submeshes.size(); ++submesh)
    {
        const auto& material = renderer.Materials[std::min(submesh, renderer.Materials.size() - 1)];
        if (!material || mesh.Data().Submeshes[submesh].empty())
            continue;
        item.Submesh = static_cast<std::uint16_t>(submesh);
        item.Surface = SurfaceFor(*material, renderer.Properties, item.Bones >= 0);
        const Surface& surface = _surfaces[item.Surface];
        if (Loading::CanPause())
            item.Gpu->Prepare(surface.Ink != nullptr);
        const bool isSeeThrough = surface.Queue >= SeeThroughQueue;
        if (IsForShadows && isSeeThrough)
            continue;
        instance.BaseColor = surface.BaseColor;
        instance.Emission = surface.Emission;
        if (renderer.Properties.Has(s_baseColor))
            instance.BaseColor = LinearOf(renderer.Properties.GetVector(s_baseColor));
        if (renderer.Properties.Has(s_emission))
            instance.Emission = LinearOf(renderer.Properties.GetVector(s_emission));
        instance.Emission.W = renderer.ReceivesShadows ? 1.0f : 0.0f;
        item.Instance = static_cast<std::uint32_t>(_instances.size());
        _instances.push_back(instance);

        auto& items = isSeeThrough ? _seeThroughItems : _solidItems;
        item.Program = surface.Program;
        item.IsInk = false;
        items.push_back(item);
        if (surface.Ink && item.Depth < InkDistance)
        {
            item.Program = surface.Ink;
            item.IsInk = true;
            items.push_back(item);
        }
    }
}

bool DrawList::Item::GoesWith(const Item& other) const
{
    return Gpu == other.Gpu && Program == other.Program && Surface == other.Surface && Submesh == other.Submesh &&
           Seen == other.Seen && IsMirrored == other.IsMirrored && Bones < 0 && other.Bones < 0;
}

void DrawList::MakeBatches(const std::vector<Item>& items, std::vector<Batch>& batches, UniformStream& stream)
{
    batches.clear();
    std::vector<Instance>& together = _together;
    for (std::size_t i = 0; i < items.size();)
    {
        const Item& first = items[i];
        const Surface& surface = _surfaces[first.Surface];
        Batch batch{first, 0, surface.Values, 0, 0, surface.Queue, first.Depth};
        together.clear();
        for (; i < items.size() && together.size() < InstancesInBlock && (together.empty() || first.GoesWith(items[i]));
             ++i)
        {
            together.push_back(_instances[items[i].Instance]);
            batch.Depth = std::min(batch.Depth, items[i].Depth);
        }
        batch.Count = static_cast<int>(together.size());
        batch.Instances = stream.Add(together.data(), together.size() * sizeof(Instance));
        if (first.Bones >= 0)
            batch.Bones = AddBones(static_cast<std::size_t>(first.Bones), stream);
        batches.push_back(batch);
    }
}

std::uint32_t DrawList::AddBones(std::size_t first, UniformStream& stream) const
{
    std::array<Vec4, 3 * MostBones> rows;
    for (std::size_t i = 0; i < MostBones; ++i)
    {
        const auto& m = _bones[first + i].M;
        for (std::size_t row = 0; row < 3; ++row)
            rows[i * 3 + row] = {m[row], m[row + 4], m[row + 8], m[row + 12]};
    }
    return stream.Add(rows.data(), sizeof rows);
}

void DrawList::Finish(UniformStream& stream)
{
    for (Surface& surface : _surfaces)
    {
        const Shader& shader = *surface.Of->GetShader();
        _values.assign(static_cast<std::size_t>(shader.ValueCount()), Vec4{});
        shader.Pack(surface.Of->Values, surface.Overrides, _values.data());
        surface.Values = stream.Add(_values.data(), _values.size() * sizeof(Vec4));
    }
    const auto key = [](const Item& item)
    {
        return std::tuple(item.Program->Number, item.Surface, item.Gpu->Number(), item.Submesh, item.Seen,
                          item.IsMirrored);
    };
    std::sort(_solidItems.begin(), _solidItems.end(), [&](const Item& a, const Item& b) { return key(a) < key(b); });
    MakeBatches(_solidItems, _solid, stream);
    // Near ones first: what they hide needs no colour.
    std::sort(_solid.begin(), _solid.end(),
              [](const Batch& a, const Batch& b)
              { return std::tuple(a.Queue, a.Depth) < std::tuple(b.Queue, b.Depth); });

    std::stable_sort(_seeThroughItems.begin(), _seeThroughItems.end(),
                     [&](const Item& a, const Item& b) {
                         return std::tuple(_surfaces[a.Surface].Queue, -a.Depth) <
                                std::tuple(_surfaces[b.Surface].Queue, -b.Depth);
                     });
    MakeBatches(_seeThroughItems, _seeThrough, stream);
}

void DrawList::SetBlending(const Material& material)
{
    unsigned source = GL_ONE;
    unsigned target = GL_ZERO;
    if (material.Has(s_sourceBlend))
    {
        source = BlendFactor(material.GetFloat(s_sourceBlend));
        target = BlendFactor(material.GetFloat(s_targetBlend));
    }
    else if (material.GetShader()->Blending() != Shader::Blend::Off)
    {
        source = GL_SRC_ALPHA;
        target = material.GetShader()->Blending() == Shader::Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
    }
    const bool isSolid = source == GL_ONE && target == GL_ZERO;
    const bool writesDepth = material.Has(s_writesDepth) ? material.GetFloat(s_writesDepth) > 0 : isSolid;
    (isSolid ? glDisable : glEnable)(GL_BLEND);
    // The picture's own alpha grows towards 1 with everything that covers it.
    glBlendFuncSeparate(source, target, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(writesDepth);
}

void DrawList::BindTextures(const Material& material, const PropertyBlock* overrides)
{
    TexturesOf(material, overrides,
               [](int unit, const Texture& texture)
               {
                   glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(unit));
                   glBindTexture(GL_TEXTURE_2D, texture.Id());
               });
}

void DrawList::Draw(const UniformStream& stream, const std::vector<Batch>& batches, Rendering::Statistics& statistics,
                    const std::function<void()>& aim) const
{
    const ShaderProgram* program = nullptr;
    const Surface* surface = nullptr;
    for (const Batch& batch : batches)
    {
        const Surface& next = _surfaces[batch.First.Surface];
        // Before anything else is bound: a mesh that changed is uploaded here.
        batch.First.Gpu->Bind(batch.First.IsInk);
        if (batch.First.Program != program)
        {
            program = batch.First.Program;
            glUseProgram(program->Id);
        }
        if (&next != surface)
        {
            surface = &next;
            ++statistics.Materials;
            stream.Bind(UniformBlock::Material, batch.Values,
                        static_cast<std::size_t>(surface->Of->GetShader()->ValueCount()) * sizeof(Vec4));
            if (_pass == ShaderPass::Color)
            {
                BindTextures(*surface->Of, surface->Overrides);
                SetBlending(*surface->Of);
                (surface->Of->GetShader()->TestsDepth() ? glEnable : glDisable)(GL_DEPTH_TEST);
            }
        }
        SetCulling(*surface->Of, batch.First.IsMirrored, batch.First.IsInk);
        stream.Bind(UniformBlock::Instances, batch.Instances, InstancesInBlock * sizeof(Instance));
        if (batch.First.Bones >= 0)
            stream.Bind(UniformBlock::Bones, batch.Bones, 3 * MostBones * sizeof(Vec4));
        const GpuMesh::Part part = batch.First.Gpu->GetPart(batch.First.Submesh, batch.First.Seen);
        glDrawElementsInstanced(GL_TRIANGLES, part.Count, batch.First.Gpu->IndexType(),
                                reinterpret_cast<const void*>(part.Offset), batch.Count);
        ++statistics.Draws;
        statistics.Triangles += part.Count / 3 * batch.Count;
        // What is drawn for the first time may take as long as a frame.
        if (Loading::Pause())
        {
            program = nullptr;
            surface = nullptr;
            aim();
        }
    }
}
}
