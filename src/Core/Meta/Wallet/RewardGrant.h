#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik::Core::Meta
{
// The kinds of earnings that the backend accepts as claims.
namespace ClaimKinds
{
constexpr std::string_view CupRace = "cup_race";
constexpr std::string_view Practice = "practice";
constexpr std::string_view StoryStar = "story_star";
constexpr std::string_view DailyBonus = "daily_bonus";
constexpr std::string_view Login = "login";
constexpr std::string_view Rookie = "rookie";
constexpr std::string_view Goal = "goal";
constexpr std::string_view Pass = "pass";
constexpr std::string_view PassPremium = "pass_premium";
constexpr std::string_view PassBonus = "pass_bonus";
constexpr std::string_view Cup = "cup";
constexpr std::string_view CupRank = "cup_rank";
constexpr std::string_view Camp = "camp";
constexpr std::string_view FirstSteps = "first_steps";
constexpr std::string_view WorldItem = "world_item";
constexpr std::string_view Trophy = "trophy";
constexpr std::string_view Album = "album";
constexpr std::string_view Elite = "elite";
}

// A reward that a rule has paid and that is still to be claimed from the backend.
struct RewardGrant
{
    std::string Kind;
    std::string Key;    // see RewardKeys
    std::string Item{}; // empty without one
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;

    bool operator==(const RewardGrant&) const = default;
};
}
