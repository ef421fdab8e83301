/*
 * Checks the arithmetic around a match: points won or lost, their protection, the skill estimate,
 * the rules of the lobby and the search for rivals. Nearly everything here is a plain function of
 * its arguments, so the tests are tables of inputs and results, chosen close to the limits where a
 * rule changes. The countdown is the exception: it keeps state, and its calls must come with
 * rising times.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "Base/Errors.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/Rating.h"

using namespace Tornik::Core;
using namespace Tornik::Core::Net;

TEST(Rating, PaysByRankAndSparesOneAgainstATeam)
{
    // Rank 5 among four pays like the last rank, and a race without rivals pays nothing.
    EXPECT_EQ(Rating::Delta(5, 4), -12);
    EXPECT_EQ(Rating::Delta(1, 1), 0);
    const std::vector<std::int32_t> ranks = {4, 1, 2, 3};
    // Party 0 means alone. One who loses to a party of three pays nothing, but as soon as another
    // single player takes part, the last rank costs the usual 12.
    EXPECT_EQ(Rating::PartyDelta(0, std::vector{0, 7, 7, 7}, ranks, 4), 0);
    EXPECT_EQ(Rating::PartyDelta(0, std::vector{0, 7, 7, 0}, ranks, 4), -12);
    EXPECT_EQ(Rating::PartyDelta(1, std::vector{0, 7, 7, 7}, ranks, 4), 12); // two humans: the own party is no rival
}

TEST(Rating, WeighsUnlikelyResults)
{
    // An empty Skill is the starting one with a Mu of 25, so the second player is the one strong
    // rival.
    const std::vector<Skill> skills = {{}, {35, 2}, {}, {}};
    const std::vector alone = {0, 0, 0, 0};
    DeltaReason reason;
    // Beating the strong rival pays 23, and losing to it costs 11 and not 12. Among equals the
    // plain table applies and the reason says so.
    EXPECT_EQ(Rating::WeightedPartyDelta(0, alone, std::vector{1, 2, 3, 4}, skills, 4, reason), 23);
    EXPECT_EQ(reason, DeltaReason::StrongerRivals);
    EXPECT_EQ(Rating::WeightedPartyDelta(0, alone, std::vector{4, 1, 2, 3}, skills, 4, reason), -11);
    EXPECT_EQ(Rating::WeightedPartyDelta(0, alone, std::vector{4, 1, 2, 3}, std::vector<Skill>(4), 4, reason), -12);
    EXPECT_EQ(reason, DeltaReason::Table);
}

TEST(Rating, ProtectsBeginnersAndTheSeasonsBest)
{
    struct Case
    {
        std::int32_t Rating, Delta, Races, Best;
        bool Leaving;
        std::int32_t Result;
        ProtectNote Note;
    };
    // The 12 points are spared in the first two cases. In the third, 1160 - 12 = 1148 would fall
    // below the league's floor and stops at 1150. Who leaves the race pays in full, even with no
    // races behind it.
    for (const Case& c : {Case{1100, -12, 10, -1, false, 1100, ProtectNote::Entry},
                          Case{1200, -12, 3, 1, false, 1200, ProtectNote::Warmup},
                          Case{1160, -12, 10, 1, false, 1150, ProtectNote::Floor},
                          Case{1100, -12, 0, 0, true, 1088, ProtectNote::None}})
    {
        ProtectNote note;
        EXPECT_EQ(Rating::ApplyProtected(c.Rating, c.Delta, c.Races, c.Best, c.Leaving, note), c.Result);
        EXPECT_EQ(note, c.Note);
    }
    // The drop is no fixed amount: 1300 loses 250, but 2600 loses 200.
    EXPECT_EQ(Rating::SeasonDrop(1300), 1050);
    EXPECT_EQ(Rating::SeasonDrop(2600), 2400);
    EXPECT_EQ(Rating::Progress(2800), 0.5f);
    EXPECT_EQ(Rating::Progress(900), 0.0f);
    // A league's limit belongs to the upper league: 1149 lacks one point, while 1150 already
    // counts towards 1400.
    EXPECT_EQ(Rating::ToNextLeague(1149), 1);
    EXPECT_EQ(Rating::ToNextLeague(1150), 250);
    EXPECT_EQ(Rating::ToNextLeague(Rating::EliteFloor), 0);
}

TEST(SkillRating, LearnsFromTheWholeRanking)
{
    const std::vector<Skill> two(2);
    const auto won = SkillRating::Update(two, std::vector{1, 2});
    // Equal players move by the same 2.635 in opposite directions. A tie leaves Mu alone, yet
    // Sigma shrinks as much as after a win, since any result makes the estimate surer.
    EXPECT_NEAR(won[0].Mu, 27.635, 0.001);
    EXPECT_NEAR(won[1].Mu, 22.365, 0.001);
    EXPECT_NEAR(won[0].Sigma, 8.066, 0.001);
    const auto tied = SkillRating::Update(two, std::vector{1, 1});
    EXPECT_NEAR(tied[0].Mu, 25, 1e-9);
    EXPECT_NEAR(tied[0].Sigma, 8.066, 0.001);
    // One rank for two players is refused, as ranks and skills are matched by index.
    EXPECT_THROW((void)SkillRating::Update(two, std::vector{1}), Tornik::ArgumentError);
    EXPECT_EQ(SkillRating::EncodeMu(25), 7500);
    EXPECT_EQ(SkillRating::EncodeSigma(25.0 / 3), 8333);
    // Very low values are held at 1, because an encoded 0 stands for no value and is decoded as
    // the initial skill.
    EXPECT_EQ(SkillRating::EncodeMu(-60), 1);
    EXPECT_EQ(SkillRating::Decode(0, 8333), SkillRating::Initial);
}

TEST(LobbyRules, StartWithWhoMustBeThere)
{
    using Modes::LobbyMode;
    // Public needs its four humans, Cup is not content with three, and Private takes two but not
    // five.
    for (const auto& [mode, humans, canStart] : {std::tuple{LobbyMode::Public, 3, false},
                                                 {LobbyMode::Public, 4, true},
                                                 {LobbyMode::Cup, 3, false},
                                                 {LobbyMode::Private, 1, false},
                                                 {LobbyMode::Private, 2, true},
                                                 {LobbyMode::Private, 5, false}})
        EXPECT_EQ(LobbyRules::CanStart(mode, humans), canStart) << humans;
    constexpr std::array Ready = {true, true, false};
    // Just the entries of the present humans count: with two, the third one's false does not
    // matter.
    EXPECT_TRUE(LobbyRules::CanAutoStart(LobbyMode::Private, 2, Ready));
    EXPECT_FALSE(LobbyRules::CanAutoStart(LobbyMode::Private, 3, Ready));
    EXPECT_FALSE(LobbyRules::CanAutoStart(LobbyMode::Private, 4, Ready)) << "of one nothing is known";
    EXPECT_FALSE(LobbyRules::CanAutoStart(LobbyMode::Public, 4, std::array{true, true, true, true}));
}

TEST(LobbyRules, SettleVotesAndElements)
{
    const std::vector<std::int32_t> taken = {3, 0, 1, -1};
    // The third argument is the seat and the fourth its wish. Seat 3 wants 3, which seat 0 holds,
    // and gets 2, the one left; seat 0 may keep its own 3.
    EXPECT_EQ(LobbyRules::Assign(taken, 4, 3, 3), 2);
    EXPECT_EQ(LobbyRules::Assign(taken, 4, 0, 3), 3);
    EXPECT_EQ(LobbyRules::Winner(std::vector{2, 2, 0}, 3, 3, 1), 2);
    for (std::uint32_t seed = 0; seed < 20; ++seed)
    {
        // One vote each and one not cast: the seed breaks the tie, and the same seed must do so in
        // the same way, or lobby members could see different winners.
        const auto winner = LobbyRules::Winner(std::vector{0, 1, -1}, 3, 3, seed);
        EXPECT_TRUE(winner == 0 || winner == 1);
        EXPECT_EQ(winner, LobbyRules::Winner(std::vector{0, 1, -1}, 3, 3, seed));
    }
    std::array<std::int32_t, 3> worlds;
    std::array<std::int32_t, 3> levels;
    for (std::uint32_t seed = 0; seed < 200; ++seed)
    {
        LobbyRules::Candidates(seed, 5, LobbyRules::PublicMinLevel, LobbyRules::PublicMaxLevel, worlds, levels);
        ASSERT_TRUE(worlds[0] != worlds[1] && worlds[1] != worlds[2] && worlds[0] != worlds[2]);
        for (const auto level : levels)
            ASSERT_TRUE(level >= 2 && level <= 9);
    }
}

TEST(LobbyCountdown, StartsWhenAllAreReadyAndLetsTheHostOverride)
{
    LobbyCountdown countdown;
    EXPECT_EQ(countdown.Advance(10, true, true), LobbyTick::Started);
    // 2.5 seconds remain and are rounded up, so the display begins at 3 and shows no early 0.
    EXPECT_EQ(countdown.SecondsLeft(10.5), 3);
    EXPECT_EQ(countdown.Advance(11, true, false), LobbyTick::Cancelled);
    // The host's override opens 30 seconds after the cancelled start, from 11 to 41.
    EXPECT_FALSE(countdown.OverrideAvailable(40));
    EXPECT_TRUE(countdown.OverrideAvailable(41));
    EXPECT_EQ(countdown.Advance(42, true, true), LobbyTick::Started);
    EXPECT_EQ(countdown.Advance(45, true, true), LobbyTick::Finished);
    EXPECT_FALSE(countdown.Active());
}

TEST(MatchWindow, WidensWithTheWait)
{
    // The code is Mu less Sigma, times 100: 25 - 8.333 gives 1667. A value that is no number falls
    // back to that of a newcomer, and a negative result becomes 0.
    EXPECT_EQ(MatchWindow::Encode(25, 25.0 / 3), 1667);
    EXPECT_EQ(MatchWindow::Encode(std::nan(""), 1), 1667);
    EXPECT_EQ(MatchWindow::Encode(-5, 1), 0);
    double gap = 0;
    // With these waits a gap of 14 is accepted and one of 16 is not; the gap is handed back
    // through the last argument.
    EXPECT_TRUE(MatchWindow::Accepts(16, 30, 2, 10, gap));
    EXPECT_EQ(gap, 14);
    EXPECT_FALSE(MatchWindow::Accepts(16, 32, 2, 10, gap));
}
