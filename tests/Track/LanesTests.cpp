/*
 * Checks at which depth the runners of a race are drawn, and where the camera's eye is. A lane is
 * first chosen by number and count of the runners, and then fitted to the deck, ride or ground
 * that the runner's state and the course describe.
 */
#include "Track/Lanes.h"

#include <gtest/gtest.h>

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"
#include "Track/RaceEye.h"

namespace Tornik::Track
{
namespace
{
using Core::SegmentSpec;
using Kind = Core::TrackSegmentKind;

TEST(Lanes, LieSideBySideOnTheCourseHoweverManyRunnersThereAre)
{
    for (int runners = 1; runners <= 8; ++runners)
    {
        for (int i = 1; i < runners; ++i)
            EXPECT_GT(Lanes::Of(i, runners), Lanes::Of(i - 1, runners) + 0.5f) << runners;
        EXPECT_LE(Lanes::Of(runners - 1, runners), 1.8f);
        // The lanes lie evenly about the middle, so a single runner can only stand at 0. Four of
        // them from -1.8 to 1.8 are 1.2 apart, which puts the second at -0.6.
        EXPECT_FLOAT_EQ(Lanes::Of(0, runners), -Lanes::Of(runners - 1, runners));
    }
    EXPECT_FLOAT_EQ(Lanes::Of(1, 4), -0.6f);
}

// Decks over the course begin at -0.6 and bear runners up to 3, trams and cabins fill 0 to 2.4.
TEST(Lanes, MakeRoomForDecksAndRides)
{
    constexpr int None = -1;
    struct Case
    {
        const char* What;
        SegmentSpec Card;
        int Deck;
        int Ride;
        float Nearest; // of all lanes
        float Deepest;
    };
    const SegmentSpec pier{Kind::PierCard, 90, 2}, lift{Kind::ChairLift, 88, 6}, passage{Kind::Pasaj, 60, 2.5f};
    for (const Case& c : {Case{"on a deck", pier, 0, None, 0, 2.5f},
                          {"below a deck", pier, None, None, -1.8f, -0.8f},
                          {"in a cabin", lift, None, 0, 0, 2},
                          {"below cabins", lift, None, None, -1.8f, -0.3f},
                          {"beside trams on a deck", passage, 0, None, -1.8f, -0.4f},
                          {"below them", passage, None, None, -1.8f, -0.8f}})
    {
        const std::vector course = {SegmentSpec::Flat(40), c.Card, SegmentSpec::Flat(40)};
        const Core::TrackProfile profile = Core::TrackProfile::Build(course);
        Core::RunnerState state;
        // The middle of the card, past the 40 of flat ground before it: 40 + 90 / 2 = 85 for the
        // pier.
        state.X = 40 + c.Card.Length / 2;
        state.Y = c.Deck == None ? profile.HeightAt(state.X) : profile.Ledges()[0].TopY;
        state.LedgeIndex = c.Deck;
        state.FerryIndex = c.Ride;
        // A little less than the nearest lane, so that the first runner may stand exactly on it.
        // From then on it holds the depth of the last runner, and each must be deeper than the one
        // before.
        float before = c.Nearest - 0.01f;
        for (int runner = 0; runner < 8; ++runner)
        {
            const float z = Lanes::DepthOf(Lanes::Of(runner, 8), state, profile);
            EXPECT_GT(z, before) << c.What << ", runner " << runner;
            before = z;
        }
        EXPECT_LT(before, c.Deepest) << c.What;
    }
}

// Who jumps on a deck moves back in the air, who only jumps below one doesn't.
TEST(Lanes, KnowWhereAJumpWillEnd)
{
    const std::vector course = {SegmentSpec::Flat(40), SegmentSpec{Kind::PierCard, 90, 2}, SegmentSpec::Flat(40)};
    const Core::TrackProfile profile = Core::TrackProfile::Build(course);
    const Core::LedgeSpan& deck = profile.Ledges()[0];
    Core::RunnerState state;
    state.X = deck.Start + 5;
    // In the air the height decides: half a metre above the deck the foremost lane moves behind 0,
    // one metre below the deck it stays at -1.8.
    state.Grounded = false;
    state.Y = deck.TopY + 0.5f;
    EXPECT_GT(Lanes::DepthOf(-1.8f, state, profile), 0);
    state.Y = deck.TopY - 1;
    EXPECT_FLOAT_EQ(Lanes::DepthOf(-1.8f, state, profile), -1.8f);
}

TEST(RaceEye, SeesTheEdgeOfTheCourseOverWhatStandsBeforeIt)
{
    EXPECT_NEAR(RaceEye::HighestBefore(5, RaceEye::EdgeZ), 5, 0.2f);
    EXPECT_LT(RaceEye::HighestBefore(5, RaceEye::EdgeZ), 5);
    EXPECT_GT(RaceEye::HighestBefore(5, -8), 5.5f); // closer to the eye more fits below its sight
    const auto level = [](float) { return 5.0f; };
    // The ground breaks off at 20, ahead of the runner at 15, and the eye already comes down by
    // more than 1.
    const auto falls = [](float x) { return x < 20 ? 5.0f : -5.0f; };
    EXPECT_FLOAT_EQ(RaceEye::For(15, level).Y, 5 + RaceEye::Up);
    EXPECT_LT(RaceEye::For(15, falls).Y, 5 + RaceEye::Up - 1);
}
}
}
