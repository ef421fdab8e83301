#pragma once

#include <cstdint>

#include "Core/Track/BoxTags.h"
#include "Core/Track/TrackSegmentKind.h"

namespace Tornik::Core
{
// One stretch of a course as its authors wrote it. The course consumes exactly Length metres for it, whatever the kind.
struct [[nodiscard]] SegmentSpec
{
    TrackSegmentKind Kind{};
    float Length = 0;     // metres, above 0
    float Height = 0;     // metres: the kind's rise, drop, depth, top or reach
    std::uint8_t Tag = 0; // of BoxTags where the kind carries boxes, else the variant of a set piece

    using Kinds = TrackSegmentKind;
    static constexpr SegmentSpec Flat(float length) { return {Kinds::Flat, length}; }
    static constexpr SegmentSpec HillSmall(float length, float height) { return {Kinds::HillSmall, length, height}; }
    static constexpr SegmentSpec HillLarge(float length, float height) { return {Kinds::HillLarge, length, height}; }
    static constexpr SegmentSpec Descent(float length, float drop) { return {Kinds::Descent, length, drop}; }
    static constexpr SegmentSpec Ramp(float length, float rise) { return {Kinds::Ramp, length, rise}; }
    static constexpr SegmentSpec Gap(float length) { return {Kinds::Gap, length}; }
    static constexpr SegmentSpec LowObstacle(float length, float top) { return {Kinds::LowObstacle, length, top}; }
    static constexpr SegmentSpec ItemBox(float length, float height, std::uint8_t tag = BoxTags::Auto)
    {
        return {Kinds::ItemBox, length, height, tag};
    }
    static constexpr SegmentSpec Bridge(float length, float drop) { return {Kinds::Bridge, length, drop}; }
    static constexpr SegmentSpec Wall(float length, float height) { return {Kinds::Wall, length, height}; }
    static constexpr SegmentSpec Tunnel(float length, float top) { return {Kinds::Tunnel, length, top}; }
    static constexpr SegmentSpec BouncePad(float length, float height) { return {Kinds::BouncePad, length, height}; }
    static constexpr SegmentSpec Boost(float length) { return {Kinds::Boost, length}; }
    static constexpr SegmentSpec SwingSaw(float length, float high) { return {Kinds::SwingSaw, length, high}; }
    static constexpr SegmentSpec Ice(float length) { return {Kinds::Ice, length}; }
    static constexpr SegmentSpec Wave(float length) { return {Kinds::Wave, length}; }
    static constexpr SegmentSpec Icicle(float length, float high) { return {Kinds::Icicle, length, high}; }
    static constexpr SegmentSpec Crab(float length, float range) { return {Kinds::Crab, length, range}; }
    static constexpr SegmentSpec Ledge(float length, float height) { return {Kinds::Ledge, length, height}; }
    static constexpr SegmentSpec Boulder(float length, float high) { return {Kinds::Boulder, length, high}; }
    static constexpr SegmentSpec Avalanche(float length, float range) { return {Kinds::Avalanche, length, range}; }
    static constexpr SegmentSpec Coconut(float length, float high) { return {Kinds::Coconut, length, high}; }
    static constexpr SegmentSpec Geyser(float length, float high) { return {Kinds::Geyser, length, high}; }
    static constexpr SegmentSpec LavaBridge(float length, float drop) { return {Kinds::LavaBridge, length, drop}; }
    static constexpr SegmentSpec Ash(float length) { return {Kinds::Ash, length}; }
    static constexpr SegmentSpec LavaBomb(float length, float high) { return {Kinds::LavaBomb, length, high}; }
    static constexpr SegmentSpec Ridge(float length, float depth) { return {Kinds::Ridge, length, depth}; }
    static constexpr SegmentSpec CaveIn(float length, float height) { return {Kinds::CaveIn, length, height}; }
    static constexpr SegmentSpec SkiJump(float length, float depth) { return {Kinds::SkiJump, length, depth}; }
};
}
