#include "Base/Files.h"
#include "Base/Text.h"
#include "Core/Social/FriendCode.h"
#include "OnlineTest.h"
#include "Services/Backend/IClanService.h"
#include "Services/Backend/ICloudSaveStore.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/IEliteService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IInviteService.h"
#include "Services/Backend/INickRegistry.h"
#include "Services/Backend/IOpsService.h"
#include "Services/Backend/IReferralService.h"
#include "Services/Backend/ITelemetryTransport.h"
#include "Services/Backend/IWalletService.h"
#include "Services/Backend/PlatformServices.h"
#include "Services/Backend/SocialOffice.h"
#include "Services/GameLog.h"
#include "Services/Net/IRoomChannel.h"
#include "Services/NewsService.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services::Backend
{
namespace
{
using Answer = Tests::TestBackend::Answer;

// All online services of one player, who has friends, a clan and news.
class BadLine : public Tests::OnlineTest
{
protected:
    using Told = std::function<void(std::string)>;
    // Something that a screen asks, and what it is told when the backend refuses, when there is no answer that can be
    // read, and when the answer is the game's but makes no sense.
    struct Question
    {
        const char* Name;
        std::function<void(Told)> Ask;
        std::string Refused;
        std::string Silent;
        std::string Nonsense;
    };

    BadLine()
    {
        GameLog::HookErrorFile();
        ServiceLocator::Register(std::make_shared<SceneFlow>());
        Otherwise = [this](const std::string& user, const std::string& id, const std::string& body)
        { return Office.Call(user, id, body); };
        Answers["ops_get"] = R"({"now":1000,"cfg":0})";
        Answers["news_list"] = R"({"items":[{"id":"a","start":1,"end":9000000000000}]})";
        Answers["cup_join"] = R"({"group":3})";
        Answers["cup_submit"] = Answers["elite_publish"] = Answers["perf_upload"] = Answers["perf_config"] = "{}";
        Answers["cup_board"] = Answers["elite_top"] = R"({"entries":[]})";
        Answers["cup_get"] = R"({"week":1})";
        Answers["room_create"] = "{\"room\":\"" + Room + "\"}";
        Answers["race_servers"] = "{}";
        PlatformServices::Register(Server.Settings());
        EXPECT_TRUE(Until([] { return Get<IReferralService>().State().has_value(); }));
        const std::string me = Get<PlatformSession>().UserId();
        (void)Office.Call("bora", "nick_claim", R"({"nick":"Bora"})");
        Office.AddFriend("bora", me);
        Office.AddFriend(me, "bora");
        Server.Put("bora", "profile", "card", "{}");
        Get<IFriendsService>().RecordRecent(std::vector<PlayerCard>{{"bora", "Bora", 0, 1000}});
        Get<IFriendsService>().Refresh();
        Get<IClanService>().Create("Kurt", "KRT", "0104020011160000000000", Clan::ClanEntry::Open, -1, "tr", {});
        Get<NewsService>().SetBuild("1");
        EXPECT_TRUE(Until([this] { return HasAll(); }));
    }
    ~BadLine() override { ServiceLocator::Clear(); }

    template <typename T>
    static T& Get()
    {
        return ServiceLocator::Get<T>();
    }
    template <typename T, typename Read>
    static void Tell(const Task<T>& task, Read read, const Told& told)
    {
        task.Then([=] { told(read(task.Result())); });
    }

    // What the player sees without asking.
    [[nodiscard]] static bool HasAll()
    {
        const auto* const clan = Get<IClanService>().Current();
        return Get<IFriendsService>().Friends().size() == 1 && Get<IFriendsService>().Recent().size() == 1 && clan &&
               clan->InClan() && Get<IReferralService>().State() && Get<IOpsService>().State() &&
               Get<NewsService>().Active().size() == 1;
    }
    static void RefreshAll()
    {
        Get<IFriendsService>().Refresh();
        Get<IFriendsService>().VerifyRecent();
        Get<IClanService>().Refresh({});
        Get<IReferralService>().Refresh();
        Get<IOpsService>().Refresh();
        Get<IWalletService>().Sync();
        Get<NewsService>().SetBuild(std::to_string(++s_builds));
    }
    [[nodiscard]] static std::vector<Question> Questions();
    // Neither in what was logged, nor in any other file but its copy.
    void ExpectSecretsInTheirFileOnly() const
    {
        const std::string own = Folder.File("platform-account.json");
        const auto account = Core::Meta::MiniJson::ParseObject(Files::ReadText(own));
        ASSERT_EQ(account.Members().size(), 3u);
        std::string said = Text::Join(_said, "\n");
        for (const Files::Entry& file : Files::List(Folder.Path))
            if (!file.Path.starts_with(own))
                said += Files::ReadText(file.Path);
        for (const auto& secret : account.Members())
            EXPECT_EQ(said.find(*secret.Content.AsText()), std::string::npos) << secret.Key;
    }

    static const std::string Room;
    static inline int s_builds = 1;
    Tests::SocialOffice Office{[this](const std::string& user, std::int32_t code, const std::string& sender,
                                      const std::string& content) { Server.Notify(user, code, sender, content); }};

private:
    std::vector<std::string> _said;
    const Subscription _log = Log::Listen([this](Log::Level, const std::string& line) { _said.push_back(line); });
};
const std::string BadLine::Room = "01234567-89ab-cdef-0123-456789abcdef.node1";

std::vector<BadLine::Question> BadLine::Questions()
{
    const auto count = [](const auto& list) { return std::to_string(list.size()); };
    const auto isThere = [](const auto& one) { return std::string(one ? "there" : "none"); };
    const auto why = [](const auto& reply) { return reply.Ok ? "ok" : reply.Why; };
    const auto isDone = [](bool done) { return std::string(done ? "done" : "not done"); };
    const auto number = [](auto value) { return std::to_string(static_cast<int>(value)); };
    // Calls back with the text that `read` makes of an answer.
    const auto with = [](auto read, const Told& told)
    { return [=](const auto& answer) { told(std::string(read(answer))); }; };
    const auto room = [](const Told& told)
    { return [=](const std::string& id, const std::string& error) { told(id + "|" + error); }; };

    return {
        {"search", [=](Told t) { Get<IFriendsService>().Search("Bora", with(isThere, t)); }, "none", "none", "none"},
        {"profile", [=](Told t) { Get<IFriendsService>().FetchProfile("bora", with(isThere, t)); }, "none", "none",
         "none"},
        {"invitation", [=](Told t) { Get<IInviteService>().Send("bora", Room, with(isDone, t)); }, "not done",
         "not done", "not done"},
        {"nickname", [=](Told t) { Tell(Get<INickRegistry>().Check("Deniz"), number, t); }, "0", "0", "0"},
        {"code",
         [=](Told t)
         {
             const auto reason = [=](const InviteEnterReply& reply) { return number(reply.Why); };
             Get<IReferralService>().Enter(Core::Social::FriendCode::FromId("bora"), "", with(reason, t));
         },
         "9", "8", "9"},
        {"clan message", [=](Told t) { Get<IClanService>().Say(1, with(why, t)); }, "refused", "network", "network"},
        {"clans", [=](Told t) { Get<IClanService>().Find("tr", with(isThere, t)); }, "none", "none", "none"},
        {"another clan", [=](Told t) { Get<IClanService>().Get("c", with(isThere, t)); }, "none", "none", "none"},
        {"ranking", [=](Told t) { Get<IClanService>().Rank(with(isThere, t)); }, "none", "none", "none"},
        {"feed", [=](Told t) { Get<IClanService>().ReadFeed(true, with(isThere, t)); }, "none", "none", "none"},
        {"flag", [=](Told t) { Get<IClanService>().CheckFlag("0101010101010000000000", with(why, t)); }, "refused",
         "network", "network"},
        {"clan room", [=](Told t) { Get<IClanService>().JoinRoom(Room, with(why, t)); }, "refused", "network",
         "network"},
        {"cup group", [=](Told t) { Get<ICupService>().Join(1, 1, with(number, t)); }, "-1", "-1", "-1"},
        {"cup time", [=](Told t) { Get<ICupService>().Submit(1, 1, 3, "", 0, 900, with(isDone, t)); }, "not done",
         "not done", "done"}, // nobody reads that answer
        {"cup board", [=](Told t) { Get<ICupService>().Board(1, 1, 3, with(isThere, t)); }, "none", "none", "none"},
        {"live cup", [=](Told t) { Get<ICupService>().Live(with(isThere, t)); }, "none", "none", "none"},
        {"elite", [=](Told t) { Get<IEliteService>().Top(1, with(isThere, t)); }, "none", "none", "none"},
        {"table", [=](Told t) { Tell(Get<ITelemetryTransport>().DeviceTable(), count, t); }, "0", "0", "6"},
        {"save",
         [=](Told t)
         {
             const auto isRead = [](const CloudSaveRead& read) { return read.Ok ? "read" : "not read"; };
             Tell(Get<ICloudSaveStore>().Read(), isRead, t);
         },
         "not read", "not read", "read"}, // there is none
        {"room", [=](Told t) { Get<Net::IRoomChannel>().Create("{}", room(t)); }, "|no", "|network", "|bad reply"},
        {"relays", [=](Told t) { Get<Net::IRoomChannel>().Servers(with(count, t)); }, "0", "0", "6"},
        {"purchase", [=](Told t) { Get<IWalletService>().BuyItem({.Id = "Cap_Red"}, false, with(number, t)); }, "3",
         "3", "3"},
        {"shop", [=](Told t) { Get<IWalletService>().ShopToday(with(isThere, t)); }, "none", "none", "none"},
    };
}

TEST_F(BadLine, LosesNothingAndLeavesNoQuestionOpen)
{
    struct Case
    {
        const char* Name;
        Answer Given;
        std::string Question::*Told;
        bool IsOfAll = false; // signing in included
    };
    const std::string refusal = R"({"code":13,"message":"no"})";
    const Case cases[] = {
        {"401", {401, refusal}, &Question::Refused},
        {"404", {404, refusal}, &Question::Refused},
        {"429", {429, refusal}, &Question::Refused},
        {"500", {500, refusal}, &Question::Refused},
        {"cut off", {200, R"({"payload":"{}"})", true}, &Question::Silent},
        {"another server", {200, "<html>"}, &Question::Silent},
        {"nonsense", {200, R"({"payload":"<html>"})"}, &Question::Nonsense},
        {"signed out", {401, refusal}, &Question::Silent, true},
    };
    const std::string account = Get<PlatformSession>().UserId();
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.Name);
        Server.Fault = [&](const auto& request)
        {
            const bool isSignIn = request.Path.starts_with("/v2/account/");
            return isSignIn && !c.IsOfAll ? std::nullopt : std::optional(c.Given);
        };
        RefreshAll();
        std::size_t open = 0;
        for (const Question& question : Questions())
        {
            ++open;
            question.Ask(
                [&open, name = question.Name, promised = question.*c.Told](const std::string& told)
                {
                    EXPECT_EQ(told, promised) << name;
                    --open;
                });
        }
        EXPECT_TRUE(Until([&] { return open == 0; })) << open << " without an answer";
        EXPECT_TRUE(HasAll());
        EXPECT_EQ(SaveService::State().AccountId, account);
    }

    // And when the line is good again, so is all else.
    Server.Fault = {};
    std::string found;
    Get<IFriendsService>().Search("Bora", [&](const auto& players) { found = players->at(0).Nick; });
    EXPECT_TRUE(Until([&] { return found == "Bora"; }));
    EXPECT_EQ(Get<PlatformSession>().UserId(), account);
    ExpectSecretsInTheirFileOnly();
}

TEST_F(BadLine, WaitsForALateAnswerAndHoldsUpNothing)
{
    Server.Hold(true);
    std::map<std::string, std::string> told;
    for (const Question& question : Questions())
        question.Ask([&told, name = question.Name](const std::string& answer) { told[name] = answer; });
    RefreshAll();
    Frames(120);
    EXPECT_THAT(told, testing::IsEmpty());
    EXPECT_TRUE(HasAll());
    Server.Hold(false);
    EXPECT_TRUE(Until([&] { return told.size() == Questions().size(); }));
    for (const Question& question : Questions())
    {
        const bool isAnswered = told[question.Name] != question.Silent;
        EXPECT_EQ(isAnswered, std::string(question.Name) != "shop" && std::string(question.Name) != "purchase")
            << question.Name << ", and there is no bank";
    }
}
}
}
