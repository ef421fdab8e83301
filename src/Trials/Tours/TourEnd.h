#pragma once

#include <span>
#include <string>

// What a script learns of a tour: a line "fault: …" on the program's output for each, and the exit code.
namespace Tornik::UI::TourEnd
{
void Expect();                                  // a tour has begun: without Tell the program fails
void Tell(std::span<const std::string> faults); // it's over, and so is the program after this frame if nobody watches
[[nodiscard]] bool IsExpected();                // the program goes on for it, however short it was meant to run
[[nodiscard]] int ExitCode();                   // 1 for faults, or when it never came to its end
}
