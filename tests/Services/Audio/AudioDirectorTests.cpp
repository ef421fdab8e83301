#include "Engine/Scene/Scene.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/Audio/Listening.h"
#include "Services/Audio/SoundSettings.h"
#include "Services/ServicesTest.h"

namespace Tornik::Services::Audio
{
namespace
{
using Tests::Peak;
using Tests::Sounding;

class AudioDirectorTest : public Tests::ServicesTest
{
protected:
    AudioDirectorTest()
    {
        const auto bank = std::make_shared<SoundBank>();
        bank->Album.Songs.resize(2);
        for (Song& song : bank->Album.Songs)
            song.Clip = Sounding(30, [](double) { return 0.5; });
        bank->Album.Songs[1].Id = "slow-lap-home";
        Scenes::Define("Test", [](Scene&) {});
        Scenes::Load("Test");
        Frames(1);
        Scenes::Current().Add("Sound").Add<AudioDirector>(bank);
        Frames(2);
    }
    static AudioDirector& Director() { return ServiceLocator::Get<AudioDirector>(); }
    float Hear(double seconds)
    {
        return Peak(Tests::Listen(Mixer, seconds, [this] { TheApplication.RunFrame(); }));
    }

    AudioMixer Mixer;
    const ClipList Stems = ClipList(4, Sounding(5, [](double) { return 0.5; }));
};

TEST_F(AudioDirectorTest, LeadsFromTheMenuIntoTheRaceAndBack)
{
    Director().PlayAlbum();
    EXPECT_EQ(Director().CurrentSong()->Id, "slow-lap-home");
    (void)Hear(1);
    const float album = Hear(0.1);
    EXPECT_NEAR(album, 0.5f * 0.8f, 0.01f);

    Director().PlayRaceMusic(Stems, Stems);
    EXPECT_FALSE(Director().CurrentSong());
    (void)Hear(0.9);
    EXPECT_LT(Hear(0.1), 0.2f) << "the album has made room";
    (void)Hear(0.4);
    const float race = Hear(0.5);
    EXPECT_NEAR(race, 0.5f * 2.1f * 1.15f * 0.29f, 0.01f);
    Director().Duck(0.5f);
    (void)Hear(0.1);
    EXPECT_NEAR(Hear(0.3), race * 0.35f, 0.01f);

    Scenes::Load("Test"); // it goes on
    (void)Hear(0.2);
    EXPECT_NEAR(Hear(0.1), race, 0.01f);
    Director().PlayAlbum();
    EXPECT_FALSE(Director().RacePlaying());
    (void)Hear(1.1);
    EXPECT_NEAR(Hear(0.1), album, 0.01f);
    EXPECT_TRUE(Warnings.empty());
}

// A race is loaded while its music begins, and some frame may take long.
TEST_F(AudioDirectorTest, BeginsNoLouderThanItGoesOn)
{
    (void)Hear(0.1);
    Director().PlayRaceMusic(Stems, Stems);
    const float first = Peak(Tests::Listen(Mixer, 0.5, [] {}));
    (void)Hear(0.2);
    EXPECT_NEAR(first, Hear(0.3), 0.01f);
}

TEST_F(AudioDirectorTest, IsAsLoudAsThePlayerWants)
{
    SoundSettings::SetMusic(-0.2f);
    EXPECT_EQ(SoundSettings::Music(), 0);
    SoundSettings::SetSfx(1.7f);
    EXPECT_EQ(SfxPlayer::UserVolume, 1);

    Director().PlayRaceMusic({}, Stems);
    EXPECT_FALSE(Director().RacePlaying()) << "half a set is none";
    Director().PlayRaceMusic(Stems, Stems);
    EXPECT_TRUE(Director().RacePlaying());
    EXPECT_EQ(Hear(1), 0);
    SoundSettings::SetMusic(1);
    EXPECT_EQ(Hear(0.1), 0);
    EXPECT_GT(Hear(0.3), 0.1f);

    Mixer.SetPaused(true);
    (void)Hear(0.1);
    EXPECT_EQ(Hear(1), 0);
    Mixer.SetPaused(false);
    EXPECT_GT(Hear(0.5), 0.1f);
}
}
}
