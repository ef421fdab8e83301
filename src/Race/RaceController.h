#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/GameScene.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Modes/PauseRules.h"
#include "Core/Race/IConfirmedView.h"
#include "Race/Input/PlayerTouchInput.h"
#include "Race/Modes/RaceMode.h"
#include "Race/OnlineLink.h"
#include "Race/RaceOpening.h"
#include "Race/RaceStage.h"
#include "Services/NextRace.h"

namespace Tornik::Race
{
class CampLesson;
class Demonstration; // of an item, for the album

// Drives the race scene: reads what the menus ask for, chooses the mode that runs, pauses it and leaves it. The race
// with all that shows it is the RaceStage's, the connection to the others the OnlineLink's. A restart loads the scene
// anew.
class RaceController final : public Component, public Core::IConfirmedView
{
public:
    RaceController(RaceStage::Parts parts, PlayerTouchInput& input);
    ~RaceController() override;

    Core::MovementTuning Tuning;

    void Created() override;
    void FixedStep() override;
    void Frame() override;
    void Destroyed() override;

    [[nodiscard]] const Services::RaceRequest& Asked() const { return _asked; } // an ordinary one in lessons

    // ---- The race
    [[nodiscard]] RaceStage& Stage() { return _stage; }
    [[nodiscard]] const RaceStage& Stage() const { return _stage; }
    [[nodiscard]] const Core::RaceSim* Race() const { return _stage.Race(); } // null when the scene could build none
    [[nodiscard]] const Core::RunnerSim* PlayerSim() const { return _stage.PlayerSim(); }
    // By runner; for programs beside the game that photograph and measure races, too.
    [[nodiscard]] const std::vector<Runner::RunnerView*>& Views() const { return _stage.Views(); }
    [[nodiscard]] Runner::RunnerView* PlayerView() const { return _stage.PlayerView(); }
    [[nodiscard]] bool IsReplay() const { return _asked.IsReplay; }
    [[nodiscard]] bool Tutorial() const { return _asked.IsGuided; }
    void ApplyTuning(const Core::MovementTuning& tuning);

    // ---- Who learns
    [[nodiscard]] Demonstration* Demo() const { return _demo; } // null in other modes
    [[nodiscard]] CampLesson* Camp() const { return _camp; }
    [[nodiscard]] Core::Lessons::CoachPrompt Prompt() const { return _mode->Prompt(); }
    [[nodiscard]] float SlowScale() const { return _mode->SlowScale(); }
    [[nodiscard]] const Core::Lessons::LessonDirector* Lessons() const { return _mode->Lessons(); } // null without one
    [[nodiscard]] double LessonTime() const { return _lessonTime; } // seconds; stands while paused, never slows down
    [[nodiscard]] bool Teaching() const { return Tutorial() || _camp; } // controls and words come as they are learned

    // What the player's runner does is the player's own: nobody else plays it, and nothing is only being shown.
    [[nodiscard]] bool CountsForPlayer() const;

    // ---- Its confirmed state, for whatever must happen only once
    [[nodiscard]] std::int32_t PlayerIndex() const override { return _stage.Player; }
    [[nodiscard]] const Core::RunnerState& ConfirmedRunner(std::int32_t runner) const override;
    [[nodiscard]] std::int32_t ConfirmedTick() const override;
    [[nodiscard]] float ConfirmedLagSeconds() const override;
    [[nodiscard]] const Core::RaceEvents& Events() const override { return _stage.Events(); }
    [[nodiscard]] std::int32_t ConfirmedRankOf(std::int32_t runner) const;

    // ---- Online. A race that was left has no link any more.
    [[nodiscard]] OnlineLink* Link() const { return _link.get(); }
    [[nodiscard]] bool Online() const { return _link != nullptr; }
    [[nodiscard]] Core::Net::LinkPhase NetPhase() const { return _link ? _link->Phase() : Core::Net::LinkPhase::Live; }
    [[nodiscard]] float CatchUpProgress() const { return _link ? _link->Progress() : 1; } // 0..1
    [[nodiscard]] bool CatchingUp() const { return _link && _link->IsCatchingUp(); }
    [[nodiscard]] bool LocalBotDriving() const { return _link && _link->IsBotDriving(); }
    [[nodiscard]] bool HapticsMuted() const { return IsReplay() || LocalBotDriving() || CatchingUp(); }
    [[nodiscard]] std::int32_t LocalInputDelayTicks() const { return _link ? _link->InputDelayTicks() : 0; }

    // ---- Pausing and leaving
    void SetPaused(bool paused); // offline only
    void Restart();
    void ExitRace();
    void LeaveOnline();
    void SkipGuide(); // only while it is owed
    void LeaveFor(Core::GameScene scene, std::string title = {});
    [[nodiscard]] bool Paused() const { return _paused; }
    [[nodiscard]] bool HasLeft() const { return _left; }
    [[nodiscard]] bool MenuAvailable() const { return Race() && !_mode->IsOver() && !_left; }
    [[nodiscard]] bool PlayerFinished() const { return Race() && PlayerSim()->State().Finished; }
    [[nodiscard]] bool GuideOwed() const; // the guided race runs, and leaving it is the end of the guide
    [[nodiscard]] Core::Modes::RaceKind Kind() const;
    [[nodiscard]] std::shared_ptr<Core::IRunnerInput> PlayerInput() const;
    [[nodiscard]] PlayerTouchInput& Touch() const { return _input; }
    float HudTopInset = 0; // of the screen's height, told by the HUD

    // ---- Who plays for the player, in development builds
    [[nodiscard]] bool HasBot() const;
    [[nodiscard]] bool HasCoach() const;

private:
    void FindMode();
    void Unpause();
    void GoOn();

    PlayerTouchInput& _input;
    Services::GameSession& _session;
    RaceStage _stage;
    Services::RaceRequest _asked;
    std::unique_ptr<OnlineLink> _link;
    std::unique_ptr<RaceMode> _mode;
    Demonstration* _demo = nullptr; // the mode, if it's one
    CampLesson* _camp = nullptr;
    double _lessonTime = 0;
    struct Next
    {
        Core::GameScene Scene;
        std::string Title;
    };
    std::optional<Next> _next; // where the player wants to be, as soon as they can
    bool _left = false;
    bool _paused = false;
};
}
