#pragma once

#include <array>

namespace Tornik::Services
{
struct HapticDirectorTuning
{
    float P0GuardMs = 200;       // after a cue of priority 0, for all others
    float RestartGapMs = 50;     // from the end of a cue to its next start
    float EnergyWindowMs = 5000; // over which the budget is counted
    float EnergyBudget = 0.37f;  // intensity times seconds
    float StepDown = 0.7f;       // of the strength of priorities 2 and 3, once the budget is spent
    float TransientMs = 20;      // that a tap is felt
    std::array<float, 6> Steps{1.0f, 0.7f, 0.5f, 0.35f, 0.25f, 0.18f}; // strengths that are played, the strongest first
    std::array<float, 3> StrengthLevels{0.5f, 0.7f, 1.0f};             // by the player's setting
};
}
