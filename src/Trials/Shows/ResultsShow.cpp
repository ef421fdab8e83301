/*
 * Turns a line of words into results to look at, in two steps. Prepare reads the numbers, writes
 * rating, cup and stars straight into the save state, and builds one race from Runners and, for a
 * series, AddSeries, before it has the race remembered. Open comes later, once there is a screen,
 * and adds what needs one: the ceremony, the table or a card.
 */
#include "Trials/Shows/ResultsShow.h"

#include <algorithm>
#include <array>

#include "Base/Text.h"
#include "Core/Net/Rating.h"
#include "Services/AutoTest.h"
#include "Services/SaveService.h"
#include "Trials/Shows/MadeUpRace.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI::ResultsShow
{
using Core::Results::ResultsMode;
using Core::Results::ResultsPlan::IsTournament;

namespace
{
// Some are as long as names may be.
constexpr std::array<const char*, 8> Names = {"Yıldırım Can", "Ece",       "Gölgeli Cano", "Kahraman Ali",
                                              "Kıvılcım",     "Gökkuşağı", "Şimşekçi",     "Yosunlu Taş"};

// The place counts from 1, the index from 0. Names is read without a check, so count may be 8 at
// most, which Prepare sees to.
std::vector<MadeUpRace::Runner> Runners(std::int32_t place, std::int32_t count)
{
    std::vector<MadeUpRace::Runner> runners;
    // Steps of 3 around 10 give each of eight runners another element: 0, 3, 6, 9, 2, 5, 8, 1. The
    // gaps grow with the square of the index: 64.22, 65.06, 67.58, 71.78 seconds. An eighth runner
    // doesn't finish.
    for (std::int32_t i = 0; i < count; ++i)
        runners.push_back({.Name = Names[static_cast<std::size_t>(i)],
                           .Element = static_cast<Core::Element>(i * 3 % 10),
                           .Bot = i > 2 && i + 1 != place,
                           .Me = i + 1 == place,
                           .Time = 64.22f + 1.68f * static_cast<float>(i * i) / 2,
                           .Hits = i == 2 ? 4 : 1,
                           .Taken = 1 + i,
                           .Finished = i < 7});
    return runners;
}

// Two races before the last one of three, in which everybody came two places later.
void AddSeries(MadeUpRace& race)
{
    const auto runners = static_cast<std::int32_t>(race.Runners.size());
    std::string order;
    // Four runners give "2301": whoever is third now came first then, and today's winner came
    // third. One digit for each is enough, as there are at most eight.
    for (std::int32_t i = 0; i < runners; ++i)
        order += static_cast<char>('0' + (i + 2) % runners);
    race.SeriesRaces = 3;
    // A race within the tournament gets one earlier race and so stands as the second of three; the
    // other kinds get two, and the series is complete.
    race.Earlier.assign(race.Kind == ResultsMode::TournamentRace ? 1 : 2, order);
}
}

bool Prepare(const std::string& command)
{
    if (!AutoTest::HasWord(command, "results"))
        return false;
    // Counted from the word itself, so what stands before it doesn't shift the numbers: 1 is the
    // kind, 2 the place, 3 the runners, 4 the world.
    const auto words = Text::Split(command.substr(command.find("results")), ' ');
    const auto number = [&words](std::size_t index, std::int32_t otherwise)
    { return index < words.size() ? Text::ParseInt(words[index]).value_or(otherwise) : otherwise; };
    const auto kind = static_cast<ResultsMode>(std::clamp(number(1, 0), 0, 9));
    // Read before the place, which it limits: "results 3 6 4" makes the player fourth of four.
    const std::int32_t runners = std::clamp(number(3, 4), 1, 8);
    const std::int32_t place = std::clamp(number(2, 1), 1, runners);
    const std::int32_t world = std::clamp(number(4, 0), 0, 4);
    const bool isRated = kind == ResultsMode::League;
    const std::int32_t league = Core::Net::Rating::LeagueOf(1500);

    auto& state = Services::SaveService::State();
    state.Rating = 1500;
    state.CupLive.Rank = 4;
    state.CupLive.Size = 30;
    if (kind == ResultsMode::Story)
        state.SetStars(world, 2, 2);

    // The place picks the league's case: first gains 20, any other loses 4, and second has a
    // league before that is one below the league after.
    MadeUpRace race{.Kind = kind,
                    .Level = {world, 2, kind != ResultsMode::Story},
                    .Runners = Runners(place, runners),
                    .Progress = {.Has = true,
                                 .Rated = isRated,
                                 .LeagueDelta = place == 1 ? 20 : -4,
                                 .RatingAfter = 1500,
                                 .LeagueBefore = league - (place == 2 ? 1 : 0),
                                 .LeagueAfter = league,
                                 .StarsGained = 3,
                                 .StarsTotal = 12,
                                 .StarsTarget = 20,
                                 .PassGained = 5,
                                 .PassTier = 3,
                                 .DailyBonus = true,
                                 .DailyUsed = 1,
                                 .DailyTotal = 3,
                                 .DailyPass = 2},
                    .Reward = {.RankCoins = 25, .StarCoins = 60},
                    .CupPoints = kind == ResultsMode::LiveCup ? 6 : 0,
                    .AdsLeft = AutoTest::HasWord(command, "double") ? 3 : 0};
    if (AutoTest::HasWord(command, "clan"))
        race.Clan = {"", "Gökkuşağı", "", "0102030410050100010101"};
    if (IsTournament(kind) || kind == ResultsMode::Ceremony)
        AddSeries(race);
    race.Remember();
    return true;
}

void Open(ResultsScreen& screen, const std::string& command)
{
    Ui::Element& root = *screen.Document();
    if (!command.starts_with("results "))
        return;
    if (screen.Race().Kind() == ResultsMode::TournamentFinal && AutoTest::NumberAfter(command, "results") == 7)
        screen.OpenCeremony();
    if (AutoTest::HasWord(command, "table"))
        root.After(1000, [&screen] { screen.OpenTable(); });
    // The looks are read when the ten seconds are over, not when the wait begins.
    if (AutoTest::HasWord(command, "card"))
        root.After(10000, [&screen] { screen.OpenCard(Services::GameSession::Current().Last.Looks.back()); });
}
}
