/*
 * Tells whether an id is a cup item and, more broadly, whether it belongs to any group that is
 * kept from sale.
 */
#include "Core/Meta/Vault.h"

#include "Core/Meta/CupColors.h"
#include "Core/Meta/Flyers.h"
#include "Core/Meta/FounderPack.h"
#include "Core/Meta/InviteRewards.h"
#include "Core/Meta/Lists.h"
#include "Core/Meta/SeasonPass.h"
#include "Core/Meta/SeasonPremium.h"

namespace Tornik::Core::Meta::Vault
{
bool IsCupItem(std::string_view id)
{
    return Lists::Contains(CupItems, id);
}

bool NeverSold(std::string_view id)
{
    // One match is enough; a new unsold group needs its own test here.
    return IsCupItem(id) || Flyers::RewardOnly(id) || CupColors::IsCupColor(id) || SeasonPass::IsCalendarItem(id) ||
           SeasonPremium::IsPremiumItem(id) || FounderPack::IsSetItem(id) || InviteRewards::IsItem(id);
}
}
