// Plays the game's music and effects by their scores and writes them as sound files: RenderMusic ASSETS writes all of
// them below that folder, for the director and the sound bank to find, and RenderMusic ASSETS UseSaw alps only those.
// Processors round differently, so on another one most scores give the same file, but not all.
#include <algorithm>
#include <array>
#include <atomic>
#include <cstdio>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Effects.h"
#include "Services/Audio/MusicAlbum.h"
#include "Tunes.h"

using namespace Tornik;
using Services::Audio::MusicAlbum;
using Services::Audio::Song;

namespace
{
// The parts are mixed by these, so that the tune is heard in every world and none is louder than another.
constexpr std::array<float, Tune::PartCount> PartLoudness = {0.09f, 0.045f, 0.1f, 0.05f};
constexpr std::array<float, Tune::PartCount> PartPeak = {0.4f, 0.35f, 0.5f, 0.35f};
constexpr float MusicPeak = 0.98f;
constexpr float StemQuality = 0.0f;
constexpr float SongQuality = 0.0f;
constexpr float EffectQuality = 0.2f;

// The loops of a tune's parts, and what its intros must be scaled by to be as loud as these.
struct Mix
{
    explicit Mix(const Tune& tune)
    {
        Sound all(static_cast<double>(tune.Chords.size()) * tune.SecondsPerBar());
        for (std::size_t part = 0; part < Tune::PartCount; part++)
        {
            Sound& loop = Loops.emplace_back(RenderLoop(tune, part));
            Gains[part] = std::min(PartLoudness[part] / loop.Loudness(), PartPeak[part] / loop.Peak());
            all.Add(loop, 0, Gains[part]);
        }
        const float gain = std::min(1.0f, MusicPeak / all.Peak());
        for (std::size_t part = 0; part < Tune::PartCount; part++)
        {
            Gains[part] *= gain;
            Loops[part].Scale(Gains[part]);
        }
    }

    std::vector<Sound> Loops;
    std::array<float, Tune::PartCount> Gains{};
};

// The parts that each passage names, one passage after the other, and an end that dies away.
void SaveSong(const std::string& path, const Tune& tune, const Mix& mix, const std::vector<std::string_view>& passages)
{
    const double passage = static_cast<double>(tune.Chords.size()) * tune.SecondsPerBar();
    Sound song(static_cast<double>(passages.size()) * passage);
    for (std::size_t i = 0; i < passages.size(); i++)
        for (const char part : passages[i])
            song.Add(mix.Loops[static_cast<std::size_t>(part - '0')], Sound::At(static_cast<double>(i) * passage));
    song.Fade(0.005, 2 * tune.SecondsPerBar());
    song.Save(path, SongQuality);
}

void SaveWorld(const std::string& folder, const Tune& tune)
{
    const Mix mix(tune);
    SaveSong(Format("{0}/songs/{1}.ogg", folder, tune.Name), tune, mix, {"012", "0123"});
    for (std::size_t part = 0; part < Tune::PartCount; part++)
    {
        Sound intro = RenderIntro(tune, part);
        intro.Scale(mix.Gains[part]);
        intro.Save(Format("{0}/music/{1}/intro-{2}.ogg", folder, tune.Name, part), StemQuality);
        mix.Loops[part].Save(Format("{0}/music/{1}/loop-{2}.ogg", folder, tune.Name, part), StemQuality);
    }
}

void SaveEffect(const std::string& folder, const Effect& effect)
{
    const bool loops = effect.LoopSeconds > 0;
    Sound sound(loops ? static_cast<double>(effect.LoopSeconds) : SecondsOf(effect.Sounds),
                loops ? Sound::End::Loops : Sound::End::Cut);
    Strike(sound, effect.Sounds, 0, 1);
    if (!loops)
        sound.Fade(0, 0.004);
    sound.Scale(effect.Peak / sound.Peak());
    sound.Save(Format("{0}/effects/{1}.ogg", folder, effect.Name), EffectQuality, 1);
}

void SaveAlbum(const std::string& folder)
{
    const auto entry = [](const Tune& tune, std::string_view artist, std::string_view genre)
    {
        Song song;
        song.Id = tune.Name;
        song.Title = tune.Title;
        song.Artist = artist;
        song.Genre = genre;
        song.Bpm = static_cast<float>(tune.BeatsPerMinute);
        return song;
    };
    MusicAlbum album;
    for (const auto& song : MenuSongs())
        album.Songs.push_back(entry(song.Music, song.Artist, song.Genre));
    for (const auto& tune : WorldTunes())
        album.Worlds.push_back(entry(tune, "Yarış şarkısı", "{0} dünyası"));
    Files::Replace(folder + "/album.json", ToJson(album), Files::Access::Shared);
}

void RunInParallel(const std::vector<std::function<void()>>& jobs)
{
    std::atomic<std::size_t> next = 0;
    std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
    for (auto& worker : workers)
        worker = std::jthread(
            [&]
            {
                for (std::size_t i = next++; i < jobs.size(); i = next++)
                    jobs[i]();
            });
}
}

int main(int count, char** arguments)
{
    if (count < 2)
    {
        std::puts("RenderMusic ASSETS [NAME]...");
        return 2;
    }
    const std::string folder = Files::Join(arguments[1], "audio");
    const std::vector<std::string> names(arguments + 2, arguments + count);
    const auto isMeant = [&](std::string_view name) { return names.empty() || std::ranges::count(names, name); };
    std::vector<std::function<void()>> jobs;
    for (const auto& tune : WorldTunes())
        if (isMeant(tune.Name))
            jobs.emplace_back([&] { SaveWorld(folder, tune); });
    for (const auto& song : MenuSongs())
        if (isMeant(song.Music.Name))
            jobs.emplace_back(
                [&] {
                    SaveSong(Format("{0}/songs/{1}.ogg", folder, song.Music.Name), song.Music, Mix(song.Music),
                             song.Passages);
                });
    for (const auto& effect : Effects())
        if (isMeant(effect.Name))
            jobs.emplace_back([&] { SaveEffect(folder, effect); });
    if (jobs.empty())
    {
        std::puts("No score has such a name.");
        return 1;
    }
    RunInParallel(jobs);
    SaveAlbum(folder);
}
