#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace Tornik::Ui
{
// A job of an element: made by Element::After and Element::Every. It runs in real time, at most once a frame, also
// while the element is hidden; it waits while the element is on no panel and ends with it. The first run never comes
// before the element's styles were resolved once, so a job that takes a class away starts the transition it is meant to
// start.
class Job
{
public:
    struct State
    {
        std::function<void()> Run;
        std::int64_t PeriodMs = -1; // below 0: runs once
        double LeftMs = 0;
        bool IsNew = false; // its time begins with the next frame
        bool Paused = false;
        bool Over = false;
    };

    Job() = default;
    explicit Job(std::weak_ptr<State> state) : _state(std::move(state)) {}

    void Pause() const;
    void Resume() const;
    void Cancel() const;
    void RunIn(std::int64_t ms) const;    // from now; also wakes a job that ran or was paused
    [[nodiscard]] bool IsWaiting() const; // neither over nor paused

private:
    std::weak_ptr<State> _state;
};
}
