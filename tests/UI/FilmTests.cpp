#include <cmath>

#include <gtest/gtest.h>

#include "UI/Film/BeatWarp.h"

namespace Tornik::UI
{
namespace
{
const IntroScript::CameraPose Home{{0.3f, 2.45f, -9.1f}, Quaternion::Euler(5, 0, 0), 38};

void ExpectSame(const IntroScript::CameraPose& a, const IntroScript::CameraPose& b, const char* where)
{
    EXPECT_LT(Length(a.Position - b.Position), 1e-3f) << where;
    EXPECT_LT(Angle(a.Rotation, b.Rotation), 0.1f) << where;
    EXPECT_NEAR(a.Fov, b.Fov, 1e-3f) << where;
}
}

TEST(FilmTest, FliesFromTheCourseHomeWithoutACut)
{
    for (const IntroPlan& plan : {IntroScript::Alps(), IntroScript::Istanbul()})
    {
        const auto& shots = plan.Shots;
        for (std::size_t i = 0; i + 1 < shots.size(); ++i)
            EXPECT_EQ(shots[i].End, shots[i + 1].Start) << shots[i].Name;
        for (std::size_t i = shots.size() - 4; i + 1 < shots.size(); ++i) // line-up, bridge, landing, settling
            ExpectSame(IntroScript::CameraAt(shots[i], 1, Home, plan.Stage),
                       IntroScript::CameraAt(shots[i + 1], 0, Home, plan.Stage), shots[i + 1].Name);
        ExpectSame(IntroScript::CameraAt(shots.back(), 0.4f, Home, plan.Stage), Home, "home");
    }
    for (std::int32_t home = -1; home < 5; ++home)
        EXPECT_STREQ(IntroScript::PlanFor(home).Shots.front().Name, home == 4 ? "Boğaz" : "Şafak") << home;
    EXPECT_NEAR(IntroScript::FitFov(46, 4.0f / 3, 16.0f / 9), 59.017f, 0.01f);
    EXPECT_EQ(IntroScript::FitFov(46, 2, 16.0f / 9), 46);
}

TEST(FilmTest, DropsItsCastOntoTheGround)
{
    const IntroPlan plan = IntroScript::Alps();
    const auto& lineup = plan.Shots[4].Actors;
    const float xs[] = {-18, -18.95f, -17.05f, -19.9f, -16.1f};
    for (std::size_t i = 0; i < std::size(xs); ++i)
        EXPECT_NEAR(lineup[i].X0, xs[i], 1e-3f);

    const auto at = [&](float time) { return IntroScript::ActorAt(lineup[0], time, 0.5f, plan.Stage); };
    EXPECT_FALSE(at(0.04f).IsVisible);
    EXPECT_NEAR(at(0.05f).Air, 2.4f, 1e-3f);
    EXPECT_EQ(at(0.1f).Clip, Runner::RigClip::Jump);
    EXPECT_EQ(at(0.42f).Air, 0);
    EXPECT_EQ(at(0.42f).Clip, Runner::RigClip::Win);
    EXPECT_NEAR(at(0.42f).Position.Y, 0.5f, 1e-3f);
}

TEST(FilmTest, CutsOnTheMusic)
{
    const IntroPlan plan = IntroScript::Alps();
    for (const float beatsPerMinute : {92.0f, 100.0f, 108.0f, 140.0f})
    {
        const float beat = 60 / beatsPerMinute, first = beat * 0.3f;
        const BeatWarp warp(plan, first, beat);
        for (const IntroShot& shot : plan.Shots)
        {
            const float at = warp.FromScript(shot.End);
            const float halves = (at - first) / beat * 2;
            EXPECT_NEAR(halves, std::round(halves), 0.01f) << shot.Name;
            EXPECT_NEAR(at, shot.End, beat / 4 + 0.01f) << shot.Name;
            EXPECT_NEAR(warp.ToScript(at), shot.End, 1e-3f) << shot.Name;
        }
    }
    const BeatWarp silent(plan, 0, 0);
    EXPECT_NEAR(silent.ToScript(5.5f), 5.5f, 1e-3f);
}
}
