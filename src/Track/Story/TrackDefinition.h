#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/Track/SegmentSpec.h"
#include "Core/Track/TrackProfile.h"

namespace Tornik::Track
{
// A stretch of a track as its authors have it.
class TrackSegmentDefinition
{
public:
    [[nodiscard]] Core::TrackSegmentKind Kind() const { return _kind; }
    [[nodiscard]] float Length() const { return _length; }
    [[nodiscard]] float Height() const { return _height; }
    [[nodiscard]] std::uint8_t Tag() const { return _tag; }

    void Configure(Core::TrackSegmentKind kind, float length, float height, std::uint8_t tag = 0);
    [[nodiscard]] Core::SegmentSpec ToSpec() const { return {_kind, _length, _height, _tag}; }

private:
    Core::TrackSegmentKind _kind = Core::TrackSegmentKind::Flat;
    float _length = 20;
    float _height = 0;
    std::uint8_t _tag = 0;
};

// A track: its segments in course order.
class TrackDefinition
{
public:
    using SegmentList = std::vector<std::shared_ptr<const TrackSegmentDefinition>>;

    [[nodiscard]] const std::string& DisplayName() const { return _displayName; }
    [[nodiscard]] const SegmentList& Segments() const { return _segments; } // entries may be missing

    void Configure(std::string displayName, SegmentList segments);
    [[nodiscard]] std::vector<Core::SegmentSpec> ToSpecs() const; // without missing ones
    // Built anew at every call; raises what TrackProfile::Build raises.
    [[nodiscard]] Core::TrackProfile BuildProfile() const;

private:
    std::string _displayName = "Greybox";
    SegmentList _segments;
};
}
