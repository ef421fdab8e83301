#include "Core/Social/FriendCode.h"
#include "Core/Social/PlatformCodec.h"
#include "Services/Backend/NakamaClanService.h"
#include "Services/Backend/NakamaFriendsService.h"
#include "Services/Backend/NakamaInviteService.h"
#include "Services/Backend/NakamaNickRegistry.h"
#include "Services/Backend/NakamaReferralService.h"
#include "Services/Backend/ScriptedBackend.h"
#include "Services/PlayerSettings.h"
#include "Services/ServicesTest.h"

namespace Tornik::Services::Backend
{
namespace
{
using Core::Social::FriendState;
using testing::IsEmpty;
using testing::SizeIs;
using Tests::ScriptedBackend;

// One player's services, and what the socket does for them.
struct Player
{
    Player(const std::shared_ptr<Tests::SocialOffice>& office, std::string name, const std::string& nick)
        : Id(std::move(name))
    {
        Backend->Office = office;
        Backend->User = Id;
        Nicks->Reserve(nick, "").Forget();
        Backend->Answers.clear();
        Social->SocketChanged(true);
    }
    void Hear(const Backend::Notification& notification)
    {
        switch (notification.Code)
        {
        case 120:
            return Social->ClanRoomCalled(notification);
        case 121:
            return Social->ClanNews(notification);
        case 102:
            return Invites->Handle(notification, Social->ServerNowMs());
        default:
            return Friends->Refresh();
        }
    }

    const std::string Id;
    const std::shared_ptr<ScriptedBackend> Backend = std::make_shared<ScriptedBackend>();
    const std::shared_ptr<Backend::SocialFeed> Social = std::make_shared<Backend::SocialFeed>();
    const std::shared_ptr<NakamaFriendsService> Friends = std::make_shared<NakamaFriendsService>(Backend);
    const std::shared_ptr<NakamaInviteService> Invites = std::make_shared<NakamaInviteService>(Backend, Friends);
    const std::shared_ptr<NakamaNickRegistry> Nicks = std::make_shared<NakamaNickRegistry>(Backend);
    const std::shared_ptr<NakamaClanService> Clans = std::make_shared<NakamaClanService>(Backend, Social);
    const std::shared_ptr<NakamaReferralService> Referral =
        std::make_shared<NakamaReferralService>(Backend, Friends, "trace", nullptr);
};

class TogetherTest : public Tests::ServicesTest
{
protected:
    std::int32_t _ids = 0;
    const std::shared_ptr<Tests::SocialOffice> Office = std::make_shared<Tests::SocialOffice>(
        [this](const std::string& user, std::int32_t code, const std::string& sender, const std::string& content)
        {
            for (Player* player : {&Ada, &Bora})
                if (player->Id == user)
                    player->Hear({"n" + std::to_string(++_ids), code, sender, content});
        });
    Player Ada{Office, "ada", "Ada"};
    Player Bora{Office, "bora", "Bora"};
};

// What a call that answers in its own time gave.
template <typename T>
struct Answer
{
    std::optional<T> Given;
    [[nodiscard]] std::function<void(T)> Take()
    {
        return [this](T value) { Given = std::move(value); };
    }
};

// What came of something done in a clan.
std::string Act(const std::function<void(IClanService::Replied)>& call)
{
    Answer<Clan::ClanReply> reply;
    call(reply.Take());
    for (int i = 0; i < 10; ++i)
        Application::Current().RunFrame();
    return reply.Given && reply.Given->Ok ? std::string("ok") : reply.Given.value_or(Clan::ClanReply{}).Why;
}

TEST_F(TogetherTest, StrangersMeetAndRace)
{
    Answer<IFriendsService::FoundPlayers> found;
    Ada.Friends->Search(Core::Social::FriendCode::FromId("bora"), found.Take());
    Frames(5);
    ASSERT_THAT(found.Given.value().value(), SizeIs(1));
    EXPECT_TRUE(Ada.Friends->SendRequest((*found.Given)->front()));
    Frames(10);
    ASSERT_THAT(Bora.Friends->Requests(), SizeIs(1));
    EXPECT_EQ(Bora.Friends->Requests()[0].Card.Nick, "Ada");
    Bora.Friends->Accept("ada");
    Frames(10);
    ASSERT_THAT(Ada.Friends->Friends(), SizeIs(1));
    EXPECT_EQ(Ada.Friends->Friends()[0].State, FriendState::Friend);

    Answer<bool> sent;
    Ada.Invites->Send("bora", "01234567-89ab-cdef-0123-456789abcdef.n1", sent.Take());
    Frames(5);
    EXPECT_TRUE(sent.Given.value());
    const RaceInviteRef invite = Bora.Invites->TakePending();
    ASSERT_TRUE(invite);
    EXPECT_EQ(invite->FromNick, "Ada");

    Bora.Friends->Block("ada");
    Frames(10);
    Ada.Friends->Refresh();
    Frames(5);
    EXPECT_THAT(Ada.Friends->Friends(), IsEmpty());
}

TEST_F(TogetherTest, AClanTalksAndMeets)
{
    EXPECT_EQ(
        Act([&](auto done)
            { Ada.Clans->Create("Kurt", "KRT", "0104020011160000000000", Clan::ClanEntry::Open, -1, "tr", done); }),
        "ok");
    Answer<std::optional<Clan::ClanFindView>> clans;
    Bora.Clans->Find("tr", clans.Take());
    Frames(5);
    ASSERT_TRUE(clans.Given && *clans.Given && !(*clans.Given)->Best.empty());
    const std::string cid = (*clans.Given)->Best[0].Cid;
    EXPECT_EQ(Act([&](auto done) { Bora.Clans->Join(cid, done); }), "ok");
    EXPECT_EQ(Act([&](auto done) { Bora.Clans->Pin(1, done); }), "role");
    EXPECT_EQ(Ada.Clans->Unread(), 1);
    EXPECT_EQ(Act([&](auto done) { Bora.Clans->Say(2, done); }), "ok");
    EXPECT_EQ(Ada.Clans->Unread(), 2);
    Ada.Clans->ReadFeed(true, {});
    Frames(5);
    EXPECT_EQ(Ada.Clans->Unread(), 0);

    EXPECT_EQ(Act([&](auto done) { Ada.Clans->Meet(1, 1'900'000'000'000, done); }), "ok");
    ASSERT_TRUE(Bora.Clans->Current()->Meet) << "the news of a meet bring it";
    const std::int32_t meet = Bora.Clans->Current()->Meet->Id;
    EXPECT_EQ(Act([&](auto done) { Bora.Clans->MeetAnswer(meet, 2, done); }), "ok");
    EXPECT_EQ(Bora.Clans->Current()->Meet->Counts, (std::array<std::int32_t, 3>{1, 1, 0}));
    EXPECT_EQ(Act([&](auto done) { Ada.Clans->MeetCancel(meet, done); }), "ok");
    EXPECT_FALSE(Bora.Clans->Current()->Meet);

    Answer<std::optional<Clan::ClanLine>> line;
    Bora.Clans->Line("ada", line.Take());
    EXPECT_EQ(Act([&](auto done) { Bora.Clans->Leave(done); }), "ok");
    EXPECT_EQ((*line.Given)->Count, 2);
    EXPECT_FALSE(Bora.Clans->Current()->InClan());
}

TEST_F(TogetherTest, AClanFillsAChestThatEachMemberOpensOnce)
{
    const auto create = [this](auto done)
    { Ada.Clans->Create("Kurt", "KRT", "0104020011160000000000", Clan::ClanEntry::Open, -1, "tr", done); };
    EXPECT_EQ(Act(create), "ok");
    const std::string cid = Ada.Clans->Current()->MyCid;
    EXPECT_EQ(Act([&](auto done) { Bora.Clans->Join(cid, done); }), "ok");
    Office->ChestLevels = {20, 1000};
    Office->BookRace({"bora", "ada"});
    Dates::SetClockOff(Office->WeekMs);
    Ada.Clans->Refresh({});
    Frames(5);
    const Clan::ClanChestRow* const chest = Ada.Clans->Current()->ClaimableChest();
    ASSERT_TRUE(chest);
    const std::int32_t week = chest->Week;
    for (const bool isFirst : {true, false})
    {
        Answer<Clan::ClanClaim> claim;
        Ada.Clans->Claim(week, claim.Take());
        Frames(10);
        EXPECT_EQ(claim.Given->Ok, isFirst);
    }
    EXPECT_FALSE(Ada.Clans->Current()->ClaimableChest());
    EXPECT_EQ(Act([&](auto done) { Ada.Clans->Leave(done); }), "ok");
    EXPECT_EQ(Act([&](auto done) { Ada.Clans->Join(cid, done); }), "cooldown");
    Dates::SetClockOff(0);
}

TEST_F(TogetherTest, ABadLineLosesNothingAndEveryCallIsAnswered)
{
    Office->AddFriend("ada", "bora");
    Office->AddFriend("bora", "ada");
    Ada.Clans->Create("Kurt", "KRT", "0104020011160000000000", Clan::ClanEntry::Open, -1, "tr", {});
    Ada.Friends->Refresh();
    Ada.Referral->OnAccount("ada");
    Ada.Nicks->Commit("Ada", NickCheck::Available);
    Ada.Friends->RecordRecent(std::vector<PlayerCard>{{"bora", "Bora", 0, 1000}});
    Frames(10);

    const std::pair<const char*, std::function<ScriptedBackend::CallReply(ScriptedBackend::CallReply)>> lines[] = {
        {"dead", [](auto) { return ScriptedBackend::CallReply{}; }},
        {"401", [](auto) { return ScriptedBackend::Refusal(401); }},
        {"404", [](auto) { return ScriptedBackend::Refusal(404); }},
        {"429", [](auto) { return ScriptedBackend::Refusal(429); }},
        {"500", [](auto) { return ScriptedBackend::Refusal(500); }},
        {"cut off",
         [](auto reply)
         {
             reply.Payload.resize(reply.Payload.size() / 2);
             return reply;
         }},
        {"nonsense", [](auto) { return ScriptedBackend::Answer("<html>It works!</html>"); }},
    };
    for (const auto& [name, line] : lines)
    {
        SCOPED_TRACE(name);
        Ada.Backend->Line = line;
        Ada.Friends->Refresh();
        Ada.Clans->Refresh({});
        Ada.Referral->Refresh();
        Ada.Nicks->EnsureClaimed().Forget();
        Ada.Friends->VerifyRecent();
        Answer<IFriendsService::FoundPlayers> found;
        Answer<bool> sent;
        Answer<InviteEnterReply> entered;
        Answer<Clan::ClanReply> said;
        Answer<Clan::ClanClaim> claimed;
        Ada.Friends->Search("Bora", found.Take());
        Ada.Invites->Send("bora", "room", sent.Take());
        Ada.Referral->Enter("K7MX2P", "", entered.Take());
        Ada.Clans->Say(1, said.Take());
        Ada.Clans->Claim(1, claimed.Take());
        Frames(20);
        EXPECT_TRUE(found.Given && !*found.Given);
        EXPECT_TRUE(sent.Given && !*sent.Given);
        EXPECT_TRUE(entered.Given && !entered.Given->Ok());
        EXPECT_TRUE(said.Given && !said.Given->Ok && !said.Given->Why.empty());
        EXPECT_TRUE(claimed.Given && !claimed.Given->Ok && !claimed.Given->Why.empty());
        EXPECT_THAT(Ada.Friends->Friends(), SizeIs(1));
        EXPECT_THAT(Ada.Friends->Recent(), SizeIs(1));
        EXPECT_TRUE(Ada.Clans->Current() && Ada.Clans->Current()->InClan());
        EXPECT_TRUE(Ada.Referral->State());
        EXPECT_FALSE(SaveService::State().NickConflict);
    }
}
}
}
