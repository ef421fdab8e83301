#include "Core/Meta/Save/EconomyReset.h"

#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/WeeklyGoals.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Meta/Story/StoryGates.h"

namespace Tornik::Core::Meta::EconomyReset
{
namespace
{
// By trophies, at the last season's close, and in this season's pass.
void GrantWhatWasWon(MetaState& state)
{
    for (std::int32_t world = 0; world < static_cast<std::int32_t>(Flyers::WorldFlyers.size()); ++world)
        if (StoryGates::HasTrophy(state, world))
            Cosmetics::Grant(state, Flyers::ForWorld(world));
    for (const std::string& id : state.PassRecapItems)
        if (ProfileBadges::Parse(id).Kind == BadgeKind::Unknown) // badges stand among them
            Cosmetics::Grant(state, id);
    if (state.SeasonIndex >= 0)
        for (const std::int32_t tier : {SeasonPass::MidTier, SeasonPass::LateTier, SeasonPass::Tiers})
            if (SeasonPass::IsClaimed(state, tier))
                Cosmetics::Grant(state, SeasonPass::RewardFor(state.SeasonIndex, tier).CosmeticId);
}

void RestartRetiredGoals(MetaState& state)
{
    if (state.GoalSeason < 0 || state.GoalProgress.size() != WeeklyGoals::Count)
        return;
    const std::int32_t retired = WeeklyGoals::RetiredSlots(state.GoalSeason) & ~state.GoalClaimed;
    for (std::int32_t goal = 0; goal < WeeklyGoals::Count; ++goal)
        if ((retired & (1 << goal)) != 0)
            state.GoalProgress[static_cast<std::size_t>(goal)] = 0;
}
}

void MigrateV20(MetaState& state)
{
    state.Owned.clear();
    GrantWhatWasWon(state);
    state.UnlockedCharacters = CharacterUnlocks::ProgressMask(state);
    ClearUnowned(state);
    RestartRetiredGoals(state);
}

void ClearUnowned(MetaState& state)
{
    for (std::size_t i = 0; i < state.Equipped.size(); ++i)
    {
        std::string& item = state.Equipped[i];
        const std::int32_t tint = Lists::At(state.EquippedTint, static_cast<std::int32_t>(i));
        if (item.empty())
            continue;
        const bool owned = Cosmetics::Owns(state, item);
        if (tint != 0 && (!owned || !CosmeticColors::Owns(state, item, tint)))
            state.EquippedTint[i] = 0;
        if (!owned)
            item.clear();
    }
    for (std::string& vehicle : state.VehicleBy)
        if (!vehicle.empty() && !Vehicles::Owns(state, vehicle))
        {
            vehicle = std::string(Vehicles::BaseOf(vehicle));
            if (!Vehicles::Owns(state, vehicle))
                vehicle.clear();
        }
    for (std::string& flyer : state.FlyerBy)
        if (!flyer.empty() && !Flyers::Owns(state, flyer))
            flyer.clear();
}
}
