#pragma once

#include "Core/Lessons/CoachPrompt.h"

namespace Tornik::Core::Lessons
{
class LessonDirector;
}
namespace Tornik::Race
{
// What the race scene runs: a race, a lesson of the training camp or the demonstration of an item. Each puts its race
// on the scene's one RaceStage.
class RaceMode
{
public:
    virtual ~RaceMode() = default;

    virtual void Build() = 0; // the race and all that shows it
    virtual void Step() = 0;  // every 1/60 s, until the player leaves
    virtual void Frame() {}
    virtual void Restart() = 0; // by loading the scene anew
    virtual void Exit() = 0;
    virtual void LeaveOnline() {}
    virtual void SkipGuide() {} // it is left because the player wants no guide

    [[nodiscard]] virtual bool IsOver() const { return false; }    // and another scene comes by itself
    [[nodiscard]] virtual bool GuideOwed() const { return false; } // leaving it is the end of the guide
    [[nodiscard]] virtual Core::Lessons::CoachPrompt Prompt() const { return {}; }
    [[nodiscard]] virtual const Core::Lessons::LessonDirector* Lessons() const { return nullptr; } // of an own coach
    [[nodiscard]] virtual float SlowScale() const { return 1; } // of time, while somebody learns
};
}
