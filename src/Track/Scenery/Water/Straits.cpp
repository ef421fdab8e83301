/*
 * Plans where water comes up to the course, shapes the land around it and builds its surface.
 * CollectStraits has to run first: it fills s.Water with straits and pockets, each with a level of
 * its own, and the other functions read them from there. StraitApron and StraitSink lower the
 * ground, FjordLevel bends the fjord's level to that of the straits, and BuildStraitWater lays the
 * water at the same levels, so that land and water fit together.
 */
#include "Core/Track/TrackProfile.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Routes/BridgeHump.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

// Where water reaches from the fjord to the course: below a bridge, and around landmarks that stand in it.
namespace Tornik::Track::WaterScenery
{
using namespace WaterShapes;

namespace
{
constexpr float Ramp = 14;      // over which the land sinks beside a strait
constexpr float FjordRamp = 42; // and over which the fjord takes its level

struct Mark // a landmark of the look
{
    float X;
    float HalfWidth;
    float Depth;
};

std::optional<Mark> MarkAt(const Scenery& s, std::size_t i)
{
    const BiomeProfile& look = s.Look;
    // An index has to exist in all three lists to count as a landmark; the scales may be fewer and
    // default to 1.
    if (i >= std::min({look.Landmarks.size(), look.LandmarkAt.size(), look.LandmarkDepth.size()}))
        return std::nullopt;
    const float width = Scenery::MeshWidth(look.Landmarks[i], 0);
    if (width <= 0)
        return std::nullopt;
    const float scale = i < look.LandmarkScales.size() ? look.LandmarkScales[i] : 1;
    // LandmarkAt is a part of the level's length: 0.5 in a level of 1000 m stands at 500.
    return Mark{look.LandmarkAt[i] * s.LevelLength, scale * width / 2, look.LandmarkDepth[i]};
}

// The foot of the highest rise of the course within that part of the level; none when it's too small for a bridge.
std::optional<Extent> BridgeAt(const Scenery& s, float from, float to)
{
    constexpr float Smallest = 8;
    // Reads the track without a check, so the caller has to make sure that there is one.
    const float length = s.Track->Length();
    const Extent hump = FindHump({from * length, to * length}, [&](float x) { return s.CourseHeight(x); });
    return hump.To - hump.From > Smallest ? std::optional(Extent{hump.From, hump.To}) : std::nullopt;
}

float StraitWeight(const Scenery& s, float x)
{
    float weight = 0;
    // 1 between the ends of a strait and 0 from 14 m outside; at 7 m outside it is -7 / 14 + 1 =
    // 0.5. Where straits overlap the larger weight counts, so the land doesn't sink twice.
    for (const WaterPlan::Strait& strait : s.Water.Straits)
        weight = std::max(weight, SmoothStep(std::min(x - strait.From, strait.To - x) / Ramp + 1));
    return weight;
}

// The distance to the nearest of the four edges decides: 1 within the pocket, fading to 0 over 3 m
// outside.
float PocketWeight(const WaterPlan::Pocket& pocket, float x, float z)
{
    constexpr float Soft = 3;
    return SmoothStep(
        std::min(std::min(x - pocket.From, pocket.To - x), std::min(z - pocket.NearZ, pocket.FarZ - z)) / Soft + 1);
}

// The mean of 120 m, so that no step of the course shows in it.
float RawFjordLevel(const Scenery& s, float x)
{
    constexpr float Reach = 60;
    constexpr float Step = 15;
    const BiomeProfile& look = s.Look;
    float sum = 0;
    // Nine samples, from -60 to 60 in steps of 15. Beyond the ends of the level the end itself is
    // sampled again, five times of nine at x = 0.
    for (float by = -Reach; by <= Reach; by += Step)
        sum += s.WideHeight(std::clamp(x + by, 0.0f, s.LevelLength));
    float drop = look.Waters->FarFjordDrop > 0 ? look.Waters->FarFjordDrop : 0.9f;
    // A look can let the fjord drop further from some part of the level on. The change takes 6 %
    // of the length: from 0.5 in 1000 m it runs from 500 to 560.
    if (look.Waters->FarFjordDropTo > drop && look.Waters->FarFjordDropFrom > 0)
        drop = Lerp(drop, look.Waters->FarFjordDropTo,
                    SmoothStep((x / s.LevelLength - look.Waters->FarFjordDropFrom) / 0.06f));
    return sum / (2 * Reach / Step + 1) - drop;
}

// The road beside it, which often falls before it climbs to a bridge, stays dry.
float StraitLevel(const Scenery& s, Extent along)
{
    constexpr float BelowRoad = 0.8f;
    float level = RawFjordLevel(s, along.Middle());
    // The strait is level, so the lowest spot of the road along it and both its ramps sets the
    // limit: a road that dips to 10 keeps the water at 9.2 or lower.
    for (float x = along.From - Ramp; x <= along.To + Ramp; x += 1)
        level = std::min(level, s.CourseHeight(std::clamp(x, 0.0f, s.LevelLength)) - BelowRoad);
    return level;
}

void AddStrait(Scenery& s, Extent along, float level)
{
    // Straits meet when their ramps overlap, that is with less than 28 m between them.
    const auto meets = [=](const WaterPlan::Strait& other)
    { return other.From - Ramp < along.To + Ramp && along.From - Ramp < other.To + Ramp; };
    auto& straits = s.Water.Straits;
    // The lowest level among those that meet wins, as raising one could flood the road beside it.
    for (const WaterPlan::Strait& other : straits)
        level = meets(other) ? std::min(level, other.Level) : level;
    straits.push_back({along.From, along.To, level});
    for (WaterPlan::Strait& other : straits) // one water, where they meet
        other.Level = meets(other) ? level : other.Level;
}
}

void CollectStraits(Scenery& s)
{
    constexpr float Widest = 55; // half of it
    const BiomeProfile& look = s.Look;
    // Cleared before the checks, so that a scenery without a track or with FarOnly ends up with no
    // water from an earlier call.
    s.Water = {};
    if (!s.Track || s.FarOnly)
        return;
    CollectHarbors(s);
    // These vectors aren't positions: X is the index of a landmark, Y an offset to the water's
    // level, and Z how far the pocket reaches behind the landmark's depth.
    for (const Vec3& pocket : look.Waters->WaterPockets)
        if (const auto mark = MarkAt(s, static_cast<std::size_t>(std::max(pocket.X, 0.0f))))
            s.Water.Pockets.push_back({mark->X - mark->HalfWidth, mark->X + mark->HalfWidth, mark->Depth - 3,
                                       mark->Depth + pocket.Z, s.WideHeight(mark->X) + pocket.Y - 0.2f});
    if (const auto hump = BridgeAt(s, look.Routes->BridgeHumpFrom, look.Routes->BridgeHumpTo))
    {
        // Starts 2 m inside the hump at either end; as BridgeAt wants more than 8 m, over 4 m
        // remain.
        const Extent below{hump->From + 2, hump->To - 2};
        const bool meetsFront = look.Waters->FrontLake && look.Waters->FrontSeaLevel;
        // Takes the front water's own level where the two join, or a step would show between them.
        AddStrait(s, below,
                  meetsFront ? FrontWater(s, FrontWater::OfLook(s)).LevelAt(below.Middle()) : StraitLevel(s, below));
    }
    if (!look.Waters->StraitLandmarks || !FarFjord(s))
        return;
    for (std::size_t i = 0; i < look.LandmarkSea.size(); ++i)
        if (const auto mark = look.LandmarkSea[i] ? MarkAt(s, i) : std::nullopt;
            mark && mark->Depth > look.Waters->FarFjordZ)
        {
            // Narrower than the landmark, so that its sides stand on land: a half width of 40
            // gives 34, one of 80 is held at 55.
            const float half = std::min(0.85f * mark->HalfWidth, Widest);
            const Extent around{mark->X - half, mark->X + half};
            AddStrait(s, around, StraitLevel(s, around));
        }
}

float StraitApron(const Scenery& s, float x, float z, float y)
{
    float most = 0, level = 0;
    // Just the pocket with the largest weight counts, so the ground doesn't drop twice where two
    // overlap.
    for (const WaterPlan::Pocket& pocket : s.Water.Pockets)
        if (const float weight = PocketWeight(pocket, x, z); weight > most)
        {
            most = weight;
            level = pocket.Level;
        }
    if (most > 0)
        y = Lerp(y, std::min(y, level - 0.8f), most);
    if (const float weight = StraitWeight(s, x); weight > 0)
        y = Lerp(y, std::min(y, FjordLevel(s, x) - 1.2f), weight);
    return y;
}

float StraitSink(const Scenery& s, float x, float z)
{
    constexpr float Far = 60;
    constexpr float Depth = 40;
    // The full 40 within a strait and 20 at 7 m outside it; from z = 60 on nothing sinks.
    return z < Far ? StraitWeight(s, x) * Depth : 0;
}

float FjordLevel(const Scenery& s, float x)
{
    const float raw = RawFjordLevel(s, x);
    float most = 0, level = raw;
    for (const WaterPlan::Strait& strait : s.Water.Straits)
    {
        // Full weight lasts until 14 m outside the strait, as far as its water is laid, so the
        // fjord has exactly the strait's level along that edge. From there it fades: half at 28 m,
        // none at 42 m.
        const float inside = std::min(x - strait.From, strait.To - x) + FjordRamp;
        if (const float weight = Clamp01(inside / (FjordRamp - Ramp)); weight > most)
        {
            most = weight;
            level = Lerp(raw, strait.Level, weight);
        }
    }
    return level;
}

void BuildStraitWater(Scenery& s)
{
    constexpr float Near = -3.4f, Far = 170;
    constexpr float Rim = 2.5f;
    const auto& straits = s.Water.Straits;
    const auto& pockets = s.Water.Pockets;
    if ((straits.empty() && pockets.empty()) || !s.Look.Materials->WaterMaterial)
        return;
    const Color32 near = ColorOr(s.Look.Waters->BackdropA, {30, 58, 84, 255}),
                  far = ColorOr(s.Look.Waters->BackdropB, {10, 26, 44, 255});
    MeshData water;
    for (const WaterPlan::Pocket& pocket : pockets)
    {
        // The water goes 2.5 m past the pocket, short of the 3 m over which the ground sinks, so
        // its edge ends up under the land.
        const float x0 = pocket.From - Rim, x1 = pocket.To + Rim, z0 = pocket.NearZ - Rim, z1 = pocket.FarZ + Rim;
        AddQuad(water, {{x0, pocket.Level, z0}, {x0, pocket.Level, z1}, {x1, pocket.Level, z1}, {x1, pocket.Level, z0}},
                {near, far, far, near});
        s.HeroClear.push_back({pocket.From - 3, pocket.To + 3, false});
    }
    for (const WaterPlan::Strait& strait : straits)
    {
        // Reaches to the outer end of both ramps, where the ground is back at its own height and
        // covers the edge.
        Sweep(water, {strait.From - Ramp, strait.To + Ramp}, 4, {near, far},
              [&](float x, std::size_t row) {
                  return Vec3{x, strait.Level, row == 0 ? Near : Far};
              });
        s.HeroClear.push_back({strait.From - 0.6f * Ramp, strait.To + 0.6f * Ramp, false});
    }
    s.MakeMeshObject("StraitWater", std::move(water), s.Look.Materials->WaterMaterial);
}
}
