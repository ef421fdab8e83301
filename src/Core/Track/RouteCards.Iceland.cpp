/*
 * Builds the set pieces for a segment of the Iceland course. AddIzlandaCard picks one builder by
 * site.Kind, and the builder refuses a segment that is too short before it adds anything to b, so
 * a failed card leaves b as it was. Four of the six call AddDip and lay a deck at site.Y over
 * ground that is site.Height lower, which gives an upper and a lower way. The return value is the
 * height at which the course goes on: site.Y, except after the scree, which ends site.Height
 * lower.
 */
#include "Core/Track/RouteCards.h"
#include "Base/Errors.h"
#include "Base/Format.h"

// Iceland: steam, cracks, scree, a waterfall, a beach with a warning light and rising mist.
namespace Tornik::Core
{
namespace
{
constexpr float Lead = 4; // from either end of the segment to its set piece

// Lead cancels out here, so this is the middle of the whole segment: from 100 to 160 it gives 130.
float Middle(const CardSite& site)
{
    return (site.X + Lead + (site.End - Lead)) / 2;
}

// A boardwalk with steaming vents, over ash.
float AddBoardwalk(const CardSite& site, RouteBuild& b)
{
    const float end = site.End - Lead;
    // The 6 metres taken off here are the 6 handed to AddDip below, so the two must change
    // together.
    const float dipEnd = end - 6;
    // With both leads and the last 6 metres, the segment must be at least 50 metres long.
    Require(site.X + Lead + 36 <= dipEnd, "Tahta yol karti cok kisa: ", site.Length);

    const float fork = AddDip(b, site, site.X + Lead, end, 6);
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Boardwalk, fork, end, site.Y, site.Y - site.Height));
    for (int i = 0; i < 3; ++i)
    {
        // Each vent gets an offset 60 ticks below that of the vent before it, so the three do not
        // steam at once.
        const std::int32_t phase = PhaseOf(site.X * 9.7f, SulfurPeriodTicks, SulfurPeriodTicks - 60 * i);
        b.Spans.Hazards.push_back(SulfurVent(fork + 12 + 10 * static_cast<float>(i), 0.9f, phase, site.Y));
    }
    b.Spans.Ash.push_back({fork + 6, dipEnd});
    b.Spans.Crowds.push_back({fork + 6, dipEnd});
    b.AddPair(Middle(site), 0, site.Low);
    b.AddBox(dipEnd - 5, site.Height, site.High);
    return site.Y;
}

// The rim of a rift, with two cracks to jump.
float AddRift(const CardSite& site, RouteBuild& b)
{
    const float end = site.End - Lead;
    const float dipEnd = end - 6;
    // Asks for 59 metres or more, because the second crack ends 41 metres behind the fork and
    // needs some rim after it.
    Require(site.X + Lead + 45 <= dipEnd, "Fay yarigi karti cok kisa: ", site.Length);

    const float fork = AddDip(b, site, site.X + Lead, end, 6);
    LedgeSpan rim = DeckOver(DeckKind::RiftRim, fork, end, site.Y, site.Y - site.Height);
    CutHoles(rim, {14, 20}, {32, 41});
    b.Spans.Ledges.push_back(rim);
    b.Spans.Crowds.push_back({fork + 6, dipEnd});
    b.AddPair(Middle(site), 0, site.Low);
    // Halfway between the far edge of the second crack and dipEnd: with fork 10 and end 70 that is
    // between 51 and 64, at 57.5. The 41 repeats the end of the second hole above.
    b.AddBox((end + fork + 41 - 6) / 2, site.Height, site.High);
    return site.Y;
}

// A slide down loose stones to a hot creek. The course goes on below.
float AddScree(const CardSite& site, RouteBuild& b)
{
    const float start = site.X + Lead;
    const float foot = start + 30;
    const float low = site.Y - site.Height;
    // The vent stands 4 metres behind the foot, so at least 5 metres of level ground follow it.
    Require(foot + 9 <= site.End, "Riyolit kaydiragi karti cok kisa: ", site.Length);

    b.AddKeys({{start, site.Y}, {foot, low}, {site.End, low}});
    b.Spans.Screes.push_back({start, foot});
    b.AddPair(site.X + 2, 0, site.High);
    b.Spans.Hazards.push_back(SulfurVent(foot + 4, 1, PhaseOf(site.X * 9.7f, SulfurPeriodTicks)));
    // Has to equal the last key above, or the height reported would not be that of the ground.
    return low;
}

// A ledge behind a waterfall, over two pools.
float AddCurtain(const CardSite& site, RouteBuild& b)
{
    const float start = site.X + Lead;
    const float end = site.End - Lead;
    Require(start + 42 <= end - 5, "Perde arkasi karti cok kisa: ", site.Length);

    const float fork = AddDip(b, site, start, end, 5);
    b.Spans.Ledges.push_back(DeckOver(DeckKind::CaveLedge, fork, end, site.Y, site.Y - site.Height));
    // The pools are counted from start, not from fork. The second ends at start + 38, which the
    // length check keeps 4 metres or more before the last 5 metres of the dip.
    b.Spans.Waves.push_back(WaveSpan::Always(start + 13, start + 19));
    b.Spans.Waves.push_back(WaveSpan::Always(start + 29, start + 38));
    b.AddPair(Middle(site), site.Height, site.High);
    return site.Y;
}

// Steps of basalt above a beach. A light announces the big wave, which stays below the steps.
float AddSignalBeach(const CardSite& site, RouteBuild& b)
{
    constexpr float WaveHigh = 1.2f;
    constexpr std::int32_t PeriodTicks = 300;
    const float end = site.End - Lead;
    const float wave = site.X + Lead + 22;
    Require(wave + 6 <= end - 4, "Isikli tabela karti cok kisa: ", site.Length);
    // A height of 1.4 leaves 1.1 and is refused, 2 leaves 1.7 and passes. Written with a negation,
    // the test also refuses a NaN.
    if (!(site.Height - 0.3f > WaveHigh))
        throw ArgumentError(Format("Isikli tabela: dalga basamaklara ulasmamali (H {0})", ToText(site.Height)));

    const float fork = AddDip(b, site, site.X + Lead, end, 4);
    b.Spans.Ledges.push_back(DeckOver(DeckKind::BasaltSteps, fork, end, site.Y, site.Y - site.Height));
    b.Spans.Crowds.push_back({fork + 4, end - 4});
    // Holds the index of the hazard added right after it, so nothing may be added to Hazards
    // between the two lines.
    b.Spans.SignalWaves.push_back(static_cast<int>(b.Spans.Hazards.size()));
    b.Spans.Hazards.push_back({.X = wave,
                               .Radius = 6,
                               .HighY = WaveHigh,
                               .PeriodTicks = PeriodTicks,
                               .PhaseTicks = PhaseOf(site.X * 13, PeriodTicks),
                               .Kind = HazardKind::Geyser});
    b.AddPair(Middle(site), site.Height, site.High);
    return site.Y;
}

// Rising mist that lifts runners onto a ledge of obsidian.
float AddMist(const CardSite& site, RouteBuild& b)
{
    const float ledge = site.X + 16;
    const float end = site.End - 6;
    Require(end > ledge + 20, "Sis sutunu karti cok kisa: ", site.Length);

    b.AddKeys({{site.End, site.Y}});
    // Taken before AddLiftedLedge runs, while the size is still the index of the next updraft.
    b.Spans.Mists.push_back(static_cast<int>(b.Spans.Updrafts.size()));
    AddLiftedLedge(site, ledge, end, b);
    b.Spans.Crowds.push_back({ledge, end});
    return site.Y;
}
}

float AddIzlandaCard(const CardSite& site, RouteBuild& b)
{
    switch (site.Kind)
    {
    case TrackSegmentKind::BoardwalkCard:
        return AddBoardwalk(site, b);
    case TrackSegmentKind::RiftCard:
        return AddRift(site, b);
    case TrackSegmentKind::ScreeCard:
        return AddScree(site, b);
    case TrackSegmentKind::CurtainCard:
        return AddCurtain(site, b);
    case TrackSegmentKind::SignalBeachCard:
        return AddSignalBeach(site, b);
    // A kind without a case of its own ends up here as mist, with no error.
    default:
        return AddMist(site, b);
    }
}
}
