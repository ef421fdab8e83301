#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Core/GameScene.h"
#include "Core/Items/ItemKind.h"

namespace Tornik::Core::Meta
{
struct MetaState;
class Wallet;

// Stations of the training camp. The first seven lessons are taken in this order; the vault is an extra.
enum class CampStep : std::uint8_t
{
    Intro = 0,
    Jump = 1,
    Duck = 2,
    Slam = 3,
    Box = 4,
    Dodge = 5,
    Skill = 6,
    Mixed = 7,
    Race = 8, // behind all seven
    Done = 9,
    Vault = 10
};

// What keeps the camp from being offered anew, while any of it is so.
struct ReintroWorld
{
    bool Rejoin = false;
    bool Online = false;
    bool Invite = false;
    bool Lobby = false;
    bool Sheet = false;
    bool NoSession = false;
    bool CloudQuestion = false;
    bool Loading = false;
    bool OtherTour = false;
};

// The player's way through the training camp.
namespace Camp
{
constexpr std::int32_t Steps = 7;
constexpr std::int32_t LessonMask = 254; // bit n: lesson n, from 1 to 7
constexpr std::int32_t CoinsPerStep = 10;
constexpr std::int32_t WarmupDayMin = 1; // whole days after the install
constexpr std::int32_t WarmupDayMax = 2;
constexpr std::int32_t LapOfferMax = 4;
constexpr float RewindSeconds = 3;
inline constexpr std::array TaughtItems = {ItemKind::Boost,   ItemKind::Spring, ItemKind::Saw,
                                           ItemKind::Balloon, ItemKind::Trap,   ItemKind::Shield};

[[nodiscard]] constexpr bool IsCore(CampStep step)
{
    return step >= CampStep::Jump && step <= CampStep::Mixed;
}
[[nodiscard]] constexpr bool Pays(CampStep step)
{
    return IsCore(step);
}
[[nodiscard]] constexpr bool IsLesson(CampStep step)
{
    return IsCore(step) || step == CampStep::Vault;
}
[[nodiscard]] constexpr bool ShowsPressLine(CampStep step)
{
    return step == CampStep::Jump || step == CampStep::Duck;
}
// The step that the camp can run for a requested number.
[[nodiscard]] CampStep RequestStep(std::int32_t step);
[[nodiscard]] CampStep LessonStep(std::int32_t step);

// Who hasn't raced yet begins in the camp, as long as it is switched on.
[[nodiscard]] bool Owed(const MetaState& state, bool isOn);
[[nodiscard]] CampStep Next(const MetaState& state);
[[nodiscard]] bool Started(const MetaState& state);
[[nodiscard]] bool LessonDone(const MetaState& state, CampStep step);
[[nodiscard]] std::int32_t LessonsDone(const MetaState& state); // of the seven
[[nodiscard]] bool AllLessons(const MetaState& state);
[[nodiscard]] bool WarmupDue(const MetaState& state, std::int64_t nowUnix);
[[nodiscard]] bool MasteryHigh(const MetaState& state);

// The camp is offered once to whoever raced before it existed.
[[nodiscard]] bool ReintroDue(const MetaState& state, bool isOn);
[[nodiscard]] bool ReintroNow(const MetaState& state, bool isOn, bool homeFirst, bool launchMenu, bool busy);
[[nodiscard]] bool ReintroBusy(const ReintroWorld& world);
[[nodiscard]] constexpr bool ReintroLaunchEnds(GameScene leavingTo)
{
    return leavingTo != GameScene::MainMenu;
}
[[nodiscard]] bool ReintroFinish(CampStep passed, const MetaState& state);

// Records a passed step. Each of the seven pays once; returns the coins.
std::int32_t Pass(MetaState& state, CampStep step, Wallet& wallet);
bool Finish(MetaState& state); // false when it was finished before
void MarkWarmup(MetaState& state, std::int64_t nowUnix);
void MarkSeen(MetaState& state);

// The player wants to be guided no further. True the first time.
bool Skip(MetaState& state);
void SkipGuide(MetaState& state, bool reintro);
[[nodiscard]] std::string SkipChoiceId(bool inCamp, bool reintro, std::int32_t step); // for the analytics
// The lessons that must have been passed to get to the saved step, before each was kept for itself.
[[nodiscard]] std::int32_t LessonsFromPointer(const MetaState& state);
}
}
