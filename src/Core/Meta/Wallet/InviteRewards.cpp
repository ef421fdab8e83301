/*
 * Answers questions about the invite items: which ids belong to them, who owns them, how far up
 * the ladder a player is and which badge goes with which item.
 */
#include "Core/Meta/Wallet/InviteRewards.h"

#include <algorithm>

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Shop/Cosmetics.h"

namespace Tornik::Core::Meta::InviteRewards
{
bool IsItem(std::string_view id)
{
    return Lists::Contains(Items, id);
}

bool Owns(const MetaState& state, std::string_view id)
{
    return IsItem(id) && Cosmetics::Owns(state, id);
}

std::int32_t StepsFor(std::int32_t brought)
{
    // Four friends reach the steps for 1 and 3, so the result is 2.
    return static_cast<std::int32_t>(
        std::ranges::count_if(Ladder, [brought](const Step& step) { return step.Brought <= brought; }));
}

std::string_view BadgeOf(std::string_view item)
{
    return item == Pal ? PalBadge : item == Title ? TitleBadge : std::string_view();
}
std::string_view ItemForBadge(std::string_view badge)
{
    return badge == PalBadge ? Pal : badge == TitleBadge ? Title : std::string_view();
}
}
