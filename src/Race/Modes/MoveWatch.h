#pragma once

#include <memory>
#include <vector>

#include "Core/Lessons/LessonDirector.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// Sees what the player does in an ordinary race: writes it down, measures dodges, and tells the coach who runs along.
class MoveWatch
{
public:
    MoveWatch(const RaceController& race, const PlayerTouchInput& input) : _race(race), _input(input) {}

    void Update(); // every frame
    [[nodiscard]] const Core::Lessons::LessonDirector* Lessons() const
    {
        return _lessons.get();
    } // null without a coach

private:
    void Begin();
    void BeginLessons();
    void Teach(const Core::RunnerState& state);

    const RaceController& _race;
    const PlayerTouchInput& _input;
    bool _hasBegun = false;
    Core::Lessons::MoveTracker _tracker;
    std::vector<Core::Lessons::MoveEvent> _moves; // of this frame
    std::unique_ptr<Core::Lessons::LessonDirector> _lessons;
};
}
