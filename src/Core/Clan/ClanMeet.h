#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Dates.h"

namespace Tornik::Core::Clan
{
struct ClanMeetAnswer
{
    std::string Uid;
    std::int32_t Answer = 0; // 1 comes, 2 maybe, 3 doesn't
};

// A clan race that is set for a time ahead. Times are Unix milliseconds.
struct ClanMeet
{
    std::int32_t Id = 0;
    std::int32_t Kind = 0;  // 1 in a room of the clan, 2 league race, 3 cup race
    std::int32_t My = 0;    // the player's answer, 0 for none
    std::int64_t AtMs = 0;  // start
    std::int64_t AllMs = 0; // from here on everybody who comes may open the room
    std::int64_t EndMs = 0;
    std::string By; // who set it
    std::string Nick;
    std::string Room;
    std::int32_t RoomState = 2; // 0 open, 1 racing, 2 none
    std::array<std::int32_t, 3> Counts{};
    std::vector<ClanMeetAnswer> Who;
};

enum class ClanMeetPhase : std::uint8_t
{
    None = 0,
    Soon = 1,
    Now = 2,
    Over = 3
};

enum class ClanMeetDay : std::uint8_t
{
    Now = 0,
    Today = 1,
    Tomorrow = 2
};

// A meet starts at once or at a half hour of today or tomorrow. Minutes are those of the local day.
namespace ClanMeetRules
{
using Dates::MinuteMs;
constexpr std::int64_t RemindMs = 10 * MinuteMs;
constexpr std::int32_t StepMinutes = 30;
constexpr std::int32_t DayMinutes = 1440;
constexpr std::int32_t LeadMinutes = 5;         // the least time ahead
constexpr std::int32_t StartMinuteOfDay = 1260; // 21:00 is offered first
constexpr std::int32_t MaxMinute = DayMinutes - StepMinutes;

[[nodiscard]] std::int32_t FirstToday(std::int64_t nowMs, Dates::Zone zone); // -1 when the day is over
[[nodiscard]] bool TodayOpen(std::int64_t nowMs, Dates::Zone zone);
// What is offered first; ask TodayOpen before, since it may be past.
[[nodiscard]] std::int32_t StartMinute(ClanMeetDay day, std::int64_t nowMs, Dates::Zone zone);
[[nodiscard]] std::int32_t MinMinute(ClanMeetDay day, std::int64_t nowMs, Dates::Zone zone);
[[nodiscard]] std::int32_t Clamp(ClanMeetDay day, std::int32_t minute, std::int64_t nowMs, Dates::Zone zone);
[[nodiscard]] std::int64_t AtMs(ClanMeetDay day, std::int32_t minute, std::int64_t nowMs, Dates::Zone zone);
// A time that the clocks skip is later by as much; one that they repeat is that of standard time.
[[nodiscard]] std::int64_t LocalMinuteMs(const Dates::Parts& date, std::int32_t minute, Dates::Zone zone);

// No meet is a null pointer.
[[nodiscard]] ClanMeetPhase Phase(const ClanMeet* meet, std::int64_t nowMs);
[[nodiscard]] ClanMeetPhase Reminder(const ClanMeet* meet, std::int64_t nowMs); // only who comes is reminded
// Under what a reminder is remembered as shown. A meet that moves is another one.
[[nodiscard]] std::string ReminderKey(std::string_view cid, std::string_view me, const ClanMeet& meet,
                                      std::string_view mark);
[[nodiscard]] std::string ReminderKey(std::string_view cid, std::string_view me, const ClanMeet& meet,
                                      ClanMeetPhase phase);
[[nodiscard]] bool HasRoom(const ClanMeet& meet);
[[nodiscard]] bool CanBuild(const ClanMeet* meet, std::string_view me, std::int64_t nowMs); // may open the room
[[nodiscard]] bool CanJoin(const ClanMeet* meet, std::int64_t nowMs);
[[nodiscard]] std::int64_t LeftMs(const ClanMeet* meet, std::int64_t nowMs); // until the start
}
}
