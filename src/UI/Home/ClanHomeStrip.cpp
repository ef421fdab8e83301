#include "UI/Home/ClanHomeStrip.h"

#include <array>

#include "Kit/Texts/ClanText.h"
#include "Services/L.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
ClanFeedCard CardOf(const ClanMeet& meet)
{
    ClanFeedCard card;
    card.Kind = ClanFeedKind::Meet;
    card.Id = meet.Id;
    card.Uid = meet.By;
    card.Nick = meet.Nick;
    card.Message = meet.Kind;
    card.AtMs = card.TimeMs = meet.AtMs;
    return card;
}
}

// Calls into a room have a card of their own.
bool ClanHomeStrip::Told(const ClanNewsItem& item, double now)
{
    if (item.Off || item.Kind != ClanNewsKind::Strip || item.Card.Kind == ClanFeedKind::Room || !_host.IsIdle())
        return false;
    const bool isFirst = !_queue.Showing();
    _queue.Push({.Card = item.Card}, now);
    return isFirst;
}

bool ClanHomeStrip::CheckMeet(const ClanMeet& meet, std::string_view cid, std::string_view me, std::int64_t atMs,
                              double now)
{
    const ClanMeetPhase phase = ClanMeetRules::Reminder(&meet, atMs);
    if (phase == ClanMeetPhase::None || !_host.IsIdle())
        return false;
    const std::string phaseKey = ClanMeetRules::ReminderKey(cid, me, meet, phase);
    const std::string allKey = ClanMeetRules::ReminderKey(cid, me, meet, "all");
    const bool isForAll = phase == ClanMeetPhase::Now && atMs >= meet.AllMs;
    if (!_host.WasShown(phaseKey))
        _host.MarkShown(phaseKey);
    else if (!isForAll || _host.WasShown(allKey) || !ClanMeetRules::CanBuild(&meet, me, atMs))
        return false;
    if (isForAll)
        _host.MarkShown(allKey);
    const bool isFirst = !_queue.Showing();
    _queue.Push({CardOf(meet), phase}, now);
    return isFirst;
}

bool ClanHomeStrip::Tick(double now)
{
    if (!_queue.Showing())
        return false;
    if (_host.IsIdle())
        return _queue.Tick(now);
    _queue.Clear();
    return true;
}

std::int64_t ClanHomeStrip::NextWake(const ClanMeet& meet, std::int64_t atMs)
{
    if (meet.My == 1 && atMs < meet.EndMs)
        for (const std::int64_t wake : std::array{meet.AtMs - ClanMeetRules::RemindMs, meet.AtMs, meet.AllMs})
            if (wake > atMs)
                return wake;
    return 0;
}

ClanStripGo ClanHomeStrip::Go(const ClanStrip& strip, const ClanMeet* meet, std::string_view me, std::int64_t atMs)
{
    if (!meet || strip.Phase == ClanMeetPhase::None || strip.Card.Id != meet->Id)
        return ClanStripGo::Open;
    return ClanMeetRules::CanBuild(meet, me, atMs) ? ClanStripGo::Build
           : ClanMeetRules::CanJoin(meet, atMs)    ? ClanStripGo::Join
                                                   : ClanStripGo::Open;
}

std::string ClanHomeStrip::Text(const ClanStrip& strip, std::int64_t atMs)
{
    const ClanFeedCard& card = strip.Card;
    if (strip.Phase == ClanMeetPhase::None)
        return card.Kind == ClanFeedKind::Say || card.Kind == ClanFeedKind::Tip
                   ? ClanText::Bold(card.Nick) + " · " + ClanText::Spoken(card)
                   : ClanText::FeedLine(card, atMs);
    return L::F(strip.Phase == ClanMeetPhase::Soon ? "{0} · 10 dk kaldı" : "{0} · saati geldi",
                ClanText::MeetTitle(card.Message, card.TimeMs, atMs));
}
}
