#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "Base/Records.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// What the player had in a season when the calendar or the pass went on to another one. The fields are those of the
// save, and zero where nothing was done.
struct LeftSeason
{
    std::int32_t Season = -1;
    std::int32_t Gifts = 0;
    std::int32_t Points = 0;
    std::int32_t Claimed = 0;
    std::int32_t BonusClaimed = 0;
    std::int32_t PremiumClaimed = 0;
    std::int32_t TiersBought = 0;
    bool TierAsked = false;
    std::int32_t GoalClaimed = 0;
    std::int32_t GoalSwapped = 0;
    std::vector<std::int32_t> GoalProgress{};

    bool operator==(const LeftSeason&) const = default;
    static constexpr auto Fields()
    {
        using S = LeftSeason;
        return std::tuple{Field("Season", &S::Season),
                          Field("Gifts", &S::Gifts),
                          Field("Points", &S::Points),
                          Field("Claimed", &S::Claimed),
                          Field("BonusClaimed", &S::BonusClaimed),
                          Field("PremiumClaimed", &S::PremiumClaimed),
                          Field("TiersBought", &S::TiersBought),
                          Field("TierAsked", &S::TierAsked),
                          Field("GoalClaimed", &S::GoalClaimed),
                          Field("GoalSwapped", &S::GoalSwapped),
                          Field("GoalProgress", &S::GoalProgress)};
    }
};

// A clock that is set ahead and back again finds each season as it was left: nothing is paid twice, and nothing is
// lost.
namespace LeftSeasons
{
constexpr std::size_t Most = 24; // the earliest are forgotten first

void KeepGifts(MetaState& state);
[[nodiscard]] std::int32_t GiftsOf(const MetaState& state, std::int32_t season);
void GoTo(MetaState& state, std::int32_t season); // with the pass and its goals

// Where a pass tier may have been paid for, as long as the backend hasn't told.
void AskTier(MetaState& state, std::int32_t season);
[[nodiscard]] std::vector<std::int32_t> AskingTier(const MetaState& state);
}
}
