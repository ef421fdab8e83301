#pragma once

#include <vector>

#include "UI/Film/IntroScript.h"

namespace Tornik::UI
{
// Lets a film's cuts fall on the music: between two of them it runs a little faster or slower than it was written.
class BeatWarp
{
public:
    // `firstBeat` and `beat` are seconds of real time; without a beat nothing changes.
    BeatWarp(const IntroPlan& plan, float firstBeat, float beat);
    [[nodiscard]] float ToScript(float seconds) const; // the film's own time
    [[nodiscard]] float FromScript(float time) const;

private:
    std::vector<float> _written{0};
    std::vector<float> _played{0};
};
}
