#pragma once

#include <cstdint>
#include <optional>

#include "Core/Clan/ClanMeet.h"
#include "Engine/Ui/Controls.h"
#include "UI/Settings/SettingsControls.h"

namespace Tornik::UI
{
class ClanSheet;

// Where a date is set: what, on which day and when. Who leaves finds it as it was.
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
    void ShowDay(ClanMeetDay day, std::int64_t nowMs);
    [[nodiscard]] std::int64_t StartMs(std::int64_t nowMs) const; // of the day that is chosen

    ClanSheet& _sheet;
    Ui::Element& _form;
    SettingsSegments _kinds;
    SettingsSegments _days;
    std::int32_t _kind = 1;
    std::optional<ClanMeetDay> _day;
    std::int32_t _minute = 0; // of the local day
};
}
