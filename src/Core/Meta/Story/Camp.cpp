/*
 * Moves a player through the training camp on two saved fields: CampStep points at the next
 * station, CampLessons has a bit for each passed lesson. Pass sets the bit, moves the pointer and
 * pays; Finish closes the camp and fills in what was left out. The queries read these fields,
 * other flags and the race count to decide whether to offer the camp, its warm-up or the camp
 * anew.
 */
#include "Core/Meta/Story/Camp.h"

#include <algorithm>
#include <bit>

#include "Base/Dates.h"
#include "Base/Numbers.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::Camp
{
namespace
{
using Dates::DaySeconds;
constexpr std::int32_t RaceStep = static_cast<std::int32_t>(CampStep::Race);

std::int32_t Bit(CampStep step)
{
    return 1 << static_cast<std::int32_t>(step);
}

std::int64_t DaysSinceInstall(const MetaState& state, std::int64_t nowUnix)
{
    return SaturatingAdd(nowUnix, -state.InstallUnix) / DaySeconds;
}

CampStep Clamped(std::int32_t step, CampStep least)
{
    // The vault, 10, lies outside the clamped range and has to be let through first. Requests for
    // 8 or 9 end at Mixed.
    return step == static_cast<std::int32_t>(CampStep::Vault)
               ? CampStep::Vault
               : static_cast<CampStep>(std::clamp(step, static_cast<std::int32_t>(least), Steps));
}
}

CampStep RequestStep(std::int32_t step)
{
    return Clamped(step, CampStep::Intro);
}
CampStep LessonStep(std::int32_t step)
{
    return Clamped(step, CampStep::Jump);
}

bool Owed(const MetaState& state, bool isOn)
{
    return isOn && !state.CampDone && !state.TutorialDone && state.RacesPlayed <= 0;
}
CampStep Next(const MetaState& state)
{
    return static_cast<CampStep>(std::clamp(state.CampStep, 0, RaceStep));
}
bool Started(const MetaState& state)
{
    return state.CampStep > 0;
}
bool LessonDone(const MetaState& state, CampStep step)
{
    return IsLesson(step) && (state.CampLessons & Bit(step)) != 0;
}
std::int32_t LessonsDone(const MetaState& state)
{
    return std::popcount(static_cast<std::uint32_t>(state.CampLessons & LessonMask));
}
bool AllLessons(const MetaState& state)
{
    return (state.CampLessons & LessonMask) == LessonMask;
}

bool WarmupDue(const MetaState& state, std::int64_t nowUnix)
{
    if (!state.CampDone || state.InstallUnix <= 0)
        return false;
    const std::int64_t days = DaysSinceInstall(state, nowUnix);
    // WarmupDay holds the day plus one, as MarkWarmup writes it: a warm-up on day 1 stores 2,
    // which blocks that day, while day 2 compares with 3.
    return days >= WarmupDayMin && days <= WarmupDayMax && state.WarmupDay != days + 1;
}

bool MasteryHigh(const MetaState& state)
{
    return PlayerMastery::Moves(state, MoveKind::Jump) > 19 && PlayerMastery::Moves(state, MoveKind::Slide) > 7 &&
           PlayerMastery::Moves(state, MoveKind::Slam) > 4;
}

bool ReintroDue(const MetaState& state, bool isOn)
{
    // The bracket negates the last three conditions of Owed, so no state is owed the camp and due
    // for the reintroduction at once.
    return isOn && !state.CampV2Seen && (state.CampDone || state.TutorialDone || state.RacesPlayed > 0);
}
bool ReintroNow(const MetaState& state, bool isOn, bool homeFirst, bool launchMenu, bool busy)
{
    return homeFirst && launchMenu && !busy && ReintroDue(state, isOn);
}
bool ReintroBusy(const ReintroWorld& world)
{
    return world.Rejoin || world.Online || world.Invite || world.Lobby || world.Sheet || world.NoSession ||
           world.CloudQuestion || world.Loading || world.OtherTour;
}
bool ReintroFinish(CampStep passed, const MetaState& state)
{
    return passed == CampStep::Mixed && AllLessons(state);
}

std::int32_t Pass(MetaState& state, CampStep step, Wallet& wallet)
{
    // Has to be read before the bit is set, or no lesson would ever pay.
    const bool isNew = IsLesson(step) && !LessonDone(state, step);
    if (IsLesson(step))
        state.CampLessons |= Bit(step);
    if (step == CampStep::Vault)
        return 0;
    if (static_cast<std::int32_t>(step) == state.CampStep)
        ++state.CampStep;
    // Skips lessons taken out of order: with lesson 3 passed already, passing 2 moves the pointer
    // to 3 and on to 4. Intro is no lesson, so a pointer at 0 waits for Intro itself.
    while (state.CampStep < RaceStep && LessonDone(state, static_cast<CampStep>(std::max(0, state.CampStep))))
        ++state.CampStep;
    if (!isNew)
        return 0;
    wallet.AddCoins(CoinsPerStep);
    return CoinsPerStep;
}

bool Finish(MetaState& state)
{
    if (state.CampDone)
        return false;
    state.CampDone = true;
    // Marks the remaining lessons without paying; Pass then finds them done and gives no coins for
    // them.
    state.CampLessons |= LessonMask;
    state.CampStep = std::max(state.CampStep, RaceStep);
    ProfileBadges::Grant(state, ProfileBadges::CampBadge());
    for (const ItemKind item : TaughtItems)
        ItemAlbum::RecordRaceUse(state, item);
    return true;
}

void MarkWarmup(MetaState& state, std::int64_t nowUnix)
{
    if (state.InstallUnix > 0)
        state.WarmupDay = Saturate<std::int32_t>(DaysSinceInstall(state, nowUnix) + 1);
}
void MarkSeen(MetaState& state)
{
    state.CampV2Seen = true;
}

bool Skip(MetaState& state)
{
    const bool first = !state.TutorialDone;
    state.TutorialDone = true;
    state.GuideSkipped = true;
    // TutorialDone alone would make ReintroDue true, and the camp just skipped would be offered
    // again.
    state.CampV2Seen = true;
    return first;
}
void SkipGuide(MetaState& state, bool reintro)
{
    if (reintro)
        MarkSeen(state);
    else
        Skip(state);
}
std::string SkipChoiceId(bool inCamp, bool reintro, std::int32_t step)
{
    if (!inCamp)
        return "skip-guided";
    return reintro ? "skip-reintro" : "skip-camp" + std::to_string(step);
}

std::int32_t LessonsFromPointer(const MetaState& state)
{
    const std::int32_t next = state.CampDone ? Steps + 1 : std::clamp(state.CampStep, 0, Steps + 1);
    // A pointer of 3 gives 7 & 254 = 6, the bits of lessons 1 and 2; a finished camp gives 255 &
    // 254, all seven.
    return ((1 << next) - 1) & LessonMask;
}
}
