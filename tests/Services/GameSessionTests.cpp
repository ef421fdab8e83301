/*
 * Checks what a game session remembers of a race: the rows of results in the order of the
 * standings, and which parts are forgotten when the next race or a replay begins. The race is
 * never run; its state is set by hand before it is recorded.
 */
#include <gtest/gtest.h>

#include "Core/Race/RaceSim.h"
#include "Core/Track/TrackProfile.h"
#include "Services/GameSession.h"

namespace Tornik::Services
{
namespace
{
using Core::Element;

struct Idle final : Core::IRunnerInput
{
    Core::RunnerInputFrame Next(const Core::RunnerState&, const Core::TrackQuery&, std::int32_t) override { return {}; }
};

TEST(GameSession, TellsTheRowsOfARaceInTheOrderOfItsStandings)
{
    // Both runners share one track, which is const and held by shared pointers, so its order of
    // destruction doesn't matter.
    const auto track = std::make_shared<const Core::TrackProfile>(
        Core::TrackProfile::Build(std::vector{Core::SegmentSpec::Flat(200)}));
    std::vector<Core::RaceEntrant> entrants;
    // IsPlayer is worked out before the entrant is added, so it is true for the first one alone.
    for (const char* name : {"Ayşe", "Can"})
        entrants.push_back({.Name = name,
                            .Sim = std::make_shared<Core::RunnerSim>(Core::MovementParams{}, track),
                            .Input = std::make_shared<Idle>(),
                            .IsPlayer = entrants.empty()});
    // The entrant added second is put ahead, so that rank and entrant index differ. Otherwise a
    // mix-up of the two would go unnoticed.
    entrants[1].Sim->State().X = 50;
    entrants[1].Sim->State().HitsDealt = 3;
    const Core::RaceSim race(track, entrants, 1);

    GameSession session;
    // Combos and elements are given by entrant index and not by rank: Can has index 1 and gets the
    // 5. The list of elements ends after index 0, so Can falls back to Water.
    session.RecordRace(race, std::vector{4, 5}, std::vector{Element::Fire});
    ASSERT_EQ(session.LastResults().size(), 2u);
    const GameSession::ResultRow& first = session.LastResults().front();
    EXPECT_EQ(first.Name, "Can");
    EXPECT_EQ(first.Rank, 1);
    EXPECT_EQ(first.EntrantIndex, 1);
    EXPECT_EQ(first.BestCombo, 5);
    EXPECT_EQ(first.HitsDealt, 3);
    EXPECT_EQ(first.Element, Element::Water) << "nobody said which";
    EXPECT_TRUE(session.LastResults().back().IsPlayer);
}

TEST(GameSession, ANewRaceForgetsTheLastOneAndAReplayAllButItsRecording)
{
    GameSession session;
    session.RecordReward({.IsCup = true}, {.Reward = {.RankCoins = 25}, .CupPoints = 7});
    session.RecordPlayerInputs(std::vector<std::uint8_t>{1, 2}, 900);
    EXPECT_FALSE(session.ReplayMatched());
    // The outcome is the same 900 that was recorded with the inputs, which makes the replay count
    // as matched.
    session.RecordReplayOutcome(900);
    session.Last.Looks.resize(1);
    EXPECT_TRUE(session.LookOf(0));
    session.SetOnlineRunners({"ada"}, {false});

    // A replay needs the recording it plays, so that and the match survive, while rewards, looks
    // and runner ids go. The stars return to -1, which keeps "none yet" apart from a result of
    // zero.
    session.BeginRaceOutcome({.IsReplay = true});
    EXPECT_FALSE(session.Last.HasReward || session.LastSummary().IsCup);
    EXPECT_EQ(session.Last.Gains.Coins() + session.Last.Gains.CupPoints, 0);
    EXPECT_TRUE(session.ReplayMatched() && session.HasRecording());
    EXPECT_FALSE(session.LookOf(0) || session.LookOf(-1));
    EXPECT_EQ(session.Last.Stars, -1);
    EXPECT_TRUE(session.RunnerIds().empty());
    // An ordinary race drops the recording too, since the inputs belong to the race before it.
    session.BeginRaceOutcome({});
    EXPECT_FALSE(session.HasRecording() || session.LastRaceWasReplay());
}
}
}
