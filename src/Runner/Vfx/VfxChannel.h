#pragma once

#include <cstdint>

namespace Tornik::Runner
{
// Particles of one look share one system.
enum class VfxChannel : std::int32_t
{
    Glow,
    Spark,
    Puff,
    Chunk,
    ToonBillow,
    ToonDebris,
    ToonFlash,
    ToonDecal // lies on the ground
};
inline constexpr std::size_t VfxChannelCount = 8;
[[nodiscard]] constexpr bool IsToon(VfxChannel channel)
{
    return channel > VfxChannel::Chunk;
}
}
