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
    const auto days = _form.Find("cl-meet-days")->All<Ui::Button>();
    for (std::size_t day = 0; day < days.size(); ++day)
        days[day]->SetName("cl-meet-day-" + std::to_string(day));
    Kit::OnClick(*_form.Find("cl-meet-earlier"), [this] { Step(-Rules::StepMinutes); });
    Kit::OnClick(*_form.Find("cl-meet-later"), [this] { Step(Rules::StepMinutes); });
    Kit::OnClick(*_form.Find("cl-meet-cancel"), [this] { _sheet.Feed().Back(); });
    auto* const send = _form.Find("cl-meet-send");
    Kit::OnClick(*send, [this] { Send(); });
    send->Every(0, [this, send] { ClanParts::SetOff(send, !_day || _sheet.Awaits("date")); });
}

void ClanMeetForm::Open()
{
    _sheet.Feed().Note({});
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
    return Rules::AtMs(*_day, _minute, nowMs, Here);
}

void ClanMeetForm::Show()
{
    const std::int64_t now = Dates::NowMs();
    const bool isTodayOpen = Rules::TodayOpen(now, Here);
    if (_day == ClanMeetDay::Today && !isTodayOpen)
        _day = ClanMeetDay::Tomorrow;
    _kinds.Select(_kind - 1);
    _days.Select(_day ? static_cast<std::int32_t>(*_day) : -1);
    _days.SetHidden(static_cast<std::int32_t>(ClanMeetDay::Today), !isTodayOpen);

    Kit::SetHidden(_form, "cl-meet-clock", !_day || _day == ClanMeetDay::Now);
    Kit::SetHidden(_form, "cl-meet-hint", _day.has_value());
    Kit::SetHidden(_form, "cl-meet-prompt", !_day);
    if (_day)
        ShowDay(*_day, now);
}

void ClanMeetForm::ShowDay(ClanMeetDay day, std::int64_t nowMs)
{
    if (day == ClanMeetDay::Now)
        return Kit::SetText(_form, "cl-meet-prompt",
                            L::F("Şimdi {0}?", L::T(ClanText::MeetKinds[static_cast<std::size_t>(_kind) - 1])));
    _minute = Rules::Clamp(day, _minute, nowMs, Here);
    Kit::SetText(_form, "cl-meet-time", ClanWords::Clock(StartMs(nowMs)));
    ClanParts::SetOff(_form.Find("cl-meet-earlier"), _minute <= Rules::MinMinute(day, nowMs, Here));
    ClanParts::SetOff(_form.Find("cl-meet-later"), _minute >= Rules::MaxMinute);
    Kit::SetText(_form, "cl-meet-prompt", ClanText::MeetTitle(_kind, StartMs(nowMs), nowMs) + "?");
}

void ClanMeetForm::Send()
{
    if (!_sheet.Clans() || !_day) // the hint says what is missing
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
                                       _day.reset();
                                       _sheet.Feed().Leave(ClanFeed::Panel::Meet);
                                       _sheet.Feed().FollowStart();
                                   });
    if (done)
        _sheet.Clans()->Meet(_kind, StartMs(now), std::move(done));
}
}
