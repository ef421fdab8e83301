#pragma once

#include <functional>

// The queue through which other threads hand work to the main thread. The frame loop runs it once a frame.
namespace Tornik::MainThread
{
// From any thread. Runs in the order of posting.
void Post(std::function<void()> work);
// On the main thread: runs what was posted before this call. An error that escapes from one piece is logged, the rest
// runs.
void RunPosted();
// The thread that runs this is the main one from now on; the first caller of RunPosted is it otherwise.
void Claim();
[[nodiscard]] bool IsCurrent();
}
