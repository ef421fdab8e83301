/*
 * Follows error reports, performance figures and the live log from the game's own calls to the
 * requests that a test backend receives, and checks what arrives, what is held back and what stays
 * queued. The fixture gives the backend an answer for each function id, and Start installs the
 * services and waits for the sign-in. Whatever has to hold from the outset, such as a privacy
 * setting or a fault, is therefore set before Start. Requests gather in Calls over a whole test,
 * so a test that cares only about later ones clears it first.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Base/Json.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Scene.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/IAccountService.h"
#include "Services/Backend/OnlineTest.h"
#include "Services/Backend/PlatformServices.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/Diag/FieldReports.h"
#include "Services/Diag/Outbox.h"
#include "Services/GameLog.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/PlayerSettings.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services::Diag
{
namespace
{
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

// The whole way of a report, to a backend that takes it.
class Reporting : public Tests::OnlineTest
{
protected:
    // Only answers and the services that Start relies on are set up here. Nothing is sent yet,
    // which leaves a test room to change settings or put a fault in the way.
    Reporting()
    {
        for (const char* const id : {"diag_upload", "perf_upload", "live_log"})
            Answers[id] = "{}";
        Answers["live_config"] = R"({"on":true})";
        Answers["perf_config"] = R"({"items":[]})";
        ServiceLocator::Register(std::make_shared<SceneFlow>());
        AppLifecycle::Install();
    }
    ~Reporting() override { ServiceLocator::Clear(); }

    // Returns only once the account is signed in, so that a test may ask for its user id, friend
    // code or access right afterwards.
    void Start()
    {
        FieldReports::Install();
        Backend::PlatformServices::Register(Server.Settings());
        Perf::PerformanceDirector::Install();
        FieldReports::SetBuild("20261224.0900");
        EXPECT_TRUE(Until([] { return ServiceLocator::Get<Backend::IAccountService>().SignedIn(); }));
    }
    // All that was sent to one function so far, and how often.
    std::pair<std::string, int> Sent(const std::string& id)
    {
        // The id is looked for with a space on either side, so that a longer name that merely
        // contains it isn't counted.
        std::string all;
        int count = 0;
        for (const std::string& call : Calls)
            if (call.find(" " + id + " ") != std::string::npos)
            {
                all += call + "\n";
                ++count;
            }
        return {all, count};
    }
    // Waits by the real time of the frame clock and not by a count of frames, so the span holds
    // whatever a frame takes.
    void Seconds(double seconds) // of the game
    {
        const double end = Clock::Frame().Real + seconds;
        EXPECT_TRUE(Until([&] { return Clock::Frame().Real >= end; }));
    }
    // Both changes come one after the other with no frame between them, so listeners have to cope
    // with a pause that is over at once.
    static void ComeBack()
    {
        AppLifecycle::PauseChanged()(true);
        AppLifecycle::PauseChanged()(false);
    }
};

TEST_F(Reporting, TellsWhatWentWrongButNeverWhosePlayerItWas)
{
    // The nick is set before Start and the rival's name is added after it; both have to be
    // replaced. The messages spell them "GIZEM" and "rakip", unlike the names as given, so the
    // replacement must not depend on case.
    PlayerProfile::SetNick("Gizem");
    Start();
    FieldReports::AddName("Rakip");
    FieldReports::Crumb("net Gizem odaya girdi");
    GameLog::Warn("rakip cikti");
    GameLog::Error("GIZEM'in kaydi yok: " + Device::HomeFolder() + "/oyun");
    Seconds(12);
    ComeBack();
    // Uploads run on their own, so each kind has to have arrived before its text is examined.
    // Otherwise the search for secrets below could pass on empty text.
    ASSERT_TRUE(Until([&] { return Sent("diag_upload").second > 0 && Sent("perf_upload").second > 0; }));
    ASSERT_TRUE(Until([&] { return Sent("live_log").first.find("basla") != std::string::npos; }));

    // The home folder turns into the same mark as a name: its path in front of "/oyun" is gone,
    // since it could hold the name of a user.
    EXPECT_THAT(Sent("diag_upload").first, AllOf(HasSubstr("Error: <ad>'in kaydi yok: <ad>/oyun"),
                                                 HasSubstr("W <ad> cikti"), HasSubstr("0.1.0 20261224.0900")));
    EXPECT_THAT(Sent("live_log").first, AllOf(HasSubstr("net <ad> odaya girdi"), HasSubstr(R"("fps")")));
    EXPECT_THAT(Sent("perf_upload").first, HasSubstr(R"("menu":{"n":)"));
    auto& session = ServiceLocator::Get<Backend::PlatformSession>();
    // The device id and the refresh token are read from the account file on disk, so the search is
    // for the values really in use.
    const std::string account = Files::ReadText(Folder.File("platform-account.json"));
    const Json::Document secrets(account);
    const std::string all = Sent("diag_upload").first + Sent("perf_upload").first + Sent("live_log").first;
    // The names lack their first letter, so that "Gizem" and "gizem" are both found. The spelling
    // in capitals is covered by the exact text expected above.
    for (const std::string& secret :
         {std::string("izem"), std::string("akip"), Wait(session.GetAccess()).Token, Device::UniqueId(),
          ServiceLocator::Get<Backend::IAccountService>().FriendCode(), *secrets.Root().Find("DeviceId").AsText(),
          *secrets.Root().Find("Refresh").AsText(), std::string("QuickLevels"), Folder.Path.string()})
        EXPECT_THAT(all, Not(HasSubstr(secret)));
    EXPECT_TRUE(Until([] { return Outbox::Reports().File.Lines().empty(); })) << "and it's told once";
}

TEST_F(Reporting, SendsNothingOfWhoDoesntShareIt)
{
    // Has to come before Start, or the services could already send something while they are being
    // installed.
    PrivacySettings::SetShareUsage(false);
    Start();
    GameLog::Error("trouble of somebody private");
    Seconds(12);
    ComeBack();
    ASSERT_TRUE(
        Until([&] { return Outbox::Reports().File.Lines().empty() && Outbox::Sessions().File.Lines().empty(); }));
    // An empty outbox alone doesn't prove that nothing was sent, so a late request gets three more
    // seconds to show up. Even the question whether anybody watches, live_config, must not be
    // asked.
    Seconds(3);
    for (const char* const id : {"diag_upload", "perf_upload", "live_log", "live_config"})
        EXPECT_EQ(Sent(id).second, 0) << id;

    // Logged while sharing is still off. Consent given a moment later must not reach back to it,
    // which the search for "private" below checks.
    GameLog::Error("private matters that still wait");
    PrivacySettings::SetShareUsage(true);
    ASSERT_TRUE(Until([&] { return Sent("live_log").second > 0; }));
    GameLog::Error("trouble that may be told");
    ComeBack();
    ASSERT_TRUE(Until([&] { return Sent("diag_upload").second > 0; }));
    EXPECT_THAT(Sent("live_log").first + Sent("diag_upload").first,
                AllOf(HasSubstr("may be told"), Not(HasSubstr("private"))));
    PrivacySettings::SetShareUsage(false);
    // What was under way when sharing ended may still arrive in these two seconds. Only then is
    // the count taken that must not grow any more.
    Seconds(2);
    const int before = Sent("live_log").second;
    GameLog::Warn("more of it");
    Seconds(3);
    EXPECT_EQ(Sent("live_log").second, before);
}

TEST_F(Reporting, KeepsWhatABackendInTroubleDoesntTake)
{
    // The lines are kept as the file gives them back, since that is the form in which the rest is
    // compared after a failed upload.
    const std::vector<std::string> lines = [&]
    {
        for (int i = 0; i < 11; ++i)
            Outbox::Reports().File.Add(100 + i, "{}", 1 << 20);
        return Outbox::Reports().File.Lines();
    }();
    std::vector<int> answers = {200, 503};
    std::size_t asked = 0;
    // Answers only for diag_upload and leaves other paths to the backend. It holds answers and
    // asked by reference, so each call of send below can give it a new script.
    Server.Fault = [&](const Tests::TestBackend::Request& request) -> std::optional<Tests::TestBackend::Answer>
    {
        if (request.Path != "/v2/rpc/diag_upload")
            return std::nullopt;
        // Requests beyond the end of the script succeed, so a script need only list the answers up
        // to the last one that matters.
        const int status = asked < answers.size() ? answers[asked] : 200;
        ++asked;
        return status == 200 ? std::nullopt : std::optional(Tests::TestBackend::Answer{status, "<html>no</html>"});
    };
    Backend::PlatformServices::Register(Server.Settings());
    // Runs one whole Send against a fresh script and returns the lines that are still queued. It
    // waits for the end of Send, so asked is final as well.
    const auto send = [&](std::vector<int> by)
    {
        answers = std::move(by);
        asked = 0;
        Wait(
            []() -> Task<bool>
            {
                co_await Outbox::Reports().Send();
                co_return true;
            }());
        return Outbox::Reports().File.Lines();
    };
    // Eleven lines go out in batches of five. The first batch is taken and removed, the second
    // meets the 503, and Send stops there: 11 - 5 = 6 lines stay, in their old order, and the
    // third batch isn't tried.
    EXPECT_EQ(send({200, 503}), std::vector(lines.begin() + 5, lines.end()));
    EXPECT_EQ(asked, 2u);
    EXPECT_THAT(Warnings, Contains("DiagUploader: gonderilemedi (503); 6 satir bekliyor"));
    // 429 is a passing trouble too, so the six lines stay.
    EXPECT_EQ(send({429}).size(), 6u);
    // 400 drops only the batch it answers. Of the six lines five are dropped, and the last one
    // still goes out in a second request.
    EXPECT_EQ(send({400, 200}).size(), 0u) << "what is refused for good isn't tried again";
    EXPECT_EQ(asked, 2u);
    // The line added last has the number 100 + 10 = 110, and that second request is the first to
    // carry it.
    EXPECT_THAT(Sent("diag_upload").first, HasSubstr(R"("r110_6":{})"));
    for (int i = 0; i < 11; ++i)
        Outbox::Reports().File.Add(100 + i, "{}", 1 << 20);
    // Unlike 400, a 404 empties the whole queue of eleven after one request, as further batches
    // would meet the same answer.
    EXPECT_EQ(send({404}).size(), 0u);
    EXPECT_EQ(asked, 1u) << "nor is a function that isn't there";
}

TEST_F(Reporting, AsksMoreAndMoreRarelyWhetherItIsWatched)
{
    std::vector<double> asked;
    int status = 500;
    Server.Fault = [&](const Tests::TestBackend::Request& request) -> std::optional<Tests::TestBackend::Answer>
    {
        if (request.Path != "/v2/rpc/live_config")
            return std::nullopt;
        // The time of each question is noted on the same clock that Seconds uses, so the gaps
        // between them can be measured.
        asked.push_back(Clock::Frame().Real);
        return Tests::TestBackend::Answer{status, "nonsense"};
    };
    Start();
    ASSERT_TRUE(Until([&] { return asked.size() == 2; }));
    // Set after the second question, so it is the third one that gets the 404.
    status = 404;
    ASSERT_TRUE(Until([&] { return asked.size() == 3; }));
    // Question 1 comes about 30 seconds after question 0, and question 2 about 60 after question
    // 1. The 2.5 seconds of tolerance leave room for frames and the way of a request.
    for (const auto& [question, wait] : {std::pair{1, 30}, {2, 60}})
        EXPECT_NEAR(asked[static_cast<std::size_t>(question)] - asked[static_cast<std::size_t>(question) - 1], wait,
                    2.5);
    // Had the wait doubled once more, the next question would have come after 120 seconds. That
    // none comes in 130 shows that the 404 ended the asking, until the game comes back from a
    // pause.
    Seconds(130);
    EXPECT_EQ(asked.size(), 3u);
    ComeBack();
    ASSERT_TRUE(Until([&] { return asked.size() == 4; }));
}

TEST_F(Reporting, GoesOnLiveWhenTheBackendHasForgottenItsSessions)
{
    // With tokens that last this long, the client has no reason of its own to renew one during the
    // test. It has to notice from the backend's refusal that its session is gone.
    Server.TokenSeconds = 3600;
    Start();
    ASSERT_TRUE(Until([&] { return Sent("live_log").second > 0; }));
    Server.EndSessions();
    // With the renewals gone as well, the old refresh token is of no use, and a new sign-in is
    // needed before the warning can arrive.
    Server.EndRenewals();
    GameLog::Warn("after a new start of the backend");
    EXPECT_TRUE(Until([&] { return Sent("live_log").first.find("a new start") != std::string::npos; }));
}

TEST_F(Reporting, ShowsLiveWhereEachErrorComesFromButReportsItOnce)
{
    Start();
    ASSERT_TRUE(Until([&] { return Sent("live_log").second > 0; }));
    Calls.clear();
    // The two messages differ only in their number, which must not make two reports of them.
    for (const int ms : {12, 3000})
        GameLog::Error("no answer after " + std::to_string(ms) + " ms");
    EXPECT_TRUE(Until(
        [&]
        {
            const std::string live = Sent("live_log").first;
            const std::size_t second = live.find("3000 ms");
            // The search for the stack starts at the second message, so that the stack of the
            // first can't stand in for it.
            return second != std::string::npos && live.find("yigin", second) != std::string::npos;
        }));
    EXPECT_EQ(std::ranges::count_if(Outbox::Reports().File.Lines(), [](const std::string& line)
                                    { return line.find(R"("msg":"Error: no answer)") != std::string::npos; }),
              1);
}

TEST_F(Reporting, OfADeletedAccountEndsWithIt)
{
    if (!Device::HasNetwork())
        GTEST_SKIP() << "nothing is deleted without a network";
    Start();
    // Read before the deletion, after which the session no longer belongs to this user.
    const std::string user = ServiceLocator::Get<Backend::PlatformSession>().UserId();
    ASSERT_TRUE(Until([&] { return Sent("live_log").second > 0; }));
    Answers["live_log"] = "!";
    // The fault has to be in place before the warning is logged. The warning then stays queued in
    // the client, and the deletion has something to throw away.
    Server.Fault = [&](const Tests::TestBackend::Request& request) {
        return request.Path == "/v2/rpc/live_log" ? std::optional(Tests::TestBackend::Answer{503, ""}) : std::nullopt;
    };
    GameLog::Warn("of the first player");
    Seconds(3);
    Answers["account_delete"] = R"({"deleted":true})";
    EXPECT_EQ(Wait(Backend::AccountDeletion::RunAsync()), Backend::AccountDeletion::Result::Deleted);
    Server.Fault = {};
    Answers["live_log"] = "{}";
    // Cleared after the deletion, so that only requests made for the next player are searched for
    // traces of the first.
    Calls.clear();
    GameLog::Error("trouble of the next one");
    ComeBack();
    ASSERT_TRUE(Until([&] { return Sent("live_log").second > 0 && Sent("diag_upload").second > 0; }));
    for (const char* const id : {"live_log", "diag_upload"})
        EXPECT_THAT(Sent(id).first, AllOf(Not(HasSubstr(user)), Not(HasSubstr("first player")))) << id;
}
}
}
