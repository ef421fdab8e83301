#include <gmock/gmock.h>

#include "UI/Menu/MenuContext.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
using testing::ElementsAre;
using testing::IsEmpty;

// Writes down what the navigator asks for.
struct Presenter final : IMenuPresenter
{
    void Show(bool chrome, MenuScene scene) override
    {
        Chrome = chrome;
        Scene = scene;
    }
    void ToHome() override { ++Returns; }

    bool Chrome = true;
    MenuScene Scene = MenuScene::None;
    int Returns = 0;
};

template <int Number>
struct Sheet final : MenuSheet
{
    explicit Sheet(MenuContext& context) : MenuSheet(context, std::string(1, static_cast<char>('a' + Number))) {}
    using MenuSheet::Show;
    bool HidesChrome() const override { return Hides; }
    MenuScene Scene() const override { return Wants; }
    bool Blocking() const override { return Blocks; }
    void Resume() override
    {
        ++Resumed;
        if (Resuming)
            Resuming();
    }

    bool Hides = false;
    bool Blocks = false;
    MenuScene Wants = MenuScene::None;
    int Resumed = 0;
    std::function<void()> Resuming;
};

struct Lobby final : IMenuLayer
{
    bool IsOpen() const override { return true; }
    MenuScene Scene() const override { return MenuScene::Lobby; }
    void Back() override { ++Backs; }
    void Cover(bool covered) override { IsCovered = covered; }
    int Backs = 0;
    bool IsCovered = false;
};

class MenuNavigatorTest : public ScreenTest
{
protected:
    static bool IsCovered(const MenuSheet& sheet) { return sheet.SheetElement()->IsSet(&Ui::Style::Visibility); }

    MenuNavigator& Fill()
    {
        for (const char* const name : {"a", "b", "c"})
            Root->Add<Ui::DocumentRoot>()->Add<Ui::Element>("hidden")->SetName(name);
        Context.Root = dynamic_cast<Ui::DocumentRoot*>(Root);
        Context.Nav.Presenter = &Shown;
        return Context.Nav;
    }

    Presenter Shown;
    MenuContext Context;
    MenuNavigator& Nav = Fill();
    Sheet<0>& A = Nav.Add<Sheet<0>>(Context);
    Sheet<1>& B = Nav.Add<Sheet<1>>(Context);
    Sheet<2>& C = Nav.Add<Sheet<2>>(Context);
};
}

TEST_F(MenuNavigatorTest, CoversWhatLiesBelowASheetThatFillsTheScreen)
{
    int homeShown = 0;
    const auto home = Nav.HomeShown.Subscribe([&] { ++homeShown; });
    A.Show();
    B.Hides = true;
    B.Show();
    EXPECT_TRUE(IsCovered(A));
    EXPECT_FALSE(IsCovered(B));
    EXPECT_FALSE(Shown.Chrome);
    EXPECT_TRUE(Nav.Back());
    EXPECT_FALSE(IsCovered(A));
    EXPECT_TRUE(Shown.Chrome);
    EXPECT_EQ(Nav.StackText(), "a");
    EXPECT_EQ(homeShown, 0);
    EXPECT_TRUE(Nav.Back());
    EXPECT_EQ(homeShown, 1);
    EXPECT_FALSE(Nav.Back());
}

TEST_F(MenuNavigatorTest, ShowsTheSceneOfTheTopmostSheetThatHasOne)
{
    A.Wants = B.Wants = MenuScene::Room;
    A.Hides = B.Hides = true;
    A.Show();
    C.Show();
    EXPECT_EQ(Shown.Scene, MenuScene::Room);
    B.Show();
    B.Hide(); // to another sheet of the same room
    EXPECT_EQ(A.Resumed, 1);
    EXPECT_EQ(Shown.Returns, 0);
    A.Hide();
    EXPECT_EQ(Shown.Returns, 1);
    EXPECT_EQ(Shown.Scene, MenuScene::None);
}

TEST_F(MenuNavigatorTest, BringsWhoeverIsUncoveredUpToDate)
{
    A.Wants = MenuScene::Room;
    A.Hides = C.Hides = true;
    A.Show();
    B.Show();
    B.Hide();
    EXPECT_EQ(A.Resumed, 0) << "it was seen all the time";
    B.Show();
    C.Show();
    Nav.Redress();
    EXPECT_EQ(A.Resumed, 0);
    C.Hide();
    EXPECT_EQ(A.Resumed, 1);
    EXPECT_EQ(B.Resumed, 1);
    Nav.Redress();
    EXPECT_EQ(A.Resumed, 2);

    C.Show();
    A.Show();
    EXPECT_EQ(A.Resumed, 2) << "whoever opens it shows everything anew";
    A.Hide();
    B.Resuming = [this] { C.Show(); };
    C.Hide();
    EXPECT_EQ(B.Resumed, 2);
    EXPECT_TRUE(IsCovered(B));
}

TEST_F(MenuNavigatorTest, PutsTheLobbyUnderPlainSheetsAlone)
{
    A.Hides = B.Hides = B.Blocks = true;
    A.Show();
    B.Show();
    C.Show();
    Lobby lobby;
    Nav.OpenBase(lobby);
    EXPECT_EQ(Nav.StackText(), "b > c");
    EXPECT_TRUE(lobby.IsCovered);
    Nav.CloseEverything();
    EXPECT_FALSE(lobby.IsCovered);
    EXPECT_FALSE(Shown.Chrome);
    EXPECT_EQ(Shown.Scene, MenuScene::Lobby);
    EXPECT_TRUE(Nav.Back());
    EXPECT_EQ(lobby.Backs, 1);
    Nav.CloseBase(lobby);
    EXPECT_TRUE(Shown.Chrome);
}

TEST_F(MenuNavigatorTest, LeavesBlockingSheetsOpenAndTellsOfEveryOther)
{
    std::string told;
    const auto closed = Nav.SheetClosed.Subscribe([&](MenuSheet& sheet) { told += sheet.Name(); });
    B.Blocks = true;
    A.Show();
    B.Show();
    C.Show();
    Nav.CloseAll();
    EXPECT_EQ(told, "ca");
    EXPECT_EQ(Nav.Top(), &B);
    B.SheetElement()->AddClass("hidden"); // by its element alone
    EXPECT_EQ(Nav.Depth(), 0);
}

TEST_F(MenuNavigatorTest, DrawsTheSheetThatWasOpenedLastOverAllOthers)
{
    A.Show();
    EXPECT_EQ(Root->Children().back().get(), A.Host());
    B.Show();
    A.Show();
    EXPECT_EQ(Nav.StackText(), "b > a");
    EXPECT_EQ(Root->Children().back().get(), A.Host());
}
}
