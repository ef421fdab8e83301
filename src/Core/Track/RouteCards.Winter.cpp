/*
 * Builds the set pieces for two winter courses: AddKisCard chooses among snow tunnel, crack lake,
 * chair lift and avalanche bridge, AddKuzeyCard between ice fall and convoy. A builder checks its
 * measures before it adds anything to b, so a card that throws leaves no half-built piece. Ground
 * keys run forward to site.End, and the return value is the height of the last one. Chair lift,
 * avalanche bridge and ice fall end site.Height higher than they began; the other three come back
 * to site.Y.
 */
#include "Core/Track/RouteCards.h"
#include "Base/Errors.h"
#include "Base/Format.h"

// The winter north: snow, ice, a chair lift and a convoy of snow ploughs.
namespace Tornik::Core
{
namespace
{
// A drift with a tunnel through it.
float AddSnowTunnel(const CardSite& site, RouteBuild& b)
{
    const float x = site.X;
    const float end = site.End;
    const float high = site.Y + site.Height;
    // The ramps and run-outs take 20 metres at either end, so this leaves more than 8 metres of
    // level top on the drift.
    Require(end - 20 > x + 28, "Kar tuneli karti cok kisa: ", site.Length);

    b.AddKeys({{x + 8, site.Y}, {x + 20, high}, {end - 20, high}, {end - 8, site.Y}, {end, site.Y}});
    // Here the ground is above the deck: the tunnel stays at site.Y while the drift rises to high
    // over it. It begins 2 metres before the drift does, and ends where the drift is down again.
    LedgeSpan tunnel = DeckOver(DeckKind::SnowTunnel, x + 6, end - 8, site.Y, high);
    tunnel.Ceiling = 1.6f;
    b.Spans.Ledges.push_back(tunnel);
    b.AddPair((x + 20 + (end - 20)) / 2, 0, site.High);
    return site.Y;
}

// A path along the shore, or across a frozen lake whose cracks are bridged by plates that break.
float AddCrackLake(const CardSite& site, RouteBuild& b)
{
    constexpr int Plates = 5;
    const float x = site.X;
    const float lakeEnd = site.End - 20;
    const float shoreEnd = site.End - 2;
    const float low = site.Y - site.Height;
    // The fifth crack ends at x + 62, so at least 3 metres of ice remain before the bank. The
    // whole segment needs 85 metres.
    Require(lakeEnd >= x + 65, "Catlak gol karti cok kisa: ", site.Length);

    const float fork = AddForkStep(b, x, x + 10, site.Y);
    b.AddKeys({{x + 20, low}, {lakeEnd, low}, {shoreEnd, site.Y}, {site.End, site.Y}});
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Shore, fork, shoreEnd, site.Y, low));
    b.Spans.Ice.push_back({x + 20, lakeEnd});
    b.Spans.Crowds.push_back({x + 20, shoreEnd});
    for (int i = 0; i < Plates; ++i)
    {
        // Cracks of 5 metres with 3 metres of ice between them: the third runs from x + 41 to x +
        // 46, and the fourth begins at x + 49.
        const float crack = x + 25 + 8 * static_cast<float>(i);
        // The gap and its plate must cover the same stretch, or a plate would leave part of the
        // crack open or lie on solid ice.
        b.Gaps.push_back({crack, crack + 5});
        b.Spans.Plates.push_back({crack, crack + 5, low});
    }
    b.AddPair((fork + shoreEnd) / 2, site.Height, site.High);
    return site.Y;
}

// Chairs up a slope.
float AddChairLift(const CardSite& site, RouteBuild& b)
{
    constexpr float DeckLength = 3.5f;
    constexpr int Chairs = 6;
    const float start = site.X + 12;
    const float end = site.End - 12;
    const float slope = site.X + 16;
    const float slopeEnd = site.End - 16;
    const float high = site.Y + site.Height;
    Require(slopeEnd > slope + 10, "Teleferik karti cok kisa: ", site.Length);

    b.AddKeys({{slope, site.Y}, {slopeEnd, high}, {site.End, high}});
    // The travel is the way from start to end less one chair. In a segment of 60 metres that is 48
    // - 12 - 3.5 = 32.5 metres.
    const std::int32_t period = FerrySpan::LiftPeriod(end - start - DeckLength);
    for (int i = 0; i < Chairs; ++i)
    {
        // TopY is the deck at the bottom, and Rise is the full climb of the slope, so a chair
        // hangs 0.9 metres over the ground at the bottom and again at the top.
        b.Spans.Ferries.push_back({.Start = start,
                                   .End = end,
                                   .DeckLength = DeckLength,
                                   .TopY = site.Y + 0.9f,
                                   .Rise = site.Height,
                                   .PeriodTicks = period,
                                   .PhaseTicks = PhaseOf(site.X * 7, period, i * period / Chairs),
                                   .Shuttle = true});
    }
    b.AddPair((slope + slopeEnd) / 2, 0, site.Low);
    return high;
}

// A bridge of ice that an avalanche sweeps, over a frozen creek.
float AddAvalancheBridge(const CardSite& site, RouteBuild& b)
{
    constexpr std::int32_t PeriodTicks = 360;
    const float start = site.X + 10;
    const float creek = site.X + 18;
    const float creekEnd = site.End - 16;
    const float low = site.Y - site.Height;
    const float high = site.Y + site.Height;
    Require(creekEnd > creek + 16, "Cig koprusu karti cok kisa: ", site.Length);

    b.AddKeys({{start, site.Y}, {creek, low}, {creekEnd, low}, {site.End, high}});
    // The bridge lies at high from its start, while the ground there is still at site.Y. With a
    // height of 3 it is 6 metres above the creek, and it meets the ground only at site.End.
    b.Spans.Ledges.push_back(DeckOver(DeckKind::IceBridge, start, site.End, high, low));
    b.Spans.Ice.push_back({creek + 2, creekEnd - 2});
    // The avalanche is centred on the stretch from start to creekEnd, and its Range is half of
    // that less 6 metres. In a segment of 60 metres the stretch is 10 to 44, the middle 27 and the
    // Range 11. The length check keeps Range above 6.
    const float middle = (start + creekEnd) / 2;
    b.Spans.Hazards.push_back({.X = middle,
                               .Radius = 0.7f,
                               .LowY = 0.7f,
                               .HighY = 0.7f,
                               .PeriodTicks = PeriodTicks,
                               .PhaseTicks = PhaseOf(middle * 17, PeriodTicks),
                               .Kind = HazardKind::Avalanche,
                               .Range = (creekEnd - start) / 2 - 6,
                               .DeckY = high});
    b.AddPair((creek + creekEnd) / 2, 0, site.Low);
    return high;
}

// A frozen waterfall: three steps of ice and its brow, with dripping icicles over the second and third step.
float AddIceFall(const CardSite& site, RouteBuild& b)
{
    constexpr float Pitch = 4.5f;
    constexpr std::int32_t DripPeriodTicks = 150;
    // A quarter, because there are four climbs: three steps and the brow. A height of 4 puts them
    // at 1, 2, 3 and 4 metres. The limit below is 1 metre, with a little room for rounding.
    const float rise = site.Height * 0.25f;
    if (rise > 1.001f)
        throw ArgumentError(Format("Buz selalesi: basamak {0} m (en cok 1)", ToText(rise)));
    const float foot = site.X + 8;
    // Three times Pitch, so the brow follows the third step at the same distance as the steps
    // follow each other. Change both together.
    const float brow = foot + 13.5f;
    const float end = site.End - 6;
    const float high = site.Y + site.Height;
    Require(end >= brow + 20, "Buz selalesi karti cok kisa: ", site.Length);

    // The ground stays at site.Y under the steps and climbs only below the brow, whose deck it
    // meets at end.
    b.AddKeys({{brow, site.Y}, {end, high}, {site.End, high}});
    const auto addDeck = [&](DeckKind kind, float start, float deckEnd, float topY)
    {
        LedgeSpan deck = DeckOver(kind, start, deckEnd, topY, site.Y);
        // All four decks get the same fork, ahead of the first step, so they count as one way up
        // that is chosen once.
        deck.ForkStart = foot - ForkLead;
        b.Spans.Ledges.push_back(deck);
    };
    // A step is 3.5 metres long in a pitch of 4.5, which leaves a gap of 1 metre to jump before
    // the next deck.
    for (int i = 0; i < 3; ++i)
    {
        const float start = foot + Pitch * static_cast<float>(i);
        const float topY = site.Y + rise * static_cast<float>(i + 1);
        addDeck(DeckKind::IceStep, start, start + 3.5f, topY);
        if (i == 0)
            continue;
        // The index of the icicle added next, so it must be read before that push. The first step
        // has skipped this part and gets no icicle.
        b.Spans.IceDrips.push_back(static_cast<int>(b.Spans.Hazards.size()));
        b.Spans.Hazards.push_back({.X = start + 1.2f,
                                   .Radius = 0.4f,
                                   .LowY = 0.7f,
                                   .HighY = 3.4f,
                                   .PeriodTicks = DripPeriodTicks,
                                   .PhaseTicks = PhaseOf(site.X * 7, DripPeriodTicks, DripPeriodTicks - 25 * (i - 1)),
                                   .Kind = HazardKind::Icicle,
                                   .DeckY = topY});
    }
    addDeck(DeckKind::IceBrow, brow, end, high);
    b.Spans.Crowds.push_back({foot, end});
    b.AddPair(brow + 3, 0, site.Low);
    return high;
}

// A windy road across a plateau, in the lee of three snow ploughs or on the sunken road beside it.
float AddConvoy(const CardSite& site, RouteBuild& b)
{
    constexpr std::int32_t GustPeriodTicks = 150;
    constexpr std::int32_t GustTicks = 12;
    constexpr std::int32_t RestTicks = 60;
    constexpr int Ploughs = 3;
    const float end = site.End - 4;
    // Comes to at least 56.5 metres for the segment, and is tested before AddDip changes b.
    Require(end - (site.X + 4.5f) >= 48, "Konvoy karti cok kisa: ", site.Length);

    const float start = AddDip(b, site, site.X + 4, end, 8);
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Plateau, start, end, site.Y, site.Y - site.Height));

    // Two gusts in turn, with calm air between them.
    const float middle = (end - 6 + start + 6) / 2;
    const auto phase = [&](std::int32_t offset) { return PhaseOf(start * 5, GustPeriodTicks, offset); };
    // The windy stretches stop 4 metres short of the middle on either side, which leaves 8 metres
    // of calm. The second runs half a period, 75 ticks, apart from the first.
    b.Spans.CrossWinds.push_back({start + 6, middle - 4, GustPeriodTicks, phase(0), GustTicks});
    b.Spans.CrossWinds.push_back({middle + 4, end - 6, GustPeriodTicks, phase(GustPeriodTicks / 2), GustTicks});
    b.Spans.ConvoyLanes.push_back({start, end});

    // A plough drives on past the end by its draft and its own length, so its lee has left the
    // plateau before the run is over. RestTicks then adds a pause of 60 ticks to the period.
    const float gone = end + PloughSpan::DraftLength + PloughSpan::Length;
    const std::int32_t period = PloughSpan::RunTicksFor(gone - site.X) + RestTicks;
    // The three share one period and are a third of it apart, so they follow one another at even
    // distances in time.
    for (int i = 0; i < Ploughs; ++i)
        b.Spans.Ploughs.push_back({site.X, gone, period, PhaseOf(site.X * 13, period, i * period / Ploughs)});
    b.AddPair((end + start) / 2, 0, site.Low);
    return site.Y;
}
}

float AddKisCard(const CardSite& site, RouteBuild& b)
{
    switch (site.Kind)
    {
    case TrackSegmentKind::SnowTunnel:
        return AddSnowTunnel(site, b);
    case TrackSegmentKind::CrackLake:
        return AddCrackLake(site, b);
    case TrackSegmentKind::ChairLift:
        return AddChairLift(site, b);
    // The avalanche bridge also takes any kind not named above, the two northern ones included.
    default:
        return AddAvalancheBridge(site, b);
    }
}

float AddKuzeyCard(const CardSite& site, RouteBuild& b)
{
    // Only the ice fall is tested for, so any other kind becomes a convoy.
    return site.Kind == TrackSegmentKind::IceFallCard ? AddIceFall(site, b) : AddConvoy(site, b);
}
}
