#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Social/PlayerCard.h"

namespace Tornik::Core::Social::SocialRules
{
constexpr std::int32_t MaxFriends = 100;
constexpr std::size_t MaxRecent = 12;
constexpr std::int64_t InviteTtlSeconds = 60;
constexpr std::string_view RoomCodeAlphabet = "ABCDEFGHJKLMNPQRSTUVWXYZ0123456789";
constexpr std::size_t RoomCodeLength = 5;
constexpr std::array<std::string_view, 4> PresenceNames = {"Çevrim dışı", "Çevrim içi", "Lobide", "Yarışta"};

[[nodiscard]] std::string_view PresenceName(std::int32_t presence);

// To the front, each player once.
void PushRecent(std::vector<PlayerCard>& recent, const PlayerCard& card);

// Who is busiest comes first, then by name.
void SortFriends(std::vector<FriendEntry>& entries);

[[nodiscard]] std::string FoldCase(std::string_view text); // lower case, with all kinds of i alike
[[nodiscard]] std::string Fold(std::string_view text);     // of a nickname: what is searched and sorted
[[nodiscard]] bool Matches(std::string_view nick, std::string_view query);

[[nodiscard]] constexpr bool InviteIsFresh(std::int64_t sentUnix, std::int64_t nowUnix)
{
    return nowUnix >= sentUnix && nowUnix - sentUnix <= InviteTtlSeconds;
}

[[nodiscard]] std::string JoinLink(std::string_view roomCode);
[[nodiscard]] std::optional<std::string> TryParseJoinLink(std::string_view text); // a link, or the bare code
}
