#include "Trials/Previews/ModesTrial.h"

#include <algorithm>
#include <memory>

#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Save/MetaState.h"
#include "Services/AutoTest.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/IEliteService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/CupEndSheet.h"
#include "UI/Modes/CupSheet.h"
#include "UI/Modes/EliteSheet.h"
#include "UI/Modes/LeagueSheet.h"
#include "UI/Modes/ModesParts.h"
#include "UI/Modes/PlaySheet.h"
#include "UI/Modes/SeasonEndSheet.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Meta::CupLiveState;

namespace
{
constexpr std::int32_t Group = 30;

// Somebody who has raced for a while.
void MakePlayer()
{
    auto& state = SaveService::State();
    state.RacesPlayed = 40;
    state.Rating = 1480;
    state.SeasonBestLeague = 2;
    state.LeagueIntroSeen = true;
    state.Crowns = 1240;
    state.LeagueStarWeek = MetaProgress::Week();
    state.LeagueStars = 17;
    state.LeagueStarClaimed = 1;
    state.LeagueRecent.clear();
    for (const auto& [change, place] : {std::pair{20, 1}, {-4, 3}, {8, 2}, {-12, 4}, {20, 1}})
        Core::Meta::LeagueHistory::Push(state, change, place, 0);
    CupLiveState& cup = state.CupLive;
    cup.Week = MetaProgress::Week();
    cup.League = 2;
    cup.Group = 0;
    cup.Used = 4;
    cup.Points = 28;
    cup.Rank = 7;
    cup.Size = Group;
    cup.TrackWorld = 2;
    cup.TrackLevel = 4;
    cup.Item = "Beanie_Red~cini";
    state.CupResultSeenWeek = cup.Week - 3;
    cup.Past = {
        {.Week = cup.Week - 1, .League = 1, .Rank = 2, .Size = Group, .Band = 3, .Crowns = 120, .Item = "Cap_Red~cam"}};
}

class Answers final : public Backend::ICupService, public Backend::IEliteService
{
public:
    void Join(std::int32_t, std::int32_t, std::function<void(std::int32_t)> done) override { done(-1); }
    void Submit(std::int32_t, std::int32_t, std::int32_t, std::string, std::int32_t, std::int32_t,
                std::function<void(bool)> done) override
    {
        done(false);
    }
    void Board(std::int32_t, std::int32_t, std::int32_t, std::function<void(Rows)> done) override { done({}); }
    void Live(std::function<void(std::optional<Core::Meta::CupLiveView>)> done) override
    {
        Core::Meta::CupLiveView view;
        view.State = SaveService::State().CupLive;
        for (std::int32_t rank = 1; rank <= Group; ++rank)
            view.Rows.push_back({.Id = rank == view.State.Rank ? ModesParts::AccountId() : std::to_string(rank),
                                 .Name = rank == 5 ? "WWWWWWWWWW" : "Yarışçı" + std::to_string(rank),
                                 .Element = rank % 10,
                                 .Points = std::max(70 - 6 * rank, 0),
                                 .Races = 10,
                                 .Rank = rank});
        done(std::move(view));
    }

    void Publish(std::int32_t, std::string, std::int32_t, std::int32_t, std::function<void(bool)> done) override
    {
        done(false);
    }
    void Remove(std::int32_t, std::function<void(bool)> done) override { done(false); }
    void Top(std::int32_t, std::function<void(List)> done) override
    {
        std::vector<Core::Meta::EliteEntry> list;
        for (std::int32_t i = 0; i < 100; ++i)
            list.push_back({i == 40 ? ModesParts::AccountId() : std::to_string(i),
                            i == 42 ? "WWWWWWWWWW" : "Elit" + std::to_string(i + 1), i % 10, 5200 - 17 * i});
        done(std::move(list));
    }
};

void EndSeason()
{
    auto& state = SaveService::State();
    state.NoticeSeason = 1;
    state.NoticeBest = 3;
    state.NoticeLeague = 2;
    state.PassRecapSeason = 1;
    state.PassRecapTier = 27;
    state.PassRecapRewards = 3;
    state.PassRecapCoins = 312;
    state.PassRecapGems = 10;
    state.PassRecapItems = {"Goggles_Ski"};
}

bool Show(MenuContext& context, const std::string& command)
{
    const auto has = [&command](std::string_view word) { return AutoTest::HasWord(command, word); };
    const auto answers = std::make_shared<Answers>();
    ServiceLocator::Register<Backend::ICupService>(answers);
    ServiceLocator::Register<Backend::IEliteService>(answers);
    MakePlayer();
    auto& state = SaveService::State();
    if (has("new"))
        state.RacesPlayed = 1;
    if (has("top"))
        state.Rating = 2640;
    if (has("modes"))
        context.Nav.Get<PlaySheet>()->Open();
    else if (has("leagues"))
        context.Nav.Get<LeagueSheet>()->Open(has("intro"));
    else if (has("cups"))
        context.Nav.Get<CupSheet>()->Open();
    else if (has("cupend"))
        context.Nav.Get<CupEndSheet>()->OpenIfPending({});
    else if (has("elite"))
        context.Nav.Get<EliteSheet>()->Open();
    else
    {
        EndSeason();
        context.Nav.Get<SeasonEndSheet>()->OpenIfPending({});
    }
    return true;
}
}

CommandList ModesTrial::Commands()
{
    return {
        {.Words = "modes [new]", .Does = "the ways to race", .Open = &Show},
        {.Words = "leagues [intro|top]", .Does = "the league", .Open = &Show},
        {.Words = "cups", .Does = "the weekly cup", .Open = &Show},
        {.Words = "cupend", .Does = "how the last cup went", .Open = &Show},
        {.Words = "elite", .Does = "the best hundred", .Open = &Show},
        {.Words = "season", .Does = "a season's end", .Open = &Show},
    };
}
}
