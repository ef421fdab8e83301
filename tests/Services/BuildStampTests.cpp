#include <gtest/gtest.h>

#include "Services/BuildStamp.h"

namespace Tornik::Services
{
TEST(BuildStamp, ReadsAndWritesTheMinuteOfABuild)
{
    const std::int64_t made = Dates::FromUtc(2026, 1, 2, 3, 4);
    EXPECT_EQ(BuildStamp::ToStamp(made + 59'999), "20260102.0304");
    EXPECT_EQ(BuildStamp::TryParse(" 20260102.0304\n"), made);
    for (const char* wrong : {"", "editor", "20260102", "20260102.0304x", "20261302.0304"})
        EXPECT_FALSE(BuildStamp::TryParse(wrong)) << wrong;
    EXPECT_EQ(BuildStamp::AndroidVersionCode(made + 59'999), 24 * 60 + 184);
    EXPECT_EQ(BuildStamp::AndroidVersionCode(Dates::FromUtc(2026, 1, 1) - 90'000), -1);
}
}
