#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Clan/ClanFeedCard.h"
#include "Core/Clan/ClanView.h"

// The clan messages of the backend. Reading never fails loudly: a reply that is no answer at all gives none, or a
// record whose reason is "network".
namespace Tornik::Core::Clan::ClanCodec
{
constexpr std::int32_t RoomCallCode = 120; // of the notifications
constexpr std::int32_t NewsCode = 121;

[[nodiscard]] std::optional<ClanView> View(std::string_view json);
[[nodiscard]] std::optional<ClanFindView> Find(std::string_view json);
[[nodiscard]] std::optional<ClanRankView> Rank(std::string_view json);
[[nodiscard]] ClanClaim Claim(std::string_view json);
[[nodiscard]] ClanFlagCheck FlagCheck(std::string_view json);
[[nodiscard]] std::vector<std::string> Flags(std::string_view json); // codes that can be flags
[[nodiscard]] ClanReply Reply(std::string_view json);
[[nodiscard]] ClanRoomTicket RoomTicket(std::string_view json);
[[nodiscard]] std::optional<ClanLine> PlayerLine(std::string_view json, std::string_view uid);

[[nodiscard]] std::optional<ClanFeedView> FeedView(std::string_view json);
// Contents of notifications. A card speaks for its sender only.
[[nodiscard]] std::optional<ClanNewsItem> News(std::string_view json, std::string_view senderId);
[[nodiscard]] std::optional<ClanRoomCall> Call(std::string_view json, std::string_view senderId);

// Bodies of the calls. What they ask for is judged by the backend.
[[nodiscard]] std::string GetBody(std::string_view cid = {});
[[nodiscard]] std::string FeedBody(bool seen);
[[nodiscard]] std::string Say(std::int32_t message, std::string_view to = {});
[[nodiscard]] std::string React(std::int32_t id, std::int32_t reaction);
[[nodiscard]] std::string Meet(std::int32_t kind, std::int64_t atMs);
[[nodiscard]] std::string MeetAnswer(std::int32_t id, std::int32_t answer);
[[nodiscard]] std::string MeetCancel(std::int32_t id);
[[nodiscard]] std::string Pin(std::int32_t notice); // 0 takes it down
[[nodiscard]] std::string Mute(std::string_view uid, bool on);
[[nodiscard]] std::string Prefs(std::int32_t notify);
[[nodiscard]] std::string Players(std::string_view uid);
[[nodiscard]] std::string Cid(std::string_view cid);
[[nodiscard]] std::string Target(std::string_view uid);
[[nodiscard]] std::string Approve(std::string_view uid, bool ok);
[[nodiscard]] std::string Role(std::string_view uid, bool deputy);
[[nodiscard]] std::string FlagBody(std::string_view code);
[[nodiscard]] std::string Week(std::int32_t week);
[[nodiscard]] std::string Room(std::string_view room);
[[nodiscard]] std::string Lang(std::string_view lang);
[[nodiscard]] std::string Settings(ClanEntry entry, std::int32_t league, std::string_view lang);
[[nodiscard]] std::string Create(std::string_view name, std::string_view tag, std::string_view flag, ClanEntry entry,
                                 std::int32_t league, std::string_view lang);
[[nodiscard]] std::string Rename(std::string_view name, std::string_view tag); // an empty one stays
}
