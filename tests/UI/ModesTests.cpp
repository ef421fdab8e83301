#include <memory>

#include <gtest/gtest.h>

#include "Core/Meta/Save/MetaState.h"
#include "Services/Backend/LocalCups.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "SheetFixture.h"
#include "UI/Modes/CupSheet.h"

namespace Tornik::UI
{
using CupSheetTest = SheetTest;

TEST_F(CupSheetTest, TellsWhenItsRankingCannotBeRead)
{
    Services::ServiceLocator::Register<Services::Backend::ICupService>(
        std::make_shared<Services::Backend::LocalCupService>()); // which never knows one
    auto& state = Services::SaveService::State();
    state.RacesPlayed = 100;
    state.LeagueStarWeek = state.CupLive.Week = Services::MetaProgress::Week();
    state.LeagueStars = 30;
    state.CupLive.Group = 0;
    Context.Nav.Add<CupSheet>(Open()).Open();
    PlaceOf("Sıralama şu an okunamadı; biraz sonra yeniden dene.");
    Services::ServiceLocator::Clear();
}
}
