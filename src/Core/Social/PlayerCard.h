#pragma once

#include <cstdint>
#include <string>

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
    std::int32_t Element = 0; // character
    std::int32_t Rating = Net::Rating::Start;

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
