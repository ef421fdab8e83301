#include <gtest/gtest.h>

#include "Backend/Program.h"
#include "Services/BuildStamp.h"

namespace Tornik::Tests
{
// The backend turns builds away that are older than it serves: one that doesn't know its own age would be locked out.
TEST(Build, KnowsWhenItWasMade)
{
    Program game({}, {"--unattended", "0.1", "--width", "64", "--height", "36"});
    game.Wait();
    constexpr std::string_view before = ", build ";
    const std::string line = game.LineWith(std::string(before));
    ASSERT_NE(line, "");
    const auto made = Services::BuildStamp::TryParse(line.substr(line.find(before) + before.size()));
    ASSERT_TRUE(made) << line;
    EXPECT_GT(*made, Dates::FromUtc(2026, 1, 1));
    EXPECT_LT(*made, Dates::NowMs() + Dates::DayMs);
}
}
