#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "Services/Perf/DeviceTier.h"
#include "Services/Perf/FramePolicy.h"
#include "Services/Perf/PerfSummary.h"
#include "Services/Perf/ThermalGovernor.h"
#include "Services/Perf/TierTuner.h"

namespace Tornik::Services::Perf
{
namespace
{
using enum QualityTier;
constexpr float Unknown = std::numeric_limits<float>::quiet_NaN();

TEST(DeviceTier, FollowsFromWhatTheDeviceSaysOfItself)
{
    using Phone::System;
    const struct
    {
        DeviceFacts Device;
        QualityTier Tier;
    } cases[] = {
        {{System::Ios, "iPhone16,1", "", 0}, High},
        {{System::Ios, "iPhone15,3", "", 0}, Balanced},
        {{System::Ios, "iPhone10,6", "", 0}, Saver},
        {{System::Ios, "iPad14,1", "", 0}, High},
        {{System::Ios, "iPad13,4", "", 0}, Balanced},
        {{System::Ios, "iPad8,1", "", 0}, Saver},
        {{System::Ios, "iPod9,1", "", 0}, Balanced},
        {{System::Ios, "iphone14,2", "", 0}, Balanced},
        {{System::None, "", "Adreno (TM) 740", 2000}, Balanced},
        {{System::Android, "", "Adreno (TM) 740", 0}, High},
        {{System::Android, "", "Adreno (TM) 740", 3000}, Saver},
        {{System::Android, "", "Adreno (TM) 740", 6000}, Balanced},
        {{System::Android, "", "Adreno (TM) 740", 8000}, High},
        {{System::Android, "", "Adreno (TM) 610", 8000}, Saver},
        {{System::Android, "", "adreno 618", 8000}, Balanced},
        {{System::Android, "", "Adreno (TM) 650", 8000}, High},
        {{System::Android, "", "Adreno (TM) 710", 8000}, Balanced},
        {{System::Android, "", "Adreno (TM) 730", 8000}, High},
        {{System::Android, "", "Adreno (tm) 730", 8000}, Balanced},
        {{System::Android, "", "Mali-G52", 8000}, Saver},
        {{System::Android, "", "Mali-G57 MC2", 8000}, Balanced},
        {{System::Android, "", "Mali-G78 MP14", 8000}, High},
        {{System::Android, "", "Mali-G610", 8000}, Balanced},
        {{System::Android, "", "Mali-G710", 8000}, High},
        {{System::Android, "", "Mali-T880", 8000}, Saver},
        {{System::Android, "", "Immortalis-G715", 8000}, High},
        {{System::Android, "", "PowerVR Rogue GE8320", 8000}, Saver},
        {{System::Android, "", "Samsung Xclipse 920", 8000}, High},
        {{System::Android, "", "Samsung Xclipse 530", 8000}, Balanced},
        {{System::Android, "", "", 8000}, Balanced},
    };
    for (const auto& c : cases)
        EXPECT_EQ(DeviceTier::Classify(c.Device), c.Tier) << c.Device.Model << c.Device.Gpu << " " << c.Device.RamMb;
}

TEST(DeviceTier, IsLoweredByTheRowThatFitsBest)
{
    const std::vector<DeviceOverride> table = {{"", 0, true}, {"SM-A", 1, false}, {"SM-A05", 0, true}, {"SM-A05", 2}};
    EXPECT_FALSE(DeviceOverride::For("Pixel 8", table));
    const auto row = DeviceOverride::For("sm-a057f", table);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->ApplyTo({High, false, 1}), (AutoTier{Saver, true, 1}));
    EXPECT_EQ((DeviceOverride{"x", 5, false}.ApplyTo({High, true})), (AutoTier{High, true}));
    EXPECT_EQ((DeviceOverride{"x", -1, false}.ApplyTo({High, false})), (AutoTier{High, false}));
}

TEST(DeviceTier, DrawsNoMorePixelsThanItCanFill)
{
    EXPECT_EQ(RenderScale::For(High, 1, 1440, 1), 0.75f);
    EXPECT_FLOAT_EQ(RenderScale::For(High, 1, 1440, 0.7f), 0.525f);
    EXPECT_EQ(RenderScale::For(Saver, 1, 720, 1), 1);
    EXPECT_EQ(RenderScale::For(Saver, 1, 2160, 1), 0.5f);
    EXPECT_FLOAT_EQ(RenderScale::For(Balanced, 0.9f, 0, 0.85f), 0.765f);
}

TEST(ThermalGovernor, RisesQuicklyAndFallsSlowly)
{
    using enum ThermalLevel;
    const struct
    {
        double At;
        ThermalLevel Level;
        std::int32_t Step;
    } day[] = {{0, Critical, 1},  {5, Critical, 1},  {10, Critical, 2}, {20, Critical, 3},
               {25, Critical, 3}, {100, Nominal, 3}, {150, Fair, 3},    {155, Critical, 3}, // not cool for long enough
               {160, Nominal, 3}, {219, Nominal, 3}, {220, Nominal, 2}, {279, Nominal, 2},
               {280, Nominal, 1}, {340, Nominal, 0}, {999, Nominal, 0}};
    ThermalGovernor governor;
    for (const auto& hour : day)
    {
        const std::int32_t before = governor.Step();
        EXPECT_EQ(governor.Update(hour.Level, Unknown, hour.At), hour.Step != before) << hour.At;
        EXPECT_EQ(governor.Step(), hour.Step) << hour.At;
        EXPECT_EQ(governor.IsRateReduced(), hour.Step == 3);
    }
    const std::pair<float, std::int32_t> headrooms[] = {{Unknown, 0}, {0.85f, 0}, {0.9f, 1},
                                                        {0.95f, 1},   {1, 2},     {1.2f, 3}};
    for (const auto& [headroom, step] : headrooms)
        EXPECT_EQ(ThermalGovernor::StepFor(Nominal, headroom), step) << headroom;
}

TEST(FramePolicy, ReducesRacesAloneToWhatThePanelShowsEvenly)
{
    for (const auto& [panel, rate] : {std::pair{60, 30}, {88, 30}, {90, 45}, {118, 45}, {120, 40}, {144, 40}})
        EXPECT_EQ(FramePolicy::For(FrameContext::Race, true, panel), rate) << panel;
    EXPECT_EQ(FramePolicy::For(FrameContext::Race, false, 120), 60);
    EXPECT_EQ(FramePolicy::For(FrameContext::Menu, true, 120), 60);
}

TEST(TierTuner, StepsDownAfterTwoSlowRacesInARow)
{
    const AutoTier high{High, false, 1};
    EXPECT_EQ(TierTuner::AfterRace(high, 0.3f, 599, 0), high) << "too short to tell";
    EXPECT_EQ(TierTuner::AfterRace(high, 0.3f, 600, 1), high) << "it was only hot";
    EXPECT_EQ(TierTuner::AfterRace(high, 0.1f, 600, 0), (AutoTier{High, false, 0}));
    AutoTier found{High, false, 0};
    const AutoTier fate[] = {{High, false, 1},  {Balanced, false, 0}, {Balanced, false, 1}, {Saver, false, 0},
                             {Saver, false, 1}, {Saver, true, 0},     {Saver, true, 1},     {Saver, true, 0}};
    for (const AutoTier& next : fate)
    {
        found = TierTuner::AfterRace(found, Unknown, 600, 0);
        EXPECT_EQ(found, next);
    }
}

TEST(FrameStats, CountWhateverAClockSays)
{
    FrameStats stats;
    EXPECT_EQ(stats.Percentile(0.5f), 0);
    for (const float nothing : {-1.0f, Unknown})
        stats.Add(nothing);
    EXPECT_EQ(stats.Count(), 0);
    for (int i = 0; i < 99; ++i)
        stats.Add(16.7f);
    stats.Add(150);
    EXPECT_EQ(stats.Percentile(0.5f), 17);
    EXPECT_EQ(stats.Percentile(0.99f), 17);
    EXPECT_EQ(stats.Percentile(1), 150);
    EXPECT_FLOAT_EQ(stats.ShareFrom(20), 0.01f);
    EXPECT_EQ(stats.ShareFrom(150), 0);
    stats.Add(std::numeric_limits<float>::infinity());
    stats.Add(1e30f);
    EXPECT_EQ(stats.MostMs(), FrameStats::LongestMs);
    EXPECT_LT(stats.Seconds(), 130);

    FrameStats edge;
    edge.Add(20);
    edge.Add(19.9f);
    EXPECT_EQ(edge.ShareFrom(20), 0.5f);
}

TEST(PerfSummary, SaysOnlyWhatIsKnown)
{
    PerfSummary summary;
    summary.Model = "a \"big\" \\ phone\n";
    summary.RenderScale = 0.85f;
    summary.Race.Add(25);
    EXPECT_EQ(summary.ToJson(),
              R"({"v":1,"build":"","model":"a big  phone","os":"","gpu":"","ram":0,"sw":0,"sh":0,"tier":"Balanced",)"
              R"("choice":"Auto","rs":0.85,"menu":{"n":0},"race":{"n":1,"sec":0,"p50":25.5,"p90":25.5,"p99":25.5,)"
              R"("max":25,"over20":1.000,"over34":0.000},"races":0,"memPeak":0,"thermMax":0,"stepMax":0,)"
              R"("raceFpsMin":60,"panelHz":0,"lowPower":false,"gmBattery":false,"charging":false,"sec":0})");
    summary.MostHeadroom = 0.5f;
    summary.BatteryLast = 1;
    summary.Guide = R"({"a":1})";
    const std::string json = summary.ToJson();
    for (const char* part : {R"("headMax":0.5,)", R"("batt1":1,)", R"("ftue2":{"a":1})"})
        EXPECT_NE(json.find(part), std::string::npos) << part;
    EXPECT_EQ(json.find("batt0"), std::string::npos);
}
}
}
