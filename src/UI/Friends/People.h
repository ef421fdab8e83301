#pragma once

#include <string>
#include <string_view>

#include "Core/Social/PlayerCard.h"
#include "Core/Social/PresenceRules.h"

namespace Tornik::Services::Backend
{
class IFriendsService;
}
namespace Tornik::UI
{
struct MenuContext;
}

// What the screens about friends have in common.
namespace Tornik::UI::People
{
[[nodiscard]] Services::Backend::IFriendsService& Friends();
void SetPresence(Core::Social::Presence presence); // where friends see the player
// By which friends find the player; empty until the account is there.
[[nodiscard]] std::string MyCode();
void Copy(const MenuContext& context, const std::string& code);

// Asks a player to be a friend, and tells what came of it. `source` is where they were met, for the analytics. False
// when nobody was asked.
bool Befriend(const MenuContext& context, const Core::Social::PlayerCard& player, std::string_view source);
// The first steps of a new player count it.
void MarkShared();
}
