#pragma once

#include <string>

#include "Core/Meta/Season/WeeklyGoals.h"

namespace Tornik::UI::GoalText
{
[[nodiscard]] std::string Describe(const Core::Meta::GoalDef& goal); // "3 birincilik"
}
