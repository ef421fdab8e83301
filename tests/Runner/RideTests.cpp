#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Engine/Assets.h"
#include "Runner/BalloonBunch.h"
#include "Runner/MeshSlicer.h"
#include "Runner/Rig/RigTemplates.h"
#include "Runner/XRaySkeleton.h"
#include "RunnerStage.h"
#include "TestSupport.h"

namespace Tornik::Runner
{
namespace
{
class RideTest : public testing::Test, protected RunnerStage
{
protected:
    RideTest()
    {
        View->SetVehicle("Board_Red");
        Frames(1);
    }
};
}

TEST_F(RideTest, MountsForABoostAndLosesTheBoardWhenHit)
{
    int mounted = 0;
    int crashed = 0;
    const auto mounts = View->Ride().Mounted.Subscribe([&](Vec3) { ++mounted; });
    const auto crashes = View->Ride().Crashed.Subscribe([&](Vec3) { ++crashed; });
    State().BoostRemaining = 0.9f;
    Frames(2);
    EXPECT_FALSE(View->Ride().IsOn());
    State().BoostRemaining = 1;
    Frames(30);
    EXPECT_TRUE(View->Ride().IsOn());
    EXPECT_EQ(mounted, 1);
    const Object& board = View->Ride().Vehicle()->Owner();
    EXPECT_NEAR(View->Rig()->Owner().Position().Y - board.Position().Y, 0.2f * board.WorldScale().Y, 0.001f);

    State().StunRemaining = 1;
    Frames(12);
    EXPECT_EQ(crashed, 1);
    EXPECT_LT(board.Position().X, View->Owner().Position().X - 0.2f);
    Frames(40);
    EXPECT_FALSE(board.IsActive());
    EXPECT_NEAR(View->Rig()->Owner().LocalPosition().Y, 0, 0.001f);
}

// A character's file may say how tall it is, and how large a vehicle suits it.
TEST_F(RideTest, TakesAVehicleOfItsRidersSize)
{
    static TemplatePtr giant;
    const Tests::TemporaryFolder folder;
    std::string text = Assets::ReadText("objects/characters/Fire.xml");
    text.insert(text.find("<skin>"), "<figure ride-scale=\"1.5\" head-top=\"2\"/>");
    Files::Replace(folder.File("Giant.xml"), text);
    giant = ReadRig("Giant", folder.File("Giant.xml"));

    const auto ride = [&]
    {
        State().BoostRemaining = 2;
        Frames(30);
        return View->Ride().Vehicle()->Owner().LocalScale().Y;
    };
    const float usual = ride();
    const float head = View->HeadTopY() - View->Rig()->Owner().Position().Y;
    View->Body.RigOf = [](Core::Element) -> const TemplatePtr& { return giant; };
    Become(Core::Element::Fire);
    EXPECT_NEAR(ride(), 1.5f * usual, 0.001f);
    EXPECT_GT(View->HeadTopY() - View->Rig()->Owner().Position().Y, 1.5f * head);
    giant.reset();
}

TEST_F(RideTest, KeepsTheSameVehicleAndTakesAnother)
{
    const VehicleRig* board = View->Ride().Vehicle();
    View->SetVehicle("Board_Red");
    EXPECT_EQ(View->Ride().Vehicle(), board);
    View->SetVehicle("Board_Red~yol"); // painted
    EXPECT_NE(View->Ride().Vehicle(), board);
    EXPECT_EQ(View->Ride().Id(), "Board_Red");
    EXPECT_GT(View->Ride().Vehicle()->Owner().GetBelow<Renderer>(Object::Which::All)->Properties.GetColor("_CosTint").A,
              0);
    View->SetVehicle("JetSki~yol");
    Object& ski = View->Ride().Vehicle()->Owner();
    EXPECT_EQ(ski.Find("Foam")->Get<Renderer>()->Properties.GetColor("_CosTint").A, 0);
    View->SetVehicle("Nothing");
    State().BoostRemaining = 2;
    Frames(3);
    EXPECT_FALSE(View->Ride().IsOn());
}

TEST_F(RideTest, IsCarriedAndLetsGo)
{
    EXPECT_FALSE(View->Flyer().Show()); // balloons are no flyer
    View->SetFlyer("Umbrella");
    ASSERT_TRUE(View->Flyer().Show());
    Frames(30);
    EXPECT_GT(View->Flyer().TopY(), View->HeadTopY());
    View->Flyer().Release();
    Frames(6);
    EXPECT_TRUE(View->Flyer().TryBreak().Is); // 0.1 s later it still counts
    Frames(70);
    EXPECT_FALSE(View->Flyer().IsVisible());

    View->Flyer().Show();
    View->Flyer().Release();
    Frames(12);
    EXPECT_FALSE(View->Flyer().TryBreak().Is);
}

TEST_F(RideTest, StandsStillForAPicture)
{
    RunnerFlyer& flyer = View->Flyer();
    flyer.PreviewStill("Umbrella", {});
    const float open = WorldBoundsOf(View->Owner().GetBelow<FlyerRig>(Object::Which::All)->Owner()).Size().Y;
    EXPECT_GT(flyer.TopY(), View->HeadTopY());
    flyer.PreviewStill("Umbrella", {.Low = 1});
    EXPECT_LT(WorldBoundsOf(View->Owner().GetBelow<FlyerRig>(Object::Which::All)->Owner()).Size().Y,
              0.9f * open); // folded
    flyer.PreviewStill("Umbrella", {.BrokenFor = 0.2f});
    EXPECT_TRUE(flyer.IsVisible());
    flyer.PreviewStill("Umbrella", {.BrokenFor = 5});
    EXPECT_FALSE(flyer.IsVisible());

    const Object& figure = View->Rig()->Owner();
    View->PreviewForm(Core::ItemKind::Rock);
    EXPECT_FLOAT_EQ(figure.LocalScale().X, 1.05f);
    View->PreviewForm(Core::ItemKind::None);
    EXPECT_FLOAT_EQ(figure.LocalScale().X, 1);
}

TEST_F(RideTest, ChangesCharacterInTheMiddleOfItAll)
{
    View->SetFlyer("Heli");
    State().BoostRemaining = 5;
    Frames(5);
    View->Flyer().Show();
    Frames(2);
    View->SetElement(Core::Element::Ice, Services::ElementThemes::DefaultFor(Core::Element::Ice));
    View->SetFlyer("");
    View->SetVehicle("");
    Frames(20);
    EXPECT_EQ(View->Rig()->Owner().Name, "Ice");
    EXPECT_FALSE(View->Flyer().IsVisible());
}

TEST(BalloonBunch, TheRunnersOwnColourIsBetweenOthers)
{
    const auto colors = BalloonBunch::PickColors({0.2f, 0.5f, 1, 1});
    EXPECT_EQ(colors[0], (Color{1, 0.82f, 0.18f, 1}));
    EXPECT_EQ(colors[1], (Color{0.2f, 0.5f, 1, 1}));
    EXPECT_EQ(colors[2], (Color{0.94f, 0.22f, 0.30f, 1}));
}

TEST(MeshSlicer, CutsWhatThePlaneCrosses)
{
    MeshData mesh;
    mesh.Positions = {{0, 1, 0}, {1, -1, 0}, {-1, -1, 0}, {0, 3, 0}};
    mesh.Normals.assign(4, Vec3::Forward());
    std::vector<float> distances = {1, -1, -1, 3};
    MeshSlicer::Triangles above;
    MeshSlicer::Triangles below;
    MeshSlicer::Split(mesh, distances, {0, 1, 2, 0, 3, 0}, above, below);
    EXPECT_EQ(above, (MeshSlicer::Triangles{0, 4, 5, 0, 3, 0}));
    EXPECT_EQ(below, (MeshSlicer::Triangles{4, 1, 2, 4, 2, 5}));
    EXPECT_EQ(mesh.Positions[4], (Vec3{0.5f, 0, 0}));
    EXPECT_EQ(mesh.Normals.size(), 6u);
}

TEST(XRaySkeleton, TheSkullSitsOnTheHead)
{
    XRaySkeleton::Bones bones;
    bones.Head = {0, 1.4f, 0};
    const auto corners = XRaySkeleton::Layout(bones);
    EXPECT_NEAR(corners[30].X - corners[28].X, 1.092f, 0.001f);
    EXPECT_NEAR((corners[30].Y + corners[28].Y) / 2, 1.456f, 0.001f);
    EXPECT_FLOAT_EQ(corners[28].Z, -0.75f);
}
}
