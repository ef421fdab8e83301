#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;

// The device's clock was ahead, perhaps for another game, and is right again: what was dated by the days ahead comes
// back to today. Nothing is paid twice by it, so what can't be told any more counts as taken.
namespace ClockReturn
{
void Apply(MetaState& state, std::int32_t today, const LiveConfig& config);
}
}
