/*
 * Looks up the clan to find its leader and reports that account to the friends service, with the
 * clan's id in the reason. A missing service, an empty id, a failed lookup and a clan without a
 * leader all end in the same toast about the network.
 */
#include "UI/Clan/ClanReport.h"

#include "Kit/Texts/ClanText.h"
#include "Services/Backend/IClanService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using namespace Core::Clan;
using Services::ServiceLocator;
using namespace Services::Backend;

void ReportClan(const MenuContext& context, const std::string& cid)
{
    auto* const clans = ServiceLocator::TryGet<IClanService>();
    if (!clans || cid.empty())
        return context.Toast(ClanText::Why("network"));
    clans->Get(cid,
               [&context, menu = context.Root, cid](const std::optional<ClanView>& view)
               {
                   // The reply comes later, when the menu may be gone. This has to be checked
                   // before `context` is used, as that is held by reference.
                   if (!menu)
                       return;
                   std::string leader;
                   // A failed lookup counts as a clan without members, so `leader` stays empty and
                   // nothing is reported.
                   for (const ClanMemberRow& member : view ? view->Members : std::vector<ClanMemberRow>())
                       if (member.Role == ClanRole::Leader)
                           leader = member.Uid;
                   auto* const friends = ServiceLocator::TryGet<IFriendsService>();
                   const bool isSent = friends && !leader.empty();
                   if (isSent)
                       friends->Report(leader, "clan_name:" + cid);
                   context.Toast(isSent ? L::T("Bildirildi. Teşekkürler.") : ClanText::Why("network"));
               });
}
}
