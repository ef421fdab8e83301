#include "Kit/Texts/TrackInfo.h"

#include <algorithm>
#include <array>

#include "Base/Numbers.h"
#include "Services/L.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::UI::TrackInfo
{
using Track::LevelDefinition;

namespace
{
constexpr float Pace = 10; // m/s of a usual race
constexpr int FirstLeagueLevel = 2;
constexpr int LastLeagueLevel = 9;
}

float Meters(const LevelDefinition* level)
{
    return level && level->Track() ? level->Track()->BuildProfile().Length() : 0;
}

float SegmentMeters(const LevelDefinition* level)
{
    float meters = 0;
    if (level && level->Track())
        for (const auto& segment : level->Track()->Segments())
            meters += segment ? segment->Length() : 0;
    return meters;
}

float LeagueMedianMeters(const Track::StoryCatalog& story)
{
    std::vector<float> lengths;
    for (int world = 0; world < std::ssize(story.Worlds()); ++world)
        for (int level = FirstLeagueLevel; level <= LastLeagueLevel; ++level)
            if (const float meters = SegmentMeters(story.Get({world, level, true})); meters > 0)
                lengths.push_back(meters);
    return Median(std::move(lengths));
}

float Median(std::vector<float> values)
{
    if (values.empty())
        return 0;
    std::ranges::sort(values);
    const std::size_t middle = values.size() / 2;
    return values.size() % 2 == 1 ? values[middle] : (values[middle - 1] + values[middle]) / 2;
}

std::string Km(float meters)
{
    const std::string number = Format("{0:0.0}", meters / 1000);
    return (L::English() ? number : Text::Replace(number, ".", ",")) + " km";
}

std::string Duration(float meters)
{
    const std::int32_t seconds = TruncateToInt(meters / Pace);
    return L::F("~{0} dk {1} sn", seconds / 60, seconds % 60);
}

std::string Minutes(float meters)
{
    return L::F("~{0} dk", std::max(1, RoundHalfEvenToInt(static_cast<double>(meters / Pace / 60))));
}

std::string DifficultyName(Track::LevelDifficulty difficulty)
{
    constexpr std::array<std::string_view, 5> Names = {"öğretici", "kolay", "orta", "zor", "final"};
    const auto index = static_cast<std::size_t>(difficulty);
    return L::T(index < Names.size() ? Names[index] : Names.back());
}

std::string Meta(const LevelDefinition* level)
{
    const float meters = Meters(level);
    if (meters <= 0)
        return {};
    return Km(meters) + " · " + Duration(meters) + " · " + DifficultyName(level->Difficulty());
}
}
