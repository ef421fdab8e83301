#include "Services/Audio/AudioDirector.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Core/Meta/News/OpeningSong.h"
#include "Engine/Clock.h"
#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Object.h"
#include "Services/Audio/MasterBus.h"
#include "Services/Audio/SoundSettings.h"
#include "Services/GameLog.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services::Audio
{
namespace
{
constexpr float AlbumOutSeconds = 1;
constexpr float OverlapSeconds = 0.3f; // of the album's end and the race's beginning, or there would be a hole
constexpr float DuckFactor = 0.35f;
constexpr float MusicWithoutBank = 0.3f;

Ref<AudioDirector> s_instance;

std::uint32_t Seed()
{
    return static_cast<std::uint32_t>(Dates::NowMs());
}
}

AudioDirector::AudioDirector(std::shared_ptr<const SoundBank> bank) : _bank(std::move(bank)) {}

void AudioDirector::Created()
{
    if (s_instance)
    {
        Owner().Destroy();
        return;
    }
    s_instance = Ref<AudioDirector>(this);
    Owner().KeepAcrossScenes();
    _sfx = &Owner().Add<SfxPlayer>(_bank);
    _sfx->SetSoundsInPause(true);
    _songs = _album.SongChanged.Subscribe([this] { SongChanged(); });
    if (_bank)
        MasterBus::Configure(_bank->MasterGainDb, _bank->LimiterCeilingDb, _bank->LimiterLookaheadMs,
                             _bank->LimiterReleaseMs);
    MasterBus::AttachTo(AudioMixer::Current());
}

void AudioDirector::Started()
{
    ServiceLocator::Register(*this);
    SoundSettings::Apply();
}

void AudioDirector::Frame()
{
    const float seconds = Clock::Frame().RealDelta;
    FollowPause();
    _duck = std::max(_duck - seconds, 0.0f);
    const float loudness = _userMusic * (_duck > 0 ? DuckFactor : 1);
    _race.Tick(seconds, (_bank ? _bank->MusicVolume : MusicWithoutBank) * loudness);
    _album.Tick(seconds, (_bank ? _bank->AlbumVolume : 0) * loudness);
    FollowBeat(seconds);
}

// The mixer holds every sound where it is, but not the audio clock by which the parts of the music start.
void AudioDirector::FollowPause()
{
    const bool isPaused = AudioMixer::Current().IsPaused();
    if (std::exchange(_isPaused, isPaused) == isPaused)
        return;
    if (isPaused)
        _race.Hold();
    else if (!IsMuted())
        _race.Resume();
    _album.SetHeld(isPaused);
}

void AudioDirector::FollowBeat(float seconds)
{
    const Song* const song = AlbumPaused() ? nullptr : CurrentSong();
    const auto identity = CurrentIndex() + 1000 * static_cast<std::int32_t>(CurrentList());
    if (song)
        _beat.Tick(static_cast<double>(seconds), identity, SongSeconds(), static_cast<double>(song->Bpm),
                   static_cast<double>(song->BeatOffset));
    else
        _beat.Tick(static_cast<double>(seconds), -1, 0, 0, 0);
}

void AudioDirector::PlayRaceMusic(const ClipList& introStems, const ClipList& stems)
{
    static const ClipList None;
    const bool hasOwn = RaceMusic::HasStemSet(introStems) && RaceMusic::HasStemSet(stems);
    if (!hasOwn && !(_bank && RaceMusic::HasStemSet(_bank->MusicStems)))
    {
        GameLog::Warn("AudioDirector: yaris muzigi yok");
        _race.Stop();
        return;
    }
    if (!hasOwn)
        GameLog::Warn("AudioDirector: biyomda tam Moxtide Trax seti yok, sentez stem'leri caliyor");
    const double lead = AlbumAudible() ? static_cast<double>(AlbumOutSeconds) : RaceMusic::LeadSeconds;
    FadeOutAlbum(AlbumOutSeconds + OverlapSeconds);
    _race.Play(hasOwn ? introStems : None, hasOwn ? stems : _bank->MusicStems, lead,
               IsMuted() || AudioMixer::Current().IsPaused());
}

void AudioDirector::Duck(float seconds)
{
    _duck = std::max(_duck, seconds);
}

void AudioDirector::PlayAlbum()
{
    if (!_bank || _bank->Album.Songs.empty())
    {
        GameLog::Warn("AudioDirector: album yok");
        return;
    }
    _race.FadeOut();
    _album.Play(_bank->Album, OpeningIndex(_bank->Album), Seed(), AlbumPaused());
}

std::int32_t AudioDirector::OpeningIndex(const MusicAlbum& album)
{
    const auto ids = album.Ids();
    std::string& saved = SaveService::State().OpeningSong;
    if (std::string resolved = Core::Meta::OpeningSong::Resolve(saved, ids); resolved != saved)
    {
        saved = std::move(resolved);
        SaveService::Save();
    }
    return Core::Meta::OpeningSong::IndexOf(saved, ids);
}

void AudioDirector::PlaySong(TraxList list, std::int32_t index)
{
    if (!_bank)
        return;
    SetAlbumStopped(false);
    if (_album.Current() == AlbumPlayer::Place{list, index})
        return;
    _race.FadeOut();
    _album.PlayAt(_bank->Album, list, index, Seed());
}

void AudioDirector::NextSong()
{
    SetAlbumStopped(false);
    _album.Playing() ? _album.Next() : PlayAlbum();
}

void AudioDirector::PrevSong()
{
    SetAlbumStopped(false);
    _album.Playing() ? _album.Prev() : PlayAlbum();
}

void AudioDirector::SetAlbumStopped(bool isStopped)
{
    _isAlbumStopped = isStopped;
    _album.SetPaused(AlbumPaused());
}

// What the player has stopped has nothing to fade, and plays again the next time.
void AudioDirector::FadeOutAlbum(float seconds)
{
    if (!_isAlbumStopped)
    {
        _album.FadeOut(seconds);
        return;
    }
    _album.StopNow();
    SetAlbumStopped(false);
}

void AudioDirector::PlayUi(SfxKind kind, float volume, float pitch)
{
    _sfx->Play(kind, volume, pitch);
}
void AudioDirector::PlayUiVariant(SfxKind kind, std::int32_t variant)
{
    _sfx->PlayVariant(kind, variant);
}
void AudioDirector::PlayMenuVoice(std::int32_t index)
{
    if (_bank && static_cast<std::size_t>(index) < _bank->MenuVoice.size())
        _sfx->PlayClip(_bank->MenuVoice[static_cast<std::size_t>(index)]);
}

void AudioDirector::ApplyUserVolumes(float sfx, float music)
{
    SfxPlayer::UserVolume = Clamp01(sfx);
    _userMusic = Clamp01(music);
    _album.SetPaused(AlbumPaused());
    if (IsMuted())
        _race.Hold();
    else if (!AudioMixer::Current().IsPaused())
        _race.Resume();
}
}
