/*
 * Writes a race that nobody ran into the game session, as if it had just ended, so that the
 * results can be shown for it. Remember does the work: it begins an outcome, fills in runners and
 * scene, records inputs and reward, and leaves a ResultsRoom in the trial hook for whoever asks.
 * The order of Runners is the order of finishing, and their index ties together rows, looks, ids
 * and clans. Forget empties the hook, and IsShown tells whether it is filled.
 */
#include "Trials/Shows/MadeUpRace.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <span>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Modes/Tournament.h"
#include "Core/Track/Cycle.h"
#include "Runner/RunnerOutfit.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Services/TrialHook.h"
#include "Track/Story/StoryCatalog.h"
#include "Trials/Previews/SampleAds.h"
#include "UI/Results/ResultsRoom.h"
#include "UI/Results/SeriesMemory.h"

namespace Tornik::UI
{
using Core::Modes::LobbyMode;
using Core::Modes::RaceOutcome;
using Core::Modes::TournamentState;
using Core::Results::ResultsMode;
using namespace Services;
using Track::StoryCatalog;

namespace
{
constexpr std::uint32_t Wardrobe = 13; // in which everybody is dressed

// Gives "me", "bot:3" or "p3". The series, its entrants and the online runners all take their ids
// from here, so that they match.
std::string IdOf(const MadeUpRace::Runner& runner, std::size_t row)
{
    return runner.Me ? "me" : Format(runner.Bot ? "bot:{0}" : "p{0}", row);
}

// Everybody's row and look.
void FillRunners(const MadeUpRace& race, GameSession& session)
{
    std::vector<GameSession::ResultRow> rows;
    // The index is the place: the first runner gets rank 1 and entrant index 0. Rows and looks are
    // added in the same pass and so stay parallel.
    for (std::int32_t i = 0; i < std::ssize(race.Runners); ++i)
    {
        const MadeUpRace::Runner& runner = race.Runners[static_cast<std::size_t>(i)];
        rows.push_back({.Name = runner.Name,
                        .Rank = i + 1,
                        .IsPlayer = runner.Me,
                        .Finished = runner.Finished,
                        .FinishTime = runner.Time,
                        .BestCombo = 1,
                        .ItemsUsed = runner.Items,
                        .HitsTaken = runner.Taken,
                        .HitsDealt = runner.Hits,
                        .PerfectLandings = runner.Perfect,
                        .AbilitiesUsed = runner.Abilities,
                        .Element = runner.Element,
                        .EntrantIndex = i});
        // People are dressed by the same function as bots; index and Wardrobe are its whole input.
        const auto outfit = Runner::RunnerOutfit::OfBot(i, Wardrobe);
        GameSession::RunnerLook look;
        look.Name = runner.Name;
        look.Bot = runner.Bot;
        look.Local = runner.Me;
        look.Element = runner.Element;
        look.Cosmetics = outfit.Ids;
        look.Tints = outfit.Tints;
        look.Cheer = static_cast<Core::Meta::CheerKind>(i % 5);
        // Only in a league do the others get an account and a rating, which rises with the row:
        // 1600 for row 0, 2011 for row 3.
        if (race.Kind == ResultsMode::League && !runner.Me)
        {
            look.AccountId = Format("preview-{0}", i);
            look.Rating = 1600 + 137 * i;
        }
        session.Last.Looks.push_back(std::move(look));
    }
    session.DebugSetResults(std::move(rows));
}

void FillScene(const MadeUpRace& race, GameSession& session)
{
    const StoryCatalog& story = StoryCatalog::OfTheGame();
    const auto& world = *story.Worlds().at(static_cast<std::size_t>(race.Level.WorldIndex));
    const auto* const level = story.Get(race.Level);
    session.Last.World = race.Level.WorldIndex;
    // The catalog may have no such level, or the level no biome of its own; then the world's biome
    // is taken, and for a missing level the world's name as the title too.
    session.Last.Biome = level && level->Biome() ? level->Biome() : world.Biome();
    session.Last.TrackTitle = L::T(level ? level->Title() : world.DisplayName());
    session.Last.TrackPlace = L::T(world.DisplayName());
    // What follows, from the number of the level to the record, belongs to story levels alone.
    if (!race.Level.IsStory())
        return;
    session.Last.TrackPlace += " · " + L::F("{0}. seviye", race.Level.LevelIndex);
    session.Last.Stars = race.Place() == 1 ? 3 : 2;
    // The first two places open the next level.
    session.Last.UnlockedNext = race.Place() < 3;
    session.Last.PreviousStars = 1;
    session.Last.Record = race.IsRecord;
    session.Last.PreviousBestTicks = 4400;
}

// With the races before this one and this one.
TournamentState SeriesOf(const MadeUpRace& race, const GameSession& session)
{
    // World and level of each race, side by side: a series of three has levels 3, 1 and 4 of world
    // 2. There are five of them, so SeriesRaces may be 5 at most.
    constexpr std::array<std::int32_t, 5> worlds = {2, 2, 2, 4, 4};
    constexpr std::array<std::int32_t, 5> levels = {3, 1, 4, 5, 6};
    const auto races = static_cast<std::size_t>(race.SeriesRaces);
    TournamentState series(
        Core::Modes::TournamentPlan::Manual(std::span(worlds).first(races), std::span(levels).first(races)));
    std::map<std::string, std::int32_t> entrants;
    for (std::size_t i = 0; i < race.Runners.size(); ++i)
        entrants[IdOf(race.Runners[i], i)] = static_cast<std::int32_t>(i);

    std::string now;
    // An order is a string with one digit for each place, which names a row in Runners. This race
    // is in the order of the rows already, so four runners give "0123".
    for (std::size_t i = 0; i < race.Runners.size(); ++i)
        now += static_cast<char>('0' + i);
    std::vector<std::string> orders = race.Earlier;
    orders.push_back(now);
    for (const std::string& order : orders)
    {
        std::vector<RaceOutcome> outcomes;
        // An earlier order such as "2013" says that row 2 won and row 0 came second. A shorter one
        // leaves runners out, and a longer one is cut off. Its digits must name rows that exist.
        for (std::size_t place = 0; place < std::min(order.size(), race.Runners.size()); ++place)
        {
            const auto row = static_cast<std::size_t>(order[place] - '0');
            const MadeUpRace::Runner& runner = race.Runners[row];
            // The last order is known by its address, not its text, since an earlier race may have
            // ended in the same order. In earlier races each place adds 0.4 s to the runner's time
            // of today: 70 s in third place become 70.8 s.
            const float later = &order == &orders.back() ? 0 : 0.4f * static_cast<float>(place);
            outcomes.push_back({.Id = IdOf(runner, row),
                                .Name = runner.Name,
                                .Bot = runner.Bot,
                                .Rank = static_cast<std::int32_t>(place) + 1,
                                .Finished = runner.Finished,
                                .Seconds = runner.Time + later});
        }
        series.Record(outcomes);
        // Reads the results of the session, so FillRunners must have run before.
        if (&order != &orders.back()) // the results tell it of the last one
            SeriesMemory::Record({}, series.Plan, series.PlayedRaces, outcomes, session.LastResults(), entrants);
    }
    return series;
}

// Kinds not named here, such as Cup and Tutorial, have no lobby and give an empty value.
std::optional<LobbyMode> LobbyOf(ResultsMode kind)
{
    switch (kind)
    {
    case ResultsMode::League:
        return LobbyMode::Public;
    case ResultsMode::LiveCup:
        return LobbyMode::Cup;
    case ResultsMode::Friendly:
    case ResultsMode::TournamentRace:
    case ResultsMode::TournamentFinal:
    case ResultsMode::Ceremony:
        return LobbyMode::Private;
    default:
        return {};
    }
}
}

// Counts from 1. Without a runner marked as Me the first one stands in, so Remember can use the
// result as an index as long as there is any runner.
std::int32_t MadeUpRace::Place() const
{
    const auto me = std::ranges::find_if(Runners, &Runner::Me);
    return me == Runners.end() ? 1 : static_cast<std::int32_t>(me - Runners.begin()) + 1;
}

void MadeUpRace::Remember() const
{
    GameSession& session = GameSession::Current();
    session.SelectedLevel = Level;
    RaceRequest asked{.IsGuided = Kind == ResultsMode::Tutorial};
    if (Kind == ResultsMode::Cup)
        asked.Cup.emplace();
    // Comes before the lines that write into session.Last, as they fill in the outcome that begins
    // here.
    session.BeginRaceOutcome(asked);
    FillRunners(*this, session);
    FillScene(*this, session);
    if (HasTrophy)
        session.Last.TrophyWorld = Level.WorldIndex;

    const Runner& me = Runners[static_cast<std::size_t>(Place() - 1)];
    // The inputs need one byte for each tick of the player's time, so the seconds are turned into
    // ticks first. The bytes are all zero.
    const std::int32_t ticks = RoundHalfEvenToInt(static_cast<double>(me.Time / Core::TickSeconds));
    session.RecordPlayerInputs(std::vector<std::uint8_t>(static_cast<std::size_t>(ticks)), ticks);
    Core::Meta::RaceSummary summary{.Rank = Place(),
                                    .Finished = me.Finished,
                                    .PerfectLandings = me.Perfect,
                                    .AbilitiesUsed = me.Abilities,
                                    .IsStory = Level.IsStory(),
                                    .Stars = Level.IsStory() ? 2 : 0};
    if (Progress.Rated)
    {
        summary.IsRated = true;
        summary.RatingDelta = Progress.LeagueDelta;
        summary.HumanRank = Place();
        summary.Humans = static_cast<std::int32_t>(Runners.size());
        summary.RatingNote = Progress.LeagueNote;
    }
    // Comes before RecordReward, which takes the summary changed here. The sample ads and the
    // answer about consent are not taken back by Forget.
    if (AdsLeft > 0)
    {
        summary.IsRated = true; // or nobody offers any
        summary.Rid = "made-up";
        ServiceLocator::Register<IAdsService>(std::make_shared<SampleAds>(AdsLeft));
        SaveService::State().AdConsentAnswer = 1;
    }
    session.RecordReward(summary, {.Reward = Reward, .Progress = Progress, .CupPoints = CupPoints});

    // One goal has come one nearer.
    static_cast<void>(MetaProgress::Goals());
    const auto& goals = SaveService::State().GoalProgress;
    session.Last.QuestsBefore.assign(goals.begin(), goals.end());
    // Lowers the state before the race and not the present one: a goal now at 3 counts as 2
    // before. One at 0 stays at 0 and shows no gain.
    if (!session.Last.QuestsBefore.empty())
        session.Last.QuestsBefore.front() = std::max(0, session.Last.QuestsBefore.front() - 1);

    ResultsRoom room{.Mode = LobbyOf(Kind), .LocalId = "me", .Clan = Clan, .ClanPoints = ClanPoints};
    // One badge for each runner, in their order. Bots get an empty one to keep the places, and
    // everybody else is in the player's clan.
    if (Clan)
        for (const Runner& runner : Runners)
            room.Clans.push_back(runner.Bot ? Core::Clan::ClanBadge{}
                                            : Core::Clan::ClanBadge{Clan->Cid, Clan->Tag, Clan->Flag});
    // Ids and bots are parallel to Runners, and the ids are the same as those recorded in the
    // series.
    if (SeriesRaces > 0)
    {
        room.Series = std::make_shared<TournamentState>(SeriesOf(*this, session));
        std::vector<std::string> ids;
        std::vector<bool> bots;
        for (std::size_t i = 0; i < Runners.size(); ++i)
        {
            ids.push_back(IdOf(Runners[i], i));
            bots.push_back(Runners[i].Bot);
        }
        session.SetOnlineRunners(std::move(ids), std::move(bots));
    }
    // The hook owns the room and hands out a copy, so it can be asked more than once. The series
    // is held by a shared pointer, so the copies have it in common.
    TrialHook<ResultsRoom>::Take = [room = std::move(room)](ResultsRoom& shown)
    {
        shown = room;
        return true;
    };
}

// Empties the hook and nothing else: what Remember wrote into the session stays.
void MadeUpRace::Forget()
{
    TrialHook<ResultsRoom>::Take = {};
}
bool MadeUpRace::IsShown()
{
    return static_cast<bool>(TrialHook<ResultsRoom>::Take);
}
}
