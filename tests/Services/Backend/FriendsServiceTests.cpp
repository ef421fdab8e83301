#include "Base/Files.h"
#include "Core/Social/FriendCode.h"
#include "Core/Social/NickRules.h"
#include "Engine/Device/Device.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/Backend/NakamaFriendsService.h"
#include "Services/Backend/ScriptedBackend.h"
#include "Services/PlayerSettings.h"
#include "Services/ServicesTest.h"

namespace Tornik::Services::Backend
{
namespace
{
using Core::Social::FriendState;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

PlayerCard Player(std::string id, std::string nick = "Ali")
{
    return {std::move(id), std::move(nick), 0, 1000};
}
std::string Row(std::string_view id, std::string_view nick, int state)
{
    return R"({"card":{"id":")" + std::string(id) + R"(","nick":")" + std::string(nick) + R"("},"state":)" +
           std::to_string(state) + "}";
}
template <typename List>
std::string Names(const List& list)
{
    std::string names;
    for (const auto& item : list)
        if constexpr (requires { item.Card; })
            names += item.Card.Nick + std::to_string(static_cast<int>(item.State)) + " ";
        else
            names += item.Id + " ";
    return names;
}

class FriendsServiceTest : public Tests::ServicesTest
{
protected:
    void SetLists(const std::string& rows, const std::string& blocked = "")
    {
        Backend->Answers["friends"] = Backend->Answer(R"({"friends":[)" + rows + R"(],"blocked":[)" + blocked + "]}");
    }
    void Load()
    {
        Friends->Refresh();
        Frames(3);
    }

    const std::shared_ptr<Tests::ScriptedBackend> Backend = std::make_shared<Tests::ScriptedBackend>();
    std::shared_ptr<NakamaFriendsService> Friends = std::make_shared<NakamaFriendsService>(Backend);
};

TEST_F(FriendsServiceTest, ShowsAtOnceWhatThePlayerDoesAndThenWhatTheBackendHolds)
{
    SetLists(Row("a", "Ali", 1) + "," + Row("b", "Banu", 2), "\"x\"");
    Load();
    EXPECT_EQ(Names(Friends->Friends()) + "|" + Names(Friends->Requests()), "Ali1 |Banu2 ");

    EXPECT_FALSE(Friends->SendRequest(Player("me")) || Friends->SendRequest(Player("x")) ||
                 Friends->SendRequest(Player("")));
    EXPECT_TRUE(Friends->SendRequest(Player("a")));
    EXPECT_EQ(Backend->Count("add"), 0) << "they are friends already";
    EXPECT_TRUE(Friends->SendRequest(Player("b"))) << "who has asked is accepted";
    EXPECT_TRUE(Friends->SendRequest(Player("c", "Can")));
    EXPECT_EQ(Names(Friends->Friends()) + "|" + Names(Friends->Requests()), "Ali1 Banu1 Can3 |");

    // The backend took one of the two.
    SetLists(Row("a", "Ali", 1) + "," + Row("b", "Banu", 1));
    Frames(10);
    EXPECT_EQ(Names(Friends->Friends()), "Ali1 Banu1 ");
    EXPECT_EQ(Backend->Count("add b") + Backend->Count("add c"), 2);

    Friends->Decline("a");
    Friends->Accept("nobody");
    EXPECT_EQ(Names(Friends->Friends()), "Banu1 ");
    Friends->Block("b");
    EXPECT_FALSE(Friends->SendRequest(Player("b")));
    Frames(10);
    EXPECT_EQ(Names(Friends->Friends()), "Ali1 Banu1 ") << "the backend holds them still";
    EXPECT_EQ(Backend->Count("delete a") + Backend->Count("block b"), 2);
}

TEST_F(FriendsServiceTest, ARefusedWishIsTakenBackAndTold)
{
    SetLists(Row("a", "Ali", 1));
    Load();
    Backend->RefusesActs = true;
    int refused = 0;
    const Subscription told = Friends->Refused.Subscribe([&] { ++refused; });
    Friends->Remove("a");
    EXPECT_THAT(Friends->Friends(), IsEmpty());
    Frames(10);
    EXPECT_THAT(Friends->Friends(), SizeIs(1));
    EXPECT_EQ(refused, 1);
    EXPECT_THAT(Warnings, ElementsAre("Arkadaslar (platform): kaldirma olmadi: no"));
}

TEST_F(FriendsServiceTest, DoesAtTheNextConnectionWhatNobodyHeard)
{
    SetLists(Row("a", "Ali", 1) + "," + Row("b", "Banu", 2));
    Load();
    Backend->HearsActs = false;
    Friends->Block("a");
    Friends->Accept("b");
    Friends->SendRequest(Player("c", "Can"));
    Frames(10);
    Load(); // lists that know nothing of it
    const auto expectWishes = [this]
    {
        EXPECT_EQ(Names(Friends->Friends()) + "|" + Names(Friends->Requests()), "Banu1 Can3 |");
        EXPECT_TRUE(Friends->IsBlocked("a"));
    };
    expectWishes();

    Friends = std::make_shared<NakamaFriendsService>(Backend); // the game was closed meanwhile
    EXPECT_TRUE(Friends->IsBlocked("a"));
    Load();
    expectWishes();
    Backend->Calls.clear();
    Backend->HearsActs = true;
    SetLists(Row("b", "Banu", 1) + "," + Row("c", "Can", 3), "\"a\"");
    Friends->SayWishes();
    Frames(10);
    Friends->SayWishes();
    Frames(10);
    EXPECT_EQ(Backend->Count("block a") * 100 + Backend->Count("add b") * 10 + Backend->Count("add c"), 111);
    expectWishes();
    EXPECT_FALSE(Files::Exists(Device::DataFile("friend-wishes.json")));
}

TEST_F(FriendsServiceTest, TheLatestWishAboutAPlayerCounts)
{
    SetLists(Row("a", "Ali", 1));
    Load();
    Backend->Calls.clear();
    Backend->IsHolding = true;
    Friends->Remove("a");
    Friends->SendRequest(Player("a", "Ali"));
    Friends->Block("a");
    EXPECT_THAT(Backend->Calls, ElementsAre("delete a")) << "two might overtake each other";
    Backend->Release();
    Frames(5);
    EXPECT_EQ(Backend->Calls.at(1), "block a");
}

TEST_F(FriendsServiceTest, ManyRefreshesMakeOneMoreAndAFailedOneLosesNothing)
{
    SetLists(Row("a", "Ali", 1));
    Load();
    Backend->Calls.clear();
    Backend->IsHolding = true;
    for (int i = 0; i < 4; ++i)
        Friends->Refresh();
    EXPECT_EQ(Backend->Count("friends"), 1);
    Backend->Release();
    Frames(5);
    EXPECT_EQ(Backend->Count("friends"), 2);

    int changes = 0;
    const Subscription changed = Friends->Changed().Subscribe([&] { ++changes; });
    for (const auto& answer : {Backend->Refusal(500), Backend->Refusal(429), Tests::ScriptedBackend::CallReply{}})
    {
        Backend->Answers["friends"] = answer;
        Load();
    }
    EXPECT_THAT(Friends->Friends(), SizeIs(1));
    EXPECT_EQ(changes, 0);
}

TEST_F(FriendsServiceTest, NobodyComesBackWhileThePlayerGoesThroughTheList)
{
    SetLists(Row("a", "Ali", 1) + "," + Row("b", "Banu", 1));
    Load();
    Backend->IsHolding = true;
    Friends->Remove("a");
    Friends->Remove("b");
    const auto first = Backend->TakeHeld();
    const auto second = Backend->TakeHeld();
    SetLists(Row("b", "Banu", 1));
    first.Complete();
    Frames(3);
    ASSERT_EQ(Backend->Count("friends"), 2);
    SetLists("");
    Backend->TakeHeld().Complete(); // lists that have the second one still
    Frames(3);
    EXPECT_THAT(Friends->Friends(), IsEmpty());
    SetLists(Row("c", "Can", 1));
    second.Complete();
    Backend->Release();
    Frames(5);
    EXPECT_EQ(Names(Friends->Friends()), "Can1 ");
}

TEST_F(FriendsServiceTest, AnAnswerForAnotherAccountIsDropped)
{
    SetLists(Row("a", "Ali", 1));
    Backend->IsHolding = true;
    Friends->Refresh();
    Friends->Block("b");
    Backend->SignInAs("other");
    Backend->Answers.clear();
    Backend->Release();
    Frames(10);
    EXPECT_THAT(Friends->Friends(), IsEmpty());
}

TEST_F(FriendsServiceTest, FollowsWhoComesAndGoes)
{
    SetLists(Row("a", "Ali", 1) + "," + Row("b", "Banu", 1) + "," + Row("c", "Can", 2));
    Load();
    EXPECT_THAT(Friends->FollowIds(), ElementsAre("a", "b", "c"));
    int changes = 0;
    const Subscription changed = Friends->Changed().Subscribe([&] { ++changes; });
    Friends->OnStatus("b", Presence::Racing);
    Friends->OnStatus("b", Presence::Racing);
    Friends->OnStatus("nobody", Presence::Online);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Names(Friends->Friends()), "Banu1 Ali1 ");
    Load();
    EXPECT_EQ(Friends->Friends()[0].Presence, Presence::Racing) << "a refresh keeps what the socket told";
    Friends->OnStatus("b", std::nullopt);
    EXPECT_EQ(Names(Friends->Friends()), "Ali1 Banu1 ");
}

TEST_F(FriendsServiceTest, RemembersRecentPlayersAndChecksEachOnceARun)
{
    std::vector<PlayerCard> cards = {Player("me"), Player("")};
    for (int i = 0; i < 15; ++i)
        cards.push_back(Player("p" + std::to_string(i)));
    Friends->RecordRecent(cards);
    EXPECT_EQ(Names(Friends->Recent()), "p14 p13 p12 p11 p10 p9 p8 p7 p6 p5 p4 p3 ");

    Friends->VerifyRecent(); // nobody answers
    Frames(3);
    Backend->Answers["players"] =
        Backend->Answer(R"({"players":[{"id":"p14","nick":"Banu"},{"id":"p13","nick":"Ali"}]})");
    Friends->VerifyRecent();
    Friends->RecordRecent(std::vector{Player("new")}); // a race ends meanwhile
    Frames(3);
    EXPECT_EQ(Names(Friends->Recent()), "new p14 p13 ");
    EXPECT_EQ(Friends->Recent()[1].Nick, "Banu");
    Backend->Calls.clear();
    Friends->VerifyRecent();
    EXPECT_THAT(Backend->Calls, ElementsAre(R"(players {"ids":["new"]})"));

    Friends = std::make_shared<NakamaFriendsService>(Backend);
    EXPECT_EQ(Names(Friends->Recent()), "new p14 p13 ");
    Friends->ForgetLocal();
    EXPECT_FALSE(Files::Exists(Device::DataFile("recent.json")));
}

TEST_F(FriendsServiceTest, SearchesAndReadsCards)
{
    SetLists("", "\"x\"");
    Load();
    IFriendsService::FoundPlayers found;
    int told = 0;
    const auto search = [&]
    {
        Friends->Search("a\"b",
                        [&](auto players)
                        {
                            found = std::move(players);
                            ++told;
                        });
        Frames(3);
    };
    search();
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(found) << "nobody answers, and the screen hears of it";
    Backend->Answers["friend_find"] =
        Backend->Answer(R"({"results":[{"id":"a","nick":"Ali"},{"id":"x","nick":"Xan"},{"id":"me","nick":"Ben"}]})");
    search();
    EXPECT_THAT(*found, SizeIs(1));
    EXPECT_EQ(Backend->Calls.back(), R"(friend_find {"q":"a\"b"})");

    std::optional<Core::Meta::ProfileCard> card;
    int answers = 0;
    const auto fetch = [&](const std::string& id)
    {
        Friends->FetchProfile(id,
                              [&](auto read)
                              {
                                  card = std::move(read);
                                  ++answers;
                              });
        Frames(3);
    };
    Backend->Calls.clear();
    fetch("a.b");
    EXPECT_THAT(Backend->Calls, IsEmpty());
    fetch("a");
    EXPECT_FALSE(card);
    Backend->Stored = {R"({"races":20,"wins":50})", "", ""};
    fetch("a");
    ASSERT_TRUE(card);
    EXPECT_EQ(card->AccountId, "a");
    EXPECT_EQ(card->Wins, 20);
    Backend->RefusesActs = true;
    fetch("a");
    EXPECT_FALSE(card);
    EXPECT_EQ(answers, 4);
    EXPECT_EQ(Backend->Calls.back(), "read a/profile/card");
}

TEST_F(FriendsServiceTest, PublishesTheCardWhenItIsAnotherOne)
{
    const auto publish = [&]
    {
        Friends->PublishIfChanged().Forget();
        Frames(3);
        return Backend->Count("profile_set");
    };
    EXPECT_EQ(publish(), 0) << "nobody without a name is shown";
    PlayerProfile::SetNick("Ali");
    EXPECT_EQ(publish(), 1);
    EXPECT_EQ(publish(), 2) << "nobody had answered";
    Backend->Answers["profile_set"] = Backend->Answer("{}");
    EXPECT_EQ(publish(), 3);
    EXPECT_EQ(publish(), 3);
    SaveService::State().RacesPlayed++;
    EXPECT_EQ(publish(), 4);
    Backend->SignInAs("other");
    EXPECT_EQ(publish(), 5);
}

class LocalFriendsTest : public Tests::ServicesTest
{
protected:
    const std::string File = Device::DataFile("social.json");
};

TEST_F(LocalFriendsTest, KeepsRelationsInOneFile)
{
    SaveService::State().AccountId = "me";
    {
        LocalFriendsService friends(false);
        EXPECT_FALSE(Files::Exists(File));
        friends.RecordRecent(std::vector{Player("a"), Player("b"), Player("me")});
        EXPECT_TRUE(friends.SendRequest(Player("a")));
        EXPECT_EQ(friends.Friends()[0].State, FriendState::OutgoingRequest);
        EXPECT_FALSE(friends.SendRequest(Player("me")));
        friends.Block("b");
        friends.Block("nobody");
        EXPECT_FALSE(friends.SendRequest(Player("b")));
        friends.RecordRecent(std::vector{Player("b"), Player("a", "Alican")});
    }
    LocalFriendsService friends(false);
    EXPECT_EQ(Names(friends.Friends()) + Names(friends.Recent()), "Alican3 a ");
    EXPECT_FALSE(friends.SendRequest(Player("b")));
    friends.Remove("b");
    EXPECT_TRUE(friends.SendRequest(Player("b")));

    Files::Replace(File, R"({"Demo":true})");
    EXPECT_TRUE(LocalFriendsService(false).IsDemo());
    Files::Replace(File, "{");
    EXPECT_THAT(LocalFriendsService(false).Friends(), IsEmpty());
    EXPECT_THAT(Warnings, SizeIs(1));
}

TEST_F(LocalFriendsTest, DemoPlayersSayYesAndAreFound)
{
    LocalFriendsService friends(true);
    EXPECT_TRUE(friends.IsDemo() && Files::Exists(File));
    EXPECT_EQ(friends.Friends().size() + friends.Requests().size() + friends.Recent().size(), 6u);
    for (const FriendEntry& entry : friends.Friends())
        EXPECT_TRUE(Core::Social::NickRules::IsValid(entry.Card.Nick)) << entry.Card.Nick;
    EXPECT_TRUE(friends.SendRequest(friends.Recent()[0]));
    std::vector<PlayerCard> found;
    const auto search = [&](const std::string& query)
    { friends.Search(query, [&](const auto& players) { found = players.value(); }); };
    search("KABAK");
    EXPECT_EQ(Names(found), "demo-5 ") << "once, though a friend and a recent player";
    search(Core::Social::FriendCode::FromId("demo-3"));
    EXPECT_EQ(Names(found), "demo-3 ");
    friends.Search("ABCDEF", [](const auto& players) { EXPECT_FALSE(players) << "nobody could ask who that is"; });
    friends.ForgetLocal();
    EXPECT_FALSE(friends.IsDemo() || Files::Exists(File));
    EXPECT_THAT(friends.Friends(), IsEmpty());
}
}
}
