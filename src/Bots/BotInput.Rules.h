#pragma once

#include <algorithm>
#include <cstdint>

#include "Bots/BotInput.h"

// What the files of BotInput share.
namespace Tornik::Bots
{
// Whether this is another thing than the one last handled. From now on it's the one.
template <typename Id>
bool BotInput::IsNew(Id& handled, Id now)
{
    if (handled == now)
        return false;
    handled = now;
    return true;
}

// The bot's will towards a thing, made up by chance when it's first asked.
template <typename Id>
bool BotInput::DecideOnce(Id& handled, Wide<bool>& will, Id now, float chance)
{
    if (IsNew(handled, now))
        will = Chance(chance);
    return will;
}

// Whether something so far ahead is no further than the runner gets in those seconds, and some metres more.
[[nodiscard]] inline bool Within(float distance, const Core::RunnerState& s, float seconds, float metres)
{
    return distance <= s.Speed * seconds + metres;
}

// Whether it's time to jump over a hole or a pool that starts so far ahead.
[[nodiscard]] inline bool JustAhead(float distance, const Core::RunnerState& s)
{
    return distance > 0 && Within(distance, s, 0.12f, 0.3f);
}

// What lies on the course does nothing to it.
[[nodiscard]] inline bool IsUntouchable(const Core::RunnerState& s)
{
    return s.Transformation == Core::ItemKind::Ghost || s.Transformation == Core::ItemKind::Rock ||
           s.ShieldRemaining > 0;
}

// Null on the ground.
[[nodiscard]] inline const Core::LedgeSpan* DeckUnder(const Core::RunnerState& s, const Core::TrackQuery& track)
{
    const auto& decks = track.Ledges();
    return s.LedgeIndex >= 0 && s.LedgeIndex < static_cast<std::int32_t>(decks.size()) ? &decks[s.LedgeIndex] : nullptr;
}
}
