/*
 * Runs the schema steps that a state hasn't had yet, in the order of their versions, and then
 * stamps it with the current version. The steps change the state in place and build on what
 * earlier ones left. Lists are brought to length before the first step, so that steps can index
 * them.
 */
#include "Core/Meta/Save/SaveMigration.h"

#include <array>

#include "Base/Numbers.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/EconomyReset.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Core/Social/NickRules.h"

namespace Tornik::Core::Meta::SaveMigration
{
namespace
{
// Tier 1 became the season's badge; the items of tiers 10 and 20 changed and can be claimed anew.
void ChangePassRewards(MetaState& state)
{
    if (state.SeasonIndex < 0)
        return;
    if (SeasonPass::IsClaimed(state, SeasonPass::BadgeTier))
        ProfileBadges::Grant(state, ProfileBadges::SeasonPassBadge(state.SeasonIndex));
    // Clears these two bits alone; claims of other tiers stay.
    state.SeasonClaimed &= ~(SeasonPass::TierBit(SeasonPass::MidTier) | SeasonPass::TierBit(SeasonPass::LateTier));
}

void JudgeNick(MetaState& state)
{
    state.NickUnverified = Social::NickRules::IsValid(state.Nick);
    state.NickConflict = false;
    state.HomeRevealed = state.RacesPlayed >= 1 || state.CampDone;
}

void ForgetServerWallet(MetaState& state)
{
    WalletSync::Unsync(state);
    state.ServerGems = 0;
    state.ServerCrowns = 0;
    state.ServerChars = 0;
}

// A change of the schema, for states older than Version.
struct Step
{
    std::int32_t Version;
    void (*Run)(MetaState& state);
};
// Keep this sorted, as the loop runs it from top to bottom. A state of version 13 gets the steps
// from 14 on, one of version 14 begins with 16. CurrentVersion has to reach the last number here,
// or that step would run again at each migration. In step 17 a CampStep of 6 becomes 7, while 5
// stays 5.
constexpr std::array<Step, 13> Steps = {{
    {4, [](MetaState& state) { state.ControlScheme = 1; }},
    {8, Looks::MigrateV8},
    {11, ChangePassRewards},
    {12, PlayerMastery::SeedVeteran},
    {13, FirstSteps::SeedVeteran},
    {14, ItemAlbum::MigrateV14},
    {16, JudgeNick},
    {17, [](MetaState& state)
     { state.CampStep = SaturatingAdd(state.CampStep, state.CampStep >= 6 ? 1 : 0); }}, // a step came in between
    {18, [](MetaState& state) { state.CampLessons = Camp::LessonsFromPointer(state); }},
    {19, [](MetaState& state) { Lists::Grow(state.FlyerBy, Cosmetics::CharacterCount); }},
    {20, EconomyReset::MigrateV20},
    {21, ForgetServerWallet},
    {22, [](MetaState& state) { state.OpeningSong = MetaState().OpeningSong; }},
}};

// Old states may have shorter lists than the steps count on.
void Complete(MetaState& state)
{
    // Progress of another length can't be matched to the slots, so it starts again, and the claims
    // with it.
    if (state.GoalProgress.size() != MetaState::GoalSlots)
    {
        state.GoalProgress.assign(MetaState::GoalSlots, 0);
        state.GoalClaimed = 0;
    }
    Lists::Grow(state.Equipped, MetaState::WornCount);
}
}

void Migrate(MetaState& state)
{
    // Read once, so a step that wrote Version couldn't change which of the later ones run.
    const std::int32_t from = state.Version;
    Complete(state);
    for (const Step& step : Steps)
        if (from < step.Version)
            step.Run(state);
    state.Version = MetaState::CurrentVersion;
}
}
