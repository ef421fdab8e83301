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
constexpr int CliffRows = 16;

Color32 SchistAt(Vec3 p, int row)
{
    constexpr Color32 Plain{28, 38, 58, 255}, Middle{42, 54, 80, 255}, Deep{18, 24, 38, 255}, Lit{58, 70, 96, 255},
        Snow{196, 208, 228, 255};
    if (row > 1 && row % 3 == 1 && Noise(0.3f * p.X + static_cast<float>(row), 7.7f) > 0.55f)
        return Snow;
    const float bed = (0.93f * p.Y - 0.37f * p.X) / 0.55f + 0.8f * Noise(0.12f * p.X, 0.2f * p.Y);
    const float in = bed - 4 * std::floor(bed / 4);
    return in < 1 ? Plain : in < 2 ? Middle : in < 3 ? Deep : in < 3.5f ? Lit : Plain;
}

void BuildCliff(Scenery& s, float start)
{
    constexpr float Step = 0.5f;
    constexpr float Beyond = 60; // of the land's end
    constexpr float LipFrom = 22.5f;
    constexpr Color32 Edge{214, 224, 240, 255}, BelowEdge{170, 184, 210, 255};
    const auto at = [&](int row, float x)
    {
        const float i = static_cast<float>(row), grown = Clamp01((x - start) / 6);
        const float fall =
            row == 0 ? 0
                     : (std::min(i - 1, 6.0f) * 0.35f + std::max(i - 7, 0.0f) * 1.4f) * (0.4f + 0.6f * grown) + 0.28f;
        return Vec3{x, s.CourseHeight(std::clamp(x, 0.0f, s.Track->Length())) - 0.3f - fall,
                    -3.29f - 0.12f * i + (Noise(0.35f * x + 1.7f * i, 4.1f) - 0.5f) * 0.45f * Clamp01(i - 1)};
    };
    const auto isByPit = [&s](float x) // there one sees past the bank that lies before it
    {
        constexpr int Beside = 7;
        for (int by = -Beside; by <= Beside; ++by)
            if (!s.Track->HasGround(std::clamp(x + static_cast<float>(by), 0.0f, s.Track->Length())))
                return true;
        return false;
    };
    const Color32 apron = ToColor32(s.Look.Ground->Apron);
    const Color32 lip = Lighten(apron, 0.2f), back = Mix(apron, ToColor32(s.Look.Ground->HillFarB), 0.45f);
    const float far = s.ApronFar();
    MeshData cliff;
    for (float x0 = start - 2; x0 < s.To + Beyond; x0 += Step)
    {
        const float x1 = x0 + Step;
        Loading::Pause();
        for (int row = 0; row < CliffRows && !isByPit(x0); ++row)
        {
            const Vec3 a = at(row, x0), b = at(row, x1), c = at(row + 1, x1), d = at(row + 1, x0);
            const Vec3 normal = FrontNormal(b - a, d - a);
            if (row == 0)
                AddQuad(cliff, {a, b, c, d}, {Edge, Edge, BelowEdge, BelowEdge}, normal);
            else
                AddQuad(cliff, {a, b, c, d},
                        {SchistAt(a, row), SchistAt(b, row), SchistAt(c, row + 1), SchistAt(d, row + 1)}, normal);
        }
        if (x0 < start + LipFrom)
            continue;
        const float y0 = s.ApronHeight(x0, far), y1 = s.ApronHeight(x1, far);
        const float up0 = 0.35f + 0.25f * Noise(0.2f * x0, 2), up1 = 0.35f + 0.25f * Noise(0.2f * x1, 2);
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

float CapeSink(const Scenery& s, float x)
{
    constexpr float Depth = 70;
    constexpr float Ramp = 45;
    return s.Look.Waters->CapeFrom > 0 ? SmoothStep((x - s.Look.Waters->CapeFrom * s.LevelLength) / Ramp) * Depth : 0;
}

bool InCapeCliff(const Scenery& s, float x)
{
    return s.Look.Waters->CapeFrom > 0 && x >= s.Look.Waters->CapeFrom * s.LevelLength - 1;
}

void BuildCape(Scenery& s)
{
    constexpr float Drop = 34;
    constexpr float Far = 1400;
    const BiomeProfile& look = s.Look;
    if (look.Waters->CapeFrom <= 0 || !s.Track)
        return;
    const float start = look.Waters->CapeFrom * s.LevelLength;
    const float level = s.WideHeight(std::min(start + 45, s.LevelLength)) - Drop;
    if (!FarFjord(s)) // whose water is there already
    {
        MeshData sea;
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
