#pragma once

namespace Tornik
{
class Camera;
}
namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Race::RaceWarmup
{
// Draws the whole course once before anybody sees it, so that nothing on it is prepared in the middle of the race.
void Run(const Camera* main, const Core::TrackProfile& track);
}
