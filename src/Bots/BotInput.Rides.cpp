/*
 * Decides what a bot presses on streets, quays, footbridges, roofs and stairs, in gusts of wind,
 * and on ferries, shuttle boats and trams. A method that returns true has settled the tick, even
 * when it pressed nothing: waiting on a quay is a decision too. False leaves the tick to other
 * rules. Jumps that take more than one tick leave a note in the bot's memory on the ground, a
 * chain target or a wish for a second jump, and the airborne methods read it and clear it again.
 */
#include <algorithm>
#include <cstddef>

#include "Bots/BotInput.Rules.h"
#include "Core/Race/RunnerSim.h"

// Decks that follow each other, streets and quays, and what one rides on: ferries, shuttle boats and trams.
namespace Tornik::Bots
{
using namespace Core;

namespace
{
constexpr float LipJumpLead = 0.4f; // metres before the end of a deck
constexpr float LongestChainGap = 8;
// A jump onto a moving deck: its ticks, with one jump and with two.
constexpr std::int32_t FerrySingleTicks = 48;
constexpr std::int32_t FerryDoubleTicks = 71;
constexpr float FerryMargin = 1; // metres inside its ends
constexpr std::int32_t RoofLandTicks = 32;
// In metres a second. In the 32 ticks of the jump, a tram this fast covers 6 metres.
constexpr float LeastTramSpeed = 11.25f; // worth a jump
constexpr float HangReactSeconds = 0.3f;
constexpr std::int32_t GustPeriodTicks = 180;

// Where the runner will be if the speed stays as it is, at 60 ticks a second: 48 ticks at speed 10
// are 8 metres.
float After(const RunnerState& s, std::int32_t ticks)
{
    return s.X + s.Speed * static_cast<float>(ticks) / 60;
}

// Boxes wait on streets and footbridges, for those who need one.
float ChanceForBoxes(const LedgeSpan& deck, const RunnerState& s)
{
    const bool emptyHanded = s.HeldItem == ItemKind::None;
    if (deck.Kind == DeckKind::Footbridge)
        return emptyHanded ? 0.65f : 0.35f;
    return emptyHanded ? 0.7f : 0.2f;
}

bool IsStreetDeck(const LedgeSpan& deck)
{
    return deck.Kind == DeckKind::Street || deck.Kind == DeckKind::Quay || deck.Kind == DeckKind::Footbridge;
}
}

// Streets and gusts come first; what's left is running from roof to roof or from stair to stair.
// The jump itself is begun here and finished by ReachChainedDeck.
bool BotInput::DecideDeckChain(const RunnerState& s, const TrackQuery& track, std::int32_t tick,
                               RunnerInputFrame& frame)
{
    if (!s.Grounded)
        return ReachChainedDeck(s, track, frame);
    if (DecideStreet(s, track, tick, frame) || DecideGust(s, track, tick, frame))
        return true;

    const auto& decks = track.Ledges();
    const LedgeSpan* const deck = DeckUnder(s, track);
    // The last deck has no follower. Without this test the index below would run past the end of
    // the list.
    if (!deck || deck == &decks.back() || (deck->Kind != DeckKind::Roof && deck->Kind != DeckKind::Stair))
        return false;
    const LedgeSpan& next = decks[s.LedgeIndex + 1];
    // Jumps at whichever point comes first: just before this deck ends, or LedgeJumpLead seconds
    // of running before the next one starts. Over a wide gap the end of the deck decides, as the
    // other point would lie in the air. Decks that overlap have a negative gap and pass the length
    // test.
    if (next.Kind != deck->Kind || next.Start - deck->End > LongestChainGap ||
        s.X < std::min(deck->End - LipJumpLead, next.Start - s.Speed * LedgeJumpLead))
        return false;
    _m.ChainTarget = s.LedgeIndex + 1;
    return HeldJump(frame);
}

// In the air towards a deck: holds the jump, and jumps again if it would fall short.
bool BotInput::ReachChainedDeck(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame)
{
    const auto& decks = track.Ledges();
    if (_m.ChainTarget < 0 || _m.ChainTarget >= static_cast<std::int32_t>(decks.size()))
        return false;
    const LedgeSpan& target = decks[_m.ChainTarget];
    // The target is done with once the runner is on it or past its end. If it stayed set, a later
    // jump would still be held and repeated for its sake.
    if (s.LedgeIndex == _m.ChainTarget || target.End < s.X)
    {
        _m.ChainTarget = -1;
        return false;
    }
    frame.JumpHeld = true;
    // The second jump waits until the runner is falling and nearly level with the deck, but not
    // yet a metre over it: with the top at 3, from a height of 3.2 downwards.
    frame.JumpPressed = s.JumpsUsed == 1 && s.VelY < 0 && s.Y < target.TopY + 0.2f && s.X < target.Start + 1;
    return true;
}

// Gets onto a street, quay or footbridge by sliding. The will is rolled some metres ahead, the
// slide follows closer by, and for a quay it also depends on the boat.
bool BotInput::DecideStreet(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    // Aboard a shuttle there's nothing to press: the boat does the travelling.
    if (s.FerryIndex >= 0 && track.Profile().Ferries()[s.FerryIndex].Shuttle)
        return true;
    if (const LedgeSpan* const deck = DeckUnder(s, track))
    {
        // A jump planned for the gap below would throw the runner off the footbridge.
        if (deck->Kind == DeckKind::Footbridge)
            _m.PendingJumpAt = -1;
        return deck->Kind == DeckKind::Quay;
    }

    for (const LedgeSpan& deck : track.Ledges())
    {
        const bool quay = deck.Kind == DeckKind::Quay;
        const float ahead = deck.Start - s.X;
        // A quay still counts up to 3 metres past its start, so that its planned jumps stay
        // cancelled there. Other decks drop out as soon as they've begun.
        if (!IsStreetDeck(deck) || ahead < (quay ? -3 : 0))
            continue;
        if (quay && ahead < 20)
            _m.PendingJumpAt = -1;
        // Ends the search, not just this round: the first deck that isn't passed decides. At speed
        // 10 it comes into reach at 4.5 metres.
        if (!Within(ahead, s, 0.35f, 1))
            return false;

        const float chance = quay ? _profile.ItemSmartChance : ChanceForBoxes(deck, s);
        if (!DecideOnce(_m.StreetHandled, _m.StreetDive, deck.Start, chance))
            return false;
        // The slide is already under way, so it's kept without a second press.
        if (s.Sliding)
            return true;
        // At speed 10 the slide starts 2 metres before the deck. A quay without its boat is passed
        // by.
        if (ahead < 0 || !Within(ahead, s, 0.15f, 0.5f) || (quay && !FerryDocked(track, deck, tick)))
            return false;
        return Slide(frame);
    }
    return false;
}

// Whether the quay's boat is there when a slide onto it ends, and leaves soon after.
bool BotInput::FerryDocked(const TrackQuery& track, const LedgeSpan& quay, std::int32_t tick)
{
    const auto& ferries = track.Profile().Ferries();
    // A quay and its boat belong together by having exactly the same start, so both have to be set
    // from one number.
    const auto boat = std::find_if(ferries.begin(), ferries.end(),
                                   [&](const FerrySpan& ferry) { return ferry.Shuttle && ferry.Start == quay.Start; });
    if (boat == ferries.end())
        return false;
    constexpr std::int32_t Boarding = 27;
    constexpr std::int32_t Leaving = 75;
    // With a quay at 200, the runner is expected at 204.5. A deck that lies from 200 to 208 then
    // fits, as its inner part runs from 201 to 207. The boat mustn't be moving backwards at that
    // moment, and must be over a metre out by tick 75.
    const float boardingX = quay.Start + 4.5f;
    const float deck = boat->DeckStart(tick + Boarding);
    return deck + FerryMargin <= boardingX && boardingX <= deck + boat->DeckLength - FerryMargin &&
           boat->Velocity(tick + Boarding) >= 0 && boat->DeckStart(tick + Leaving) > boat->Start + 1;
}

bool BotInput::DecideGust(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    if (s.Sliding || s.LedgeIndex >= 0)
        return false;
    const TrackProfile& profile = track.Profile();
    // Acts just before the wind arrives: six ticks are the same 0.1 seconds for which the position
    // is projected. Once the runner stands in the gust it's too late.
    if (!profile.IsGustAt(s.X + s.Speed * 0.1f, tick + 6) || profile.IsGustAt(s.X, tick))
        return false;
    // The number of the period stands for the gust, so there's one roll for each: ticks 360 to 539
    // all give 2.
    return DecideOnce(_m.GustHandled, _m.GustWill, tick / GustPeriodTicks, Dodge(s)) && Slide(frame);
}

bool BotInput::DecideFerry(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    if (DecideTramRide(s, track, tick, frame))
        return true;
    const auto& ferries = track.Profile().Ferries();
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(ferries.size()); ++i)
    {
        const FerrySpan& ferry = ferries[i];
        // These have rules of their own, or none here.
        if (ferry.Tram || ferry.Shuttle || ferry.Draw)
            continue;

        // To the edge to jump from. A deck that lies at its quay is simply walked on or off.
        float toEdge = ferry.Start - s.X;
        float closing = s.Speed;
        if (s.FerryIndex == i)
        {
            // On board, the edge is the front of the moving deck. When that is less than 0.3
            // metres from the far bank, the runner just walks off.
            const float front = ferry.DeckStart(tick) + ferry.DeckLength;
            if (ferry.End - front < 0.3f)
                return true;
            toEdge = front - s.X;
            closing += ferry.Velocity(tick);
        }
        else if (toEdge < 0 || !Within(toEdge, s, 0.35f, 0))
            continue;
        else if (ferry.DeckStart(tick + TruncateToInt(toEdge / std::max(closing, 1.0f) * 60)) - ferry.Start < 0.3f)
            return true;

        const bool single = FerryLands(ferry, After(s, FerrySingleTicks), tick + FerrySingleTicks);
        // A single jump is preferred, then a double one. With about two ticks of ground left the
        // bot jumps in any case, and FerryDouble then gives it the second jump as a last chance.
        if (single || toEdge <= 2 * (closing * TickSeconds) ||
            FerryLands(ferry, After(s, FerryDoubleTicks), tick + FerryDoubleTicks))
        {
            HeldJump(frame);
            _m.FerryDouble = !single;
        }
        // No jump fits yet, so the bot runs on and tests again next tick.
        return true;
    }
    return false;
}

// Whether a runner who comes down there lands on the ferry, or beyond the water.
bool BotInput::FerryLands(const FerrySpan& ferry, float x, std::int32_t tick)
{
    const float deck = ferry.DeckStart(tick);
    return x >= ferry.End + 0.5f || (deck + FerryMargin <= x && x <= deck + ferry.DeckLength - FerryMargin);
}

bool BotInput::DecideFerryAir(const RunnerState& s, const TrackQuery&, std::int32_t, RunnerInputFrame& frame)
{
    if (!_m.FerryDouble)
        return false;
    frame.JumpHeld = true;
    // Jumps again while still rising slowly, near the top, which gives the longest flight.
    // Clearing the flag keeps it to one.
    if (s.VelY < 4 && s.JumpsUsed == 1)
    {
        _m.FerryDouble = false;
        Jump(frame, HoldTicks);
    }
    return true;
}

// Covers two stages: hanging from a tram, and running up to one from the road or a street.
bool BotInput::DecideTramRide(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    const auto& ferries = track.Profile().Ferries();
    if (s.HangFerry >= 0)
    {
        // RideHandled holds the start of the tram last decided on. Hanging from another one, or
        // without the will to ride, is left alone.
        if (ferries[s.HangFerry].Start != _m.RideHandled || !_m.RideWill)
            return false;
        constexpr std::int32_t Climbing = RunnerSim::HangClimbLandTicks;
        // Keeps hanging for the first 0.3 seconds, and as long as the tram would be standing or
        // going back when the climb ends. After that the jump climbs onto the roof.
        const bool hanging = s.HangRemaining > RunnerSim::HangSeconds - HangReactSeconds ||
                             track.FerryVelocity(s.HangFerry, tick + Climbing) <= 0;
        return hanging || HeldJump(frame);
    }
    const LedgeSpan* const deck = DeckUnder(s, track);
    if (s.FerryIndex >= 0 || (deck && deck->Kind != DeckKind::Street))
        return false;

    for (const FerrySpan& tram : ferries)
    {
        if (!tram.Tram || s.X < tram.Start - 12 || s.X > tram.End)
            continue;
        const float chanceToHang = s.HeldItem == ItemKind::None ? 0.35f : 0.8f;
        if (!DecideOnce(_m.RideHandled, _m.RideWill, tram.Start, tram.Chase ? _profile.ItemSmartChance : chanceToHang))
            return false;
        const float roof = tram.DeckStart(tick + RoofLandTicks);
        const float x = After(s, RoofLandTicks);
        // The landing has to be at least 1 metre behind the roof's rear end and 3 before its
        // front: for a roof from 100 to 112, between 101 and 109.
        if (tram.Velocity(tick + RoofLandTicks) >= LeastTramSpeed && roof + 1 <= x && x <= roof + tram.DeckLength - 3)
            return HeldJump(frame);
    }
    return false;
}
}
