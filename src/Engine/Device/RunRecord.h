#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik
{
// Tells the next start how this run ended: well, by a crash with the place where it happened, or taken away without a
// word. Made first in main(), by the one program that has the game's files, and gone last.
class RunRecord
{
public:
    RunRecord();
    RunRecord(const RunRecord&) = delete;
    RunRecord& operator=(const RunRecord&) = delete;
    ~RunRecord(); // the run ended well, unless an error is on its way out

    static void Fail(std::string_view why); // an error that nobody caught
    // Every few seconds, from one thread: how the program was if nothing more is heard of it.
    static void SignOfLife(bool isForeground, bool isHanging);

    // Earlier runs that ended badly after a time, the oldest first, each as a phone's system tells it: Unix
    // milliseconds, reason, signal, importance, two sizes of memory in KB, description and stack, with unit separators
    // between them.
    [[nodiscard]] static std::vector<std::string> BadEnds(std::int64_t afterMs);
};
}
