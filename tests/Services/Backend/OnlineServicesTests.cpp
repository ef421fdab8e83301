#include "Base/Dates.h"
#include "Base/Files.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Scene.h"
#include "OnlineTest.h"
#include "Services/Ads/IAdsService.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/IAccountService.h"
#include "Services/Backend/ICloudSaveStore.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/IEliteService.h"
#include "Services/Backend/IOpsService.h"
#include "Services/Backend/ITelemetryTransport.h"
#include "Services/Backend/IWalletService.h"
#include "Services/Backend/PlatformProbe.h"
#include "Services/Backend/PlatformServices.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/Backend/SocialServices.h"
#include "Services/LiveConfigService.h"
#include "Services/NewsService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services::Backend
{
namespace
{
class OnlineServices : public Tests::OnlineTest
{
protected:
    OnlineServices()
    {
        ServiceLocator::Register(std::make_shared<SceneFlow>());
        Answers["ops_get"] = R"({"now":1000,"cfg":0})";
    }
    ~OnlineServices() override { ServiceLocator::Clear(); }

    void StartOnline()
    {
        PlatformServices::Register(Server.Settings());
        EXPECT_TRUE(Until([] { return Get<IAccountService>().SignedIn(); }));
    }
    template <typename T>
    static T& Get()
    {
        return ServiceLocator::Get<T>();
    }
    [[nodiscard]] int Count(const std::string& call) const
    {
        return static_cast<int>(std::ranges::count_if(Calls, [&](const std::string& made)
                                                      { return made.find(" " + call + " ") != std::string::npos; }));
    }
};

TEST_F(OnlineServices, SignInAtTheStartAndOnComingBack)
{
    Files::Replace(Folder.File("account.json"), "{}");
    PlatformServices::Register(Server.Settings());
    auto& account = Get<IAccountService>();
    int changes = 0;
    const auto listening = account.Changed().Subscribe([&] { ++changes; });
    EXPECT_FALSE(account.SignedIn());
    EXPECT_EQ(account.Id(), "");
    ASSERT_TRUE(Until([&] { return account.SignedIn(); }));
    EXPECT_EQ(SaveService::State().AccountId, account.Id());
    EXPECT_EQ(account.FriendCode().size(), 6u);
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(Files::Exists(Folder.File("account.json")));
    ASSERT_TRUE(Until([&] { return Count("ops_get") == 1 && Count("wallet_get") > 0 && Count("ref_get") > 0; }));

    Calls.clear();
    AppLifecycle::PauseChanged()(true);
    AppLifecycle::PauseChanged()(false);
    ASSERT_TRUE(Until([&] { return Count("ops_get") == 1 && Count("wallet_get") > 0; }));
    EXPECT_EQ(changes, 1);

    Get<PlatformSession>().StartOver();
    ASSERT_TRUE(Until([&] { return changes == 2; }));
    EXPECT_EQ(SaveService::State().AccountId, Get<PlatformSession>().UserId());
}

TEST_F(OnlineServices, StayAwayWithoutABackend)
{
    Backend::SocialServices::RegisterLocal();
    auto& account = Get<IAccountService>();
    const std::string id = account.Id();
    EXPECT_EQ(id.size(), 32u);
    account.SignIn();
    EXPECT_EQ(account.Id(), id);
    EXPECT_EQ(SaveService::State().AccountId, id);
    EXPECT_EQ(ServiceLocator::TryGet<PlatformSession>(), nullptr);
    EXPECT_EQ(ServiceLocator::TryGet<IOpsService>(), nullptr);
    std::optional<std::int32_t> group;
    Get<ICupService>().Join(1, 1, [&](std::int32_t given) { group = given; });
    EXPECT_EQ(group, -1);
}

TEST_F(OnlineServices, KnowWhenTheBackendWantsQuietOrAnotherBuild)
{
    Answers["ops_get"] = R"({"now":1000,"cfg":3})";
    Answers["config_get"] = R"({"json":{"sprint":2},"version":3})";
    StartOnline();
    auto& ops = Get<IOpsService>();
    ASSERT_TRUE(Until([&] { return LiveConfigService::StoredVersion() == 3; }));
    ASSERT_TRUE(ops.State());
    EXPECT_NEAR(static_cast<double>(ops.ServerNow()), 1000, 5000) << "the backend's clock is the one that counts";

    Calls.clear();
    for (int i = 0; i < 3; ++i)
        ops.Refresh();
    ASSERT_TRUE(Until([&] { return Count("ops_get") == 2; }));
    ops.RefreshIfStale();
    Answers["clan_get"] = "!maintenance";
    (void)Wait(Get<PlatformSession>().Call("clan_get", "{}"));
    ASSERT_TRUE(Until([&] { return Count("ops_get") == 3; }));
    Answers["ops_get"] = "!maintenance"; // which must not ask itself again and again
    ops.Refresh();
    ASSERT_TRUE(Until([&] { return Count("ops_get") == 4; }));
    (void)Wait(Get<PlatformSession>().Call("echo", "{}"));
    EXPECT_EQ(Count("ops_get"), 4);
    EXPECT_EQ(Count("config_get"), 0);
}

// Nobody asks again by themselves.
TEST_F(OnlineServices, FetchNewSettingsAfterTheRaceInWhichTheyHearOfThem)
{
    Answers["ops_get"] = R"({"now":1000,"cfg":4})";
    Answers["config_get"] = R"({"json":{"sprint":2},"version":4})";
    for (const char* const scene : {"Race", "Results"})
        Scenes::Define(scene, [](Scene&) {});
    Get<SceneFlow>().LoadAsync(GameScene::Race).Forget();
    StartOnline();
    ASSERT_TRUE(Until([] { return Get<IOpsService>().State().has_value(); }));
    (void)Wait(Get<PlatformSession>().Call("echo", "{}")); // asked later
    EXPECT_EQ(Count("config_get"), 0);
    Get<SceneFlow>().LoadAsync(GameScene::Results).Forget();
    EXPECT_TRUE(Until([] { return LiveConfigService::StoredVersion() == 4; }));
}

// Phones are set ahead for other games, and stay there.
TEST_F(OnlineServices, AClockThatIsWrongAtEveryStartCostsNoSeason)
{
    const std::int64_t now = Dates::NowMs();
    Answers["ops_get"] = R"({"cfg":0,"now":)" + std::to_string(now) + "}";
    const Core::Meta::MetaState& state = SaveService::State();
    const std::int32_t today = Core::Meta::DayIndex::FromUtc(now);
    MetaProgress::SyncLiveOps();
    SaveService::State().SeasonPoints = 500;
    for (const std::int64_t days : {0, 40, 40, 0, -40, -40, 0})
    {
        SCOPED_TRACE(days);
        const bool isNew = std::abs(state.ClockOffMs) < Dates::DayMs && days != 0;
        ServiceLocator::Clear();
        ServiceLocator::Register(std::make_shared<SceneFlow>());
        Dates::SetClockOff(days * Dates::DayMs);
        MetaProgress::SyncLiveOps(); // the menu doesn't wait for an answer
        EXPECT_EQ(MetaProgress::Today() == today, !isNew);
        StartOnline();
        Get<IOpsService>().RefreshIfStale(); // as the menu does
        ASSERT_TRUE(Until([] { return Get<IOpsService>().State().has_value(); }));
        MetaProgress::SyncLiveOps();
        EXPECT_EQ(MetaProgress::Today(), today);
        EXPECT_EQ(state.SeasonPoints, 500);
        EXPECT_FALSE(MetaProgress::HasPassRecap()) << "of a season that isn't over";
    }
    Dates::SetClockOff(0);
}

TEST_F(OnlineServices, TellABoardThatNobodyKnowsFromOneThatCantBeRead)
{
    StartOnline();
    auto& cups = Get<ICupService>();
    auto& elite = Get<IEliteService>();
    struct Case
    {
        const char* Answer;
        int Rows; // -1: it can't be had
    };
    const Case cases[] = {{"!no group", 0},
                          {R"({"entries":[]})", 0},
                          {R"({"entries":[{"id":"a","n":"Ada","e":1,"t":900,"r":2500}]})", 1},
                          {R"({"entr)", -1},
                          {"{}", -1}};
    for (const Case& c : cases)
    {
        Answers["cup_board"] = Answers["elite_top"] = c.Answer;
        std::optional<int> board;
        std::optional<int> top;
        cups.Board(1, 2, 3, [&](const ICupService::Rows& rows) { board = rows ? static_cast<int>(rows->size()) : -1; });
        elite.Top(5, [&](const IEliteService::List& rows) { top = rows ? static_cast<int>(rows->size()) : -1; });
        ASSERT_TRUE(Until([&] { return board && top; }));
        EXPECT_EQ(board, c.Rows) << c.Answer;
        EXPECT_EQ(top, c.Rows) << c.Answer;
    }
    std::optional<std::int32_t> group;
    const auto join = [&](const char* answer)
    {
        Answers["cup_join"] = answer;
        group.reset();
        cups.Join(1, 2, [&](std::int32_t given) { group = given; });
        EXPECT_TRUE(Until([&] { return group.has_value(); }));
        return *group;
    };
    EXPECT_EQ(join(R"({"group":4.7})"), 4);
    EXPECT_EQ(join("[]"), -1);

    Calls.clear();
    int answered = 0;
    for (const std::int32_t ticks : {599, 600, 60'000, 60'001})
        cups.Submit(1, 2, 3, "Ada", 4, ticks, [&](bool) { ++answered; });
    elite.Publish(5, "Ada", 3, 2400, {});
    elite.Remove(5, {});
    ASSERT_TRUE(Until([&] { return answered == 4 && Count("elite_publish") + Count("elite_remove") == 2; }));
    EXPECT_EQ(Count("cup_submit"), 2);
    std::string sent;
    for (const std::string& call : Calls)
        sent += call.substr(call.find(' ') + 1) + "\n";
    EXPECT_THAT(sent, testing::HasSubstr(R"(cup_submit {"week":1,"league":2,"group":3,"element":4,"ticks":600})"));
    EXPECT_THAT(sent, testing::HasSubstr(R"(elite_publish {"window":5,"element":3,"rating":2400})"));
    EXPECT_THAT(sent, testing::HasSubstr(R"(elite_remove {"window":5})"));
}

TEST_F(OnlineServices, TakeWhatTheDeviceNotedAboutItself)
{
    StartOnline();
    Answers["perf_upload"] = "{}";
    auto& telemetry = Get<ITelemetryTransport>();
    EXPECT_EQ(Wait(telemetry.Upload(TelemetryKind::Perf, "")), 200);
    EXPECT_EQ(Wait(telemetry.Upload(TelemetryKind::Diag, "[1]")), 404);
    EXPECT_THAT(Calls, testing::Contains(testing::EndsWith(" perf_upload {\"rows\":{}}")));
    EXPECT_THAT(Calls, testing::Contains(testing::EndsWith(" diag_upload {\"rows\":[1]}")));
}

TEST_F(OnlineServices, NewsAreThereAtOnceAndNeverTooOften)
{
    using Core::Meta::MiniJson::Body;
    const std::int64_t now = Dates::NowMs();
    const std::string ending = Body().Add("id", "ending").Add("start", 1).Add("end", now + 30'000);
    const std::string coming = Body().Add("id", "coming").Add("start", now + 30'000).Add("end", now + 900'000'000);
    Answers["news_list"] = Body().Add("at", now).AddRaw("items", "[" + ending + "," + coming + "]");
    StartOnline();
    auto& news = Get<NewsService>();
    EXPECT_EQ(Count("news_list"), 0) << "before the build is known";
    news.SetBuild("20261223.1200");
    news.SetBuild("20261223.1200");
    ASSERT_TRUE(Until([&] { return news.Active().size() == 1; }));
    EXPECT_EQ(news.Active()[0].Id, "ending");
    news.RetryClosed();
    EXPECT_EQ(NewsService(ServiceLocator::TryGetShared<PlatformSession>()).Active().size(), 1u) << "from the file";

    // The first item ends: asked for once more, but not before a minute has passed.
    const double start = Clock::Frame().Real;
    ASSERT_TRUE(Until(
        [&]
        {
            Dates::SetClockOff(static_cast<std::int64_t>((Clock::Frame().Real - start) * 1000));
            return Count("news_list") == 2;
        }));
    EXPECT_NEAR(Clock::Frame().Real - start, 61, 1.5);
    Answers["news_list"] = "nonsense";
    news.SetBuild("another");
    ASSERT_TRUE(Until([&] { return Count("news_list") == 3; }));
    (void)Wait(Get<PlatformSession>().Call("echo", "{}"));
    EXPECT_EQ(news.Active().size(), 1u);
    Dates::SetClockOff(0);
}

TEST_F(OnlineServices, DeleteAnAccountOnlyWhenTheBackendHas)
{
    using Result = AccountDeletion::Result;
    if (!Device::HasNetwork())
        GTEST_SKIP() << "nothing is deleted without a network";
    StartOnline();
    const auto session = ServiceLocator::TryGetShared<PlatformSession>();
    const std::string user = session->UserId();
    const std::string account = Folder.File("platform-account.json");
    const std::string before = Files::ReadText(account);
    SaveService::State().Nick = "Ada";
    SaveService::Save();
    for (const char* refusal : {"!no", "{}", R"({"deleted":false})", R"({"deleted":null})", R"({"deleted":0})"})
    {
        Answers["account_delete"] = refusal;
        EXPECT_EQ(Wait(AccountDeletion::RunAsync()), Result::Failed) << refusal;
        EXPECT_EQ(SaveService::State().Nick, "Ada") << refusal;
        EXPECT_EQ(Files::ReadText(account), before) << refusal;
    }
    EXPECT_EQ(Wait(PlatformProbe::UserExists(session, user)), true);
    EXPECT_EQ(Wait(PlatformProbe::UserExists(session, "nobody")), false);
    EXPECT_EQ(Wait(PlatformProbe::UserExists(session, "")), std::nullopt);
    EXPECT_EQ(Wait(PlatformProbe::ObjectExists(session, "save", "main", user)), false);

    Answers["account_delete"] = R"({"deleted":true})";
    const auto deletion = AccountDeletion::RunAsync();
    EXPECT_EQ(Wait(AccountDeletion::RunAsync()), Result::Failed) << "one is enough";
    EXPECT_EQ(Wait(deletion), Result::Deleted);
    EXPECT_EQ(SaveService::State().Nick, "");
    ASSERT_TRUE(Until([&] { return !session->UserId().empty(); }));
    EXPECT_NE(session->UserId(), user);
    EXPECT_EQ(SaveService::State().AccountId, session->UserId());
}
}
}
