#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "Base/Event.h"
#include "Engine/Audio/AudioSource.h"
#include "Services/Audio/AlbumPlaylist.h"
#include "Services/Audio/MusicAlbum.h"

namespace Tornik::Services::Audio
{
// Plays an album without an end, one song fading into the next: shuffled at first, and in the order of its list once
// somebody has picked a song. Songs that can't play are left out.
class AlbumPlayer
{
public:
    static constexpr float CrossfadeSeconds = 3;

    // The album must outlive what is played of it. Goes on with the same album where it was.
    void Play(const MusicAlbum& album, std::int32_t opening, std::uint32_t seed, bool isPaused);
    void PlayAt(const MusicAlbum& album, TraxList list, std::int32_t index, std::uint32_t seed);
    void Next();
    void Prev();
    void FadeOut(float seconds);
    void StopNow();
    void SetPaused(bool isPaused);                  // the player wants silence
    void SetHeld(bool isHeld) { _isHeld = isHeld; } // everything is silent
    void Tick(float seconds, float volume);

    Event<> SongChanged; // and heard

    struct Place
    {
        TraxList List = TraxList::Album;
        std::int32_t Index = -1;

        bool operator==(const Place&) const = default;
    };
    [[nodiscard]] bool Playing() const { return _current >= 0 && !_isFadingOut; }
    [[nodiscard]] bool Audible() const;
    [[nodiscard]] Place Current() const; // of no song while nothing plays
    [[nodiscard]] const Song* CurrentSong() const;
    [[nodiscard]] Place Upcoming();
    [[nodiscard]] double HeardSeconds() const; // of the current song
    [[nodiscard]] double LengthSeconds() const;

private:
    struct Deck
    {
        AudioSource Source;
        Place Song;       // of no song when it is free
        float Gain = 0;   // 0..1
        float Rate = 0;   // of the gain, a second
        float Waited = 0; // seconds for the song to start
        bool HasStarted = false;

        [[nodiscard]] bool IsFree() const { return Song.Index < 0; }
        void Release();
        void Fade(float seconds, float volume);
    };
    bool Bind(const MusicAlbum& album, std::int32_t opening, std::uint32_t seed);
    void StartNext(float fade);
    bool Begin(Place song, float fade);
    void Start(Place song, float fade);
    void Follow(Deck& deck, float seconds);
    void Fail(const char* why);
    void MarkBad(Place song, const std::string& why);
    [[nodiscard]] bool IsBad(Place song) const;
    [[nodiscard]] Place NextPlayable(Place from, std::int32_t direction) const;
    void WarnAll();
    [[nodiscard]] Deck& CurrentDeck() { return _decks[static_cast<std::size_t>(_current)]; }
    [[nodiscard]] const Deck& CurrentDeck() const { return _decks[static_cast<std::size_t>(_current)]; }

    std::array<Deck, 2> _decks;
    int _current = -1; // deck
    const MusicAlbum* _album = nullptr;
    std::optional<AlbumPlaylist> _shuffled;
    std::vector<bool> _badWorlds;  // by song of the other list
    std::optional<Place> _inOrder; // the last song, once somebody has picked one
    bool _isPaused = false;
    bool _isHeld = false;
    bool _isFadingOut = false;
    bool _hasWarned = false;
};
}
