/*
 * Takes an elite window from published through pending to settled. Roll makes an ended window
 * pending, RewardDue tells whether one waits, and Grant settles it and hands out the badge and the
 * flyer. EliteRewardWindow holds the window settled last, and no window up to that one is due.
 */
#include "Core/Meta/Cups/EliteRanks.h"

#include "Core/Meta/Cups/EliteCodec.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Flyers.h"

namespace Tornik::Core::Meta::EliteRanks
{
void Roll(MetaState& state, std::int32_t currentWindow)
{
    if (state.ElitePublishedWindow < 0 || state.ElitePublishedWindow >= currentWindow)
        return;
    if (state.EliteRewardWindow < state.ElitePublishedWindow)
        state.ElitePendWindow = state.ElitePublishedWindow;
    state.ElitePublishedWindow = -1;
    state.ElitePublishedRating = 0;
}

bool RewardDue(const MetaState& state, std::int32_t currentWindow)
{
    return state.ElitePendWindow >= 0 && state.ElitePendWindow < currentWindow &&
           state.EliteRewardWindow < state.ElitePendWindow;
}

std::string Grant(MetaState& state, std::int32_t window, std::int32_t rank)
{
    // Settled before the rank is checked, so a player outside the top 100 is done with the window
    // too.
    state.EliteRewardWindow = window;
    // A different window that is pending stays so.
    if (state.ElitePendWindow == window)
        state.ElitePendWindow = -1;
    if (rank < 1 || rank > EliteCodec::TopSize)
        return {};
    const std::string badge = ProfileBadges::Elite(window, rank);
    ProfileBadges::Grant(state, badge);
    Cosmetics::Grant(state, Flyers::EliteFlyer);
    return badge;
}
}
