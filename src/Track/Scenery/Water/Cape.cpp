/*
 * Builds the drop at the end of a course: a rock face in front, a lip along the land's far edge, a
 * flat sea at CapeLevel and a few props standing at that level. CapeFrom, a share of the level's
 * length, sets where this begins, and 0 or less turns it off. BuildCape is the entry and ends with
 * BuildCliff, while CapeSink, InCapeCliff and CapeLevel work from the same start so that other
 * scenery can fit itself to the cape.
 */
#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Scenery/Water/WaterShapes.h"

// Where the course ends high above the ocean: the land sinks, and a cliff falls away in front of the runners.
namespace Tornik::Track::WaterScenery
{
using namespace WaterShapes;

namespace
{
// Slate in beds, from the land's edge down.
class Cliff
{
public:
    static constexpr int Rows = 20;

    Cliff(const Scenery& s, float start) : _s(s), _start(start) {}

    void AddColumn(MeshData& to, Extent along) const;

private:
    static constexpr float Row = 0.35f, DeepRow = 1.4f; // metres
    static constexpr int Fine = 13;                     // rows that one sees from near

    [[nodiscard]] Vec3 At(int row, float x) const;
    [[nodiscard]] static Color32 ToneOf(int row);
    void AddSnow(MeshData& to, Extent along, int row) const;

    const Scenery& _s;
    const float _start;
};

Vec3 Cliff::At(int row, float x) const
{
    // The cliff begins at 0.4 of its height and reaches all of it 6 m after the start.
    const float i = static_cast<float>(row), grown = 0.4f + 0.6f * Clamp01((x - _start) / 6);
    const int fine = std::min(row - 1, Fine);
    // Row 0 is the edge, row 1 lies 0.28 m below it, then come 13 fine steps and 6 deep ones.
    // Fully grown, row 14 is 13 * 0.35 + 0.28 = 4.83 m down and row 20 is 13.23 m down.
    const float fall =
        row == 0 ? 0 : (static_cast<float>(fine) * Row + static_cast<float>(row - 1 - fine) * DeepRow) * grown + 0.28f;
    const float wave = row > 1 ? (Noise(0.11f * x + 2.3f * i, 5.9f) - 0.5f) * 0.45f : 0;
    // Beyond the track's ends the height of the nearer end is used. Each row lies 0.12 m further
    // to the front, so the face leans out towards its foot; the noise in z sets in from row 2,
    // which keeps the edge straight.
    return {x, _s.CourseHeight(std::clamp(x, 0.0f, _s.Track->Length())) - 0.3f - fall + wave,
            -3.29f - 0.12f * i + (Noise(0.35f * x + 1.7f * i, 4.1f) - 0.5f) * 0.45f * Clamp01(i - 1)};
}

Color32 Cliff::ToneOf(int row)
{
    constexpr std::array<Color32, 4> Slate = {
        {{96, 108, 156, 255}, {120, 132, 180, 255}, {70, 80, 124, 255}, {108, 120, 166, 255}}};
    // The modulo keeps the index in range even for a Hash of exactly 1, which would give 4.
    return Slate[static_cast<std::size_t>(4 * Hash(static_cast<float>(row), 3)) % Slate.size()];
}

// It lies on some beds, and thins out to both sides.
void Cliff::AddSnow(MeshData& to, Extent along, int row) const
{
    constexpr Color32 Snow{196, 208, 228, 255};
    constexpr float Most = 0.8f; // of the bed above
    // Noise up to 0.52 leaves bare rock; 0.62 gives 0.8 * 0.6 = 0.48 of the bed.
    const auto height = [row](float x)
    { return Most * Clamp01((Noise(0.19f * x + 5.1f * static_cast<float>(row), 7.7f) - 0.52f) * 6); };
    // Runs from the given row up to the one above, so row must be at least 1. The 5 cm to the
    // front keep the snow out of the rock's plane.
    const auto at = [&](float x, float up) { return Lerp(At(row, x), At(row - 1, x), up) + Vec3{0, 0, -0.05f}; };
    const float a = height(along.From), b = height(along.To);
    if (a > 0 || b > 0)
        AddQuad(to, {at(along.From, 0), at(along.From, a), at(along.To, b), at(along.To, 0)}, Snow, {0, 0.7f, -0.7f});
}

void Cliff::AddColumn(MeshData& to, Extent along) const
{
    constexpr Color32 Edge{214, 224, 240, 255}, BelowEdge{170, 184, 210, 255};
    const auto [x0, x1] = along;
    for (int row = 0; row < Rows; ++row)
    {
        // Corners depend only on row and x, so neighbouring columns share theirs and leave no gap.
        // The last bed asks for At(Rows), as there is one line more than there are beds.
        const Vec3 a = At(row, x0), b = At(row, x1), c = At(row + 1, x1), d = At(row + 1, x0);
        const Vec3 normal = FrontNormal(b - a, d - a);
        if (row == 0)
            AddQuad(to, {a, b, c, d}, {Edge, Edge, BelowEdge, BelowEdge}, normal);
        else
            AddQuad(to, {a, b, c, d}, ToneOf(row), normal);
        if (row > 2 && row % 3 == 0)
            AddSnow(to, along, row);
    }
}

void BuildCliff(Scenery& s, float start)
{
    constexpr float Step = 0.5f;
    constexpr float Beyond = 60; // of the land's end
    constexpr float LipFrom = 22.5f;
    constexpr float BesidePit = 0.25f; // whose rock is seen there
    const auto hasGround = [&s](float x) { return s.Track->HasGround(std::clamp(x, 0.0f, s.Track->Length())); };
    const Color32 apron = ToColor32(s.Look.Ground->Apron);
    const Color32 lip = Lighten(apron, 0.2f), back = Mix(apron, ToColor32(s.Look.Ground->HillFarB), 0.45f);
    const float far = s.ApronFar();
    const Cliff face(s, start);
    MeshData cliff;
    for (float x0 = start - 2; x0 < s.To + Beyond; x0 += Step)
    {
        const float x1 = x0 + Step;
        Loading::Pause();
        // With a pit from 100 on, the column from 99 to 99.5 stays, while the one from 99.5 to 100
        // looks at 100.25 and is left out.
        if (hasGround(x0 - BesidePit) && hasGround(x1 + BesidePit))
            face.AddColumn(cliff, {x0, x1});
        if (x0 < start + LipFrom)
            continue;
        const float y0 = s.ApronHeight(x0, far), y1 = s.ApronHeight(x1, far);
        const float up0 = 0.35f + 0.25f * Noise(0.2f * x0, 2), up1 = 0.35f + 0.25f * Noise(0.2f * x1, 2);
        // This quad rises over the last metre of the land, and the next one drops behind it to 0.5
        // m below the land, so the edge has thickness.
        AddQuad(cliff,
                {{x0, y0 - 0.05f, far - 1.2f},
                 {x0, y0 + up0, far - 0.2f},
                 {x1, y1 + up1, far - 0.2f},
                 {x1, y1 - 0.05f, far - 1.2f}},
                lip);
        AddQuad(cliff,
                {{x0, y0 + up0, far - 0.2f},
                 {x0, y0 - 0.5f, far + 0.6f},
                 {x1, y1 - 0.5f, far + 0.6f},
                 {x1, y1 + up1, far - 0.2f}},
                {lip, back, back, lip}, {0, 0, 1});
    }
    s.MakeMeshObject("CapeCliff", std::move(cliff),
                     s.Look.Materials->SnowMassMaterial ? s.Look.Materials->SnowMassMaterial
                                                        : s.Look.Materials->RockMaterial);
}
}

// Grows from 0 at the cape's start to 70 m over the ramp: 22.5 m on, SmoothStep gives 0.5 and the
// sink is 35 m.
float CapeSink(const Scenery& s, float x)
{
    constexpr float Depth = 70;
    constexpr float Ramp = 45;
    return s.Look.Waters->CapeFrom > 0 ? SmoothStep((x - s.Look.Waters->CapeFrom * s.LevelLength) / Ramp) * Depth : 0;
}

bool InCapeCliff(const Scenery& s, float x)
{
    // Shore::Build leaves out its slices from here on, so the fjord's rock ends where the cliff
    // takes over.
    return s.Look.Waters->CapeFrom > 0 && x >= s.Look.Waters->CapeFrom * s.LevelLength - 1;
}

float CapeLevel(const Scenery& s)
{
    constexpr float Drop = 34;
    // The 45 equals Ramp in CapeSink: the height is read where the sink is complete, or at the
    // level's end if that comes first. Change the two together.
    return s.WideHeight(std::min(s.Look.Waters->CapeFrom * s.LevelLength + 45, s.LevelLength)) - Drop;
}

void BuildCape(Scenery& s)
{
    constexpr float Far = 1400;
    const BiomeProfile& look = s.Look;
    if (look.Waters->CapeFrom <= 0 || !s.Track)
        return;
    const float start = look.Waters->CapeFrom * s.LevelLength;
    const float level = CapeLevel(s);
    if (!FarFjord(s)) // whose water is there already
    {
        MeshData sea;
        // Row 0 starts the sea 1 m before the land's far edge, so no gap opens there; row 1
        // carries it out to z 1400.
        Sweep(sea, {start - 60, s.To + 900}, 40,
              {ColorOr(look.Waters->BackdropA, {30, 58, 84, 255}), ColorOr(look.Waters->BackdropB, {10, 26, 44, 255})},
              [&](float x, std::size_t row) {
                  return Vec3{x, level, row == 0 ? s.ApronFar() - 1 : Far};
              });
        s.MakeMeshObject("CapeSea", std::move(sea), look.Materials->WaterMaterial);
    }
    const auto prop = [&s](const Template& what, Vec3 at, float scale, float turn)
    { Scenery::NoShadows(s.Place(what, at, turn, scale)); };
    if (look.Waters->CapeHeadland)
        prop(*look.Waters->CapeHeadland, {s.LevelLength + 60, level, 430}, 1.7f, -8);
    for (int i = 0; i < 3 && look.Waters->CapeRocks; ++i)
    {
        const float n = static_cast<float>(i);
        prop(*look.Waters->CapeRocks, {start + 70 + 80 * n, level, 330 + 70 * n}, 2.4f + 0.5f * n, 25 * n);
    }
    BuildCliff(s, start);
}
}
