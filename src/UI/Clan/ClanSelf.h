#pragma once

#include <string>

#include "Core/Clan/ClanView.h"

// What the player is to a clan.
namespace Tornik::UI::ClanSelf
{
// Which member: by the account; by the name where the backend lists members under other ids. Empty for nobody.
[[nodiscard]] std::string IdIn(const Core::Clan::ClanView& view);

// Whether they are in one lasts on this device, for a start without a line.
void Remember(const Core::Clan::ClanView& view);
[[nodiscard]] bool WasMember();
}
