#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Clan/ClanFeedCard.h"
#include "Core/Clan/ClanView.h"

// How every screen words clans, and why something about them didn't work. Waits are milliseconds.
namespace Tornik::UI::ClanText
{
// Reasons are the backend's, or those of ClanReply; one that nobody knows counts as no connection.
[[nodiscard]] std::string Why(std::string_view reason, std::int64_t leftMs = 0);
[[nodiscard]] std::string RoomWhy(std::string_view reason);
[[nodiscard]] std::string InviteWhy(std::string_view reason);
[[nodiscard]] std::string FormWhy(const Core::Clan::ClanReply* reply);
[[nodiscard]] std::string WaitText(std::int64_t ms);
[[nodiscard]] std::int64_t WaitDays(std::int64_t ms); // 0 when there is nothing to wait for

inline constexpr std::array<std::string_view, 3> MeetKinds = {"Klan Odası", "Lig", "Kupa"};
[[nodiscard]] std::string Number(std::int64_t count); // "2.240", or "2,240" in English
[[nodiscard]] std::string Entry(Core::Clan::ClanEntry entry);
[[nodiscard]] std::string Members(std::int32_t count);
[[nodiscard]] std::string CountLine(const Core::Clan::ClanCard& clan); // members and how to get in
[[nodiscard]] std::string LeagueLine(std::int32_t league);             // empty when everybody may join
[[nodiscard]] std::string PinText(std::int32_t notice);                // from 1; empty for one that isn't there

// With marks: they are for labels that read them. A name is bold, and nothing in it is a mark.
[[nodiscard]] std::string Bold(std::string_view name);
[[nodiscard]] std::string FeedLine(const Core::Clan::ClanFeedCard& card, std::int64_t nowMs);
[[nodiscard]] std::string Spoken(const Core::Clan::ClanFeedCard& card);                           // what a member says
[[nodiscard]] std::string MeetTitle(std::int32_t kind, std::int64_t startMs, std::int64_t nowMs); // day, time, what
}
