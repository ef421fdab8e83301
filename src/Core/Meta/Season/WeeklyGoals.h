#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Core/Meta/Wallet/RewardGrant.h"

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;
struct RaceSummary;
class Wallet;

enum class GoalKind : std::uint8_t
{
    LeagueRaces = 0,
    LeagueTopTwo = 1,
    LeagueStars = 2,
    CupAttempts = 3,
    FriendlyRaces = 4,
    Wins = 5,
    StoryStars = 6,
    PerfectLandings = 7,
    UseAbilities = 8
};

struct GoalDef
{
    GoalKind Kind = GoalKind::LeagueRaces;
    std::int32_t Target = 0;
    std::int32_t Week = 0; // of the season; open from then on

    bool operator==(const GoalDef&) const = default;
};

// Sixteen goals a season, four more each week. Every device and the backend draw the same ones from the season's
// number. Goal i is goal i % 4 of week i / 4.
namespace WeeklyGoals
{
constexpr std::int32_t PerWeek = 4;
constexpr std::int32_t Weeks = 4;
constexpr std::int32_t Count = PerWeek * Weeks;
using List = std::array<GoalDef, Count>;

[[nodiscard]] std::int32_t WeekOf(std::int32_t day, const LiveConfig& config);
[[nodiscard]] List ForSeason(std::int32_t season);
[[nodiscard]] std::int32_t RetiredSlots(std::int32_t season); // bits of goals that once were others
[[nodiscard]] std::int32_t TargetFor(GoalKind kind, std::int32_t week);

void Sync(MetaState& state, std::int32_t season);
[[nodiscard]] std::int32_t Increment(const RaceSummary& race, GoalKind kind, std::int32_t leagueStars);
[[nodiscard]] bool IsUnlocked(const GoalDef& goal, std::int32_t currentWeek);
[[nodiscard]] bool IsClaimed(const MetaState& state, std::int32_t goal);
[[nodiscard]] bool IsComplete(const MetaState& state, const List& goals, std::int32_t goal);
[[nodiscard]] std::int32_t ClaimableCount(const MetaState& state, const List& goals, std::int32_t currentWeek);

void Apply(MetaState& state, const List& goals, std::int32_t currentWeek, const RaceSummary& race,
           std::int32_t leagueStars);
// Pays one goal if it is complete and unpaid, whether open or not.
bool Grant(MetaState& state, const List& goals, std::int32_t goal, Wallet& wallet, const LiveConfig& config,
           std::int32_t passFactor);
bool TryClaim(MetaState& state, const List& goals, std::int32_t goal, std::int32_t currentWeek, Wallet& wallet,
              const LiveConfig& config, std::vector<RewardGrant>& grants, std::int32_t passFactor = 1);
std::int32_t ClaimCompleted(MetaState& state, const List& goals, std::int32_t currentWeek, Wallet& wallet,
                            const LiveConfig& config, std::vector<RewardGrant>& grants,
                            std::int32_t passFactor); // returns how many
}
}
