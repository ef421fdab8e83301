#include <chrono>
#include <thread>

#include "Engine/MainLoop.h"
#include "Kit/DoubleTaps.h"
#include "Kit/GameKeyboard.h"
#include "Kit/Kit.h"
#include "Kit/QuickTaps.h"
#include "Kit/ScreenFixture.h"
#include "Kit/SheetFx.h"
#include "Kit/ToastView.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
namespace
{
class KitTest : public ScreenTest
{
protected:
    Ui::Element* Sheet = Root->Add<Ui::Element>("sheet hidden");
};
}

TEST_F(KitTest, ButtonsWearTheirColourAndRunWhatTheyAreFor)
{
    int clicks = 0;
    auto* const main = Kit::Button(*Root, "OYNA", KitColor::Yellow, "wide", [&] { ++clicks; });
    EXPECT_EQ(main->Classes(), (std::vector<std::string>{"btn", "wide"}));
    EXPECT_TRUE(Kit::Button(*Root, "GERİ", KitColor::Paper)->HasClass("btn--ghost"));
    main->Set(&Ui::Style::Width, 300);
    main->Set(&Ui::Style::Height, 100);
    auto* const picture = main->Add<Ui::Element>();
    picture->Set(&Ui::Style::Width, 200);
    picture->Set(&Ui::Style::Height, 90);
    const Ui::Button* clicked = nullptr;
    Root->On(Ui::EventKind::Click, [&](Ui::UiEvent& event) { clicked = Kit::ClickedButton(event); });
    Frames(2);
    Tap(picture->WorldRect().Center());
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(clicked, main);
}

TEST_F(KitTest, ABadgeShowsOnlyWhatWaits)
{
    auto* const badge = Root->Add<Ui::Label>();
    Kit::SetBadge(badge, -1, true);
    EXPECT_TRUE(badge->HasClass("hidden"));
    EXPECT_FALSE(badge->HasClass("pulse"));
    Kit::SetBadge(badge, 3, true);
    Kit::SetBadge(badge, 3, true); // pulses once, not against itself
    EXPECT_EQ(badge->Text(), "3");
    EXPECT_FALSE(badge->HasClass("hidden"));
    Seconds(0.7);
    EXPECT_TRUE(badge->HasClass("pulse--on"));

    Services::MotionSettings::SetReduced(true);
    Seconds(2);
    EXPECT_TRUE(badge->HasClass("pulse--on")); // it stays as it was
    Kit::SetBadge(nullptr, 1, true);
}

TEST_F(KitTest, ABarIsNeverMoreThanFull)
{
    for (const auto& [ratio, percent] : {std::pair{-0.5f, 0.0f}, {0.5f, 50.0f}, {1.7f, 100.0f}})
    {
        const auto [bar, fill] = Kit::Bar(*Root, {}, ratio);
        Frames(1);
        EXPECT_EQ(fill->Resolved().Width, Ui::Percent(percent));
    }
}

TEST_F(KitTest, TheKeyBesideUWritesTheIOfThePlayersLanguage)
{
    std::u32string typed;
    for (const auto language : {L::Language::Turkish, L::Language::English})
    {
        L::Override(language);
        GameKeyboard keyboard(*Kit::Box(*Root, {}, true), GameKeyboard::Layout::Name);
        const auto typing = keyboard.Key.Subscribe([&](char32_t c) { typed += c; });
        keyboard.SetCase(false);
        Frames(3);
        Tap(Root->All<Ui::Button>("kb__key")[7]->WorldRect().Center());
        Root->Clear();
    }
    L::Override(L::Language::Auto);
    EXPECT_EQ(typed, U"ıi");
}

TEST_F(KitTest, ASecondToastGetsItsFullTime)
{
    auto* const label = Root->Add<Ui::Label>("", "hidden");
    label->SetName("menu-toast");
    ToastView toast(*Root);
    const auto wait = [&](double seconds)
    {
        Seconds(seconds);
        toast.Tick();
        return !label->HasClass("hidden");
    };
    toast.Show("Bir");
    EXPECT_TRUE(wait(1));
    toast.Show("İki");
    EXPECT_TRUE(wait(2.3));
    EXPECT_EQ(label->Text(), "İki");
    EXPECT_FALSE(wait(0.2));
}

TEST_F(KitTest, ToastsWaitUntilTheOneBeforeIsReadAndHideNoButton)
{
    auto* const label = Root->Add<Ui::Label>("", "toast hidden");
    label->SetName("menu-toast");
    label->SetStyle("position: absolute; left: 300px; top: 156px; width: 600px; height: 84px");
    auto* const button = Root->Add<Ui::Button>("YARIŞA DÖN");
    button->SetStyle("position: absolute; left: 400px; top: 120px; width: 300px; height: 128px");
    Frames(2);
    ToastView toast(*Root);
    const auto after = [&](double seconds)
    {
        for (double second = 0; second < seconds; second += 0.1)
        {
            Seconds(0.1);
            toast.Tick();
        }
        return label->HasClass("hidden") ? std::string() : label->Text();
    };
    for (const char* const text : {"Bir", "İki", "Lig açıldı: 4 kişilik yarışa katıl!", "Üç", "İki"})
        toast.Show(text);
    EXPECT_EQ(after(0.8), "Bir");
    EXPECT_FALSE(label->WorldRect().Overlaps(button->WorldRect()));
    EXPECT_EQ(after(0.6), "İki");
    EXPECT_EQ(after(2), "Lig açıldı: 4 kişilik yarışa katıl!") << "longer ones stay longer";
    EXPECT_EQ(after(1), "Üç");
    EXPECT_EQ(after(2.5), "");
}

TEST_F(KitTest, ASheetThatIsOpenedAgainWhileItClosesStaysOpen)
{
    SheetFx::Open(Sheet);
    Seconds(0.3);
    SheetFx::Close(Sheet);
    Seconds(0.1);
    EXPECT_TRUE(Sheet->HasClass(SheetFx::Leaving));
    SheetFx::Open(Sheet);
    Seconds(0.5);
    EXPECT_FALSE(Sheet->HasClass("hidden"));
    EXPECT_FALSE(Sheet->HasClass("sheet--enter"));

    SheetFx::Close(Sheet);
    Seconds(0.2);
    EXPECT_TRUE(Sheet->HasClass("hidden"));
    EXPECT_FALSE(Sheet->HasClass(SheetFx::Leaving));
}

TEST_F(KitTest, WhatMovesIsTakenAwayWhenTheStyleSheetHasMovedIt)
{
    const Ui::StyleSheets sheets{Ui::StyleSheet::Load("ui/Kit.css")};
    Ui::Element* const root = Panel.Open(std::make_shared<Ui::DocumentRoot>(sheets));
    for (const auto& [classes, ms] : {std::pair{"sheet--leaving sheet--enter", SheetFx::LeaveMs},
                                      {"nudge", SheetFx::NudgeMs},
                                      {"coin-fly", SheetFx::FlyMs}})
    {
        auto* const moved = root->Add<Ui::Element>(classes);
        Frames(2);
        EXPECT_FLOAT_EQ(moved->Resolved().Transition->front().Seconds * 1000, static_cast<float>(ms)) << classes;
    }
}

TEST_F(KitTest, NothingIsPressedOnItsWayOut)
{
    DoubleTaps::Guard(*Root);
    int presses = 0;
    const std::function<void()> ends[] = {[&] { SheetFx::Close(Sheet); }, [&] { Sheet->AddClass("hidden"); }};
    for (const auto& end : ends)
    {
        Sheet->Clear();
        auto* const button = Kit::Button(*Sheet, "ODA KUR", KitColor::Yellow, {},
                                         [&]
                                         {
                                             ++presses;
                                             end();
                                         });
        button->Set(&Ui::Style::Width, 300);
        button->Set(&Ui::Style::Height, 100);
        SheetFx::Open(Sheet);
        Seconds(0.5);
        const Vec2 place = button->WorldRect().Center();
        presses = 0;
        Tap(place);
        Tap(place); // within the same frame
        Frames(3);
        Tap(place);
        EXPECT_EQ(presses, 1);
        Seconds(0.5);
    }
}

TEST_F(KitTest, TheSecondOfTwoQuickTapsOnACrossIsNotForTheOneBelow)
{
    DoubleTaps::Guard(*Root);
    int closed = 0;
    for (int page = 0; page < 2; ++page)
    {
        auto* const cross = Sheet->Add<Ui::Button>();
        cross->SetStyle("position: absolute; left: 900px; top: 100px; width: 100px; height: 100px");
        Kit::OnClick(*cross,
                     [&closed, cross]
                     {
                         ++closed;
                         cross->AddClass("hidden");
                         cross->SetPickable(false);
                     });
    }
    SheetFx::Open(Sheet);
    Seconds(0.5);
    for (int i = 0; i < 2; ++i)
    {
        Tap({950, 150});
        Frames(6);
    }
    EXPECT_EQ(closed, 1);
    Seconds(0.5);
    Tap({950, 150});
    EXPECT_EQ(closed, 2);
}

TEST(QuickTaps, ASecondTapIsOneAlsoWhenTheFrameWasLong)
{
    MainLoop::StartClocks(false);
    MainLoop::AdvanceClocks();
    QuickTaps taps;
    taps.Begin();
    std::this_thread::sleep_for(std::chrono::duration<double>(QuickTaps::Seconds + 0.01));
    MainLoop::AdvanceClocks();
    EXPECT_TRUE(taps.IsSecond());
    MainLoop::AdvanceClocks();
    EXPECT_FALSE(taps.IsSecond());
}

TEST_F(KitTest, CoinsFlyAndTellWhenTheLastHasLanded)
{
    bool isDone = false;
    auto* const wallet = Root->Add<Ui::Element>();
    Frames(2);
    SheetFx::FlyCoins(Root, Sheet, wallet, 1, false, [&] { isDone = true; });
    EXPECT_EQ(Root->All("coin-fly").size(), 3U);
    Seconds(0.58);
    EXPECT_FALSE(isDone);
    Seconds(0.08);
    EXPECT_TRUE(isDone);
    EXPECT_TRUE(Root->All("coin-fly").empty());

    isDone = false;
    SheetFx::FlyCoins(Root, nullptr, wallet, 5, true, [&] { isDone = true; });
    EXPECT_TRUE(isDone);
}
}
