#pragma once

#include <span>
#include <string>
#include <vector>

#include "Base/Task.h"

// What a script learns of a tour: a line "fault: …" on the program's output for each, and the exit code.
namespace Tornik::UI::TourEnd
{
using Faults = std::vector<std::string>;

// A tour that stays in one scene: the program waits for it, and learns of whatever ends it: its faults, an error, or
// the end of the scene.
void Of(Task<Faults> tour);
// One that goes on in the next scene tells by itself, but for errors of its parts.
void Expect();                                  // it has begun: without Tell the program fails
void OnError(Task<> part);                      // is the end of it, too
void Tell(std::span<const std::string> faults); // it's over, and so is the program after this frame if nobody watches

[[nodiscard]] Task<std::string> ErrorOf(Task<> work); // what went wrong with it; empty when nothing did
[[nodiscard]] bool IsExpected();                      // the program goes on for it, however short it was meant to run
[[nodiscard]] int ExitCode();                         // 1 for faults, or when it never came to its end
}
