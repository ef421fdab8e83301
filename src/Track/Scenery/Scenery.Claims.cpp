#include "Track/Scenery/Scenery.h"
#include "Core/Track/TrackProfile.h"
#include "Track/Lanes.h"
#include "Track/Props/PropLook.h"
#include "Track/Routes/GalataBridge.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"

// Where something stands already, or where the course needs the view.
namespace Tornik::Track
{
namespace
{
constexpr float CrowdedDepth = 60; // landmarks beyond it disturb nobody

template <typename Spans>
bool AnyNear(const Spans& spans, float from, float to)
{
    return std::ranges::any_of(spans, [&](const auto& s) { return to > s.Start && from < s.End; });
}

bool FootprintsMeet(const Bounds& a, const Bounds& b)
{
    constexpr float Apart = 0.5f;
    return std::min(a.Max.X, b.Max.X) - std::max(a.Min.X, b.Min.X) > -Apart &&
           std::min(a.Max.Z, b.Max.Z) - std::max(a.Min.Z, b.Min.Z) > -Apart;
}
}

const Scenery::Clearing* Scenery::FindHeroClear(float a, float b) const
{
    const auto found = std::ranges::find_if(HeroClear, [&](const Clearing& c) { return b > c.From && a < c.To; });
    return found == HeroClear.end() ? nullptr : &*found;
}

// Where nothing is strewn: nor does anything grow on a cliff that lava falls from, where ploughs join and leave the
// course, or on the tracks of a rack railway.
bool Scenery::InClearZone(float x, float z) const
{
    constexpr float CliffHalf = 5.5f, CliffBackZ = 6.5f;
    constexpr float PloughHalf = 12, PloughBackZ = 8.5f;
    constexpr float TracksBackZ = Lanes::RackReturnZ + 3.5f; // a tree beyond it reaches no car
    if (ClearZone.Contains({x, z}))
        return true;
    if (!Track)
        return false;
    const auto isNear = [x](float at, float half) { return std::abs(at - x) < half; };
    return (z < CliffBackZ && Look.Props->LavaCliffPrefab &&
            std::ranges::any_of(Track->Hazards(),
                                [&](const Core::HazardSpan& hazard) {
                                    return hazard.Kind == Core::HazardKind::LavaFall && isNear(hazard.X, CliffHalf);
                                })) ||
           (z < PloughBackZ &&
            std::ranges::any_of(Track->Ploughs(), [&](const Core::PloughSpan& plough)
                                { return isNear(plough.Start, PloughHalf) || isNear(plough.End, PloughHalf); })) ||
           (z < TracksBackZ && std::ranges::any_of(Track->Ferries(),
                                                   [&](const Core::FerrySpan& car) {
                                                       return car.Rack && isNear((car.Start + car.End) / 2,
                                                                                 (car.End - car.Start) / 2 + 2);
                                                   }));
}

// ---- The course

bool Scenery::DeckNear(float a, float b) const
{
    return Track && std::ranges::any_of(Track->Ledges(), [&](const Core::LedgeSpan& deck)
                                        { return b >= deck.Start - 1 && a <= deck.End + 1; });
}

bool Scenery::OnBridge(float x) const
{
    return Track && Track->IsViaductAt(x);
}

bool Scenery::NearItemBox(float x, float reach) const
{
    constexpr float BoxHalf = 0.75f;
    return Track &&
           std::ranges::any_of(Track->ItemBoxes(), [&](float box) { return std::abs(box - x) < reach + BoxHalf; });
}

bool Scenery::NearObstacle(float x, float reach) const
{
    return Track && AnyNear(Track->Obstacles(), x - reach, x + reach);
}

std::optional<float> Scenery::AirBoxAt(float a, float b) const
{
    constexpr float InTheAir = 0.5f;
    constexpr float Behind = 1.5f;
    std::optional<float> end;
    for (std::size_t i = 0; Track && i < Track->ItemBoxes().size(); ++i)
    {
        const float box = Track->ItemBoxes()[i];
        if (Track->ItemBoxHeights()[i] > InTheAir && a < box + Behind && b > box)
            end = box + Behind;
    }
    return end;
}

// ---- Landmarks

bool Scenery::FrontsHero(float x, float pad) const
{
    return std::ranges::any_of(Heroes,
                               [&](const Bounds& hero) { return x > hero.Min.X - pad && x < hero.Max.X + pad; });
}

bool Scenery::NearMark(float x, float gap) const
{
    constexpr float Near = 30;
    return std::ranges::any_of(Heroes, [&](const Bounds& hero) { return std::abs(hero.Center().X - x) < gap; }) ||
           std::ranges::any_of(FarMarks,
                               [&](const Ref<Object>& mark)
                               {
                                   const Vec3 at = mark ? WorldBounds(*mark).Center() : Vec3{0, 0, Near};
                                   return at.Z < Near && std::abs(at.X - x) < gap;
                               });
}

bool Scenery::NearLandmark(float x, float reach) const
{
    constexpr float Far = 100;
    constexpr float FarRoom = 6;
    return FrontsHero(x, reach) ||
           std::ranges::any_of(FarMarks,
                               [&](const Ref<Object>& mark)
                               {
                                   const Vec3 at = mark ? mark->LocalPosition() : Vec3{0, 0, Far};
                                   return at.Z < Far && std::abs(at.X - x) < reach + FarRoom;
                               });
}

bool Scenery::AccentHitsMark(const Bounds& accent) const
{
    return std::ranges::any_of(Heroes, [&](const Bounds& hero) { return FootprintsMeet(accent, hero); }) ||
           std::ranges::any_of(FarMarks,
                               [&](const Ref<Object>& mark)
                               {
                                   if (!mark)
                                       return false;
                                   const Bounds of = WorldBounds(*mark);
                                   return of.Center().Z < CrowdedDepth && FootprintsMeet(accent, of);
                               });
}

float Scenery::LowFrontFactor(float x) const
{
    constexpr float Farthest = 100;
    float factor = 1;
    for (const Ref<Object>& mark : FarMarks)
    {
        const Vec3 at = mark ? mark->LocalPosition() : Vec3{0, 0, 2 * Farthest};
        const float reach = Look.City->LowFrontRadius;
        if (reach > 0 && at.Z <= Farthest)
            factor =
                std::min(factor, 0.55f + 0.45f * SmoothStep((std::abs(x - at.X) - 0.35f * reach) / (0.65f * reach)));
    }
    return factor;
}

// ---- Stretches of a city

bool Scenery::InGalata(float x) const
{
    return GalataBridge::Bears(Look, LevelLength, x, GalataBridge::Ashore);
}

bool Scenery::InTramDecor(float x) const
{
    return std::ranges::any_of(Look.City->TramDecorSpans,
                               [x, this](Vec2 s) { return x >= s.X * LevelLength && x <= s.Y * LevelLength; });
}

int Scenery::DistrictAt(float x) const
{
    int last = 0;
    for (int i = 1; i < static_cast<int>(Look.City->Districts.size()); ++i)
        if (Look.City->Districts[static_cast<std::size_t>(i)].From <= x / LevelLength)
            last = i;
    return last;
}

// ---- The land

bool Scenery::InCalata(float x) const
{
    return Look.Ground->CalataNoTrees && Look.Ground->CalataSpan.Y > 0 &&
           x >= Look.Ground->CalataSpan.X * LevelLength && x <= Look.Ground->CalataSpan.Y * LevelLength + 4;
}

bool Scenery::AlpsTreeless(float x) const
{
    return Look.AlpsRoutes && Look.Decor->TreesTo > 0 && x > Look.Decor->TreesTo * LevelLength;
}

bool Scenery::AlpsBehindDeck(float x, float z) const
{
    constexpr float Band = 14;
    return Look.AlpsRoutes && z < Band && Track &&
           std::ranges::any_of(
               Track->Ledges(), [x](const Core::LedgeSpan& deck)
               { return deck.Kind == Core::DeckKind::Landing && x >= deck.Start - 2 && x <= deck.End + 2; });
}

bool Scenery::SteepForBuilding(float x) const
{
    constexpr float Half = 5;
    const float z = std::min(ApronFar(), 17.0f);
    return Look.Decor->ZoneFlatRise > 0 &&
           std::abs(ApronHeight(x + Half, z) - ApronHeight(x - Half, z)) > Look.Decor->ZoneFlatRise;
}
}
