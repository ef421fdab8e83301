#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <vector>

#include "Core/Track/ItemBoxFacts.h"
#include "Core/Track/SegmentSpec.h"
#include "Core/Track/TrackSpans.h"

// How a course is laid, segment by segment. Only the build of a profile uses this.
namespace Tornik::Core
{
// The course so far. Segments only add to it.
struct RouteBuild
{
    struct Key // the ground runs smoothly through these
    {
        float X;
        float Y;
    };

    std::vector<Key> Keys;
    std::vector<Stretch> Gaps; // without ground
    TrackSpans Spans;
    std::vector<float> Boxes;
    std::vector<float> BoxHeights; // above the ground
    std::vector<ItemBoxFacts> BoxFacts;
    int Segment = 0; // the one being laid

    void AddKeys(std::initializer_list<Key> keys);

    // With the box's facts, for marks beyond its tag.
    ItemBoxFacts& AddBox(float x, float height, std::uint8_t tag = BoxTags::Auto);
    void AddPair(float center, float height, std::uint8_t tag = BoxTags::Auto);
    // The boxes that the tag of a plain segment asks for: one, or the two of a fork.
    void AddTaggedBoxes(const SegmentSpec& segment, float center);

    void AddBar(float center, float top = 1); // clear of the ground: to duck under or jump over

    // Chase trams that follow each other along a street.
    void AddTramLine(float x, float length, float groundY);
};

// The phase of something that stands at a place: scaled is the place times a factor of its kind, so that neighbours
// don't move in step. Several at one place are set off from each other.
[[nodiscard]] constexpr std::int32_t PhaseOf(float scaled, std::int32_t period, std::int32_t offset = 0)
{
    return (TruncateToInt(scaled) + offset) % period;
}

// Raises an ArgumentError with the text and the offending number.
void Require(bool fits, std::string_view text, float number);
}
