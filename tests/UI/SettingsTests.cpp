#include "Engine/Scene/Object.h"
#include "Kit/DoubleTaps.h"
#include "Services/Audio/SoundSettings.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/FakeClanService.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Music/TraxSheet.h"
#include "UI/Settings/SettingsSheet.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;

class SettingsTest : public SheetTest
{
protected:
    SettingsTest() { SaveService::WipeLocal(); }

    template <typename T = Ui::Element>
    T& Get(std::string_view name)
    {
        return *Context.Root->Find<T>(name);
    }

    // What its files say is all that is left of the game when it begins again.
    void Restart()
    {
        const Tests::TemporaryFolder elsewhere;
        Device::KeepFilesIn(elsewhere.Path);
        SaveService::WipeLocal();
        Device::KeepFilesIn(_folder.Path);
    }

    SettingsSheet& Sheet = Open().Nav.Add<SettingsSheet>(Context);
};
}

TEST_F(SettingsTest, TwoQuickTapsOpenTheLanguages)
{
    DoubleTaps::Guard(*Context.Root);
    Sheet.Open(SettingsSheet::General);
    Seconds(0.5);
    for (int i = 0; i < 2; ++i)
    {
        const Rect row = Get("lang-open").WorldRect();
        Tap({row.Right() - 40, row.Center().Y}); // beside the card that opens over it
        Frames(6);
    }
    EXPECT_TRUE(Get("lang-card").IsShown());
    Seconds(0.5);
    Tap({20, 540});
    Frames(2);
    EXPECT_FALSE(Get("lang-card").IsShown());
}

TEST_F(SettingsTest, DoAtOnceWhatTheySayAndStaySo)
{
    Sheet.Open(SettingsSheet::General);
    Seconds(0.5);
    auto& music = Get<Ui::Slider>("music-slider");
    for (const auto& [volume, percent] : {std::pair{0.125f, "12"}, {0.135f, "14"}})
    {
        music.SetValue(volume);
        EXPECT_EQ(Audio::SoundSettings::Music(), volume);
        EXPECT_EQ(Get<Ui::Label>("music-value").Text(), percent);
    }

    auto& director = Perf::PerformanceDirector::Install();
    Press("tab-2");
    Frames(2);
    const Rect graphics = Get("seg-gfx").WorldRect(); // the second of four parts
    Tap({graphics.X + graphics.Width * 0.37f, graphics.Center().Y});
    EXPECT_EQ(director.Tier(), Perf::QualityTier::Saver);
    EXPECT_EQ(SaveService::State().Graphics, 1);
    EXPECT_EQ(Get<Ui::Label>("gfx-note").Text(), "Daha az ısınır, pil daha uzun gider.");

    const Rect motion = Get("tg-motion").FindClass("switch")->WorldRect();
    Tap(motion.Center());
    EXPECT_TRUE(MotionSettings::Reduced());
    const Rect shake = Get("seg-shake").WorldRect(); // the last of three
    Tap({shake.Right() - shake.Width / 6, shake.Center().Y});
    Press("tab-1");
    Press("scheme-gesture");
    Press("tab-3");
    Frames(2);
    Tap(Get("tg-usage").FindClass("switch")->WorldRect().Center());

    Restart();
    EXPECT_EQ(Audio::SoundSettings::Music(), 0.135f);
    EXPECT_EQ(SaveService::State().Graphics, 1);
    EXPECT_TRUE(MotionSettings::Reduced());
    EXPECT_EQ(MotionSettings::Shake(), ShakeLevel::Off);
    EXPECT_EQ(ControlSettings::Scheme(), ControlScheme::Gesture);
    EXPECT_FALSE(PrivacySettings::ShareUsage());
    SaveService::WipeLocal();
    Frames(2);
    EXPECT_EQ(director.Tier(), Perf::QualityTier::Balanced) << "the next player has asked for nothing";
    director.Owner().Destroy();
}

TEST_F(SettingsTest, PromiseNoMoreFramesThanARaceHas)
{
    auto& director = Perf::PerformanceDirector::Install();
    Perf::PowerReading power{.SavesPower = true};
    director.WatchPower([&power] { return power; });
    Sheet.Open(SettingsSheet::Display);
    const auto note = [this](double seconds)
    {
        Seconds(seconds);
        return Get<Ui::Label>("gfx-note").Text();
    };
    EXPECT_EQ(note(12), "Pil tasarrufu açık: Pil dostu görüntü, yarış yine 60 fps.");
    director.SetOverride(Perf::DeviceOverride{"", 0, true});
    EXPECT_EQ(note(2), "Bu cihazda yarış sabit 30 fps: daha akıcı.");
    director.SetOverride(std::nullopt);
    power.Thermal = Perf::ThermalLevel::Critical;
    EXPECT_EQ(note(45), "Cihazın ısındı: görüntü geçici olarak hafifletildi.") << "so much that races have fewer, too";
    director.Owner().Destroy();
}

TEST_F(SettingsTest, SpeakTheLanguageThatThePlayerPicks)
{
    Sheet.Open(SettingsSheet::General);
    Seconds(0.5);
    Press("lang-open");
    Frames(2);
    PressText("English");
    EXPECT_EQ(L::Setting(), L::Language::English);
    EXPECT_EQ(Get<Ui::Label>("lang-value").Text(), "English");
    EXPECT_EQ(L::T("OYNA"), "PLAY");
    L::SetSetting(L::Language::Auto);
}

TEST_F(SettingsTest, ShowWhatAClanMayTellOnceTheBackendKnows)
{
    const auto clans = std::make_shared<Tests::FakeClanService>();
    clans->Own.V11 = true;
    clans->Own.MyCid = "c1";
    clans->Own.Clan.emplace();
    ServiceLocator::Register<Backend::IClanService>(clans);
    SaveService::State().RacesPlayed = 100;
    Sheet.Open(SettingsSheet::Display);
    const std::string before = Get<Ui::Label>("clan-value").Text();
    clans->Own.Notify = 2;
    clans->Changed()();
    EXPECT_NE(Get<Ui::Label>("clan-value").Text(), before);

    // What is pressed shows before the answer, the last press counts, and a refusal takes it back.
    const auto shown = [this] { return Get("clan-grid").FindClass("set__opt--on"); };
    const auto pick = [this](int level) { Tap(Get("clan-grid").Child(level)->WorldRect().Center()); };
    clans->Joined.Ok = true;
    Seconds(0.5);
    Press("clan-open");
    Frames(2);
    pick(1);
    pick(0);
    EXPECT_EQ(shown(), Get("clan-grid").Child(0));
    EXPECT_EQ(clans->Asked, std::vector<std::string>{"prefs 1"});
    clans->Joined = Core::Clan::ClanReply::Failed("refused");
    clans->Answer();
    EXPECT_EQ(clans->Asked.back(), "prefs 0");
    EXPECT_EQ(shown(), Get("clan-grid").Child(0));
    clans->Answer();
    EXPECT_EQ(shown(), Get("clan-grid").Child(1));
    Frames(2);
    EXPECT_FALSE(Get("clan-card").IsShown());
    ServiceLocator::Clear();
}

TEST_F(SettingsTest, LeadToTheSongsAndBack)
{
    const auto& songs = Context.Nav.Add<TraxSheet>(Context);
    Sheet.Open(SettingsSheet::General);
    for (const char* const row : {"haptics-row", "haptics-strength-row"}) // a phone has them all
        Get(row).RemoveClass("hidden");
    Seconds(0.5);
    EXPECT_LE(Get("lang-open").WorldRect().Bottom(), Get("body-0").WorldRect().Bottom());
    EXPECT_GT(Get("lang-open").WorldRect().Height, 120);
    Press("song-open");
    Seconds(0.5);
    EXPECT_TRUE(songs.IsOpen());
    Context.Nav.Back();
    Seconds(0.5);
    EXPECT_FALSE(songs.IsOpen());
    EXPECT_TRUE(Sheet.IsOpen());
}

TEST_F(SettingsTest, CloseACardBeforeThemselves)
{
    Sheet.Open(SettingsSheet::Controls);
    Seconds(0.5);
    Get<Ui::Button>("key-map").SetEnabled(true);
    Get("key-row").RemoveClass("hidden");
    Press("key-map");
    EXPECT_TRUE(Sheet.CardOpen());
    EXPECT_EQ(Get("map-grid").Count(), 6);
    Context.Nav.Back();
    EXPECT_FALSE(Sheet.CardOpen());
    EXPECT_TRUE(Sheet.IsOpen());
    Context.Nav.Back();
    Seconds(0.3);
    EXPECT_FALSE(Sheet.IsOpen());
    Sheet.Open();
    EXPECT_EQ(Sheet.CurrentTab(), SettingsSheet::Controls); // where the player was
}

TEST_F(SettingsTest, DeleteAnAccountOnlyAfterAWarning)
{
    PlayerProfile::SetNick("Ada", false);
    Sheet.Open(SettingsSheet::Account);
    Seconds(0.5);
    Press("acct-delete");
    EXPECT_EQ(Get<Ui::Label>("del-who").Text(), "Ada");
    Press("del-cancel");
    EXPECT_FALSE(Sheet.CardOpen());
    EXPECT_EQ(PlayerProfile::Nick(), "Ada");

    Press("acct-delete");
    Backend::AccountDeletion::Running = true; // it can't be taken back any more
    Context.Nav.Back();
    EXPECT_TRUE(Sheet.CardOpen());
    Backend::AccountDeletion::Running = false;
    Press("del-confirm");
    Frames(5);
    if (!Device::HasNetwork())
    {
        EXPECT_FALSE(Get("del-status").HasClass("hidden"));
        GTEST_SKIP() << "nothing is deleted without a network";
    }
    EXPECT_EQ(PlayerProfile::Nick(), "");
    Sheet.Open();
    EXPECT_EQ(Sheet.CurrentTab(), SettingsSheet::General);
}
}
