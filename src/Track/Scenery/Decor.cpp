#include "Track/Scenery/Decor.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Render/Renderer.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/Camp.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/Villages.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track::Decor
{
namespace
{
constexpr float FrontZ = 4.2f; // of small things behind the course
constexpr float TreeZ = 6.2f;
constexpr float FenceZ = FrontZ + 0.2f;
constexpr float PlainFence = 2.05f; // metres of a module

int Count(float chance, int of)
{
    return static_cast<int>(chance * static_cast<float>(of));
}

// ---- Fences: modules that stand on the slope, in runs

float FenceModule(const Scenery& s)
{
    return s.Look.Decor->FenceModule > 0.5f ? s.Look.Decor->FenceModule : PlainFence;
}

float FenceSlope(const Scenery& s, float x)
{
    const float half = FenceModule(s) / 2;
    return (s.ApronHeight(x + half, FenceZ) - s.ApronHeight(x - half, FenceZ)) / (2 * half);
}

float FenceGround(const Scenery& s, float x)
{
    const float half = FenceModule(s) / 2;
    return (s.ApronHeight(x + half, FenceZ) + s.ApronHeight(x - half, FenceZ)) / 2;
}

bool FenceFits(const Scenery& s, float x)
{
    constexpr float Steepest = 0.45f;
    constexpr float Sag = 0.12f; // of the ground below one
    return std::abs(FenceSlope(s, x)) <= Steepest && std::abs(s.ApronHeight(x, FenceZ) - FenceGround(s, x)) <= Sag;
}

void FollowSlope(const Scenery& s, Object& module, float x)
{
    constexpr float Overlap = 1.01f;
    const float slope = FenceSlope(s, x);
    module.SetLocal({x, FenceGround(s, x) - 0.06f, FenceZ}, Quaternion::Euler(0, 0, std::atan(slope) / Radians),
                    {Overlap * std::sqrt(slope * slope + 1), 1, 1});
}

float FenceRun(Scenery& s, float x, int count)
{
    const float module = FenceModule(s);
    const bool isLong = module > PlainFence;
    if (s.Look.Decor->Fences.empty())
        return 0;
    if (isLong)
    {
        count = std::max(2, RoundHalfEvenToInt(static_cast<double>(static_cast<float>(count) * PlainFence / module)));
        int fitting = 0;
        for (int i = 0; i < count; ++i)
            fitting += FenceFits(s, x + module * static_cast<float>(i));
        if (fitting < 2)
            return 0;
    }
    bool isPlaced = false;
    for (int i = 0; i < count; ++i)
    {
        const float at = x + module * static_cast<float>(i);
        if (s.Look.Decor->FencesOwnMaterial && !FenceFits(s, at))
            continue;
        Object* const fence = s.Spawn(s.Look.Decor->Fences, at, FenceZ, 1);
        if (!fence)
            continue;
        isPlaced = true;
        FollowSlope(s, *fence, at);
    }
    if (isLong && !isPlaced)
        return 0;
    const float length = module * static_cast<float>(count);
    if (s.Next01() < 0.6f)
        s.Spawn(s.Look.Decor->Bushes, x + length + 0.6f, FrontZ + 0.6f, 0.9f);
    return length;
}

// ---- Patches

float Meadow(Scenery& s, float x, int count)
{
    const float width = 0.9f * static_cast<float>(count) + 3;
    for (int i = 0; i < count; ++i)
    {
        const float at = x + width * s.Next01();
        const float z = FrontZ + 4 * s.Next01();
        s.Spawn(s.Look.Decor->Flowers, at, z, 0.55f + 0.35f * s.Next01());
    }
    if (s.Next01() < 0.5f)
    {
        const float at = x + width * s.Next01();
        const float z = TreeZ + 2 * s.Next01();
        s.Spawn(s.Look.Decor->Bushes, at, z, 0.8f + 0.3f * s.Next01());
    }
    return width;
}

float Rocks(Scenery& s, float x)
{
    const int count = Count(s.Next01(), 2) + 2;
    for (int i = 0; i < count; ++i)
    {
        const float at = x + 1.4f * static_cast<float>(i) + 0.8f * s.Next01();
        const float z = FrontZ + 3 * s.Next01();
        s.Spawn(s.Look.Decor->Rocks, at, z, 0.6f + 0.55f * s.Next01());
    }
    const float width = 1.2f * static_cast<float>(count) + 2.5f;
    if (s.Next01() < 0.7f)
    {
        const float at = x + width * s.Next01();
        const float z = FrontZ + 2 * s.Next01();
        s.Spawn(s.Look.Decor->Flowers, at, z, 0.8f + 0.3f * s.Next01());
    }
    return width;
}

// One patch after the other along the course.
void PlacePatches(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    for (float x = s.From + 6 * s.Next01(); x < s.To;)
    {
        const float chance = s.Next01();
        const bool isLate = look.Decor->GroveLateFrom > 0 && x > look.Decor->GroveLateFrom * s.LevelLength;
        const float groves = isLate ? look.Decor->GroveLateShare : look.Decor->GroveShare;
        float width;
        if (chance < groves)
            width = Grove(s, x, {Count(s.Next01(), 3) + 2, TreeZ, 0.8f, 1.35f, 6});
        else if (chance < groves + 0.22f)
            width = Meadow(s, x, Count(s.Next01(), 4) + 4);
        else if (chance < 0.7f)
            width = Rocks(s, x);
        else if (chance < (look.Decor->LongFences ? 0.88f : 0.82f))
            width = FenceRun(s, x, look.Decor->LongFences ? Count(s.Next01(), 6) + 6 : Count(s.Next01(), 3) + 3);
        else
            width = s.AlpsTreeless(x) ? Rocks(s, x) : Grove(s, x, {1, 7.2f, 1.05f, 1.3f, 6});
        x += width + 2 + 4 * s.Next01();
    }
}

// ---- Rows

void EdgeGrass(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    if (!s.Track || look.Decor->EdgeGrass.empty())
        return;
    const auto isBare = [&](float x)
    {
        return !s.Track->HasGround(x) || s.Track->BridgeIndexAt(x) >= 0 || s.DeckNear(x, x) || s.ApronBare(x) ||
               s.InClearZone(x, FrontZ) ||
               (look.Decor->EdgeGrassTo > 0 && x > look.Decor->EdgeGrassTo * s.LevelLength) ||
               x < look.Decor->EdgeGrassFrom * s.LevelLength ||
               (look.Decor->EdgeGrassClumps && Noise(0.21f * x + 3.7f, 1.9f) < 0.6f);
    };
    const float end = std::min(s.To, s.Track->Length());
    for (float x = std::max(s.From, 0.0f); x < end;)
    {
        if (const TemplatePtr tuft = isBare(x) ? nullptr : s.Pick(look.Decor->EdgeGrass))
        {
            const float z = 2.75f + 0.7f * s.Next01(); // astride the course's edge
            const float turn = 360 * s.Next01();
            s.Place(*tuft, {x, s.CourseHeight(x) - 0.03f, z}, turn, 0.75f + 0.5f * s.Next01());
        }
        x += std::max(look.Decor->EdgeGrassSpacing, 0.4f) * (0.6f + 0.8f * s.Next01());
    }
}

void ApronScatter(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    constexpr float NatureKitZ = 11; // those of the coast stay behind it
    constexpr float GapZ = 5.6f;     // what is nearer would hang over a gap of the course
    if (look.Decor->ApronScatter.empty())
        return;
    const auto isAtGap = [&](float x)
    { return s.Track && (!s.Track->HasGround(x - 1.5f) || !s.Track->HasGround(x) || !s.Track->HasGround(x + 1.5f)); };
    for (float x = s.From; x < s.To;)
    {
        const int count = s.OnBridge(x) || s.ApronBare(x) ? 0 : Count(s.Next01(), 2) + 1;
        const float middle = count > 0 ? 4 + 9 * s.Next01() : 0;
        for (int i = 0; i < count; ++i)
        {
            const float at = x + (s.Next01() - 0.5f) * 1.6f;
            const float z = std::max(middle + (s.Next01() - 0.5f) * 1.4f, isAtGap(at) ? GapZ : 0);
            const TemplatePtr what = s.InClearZone(at, z) ? nullptr : s.Pick(look.Decor->ApronScatter);
            const float turn = 360 * s.Next01();
            float scale = 0.8f + 0.6f * s.Next01();
            const bool isVaried = look.Decor->DogaVariation && what && IsGrown(KindOf(*what));
            if (!what || (isVaried && !IsLow(KindOf(*what)) && z < NatureKitZ))
                continue;
            if (isVaried)
                scale = (scale - 0.8f) * 0.5f + 0.85f;
            const bool isIce = look.SnowSeat && IsAlso(*what, "ice");
            s.Place(*what, s.P(at, z, isIce ? -0.14f : -0.04f), turn, scale);
            if (isIce)
                s.Blob(at, s.ApronHeight(at, z) - 0.05f, z, 0.7f);
        }
        x += 3.5f + 4.5f * s.Next01();
    }
}

bool AlpsBackRow(Scenery& s, float x)
{
    if (!s.AlpsTreeless(x))
        return false;
    if (!s.Look.Decor->LateTrees.empty() && s.Next01() < 0.3f && !s.InHeroClear(x - 3, x + 3))
    {
        const float z = 13 + 8 * s.Next01();
        s.Spawn(s.Look.Decor->LateTrees, x, z, 0.9f + 0.3f * s.Next01());
    }
    return true;
}

void BackRow(Scenery& s)
{
    const float spacing = std::max(s.Look.Decor->BackRowSpacing, 1.0f);
    for (float x = s.From - 10; x < s.To + 10;)
    {
        if (!AlpsBackRow(s, x))
        {
            const int trees = Count(s.Next01(), 3) + 2;
            Grove(s, x, {trees, 13 + s.Next01() * std::min(s.ApronFar() - 16, 9.0f), 1.25f, 1.65f, 9});
        }
        x += spacing + (spacing + 1) * s.Next01();
    }
}

void FlowerStrip(Scenery& s)
{
    for (float x = s.From; x < s.To;)
    {
        const int count = Count(s.Next01(), 3) + 2;
        for (int i = 0; i < count; ++i)
        {
            const float at = x + 0.9f * static_cast<float>(i) + 0.6f * s.Next01();
            const float z = 3.3f + 1.1f * s.Next01();
            s.Spawn(s.Look.Decor->Flowers, at, z, 0.55f + 0.3f * s.Next01());
        }
        x += 7 + 9 * s.Next01();
    }
}

void StreetTrees(Scenery& s)
{
    for (float x = s.From + 12 + 20 * s.Next01(); x < s.To; x += 30 + 26 * s.Next01())
    {
        if (s.OnBridge(x - 6) || s.OnBridge(x + 6) || s.InHeroClear(x - 4, x + 4) || s.InCalata(x))
            continue;
        if (s.Look.Decor->TreesTo <= 0 || x <= s.Look.Decor->TreesTo * s.LevelLength)
            Grove(s, x, {1, TreeZ - 0.8f, 0.95f, 1.2f, 6});
        else if (!s.Look.Decor->LateTrees.empty())
        {
            const float z = TreeZ - 0.8f + 3 * s.Next01();
            s.Spawn(s.Look.Decor->LateTrees, x, z, 0.8f + 0.3f * s.Next01());
        }
    }
}

// ---- Before the course

void FrontTree(Scenery& s, float x, float z, float lip, float drop)
{
    const TemplatePtr what = s.Pick(s.Look.Decor->FrontTrees);
    if (!what)
        return;
    const float sunk = 0.45f * s.Next01();
    const float turn = 360 * s.Next01();
    Object& tree = s.Place(*what, {x, 0, z}, turn, 1.1f + 0.5f * s.Next01());
    Scenery::Move(tree, {0, RaceEye::HighestBefore(lip, z) - drop - sunk - Scenery::WorldBounds(tree).Max.Y, 0});
    Scenery::NoShadows(tree);
}
}

float Grove(Scenery& s, float x, const GroveForm& form)
{
    const BiomeProfile& look = s.Look;
    const auto trees = static_cast<float>(form.Trees);
    const float width = (0.25f * trees + 0.6f) * form.Spread;
    if (s.InHeroClear(x, x + width) || s.OnBridge(x) || s.OnBridge(x + width))
        return width;
    std::vector<float> planted;
    for (int i = 0; i < form.Trees; ++i)
    {
        const float at = x + width * (static_cast<float>(i) + 0.5f) / trees + (s.Next01() - 0.5f) * 2.2f;
        const float z = form.Z + 4 * s.Next01();
        const auto& plain = s.Next01() < 0.62f ? look.Decor->Trees : look.Decor->Pines;
        const auto& set = look.Decor->GroveTrees.empty() ? plain : look.Decor->GroveTrees;
        const float scale = Lerp(form.MinScale, form.MaxScale, s.Next01());
        planted.push_back(at);
        if ((look.Decor->ClearBoxes && s.NearItemBox(at, 2.2f)) || s.AlpsBehindDeck(at, z) ||
            Camp::HidesCampKit(s, set, at, z, scale))
            continue;
        Object* const tree = s.Spawn(set, at, z, scale);
        if (tree && look.SnowSeat && &set == &look.Decor->GroveTrees)
            s.SinkToLowest(*tree);
    }
    if (s.Next01() < 0.75f)
    {
        const float at = x + width * s.Next01();
        const float z = form.Z - 1.6f + 1.2f * s.Next01();
        s.Spawn(look.Decor->Bushes, at, z, 0.9f + 0.4f * s.Next01());
    }
    const bool wantsRock = s.Next01() < 0.45f;
    const float at = x + width * s.Next01();
    const float z = form.Z - 2 + 1.5f * s.Next01();
    const float scale = 0.8f + 0.5f * s.Next01();
    // In snow a rock between trees reads as a drift, and two in a row as a wall.
    const bool isFree =
        !look.SnowSeat || (form.Trees >= 2 && !s.GroveHadRock &&
                           std::ranges::none_of(planted, [at](float tree) { return std::abs(tree - at) < 1.5f; }));
    s.GroveHadRock = wantsRock && isFree;
    if (s.GroveHadRock)
        s.Spawn(look.Decor->Rocks, at, z, scale);
    return width;
}

void PlaceDecor(Scenery& s)
{
    if (s.IsCity())
    {
        if (s.ClearZone.Width > 0)
            s.HeroClear.push_back({s.ClearZone.X, s.ClearZone.Right(), true});
        if (!s.Look.IstanbulCity)
            StreetTrees(s);
        CityScenery::PlaceStreet(s);
        Villages::VillageForest(s);
        Villages::PlaceRoofRow(s);
        if (s.Look.Backdrop == BackdropKind::Hills || s.Look.Waters->NaturalShore)
        {
            EdgeGrass(s);
            ApronScatter(s);
        }
        return;
    }
    PlacePatches(s);
    EdgeGrass(s);
    ApronScatter(s);
    if (!CityScenery::PlaceStreet(s))
        BackRow(s);
    FlowerStrip(s);
}

void PlaceFrontGrove(Scenery& s)
{
    if (s.Look.Decor->FrontTrees.empty() || !s.Track)
        return;
    const float length = s.Track->Length(), end = std::min(s.To, s.LevelLength - 6);
    const auto height = [&](float x) { return s.CourseHeight(std::clamp(x, 0.0f, length)); };
    for (float x = std::max(6.0f, s.Look.Decor->FrontTreesFrom * s.LevelLength) + 3 * s.Next01(); x < end;)
    {
        if (!s.OnBridge(x) && !s.DeckNear(x, x) && Noise(0.11f * x + 4.3f, 2.7f) >= 0.3f)
        {
            const float lip = s.LipHeight(x);
            FrontTree(s, x, -3.7f - 0.9f * s.Next01(), lip, 0);
            if (std::abs(height(x + 2) - height(x - 2)) > 0.6f)
            {
                const float z = -4.9f - 0.4f * s.Next01();
                FrontTree(s, x + 0.6f, z, lip, 1.7f + 0.4f * s.Next01());
            }
        }
        x += 1.1f + 1.4f * s.Next01();
    }
}
}
