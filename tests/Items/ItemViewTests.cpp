/*
 * Checks that the views of item boxes and of things on the course show what the item state says.
 * Tests put a view under an object, write state through a snapshot or right into a runner, run
 * frames and look up the results by name. Frames do not step the race, so what is seen comes from
 * the written state and the number of frames. Three tests do without the fixture: StepLerp is
 * plain arithmetic, and the hill and the ferry need courses of their own.
 */
#include <gtest/gtest.h>

#include "Core/Items/ItemField.h"
#include "Core/Race/CertainRace.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "Items/ItemBoxView.h"
#include "Items/ItemEffectsView.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"

namespace Tornik::Items
{
namespace
{
using Core::BoxType;
using Core::SegmentSpec;

// Capture notes where a thing is at a step, and At blends between the last two captures by a share
// from 0 to 1. Between 10 and 14, one half gives 12. A step of 4 still slides, but one of 4.01, to
// 18.01, jumps at once. A thing captured as absent has no earlier place to slide from, and before
// the first capture At returns the fallback.
TEST(StepLerp, SlidesSteadyThingsAndJumpsWithOthers)
{
    StepLerp lerp(1);
    EXPECT_EQ(lerp.At(0, 0.5f, {7, 1}), Vec2(7, 1));
    lerp.Capture(0, true, 10, 1);
    EXPECT_EQ(lerp.At(0, 0, {}), Vec2(10, 1));
    lerp.Capture(0, true, 14, 1);
    EXPECT_EQ(lerp.At(0, 0, {}), Vec2(10, 1));
    EXPECT_EQ(lerp.At(0, 0.5f, {}), Vec2(12, 1));
    EXPECT_EQ(lerp.At(0, 1, {}), Vec2(14, 1));
    lerp.Capture(0, true, 18.01f, 1);
    EXPECT_EQ(lerp.At(0, 0, {}).X, 18.01f);
    lerp.Capture(0, false, 0, 0);
    lerp.Capture(0, true, 19, 1); // anew, however near
    EXPECT_EQ(lerp.At(0, 0, {}).X, 19);
}

// A race of two on a course with boxes: 0 on the ground and 1 above it to choose from, then 2 for anything. Frames are
// of exactly 1/60 s and are not drawn; the race moves when a test says so.
class ItemViewTest : public testing::Test
{
protected:
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            _application.RunFrame();
    }
    // Copies the whole item state out, edits it and loads it back, so what the edit leaves alone
    // stays as it was and no tick passes.
    template <typename Edit>
    void Change(Edit&& edit)
    {
        const auto state = std::make_unique<Core::ItemSnapshot>();
        Field.Items().SaveTo(*state);
        edit(*state);
        Field.Items().LoadFrom(*state);
    }
    [[nodiscard]] Object& Find(const char* name) const { return *Root.Find(name); }

private:
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

protected:
    Core::ItemField Field{2,
                          {SegmentSpec::Flat(40), SegmentSpec::ItemBox(10, 0, Core::BoxTags::Fork),
                           SegmentSpec::Flat(40), SegmentSpec::ItemBox(10, 0, Core::BoxTags::Mixed),
                           SegmentSpec::Flat(200)}};
    Object& Root = Scenes::Current().Add("Items");
};
}

TEST_F(ItemViewTest, BoxesShowWhatTheyAreAndWhereTheyHang)
{
    auto& view = Root.Add<ItemBoxView>();
    view.Build(Field.Race->Query().SharedProfile());
    Frames(2); // not bound yet
    EXPECT_FALSE(Root.Find("ItemBoxShadow_1"));
    view.Bind(&Field.Items(), &Field.At(0));
    Frames(1);

    const auto& art = ItemBoxView::Art::OfTheGame();
    const auto mesh = [&](const char* box) { return Find(box).Get<MeshRenderer>()->Mesh; };
    EXPECT_EQ(mesh("ItemBox_0"), art.DefenseMesh);
    EXPECT_EQ(mesh("ItemBox_1"), art.AttackMesh);
    EXPECT_EQ(mesh("ItemBox_2"), art.Box->Sample().Get<MeshRenderer>()->Mesh);
    EXPECT_NEAR(Find("ItemBox_0").LocalPosition().Y, 0.95f, 0.051f);
    EXPECT_NEAR(Find("ItemBox_1").LocalPosition().Y, 2.75f, 0.051f);
    EXPECT_FALSE(Root.Find("ItemBoxShadow_0")); // its own stands right below it
    EXPECT_FLOAT_EQ(Find("ItemBoxShadow_1").LocalPosition().Y, 0.03f);

    view.Build(Field.Race->Query().SharedProfile()); // and again
    Frames(1);
    // Build must replace what it made before; if it only added, there would be more than three
    // children.
    EXPECT_EQ(Root.ChildCount(), 3);
}

TEST_F(ItemViewTest, BoxesComeBackSomeTimeAfterTheyAreTaken)
{
    // Pairs of progress and scale. Nothing shows up to 0.8; later the box is larger than its full
    // size and settles evenly: 1.12 at 0.94, 1.06 at 0.97, 1 at the end.
    const std::pair<float, float> scales[] = {{0, 0}, {0.5f, 0}, {0.8f, 0}, {0.94f, 1.12f}, {0.97f, 1.06f}, {1, 1}};
    for (const auto& [progress, scale] : scales)
        EXPECT_NEAR(ItemBoxView::RespawnScale(progress), scale, 0.001f) << progress;

    auto& view = Root.Add<ItemBoxView>();
    view.Build(Field.Race->Query().SharedProfile());
    view.Bind(&Field.Items(), nullptr);
    Change([&](Core::ItemSnapshot& s) { s.BoxRespawnTick[1] = s.Tick + Field.Items().BoxRespawnTicks(); });
    Frames(1);
    EXPECT_EQ(Find("ItemBox_1").LocalScale().X, 0);
    EXPECT_FALSE(Find("ItemBoxShadow_1").IsActive());
    EXPECT_FLOAT_EQ(Find("ItemBox_0").LocalScale().X, view.Scale);
    Change([](Core::ItemSnapshot& s) { s.BoxRespawnTick[1] = 0; });
    Frames(1);
    EXPECT_TRUE(Find("ItemBoxShadow_1").IsActive());
}

TEST_F(ItemViewTest, BoxesOfAStationFadeTogether)
{
    auto art = ItemBoxView::Art::OfTheGame();
    // Kept for comparison, since art loses its own below. Without that material the second view
    // has to show taken boxes by shrinking them to TakenFallbackScale.
    const MaterialPtr taken = art.Taken;
    auto& fading = Root.Add<ItemBoxView>(art);
    art.Taken = nullptr;
    auto& shrinking = Scenes::Current().Add("Others").Add<ItemBoxView>(art);
    for (ItemBoxView* view : {&fading, &shrinking})
    {
        view->Build(Field.Race->Query().SharedProfile());
        view->Bind(&Field.Items(), &Field.At(0));
    }
    Frames(1);
    const MaterialPtr whole = Find("ItemBox_0").Get<Renderer>()->GetMaterial();
    // One item was picked and the next box is 2, so the runner is past the whole pair: 0 and 1
    // must both look taken, though only one of them was.
    Field.At(0).ItemsPicked = 1;
    Field.At(0).NextItemBox = 2;
    Frames(1);
    for (const auto& [box, isTaken] : {std::pair{"ItemBox_0", true}, {"ItemBox_1", true}, {"ItemBox_2", false}})
    {
        EXPECT_EQ(Find(box).Get<Renderer>()->GetMaterial() == taken, isTaken) << box;
        const float scale = shrinking.Owner().Find(box)->LocalScale().X;
        EXPECT_FLOAT_EQ(scale, shrinking.Scale * (isTaken ? shrinking.TakenFallbackScale : 1)) << box;
    }
    Field.At(0).ItemsPicked = 2;
    Field.At(0).NextItemBox = 3; // which stood alone
    Frames(1);
    EXPECT_EQ(Find("ItemBox_2").Get<Renderer>()->GetMaterial(), taken);
    Field.At(0).ItemsPicked = Field.At(0).NextItemBox = 0; // a lesson begins anew
    Frames(1);
    for (const auto* const box : {"ItemBox_0", "ItemBox_1"})
        EXPECT_EQ(Find(box).Get<Renderer>()->GetMaterial(), whole) << box;
}

TEST_F(ItemViewTest, TutorialsKeepBoxesClosed)
{
    Field.Items().Tutorial = Core::TutorialRules{};
    // Box 0 gives a boost; box 1 gives nothing and so is not shown, nor does it get a shadow.
    Field.Items().Tutorial->BoxItems = {Core::ItemKind::Boost, Core::ItemKind::None};
    auto& view = Root.Add<ItemBoxView>();
    view.Build(Field.Race->Query().SharedProfile());
    view.Bind(&Field.Items(), nullptr);
    Frames(1);
    EXPECT_TRUE(Find("ItemBox_0").IsActive());
    EXPECT_FALSE(Find("ItemBox_1").IsActive());
    EXPECT_FALSE(Root.Find("ItemBoxShadow_1"));
}

TEST_F(ItemViewTest, ThingsOnTheCourseStandWhereTheRaceHasThem)
{
    auto& view = Root.Add<ItemEffectsView>();
    view.Bind(Field.Items(), Field.Race->Query());
    Frames(1);
    EXPECT_FALSE(Find("Trap_1").IsActive());
    // The target of both missiles below: 20 ahead of the first and 1 ahead of the second.
    Field.At(1).X = 120;
    Field.At(1).Y = 2;
    Change(
        [](Core::ItemSnapshot& s)
        {
            s.Traps[1] = {.Active = true, .X = 60};
            s.Oils[0] = {.Active = true, .X = 70, .Length = 3};
            s.Missiles[0] = {.Active = true, .X = 100, .Target = 1, .Dir = -1};
            s.Missiles[1] = {.Active = true, .X = 119, .Target = 1, .Dir = 1, .ContactTick = 5};
            s.Balls[0] = {.Active = true, .X = 90, .Y = 0.45f};
            s.Balls[1] = {.Active = true, .X = 95, .Y = 0.7f};
        });
    // The race did not step, so the view is told by hand to take in the new places.
    view.OnSimStepped();
    Frames(1);
    // Up from a fifth of its height.
    EXPECT_EQ(Find("Trap_1").LocalPosition(), Vec3(60, 0, 0));
    EXPECT_NEAR(Find("Trap_1").LocalScale().Y, 0.2f, 0.001f);
    // X is where the oil begins: 70 plus half its length of 3 is 71.5.
    EXPECT_EQ(Find("Oil_0").LocalPosition().X, 71.5f);
    EXPECT_NEAR(Find("Oil_0").Get<MeshRenderer>()->WorldBounds().Size().X, 3 * 1.2f, 0.01f); // with its rim
    // Far from its target it cruises, turned around; at it, it is level with the body.
    EXPECT_NEAR(Find("Missile_0").LocalPosition().Y, 1.3f, 0.06f);
    EXPECT_NEAR(Find("Missile_0").Right().X, -1, 0.001f);
    EXPECT_NEAR(Find("Missile_1").LocalPosition().Y, 2.6f, 0.02f);
    // Pressed flat at a Y of 0.45, so wider and lower than its full size, while the ball at 0.7
    // keeps its full height.
    EXPECT_FLOAT_EQ(Find("BeachBall_0").LocalScale().X, 1.18f);
    EXPECT_FLOAT_EQ(Find("BeachBall_0").LocalScale().Y, 0.75f);
    EXPECT_NEAR(Find("BeachBall_0").LocalPosition().Y, 0.33f, 0.001f);
    EXPECT_NEAR(Find("BeachBall_1").LocalScale().Y, 1, 0.001f);

    Frames(30);
    EXPECT_NEAR(Find("Trap_1").LocalScale().Y, 1, 0.001f);
    Change([](Core::ItemSnapshot& s) { s.Traps[1].Active = false; });
    Frames(1);
    EXPECT_FALSE(Find("Trap_1").IsActive());
    // One frame without it is enough for the trap to count as new and to rise again from a fifth.
    Change([](Core::ItemSnapshot& s) { s.Traps[1].Active = true; });
    Frames(1);
    EXPECT_NEAR(Find("Trap_1").LocalScale().Y, 0.2f, 0.001f);
}

TEST_F(ItemViewTest, ThingsComeFromTheSky)
{
    Root.Add<ItemEffectsView>().Bind(Field.Items(), Field.Race->Query());
    Change(
        [](Core::ItemSnapshot& s)
        {
            s.Tick = 100;
            s.Birds[1] = {.Active = true, .X = 60};
            // FallTicks counts down to the landing: at 19 only the shadow shows, at 9 the gum is
            // 1.5 up, and at 0 it lies flat and the shadow is gone.
            s.Gums[0] = {.Active = true, .X = 70, .FallTicks = 19};
            s.Gums[1] = {.Active = true, .X = 72, .FallTicks = 9};
            s.Gums[2] = {.Active = true, .X = 74, .FallTicks = 0};
        });
    Frames(1);
    // Birds[1] starts at Bird_7; Bird_6 still belongs to the slot before it, which is not active.
    // Bird_7 leads at 60, and Bird_13 flies 3.6 behind it, with Bird_12 as far to the other side.
    EXPECT_FALSE(Find("Bird_6").IsActive());
    EXPECT_EQ(Find("Bird_7").LocalPosition().X, 60);
    EXPECT_NEAR(Find("Bird_13").LocalPosition().X, 56.4f, 0.001f);
    EXPECT_EQ(Find("Bird_13").LocalPosition().Z, -Find("Bird_12").LocalPosition().Z);
    EXPECT_FALSE(Find("Gum_0").IsActive()); // still its shadow alone
    EXPECT_TRUE(Find("GumShadow_0").IsActive());
    EXPECT_NEAR(Find("Gum_1").LocalPosition().Y, 1.5f, 0.001f);
    EXPECT_EQ(Find("Gum_2").LocalScale(), Vec3(1.1f, 0.35f, 1.1f));
    EXPECT_FALSE(Find("GumShadow_2").IsActive());

    // Pulled back from 110, and a gull is sent to the other one, which it robs.
    Core::RunnerState& player = Field.At(0);
    player.RewindBy = Core::ItemKind::GumRain;
    player.RewindTick = Field.Items().CurrentTick() - 7;
    player.RewindFromX = player.X + 10;
    player.GullTarget = 1;
    player.GullStole = Core::ItemKind::Boost;
    ++player.GullsSent;
    Field.Put(1, player.X + 20);
    Frames(1);
    EXPECT_TRUE(Find("GumStrand_0").IsActive());
    // Seven ticks after the rewind, four ninths of the 10 units are gone, which leaves about 5.56.
    EXPECT_NEAR(Find("GumStrand_0").LocalScale().X, 10 * (1 - 4.0f / 9), 0.1f);
    EXPECT_NEAR(Find("Gull_0").LocalPosition().X, player.X, 0.01f);
    // Counted from its start, the gull is at its target after 28 frames, halfway home with the
    // loot after 43 and gone after 59.
    Frames(27);
    EXPECT_NEAR(Find("Gull_0").LocalPosition().X, player.X + 20, 0.01f);
    Frames(15);
    EXPECT_NEAR(Find("Gull_0").LocalPosition().X, player.X + 10, 0.1f);
    EXPECT_TRUE(Find("Gull_0").FindChild("Loot")->IsActive());
    EXPECT_NEAR(Find("Gull_0").Right().X, -1, 0.001f);
    Frames(16);
    EXPECT_FALSE(Find("Gull_0").IsActive());
}

TEST_F(ItemViewTest, DoorsOpenOvershootAndClose)
{
    // Opening runs ahead of a straight line, which from 0.05 to 1 over 0.16 would be at 0.525
    // halfway, not at 0.617. At its end a door has shrunk to 0.72 rather than to nothing.
    EXPECT_NEAR(DoorPortals::ScaleAt(0, 1), 0.05f, 0.001f);
    EXPECT_NEAR(DoorPortals::ScaleAt(0.08f, 0.9f), 0.617f, 0.001f);
    EXPECT_NEAR(DoorPortals::ScaleAt(0.16f, 0.8f), 1, 0.001f);
    EXPECT_NEAR(DoorPortals::ScaleAt(1, 0), 0.72f, 0.001f);

    auto& view = Root.Add<ItemEffectsView>();
    view.Bind(Field.Items(), Field.Race->Query());
    for (int time = 0; time < 2; ++time) // bound again it starts anew
        view.BindBlue(nullptr, nullptr, {});
    Change(
        [](Core::ItemSnapshot& s) {
            s.Doors[1] = {
                .Active = true, .EntryX = 60, .ExitX = 80, .Layer = -1, .ExitLayer = -1, .RemainingTicks = 30};
        });
    Frames(2);
    EXPECT_TRUE(Find("DoorIn_1").IsActive());
    EXPECT_FALSE(Find("DoorIn_0").IsActive());
    EXPECT_NEAR(Find("DoorOut_1").LocalPosition().Y, 0.06f + 1.05f, 0.001f);
}

TEST_F(ItemViewTest, AMirrorCopiesFromTheNearestWhoHasIt)
{
    std::vector<Runner::RunnerView*> views;
    for (int i = 0; i < 2; ++i)
    {
        Object& runner = Runner::RunnerTemplate()->Place(Scenes::Current());
        views.push_back(runner.Get<Runner::RunnerView>());
        views.back()->Bind(Field.Race->Entrants()[static_cast<std::size_t>(i)].Sim);
    }
    auto& view = Root.Add<ItemEffectsView>();
    view.Bind(Field.Items(), Field.Race->Query());
    Core::CertainRace certain(*Field.Race);
    view.BindBlue(nullptr, &certain, views);
    Frames(1);
    // Makes runner 0 copy a missile. The certain race looks before the frame runs, so the view can
    // show the sign in that same frame.
    const auto copy = [&]
    {
        Field.At(0).LastMirrored = Core::ItemKind::Missile;
        ++Field.At(0).MirrorsCopied;
        certain.Look();
        Frames(1);
    };
    const auto isShown = [&](const char* name) { return Find(name).IsActive(); };

    copy(); // nobody has it any more: its sign just arrives
    // With no one to copy from, the sign stays whole: still there after 3 frames, gone after 33.
    Frames(2);
    EXPECT_TRUE(isShown("MirrorFull_0"));
    EXPECT_FALSE(isShown("MirrorLeft_0"));
    Frames(30);
    EXPECT_FALSE(isShown("MirrorFull_0"));

    Field.At(1).HeldAttack = Core::ItemKind::Missile;
    Field.Put(1, 110);
    copy();
    EXPECT_TRUE(isShown("MirrorFull_0"));
    Frames(20); // behind the other one: the left half flies to it
    EXPECT_FALSE(isShown("MirrorFull_0"));
    EXPECT_LT(Find("MirrorLeft_0").Position().X, Find("MirrorRight_0").Position().X);
    // Called while the halves are still in flight: they must go and the whole sign return, rather
    // than two copies showing together.
    copy(); // begins anew
    EXPECT_TRUE(isShown("MirrorFull_0"));
    EXPECT_FALSE(isShown("MirrorLeft_0") || isShown("MirrorRight_0"));
    Frames(80);
    for (const char* name : {"MirrorFull_0", "MirrorLeft_0", "MirrorRight_0"})
        EXPECT_FALSE(isShown(name)) << name;
}

TEST(ItemEffectsView, WhatLiesOnAHillFollowsIt)
{
    Application application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};
    // The hill runs from 40 to 66. Oil 8 long that begins at 42, 49 or 56 stays on it, reaching 64
    // at most.
    Core::ItemField field{2, {SegmentSpec::Flat(40), SegmentSpec::HillLarge(26, 5), SegmentSpec::Flat(40)}};
    Object& root = Scenes::Current().Add("Items");
    auto& view = root.Add<ItemEffectsView>();
    view.Bind(field.Items(), field.Race->Query());
    const auto state = std::make_unique<Core::ItemSnapshot>();
    for (const float x : {42.0f, 49.0f, 56.0f}) // up, over the top, down
    {
        field.Items().SaveTo(*state);
        state->Oils[0] = {.Active = true, .X = x, .Length = 8};
        state->Traps[0] = {.Active = true, .X = x};
        field.Items().LoadFrom(*state);
        application.RunFrame();
        // Right points along the ground, so its rise over its run is the slope.
        const Vec3 along = root.Find("Trap_0")->Right();
        EXPECT_NEAR(along.Y / along.X, field.Race->Query().SlopeAt(x), 0.01f) << x;
        const Object& oil = *root.Find("Oil_0");
        for (const Vec3 corner : oil.Get<MeshRenderer>()->Mesh->Data().Positions)
        {
            const Vec3 at = oil.ToWorld(corner);
            // A corner may be from 0.05 below the ground to 0.35 above it, measured at its own X,
            // so the mesh has to follow the ground along its whole length.
            ASSERT_NEAR(at.Y, field.Race->Query().HeightAt(at.X) + 0.15f, 0.2f) << x << " " << at.X;
        }
    }
}

TEST(ItemEffectsView, NothingLiesOnAir)
{
    Application application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};
    // The ferry's stretch reaches from 40 to 70. The trap and the gum at 55 are in its middle, to
    // be seen only while a ferry is under them; the oil from 36 to 44 is half on land and half
    // beyond its edge.
    Core::ItemField field{2, {SegmentSpec::Flat(40), {Core::TrackSegmentKind::Ferry, 30}, SegmentSpec::Flat(60)}};
    const Core::TrackQuery& track = field.Race->Query();
    Object& root = Scenes::Current().Add("Items");
    root.Add<ItemEffectsView>().Bind(field.Items(), track);
    const auto state = std::make_unique<Core::ItemSnapshot>();
    int borne = 0, hidden = 0;
    // Sixty moments, 20 ticks apart. The counts at the end prove that both cases came up, without
    // which the checks could pass on one alone.
    for (std::int32_t tick = 0; tick < 1200; tick += 20)
    {
        field.Items().SaveTo(*state);
        state->Tick = tick;
        state->Traps[0] = {.Active = true, .X = 55};
        state->Gums[0] = {.Active = true, .X = 55};
        state->Oils[0] = {.Active = true, .X = 36, .Length = 8};
        field.Items().LoadFrom(*state);
        application.RunFrame();
        const bool isThere = track.FerryOnDeck(0, 55, tick);
        (isThere ? borne : hidden) += 1;
        for (const char* const name : {"Trap_0", "Gum_0"})
            EXPECT_EQ(root.Find(name)->IsActive(), isThere) << name << " " << tick;
        const MeshData& oil = root.Find("Oil_0")->Get<MeshRenderer>()->Mesh->Data();
        ASSERT_FALSE(oil.Submeshes.front().empty());
        // Goes through the corners that triangles use, as Positions may hold others that are not
        // drawn. 40 is the middle of the oil, 36 plus half of 8, and the positions are relative to
        // it.
        for (const std::uint32_t corner : oil.Submeshes.front())
        {
            const float x = 40 + oil.Positions[corner].X;
            EXPECT_TRUE(track.HasGround(x) || track.FerryOnDeck(0, x, tick)) << x << " " << tick;
        }
    }
    EXPECT_GT(borne, 0);
    EXPECT_GT(hidden, 0);
}

TEST_F(ItemViewTest, GoesOnWithoutArt)
{
    // Both views get art with nothing set and must still get through their frames. Saws[0] shows
    // up as Topac_0.
    auto& boxes = Root.Add<ItemBoxView>(ItemBoxView::Art{});
    boxes.Build(Field.Race->Query().SharedProfile());
    boxes.Bind(&Field.Items(), &Field.At(0));
    auto& items = Root.Add<ItemEffectsView>(ItemEffectsView::Art{});
    items.Bind(Field.Items(), Field.Race->Query());
    Change([](Core::ItemSnapshot& s) { s.Saws[0].Active = s.Oils[0].Active = true; });
    items.OnSimStepped();
    Frames(3);
    EXPECT_TRUE(Find("Topac_0").IsActive());
    EXPECT_TRUE(Find("Oil_0").Get<MeshRenderer>()); // the disc that takes its place
}
}
