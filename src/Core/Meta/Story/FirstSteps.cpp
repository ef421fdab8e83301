#include "Core/Meta/Story/FirstSteps.h"

#include <algorithm>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/PlayerMastery.h"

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
    state.SuperUses = std::max(1, state.SuperUses);
    state.ScreenCardsSeen |= allScreenCards;
}
}
