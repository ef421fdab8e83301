/*
 * Steers the runner through the winter pieces, asked anew each tick. DecideKuzey comes first of
 * all decisions, in the air too, and sends the tick on by what lies under the runner or close
 * ahead; DecideKis is asked on the ground only, and falls through to the lifts. An answer of true
 * ends the tick's list even when no button was pressed, while false lets the later decisions run.
 * Whether to try a piece is settled once and kept in _m; the distance and the timing are tested
 * again every tick.
 */
#include <algorithm>

#include "Bots/BotInput.Rules.h"

// The set pieces of the winter north: ice falls, convoys, cross winds, snow tunnels, shores and lifts.
namespace Tornik::Bots
{
using namespace Core;

namespace
{
constexpr float IceHopRoadLead = 0.33f; // seconds before the first ice step, from the road
constexpr float IceHopIceLead = 0.27f;  // and from step to step
constexpr std::int32_t LiftWaitTicks = 24;

bool AnyPlateBroken(const TrackQuery& track)
{
    for (int plate = 0; plate < track.PlateCount(); ++plate)
        if (track.IsPlateBroken(plate))
            return true;
    return false;
}
}

bool BotInput::DecideKuzey(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    const auto& decks = track.Ledges();
    if (!s.Grounded)
    {
        // LastLedge is checked against the list before it serves as an index.
        const bool fromIce = s.LastLedge >= 0 && s.LastLedge < static_cast<std::int32_t>(decks.size()) &&
                             decks[s.LastLedge].Kind == DeckKind::IceStep;
        // True without a press: between two ice steps no airborne decision may add a jump or a
        // slam.
        return fromIce && InIceFall(decks, s.LastLedge, s.X);
    }
    if (const LedgeSpan* const deck = DeckUnder(s, track))
    {
        if (deck->Kind == DeckKind::Plateau)
            return DecideCrossGust(s, track, tick, frame);
        return deck->Kind == DeckKind::IceStep && HopDownIce(s, track, frame);
    }
    if (s.StunRemaining > 0)
        return false;

    // Still on the road. The first deck in the list that is close enough and of a fitting kind
    // settles the answer.
    for (std::size_t i = 0; i < decks.size(); ++i)
    {
        const float ahead = decks[i].Start - s.X;
        if (ahead <= 0 || !Within(ahead, s, 0.6f, 2))
            continue;
        // Only the first step of a run counts as the entry. The later ones are reached from the
        // ice, through HopDownIce.
        if (decks[i].Kind == DeckKind::IceStep && (i == 0 || decks[i - 1].Kind != DeckKind::IceStep))
            return DecideIceFallEntry(s, track, decks[i], tick, frame);
        if (decks[i].Kind == DeckKind::Plateau)
            return DecideConvoyFork(s, track, decks[i], tick, frame);
    }
    return false;
}

bool BotInput::HopDownIce(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame)
{
    const auto& decks = track.Ledges();
    const bool last = s.LedgeIndex + 1 == static_cast<std::int32_t>(decks.size());
    // Testing last first keeps the index inside the list.
    if (s.StunRemaining <= 0 && !last && Within(decks[s.LedgeIndex + 1].Start - s.X, s, IceHopIceLead, 0))
        Hop(frame);
    // Takes the tick even while it waits, so that nothing else is pressed on the ice.
    return true;
}

// Whether x is still before the brow that ends the ice fall of that deck.
bool BotInput::InIceFall(std::span<const LedgeSpan> decks, std::int32_t index, float x)
{
    // The index must lie within decks, as DecideKuzey has made sure. Without a brow further on,
    // the answer is false.
    const auto brow = std::find_if(decks.begin() + index, decks.end(),
                                   [](const LedgeSpan& deck) { return deck.Kind == DeckKind::IceBrow; });
    return brow != decks.end() && x < brow->Start + 1;
}

bool BotInput::DecideCrossGust(const RunnerState& s, const TrackQuery& track, std::int32_t tick,
                               RunnerInputFrame& frame)
{
    constexpr std::int32_t Soon = 3;
    constexpr std::int32_t StripsApart = 4;
    if (s.Sliding)
        return false;
    const float x = s.X + s.Speed * 0.05f;
    const auto& winds = track.Profile().CrossWinds();
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(winds.size()); ++i)
    {
        const WaveSpan& wind = winds[i];
        if (!wind.Contains(x) || !wind.Covered(tick + Soon))
            continue;
        // Numbers each gust by strip and cycle, so that the next one over the same strip gets a
        // new decision. Strip 1 with a period of 100 and a tick sum of 250 gives 1 + 4 * 2 = 9, a
        // cycle later 13. The numbers stay distinct only for strip indices below StripsApart.
        const std::int32_t gust = i + StripsApart * ((tick + Soon + wind.PhaseTicks) / wind.PeriodTicks);
        return DecideOnce(_m.CrossGustHandled, _m.CrossGustWill, gust, Dodge(s)) && Slide(frame);
    }
    return false;
}

bool BotInput::DecideIceFallEntry(const RunnerState& s, const TrackQuery& track, const LedgeSpan& first,
                                  std::int32_t tick, RunnerInputFrame& frame)
{
    // Both dice fall together when the ice fall first comes up, whatever the first shows. A hard
    // bot with empty hands goes in with a chance of 0.9 * 0.7 = 0.63.
    if (IsNew(_m.IceHandled, first.Start))
    {
        _m.IceWill = Chance(_profile.ItemSmartChance * (s.HeldItem == ItemKind::None ? 0.7f : 1));
        _m.IceReads = Chance(Dodge(s));
    }
    if (!_m.IceWill || !Within(first.Start - s.X, s, IceHopRoadLead, 0) ||
        (_m.IceReads && !track.Profile().IceFallClear(s.X, s.Speed, tick)))
        return false;
    // The item decisions had this frame earlier in the tick; a slide already set must not go out
    // with the hop.
    frame.SlidePressed = false;
    return Hop(frame);
}

// Down beside the road, where the ploughs shelter from the wind.
bool BotInput::DecideConvoyFork(const RunnerState& s, const TrackQuery& track, const LedgeSpan& plateau,
                                std::int32_t tick, RunnerInputFrame& frame)
{
    const float entry = plateau.Start + 8;
    const bool sheltered = track.Profile().InPloughDraft(entry, tick + TicksTo(entry - s.X, s));
    // From 0.15 in the wind with an item in hand up to 0.45 + 0.2 = 0.65 in the draft with none.
    const float chance = (sheltered ? 0.45f : 0.15f) + (s.HeldItem == ItemKind::None ? 0.2f : 0);
    return DecideOnce(_m.ConvoyHandled, _m.ConvoyDive, plateau.Start, chance) && Dive(plateau.Start - s.X, s, frame);
}

bool BotInput::DecideKis(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    if (const LedgeSpan* const deck = DeckUnder(s, track))
    {
        // A jump planned on the road would otherwise still go off on the shore.
        if (deck->Kind == DeckKind::Shore)
            _m.PendingJumpAt = -1;
        return false;
    }
    if (s.FerryIndex >= 0 || s.StunRemaining > 0)
        return false;

    for (const LedgeSpan& deck : track.Ledges())
    {
        const float ahead = deck.Start - s.X;
        const bool shore = deck.Kind == DeckKind::Shore;
        if ((!shore && deck.Kind != DeckKind::SnowTunnel) || ahead < 0 || !Within(ahead, s, 0.35f, 1))
            continue;
        // Broken plates make the shore less tempting: a hard bot's 0.9 falls to 0.315.
        const float chance = _profile.ItemSmartChance * (shore && AnyPlateBroken(track) ? 0.35f : 1);
        return DecideOnce(_m.KisHandled, _m.KisWill, deck.Start, chance) && Dive(ahead, s, frame);
    }
    return DecideLift(s, track, tick, frame);
}

bool BotInput::DecideLift(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    const auto& ferries = track.Profile().Ferries();
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(ferries.size()); ++i)
    {
        const float ahead = ferries[i].Start - s.X;
        if (!ferries[i].Lift() || ahead < 0 || !Within(ahead, s, 0.45f, 1))
            continue;
        if (!DecideOnce(_m.LiftHandled, _m.LiftWill, ferries[i].Start, _profile.ItemSmartChance))
            return false;
        // A lift that won't be docked is passed over for the next in the list. With a docked one
        // the bot runs on, answering false, until it's close enough to jump.
        if (track.LiftDocked(i, tick, LiftWaitTicks))
            return Within(ahead, s, 0.22f, 0.4f) && Jump(frame, 0);
    }
    return false;
}
}
