#pragma once

#include <cstdint>

#include "Core/Clan/ClanMeet.h"
#include "Engine/Ui/Controls.h"
#include "UI/Settings/SettingsControls.h"

namespace Tornik::UI
{
class ClanSheet;

// Where a date is set: what, on which day and when.
class ClanMeetForm
{
public:
    ClanMeetForm(ClanSheet& sheet, Ui::Element& root);
    void Open();

private:
    using ClanMeetDay = Core::Clan::ClanMeetDay;

    void PickDay(ClanMeetDay day);
    void Step(std::int32_t minutes);
    void Show();
    void Send();
    [[nodiscard]] std::int64_t StartMs(std::int64_t nowMs) const;

    ClanSheet& _sheet;
    Ui::Element& _form;
    SettingsSegments _kinds;
    SettingsSegments _days;
    std::int32_t _kind = 1;
    ClanMeetDay _day = ClanMeetDay::Today;
    std::int32_t _minute = 0; // of the local day
};
}
