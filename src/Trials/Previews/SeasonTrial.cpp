/*
 * Makes up a season and opens its sheet. ShowPass takes the sample player on a middle or late day,
 * sets points, claimed tiers and bonus races, and lets DoGoals fill the weekly goals. All of it is
 * written before the sheet opens.
 */
#include "Trials/Previews/SeasonTrial.h"

#include <memory>

#include "Base/Dates.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Season/WeeklyGoals.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SampleAds.h"
#include "Trials/Previews/SamplePlayer.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Season/EventsSheet.h"

namespace Tornik::UI
{
using namespace Core::Meta;
using Services::MetaProgress;

namespace
{
constexpr std::int32_t Premium = 1; // the first season that has the track
constexpr std::int32_t Plain = 0;
constexpr std::int32_t MiddleDay = 17;
constexpr std::int32_t LastDays = 25;

// All of the weeks before, and some of this one's.
void DoGoals(MetaState& state, bool isFull)
{
    const auto goals = MetaProgress::Goals();
    const std::int32_t first = MetaProgress::GoalWeek() * WeeklyGoals::PerWeek; // of this week
    const auto set = [&](std::int32_t goal, std::int32_t progress, bool isTaken)
    {
        state.GoalProgress[static_cast<std::size_t>(goal)] = progress;
        // One bit for each goal: goal 5 is 32. It is cleared as well as set, so that a goal can be
        // opened again below.
        state.GoalClaimed = isTaken ? state.GoalClaimed | 1 << goal : state.GoalClaimed & ~(1 << goal);
    };
    const auto target = [&goals](std::int32_t goal) { return goals[static_cast<std::size_t>(goal)].Target; };
    // Earlier weeks are done and taken. Of this week all are, or just the first, while the second
    // is half done and the third at 1.
    for (std::int32_t goal = 0; goal < first + (isFull ? WeeklyGoals::PerWeek : 1); ++goal)
        set(goal, target(goal), true);
    if (isFull)
        return;
    set(first + 1, target(first + 1) / 2, false);
    set(first + 2, 1, false);
    // Two goals of the first week are opened again, one short of their target. In the first week
    // itself they would be this week's own.
    if (first > 0)
        for (const std::int32_t nearly : {0, 1})
            set(nearly, target(nearly) - 1, false);
}

void ShowPass(MenuContext& menu, const Words& words)
{
    const bool isFull = words.Has("full");
    const bool isLast = words.Has("last");
    auto& state = SamplePlayer(menu, isLast ? LastDays : MiddleDay, words.Has("plain") ? Plain : Premium);
    const auto& config = MetaProgress::Config();
    // "full" beats "last" here, while the day above follows "last" alone.
    const std::int32_t tiers = isFull ? SeasonPass::Tiers : isLast ? 12 : 25;
    const std::int32_t taken = isFull ? SeasonPass::Tiers : isLast ? 11 : 23;
    state.Rating = 1180;
    state.SeasonPoints = SeasonPass::TierPoints(config) * tiers + (isFull ? 150 : isLast ? 30 : 48);
    // One less than the bit of tier 24 is all the bits below it: 23 tiers taken of 25 reached, so
    // two wait.
    state.SeasonClaimed = SeasonPass::TierBit(taken + 1) - 1;
    if (words.Has("premium"))
    {
        // The track is owned like a cosmetic, under an id of the state's season.
        Cosmetics::Grant(state, SeasonPremium::EntitlementId(state.SeasonIndex));
        state.PremiumClaimed = SeasonPass::TierBit(21) - 1;
    }
    DoGoals(state, isFull);
    state.BonusDay = MetaProgress::Today();
    state.BonusRaces = isFull ? config.DailyBonusRaces : 2;
    state.BonusBank = isFull ? 0 : 3;
    if (words.Has("new"))
    {
        // Installed a day ago by the shifted clock, in seconds, while NowMs counts milliseconds.
        state.InstallUnix = (Dates::NowMs() - Dates::DayMs) / 1000;
        state.Veteran = false;
        for (int i = 0; i < 2; ++i)
            PlayerMastery::Record(state, MoveKind::Slam);
    }
    if (words.Has("swap"))
        Services::ServiceLocator::Register<Services::IAdsService>(std::make_shared<SampleAds>(1));
    menu.Nav.Get<EventsSheet>()->Open();
}
}

CommandList SeasonTrial::Commands()
{
    return {Shows("pass [last|full|plain|new|premium|swap]", "the season", ShowPass)};
}
}
