#include "Trials/Previews/ModesTrial.h"

#include <algorithm>
#include <memory>

#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Wallet/Vault.h"
#include "Kit/Texts/WheelText.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/IEliteService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SamplePlayer.h"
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
using Core::Meta::MetaState;

namespace
{
constexpr std::int32_t Group = 30;
constexpr std::int32_t OwnRank = 7;
constexpr std::int32_t OwnElitePlace = 41;
constexpr std::int32_t WideRank = OwnRank - 1; // whose name is the widest: the player is only called "you"
constexpr std::int32_t WideElitePlace = OwnElitePlace - 1;

// The cup that the player races in this week.
CupLiveState ThisWeek(bool isSpecial)
{
    const std::int32_t week = MetaProgress::Week();
    const Core::LevelRef track = Core::Meta::LiveCup::TrackFor(week);
    CupLiveState cup;
    cup.Week = week;
    cup.League = 2;
    cup.Group = 0;
    cup.Used = 4;
    cup.Stars = 9;
    cup.Points = 28;
    cup.Races = 4;
    cup.Rank = OwnRank;
    cup.Size = Group;
    cup.TrackWorld = track.WorldIndex;
    cup.TrackLevel = track.LevelIndex;
    cup.Item = Core::Meta::Vault::CupItems.front();
    if (isSpecial)
    {
        cup.Special = true;
        cup.NameTr = "Kız Kulesi Kış Festivali";
        cup.NameEn = "Maiden Tower Winter Cup";
        cup.Theme = "yildiz";
    }
    return cup;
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
            view.Rows.push_back(
                {.Id = rank == OwnRank ? ModesParts::AccountId() : std::to_string(rank),
                 .Name = rank == WideRank ? std::string(WidestNick) : Sample("Yarışçı", "Racer") + std::to_string(rank),
                 .Element = (rank - 1) % 10,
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
        for (std::int32_t place = 1; place <= 100; ++place)
        {
            const bool isMe = place == OwnElitePlace;
            list.push_back(
                {isMe ? ModesParts::AccountId() : std::to_string(place),
                 place == WideElitePlace ? std::string(WidestNick) : Sample("Elit", "Elite") + std::to_string(place),
                 (place - 1) % 10, 5217 - 17 * place});
        }
        done(std::move(list));
    }
};

MetaState& Prepare(MenuContext& menu, const Words& words)
{
    const auto answers = std::make_shared<Answers>();
    ServiceLocator::Register<Backend::ICupService>(answers);
    ServiceLocator::Register<Backend::IEliteService>(answers);
    MetaState& state = SamplePlayer(menu);
    state.CupLive = ThisWeek(words.Has("special"));
    return state;
}

// ---- What there is to see

void ShowModes(MenuContext& menu, const Words& words)
{
    if (MetaState& state = Prepare(menu, words); words.Has("new"))
        state.RacesPlayed = 1;
    menu.Nav.Get<PlaySheet>()->Open();
}

void ShowLeague(MenuContext& menu, const Words& words)
{
    if (MetaState& state = Prepare(menu, words); words.Has("top"))
        state.Rating = 2640;
    else if (words.Has("first"))
        state.Rating = Core::Net::Rating::Start;
    menu.Nav.Get<LeagueSheet>()->Open(words.Has("intro"));
}

void ShowCup(MenuContext& menu, const Words& words)
{
    Prepare(menu, words);
    menu.Nav.Get<CupSheet>()->Open();
}

void ShowCupEnd(MenuContext& menu, const Words& words)
{
    MetaState& state = Prepare(menu, words);
    const std::int32_t week = MetaProgress::Week() - 1;
    const std::int32_t rank = words.Has("band") ? 14 : 2;
    const std::int32_t band = Core::Meta::LiveCup::BandFor(rank, Group);
    state.CupResultSeenWeek = week - 1;
    state.CupLive.Past = {
        {.Week = week,
         .League = 1,
         .Rank = rank,
         .Size = Group,
         .Band = band,
         .Crowns = Core::Meta::LiveCup::CrownTable.at(static_cast<std::size_t>(band)),
         .Item = words.Has("band") ? std::string() : std::string(Core::Meta::Vault::CupItems.front())}};
    state.WheelSlices = WheelText::PreviewTables();
    state.Wheels = {{"wheel-cup", "cup", std::to_string(week), band, 1}};
    menu.Nav.Get<CupEndSheet>()->OpenIfPending();
}

void ShowElite(MenuContext& menu, const Words& words)
{
    Prepare(menu, words);
    menu.Nav.Get<EliteSheet>()->Open();
}

void ShowSeasonEnd(MenuContext& menu, const Words& words)
{
    MetaState& state = Prepare(menu, words);
    state.Rating = 1600;
    state.NoticeSeason = 1;
    state.NoticeBest = 3;
    state.NoticeLeague = 2;
    state.PassRecapSeason = 1;
    state.PassRecapTier = 27;
    state.PassRecapRewards = 3;
    state.PassRecapCoins = 312;
    state.PassRecapGems = 10;
    state.PassRecapItems = {"Goggles_Ski"};
    menu.Nav.Get<SeasonEndSheet>()->OpenIfPending();
}
}

CommandList ModesTrial::Commands()
{
    return {
        Shows("modes [new]", "the ways to race", ShowModes),
        Shows("leagues [intro|first|top]", "the league", ShowLeague),
        Shows("cups [special]", "the weekly cup", ShowCup),
        Shows("cupend [band]", "how the last cup went: on its podium, or in a band", ShowCupEnd),
        Shows("elite", "the best hundred", ShowElite),
        Shows("season", "a season's end", ShowSeasonEnd),
    };
}
}
