#include <filesystem>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "OnlineTest.h"
#include "Services/Backend/GameServerSession.h"

namespace Tornik::Services::Backend
{
namespace
{
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr const char* SignIns = "/v2/account/authenticate/device";
constexpr const char* Renewals = "/v2/account/session/refresh";

class SessionTest : public Tests::OnlineTest
{
protected:
    SessionTest() { StartGame(); }
    ~SessionTest() override { Dates::SetClockOff(0); }

    void StartGame()
    {
        Session = std::make_shared<GameServerSession>(Server.Settings());
        _subscriptions.clear();
        _subscriptions.push_back(Session->AccountChanged().Subscribe([this] { Heard += "changed "; }));
        _subscriptions.push_back(Session->SignedIn().Subscribe([this] { Heard += "in "; }));
        _subscriptions.push_back(Session->Refused().Subscribe([this](const std::string& id, const std::string& why)
                                                              { Heard += "refused:" + id + ":" + why + " "; }));
    }
    CallReply Call(const std::string& id, bool isQuiet = false)
    {
        return Wait(Session->Call(id, "{\"a\":1}", isQuiet));
    }
    std::string AccountFile() const { return Folder.File(GameServerSession::FileName); }

    std::shared_ptr<GameServerSession> Session;
    std::string Heard;

private:
    std::vector<Subscription> _subscriptions;
};

TEST_F(SessionTest, ADeviceStaysTheSamePlayer)
{
    Server.TokenSeconds = 7200;
    std::vector<std::string> said;
    const Subscription log = Log::Listen([&](Log::Level, const std::string& line) { said.push_back(line); });
    const auto first = Session->Call("echo", "{\"a\":1}"); // both at once, and one sign-in
    EXPECT_EQ(Call("echo").Payload, "{\"said\":true}");
    EXPECT_EQ(Wait(first).Status, 200);
    const std::string user = Session->UserId();
    EXPECT_EQ(Calls, std::vector<std::string>(2, user + " echo {\"a\":1}"));
    EXPECT_EQ(Server.Count(SignIns), 1);
    EXPECT_EQ(Heard, "in ");

    StartGame();
    EXPECT_EQ(Session->UserId(), user) << "before anything is asked";
    EXPECT_TRUE(Call("echo").Ok());
    EXPECT_EQ(Server.Count(SignIns), 1);
    EXPECT_EQ(Heard, "in ") << "a session from the last run says nothing";

    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(AccountFile()).permissions(), perms::owner_read | perms::owner_write);
    const auto account = Core::Meta::MiniJson::ParseObject(Files::ReadText(AccountFile()));
    EXPECT_EQ(account.Members().size(), 3u);
    Server.EndSessions();
    Call("nothing");
    for (const auto& secret : account.Members())
        EXPECT_THAT(said, Not(Contains(HasSubstr(*secret.Content.AsText())))) << secret.Key << " was logged";
}

TEST_F(SessionTest, RenewsInTimeAndSignsInWhereThatIsNoUse)
{
    struct Case
    {
        std::int64_t Left; // seconds, of the session as the game starts
        std::int64_t RenewalLeft;
        std::function<void()> Meanwhile;
        bool IsSignedIn;
        int Renewals;
        int SignIns;
    };
    const Case cases[] = {
        {180, 1000, {}, true, 0, 0},
        {180, 30, {}, true, 0, 1},
        {30, 1000, {}, true, 1, 0},
        {30, 30, {}, true, 0, 1},
        {30, 1000, [this] { Server.EndRenewals(); }, true, 1, 1},
        {30, 1000, [this] { Server.Fault = [](auto&) {
                                return Tests::TestBackend::Answer{500, "{}"};
                            }; }, false, 1, 0},
    };
    for (const Case& c : cases)
    {
        Server.TokenSeconds = c.Left;
        Server.RenewalSeconds = c.RenewalLeft;
        Session->StartOver();
        ASSERT_TRUE(Wait(Session->EnsureSignedIn()));
        const std::string user = Session->UserId();
        StartGame();
        Server.TokenSeconds = Server.RenewalSeconds = 7200;
        Server.Asked.clear();
        if (c.Meanwhile)
            c.Meanwhile();
        EXPECT_EQ(Wait(Session->EnsureSignedIn()), c.IsSignedIn) << c.Left << " " << c.RenewalLeft;
        EXPECT_EQ(Server.Count(Renewals), c.Renewals) << c.Left << " " << c.RenewalLeft;
        EXPECT_EQ(Server.Count(SignIns), c.SignIns) << c.Left << " " << c.RenewalLeft;
        EXPECT_EQ(Session->UserId(), user);
        Server.Fault = {};
    }
}

TEST_F(SessionTest, NobodyNoticesThatATokenLivesAMinute)
{
    for (int seconds = 0; seconds < 600; seconds += 9)
    {
        Dates::SetClockOff(seconds * 1000);
        EXPECT_TRUE(Call("echo").Ok());
        Wait(Session->WriteStorage("save", "main", "{}", 1, 1, ""));
        const auto saved = Wait(Session->ReadStorage("save", "main"));
        EXPECT_TRUE(saved && saved->Value == "{}");
    }
    EXPECT_EQ(Server.Count(SignIns), 1);
    EXPECT_LE(Server.Count(Renewals), 20);
    EXPECT_THAT(Warnings, IsEmpty()) << "a token was refused";
    EXPECT_EQ(Heard, "in ");
}

TEST_F(SessionTest, WhoseAccountIsGoneIsANewPlayerAtOnce)
{
    ASSERT_TRUE(Call("echo").Ok());
    const std::string user = Session->UserId();
    Server.DeleteAccounts();
    Dates::SetClockOff(40'000);
    Calls.clear();
    EXPECT_EQ(Call("echo").Status, 0);
    EXPECT_THAT(Calls, IsEmpty()) << "what one player said was sent for another";
    EXPECT_EQ(Heard, "in changed in ");
    EXPECT_NE(Session->UserId(), user);
    EXPECT_TRUE(Call("echo").Ok());
}

TEST_F(SessionTest, ToldWhatBecameOfACall)
{
    using Answer = Tests::TestBackend::Answer;
    struct Case
    {
        std::optional<Answer> Given; // none: as the function says
        std::int32_t Status;
        std::string Error;
    };
    Answers["no"] = "!maintenance";
    const Case cases[] = {
        {std::nullopt, 400, "maintenance"},
        {Answer{404, R"({"code":5,"message":"RPC function not found"})"}, 404, "RPC function not found"},
        {Answer{429, R"({"error":"slow down"})"}, 429, "HTTP 429"},
        {Answer{500, "<html>"}, 500, "HTTP 500"},
        {Answer{200, "<html>"}, 0, ""},
        {Answer{200, "[]"}, 0, ""},
        {Answer{200, R"({"payload":"{}"})", true}, 0, ""},
    };
    ASSERT_TRUE(Wait(Session->EnsureSignedIn()));
    for (const Case& c : cases)
        for (const bool isQuiet : {false, true})
        {
            Heard.clear();
            Warnings.clear();
            Server.Fault = [&](auto&) { return c.Given; };
            const CallReply reply = Call("no", isQuiet);
            EXPECT_EQ(reply.Status, c.Status) << c.Error;
            EXPECT_EQ(reply.Error, c.Error);
            EXPECT_EQ(Heard, c.Status ? "refused:no:" + c.Error + " " : "");
            EXPECT_EQ(Warnings.size(), isQuiet ? 0u : 1u);
        }
}

TEST_F(SessionTest, ASessionThatTheBackendEndsIsReplacedForTheSamePlayerOnly)
{
    ASSERT_TRUE(Call("echo").Ok());
    const std::string user = Session->UserId();
    Server.EndSessions();
    EXPECT_TRUE(Call("echo").Ok());
    Server.EndSessions();
    Wait(Session->WriteStorage("save", "main", "{}", 1, 1, ""));
    EXPECT_EQ(Session->UserId(), user);
    EXPECT_THAT(Warnings, testing::Each(HasSubstr("oturum sunucuda gecersiz")));
    EXPECT_EQ(Warnings.size(), 2u);

    // What one player wanted is neither said nor done for another.
    std::vector<std::string> befriended;
    Server.Befriend = [&](auto, const std::string& who, const std::string&) { befriended.push_back(who); };
    Calls.clear();
    Heard.clear();
    for (const bool isRestarted : {false, true})
    {
        Server.EndSessions();
        Server.DeleteAccounts();
        if (isRestarted)
            StartGame();
        const auto befriend = Session->AddFriend("ada");
        EXPECT_EQ(Call("echo").Status, 0);
        EXPECT_TRUE(Until([&] { return befriend.IsDone(); }) && befriend.HasFailed());
        EXPECT_NE(Session->UserId(), user);
    }
    EXPECT_THAT(Calls, IsEmpty());
    EXPECT_THAT(befriended, IsEmpty());
    EXPECT_EQ(Heard, "changed in changed in ");
    EXPECT_TRUE(Call("echo").Ok());

    Server.Fault = [](const auto& request) {
        return request.Path.starts_with("/v2/rpc/") ? std::optional(Tests::TestBackend::Answer{401, "{}"})
                                                    : std::nullopt;
    };
    Heard.clear();
    Server.Asked.clear();
    EXPECT_EQ(Call("echo").Status, 401);
    EXPECT_EQ(Server.Count("/v2/rpc/echo"), 2);
    EXPECT_EQ(Heard, "in refused:echo:HTTP 401 ");
    EXPECT_NE(Session->UserId(), "") << "who the player is doesn't hang on a token";
}

TEST_F(SessionTest, StartsOverWithoutTheOldPlayersAnswers)
{
    ASSERT_TRUE(Call("echo").Ok());
    const std::string user = Session->UserId();
    const std::string account = Files::ReadText(AccountFile());
    Server.EndSessions();
    Server.Hold(true);
    const auto late = Session->Call("echo", "{}");
    ASSERT_TRUE(Until([&] { return Server.Count("/v2/rpc/echo") == 2; }));
    Server.Hold(false);
    ASSERT_TRUE(Until([&] { return Server.Count(SignIns) == 2; }));
    Heard.clear();
    Session->StartOver();
    EXPECT_EQ(Heard, "changed ");
    EXPECT_EQ(Wait(late).Status, 0);
    EXPECT_EQ(Session->UserId(), "") << "the old player's answer came late";
    EXPECT_TRUE(Call("echo").Ok());
    EXPECT_NE(Session->UserId(), user);
    EXPECT_EQ(Heard, "changed in ");
}

TEST_F(SessionTest, ADamagedOrLostAccountFileMakesThePlayerNobodyElse)
{
    ASSERT_TRUE(Call("echo").Ok());
    const std::string user = Session->UserId();
    const std::string account = Files::ReadText(AccountFile());
    const std::string damaged = account.substr(0, 80);
    Files::Replace(AccountFile(), damaged);
    StartGame();
    EXPECT_THAT(Warnings, testing::ElementsAre(testing::EndsWith("okunamadi: damaged"))) << "a secret in the log";
    EXPECT_TRUE(Call("echo").Ok());
    EXPECT_EQ(Session->UserId(), user);
    EXPECT_EQ(Files::ReadText(AccountFile() + ".bad"), damaged);
    Wait(Session->WriteStorage("save", "main", "{}", 1, 1, ""));
    Files::Delete(AccountFile());
    StartGame();
    bool isBusy = true; // for one request
    Server.Fault = [&isBusy](const auto&) {
        return std::exchange(isBusy, false) ? std::optional(Tests::TestBackend::Answer{503, "{}"}) : std::nullopt;
    };
    EXPECT_THROW(Wait(Session->ReadStorage("save", "main")), Error) << "it asked for what nobody has";
    EXPECT_TRUE(Wait(Session->ReadStorage("save", "main"))) << "nobody was signed in yet";
    EXPECT_EQ(Session->UserId(), user);

    using std::filesystem::perms;
    const std::string copy = AccountFile() + ".last";
    EXPECT_EQ(std::filesystem::status(copy).permissions(), perms::owner_read | perms::owner_write);
    for (const std::string& file : {AccountFile(), copy})
        Files::Replace(file, "damaged again");
    StartGame();
    EXPECT_EQ(Files::ReadText(AccountFile() + ".bad"), damaged) << "the first account is lost for good";
    EXPECT_TRUE(Call("echo").Ok());
    EXPECT_NE(Session->UserId(), user);
    Session->StartOver();
    for (const Files::Entry& file : Files::List(Folder.Path))
        EXPECT_EQ(file.Path.find(".bad"), std::string::npos) << "the deleted account could come back";
}

TEST_F(SessionTest, ADamagedAccountFileBringsNobodyBackWhoWasHereBefore)
{
    Server.TokenSeconds = 7200; // nothing is written while it holds
    ASSERT_TRUE(Call("echo").Ok());
    const std::string user = Session->UserId();
    const std::string account = Files::ReadText(AccountFile());
    Session->StartOver();
    ASSERT_TRUE(Call("echo").Ok());
    Files::Replace(AccountFile(), account); // carried here from another device
    StartGame();
    ASSERT_TRUE(Call("echo").Ok());
    Files::Replace(AccountFile(), "damaged");
    StartGame();
    EXPECT_TRUE(Call("echo").Ok());
    EXPECT_EQ(Session->UserId(), user);
}

TEST_F(SessionTest, AnAccountThatCantBeReadJustNowIsThereAtTheNextStart)
{
    ASSERT_TRUE(Call("echo").Ok());
    const std::string user = Session->UserId();
    const std::string away = AccountFile() + "-away";
    Files::Move(AccountFile(), away);
    Files::CreateFolder(AccountFile()); // can't be read
    StartGame();
    EXPECT_FALSE(Call("echo").Ok());
    std::filesystem::remove(AccountFile());
    Files::Move(away, AccountFile());
    EXPECT_FALSE(Call("echo").Ok());
    StartGame();
    EXPECT_TRUE(Call("echo").Ok());
    EXPECT_EQ(Session->UserId(), user);
}

TEST_F(SessionTest, AnAccountThatADiskDidntTakeIsWrittenOnceItDoes)
{
    Server.TokenSeconds = 7200; // nothing else is written while it holds
    const std::string obstacle = AccountFile() + ".tmp";
    Files::Delete(AccountFile());
    Files::Delete(AccountFile() + ".last"); // its copy
    Files::CreateFolder(obstacle);
    StartGame();
    EXPECT_TRUE(Call("echo").Ok());
    const std::string user = Session->UserId();
    std::filesystem::remove(obstacle);
    EXPECT_TRUE(Call("echo").Ok());
    StartGame();
    EXPECT_TRUE(Call("echo").Ok());
    EXPECT_EQ(Session->UserId(), user);
}

TEST_F(SessionTest, ASlipInTheSettingsShowsNoKey)
{
    Files::Replace(Folder.File("platform.json"), R"({"host":"example.com","port":443,"serverKey":"hidden})");
    EXPECT_FALSE(PlatformSettings::Load().Configured());
    EXPECT_THAT(Warnings, testing::ElementsAre(testing::AllOf(HasSubstr("column"), Not(HasSubstr("hidden")))));
}

TEST_F(SessionTest, AWrongClockCostsNothing)
{
    for (const std::int64_t hours : {-26, -1, 1, 26})
    {
        Session->StartOver();
        Dates::SetClockOff(hours * 3'600'000);
        Server.ClockOffMs = -hours * 3'600'000;
        Server.TokenSeconds = 3600;
        Server.Asked.clear();
        for (int i = 0; i < 3; ++i)
            EXPECT_TRUE(Call("echo").Ok()) << hours;
        EXPECT_EQ(Server.Asked.size(), 4u) << hours;
    }
}
}
}
