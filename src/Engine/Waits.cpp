#include "Engine/Waits.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "Engine/Clock.h"
#include "Engine/MainLoop.h"

namespace Tornik
{
namespace
{
struct Wait
{
    double Until = 0;
    TaskSource<> Source;
    std::optional<std::weak_ptr<const void>> Owner;

    [[nodiscard]] bool IsDropped() const { return Owner && Owner->expired(); }
};

// Each list by the clock it goes by: frame numbers, game seconds, real seconds; and the end of this frame.
std::vector<Wait> s_frames;
std::vector<Wait> s_game;
std::vector<Wait> s_real;
std::vector<Wait> s_endOfFrame;

Task<> Add(std::vector<Wait>& list, double until, std::optional<std::weak_ptr<const void>> owner = {})
{
    Wait wait{until, {}, std::move(owner)};
    auto task = wait.Source.GetTask();
    list.push_back(std::move(wait));
    return task;
}

// The due ones go on in the order of their times, equal ones in the order of asking. What they ask for meanwhile waits
// for the next turn.
void Resume(std::vector<Wait>& list, double now)
{
    if (list.empty())
        return;
    const auto due =
        std::stable_partition(list.begin(), list.end(), [&](const Wait& wait) { return wait.Until > now; });
    std::vector<Wait> ready(std::make_move_iterator(due), std::make_move_iterator(list.end()));
    list.erase(due, list.end());
    // Dropping a wait takes its coroutine down, whose variables may ask for new waits: so out of the list first.
    const auto dropped =
        std::stable_partition(list.begin(), list.end(), [](const Wait& wait) { return !wait.IsDropped(); });
    const std::vector<Wait> gone(std::make_move_iterator(dropped), std::make_move_iterator(list.end()));
    list.erase(dropped, list.end());

    std::stable_sort(ready.begin(), ready.end(), [](const Wait& a, const Wait& b) { return a.Until < b.Until; });
    for (const Wait& wait : ready)
        if (!wait.IsDropped())
            wait.Source.Complete();
}

double FrameAfterThis()
{
    return static_cast<double>(Clock::Frame().Number + 1);
}
}

Task<> NextFrame()
{
    return Add(s_frames, FrameAfterThis());
}
Task<> GameSeconds(double seconds)
{
    return Add(s_game, Clock::Frame().Game + seconds);
}
Task<> RealSeconds(double seconds)
{
    return Add(s_real, Clock::Frame().Real + seconds);
}
Task<> EndOfFrame()
{
    return Add(s_endOfFrame, 0);
}

Task<> NextFrame(const WaitOwner& owner)
{
    return Add(s_frames, FrameAfterThis(), owner.Alive());
}
Task<> GameSeconds(double seconds, const WaitOwner& owner)
{
    return Add(s_game, Clock::Frame().Game + seconds, owner.Alive());
}
Task<> RealSeconds(double seconds, const WaitOwner& owner)
{
    return Add(s_real, Clock::Frame().Real + seconds, owner.Alive());
}
Task<> EndOfFrame(const WaitOwner& owner)
{
    return Add(s_endOfFrame, 0, owner.Alive());
}

void MainLoop::ResumeWaits()
{
    Resume(s_frames, static_cast<double>(Clock::Frame().Number));
    Resume(s_game, Clock::Frame().Game);
    Resume(s_real, Clock::Frame().Real);
}

void MainLoop::ResumeEndOfFrame()
{
    Resume(s_endOfFrame, 0);
}

void MainLoop::DropWaits()
{
    for (auto* list : {&s_frames, &s_game, &s_real, &s_endOfFrame})
        const auto gone = std::exchange(*list, {});
}
}
