#pragma once

#include <span>
#include <string>
#include <string_view>

// Where a thread is in the program: a line for each call, the innermost first. Those of the game itself read
// "tornik+0x4a3f21", which addr2line turns into a place in its sources.
namespace Tornik::Stack
{
constexpr int MostCalls = 64;

[[nodiscard]] std::string Here(int calls);

// From another thread, at any time: the main one stops for a moment to tell, whatever it is at. Empty when it doesn't
// answer, or when nobody has called WatchMainThread on it.
[[nodiscard]] std::string OfMainThread(int calls);
// The same with the name of each thread over its calls, the main one first; those that can't be asked are left out.
[[nodiscard]] std::string OfAllThreads(int calls);
void WatchMainThread();

// What the C library writes about calls, made readable.
[[nodiscard]] std::string Readable(std::string_view raw);
}
