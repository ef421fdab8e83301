#include <gtest/gtest.h>

#include "Core/Lessons/CampSession.h"
#include "Core/Lessons/CampTiming.h"

namespace Tornik::Core::Lessons
{
namespace
{
constexpr double Frame = 1.0 / 60;
constexpr CampStep Lessons[] = {CampStep::Jump,  CampStep::Duck,  CampStep::Slam, CampStep::Box,
                                CampStep::Dodge, CampStep::Skill, CampStep::Vault};

struct Pad final : IRunnerInput
{
    std::function<RunnerInputFrame(const RunnerState&, const TrackQuery&, std::int32_t)> Press;
    RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) override
    {
        return Press ? Press(state, track, tick) : RunnerInputFrame::None;
    }
};

// Notes when somebody presses, as the player's own input does.
struct Hand final : IRunnerInput
{
    explicit Hand(std::shared_ptr<IRunnerInput> mind) : Mind(std::move(mind)) {}
    RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) override
    {
        const RunnerInputFrame frame = Mind->Next(state, track, tick);
        const bool ducks = frame.SlidePressed || frame.SlamPressed || frame.DuckHeld;
        if (frame.JumpPressed)
            Pressed.Jump = tick;
        if (ducks && !std::exchange(IsDucking, ducks))
            Pressed.Duck = tick;
        IsDucking = ducks;
        return frame;
    }
    std::shared_ptr<IRunnerInput> Mind;
    CampSession::Presses Pressed;
    bool IsDucking = false;
};

struct Lesson
{
    explicit Lesson(CampStep step, std::shared_ptr<IRunnerInput> input = {}, bool isWarmup = false)
        : Strip(CampStrip::Of(step, isWarmup)), Session(Strip, isWarmup, {}, input ? input : std::make_shared<Pad>(),
                                                        std::array<Element, 4>{}, {}, PressesOf(input))
    {
    }
    static std::function<CampSession::Presses()> PressesOf(const std::shared_ptr<IRunnerInput>& input)
    {
        const auto hand = std::dynamic_pointer_cast<Hand>(input);
        return hand ? std::function([hand] { return hand->Pressed; }) : nullptr;
    }
    // Seconds until it's over, or the limit.
    double Run(double seconds, const std::function<void()>& after = {})
    {
        const double end = Now + seconds;
        while (Now < end && !Session.Director().Passed() && !Session.Director().EndReached())
        {
            Session.Step(Now += Frame);
            if (after)
                after();
        }
        return Now;
    }

    std::shared_ptr<const CampStrip> Strip;
    CampSession Session;
    double Now = 0;
};

TEST(CampStrip, LaysTheGatesWhereTheMovesAre)
{
    const auto duck = CampStrip::Of(CampStep::Duck, false);
    EXPECT_EQ(duck->Gates.size(), 6u);
    EXPECT_EQ(duck->ExitX, duck->Gates[4].End + 4);
    const auto dodge = CampStrip::Of(CampStep::Dodge, false);
    EXPECT_EQ(dodge->Gates[0].Start, 32);
    EXPECT_EQ(dodge->ExitX, 203);
    const auto any = CampStrip::Of(static_cast<CampStep>(42), false);
    EXPECT_EQ(any->Gates.size(), 8u);
    EXPECT_EQ(any->BoxItems.size(), any->Track->ItemBoxes().size());
    const auto jump = CampStrip::Of(CampStep::Jump, false);
    const std::int32_t early[] = {30, 24, 18, 12};
    for (std::int32_t order = 0; order < 4; ++order)
        EXPECT_EQ(CampTiming::BufferTicks(CampStep::Jump, order, 4), early[order]);
    EXPECT_FALSE(CampTiming::NeedsHold(*jump, jump->Gates[0]));
    EXPECT_TRUE(CampTiming::NeedsHold(*jump, jump->Gates[5]));
}

// Whoever does what the coach does passes every lesson, and the coach has something to show first.
TEST(CampSession, IsPassedByTheCoach)
{
    for (const CampStep step : Lessons)
    {
        SCOPED_TRACE(CampStrip::Title(step));
        Lesson lesson(step, CampSession::CoachPilot(*CampStrip::Of(step, false)));
        EXPECT_TRUE(lesson.Session.BeginDemo(lesson.Now, false));
        lesson.Run(10, [&] { EXPECT_EQ(lesson.Session.Rewinds(), 0); });
        EXPECT_FALSE(lesson.Session.DemoActive());
        lesson.Run(180, [&] { lesson.Session.ReleaseFreeze(); });
        EXPECT_TRUE(lesson.Session.Director().Passed()) << lesson.Session.Director().Successes();
    }
}

TEST(CampSession, CountsEveryRightPress)
{
    for (const CampStep step : Lessons)
    {
        SCOPED_TRACE(CampStrip::Title(step));
        Lesson lesson(step, std::make_shared<Hand>(CampSession::CoachPilot(*CampStrip::Of(step, false))));
        lesson.Session.Begin(0);
        EXPECT_LT(lesson.Run(60, [&] { lesson.Session.ReleaseFreeze(); }), 40);
        EXPECT_TRUE(lesson.Session.Director().Passed());
        EXPECT_EQ(lesson.Session.Rewinds(), 0);
    }
}

// However badly it went before: from any moment on, playing well is enough.
TEST(CampSession, CanAlwaysBePassed)
{
    for (const CampStep step : Lessons)
        for (std::uint32_t seed = 1; seed <= 40; ++seed)
        {
            SCOPED_TRACE(CampStrip::Title(step));
            SCOPED_TRACE(seed);
            const auto coach = CampSession::CoachPilot(*CampStrip::Of(step, false));
            const auto wild = std::make_shared<Pad>();
            DeterministicRandom dice(seed);
            const float wildness = dice.NextFloat() * 0.1f;
            bool isWild = true;
            wild->Press = [&](const RunnerState& s, const TrackQuery& track, std::int32_t tick)
            {
                RunnerInputFrame frame = coach->Next(s, track, tick);
                if (!isWild)
                    return frame;
                const auto strikes = [&] { return dice.NextFloat() < wildness; };
                frame.JumpPressed = strikes() || (frame.JumpPressed && !strikes());
                frame.SlidePressed = frame.SlamPressed = strikes();
                frame.DuckHeld = strikes() || (frame.DuckHeld && seed % 3 != 0);
                frame.ItemPressed |= strikes();
                frame.AbilityPressed |= strikes();
                return frame;
            };
            Lesson lesson(step, std::make_shared<Hand>(wild));
            lesson.Session.Begin(0);
            lesson.Run(20 + seed, [&] { lesson.Session.ReleaseFreeze(); });
            isWild = false;
            lesson.Run(90, [&] { lesson.Session.ReleaseFreeze(); });
            EXPECT_TRUE(lesson.Session.Director().Passed()) << lesson.Session.Director().Successes();
        }
}

// Presses what the coach says, as soon as one can after it says so, and nothing else.
TEST(CampSession, IsPassedByFollowingTheWords)
{
    for (const double reaction : {0.1, 0.2, 0.3})
        for (const CampStep step : Lessons)
        {
            SCOPED_TRACE(CampStrip::Title(step));
            SCOPED_TRACE(reaction);
            const auto pad = std::make_shared<Pad>();
            Lesson lesson(step, pad);
            double pressed = -1;
            pad->Press = [&](const RunnerState& s, const TrackQuery&, std::int32_t tick)
            {
                const CoachPrompt& prompt = lesson.Session.Director().Prompt();
                RunnerInputFrame frame;
                frame.JumpHeld = prompt.Hold || !s.Grounded;
                const bool isDodgeDue = s.ThreatContactTick >= 0 && s.ThreatContactTick - tick <= 6;
                if (!prompt.Active || prompt.Wait || lesson.Now - prompt.Since < reaction ||
                    (prompt.Lesson == LessonId::Dodge && !isDodgeDue) ||
                    (pressed == prompt.Since && prompt.Lesson != LessonId::Dodge))
                    return frame;
                pressed = prompt.Since;
                frame.JumpPressed = prompt.Target == CoachTarget::Jump;
                frame.SlidePressed = frame.SlamPressed = frame.DuckHeld = prompt.Target == CoachTarget::Duck;
                frame.ItemPressed = prompt.Target == CoachTarget::Item;
                frame.AbilityPressed = prompt.Target == CoachTarget::Skill;
                return frame;
            };
            lesson.Session.Begin(0);
            lesson.Run(180, [&] { lesson.Session.ReleaseFreeze(); });
            EXPECT_TRUE(lesson.Session.Director().Passed()) << lesson.Session.Director().Successes();
        }
}

// A gate missed on purpose is tried again for as long as it takes, more and more slowly, and counts once.
TEST(CampSession, LetsOneTryAgain)
{
    for (const CampStep step : Lessons)
    {
        SCOPED_TRACE(CampStrip::Title(step));
        const auto strip = CampStrip::Of(step, false);
        const auto coach = CampSession::CoachPilot(*strip);
        const auto pad = std::make_shared<Pad>();
        Lesson lesson(step, pad);
        bool isLazy = true;
        pad->Press = [&](const RunnerState& s, const TrackQuery& track, std::int32_t tick)
        { return isLazy ? RunnerInputFrame::None : coach->Next(s, track, tick); };
        lesson.Session.Begin(0);
        float slowest = 1;
        lesson.Run(240,
                   [&]
                   {
                       const CampDirector& director = lesson.Session.Director();
                       slowest = std::min(slowest, director.SlowScale());
                       isLazy = director.Errors() < 7;
                       EXPECT_LE(director.Successes(), isLazy ? 0 : strip->Needed);
                       lesson.Session.ReleaseFreeze();
                   });
        const CampDirector& director = lesson.Session.Director();
        EXPECT_TRUE(director.Passed()) << director.Successes();
        EXPECT_EQ(director.Errors(), 7);
        EXPECT_EQ(director.Attempts(), 7 + strip->Needed);
        EXPECT_LT(slowest, 0.5f);
    }
}
}
}
