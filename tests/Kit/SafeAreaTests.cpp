#include <fstream>

#include "Base/Format.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/ScreenCorner.h"
#include "Kit/ScreenFixture.h"

namespace Tornik::UI
{
namespace
{
class SafeAreaTest : public ScreenTest
{
protected:
    SafeAreaTest() { SafeAreaPadding::ForgetOverride(); }
    ~SafeAreaTest() override { SafeAreaPadding::ForgetOverride(); }
    void Simulate(const std::string& insets)
    {
        std::ofstream(_folder.File("safe-insets.txt")) << insets;
        SafeAreaPadding::ForgetOverride();
    }
};
}

TEST_F(SafeAreaTest, AFileSimulatesAPhone)
{
    struct Case
    {
        std::string Text;
        Rect Safe; // of 1000 by 2000 pixels, y upwards
    };
    const Rect all{0, 0, 1000, 2000};
    for (const auto& [text, safe] : {Case{"0 0.05 0 0.03\n", {0, 60, 1000, 1840}},
                                     {"0.05 0 0.1 0", {100, 0, 700, 2000}},
                                     {"0  0.05 0 0.03", all}, // an empty field
                                     {"0 0.05 0", all},
                                     {"0 0.05 0 much", all}})
    {
        Simulate(text);
        const Rect found = SafeAreaPadding::ScreenSafe({1000, 2000});
        EXPECT_NEAR(found.X, safe.X, 0.01f) << text;
        EXPECT_NEAR(found.Y, safe.Y, 0.01f) << text;
        EXPECT_NEAR(found.Width, safe.Width, 0.01f) << text;
        EXPECT_NEAR(found.Height, safe.Height, 0.01f) << text;
    }
}

TEST_F(SafeAreaTest, PadsAScreenByWhatThePhoneCovers)
{
    Simulate("0.08 0 0.02 0.03");
    SafeAreaPadding::Apply(Root, &Panel);
    Frames(2);
    EXPECT_NEAR(Root->Padding().Left, 86.4f, 0.01f);
    EXPECT_NEAR(Root->Padding().Right, 21.6f, 0.01f);
    EXPECT_NEAR(Root->Padding().Bottom, 32.4f, 0.01f);
    EXPECT_EQ(Root->Padding().Top, 0);
}

TEST_F(SafeAreaTest, MovesWhatWouldLieUnderARoundCorner)
{
    const auto put = [&](float right, float top)
    {
        auto* const close = Root->Add<Ui::Button>("", "kclose");
        close->SetStyle(Format("position: absolute; right: {0}px; top: {1}px; width: 40px; height: 40px; "
                               "border-radius: 20px",
                               right, top));
        return close;
    };
    Simulate("0.1 0 0 0"); // corners of 108
    auto* const inTheCorner = put(2, 2);
    auto* const beside = put(300, 2);
    ScreenCorner::KeepAll(Root);
    Frames(4);
    const Rect screen{0, 0, 1920, 1080};
    const Rect moved = inTheCorner->WorldRect();
    const auto rounds = ScreenCorner::Rounds(*inTheCorner, moved);
    EXPECT_NEAR(rounds[1], 5.8f, 0.001f);
    EXPECT_NEAR(ScreenCorner::Overflow(moved, screen, 108, rounds).Depth, -ScreenCorner::Gap, 0.8f);
    EXPECT_FALSE(beside->IsSet(&Ui::Style::Translate));

    Simulate("0 0 0 0"); // a plain screen has no round corners
    inTheCorner->Set(&Ui::Style::Top, 3);
    Frames(3);
    EXPECT_FALSE(inTheCorner->IsSet(&Ui::Style::Translate));
}

TEST_F(SafeAreaTest, KnowsHowFarACardsCrossMustMoveLeft)
{
    const Rect screen{0, 0, 1920, 1080};
    EXPECT_EQ(ScreenCorner::LeftRoom({1880, 0, 40, 40}, screen, 1, 0, 8), 0);
    EXPECT_EQ(ScreenCorner::LeftRoom({1700, 0, 40, 40}, screen, 100, 0, 8), 0);
    EXPECT_EQ(ScreenCorner::LeftRoom({1880, 0, 40, 40}, screen, 100, 0, 8), 100); // above the arc: all the way
    EXPECT_NEAR(ScreenCorner::LeftRoom({1880, 50, 40, 40}, screen, 100, 0, 8), 100 - std::sqrt(92.0f * 92 - 50 * 50),
                0.01f);
}
}
