#include <limits>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Json.h"
#include "Services/BuildStamp.h"
#include "ServicesTest.h"

namespace Tornik::Services
{
namespace
{
using testing::EndsWith;
using testing::HasSubstr;

using AnalyticsTest = Tests::ServicesTest;

TEST_F(AnalyticsTest, WritesEveryValueSoThatTheLineStaysOneObject)
{
    Analytics::Log("race_begin", {{"text", "a \"b\" \\ \n"},
                                  {"half", 0.5f},
                                  {"two", 2.0f},
                                  {"long", 1.23456f},
                                  {"none", std::numeric_limits<float>::quiet_NaN()},
                                  {"nothing", nullptr},
                                  {"yes", true},
                                  {"count", std::int64_t{-7}}});
    EXPECT_THAT(Events->All.back(),
                EndsWith(R"(,"e":"race_begin","text":"a 'b' \\ \n","half":0.5,"two":2,"long":1.235,)"
                         R"("none":null,"nothing":null,"yes":true,"count":-7})"));
    EXPECT_EQ(Json::Document(Events->All.back()).Root().Find("text").AsText(), "a 'b' \\ \n");
    Analytics::Log("shop_view");
    EXPECT_THAT(Events->All.back(), EndsWith(R"(,"e":"shop_view"})"));
}

TEST_F(AnalyticsTest, CountsSessionsAndFeedsTheFunnels)
{
    Analytics::SessionStart(true);
    EXPECT_THAT(Events->All.back(), HasSubstr(R"("cold":1,"ses":1})"));
    std::int64_t& installed = SaveService::State().InstallUnix;
    EXPECT_GT(installed, 0);
    Analytics::Log("camp_step", {{"step", "jump"}});
    Analytics::Log("race_start");
    Analytics::LogMetric("boot_timing");
    EXPECT_EQ(Analytics::Guide().CountOf("camp_step:jump"), 1);
    EXPECT_TRUE(Analytics::Funnel().Seen("race_start"));
    EXPECT_FALSE(Analytics::Funnel().Seen("boot_timing"));
    Frames(90);
    Analytics::SessionEnd();
    EXPECT_THAT(Events->All.back(), EndsWith(R"("e":"session_end","seconds":1})"));
    installed += 700 * Dates::DaySeconds; // by a clock that was ahead
    Analytics::SessionStart(false);
    EXPECT_LE(installed, Dates::NowMs() / 1000);
    EXPECT_THAT(Events->All.back(), HasSubstr(R"("cold":0,"ses":2})"));
    EXPECT_FALSE(Analytics::Funnel().Seen("race_start")) << "a new session counts anew";
}

TEST_F(AnalyticsTest, AClockThatStandsBeforeTheBuildTellsNoDateOfInstallation)
{
    const std::int64_t today = Dates::NowMs();
    std::int64_t& installed = SaveService::State().InstallUnix;
    const auto start = [](std::int64_t ms)
    {
        Dates::SetClockOff(0);
        Dates::SetClockOff(ms - Dates::NowMs());
        Analytics::SessionStart(true);
    };
    BuildStamp::OfThisBuild = BuildStamp::ToStamp(today - 30 * Dates::DayMs);
    for (const std::int64_t before : {std::int64_t{0}, today / 1000 - Dates::DaySeconds}) // new, or since yesterday
    {
        installed = before;
        start(Dates::FromUtc(2000, 1, 1));
        EXPECT_EQ(installed, before);
        EXPECT_EQ(Analytics::Funnel().AgeSeconds, 0);
        start(today);
        EXPECT_NEAR(installed, before > 0 ? before : today / 1000, 60);
    }
    BuildStamp::OfThisBuild = "editor";
    Dates::SetClockOff(0);
}

TEST_F(AnalyticsTest, TheFileBeginsAnewOnlyWhenItIsTooLong)
{
    Analytics::SetSink(nullptr);
    const std::string path = Folder.File("analytics.jsonl");
    Files::Replace(path, std::string(Analytics::MaxBytes, 'x'));
    Analytics::Log("shop_view");
    EXPECT_GT(Files::Length(path), Analytics::MaxBytes);
    Analytics::Log("shop_try");
    EXPECT_THAT(Files::ReadText(path), testing::AllOf(testing::StartsWith("{\"t\":"), EndsWith("\"shop_try\"}\n")));
}
}
}
