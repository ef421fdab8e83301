#include <gtest/gtest.h>

#include "Engine/Application.h"
#include "HeapUse.h"
#include "RaceOnScreen.h"

namespace Tornik::Runner
{
TEST(RaceOnScreen, TakesNoMemoryInItsFrames)
{
    Application application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};
    auto& race = Scenes::Current().Add("Race").Add<RaceOnScreen>();
    const auto run = [&](int frames)
    {
        for (int i = 0; i < frames; ++i)
            application.RunFrame();
    };
    run(3200); // every runner has had every item
    const int before = Tests::HeapUse();
    run(1500);
    // A list of particles grows when there are more of them than ever before.
    EXPECT_LT(Tests::HeapUse() - before, 300);
    EXPECT_GE(race.Race().RaceTick(), 4700);
}
}
