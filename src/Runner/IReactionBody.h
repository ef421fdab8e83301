#pragma once

#include <cstdint>

namespace Tornik::Runner
{
enum class ReactionCue : std::int32_t
{
    Drip,
    Bubble,
    Wisp,
    Leaf,
    Bolt,
    Gust,
    Shatter,
    PopBack
};

// What a reaction does to a runner. Each call holds until the next of its kind.
class IReactionBody
{
public:
    virtual ~IReactionBody() = default;

    virtual void SetCrush(float amount) = 0; // 0..1 flat
    virtual void SetSpin(float degrees) = 0; // about the vertical
    virtual void SetLift(float meters) = 0;
    virtual void SetIce(bool on) = 0; // around the runner
    virtual void SetTip(float degrees) = 0;
    virtual void SetTripPose(int side) = 0; // 1 slips, -1 tumbles, 0 neither
    virtual void PlayCue(ReactionCue cue) = 0;
};
}
