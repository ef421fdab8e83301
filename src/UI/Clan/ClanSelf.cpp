#include "UI/Clan/ClanSelf.h"

#include <algorithm>

#include "Services/PlayerSettings.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
using Core::Clan::ClanMemberRow;

std::string ClanSelf::IdIn(const Core::Clan::ClanView& view)
{
    const std::string account = ModesParts::AccountId();
    if (!account.empty() && std::ranges::find(view.Members, account, &ClanMemberRow::Uid) != view.Members.end())
        return account;
    const auto me = std::ranges::find(view.Members, Services::PlayerProfile::Nick(), &ClanMemberRow::Nick);
    return me == view.Members.end() ? std::string() : me->Uid;
}
}
