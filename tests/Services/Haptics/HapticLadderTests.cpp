#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../ServicesTest.h"
#include "Services/Haptics/HapticAhap.h"
#include "Services/Haptics/HapticAndroidLadder.h"
#include "Services/Haptics/HapticAndroidPlatform.h"
#include "Services/Haptics/HapticLibrary.h"

namespace Tornik::Services
{
namespace
{
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using P = HapticPrimitive;
using Rung = HapticAndroidRung;

constexpr HapticAndroidTuning Tuning;

HapticCue Tap(float intensity, float ms = 0)
{
    return {.Transients = {{ms, intensity, 0.5f}}, .LengthMs = ms + 20, .TransientMs = 20};
}

// Evenly strong for so long, and said by one primitive.
HapticCue Hum(float ms, P primitive)
{
    return {.Segments = {{{{0, 1, 0.5f}, {ms, 1, 0.5f}}}},
            .Primitives = {{primitive, 0, 1, ms}},
            .Composable = true,
            .LengthMs = ms,
            .TransientMs = 20};
}

HapticAndroidCaps Phone(std::vector<std::pair<P, std::int32_t>> primitives)
{
    HapticAndroidCaps caps = {.Api = 30, .HasVibrator = true, .AmplitudeControl = true};
    for (const auto& [primitive, ms] : primitives)
    {
        caps.PrimitiveMask |= MaskOf(primitive);
        caps.PrimitiveMs[static_cast<std::size_t>(primitive)] = ms;
    }
    return caps;
}

TEST(HapticLadder, TakesTheRichestFormThatTheDevicePlaysTrulyEnough)
{
    const HapticAndroidCaps ramps = {.Api = 36, .HasVibrator = true, .Envelope = true, .EnvelopeMinMs = 10};
    HapticAndroidCaps slowRamps = Phone({{P::Click, 12}});
    slowRamps.Api = 36;
    slowRamps.Envelope = true;
    slowRamps.EnvelopeMinMs = 20;
    HapticAndroidCaps fewPoints = ramps;
    fewPoints.EnvelopeMaxSize = 1;
    const HapticAndroidCaps weak = {.Api = 30, .HasVibrator = true};
    HapticCue first = Hum(40, P::Click);
    first.Priority = 0;
    const struct
    {
        const char* Name;
        HapticCue Cue;
        HapticAndroidCaps Caps;
        Rung Expected;
        std::int32_t Below = HapticAndroidRungs;
    } cases[] = {
        {"ramps", Hum(40, P::Click), ramps, Rung::Envelope},
        {"too many ramps", first, fewPoints, Rung::Pulse},
        {"ramps too slow", Hum(40, P::Click), slowRamps, Rung::Composition},
        {"composition refused", Hum(40, P::Click), slowRamps, Rung::Waveform, 3},
        {"unknown primitive", Hum(40, P::Spin), slowRamps, Rung::Waveform},
        {"another rise will do", Hum(150, P::SlowRise), Phone({{P::QuickRise, 150}}), Rung::Composition},
        {"composition much too long", Hum(150, P::Thud), Phone({{P::Thud, 300}}), Rung::Waveform},
        {"composition a little too long", Hum(150, P::Thud), Phone({{P::Thud, 155}}), Rung::Composition},
        {"weak, of the first rank", first, weak, Rung::Pulse},
        {"weak", Hum(40, P::Click), weak, Rung::Off},
        {"nothing vibrates", first, {.Api = 36}, Rung::Off},
    };
    for (const auto& test : cases)
        EXPECT_EQ(HapticAndroidLadder::Choose(test.Cue, test.Caps, Tuning, test.Below), test.Expected) << test.Name;
}

TEST(HapticLadder, DrawsWaveforms)
{
    const auto tap = HapticAndroidLadder::Build(Tap(0.5f), Rung::Waveform, {}, Tuning);
    EXPECT_THAT(tap.Timings, ElementsAre(12));
    EXPECT_THAT(tap.Amplitudes, ElementsAre(128));
    const auto late = HapticAndroidLadder::Build(Tap(0.001f, 30), Rung::Waveform, {}, Tuning);
    EXPECT_THAT(late.Timings, ElementsAre(30, 12));
    EXPECT_THAT(late.Amplitudes, ElementsAre(0, 1)) << "what is meant to be felt is never silent";
}

TEST(HapticLadder, ComposesLongFallsOfShortOnesAndJoinsAccentsToTheirRise)
{
    HapticCue fall = Hum(200, P::QuickFall);
    fall.Primitives[0].TimeMs = 10;
    const auto falls = HapticAndroidLadder::Build(fall, Rung::Composition, Phone({{P::QuickFall, 40}}), Tuning);
    EXPECT_THAT(falls.Primitives, ElementsAre(P::QuickFall, P::QuickFall));
    EXPECT_THAT(falls.Scales, ElementsAre(1, 0.7f));
    EXPECT_THAT(falls.Delays, ElementsAre(10, 120));

    HapticCue accent = Hum(100, P::QuickRise);
    accent.Primitives.push_back({P::Click, 102, 0.4f, 0});
    accent.Primitives.push_back({P::Click, 115, 0.4f, 0});
    const auto joined =
        HapticAndroidLadder::Build(accent, Rung::Composition, Phone({{P::QuickRise, 150}, {P::Click, 10}}), Tuning);
    EXPECT_THAT(joined.Scales, ElementsAre(1, 0.5f, 0.5f));
    EXPECT_THAT(joined.Delays, ElementsAre(0, 2, 50)) << "begun before its cue, everything is later by as much";
}

TEST(HapticLadder, DrawsRampsAsTheDeviceCanPlayThem)
{
    const HapticAndroidCaps caps = {.EnvelopeMinMs = 10, .EnvelopeMaxMs = 60};
    const auto tap = HapticAndroidLadder::Build(Tap(0.8f), Rung::Envelope, caps, Tuning);
    EXPECT_THAT(tap.EnvIntensities, ElementsAre(0.8f, 0));
    EXPECT_THAT(tap.EnvDurations, ElementsAre(10, 10));
    const auto hum = HapticAndroidLadder::Build(Hum(150, P::Thud), Rung::Envelope, caps, Tuning);
    EXPECT_THAT(hum.EnvDurations, Each(testing::AllOf(testing::Ge(10), testing::Le(60))));
    EXPECT_EQ(hum.EnvIntensities.front(), 1);
    EXPECT_EQ(hum.EnvIntensities.back(), 0);
    EXPECT_EQ(HapticAndroidLadder::Build({}, Rung::Envelope, caps, Tuning).Rung, Rung::Off);
}

// A phone whose abilities are told, and which refuses some effects.
struct TestPhone final : IHapticPlugin
{
    std::vector<std::int32_t> Init(std::span<const float>) override { return Report; }
    std::int32_t RegisterPulse(std::int32_t, std::int64_t) override { return Registered; }
    std::int32_t RegisterWaveform(std::int32_t, std::span<const std::int64_t>, std::span<const std::int32_t>) override
    {
        return Registered;
    }
    std::int32_t RegisterComposition(std::int32_t slot, std::span<const P>, std::span<const float>,
                                     std::span<const std::int32_t>) override
    {
        return slot == 0 ? 0 : Registered;
    }
    std::int32_t RegisterEnvelope(std::int32_t, std::span<const float>, std::span<const float>,
                                  std::span<const std::int64_t>, float) override
    {
        return Registered;
    }
    void Play(std::int32_t, std::int32_t) override {}
    void Stop() override { ++Stops; }
    void DiagBeginRace() override { throw std::runtime_error("gone"); }
    std::vector<std::int64_t> Diag() const override { return {1000000, 500000, 3, 1, 7, 2500, 4000000}; }

    std::vector<std::int32_t> Report;
    int Stops = 0;
};

struct HapticPhone : Tests::ServicesTest
{
    const std::shared_ptr<TestPhone> Plugin = std::make_shared<TestPhone>();
    HapticAndroidPlatform Platform{Plugin};
    const std::vector<HapticCue> Cues = {Hum(40, P::Click), Hum(40, P::Click), Tap(1)};
};

TEST_F(HapticPhone, FallsToThePoorerFormThatItTakes)
{
    EXPECT_FALSE(Platform.CanPlay(0));
    Plugin->Report = {30, 1, 1, 0, 0, 0, 0, 1 << 1 | 1 << 6, 12, 0, 0, 0, 0, 40};
    Platform.Load(Cues, {});
    EXPECT_THAT(Warnings, ElementsAre("Haptics: UiTap Composition kurulamadi, bir alt basamak"));
    EXPECT_EQ(Platform.Describe(), "Android API 30, siddet var, zarf yok, ilkel maskesi 66; kart basamaklari: zarf 0, "
                                   "bilesim 1, dalga 2, vurus 0, kapali 0");
    std::string boot;
    Platform.DiagnoseBoot(boot);
    EXPECT_THAT(boot, HasSubstr("\nprimitives=Click:12ms,QuickFall:40ms\nrung_envelope=0\nrung_composition=1\n"));
    EXPECT_THAT(boot, HasSubstr("\nplugin_setup_ms=1.5\nplugin_registered=3\nplugin_register_failed=1\n"));
    std::string race;
    Platform.DiagnoseRace(race);
    EXPECT_EQ(race, " plays=7 play_call_max_us=2.5 vibrate_max_ms=4");
    Platform.BeginRace();
    EXPECT_THAT(Warnings, testing::Contains(HasSubstr("sifirlanamadi: gone")));
    Platform.SetForeground(true);
    EXPECT_EQ(Plugin->Stops, 0);
    Platform.SetForeground(false);
    EXPECT_EQ(Plugin->Stops, 1);
}

TEST_F(HapticPhone, WithoutAbilitiesStaysStill)
{
    Plugin->Report = {36, 1, 1, 1, 10, 0, 0};
    Platform.Load(Cues, {});
    EXPECT_FALSE(Platform.Supported()) << "half a report is none";
    EXPECT_FALSE(Platform.CanPlay(0));
    Plugin->Report = {36, 1, 0, 0, 0, 0, 0, 0};
    Platform.Load(Cues, {});
    EXPECT_THAT(Platform.Describe(), HasSubstr(" zayif (K5: yalniz O0)"));
    EXPECT_FALSE(Platform.CanPlay(0)) << "not of the first rank";
}

TEST(HapticAhapText, WritesTapsAndCurves)
{
    HapticCue cue = Tap(1);
    const std::string head =
        R"({"Version":1.0,"Metadata":{"Project":"Moxtide","Created":"HapticLibrary","Description":"UiTap"},"Pattern":[)";
    const std::string tap = R"("EventType":"HapticTransient","EventParameters":[{"ParameterID":"HapticIntensity",)"
                            R"("ParameterValue":1},{"ParameterID":"HapticSharpness","ParameterValue":0.5}]}})";
    EXPECT_EQ(HapticAhap::Build(cue), head + R"({"Event":{"Time":0,)" + tap + "]}");
    cue.Transients[0].TimeMs = 12.5f;
    EXPECT_THAT(HapticAhap::Build(cue), HasSubstr(R"("Time":0.0125,)"));

    // A tap where the curve is at half its peak comes out as strong as it was drawn.
    cue.Transients[0] = {50, 0.4f, 0.5f};
    cue.Segments = {{{{0, 0.8f, 0.5f}, {100, 0, 0.5f}}}, {{{200, 0, 0}, {300, 0, 1}}}};
    const std::string curve = HapticAhap::Build(cue);
    EXPECT_THAT(curve, HasSubstr(R"({"ParameterID":"HapticIntensity","ParameterValue":0.8},)"));
    EXPECT_THAT(curve, HasSubstr(R"("ParameterCurveControlPoints":[{"Time":0,"ParameterValue":1},)"
                                 R"({"Time":0.1,"ParameterValue":0},{"Time":0.101,"ParameterValue":1}]}}]})"))
        << "and the silent one isn't written";
    EXPECT_THAT(curve, testing::Not(HasSubstr("HapticSharpnessControl")));

    cue.Segments = {{}};
    for (int i = 0; i < 20; ++i)
        cue.Segments[0].Points.push_back({10 * static_cast<float>(i), i % 2 == 0 ? 1.0f : 0.5f, 0});
    const std::string parts = HapticAhap::Build(cue);
    const auto second = parts.rfind("ParameterCurveControlPoints");
    EXPECT_THAT(parts, HasSubstr(R"("ParameterID":"HapticIntensityControl","Time":0.15,)"));
    EXPECT_EQ(std::ranges::count(parts.substr(second), '{'), 6);
}
}
}
