#include "UI/Clan/ClanMeetForm.h"

#include <array>
#include <string>

#include "Base/Dates.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "UI/Clan/ClanFeed.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Clan/ClanWords.h"

namespace Tornik::UI
{
using Core::Clan::ClanReply;
namespace Rules = Core::Clan::ClanMeetRules;
constexpr auto Here = Dates::Zone::Local;

namespace
{
constexpr std::array<std::string_view, 3> Days = {"Şimdi", "Bugün", "Yarın"}; // by ClanMeetDay
}

ClanMeetForm::ClanMeetForm(ClanSheet& sheet, Ui::Element& root)
    : _sheet(sheet), _form(*root.Find("cl-meet-form")), _kinds(_form.Find("cl-meet-kinds"), ClanText::MeetKinds,
                                                               [this](std::int32_t kind)
                                                               {
                                                                   _kind = kind + 1;
                                                                   Show();
                                                               }),
      _days(_form.Find("cl-meet-days"), Days, [this](std::int32_t day) { PickDay(static_cast<ClanMeetDay>(day)); })
{
    Kit::OnClick(*_form.Find("cl-meet-earlier"), [this] { Step(-Rules::StepMinutes); });
    Kit::OnClick(*_form.Find("cl-meet-later"), [this] { Step(Rules::StepMinutes); });
    Kit::OnClick(*_form.Find("cl-meet-cancel"), [this] { _sheet.Feed().Back(); });
    Kit::OnClick(*_form.Find("cl-meet-send"), [this] { Send(); });
}

void ClanMeetForm::Open()
{
    _sheet.Feed().Note({});
    _day = ClanMeetDay::Today;
    _minute = Rules::StartMinute(_day, Dates::NowMs(), Here);
    Show();
    _sheet.Feed().Show(ClanFeed::Panel::Meet);
}

void ClanMeetForm::PickDay(ClanMeetDay day)
{
    if (_day != day)
        _minute = Rules::StartMinute(day, Dates::NowMs(), Here);
    _day = day;
    Show();
}

void ClanMeetForm::Step(std::int32_t minutes)
{
    _minute += minutes;
    Show();
}

std::int64_t ClanMeetForm::StartMs(std::int64_t nowMs) const
{
    return Rules::AtMs(_day, _minute, nowMs, Here);
}

void ClanMeetForm::Show()
{
    const std::int64_t now = Dates::NowMs();
    const bool isTodayOpen = Rules::TodayOpen(now, Here);
    if (_day == ClanMeetDay::Today && !isTodayOpen)
        _day = ClanMeetDay::Tomorrow;
    const bool hasClock = _day != ClanMeetDay::Now;
    if (hasClock)
        _minute = Rules::Clamp(_day, _minute, now, Here);
    _kinds.Select(_kind - 1);
    _days.Select(static_cast<std::int32_t>(_day));
    _days.SetHidden(static_cast<std::int32_t>(ClanMeetDay::Today), !isTodayOpen);

    Kit::SetHidden(_form, "cl-meet-clock", !hasClock);
    if (hasClock)
    {
        Kit::SetText(_form, "cl-meet-time", ClanWords::Clock(StartMs(now)));
        ClanParts::SetOff(_form.Find("cl-meet-earlier"), _minute <= Rules::MinMinute(_day, now, Here));
        ClanParts::SetOff(_form.Find("cl-meet-later"), _minute >= Rules::MaxMinute);
    }
    Kit::SetText(_form, "cl-meet-prompt",
                 hasClock ? ClanText::MeetTitle(_kind, StartMs(now), now) + "?"
                          : L::F("Şimdi {0}?", L::T(ClanText::MeetKinds[static_cast<std::size_t>(_kind) - 1])));
}

void ClanMeetForm::Send()
{
    if (!_sheet.Clans())
        return;
    const std::int64_t now = Dates::NowMs();
    const auto day = _day;
    const std::int32_t minute = _minute;
    Show(); // which moves what has passed meanwhile
    if (_day != day || _minute != minute)
        return _sheet.Feed().Note(ClanText::Why("time"));
    auto done = _sheet.Feed().Then("date",
                                   [this](const ClanReply&)
                                   {
                                       _sheet.Feed().Back();
                                       _sheet.Feed().FollowStart();
                                   });
    if (done)
        _sheet.Clans()->Meet(_kind, StartMs(now), std::move(done));
}
}
