#include "Services/PlayerSettings.h"
#include "UI/SheetFixture.h"
#include "UI/System/CloudChoiceSheet.h"
#include "UI/System/OpsCard.h"

namespace Tornik::UI
{
namespace
{
class SystemSheetTest : public SheetTest
{
protected:
    CloudChoiceSheet& Choice = Open().Nav.Add<CloudChoiceSheet>(Context);
};
}

TEST_F(SystemSheetTest, DeletesASaveOnlyAfterASecondYes)
{
    std::vector<bool> kept;
    Services::Save::CloudConflict conflict;
    conflict.Local.Races = 10;
    conflict.Cloud.Races = 9;
    conflict.Cloud.Stars = 30;
    Choice.Open(conflict, [&](bool cloud) { kept.push_back(cloud); });
    Seconds(0.5);
    EXPECT_TRUE(Context.Root->Find("cloud-card-phone")->HasClass("cloud__card--best")) << "races count first";
    Context.Nav.Back();
    EXPECT_TRUE(Choice.IsOpen());
    Press("cloud-pick-phone");
    Press("cloud-back");
    Press("cloud-pick-cloud");
    const auto* const yes = Context.Root->Find("cloud-yes"); // parts of it lie where the button was
    Frames(6);
    Tap(yes->WorldRect().Center());
    EXPECT_TRUE(kept.empty()) << "of a double tap";
    Seconds(0.4);
    Press("cloud-yes");
    EXPECT_EQ(kept, std::vector{true});
    EXPECT_EQ(Context.Nav.Depth(), 0);
}

TEST_F(SystemSheetTest, AKeyThatIsPressedTooOftenDeletesNoSave)
{
    Services::ControlSettings::SetKeyboardEnabled(true);
    FocusNavigator focus(*Context.Root, [this] { return Choice.SheetElement(); });
    std::vector<bool> kept;
    Services::Save::CloudConflict conflict;
    conflict.Cloud.Races = 9; // the save on the right, above the answer that deletes
    Choice.Open(conflict, [&](bool cloud) { kept.push_back(cloud); });
    Seconds(0.5);
    PressKey(Keys::Enter, focus, 6); // the first one shows where the focus is
    EXPECT_TRUE(kept.empty());
    ASSERT_TRUE(Context.Root->Find("cloud-confirm")->IsShown());
    PressKey(Keys::Right, focus);
    PressKey(Keys::Enter, focus);
    EXPECT_EQ(kept, std::vector{true});
}

TEST(CloudChoice, SaysWhenTheOtherSaveWasMade)
{
    constexpr std::int64_t Minute = 60'000;
    constexpr std::int64_t Now = 100 * 24 * 60 * Minute;
    for (const auto& [ago, text] : {std::pair{Now, "daha önce"},
                                    {-Minute, "az önce"},
                                    {60 * Minute - 1, "59 dk önce"},
                                    {60 * Minute, "1 saat önce"},
                                    {1439 * Minute, "23 saat önce"},
                                    {1440 * Minute, "1 gün önce"}})
        EXPECT_EQ(CloudChoiceSheet::Ago(Now - ago, Now), text);
}

TEST_F(SystemSheetTest, ShowsANoticeUntilItEndsOrIsClosed)
{
    std::int64_t now = 1000;
    OpsCard card(*Context.Root);
    const auto isShown = [&]
    {
        card.Tick();
        Seconds(1.1);
        card.Tick();
        return !Context.Root->Find("ops-card")->HasClass("hidden");
    };
    Core::Meta::OpsState state;
    state.NoticeId = "first";
    state.NoticeTr = "<b>Yeni kupa</b>";
    state.NoticeUntil = 5000;
    card.Show(state, [&] { return now; });
    EXPECT_TRUE(isShown());
    EXPECT_EQ(Context.Root->Find<Ui::Label>("ops-text")->HasMarkup(), false);
    now = 5000;
    EXPECT_FALSE(isShown());
    now = 1000;
    EXPECT_TRUE(isShown());
    Press("ops-ok");
    EXPECT_FALSE(isShown());

    state.Maintenance = true; // goes before every notice
    card.Show(state, [&] { return now; });
    EXPECT_TRUE(isShown());
    Press("ops-ok");
    card.Show(state, [&] { return now; });
    EXPECT_FALSE(isShown());
    state.MaintenanceTr = "Biraz daha sürüyor";
    card.Show(state, [&] { return now; });
    EXPECT_TRUE(isShown());
}
}
