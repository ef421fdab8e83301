#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Base/Task.h"
#include "Core/GameScene.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Modes/PauseRules.h"
#include "Core/Net/LinkQuality.h"
#include "Core/Net/PredictiveStepper.h"
#include "Core/Net/RaceReconnect.h"
#include "Core/Net/RemoteInput.h"
#include "Core/Race/IConfirmedView.h"
#include "Core/Race/InputRecording.h"
#include "Core/Race/MovementTuning.h"
#include "Core/Race/RaceSim.h"
#include "Engine/Render/Light.h"
#include "Engine/Scene/Template.h"
#include "Engine/Waits.h"
#include "Race/Input/PlayerTouchInput.h"
#include "Race/Modes/RaceMode.h"
#include "Race/RaceOpening.h"
#include "Services/ElementThemes.h"
#include "Services/GameSession.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Items
{
class AbilityFxView;
class ItemBoxView;
class ItemEffectsView;
}
namespace Tornik::Runner
{
class RunnerView;
class VfxPlayer;
}
namespace Tornik::Services::Net
{
class NetService;
}
namespace Tornik::Track
{
class TrackView;
}

namespace Tornik::Race
{
class JudderProbe;

// Drives the race scene: reads what the menus ask for, chooses the mode that runs, and keeps what all modes share: the
// one race of the scene with its course, runners and views. It also knows how an ordinary race is set up, stepped,
// online too, and handed on. A restart loads the scene anew.
class RaceController final : public Component, public Core::IConfirmedView
{
public:
    class Demonstration; // of an item, for the album
    class CampLesson;
    // What the scene gives it.
    struct Parts
    {
        Ref<Track::TrackView> Course;
        Ref<PlayerTouchInput> PlayerInput;
        TemplatePtr RunnerTemplate;        // with a RunnerView
        Ref<Items::ItemBoxView> ItemBoxes; // may be none, as what follows
        Ref<Items::ItemEffectsView> ItemEffects;
        Ref<Items::AbilityFxView> Abilities;
        Ref<Runner::VfxPlayer> Vfx;
        Ref<Light> Sun;
    };
    explicit RaceController(Parts parts);
    ~RaceController() override;

    Core::MovementTuning Tuning;
    float LaneSpacing = 1.2f;
    std::uint32_t RaceSeed = 2026; // of cups and the guided race

    void Created() override;
    void FixedStep() override;
    void Frame() override;
    void Destroyed() override;

    // ---- The race
    [[nodiscard]] const Core::RaceSim* Race() const { return _race.get(); } // null when the scene could build none
    [[nodiscard]] const Core::RunnerSim* PlayerSim() const;
    [[nodiscard]] const Track::LevelDefinition* Level() const { return _level; } // null outside the story
    [[nodiscard]] const Track::BiomeProfilePtr& Biome() const { return _biome; }
    [[nodiscard]] const std::vector<Core::Element>& Elements() const { return _elements; }
    [[nodiscard]] Core::Element IntroSpeaker() const { return _introSpeaker; }
    [[nodiscard]] std::string_view IntroLesson() const { return _introLesson; } // Turkish; may be empty
    [[nodiscard]] std::string IntroLine() const { return _level ? _level->IntroLine() : std::string(); }
    [[nodiscard]] std::int32_t RivalIndex() const { return _rivalIndex; } // entrant; -1 = none
    [[nodiscard]] const std::string& LevelTitle() const { return _levelTitle; }
    [[nodiscard]] const std::string& LevelSubtitle() const { return _levelSubtitle; }
    [[nodiscard]] RaceOpening* Opening() const { return _opening.get(); }
    [[nodiscard]] bool IsReplay() const { return _isReplay; }
    [[nodiscard]] bool IsCup() const { return _isCup; }
    [[nodiscard]] bool Tutorial() const { return _tutorial; }
    [[nodiscard]] bool Online() const { return _net != nullptr; }
    [[nodiscard]] std::int32_t BridgeCollapseCount() const { return _bridgeCollapseCount; }
    void ApplyTuning(const Core::MovementTuning& tuning);

    // ---- Who learns
    [[nodiscard]] Demonstration* Demo() const { return _demo; } // null in other modes
    [[nodiscard]] CampLesson* Camp() const { return _camp; }
    [[nodiscard]] Core::Lessons::CoachPrompt Prompt() const { return _mode->Prompt(); }
    [[nodiscard]] float SlowScale() const { return _mode->SlowScale(); }
    [[nodiscard]] const Core::Lessons::LessonDirector* Lessons() const { return _mode->Lessons(); } // null without one
    [[nodiscard]] bool Teaching() const { return _tutorial || _camp; } // controls and words come as they are learned

    // ---- Its confirmed state, for whatever must happen only once
    [[nodiscard]] std::int32_t PlayerIndex() const override { return _playerIndex; }
    [[nodiscard]] const Core::RunnerState& ConfirmedRunner(std::int32_t runner) const override;
    [[nodiscard]] std::int32_t ConfirmedTick() const override;
    [[nodiscard]] float ConfirmedLagSeconds() const override;
    [[nodiscard]] std::int32_t ConfirmedRankOf(std::int32_t runner) const;
    [[nodiscard]] bool FinishConfirmed() const { return !_predict || _predict->FinishedConfirmed(); }

    // ---- Online
    [[nodiscard]] Core::Net::LinkPhase NetPhase() const;
    [[nodiscard]] float CatchUpProgress() const { return _catchUpProgress; } // 0..1
    [[nodiscard]] bool CatchingUp() const;
    [[nodiscard]] bool LocalBotDriving() const;
    [[nodiscard]] bool HapticsMuted() const { return _isReplay || LocalBotDriving() || CatchingUp(); }
    [[nodiscard]] std::int32_t LocalInputDelayTicks() const;

    // ---- Runners and their names
    [[nodiscard]] const std::vector<Runner::RunnerView*>& Views() const { return _views; }
    [[nodiscard]] Runner::RunnerView* PlayerView() const;
    [[nodiscard]] Services::ElementTheme ThemeOf(std::int32_t entrant) const;
    [[nodiscard]] Services::ElementTheme PlayerTheme() const { return ThemeOf(_playerIndex); }
    [[nodiscard]] std::string NameFor(std::int32_t entrant) const;      // of the character
    [[nodiscard]] std::string HumanNameFor(std::int32_t entrant) const; // of the player
    [[nodiscard]] std::string TagNameFor(std::int32_t entrant) const;
    [[nodiscard]] std::string ShortNameFor(std::int32_t entrant) const;
    [[nodiscard]] bool IsBot(std::int32_t entrant) const; // and shown as one
    [[nodiscard]] const Services::GameSession::RunnerLook* LookOf(std::int32_t entrant) const;
    [[nodiscard]] static std::string WorldName(std::int32_t world);

    // ---- Pausing and leaving
    void SetPaused(bool paused); // offline only
    void Restart();
    void ExitRace();
    void LeaveOnline();
    void SkipGuide(); // only while it is owed
    [[nodiscard]] bool Paused() const { return _paused; }
    [[nodiscard]] bool MenuAvailable() const { return _race && !_resultsSent && !_left; }
    [[nodiscard]] bool PlayerFinished() const;
    [[nodiscard]] bool GuideOwed() const; // the guided race runs, and leaving it is the end of the guide
    [[nodiscard]] Core::Modes::RaceKind Kind() const;
    float HudTopInset = 0; // of the screen's height, told by the HUD

    // ---- Development
    bool DebugMenuDue = false; // the HUD opens the pause menu and clears it
    [[nodiscard]] bool DebugPilot() const;
    [[nodiscard]] bool DebugCameraProbe() const;
    [[nodiscard]] bool DebugShots() const { return DebugCameraProbe() && _session.DebugShots; }
    [[nodiscard]] bool DebugShakeOff() const { return DebugCameraProbe() && _session.DebugShakeOff; }
    [[nodiscard]] bool DebugStrip() const;
    [[nodiscard]] bool DebugAtmosphere() const;

private:
    class CoachPilot;
    class CourseRace;
    using Session = Services::GameSession;
    struct Place // the level that is raced, and where
    {
        Core::LevelRef Ref;
        const Track::LevelDefinition* Level = nullptr;
        const Track::WorldDefinition* World = nullptr;
        std::shared_ptr<const Track::TrackDefinition> Course;
    };

    // ---- Set-up: RaceController.cpp
    [[nodiscard]] bool PartsComplete() const;
    void FindMode();
    [[nodiscard]] std::shared_ptr<Core::IRunnerInput> PlayerInput() const;
    void ShowCourse(const std::shared_ptr<const Core::TrackProfile>& track);
    void ChooseSeed();
    void BuildRace(Core::LevelRef ref);
    [[nodiscard]] Place PlaceOf(Core::LevelRef ref) const;
    void SetTitles(const Place& place);
    [[nodiscard]] std::shared_ptr<const Core::TrackProfile> BuildProfile(const Place& place);
    void ApplyLook(const Place& place, Track::BiomeProfilePtr own = {}); // a look that no level has
    [[nodiscard]] std::shared_ptr<Core::IRunnerInput> ChooseLocalSource();
    [[nodiscard]] std::vector<Core::RaceEntrant> OfflineEntrants(const Place& place,
                                                                 const std::shared_ptr<const Core::TrackProfile>& track,
                                                                 std::shared_ptr<Core::IRunnerInput> local);
    [[nodiscard]] std::vector<Core::RaceEntrant> OnlineEntrants(const std::shared_ptr<const Core::TrackProfile>& track);
    void SetRules(const Place& place, const Core::TrackProfile& track);

    // ---- Steps: RaceController.Loop.cpp and .Online.cpp
    [[nodiscard]] std::int32_t StepOnline();
    [[nodiscard]] std::int32_t StepPredicted();
    void CreateStepper();
    void AdjustLeadFloor();
    void ReportDiagnostics();
    void ReportChecksum();
    void PassOnCorrections();
    void FastForward();
    void UpdateCatchUp();
    void HandleLoss();
    void StepRace();
    void FrameRace();
    void SyncViews(std::int32_t steps);
    void JumpViews(); // to where the race is now, without blending

    // ---- Looks: RaceController.Looks.cpp
    void BuildRunner(std::int32_t entrant);
    void BuildViews(const std::shared_ptr<const Core::TrackProfile>& track);
    void RecordLooks();

    // ---- The end: RaceController.End.cpp
    void EndRace();
    void RecordOutcome(std::int32_t rank, std::int32_t finishTick); // -1: not finished
    void MarkTutorialDone(bool finished);
    void Unpause();
    void RestartRace();
    void QuitRace();
    void LeaveFor(Core::GameScene scene);
    static void Load(Core::GameScene scene, std::string title = {});
    Task<> LoadResultsIn(double seconds); // of real time

    // ---- What the race pays: RaceController.Reward.cpp
    void BookRace();
    [[nodiscard]] Core::Meta::RaceSummary Summarise() const;
    void SummariseOnline(Core::Meta::RaceSummary& summary) const;

    // ---- RaceController.Report.cpp
    void ReportOnline() const;
    [[nodiscard]] std::string DescribeOnline(std::int32_t humans) const;
    [[nodiscard]] bool BotFinished(std::int32_t entrant) const; // crossed the line while a bot drove it

    // ---- RaceController.Debug.cpp
    void RunOnlineSwitches();
    void StartJudderProbe();
    void CaptureStrip();
    void CaptureStripFork(float x);
    void TakeStripPicture(std::string tag, bool isLast);

    Parts _parts;
    Session& _session;
    Services::Net::NetService* _net = nullptr; // online

    std::unique_ptr<RaceMode> _mode;
    Demonstration* _demo = nullptr; // the mode, if it's one
    CampLesson* _camp = nullptr;

    // An ordinary race
    const Track::LevelDefinition* _level = nullptr;
    Track::BiomeProfilePtr _biome;
    bool _isCup = false;
    bool _isReplay = false;
    bool _tutorial = false;
    std::string _levelTitle;
    std::string _levelSubtitle;
    std::string_view _introLesson;
    std::string _trackPlace;
    Core::Element _introSpeaker = Core::Element::Water;
    std::int32_t _rivalIndex = -1;

    // The race
    std::shared_ptr<Core::RaceSim> _race; // a lesson has one of its own
    std::int32_t _playerIndex = 0;
    std::vector<Core::Element> _elements; // by entrant, as what follows
    std::vector<float> _speedMultipliers;
    std::vector<Runner::RunnerView*> _views;
    std::vector<Session::RunnerLook> _looks;
    std::vector<std::int32_t> _bestCombos;
    std::shared_ptr<Core::InputRecorder> _recorder;
    std::unique_ptr<RaceOpening> _opening;
    std::vector<bool> _bridgeSeen; // by bridge
    std::int32_t _bridgeCollapseCount = 0;
    bool _resultsSent = false;
    bool _booked = false;
    bool _left = false;
    bool _paused = false;
    WaitOwner _waits;

    // Online
    std::unique_ptr<Core::Net::PredictiveStepper> _predict;
    std::shared_ptr<Core::IRunnerInput> _localOnline;
    Core::RunnerInputFrame _pendingLocal; // since the last tick that was stepped
    std::vector<std::string> _onlineNames;
    bool _hiddenBots = false;
    Core::Net::SmoothnessStats _smooth;
    std::int32_t _delayFloor = -1; // ticks
    std::int32_t _lastDiagTick = -1;
    std::int32_t _lastConfirmedReport = 0;
    std::int32_t _fastForwardFrom = -1;
    std::int32_t _fastForwarded = 0;
    float _catchUpProgress = 1;
    bool _begunLogged = false;
    bool _serverLostLogged = false;
    bool _serverDesyncLogged = false;
    bool _fastForwardLogged = false;
    bool _goneHandled = false;

    JudderProbe* _judder = nullptr; // on an object below this one

    // The strip of pictures
    float _stripNext = 0;       // metres
    double _stripFinishAt = -1; // real time
    std::size_t _stripFork = 0;
    bool _stripForkDecided = false;
    bool _stripDone = false;
};
}
