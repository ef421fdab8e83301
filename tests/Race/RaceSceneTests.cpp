#include <algorithm>

#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Core/Meta/Save/SaveEnvelope.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Race/Camera/RaceCamera.h"
#include "Race/Modes/CampLesson.h"
#include "Runner/RunnerView.h"
#include "RunningRace.h"
#include "Services/SaveService.h"
#include "Track/Course/PitWater.h"

namespace Tornik::Race
{
namespace
{
constexpr int LongestRace = 60 * 180; // frames

// What somebody in front of the screen would complain about.
struct Viewer
{
    void Watch(const RaceController& race)
    {
        const Camera& camera = *Camera::Main();
        const Runner::RunnerView& view = *race.Stage().PlayerView();
        const Vec3 place = camera.Owner().Position();
        const auto seen = camera.ToViewport(view.Owner().Position());
        if (!seen || seen->X < 0.05f || seen->X > 0.95f || seen->Y < 0.03f || seen->Y > 0.97f)
            ++OutOfSight;
        if (race.Race()->Started() && !view.DoorPanning() && Length(place - _last) > 2)
            ++Jumps;
        _last = place;
    }

    int OutOfSight = 0;
    int Jumps = 0;

private:
    Vec3 _last;
};

struct Outcome
{
    std::int32_t FinishTick = -1;
    std::uint64_t Checksum = 0; // of the whole race
    std::vector<Core::Element> Characters;
    std::vector<std::string> Countdown; // each text once, in order
    std::string TimeAtStart;
    int SlowFrames = 0;
    Viewer Eyes;
};

template <typename Play>
Outcome RaceOn(RunningRace& stage, Play&& play)
{
    RaceController& race = stage.Load();
    Outcome outcome;
    int after = 60; // frames, in which the player sees the finish
    for (int frame = 0; frame < LongestRace && after > 0; ++frame)
    {
        play(race);
        stage.Frames(1);
        after -= !race.MenuAvailable();
        outcome.Eyes.Watch(race);
        outcome.SlowFrames += Clock::TimeScale() < 1;
        const std::string& countdown = stage.Text("countdown");
        if (outcome.Countdown.empty() || outcome.Countdown.back() != countdown)
            outcome.Countdown.push_back(countdown);
        if (!race.Race()->Started())
            outcome.TimeAtStart = stage.Text("time");
    }
    // Whoever was still running when it ended stands where the race left it, the others have run out behind the finish.
    for (const Runner::RunnerView* view : race.Stage().Views())
    {
        const Core::RunnerState& state = view->Sim()->State();
        EXPECT_NEAR(view->Owner().Position().X, state.X + (state.Finished ? view->RunOut : 0), 0.001f);
    }
    outcome.Checksum = race.Race()->Checksum();
    outcome.Characters = race.Stage().Elements;
    outcome.FinishTick = race.PlayerFinished() ? race.PlayerSim()->State().FinishTick : -1;
    return outcome;
}
}

TEST(RaceScene, IsRacedByKeyboardAndSeenAgain)
{
    RunningRace stage;
    Services::GameSession& session = RunningRace::Session();
    session.SelectedLevel = {0, 1, true};
    KeyboardPlayer player(stage);
    const Outcome race = RaceOn(stage, [&](const RaceController& driver) { player.Play(driver); });
    ASSERT_GT(race.FinishTick, 0);
    EXPECT_EQ(race.Countdown, (std::vector<std::string>{"", "3", "2", "1", ""}));
    EXPECT_EQ(race.TimeAtStart, "0.0");
    EXPECT_EQ(race.Eyes.OutOfSight, 0);
    EXPECT_EQ(race.Eyes.Jumps, 0);
    EXPECT_NEAR(race.SlowFrames, 36, 2); // 0.6 s, at the finish
    EXPECT_EQ(Clock::TimeScale(), 1);
    ASSERT_TRUE(session.HasRecording());
    EXPECT_GT(std::ranges::count_if(session.PlayerRecording(), [](auto keys) { return keys != 0; }), 50);
    EXPECT_EQ(session.LastResults().size(), 4u);
    const Core::Meta::MetaState after = Services::SaveService::State();
    EXPECT_GT(session.LastReward().Total(), 0);
    EXPECT_GE(after.Coins, session.LastReward().Total()); // new players reach goals on the way
    EXPECT_GT(Core::Meta::PlayerMastery::Moves(after, Core::Meta::MoveKind::Jump), 5);

    session.Next = Services::RaceRequest{.IsReplay = true};
    const Outcome replay = RaceOn(stage, [](const RaceController&) {});
    EXPECT_EQ(replay.FinishTick, race.FinishTick);
    EXPECT_EQ(replay.Checksum, race.Checksum); // the others did the same too
    EXPECT_EQ(replay.Characters, race.Characters);
    EXPECT_TRUE(session.ReplayMatched());
    const Core::Meta::MetaState& now = Services::SaveService::State();
    EXPECT_EQ(now.Coins, after.Coins) << "to see a race again pays nothing";
    EXPECT_EQ(now.MoveCounts, after.MoveCounts);
    EXPECT_EQ(now.HitWithCounts, after.HitWithCounts);
}

TEST(RaceScene, GlidesFromOneSpotlightToTheNext)
{
    RunningRace stage;
    const RaceController& race = stage.Load();
    stage.Frames(Core::RaceSim::StartTick + 60);
    auto& camera = *Camera::Main()->Owner().Get<RaceCamera>();
    Viewer eyes;
    eyes.Watch(race);
    eyes.Jumps = 0;
    for (const Runner::RunnerView* const view : race.Stage().Views())
    {
        camera.Spotlight(view->Owner(), 1);
        for (int frame = 0; frame < 20; ++frame)
        {
            stage.Frames(1);
            eyes.Watch(race);
        }
    }
    EXPECT_EQ(eyes.Jumps, 0);
}

TEST(RaceScene, KeepsThePlayerInSightWhileARivalIsInTheSpotlight)
{
    RunningRace stage;
    const RaceController& race = stage.Load();
    stage.Frames(Core::RaceSim::StartTick + 60);
    Camera& eye = *Camera::Main();
    Object& rival = Scenes::Current().Add("Rival");
    for (const float ahead : {-15.0f, 15.0f})
    {
        const Vec3 player = race.Stage().PlayerView()->Owner().Position();
        rival.SetPosition(player + Vec3{ahead, ahead / 2, 0});
        eye.Owner().Get<RaceCamera>()->Spotlight(rival, 1);
        for (int frame = 0; frame < 60; ++frame)
        {
            stage.Frames(1);
            const auto place = eye.ToViewport(race.Stage().PlayerView()->Owner().Position());
            ASSERT_TRUE(place);
            EXPECT_NEAR(place->X, 0.5f, 0.35f);
            EXPECT_NEAR(place->Y, 0.5f, 0.35f);
        }
    }
}

TEST(RaceScene, JumpsInTheFrameThatTellsOfThePress)
{
    RunningRace stage;
    const Core::RunnerState& state = stage.Load().PlayerSim()->State();
    stage.Frames(Core::RaceSim::StartTick + 10);
    stage.Key(Keys::Space, true);
    stage.Frames(1);
    EXPECT_EQ(state.JumpsUsed, 1);
    stage.Key(Keys::Space, false);
    stage.Frames(90);
    ASSERT_TRUE(state.Grounded);
    stage.Pointer(InputEvent::Kind::PointerDown, stage.PlaceOf("btn-jump"));
    stage.Frames(1);
    EXPECT_EQ(state.JumpsUsed, 1);
}

// All that a player with a mouse or one finger has.
TEST(RaceScene, IsSteeredByTheButtonsOnTheGlass)
{
    RunningRace stage;
    const RaceController& race = stage.Load();
    const Core::RunnerState& state = race.PlayerSim()->State();
    stage.Frames(Core::RaceSim::StartTick + 10);
    const auto press = [&stage](const char* button, int frames)
    {
        stage.Pointer(InputEvent::Kind::PointerDown, stage.PlaceOf(button));
        stage.Frames(frames);
        stage.Pointer(InputEvent::Kind::PointerUp, stage.PlaceOf(button));
        stage.Frames(2);
    };
    ASSERT_TRUE(state.Grounded);
    press("btn-jump", 12);
    EXPECT_FALSE(state.Grounded);
    press("btn-slide", 1);
    EXPECT_TRUE(state.Slamming);
    stage.Frames(60);
    ASSERT_TRUE(state.Grounded);
    press("btn-slide", 1);
    EXPECT_TRUE(state.Sliding);
}

// Below the edge there is nothing to see.
TEST(RaceScene, KeepsTheViewAtTheEdgeOfAPit)
{
    RunningRace stage;
    RunningRace::Session().SelectedLevel = {2, 2, true};
    const RaceController& race = stage.Load();
    while (!race.Race()->Started())
        stage.Frames(1);
    const Core::TrackProfile& course = race.Race()->Track();
    float edge = 30;
    while (course.HasGround(edge))
        ++edge;
    auto& runner = const_cast<Core::RunnerSim&>(*race.PlayerSim());
    Core::RunnerState& state = runner.State();
    for (const bool swaps : {false, true}) // with somebody ahead: it stays there all the same
    {
        runner.Warp(edge - 8, -1);
        stage.Frames(60);
        const Vec3 before = Camera::Main()->Owner().Position();
        runner.Warp(edge - 4, -1);
        const int falls = state.FallCount;
        float lowest = before.Y, furthest = before.X;
        for (int frame = 0; frame < 200 && (state.FallCount == falls || state.RespawnRemaining > 0); ++frame)
        {
            stage.Frames(1);
            if (swaps && state.FallCount > falls && !state.Grounded)
            {
                state.X += 25;
                state.Y = course.HeightAt(state.X);
                state.Grounded = true;
            }
            const Vec3 view = Camera::Main()->Owner().Position();
            lowest = std::min(lowest, view.Y);
            furthest = std::max(furthest, view.X);
            const bool isInWater = state.RespawnRemaining > 0.05f && state.RespawnRemaining < 0.85f;
            const float water =
                course.HeightAt(race.Stage().PlayerView()->Owner().Position().X) - Track::PitWater::Depth;
            EXPECT_TRUE(!isInWater || race.Stage().PlayerView()->HeadTopY() < water)
                << race.Stage().PlayerView()->HeadTopY() - water;
        }
        EXPECT_EQ(state.FallCount, falls + 1);
        EXPECT_GT(lowest, before.Y - 0.6f);
        EXPECT_LT(furthest, edge + 10);
    }
}

// So does a bridge that has fallen, until one is over the road below it.
TEST(RaceScene, KeepsTheViewOnTheRoadBeforeAFallenBridge)
{
    RunningRace stage;
    RunningRace::Session().SelectedLevel = {0, 8, true};
    const RaceController& race = stage.Load();
    while (!race.Race()->Started())
        stage.Frames(1);
    auto& runner = const_cast<Core::RunnerSim&>(*race.PlayerSim());
    const Core::BridgeSpan& bridge = race.Race()->Track().Bridges().front();
    const_cast<Core::TrackQuery&>(runner.Track()).UpdateCollapses(bridge.End + 100, 0);
    ASSERT_TRUE(runner.Track().OnCollapsedBridge(bridge.Start + 1));
    runner.Warp(bridge.Start - 14, -1);
    stage.Frames(60);
    runner.Warp(bridge.Start - 14, -1);
    const float edge = bridge.UpperY;
    while (runner.State().X < bridge.Start - 0.5f)
    {
        stage.Frames(1);
        ASSERT_GT(Camera::Main()->Owner().Position().Y, edge + 1) << runner.State().X;
    }
}

TEST(RaceScene, HasOldBridgesDownForWhoReturns)
{
    RunningRace stage;
    RunningRace::Session().SelectedLevel = {0, 8, true};
    RaceController& race = stage.Load();
    while (race.Race()->RaceTick() < 60)
        stage.Frames(1);
    const Core::TrackQuery& track = race.PlayerSim()->Track();
    const_cast<Core::TrackQuery&>(track).UpdateCollapses(track.Bridges().front().End + 100, 0);
    race.Stage().Jump();
    stage.Frames(1);
    EXPECT_FALSE(Scenes::Current().Find("BridgeDeck_0")->IsActive());
}

TEST(RaceScene, StandsStillWhilePaused)
{
    RunningRace stage;
    RaceController& race = stage.Load();
    stage.Frames(400);
    const std::int32_t tick = race.Race()->Tick();
    for (const auto what : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
        stage.Pointer(what, stage.PlaceOf("pause"));
    stage.Frames(1);
    EXPECT_TRUE(race.Paused());
    stage.Key(Keys::Space, true);
    stage.Frames(30);
    EXPECT_EQ(race.Race()->Tick(), tick);
    stage.Key(Keys::Space, false);
    stage.Frames(1);

    race.SetPaused(false);
    stage.Frames(5);
    EXPECT_GE(race.Race()->Tick(), tick + 4);
    EXPECT_TRUE(race.PlayerSim()->State().Grounded); // what was pressed meanwhile is forgotten

    race.SetPaused(true);
    race.Restart();
    EXPECT_FALSE(race.Paused());
    EXPECT_FALSE(race.MenuAvailable());
    race.SetPaused(true); // it is over
    EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST(RaceScene, BeginsAnotherLapOfTheCampOnTheGround)
{
    RunningRace stage;
    RunningRace::Session().RequestCamp({.Step = Core::Meta::CampStep::Race, .IsChained = true});
    const RaceController& race = stage.Load();
    for (int frame = 0; frame < LongestRace && !race.Camp()->OffersLap(); ++frame)
        stage.Frames(1);
    stage.Key(Keys::Space, true);
    stage.Key(Keys::Space, false);
    stage.Frames(3);
    race.Camp()->LapAgain();
    stage.Frames(1);
    EXPECT_FALSE(race.Camp()->OffersLap());
    EXPECT_TRUE(race.PlayerSim()->State().Grounded); // what was pressed before is forgotten
}

// The program may end while the others still run.
TEST(RaceScene, BooksTheRaceAtTheLine)
{
    RunningRace stage;
    Services::GameSession& session = RunningRace::Session();
    session.SelectedLevel = {0, 10, false};
    Services::SaveService::State() = {};
    const auto onDisk = []
    {
        Core::Meta::SaveEnvelope envelope;
        FromJson(Files::ReadText(Services::SaveService::FilePath()), envelope);
        Core::Meta::MetaState state;
        FromJson(envelope.Data, state);
        return state;
    };
    for (const bool isSentAway : {false, true})
    {
        RaceController& race = stage.Load();
        EXPECT_FALSE(session.Last.HasReward) << "what the race before brought";
        while (!race.Race()->Started())
            stage.Frames(1);
        const_cast<Core::RunnerSim&>(*race.PlayerSim()).Warp(race.Race()->Track().Length() - 3, -1);
        while (!race.PlayerFinished())
            stage.Frames(1);
        const Core::Meta::MetaState kept = onDisk();
        ASSERT_TRUE(race.MenuAvailable()) << "nobody else is there yet";
        EXPECT_EQ(kept.StarsAt(0, 10), 3);
        EXPECT_EQ(kept.RacesPlayed, 1 + isSentAway);
        EXPECT_GE(kept.Coins, 30);
        EXPECT_EQ(kept.WorldTrophies, 1);
        if (isSentAway)
        {
            stage.App().PauseChanged(true);
            race.SetPaused(false); // and is back
        }
        while (race.MenuAvailable())
            stage.Frames(1);
        EXPECT_EQ(Services::SaveService::State().Coins, kept.Coins) << "once";
        EXPECT_EQ(session.Last.Stars, 3);
        EXPECT_EQ(session.Last.PreviousStars, isSentAway ? 3 : 0);
    }
}

TEST(RaceScene, ShowsTheResultsAtOnceToWhoAsksForThem)
{
    RunningRace stage;
    RaceController& race = stage.Load();
    while (!race.Race()->Started())
        stage.Frames(1);
    const_cast<Core::RunnerSim&>(*race.PlayerSim()).Warp(race.Race()->Track().Length() - 3, -1);
    while (!race.PlayerFinished())
        stage.Frames(1);
    race.SetPaused(true);
    race.ExitRace();
    stage.Frames(2);
    EXPECT_TRUE(race.HasLeft());
}

// In a cup all players race alike; otherwise no two races hand out the same items.
TEST(RaceScene, HasItsOwnChanceOutsideOfCups)
{
    RunningRace stage;
    Services::GameSession& session = RunningRace::Session();
    session.DebugSeed = 0;
    session.SelectedLevel = {0, 3, false};
    const std::uint32_t first = stage.Load().Stage().Seed;
    EXPECT_NE(stage.Load().Stage().Seed, first);
    session.RequestCup(0, 5, 2);
    const std::uint32_t cup = stage.Load().Stage().Seed;
    session.RequestCup(0, 5, 2);
    EXPECT_EQ(stage.Load().Stage().Seed, cup);
}

TEST(RaceScene, ForgetsRequestsThatItCantFulfil)
{
    RunningRace stage;
    Services::GameSession& session = RunningRace::Session();
    session.Clear();
    session.Next = Services::RaceRequest{.IsGuided = true, .IsReplay = true}; // there is nothing to see again
    const RaceController& race = stage.Load();
    EXPECT_FALSE(race.IsReplay());
    EXPECT_TRUE(race.Tutorial());
    EXPECT_FALSE(std::get<Services::RaceRequest>(session.Next).IsGuided) << "it was taken";
}
}
