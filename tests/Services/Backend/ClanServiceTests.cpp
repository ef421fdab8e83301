#include "Services/Backend/NakamaClanService.h"
#include "Services/Backend/ScriptedBackend.h"
#include "Services/ServicesTest.h"

namespace Tornik::Services::Backend
{
namespace
{
using Core::Social::Presence;
using testing::ElementsAre;
using testing::IsEmpty;

class ClanServiceTest : public Tests::ServicesTest
{
protected:
    void SetView(int version, std::string_view members = R"({"u":"me"},{"u":"a"},{"u":"b"})")
    {
        Backend->Answers["clan_get"] =
            Backend->Answer(R"({"ok":true,"clan":{"cid":"c","members":[)" + std::string(members) +
                            R"(],"meet":{"id":4,"k":1,"at":1,"end":9}},"me":{"cid":"c","unread":3,"top":50,"v":)" +
                            std::to_string(version) + "}}");
    }
    void Load(int version)
    {
        SetView(version);
        Social->SocketChanged(true);
        Frames(3);
        Backend->Calls.clear();
    }
    // The reason of the reply that `act` gets, "ok" for a good one and "-" for none.
    std::string Why(const std::function<void(IClanService::Replied)>& act)
    {
        std::string why = "-";
        act([&](const Clan::ClanReply& reply) { why = reply.Ok ? "ok" : reply.Why; });
        Frames(5);
        return why;
    }
    static Backend::Notification News(const std::string& json, std::string sender = "a")
    {
        return {"n", 121, std::move(sender), json};
    }

    const std::shared_ptr<Tests::ScriptedBackend> Backend = std::make_shared<Tests::ScriptedBackend>();
    const std::shared_ptr<Backend::SocialFeed> Social = std::make_shared<Backend::SocialFeed>();
    const std::shared_ptr<NakamaClanService> Clans = std::make_shared<NakamaClanService>(Backend, Social);
};

TEST_F(ClanServiceTest, AsksAnOlderBackendOnlyForWhatItKnows)
{
    const auto say = [&](std::int32_t message, const std::string& to)
    { return Why([&](auto done) { Clans->Say(message, to, done); }); };
    const auto react = [&] { return Why([&](auto done) { Clans->React(1, 2, done); }); };
    Backend->Answers["clan_say"] = Backend->Answers["clan_react"] = Backend->Answer(R"({"ok":true})");
    EXPECT_EQ(react(), "old");
    Load(1);
    EXPECT_EQ(Clans->Unread(), 0);
    EXPECT_EQ(react() + " " + say(3, "a") + " " + say(9, "a") + " " + say(14, "") + " " + say(16, ""),
              "old old old invalid invalid");
    EXPECT_THAT(Backend->Calls, IsEmpty());
    EXPECT_EQ(say(3, ""), "ok");
    Load(2);
    EXPECT_EQ(Clans->Unread(), 3);
    EXPECT_EQ(react() + " " + say(3, "a") + " " + say(9, "a") + " " + say(14, "") + " " + say(9, ""),
              "ok ok invalid ok ok");
}

TEST_F(ClanServiceTest, EveryRefusalHasAReason)
{
    const std::pair<Tests::ScriptedBackend::CallReply, const char*> cases[] = {
        {Tests::ScriptedBackend::CallReply{}, "network"},
        {Backend->Refusal(500), "refused"},
        {Backend->Refusal(404), "refused"},
        {Backend->Answer("<html>"), "network"},
        {Backend->Answer(R"({"why":"full"})"), "full"}};
    for (const auto& [answer, why] : cases)
    {
        for (const char* id : {"clan_join", "clan_flag_check", "clan_room_join", "clan_claim", "clan_find"})
            Backend->Answers[id] = answer;
        EXPECT_EQ(Why([&](auto done) { Clans->Join("c", done); }), why);
        std::vector<std::string> reasons;
        bool hasFound = true;
        Clans->CheckFlag("0", [&](const auto& check) { reasons.push_back(check.Why); });
        Clans->JoinRoom("r", [&](const auto& ticket) { reasons.push_back(ticket.Why); });
        Clans->Claim(1, [&](const auto& claim) { reasons.push_back(claim.Why); });
        Clans->Find("tr", [&](const auto& view) { hasFound = view.has_value(); });
        Frames(3);
        EXPECT_THAT(reasons, ElementsAre(why, why, why));
        EXPECT_FALSE(hasFound);
    }
    bool isAnswered = false;
    Clans->Line("", [&](const auto& line) { isAnswered = !line; });
    EXPECT_TRUE(isAnswered);
}

TEST_F(ClanServiceTest, WhoJoinsHearsOfItInTheClan)
{
    SetView(2);
    Backend->Answers["clan_join"] = Backend->Answers["clan_claim"] = Backend->Answer(R"({"ok":true})");
    bool wasIn = false;
    Clans->Join("c", [&](const auto&) { wasIn = Clans->Current() && Clans->Current()->InClan(); });
    Frames(5);
    EXPECT_TRUE(wasIn);
    EXPECT_THAT(Backend->Calls, ElementsAre(R"(clan_join {"cid":"c"})", R"(clan_get {"v":2})"));

    // A refresh that fails keeps the clan, one for another account isn't taken.
    Backend->Answers["clan_get"] = Backend->Refusal(500);
    Social->SocketChanged(true);
    Frames(3);
    EXPECT_TRUE(Clans->Current());
    SetView(2);
    Backend->IsHolding = true;
    Clans->Refresh({});
    std::string why;
    Clans->Join("c", [&](const auto& reply) { why = reply.Why; });
    Backend->SignInAs("other");
    EXPECT_FALSE(Clans->Current());
    Backend->Release();
    Frames(3);
    EXPECT_FALSE(Clans->Current());
    EXPECT_EQ(why, "network");
}

TEST_F(ClanServiceTest, AnOlderAnswerThatComesLateChangesNothing)
{
    Load(2);
    Backend->IsHolding = true;
    Clans->Refresh({});
    const auto late = Backend->TakeHeld();
    SetView(2, R"({"u":"me"})");
    Clans->Refresh({});
    Backend->Release();
    Frames(3);
    EXPECT_EQ(Clans->Current()->Members.size(), 1U);
    late.Complete();
    Frames(3);
    EXPECT_EQ(Clans->Current()->Members.size(), 1U);
}

TEST_F(ClanServiceTest, SeesByTheFirstWordThatAClanHasLetThePlayerIn)
{
    Backend->Answers["clan_get"] = Backend->Answer(R"({"ok":true,"me":{"v":2}})");
    Clans->Refresh({});
    Frames(3);
    ASSERT_TRUE(Clans->Current());
    ASSERT_FALSE(Clans->Current()->InClan());
    SetView(2);
    Social->ClanNews(News(R"({"k":"join","id":51})"));
    Frames(3);
    EXPECT_TRUE(Clans->Current()->InClan());
}

TEST_F(ClanServiceTest, FollowsItsMembers)
{
    std::vector<std::string> followed;
    const Subscription follow = Social->FollowAlso.Subscribe([&](const auto& ids) { followed = ids; });
    Load(2);
    EXPECT_THAT(followed, ElementsAre("a", "b"));
    Social->StatusChanged("a", Presence::Online);
    Social->StatusChanged("stranger", Presence::Online);
    EXPECT_TRUE(Clans->IsOnline("a") && Clans->IsOnline("me"));
    EXPECT_FALSE(Clans->IsOnline("b") || Clans->IsOnline("stranger") || Clans->IsOnline(""));
    Social->StatusChanged("b", Presence::Online);
    Social->SocketChanged(false);
    EXPECT_FALSE(Clans->IsOnline("b")) << "nobody would tell that they leave";
    Social->StatusChanged("a", Presence::Online);
    SetView(2, R"({"u":"b"})");
    Clans->Refresh({});
    Frames(3);
    EXPECT_FALSE(Clans->IsOnline("a")) << "has left";
}

TEST_F(ClanServiceTest, CountsNewsUntilTheyAreRead)
{
    int calls = 0, news = 0;
    const Subscription called = Clans->RoomCalled().Subscribe([&](const auto&) { ++calls; });
    const Subscription heard = Clans->News().Subscribe([&](const auto&) { ++news; });
    Social->ClanNews(News(R"({"k":"join","id":51})"));
    Social->ClanRoomCalled({"n", 120, "a", R"({"room":"r"})"});
    EXPECT_EQ(calls * 10 + news, 10) << "a call is heard by everybody";
    Load(2);
    Social->ClanNews(News(R"({"k":"join","id":51})"));
    Social->ClanNews(News(R"({"k":"join","id":52,"u":"b"})")); // not by who sends it
    Social->ClanNews(News(R"({"k":"join","id":53,"u":"me"})", "me"));
    Social->ClanNews(News("nonsense"));
    Social->ClanRoomCalled({"n", 120, "a", R"({"room":"r"})"});
    Social->ClanRoomCalled({"n", 120, "me", R"({"room":"r"})"});
    EXPECT_EQ(calls * 10 + news, 22);
    EXPECT_EQ(Clans->Unread(), 5);

    const auto read = [&](std::string_view feed)
    {
        Backend->Answers["clan_feed"] = Backend->Answer(std::string(feed));
        Clans->ReadFeed(true, {});
        Frames(3);
        return Clans->Unread();
    };
    EXPECT_EQ(read(R"({"ok":true,"cards":[{"k":"join","id":60}]})"), 5) << "this backend keeps no mark";
    EXPECT_EQ(read(R"({"ok":true,"read":1,"cards":[{"k":"join","id":60}]})"), 0);
    EXPECT_EQ(Backend->Calls.back(), R"(clan_feed {"v":2,"seen":true})");
}

TEST_F(ClanServiceTest, WhoChangesTheirMindGetsTheLastWish)
{
    Load(2);
    Backend->Answers["clan_react"] = Backend->Answer(R"({"ok":true})");
    int told = 0;
    const auto react = [&](std::int32_t reaction) { Clans->React(7, reaction, [&](const auto&) { ++told; }); };
    Backend->IsHolding = true;
    for (const std::int32_t reaction : {1, 2, 3})
        react(reaction);
    Backend->Release();
    Frames(5);
    EXPECT_THAT(Backend->Calls, ElementsAre(R"(clan_react {"id":7,"r":1})", R"(clan_react {"id":7,"r":3})"));
    EXPECT_EQ(told, 3);
    Backend->Calls.clear();
    Backend->IsHolding = true;
    for (const std::int32_t reaction : {1, 2, 1})
        react(reaction);
    Backend->Release();
    Frames(5);
    EXPECT_EQ(Backend->Calls.size(), 1U) << "they are back where they were";
    EXPECT_EQ(told, 6);
}

TEST_F(ClanServiceTest, AMeetIsAnsweredInPlaceAndCalledOff)
{
    Load(2);
    const auto answer = [&](std::int32_t meet, const char* counts)
    {
        Backend->Answers["clan_meet_answer"] = Backend->Answer(std::string(R"({"ok":true,"my":1,"n":)") + counts + "}");
        EXPECT_EQ(Why([&](auto done) { Clans->MeetAnswer(meet, 1, done); }), "ok");
        return Clans->Current()->Meet->Counts[0];
    };
    EXPECT_EQ(answer(9, "[7,0,0]"), 0);
    EXPECT_EQ(answer(4, "[7,0,0,0,0]"), 0);
    EXPECT_EQ(answer(4, "[7,0,0]"), 7);
    EXPECT_EQ(Backend->Count("clan_get"), 0);
    Social->ClanNews(News(R"({"k":"meet","n":1,"t":5,"id":9,"off":true})"));
    EXPECT_TRUE(Clans->Current()->Meet);
    Social->ClanNews(News(R"({"k":"meet","n":1,"t":5,"id":4,"off":true})"));
    EXPECT_FALSE(Clans->Current()->Meet);
}
}
}
