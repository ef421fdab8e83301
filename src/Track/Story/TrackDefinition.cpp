#include "Track/Story/TrackDefinition.h"

namespace Tornik::Track
{
void TrackSegmentDefinition::Configure(Core::TrackSegmentKind kind, float length, float height, std::uint8_t tag)
{
    _kind = kind;
    _length = length;
    _height = height;
    _tag = tag;
}

void TrackDefinition::Configure(std::string displayName, SegmentList segments)
{
    _displayName = std::move(displayName);
    _segments = std::move(segments);
}

std::vector<Core::SegmentSpec> TrackDefinition::ToSpecs() const
{
    std::vector<Core::SegmentSpec> specs;
    specs.reserve(_segments.size());
    for (const auto& segment : _segments)
        if (segment)
            specs.push_back(segment->ToSpec());
    return specs;
}

Core::TrackProfile TrackDefinition::BuildProfile() const
{
    return Core::TrackProfile::Build(ToSpecs());
}
}
