/*
 * Edits the state that SaveService hands out in place, and redraws home last, so that it is drawn
 * from the changed values.
 */
#include "Trials/Tours/TourPlayer.h"

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
void MakeTourPlayer(MenuContext& menu)
{
    using namespace Services;
    auto& state = SaveService::State();
    PlayerProfile::SetNick("Deniz");
    state.RacesPlayed = 40;
    state.FirstStepsClaimed = Core::Meta::FirstSteps::All;
    state.LeagueIntroSeen = true;
    // The index itself, not a flag: once SeasonIndex moves on, the two differ again.
    state.SeasonInfoSeen = state.SeasonIndex;
    Core::Meta::StoryGates::MarkIntroSeen(state, PlayerProgress::World());
    Core::Meta::ScreenCards::MarkAll(state);
    menu.Home->RefreshAll();
}
}
