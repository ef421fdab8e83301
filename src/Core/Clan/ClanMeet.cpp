#include "Core/Clan/ClanMeet.h"

#include <algorithm>

#include "Base/Format.h"

namespace Tornik::Core::Clan::ClanMeetRules
{
namespace
{
std::int64_t OffsetAt(std::int64_t unixMs, Dates::Zone zone)
{
    const Dates::Parts p = Dates::Split(unixMs, zone);
    return Dates::FromUtc(p.Year, p.Month, p.Day, p.Hour, p.Minute, p.Second, p.Millisecond) - unixMs;
}
bool IsRunning(const ClanMeet& meet, std::int64_t nowMs)
{
    return nowMs >= meet.AtMs && nowMs < meet.EndMs;
}
}

std::int32_t FirstToday(std::int64_t nowMs, Dates::Zone zone)
{
    const Dates::Parts now = Dates::Split(nowMs, zone);
    const std::int32_t minute = now.Hour * 60 + now.Minute + (now.Second > 0 || now.Millisecond > 0 ? 1 : 0);
    const std::int32_t slot = (minute + LeadMinutes + StepMinutes - 1) / StepMinutes;
    return slot < DayMinutes / StepMinutes ? slot * StepMinutes : -1;
}
bool TodayOpen(std::int64_t nowMs, Dates::Zone zone)
{
    return FirstToday(nowMs, zone) >= 0;
}

std::int32_t StartMinute(ClanMeetDay day, std::int64_t nowMs, Dates::Zone zone)
{
    return std::max(StartMinuteOfDay, MinMinute(day, nowMs, zone));
}
std::int32_t MinMinute(ClanMeetDay day, std::int64_t nowMs, Dates::Zone zone)
{
    return day == ClanMeetDay::Today ? std::max(0, FirstToday(nowMs, zone)) : 0;
}
std::int32_t Clamp(ClanMeetDay day, std::int32_t minute, std::int64_t nowMs, Dates::Zone zone)
{
    const std::int32_t slot = std::max(0, minute) / StepMinutes * StepMinutes;
    return std::min(MaxMinute, std::max(slot, MinMinute(day, nowMs, zone)));
}

std::int64_t AtMs(ClanMeetDay day, std::int32_t minute, std::int64_t nowMs, Dates::Zone zone)
{
    if (day == ClanMeetDay::Now)
        return nowMs;
    Dates::Parts date = Dates::Split(nowMs, zone);
    if (day == ClanMeetDay::Tomorrow)
        date = Dates::Split(Dates::FromUtc(date.Year, date.Month, date.Day) + Dates::DayMs);
    return LocalMinuteMs(date, Clamp(day, minute, nowMs, zone), zone);
}

std::int64_t LocalMinuteMs(const Dates::Parts& date, std::int32_t minute, Dates::Zone zone)
{
    const std::int64_t wall = Dates::FromUtc(date.Year, date.Month, date.Day) + minute * MinuteMs;
    // The offsets on both sides of a change of the clocks. Standard time has the smaller one.
    const auto [standard, summer] =
        std::minmax({OffsetAt(wall - Dates::DayMs, zone), OffsetAt(wall + Dates::DayMs, zone)});
    for (const std::int64_t offset : {standard, summer})
        if (OffsetAt(wall - offset, zone) == offset)
            return wall - offset;
    return wall - standard;
}

ClanMeetPhase Phase(const ClanMeet* meet, std::int64_t nowMs)
{
    if (!meet)
        return ClanMeetPhase::None;
    if (nowMs >= meet->EndMs)
        return ClanMeetPhase::Over;
    if (nowMs < meet->AtMs - RemindMs)
        return ClanMeetPhase::None;
    return nowMs < meet->AtMs ? ClanMeetPhase::Soon : ClanMeetPhase::Now;
}
ClanMeetPhase Reminder(const ClanMeet* meet, std::int64_t nowMs)
{
    if (!meet || meet->My != 1 || nowMs >= meet->EndMs)
        return ClanMeetPhase::None;
    return Phase(meet, nowMs);
}

std::string ReminderKey(std::string_view cid, std::string_view me, const ClanMeet& meet, std::string_view mark)
{
    return Format("{0}:{1}:{2}:{3}:{4}", cid, me, meet.Id, meet.AtMs, mark);
}
std::string ReminderKey(std::string_view cid, std::string_view me, const ClanMeet& meet, ClanMeetPhase phase)
{
    return ReminderKey(cid, me, meet, std::to_string(static_cast<int>(phase)));
}

bool HasRoom(const ClanMeet& meet)
{
    return !meet.Room.empty() && meet.RoomState == 0;
}
bool CanBuild(const ClanMeet* meet, std::string_view me, std::int64_t nowMs)
{
    return meet && meet->Kind == 1 && IsRunning(*meet, nowMs) && !HasRoom(*meet) &&
           (meet->By == me || (meet->My == 1 && nowMs >= meet->AllMs));
}
bool CanJoin(const ClanMeet* meet, std::int64_t nowMs)
{
    return meet && IsRunning(*meet, nowMs) && (meet->Kind != 1 || HasRoom(*meet));
}
std::int64_t LeftMs(const ClanMeet* meet, std::int64_t nowMs)
{
    return meet ? std::max<std::int64_t>(0, meet->AtMs - nowMs) : 0;
}
}
