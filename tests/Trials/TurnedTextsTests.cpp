#include "Trials/Tours/TurnedTexts.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
class TurnedTextsTest : public SheetTest
{
};

TEST_F(TurnedTextsTest, ReadAsBeforeWhenTheyEnd)
{
    L::Override(L::Language::Turkish);
    Open();
    const auto* const ideas = Context.Root->Find<Ui::Button>("cf-roll");
    auto* const note = Context.Root->Find<Ui::Label>("cf-note");
    note->SetText("Bakıyoruz");
    L::Override(L::Language::English);
    {
        const TurnedTexts texts(*Context.Root);
        EXPECT_EQ(ideas->Text(), L::T("ZAR AT"));
        EXPECT_NE(ideas->Text(), "ZAR AT");
        note->SetText("Saved"); // by code, meanwhile
    }
    EXPECT_EQ(ideas->Text(), "ZAR AT");
    EXPECT_EQ(note->Text(), "Saved");
    L::Override(L::Language::Auto);
}
}
