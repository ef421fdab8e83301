#include "Core/Clan/ClanView.h"

namespace Tornik::Core::Clan
{
const ClanChestRow* ClanView::ClaimableChest() const
{
    const ClanChestRow* first = nullptr;
    for (const ClanChestRow& chest : Chests)
        if (!chest.Paid && chest.Why.empty() && chest.Level > 0 && (!first || chest.Week < first->Week))
            first = &chest;
    return first;
}
}
