/*
 * Derives a bot's skills from a level between 0 and 100, with the three presets at 0, 50 and 100.
 * Chances and seconds are blended as whole numbers and divided only at the end.
 */
#include "Bots/BotProfile.h"

#include <algorithm>

#include "Base/Format.h"

namespace Tornik::Bots
{
namespace
{
BotProfile Preset(std::string name, std::int32_t level)
{
    BotProfile profile = BotProfile::ForLevel(level);
    // Replaces the "Lv" name that ForLevel has given.
    profile.Name = std::move(name);
    return profile;
}
}

BotProfile BotProfile::Easy()
{
    return Preset("Kolay", 0);
}

BotProfile BotProfile::Medium()
{
    return Preset("Orta", 50);
}

BotProfile BotProfile::Hard()
{
    return Preset("Zor", 100);
}

BotProfile BotProfile::ForLevel(std::int32_t level)
{
    // Levels outside the range count as its nearest end.
    const std::int32_t u = std::clamp(level, 0, 100);
    const auto blend = [u](std::int32_t easy, std::int32_t medium, std::int32_t hard)
    { return static_cast<float>(Lerp(u, easy, medium, hard)); };
    return {.Name = Format("Lv{0}", u),
            .LookaheadSeconds = blend(450, 600, 800) / 1000,
            .MaxReactionDelayTicks = Lerp(u, 9, 4, 1),
            .MissChance = blend(1500, 500, 100) / 10000,
            .CrestJumpChance = blend(2500, 6000, 9000) / 10000,
            .SlamChance = blend(3000, 7000, 9500) / 10000,
            .TimedVaultChance = blend(2000, 6000, 9000) / 10000,
            .BridgeJumpChance = blend(1000, 4500, 8500) / 10000,
            .ItemSmartChance = blend(3000, 6000, 9000) / 10000,
            .DodgeChance = blend(3500, 7000, 9500) / 10000,
            .SavusChance = blend(3100, 5400, 7500) / 10000,
            .SavusSpreadTicks = Lerp(u, 6, 4, 2)};
}

std::int32_t BotProfile::Lerp(std::int32_t u, std::int32_t easy, std::int32_t medium, std::int32_t hard)
{
    // Two straight lines that meet at medium; adding 25 rounds to the nearest whole number. For
    // level 25 a delay of 9 to 4 ticks gives (225 + 100 + 25) / 50 = 7.
    return u <= 50 ? ((50 - u) * easy + u * medium + 25) / 50 : ((100 - u) * medium + (u - 50) * hard + 25) / 50;
}
}
