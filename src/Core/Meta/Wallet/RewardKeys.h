/*
 * Sets the order of the numbers in each kind of key. The inline functions pass their numbers to
 * Join as they come, directly or through N; the others are defined in the source file. Changing
 * the order or number of parts changes the key of an event, and with it what the backend has to
 * match.
 */
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

// The key of a claim names the very event that earned it, so that the backend can check it and pay it once.
namespace Tornik::Core::Meta::RewardKeys
{
constexpr char Album = '1'; // there is but one

[[nodiscard]] std::string Join(std::initializer_list<std::int32_t> parts); // by points
[[nodiscard]] inline std::string N(std::int32_t number)
{
    return Join({number});
}

[[nodiscard]] inline std::string Camp(std::uint8_t step)
{
    // The byte widens to a 32-bit number on the way into N, so it is written as a number and not
    // as a character.
    return N(step);
}
[[nodiscard]] inline std::string FirstStep(std::uint8_t step)
{
    return N(step);
}
[[nodiscard]] inline std::string Rookie(std::int32_t task)
{
    return N(task);
}
[[nodiscard]] inline std::string WorldItem(std::uint8_t item)
{
    return N(item);
}
[[nodiscard]] inline std::string Trophy(std::int32_t world)
{
    return N(world);
}
[[nodiscard]] inline std::string Story(std::int32_t world, std::int32_t level, std::int32_t previous,
                                       std::int32_t stars)
{
    return Join({world, level, previous, stars});
}
[[nodiscard]] inline std::string Login(std::int32_t season, std::int32_t gift)
{
    return Join({season, gift, 1});
}
[[nodiscard]] inline std::string Goal(std::int32_t season, std::int32_t index)
{
    return Join({season, index});
}
[[nodiscard]] inline std::string Pass(std::int32_t season, std::int32_t tier)
{
    return Join({season, tier});
}
[[nodiscard]] inline std::string PassPremium(std::int32_t season, std::int32_t tier)
{
    // The same text as Pass gives for the same season and tier. Only the claim's kind tells the
    // two apart, so a key must stay with its kind.
    return Join({season, tier});
}
[[nodiscard]] inline std::string PassBonus(std::int32_t season, std::int32_t number)
{
    return Join({season, number});
}
[[nodiscard]] std::string Race(std::int32_t rank, bool finished, std::int32_t perfectLandings);
[[nodiscard]] std::string DailyBonus(std::int32_t rank, bool finished);
[[nodiscard]] std::string CupJoin(std::int32_t week);
[[nodiscard]] std::string CupBest(std::int32_t week, std::int32_t ticks);
[[nodiscard]] std::string CupRank(std::int32_t week, std::int32_t league, std::int32_t group);
}
