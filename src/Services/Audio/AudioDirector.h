#pragma once

#include "Engine/Scene/Component.h"
#include "Services/Audio/AlbumPlayer.h"
#include "Services/Audio/BeatClock.h"
#include "Services/Audio/RaceMusic.h"
#include "Services/Audio/SfxPlayer.h"

namespace Tornik::Services::Audio
{
// The game's sound as a whole: the music of races and menus, the sounds of the user interface, the player's volumes and
// the limiter over all of it. One outlives all scenes; a second one goes at once. Found through the ServiceLocator from
// its first frame on.
class AudioDirector final : public Component
{
public:
    // `bank` may be none: then there is neither an album nor a menu voice.
    explicit AudioDirector(std::shared_ptr<const SoundBank> bank);

    void Created() override;
    void Started() override;
    void Frame() override;

    // ---- Races. Whoever starts one kind of music ends the other.
    void PlayRaceMusic(const ClipList& introStems, const ClipList& stems);
    void SetIntensity(int level) { _race.SetIntensity(level); } // 0 to 3
    [[nodiscard]] int Level() const { return _race.Intensity(); }
    void Duck(float seconds); // makes room for something loud
    void FadeOutRace() { _race.FadeOut(); }
    void StopRace() { _race.Stop(); }
    [[nodiscard]] bool RacePlaying() const { return _race.Playing(); }

    // ---- The album of the menus
    Event<> SongChanged;
    void PlayAlbum(); // from the player's opening song on
    void PlaySong(TraxList list, std::int32_t index);
    void NextSong();
    void PrevSong();
    void SetAlbumStopped(bool isStopped);
    void FadeOutAlbum(float seconds);
    [[nodiscard]] const MusicAlbum* Album() const { return _bank ? &_bank->Album : nullptr; }
    [[nodiscard]] const Song* CurrentSong() const { return _album.CurrentSong(); }
    [[nodiscard]] TraxList CurrentList() const { return _album.Current().List; }
    [[nodiscard]] std::int32_t CurrentIndex() const { return _album.Current().Index; } // -1 while nothing plays
    [[nodiscard]] AlbumPlayer::Place UpcomingSong() { return _album.Upcoming(); }
    [[nodiscard]] double SongSeconds() const { return _album.HeardSeconds(); }
    [[nodiscard]] double SongLength() const { return _album.LengthSeconds(); }
    [[nodiscard]] bool AlbumAudible() const { return _album.Audible(); }
    [[nodiscard]] bool AlbumStopped() const { return _isAlbumStopped; } // by the player
    [[nodiscard]] bool AlbumPaused() const { return IsMuted() || _isAlbumStopped; }
    [[nodiscard]] double MenuBeat() const { return _beat.Beat(); }
    [[nodiscard]] double MenuBeatSeconds() const { return _beat.BeatSeconds(); }

    // ---- Short sounds of the user interface
    void PlayUi(SfxKind kind, float volume = 1, float pitch = 1);
    void PlayUiVariant(SfxKind kind, std::int32_t variant);
    void PlayMenuVoice(std::int32_t index);

    void ApplyUserVolumes(float sfx, float music); // 0..1

private:
    [[nodiscard]] bool IsMuted() const { return _userMusic <= 0; }
    void FollowPause();
    void FollowBeat(float seconds);
    [[nodiscard]] static std::int32_t OpeningIndex(const MusicAlbum& album);

    std::shared_ptr<const SoundBank> _bank;
    SfxPlayer* _sfx = nullptr;
    RaceMusic _race;
    AlbumPlayer _album;
    BeatClock _beat;
    Subscription _songs;
    bool _isAlbumStopped = false;
    bool _isPaused = false; // everything, as of the last frame
    float _duck = 0;        // seconds left
    float _userMusic = 1;
};
}
