#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Net/Rating.h"

namespace Tornik::Core::Meta
{
// A line of the list of the best players.
struct EliteEntry
{
    std::string Id; // account
    std::string Nick;
    std::int32_t Element = 0; // character
    std::int32_t Rating = 0;
};

namespace EliteCodec
{
constexpr std::int32_t TopSize = 100;
constexpr std::int32_t MaxRating = 100'000; // no player reaches more
constexpr std::int32_t Floor = Net::Rating::LeagueFloors.back();

void Sort(std::vector<EliteEntry>& entries); // of equal ratings the larger id leads
[[nodiscard]] std::int32_t RankOf(const std::vector<EliteEntry>& sorted,
                                  std::string_view id); // from 1; 0 without the entry
}
}
