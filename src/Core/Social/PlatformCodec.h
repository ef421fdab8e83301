#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Cups/CupGroups.h"
#include "Core/Meta/Cups/EliteCodec.h"
#include "Core/Meta/Profile/ProfileCard.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Race/Element.h"
#include "Core/Social/PlayerCard.h"
#include "Core/Social/RaceInvite.h"

// The backend's messages about players, their friends and their boards. What doesn't belong in a list is passed over.
namespace Tornik::Core::Social::PlatformCodec
{
using Meta::MiniJson::Value;

// Codes of notifications.
constexpr std::int32_t InviteCode = 100; // of older games; nobody reads them any more
constexpr std::int32_t RoomInviteCode = 102;
constexpr std::int32_t FriendRequestCode = -2;
constexpr std::int32_t FriendAcceptCode = -3;
constexpr std::int32_t MaxRating = 100'000;
constexpr std::int32_t MaxElement = ElementNames.size() - 1;
constexpr std::size_t MaxCards = 200; // of a list; the rest is passed over

[[nodiscard]] std::string StatusJson(Presence presence);
[[nodiscard]] Presence ParseStatus(std::string_view json); // of somebody who is there: never offline

[[nodiscard]] std::optional<PlayerCard> TryCard(const Value& raw);
[[nodiscard]] std::vector<PlayerCard> ParseCards(std::string_view json, std::string_view list,
                                                 std::string_view exceptId);

struct FriendLists
{
    std::vector<FriendEntry> Friends; // and those who were asked
    std::vector<FriendEntry> Requests;
    std::set<std::string, std::less<>> Blocked;
};
// None for what is no answer at all, which must not empty the lists.
[[nodiscard]] std::optional<FriendLists> ParseFriends(std::string_view json);

// Contents of notifications. An invitation speaks for its sender only.
[[nodiscard]] std::optional<RaceInvite> TryParseRoomInvite(std::string_view json, std::string_view senderId);
struct DatedInvite
{
    RaceInvite Invite;
    std::int64_t SentMs = 0; // Unix milliseconds
};
[[nodiscard]] std::optional<DatedInvite> TryParseInvite(std::string_view json, std::string_view senderId);
[[nodiscard]] bool IsUuid(std::string_view text);
[[nodiscard]] bool IsRoomCode(std::string_view text);

[[nodiscard]] std::vector<Meta::CupEntry> ParseCupBoard(std::string_view json);
[[nodiscard]] std::vector<Meta::EliteEntry> ParseEliteTop(std::string_view json);

[[nodiscard]] std::string ProfileSetJson(std::int32_t element, std::int32_t rating, const Meta::ProfileCard* card);
[[nodiscard]] std::string RowsJson(std::string_view batch); // the batch is JSON already
}
