#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "Core/Social/PlayerCard.h"
#include "Core/Social/RaceInvite.h"

namespace Tornik::Core::Social
{
enum class FriendRowKind : std::uint8_t
{
    LiveInvite = 0,
    MissedInvite = 1,
    Friend = 2,
    Incoming = 3,
    Outgoing = 4,
    Recent = 5
};
enum class FriendsTab : std::uint8_t
{
    Friends = 0,
    Requests = 1,
    Recent = 2
};

// A row of the friends' sheet.
struct FriendRowModel
{
    FriendRowKind Kind = FriendRowKind::Friend;
    PlayerCard Card;
    Presence Status = Presence::Offline;
    RaceInviteRef Invite; // of invitations only

    // A player may stand in a list twice, as a friend and with an invitation.
    [[nodiscard]] std::string Key() const { return std::to_string(static_cast<int>(Kind)) + ":" + Card.Id; }
};

// What the tabs of the friends' sheet show, and in what order.
namespace FriendsLayout
{
using Rows = std::vector<FriendRowModel>;

// Invitations first, then friends: those who can be invited, those who race, those who are away.
[[nodiscard]] Rows Friends(std::span<const RaceInviteRef> live, std::span<const RaceInviteRef> missed,
                           std::span<const FriendEntry> entries);
[[nodiscard]] FriendRowModel InviteRow(FriendRowKind kind, const RaceInviteRef& invite);
[[nodiscard]] Rows Requests(std::span<const FriendEntry> incoming, std::span<const FriendEntry> entries);
[[nodiscard]] Rows Recent(std::span<const PlayerCard> recent, std::span<const std::string> known);

[[nodiscard]] std::int32_t OnlineCount(std::span<const FriendEntry> entries);
[[nodiscard]] std::int32_t Rank(Presence presence);
[[nodiscard]] std::int32_t ByStatusThenName(const FriendRowModel& a, const FriendRowModel& b); // below 0: a is first
[[nodiscard]] constexpr bool CanInvite(Presence presence)
{
    return presence == Presence::Online || presence == Presence::InLobby;
}

// Rows that are seen keep their places while the lists are refreshed; new ones come behind them.
[[nodiscard]] Rows KeepOrder(std::span<const std::string> previousKeys, Rows fresh);
}
}
