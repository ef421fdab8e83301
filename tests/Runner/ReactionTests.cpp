#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Race/RunnerState.h"
#include "Runner/Elastic.h"
#include "Runner/ElementReaction.h"
#include "Runner/IceBlock.h"
#include "Runner/RunnerGag.h"
#include "Runner/SlimeEffects.h"
#include "Runner/Vfx/VfxPlayer.h"

namespace Tornik::Runner
{
namespace
{
using Kind = ElementReaction::Kind;
constexpr float Frame = 1.0f / 60;

struct Body final : IReactionBody
{
    void SetCrush(float amount) override { Crush = amount; }
    void SetSpin(float) override {}
    void SetLift(float meters) override { Highest = std::max(Highest, meters); }
    void SetIce(bool on) override { HasIce = on; }
    void SetTip(float degrees) override { Tip = degrees; }
    void SetTripPose(int side) override { Trip = side; }
    void PlayCue(ReactionCue cue) override { Cues.push_back(cue); }

    float Crush = 0;
    float Highest = 0;
    float Tip = 0;
    int Trip = 0;
    bool HasIce = false;
    std::vector<ReactionCue> Cues;
};

struct ElementReactionTest : testing::Test
{
    void Run(float seconds, bool isStunned)
    {
        for (int i = 0; i < static_cast<int>(seconds / Frame + 0.5f); ++i)
            Reaction.Step(Frame, isStunned);
    }
    Body Runner;
    ElementReaction Reaction{Runner};
};
}

TEST_F(ElementReactionTest, AStoneCrushesUntilTheStunIsOver)
{
    EXPECT_FALSE(Reaction.Begin(Kind::Crush, 0, 1));
    ASSERT_TRUE(Reaction.Begin(Kind::Crush, 2, 1));
    Run(0.1f, true);
    EXPECT_EQ(Runner.Crush, 1);
    Run(0.5f, true);
    EXPECT_EQ(Runner.Crush, 1);
    Run(Frame, false);
    EXPECT_EQ(Reaction.Active(), Kind::None);
    EXPECT_THAT(Runner.Cues, testing::ElementsAre(ReactionCue::PopBack));
    Run(1.5f, false);
    EXPECT_EQ(Runner.Crush, 0);
}

TEST_F(ElementReactionTest, EachKindMovesTheBodyInItsWay)
{
    Reaction.Begin(Kind::Ouch, 1, 1);
    Run(0.4f, true);
    EXPECT_NEAR(Runner.Highest, 0.55f, 0.005f);
    Run(Frame * 2, true); // it ends by itself, on its feet
    EXPECT_EQ(Reaction.Lift(), 0);
    EXPECT_GT(Runner.Crush, 0.2f);

    Reaction.Begin(Kind::Trip, 1, -1);
    Run(0.15f, true);
    EXPECT_EQ(Runner.Tip, -30);
    EXPECT_EQ(Runner.Trip, -1);

    Reaction.Begin(Kind::Spin, 1, 1); // which lets the other go
    EXPECT_EQ(Runner.Trip, 0);
    Run(0.5f, true);
    EXPECT_GT(Reaction.Spin(), 180);
    Run(2, false);
    EXPECT_EQ(Reaction.Spin(), 0);
    EXPECT_EQ(Runner.Tip, 0);

    Runner.Cues.clear();
    Reaction.Begin(Kind::Soak, 0.4f, 1);
    Run(0.5f, false);
    EXPECT_THAT(Runner.Cues, testing::ElementsAre(ReactionCue::Drip, ReactionCue::Drip, ReactionCue::Drip));

    Reaction.Begin(Kind::Ice, 1, 1);
    EXPECT_TRUE(Runner.HasIce);
    Reaction.Reset();
    EXPECT_FALSE(Runner.HasIce);
    EXPECT_EQ(Runner.Cues.size(), 3u);
}

// What a gag does, in order.
TEST(RunnerGag, ZapsToASkeletonAndThenToAsh)
{
    struct Log final : IGagBody
    {
        void SetGagHidden(bool hidden) override { Add(hidden ? "gone" : "back"); }
        void SetSoot(float body, float) override { Add(body > 0 ? "soot" : "clean"); }
        void SetSkeleton(bool on) override { Add(on ? "bones" : "flesh"); }
        void RespawnFlash() override { Add("flash"); }
        void PlayCue(GagCue cue) override { Add(cue == GagCue::Ash ? "ash" : "pop"); }
        void SetSlice(bool on, float) override { Add(on ? "cut" : "whole"); }
        void Add(const char* what) { Text += std::string(what) + " "; }
        std::string Text;
    };
    const auto run = [](float seconds)
    {
        Log log;
        RunnerGag gag(log);
        EXPECT_FALSE(gag.Zap(0));
        gag.Zap(seconds);
        for (int i = 0; i < 120; ++i)
            gag.Step(Frame, static_cast<float>(i) * Frame < seconds);
        return log.Text;
    };
    EXPECT_EQ(run(1), "soot bones flesh gone ash back clean flash pop ");
    EXPECT_EQ(run(0.6f), "soot bones flesh clean flash pop "); // too short to crumble

    Log log;
    RunnerGag gag(log);
    gag.Zap(1);
    gag.Slice(1);
    gag.Reset();
    EXPECT_EQ(log.Text, "soot bones flesh cut gone whole back clean ");
}

TEST(SlimeEffects, HitsLookLikeWhatCausedThem)
{
    using Core::HazardKind;
    using Core::ItemKind;
    using Fx = RaceEffects;
    struct Case
    {
        ItemKind By;
        std::int32_t From;
        HazardKind Hazard;
        std::optional<Core::Element> Element;
        EffectDefinition Fx::*Effect;
        Kind Reaction;
    };
    const Case cases[] = {
        {ItemKind::Missile, 2, {}, Core::Element::Fire, &Fx::ToonMissile, Kind::None},
        {ItemKind::Nova, 2, {}, Core::Element::Wind, &Fx::ToonHitWind, Kind::Spin},
        {ItemKind::Supernova, 9, {}, {}, &Fx::ToonHitAbility, Kind::None},
        {ItemKind::Saw, 2, HazardKind::Saw, {}, &Fx::ToonBonk, Kind::Trip},
        {ItemKind::Saw, -1, HazardKind::Saw, {}, &Fx::ToonSlice, Kind::None},
        {ItemKind::Trap, -1, HazardKind::Boulder, {}, &Fx::ToonHitStone, Kind::Crush},
        {ItemKind::Trap, -1, HazardKind::Tram, {}, &Fx::ToonHit, Kind::None},
        {ItemKind::Snowman, 2, {}, {}, &Fx::ToonHitIce, Kind::Ice},
    };
    for (const Case& one : cases)
    {
        Core::RunnerState hit;
        hit.LastHitBy = one.By;
        hit.LastHitFrom = one.From;
        hit.LastHazard = one.Hazard;
        const auto look = SlimeEffects::LookOf(hit, one.Element);
        EXPECT_EQ(look.Effect, one.Effect) << static_cast<int>(one.By);
        EXPECT_EQ(look.Reaction, one.Reaction) << static_cast<int>(one.By);
    }
}

TEST(VfxPlayer, PlaysLessOnWeakDevicesButNeverNothing)
{
    const std::tuple<int, float, int> cases[] = {{1, 0.45f, 1},  {2, 0.45f, 1}, {10, 0.45f, 4}, {5, 0.7f, 4},
                                                 {15, 0.7f, 10}, {0, 1, 0},     {3, 0, 0}};
    for (const auto& [count, budget, expected] : cases)
        EXPECT_EQ(VfxPlayer::CountFor(count, budget), expected) << count;
    EXPECT_NEAR(Elastic(0.57f), 1.386f, 0.001f);
}
}
