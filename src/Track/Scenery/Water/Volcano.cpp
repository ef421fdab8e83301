/*
 * Builds the lava behind the course and the volcanoes on the horizon as meshes with colours baked
 * into their corners. BuildLavaRiver chooses by the look: with a beach slope it builds the beach
 * and a LavaSea, otherwise a band of lava that climbs away from the apron. LavaSea takes the
 * height of its surface, shore, floes and sparks from one function, so they stay together.
 * BuildVolcanoCones is independent of it and sets cones with their smoke at even distances.
 */
#include "Engine/Math/Noise.h"
#include "Engine/Render/Material.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/Sea.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Scenery/Water/WaterShapes.h"

// What burns behind the course: rivers and seas of lava, and the cones that they come from.
namespace Tornik::Track::WaterScenery
{
using namespace WaterShapes;

namespace
{
Color32 Grey(float light)
{
    // light has to stay within 0 to 1, as a larger product wouldn't fit the byte. Fractions are
    // cut off: 0.3 gives 76.
    const auto value = static_cast<std::uint8_t>(255 * light);
    return {value, value, value, 255};
}

// ---- Lava

// Seen from afar and at a low angle: larger patches, few of them molten, and red rather than gold, or it would outshine
// what stands on the course.
MaterialPtr FieldMaterial(const BiomeProfile& look)
{
    if (!look.Materials->LavaMaterial)
        return nullptr;
    // Works on a copy, since the settings below would otherwise change the lava of everything else
    // that uses this material.
    const MaterialPtr field = look.Materials->LavaMaterial->Copy(look.Materials->LavaMaterial->Name + "_Sea");
    field->Set("_CrustAmount", 0.4f);
    field->Set("_Scale", 0.2f);
    field->Set("_HotColor", Color::FromHex(0xE8702E));
    field->Set("_CrustColor", Color::FromHex(0x5C3A44));
    return field;
}

// Lava up to the horizon, behind a shore of black crust.
class LavaSea
{
public:
    explicit LavaSea(Scenery& s) : _s(s), _near(SeaNearZ(s)) {}

    void Build()
    {
        // Has to come before BuildSurface, which hands this material to the mesh.
        _waves = FieldMaterial(_s.Look);
        if (_waves)
        {
            _waves->Set("_Wave", 0.09f);
            _waves->Set("_WaveLen", 11.0f);
            // Relative to the speed that the copy took over, so a look's own setting still counts.
            _waves->Set("_Speed", 1.15f * _waves->GetFloat("_Speed"));
        }
        BuildSurface();
        BuildShore();
        if (_s.Look.Props->Sparks)
            for (float x = _s.From - 40; x < _s.To + 40; x += 44)
                _s.Place(*_s.Look.Props->Sparks, {x, Y(x, _near + 9) + 0.3f, _near + 9}).Name = "Sparks";
        BuildFloes();
    }

private:
    static constexpr float Far = 130;
    static constexpr float Margin = 160;

    [[nodiscard]] float Y(float x, float z) const
    {
        constexpr float Rise = 3.5f;
        // Climbs 3.5 m from the shore to z = 100 and stays level from there to Far, which lets the
        // distant lava show above the near part at a low angle.
        return _s.WideHeight(x) - _s.Look.Waters->BeachSlope - 0.08f + Clamp01((z - _near) / (100 - _near)) * Rise;
    }
    [[nodiscard]] Vec3 At(float x, float z, float lift = 0) const { return {x, Y(x, z) + lift, z}; }

    void BuildSurface()
    {
        constexpr std::array<float, 9> Rows = {0, 2.5f, 5, 8.5f, 12, 18, 24, 44, 70};
        // Full light at the shore, 0.3 at Far. The power below 1 darkens most of it early: halfway
        // out the light is already down to about 0.54.
        const auto tone = [this](float z)
        { return Grey(1 - 0.7f * std::pow(Clamp01((z - _near) / (Far - _near)), 0.6f)); };
        MeshData lava;
        for (std::size_t i = 0; i < Rows.size(); ++i)
        {
            // Every row ends where the next begins, with the same height and tone, so no seam
            // shows. Rows are narrow near the shore and wide far out, where little of them can be
            // made out.
            const float z0 = _near + Rows[i], z1 = i + 1 < Rows.size() ? _near + Rows[i + 1] : Far;
            Sweep(lava, {_s.From - Margin, _s.To + Margin}, i < 4 ? 3 : 6, {tone(z0), tone(z1)},
                  [&](float x, std::size_t row) { return At(x, row == 0 ? z0 : z1); });
        }
        _s.MakeMeshObject("LavaField", std::move(lava), _waves);
    }

    void BuildShore()
    {
        constexpr float Step = 4;
        const Color32 top = Darken(ToColor32(_s.Look.Ground->PeakA), 0.2f),
                      side = Darken(ToColor32(_s.Look.Ground->PeakB), 0.55f);
        MeshData lava, crust;
        int k = 0;
        for (float x0 = _s.From - Margin; x0 < _s.To + Margin; x0 += Step, ++k)
        {
            // The crust starts 0.05 below the lava so that no gap shows under it; the bright strip
            // is lifted by 0.1 and so lies 0.05 above the surface.
            const float x1 = x0 + Step, y0 = Y(x0, _near) - 0.05f, y1 = Y(x1, _near) - 0.05f;
            AddQuad(lava,
                    {{x0, y0 + 0.1f, _near - 0.35f},
                     {x1, y1 + 0.1f, _near - 0.35f},
                     {x1, y1 + 0.1f, _near + 1.1f},
                     {x0, y0 + 0.1f, _near + 1.1f}},
                    White);
            // Remainders vary the pieces without chance: thickness goes through 0.22, 0.30 and
            // 0.38, and the front edge through two positions, so the pattern repeats after six
            // pieces.
            const float thick = 0.22f + 0.08f * static_cast<float>(7 * k % 3);
            const float front = _near - 0.55f - 0.12f * static_cast<float>(5 * k % 2), back = _near - 0.15f;
            AddQuad(crust,
                    {{x0, y0 + thick, front}, {x1, y1 + thick, front}, {x1, y1 + thick, back}, {x0, y0 + thick, back}},
                    top);
            for (const auto& [z, way] : {std::pair{back, 1.0f}, {front, -1.0f}})
                AddQuad(crust, {{x0, y0, z}, {x1, y1, z}, {x1, y1 + thick, z}, {x0, y0 + thick, z}}, side, {0, 0, way});
        }
        // The strip keeps the look's own lava, which glows more than the toned-down copy on the
        // sea, and its near edge is hidden under the crust.
        _s.MakeMeshObject("LavaShore", std::move(lava), _s.Look.Materials->LavaMaterial);
        _s.MakeMeshObject("ShoreCrust", std::move(crust));
    }

    // Plates of crust that drift on it: they glow along the lava and darken upwards.
    void BuildFloes()
    {
        constexpr float HalfDepth = 1.5f;
        const Color32 top = ToColor32(_s.Look.Ground->PeakA), dark = Darken(ToColor32(_s.Look.Ground->PeakB), 0.35f),
                      glow = ColorOr(_s.Look.Waters->BackdropC, ToColor32(_s.Look.Ground->PeakSnow));
        MeshData floes;
        int k = 0;
        // The gaps run through 17, 26 and 35 m. k goes up here, so the body sees a new value for
        // each floe.
        for (float x = _s.From - 120; x < _s.To + 120; x += 17 + 9 * static_cast<float>(k++ % 3))
        {
            // The remainder spreads neighbours in depth by 0, 24, 48, 12 and 36 m, so they don't
            // line up; the noise breaks up the rest. Distant floes are made wider to remain
            // visible.
            const float z = _near + 8 + 12 * static_cast<float>(7 * k % 5) + 16 * Noise(0.05f * x, 2.1f);
            const float low = Y(x, z) + 0.12f, width = 4 + 3 * static_cast<float>(5 * k % 4) + 0.06f * z;
            const float high = low + 0.35f + 0.2f * static_cast<float>(11 * k % 3);
            // Counted from the front left corner around to the back left one; the sides below rely
            // on this order. The back is 0.85 of the front's width.
            const std::array<Vec2, 4> rim = {Vec2{x - width / 2, z - HalfDepth},
                                             {x + width / 2, z - HalfDepth},
                                             {x + 0.4f * width, z + HalfDepth},
                                             {x - 0.45f * width, z + HalfDepth}};
            const auto at = [&rim](std::size_t i, float y) { return Vec3{rim[i].X, y, rim[i].Y}; };
            AddQuad(floes, {at(0, high), at(1, high), at(2, high), at(3, high)}, top);
            // Front, right and left. The back edge, from corner 2 to 3, is left out because the
            // camera never sees it.
            constexpr std::array<std::pair<std::size_t, Vec3>, 3> Sides = {
                {{0, {0, 0, -1}}, {1, {1, 0, 0}}, {3, {-1, 0, 0}}}};
            for (const auto& [i, normal] : Sides)
            {
                const std::size_t j = (i + 1) % rim.size();
                AddQuad(floes, {at(i, low), at(j, low), at(j, high), at(i, high)}, {glow, glow, dark, dark}, normal);
            }
        }
        _s.MakeMeshObject("LavaCrust", std::move(floes));
    }

    Scenery& _s;
    const float _near;
    MaterialPtr _waves;
};

// ---- Cones

void AddCone(MeshData& to, const Scenery& s, Vec3 foot, float radius, float height, int seed)
{
    constexpr int Segments = 12;
    constexpr float Flat = 0.55f; // deep as a part of its width
    const Color32 lit = ToColor32(s.Look.Ground->PeakA), dark = ToColor32(s.Look.Ground->PeakB),
                  ember = ToColor32(s.Look.Ground->PeakSnow);
    // The crater's rim is 0.16 of the radius: about 10.6 for a radius of 66.
    const float rim = 0.16f * radius, top = foot.Y + height;
    const auto around = [&](int i, float r, float y)
    {
        const float angle = 2 * Pi * static_cast<float>(i) / Segments;
        return Vec3{foot.X + r * std::cos(angle), y, foot.Z + Flat * r * std::sin(angle)};
    };
    const auto flank = [&](int i)
    {
        // The remainder makes corner 12 the same as corner 0; without it the noise would leave a
        // gap where the cone closes.
        const float wild = Noise(3.1f * static_cast<float>(seed) + 0.7f * static_cast<float>(i % Segments), 0.3f);
        // The foot goes 4 m under the ground, so that uneven land doesn't show a gap beneath it.
        return around(i, radius * (1 + 0.25f * (wild - 0.5f)), foot.Y - 4);
    };
    for (int i = 0; i < Segments; ++i)
    {
        const float angle = 2 * Pi * static_cast<float>(i) / Segments;
        // Light is painted in by angle, as all flanks share one normal: brightest at an angle of
        // -0.6, on the right and a little to the front.
        const Color32 low = Mix(dark, lit, (std::cos(angle + 0.6f) * 0.5f + 0.5f) * 0.8f), up = Mix(low, ember, 0.15f);
        AddQuad(to, {flank(i), flank(i + 1), around(i + 1, rim, top), around(i, rim, top)}, {low, low, up, up},
                {0, 0, -1});
        // The crater is a ring that slopes 0.8 inwards and glows.
        AddQuad(to,
                {around(i, rim, top), around(i + 1, rim, top), around(i + 1, Flat * rim, top - 0.8f),
                 around(i, Flat * rim, top - 0.8f)},
                ember);
        // Corner 9 of 12 lies at 270 degrees, where the sine is -1 and z is smallest. Another
        // number of segments needs another index here.
        if (i != 9) // the one that faces the camera carries the lava
            continue;
        // Runs down 85 % of the flank and 0.2 in front of it, so that the two don't flicker. It
        // widens from 0.9 to 1.4 + 0.02 * height, which is 2.4 for a height of 50.
        const Vec3 from = around(i, rim, top), end = Lerp(from, flank(i), 0.85f) - Vec3{0, 0, 0.2f};
        const Color32 cooled = Mix(ember, dark, 0.5f);
        AddQuad(to,
                {from + Vec3{0, -0.5f, -0.2f}, from + Vec3{0.9f, -0.5f, -0.2f}, end + Vec3{1.4f + 0.02f * height, 0, 0},
                 end},
                {ember, ember, cooled, cooled}, {0, 0, -1});
    }
}

void AddDisc(MeshData& to, Vec3 middle, float radius, Color32 top, Color32 bottom)
{
    constexpr int Corners = 10;
    // Several discs share one mesh, so the indices of this one count from the corners already
    // there.
    const auto first = static_cast<std::uint32_t>(to.Positions.size());
    const auto add = [&to](Vec3 at, Color32 color)
    {
        to.Positions.push_back(at);
        to.Colors.push_back(color);
        to.Normals.push_back({0, 0, -1});
    };
    add(middle, Mix(top, bottom, 0.5f));
    // Eleven corners for ten sides: the last repeats the first and closes the fan.
    for (std::uint32_t j = 0; j <= Corners; ++j)
    {
        const float angle = 2 * Pi * static_cast<float>(j) / Corners;
        // Three bulges, turned by the disc's x so that puffs differ. A whole number of waves is
        // needed for the outline to close.
        const float r = radius * (1 + 0.18f * std::sin(3 * angle + middle.X));
        add(middle + Vec3{r * std::cos(angle), 0.72f * r * std::sin(angle), 0}, std::sin(angle) < 0 ? bottom : top);
        if (j > 0)
            to.AddTriangle(first, first + 1 + j, first + j);
    }
}

// Leans away and widens upwards; its lower puffs are lit from below.
void AddSmoke(MeshData& to, Vec3 from, float scale, Color32 low, Color32 high, int seed)
{
    constexpr int Puffs = 7;
    for (int i = 0; i < Puffs; ++i)
    {
        // 0 for the lowest puff and 1 for the highest; lean, size and colour follow from it.
        const float up = static_cast<float>(i) / (Puffs - 1);
        const float drift = Noise(1.7f * static_cast<float>(seed) + static_cast<float>(i), 4.4f);
        const Color32 base = Mix(low, high, up), top = Mix(base, high, 0.3f);
        // The lean grows with the square, so smoke rises almost straight at first and then bends.
        // Higher puffs lie further back, and their radius grows from 0.55 to 1.65 times the scale:
        // 5.5 to 16.5 for a scale of 10. The orange underside fades to nothing at the top.
        AddDisc(to, from + Vec3{34 * up * up + 6 * drift, 4 + 46 * up, 2 + 1.5f * static_cast<float>(i)},
                (0.55f + 1.1f * up) * scale, top, Mix(top, {255, 130, 60, 255}, 0.35f * (1 - up)));
    }
}
}

void BuildLavaRiver(Scenery& s)
{
    constexpr float Far = 56;
    constexpr float Rise = 9;
    constexpr float Margin = 120;
    if (s.Look.Waters->BeachSlope > 0)
    {
        Sea::BuildBeach(s);
        LavaSea(s).Build();
        return;
    }
    const float near = s.ApronFar() + 0.5f;
    // Has to ascend, so near + 24 must stay below Far. The tones passed to Sweep match these rows
    // one to one.
    const std::array<float, 5> rows = {near, near + 6, near + 14, near + 24, Far};
    const auto part = [&](std::size_t row) { return Clamp01((rows[row] - near) / (Far - near)); };
    const auto tone = [&](std::size_t row) { return Grey(1 - 0.45f * part(row)); };
    MeshData lava;
    Sweep(lava, {s.From - Margin, s.To + Margin}, 6, {tone(0), tone(1), tone(2), tone(3), tone(4)},
          [&](float x, std::size_t row) {
              return Vec3{x, s.MarkDipY(x, rows[row], s.WideHeight(x) + 0.3f + part(row) * Rise), rows[row]};
          });
    s.MakeMeshObject("LavaField", std::move(lava), FieldMaterial(s.Look));
}

void BuildVolcanoCones(Scenery& s)
{
    constexpr float Spacing = 300;
    struct Kind
    {
        float ByX;
        float Lift;
        float Z;
        float Radius;
        float Height;
        float Smoke; // size of its puffs
    };
    // A large cone further back takes turns with a smaller one in front.
    constexpr std::array<Kind, 2> Kinds = {{{40, 10, 176, 66, 50, 10}, {-55, 6, 128, 40, 32, 6}}};
    const Color32 low = Darken(ToColor32(s.Look.Ground->PeakB), 0.2f),
                  high = Mix(ToColor32(s.Look.Ground->PeakA), ToColor32(s.Look.Ground->Apron), 0.4f);
    MeshData cones, smoke;
    int seed = 0;
    // The places are multiples of 300, and the first lies at least 200 m before the start: From =
    // 0 begins at -300. The kinds alternate from that first cone.
    for (float x = std::floor((s.From - 200) / Spacing) * Spacing; x < s.To + Spacing; x += Spacing, ++seed)
    {
        const Kind& kind = Kinds[static_cast<std::size_t>(seed % 2)];
        // The height is read within the level's range, as cones also stand beyond its ends.
        const Vec3 foot{x + kind.ByX, s.WideHeight(std::clamp(x, s.From, s.To)) + kind.Lift, kind.Z};
        AddCone(cones, s, foot, kind.Radius, kind.Height, seed);
        // Starts at the crater, 2 m nearer to the camera, and shifts right by 4 for puffs of size
        // 10 and by 2 for size 6.
        AddSmoke(smoke, foot + Vec3{2 + 0.2f * (kind.Smoke - 6) * 2.5f, kind.Height, -2}, kind.Smoke, low, high, seed);
    }
    s.MakeMeshObject("VolcanoCones", std::move(cones));
    s.MakeMeshObject("VolcanoSmoke", std::move(smoke));
}
}
