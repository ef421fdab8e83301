#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tornik::Track
{
class LevelDefinition;
class StoryCatalog;
enum class LevelDifficulty : std::int32_t;
}

// How every screen words a level's track: how long it is, how long a race takes, how hard it is. Lengths are metres, 0
// for a level that isn't there.
namespace Tornik::UI::TrackInfo
{
[[nodiscard]] float Meters(const Track::LevelDefinition* level); // builds the whole course
[[nodiscard]] float SegmentMeters(const Track::LevelDefinition* level);
[[nodiscard]] float LeagueMedianMeters(const Track::StoryCatalog& story); // of the tracks that leagues race
[[nodiscard]] float Median(std::vector<float> values);                    // 0 without any

[[nodiscard]] std::string Km(float meters);       // "1,2 km"
[[nodiscard]] std::string Duration(float meters); // "~2 dk 3 sn"
[[nodiscard]] std::string Minutes(float meters);  // "~2 dk"
[[nodiscard]] std::string DifficultyName(Track::LevelDifficulty difficulty);
[[nodiscard]] std::string Meta(const Track::LevelDefinition* level); // all of it on one line
}
