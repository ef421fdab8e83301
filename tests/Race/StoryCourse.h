#pragma once

#include "Services/Net/DeviceRace.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Tests
{
// The course that the race scene builds for a level.
inline Course StoryCourse(std::int32_t world, std::int32_t level)
{
    const Track::StoryCatalog& story = Track::StoryCatalog::OfTheGame();
    return {std::make_shared<const Core::TrackProfile>(story.Get({world, level, true})->Track()->BuildProfile()),
            story.Worlds()[static_cast<std::size_t>(world)]->SignatureItem()};
}
}
