#include <algorithm>
#include <string>

#include "Base/Errors.h"
#include "Core/Track/RouteCards.h"
#include "Core/Track/TrackProfile.h"

// The city: roofs, stairways, bridges and everything that runs on rails, ropes and water.
namespace Tornik::Core
{
namespace
{
constexpr float RoofRise[] = {2.4f, 2.8f, 2.2f, 2.6f};

// A row of roofs to hop across above a crowded street. The height says how many.
float AddRoofs(const CardSite& site, RouteBuild& b)
{
    constexpr float Length = 15;
    constexpr float Pitch = 20;
    const int roofs = std::max(2, TruncateToInt(site.Height));
    const auto count = static_cast<float>(roofs);
    const float first = site.X + 12;
    const float end = first + Length * count + (Pitch - Length) * (count - 1);
    Require(end + 6 <= site.End, "Damlar karti cok kisa: ", site.Length);

    for (int i = 0; i < roofs; ++i)
    {
        const float start = first + Pitch * static_cast<float>(i);
        LedgeSpan roof = DeckOver(DeckKind::Roof, start, start + Length, site.Y + RoofRise[i % 4], site.Y);
        roof.ForkStart = first - ForkLead;
        b.Spans.Ledges.push_back(roof);
    }
    b.AddKeys({{site.End, site.Y}});
    if (roofs >= 3)
        b.AddBar(first + 27.5f);
    b.AddBar(first + Pitch * (count - 1) + 7.5f);
    b.Spans.Crowds.push_back({first + 10, end});
    b.AddPair(first + 10 * count, 0, site.Low);
    if (roofs >= 3)
        b.AddBox(first + 47.5f, RoofRise[2], site.High).Defensive = true;
    return site.Y;
}

// A broad stairway with three landings.
float AddKamondo(const CardSite& site, RouteBuild& b)
{
    const float x = site.X;
    const float high = site.Y + 3.6f;
    Require(x + 51 <= site.End, "Kamondo karti cok kisa: ", site.Length);

    b.AddKeys({{x + 14, site.Y}, {x + 45, high}, {site.End, high}});
    for (int i = 0; i < 3; ++i)
    {
        const float start = x + 6 + 13 * static_cast<float>(i);
        LedgeSpan landing =
            DeckOver(DeckKind::Stair, start, start + 13, site.Y + 1.2f * static_cast<float>(i + 1), site.Y);
        landing.ForkStart = x + 6 - ForkLead;
        b.Spans.Ledges.push_back(landing);
    }
    b.Spans.Crowds.push_back({x + 14, x + 45});
    return high;
}

// A bridge with a deck above its road.
float AddGalataBridge(const CardSite& site, RouteBuild& b)
{
    const float start = site.X + 16;
    const float end = site.End - 6;
    const float length = end - start;
    Require(length >= 40, "Galata karti cok kisa: ", site.Length);

    b.AddKeys({{site.End, site.Y}});
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Bridge, start, end, site.Y + site.Height, site.Y));
    b.Spans.Crowds.push_back({start + 10, end});
    b.AddBar(start + length * 0.55f);
    b.AddBar(start + length * 0.85f);
    b.AddPair(start + 22, 0, site.Low);
    b.AddBox(start + length * 0.5f, site.Height, site.High).Defensive = true;
    return site.Y;
}

// A street with trams, and stairs down to a covered passage. The course goes on below.
float AddPasaj(const CardSite& site, RouteBuild& b)
{
    const float end = site.End - 4;
    const float hall = site.X + 12;
    const float low = site.Y - site.Height;
    Require(end - hall >= 36, "Pasaj karti cok kisa: ", site.Length);

    const float fork = AddForkStep(b, site.X, site.X + 4, site.Y);
    b.Spans.Stairs.push_back({.Start = fork, .End = hall, .FromY = site.Y - 0.8f, .ToY = low});
    b.AddKeys({{hall, low}, {site.End, low}});
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Street, fork, end, site.Y, low));
    b.AddTramLine(hall, end - hall, site.Y);
    b.Spans.Crowds.push_back({hall, end});
    b.AddPair(hall + 10, 0, site.Low);
    return low;
}

// A tram to ride.
float AddTramRide(const CardSite& site, RouteBuild& b)
{
    constexpr float DeckLength = 7;
    const float start = site.X + 6;
    const float end = site.End - 6;
    Require(site.Length >= 19, "Tramvay karti cok kisa: ", site.Length);

    b.AddKeys({{site.End, site.Y}});
    const std::int32_t period = FerrySpan::TramPeriod(end - start - DeckLength);
    b.Spans.Ferries.push_back({.Start = start,
                               .End = end,
                               .DeckLength = DeckLength,
                               .TopY = site.Y + TrackProfile::TramFloor,
                               .PeriodTicks = period,
                               .PhaseTicks = PhaseOf(site.X * 7, period),
                               .Tram = true});
    b.AddPair((start + end) / 2, 0, site.Low);
    return site.Y;
}

// A quay, and a ferry on the water below it. The course goes on at the water's level.
float AddFerryLine(const CardSite& site, RouteBuild& b)
{
    constexpr float DeckLength = 20;
    const float end = site.End - 10;
    const float low = site.Y - site.Height;
    Require(site.Length >= 38, "Vapur hatti karti cok kisa: ", site.Length);

    const float fork = AddForkStep(b, site.X, site.X + 8, site.Y);
    const float step = site.Y - 0.8f;
    const float middle = (fork + end) / 2;
    b.Gaps.push_back({fork, end});
    b.AddKeys({{middle, (step + low) / 2}, {end, low}, {site.End, low}});
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Quay, fork, end, site.Y, low));
    const std::int32_t period = FerrySpan::ShuttlePeriod(end - fork - DeckLength);
    b.Spans.Ferries.push_back({.Start = fork,
                               .End = end,
                               .DeckLength = DeckLength,
                               .TopY = low,
                               .PeriodTicks = period,
                               .PhaseTicks = PhaseOf(site.X * 7, period),
                               .Shuttle = true});
    if (site.Variant != 0) // boxes on the quay, measured from the slope below
        b.AddPair(middle, site.Y - (step + (low - step) * (middle - fork) / (end - fork)), site.High);
    return low;
}

// Viaducts that nearly touch are one.
void AddViaduct(RouteBuild& b, float start, float end)
{
    constexpr float LargestHole = 10;
    std::vector<IceSpan>& viaducts = b.Spans.Viaducts;
    if (!viaducts.empty() && start - viaducts.back().End <= LargestHole)
        viaducts.back().End = end;
    else
        viaducts.push_back({start, end});
}

float AddLevelViaduct(const CardSite& site, RouteBuild& b)
{
    b.AddKeys({{site.End, site.Y}});
    AddViaduct(b, site.X, site.End);
    return site.Y;
}

// A ropeway above a windy viaduct.
float AddCableRoute(const CardSite& site, RouteBuild& b)
{
    const float start = site.X + 14;
    const float end = site.End - 8;
    Require(start + 20 < site.End, "Halat karti cok kisa: ", site.Length);

    AddHollow(b, start + 2, start + 20, site.Y);
    b.AddKeys({{site.End, site.Y}});
    AddViaduct(b, site.X, site.End);
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Cable, start, end, site.Y + site.Height, site.Y));
    b.Spans.Winds.push_back(Gust(start - 4, site.End - 6));
    b.AddPair(start + 10, 0, site.Low);
    b.AddBox((start + end) / 2, site.Height, site.High).Defensive = true;
    return site.Y;
}
}

float AddCityCard(const CardSite& site, RouteBuild& b)
{
    switch (site.Kind)
    {
    case TrackSegmentKind::Roofs:
        return AddRoofs(site, b);
    case TrackSegmentKind::Kamondo:
        return AddKamondo(site, b);
    case TrackSegmentKind::GalataBridge:
        return AddGalataBridge(site, b);
    case TrackSegmentKind::Pasaj:
        return AddPasaj(site, b);
    case TrackSegmentKind::TramRide:
        return AddTramRide(site, b);
    case TrackSegmentKind::FerryLine:
        return AddFerryLine(site, b);
    case TrackSegmentKind::CableRoute:
        return AddCableRoute(site, b);
    case TrackSegmentKind::Wind:
        b.Spans.Winds.push_back(Gust(site.X + 2, site.End - 2));
        [[fallthrough]];
    case TrackSegmentKind::Viaduct:
        return AddLevelViaduct(site, b);
    default:
        throw ArgumentError("nothing lays a segment of the kind " + std::string(NameOf(site.Kind)));
    }
}
}
