#include "UI/Results/ShowClock.h"

#include <algorithm>
#include <utility>

namespace Tornik::UI
{
ShowClock::ShowClock()
{
    _cues.reserve(96);
}

void ShowClock::Clear()
{
    _cues.clear();
    _next = 0;
    _start.reset();
}

void ShowClock::Cue(float at, std::function<void()> run)
{
    _cues.push_back({at, std::move(run)});
}

void ShowClock::Begin(double now, float rest)
{
    std::ranges::stable_sort(_cues, {}, &Entry::At);
    _next = 0;
    _start = now;
    _rest = rest;
}

void ShowClock::Tick(double now)
{
    if (HasBegun())
        RunUntil(Time(now));
}

void ShowClock::SkipTo(float target, double now)
{
    if (!HasBegun())
        return;
    _start = std::min(*_start, now - static_cast<double>(target));
    RunUntil(target); // the difference of two times may fall a little short of it
    RunUntil(Time(now));
}

void ShowClock::RunUntil(float time)
{
    while (_next < _cues.size() && _cues[_next].At <= time)
    {
        const auto run = std::move(_cues[_next++].Run); // which may begin another show
        run();
    }
}
}
