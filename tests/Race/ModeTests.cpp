#include <gtest/gtest.h>

#include "Core/Meta/Story/PlayerMastery.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Race/Modes/CampLesson.h"
#include "Race/Modes/Demonstration.h"
#include "Runner/RunnerView.h"
#include "RunningRace.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Race
{
using Core::ItemKind;
using Core::Lessons::CampStep;
using Core::Lessons::DemoVariant;

namespace
{
const Services::CampRequest* LessonAsked()
{
    return std::get_if<Services::CampRequest>(&RunningRace::Session().Next);
}
}

// The coach goes first, then it's the player's turn, over and over.
TEST(Demonstration, LetsThePlayerTryWhatTheCoachHasShown)
{
    RunningRace stage;
    RunningRace::Session().Next = Services::DemoRequest{ItemKind::Missile, DemoVariant::Counter};
    const RaceController& race = stage.Load();
    EXPECT_TRUE(std::get_if<Services::RaceRequest>(&RunningRace::Session().Next)) << "it was taken";
    ASSERT_TRUE(race.Demo());
    Demonstration& demo = *race.Demo();
    EXPECT_EQ(race.PlayerIndex(), 2);
    EXPECT_TRUE(demo.CoachTurn());
    bool wasPrompted = false;
    bool wasSlow = false;
    const auto runLoop = [&]
    {
        for (const std::int32_t loop = demo.Loops(); demo.Loops() == loop;)
        {
            stage.Frames(1);
            wasPrompted |= race.Prompt().Active;
            wasSlow |= race.SlowScale() < 1;
        }
    };
    Services::SaveService::State().DodgeHintDone = false;
    runLoop();
    EXPECT_EQ(demo.LastVerdict(), Demonstration::Verdict::Shown);
    EXPECT_FALSE(Services::SaveService::State().DodgeHintDone) << "the coach's dodge isn't the player's";
    EXPECT_FALSE(demo.CoachTurn());
    EXPECT_TRUE(wasPrompted && wasSlow);
    runLoop(); // without a finger on the screen
    EXPECT_EQ(demo.LastVerdict(), Demonstration::Verdict::Missed);
    EXPECT_EQ(demo.VerdictLoop(), 1);
    EXPECT_EQ(race.PlayerSim()->State().X, 25) << "a loop begins where the last one did";

    while (demo.VerdictLoop() != demo.Loops())
        stage.Frames(1);
    demo.Restart();
    EXPECT_NE(demo.VerdictLoop(), demo.Loops()) << "what went wrong before isn't said of the new try";
}

TEST(Demonstration, RingsWhomTheMissileIsAboutToHit)
{
    RunningRace stage;
    RunningRace::Session().Next = Services::DemoRequest{ItemKind::Missile, DemoVariant::Counter};
    const RaceController& race = stage.Load();
    Ui::Panel& panel = Ui::Panel::Current();
    const Ui::Element& ring = *panel.Root().FindClass("hud-dodge--me");
    int ringed = 0;
    while (race.Demo()->Loops() < 1)
    {
        stage.Frames(1);
        const bool isThreatened = race.PlayerSim()->State().ThreatContactTick >= 0;
        EXPECT_EQ(panel.Root().Find("btn-slide")->HasClass("control--threat"), isThreatened);
        if (!isThreatened)
            continue;
        ++ringed;
        const Vec3 body = race.Stage().PlayerView()->Owner().Position() + Vec3{0, 0.55f, 0};
        const Vec2 off = ring.WorldRect().Center() - *panel.FromWorld(*Camera::Main(), body);
        EXPECT_LT(Length(off), 1) << "where the camera of this frame shows it";
        EXPECT_TRUE(ring.FindClass("hud-dodge__badge")->IsShown());
    }
    EXPECT_GT(ringed, 60);
}

TEST(Demonstration, CanBeLeftWhileTheCurtainStillOpens)
{
    RunningRace stage;
    const auto flow = std::make_shared<Services::SceneFlow>();
    Services::ServiceLocator::Register(flow);
    Scenes::Kept().Add("Overlay").Add<Services::SceneOverlay>();
    Scenes::Define("MainMenu", [](Scene&) {});
    RunningRace::Session().Next = Services::DemoRequest{ItemKind::Boost, DemoVariant::Use};
    flow->LoadAsync(Core::GameScene::Race).Forget();
    for (int frame = 0; frame < 600 && Scenes::Current().GetAll<RaceController>().empty(); ++frame)
        stage.Frames(1);
    stage.Frames(3);
    ASSERT_TRUE(flow->IsLoading());
    Scenes::Current().GetAll<RaceController>().front()->Demo()->Exit();
    stage.Frames(300);
    EXPECT_EQ(Scenes::Current().Name, "MainMenu");
    Services::ServiceLocator::Clear();
}

TEST(Demonstration, OfAnItemWithoutACounterIsWatched)
{
    RunningRace stage;
    RunningRace::Session().Next = Services::DemoRequest{ItemKind::Ghost, DemoVariant::Counter};
    EXPECT_EQ(stage.Load().Demo()->Scenario().Variant, DemoVariant::Use);
}

TEST(Demonstration, HasNoButtonsForItemsToFlyFrom)
{
    RunningRace stage;
    RunningRace::Session().Next = Services::DemoRequest{ItemKind::Shield, DemoVariant::Use};
    const RaceController& race = stage.Load();
    std::int32_t used = 0;
    while (race.Demo()->Loops() < 1)
    {
        stage.Frames(1);
        used = std::max(used, race.PlayerSim()->State().ItemsUsed);
        for (const Ui::Element* const icon : Ui::Panel::Current().Root().Find("flights")->All("hud-flight"))
            ASSERT_TRUE(icon->HasClass("hidden"));
    }
    EXPECT_GT(used, 0);
}

TEST(Demonstration, IsNoHitOfThePlayers)
{
    RunningRace stage;
    RunningRace::Session().Next = Services::DemoRequest{ItemKind::Saw, DemoVariant::Use};
    const RaceController& race = stage.Load();
    std::int32_t hits = 0;
    while (race.Demo()->Loops() < 1)
    {
        stage.Frames(1);
        hits = std::max(hits, race.PlayerSim()->State().HitsDealt);
    }
    EXPECT_GT(hits, 0);
    EXPECT_EQ(Core::Meta::PlayerMastery::DealtWith(Services::SaveService::State(), ItemKind::Saw), 0);
}

// From the camera's way in to the coins, by the coach's hand. Nothing is stuck and nothing is paid twice.
TEST(CampLesson, LeadsFromOneLessonToTheNext)
{
    RunningRace stage;
    Services::GameSession& session = RunningRace::Session();
    session.DebugCoach = true;
    const std::int32_t before = Services::SaveService::State().Coins;
    Services::SaveService::State().CampStep = 1;
    for (const bool isRepeated : {false, true})
    {
        session.RequestCamp({.Step = CampStep::Jump});
        const RaceController& race = stage.Load();
        ASSERT_TRUE(race.Camp());
        const CampLesson& lesson = *race.Camp();
        for (int frame = 0; frame < 60 * 60 && !lesson.Passed(); ++frame)
            stage.Frames(1);
        ASSERT_TRUE(lesson.Passed());
        EXPECT_EQ(lesson.Coins(), isRepeated ? 0 : 10);
        EXPECT_FALSE(LessonAsked());
        stage.Frames(300);
        EXPECT_TRUE(isRepeated || (LessonAsked()->IsChained && LessonAsked()->Step == CampStep::Duck));
    }
    EXPECT_EQ(Services::SaveService::State().Coins, before + 10);
    session.DebugCoach = false;
    session.Next = {};
}

// The first missile waits for whoever has never ducked, and everything else with it.
TEST(CampLesson, StopsTimeUntilThePlayerDucks)
{
    RunningRace stage;
    RunningRace::Session().RequestCamp({.Step = CampStep::Dodge, .IsChained = true});
    RaceController& race = stage.Load();
    const CampLesson& lesson = *race.Camp();
    for (int frame = 0; frame < 60 * 60 && !lesson.Frozen(); ++frame)
        stage.Frames(1);
    ASSERT_TRUE(lesson.Frozen());
    stage.Frames(2);
    const std::int32_t tick = race.Race()->RaceTick();
    const double before = Clock::Frame().Game;
    stage.Frames(120);
    EXPECT_EQ(race.Race()->RaceTick(), tick);
    EXPECT_EQ(Clock::Frame().Game, before);
    const double lessonTime = race.LessonTime();
    race.SetPaused(true);
    for (const bool isDown : {true, false}) // the way through the menu is no move
    {
        stage.Key(Keys::S, isDown);
        stage.Frames(10);
    }
    race.SetPaused(false);
    EXPECT_EQ(race.LessonTime(), lessonTime);
    stage.Frames(2);
    EXPECT_TRUE(lesson.Frozen());
    stage.Key(Keys::S, true);
    stage.Frames(60);
    EXPECT_GT(race.Race()->RaceTick(), tick);
    stage.Key(Keys::S, false);
    stage.Frames(120);
    EXPECT_EQ(lesson.Director().Successes(), 1);
    EXPECT_EQ(lesson.Director().Errors(), 0);
}

TEST(CampLesson, LeavesNoRingOfADemonstrationThatIsTappedAway)
{
    RunningRace stage;
    RunningRace::Session().CampLessonsStarted = 1 << static_cast<std::int32_t>(CampStep::Dodge); // else it must be seen
    RunningRace::Session().RequestCamp({.Step = CampStep::Dodge, .IsChained = true});
    RaceController& race = stage.Load();
    const Ui::Element& ring = *Ui::Panel::Current().Root().FindClass("hud-dodge--me");
    for (int frame = 0; frame < 60 * 60 && race.PlayerSim()->State().ThreatContactTick < 0; ++frame)
        stage.Frames(1);
    ASSERT_TRUE(ring.IsShown() && race.Camp()->Session().DemoSkippable());
    race.Camp()->SkipDemo();
    stage.Frames(2);
    EXPECT_FALSE(ring.IsShown());
}

TEST(CampLesson, TeachesNobodyToDuckWhoOnlyWatches)
{
    RunningRace stage;
    Services::SaveService::State().DodgeHintDone = false;
    RunningRace::Session().RequestCamp({.Step = CampStep::Dodge, .In = Services::CampRequest::Order::Watch});
    const RaceController& race = stage.Load();
    ASSERT_TRUE(race.Camp()->Watched());
    for (int frame = 0; frame < 60 * 60 && !race.Camp()->Passed(); ++frame)
        stage.Frames(1);
    EXPECT_GT(race.PlayerSim()->State().Dodges, 0);
    EXPECT_FALSE(Services::SaveService::State().DodgeHintDone);
    stage.Frames(90);
    const auto* const reward = Ui::Panel::Current().Root().FindClass<Ui::Label>("hud-camp__chip--coin");
    ASSERT_TRUE(reward) << "what doing it oneself would bring";
    EXPECT_EQ(reward->Text(), "Kendin geçince +10 coin");
}

// What the coach shows lies further on, and then the lesson begins at its start.
TEST(CampLesson, KeepsWhoeverRunsInThePicture)
{
    RunningRace stage;
    RunningRace::Session().RequestCamp({.Step = CampStep::Jump, .IsChained = true});
    const RaceController& race = stage.Load();
    bool wasShown = false;
    for (int frame = 0; frame < 60 * 12; ++frame)
    {
        stage.Frames(1);
        wasShown |= race.Camp()->Session().DemoActive();
        const auto place = Camera::Main()->ToViewport(race.Stage().PlayerView()->Owner().Position());
        EXPECT_TRUE(place && place->X > 0 && place->X < 1) << "frame " << frame;
    }
    EXPECT_TRUE(wasShown && !race.Camp()->Session().DemoActive());
}

// A pause, a restart and leaving, in the middle of each lesson.
TEST(CampLesson, CanBeLeftAtAnyTime)
{
    RunningRace stage;
    for (std::int32_t step = 0; step <= 8; ++step)
        for (const int after : {20, 300, 900})
        {
            RunningRace::Session().RequestCamp({.Step = static_cast<CampStep>(step == 8 ? 10 : step)});
            RaceController& race = stage.Load();
            ASSERT_TRUE(race.Camp());
            const auto lesson = race.Camp()->Lesson();
            stage.Frames(after);
            if (!race.MenuAvailable()) // passed already
                continue;
            race.SetPaused(true);
            stage.Frames(5);
            race.Restart();
            EXPECT_TRUE(LessonAsked() && LessonAsked()->Step == lesson);
            RaceController& again = stage.Load();
            stage.Frames(after);
            again.ExitRace();
            EXPECT_FALSE(LessonAsked());
            EXPECT_FALSE(again.Paused());
        }
}
}
