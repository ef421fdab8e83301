#include <gtest/gtest.h>

#include <map>

#include "Core/Modes/PauseRules.h"
#include "Core/Modes/RoomSetup.h"
#include "Core/Modes/Tournament.h"
#include "Core/Net/BotSpans.h"

using namespace Tornik::Core;
using namespace Tornik::Core::Modes;

namespace
{
RaceOutcome Outcome(const char* id, int rank, bool finished = true)
{
    return {id, id, false, rank, finished, 60.0f + static_cast<float>(rank)};
}

TournamentRow RowWith(const char* id, std::vector<std::int32_t> places)
{
    TournamentRow row;
    row.Id = id;
    row.Points = 16;
    row.Places = std::move(places);
    return row;
}
}

TEST(TournamentPlan, MixesWorldsEvenlyAndNeverGetsEasier)
{
    for (std::uint32_t seed = 0; seed < 500; ++seed)
    {
        const auto plan = TournamentPlan::Mixed(10, 5, seed);
        std::map<std::int32_t, int> worlds;
        for (std::int32_t race = 0; race < 10; ++race)
        {
            ++worlds[plan.WorldAt(race)];
            if (race > 0)
            {
                ASSERT_GE(plan.LevelAt(race), plan.LevelAt(race - 1));
                ASSERT_NE(plan.WorldAt(race), plan.WorldAt(race - 1));
            }
        }
        for (const auto& [world, count] : worlds)
            ASSERT_EQ(count, 2) << "world " << world;
        ASSERT_EQ(plan.LevelAt(9), 9);
        const auto single = TournamentPlan::Mixed(1, 5, seed).LevelAt(0);
        ASSERT_TRUE(single == 5 || single == 6);
    }
    const auto oneWorld = TournamentPlan::Mixed(3, 1, 7);
    EXPECT_LT(oneWorld.LevelAt(0), oneWorld.LevelAt(1));
    EXPECT_EQ(oneWorld.LevelAt(2), 9);
}

TEST(TournamentPlan, ToursStartBehindTheFirstLesson)
{
    EXPECT_EQ(TournamentPlan::WorldTour(10, 0).Levels, (std::vector<std::int32_t>{2, 3, 4, 5, 6, 7, 8, 9, 10, 10}));
    EXPECT_EQ(TournamentPlan::WorldTour(3, 2).Levels, (std::vector<std::int32_t>{1, 2, 3}));
}

TEST(TournamentState, RanksByPointsThenPlacesThenTheLastRace)
{
    using Reason = TournamentState::Reason;
    EXPECT_EQ(TournamentState::Why(RowWith("a", {1, 2, 0}), RowWith("b", {1, 3, 3})), (Reason{TieBreak::Places, 2}));
    EXPECT_EQ(TournamentState::Why(RowWith("a", {1, 3}), RowWith("b", {3, 1})), (Reason{TieBreak::LastRace, 2}));
    EXPECT_GT(TournamentState::Compare(RowWith("a", {1, 3}), RowWith("b", {3, 1})), 0);
    EXPECT_LT(TournamentState::Compare(RowWith("a", {1}), RowWith("b", {1})), 0);
}

TEST(TournamentState, KeepsOnePlaceARaceForEveryoneAndCanLookBack)
{
    TournamentState state(TournamentPlan::WorldTour(3, 1));
    const std::vector first = {Outcome("a", 1), Outcome("b", 2)};
    const std::vector second = {Outcome("c", 1), Outcome("a", 2, false)};
    state.Record(first);
    state.Record(second);
    EXPECT_EQ(state.Find("a")->Places, (std::vector<std::int32_t>{1, 0}));
    EXPECT_EQ(state.Find("b")->Places, (std::vector<std::int32_t>{2, 0}));
    EXPECT_EQ(state.Find("c")->Places, (std::vector<std::int32_t>{0, 1}));
    EXPECT_EQ(state.Ranked().front().Id, "c"); // equal points and wins: the last race decides
    EXPECT_EQ(state.RankedBefore(second).front().Id, "a");
    EXPECT_EQ(state.RankedBefore(second)[2].Points, 0);
    EXPECT_FALSE(state.Done());
}

TEST(RoomSetup, KeepsWhatWasChosenByHand)
{
    RoomSetup setup(5, 11, 2, 4);
    EXPECT_FALSE(setup.SetRace(0, 0, 1)); // the lesson is no race
    EXPECT_TRUE(setup.SetRace(1, 3, 7));
    const auto before = setup.List();
    setup.SetRaces(7);
    for (std::int32_t race = 0; race < 5; ++race)
    {
        EXPECT_EQ(setup.List().WorldAt(race), before.WorldAt(race));
        EXPECT_EQ(setup.List().LevelAt(race), before.LevelAt(race));
    }
    setup.Shuffle();
    EXPECT_EQ(setup.List().LevelAt(1), 7);
    setup.SetRaces(1);
    EXPECT_EQ(setup.Races(), 2);
    EXPECT_FALSE(setup.Plan());
    setup.SetTournament(true);
    const auto again = RoomSetup::FromRoom(5, 3, setup.Match(), setup.Plan(), 2, 4);
    EXPECT_TRUE(again.List().SameTracks(setup.List()));
}

TEST(PauseRules, KnowEachKindOfRace)
{
    struct Case
    {
        PauseRules::Facts Race;
        RaceKind Kind;
        bool CanRestart, StaysInRoom;
    };
    const Case cases[] = {
        {{.IsCup = true, .IsStory = true}, RaceKind::WeeklyCup, true, false},
        {{.IsPublicRoom = true, .IsCupRoom = true, .HasSeries = true, .IsStory = true}, RaceKind::Story, true, false},
        {{}, RaceKind::Practice, true, false},
        {{.IsOnline = true, .IsPublicRoom = true, .IsCupRoom = true, .HasSeries = true},
         RaceKind::League,
         false,
         false},
        {{.IsOnline = true, .IsCupRoom = true, .HasSeries = true, .IsCup = true}, RaceKind::LiveCup, false, false},
        {{.IsOnline = true, .HasSeries = true, .IsStory = true}, RaceKind::FriendlySeries, false, true},
        {{.IsOnline = true, .IsCup = true, .IsStory = true}, RaceKind::Friendly, false, true}};
    for (const Case& c : cases)
    {
        SCOPED_TRACE(NameOf(c.Kind));
        EXPECT_EQ(PauseRules::KindOf(c.Race), c.Kind);
        EXPECT_EQ(PauseRules::CanRestart(c.Kind, false), c.CanRestart);
        EXPECT_FALSE(PauseRules::CanRestart(c.Kind, true)) << "its result counts";
        EXPECT_EQ(PauseRules::StaysInRoom(c.Kind), c.StaysInRoom);
    }
    EXPECT_EQ(PauseRules::SignedPoints(PauseRules::LeaguePenalty()), "−12");
    EXPECT_EQ(PauseRules::SignedPoints(0), "+0");
    Net::BotSpans spans(2);
    spans.Merge(1, 400, 1000);
    EXPECT_TRUE(PauseRules::BotFinished(&spans, 1, true, 500));
    EXPECT_FALSE(PauseRules::BotFinished(&spans, 1, true, 700));
    EXPECT_FALSE(PauseRules::BotFinished(&spans, 5, true, 500));
}
