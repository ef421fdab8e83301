#include "Services/Audio/RaceMusic.h"

#include <algorithm>
#include <utility>

#include "Engine/Math/Vectors.h"

namespace Tornik::Services::Audio
{
namespace
{
constexpr float LevelsPerSecond = 1.6f;
constexpr float FadeOutSeconds = 1;
constexpr float ReentrySeconds = 0.1f;

using PartVolumes = std::array<float, RaceMusic::StemCount>;

// How loud each part is beside the others, by intensity, and all of them together: few parts are as loud as many, or
// the music would drop whenever a race begins. Only the last stretch is louder, by 2 dB.
struct Level
{
    PartVolumes Parts;
    float Gain;
};
constexpr Level Levels[] = {
    {{0.85f, 0, 0.3f, 0}, 2.1f},
    {{1, 1, 0.35f, 0}, 1.6f},
    {{1, 1, 1, 0}, 1.1f},
    {{1, 1, 1, 1}, 1.32f},
};

PartVolumes VolumesAt(int intensity)
{
    const Level& level = Levels[intensity];
    PartVolumes volumes = level.Parts;
    for (float& volume : volumes)
        volume *= level.Gain;
    return volumes;
}
}

RaceMusic::RaceMusic() : _mixer(AudioMixer::Current())
{
    for (AudioSource& source : _loop)
        source.SetLoop(true);
}

bool RaceMusic::HasStemSet(const ClipList& stems)
{
    return stems.size() == StemCount && std::ranges::find(stems, nullptr) == stems.end();
}

// What isn't played any more gives its memory back.
void RaceMusic::Load(Stems& sources, const ClipList& clips)
{
    for (std::size_t i = 0; i < StemCount; ++i)
    {
        const ClipPtr before = sources[i].Clip();
        sources[i].SetClip(clips.empty() ? nullptr : clips[i]);
        if (before && std::ranges::find(clips, before) == clips.end())
            before->Unload();
        if (!clips.empty())
            clips[i]->Load();
    }
}

void RaceMusic::Play(const ClipList& intro, const ClipList& stems, double leadSeconds, bool isHeld)
{
    Load(_intro, intro);
    Load(_loop, stems);
    _levels = VolumesAt(_intensity);
    _isSetUp = true;
    _isFadingOut = false;
    _fade = 1;
    _isInIntro = !intro.empty();
    _position = 0;
    _reentry = -1;
    ApplyVolumes(); // the next frame may come late
    _isHeld = isHeld;
    if (!isHeld)
        Schedule(_mixer.Time() + leadSeconds);
}

void RaceMusic::Schedule(double time)
{
    _isHeld = false;
    _loopStart = time;
    _reentry = _position > 0 ? time : -1;
    const AudioClip* const intro = _isInIntro ? _intro.front().Clip().get() : nullptr;
    if (intro && intro->Frequency() > 0)
        _loopStart += static_cast<double>(std::max<std::int64_t>(intro->Samples() - _position, 0)) / intro->Frequency();
    for (std::size_t i = 0; i < StemCount; ++i)
    {
        if (intro)
        {
            _intro[i].SetSamplePosition(_position);
            _intro[i].PlayAt(time);
            _intro[i].EndAt(_loopStart);
        }
        _loop[i].SetSamplePosition(intro ? 0 : _position);
        _loop[i].PlayAt(_loopStart);
    }
}

void RaceMusic::Hold()
{
    if (!_isSetUp || std::exchange(_isHeld, true))
        return;
    _isInIntro = _intro.front().Clip() && _mixer.Time() < _loopStart;
    _position = (_isInIntro ? _intro : _loop).front().SamplePosition();
    StopSources();
}

void RaceMusic::Resume()
{
    if (_isSetUp && _isHeld)
        Schedule(_mixer.Time() + LeadSeconds);
}

void RaceMusic::StopSources()
{
    for (Stems* stems : {&_intro, &_loop})
        for (AudioSource& source : *stems)
            source.Stop();
}

void RaceMusic::SetIntensity(int level)
{
    _intensity = std::clamp(level, 0, static_cast<int>(std::size(Levels)) - 1);
}

void RaceMusic::FadeOut()
{
    _isFadingOut = _isSetUp;
}

void RaceMusic::Stop()
{
    Load(_intro, {});
    Load(_loop, {});
    _isSetUp = false;
    _isHeld = false;
    _isFadingOut = false;
}

void RaceMusic::Tick(float seconds, float volume)
{
    _volume = volume;
    if (!_isSetUp)
        return;
    if (_isFadingOut)
    {
        _fade = MoveTowards(_fade, 0, seconds / FadeOutSeconds);
        if (_fade == 0)
        {
            Stop();
            return;
        }
    }
    const PartVolumes wanted = VolumesAt(_intensity);
    for (std::size_t i = 0; i < StemCount; ++i)
        _levels[i] = MoveTowards(_levels[i], wanted[i], LevelsPerSecond * seconds);
    ApplyVolumes();
}

void RaceMusic::ApplyVolumes()
{
    float volume = _volume;
    if (_reentry >= 0)
        volume *= Clamp01(static_cast<float>(_mixer.Time() - _reentry) / ReentrySeconds);
    for (Stems* stems : {&_intro, &_loop})
        for (std::size_t i = 0; i < StemCount; ++i)
            (*stems)[i].SetVolume(volume * _fade * _levels[i]);
}
}
