#include "Track/Routes/SnowTunnel.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using CourseLayout::TunnelLipZ;

namespace
{
constexpr float LeastSnow = 0.38f; // over the roof of a covered column

class Column
{
public:
    Column(const RouteSite& site, const Core::LedgeSpan& tunnel, Extent along)
        : _site(site), _to(site.Ground), _tunnel(tunnel), _a(along.From),
          _b(along.To), _top{site.Profile.HeightAt(_a), site.Profile.HeightAt(_b)}
    {
    }

    void Add()
    {
        const float h = _site.HalfWidth;
        const Color32 ice = ToColor32(_site.Colors.Ice), sheen = ToColor32(_site.Colors.IceAlt);
        const float y = _tunnel.TopY + 0.012f;
        AddQuad(_to, {{_a, y, -0.88f * h}, {_a, y, 0.92f * h}, {_b, y, 0.92f * h}, {_b, y, -0.88f * h}},
                {sheen, ice, ice, sheen});
        if (IsCovered(_top.X) || IsCovered(_top.Y))
            AddBore();
        else
            AddRamp();
    }

private:
    using Heights = Vec2; // at both ends

    [[nodiscard]] bool IsCovered(float top) const
    {
        return top > _tunnel.TopY + CourseLayout::TunnelVisualRoof + LeastSnow;
    }
    // Towards the camera, from an upper to a lower line, each at a depth of its own.
    void Front(Heights above, Heights below, float aboveZ, float belowZ, Color32 upper, Color32 lower)
    {
        TrackMesh::Facing(_to,
                          {{_a, above.X, aboveZ}, {_a, below.X, belowZ}, {_b, above.Y, aboveZ}, {_b, below.Y, belowZ}},
                          upper, lower);
    }
    void SnowTop()
    {
        TrackMesh::Face(_to, {_a, _top.X, TunnelLipZ}, {_a, _top.X, _site.HalfWidth}, {_b, _top.Y, _site.HalfWidth},
                        {_b, _top.Y, TunnelLipZ}, ToColor32(_site.Colors.Top));
    }

    // Snow that hangs over the front, from its surface down to a lip.
    void Cornice(Heights lip)
    {
        const float edge = TunnelLipZ - std::clamp(1.2f * std::min(_top.X - lip.X, _top.Y - lip.Y), 0.01f, 0.1f);
        const Heights middle = Lerp(_top, lip, 0.45f);
        // As far in as down, so that the same light falls on it everywhere.
        const Vec3 a{_a, lip.X, edge + middle.X - lip.X}, b{_b, lip.Y, edge + middle.Y - lip.Y};
        Front(_top, middle, TunnelLipZ + 0.02f, edge, SnowLit, SnowLit);
        TrackMesh::Facing(_to, {{_a, middle.X, edge}, a, {_b, middle.Y, edge}, b}, SnowCool, SnowCool);
        TrackMesh::Face(_to, a, b, {_b, lip.Y + 0.18f, TunnelLipZ + 0.7f}, {_a, lip.X + 0.18f, TunnelLipZ + 0.7f},
                        SnowDeep);
    }

    // Where the snow rises from the ground it is hollow below, so that nobody runs into it and out of sight.
    void AddRamp()
    {
        constexpr float Least = 0.04f;
        constexpr float Sheet = 0.28f; // thickness
        const float floor = _tunnel.TopY;
        if (std::max(_top.X, _top.Y) <= floor + Least)
            return;
        const auto below = [&](float top)
        { return std::clamp(top - Sheet, floor, floor + CourseLayout::TunnelVisualRoof); };
        const Heights drift{below(_top.X), below(_top.Y)};
        Cornice(drift);
        const auto [high, low] = WallShades();
        Front(drift, {floor, floor}, BackZ(), BackZ(), high, low);
        TrackMesh::Face(_to, {_a, drift.X, TunnelLipZ + 0.7f}, {_b, drift.Y, TunnelLipZ + 0.7f}, {_b, drift.Y, BackZ()},
                        {_a, drift.X, BackZ()}, TunnelDeep);
        SnowTop();
    }

    void AddBore()
    {
        const float floor = _tunnel.TopY, back = BackZ();
        const auto [high, low] = WallShades();
        const auto roofBelow = [&](float top) { return CourseLayout::TunnelRoof(top, floor, floor + _tunnel.Ceiling); };
        const Heights roof{roofBelow(_top.X), roofBelow(_top.Y)};
        const float ceiling = std::min(roof.X, roof.Y);
        Front(roof, {floor, floor}, back, back, high, low);
        Front(_top, roof, back, back, SnowMid, SnowCool);
        TrackMesh::Face(_to, {_a, ceiling, TunnelLipZ}, {_b, ceiling, TunnelLipZ}, {_b, ceiling, back},
                        {_a, ceiling, back}, high);
        TrackMesh::AddBox(_to, {_a, _b}, {ceiling - 0.07f, ceiling + 0.05f}, {back - 0.22f, back}, IceDeep, IceLit);
        AddIcicles(ceiling, back - 0.23f);
        Cornice(roof);
        SnowTop();
    }

    // Of the wall behind, above and below: darker the farther in, from the first snow overhead on.
    [[nodiscard]] std::pair<Color32, Color32> WallShades() const
    {
        const float inside = Clamp01(std::min(_a - _tunnel.Start, _tunnel.End - _b) / 9);
        return {Mix(TunnelDeep, TunnelShadow, 0.9f * inside), Mix(TunnelMouth, TunnelDeep, 0.7f * inside)};
    }

    void AddIcicles(float y, float z)
    {
        constexpr float Spacing = 0.5f;
        constexpr float Least = 0.48f; // of the noise
        const int first = FloorToInt(_a / Spacing);
        for (int i = first; i <= first + 1; ++i)
        {
            const float start = Spacing * static_cast<float>(i);
            const float many = Noise(start * 0.31f + 7.7f, 2.4f);
            const float x = start + Spacing * Hash(i, 62);
            if (many < Least || Hash(i, 61) > 0.62f || x < _a || x >= _b)
                continue;
            const float half = 0.04f + 0.06f * Hash(i, 64);
            const float length = 0.15f + 0.3f * Hash(i, 63) * ((many - Least) * 0.8f / 0.52f + 0.6f);
            AddTriangle(_to, {x - half, y - 0.06f, z}, {x + half, y - 0.06f, z}, {x, y - 0.06f - length, z}, IceVein);
        }
    }

    [[nodiscard]] float BackZ() const { return _site.HalfWidth - 0.03f; }

    const RouteSite& _site;
    MeshLists& _to;
    const Core::LedgeSpan& _tunnel;
    float _a;
    float _b;
    Heights _top; // of the snow
};
}

void AddSnowTunnelColumn(const RouteSite& site, const Core::LedgeSpan& tunnel, Extent along)
{
    Column(site, tunnel, along).Add();
}
}
