#pragma once

#include "Core/Track/RouteBuild.h"

// Set pieces: short stretches with two routes or a ride, each a fixed layout that its segment may stretch.
namespace Tornik::Core
{
// Where a set piece goes, how large it is, and which boxes its world's authors put on its two routes.
struct CardSite
{
    TrackSegmentKind Kind;
    float X; // start of the segment
    float End;
    float Y; // height at the start
    float Length;
    float Height;
    std::uint8_t Variant;
    std::uint8_t High; // tags of BoxTags
    std::uint8_t Low;
};

[[nodiscard]] bool IsRouteCard(TrackSegmentKind kind);

// Lays a set piece from x at height y and returns the height at its end. Raises an ArgumentError if it doesn't fit its
// segment.
float AddRouteCard(const SegmentSpec& segment, float x, float y, RouteBuild& b);

// The set pieces of one world each, same result.
float AddAlpsCard(const CardSite& site, RouteBuild& b);
float AddKisCard(const CardSite& site, RouteBuild& b);
float AddKuzeyCard(const CardSite& site, RouteBuild& b);
float AddCityCard(const CardSite& site, RouteBuild& b);
float AddSahilCard(const CardSite& site, RouteBuild& b);
float AddVolkanCard(const CardSite& site, RouteBuild& b);
float AddIzlandaCard(const CardSite& site, RouteBuild& b);

// A deck with its fork ForkLead before it. Other marks are up to the caller.
inline constexpr float ForkLead = 22;
[[nodiscard]] LedgeSpan DeckOver(DeckKind kind, float start, float end, float topY, float otherY);

// Cuts one or two holes into the floor, given from the deck's start.
void CutHoles(LedgeSpan& deck, const Stretch& first, const Stretch& second = {});

// The ground parts from a deck that goes on level. Returns where: at the wanted place, or as soon as there is room.
float AddForkStep(RouteBuild& b, float x, float wanted, float y);
// A lower path that leaves at a fork, runs at the depth and is back up at the end of the dip. Returns where it leaves.
float AddDip(RouteBuild& b, const CardSite& site, float wanted, float dipEnd, float ramp);
void AddHollow(RouteBuild& b, float start, float end, float y);

// A ledge of obsidian behind rising air that lifts runners onto it, with a box above and a pair below.
void AddLiftedLedge(const CardSite& site, float start, float end, RouteBuild& b);

[[nodiscard]] WaveSpan Gust(float start, float end);
[[nodiscard]] HazardSpan SulfurVent(float x, float radius, std::int32_t phase, float deckY = HazardSpan::OnGround);
inline constexpr std::int32_t SulfurPeriodTicks = 180;
}
