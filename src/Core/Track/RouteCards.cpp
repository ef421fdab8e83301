#include "Core/Track/RouteCards.h"

#include <algorithm>

#include "Core/Levels/BoxWorlds.h"
#include "Core/Track/PlainSegments.h"

namespace Tornik::Core
{
namespace
{
// A path along a ridge, over a valley.
float AddRidge(const CardSite& site, RouteBuild& b)
{
    const float x = site.X;
    const float end = site.End;
    const float low = site.Y - site.Height;
    Require(end - 17 > x + 38, "Sirt karti cok kisa: ", site.Length);

    b.AddKeys({{x + 10, site.Y}, {x + 32, low}, {end - 17, low}, {end - 8, site.Y}, {end, site.Y}});
    b.Spans.Ledges.push_back(DeckOver(DeckKind::Ridge, x + 10, end - 6, site.Y + 2.2f, low));
    const float valley = (x + 32 + end - 17) / 2;
    b.AddPair(valley, 0, site.Low);
    b.AddBox(valley + 6, site.Height + 2.2f, site.High).Defensive = true;
    return site.Y;
}

// A tunnel through a cliff, behind a gate that breaks.
float AddCaveIn(const CardSite& site, RouteBuild& b)
{
    const float start = site.X + 8;
    const float end = site.End - 8;
    const float high = site.Y + site.Height;
    Require(end - start > 32, "Gocuk karti cok kisa: ", site.Length);
    Require(site.Height >= 3.1f, "Gocuk dagi tunel tavanina gore alcak: ", site.Height);

    b.AddKeys({{start, site.Y}, {start + 0.8f, high}, {end - 0.8f, high}, {end, site.Y}, {site.End, site.Y}});
    LedgeSpan tunnel = DeckOver(DeckKind::Tunnel, site.X + 4, end, site.Y, high);
    tunnel.Ceiling = 2.6f;
    tunnel.Gate = b.Spans.GateCount++;
    b.Spans.Ledges.push_back(tunnel);
    b.AddBox((start + end) / 2, 0, site.High);
    return site.Y;
}

// Down to a kicker, then over a hollow onto a landing that only a fast runner reaches.
float AddSkiJump(const CardSite& site, RouteBuild& b)
{
    constexpr float RequiredSpeed = 13;
    const float x = site.X;
    Require(x + 74 <= site.End, "Atlayis karti cok kisa: ", site.Length);

    const float kicker = site.Y - 9;
    const float level = kicker + 0.8f;
    const float low = level - site.Height;
    b.AddKeys({{x + 6, site.Y},
               {x + 28, kicker},
               {x + 32, level},
               {x + 35, low},
               {x + 48.5f, low + 2.5f},
               {x + 62, low},
               {x + 70, level},
               {site.End, level}});
    LedgeSpan landing = DeckOver(DeckKind::Landing, x + 50, x + 70, level, low);
    landing.ForkStart = x + 32 - ForkLead;
    landing.RequiredSpeed = RequiredSpeed;
    b.Spans.Ledges.push_back(landing);
    if (site.Variant == BoxTags::Attack)
        b.AddBox(x + 38, site.Height + 1.2f, site.High);
    b.AddBox(x + 48.5f, 0, site.Low);
    return level;
}
}

bool IsRouteCard(TrackSegmentKind kind)
{
    return SegmentKinds::Between(kind, TrackSegmentKind::Ridge, TrackSegmentKind::SkiJump) ||
           (kind >= TrackSegmentKind::Roofs && kind != TrackSegmentKind::TramLine && !IsHazardSegment(kind));
}

float AddRouteCard(const SegmentSpec& segment, float x, float y, RouteBuild& b)
{
    const TrackSegmentKind kind = segment.Kind;
    const CardBoxes boxes = BoxWorlds::Card(kind);
    const CardSite site{.Kind = kind,
                        .X = x,
                        .End = x + segment.Length,
                        .Y = y,
                        .Length = segment.Length,
                        .Height = segment.Height,
                        .Variant = segment.Tag,
                        .High = boxes.High,
                        .Low = boxes.Low};
    if (IsKisCard(kind))
        return AddKisCard(site, b);
    if (IsSahilCard(kind))
        return AddSahilCard(site, b);
    if (IsVolkanCard(kind))
        return AddVolkanCard(site, b);
    if (IsAlpsCard(kind))
        return AddAlpsCard(site, b);
    if (IsIzlandaCard(kind))
        return AddIzlandaCard(site, b);
    if (IsKuzeyCard(kind))
        return AddKuzeyCard(site, b);
    switch (kind)
    {
    case TrackSegmentKind::Ridge:
        return AddRidge(site, b);
    case TrackSegmentKind::CaveIn:
        return AddCaveIn(site, b);
    case TrackSegmentKind::SkiJump:
        return AddSkiJump(site, b);
    default:
        return AddCityCard(site, b);
    }
}

LedgeSpan DeckOver(DeckKind kind, float start, float end, float topY, float otherY)
{
    return {.Start = start, .End = end, .TopY = topY, .Kind = kind, .ForkStart = start - ForkLead, .OtherY = otherY};
}

void CutHoles(LedgeSpan& deck, const Stretch& first, const Stretch& second)
{
    deck.Gap0Start = deck.Start + first.Start;
    deck.Gap0End = deck.Start + first.End;
    deck.Gap1Start = deck.Start + second.Start;
    deck.Gap1End = deck.Start + second.End;
}

float AddForkStep(RouteBuild& b, float x, float wanted, float y)
{
    const float fork = std::max(wanted, x + 4.5f);
    b.AddKeys({{fork - 4, y}, {fork, y - 0.8f}});
    return fork;
}

float AddDip(RouteBuild& b, const CardSite& site, float wanted, float dipEnd, float ramp)
{
    const float deep = site.Y - site.Height;
    const float fork = AddForkStep(b, site.X, wanted, site.Y);
    b.AddKeys({{fork + ramp, deep}, {dipEnd - ramp, deep}, {dipEnd, site.Y}, {site.End, site.Y}});
    return fork;
}

void AddHollow(RouteBuild& b, float start, float end, float y)
{
    b.AddKeys({{start, y}, {start + 5, y - 0.4f}, {end - 5, y - 0.4f}, {end, y}});
}

void AddLiftedLedge(const CardSite& site, float start, float end, RouteBuild& b)
{
    const float updraft = start - 12;
    LedgeSpan ledge = DeckOver(DeckKind::Obsidian, start, end, site.Y + site.Height, site.Y);
    ledge.ForkStart = updraft - ForkLead;
    b.Spans.Ledges.push_back(ledge);
    b.Spans.Updrafts.push_back({updraft, start + 8});
    b.AddBox(start + 10, site.Height, site.High);
    b.AddPair((start + end) / 2, 0, site.Low);
}

WaveSpan Gust(float start, float end)
{
    constexpr std::int32_t PeriodTicks = 180;
    constexpr std::int32_t GustTicks = 30;
    return {start, end, PeriodTicks, PhaseOf(start * 5, PeriodTicks), GustTicks};
}

HazardSpan SulfurVent(float x, float radius, std::int32_t phase, float deckY)
{
    return {.X = x,
            .Radius = radius,
            .PeriodTicks = SulfurPeriodTicks,
            .PhaseTicks = phase,
            .Kind = HazardKind::SulfurVent,
            .DeckY = deckY};
}
}
