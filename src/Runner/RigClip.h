#pragma once

#include <cstdint>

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
    DanceInvite
};
}
