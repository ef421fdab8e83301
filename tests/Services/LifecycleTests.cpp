#include "Base/Errors.h"
#include "Base/Files.h"
#include "Services/AppLifecycle.h"
#include "ServicesTest.h"

namespace Tornik::Services
{
namespace
{
using testing::ElementsAre;

class LifecycleTest : public Tests::ServicesTest
{
protected:
    bool IsSaved(std::int64_t coins) const
    {
        return Files::ReadText(SaveService::FilePath()).find("\\\"Coins\\\":" + std::to_string(coins)) !=
               std::string::npos;
    }

    AppLifecycle& Lifecycle = AppLifecycle::Install();
};

TEST_F(LifecycleTest, AListenerThatFailsCostsNothingButItself)
{
    std::string heard;
    const auto first = AppLifecycle::PauseChanged().Subscribe([](bool) { throw Error("no disk"); });
    const auto second = AppLifecycle::PauseChanged().Subscribe([&](bool paused) { heard += paused ? "out " : "in "; });
    Analytics::SessionStart(true);
    SaveService::State().Coins = 77;
    SaveService::MarkDirty();
    ASSERT_FALSE(IsSaved(77));

    TheApplication.PauseChanged(true);
    EXPECT_EQ(heard, "out ");
    EXPECT_THAT(Warnings, testing::Contains(testing::HasSubstr("no disk")));
    EXPECT_THAT(Events->Names, ElementsAre("app_open", "session_end"));
    EXPECT_TRUE(IsSaved(77));
}

TEST_F(LifecycleTest, SavesWhateverEndsTheGame)
{
    struct Broken final : IFramePart
    {
        void EndOfFrame() override { throw Error("no picture"); }
    } part;
    TheApplication.AddPart(part);
    SaveService::State().Coins = 78;
    SaveService::MarkDirty();
    EXPECT_THROW(TheApplication.Run(1), Error);
    EXPECT_TRUE(IsSaved(78));
    TheApplication.RemovePart(part);
}

TEST_F(LifecycleTest, EndingWhileAwayDoesNothingTwice)
{
    Analytics::SessionStart(true);
    Lifecycle.SetPaused(false); // it runs already
    Lifecycle.SetPaused(true);
    Lifecycle.SetPaused(true); // the program ends
    EXPECT_THAT(Events->Names, ElementsAre("app_open", "session_end"));
    Lifecycle.SetPaused(false);
    EXPECT_THAT(Events->Names, ElementsAre("app_open", "session_end", "app_open"));
}
}
}
