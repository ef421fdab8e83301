/*
 * Checks how haptic words are placed on a timeline to make a cue, with its taps, envelopes,
 * Android primitives, length and energy, and what is reported when that doesn't work out. The
 * fixture has a small library of three words, so that expected times can be worked out by hand.
 * The last test builds the cues of the real library and holds them to common limits.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <set>

#include "Services/Haptics/HapticLibrary.h"

namespace Tornik::Services
{
namespace
{
using testing::ElementsAre;
using testing::HasSubstr;
using P = HapticPrimitive;

// Taps at 0, 30 and 80 ms, and an envelope that rises from 0 to 200 ms.
struct HapticCues : testing::Test
{
    HapticCues()
    {
        Library.Words = {{.Word = HapticWord::Tik,
                          .Transients = {{0, 1, 0.5f}, {30, 1, 0.5f}, {80, 1, 0.5f}},
                          .Android = {{P::Tick, 0, 1}, {P::Tick, 30, 1}, {P::Tick, 80, 1}}},
                         {.Word = HapticWord::Kabarma,
                          .Continuous = {{0, {{0, 0, 0}, {200, 1, 0}}}},
                          .Android = {{P::SlowRise, 0, 1}}},
                         {.Word = HapticWord::Darbe, .Transients = {{0, 0.5f, 0}}}};
    }
    HapticCue Build(std::vector<HapticPlacement> words)
    {
        // Emptied before each build, so a test sees the warnings of its latest cue only.
        Warnings.clear();
        return HapticCue::Build({.Id = HapticCueId::Go, .Priority = 7, .CooldownMs = -1, .Words = std::move(words)},
                                Library, 20, &Warnings);
    }
    HapticLibrary Library;
    std::vector<std::string> Warnings;
};

TEST_F(HapticCues, DrawWordsBackwardsAndStretched)
{
    // Played backwards, the taps at 0, 30 and 80 ms fall at 80 - 80 = 0, 80 - 30 = 50 and 80 - 0 =
    // 80, and the offset makes that 100, 150 and 180. The stretch of -2 counts as 1.
    const HapticCue taps = Build({{.Word = HapticWord::Tik, .OffsetMs = 100, .Stretch = -2, .Reverse = true}});
    ASSERT_EQ(taps.Transients.size(), 3u);
    EXPECT_EQ(taps.Transients[0].TimeMs, 100);
    EXPECT_EQ(taps.Transients[1].TimeMs, 150);
    EXPECT_EQ(taps.Transients[2].TimeMs, 180);
    // The cue ends 20 ms after its last tap, which matches the 20 handed to Build.
    EXPECT_EQ(taps.LengthMs, 200);
    EXPECT_TRUE(taps.Composable);
    // Build brings values into their range: the priority of 7 becomes 3, and the cool-down of -1
    // becomes 0.
    EXPECT_EQ(taps.Priority, 3);
    EXPECT_EQ(taps.CooldownMs, 0);

    const struct
    {
        float Stretch;
        bool Reverse;
        P Primitive;
    } ramps[] = {{1, false, P::QuickRise}, {1.5f, false, P::SlowRise}, {1.5f, true, P::QuickFall}};
    for (const auto& ramp : ramps)
    {
        const HapticCue cue = Build({{.Word = HapticWord::Kabarma, .Stretch = ramp.Stretch, .Reverse = ramp.Reverse}});
        ASSERT_EQ(cue.Primitives.size(), 1u);
        EXPECT_EQ(cue.Primitives[0].Primitive, ramp.Primitive);
        EXPECT_EQ(cue.Primitives[0].SpanMs, 200 * ramp.Stretch);
        // Energy is the area under the envelope in seconds: a rise from 0 to 1 over 0.2 s gives
        // 0.1, and over 0.3 s it gives 0.15.
        EXPECT_FLOAT_EQ(cue.Energy, 0.1f * ramp.Stretch);
        // A quarter of the way along, whatever the stretch, the rise is at 0.25 and its reverse at
        // 0.75.
        EXPECT_FLOAT_EQ(cue.Segments[0].Sample(50 * ramp.Stretch).Intensity, ramp.Reverse ? 0.75f : 0.25f);
    }
}

TEST_F(HapticCues, TellWhatIsWrongAndKeepTheRest)
{
    EXPECT_FALSE(Build({}).Composable);
    EXPECT_THAT(Warnings, ElementsAre("Go: kelime yok"));
    // The missing word costs the cue all its primitives, though the taps of the other word are
    // kept.
    const HapticCue cue = Build({{.Word = HapticWord::Simsek}, {.Word = HapticWord::Tik}});
    EXPECT_THAT(Warnings, ElementsAre("Go: Simsek kelimesi kutuphanede yok"));
    EXPECT_EQ(cue.Transients.size(), 3u);
    EXPECT_TRUE(cue.Primitives.empty());
    EXPECT_FALSE(Build({{.Word = HapticWord::Darbe}}).Composable) << "no primitives say it";
    (void)Build({{.Word = HapticWord::Kabarma}, {.Word = HapticWord::Kabarma, .OffsetMs = 201}});
    EXPECT_THAT(Warnings, ElementsAre(HasSubstr("en az 2 ms")));
    (void)Build({{.Word = HapticWord::Kabarma}, {.Word = HapticWord::Kabarma, .OffsetMs = 202}});
    EXPECT_TRUE(Warnings.empty());
}

TEST(HapticLibraryOfTheGame, HasEveryCueWithoutAWarning)
{
    std::vector<std::string> warnings;
    const auto cues = HapticLibrary::OfTheGame()->BuildCues(&warnings);
    EXPECT_THAT(warnings, ElementsAre());
    std::set<HapticCueId> ids;
    for (const HapticCue& cue : cues)
    {
        ids.insert(cue.Id);
        EXPECT_FALSE(cue.Name.empty());
        EXPECT_TRUE(cue.Composable) << cue.Name;
        EXPECT_GT(cue.PeakIntensity(), 0.2f) << cue.Name;
        EXPECT_LT(cue.LengthMs, 620) << cue.Name;
    }
    // A set keeps equal ids once, so it would be smaller than the list if two cues shared an id.
    EXPECT_EQ(ids.size(), cues.size()) << "two cues are one";
}
}
}
