#pragma once

#include <string>

#include "Core/Clan/ClanView.h"

// Which member of a clan the player is.
namespace Tornik::UI::ClanSelf
{
// By the account; by the name where the backend lists members under other ids. Empty for nobody.
[[nodiscard]] std::string IdIn(const Core::Clan::ClanView& view);
}
