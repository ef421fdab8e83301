#pragma once

#include "Core/Clan/ClanView.h"
#include "UI/Clan/ClanInfo.h"

// What the facts say. Times are Unix milliseconds, 0 for one that isn't known.
namespace Tornik::UI::ClanInfoPages
{
[[nodiscard]] ClanInfo::Page Own(const Core::Clan::ClanWeekView* week); // none before the first race of a clan
[[nodiscard]] ClanInfo::Page Members();
[[nodiscard]] ClanInfo::Page Ranking(std::int64_t endMs);
[[nodiscard]] ClanInfo::Page Finding();
}
