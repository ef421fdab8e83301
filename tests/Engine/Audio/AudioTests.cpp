#include <SDL2/SDL.h>
#include <cmath>
#include <functional>
#include <gtest/gtest.h>
#include <numbers>
#include <sndfile.h>
#include <thread>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Engine/Application.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/MainLoop.h"
#include "HeapUse.h"
#include "TestSupport.h"

using namespace Tornik;

namespace
{
constexpr double Rate = AudioMixer::Frequency;

std::vector<float> Sine(std::size_t samples, double frequency, double rate = Rate, std::size_t from = 0)
{
    std::vector<float> wave(samples);
    for (std::size_t i = 0; i < samples; ++i)
        wave[i] =
            static_cast<float>(0.5 * std::sin(2 * std::numbers::pi * frequency * static_cast<double>(from + i) / rate));
    return wave;
}

std::shared_ptr<AudioClip> Mono(std::span<const float> wave, int rate = AudioMixer::Frequency)
{
    return AudioClip::FromSamples("test", wave, 1, rate);
}

// What the left ear hears next, taken in bites that fit nothing.
std::vector<float> Listen(AudioMixer& mixer, std::size_t frames)
{
    std::vector<float> stereo(frames * 2);
    for (std::size_t at = 0; at < stereo.size();)
    {
        const std::size_t bite = std::min<std::size_t>(2 * 331, stereo.size() - at);
        mixer.Render(std::span(stereo).subspan(at, bite));
        at += bite;
    }
    std::vector<float> left(frames);
    for (std::size_t i = 0; i < frames; ++i)
        left[i] = stereo[i * 2];
    return left;
}

void ExpectWave(std::span<const float> heard, std::span<const float> wanted, const char* what = "")
{
    ASSERT_EQ(heard.size(), wanted.size());
    for (std::size_t i = 0; i < heard.size(); ++i)
        ASSERT_NEAR(heard[i], wanted[i], 1.0f / 32768) << what << " at " << i;
}

float LargestStep(std::span<const float> wave)
{
    float largest = 0;
    for (std::size_t i = 1; i < wave.size(); ++i)
        largest = std::max(largest, std::abs(wave[i] - wave[i - 1]));
    return largest;
}

void WaitUntil(const std::function<bool()>& isSo)
{
    for (int i = 0; i < 1000 && !isSo(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    ASSERT_TRUE(isSo());
}
}

TEST(Audio, ScheduledClipsJoinToTheSample)
{
    AudioMixer mixer;
    const auto wave = Sine(20000, 441);
    AudioSource first, second;
    first.SetClip(Mono(std::span(wave).first(7001)));
    second.SetClip(Mono(std::span(wave).subspan(7001)));
    Listen(mixer, 100);
    first.PlayAt(1000 / Rate);
    first.EndAt((1000 + 7001) / Rate);
    second.PlayAt((1000 + 7001) / Rate);
    EXPECT_TRUE(second.IsPlaying());

    const auto heard = Listen(mixer, 21000);
    ExpectWave(std::span(heard).first(900), std::vector<float>(900), "before");
    ExpectWave(std::span(heard).subspan(900, 20000), wave, "clips");
    ExpectWave(std::span(heard).last(100), std::vector<float>(100), "after");
    EXPECT_FALSE(first.IsPlaying() || second.IsPlaying());
}

// Music at another rate than the mix: an intro runs into its loop and the loop into itself.
TEST(Audio, AnIntroRunsIntoItsLoopWithoutAClick)
{
    AudioMixer mixer;
    constexpr int rate = 44100;
    constexpr double tone = 441; // a hundred samples a wave
    AudioSource intro, loop;
    intro.SetClip(Mono(Sine(4400, tone, rate), rate));
    loop.SetClip(Mono(Sine(2000, tone, rate), rate));
    loop.SetLoop(true);
    const double start = 0.01;
    const double seam = start + intro.Clip()->Seconds();
    intro.PlayAt(start);
    intro.EndAt(seam);
    loop.PlayAt(seam);

    const auto heard = Listen(mixer, 48000);
    const auto music = std::span(heard).subspan(480);
    const auto smooth = Sine(music.size(), tone);
    for (std::size_t i = 0; i < music.size(); ++i)
        ASSERT_NEAR(music[i], smooth[i], 0.03) << i; // half a frame at the seam
    EXPECT_LT(LargestStep(music), 1.6f * LargestStep(smooth));
}

TEST(Audio, WhoComesLateIsWhereItShouldBe)
{
    AudioMixer mixer;
    const auto wave = Sine(9000, 300);
    AudioSource early, late;
    early.SetClip(Mono(wave));
    late.SetClip(Mono(wave));
    early.PlayAt(0);
    Listen(mixer, 1234);
    late.PlayAt(0);
    late.SetVolume(1);
    const auto both = Listen(mixer, 1000);
    for (std::size_t i = 0; i < both.size(); ++i)
        ASSERT_NEAR(both[i], 2 * wave[1234 + i], 1e-4) << i;
    EXPECT_EQ(early.SamplePosition(), late.SamplePosition());
}

TEST(Audio, HoldsAndGoesOnWhereItWas)
{
    AudioMixer mixer;
    const auto wave = Sine(48000, 100);
    AudioSource source;
    source.SetClip(Mono(wave));
    source.SetSamplePosition(500);
    source.Play();
    EXPECT_EQ(source.SamplePosition(), 500);
    ExpectWave(Listen(mixer, 662), std::span(wave).subspan(500, 662));

    const struct
    {
        const char* Name;
        std::function<void(bool)> Hold;
    } holds[] = {
        {"source", [&](bool on) { on ? source.Pause() : source.Resume(); }},
        {"everything", [&](bool on) { mixer.SetPaused(on); }},
    };
    for (const auto& [name, hold] : holds)
    {
        hold(true);
        const auto fading = Listen(mixer, 1000);
        EXPECT_LT(LargestStep(fading), 0.01f) << name;
        EXPECT_EQ(fading.back(), 0) << name;
        const std::int64_t held = source.SamplePosition();
        const double time = mixer.Time();
        Listen(mixer, 5000);
        EXPECT_EQ(source.SamplePosition(), held) << name;
        EXPECT_GT(mixer.Time(), time) << name;

        AudioSource click;
        if (mixer.IsPaused())
        {
            click.PlayOneShot(Mono(std::vector<float>(2000, 0.5f)));
            EXPECT_EQ(LargestStep(Listen(mixer, 500)), 0);
            AudioSource menu;
            menu.SetSoundsInPause(true);
            menu.PlayOneShot(Mono(std::vector<float>(2000, 0.5f)));
            EXPECT_EQ(Listen(mixer, 500).back(), 0.5f) << "what lies over the game is heard";
        }
        hold(false);
        const auto back = Listen(mixer, 1000);
        EXPECT_LT(LargestStep(back), 0.01f) << name;
        EXPECT_EQ(source.SamplePosition(), held + 1000) << name;
        EXPECT_NEAR(back.back(), wave[static_cast<std::size_t>(held + 999)], 1e-4) << name;
    }
    source.Pause();
    source.SetSamplePosition(700);
    Listen(mixer, 1000);
    EXPECT_EQ(source.SamplePosition(), 700);
    source.Resume();
    ExpectWave(Listen(mixer, 662), std::span(wave).subspan(700, 662), "from where it was set while it paused");
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(source.SamplePosition(), 0);
    EXPECT_LT(LargestStep(Listen(mixer, 1000)), 0.01f);
}

TEST(Audio, OneShotsSoundOverEachOtherAndFollowTheirSource)
{
    AudioMixer mixer;
    const auto level = Mono(std::vector<float>(4800, 0.25f));
    AudioSource source;
    source.SetVolume(0.5f);
    source.SetClip(level);
    source.Play();
    source.PlayOneShot(level, 0.5f);
    source.PlayOneShot(level);
    EXPECT_NEAR(Listen(mixer, 100).back(), 0.25f * 0.5f * 2.5f, 1e-4);
    source.SetVolume(1);
    EXPECT_NEAR(Listen(mixer, 1000).back(), 0.25f * 2.5f, 1e-4);
    source.SetPitch(2); // the rest takes half its time
    Listen(mixer, 1800);
    EXPECT_GT(Listen(mixer, 1).back(), 0);
    EXPECT_EQ(Listen(mixer, 100).back(), 0);
}

namespace
{
void WriteSong(const std::string& path, std::span<const float> stereo)
{
    SF_INFO info{};
    info.samplerate = AudioMixer::Frequency;
    info.channels = 2;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    ASSERT_TRUE(file);
    sf_writef_float(file, stereo.data(), static_cast<sf_count_t>(stereo.size() / 2));
    sf_close(file);
}
}

TEST(Audio, ReadsFilesInTheBackground)
{
    const Tests::TemporaryFolder folder;
    const std::string path = folder.File("song.ogg");
    const auto wave = Sine(2 * 48000, 220, Rate);
    WriteSong(path, wave);
    AudioMixer mixer;
    AudioSource source;
    for (const bool isStreamed : {false, true})
    {
        const auto song = AudioClip::FromFile(path, isStreamed);
        EXPECT_EQ(song->Name(), "song");
        EXPECT_EQ(song->Samples(), 48000);
        EXPECT_EQ(song->State(), AudioClip::LoadState::Unloaded);
        source.SetClip(song);
        source.Play();
        WaitUntil([&] { return song->State() == AudioClip::LoadState::Loaded; });
        const auto heard = Listen(mixer, 40000);
        for (std::size_t i = 1000; i < heard.size(); ++i)
            ASSERT_NEAR(heard[i], wave[i * 2], 0.02) << i;
        // Nobody plays it any more: a stream lets go by itself.
        source.Stop();
        Listen(mixer, 1000);
        source.PlayOneShot(Mono(std::vector<float>(10)));
        if (!isStreamed)
        {
            EXPECT_EQ(song->State(), AudioClip::LoadState::Loaded);
            song->Unload();
        }
        WaitUntil([&] { return song->State() == AudioClip::LoadState::Unloaded; });
    }

    const auto cut = AudioClip::FromFile(path);
    WriteSong(path, std::span(wave).first(2 * 20000));
    source.SetClip(cut);
    source.Play();
    WaitUntil([&] { return cut->State() == AudioClip::LoadState::Loaded; });
    const auto heard = Listen(mixer, 48000);
    EXPECT_GT(std::abs(heard[10000]) + std::abs(heard[10050]), 0.1f);
    ExpectWave(std::span(heard).last(27000), std::vector<float>(27000), "after the end");

    Files::Replace(folder.File("broken.ogg"), "OggS and nothing more");
    const std::string whole = Files::ReadText(path);
    Files::Replace(folder.File("half.ogg"), whole.substr(0, whole.size() / 2)); // as after a full disk
    for (const char* name : {"broken.ogg", "half.ogg", "missing.ogg"})
    {
        const auto clip = AudioClip::FromFile(folder.File(name));
        EXPECT_EQ(clip->State(), AudioClip::LoadState::Failed);
        source.SetClip(clip);
        source.Play();
        EXPECT_FALSE(source.IsPlaying());
    }
}

// Asked for again at the very moment in which its reading is given up.
TEST(Audio, AClipThatIsLetGoAndTakenBackIsReadAllTheSame)
{
    const Tests::TemporaryFolder folder;
    const std::string path = folder.File("song.ogg");
    WriteSong(path, Sine(4 * 48000, 220));
    const auto first = AudioClip::FromFile(path);
    const auto second = AudioClip::FromFile(path);
    for (int round = 0; round < 200; ++round)
    {
        first->Load();
        second->Load();
        std::this_thread::sleep_for(std::chrono::microseconds(500));
        first->Unload();
        std::this_thread::sleep_for(std::chrono::microseconds(round * 5));
        first->Load();
        WaitUntil([&] { return first->State() == AudioClip::LoadState::Loaded; });
        first->Unload();
        second->Unload();
    }
}

namespace
{
struct Halver : IAudioFilter
{
    void Process(std::span<float> samples, int channels) override
    {
        EXPECT_EQ(channels, 2);
        for (float& sample : samples)
            sample *= 0.5f;
    }
};
}

TEST(Audio, AFilterWorksOnTheWholeMix)
{
    AudioMixer mixer;
    AudioSource source;
    source.SetClip(Mono(std::vector<float>(48000, 0.5f)));
    source.Play();
    auto filter = std::make_shared<Halver>();
    const std::weak_ptr<Halver> watch = filter;
    mixer.SetFilter(std::move(filter));
    EXPECT_NEAR(Listen(mixer, 100).back(), 0.25f, 1e-4);
    mixer.SetFilter(nullptr);
    EXPECT_FALSE(watch.expired()); // a rendering might still use it
    EXPECT_NEAR(Listen(mixer, 100).back(), 0.5f, 1e-4);
    mixer.SetFilter(nullptr);
    EXPECT_TRUE(watch.expired());
}

TEST(Audio, RenderingNeverTouchesTheHeap)
{
    AudioMixer mixer;
    std::vector<float> buffer(1024);
    std::atomic<bool> isOver = false;
    int taken = -1;
    std::jthread renderer(
        [&]
        {
            const int before = Tests::HeapUse();
            while (!isOver)
                mixer.Render(buffer);
            taken = Tests::HeapUse() - before;
        });
    // Everything that the game does to sound, while it sounds.
    const auto clip = Mono(Sine(3000, 500), 22050);
    for (int i = 0; i < 300; ++i)
    {
        AudioSource source;
        source.SetClip(clip);
        source.SetLoop(i % 2 == 0);
        source.PlayAt(mixer.Time() + 0.01);
        source.EndAt(mixer.Time() + 0.02);
        source.PlayOneShot(clip, 0.3f);
        source.SetPitch(1.3f);
        mixer.SetFilter(std::make_shared<Halver>());
        const double until = mixer.Time() + 0.03;
        while (mixer.Time() < until)
            std::this_thread::yield();
        EXPECT_FALSE(source.IsPlaying());
    }
    isOver = true;
    renderer.join();
    EXPECT_EQ(taken, 0);
}

TEST(Audio, TheClockRunsWithAndWithoutADevice)
{
    Application application({.OffScreen = true});
    {
        AudioOutput output(application);
        EXPECT_FALSE(output.HasDevice());
        for (int i = 0; i < 90; ++i)
            application.RunFrame();
        EXPECT_NEAR(output.Mixer().Time(), 1.5, 2 / Rate);
        output.Input({}, {.RealDelta = 8 * 3600}); // the machine slept
        EXPECT_LT(output.Mixer().Time(), 2);
    }
    MainLoop::StartClocks(false); // as in front of a person
    AudioOutput output(application);
    WaitUntil([&] { return output.HasDevice(); });
    WaitUntil([&] { return output.Mixer().Time() > 0.05; });
}

// Each try has the system name its devices anew, as if they had just come.
TEST(Audio, ADeviceThatIsTakenIsTriedOnlyNowAndThen)
{
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", "/nowhere/sound", 1);
    Application application({.OffScreen = true});
    MainLoop::StartClocks(false);
    int named = 0;
    const Subscription events =
        application.SystemEvent.Subscribe([&](const SDL_Event& event) { named += event.type == SDL_AUDIODEVICEADDED; });
    {
        const AudioOutput output(application);
        for (int i = 0; i < 100; ++i)
        {
            application.RunFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(3));
        }
    }
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    EXPECT_LE(named, 1);
}
