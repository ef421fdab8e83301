/*
 * Checks ids against the groups of items that are won, earned or sold in some special way, with
 * the cup items as the one group kept here.
 */
#include "Core/Meta/Wallet/Vault.h"

#include "Core/Meta/Cups/CupColors.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Shop/FounderPack.h"
#include "Core/Meta/Wallet/InviteRewards.h"

namespace Tornik::Core::Meta::Vault
{
bool IsCupItem(std::string_view id)
{
    return Lists::Contains(CupItems, id);
}

bool NeverSold(std::string_view id)
{
    // The tests only read the id, so their order doesn't affect the result.
    return IsCupItem(id) || Flyers::RewardOnly(id) || CupColors::IsCupColor(id) || SeasonPass::IsCalendarItem(id) ||
           SeasonPremium::IsPremiumItem(id) || FounderPack::IsSetItem(id) || InviteRewards::IsItem(id);
}
}
