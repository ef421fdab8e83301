#include <gtest/gtest.h>

#include "Engine/Application.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Scene/Scene.h"
#include "Items/AbilityFxView.h"
#include "Runner/Menu/CardStudio.h"
#include "Runner/Menu/DanceRoutine.h"
#include "Runner/Menu/HeadLook.h"
#include "Runner/Menu/IconCacheOrder.h"
#include "Runner/Menu/ItemStudio.h"
#include "Runner/Menu/LobbyStage.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/Menu/MenuMotion.h"
#include "Runner/Menu/PodiumMesh.h"
#include "Runner/Menu/PodiumStage.h"
#include "Runner/RunnerView.h"
#include "Services/ElementThemes.h"

namespace Tornik::Runner
{
namespace
{
using Core::Element;
using Services::ElementThemes;

class MenuCharacterTest : public testing::Test
{
protected:
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            _application.RunFrame();
    }
    static void Light()
    {
        Object& sun = Scenes::Current().Add("Sun");
        sun.SetLocalRotation(Quaternion::Euler(44, -38, 0));
        sun.Add<Tornik::Light>(Tornik::Light::Kind::Sun);
    }
    MenuMascot& Mascot() { return MenuMascot::Place(Scenes::Current().Add("Stage")); }

private:
    Application _application{{.Width = 64, .Height = 36, .OffScreen = true, .DrawnFrames = 1 << 30}};
};

bool HasColor(const RenderTexture& texture, bool (*is)(Color32))
{
    const Picture picture = texture.Read();
    return std::any_of(picture.Pixels.begin(), picture.Pixels.end(), is);
}
}

TEST_F(MenuCharacterTest, HopsOnceAtATimeAndDropsIn)
{
    MenuMascot& mascot = Mascot();
    mascot.StandAt({0, 1, 0});
    const float rest = mascot.Spot().Y;
    EXPECT_NEAR(rest, 1 + 0.565f * 2.2f, 0.001f);
    mascot.Poke();
    Frames(25);
    const float top = mascot.Owner().Position().Y;
    EXPECT_NEAR(top - rest, 0.216f, 0.01f);
    mascot.Poke(); // changes nothing
    Frames(13);
    EXPECT_NEAR(mascot.Owner().Position().Y, rest, 0.001f);

    mascot.DropIn(1.4f, 0.42f, false);
    EXPECT_TRUE(mascot.Dropping());
    mascot.Land();
    EXPECT_FALSE(mascot.Dropping());
    EXPECT_FLOAT_EQ(mascot.Owner().Position().Y, rest);
}

TEST_F(MenuCharacterTest, WhatItIsAskedToDoComesBeforeWavesAndDances)
{
    MenuMascot& mascot = Mascot();
    mascot.SetElement(Element::Wind, ElementThemes::DefaultFor(Element::Wind));
    for (int time = 0; time < 12; ++time)
    {
        mascot.Cheer();
        Frames(60);
        EXPECT_GT(mascot.Moves().Energy, 0.5f);
        mascot.PlayClip(RigClip::Talk, 2);
        Frames(110);
        EXPECT_GE(mascot.View->Rig()->StateTime(0, RigClip::Talk), 0) << time;
        EXPECT_LT(mascot.Moves().Energy, 0.01f) << time; // a dance would hide it
    }
}

TEST_F(MenuCharacterTest, ShadowsComeBackWithTheLastMascot)
{
    MenuMascot& first = Mascot();
    MenuMascot& second = Mascot();
    Frames(1);
    EXPECT_FLOAT_EQ(Rendering::ShadowCap(), 18);
    first.Owner().Destroy();
    Frames(1);
    EXPECT_FLOAT_EQ(Rendering::ShadowCap(), 18);
    second.Owner().Destroy();
    Frames(1);
    EXPECT_GT(Rendering::ShadowCap(), 1000);
}

TEST_F(MenuCharacterTest, TriesThingsOnAndChangesCharacterMeanwhile)
{
    MenuMascot& mascot = Mascot();
    mascot.ShowVehicle("Moto_Orange"); // before it has a figure
    Frames(2);
    mascot.SetElement(Element::Wind, ElementThemes::DefaultFor(Element::Wind));
    Frames(2);
    mascot.ShowFlyer("Balloons");
    Frames(5);
    mascot.SetElement(Element::Metal, ElementThemes::DefaultFor(Element::Metal));
    mascot.SetCosmetics({"Cap_Red", ""}, {});
    Frames(5);
    EXPECT_EQ(mascot.LookKey(), "Metal|Cap_Red,|Moto_Orange|Balloons");
    mascot.ShowFlyer("");
    mascot.ShowVehicle("");
    Frames(5);
    EXPECT_EQ(mascot.View->Rig()->Owner().LocalPosition(), Vec3());
}

TEST_F(MenuCharacterTest, TheLobbyNeedsItsFirstSeat)
{
    Object& object = Scenes::Current().Add("Lobby");
    auto& lobby = object.Add<LobbyStage>();
    lobby.Show(true);
    lobby.Layout(6);
    lobby.SetSlot(0, true, Element::Fire, ElementThemes::DefaultFor(Element::Fire), {}, {});
    EXPECT_TRUE(lobby.Slots.empty());

    auto& eye = Scenes::Current().Add("Eye").Add<Camera>();
    eye.Owner().SetPosition({0.3f, 2.45f, -9.1f});
    lobby.Eye = &eye;
    lobby.Slots = {&MenuMascot::Place(object)};
    lobby.Show(true);
    lobby.Layout(6);
    ASSERT_EQ(lobby.Slots.size(), 6u);
    EXPECT_TRUE(lobby.IsBackRow(5));
    EXPECT_FALSE(lobby.IsOccupied(5));
    lobby.SetSlot(5, true, Element::Fire, ElementThemes::DefaultFor(Element::Fire), {}, {});
    EXPECT_GT(lobby.HeadWorld(5).Y, lobby.FeetWorld(5).Y + 2);
    EXPECT_NEAR(lobby.FeetWorld(5).Y, 0.85f, 0.01f);

    // All of them lie between the two lines.
    lobby.FitBand(0.3f, 0.7f, 0);
    Frames(120);
    EXPECT_FALSE(lobby.CameraBusy());
    EXPECT_LT(eye.ToViewport(lobby.HeadWorld(5))->Y, 0.71f);
    EXPECT_GT(eye.ToViewport(lobby.FeetWorld(0))->Y, 0.28f);

    lobby.Show(false);
    EXPECT_TRUE(object.IsActive()); // until the camera is home
    Frames(180);
    EXPECT_FALSE(object.IsActive());
    EXPECT_FLOAT_EQ(eye.Owner().Position().Y, 2.45f);
}

TEST_F(MenuCharacterTest, ThePodiumRisesAndEveryoneLandsOnce)
{
    auto& podium = Scenes::Current().Add("Podium").Add<PodiumStage>();
    podium.FillSlots();
    podium.SetSlot(0, PodiumStage::Figure{ElementThemes::DefaultFor(Element::Stone)});
    podium.SetSlot(3, PodiumStage::Figure{.Theme = ElementThemes::DefaultFor(Element::Wind), .IsSad = true});
    podium.Slots[2]->View = nullptr; // one that can't be seen
    podium.SetSlot(2, PodiumStage::Figure{ElementThemes::DefaultFor(Element::Ice)});
    podium.BeginShow(false);
    EXPECT_FALSE(podium.StepUp(0));
    podium.RaiseStep(0, false);
    Frames(30);
    EXPECT_TRUE(podium.StepUp(0));
    EXPECT_FLOAT_EQ(podium.Land(0, false), 0.42f);
    EXPECT_FLOAT_EQ(podium.Land(0, false), 0);
    EXPECT_FLOAT_EQ(podium.Land(1, false), 0); // nobody
    Frames(90);
    EXPECT_NEAR(podium.Slots[0]->Feet().Y, 1.27f, 0.001f);
    EXPECT_GT(podium.HeadWorld(0).Y, 3);
    podium.Land(2, false);
    podium.Puff(2);
    EXPECT_GT(podium.HeadWorld(2).Y, podium.Slots[2]->Feet().Y);
    podium.Rest();
    EXPECT_TRUE(podium.HasLanded(3));
    int dances = 0;
    for (int i = 0; i < 16 * 60; ++i)
    {
        Frames(1);
        dances += podium.Slots[0]->Dance().IsRunning();
        EXPECT_FALSE(podium.Slots[3]->Dance().IsRunning()); // it has lost
    }
    EXPECT_GT(dances, 0);
    EXPECT_NEAR(podium.StageRight(true), 6.275f, 0.001f);

    PodiumMesh box;
    box.AddBox({}, Vec3::One(), Color::White(), Color::Black(), 0.1f);
    const auto& corners = box.Data().Positions;
    const auto& triangles = box.Data().Submeshes.front();
    ASSERT_FALSE(triangles.empty());
    for (std::size_t i = 0; i < triangles.size(); i += 3)
    {
        const Vec3 a = corners[triangles[i]], b = corners[triangles[i + 1]], c = corners[triangles[i + 2]];
        EXPECT_GT(Dot(Cross(b - a, c - a), a - Vec3::One() * 0.5f), 0) << "seen from inside";
    }
}

// Both stand at the same place.
TEST_F(MenuCharacterTest, CardStudiosSeeOnlyTheirOwnFigure)
{
    Light();
    const MenuMascot& like = Mascot();
    EXPECT_FALSE(CardStudio::Create(nullptr));
    const auto blue = CardStudio::Create(&like);
    const auto orange = CardStudio::Create(&like);
    blue->Show(Element::Water, ElementThemes::DefaultFor(Element::Water), {}, {}, Color::Black());
    orange->Show(Element::Fire, ElementThemes::DefaultFor(Element::Fire), {}, {}, Color::Black());
    Frames(2);
    for (Camera* eye : Scenes::Current().GetAll<Camera>())
        eye->Render();
    const auto isOrange = [](Color32 c) { return c.R > 180 && c.G < 170 && c.B < 60; };
    const auto isBlue = [](Color32 c) { return c.B > 180 && c.R < 110; };
    EXPECT_TRUE(HasColor(*blue->Texture, isBlue));
    EXPECT_FALSE(HasColor(*blue->Texture, isOrange));
    EXPECT_TRUE(HasColor(*orange->Texture, isOrange));
    EXPECT_FALSE(HasColor(*orange->Texture, isBlue));
    orange->Dispose();
    orange->Dispose();
    orange->Show(Element::Fire, ElementThemes::DefaultFor(Element::Fire), {}, {}, Color::Black());
    Frames(1);
}

TEST_F(MenuCharacterTest, DrawsAnIconOnce)
{
    Light();
    const auto studio = ItemStudio::Create(&Mascot());
    const auto theme = ElementThemes::DefaultFor(Element::Water);
    const auto draw = [&](const char* id, Core::Meta::CosmeticSlot slot)
    { return studio->Render(id, slot, Element::Water, theme, Color::Clear()); };
    const auto cap = draw("Cap_Red", Core::Meta::CosmeticSlot::Hat);
    ASSERT_TRUE(cap);
    EXPECT_TRUE(HasColor(*cap, [](Color32 c) { return c.A > 200 && c.R > 150 && c.B < 110; }));
    EXPECT_FALSE(HasColor(*cap, [](Color32 c) { return c.A > 200 && c.B > 200 && c.R < 110; })); // no wearer
    EXPECT_EQ(draw("Cap_Red", Core::Meta::CosmeticSlot::Hat), cap);
    const auto board = draw("Board_Red", Core::Meta::CosmeticSlot::Vehicle);
    ASSERT_TRUE(board);
    EXPECT_TRUE(HasColor(*board, [](Color32 c) { return c.A > 200 && c.R > 150 && c.B < 110; }));
    EXPECT_FALSE(draw("Nothing", Core::Meta::CosmeticSlot::Hat));

    Application::Current().Window().Recover();
    (void)cap->Id(); // a menu still shows it
    EXPECT_EQ(draw("Cap_Red", Core::Meta::CosmeticSlot::Hat), cap);
    EXPECT_TRUE(HasColor(*cap, [](Color32 c) { return c.A > 200 && c.R > 150 && c.B < 110; }));
}

TEST_F(MenuCharacterTest, AbilitiesHitInMenusToo)
{
    auto& effects = Scenes::Current().Add("Effects").Add<Items::AbilityFxView>();
    std::vector<Object*> actors;
    for (const char* name : {"User", "One", "Two"})
        actors.push_back(&Scenes::Current().Add(name));
    std::vector<std::int32_t> hits;
    effects.PreviewHit = [&](std::int32_t target) { hits.push_back(target); };
    effects.BindPreview(actors, {});
    effects.PreviewNova(0, 1, 0.5f, 1);
    Frames(29);
    EXPECT_TRUE(hits.empty());
    Frames(2);
    EXPECT_EQ(hits, std::vector<std::int32_t>({1}));
    effects.PreviewSupernova(0, {1, 2, 7}, 0.5f, 1);
    Frames(40);
    EXPECT_EQ(hits.size(), 1u);
    Frames(12);
    EXPECT_EQ(hits.size(), 3u);
    effects.PreviewNova(0, 1, 0.1f, 1);
    effects.StopPreview(false);
    effects.StopPreview(true);
    Frames(20);
    EXPECT_EQ(hits.size(), 3u);
}

TEST(IconCacheOrder, DropsTheOldestThatNobodyShows)
{
    IconCacheOrder order(-5); // one
    int sheet = 0;
    for (const char* id : {"a", "b", "c", "a"})
        order.Touch(id);
    order.Pin(&sheet, {"b", ""});
    EXPECT_EQ(order.Trim(), std::vector<std::string>({"c"}));
    EXPECT_EQ(order.Count(), 2u);
    order.Unpin(&sheet);
    EXPECT_EQ(order.Trim(), std::vector<std::string>({"b"}));
    EXPECT_TRUE(order.Trim().empty());
}

TEST(MenuMotion, MovesWithTheMusic)
{
    EXPECT_FLOAT_EQ(MenuMotion::HopSquash(0.12f), 0.92f);
    EXPECT_NEAR(MenuMotion::HopHeight(0.42f), 0.2163f, 0.0001f);
    for (const double beat : {0.25, 0.5, 2.0})
        EXPECT_NEAR(MenuMotion::GroovePlayback(beat), 1.4637f, 0.0001f) << beat;
    EXPECT_FLOAT_EQ(MenuMotion::GroovePlayback(0), 1);
    EXPECT_FLOAT_EQ(MenuMotion::BeatDip(7), 1);
    EXPECT_NEAR(MenuMotion::BeatDip(7.5), 0, 1e-6f);
    const auto weights = MenuMotion::GrooveWeights(1, 0.5f, true);
    EXPECT_FLOAT_EQ(weights.Top, 0.5f);
    EXPECT_FLOAT_EQ(weights.Bottom, 1);

    DanceRoutine dance;
    dance.Start(2, 13.5, 0); // danced last, so another one
    EXPECT_EQ(dance.Figure(), RigClip::DanceTwerk);
    EXPECT_DOUBLE_EQ(dance.EndBeat(), 24);
    EXPECT_TRUE(dance.Tick(24));
    EXPECT_EQ(dance.Figure(), RigClip::Dance);
    EXPECT_FALSE(dance.Tick(32));
    EXPECT_FALSE(dance.IsRunning());

    HeadLook a(5);
    HeadLook b(5);
    float furthest = 0;
    for (double time = 0; time < 30; time += 0.1)
    {
        const float yaw = a.Tick(time);
        EXPECT_EQ(yaw, b.Tick(time));
        furthest = std::max(furthest, std::abs(yaw));
    }
    EXPECT_GT(furthest, 12);
    EXPECT_LT(furthest, 26);
}
}
