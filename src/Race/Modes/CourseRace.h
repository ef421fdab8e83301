#pragma once

#include <memory>
#include <vector>

#include "Base/Event.h"
#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Race/InputRecording.h"
#include "Core/Race/RaceEntrant.h"
#include "Engine/Waits.h"
#include "Race/Modes/MoveWatch.h"
#include "Race/Modes/RaceMode.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// An ordinary race, of any kind: sets it up, steps it, online too, books what it pays and goes on to the results.
class CourseRace final : public RaceMode
{
public:
    CourseRace(RaceController& scene, Core::LevelRef level);

    void Build() override;
    void Step() override;
    void Frame() override;
    void Restart() override;
    void Exit() override;
    void LeaveOnline() override;
    void SkipGuide() override { MarkTutorialDone(false); }

    [[nodiscard]] bool IsOver() const override { return _isOver; }
    [[nodiscard]] bool GuideOwed() const override;
    [[nodiscard]] const Core::Lessons::LessonDirector* Lessons() const override;
    [[nodiscard]] Core::Lessons::CoachPrompt Prompt() const override;
    [[nodiscard]] float SlowScale() const override;

private:
    class CoachPilot;
    struct Place // the level that is raced, and where
    {
        Core::LevelRef Ref;
        const Track::LevelDefinition* Level = nullptr;
        const Track::WorldDefinition* World = nullptr;
        std::shared_ptr<const Track::TrackDefinition> Course;
    };

    // ---- Set-up
    void ChooseSeed();
    [[nodiscard]] Place PlaceOf(Core::LevelRef ref) const;
    void SetTitles(const Place& place);
    [[nodiscard]] std::shared_ptr<const Core::TrackProfile> BuildProfile(const Place& place);
    [[nodiscard]] std::shared_ptr<Core::IRunnerInput> ChooseLocalSource();
    [[nodiscard]] std::vector<Core::RaceEntrant> OfflineEntrants(const Place& place,
                                                                 const std::shared_ptr<const Core::TrackProfile>& track,
                                                                 std::shared_ptr<Core::IRunnerInput> local);
    [[nodiscard]] std::vector<Core::RaceEntrant> OnlineEntrants(const std::shared_ptr<const Core::TrackProfile>& track);
    void SetRules(const Place& place, const Core::TrackProfile& track, Core::ItemSystem& items);

    void RunOnline(); // in every frame
    void HandleLoss();

    // ---- The end: CourseRace.End.cpp
    [[nodiscard]] bool HasFinished() const; // the player, for sure
    [[nodiscard]] bool HasFinishedUnseen() const;
    [[nodiscard]] bool HasEnded() const;  // for sure
    void End(double finishSeconds = 1.5); // that the player sees of it at least
    void RecordOutcome();
    void RecordLooks();
    void MarkTutorialDone(bool finished);
    Task<> LoadResultsIn(double seconds); // of real time
    void HearOfOthers();
    [[nodiscard]] const Core::Net::RoomResult* ToldByRoom() const; // none before, and in other races

    // ---- What the player keeps of it: CourseRace.Reward.cpp
    void Book();
    void BookStars();
    void Pay();
    [[nodiscard]] std::int32_t RankOf(std::int32_t seat) const;
    [[nodiscard]] std::vector<std::int32_t> RanksOf(std::int32_t seats) const;
    [[nodiscard]] Core::Meta::RaceSummary Summarise() const;
    void SummariseOnline(Core::Meta::RaceSummary& summary) const;

    RaceController& _scene;
    RaceStage& _stage;
    const Services::RaceRequest& _request;
    const Core::LevelRef _level;
    Services::GameSession& _session;
    std::string _trackPlace;
    std::shared_ptr<Core::InputRecorder> _recorder;
    std::unique_ptr<MoveWatch> _watch; // where somebody plays
    bool _isOver = false;              // the results are on their way
    bool _isBooked = false;
    Subscription _leaving; // the program, which may end there
    WaitOwner _waits;
};
}
