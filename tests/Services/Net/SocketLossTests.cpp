#include <gmock/gmock.h>

#include "Backend/DeviceLine.h"
#include "Backend/TestBackend.h"
#include "Core/Net/RoomWire.h"
#include "Players.h"

namespace Tornik::Tests
{
namespace
{
using namespace Core::Modes;

class Loop final : public Component
{
public:
    explicit Loop(std::function<void()> step) : _step(std::move(step)) {}
    void Frame() override { _step(); }

private:
    const std::function<void()> _step;
};

// Ada sits beside the room server; Can's rooms run over the backend's socket, which a test cuts.
class OnlineBySocket : public Online
{
protected:
    OnlineBySocket()
    {
        Scenes::Current().Add("Backend").Add<Loop>(
            [this]
            {
                // The players' time runs much faster than the machine's. On the way back it mustn't, or a busy machine
                // would miss a whole race; nor may it run away from messages.
                const double pause = *Line.Connections < _connections ? Frame : 0.0002;
                do
                {
                    Backend.Poll();
                    std::this_thread::sleep_for(std::chrono::duration<double>(pause));
                } while (TestRelay::HasUnread(SOCK_STREAM));
                Line.Social->Frame();
            });
        Can->ConnectWith(Line.Room);
        EXPECT_TRUE(Until([this] { return *Line.Connections == 1; }));
    }
    // And has it back before the test goes on.
    void LoseTheSocket(const std::function<void()>& meanwhile = [] {})
    {
        _connections = *Line.Connections + 1;
        Backend.CutSockets();
        ASSERT_TRUE(Until([this] { return !Line.Room->Ready(); }));
        meanwhile();
        ASSERT_TRUE(Until([this] { return *Line.Connections == _connections; }));
        ASSERT_EQ(Line.Room->Room(), Ada->RoomCode());
        ASSERT_TRUE(Until([this] { return Can->Roster().size() == 2 && Ada->Roster().size() == 2; }));
    }

    TestBackend Backend{[this](const std::string& user, const std::string& id, const std::string& body)
                        {
                            std::string error;
                            const auto text = Rooms.Call(user, id, body, error);
                            return text ? std::optional(
                                              TestBackend::Reply{error.empty() ? *text : error, !error.empty()})
                                        : std::nullopt;
                        },
                        [this](const std::string& user) { return Rooms.ChannelOf(user); }};
    DeviceLine Line{Backend.Settings()};

private:
    int _connections = 1; // that there are when Can is back
};

TEST_F(OnlineBySocket, LosesTheSocketInEveryStateOfItsRoom)
{
    Rooms.BreakSeconds = 60;
    GatherInARoomOf(Ada);
    Ada->SetRoomPlan(TournamentPlan::Manual(std::vector{1, 2}, std::vector{2, 3}));
    EXPECT_TRUE(Can->RequestElement(7));
    RunFor(1);
    EXPECT_EQ(Ada->Roster()[1]->Element, 7) << "what the room had said before undid it";
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket()) << "in the lobby";
    EXPECT_EQ(Can->State(), NetState::Lobby);
    EXPECT_TRUE(Until([&] { return Can->RoomPlan().has_value(); }));
    RunFor(1);
    EXPECT_EQ(Ada->Roster()[1]->LookElement, 7) << "he looks as when he came";

    Ada->RequestReady(true);
    Can->RequestReady(true);
    ASSERT_TRUE(Until([&] { return Can->CountdownSeconds() > 0; }));
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket()) << "while the race is about to start";
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    RunFor(3);
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket()) << "in the race";
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    ASSERT_TRUE(Until([&] { return Can->IntermissionActive(); }));
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket()) << "in the break of a series";

    Ada->SeriesReadyLocal();
    Can->SeriesReadyLocal();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket([this] { EXPECT_TRUE(Can->ReturnToRoom()); })) << "at the results";
    EXPECT_TRUE(Ada->ReturnToRoom());
    EXPECT_TRUE(Until([&] { return !Ada->Roster()[1]->AtResults; })) << "the room waits for who is there";
}

TEST_F(OnlineBySocket, SaysAgainWhatItsRoomHasNotHeard)
{
    GatherInARoomOf(Ada);
    Backend.Ignored = "match_data_send";
    Can->RequestReady(true);
    RunFor(1);
    Backend.Ignored.clear();
    EXPECT_TRUE(Until([&] { return Ada->ReadyCount() == 1; })) << "the word was lost with the line";
    Backend.Ignored = "match_data_send";
    Can->RequestReady(false);
    EXPECT_FALSE(Can->LocalReady());
    EXPECT_TRUE(Until([&] { return Can->LocalReady(); })) << "he is ready to everybody else";
    Backend.Ignored.clear();

    Ada->RequestReady(true);
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    RunFor(2);
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket(
        [this]
        {
            Can->LeaveRace(false);
            EXPECT_TRUE(Can->ReturnToRoom());
        }));
    EXPECT_TRUE(Until([&] { return Ada->LeftRace(1); })) << "nobody has told the room";
}

TEST_F(OnlineBySocket, AHostSetsTheRoomUpWithoutASocket)
{
    GatherInARoomOf(Can);
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket([this] { Can->SetTrack(3, 4); }));
    EXPECT_TRUE(Until([&] { return Ada->TrackWorld() == 3 && Ada->TrackLevel() == 4; }));
}

TEST_F(OnlineBySocket, LosesTheSocketWhileItSearches)
{
    Can->QuickMatch();
    Ada->QuickMatch();
    ASSERT_TRUE(UntilAllAre(NetState::Lobby));
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket()) << "before the vote";
    ASSERT_TRUE(Until([&] { return Can->Vote().has_value(); }));
    ASSERT_NO_FATAL_FAILURE(LoseTheSocket()) << "in the vote";
    EXPECT_TRUE(UntilAllAre(NetState::Racing));
}

TEST_F(OnlineBySocket, LeadsItsPartyThoughTheLineIsLostOnTheWay)
{
    GatherInARoomOf(Can);
    const std::string before = Can->RoomCode();
    Backend.CutSockets();
    ASSERT_TRUE(Until([this] { return !Line.Room->Ready(); }));
    EXPECT_EQ(Can->HostPartyLeague(), 1);
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::Lobby && Can->RoomCode() != before; }));
    EXPECT_TRUE(Until([&] { return Can->RoomCode() == Ada->RoomCode() && Can->PartyMatesInRoom() == 1; }));
}

TEST_F(OnlineBySocket, LeavesNobodyWhenTheLeagueGivesNoAnswer)
{
    GatherInARoomOf(Can);
    Backend.Fault = [](const auto& request) {
        return request.Path == "/v2/rpc/queue_join" ? std::optional(TestBackend::Answer{503, "{}"}) : std::nullopt;
    };
    EXPECT_EQ(Can->HostPartyLeague(), 1);
    ASSERT_TRUE(Until([&] { return !Can.Notices.empty(); }));
    EXPECT_EQ(Can->State(), NetState::Lobby);
    EXPECT_EQ(Can->Mode(), LobbyMode::Private);
    EXPECT_EQ(Can->RoomCode(), Ada->RoomCode());
}

TEST_F(OnlineBySocket, ANewerDeviceOfTheAccountKeepsItsPlace)
{
    GatherInARoomOf(Ada);
    const auto newer = Rooms.ChannelOf(Line.Session->UserId());
    newer->Join(Ada->RoomCode(), Core::Net::RoomWire::JoinMeta(3, 1000, 25, 8, "", ""), [](const std::string&) {});
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::Connected; }));
    EXPECT_THAT(Can.Notices, testing::ElementsAre("replaced"));
    Backend.CutSockets();
    RunFor(10);
    EXPECT_EQ(newer->Room(), Ada->RoomCode()) << "the older one came back";
    EXPECT_EQ(Ada->Roster().size(), 2u);
}
}
}
