/*
 * Marks the introductory steps as done for players flagged as veterans or with enough races, only
 * ever adding flags and bits.
 */
#include "Core/Meta/FirstSteps.h"

#include <algorithm>

#include "Core/Meta/MetaState.h"
#include "Core/Meta/PlayerMastery.h"

namespace Tornik::Core::Meta::FirstSteps
{
void SeedVeteran(MetaState& state)
{
    constexpr std::int32_t allScreenCards = 511;
    if (!state.Veteran && state.RacesPlayed < PlayerMastery::VeteranRaces)
        return;
    state.FriendStep = true;
    state.RefillDone = true;
    state.SingleCardSeen = true;
    state.FirstStepsClaimed |= All;
    state.FirstStepsHand |= All;
    // Keeps a higher count and lifts 0 to 1.
    state.SuperUses = std::max(1, state.SuperUses);
    state.ScreenCardsSeen |= allScreenCards;
}
}
