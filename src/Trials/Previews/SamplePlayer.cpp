/*
 * Replaces the saved state with an invented player and moves the clock to a day of the season.
 * Everything dated is worked out after the clock is set, and home is refreshed last.
 */
#include "Trials/Previews/SamplePlayer.h"

#include <utility>

#include "Base/Dates.h"
#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Trials/Previews/Preview.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Services::MetaProgress;
using Services::SaveService;

Core::Meta::MetaState& NewPlayer()
{
    auto& state = SaveService::State();
    Core::Meta::MetaState anew;
    anew.Nick = state.Nick;
    anew.Language = state.Language;
    anew.AccountId = state.AccountId;
    anew.AccountProvider = state.AccountProvider;
    // Assigned in place, so references to the state taken earlier now see the new player.
    return state = std::move(anew);
}

Core::Meta::MetaState& SamplePlayer(MenuContext& menu, std::int32_t seasonDay, std::int32_t season)
{
    const std::int64_t day = Core::Meta::SeasonPass::FirstDay(season, MetaProgress::Config()) + seasonDay - 1;
    // Back to the real time first, since NowMs would otherwise include an earlier preview's shift.
    // Then the clock goes to noon: season day 17 is the first day plus 16, and half a day.
    Dates::SetClockOff(0);
    Dates::SetClockOff(day * Dates::DayMs + Dates::DayMs / 2 - Dates::NowMs());
    auto& state = NewPlayer();
    state.RacesPlayed = 40;
    if (!Services::PlayerProfile::HasNick())
        Services::PlayerProfile::SetNick(Sample("Deniz", "Denny"));
    state.Veteran = true;
    state.FirstStepsClaimed = Core::Meta::FirstSteps::All;
    state.Coins = 2240;
    state.Gems = 35;
    state.Crowns = 75;
    Core::Meta::ScreenCards::MarkAll(state);
    MetaProgress::SyncLiveOps();
    Core::Meta::DailyLogin::Sync(state, MetaProgress::Today(), MetaProgress::Config());
    state.SeasonInfoSeen = state.SeasonIndex;
    state.Rating = 1480;
    state.SeasonBestLeague = 2;
    state.LeagueIntroSeen = true;
    state.LeagueStarWeek = MetaProgress::Week();
    state.LeagueStars = 17;
    state.LeagueStarClaimed = 1;
    for (const auto& [change, place] : {std::pair{20, 1}, {-4, 3}, {8, 2}, {-12, 4}, {20, 1}})
        Core::Meta::LeagueHistory::Push(state, change, place, 0);
    // Home may not be there yet. What the caller changes afterwards needs a refresh of its own.
    if (menu.Home)
        menu.Home->RefreshAll();
    return state;
}
}
