#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "Base/Records.h"
#include "Core/Net/Rating.h"
#include "Core/Social/PresenceRules.h"

namespace Tornik::Core::Social
{
// A player as others meet them in lists.
struct PlayerCard
{
    std::string Id; // account
    std::string Nick;
    std::int32_t Element = 0;                 // character; -1: not known
    std::int32_t Rating = Net::Rating::Start; // -1: not known

    // Whoever was met where only names are told.
    [[nodiscard]] static PlayerCard OfName(std::string id, std::string nick)
    {
        return {std::move(id), std::move(nick), -1, -1};
    }

    [[nodiscard]] bool IsKnown() const { return Element >= 0 && Rating >= 0; }

    bool operator==(const PlayerCard&) const = default;
    static constexpr auto Fields()
    {
        return std::tuple{Field("Id", &PlayerCard::Id), Field("Nick", &PlayerCard::Nick),
                          Field("Element", &PlayerCard::Element), Field("Rating", &PlayerCard::Rating)};
    }
};

enum class FriendState : std::uint8_t
{
    None = 0,
    Friend = 1,
    IncomingRequest = 2,
    OutgoingRequest = 3,
    Blocked = 4
};

struct FriendEntry
{
    PlayerCard Card;
    FriendState State = FriendState::None;
    Social::Presence Presence = Social::Presence::Offline;
    std::int64_t LastSeenUnix = 0; // seconds

    static constexpr auto Fields()
    {
        return std::tuple{Field("Card", &FriendEntry::Card), Field("State", &FriendEntry::State),
                          Field("Presence", &FriendEntry::Presence), Field("LastSeenUnix", &FriendEntry::LastSeenUnix)};
    }
};
}
