#include <chrono>
#include <gtest/gtest.h>
#include <thread>

#include "Backend/Program.h"
#include "BuiltAt.h"
#include "Services/BuildStamp.h"

namespace Tornik::Tests
{
// The backend turns builds away that are older than it serves: one that doesn't know its own age would be locked out.
TEST(Build, KnowsWhenItWasMade)
{
    const auto made = Services::BuildStamp::TryParse(BuiltAt);
    ASSERT_TRUE(made);
    EXPECT_GT(*made, Dates::FromUtc(2026, 1, 1));

    Program game({}, {"--unattended", "0.1", "--width", "64", "--height", "36"});
    while (game.IsRunning())
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_NE(game.LineWith(std::string("build ") + BuiltAt), "");
}
}
