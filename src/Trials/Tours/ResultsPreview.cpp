/*
 * Puts together a made-up race for each scenario name, with fixed numbers so that pictures of the
 * results stay comparable. RaceOf takes the mode, level, runners and progress from four helpers,
 * which each match the name on their own, then adds what depends on the finished race, such as its
 * coins. A new scenario therefore has to be considered in each helper, or it silently gets that
 * helper's default. The league's rules, the week and the player's name come from the running game,
 * so these must be ready before RaceOf is called.
 */
#include "Trials/Tours/ResultsPreview.h"

#include "Core/Clan/ClanFlag.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Season/WeeklyStars.h"
#include "Core/Net/Rating.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"

namespace Tornik::UI::ResultsPreview
{
using Core::Element;
using Core::LevelRef;
using Core::Meta::RaceProgress;
using Core::Results::ResultsMode;
using Services::MetaProgress;
using Runner = MadeUpRace::Runner;
namespace WeeklyStars = Core::Meta::WeeklyStars;

namespace
{
// Players who race in several of them, under the same names.
constexpr const char *Ada = "Ada", *Bulut = "Bulut", *Ceren = "Ceren", *Defne = "Defne", *Efe = "Efe",
                     *Feride = "Feride", *Gizem = "Gizem", *Hakan = "Hakan", *Jale = "Jale", *Kerem = "Kerem";

// Completes a runner of whom only the numbers are given: name, element and the Me mark are
// overwritten here. The name is the saved nick, so one has to be set before the race is made.
Runner Me(Runner runner)
{
    runner.Name = Services::PlayerProfile::Nick();
    runner.Element = Element::Ice;
    runner.Me = true;
    return runner;
}

// Each list is in order of rising time, so where Me stands in it is also the player's place: fifth
// in "eight", second in "story", first in "win". Keep the times rising when changing one. Names
// without a branch of their own, such as "tour" and "league-double", get the four at the end.
std::vector<Runner> Runners(std::string_view scenario)
{
    if (scenario == "eight")
        return {{.Name = Ada, .Element = Element::Water, .Time = 58.65f, .Items = 12},
                {.Name = Bulut, .Element = Element::Shadow, .Time = 59.4f, .Hits = 6},
                {.Name = "Kıvıl", .Element = Element::Fire, .Bot = true, .Time = 60.12f, .Perfect = 5},
                {.Name = "Mantu", .Element = Element::Poison, .Bot = true, .Time = 61.05f},
                Me({.Time = 62.43f, .Abilities = 7}),
                {.Name = "Zıp", .Element = Element::Lightning, .Bot = true, .Time = 63.9f},
                {.Name = "Tosbi", .Element = Element::Stone, .Bot = true, .Time = 65.31f},
                {.Name = "Fırtı", .Element = Element::Wind, .Bot = true, .Time = 67.02f}};
    if (scenario == "story")
        return {{.Name = "Pipo", .Element = Element::Water, .Bot = true, .Time = 71.1f},
                Me({.Time = 72.35f, .Perfect = 4, .Taken = 0}),
                {.Name = "Kıvıl", .Element = Element::Fire, .Bot = true, .Time = 74.8f, .Hits = 3},
                {.Name = "Gölgü", .Element = Element::Shadow, .Bot = true, .Time = 77.02f}};
    if (scenario == "win")
        return {Me({.Time = 88.2f, .Hits = 4}),
                {.Name = "Gölgü", .Element = Element::Shadow, .Bot = true, .Time = 88.71f},
                {.Name = "Pipo", .Element = Element::Water, .Bot = true, .Time = 89.4f, .Items = 6},
                {.Name = "Tosbi", .Element = Element::Stone, .Bot = true, .Time = 91.02f}};
    // Both have the same field, so the two results differ in the points, the daily count and the
    // halved reward, not in the race.
    if (scenario == "league" || scenario == "league-half")
        return {{.Name = Hakan, .Element = Element::Fire, .Time = 57.9f, .Hits = 5},
                Me({.Time = 58.72f, .Abilities = 6}),
                {.Name = Jale, .Element = Element::Poison, .Time = 60.05f, .Items = 9},
                {.Name = Kerem, .Element = Element::Wind, .Time = 61.44f}};
    if (scenario == "league-up")
        return {Me({.Time = 57.1f, .Perfect = 6}),
                {.Name = Hakan, .Element = Element::Fire, .Time = 57.64f, .Hits = 5},
                {.Name = Jale, .Element = Element::Poison, .Time = 59.3f, .Items = 9},
                {.Name = Kerem, .Element = Element::Wind, .Time = 60.88f}};
    if (scenario == "league-tahta")
        return {{.Name = Hakan, .Element = Element::Fire, .Time = 57.9f, .Hits = 5},
                {.Name = Jale, .Element = Element::Poison, .Time = 58.95f, .Items = 9},
                {.Name = Kerem, .Element = Element::Wind, .Time = 60.4f},
                Me({.Time = 62.02f, .Abilities = 3})};
    if (scenario == "cup")
        return {{.Name = Ceren, .Element = Element::Fire, .Time = 57.2f, .Hits = 4},
                Me({.Time = 57.95f, .Abilities = 5}),
                {.Name = Defne, .Element = Element::Water, .Time = 59.08f, .Items = 7},
                {.Name = Efe, .Element = Element::Wind, .Time = 60.61f}};
    if (scenario == "clan")
        return {{.Name = Feride, .Element = Element::Fire, .Time = 57.4f, .Hits = 4},
                Me({.Time = 58.02f, .Abilities = 5}),
                {.Name = "Kıvıl", .Element = Element::Fire, .Bot = true, .Time = 59.3f},
                {.Name = Gizem, .Element = Element::Stone, .Time = 60.75f, .Items = 6}};
    if (scenario.starts_with("champ"))
    {
        // The two leaders get no time yet, because who is first depends on the scenario. The times
        // go to the places after the swap: in "champ" the player has 57.1 and the rival 57.64, in
        // "champ-lose" it is the other way round. Setting them before the swap would leave the
        // list out of order.
        const Runner rival{.Name = Bulut, .Element = Element::Shadow, .Hits = 9};
        std::vector<Runner> runners = {Me({.Hits = 3}),
                                       rival,
                                       {.Name = Ada, .Element = Element::Water, .Time = 59.3f, .Items = 8},
                                       {.Name = "Kıvıl", .Element = Element::Fire, .Bot = true, .Time = 60.88f}};
        if (scenario == "champ-lose")
            std::swap(runners[0], runners[1]);
        runners[0].Time = 57.1f;
        runners[1].Time = 57.64f;
        return runners;
    }
    return {{.Name = Ada, .Element = Element::Water, .Time = 58.65f, .Items = 12},
            {.Name = Bulut, .Element = Element::Shadow, .Time = 59.4f, .Hits = 6},
            Me({.Time = 62.43f, .Abilities = 7}),
            {.Name = "Kıvıl", .Element = Element::Fire, .Bot = true, .Time = 63.1f}};
}

LevelRef LevelOf(std::string_view scenario)
{
    // The cup's track follows the current week, so the level in this scenario changes from week to
    // week while the others stay put.
    if (scenario == "cup")
        return Core::Meta::LiveCup::TrackFor(MetaProgress::Week());
    const bool isStory = scenario == "story" || scenario == "win";
    // The prefix covers both "champ" and "champ-lose". The last case, world 2 and level 1, serves
    // the league scenarios, "tour" and "four".
    const auto [world, level] = scenario == "eight"             ? std::pair{0, 5}
                                : scenario == "story"           ? std::pair{1, 3}
                                : scenario == "win"             ? std::pair{4, 10}
                                : scenario.starts_with("champ") ? std::pair{4, 6}
                                : scenario == "clan"            ? std::pair{4, 2}
                                                                : std::pair{2, 1};
    // The third value is false for "story" and "win" and true for the rest.
    return {world, level, !isStory};
}

// The prefix takes in "league-double" too, which has no runners or league row of its own. "four",
// "eight" and unknown names end up as Quick.
ResultsMode KindOf(std::string_view scenario)
{
    return scenario.starts_with("league")             ? ResultsMode::League
           : scenario == "cup"                        ? ResultsMode::LiveCup
           : scenario == "tour"                       ? ResultsMode::TournamentRace
           : scenario.starts_with("champ")            ? ResultsMode::TournamentFinal
           : scenario == "clan"                       ? ResultsMode::Friendly
           : scenario == "story" || scenario == "win" ? ResultsMode::Story
                                                      : ResultsMode::Quick;
}

// In the league: points, the leagues before and after, and the stars of the week.
void AddLeague(RaceProgress& progress, std::string_view scenario, const Core::Meta::LiveConfig& config)
{
    // After is the rating after the race, while Before and Now are leagues. "league-up" gains 15
    // points to reach 1205 and goes from league 0 to 1; "league" gains 5 to reach 1747 and stays
    // in league 2.
    struct League
    {
        std::string_view Scenario;
        std::int32_t Delta, After, Before, Now, Races, Stars, AllStars;
    };
    constexpr std::array<League, 4> leagues = {{{"league", 5, 1747, 2, 2, 42, 2, 20},
                                                {"league-half", 4, 1751, 2, 2, 58, 2, 22},
                                                {"league-up", 15, 1205, 0, 1, 18, 3, 16},
                                                {"league-tahta", 0, 1000, 0, 0, 3, 0, 4}}};
    // A scenario without a row leaves the progress unrated, with its league fields untouched.
    for (const League& league : leagues)
        if (league.Scenario == scenario)
        {
            progress.Rated = true;
            progress.LeagueDelta = league.Delta;
            progress.RatingAfter = league.After;
            progress.LeagueBefore = league.Before;
            progress.LeagueAfter = league.Now;
            progress.RatedRaces = league.Races;
            progress.StarsGained = league.Stars;
            progress.StarsTotal = league.AllStars;
            // The next target is worked out from the total and the current rules, so it follows
            // when the configuration changes; the totals in the table don't.
            progress.StarsTarget = WeeklyStars::NextTarget(league.AllStars, config);
        }
    // This goes with the row of 0 points at a rating of 1000, in a race where the player comes
    // last.
    if (scenario == "league-tahta")
        progress.LeagueNote = static_cast<std::uint8_t>(Core::Net::ProtectNote::Entry);
}

// Amounts come from the live configuration, while which scenario gets them is fixed here.
// AddLeague fills in the league's part first; the rest is set for every scenario, also those
// outside the league.
RaceProgress ProgressOf(std::string_view scenario)
{
    const Core::Meta::LiveConfig& config = MetaProgress::Config();
    const auto is = [scenario](std::string_view name) { return scenario == name; };
    RaceProgress progress{.Has = true,
                          .DailyTotal = config.DailyBonusRaces,
                          .DailyCoins = config.DailyBonusCoins,
                          .DailyPass = config.DailyBonusPass};
    AddLeague(progress, scenario, config);
    progress.DailyBonus = is("league") || is("league-up") || is("cup") || is("four");
    // "league-tahta" has used up the day's bonus races, whatever their number is in the
    // configuration, and so gets no bonus above.
    progress.DailyUsed = is("league") || is("league-half") ? 3
                         : is("league-tahta")              ? config.DailyBonusRaces
                         : is("cup")                       ? 2
                                                           : 1;
    progress.PassTier = is("league")         ? 12
                        : is("league-half")  ? 13
                        : is("league-up")    ? 5
                        : is("league-tahta") ? 1
                        : is("cup")          ? 9
                                             : 7;
    progress.PassTierUp = is("league-up") || is("win");
    // "league-half" gets the points for the race alone, "league" those and the daily ones, "win"
    // those for the race and for winning, and "league-up" all three.
    progress.PassGained = config.SeasonRacePoints + (progress.DailyBonus ? config.DailyBonusPass : 0) +
                          (progress.PassTierUp ? config.SeasonWinPoints : 0);
    // The reward for the lower star mark is added to the pass points, so this has to come after
    // they are set above, or it would be lost.
    if (is("league-up"))
    {
        const auto reward = WeeklyStars::RewardFor(config.LeagueStarLow, config);
        progress.StarsCrossed = true;
        progress.StarWheel = reward.Wheel;
        progress.PassGained += reward.PassPoints;
    }
    return progress;
}
}

MadeUpRace RaceOf(std::string_view scenario)
{
    MadeUpRace race{.Kind = KindOf(scenario),
                    .Level = LevelOf(scenario),
                    .Runners = Runners(scenario),
                    .Progress = ProgressOf(scenario),
                    .IsRecord = scenario == "story",
                    .HasTrophy = scenario == "win",
                    .CupPoints = scenario == "cup" ? 6 : 0,
                    .AdsLeft = scenario == "league-double" ? 3 : 0};
    const bool isHalf = scenario == "league-half";
    // Comes after the race is built because the place is read from it. The same isHalf sets both
    // the amount and the mark, which keeps the two in step. The cup gives no coins here but the 6
    // cup points above.
    if (scenario != "cup")
        race.Reward = {.RankCoins = Core::Meta::RaceRewards::PlaceCoins(true, race.Place(), isHalf), .Half = isHalf};
    if (scenario == "clan")
    {
        const std::string flag =
            Core::Clan::ClanFlag{.Shape = 1, .Pattern = 4, .Emblem = 3, .PatternColor = 1, .EmblemColor = 5}.Encode();
        race.Clan = {"c1", "Boğaz Kurtları", "BOĞZ", flag};
        race.ClanPoints = 52;
    }
    if (scenario == "tour")
        race.Earlier = {"0213"};
    if (scenario.starts_with("champ"))
        race.Earlier = {"0123", "0213", "1023", "2013"};
    // Any earlier races make this one part of a series of five: "tour" has one behind it, and
    // "champ" has four, so its race is the fifth. The others have none and get 0.
    race.SeriesRaces = race.Earlier.empty() ? 0 : 5;
    return race;
}
}
