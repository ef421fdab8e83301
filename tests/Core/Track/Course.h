/*
 * Builds a TrackProfile from segments listed in place, so tests can spell out a course.
 */
#pragma once

#include <initializer_list>
#include <vector>

#include "Core/Track/TrackProfile.h"

namespace Tornik::Core
{
using Kind = TrackSegmentKind;

inline TrackProfile Course(std::initializer_list<SegmentSpec> segments)
{
    return TrackProfile::Build(std::vector<SegmentSpec>(segments));
}
}
