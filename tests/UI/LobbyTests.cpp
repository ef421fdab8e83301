#include <gmock/gmock.h>

#include "Base/Crypto.h"
#include "Base/Format.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Modes/RoomSetup.h"
#include "Core/Net/RoomWire.h"
#include "Core/Social/PendingInvites.h"
#include "Engine/Scene/Scene.h"
#include "Kit/Texts/TrackInfo.h"
#include "Kit/Texts/TrackLines.h"
#include "Kit/Texts/TrackText.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/FakeClanService.h"
#include "Services/Backend/FakeFriendsService.h"
#include "Services/Backend/IInviteService.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/Net/RejoinStore.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "UI/Friends/FriendsSheet.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Lobby/LobbyText.h"
#include "UI/Lobby/OnlineMenu.h"
#include "UI/Lobby/RoomText.h"
#include "UI/Modes/StandingsSheet.h"
#include "UI/Rewards/DailySheet.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
using testing::ElementsAre;
using testing::IsEmpty;

// What the backend says of a room is up to the test.
class SpokenRoom final : public Services::Net::IRoomChannel
{
public:
    [[nodiscard]] bool Ready() const override { return IsReady; }
    [[nodiscard]] std::string UserId() const override { return "me"; }
    [[nodiscard]] std::string Room() const override { return _room; }
    void Create(const std::string& body, RoomAnswer done) override
    {
        Sent.push_back("create " + body);
        done("room", {});
    }
    void Queue(const std::string&, RoomAnswer done) override { done("league", {}); }
    void Join(const std::string& room, const std::map<std::string, std::string>&, ErrorAnswer done) override
    {
        if (!Refusal.empty())
            return done(Refusal);
        Sent.push_back("join " + room);
        _room = room;
        done({});
        Message(Core::Net::RoomOp::State, State);
    }
    void Send(Core::Net::RoomOp operation, const std::string& json) override
    {
        Sent.push_back(std::to_string(static_cast<std::int64_t>(operation)) + " " + json);
    }
    void LeaveRoom() override { _room.clear(); }
    void Servers(TextAnswer done) override { done({}); }

    std::string State;
    std::vector<std::string> Sent;
    std::string Refusal; // of whoever wants to join
    bool IsReady = true;

private:
    std::string _room;
};

class SpokenInvites final : public Services::Backend::IInviteService
{
public:
    using Invite = Core::Social::RaceInviteRef;
    std::vector<std::string> Sent; // to whom, and into which room
    bool Refuses = false;

    void Simulate(const Invite& invite) { _received(invite); }
    Event<const Invite&>& Received() override { return _received; }
    void Send(std::string friendId, std::string room, std::function<void(bool)> done) override
    {
        Sent.push_back(friendId + " " + room);
        done(!Refuses);
    }
    Invite TakePending() override { return nullptr; }

private:
    Event<const Invite&> _received;
};

class LobbyTest : public SheetTest
{
protected:
    LobbyTest()
    {
        L::Override(L::Language::Turkish);
        Services::PlayerProfile::SetNick("Deniz");
        Services::ServiceLocator::Register<Services::Backend::IFriendsService>(Friends);
        Services::ServiceLocator::Register<Services::Backend::IInviteService>(Invites);
        Open();
        Context.Toaster = std::make_unique<ToastView>(*Context.Root);
        Context.Net = &Scenes::Current().Add("Online").Add<Services::Net::NetService>();
        Context.Net->ConnectWith(Room);
        Menu = std::make_unique<OnlineMenu>(Context);
    }
    ~LobbyTest() override
    {
        L::Override(L::Language::Auto);
        Services::ServiceLocator::Clear();
    }

    void Say(std::string_view members, std::string_view more, std::string_view type = "priv")
    {
        Room->State = Format(R"({{"st":"lobby","t":"{0}","owner":"me","members":[{1}],"track":{{"w":2,"l":4}},)"
                             R"("match":{{"n":4,"f":0,"k":1}}{2}}})",
                             type, members, more);
        if (!Room->Room().empty())
            Room->Message(Core::Net::RoomOp::State, Room->State);
    }
    void Call(const std::string& nick, std::int64_t secondsAgo = 0) const // into their room
    {
        auto invite = std::make_shared<Core::Social::RaceInvite>();
        invite->FromId = invite->FromNick = nick;
        invite->RoomCode = nick + "'s";
        invite->SentUnix = InviteController::Now() - secondsAgo;
        Invites->Simulate(invite);
    }
    [[nodiscard]] std::string Read(std::string_view label) const
    {
        return Context.Root->Find<Ui::Label>(label)->Text();
    }

    std::shared_ptr<Tests::FakeFriendsService> Friends = std::make_shared<Tests::FakeFriendsService>();
    std::shared_ptr<SpokenInvites> Invites = std::make_shared<SpokenInvites>();
    std::shared_ptr<SpokenRoom> Room = std::make_shared<SpokenRoom>();
    std::unique_ptr<OnlineMenu> Menu;
};

const std::string Me = R"({"uid":"me","name":"Deniz","el":0})";
const std::string Ece = R"(,{"uid":"Ece","name":"Ece","el":3})";
const std::string ReadyCan = R"(,{"uid":"Can","name":"Can","el":4,"ready":true})";
const std::string Vote = R"(,"vote":{"w":[1,3,4],"l":[7,5,6],"left":9,"votes":{"Ece":2}})";

// What sends the player and Ece into a race.
std::string RaceOfTwo()
{
    const std::string key = Crypto::Base64Url(std::vector<std::uint8_t>(16, 7));
    return Format(R"({{"race":{{"w":2,"l":3,"s":7,"h":2,"d":3,"n":4,"f":0,"k":2,"ids":["me","Ece"],"names":["",""],)"
                  R"("looks":["",""],"e":[1,2],"parties":[0,1],"skills":[[25,8.3,0],[30,2,1]],"t":{0}}},"ticket":{{)"
                  R"("ticket":"v1.x","host":"127.0.0.1","rid":"r1","port":9,"slot":0,"exp":99,"slotKey":"{1}",)"
                  R"("roomKey":"{1}"}}}})",
                  std::int64_t{Core::Net::RoomWire::DataLock}, key);
}
}

TEST_F(LobbyTest, TellsWhatARoomOfFriendsWaitsFor)
{
    Say(Me, "");
    Context.Lobby->OpenRoom();
    const struct
    {
        std::string Members;
        std::string More;
        std::string Status;
    } cases[] = {
        {Me, "", "Arkadaşlarını çağır · en az 2 kişi"},
        {Me + Ece, "", "0 / 2 hazır · sen ve Ece bekleniyor"},
        {Me + Ece + ReadyCan, "", "1 / 3 hazır · sen ve Ece bekleniyor"},
        {Me + Ece, R"(,"cd":3)", "Herkes hazır"},
    };
    for (const auto& [members, more, status] : cases)
    {
        Say(members, more);
        Frames(2);
        EXPECT_EQ(Read("lobby-status"), status);
    }
    Say(Me + Ece, "");
    Room->IsReady = false; // the backend is gone, the room isn't
    Seconds(1.1);
    EXPECT_EQ(Read("lobby-status"), "Bağlanıyor…");
    Press("lobby-ready");
    EXPECT_EQ(Context.Toaster->Newest(), "Bağlanıyor…");
    Seconds(9);
    EXPECT_TRUE(Context.Root->Find("lobby-bots")->IsShown());
    EXPECT_FALSE(Context.Root->Find("lobby-retry")->IsShown()) << "the way back is open";
    Room->IsReady = true;
    Seconds(1.1);
    EXPECT_FALSE(Context.Root->Find("lobby-bots")->IsShown());
    EXPECT_TRUE(Context.Root->Find("lobby-ready")->IsShown());
}

TEST_F(LobbyTest, OffersWhoComesBackToTheAppNoOtherRaceBeforeTheRoomIsThereAgain)
{
    Say(Me + Ece, "");
    Context.Lobby->OpenRoom();
    Seconds(1);
    Services::AppLifecycle::PauseChanged()(true);
    Room->IsReady = false;
    Seconds(30);
    Services::AppLifecycle::PauseChanged()(false);
    Frames(2);
    EXPECT_FALSE(Context.Root->Find("lobby-bots")->IsShown());
    EXPECT_TRUE(Context.Root->Find("lobby-ready")->IsShown());
}

TEST_F(LobbyTest, TheSecondOfTwoQuickTapsThatCloseASheetDoesNotLeaveTheRoom)
{
    Say(Me + Ece, "");
    Context.Lobby->OpenRoom();
    auto& friends = Context.Nav.Add<FriendsSheet>(Context);
    friends.Open();
    Seconds(1);
    const Vec2 close = Context.Root->Find("friends-close")->WorldRect().Center();
    Tap(close);
    Frames(15);
    Tap(close);
    EXPECT_FALSE(friends.IsOpen());
    EXPECT_TRUE(Context.Lobby->IsOpen());
    friends.Open();
    Seconds(1);
    for (int press = 0; press < 2; ++press)
    {
        Context.Nav.Back(); // as a key does
        Frames(10);
    }
    EXPECT_FALSE(friends.IsOpen());
    EXPECT_TRUE(Context.Lobby->IsOpen());
    Seconds(0.5);
    Tap(close); // where the lobby has its own way back
    EXPECT_FALSE(Context.Lobby->IsOpen());
}

TEST_F(LobbyTest, TriesAgainToGetIntoTheSameRoom)
{
    Core::Modes::RoomSetup setup(5, 1, 0, 2);
    setup.SetSeats(3);
    setup.SetSingle(3, 7);
    auto& lobby = *Context.Lobby;
    const struct
    {
        std::function<void()> Enter;
        std::string Asked; // of the backend
    } ways[] = {
        {[&] { lobby.OpenFriendlyRoom(setup); }, R"({"w":3,"l":7,"n":3)"},
        {[&] { lobby.OpenClanRoom(); }, R"("clan":true)"},
        {[&] { lobby.JoinInvite("Ece's", ""); }, "join Ece's"},
    };
    for (const auto& [enter, asked] : ways)
    {
        Say(Me, "");
        Room->IsReady = false;
        enter();
        Seconds(9);
        Press("lobby-retry");
        EXPECT_EQ(Read("lobby-status"), "Bağlanıyor…");
        Room->Sent.clear();
        Room->IsReady = true;
        Room->ReadyChanged();
        Seconds(1.1);
        EXPECT_THAT(Room->Sent, testing::Contains(testing::HasSubstr(asked)));
        EXPECT_FALSE(Context.Root->Find("lobby-retry")->IsShown());
        Room->Left("closed");
        Seconds(2.1);
        EXPECT_EQ(Read("lobby-status"), "Oda kapandı");
        EXPECT_TRUE(Context.Root->Find("lobby-retry")->IsShown());
    }
}

TEST_F(LobbyTest, CallsWhoDidNotHearThatTheirPartyGoesIntoTheLeague)
{
    Say(Me + Ece + ReadyCan, "");
    Context.Lobby->OpenRoom();
    Seconds(1);
    Press("lobby-party");
    Say(Me + Ece, "", "pub");
    Seconds(3);
    EXPECT_THAT(Invites->Sent, IsEmpty()) << "he may be on his way";
    Seconds(5);
    EXPECT_THAT(Invites->Sent, ElementsAre("Can league"));
}

TEST_F(LobbyTest, CallsNobodyOfAPartyThatItsLeaderHasGivenUp)
{
    auto& lobby = *Context.Lobby;
    const struct
    {
        std::string_view Next; // room
        std::function<void()> GiveUp;
    } ways[] = {
        {"priv", [&] { lobby.JoinInvite("Ece's", ""); }},
        {"pub",
         [&]
         {
             lobby.Close();
             Seconds(1.1);
             lobby.OpenQuickMatch();
         }},
    };
    for (const auto& [next, giveUp] : ways)
    {
        Say(Me + Ece + ReadyCan, "");
        lobby.OpenRoom();
        Seconds(1);
        Press("lobby-party");
        Say(Me, "", next);
        giveUp();
        Seconds(8);
        EXPECT_THAT(Invites->Sent, IsEmpty()) << next;
        lobby.Close();
    }
}

TEST_F(LobbyTest, OffersWhoWasKeptFromALeagueRaceTheNextOne)
{
    Say(Me + Ece, "", "pub");
    Context.Lobby->OpenQuickMatch();
    Seconds(1.1);
    EXPECT_FALSE(Context.Root->Find("lobby-retry")->IsShown());
    Room->State.replace(Room->State.find("lobby"), 5, "post");
    Room->Message(Core::Net::RoomOp::State, Room->State);
    Frames(2);
    EXPECT_EQ(Read("lobby-status"), "Yarış bitti");
    Room->Sent.clear();
    Press("lobby-retry");
    EXPECT_THAT(Room->Sent, testing::Contains("join league"));
}

TEST_F(LobbyTest, TellsWhoLeavesTheRoomButNotThatAllHaveWhenThePlayerDoes)
{
    Say(Me + Ece + ReadyCan, "");
    Context.Lobby->OpenRoom();
    Seconds(1);
    EXPECT_EQ(Context.Toaster->Newest(), "") << "they were here before the player";
    Say(Me + Ece, "");
    EXPECT_EQ(Context.Toaster->Newest(), "Can ayrıldı");
    Context.Lobby->JoinInvite("another", "");
    EXPECT_EQ(Context.Toaster->Newest(), "Can ayrıldı");
    Room->LeaveRoom(); // what it says next is heard in the other one
    Say(Me, "", "pub");
    Room->Message(Core::Net::RoomOp::Follow, R"({"room":"0a1b2c3d-0000-4000-8000-0123456789ab.league"})");
    EXPECT_EQ(Context.Toaster->Newest(), "Parti Lig Yarışı'na giriyor…") << "Ece comes after them";
}

TEST_F(LobbyTest, SaysThatThereIsNoConnectionAndGoesOnOnceThereIs)
{
    Room->IsReady = false;
    Say(Me, "", "pub");
    Context.Lobby->OpenQuickMatch();
    EXPECT_EQ(Read("lobby-status"), "Bağlanıyor…");
    Seconds(14);
    EXPECT_EQ(Read("lobby-status"), "Bağlanamadı: Bağlantı yok");
    EXPECT_FALSE(Context.Root->All("seat-plate")[1]->IsShown()) << "nobody is searched for";
    Room->IsReady = true;
    Room->ReadyChanged();
    Seconds(1.1);
    EXPECT_EQ(Read("lobby-status"), "4 kişi olunca başlar");
    EXPECT_TRUE(Context.Root->All("seat-plate")[1]->IsShown());
}

TEST_F(LobbyTest, SendsAVoteOnceAndShowsTheTrackThatWonBeforeTheRace)
{
    Say(Me + Ece, Vote, "pub");
    Context.Lobby->OpenQuickMatch();
    Seconds(1);
    auto* const cards = Context.Root->Find("lobby-vote-cards");
    ASSERT_EQ(cards->Children().size(), 3U);
    Room->Sent.clear();
    for (int i = 0; i < 2; ++i)
        Tap(cards->Children()[1]->WorldRect().Center());
    EXPECT_THAT(Room->Sent, ElementsAre(testing::StartsWith("3 ")));
    EXPECT_TRUE(cards->Children()[1]->HasClass("vote-slot--mine"));

    int races = 0;
    EXPECT_FALSE(Context.Lobby->TryRevealVote({0, 1, true}, [&races] { ++races; })) << "nobody could vote for it";
    EXPECT_TRUE(Context.Lobby->TryRevealVote({4, 6, true}, [&races] { ++races; }));
    EXPECT_TRUE(cards->Children()[2]->HasClass("vote-slot--won"));
    Seconds(1.8);
    EXPECT_EQ(races, 0);
    Seconds(0.4);
    EXPECT_EQ(races, 1);

    Say(Me + Ece, Vote, "pub");
    Seconds(1.1);
    Say(Me + Ece, "", "pub");
    Seconds(3.5);
    EXPECT_FALSE(Context.Lobby->TryRevealVote({4, 6, true}, [] {})) << "long after the vote";
}

// Whether the backend says that it is away, or nothing comes from it any more.
TEST_F(LobbyTest, PromisesNoRaceWithoutALine)
{
    const struct
    {
        std::string_view Type;
        std::string More;
        std::string_view Promise;
    } rooms[] = {{"pub", Vote, "lobby-vote"}, {"priv", R"(,"cd":3)", "lobby-countdown"}};
    for (const auto& [type, more, promise] : rooms)
        for (const bool isSilent : {false, true})
        {
            SCOPED_TRACE(Format("{0} {1}", type, isSilent));
            Say(Me + ReadyCan, more, type);
            type == "pub" ? Context.Lobby->OpenQuickMatch() : Context.Lobby->OpenRoom();
            Seconds(1);
            const Ui::Element& shown = *Context.Root->Find(promise);
            EXPECT_TRUE(shown.IsShown());
            Room->IsReady = isSilent;
            Seconds(isSilent ? 5 : 1.1);
            EXPECT_FALSE(shown.IsShown());
            EXPECT_EQ(Read("lobby-status"), "Bağlanıyor…");
            Seconds(9);
            EXPECT_TRUE(Context.Root->Find("lobby-bots")->IsShown());
            Room->IsReady = true;
            Say(Me + ReadyCan, more, type);
            Frames(2);
            EXPECT_TRUE(shown.IsShown());
            EXPECT_FALSE(Context.Root->Find("lobby-bots")->IsShown());
            Context.Lobby->Close();
        }
}

TEST_F(LobbyTest, TellsWhoAwaitsTheLeaderThatTheLineIsGone)
{
    const std::string party = R"(,"party":"Ece"})";
    Say(Me.substr(0, Me.size() - 1) + party + Ece.substr(0, Ece.size() - 1) + party, "", "pub");
    Context.Lobby->OpenQuickMatch();
    ASSERT_TRUE(Context.Net->AwaitLeader());
    Seconds(1.1);
    EXPECT_THAT(Read("lobby-status"), testing::HasSubstr("Ece"));
    Room->IsReady = false;
    Seconds(1.1);
    EXPECT_EQ(Read("lobby-status"), "Bağlanıyor…");
}

TEST_F(LobbyTest, ARevealThatIsLeftStartsNoRace)
{
    Say(Me + Ece, Vote, "pub");
    Context.Lobby->OpenQuickMatch();
    Seconds(1);
    int races = 0;
    ASSERT_TRUE(Context.Lobby->TryRevealVote({1, 7, true}, [&races] { ++races; }));
    Context.Lobby->Close();
    Seconds(3);
    EXPECT_EQ(races, 0);
    EXPECT_THAT(Room->Room(), IsEmpty());
}

TEST_F(LobbyTest, ARaceThatStartsBehindTheCurtainIsNotMissed)
{
    Say(Me + Ece, "");
    Context.Lobby->OpenRoom();
    int races = 0;
    Context.PlayOnline = [&races] { ++races; };
    const auto flow = std::make_shared<Services::SceneFlow>();
    Services::ServiceLocator::Register(flow);

    const Task<> load = flow->LoadAsync(Core::GameScene::MainMenu);
    Room->Message(Core::Net::RoomOp::Race, RaceOfTwo());
    ASSERT_TRUE(Context.Net->Start());
    Context.Nav.Back(); // meant for what was there before the curtain
    Menu->Frame();
    EXPECT_EQ(races, 0);
    Scenes::Define("MainMenu", [](Scene&) {});
    for (int frame = 0; frame < 100 && !load.IsDone(); ++frame)
        Frames(1);
    Menu->Frame();
    Menu->Frame();
    EXPECT_EQ(races, 1);
    Menu.reset();
    Menu = std::make_unique<OnlineMenu>(Context); // one that opens only after the start
    Menu->ReturnToRoom();
    EXPECT_EQ(Context.Toaster->Newest(), "");
    Menu->Frame();
    EXPECT_EQ(races, 2);
}

TEST_F(LobbyTest, WhoLeavesTheFirstRaceOfASeriesComesBackToTheOthersAndNotToAnEmptyTable)
{
    auto& table = Context.Nav.Add<StandingsSheet>(Context);
    for (const int played : {0, 1})
    {
        Say(Me + Ece, Format(R"(,"series":{{"played":{0},"plan":{{"pick":0,"worlds":[0,2,1],"levels":[2,4,5]}},)"
                             R"("rows":[{{"id":"me","name":"Deniz","points":{0},"wins":0,"bot":false}}]}})",
                             played));
        Context.Lobby->OpenRoom();
        Seconds(1.1);
        Menu->ReturnToRoom();
        EXPECT_EQ(table.IsOpen(), played > 0);
    }
    const Ref<Ui::Element> row(Context.Root->Find("standings-rows")->Child(0));
    Room->Message(Core::Net::RoomOp::State, Room->State); // as in every second of a break
    Frames(2);
    EXPECT_TRUE(row.Get()) << "whoever was pressing it loses the tap";
}

// ---- Invitations

TEST_F(LobbyTest, CallsAFriendOnceThereIsARoomAndSaysAtOnceWhoCannotCome)
{
    using Core::Social::FriendState;
    Friends->Put("Ece", FriendState::Friend, Core::Social::Presence::Online);
    Friends->Put("Can", FriendState::Friend, Core::Social::Presence::Offline);
    Friends->Put("Mert", FriendState::Friend, Core::Social::Presence::Racing);
    auto& invites = *Context.Invites;
    for (const auto& [nick, why] : {std::pair{"Can", "Can çevrim dışı"}, {"Mert", "Mert şu an yarışta"}})
    {
        invites.InviteFriend({nick, nick});
        EXPECT_EQ(Context.Toaster->Newest(), why);
        EXPECT_FALSE(Context.Lobby->IsOpen());
    }

    Say(Me, "");
    Friends->Put("Ada", FriendState::Friend, Core::Social::Presence::InLobby);
    invites.InviteFriend({"Ada", "Ada"});
    invites.InviteFriend({"Ece", "Ece"}); // before the room is there: the newest wish counts
    Seconds(1.5);
    EXPECT_THAT(Invites->Sent, ElementsAre("Ece room"));
    EXPECT_EQ(Context.Toaster->Newest(), "Ece çağrıldı");
    EXPECT_EQ(Read("lobby-status"), "Ece bekleniyor");
    Seconds(10);
    EXPECT_EQ(Invites->Sent.size(), 1U);

    Say(Me + R"(,{"uid":"a"},{"uid":"b"},{"uid":"c"})", "");
    invites.InviteFriend({"Ece", "Ece"});
    EXPECT_EQ(Context.Toaster->Newest(), "Oda dolu");
    EXPECT_EQ(Invites->Sent.size(), 1U);
}

TEST_F(LobbyTest, CallsNobodyWhoIsThereAlready)
{
    using Core::Social::FriendState;
    Friends->Put("Ece", FriendState::Friend, Core::Social::Presence::InLobby);
    ASSERT_TRUE(Context.Invites->RaceWith({"Ece", "Ece"}));
    Say(Me, "");
    Context.Lobby->OpenFriendlyRoom(Core::Modes::RoomSetup(5, 1, 0, 2));
    Seconds(1.1);
    auto& panel = Context.Lobby->Invites();
    EXPECT_TRUE(panel.IsOpen());
    Say(Me + Ece, "");
    Seconds(1.1);
    EXPECT_FALSE(panel.IsOpen()) << "it lies over READY";
    panel.SetOpen(true);
    EXPECT_TRUE(panel.IsOpen());
    EXPECT_EQ(Read("lobby-invite-sub"), "Çevrim içi arkadaşların odada");
    EXPECT_FALSE(Context.Invites->RaceWith({"Ece", "Ece"}));

    Say(Me + Ece, "", "pub"); // where a call would need another room
    Context.Lobby->OpenQuickMatch();
    Seconds(1.1);
    Room->Sent.clear();
    Context.Invites->InviteFriend({"Ece", "Ece"}); // by a button that was drawn before she came
    Seconds(1.1);
    EXPECT_THAT(Room->Sent, testing::Not(testing::Contains(testing::HasSubstr("create"))));
}

TEST_F(LobbyTest, AnAcceptedCallLeadsIntoTheRoomOfWhoCalled)
{
    auto& invites = *Context.Invites;
    invites.Start();
    Say(Me + Ece, "");
    Room->IsReady = false;
    Friends->Put("Can", Core::Social::FriendState::Friend, Core::Social::Presence::Online);
    invites.InviteFriend({"Can", "Can"}); // into a room that doesn't come about
    Seconds(0.5);
    Call("Ece");
    Seconds(0.5);
    Press("invite-join");
    Room->IsReady = true;
    Room->ReadyChanged();
    Seconds(1);
    EXPECT_EQ(Room->Room(), "Ece's");
    EXPECT_THAT(Invites->Sent, IsEmpty()) << "it isn't the player's room";

    // The friends' sheet shows a call as soon as it comes.
    auto& friends = Context.Nav.Add<FriendsSheet>(Context);
    friends.Open();
    Seconds(0.5);
    Call("Ada");
    PressText("KATIL");
    Seconds(0.5);
    EXPECT_FALSE(friends.IsOpen());
    EXPECT_EQ(Room->Room(), "Ada's");
    Call("Ada");
    Seconds(1.5);
    EXPECT_EQ(InviteController::Inbox().LiveCount(), 0U) << "the player is there";

    // What there was no time for can be answered by a call of the player's own.
    Context.Lobby->Close();
    Call("Can", 55);
    ASSERT_EQ(InviteController::Inbox().Missed().size(), 1U);
    Say(Me, "");
    invites.RaceWith({"Can", "Can"})->Go();
    Seconds(1.5);
    EXPECT_THAT(Invites->Sent, ElementsAre("Can room"));
    EXPECT_THAT(InviteController::Inbox().Missed(), IsEmpty());
}

TEST_F(LobbyTest, ATapInTheListOfFriendsCallsWhomItMeantWhoeverComesOrGoes)
{
    using Core::Social::FriendState;
    using Core::Social::Presence;
    for (const char* const nick : {"Ada", "Ece", "Can"})
        Friends->Put(nick, FriendState::Friend, Presence::Online);
    Say(Me, "");
    Context.Lobby->OpenRoom();
    Seconds(1);
    if (!Context.Root->Find("lobby-invite-panel")->IsShown())
        Press("lobby-invite");
    Seconds(0.5);
    const auto rows = Context.Root->Find("lobby-invite-list")->All("friends__row");
    ASSERT_EQ(rows.size(), 3U);
    const Vec2 can = rows[2]->FindClass("friends__action")->WorldRect().Center();
    Friends->Put("Ada", FriendState::Friend, Presence::Offline); // behind the others, too
    Say(Me + Ece, "");
    Friends->Put("Efe", FriendState::Friend, Presence::Online);
    Frames(2);
    Tap(can);
    EXPECT_THAT(Invites->Sent, ElementsAre("Can room"));
}

TEST_F(LobbyTest, CallsAgainWhomTheCallHasNotReached)
{
    Friends->Put("Ada", Core::Social::FriendState::Friend, Core::Social::Presence::Online);
    Say(Me, "");
    Context.Lobby->OpenRoom();
    Seconds(1);
    const auto callFirst = [this]
    {
        Frames(2);
        Tap(Context.Root->Find("lobby-invite-list")->FindClass("friends__action")->WorldRect().Center());
    };
    if (!Context.Root->Find("lobby-invite-panel")->IsShown())
        Press("lobby-invite");
    Invites->Refuses = true;
    callFirst();
    EXPECT_EQ(Context.Toaster->Newest(), "Ada çağrılamadı, tekrar dene");
    Invites->Refuses = false;
    callFirst();
    PlaceOf("Çağrıldı ✓");
    EXPECT_THAT(Invites->Sent, ElementsAre("Ada room", "Ada room"));

    // Whoever leaves before the room is there calls nobody into the next one.
    Context.Lobby->Close();
    Room->IsReady = false;
    Context.Invites->InviteFriend({"Ada", "Ada"});
    Context.Lobby->Close();
    Room->IsReady = true;
    Context.Lobby->OpenRoom();
    Seconds(2);
    EXPECT_EQ(Invites->Sent.size(), 2U);
}

TEST_F(LobbyTest, HearsNoMoreOfWhoIsBlockedAndKeepsACallThatCannotBeAnsweredYet)
{
    auto& invites = *Context.Invites;
    auto& inbox = InviteController::Inbox();
    inbox = {};
    invites.Start();
    Friends->Put("Can", Core::Social::FriendState::Friend, Core::Social::Presence::Offline);
    Call("Can", 55);
    ASSERT_EQ(inbox.Missed().size(), 1U);
    invites.CallBack(inbox.Missed()[0]);
    EXPECT_EQ(Context.Toaster->Newest(), "Can çevrim dışı");
    EXPECT_EQ(inbox.Missed().size(), 1U);

    Call("Ada");
    Call("Ece");
    for (const char* const nick : {"Ada", "Can"})
        Friends->Block(nick);
    EXPECT_THAT(inbox.Missed(), IsEmpty());
    ASSERT_EQ(inbox.LiveCount(), 1U);
    EXPECT_EQ(inbox.Active()->FromId, "Ece");
    Call("Ada");
    EXPECT_EQ(inbox.LiveCount(), 1U);
    inbox = {};
}

TEST_F(LobbyTest, AnswersOneCallByTwoQuickTaps)
{
    auto& inbox = InviteController::Inbox();
    inbox = {};
    Context.Invites->Start();
    for (const char* const nick : {"Ece", "Ada", "Can"})
        Call(nick);
    Seconds(0.5);
    const Vec2 join = PlaceOf("KATIL");
    Say(Me, "");
    Tap(join);
    Tap(join);
    Seconds(1);
    EXPECT_EQ(Room->Room(), "Ece's");
    EXPECT_EQ(inbox.LiveCount(), 2U);
    inbox = {};
}

TEST_F(LobbyTest, ACallTakesNobodyOutOfARaceThatStarts)
{
    InviteController::Inbox() = {};
    Context.Invites->Start();
    Say(Me + Ece, "", "pub");
    Context.Lobby->OpenQuickMatch();
    Call("Can");
    Seconds(1);
    const Vec2 join = PlaceOf("KATIL");
    Room->Message(Core::Net::RoomOp::Race, RaceOfTwo());
    Tap(join); // just as it starts
    Seconds(1.5);
    EXPECT_EQ(Room->Room(), "league");
    EXPECT_FALSE(Context.Root->Find("invite-card")->IsShown());
    InviteController::Inbox() = {};
}

TEST_F(LobbyTest, ShowsAtOnceThatThePlayerIsReadyUnlessTheRoomKeepsSayingOtherwise)
{
    Say(Me + Ece, "");
    Context.Lobby->OpenRoom();
    Seconds(1.1);
    Press("lobby-ready");
    Press("lobby-ready"); // a double tap
    EXPECT_EQ(Read("lobby-ready-text"), "HAZIRIM ✓");
    EXPECT_EQ(Read("lobby-status"), "1 / 2 hazır · Ece bekleniyor");
    Say(Me + ReadyCan, ""); // and hasn't heard of it
    Frames(2);
    EXPECT_EQ(Read("lobby-ready-text"), "HAZIRIM ✓");
    Seconds(6);
    EXPECT_EQ(Read("lobby-ready-text"), "HAZIR");
}

TEST_F(LobbyTest, LooksForAnotherRaceForALeaderWhoseRoomIsGone)
{
    Say(R"({"uid":"me","name":"Deniz","el":0,"party":"me"},{"uid":"Ece","name":"Ece","el":3,"party":"me"})", "", "pub");
    Context.Lobby->OpenQuickMatch();
    Seconds(1.1);
    std::string race = RaceOfTwo();
    Room->Message(Core::Net::RoomOp::Race, race.insert(race.find(R"("w":2)"), R"("mode":"pub",)"));
    ASSERT_EQ(Context.Net->PartyMatesInRoom(), 1);
    Room->Left("closed"); // as after a restart of the server
    Context.Net->EndRace();
    Context.Net->ApplyPending();
    Room->Sent.clear();
    Menu->Rematch(Services::GameSession::Current());
    Seconds(1.1);
    EXPECT_THAT(Room->Sent, testing::Contains("join league"));
    EXPECT_EQ(Context.Net->State(), Services::Net::NetState::Lobby);
}

TEST_F(LobbyTest, ALateTicketTakesNobodyOutOfAnotherRoom)
{
    const auto clans = std::make_shared<Tests::FakeClanService>();
    Services::ServiceLocator::Register<Services::Backend::IClanService>(clans);
    clans->Ticket.Ok = true;
    clans->Ticket.Room = "clan's";
    clans->Ticket.Invite = "in";
    const auto call = std::make_shared<Core::Social::RaceInvite>();
    call->FromId = "Ece";
    call->RoomCode = "clan's";
    call->Clan = true;
    Say(Me, "");
    Context.Invites->Accept(call);
    Seconds(1);
    Context.Lobby->JoinInvite("Can's", "");
    Seconds(1);
    clans->AnswerAll();
    Seconds(1);
    EXPECT_EQ(Room->Room(), "Can's");

    Context.Invites->Accept(call);
    clans->AnswerAll();
    Seconds(1);
    EXPECT_EQ(Room->Room(), "clan's");

    clans->Ticket.Invite.clear(); // for who is inside already
    Room->Sent.clear();
    Context.Invites->Accept(call);
    clans->AnswerAll();
    Seconds(1);
    EXPECT_EQ(Room->Room(), "clan's");
    EXPECT_THAT(Room->Sent, IsEmpty()) << "nobody is put out of the room";
}

TEST_F(LobbyTest, CallsFromHomeWhomTheFingerIsOnWhoeverElseComes)
{
    Context.OpenFriends = [] {};
    HomeScreen home(Context);
    Friends->Put("Ada", Core::Social::FriendState::Friend, Core::Social::Presence::Online);
    for (const char* const part : {"menu__header", "friends", "friends-faces", "friends-strip"})
        if (auto* const shown = Context.Root->Find(part))
            shown->RemoveClass("hidden");
    Seconds(0.5);
    Say(Me, "");
    const Vec2 ada = Context.Root->FindClass("home__facebtn")->WorldRect().Center();
    Panel.PointerDown(0, ada);
    Friends->Put("Ece", Core::Social::FriendState::Friend, Core::Social::Presence::Online);
    Frames(1);
    Panel.PointerUp(0, ada);
    Seconds(1.5);
    EXPECT_THAT(Invites->Sent, ElementsAre("Ada room"));
    EXPECT_EQ(Context.Root->Find("friends-faces")->Count(), 2);
}

TEST_F(LobbyTest, SaysAtOnceWhyAFriendsRoomCannotBeEntered)
{
    for (const auto& [refusal, why] :
         {std::pair{"full", "Oda dolu"}, {"version", "Güncelleme gerekli"}, {"racing", "Yarış sürüyor, bitince dene"}})
    {
        Room->Refusal = refusal;
        Context.Lobby->JoinInvite("Ece's", "");
        Frames(2);
        EXPECT_EQ(Read("lobby-status"), std::string("Bağlanamadı: ") + why);
    }
}

TEST_F(LobbyTest, WordsRefusalsAndRacesThatWereLeft)
{
    EXPECT_EQ(RoomText::For("full"), "Oda dolu");
    EXPECT_EQ(RoomText::For("moved"), "");
    EXPECT_EQ(RoomText::For("what nobody knows"), "Sunucuya ulaşılamadı");
    EXPECT_EQ(RoomText::RaceExit("", 0), "");
    EXPECT_EQ(RoomText::RaceExit("", -12), "Yarıştan ayrıldın · -12 puan");
    EXPECT_EQ(RoomText::RaceExit("Bağlantı koptu", -12), "Bağlantı koptu · -12 puan");
}

TEST_F(LobbyTest, BringsTheDaysGiftsOnceThereIsNoWayBackIntoARace)
{
    Services::SaveService::State().RacesPlayed = 100;
    auto& gifts = Context.Nav.Add<DailySheet>(Context);
    Core::Net::RejoinRecord race;
    race.Start.PlayerCount = 2;
    race.Start.RoomId = 7;
    race.Start.ServerHost = "127.0.0.1";
    Services::Net::RejoinStore::Save(race);
    auto* const plate = Context.Root->Find("profile");
    ASSERT_TRUE(plate);
    plate->Set(&Ui::Style::Translate, {0.0f, -300.0f}); // home is still coming in
    ASSERT_TRUE(Menu->Start());
    const auto wait = [this](double seconds)
    {
        for (int i = 0; i < seconds * 60; ++i)
        {
            Frames(1);
            Menu->Frame();
            Context.Sight.Look(false);
        }
    };
    const auto home = Context.Sight.Whenever([&] { gifts.OpenIfDue(); });
    Call("Ece");
    wait(0.2);
    plate->Unset(&Ui::Style::Translate);
    wait(1);
    EXPECT_GT(Context.Root->Find("rejoin-card")->WorldRect().Y, plate->WorldRect().Bottom());
    EXPECT_EQ(Read("rejoin-sub"), "bağlanılıyor…");
    EXPECT_FALSE(Context.Root->Find("invite-card")->IsShown()) << "whoever joins her loses the race";
    EXPECT_FALSE(gifts.IsOpen());
    auto& friends = Context.Nav.Add<FriendsSheet>(Context);
    for (const bool isRead : {true, false}) // what lies below the offer
    {
        isRead ? friends.Open() : friends.Hide();
        wait(0.5);
        EXPECT_EQ(Context.Root->Find("rejoin-card")->IsShown(), !isRead);
    }
    wait(20); // and no relay answers
    EXPECT_EQ(Context.Toaster->Newest(), "Sunucuya ulaşılamadı");
    EXPECT_TRUE(gifts.IsOpen());
}

TEST(TrackInfoTest, RoundsAsPlayersReadIt)
{
    L::Override(L::Language::Turkish);
    EXPECT_EQ(TrackInfo::Km(1234), "1,2 km");
    EXPECT_EQ(TrackInfo::Duration(1234), "~2 dk 3 sn");
    for (const auto& [meters, text] :
         {std::pair{0.0f, "~1 dk"}, {900.0f, "~2 dk"}, {1500.0f, "~2 dk"}, {2100.0f, "~4 dk"}})
        EXPECT_EQ(TrackInfo::Minutes(meters), text) << meters;
    EXPECT_EQ(TrackInfo::Median({}), 0);
    EXPECT_EQ(TrackInfo::Median({9, 1, 5}), 5);
    EXPECT_EQ(TrackInfo::Median({9, 1, 5, 6}), 5.5f);
    L::Override(L::Language::Auto);
}

TEST_F(LobbyTest, OffersARaceAgainstBotsWhileThereIsNoConnection)
{
    std::vector<std::string> raced;
    Context.Play = [&](const std::string& title, const std::string&) { raced.push_back(title); };
    Room->IsReady = false;
    Context.Lobby->OpenQuickMatch();
    const auto reads = [this](std::string_view text)
    {
        return std::ranges::any_of(Context.Root->All<Ui::TextElement>(),
                                   [text](const auto* label) { return label->IsShown() && label->Text() == text; });
    };
    for (const double wait : {1, 9})
    {
        Seconds(wait);
        EXPECT_TRUE(reads("Deniz")) << wait;
        EXPECT_FALSE(reads("OYUNCU ARANIYOR")) << wait;
        EXPECT_EQ(reads("BOTLARLA YARIŞ"), wait > 1);
    }
    Press("lobby-retry");
    Seconds(9);
    int homes = 0;
    const Subscription home = Context.Nav.HomeShown.Subscribe([&] { ++homes; });
    Press("lobby-bots");
    EXPECT_EQ(raced.size(), 1U);
    EXPECT_EQ(homes, 0) << "home doesn't show before the curtain comes";
    const auto& session = Services::GameSession::Current();
    EXPECT_TRUE(session.SelectedLevel.Free && session.SelectedLevel.HasTrack());
    EXPECT_GT(session.Match.BotCount(1), 0);
    EXPECT_FALSE(Context.Lobby->IsOpen());
}

TEST_F(LobbyTest, RacesBotsOnTheTrackThatItShows)
{
    Context.Play = [](const std::string&, const std::string&) {};
    Room->IsReady = false;
    Core::Modes::RoomSetup series(5, 1, 0, 2);
    series.SetTournament(true);
    const auto week = Core::Meta::LiveCupMirror::Current(Services::SaveService::State(), Services::MetaProgress::Week(),
                                                         Services::MetaProgress::Config());
    const struct
    {
        std::function<void()> Open;
        Core::LevelRef Track;
    } rooms[] = {
        {[&] { Context.Lobby->OpenFriendlyRoom(series); }, {series.List().WorldAt(0), series.List().LevelAt(0), true}},
        {[&] { Context.Lobby->OpenCupMatch(); }, {week.TrackWorld, week.TrackLevel, true}}};
    for (const auto& [open, track] : rooms)
    {
        open();
        Seconds(9);
        EXPECT_EQ(Read("lobby-track-title"), TrackText::Title(track));
        Press("lobby-bots");
        const auto& raced = Services::GameSession::Current().SelectedLevel;
        EXPECT_EQ(std::pair(raced.WorldIndex, raced.LevelIndex), std::pair(track.WorldIndex, track.LevelIndex));
    }
}

// Whatever three tracks there are to choose from.
TEST_F(LobbyTest, ShowsEveryHintOfAVoteInsideItsCard)
{
    L::Override(L::Language::English);
    Context.Lobby->OpenQuickMatch();
    for (int first = 0; first < 50; first += 3)
    {
        const auto level = [first](int i) { return std::min(first + i, 49); };
        Say(Me + Ece,
            Format(R"(,"vote":{{"w":[{0},{1},{2}],"l":[{3},{4},{5}],"left":9,"votes":{{}}}})", level(0) / 10,
                   level(1) / 10, level(2) / 10, level(0) % 10 + 1, level(1) % 10 + 1, level(2) % 10 + 1),
            "pub");
        Seconds(0.6);
        const auto cards = Context.Root->All("vote-card__body");
        ASSERT_EQ(cards.size(), 3U);
        for (auto* const card : cards)
            for (const auto* const part : card->All<Ui::Label>("vote-card__text"))
                EXPECT_LE(part->WorldRect().Right(), card->WorldRect().Right()) << part->Text();
    }
}

TEST(TrackLinesTest, KeepsTheCommaWithTheKeyWords)
{
    using TrackLines::Line;
    EXPECT_EQ(TrackLines::Split("x", "[Göçük]: Kaya ya da Hız"), (Line{"x", "", "Göçük:", "Kaya ya da Hız"}));
    EXPECT_EQ(TrackLines::Split("x", "Oda dolunca [parkur oylaması]"),
              (Line{"x", "Oda dolunca", "parkur oylaması", ""}));
    EXPECT_EQ(TrackLines::Split("x", "kein Wort"), (Line{"x", "kein Wort", "", ""}));
}
}
