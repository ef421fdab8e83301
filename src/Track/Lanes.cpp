#include "Track/Lanes.h"

#include <optional>

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Vectors.h"
#include "Track/Course/CourseLayout.h"

namespace Tornik::Track::Lanes
{
namespace
{
using Core::DeckKind;
using Core::FerrySpan;
using Core::LedgeSpan;

constexpr float Reach = 2.5f;     // metres beyond a deck or ride in which one steps aside
constexpr float Underfoot = 0.6f; // by which somebody in the air may be below a deck and yet come down on it
constexpr float Room = 0.3f;      // between a runner and what it keeps in front of
// Where that begins.
constexpr float DeckFront = -0.6f;
constexpr float TramFront = TramZ - 1.4f;
constexpr float RackFront = RackZ - 1.65f;
constexpr float CabinFront = ChairZ - 1;

// All lanes side by side in a part of their width.
struct Stand
{
    float Share;
    float Middle;
};
Stand StandOn(const LedgeSpan& deck)
{
    switch (deck.Kind)
    {
    case DeckKind::Footbridge:
        return {Core::TrackProfile::FootbridgeLaneShare, Core::TrackProfile::FootbridgeViewZ};
    case DeckKind::Cable: // in single file
        return {0.1f, 0};
    case DeckKind::Ledge: // as wide as the course
        return {1, 0};
    default:
        return {0.3f, 1.2f};
    }
}
Stand StandOn(const FerrySpan& ride)
{
    if (ride.Tram)
        return {0.3f, TramZ};
    if (ride.Rack)
        return {0.6f, RackZ};
    if (ride.Lift())
        return {0.3f, ChairZ};
    return {1, 0}; // boats and ferries are as wide as the course
}
float On(const auto& span, float lane)
{
    const Stand stand = StandOn(span);
    return lane * stand.Share + stand.Middle;
}

// The nearest lane stays where it is, the deepest ends up before the line.
float InFrontOf(float line, float lane)
{
    return std::min(lane, Lerp(-Outermost, line - Room, (lane + Outermost) / (2 * Outermost)));
}

bool IsNear(const auto& span, float x)
{
    return span.Start - Reach <= x && x <= span.End + Reach;
}

float RailsOf(const FerrySpan& tram)
{
    return tram.TopY - CourseLayout::TramDeckTop;
}

// Where a ride begins that passes at somebody's height.
std::optional<float> RideFront(const Core::TrackProfile& profile, float x, float y)
{
    for (const FerrySpan& ride : profile.Ferries())
        if (IsNear(ride, x))
        {
            if (ride.Tram && y > RailsOf(ride) - Underfoot)
                return TramFront;
            if (ride.Rack)
                return RackFront;
            if (ride.Lift())
                return CabinFront;
        }
    return {};
}

// The highest deck that somebody in the air there would come down on.
const LedgeSpan* DeckBelow(const Core::TrackProfile& profile, float x, float y)
{
    const LedgeSpan* highest = nullptr;
    for (const LedgeSpan& deck : profile.Ledges())
        if (deck.Contains(x) && y > deck.TopY - Underfoot && (!highest || deck.TopY > highest->TopY))
            highest = &deck;
    return highest;
}

float Depth(float lane, const Core::TrackProfile& profile, Vec2 foot, const LedgeSpan* deck)
{
    if (const auto front = RideFront(profile, foot.X, foot.Y))
        return InFrontOf(*front, lane);
    if (deck)
        return On(*deck, lane);
    for (const LedgeSpan& above : profile.Ledges())
        if (IsNear(above, foot.X) && foot.Y < above.TopY - 0.1f && above.Kind != DeckKind::Footbridge &&
            above.Kind != DeckKind::Ledge)
            return InFrontOf(DeckFront, lane);
    return lane;
}
}

float DepthOf(float lane, const Core::RunnerState& state, const Core::TrackProfile& profile)
{
    const auto at = [](const auto& list, std::int32_t index)
    {
        return 0 <= index && index < static_cast<std::int32_t>(list.size()) ? &list[static_cast<std::size_t>(index)]
                                                                            : nullptr;
    };
    if (const FerrySpan* const ride = at(profile.Ferries(), std::max(state.HangFerry, state.FerryIndex)))
        return On(*ride, lane);
    const LedgeSpan* deck = at(profile.Ledges(), state.LedgeIndex);
    if (!deck)
        deck = DeckBelow(profile, state.X, state.Y);
    // One steps into a tunnel where its hill is high enough to be seen below.
    if (deck && state.LedgeIndex >= 0 && deck->Enclosed() &&
        profile.HeightAt(state.X) < deck->TopY + CourseLayout::TunnelVisualRoof)
        return InFrontOf(CourseLayout::TunnelLipZ, lane);
    // A hill that is seen into, down to the tunnel in it, has no front to run on.
    if (deck && state.Grounded && state.LedgeIndex < 0 && !deck->Enclosed())
        deck = nullptr;
    return Depth(lane, profile, {state.X, state.Y}, deck);
}

float DepthAt(float lane, const Core::TrackProfile& profile, float x, float y)
{
    return Depth(lane, profile, {x, y}, DeckBelow(profile, x, y));
}

float GroundDepth(const Core::TrackProfile& profile, float x)
{
    constexpr int Samples = 8; // to each side
    constexpr float Step = 0.25f;
    float sum = 0;
    for (int i = -Samples; i <= Samples; ++i)
    {
        const float at = x + Step * static_cast<float>(i);
        sum += Depth(0, profile, {at, profile.HeightAt(at)}, nullptr);
    }
    return sum / (2 * Samples + 1);
}

float TramsFrom(const LedgeSpan& deck, const Core::TrackProfile& profile)
{
    float from = deck.End;
    for (const FerrySpan& ride : profile.Ferries())
        if (ride.Tram && deck.Contains(ride.Start) && std::abs(RailsOf(ride) - deck.TopY) < Underfoot)
            from = std::min(from, ride.Start - Reach);
    return from;
}
}
