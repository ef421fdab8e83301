/*
 * Runs a small race in step with the frames and checks which effects AbilityFxView and LightningFx
 * show. Tests start an ability, write a runner's state or call for a strike, let frames pass and
 * look up the effects by name. The view is given two accounts of the race, the field's own and
 * Truth, because some effects wait until Truth has them.
 */
#include <gtest/gtest.h>

#include "Core/Items/ItemField.h"
#include "Core/Race/Truth.h"
#include "Engine/Application.h"
#include "Engine/Scene/Scene.h"
#include "Items/AbilityFxView.h"
#include "Items/LightningFx.h"

namespace Tornik::Items
{
namespace
{
// Three runners ten metres apart, of which the first has water. The race runs with the frames.
class AbilityFxTest : public testing::Test
{
protected:
    AbilityFxTest()
    {
        for (int i = 0; i < 3; ++i)
        {
            Field.Put(i, 100 + 10 * static_cast<float>(i));
            Bodies.push_back(&Scenes::Current().Add("Runner"));
        }
        View = &Root.Add<AbilityFxView>();
        View->Bind(*Field.Race, &Truth, Bodies, {{}, {Core::Element::Fire}, {Core::Element::Ice}});
        Frames(1);
    }
    // One tick of the race goes with one frame. The race steps first, then Truth's news and the
    // bodies catch up, so the frame finds the bodies where this tick put them.
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
        {
            Field.Run(1);
            Truth.News.Look(*Field.Race, Truth);
            for (int runner = 0; runner < 3; ++runner)
                Bodies[static_cast<std::size_t>(runner)]->SetPosition({Field.At(runner).X, 0.5f, 0});
            _application.RunFrame();
        }
    }
    // Names count by their beginning, so Shot_ takes in Shot_0 as well as Shot_12, but only among
    // direct children of Root.
    [[nodiscard]] int Shown(const char* name) const
    {
        int count = 0;
        for (int i = 0; i < Root.ChildCount(); ++i)
            count += Root.Child(i).Name.starts_with(name) && Root.Child(i).IsActive();
        return count;
    }
    // Writes a hit straight into one state, so a test decides whether the field or Truth knows of
    // it.
    void Hit(Core::RunnerState& state, std::int32_t tick, std::int32_t from)
    {
        state.LastHitBy = Core::ItemKind::Nova;
        state.LastHitFrom = from;
        state.LastHitTick = tick;
        ++state.HitsTaken;
        state.StunRemaining = 1;
    }
    // Particles come off a runner that was hit.
    [[nodiscard]] bool IsSparkling()
    {
        // Cleared first, so only what the next four frames give off counts. Each call thus moves
        // the race on by four ticks.
        auto& particles = *Root.FindChild("Particles")->Get<ParticleSystem>();
        particles.Clear();
        Frames(4);
        return particles.Count() > 0;
    }

private:
    // Declared ahead of Root, whose initializer already asks for the current scene.
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

protected:
    Core::ItemField Field{3};
    Core::Truth Truth;
    Object& Root = Scenes::Current().Add("Abilities");
    std::vector<Object*> Bodies;
    AbilityFxView* View = nullptr;
};
}

TEST_F(AbilityFxTest, ANovaFliesToItsTargets)
{
    Field.Use(0, Core::ItemKind::Nova);
    int targets = 0;
    for (int i = 0; i < 3; ++i)
        targets += Field.Items().IsPendingTarget(0, i);
    ASSERT_GT(targets, 0);
    // Ticks until it strikes, read before the race goes on. One frame and then left + 3 more end
    // four ticks after contact.
    const int left = Field.Items().PendingAbilityContactTick(0) - Field.Race->RaceTick();
    Frames(1);
    EXPECT_EQ(Shown("Shot_"), targets);
    EXPECT_EQ(Shown("Ring_"), 1);
    Frames(left + 3);
    EXPECT_EQ(Shown("Shot_"), 0); // they have arrived as it struck
    EXPECT_GE(Shown("Ring_"), targets);
    Frames(60);
    EXPECT_EQ(Shown("Ring_"), 0);
}

TEST_F(AbilityFxTest, ASupernovaSweepsAndFallsFromTheSkyOnce)
{
    Field.Use(0, Core::ItemKind::Supernova);
    Frames(1);
    EXPECT_EQ(Shown("Shot_"), 1); // the wave
    int drops = 0;
    bool wasShown = false;
    for (int i = 0; i < 180; ++i)
    {
        Frames(1);
        const bool isShown = Shown("Shot_") >= 2;
        // Counts only the change from hidden to shown: frames with 1, 2, 2, 1 shots make one drop,
        // not two.
        drops += isShown && !wasShown;
        wasShown = isShown;
    }
    EXPECT_EQ(drops, 1);
}

TEST_F(AbilityFxTest, WhatOthersDoToOthersShowsWhenItIsCertain)
{
    EXPECT_FALSE(IsSparkling());
    Hit(Field.At(2), Field.Race->RaceTick(), 1);
    EXPECT_FALSE(IsSparkling());
    Hit(Truth.States[2], Field.Race->RaceTick(), 1);
    EXPECT_TRUE(IsSparkling());
    Frames(60);
    EXPECT_FALSE(IsSparkling());
    Hit(Field.At(1), Field.Race->RaceTick(), 0); // the player's own doing, at once
    EXPECT_TRUE(IsSparkling());
}

TEST_F(AbilityFxTest, MagnetsPullOnALine)
{
    Field.At(0).MagnetRemaining = 5;
    Field.At(1).PulledRemaining = 5;
    Field.At(1).PulledBy = 0;
    Frames(30);
    // The magnet belongs to runner 0, who pulls, and the line to runner 1, who is pulled.
    EXPECT_TRUE(Root.FindChild("Magnet_0")->IsActive());
    EXPECT_NEAR(Root.FindChild("Magnet_0")->LocalScale().X, 1.8f, 0.001f);
    EXPECT_FALSE(Root.FindChild("Magnet_1")->IsActive());
    EXPECT_TRUE(Root.FindChild("MagnetField_1")->Get<LineRenderer>()->IsEnabled());
    Field.At(1).PulledRemaining = 0;
    Frames(1);
    EXPECT_FALSE(Root.FindChild("MagnetField_1")->Get<LineRenderer>()->IsEnabled());
}

TEST_F(AbilityFxTest, LightningStrikesFromTheSkyToItsTarget)
{
    Object& sky = Scenes::Current().Add("Lightning");
    auto& lightning = sky.Add<LightningFx>();
    const auto bolt = [&](const char* name) { return sky.FindChild(name)->Get<LineRenderer>(); };
    lightning.StrikeAt({5, 1, 0});
    Frames(1);
    EXPECT_TRUE(bolt("Bolt_0")->IsEnabled());
    EXPECT_EQ(bolt("Bolt_0")->Points.back(), Vec3(5, 1, 0));
    EXPECT_EQ(bolt("Bolt_0")->Points.front().Y, 17);
    EXPECT_TRUE(bolt("Bolt_1")->IsEnabled()); // its fork
    EXPECT_FALSE(bolt("Bolt_2")->IsEnabled());
    EXPECT_TRUE(sky.FindChild("Ring_0")->IsActive());
    Frames(30);
    EXPECT_FALSE(bolt("Bolt_0")->IsEnabled());
    EXPECT_FALSE(sky.FindChild("Ring_0")->IsActive());
    // No frame runs between these four, so time cannot end one before the next begins. Bolt_0 ends
    // up with the last, at X = 3.
    for (int i = 0; i < 4; ++i)
        lightning.StrikeAt({static_cast<float>(i), 0, 0});
    EXPECT_EQ(bolt("Bolt_0")->Points.back(), Vec3(3, 0, 0)); // the oldest makes room
}
}
