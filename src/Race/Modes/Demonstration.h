#pragma once

#include <memory>
#include <optional>

#include "Core/Lessons/DemoRun.h"
#include "Core/Race/RaceSnapshot.h"
#include "Race/Modes/RaceMode.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// Shows over and over how an item works. To learn its counter, the player first sees the coach do it, then plays the
// same seat.
class Demonstration final : public RaceMode
{
public:
    enum class Verdict : std::uint8_t
    {
        None,
        Shown, // by the coach
        Won,
        Missed
    };

    Demonstration(RaceController& scene, Core::ItemKind item, Core::Lessons::DemoVariant variant);

    void Build() override;
    void Step() override;
    void Restart() override; // the loop, without loading anything
    void Exit() override;    // to the album
    void Switch(Core::Lessons::DemoVariant variant);

    [[nodiscard]] Core::Lessons::CoachPrompt Prompt() const override { return _prompt; }
    [[nodiscard]] float SlowScale() const override { return _isSlow ? 0.5f : 1; }

    [[nodiscard]] const Core::Lessons::DemoScenario& Scenario() const { return _scenario; }
    [[nodiscard]] float Progress() const; // 0..1, of the loop
    [[nodiscard]] std::int32_t Loops() const { return _loops; }
    [[nodiscard]] bool CoachTurn() const { return _seat && !_seat->UsePlayer; }
    [[nodiscard]] Verdict LastVerdict() const { return _verdict; }
    [[nodiscard]] std::int32_t VerdictLoop() const { return _verdictLoop; } // -1 before the first

private:
    void BeginLoop();
    void Rewind();
    void Judge();
    void UpdateCue();
    void ShowCue(bool isShown, bool isNow);

    RaceController& _scene;
    RaceStage& _stage;
    Core::Lessons::DemoScenario _scenario;
    Core::RaceSnapshot _start;
    std::int32_t _rested = 0; // ticks
    std::int32_t _loops = 0;

    // To learn the counter
    std::shared_ptr<Core::Lessons::DemoSeatInput> _seat;
    Core::Lessons::DemoCue _cue;
    std::optional<Core::Lessons::DemoRun> _run; // none once the loop is judged
    Core::Lessons::CoachPrompt _prompt;
    bool _isSlow = false;
    bool _hasWon = false;
    Verdict _verdict = Verdict::None;
    std::int32_t _verdictLoop = -1;
};
}
