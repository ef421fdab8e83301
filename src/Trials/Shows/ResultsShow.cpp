#include "Trials/Shows/ResultsShow.h"

#include <algorithm>
#include <array>

#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Net/Rating.h"
#include "Services/AutoTest.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Results/ResultsRace.h"

namespace Tornik::UI::ResultsShow
{
using Core::Results::ResultsMode;
using Core::Results::ResultsPlan::IsTournament;
using Services::GameSession;

namespace
{
// Some are as long as names may be.
constexpr std::array<const char*, 8> Names = {"Yıldırım Can", "Ece",       "Gölgeli Cano", "Kahraman Ali",
                                              "Kıvılcım",     "Gökkuşağı", "Şimşekçi",     "Yosunlu Taş"};

void FillRows(GameSession& session, std::int32_t place, std::int32_t runners)
{
    std::vector<GameSession::ResultRow> rows;
    session.Last.Looks.assign(static_cast<std::size_t>(runners), {});
    for (std::int32_t i = 0; i < runners; ++i)
    {
        const bool isPlayer = i + 1 == place;
        const auto index = static_cast<std::size_t>(i);
        const auto element = static_cast<Core::Element>(i * 3 % 10);
        rows.push_back({.Name = Names[index],
                        .Rank = i + 1,
                        .IsPlayer = isPlayer,
                        .Finished = i < 7,
                        .FinishTime = 64.22f + 1.68f * static_cast<float>(i * i) / 2,
                        .BestCombo = i == 0 ? 5 : 2,
                        .HitsTaken = 1 + i,
                        .HitsDealt = i == 2 ? 4 : 1,
                        .Element = element,
                        .EntrantIndex = i});
        GameSession::RunnerLook& look = session.Last.Looks[index];
        look.Name = Names[index];
        look.Bot = i > 2 && !isPlayer;
        look.Local = isPlayer;
        look.Plain = !look.Bot && !isPlayer;
        look.Element = element;
    }
    session.DebugSetResults(std::move(rows));
}

std::shared_ptr<const Core::Modes::TournamentState> SeriesOf(const GameSession& session, std::vector<std::string>& ids,
                                                             bool isDone)
{
    constexpr std::array<std::int32_t, 3> worlds = {0, 2, 4};
    constexpr std::array<std::int32_t, 3> levels = {2, 5, 7};
    const auto series =
        std::make_shared<Core::Modes::TournamentState>(Core::Modes::TournamentPlan::Manual(worlds, levels));
    const auto& rows = session.LastResults();
    for (const GameSession::ResultRow& row : rows)
        ids.push_back(Format("id{0}", row.EntrantIndex));
    for (std::int32_t race = 0; race < (isDone ? 3 : 2); ++race)
    {
        std::vector<Core::Modes::RaceOutcome> outcomes;
        for (std::size_t i = 0; i < rows.size(); ++i) // the last one as it was, the others in another order
        {
            const bool isLast = race == (isDone ? 2 : 1);
            const auto rank = static_cast<std::int32_t>(isLast ? i : (i + 2) % rows.size()) + 1;
            outcomes.push_back({ids[i], Names[i], i > 2 && !rows[i].IsPlayer, rank, true, rows[i].FinishTime});
        }
        series->Record(outcomes);
    }
    return series;
}
}

bool Prepare(const std::string& command)
{
    if (!AutoTest::HasWord(command, "results"))
        return false;
    const auto words = [&](std::size_t index, std::int32_t otherwise)
    {
        const auto all = Text::Split(command.substr(command.find("results")), ' ');
        return index < all.size() ? Text::ParseInt(all[index]).value_or(otherwise) : otherwise;
    };
    const auto kind = static_cast<ResultsMode>(std::clamp(words(1, 0), 0, 9));
    const std::int32_t runners = std::clamp(words(3, 4), 1, 8);
    const std::int32_t place = std::clamp(words(2, 1), 1, runners);
    const std::int32_t worldIndex = std::clamp(words(4, 0), 0, 4);

    GameSession& session = GameSession::Current();
    Core::Meta::MetaState& state = Services::SaveService::State();
    session.SelectedLevel = {worldIndex, 2, kind != ResultsMode::Story};
    session.BeginRaceOutcome(kind == ResultsMode::Cup, kind == ResultsMode::Tutorial);
    FillRows(session, place, runners);
    const auto& world = *Track::StoryCatalog::OfTheGame().Worlds().at(static_cast<std::size_t>(worldIndex));
    session.Last.World = worldIndex;
    session.Last.Biome = world.Biome();
    session.Last.TrackTitle = L::T(world.Levels().at(1)->Title());
    session.Last.TrackPlace = L::T(world.DisplayName()) + " · " + L::F("{0}. seviye", 2);
    session.Last.Stars = std::max(1, 4 - place);
    session.Last.PreviousStars = 0;
    session.Last.UnlockedNext = true;
    state.SetStars(worldIndex, 2, session.Last.Stars);
    const bool isRated = kind == ResultsMode::League;
    session.RecordReward({.Rank = place, .Finished = true, .IsRated = isRated}, {.RankCoins = 25, .StarCoins = 60});
    state.Rating = 1500;
    session.Last.Progress = {.Has = true,
                             .Rated = isRated,
                             .LeagueDelta = place == 1 ? 20 : -4,
                             .RatingAfter = 1500,
                             .LeagueBefore = Core::Net::Rating::LeagueOf(1500) - (place == 2 ? 1 : 0),
                             .LeagueAfter = Core::Net::Rating::LeagueOf(1500),
                             .StarsGained = 3,
                             .StarsTotal = 12,
                             .StarsTarget = 20,
                             .PassGained = 5,
                             .PassTier = 3,
                             .DailyBonus = true,
                             .DailyUsed = 1,
                             .DailyTotal = 3,
                             .DailyPass = 2};
    state.CupLive.Rank = 4;
    state.CupLive.Size = 30;

    ResultsRace::Preview preview{.Kind = kind, .Series = {}, .LocalId = Format("id{0}", place - 1), .Ids = {}};
    if (AutoTest::HasWord(command, "clan"))
        preview.Clan = {"", "Gökkuşağı", "", "0102030410050100010101"};
    preview.AdsLeft = AutoTest::HasWord(command, "double") ? 3 : 0;
    if (IsTournament(kind) || kind == ResultsMode::Ceremony)
        preview.Series = SeriesOf(session, preview.Ids, kind != ResultsMode::TournamentRace);
    ResultsRace::Shown() = std::move(preview);
    return true;
}
}
