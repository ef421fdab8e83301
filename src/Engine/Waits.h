#pragma once

#include <memory>

#include "Base/Task.h"

// Waits of the main loop, for coroutines on the main thread:
//
//     co_await NextFrame();
//     co_await GameSeconds(0.5);
//
// They go on in the tasks' turn of a frame, before the components' Frame; EndOfFrame goes on when everything is drawn,
// the user interface included. A wait with an owner is dropped, and the coroutine with it, when the owner goes first.
namespace Tornik
{
// Whoever starts coroutines that use it may hold one of these: what still waits for it goes with it, or on Cancel.
class WaitOwner
{
public:
    void Cancel() { _alive = std::make_shared<int>(); }
    [[nodiscard]] std::weak_ptr<const void> Alive() const { return _alive; }

private:
    std::shared_ptr<const void> _alive = std::make_shared<int>();
};

[[nodiscard]] Task<> NextFrame();
[[nodiscard]] Task<> GameSeconds(double seconds); // stands still while game time does
[[nodiscard]] Task<> RealSeconds(double seconds);
[[nodiscard]] Task<> EndOfFrame();

[[nodiscard]] Task<> NextFrame(const WaitOwner& owner);
[[nodiscard]] Task<> GameSeconds(double seconds, const WaitOwner& owner);
[[nodiscard]] Task<> RealSeconds(double seconds, const WaitOwner& owner);
[[nodiscard]] Task<> EndOfFrame(const WaitOwner& owner);
}
