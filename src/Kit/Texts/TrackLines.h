#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Core/Track/TrackSegmentKind.h"

// One short hint for each kind of stretch that may be what a level is known for.
namespace Tornik::UI::TrackLines
{
// The key words stand out.
struct Line
{
    std::string Icon; // ends the class trk--
    std::string Before;
    std::string Key;
    std::string After;

    bool operator==(const Line&) const = default;
};

[[nodiscard]] std::optional<Line> Of(Core::TrackSegmentKind kind); // in the player's language
// "In [brackets]: what stands out" has its key words in brackets; a colon or comma behind them belongs to them.
[[nodiscard]] Line Split(std::string_view icon, std::string_view text);
}
