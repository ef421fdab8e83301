#include "Core/Track/RouteCards.h"
#include "Core/Track/TrackProfile.h"

// The Alps: a stream and a rack railway.
namespace Tornik::Core
{
namespace
{
// A footbridge, or down to the stream and across three channels of water.
float AddStreamCrossing(const CardSite& site, RouteBuild& b)
{
    const float x = site.X;
    const float end = site.End;
    const float low = site.Y - site.Height;
    Require(x + 63.5f <= end - 12, "Lutschine karti cok kisa: ", site.Length);

    const float fork = AddForkStep(b, x, x + 6, site.Y);
    b.Spans.Stairs.push_back({.Start = fork, .End = x + 12, .FromY = site.Y - 0.8f, .ToY = low});
    b.AddKeys({{x + 12, low}, {end - 12, low}, {end - 6, site.Y}, {end, site.Y}});
    b.Spans.Stairs.push_back({.Start = end - 12, .End = end - 6, .FromY = low, .ToY = site.Y});
    for (int i = 0; i < 3; ++i)
    {
        const float stones = 12.5f * static_cast<float>(i);
        b.Spans.Waves.push_back(WaveSpan::Always(x + 24 + stones, x + 28.5f + stones));
    }
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Footbridge, fork, end - 6, site.Y, low));
    b.AddBox((fork + end - 6) / 2, site.Height, site.High).Defensive = true;
    const float bank = (x + 53.5f + end - 12) / 2;
    b.AddBox(bank - 0.75f, 0, site.Low).ForkGround = true;
    b.AddBox(bank + 0.75f, 0, site.Low).ForkGround = true;
    return site.Y;
}

// A climb with three rack railway cars.
float AddRackRailway(const CardSite& site, RouteBuild& b)
{
    constexpr float DeckLength = 10;
    constexpr int Cars = 3;
    const float station = site.X + 10;
    const float foot = site.X + 22;
    const float end = site.End - 8;
    const float high = site.Y + site.Height;
    Require(end - foot >= 40, "Disli tren karti cok kisa: ", site.Length);

    b.AddKeys({{foot, site.Y}, {end, high}, {site.End, high}});
    const std::int32_t period = FerrySpan::RackPeriod(end - station - DeckLength);
    for (int i = 0; i < Cars; ++i)
    {
        b.Spans.Ferries.push_back({.Start = station,
                                   .End = end,
                                   .DeckLength = DeckLength,
                                   .TopY = site.Y + TrackProfile::RackFloor,
                                   .Rise = site.Height,
                                   .PeriodTicks = period,
                                   .PhaseTicks = PhaseOf(site.X * 7, period, i * period / Cars),
                                   .Rack = true,
                                   .Shuttle = true});
    }
    b.AddPair((foot + end) / 2, 0, site.Low);
    return high;
}
}

float AddAlpsCard(const CardSite& site, RouteBuild& b)
{
    return site.Kind == TrackSegmentKind::StreamCrossing ? AddStreamCrossing(site, b) : AddRackRailway(site, b);
}
}
