#include <gtest/gtest.h>
#include <set>

#include "Services/Audio/AlbumPlayer.h"
#include "Services/Audio/BeatClock.h"
#include "Services/Audio/Listening.h"
#include "Services/Audio/RaceMusic.h"

namespace Tornik::Services::Audio
{
namespace
{
using Tests::Listen;
using Tests::Peak;
using Tests::Sounding;

constexpr float FrameSeconds = 1.0f / 60;

TEST(AlbumPlaylist, PlaysEverySongOnceARoundAndNoneTwiceInARow)
{
    AlbumPlaylist playlist(5, 2, 77);
    EXPECT_EQ(playlist.Peek(), 2);
    std::int32_t last = -1;
    for (int round = 0; round < 50; ++round)
    {
        std::set<std::int32_t> songs;
        for (int i = 0; i < 5; ++i)
        {
            const std::int32_t next = playlist.Peek();
            EXPECT_EQ(playlist.Next(), next);
            EXPECT_NE(next, last);
            songs.insert(last = next);
        }
        EXPECT_EQ(songs.size(), 5u);
    }
    for (const std::int32_t song : {0, 1, 3, 4})
        playlist.Skip(song);
    EXPECT_EQ(playlist.Next(), 2);
    EXPECT_EQ(playlist.Next(), 2);
    playlist.Skip(2);
    EXPECT_EQ(playlist.Next(), -1);
    EXPECT_EQ(AlbumPlaylist(0, 0, 1).Next(), -1);
}

class AlbumTest : public testing::Test
{
protected:
    AlbumTest()
    {
        for (const char* id : {"a", "b", "c"})
        {
            Album.Songs.emplace_back().Id = id;
            Album.Songs.back().Clip = Sounding(10, [](double) { return 0.5; });
        }
    }
    std::vector<float> Hear(double seconds)
    {
        return Listen(Mixer, seconds, [this] { Player.Tick(FrameSeconds, 1); });
    }

    AudioMixer Mixer;
    MusicAlbum Album;
    AlbumPlayer Player;
    int Changes = 0;

private:
    Subscription _changes = Player.SongChanged.Subscribe([this] { ++Changes; });
};

TEST_F(AlbumTest, NeverPausesBetweenSongs)
{
    Player.Play(Album, 1, 5, false);
    EXPECT_EQ(Player.CurrentSong()->Id, "b");
    (void)Hear(1);
    const auto heard = Hear(60);
    EXPECT_GT(*std::ranges::min_element(heard), 0.45f);
    EXPECT_LT(Peak(heard), 0.72f) << "two songs are as loud as one";
    EXPECT_EQ(Changes, 1 + 60 / 7);

    Player.FadeOut(1);
    EXPECT_TRUE(Player.Audible());
    (void)Hear(1.1);
    EXPECT_FALSE(Player.Audible());
    EXPECT_EQ(Peak(Hear(0.5)), 0);
}

TEST_F(AlbumTest, GoesOnInOrderFromASongThatWasPicked)
{
    const auto current = [this] { return Player.CurrentSong() ? Player.CurrentSong()->Id : "-"; };
    Album.Songs[1].Clip = nullptr; // can't play
    Player.PlayAt(Album, TraxList::Album, 0, 5);
    EXPECT_EQ(current(), "a");
    Player.Next();
    EXPECT_EQ(current(), "c");
    Player.Next();
    EXPECT_EQ(current(), "a");
    Player.Prev();
    EXPECT_EQ(current(), "c");
    EXPECT_EQ(Player.Upcoming(), (AlbumPlayer::Place{TraxList::Album, 0}));

    Player.SetPaused(true);
    (void)Hear(0.1);
    EXPECT_EQ(Peak(Hear(20)), 0);
    EXPECT_EQ(current(), "c");
    Player.SetPaused(false);
    (void)Hear(1);
    EXPECT_GT(Peak(Hear(0.1)), 0.4f);
}

TEST_F(AlbumTest, FallsSilentWhenNothingCanPlay)
{
    for (Song& song : Album.Songs)
        song.Clip = nullptr;
    Player.Play(Album, 0, 5, false);
    EXPECT_FALSE(Player.Playing());
    EXPECT_EQ(Peak(Hear(1)), 0);
}

TEST(BeatClock, FollowsTheSongWithoutJumps)
{
    EXPECT_EQ(BeatClock::Fold(45), 90);
    EXPECT_EQ(BeatClock::Fold(200), 100);
    EXPECT_EQ(BeatClock::Fold(0), 120);

    BeatClock clock;
    clock.Tick(0.5, -1, 0, 0, 0);
    EXPECT_DOUBLE_EQ(clock.Beat(), 1);
    clock.Tick(0, 0, 10.25, 120, 0.25); // 20 beats of the song: the start of a bar
    EXPECT_DOUBLE_EQ(clock.Beat(), 0);
    const struct
    {
        double Seconds;
        double Moved; // beats, by a song that is 0.6 beats ahead
    } hitches[] = {{0.3, 0.6}, {0.2, 0.05}};
    for (const auto& hitch : hitches)
    {
        BeatClock one = clock;
        one.Tick(hitch.Seconds, 0, 10.25 + hitch.Seconds + 0.3, 120, 0.25);
        EXPECT_NEAR(one.Beat(), hitch.Seconds * 2 + hitch.Moved, 1e-9) << hitch.Seconds;
    }
}

// The first part sounds its place in the music; the others are silent, but for the last one.
class RaceMusicTest : public testing::Test
{
protected:
    static constexpr double IntroSeconds = 2;
    static constexpr double LoopSeconds = 4;

    RaceMusicTest()
    {
        const auto silence = Sounding(LoopSeconds, [](double) { return 0; });
        Intro = {Sounding(IntroSeconds, [](double t) { return 0.1 * t; }), silence, silence, silence};
        Loop = {Sounding(LoopSeconds, [](double t) { return 0.1 * (IntroSeconds + t); }), silence, silence,
                Sounding(LoopSeconds, [](double) { return 0.3; })};
        Music.SetIntensity(1);
    }
    std::vector<float> Hear(double seconds)
    {
        return Listen(Mixer, seconds, [this] { Music.Tick(FrameSeconds, Volume); });
    }
    // Seconds of the music that are heard now.
    double Place() { return static_cast<double>(Hear(FrameSeconds).back()) * 10; }

    static constexpr float Volume = 1 / 1.6f; // at which the first part sounds as it is
    AudioMixer Mixer;
    ClipList Intro, Loop;
    RaceMusic Music;
};

TEST_F(RaceMusicTest, GoesOnWhereItWasHeld)
{
    Music.Play(Intro, Loop, RaceMusic::LeadSeconds, false);
    EXPECT_EQ(Peak(Hear(0.14)), 0);
    (void)Hear(1.01);
    EXPECT_NEAR(Place(), 1, 0.05);

    double place = 1;
    for (const double more : {2.0, 0.5}) // held in the intro, then in the loop
    {
        SCOPED_TRACE(place);
        Music.Hold();
        (void)Hear(FrameSeconds);
        EXPECT_EQ(Peak(Hear(1)), 0);
        Music.Resume();
        const auto start = Hear(0.2);
        for (std::size_t i = 1; i < start.size(); ++i)
            ASSERT_LT(std::abs(start[i] - start[i - 1]), 0.01f) << "clicks at " << i;
        (void)Hear(more - 0.05);
        place += more;
        EXPECT_NEAR(Place(), place, 0.1);
    }
}

TEST_F(RaceMusicTest, GrowsWithTheRaceAndFadesAway)
{
    Music.Play({}, Loop, 0, false);
    (void)Hear(1);
    EXPECT_LT(Peak(Hear(0.1)), 0.35f);
    Music.SetIntensity(9);
    EXPECT_EQ(Music.Intensity(), 3);
    const auto rise = Hear(0.7);
    for (std::size_t i = 1; i < rise.size(); ++i)
        ASSERT_LT(std::abs(rise[i] - rise[i - 1]), 0.001f) << i;
    EXPECT_GT(Peak(Hear(0.1)), 0.4f);

    Music.FadeOut();
    EXPECT_FALSE(Music.Playing());
    EXPECT_GT(Peak(Hear(0.5)), 0.3f);
    (void)Hear(0.6);
    EXPECT_FALSE(Music.IsSetUp());
    EXPECT_EQ(Peak(Hear(0.5)), 0);
}
}
}
