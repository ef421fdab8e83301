#include "Services/Audio/AlbumPlayer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Services/GameLog.h"

namespace Tornik::Services::Audio
{
namespace
{
constexpr float StartFadeSeconds = 1;
constexpr float StartCheckSeconds = 1;

// Of a short song only a third, or it would be over before it is heard.
double CrossfadeOf(const AudioClip& clip)
{
    return std::min(static_cast<double>(AlbumPlayer::CrossfadeSeconds), clip.Seconds() / 3);
}
}

void AlbumPlayer::Deck::Release()
{
    Source.SetClip(nullptr);
    Song = {};
    Gain = 0;
    Rate = 0;
}

// Two songs that cross are together as loud as one.
void AlbumPlayer::Deck::Fade(float seconds, float volume)
{
    Gain = std::min(Gain + Rate * seconds, 1.0f);
    if (Gain <= 0 && Rate < 0)
        Release();
    else
        Source.SetVolume(std::sin(std::max(Gain, 0.0f) * std::numbers::pi_v<float> / 2) * volume);
}

bool AlbumPlayer::Audible() const
{
    return _current >= 0 && std::ranges::any_of(_decks, [](const Deck& deck) { return deck.Gain > 0; });
}

AlbumPlayer::Place AlbumPlayer::Current() const
{
    return Playing() ? CurrentDeck().Song : Place();
}

const Song* AlbumPlayer::CurrentSong() const
{
    return Playing() ? _album->At(CurrentDeck().Song.List, CurrentDeck().Song.Index) : nullptr;
}

double AlbumPlayer::HeardSeconds() const
{
    const auto* const clip = _current >= 0 ? CurrentDeck().Source.Clip().get() : nullptr;
    return clip && clip->Frequency() > 0
               ? static_cast<double>(CurrentDeck().Source.SamplePosition()) / clip->Frequency()
               : 0;
}

double AlbumPlayer::LengthSeconds() const
{
    const auto* const clip = _current >= 0 ? CurrentDeck().Source.Clip().get() : nullptr;
    return clip ? clip->Seconds() : 0;
}

AlbumPlayer::Place AlbumPlayer::Upcoming()
{
    if (!_album)
        return {};
    return _inOrder ? NextPlayable(*_inOrder, 1) : Place{TraxList::Album, _shuffled->Peek()};
}

bool AlbumPlayer::Bind(const MusicAlbum& album, std::int32_t opening, std::uint32_t seed)
{
    if (album.Songs.empty())
        return false;
    if (_album == &album)
        return true;
    _album = &album;
    _shuffled.emplace(album.CountOf(TraxList::Album), opening, seed);
    _badWorlds.assign(album.Worlds.size(), false);
    _inOrder.reset();
    _hasWarned = false;
    return true;
}

void AlbumPlayer::Play(const MusicAlbum& album, std::int32_t opening, std::uint32_t seed, bool isPaused)
{
    SetPaused(isPaused);
    if (!Bind(album, opening, seed) || Playing())
        return;
    _isFadingOut = false;
    StartNext(StartFadeSeconds);
}

void AlbumPlayer::PlayAt(const MusicAlbum& album, TraxList list, std::int32_t index, std::uint32_t seed)
{
    if (!Bind(album, -1, seed) || !album.At(list, index))
        return;
    _isFadingOut = false;
    _inOrder = Place{list, index - 1};
    StartNext(StartFadeSeconds);
}

void AlbumPlayer::Next()
{
    if (!_album)
        return;
    _isFadingOut = false;
    StartNext(StartFadeSeconds);
}

void AlbumPlayer::Prev()
{
    if (!_album)
        return;
    Place from = _current >= 0 ? CurrentDeck().Song : _inOrder.value_or(Place());
    from.Index = std::max(from.Index, 0);
    _isFadingOut = false;
    _inOrder = from;
    for (Place song = NextPlayable(from, -1); song.Index >= 0; song = NextPlayable(from, -1))
        if (Begin(song, StartFadeSeconds))
            return;
}

void AlbumPlayer::StartNext(float fade)
{
    for (Place song = Upcoming(); song.Index >= 0; song = Upcoming())
    {
        if (!_inOrder)
            _shuffled->Next();
        if (Begin(song, fade))
            return;
    }
    WarnAll();
    FadeOut(fade);
}

AlbumPlayer::Place AlbumPlayer::NextPlayable(Place from, std::int32_t direction) const
{
    const std::int32_t count = _album->CountOf(from.List);
    for (std::int32_t step = 1; step <= count; ++step)
    {
        const std::int32_t index = ((from.Index + step * direction) % count + count) % count;
        if (!IsBad({from.List, index}))
            return {from.List, index};
    }
    return {from.List, -1};
}

bool AlbumPlayer::IsBad(Place song) const
{
    return song.List == TraxList::Album ? _shuffled->IsFailed(song.Index)
                                        : _badWorlds[static_cast<std::size_t>(song.Index)];
}

void AlbumPlayer::MarkBad(Place song, const std::string& why)
{
    GameLog::Warn("AlbumPlayer: sarki " + why + ", atlandi: " + _album->At(song.List, song.Index)->Id);
    if (song.List == TraxList::Album)
        _shuffled->Skip(song.Index);
    else
        _badWorlds[static_cast<std::size_t>(song.Index)] = true;
}

bool AlbumPlayer::Begin(Place song, float fade)
{
    const auto& clip = _album->At(song.List, song.Index)->Clip;
    if (!clip || clip->State() == AudioClip::LoadState::Failed)
    {
        MarkBad(song, "calinamaz");
        return false;
    }
    if (_inOrder)
        _inOrder = song;
    Start(song, fade);
    if (!_isPaused)
        SongChanged();
    return true;
}

// On the deck that is free, or nearly so, while the other one fades.
void AlbumPlayer::Start(Place song, float fade)
{
    if (_current >= 0)
        CurrentDeck().Rate = -1 / fade;
    _current = _current == 0 ? 1 : 0;
    Deck& deck = CurrentDeck();
    deck.Release();
    deck.Source.SetClip(_album->At(song.List, song.Index)->Clip);
    deck.Source.SetVolume(0);
    deck.Song = song;
    deck.Rate = 1 / fade;
    deck.Waited = 0;
    deck.HasStarted = false;
    deck.Source.Play();
    if (_isPaused)
        deck.Source.Pause();
}

void AlbumPlayer::FadeOut(float seconds)
{
    if (_current < 0)
        return;
    _isFadingOut = true;
    for (Deck& deck : _decks)
        if (!deck.IsFree())
            deck.Rate = -1 / std::max(seconds, 0.05f);
}

void AlbumPlayer::StopNow()
{
    for (Deck& deck : _decks)
        deck.Release();
    _isFadingOut = false;
    _current = -1;
}

void AlbumPlayer::SetPaused(bool isPaused)
{
    if (std::exchange(_isPaused, isPaused) == isPaused)
        return;
    for (Deck& deck : _decks)
        isPaused ? deck.Source.Pause() : deck.Source.Resume();
}

void AlbumPlayer::Tick(float seconds, float volume)
{
    if (_current < 0 || _isPaused || _isHeld)
        return;
    for (Deck& deck : _decks)
        if (!deck.IsFree())
            deck.Fade(seconds, volume);
    if (!_isFadingOut)
        Follow(CurrentDeck(), seconds);
    else if (std::ranges::all_of(_decks, &Deck::IsFree))
        StopNow();
}

void AlbumPlayer::Follow(Deck& deck, float seconds)
{
    deck.Waited += seconds;
    if (!deck.HasStarted && deck.Waited > StartCheckSeconds)
    {
        deck.HasStarted = deck.Source.IsPlaying() || deck.Source.SamplePosition() > 0;
        if (!deck.HasStarted)
        {
            Fail("baslamadi");
            return;
        }
    }
    const double crossfade = CrossfadeOf(*deck.Source.Clip());
    const bool hasEnded = deck.HasStarted && !deck.Source.IsPlaying();
    if (hasEnded || LengthSeconds() - HeardSeconds() <= crossfade)
        StartNext(static_cast<float>(crossfade));
}

void AlbumPlayer::Fail(const char* why)
{
    MarkBad(CurrentDeck().Song, why);
    CurrentDeck().Release();
    _current = _decks[static_cast<std::size_t>(1 - _current)].IsFree() ? -1 : 1 - _current;
    StartNext(StartFadeSeconds);
}

void AlbumPlayer::WarnAll()
{
    if (!std::exchange(_hasWarned, true))
        GameLog::Warn("AlbumPlayer: hicbir sarki calinamiyor");
}
}
