#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Scene/Scene.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Runner/Menu/LobbyStage.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/ElementThemes.h"
#include "UI/Home/HomeSets.h"
#include "UI/Lobby/StartLine.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/MenuStage.h"
#include "UI/Menu/RoomCamera.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
class RoomCameraTest : public ScreenTest
{
protected:
    RoomCameraTest()
    {
        View.Owner().SetLocal(Home, Quaternion::Euler(5, 0, 0));
        View.FieldOfView = 38;
        Mascot.StandAt({-0.88f, 0.57f, 1.4f});
        Mascot.SetElement(Core::Element::Water, Services::ElementThemes::Shared().Get(Core::Element::Water));
        Box->SetStyle("position: absolute; left: 1200px; top: 200px; width: 500px; height: 700px");
    }
    void Enter()
    {
        Room.Enter(&View, &Mascot, Mascot.Spot(), {});
        Room.Frame(RoomCamera::Shot::Full, Box);
    }
    [[nodiscard]] float FromHome() const { return Length(View.Owner().Position() - Home); }

    const Vec3 Home{0.3f, 2.45f, -9.1f};
    Camera& View = Scenes::Current().Add("Camera").Add<Camera>();
    Runner::MenuMascot& Mascot = Runner::MenuMascot::Place(Scenes::Current().Add("Stage"));
    Ui::Element* Box = Root->Add<Ui::Element>();
    RoomCamera Room{*Root};
};
}

TEST_F(RoomCameraTest, FillsABoxWithTheCharacter)
{
    Enter();
    Seconds(3.5);
    const auto feet = Panel.FromWorld(View, Mascot.Feet());
    const auto head = Panel.FromWorld(View, Mascot.HeadWorld());
    ASSERT_TRUE(feet && head);
    EXPECT_NEAR(feet->X, 1450, 20);
    EXPECT_LT(feet->Y, 900);
    EXPECT_GT(feet->Y, 750);
    EXPECT_GT(head->Y, 200);
    EXPECT_LT(head->Y, 600); // and a crest above

    // None of them is far away for what nobody sees of it.
    for (int i = 0; i < static_cast<int>(Core::ElementNames.size()); ++i)
    {
        const auto who = static_cast<Core::Element>(i);
        Mascot.SetElement(who, Services::ElementThemes::Shared().Get(who));
        Room.Remeasure();
        Seconds(2);
        const auto top = Panel.FromWorld(View, Mascot.HeadWorld()), bottom = Panel.FromWorld(View, Mascot.Feet());
        ASSERT_TRUE(top && bottom);
        EXPECT_GT(bottom->Y - top->Y, 200) << Core::ElementNames[static_cast<std::size_t>(i)];
    }
}

TEST_F(RoomCameraTest, ShowsACharacterAsLargeAfterItsShow)
{
    const auto height = [this](const char* hat, bool showsOff)
    {
        Mascot.SetCosmetics({hat}, {Color::White()});
        Room.Remeasure();
        if (showsOff)
            Mascot.ShowOff();
        Seconds(4);
        return Panel.FromWorld(View, Mascot.Feet())->Y - Panel.FromWorld(View, Mascot.HeadWorld())->Y;
    };
    Enter();
    const float quiet = height("Cap_Red", false);
    EXPECT_NEAR(height("Cap_Sky", true), quiet, quiet * 0.05f);
}

TEST_F(RoomCameraTest, ComesHomeHoweverOftenItIsAskedMeanwhile)
{
    int arrivals = 0;
    Enter();
    Seconds(1);
    Room.ExitEased([&] { ++arrivals; });
    Seconds(0.1);
    EXPECT_GT(FromHome(), 0.05f);
    Enter(); // on its way
    Seconds(0.5);
    Room.ExitEased([&] { ++arrivals; });
    Seconds(0.1);
    Room.Exit();
    EXPECT_EQ(FromHome(), 0);
    EXPECT_EQ(arrivals, 1);
    Room.ExitEased([&] { ++arrivals; }); // it is there
    EXPECT_EQ(arrivals, 2);
    Seconds(1);
    EXPECT_EQ(FromHome(), 0);
}

TEST_F(RoomCameraTest, GoesIntoTheCharactersRoomAndBack)
{
    auto& sets = Scenes::Current().Add("Sets").Add<HomeSets>(Ref<Light>());
    sets.Show(0);
    MenuContext context;
    context.Mascot = &Mascot;
    context.Camera = &View.Owner();
    context.Sets = &sets;
    context.Room = &Room;
    MenuStage stage(context);
    const Vec3 podium = Mascot.Feet();

    stage.EnterRoom();
    Runner::CharacterRoomSet& room = sets.Room();
    room.Show(Core::Element::Stone, Color::White(), true);
    stage.EnterRoom(); // another sheet of the room
    Seconds(0.1);
    EXPECT_LT(Length(Mascot.Feet() - room.Anchor->Position()), 0.01f);
    EXPECT_LT(Length(View.Owner().Position() - Mascot.Spot()), 15);
    for (std::size_t i = 0; i < room.Looks.size(); ++i)
        EXPECT_EQ(room.Looks[i]->IsActiveInScene(), i == static_cast<std::size_t>(Core::Element::Stone)) << i;
    EXPECT_GT(room.Burst->Count(), 0);
    EXPECT_EQ(room.Dummies.size(), 3u);
    EXPECT_FALSE(sets.Owner().Find("Alps")->IsActive());

    stage.ToHome();
    EXPECT_LT(Length(Mascot.Feet() - podium), 0.01f);
    EXPECT_EQ(FromHome(), 0);
    EXPECT_FALSE(room.Owner().IsActive());
    EXPECT_TRUE(sets.Owner().Find("Alps")->IsActive());
}

TEST_F(RoomCameraTest, StaysWithThePlayersPageWhateverTheLobbyBelowBegins)
{
    auto& sets = Scenes::Current().Add("Sets").Add<HomeSets>(Ref<Light>());
    sets.Show(0);
    auto& line = Scenes::Current().Add("Line").Add<StartLine>(Ref<Camera>(&View), Ref<HomeSets>(&sets));
    MenuContext context;
    context.Mascot = &Mascot;
    context.Camera = &View.Owner();
    context.Sets = &sets;
    context.Room = &Room;
    context.Line = &line;
    MenuStage stage(context);
    line.Show(true);
    line.Stage()->SetCountdown(true);
    Seconds(2);
    const Vec3 counting = View.Owner().Position();
    line.Stage()->SetCountdown(false);
    Seconds(2);

    stage.EnterRoom();
    Room.Frame(RoomCamera::Shot::Full, Box);
    line.Stage()->SetCountdown(true); // a break of the series
    Seconds(3);
    const auto feet = Panel.FromWorld(View, Mascot.Feet());
    ASSERT_TRUE(feet);
    EXPECT_NEAR(feet->X, 1450, 20);

    stage.ToHome();
    Seconds(2);
    EXPECT_LT(Length(View.Owner().Position() - counting), 0.05f);
}
}
