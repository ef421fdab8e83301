#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Tornik::Runner
{
// What a character can be seen doing.
enum class RigClip : std::int32_t
{
    Idle,
    Run,
    Jump,
    Hit,
    Win,
    Ride,
    Flip,
    Land,
    Slide,
    Slam,
    Tumble,
    Cast,
    Lose,
    Talk,
    Ready,
    Slip,
    Dizzy,
    Dance,
    DanceSpin,
    DanceTwerk,
    Stretch,
    Pose,
    Board,
    DanceInvite,
    Wave,
    Count
};

// By clip; the animator's states are named alike.
constexpr std::array<std::string_view, static_cast<std::size_t>(RigClip::Count)> RigClipNames = {
    "Idle",      "Run",        "Jump",    "Hit",  "Win",   "Ride",        "Flip", "Land",  "Slide",
    "Slam",      "Tumble",     "Cast",    "Lose", "Talk",  "Ready",       "Slip", "Dizzy", "Dance",
    "DanceSpin", "DanceTwerk", "Stretch", "Pose", "Board", "DanceInvite", "Wave"};
static_assert(!RigClipNames.back().empty());
}
