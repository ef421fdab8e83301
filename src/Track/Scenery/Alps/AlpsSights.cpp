#include "Core/Track/TrackProfile.h"
#include "Track/Course/CourseLayout.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/Alps/AlpsScenery.h"

namespace Tornik::Track::AlpsScenery
{
namespace
{
constexpr float NearBuilding = 13, FarBuilding = 22; // metres behind the course

// Something of the course as the camera sees it while it passes by.
struct Sight
{
    float X;
    float Half;     // with some room
    float Distance; // to the camera
    Extent Watched; // by a camera between these
    float Step;
};

bool Hides(const Sight& sight, float x, float half, float z)
{
    const float scale = sight.Distance / (z + RaceEye::Back);
    for (float camera = sight.Watched.From; camera <= sight.Watched.To + 0.1f; camera += sight.Step)
        if (std::abs(camera + scale * (x - camera) - sight.X) < scale * half + sight.Half)
            return true;
    return false;
}

template <typename Is>
bool AnyDeck(const Scenery& s, Is is)
{
    return s.Look.AlpsRoutes && s.Track && std::ranges::any_of(s.Track->Ledges(), is);
}
}

bool BehindCrag(const Scenery& s, float x, float half, float nearZ, float farZ)
{
    constexpr float Farthest = 80;
    return s.Look.AlpsRoutes && s.Track &&
           std::ranges::any_of(
               s.Track->Hazards(),
               [&](const Core::HazardSpan& hazard)
               {
                   if (hazard.Kind != Core::HazardKind::Boulder || std::abs(hazard.X - x) > Farthest)
                       return false;
                   const Sight crag{hazard.X, CourseLayout::CragHalf + 0.6f, 13.4f, {hazard.X - 8, hazard.X - 1}, 1.4f};
                   return Hides(crag, x, half, nearZ) || Hides(crag, x, half, farZ);
               });
}

bool BehindForkSign(const Scenery& s, float x, float half)
{
    constexpr float Farthest = 60;
    return AnyDeck(s,
                   [&](const Core::LedgeSpan& deck)
                   {
                       const float at = deck.ForkStart + CourseLayout::SignBehindFork;
                       if (deck.Kind == Core::DeckKind::Ledge || std::abs(at - x) > Farthest)
                           return false;
                       const Sight sign{at, 1.5f + 0.5f, 14.4f, {at - 10, at + 2}, 1.5f};
                       return Hides(sign, x, half, NearBuilding) || Hides(sign, x, half, FarBuilding);
                   });
}

bool BehindRidge(const Scenery& s, float x)
{
    return AnyDeck(s, [x](const Core::LedgeSpan& deck)
                   { return deck.Kind == Core::DeckKind::Ridge && x >= deck.Start - 6 && x <= deck.End + 6; });
}

bool OverMine(const Scenery& s, float x)
{
    return AnyDeck(s, [x](const Core::LedgeSpan& deck)
                   { return deck.Kind == Core::DeckKind::Tunnel && x >= deck.Start + 6 && x <= deck.End - 6; });
}

float ClearMarkOfAlpsCrag(const Scenery& s, float x, float half, float depth)
{
    constexpr float TooFar = 60; // to hide anything
    constexpr float Reach = 40;
    if (depth >= TooFar || !BehindCrag(s, x, half, depth, depth))
        return x;
    for (float by = 1; by <= Reach; ++by)
        for (const float at : {x + by, x - by})
            if (!BehindCrag(s, at, half, depth, depth))
                return at;
    return x;
}

std::optional<float> ClearOfAlpsCrag(const Scenery& s, float x, float half, Extent within)
{
    const auto isClear = [&](float at)
    { return !BehindCrag(s, at, half, NearBuilding, FarBuilding) && !BehindForkSign(s, at, half); };
    if (isClear(x))
        return x;
    for (float by = 1; by <= within.To - within.From; ++by)
        for (const float at : {x - by, x + by})
            if (within.Contains(at) && isClear(at))
                return at;
    return std::nullopt;
}

void KeepApart(Object& building, float side, std::vector<Bounds>& placed)
{
    constexpr int MostPushes = 6;
    constexpr float Room = 1.2f;
    for (int i = 0; i < MostPushes; ++i)
    {
        const Bounds own = Scenery::WorldBounds(building);
        const auto overlap = [&own](const Bounds& of)
        { return std::min(own.Max.X, of.Max.X) - std::max(own.Min.X, of.Min.X); };
        const auto hit = std::ranges::find_if(
            placed, [&](const Bounds& of) { return overlap(of) > 0 && own.Min.Z < of.Max.Z && own.Max.Z > of.Min.Z; });
        if (hit == placed.end())
            break;
        Scenery::Move(building, {side * (overlap(*hit) + Room), 0, 0});
    }
    placed.push_back(Scenery::WorldBounds(building));
}
}
