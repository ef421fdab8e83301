#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Bots
{
// How well a bot plays. Chances are 0 to 1.
struct BotProfile
{
    std::string Name;                       // shown after the bot's own
    float LookaheadSeconds = 0;             // to what lies on the course
    std::int32_t MaxReactionDelayTicks = 0; // that a planned jump is off, at most
    float MissChance = 0;                   // to overlook a gap at one glance; three times as high for a ski jump
    float CrestJumpChance = 0;
    float SlamChance = 0;       // onto a downhill
    float TimedVaultChance = 0; // over a bar instead of under it
    float SpeedMultiplier = 1;  // on the runner's speeds
    float BridgeJumpChance = 0; // over a fallen bridge
    float ItemSmartChance = 0;  // to wait for an item's good moment, and to take most of the second routes
    float DodgeChance = 0;      // of whatever can be dodged
    float SavusChance = 0;      // to aim a timed duck at the best tick
    std::int32_t SavusSpreadTicks = 0;

    [[nodiscard]] static BotProfile Easy();
    [[nodiscard]] static BotProfile Medium();
    [[nodiscard]] static BotProfile Hard();

    // A bot that plays like a player of that level, 0 to 100: 0 is Easy, 50 Medium and 100 Hard.
    [[nodiscard]] static BotProfile ForLevel(std::int32_t level);
    // The whole number nearest to the blend of the three at u, 0 to 100.
    [[nodiscard]] static std::int32_t Lerp(std::int32_t u, std::int32_t easy, std::int32_t medium, std::int32_t hard);

    bool operator==(const BotProfile&) const = default;
};
}
