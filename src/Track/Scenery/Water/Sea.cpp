#include "Track/Scenery/Water/Sea.h"

#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/Backdrop.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Villages.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/SeaBridge.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Scenery/Water/WaterShapes.h"

namespace Tornik::Track
{
using namespace WaterShapes;

namespace
{
constexpr float BridgeDrop = 22; // but where water lies before the course, it's the same below the bridge
constexpr float BeachWidth = 4;
constexpr float HeadlandZ = 150;
constexpr float Margin = 200; // of sea beyond the land

float DropAt(const Scenery& s, float x)
{
    if (s.OnBridge(x) || SeaBridge::BridgeWeight(s, x) > 0.01f)
        return s.Look.Waters->FrontLake ? s.Look.Waters->FrontLakeDrop : BridgeDrop;
    return s.Look.Waters->SeaDrop > 0      ? s.Look.Waters->SeaDrop
           : s.Look.Waters->BeachSlope > 0 ? s.Look.Waters->BeachSlope
                                           : -0.25f;
}

constexpr float NearFreq = 0.011f, NearSeed = 0.01f; // of the relief of those that may have a village

float TopOf(const Scenery& s, const WaterPlan::Headland& land, float freq, float seed, float x)
{
    const float round = std::sin(Pi * Clamp01((x - land.From) / (land.To - land.From)));
    const float large = Noise(freq * x + seed, 0.7f * seed), middle = Noise(3.1f * freq * x + seed, seed),
                small = Noise(6.3f * freq * x + 1.3f * seed, seed);
    return WaterScenery::SeaLevel(s, x) - 0.4f +
           round * round * land.Height * (0.72f + 0.28f * large + 0.16f * (middle - 0.5f) + 0.2f * (small - 0.5f));
}

void BuildHeadland(Scenery& s, const WaterPlan::Headland& land, Color32 top, Color32 bottom, float freq, float seed)
{
    constexpr float Step = 6;
    constexpr float Shown = 0.15f; // of the hump, from where it has shallows
    const Color32 shallow = ToColor32(s.Look.Waters->BackdropC);
    MeshData mesh;
    const auto hump = [&land](float x) { return std::sin(Pi * Clamp01((x - land.From) / (land.To - land.From))); };
    const auto foot = [&](float x, float crest)
    {
        const float deep = WaterScenery::SeaLevel(s, x) - 8;
        if (!s.Look.Waters->SeaPatchFollowsBeach)
            return deep;
        return std::min(crest - 0.2f, std::min(crest - 0.2f, deep) + (1 - std::sqrt(hump(x))) * 7.6f);
    };
    float left = land.From, leftY = TopOf(s, land, freq, seed, left);
    for (float x = land.From + Step; x <= land.To + Step / 2; x += Step)
    {
        const float y = TopOf(s, land, freq, seed, x);
        if (s.Look.Waters->SeaPatchFollowsBeach && hump(left) > Shown && hump(x) > Shown)
        {
            const float y0 = WaterScenery::SeaLevel(s, left) + 0.04f, y1 = WaterScenery::SeaLevel(s, x) + 0.04f;
            AddQuad(
                mesh,
                {{left, y0, land.Z - 2.2f}, {x, y1, land.Z - 2.2f}, {x, y1, land.Z + 0.2f}, {left, y0, land.Z + 0.2f}},
                shallow);
        }
        AddQuad(mesh,
                {{left, leftY, land.Z}, {x, y, land.Z}, {x, foot(x, y), land.Z}, {left, foot(left, leftY), land.Z}},
                {top, top, bottom, bottom});
        left = x;
        leftY = y;
    }
    s.MakeMeshObject("Cape", std::move(mesh), s.Look.Materials->HillMaterial);
}

// Slopes of the water at which something begins to hide it and does so altogether.
constexpr Vec2 DuneSlope{0.04f, 0.1f}, LandSlope{0.1f, 0.15f};

// How much of it is needed at x: from 0 to 1.
float SlopeShare(const Scenery& s, float x, Vec2 slope)
{
    constexpr float Around = 25;              // metres to both sides, over which the course's fall is taken
    constexpr Vec2 SlopeAtMark{0.13f, 0.16f}; // landmarks stay free as long as they may
    constexpr float Free = 30, Full = 55;     // metres from one
    float nearest = Full;
    for (const float part : s.Look.LandmarkAt)
        nearest = std::min(nearest, std::abs(x - part * s.LevelLength));
    const auto [from, to] = Lerp(SlopeAtMark, slope, SmoothStep(Free, Full, nearest));
    const float fall = std::abs(s.WideHeight(x + Around) - s.WideHeight(x - Around)) / (2 * Around);
    return s.InHeroClear(x - 4, x + 4) || s.OnBridge(x) ? 0 : SmoothStep(from, to, fall);
}
}

float WaterScenery::SeaLevel(const Scenery& s, float x)
{
    return s.WideHeight(x) - DropAt(s, x);
}

float WaterScenery::SeaNearZ(const Scenery& s)
{
    return s.ApronFar() + (s.Look.Waters->BeachSlope > 0 ? BeachWidth : 0);
}

void WaterScenery::BuildSea(Scenery& s)
{
    constexpr float Step = 12;
    const Color32 near = ToColor32(s.Look.Waters->BackdropA), far = ToColor32(s.Look.Waters->BackdropB),
                  surf = ToColor32(s.Look.Waters->BackdropC);
    const std::vector<float> open = {SeaNearZ(s), 34, 60, 110, 200, 420};
    std::vector<float> below = {s.Look.Waters->FrontLake ? FrontWater::NearZ : -45, 34, 60, 110, 200, 420};
    if (s.Look.Waters->BridgeShoreDip)
        below.insert(below.begin(), -220);
    // Below a bridge it goes on from the water before the course, under whose waves it begins.
    constexpr float BelowWaves = 0.1f;
    std::optional<FrontWater> front;
    if (s.Look.Waters->FrontLake && s.Track)
        front.emplace(s, FrontWater::OfLook(s));
    MeshData sea;
    for (float x0 = s.From - Margin; x0 < s.To + Margin; x0 += Step)
    {
        const float x1 = x0 + Step;
        const bool isBridge = s.OnBridge(x0) || s.OnBridge(x1);
        const float drop = std::max(DropAt(s, x0), DropAt(s, x1));
        const float y0 = s.WideHeight(x0) - drop, y1 = s.WideHeight(x1) - drop;
        const std::vector<float>& rows = isBridge ? below : open;
        for (std::size_t i = 0; i + 1 < rows.size(); ++i)
        {
            const auto color = [&](std::size_t row)
            {
                const float part = static_cast<float>(row) / static_cast<float>(rows.size() - 1);
                return Mix(near, far, part * part);
            };
            const bool meetsFront = isBridge && front && i == 0;
            AddQuad(sea,
                    {{x0, meetsFront ? front->LevelAt(x0) - BelowWaves : y0, rows[i]},
                     {x1, meetsFront ? front->LevelAt(x1) - BelowWaves : y1, rows[i]},
                     {x1, y1, rows[i + 1]},
                     {x0, y0, rows[i + 1]}},
                    {color(i), color(i), color(i + 1), color(i + 1)});
        }
        if (isBridge)
            continue;
        const float z = open.front(), width = 1.6f * Noise(0.07f * x0, 3.3f) + 1.2f;
        AddQuad(sea,
                {{x0, y0 + 0.03f, z}, {x1, y1 + 0.03f, z}, {x1, y1 + 0.03f, z + width}, {x0, y0 + 0.03f, z + width}},
                {surf, surf, near, near});
    }
    s.MakeMeshObject("Sea", std::move(sea), s.Look.Materials->WaterMaterial);
    SeaBridge::BuildBridge(s);
    if (s.Look.Waters->SeaDrop > 0)
        CityScenery::BuildQuayWall(s);
    if (s.Look.Waters->BeachSlope > 0)
    {
        Sea::BuildBeach(s);
        Sea::BuildDunes(s);
        Sea::BuildHeadlands(s);
        Villages::PlaceVillage(s);
    }
    if (s.IsCity() && !s.Look.Waters->NaturalShore)
        CityScenery::BuildCityBackdrop(s);
    else
        Backdrop::BuildRidge(s, {"Islands", s.From - 260, s.To + 260, 300, 14, 9, 12,
                                 Mix(ToColor32(s.Look.Ground->HillFarA), far, 0.35f),
                                 Mix(ToColor32(s.Look.Ground->HillFarB), far, 0.55f), 0.005f, 17.3f});
}

float Sea::HeadlandTop(const Scenery& s, const WaterPlan::Headland& land, float x)
{
    return TopOf(s, land, NearFreq, NearSeed * land.From, x);
}

void Sea::BuildBeach(Scenery& s)
{
    constexpr std::array<float, 4> Parts = {0, 0.3f, 0.65f, 1};
    const Color32 dry = ToColor32(s.Look.Course->SkirtA),
                  wet = Mix(ToColor32(s.Look.Course->SkirtB), ToColor32(s.Look.Course->Water), 0.3f);
    const auto tone = [&](std::size_t row) { return Mix(dry, wet, Parts[row] * Parts[row]); };
    MeshData beach;
    Sweep(beach, {s.From - Margin, s.To + Margin}, s.ApronStep(), {tone(0), tone(1), tone(2), tone(3)},
          [&](float x, std::size_t row)
          {
              const float land = s.ApronHeight(x, s.ApronFar());
              const float sea = s.WideHeight(x) - s.Look.Waters->BeachSlope - 0.05f;
              return Vec3{x, Lerp(land, sea, SmoothStep(Parts[row])), s.ApronFar() + BeachWidth * Parts[row]};
          });
    s.MakeMeshObject("ApronBerm", std::move(beach));
}

void Sea::BuildDunes(Scenery& s)
{
    constexpr float Height = 5.5f;
    constexpr std::size_t Near = 5;                                            // rows of the dunes themselves
    constexpr std::array<float, 8> Depths = {-1, 1.5f, 4, 7, 11, 30, 70, 120}; // from the beach on
    constexpr std::array<float, 8> Parts = {0, 0.35f, 0.75f, 1, 0.9f, 0.9f, 0.95f, 1};
    const Color32 low = ToColor32(s.Look.Course->SkirtA), high = Mix(low, ToColor32(s.Look.Ground->HillFarA), 0.5f);
    const auto tone = [&](std::size_t row)
    { return row < Near ? Mix(low, high, Parts[row]) : ToColor32(s.Look.Ground->Apron); };
    const auto at = [&](float x, std::size_t row)
    {
        const float share = SlopeShare(s, x, row < Near ? DuneSlope : LandSlope);
        const float crest = Height * (0.75f + 0.5f * Noise(0.045f * x, 8.1f + 0.02f * Depths[row]));
        const float land = s.ApronHeight(x, s.ApronFar()) - 0.3f, sunk = WaterScenery::SeaLevel(s, x) - 0.5f;
        return Vec3{x, Lerp(sunk, land + Parts[row] * crest, share), s.ApronFar() + Depths[row]};
    };
    MeshData dunes;
    const float step = s.ApronStep();
    for (float x = s.From - Margin; x < s.To + Margin; x += step)
        if (SlopeShare(s, x, DuneSlope) > 0 || SlopeShare(s, x + step, DuneSlope) > 0)
            Sweep(dunes, {x, x + step}, step, {tone(0), tone(1), tone(2), tone(3), tone(4), tone(5), tone(6), tone(7)},
                  at);
    if (!dunes.Positions.empty())
        s.MakeMeshObject("ApronDunes", std::move(dunes));
}

bool Sea::IsLand(const Scenery& s, float x)
{
    return s.Look.Waters->BeachSlope > 0 && SlopeShare(s, x, LandSlope) > 0;
}

void Sea::BuildHeadlands(Scenery& s)
{
    const Color32 far = ToColor32(s.Look.Waters->BackdropB);
    const Color32 top = Mix(ToColor32(s.Look.Ground->HillFarA), {118, 110, 98, 255}, 0.55f),
                  bottom = Mix(ToColor32(s.Look.Ground->HillFarB), {66, 62, 58, 255}, 0.5f);
    s.Water.Headlands.clear();
    for (float x = s.From - 320 + 200 * s.Next01(); x < s.To + 320; x += 760 + 520 * s.Next01())
    {
        const float length = 150 + 120 * s.Next01();
        const WaterPlan::Headland land{x, x + length, 9 + 9 * s.Next01(), HeadlandZ};
        s.Water.Headlands.push_back(land);
        BuildHeadland(s, land, top, bottom, NearFreq, NearSeed * x);
    }
    for (float x = s.From - 500 + 300 * s.Next01(); x < s.To + 500; x += 700 + 700 * s.Next01())
    {
        const float length = 300 + 300 * s.Next01();
        BuildHeadland(s, {x, x + length, 14 + 10 * s.Next01(), 260}, Mix(top, far, 0.5f), Mix(bottom, far, 0.6f),
                      0.006f, 0.013f * x);
    }
}
}
