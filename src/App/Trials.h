#pragma once

#include <string>

// What the program for development does beside the game, see Trials/Trials.h; the released one has nothing of it.
void InstallTrials();
[[nodiscard]] std::string TrialHelp();
[[nodiscard]] bool IsTrialOn();    // a tour that has yet to come to its end
[[nodiscard]] int TrialExitCode(); // 1 when a tour has found faults
