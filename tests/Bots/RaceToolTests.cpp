/*
 * Runs the tools that judge tracks, race balance and determinism, and compares their numbers and
 * report texts with expected ones. The balance races are fed by inputs that press nothing, so the
 * entrants differ only in their speed multipliers. Times and gaps are worked out from lengths and
 * speeds and get a tolerance, while hashes and repeated runs must match exactly.
 */
#include <algorithm>

#include <gmock/gmock.h>

#include "Bots/BalanceReport.h"
#include "Bots/DeterminismProbe.h"
#include "Bots/PlayabilityValidator.h"
#include "Core/Race/SimHash.h"

namespace Tornik::Bots
{
namespace
{
using namespace Core;
using testing::HasSubstr;

struct Idle : IRunnerInput
{
    RunnerInputFrame Next(const RunnerState&, const TrackQuery&, std::int32_t) override { return {}; }
};

std::shared_ptr<const TrackProfile> Track(std::vector<SegmentSpec> segments)
{
    return std::make_shared<const TrackProfile>(TrackProfile::Build(segments));
}

TEST(PlayabilityValidator, PassesOnlyTracksThatCanBeRun)
{
    const PieceList sound = {"Flat_45", "Gap_9", "Flat_45", "Wall_16", "Flat_45"};
    const auto result = PlayabilityValidator::Check(sound);
    EXPECT_TRUE(result.Passes()) << result.ToText();
    // The lengths in the piece names add up to 160, and 160 / 10.5 is about 15.2 seconds, with a
    // second allowed either way.
    EXPECT_NEAR(result.MasterSeconds, 160 / 10.5f, 1);
    EXPECT_EQ(PlayabilityValidator::Check(sound), result);

    // No jump is that long.
    const auto chasm =
        PlayabilityValidator::Check(Track({SegmentSpec::Flat(60), SegmentSpec::Gap(60), SegmentSpec::Flat(60)}), 2);
    EXPECT_FALSE(chasm.Passes());
    // The two runs give two falls (dusus), no crash (carpma) and zero percent clean. The expected
    // text stops before the master's time, so that number isn't pinned.
    EXPECT_THAT(chasm.ToText(), HasSubstr("usta temiz %0 (dusus 2, carpma 0), orta temiz %0 (dusus 2), usta sure "));
}

TEST(BalanceReport, MeasuresRaces)
{
    const auto idle = [](std::int32_t, std::uint32_t) { return std::make_shared<Idle>(); };
    const BalanceReport report = BalanceReport::Run({.Track = Track({SegmentSpec::Flat(420)}),
                                                     .Races = 3,
                                                     .Entrants = 3,
                                                     .Inputs = idle,
                                                     .SpeedMultipliers = {1, 1.25f, 0.5f}});
    EXPECT_THAT(report.WinsByEntrant, testing::ElementsAre(0, 3, 0));
    EXPECT_NEAR(report.AverageFinishByEntrant[1], 32, 1.5f);
    EXPECT_EQ(report.AverageFinishByEntrant[2], -1) << "the race closes ten seconds after its player";
    // One entrant fails to finish in each of the three races. It is slow but keeps moving, so
    // Stuck below stays 0.
    EXPECT_EQ(report.Unfinished, 3);
    EXPECT_EQ(report.LeaderChangedInLastWindow, 0);
    EXPECT_NEAR(report.WinMarginMedian, report.AverageFinishByEntrant[0] - report.AverageFinishByEntrant[1], 0.01f);
    // While the 1.25 runner covers 420, the 0.5 runner covers 210 / 1.25 = 168, so the gap peaks
    // near 420 - 168 = 252.
    EXPECT_NEAR(report.MaxGapP90, 420 - 210 / 1.25f, 15);
    EXPECT_EQ(report.Stuck, 0);

    const std::vector<std::string> names = {"Ada", "Can"};
    const std::string text = report.Summary(names);
    EXPECT_THAT(text, HasSubstr("Denge raporu: 3 yaris; son 20 s'de lider degisti: %0, "));
    EXPECT_THAT(text, HasSubstr("  Can: kazanma 3/3, ort. bitis "));
    // Two names serve three entrants, so the third is called E with its index, and its -1 is
    // printed like a time.
    EXPECT_THAT(text, testing::EndsWith("  E2: kazanma 0/3, ort. bitis -1.0 s\n"));
}

TEST(BalanceReport, FindsPercentiles)
{
    std::vector<float> values = {3, 1, 2};
    EXPECT_EQ(BalanceReport::Percentile(values, 0.5f), 2);
    values.push_back(4);
    // Sorted, the values are 1, 2, 3, 4; the place is 0.5 * 3 = 1.5, which goes to 2 and, counted
    // from 0, holds 3.
    EXPECT_EQ(BalanceReport::Percentile(values, 0.5f), 3) << "halves go to the even place";
    values.clear();
    EXPECT_EQ(BalanceReport::Percentile(values, 0.5f), 0);
}

TEST(DeterminismProbe, TellsWhetherDevicesRaceAlike)
{
    const DeterminismProbe::Result result = DeterminismProbe::Run();
    EXPECT_EQ(DeterminismProbe::Run(), result);
    // That of every device. The race's own number changes with its rules.
    EXPECT_EQ(SimHash::Hex(result.Math), "52D78A570FBE7778");

    const std::string trace = DeterminismProbe::Trace();
    EXPECT_EQ(std::ranges::count(trace, '\n'), result.Ticks);
    EXPECT_THAT(trace, testing::StartsWith("0 CBF29CE484222325 r0=00000000,"));
    // The search starts before the final newline, or it would find that one and leave an empty
    // line.
    const std::string lastLine = trace.substr(trace.rfind('\n', trace.size() - 2) + 1);
    EXPECT_THAT(lastLine, HasSubstr(" " + SimHash::Hex(result.Sim) + " r0="));
    EXPECT_THAT(result.Short(),
                testing::StartsWith("sim " + SimHash::Hex(result.Sim).substr(0, 8) + " · math 52D78A57 · libm "));
}
}
}
