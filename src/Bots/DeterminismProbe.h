#pragma once

#include <cstdint>
#include <string>

// Shows whether two devices race alike: both run the same race of bots, and their numbers must be equal. If the race
// differs, the other two tell whether the game's own maths or the platform's does too.
namespace Tornik::Bots::DeterminismProbe
{
inline constexpr std::int32_t ReferenceLevel = 3;
inline constexpr std::uint32_t ReferenceSeed = 7103;
inline constexpr std::int32_t MaxTicks = 12000;

struct Result
{
    std::uint64_t Sim;  // checksum of the race
    std::uint64_t Math; // of the race's trigonometry
    std::uint64_t Libm; // of the platform's maths; nothing in a race depends on it
    std::int32_t Ticks;

    [[nodiscard]] std::string Short() const;
    bool operator==(const Result&) const = default;
};
[[nodiscard]] Result Run();

// The same race step by step, a line each, to find where two devices part.
[[nodiscard]] std::string Trace();

[[nodiscard]] std::uint64_t MathProbe();
[[nodiscard]] std::uint64_t LibmProbe();
}
