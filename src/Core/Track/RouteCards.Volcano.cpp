/*
 * Builds the set pieces for a segment of the volcano course, chosen by AddVolkanCard from
 * site.Kind. A builder first checks the length, then adds ground keys, a deck and timed hazards to
 * b, and returns site.Y, so the course goes on at the height at which it came in. Start ticks are
 * worked out from site.X, with offsets where several geysers or rafts share one period.
 */
#include "Core/Track/RouteCards.h"

// The volcano: geysers, lava and hot air.
namespace Tornik::Core
{
namespace
{
// A ledge of obsidian with a hole, behind three geysers.
float AddGeyserField(const CardSite& site, RouteBuild& b)
{
    constexpr std::int32_t PeriodTicks = 240;
    const float x = site.X;
    const float start = x + 12;
    const float end = site.End - 12;
    // The segment must be longer than 68 metres. The ledge is then longer than 44, which keeps
    // both the hole at 30 to 36 and the vent at 40 within its length.
    Require(end > x + 56, "Gayzer tarlasi karti cok kisa: ", site.Length);

    b.AddKeys({{site.End, site.Y}});
    LedgeSpan ledge = DeckOver(DeckKind::Obsidian, start, end, site.Y + site.Height, site.Y);
    CutHoles(ledge, {30, 36});
    b.Spans.Ledges.push_back(ledge);
    for (int i = 0; i < 3; ++i)
    {
        // The geysers stand 4.2, 2.9 and 1.6 metres before the ledge. With a radius of 0.6 they
        // nearly touch, and the last one ends a metre before the ledge. Offsets of 0, 80 and 160
        // ticks split the period of 240 into thirds.
        b.Spans.Hazards.push_back({.X = start - 4.2f + 1.3f * static_cast<float>(i),
                                   .Radius = 0.6f,
                                   .HighY = 3.5f,
                                   .PeriodTicks = PeriodTicks,
                                   .PhaseTicks = PhaseOf(x * 23, PeriodTicks, 80 * i),
                                   .Kind = HazardKind::Geyser});
    }
    b.Spans.Hazards.push_back(SulfurVent(start + 40, 1, PhaseOf(x * 9.7f, SulfurPeriodTicks)));
    // This is start + 33, the middle of the hole in the ledge, but down on the ground.
    b.AddPair(x + 45, 0, site.Low);
    return site.Y;
}

// A path of ash, and a river of lava below it with six rafts.
float AddLavaRiver(const CardSite& site, RouteBuild& b)
{
    constexpr float DeckLength = 6;
    constexpr int Rafts = 6;
    const float low = site.Y - site.Height;
    const float top = low + 0.4f;
    const float shelf = site.X + 14.5f;
    const float river = site.X + 34.5f;
    const float riverEnd = site.End - 12;
    const float pathEnd = site.End - 2;
    Require(river + 0.6f < riverEnd - 1.5f, "Lav nehri karti cok kisa: ", site.Length);

    const float fork = AddForkStep(b, site.X, site.X + 2, site.Y);
    // The ground lies at top on both banks and 0.4 metres lower in the river. The rafts have their
    // decks at top too, so runners step on and off without a ledge to climb.
    b.AddKeys({{shelf, top},
               {river, top},
               {river + 0.6f, low},
               {riverEnd - 1.5f, low},
               {riverEnd, top},
               {pathEnd, site.Y},
               {site.End, site.Y}});
    b.Spans.Ledges.push_back(DeckOver(DeckKind::AshPath, fork, pathEnd, site.Y, low));
    const float start = shelf - 0.5f;
    // A raft travels the stretch less its own deck. In a segment of 80 metres it runs from 14 to
    // 68, which makes 68 - 14 - 6 = 48 metres.
    const std::int32_t period = FerrySpan::RaftPeriod(riverEnd - start - DeckLength);
    // The offset multiplies before it divides, so the rounding does not add up from raft to raft:
    // a period of 200 gives 0, 33, 66, 100, 133 and 166.
    for (int i = 0; i < Rafts; ++i)
    {
        b.Spans.Ferries.push_back({.Start = start,
                                   .End = riverEnd,
                                   .DeckLength = DeckLength,
                                   .TopY = top,
                                   .PeriodTicks = period,
                                   .PhaseTicks = PhaseOf(site.X * 19, period, i * period / Rafts),
                                   .Raft = true});
    }
    b.Spans.Waves.push_back(WaveSpan::Always(river + 0.3f, riverEnd - 1.5f, true));
    b.AddPair((fork + pathEnd) / 2, site.Height, site.High);
    return site.Y;
}

// An arch of basalt beside a fall of lava.
float AddLavaFall(const CardSite& site, RouteBuild& b)
{
    constexpr std::int32_t PeriodTicks = 240;
    const float start = site.X + 22;
    const float end = start + 26;
    // The arch is 26 metres long whatever the segment. A segment must be longer than 62 metres,
    // and what it has beyond that only lengthens the way out.
    Require(site.End > end + 14, "Lav selalesi karti cok kisa: ", site.Length);

    AddHollow(b, start, end, site.Y);
    b.AddKeys({{site.End, site.Y}});
    b.Spans.Ledges.push_back(DeckOver(DeckKind::BasaltArch, start, end, site.Y + site.Height, site.Y));
    b.Spans.Hazards.push_back({.X = start + 12,
                               .Radius = 1,
                               .LowY = 1,
                               .HighY = 1,
                               .PeriodTicks = PeriodTicks,
                               .PhaseTicks = PhaseOf(site.X * 11, PeriodTicks),
                               .Kind = HazardKind::LavaFall});
    // The fall covers start + 11 to start + 13. The box hangs 3 metres before it, 0.4 above the
    // arch, and the pair below waits 4 metres behind it.
    b.AddBox(start + 8, site.Height + 0.4f, site.High);
    b.AddPair(start + 17, 0, site.Low);
    return site.Y;
}

// Hot air that lifts runners onto a ledge, away from ash and a lava bomb.
float AddThermal(const CardSite& site, RouteBuild& b)
{
    constexpr std::int32_t PeriodTicks = 300;
    const float ledge = site.X + 24;
    const float end = site.End - 12;
    const float bomb = ledge + 34;
    // The bomb stands 58 metres into the segment, so at least 70 are needed. At exactly 70 it
    // comes down at the very end of the ledge.
    Require(bomb <= end, "Isi bacasi karti cok kisa: ", site.Length);

    b.AddKeys({{site.End, site.Y}});
    AddLiftedLedge(site, ledge, end, b);
    b.Spans.Ash.push_back({ledge, end});
    b.Spans.Hazards.push_back({.X = bomb,
                               .Radius = 0.5f,
                               .LowY = 0.5f,
                               .HighY = 5,
                               .PeriodTicks = PeriodTicks,
                               .PhaseTicks = PhaseOf(site.X * 29, PeriodTicks),
                               .Kind = HazardKind::LavaBomb});
    return site.Y;
}
}

float AddVolkanCard(const CardSite& site, RouteBuild& b)
{
    switch (site.Kind)
    {
    case TrackSegmentKind::GeyserFieldCard:
        return AddGeyserField(site, b);
    case TrackSegmentKind::LavaRiverCard:
        return AddLavaRiver(site, b);
    case TrackSegmentKind::LavaFallCard:
        return AddLavaFall(site, b);
    // Takes the thermal and also any kind that has no case above.
    default:
        return AddThermal(site, b);
    }
}
}
