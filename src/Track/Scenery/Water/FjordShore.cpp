/*
 * Builds the rock between the course's edge and the water in front of it, one Shore for each lake
 * of the section. Build walks along x in slices of 1 m; for each it asks SnowTo how far the snow
 * hangs, splits the slope into bands by u and has At turn x and u into points. Boulders gather in
 * a mesh of their own during the same walk. Heights come from the course and the water, and the
 * variation from noise over position, so neighbouring slices meet.
 */
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

// Where the course runs along a fjord: snowy rock that falls from its edge into the water, with boulders at its foot.
namespace Tornik::Track
{
using namespace WaterShapes;

namespace
{
class Shore
{
public:
    // Only the overlap of the section and the water sheet is built; without one, Build makes no
    // slices.
    Shore(Scenery& s, const FrontWater::Sheet& water)
        : _s(s), _along{std::max(s.From, water.Along.From), std::min(s.To, water.Along.To)}, _water(s, water),
          _snow(Mix(ToColor32(s.Look.Ground->Apron), ToColor32(s.Look.Ground->HillMidB), 0.12f)),
          _shade(Mix(ToColor32(s.Look.Ground->HillFarA), ToColor32(s.Look.Ground->HillFarB), 0.7f)),
          _rock(ColorOr(s.Look.Ground->PeakRock, {58, 62, 72, 255})), _wet(Mix(_rock, {30, 44, 96, 255}, 0.45f))
    {
    }

    void Build()
    {
        constexpr int Bands = 6, Snowy = 2; // from the course down
        // Spreads the bands so that one border falls on the snow line: for snow at 0.4 the values
        // of u are 0, 0.2, 0.4, 0.55, 0.7, 0.85 and 1.
        const auto between = [](float snow, int k)
        {
            const auto band = static_cast<float>(k);
            return k <= Snowy ? snow * band / Snowy : Lerp(snow, 1, (band - Snowy) / (Bands - Snowy));
        };
        MeshData shore;
        for (float x0 = std::max(_along.From, -10.0f); x0 < _along.To; x0 += 1)
        {
            const float x1 = std::min(x0 + 1, _along.To);
            // Asks 1 cm inside the slice, so one that ends exactly at a pit's edge is kept.
            if (!HasGround(x0 + 0.01f) || !HasGround(x1 - 0.01f) || WaterScenery::InCapeCliff(_s, x1))
                continue;
            Loading::Pause();
            const float taper0 = PitTaper(x0), taper1 = PitTaper(x1), snow0 = SnowTo(x0), snow1 = SnowTo(x1);
            for (int k = 0; k < Bands; ++k)
            {
                const Vec3 a = At(x0, between(snow0, k), taper0), b = At(x1, between(snow1, k), taper1),
                           c = At(x1, between(snow1, k + 1), taper1), d = At(x0, between(snow0, k + 1), taper0);
                // Two triangles instead of a quad: each gets its own normal and tone, which gives
                // the rock its facets.
                AddFacet(shore, a, b, d, k < Snowy);
                AddFacet(shore, d, b, c, k < Snowy);
            }
            // PitTaper moves in steps of 0.2, so this asks for a full 1: no pit within 2.5 m.
            if (taper0 > 0.9f)
                AddBoulders(x0);
        }
        _s.MakeMeshObject("FjordShore", std::move(shore),
                          _s.Look.Materials->SnowMassMaterial ? _s.Look.Materials->SnowMassMaterial
                                                              : _s.Look.Materials->ApronMaterial);
        if (!_boulders.Positions.empty())
            _s.MakeMeshObject("FjordShoreBoulders", std::move(_boulders), _s.Look.Materials->RockMaterial);
    }

private:
    static constexpr float Lip = 0.3f;    // below the course's edge
    // With 1.35, u at 0.5 has fallen only about 0.39 of the way. SnowTo and AddBoulders undo this
    // with 1 / Steep, so the three have to agree.
    static constexpr float Steep = 1.35f; // above 1: its upper part falls less than the lower one

    [[nodiscard]] float Clamped(float x) const { return std::clamp(x, 0.0f, _s.Track->Length()); }
    [[nodiscard]] bool HasGround(float x) const { return _s.Track->HasGround(Clamped(x)); }
    [[nodiscard]] float CourseAt(float x) const { return _s.CourseHeight(Clamped(x)); }

    // 0 at the edge of a pit, 1 from 3 m away.
    [[nodiscard]] float PitTaper(float x) const
    {
        // Looks both ways in steps of 0.5 m: a pit first met at 1.5 m gives 1 / 2.5 = 0.4.
        for (float away = 0.5f; away <= 3; away += 0.5f)
            if (!HasGround(x - away) || !HasGround(x + away))
                return std::min(1.0f, (away - 0.5f) / 2.5f);
        return 1;
    }

    [[nodiscard]] float WaterAt(float x) const
    {
        constexpr float Without = 3;
        // Off the sheet, or without a front lake, a level 3 m below the course stands in, so the
        // slope still has a height to end at.
        return _s.Look.Waters->FrontLake && _water.Covers(x) ? _water.LevelAt(x) : CourseAt(x) - Without;
    }

    [[nodiscard]] float TopAt(float x) const { return CourseAt(x) - Lip - 0.06f * Noise(0.9f * x, 1.3f); }
    // At least 0.7 m under the water and 2.6 m below the top, so the depth that others divide by
    // is never 0.
    [[nodiscard]] float FootAt(float x) const { return std::min(WaterAt(x) - 0.7f, TopAt(x) - 2.6f); }

    // u is 0 at the course's edge and 1 below the water.
    [[nodiscard]] Vec3 At(float x, float u, float taper) const
    {
        constexpr float TopZ = -3.04f;
        const float top = TopAt(x), foot = FootAt(x), high = std::clamp(top - WaterAt(x), 0.0f, 4.0f);
        // The foot comes further out where the course stands high: 3 m above the water add 0.75 m.
        const float out = 2.6f * Noise(0.33f * x + 4.4f, 2.9f) + 0.6f + 0.6f * Noise(1.1f * x, 6.1f) + 0.25f * high;
        const float hollow = std::sin(Pi * u) * 0.3f * (Noise(0.6f * x + 2 * u, 5.5f) - 0.35f);
        // The hollow is 0 at both ends, which keeps top and foot in place. A taper of 0 flattens
        // the whole slope to TopZ, so nothing sticks out beside a pit.
        return {x, Lerp(top, foot, std::pow(u, Steep)), TopZ - (out * u + hollow) * taper};
    }

    // How far down snow hangs over the edge, as a u: one line along the whole shore, above where waves reach.
    [[nodiscard]] float SnowTo(float x) const
    {
        constexpr float Least = 0.1f, Waves = 0.6f;
        const float top = TopAt(x), low = CourseAt(x) - 0.5f - 1.1f * Noise(0.45f * x + 2.2f, 1.7f);
        // Ends 0.6 m above the water where it can, but 0.1 m of snow stays even on a low shore.
        const float hangs = std::max(top - std::max(low, WaterAt(x) + Waves), Least);
        // Turns metres into a u: 1 m of a depth of 2.6 is a share of 0.385, which gives a u of
        // about 0.49.
        return std::pow(std::min(hangs / (top - FootAt(x)), 1.0f), 1 / Steep);
    }

    void AddFacet(MeshData& shore, Vec3 a, Vec3 b, Vec3 c, bool isSnow) const
    {
        AddQuad(shore, {a, b, c, c}, isSnow ? _snow : Tone((a + b + c) * (1 / 3.0f)), FrontNormal(b - a, c - a));
    }

    [[nodiscard]] Color32 Tone(Vec3 at) const
    {
        // Judged at the facet's centre, from the water up: wet rock, a thin line of foam, damp
        // rock to about half a metre, then dry rock.
        constexpr Color32 Foam{232, 240, 246, 255};
        const float up = at.Y - WaterAt(at.X), down = CourseAt(at.X) - at.Y;
        if (up < 0.1f)
            return _wet;
        if (up < 0.18f)
            return Foam;
        if (up < 0.5f + 0.15f * Noise(0.5f * at.X + 1.7f, 0.8f * at.Y))
            return Mix(_wet, _rock, 0.35f);
        return Mix(_shade, _rock, 0.55f * Noise(0.9f * at.X + 4.1f, 1.6f * down));
    }

    void AddBoulders(float x)
    {
        const float some = Noise(0.37f * x + 3.3f, 7.1f), top = CourseAt(x) - Lip, water = WaterAt(x);
        // The higher the course, the more boulders: the threshold falls from 0.42 at 1.4 m above
        // the water to 0.22 at 2.9 m.
        if (some <= 0.42f - 0.2f * Clamp01((CourseAt(x) - water - 1.4f) / 1.5f))
            return;
        // Metres below the edge at which the boulder sits, ending 5 cm above the water. With 1.2 m
        // of a depth of 3.7, u becomes about 0.43.
        const float over = std::min(1.2f * Noise(1.3f * x, 2.2f) + 0.6f, top - water - 0.05f);
        const float depth = top - std::min(water - 0.7f, top - 2.6f);
        const float u = Clamp01(std::pow(std::max(over, 0.05f) / std::max(depth, 0.5f), 1 / Steep));
        const float size = 0.4f + 0.7f * Clamp01((some - 0.3f) * 2);
        AddBoulder(At(x + 0.5f, u, 1) + Vec3{0, 0.05f, 0.15f}, size, x);
        if (some > 0.62f)
            AddBoulder(At(x + 0.1f, std::min(1.0f, 1.3f * u + 0.05f), 1) + Vec3{0, 0.05f, 0.1f}, 0.6f * size, x + 7.7f);
    }

    void AddBoulder(Vec3 at, float size, float seed)
    {
        constexpr int Sides = 6;
        constexpr float BelowEdge = 0.15f; // of the course, or it would hide the runners' feet
        // The apex lies 0.7 of the size above the centre, so a centre 0.5 m below the course
        // allows (0.5 - 0.15) / 0.7 = 0.5. Too little room gives a small or negative size, and the
        // boulder is dropped.
        size = std::min(size, (CourseAt(at.X) - BelowEdge - at.Y) / 0.7f);
        if (size < 0.2f)
            return;
        const auto corner = [&](int i, bool isFoot)
        {
            // The modulo makes corner 6 the same as corner 0, which closes the ring.
            const float k = static_cast<float>(i % Sides);
            const float angle = 2 * Pi * (k + 0.35f * Noise(k + seed, 0.5f)) / Sides;
            const float r = (0.8f + 0.4f * Noise(1.7f * seed + k, 3.3f)) * size;
            const Vec2 wide = isFoot ? Vec2{1.3f, 0.8f} : Vec2{0.75f, 0.5f};
            const float y = isFoot ? -0.45f : 0.35f + 0.25f * Noise(2 * k + seed, 6);
            return at + Vec3{wide.X * r * std::cos(angle), y * size, wide.Y * r * std::sin(angle)};
        };
        const Color32 side = Mix(_rock, _shade, 0.55f); // no darker than what one has to jump over
        const Vec3 apex = at + Vec3{0.1f * size, 0.7f * size, 0};
        for (int k = 0; k < Sides; ++k)
        {
            const Vec3 a = corner(k, true), b = corner(k, false), c = corner(k + 1, false), d = corner(k + 1, true);
            AddQuad(_boulders, {a, b, c, d}, {_rock, side, side, _rock}, FrontNormal(b - a, d - a));
            // The apex is given twice, so each piece of the snow cap is a triangle.
            AddQuad(_boulders, {b, apex, apex, c}, _snow, UpNormal(apex - b, c - b));
        }
    }

    Scenery& _s;
    const Extent _along;
    const FrontWater _water;
    // Initialised in this order: _wet is mixed from _rock and has to stay after it.
    const Color32 _snow, _shade, _rock, _wet;
    // Filled while Build runs and moved out at its end, so a Shore is built once.
    MeshData _boulders;
};
}

void WaterScenery::BuildFjordShore(Scenery& s)
{
    if (!s.Look.Waters->FjordSpits || !s.Track)
        return;
    for (const FrontWater::Sheet& lake : FrontWater::LakesOf(s))
        Shore(s, lake).Build();
}
}
