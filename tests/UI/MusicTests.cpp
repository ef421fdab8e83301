#include "Engine/Scene/Scene.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/Audio/Listening.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "SheetFixture.h"
#include "UI/Music/NowPlayingStrip.h"
#include "UI/Music/SongText.h"
#include "UI/Music/TraxSheet.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;
using Audio::AudioDirector;

class MusicTest : public SheetTest
{
protected:
    MusicTest()
    {
        L::Override(L::Language::Turkish);
        ServiceLocator::Clear();
        SaveService::WipeLocal();
        const auto bank = std::make_shared<Audio::SoundBank>();
        const auto add = [](std::vector<Audio::Song>& songs, const char* id, const char* title, const char* artist)
        {
            songs.push_back({.Id = id,
                             .Title = title,
                             .Artist = artist,
                             .Genre = "{0} yarışı",
                             .Clip = Tests::Sounding(65, [](double) { return 0.5; })});
        };
        add(bank->Album.Songs, "slow-lap-home", "Slow Lap Home", "Tornik Trio");
        add(bank->Album.Songs, "night-tram", "Night Tram", "Son Durak");
        add(bank->Album.Worlds, "alps", "Alpler", "Tornik");
        Scenes::Define("Test", [](Scene&) {});
        Scenes::Load("Test");
        Frames(1);
        Scenes::Current().Add("Sound").Add<AudioDirector>(bank);
        Frames(2);
        Director().PlayAlbum();
        Open();
    }
    ~MusicTest() override
    {
        Scenes::Load("Test");
        ServiceLocator::Clear();
        L::Override(L::Language::Auto);
    }
    static AudioDirector& Director() { return ServiceLocator::Get<AudioDirector>(); }
    [[nodiscard]] std::string Text(const char* name) const { return Context.Root->Find<Ui::TextElement>(name)->Text(); }

    AudioMixer Mixer;
};
}

TEST(SongText, NamesWhatPlays)
{
    for (const auto& [seconds, text] : {std::pair{3.9, "0:03"}, {125.0, "2:05"}, {-1.0, "0:00"}, {600.0, "10:00"}})
        EXPECT_EQ(SongText::Clock(seconds), text);
    Audio::Song song;
    for (const auto& [artist, letters] :
         {std::pair{"The Quiet Owls", "QO"}, {"Moxi", "M"}, {"Liman  Çocukları Üç", "LÇ"}})
    {
        song.Artist = artist;
        EXPECT_EQ(SongText::Monogram(&song, Audio::TraxList::Album), letters);
    }
}

TEST_F(MusicTest, PlaysWhatIsTappedAndRemembersTheOpeningSong)
{
    auto& sheet = Context.Nav.Add<TraxSheet>(Context);
    sheet.Open();
    Frames(10);
    EXPECT_EQ(Text("trax-title"), "Slow Lap Home");
    EXPECT_EQ(Text("trax-length"), "1:05");
    EXPECT_EQ(Text("trax-opener-text"), "Açılış şarkın");
    const auto rows = Context.Root->Find("trax-rows")->All<Ui::Button>("trx-row");
    Tap(rows.at(1)->WorldRect().Center());
    Frames(2);
    EXPECT_EQ(Director().CurrentSong()->Id, "night-tram");
    EXPECT_TRUE(rows.at(1)->HasClass("trx-row--playing"));
    Press("trax-opener");
    EXPECT_EQ(SaveService::State().OpeningSong, "night-tram");
    for (const char* const opening : {"shuffle", "night-tram"})
    {
        Press("trax-shuffle");
        EXPECT_EQ(SaveService::State().OpeningSong, opening);
    }
    Press("trax-play");
    EXPECT_TRUE(Director().AlbumStopped());
    EXPECT_EQ(Text("trax-label"), "Sıradaki");

    Press("trax-tab-1");
    Frames(5);
    Tap(rows.at(2)->WorldRect().Center());
    Frames(2);
    EXPECT_EQ(Director().CurrentSong()->Id, "alps");
    EXPECT_FALSE(Director().AlbumStopped()) << "who picks a song wants to hear it";
    EXPECT_FALSE(Context.Root->Find("trax-opener")->IsShown()) << "a race's song greets nobody";
}

TEST_F(MusicTest, RollsAStripOutForEachSongAndInAgain)
{
    bool isBusy = true;
    NowPlayingStrip strip(*Context.Root, [&] { return isBusy; });
    const auto isOut = [this] { return Context.Root->Find("np-strip")->LayoutRect().Width > 300; };
    Seconds(1.5);
    EXPECT_FALSE(isOut());
    isBusy = false;
    Director().NextSong();
    Seconds(1);
    EXPECT_TRUE(isOut());
    EXPECT_EQ(Context.Root->FindClass<Ui::Label>("np-strip__t")->Text(), "Night Tram");
    Seconds(5);
    Director().NextSong(); // it begins anew
    Seconds(5);
    EXPECT_TRUE(isOut());
    Seconds(3);
    EXPECT_FALSE(isOut());
}
}
