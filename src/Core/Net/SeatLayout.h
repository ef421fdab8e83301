#pragma once

#include <cstdint>
#include <span>

// Where the seats of an online room stand, and from where they are seen: up to four in a row, more in two. Metres and
// degrees.
namespace Tornik::Core::SeatLayout
{
constexpr std::int32_t MostSeats = 8;

struct Seat
{
    float X = 0;
    float Y = 0;
    float Z = 0;
    float YawDeg = 0;
    bool BackRow = false;

    bool operator==(const Seat&) const = default;
};
struct CameraPose
{
    float X = 0;
    float Y = 0;
    float Z = 0;
    float PitchDeg = 0;
    float Fov = 0; // vertical
};

[[nodiscard]] std::int32_t Clamp(std::int32_t seats);
[[nodiscard]] bool TwoRows(std::int32_t seats);
[[nodiscard]] CameraPose Camera(std::int32_t seats, float centreX);
// Narrow screens see as much from side to side as one of 16 to 9.
[[nodiscard]] float FovFor(float baseFov, float aspect);
[[nodiscard]] float Spacing(std::int32_t seats, float feetY, float aspect);
// Fills as many as there are seats; raises ArgumentError when `into` is too short.
void Place(std::int32_t seats, float centreX, float feetY, float aspect, std::span<Seat> into);
// Bots take the elements that no player has, the lowest first; once all are taken, the last one.
void FillElements(std::span<const std::int32_t> humans, std::int32_t elementCount, std::span<std::int32_t> into);
}
