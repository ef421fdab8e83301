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

// Whether a deck of so many metres starts at 0 up to `seconds` and `metres` ahead.
[[nodiscard]] inline bool Within(float distance, const Core::RunnerState& s, float seconds, float metres)
{
    return distance <= s.Speed * seconds + metres;
}

[[nodiscard]] inline const Core::LedgeSpan* DeckUnder(const Core::RunnerState& s, const Core::TrackQuery& track)
{
    const auto& decks = track.Ledges();
    return s.LedgeIndex >= 0 && s.LedgeIndex < static_cast<std::int32_t>(decks.size()) ? &decks[s.LedgeIndex] : nullptr;
}
}
