#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "Core/Items/ItemKind.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Meta/Shop/Look.h"
#include "Core/Meta/Wallet/RaceGains.h"
#include "Core/Modes/MatchConfig.h"
#include "Core/Race/Element.h"
#include "Core/Social/PlayerCard.h"
#include "Engine/Math/Vectors.h"
#include "Services/NextRace.h"

namespace Tornik::Core
{
class RaceSim;
}
namespace Tornik::Core::Net
{
struct RoomResult;
}
namespace Tornik::Track
{
struct BiomeProfile;
}

namespace Tornik::Services
{
// What one scene tells the next, since nothing else outlives a change of scenes. Menus leave a request for the race,
// which takes it when it starts; the race leaves its outcome for the results; they leave requests for the menus. It
// knows no rules. One for the whole run.
class GameSession
{
public:
    [[nodiscard]] static GameSession& Current();

    // ---- The next race
    Core::Modes::MatchConfig Match = Core::Modes::MatchConfig::Practice();
    Core::LevelRef SelectedLevel = Core::LevelRef::QuickRace();
    NextRace Next;
    [[nodiscard]] NextRace TakeNext() { return std::exchange(Next, {}); }
    void RequestCup(std::int32_t world, std::uint32_t seed, std::int32_t level);
    void RequestCamp(CampRequest lesson);
    bool OnlineRace = false;         // told by the race
    std::uint32_t RaceSeed = 0;      // of the last race, for its replay, as what follows
    std::uint32_t ElementSeed = 0;   // that gave the last race its characters
    std::int32_t ItemPoolRaces = -1; // races that the player's items are limited by; -1 = no limit
    float DodgeLessonX = -1;         // where the last race had its lesson, for its replay; -1 = none

    // Of an online race, by entrant.
    void SetOnlineRunners(std::vector<std::string> ids, std::vector<bool> bots);
    [[nodiscard]] const std::vector<std::string>& RunnerIds() const { return _runnerIds; }
    [[nodiscard]] const std::vector<bool>& RunnerBots() const { return _runnerBots; }

    // ---- From item demonstrations to the album
    bool ReturnToAlbumRequested = false;
    Core::ItemKind AlbumItem = Core::ItemKind::None;
    std::optional<Core::Element> AlbumRoom; // the album was opened in the room of that character …
    bool AlbumGuide = false;                // … or from the guide

    // ---- The training camp and its guide
    std::int32_t CampLessonsStarted = 0;
    bool AfterWarmup = false;
    bool ReturnToGuideRequested = false;
    std::int32_t GuideLesson = 0;
    bool HasOfferedCamp = false; // in this run, to who knows only the old one

    // ---- From the results to the menus
    bool RematchRequested = false;
    bool RematchCup = false;
    bool ReturnToRoomRequested = false;
    bool ReturnToMapRequested = false;
    std::optional<Core::Element> RoomRequested;           // to see that character
    std::optional<Core::Social::PlayerCard> FriendToCall; // into a room of the player's own

    // ---- The last race
    struct ResultRow
    {
        std::string Name;
        std::int32_t Rank = 0;
        bool IsPlayer = false;
        bool Finished = false;
        float FinishTime = 0; // seconds
        std::int32_t BestCombo = 0;
        std::int32_t ItemsUsed = 0;
        std::int32_t HitsTaken = 0;
        std::int32_t HitsDealt = 0;
        std::int32_t PerfectLandings = 0;
        std::int32_t AbilitiesUsed = 0;
        Core::Element Element = Core::Element::Water;
        std::int32_t EntrantIndex = 0;
    };
    struct RunnerLook
    {
        std::string Name;
        bool Bot = false;
        bool Local = false;
        Core::Element Element = Core::Element::Water;
        std::vector<std::string> Cosmetics;
        std::vector<Color> Tints;
        Core::Meta::CheerKind Cheer{};
        std::string AccountId;
        std::int32_t Rating = -1;
        bool Plain = false; // shown without cosmetics
    };
    struct Outcome
    {
        RaceRequest Asked;      // which it came from
        bool HasReward = false; // it counted; the two below are its own
        Core::Meta::RaceSummary Summary;
        Core::Meta::RaceGains Gains;
        std::int32_t Stars = -1; // of a story race
        std::int32_t PreviousStars = -1;
        bool UnlockedNext = false;
        bool Record = false;
        std::int32_t PreviousBestTicks = 0;
        std::int32_t TrophyWorld = -1;
        std::string TrophyFlyer;
        std::int32_t World = 0;
        std::shared_ptr<const Track::BiomeProfile> Biome;
        std::string TrackTitle;
        std::string TrackPlace;
        std::vector<std::int32_t> QuestsBefore; // the goals' progress before the rewards
        std::vector<RunnerLook> Looks;          // by entrant
    };

    // Everything about the race before goes, but its rows, and what its replay needs where that is asked for.
    void BeginRaceOutcome(const RaceRequest& asked);
    Outcome Last;
    void RecordRace(const Core::RaceSim& race, std::span<const std::int32_t> bestCombos,
                    std::span<const Core::Element> elements);
    void CorrectRace(const Core::Net::RoomResult& told); // by the room, where this device hasn't seen all of it
    void RecordReward(const Core::Meta::RaceSummary& summary, const Core::Meta::RaceGains& gains);
    void DebugSetResults(std::vector<ResultRow> rows) { _results = std::move(rows); }
    [[nodiscard]] const std::vector<ResultRow>& LastResults() const { return _results; } // the first one first
    [[nodiscard]] bool HasResults() const { return !_results.empty(); }
    [[nodiscard]] const Core::Meta::RaceSummary& LastSummary() const { return Last.Summary; }
    [[nodiscard]] const Core::Meta::RewardBreakdown& LastReward() const { return Last.Gains.Reward; }
    [[nodiscard]] const RunnerLook* LookOf(std::int32_t entrant) const; // null without one

    // ---- The player's own inputs, to see the race again
    void RecordPlayerInputs(std::span<const std::uint8_t> frames, std::int32_t finishTick);
    void RecordReplayOutcome(std::int32_t finishTick);
    [[nodiscard]] const std::vector<std::uint8_t>& PlayerRecording() const { return _recording; }
    [[nodiscard]] std::int32_t RecordedFinishTick() const { return _recordedFinishTick; }
    [[nodiscard]] bool HasRecording() const { return !_recording.empty() && _recordedFinishTick >= 0; }
    [[nodiscard]] bool LastRaceWasReplay() const { return _replayed; }
    [[nodiscard]] std::int32_t ReplayFinishTick() const { return _replayFinishTick; }
    [[nodiscard]] bool ReplayMatched() const { return _replayed && _replayFinishTick == _recordedFinishTick; }

    void Clear(); // the outcome and the recording

    // ---- Races that run by themselves, in development builds
    std::uint32_t DebugSeed = 0; // of offline races; 0 = each its own
    bool DebugPilot = false;     // a bot plays for the player
    bool DebugCoach = false;     // the coach does

private:
    std::vector<std::string> _runnerIds;
    std::vector<bool> _runnerBots;
    std::vector<ResultRow> _results;
    std::vector<std::uint8_t> _recording; // one packed frame per tick
    std::int32_t _recordedFinishTick = -1;
    bool _replayed = false;
    std::int32_t _replayFinishTick = -1;
};
}
