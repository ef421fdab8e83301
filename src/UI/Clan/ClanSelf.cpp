/*
 * Works out which row of a clan's member list is the player, and keeps in the preferences whether
 * the account was last seen in a clan. The stored text holds the account id, so a mark left by one
 * account doesn't count for another on the same device.
 */
#include "UI/Clan/ClanSelf.h"

#include <algorithm>

#include "Engine/Device/Preferences.h"
#include "Services/PlayerSettings.h"
#include "Services/TryOrWarn.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
using Core::Clan::ClanMemberRow;

namespace
{
constexpr std::string_view Membership = "clan_member";

std::string Member()
{
    return "account " + ModesParts::AccountId();
}
}

std::string ClanSelf::IdIn(const Core::Clan::ClanView& view)
{
    const std::string account = ModesParts::AccountId();
    if (!account.empty() && std::ranges::find(view.Members, account, &ClanMemberRow::Uid) != view.Members.end())
        return account;
    const auto me = std::ranges::find(view.Members, Services::PlayerProfile::Nick(), &ClanMemberRow::Nick);
    return me == view.Members.end() ? std::string() : me->Uid;
}

void ClanSelf::Remember(const Core::Clan::ClanView& view)
{
    const std::string now = view.InClan() ? Member() : std::string();
    // An unchanged state costs no save. Outside a clan the text is empty, which never equals
    // Member().
    if (Preferences::Default().Text(Membership) == now)
        return;
    Preferences::Default().Set(Membership, now);
    Services::TryOrWarn("ClanSelf: uyelik yazilamadi", [] { Preferences::Default().Save(); });
}

bool ClanSelf::WasMember()
{
    return Preferences::Default().Text(Membership) == Member();
}
}
