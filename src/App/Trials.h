#pragma once

#include <string>

// What the program for development does beside the game, see Trials/Trials.h; the released one has nothing of it.
void InstallTrials();
[[nodiscard]] std::string TrialHelp();
[[nodiscard]] int TrialExitCode(); // 1 when a tour has found faults
