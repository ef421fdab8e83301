#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;

struct LeagueRace
{
    std::int32_t Delta = 0;
    std::int32_t Rank = 0;
    std::uint8_t Note = 0; // the one league note of the race: a Net::ProtectNote, or above those a Net::DeltaReason

    bool operator==(const LeagueRace&) const = default;
};

// The last rated races, newest first. Each is saved as one number: note, rank and change from right to left in digits.
namespace LeagueHistory
{
constexpr std::int32_t Capacity = 5;
constexpr std::int32_t DeltaBias = 5000;

void Push(MetaState& state, std::int32_t delta, std::int32_t rank, std::uint8_t note);
[[nodiscard]] std::int32_t Count(const MetaState& state);
[[nodiscard]] LeagueRace Unpack(std::int32_t race);
[[nodiscard]] LeagueRace At(const MetaState& state, std::int32_t i); // i is below Count
}
}
