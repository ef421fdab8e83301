#pragma once

#include <cstdint>

#include "Core/Track/BoxTags.h"
#include "Core/Track/TrackSegmentKind.h"

namespace Tornik::Core
{
// One stretch of a course as its authors wrote it. The course consumes exactly Length metres for it, whatever the kind.
struct SegmentSpec
{
    TrackSegmentKind Kind{};
    float Length = 0;     // metres, above 0
    float Height = 0;     // metres: the kind's rise, drop, depth, top or reach
    std::uint8_t Tag = 0; // of BoxTags where the kind carries boxes, else the variant of a set piece

    using Kinds = TrackSegmentKind;
    [[nodiscard]] static constexpr SegmentSpec Flat(float length) { return {Kinds::Flat, length}; }
    [[nodiscard]] static constexpr SegmentSpec HillSmall(float length, float height)
    {
        return {Kinds::HillSmall, length, height};
    }
    [[nodiscard]] static constexpr SegmentSpec HillLarge(float length, float height)
    {
        return {Kinds::HillLarge, length, height};
    }
    [[nodiscard]] static constexpr SegmentSpec Descent(float length, float drop)
    {
        return {Kinds::Descent, length, drop};
    }
    [[nodiscard]] static constexpr SegmentSpec Ramp(float length, float rise) { return {Kinds::Ramp, length, rise}; }
    [[nodiscard]] static constexpr SegmentSpec Gap(float length) { return {Kinds::Gap, length}; }
    [[nodiscard]] static constexpr SegmentSpec LowObstacle(float length, float top)
    {
        return {Kinds::LowObstacle, length, top};
    }
    [[nodiscard]] static constexpr SegmentSpec ItemBox(float length, float height, std::uint8_t tag = BoxTags::Auto)
    {
        return {Kinds::ItemBox, length, height, tag};
    }
    [[nodiscard]] static constexpr SegmentSpec Bridge(float length, float drop)
    {
        return {Kinds::Bridge, length, drop};
    }
    [[nodiscard]] static constexpr SegmentSpec Wall(float length, float height)
    {
        return {Kinds::Wall, length, height};
    }
    [[nodiscard]] static constexpr SegmentSpec Tunnel(float length, float top) { return {Kinds::Tunnel, length, top}; }
    [[nodiscard]] static constexpr SegmentSpec BouncePad(float length, float height)
    {
        return {Kinds::BouncePad, length, height};
    }
    [[nodiscard]] static constexpr SegmentSpec Boost(float length) { return {Kinds::Boost, length}; }
    [[nodiscard]] static constexpr SegmentSpec SwingSaw(float length, float high)
    {
        return {Kinds::SwingSaw, length, high};
    }
    [[nodiscard]] static constexpr SegmentSpec Ice(float length) { return {Kinds::Ice, length}; }
    [[nodiscard]] static constexpr SegmentSpec Wave(float length) { return {Kinds::Wave, length}; }
    [[nodiscard]] static constexpr SegmentSpec Icicle(float length, float high)
    {
        return {Kinds::Icicle, length, high};
    }
    [[nodiscard]] static constexpr SegmentSpec Crab(float length, float range) { return {Kinds::Crab, length, range}; }
    [[nodiscard]] static constexpr SegmentSpec Ledge(float length, float height)
    {
        return {Kinds::Ledge, length, height};
    }
    [[nodiscard]] static constexpr SegmentSpec Boulder(float length, float high)
    {
        return {Kinds::Boulder, length, high};
    }
    [[nodiscard]] static constexpr SegmentSpec Avalanche(float length, float range)
    {
        return {Kinds::Avalanche, length, range};
    }
    [[nodiscard]] static constexpr SegmentSpec Coconut(float length, float high)
    {
        return {Kinds::Coconut, length, high};
    }
    [[nodiscard]] static constexpr SegmentSpec Geyser(float length, float high)
    {
        return {Kinds::Geyser, length, high};
    }
    [[nodiscard]] static constexpr SegmentSpec LavaBridge(float length, float drop)
    {
        return {Kinds::LavaBridge, length, drop};
    }
    [[nodiscard]] static constexpr SegmentSpec Ash(float length) { return {Kinds::Ash, length}; }
    [[nodiscard]] static constexpr SegmentSpec LavaBomb(float length, float high)
    {
        return {Kinds::LavaBomb, length, high};
    }
    [[nodiscard]] static constexpr SegmentSpec Ridge(float length, float depth)
    {
        return {Kinds::Ridge, length, depth};
    }
    [[nodiscard]] static constexpr SegmentSpec CaveIn(float length, float height)
    {
        return {Kinds::CaveIn, length, height};
    }
    [[nodiscard]] static constexpr SegmentSpec SkiJump(float length, float depth)
    {
        return {Kinds::SkiJump, length, depth};
    }
};
}
