#include "Core/Meta/Story/ItemAlbum.h"

#include "Core/Items/ItemPool.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/PlayerMastery.h"

namespace Tornik::Core::Meta::ItemAlbum
{
void MigrateV14(MetaState& state)
{
    Lists::Grow(state.ItemRaceUseCounts, MetaState::ItemKinds);
    if (!state.Veteran && state.RacesPlayed < SeedRaces)
        return;
    for (const ItemKind item : ItemPool::Order)
        PlayerMastery::Bump(state.ItemRaceUseCounts, static_cast<std::int32_t>(item), 1);
}
}
