#include "Services/SaveService.h"
#include "Services/SceneOverlay.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/ScreenCardView.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
struct ShopSheet final : MenuSheet
{
    explicit ShopSheet(MenuContext& context) : MenuSheet(context, "shop-sheet") {}
    using MenuSheet::Show;
    std::optional<Core::Meta::ScreenCard> Card() const override { return Core::Meta::ScreenCard::Shop; }
    Ui::Element* CardTarget() const override { return Find("buy"); }
};

class ScreenCardTest : public ScreenTest
{
protected:
    MenuContext& Fill()
    {
        Services::SaveService::WipeLocal();
        Root->Add<Ui::Element>()->SetName("root"); // the home screen
        auto* const sheet = Root->Add<Ui::Element>("hidden");
        sheet->SetName("shop-sheet");
        auto* const buy = sheet->Add<Ui::Button>();
        buy->SetName("buy");
        buy->SetStyle("position: absolute; left: 100px; top: 800px; width: 200px; height: 100px");
        sheet->Add<Ui::Label>("200 coins more")
            ->SetStyle("position: absolute; left: 100px; top: 740px; width: 120px; height: 40px; white-space: nowrap");
        auto* const hats = sheet->Add<Ui::Label>("Hats");
        hats->SetName("hats");
        hats->SetStyle("position: absolute; left: 900px; top: 200px; width: 120px");
        buy->On(Ui::EventKind::Click, [this](Ui::UiEvent&) { ++Bought; });
        Context.Root = dynamic_cast<Ui::DocumentRoot*>(Root);
        return Context;
    }

    int Bought = 0;
    MenuContext Context;
    ShopSheet& Shop = Fill().Nav.Add<ShopSheet>(Context);
    ScreenCardView Cards{Context};
};
}

TEST_F(ScreenCardTest, SaysOnceWhatAScreenIsForAndLetsTheTapThrough)
{
    Shop.Show();
    Seconds(0.3);
    Shop.Hide(); // too soon to be read
    Seconds(0.5);
    EXPECT_FALSE(Cards.Showing());
    Shop.Show();
    Seconds(0.6);
    ASSERT_TRUE(Cards.Showing());
    EXPECT_EQ(Root->Children().back()->FindClass("screencard__panel"), Root->FindClass("screencard__panel"))
        << "it lies over the screen";
    const Rect ring = Root->FindClass("screencard__ring")->LayoutRect();
    EXPECT_EQ(ring.Center(), (Vec2{200, 850}));
    const Rect card = Root->FindClass("screencard__panel")->WorldRect();
    EXPECT_TRUE(Root->FindClass("screencard__panel")->IsShown());
    EXPECT_LT(card.Bottom(), 740);
    EXPECT_FALSE(card.Overlaps(Root->Find("hats")->WorldRect()));
    const auto* const hand = Root->FindClass("screencard__hand");
    EXPECT_GT(hand->LayoutRect().X, 220) << "the words can be read";
    EXPECT_LT(hand->LayoutRect().X, 300);

    Tap({200, 850});
    EXPECT_FALSE(Cards.Showing());
    EXPECT_EQ(Bought, 1);
    Shop.Hide();
    Shop.Show();
    Seconds(1);
    EXPECT_FALSE(Cards.Showing());
}

TEST_F(ScreenCardTest, WaitsForTheCurtain)
{
    auto& curtain = Scenes::Kept().Add("Overlay").Add<Services::SceneOverlay>();
    curtain.CloseCurtainAsync({}, {}).Forget();
    Shop.Show();
    Seconds(2);
    EXPECT_FALSE(Cards.Showing());
    curtain.OpenCurtainAsync().Forget();
    Seconds(2);
    EXPECT_TRUE(Cards.Showing());
}

TEST_F(ScreenCardTest, TheHandStaysBelowTheWordsOverItsButton)
{
    Shop.SheetElement()
        ->Add<Ui::Label>("K7M X2P K7M X2P")
        ->SetStyle("position: absolute; left: 20px; top: 710px; height: 60px; font-size: 60px; white-space: nowrap");
    auto* const hand = Root->FindClass("screencard__hand");
    hand->SetStyle("position: absolute; width: 104px; height: 104px");
    Shop.Show();
    Seconds(0.6);
    EXPECT_GE(hand->LayoutRect().Y, 770);
    EXPECT_LT(hand->LayoutRect().Bottom(), 900) << "and points at the button";
}
}
