#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "Core/Lessons/CampSession.h"
#include "Race/Modes/RaceMode.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// A lesson of the training camp: the camera glides in, the coach shows the move, the player makes it, is paid and goes
// on to the next lesson.
class CampLesson final : public RaceMode
{
public:
    CampLesson(RaceController& scene, const Services::CampRequest& asked);

    void Build() override;
    void Step() override;
    void Frame() override;
    void Restart() override;
    void Exit() override;

    [[nodiscard]] bool GuideOwed() const override;
    [[nodiscard]] Core::Lessons::CoachPrompt Prompt() const override { return _session->Director().Prompt(); }
    [[nodiscard]] float SlowScale() const override;

    // ---- What the screen shows
    [[nodiscard]] const Core::Lessons::CampSession& Session() const { return *_session; }
    [[nodiscard]] const Core::Lessons::CampDirector& Director() const { return _session->Director(); }
    [[nodiscard]] Core::Lessons::CampStep Lesson() const { return _step; }
    [[nodiscard]] bool Warmup() const { return _isWarmup; }
    [[nodiscard]] bool Watched() const { return _order == Order::Watch; }                          // the coach plays
    [[nodiscard]] bool Alone() const { return _order == Order::Watch || _order == Order::Single; } // from the guide
    [[nodiscard]] bool Reintro() const { return _order == Order::Reintro; }
    [[nodiscard]] bool Frozen() const { return _session->Director().Frozen() && !Passed(); }
    [[nodiscard]] bool Passed() const { return _passedAt >= 0; }
    [[nodiscard]] double PassedAt() const { return _passedAt; } // lesson time
    [[nodiscard]] std::int32_t Coins() const { return _coins; }
    [[nodiscard]] bool HasFinishedCamp() const { return _isCampFinished; }
    [[nodiscard]] bool ShowsFinishCard() const;
    [[nodiscard]] bool OpensRace() const; // the guided one comes next
    [[nodiscard]] bool GoesHome() const;
    [[nodiscard]] bool OffersLap() const { return _isLapOffered; }
    // The coach's; none when the player plays.
    [[nodiscard]] Core::Lessons::DemoInput* Pilot() const { return _pilot.get(); }

    // ---- Its buttons
    void LapAgain();
    void LapSkip();
    void SkipDemo();
    void LessonAgain();
    void ToGuide();

    // The camera's way into the lesson; `frame` is that of a race. Whether it still glides.
    bool Glide(CameraFrame& frame, float previewDistance, float previewHeight) const;

private:
    using Order = Services::CampRequest::Order;
    [[nodiscard]] std::string_view OrderName() const;
    [[nodiscard]] std::shared_ptr<Core::IRunnerInput> Source();
    void BeginGlide();
    void EndGlide();
    void BeginLesson();
    void EndDemo();
    void Follow(); // what the last tick has brought
    void Pass();
    void EndStrip();
    void Advance();
    void Request(Core::Lessons::CampStep step, Order order, bool isChained);
    void ReturnToGuide();
    [[nodiscard]] std::int32_t Seconds() const; // since the lesson began

    RaceController& _scene;
    RaceStage& _stage;
    Services::GameSession& _game;
    const Core::Lessons::CampStep _step;
    const Order _order;
    const bool _isWarmup;
    const bool _isChained;
    std::unique_ptr<Core::Lessons::CampSession> _session;
    std::shared_ptr<Core::Lessons::DemoInput> _pilot;

    float _glide = -1; // seconds; -1 when not gliding
    double _begunAt = 0;
    double _passedAt = -1;
    double _frozenAt = -1;
    std::int32_t _stuckAt = 0; // errors that were told
    std::int32_t _coins = 0;
    bool _isCampFinished = false;
    bool _isLapOffered = false;
};
}
