#pragma once

#include <cstdint>

#include "Core/Meta/Cups/WeeklyCup.h"
#include "Core/Meta/Story/RaceProgress.h"
#include "Core/Meta/Wallet/RaceRewards.h"

namespace Tornik::Core::Meta
{
// All that one race brought.
struct RaceGains
{
    RewardBreakdown Reward{};
    RaceProgress Progress{};
    CupResult Cup{};            // of the week's time trial
    std::int32_t CupPoints = 0; // of the live cup, as predicted

    [[nodiscard]] std::int32_t Coins() const { return Reward.Total() + Progress.BonusCoins() + Cup.Coins; }
};
}
