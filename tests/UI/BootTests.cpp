#include <algorithm>

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Json.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Race/RaceScene.h"
#include "Services/Ads/ITestAdOverlay.h"
#include "Services/Backend/FakeOps.h"
#include "Services/Backend/NakamaCloudSaveStore.h"
#include "Services/Backend/ScriptedBackend.h"
#include "Services/GameSession.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServicesTest.h"
#include "UI/FakeReferral.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/GameScenes.h"
#include "UI/Lobby/InviteController.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;

// The whole game from its first frame; only the race is missing.
class BootTest : public Tests::ServicesTest
{
protected:
    BootTest()
    {
        TheApplication.AddPart(Screen);
        DefineScenes();
        Scenes::Define("Race", [](Scene&) {});
        PlayerProfile::SetNick("Deniz");
        Scenes::Load("Boot");
        Frames(2);
    }
    ~BootTest() override { TheApplication.RemovePart(Screen); }

    static SceneOverlay& Overlay() { return ServiceLocator::Get<SceneOverlay>(); }
    static bool IsIn(const char* scene) { return Scenes::Current().Name == scene && !Overlay().Covering(); }
    void ComeHome() // after many races
    {
        auto& player = PlayerProgress::S();
        player.TutorialDone = player.CampDone = player.CampV2Seen = player.HomeRevealed = true;
        player.RacesPlayed = 30;
        auto& flow = ServiceLocator::Get<SceneFlow>();
        flow.LoadAsync(GameScene::MainMenu).Forget();
        ASSERT_TRUE(RunUntil([&] { return IsIn("MainMenu") && !flow.IsLoading(); }));
    }
    void Press(const char* button)
    {
        SCOPED_TRACE(button);
        Press(Screen.Root().Find(button));
    }
    void Press(const Ui::Element* shown)
    {
        ASSERT_TRUE(shown && shown->IsShown());
        const Vec2 place = Screen.ToPixels(shown->WorldRect().Center());
        for (const auto what : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
            TheApplication.Queue({.What = what, .Position = place});
        Frames(1);
    }

    Ui::Panel Screen;

private:
    InputDevices _devices{TheApplication};
    AudioOutput _sound{TheApplication};
};

Color32 At(const Picture& picture, float x, float y)
{
    return picture.At(static_cast<int>(x * static_cast<float>(picture.Width - 1)),
                      static_cast<int>(y * static_cast<float>(picture.Height - 1)));
}

// How much of two pictures is the same, between two heights.
double Alike(const Picture& a, const Picture& b, float from, float to)
{
    int same = 0;
    constexpr int Steps = 40;
    for (int y = 0; y < Steps; ++y)
        for (int x = 0; x < Steps; ++x)
        {
            const float height = from + (to - from) * static_cast<float>(y) / Steps;
            same += At(a, static_cast<float>(x) / Steps, height) == At(b, static_cast<float>(x) / Steps, height);
        }
    return same / static_cast<double>(Steps * Steps);
}

TEST_F(BootTest, LeadsFromTheSplashThroughTheMenuBehindTheCurtain)
{
    EXPECT_TRUE(Overlay().SplashOn());
    const Picture splash = TheApplication.Capture();
    ASSERT_TRUE(RunUntil([] { return Overlay().BarFull(); }));
    EXPECT_GT(Alike(splash, TheApplication.Capture(), 0, 0.7f), 0.99) << "only the bar moves";

    ASSERT_TRUE(RunUntil([] { return !Overlay().Covering(); }));
    EXPECT_EQ(Scenes::Current().Name, "MainMenu");
    IntroCinematic::SkipIfPlaying();
    Frames(150);
    const Picture menu = TheApplication.Capture();
    EXPECT_LT(Alike(splash, menu, 0, 1), 0.2);

    // The curtain falls in 0.3 s.
    Press("play");
    ASSERT_TRUE(RunUntil([] { return Overlay().Covering(); }));
    Frames(9);
    const Picture half = TheApplication.Capture();
    EXPECT_LT(Alike(menu, half, 0, 0.3f), 0.2);
    EXPECT_GT(Alike(menu, half, 0.8f, 1), 0.5) << "below the curtain one still sees the menu";
    Frames(11);
    EXPECT_LT(Alike(menu, TheApplication.Capture(), 0.8f, 1), 0.2);
}

// What friends earn together in a race is known only by the backend.
TEST_F(BootTest, AsksAfterARaceOnlineWhatFriendsHaveEarned)
{
    const auto referral = std::make_shared<FakeReferral>();
    ServiceLocator::Register<Backend::IReferralService>(referral);
    ASSERT_TRUE(RunUntil([] { return IsIn("MainMenu"); }));
    EXPECT_EQ(referral->Refreshes, 0);
    GameSession::Current().OnlineRace = true;
    ServiceLocator::Get<SceneFlow>().LoadAsync(GameScene::MainMenu).Forget();
    EXPECT_TRUE(RunUntil([&] { return referral->Refreshes == 1; }));
    GameSession::Current().OnlineRace = false;
}

// What it shows and asks was another player's.
TEST_F(BootTest, OpensTheMenuAnewForAnotherAccount)
{
    const auto session = std::make_shared<Tests::ScriptedBackend>();
    ServiceLocator::Register<Backend::ICloudSaveStore>(std::make_shared<Backend::NakamaCloudSaveStore>(session));
    ASSERT_TRUE(RunUntil([] { return IsIn("MainMenu") && !ServiceLocator::Get<SceneFlow>().IsLoading(); }));
    const auto loads = ServiceLocator::Get<SceneFlow>().Loads();
    session->SignInAs("another");
    IntroCinematic::SkipIfPlaying();
    EXPECT_TRUE(RunUntil([&] { return ServiceLocator::Get<SceneFlow>().Loads() == loads + 1; }));
}

TEST_F(BootTest, LeadsFromHomeIntoARaceAndBack)
{
    Scenes::Define("Race", Race::BuildRaceScene);
    auto& player = PlayerProgress::S(); // who has finished all that comes first, and may leave a race
    player.Nick = "Deniz";
    player.TutorialDone = player.CampDone = player.CampV2Seen = true;
    Core::Meta::StoryGates::MarkIntroSeen(player, 0);
    ASSERT_TRUE(RunUntil([] { return IsIn("MainMenu"); }));
    IntroCinematic::SkipIfPlaying();
    Frames(150);
    Press("adventure-card");
    Frames(60);
    Press("smap-start");
    ASSERT_TRUE(RunUntil([] { return IsIn("Race"); }));
    for (const auto what : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
        TheApplication.Queue({.What = what, .Key = Keys::Escape});
    Frames(2);
    Press("pause-exit");
    EXPECT_TRUE(RunUntil([] { return IsIn("MainMenu"); }));
    EXPECT_EQ(Clock::TimeScale(), 1);
    EXPECT_TRUE(Screen.Root().Find("play")->IsShown());
}

// Home is seen again and again while a finger lies on it.
TEST_F(BootTest, BringsTheDaysGiftsOnce)
{
    ASSERT_NO_FATAL_FAILURE(ComeHome());
    IntroCinematic::FinishIfPlaying();
    const Vec2 button = Screen.ToPixels(Screen.Root().Find("play")->WorldRect().Center());
    TheApplication.Queue({.What = InputEvent::Kind::PointerDown, .Position = button});
    Frames(60);
    TheApplication.Queue({.What = InputEvent::Kind::PointerUp, .Position = {}});
    Frames(60);
    Press("daily-close");
    Frames(90);
    EXPECT_FALSE(Screen.Root().Find("daily-sheet")->IsShown());
}

TEST_F(BootTest, LeavesAnAdByBackBeforeTheSheetBelowIt)
{
    ASSERT_NO_FATAL_FAILURE(ComeHome());
    IntroCinematic::SkipIfPlaying();
    Frames(150);
    const Ui::Element& gifts = *Screen.Root().Find("daily-sheet");
    std::optional<bool> watched;
    ServiceLocator::Get<ITestAdOverlay>().Play(Core::Meta::AdKind::Road, [&](bool whole) { watched = whole; });
    for (const bool isLeft : {true, false})
    {
        for (const auto what : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
            TheApplication.Queue({.What = what, .Key = Keys::Escape});
        Frames(30);
        EXPECT_EQ(watched, false);
        EXPECT_EQ(gifts.IsShown(), isLeft);
    }
}

// Home's buttons lie where the sheets that they open have others.
TEST_F(BootTest, ADoubleTapOpensOneScreenAndPressesNothingThere)
{
    ASSERT_NO_FATAL_FAILURE(ComeHome());
    IntroCinematic::SkipIfPlaying();
    Frames(150);
    Press("daily-close");
    Frames(60);
    const auto tap = [this](Vec2 place)
    {
        for (const auto what : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
            TheApplication.Queue({.What = what, .Position = place});
        Frames(10);
    };
    for (const auto& [button, sheet, close] :
         {std::tuple{"play", "play-sheet", "play-close"}, {"guide", "howto-sheet", "howto-close"}})
    {
        SCOPED_TRACE(button);
        const Vec2 place = Screen.ToPixels(Screen.Root().Find(button)->WorldRect().Center());
        tap(place);
        tap(place);
        Frames(60);
        EXPECT_TRUE(Screen.Root().Find(sheet)->IsShown());
        EXPECT_FALSE(ServiceLocator::Get<SceneFlow>().IsLoading());
        Press(close);
        Frames(60);
        EXPECT_FALSE(Screen.Root().Find(sheet)->IsShown());
    }
}

// Who taps as soon as the button can be seen races, too, and no later race is another one for it.
TEST_F(BootTest, StartsARaceThatIsTappedWhileTheCurtainStillOpens)
{
    auto& player = PlayerProgress::S();
    player.TutorialDone = player.CampDone = player.CampV2Seen = true;
    Core::Meta::StoryGates::MarkIntroSeen(player, 0);
    auto& flow = ServiceLocator::Get<SceneFlow>();
    ASSERT_TRUE(RunUntil([&] { return IsIn("MainMenu") && !flow.IsLoading(); }));
    GameSession& session = GameSession::Current();
    session.SelectedLevel = {0, 1, false};
    session.ReturnToMapRequested = true;
    const auto loads = flow.Loads();
    flow.LoadAsync(GameScene::MainMenu).Forget();
    ASSERT_TRUE(RunUntil([&] { return !session.ReturnToMapRequested; }));
    const auto* const start = Screen.Root().Find("smap-start");
    ASSERT_TRUE(RunUntil(
        [&]
        {
            const auto* const met = Screen.Pick(start->WorldRect().Center());
            return met && start->Contains(met);
        }));
    ASSERT_TRUE(flow.IsLoading());
    Press(start);
    EXPECT_TRUE(RunUntil([] { return IsIn("Race"); }));
    EXPECT_EQ(flow.Loads(), loads + 2);
}

// Not behind the curtain, nor below the map on which a race ends. A build that is too old can't wait for that.
TEST_F(BootTest, TellsWhatIsNewOnceHomeIsSeen)
{
    auto& player = PlayerProgress::S();
    player.TutorialDone = player.CampDone = player.CampV2Seen = true;
    Core::Meta::StoryGates::MarkIntroSeen(player, 0);
    const auto ops = std::make_shared<Tests::FakeOps>();
    ServiceLocator::Register<Backend::IOpsService>(ops);
    auto& flow = ServiceLocator::Get<SceneFlow>();
    ASSERT_TRUE(RunUntil([&] { return IsIn("MainMenu") && !flow.IsLoading(); }));
    player.HomeRevealed = false;
    GameSession::Current().SelectedLevel = {0, 1, false};
    GameSession::Current().ReturnToMapRequested = true;
    flow.LoadAsync(GameScene::MainMenu).Forget();
    ASSERT_TRUE(RunUntil([&] { return !flow.IsLoading(); }));
    Frames(60);

    const auto isAsked = [this]
    { return Screen.Root().Find("update-sheet")->Contains(Screen.Pick(Screen.Root().WorldRect().Center())); };
    Backend::OpsPlatform::Current = "android";
    ops->Known.emplace().MinBuildAndroid = "99990101.0000";
    ops->Changed()();
    Frames(30);
    EXPECT_TRUE(isAsked());
    ops->Known.emplace();
    ops->Changed()();
    Backend::OpsPlatform::Current.clear();
    Frames(30);
    EXPECT_FALSE(isAsked());

    EXPECT_FALSE(player.HomeRevealed);
    Press("smap-back");
    Frames(3);
    EXPECT_TRUE(player.HomeRevealed);
}

// Whoever comes home is led on from where they stand: into the camp, to a warm-up, or to what is new.
TEST_F(BootTest, LeadsEveryoneToTheirNextLesson)
{
    constexpr std::int64_t Day = 86'400;
    ASSERT_TRUE(RunUntil([] { return IsIn("MainMenu"); }));
    GameSession& session = GameSession::Current();
    Core::Meta::MetaState& player = SaveService::State();
    const auto goHome = [this]
    {
        ServiceLocator::Get<SceneFlow>().LoadAsync(GameScene::MainMenu).Forget();
        EXPECT_TRUE(RunUntil([] { return Scenes::Current().Name == "MainMenu"; }));
        RunUntil([] { return !ServiceLocator::Get<SceneFlow>().IsLoading(); });
        Frames(2);
    };
    const auto isRacing = [] { return IsIn("Race") && !ServiceLocator::Get<SceneFlow>().IsLoading(); };
    const auto lesson = [&session] { return std::get_if<CampRequest>(&session.Next); };

    Press("play");
    ASSERT_TRUE(RunUntil(isRacing));
    EXPECT_TRUE(lesson() && lesson()->Step == Core::Meta::CampStep::Intro);

    player.CampStep = 4;
    goHome();
    Press("play");
    ASSERT_TRUE(RunUntil(isRacing));
    EXPECT_TRUE(lesson() && lesson()->Step == Core::Meta::CampStep{4});

    player.CampDone = player.TutorialDone = true;
    player.RacesPlayed = 3;
    player.InstallUnix = Dates::NowMs() / 1000 - Day - 60;
    player.Nick = "Deniz";
    player.CampV2Seen = true;
    Core::Meta::StoryGates::MarkIntroSeen(player, 0);
    goHome();
    Frames(150);
    Press("daily-close"); // first comes what there is today
    Frames(30);
    Press("adventure-card");
    Frames(60);
    Press("smap-start");
    ASSERT_TRUE(RunUntil(isRacing));
    EXPECT_TRUE(lesson() && lesson()->IsWarmup);
    session.AfterWarmup = true;
    const auto loads = ServiceLocator::Get<SceneFlow>().Loads();
    goHome();
    ASSERT_TRUE(RunUntil([&] { return ServiceLocator::Get<SceneFlow>().Loads() == loads + 2 && isRacing(); }));
    EXPECT_FALSE(lesson()) << "the race that it was for";

    player.CampV2Seen = false;
    session.HasOfferedCamp = false;
    const auto call = std::make_shared<Core::Social::RaceInvite>();
    call->FromId = "friend";
    call->RoomCode = "ABCD";
    call->SentUnix = InviteController::Now();
    InviteController::Inbox().Receive(call, InviteController::Now());
    goHome();
    Frames(150);
    EXPECT_TRUE(IsIn("MainMenu")) << "a friend is waiting";
    EXPECT_THAT(Events->All, testing::Contains(testing::HasSubstr(
                                 R"("e":"camp_reintro_wait","invite":true,"online":false,"cloud":false)")));
    InviteController::Inbox().Decline();
    session.HasOfferedCamp = false;
    goHome();
    ASSERT_TRUE(RunUntil([&] { return ServiceLocator::Get<SceneFlow>().Loads() == loads + 5 && isRacing(); }));
    EXPECT_TRUE(lesson() && lesson()->In == CampRequest::Order::Reintro && player.CampV2Seen);
}

TEST_F(BootTest, TellsThePlayerWhatIsWrongAndLeadsOn)
{
    const auto isTold = [this](std::string_view title)
    {
        const auto* const shown = Screen.Root().Find("trouble-title");
        return shown->IsShown() && dynamic_cast<const Ui::TextElement&>(*shown).Text() == title;
    };
    bool isBroken = true;
    Scenes::Define("MainMenu",
                   [&](Scene&)
                   {
                       if (isBroken)
                           throw Error("no meadow");
                   });
    EXPECT_TRUE(RunUntil([this] { return !Warnings.empty() && Warnings.back().starts_with("Acilis tamamlanamadi"); }));
    EXPECT_THAT(Warnings.back(), testing::HasSubstr("no meadow"));
    ASSERT_TRUE(RunUntil([&] { return isTold("MENÜ AÇILAMADI"); }));
    isBroken = false;
    Press(Screen.Root().FindClass("trouble__way"));
    ASSERT_TRUE(RunUntil([] { return IsIn("MainMenu"); }));

    Device::KeepFilesIn(Folder.Path / "of another run");
    SaveService::WipeLocal();
    Files::Replace(SaveService::FilePath(), "half a sa");
    SaveService::Load();
    ASSERT_TRUE(RunUntil([&] { return isTold("KAYDIN BOZULMUŞ"); }));
    Press(Screen.Root().FindClass("trouble__way"));
    Frames(60);
    EXPECT_FALSE(isTold("KAYDIN BOZULMUŞ")) << "once is enough";
}

TEST_F(BootTest, TellsHowLongItTook)
{
    ASSERT_TRUE(RunUntil([] { return !Overlay().Covering(); }));
    const auto timing = std::ranges::find(Events->Names, "boot_timing") - Events->Names.begin();
    const Json::Document line(Events->All.at(static_cast<std::size_t>(timing)));
    std::int64_t before = 0;
    for (const char* moment : {"boot_ms", "services_ms", "card_ms", "menu_ms", "reveal_ms"})
    {
        const auto ms = line.Root().Find(moment).AsInteger();
        ASSERT_TRUE(ms) << moment;
        EXPECT_GE(*ms, before) << moment;
        before = *ms;
    }
    EXPECT_LT(before, 1000) << "from the start to the menu";
}
}
}
