#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;

enum class WheelNextKind : std::uint8_t
{
    Pending = 0,
    LeagueLocked = 1,
    Earning = 2,
    WeekDone = 3
};

// What the wheel button of the home screen shows.
struct WheelNext
{
    WheelNextKind Kind = WheelNextKind::Pending;
    std::int32_t Count = 0; // wheels to open
    std::int32_t Tier = 0;
    std::int32_t Stars = 0; // of the week
    std::int32_t Target = 0;
    std::int32_t RacesToLeague = 0;

    bool operator==(const WheelNext&) const = default;
};

namespace WheelOutlook
{
[[nodiscard]] WheelNext Of(const MetaState& state, std::int32_t week, const LiveConfig& config);
}
}
