#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "Core/Meta/Wallet/RewardGrant.h"

namespace Tornik::Core::Meta
{
struct MetaState;
class Wallet;

// Saved by their numbers, which aren't their order.
enum class FirstStep : std::uint8_t
{
    FirstRace = 0,
    ThirdRace = 1,
    SecondRace = 2,
    AddFriend = 3
};

// The first week's checklist. Each step pays once, whenever it is done. Times are Unix seconds; without one, nothing
// depends on the day.
namespace FirstSteps
{
constexpr std::int32_t All = 15; // a bit for each of its four steps
constexpr std::int32_t Days = 7;
constexpr std::int32_t FriendDay = 1; // after the install: from then on the friend is asked for
constexpr std::int32_t Coins = 50;
inline constexpr std::array Road = {FirstStep::FirstRace, FirstStep::SecondRace, FirstStep::ThirdRace,
                                    FirstStep::AddFriend};
using Now = std::optional<std::int64_t>;

[[nodiscard]] constexpr std::int32_t Bit(FirstStep step)
{
    return 1 << static_cast<std::int32_t>(step);
}
[[nodiscard]] bool Done(const MetaState& state, FirstStep step);
[[nodiscard]] bool Claimed(const MetaState& state, FirstStep step);
[[nodiscard]] bool AllClaimed(const MetaState& state);
[[nodiscard]] std::int32_t DoneCount(const MetaState& state);
[[nodiscard]] bool FriendStepOpen(const MetaState& state, Now now);
[[nodiscard]] std::optional<FirstStep> Next(const MetaState& state, Now now); // none: nothing to show
[[nodiscard]] bool Active(const MetaState& state, Now now);
[[nodiscard]] bool RoadActive(const MetaState& state, Now now);
[[nodiscard]] bool GuidedOwed(const MetaState& state); // the guided first race
[[nodiscard]] bool HandSeen(const MetaState& state, FirstStep step);
void MarkHand(MetaState& state, FirstStep step);

std::int32_t GrantCompleted(MetaState& state, Wallet& wallet, std::vector<RewardGrant>& grants); // coins
void SeedVeteran(MetaState& state); // who raced before it existed has nothing left to do

// As shown.
[[nodiscard]] std::string_view Title(FirstStep step, bool campOwed, bool campStarted);
[[nodiscard]] std::string_view ShortTitle(FirstStep step, bool campOwed);
}
}
