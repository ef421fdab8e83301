#pragma once

#include <array>
#include <cstdint>

namespace Tornik::Core::Meta
{
// How well the player times dodges in this session.
class DodgeTiming
{
public:
    static constexpr std::size_t Inputs = 3; // touch, keyboard, gamepad

    std::int32_t Perfect = 0;
    std::int32_t Graze = 0;
    std::int32_t MissPressed = 0;
    std::int32_t MissNoPress = 0;
    std::int32_t MissLate = 0;

    [[nodiscard]] std::int32_t Count() const { return Perfect + Graze + MissPressed + MissNoPress + MissLate; }
    [[nodiscard]] std::int32_t Lead(std::size_t input) const { return _lead[input]; }
    void Clear() { *this = {}; }

private:
    std::array<std::int32_t, Inputs> _lead = {-1, -1, -1}; // of the last ring, in ticks; -1 before the first
};
}
