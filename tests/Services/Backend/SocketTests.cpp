#include "Backend/DeviceLine.h"
#include "Base/Dates.h"
#include "Base/Format.h"
#include "Engine/Clock.h"
#include "OnlineTest.h"

namespace Tornik::Services::Backend
{
namespace
{
using Core::Net::RoomOp;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

const std::string Lobby = "01234567-89ab-cdef-0123-456789abcdef.node1";
const std::string Other = "11234567-89ab-cdef-0123-456789abcdef.node1";

std::string NumberOf(RoomOp operation)
{
    return std::to_string(static_cast<std::int64_t>(operation));
}

// The backend's end of a player's rooms.
class Rooms final : public Net::IRoomChannel
{
public:
    struct Record
    {
        std::vector<std::map<std::string, std::string>> Joins;
        std::vector<std::string> Sent; // "operation text"
        std::string Refusal;
        std::string Room;
        int Left = 0;
        Rooms* Latest = nullptr;
    };
    explicit Rooms(Record& record) : _record(record) { _record.Latest = this; }

    [[nodiscard]] bool Ready() const override { return true; }
    [[nodiscard]] std::string UserId() const override { return {}; }
    [[nodiscard]] std::string Room() const override { return _record.Room; }
    void Create(const std::string&, RoomAnswer) override {}
    void Queue(const std::string&, RoomAnswer) override {}
    void Join(const std::string& room, const std::map<std::string, std::string>& meta, ErrorAnswer done) override
    {
        _record.Joins.push_back(meta);
        if (_record.Refusal.empty())
            _record.Room = room;
        Message(RoomOp::State, "{\"st\":\"lobby\"}"); // before the answer
        done(_record.Refusal);
    }
    void Send(RoomOp operation, const std::string& json) override
    {
        _record.Sent.push_back(NumberOf(operation) + " " + json);
    }
    void LeaveRoom() override
    {
        ++_record.Left;
        _record.Room.clear();
    }
    void Servers(TextAnswer) override {}

private:
    Record& _record;
};

class SocketTest : public Tests::OnlineTest, protected Tests::DeviceLine
{
protected:
    SocketTest() : DeviceLine(Server.Settings())
    {
        RoomsOf = [this](const std::string&) { return std::make_shared<Rooms>(Hall); };
        Answers["hello"] = "{\"now\":5000}";
        Answers["friends"] = R"({"friends":[{"card":{"id":"ada","nick":"Ada"},"state":1}]})";
        _subscriptions.push_back(Room->ReadyChanged.Subscribe([this] { Heard.push_back("ready"); }));
        _subscriptions.push_back(Room->Message.Subscribe([this](RoomOp operation, const std::string&)
                                                         { Heard.push_back("message " + NumberOf(operation)); }));
        _subscriptions.push_back(
            Room->Left.Subscribe([this](const std::string& why) { Heard.push_back("left " + why); }));
    }
    void Frame() override
    {
        if (IsOnline)
            Social->Frame();
    }
    void GoOnline()
    {
        IsOnline = true;
        ASSERT_TRUE(Until([&] { return *Connections > 0; }));
    }
    std::string Join(const std::string& room, const std::map<std::string, std::string>& meta = {})
    {
        std::optional<std::string> answer;
        Room->Join(room, meta, [&](const std::string& error) { answer = error; });
        EXPECT_TRUE(Until([&] { return answer.has_value(); }));
        return answer.value_or("");
    }
    void Say(const std::string& room, RoomOp operation, const std::string& text)
    {
        using Core::Meta::MiniJson::Body;
        Server.SendToAll(Body().Add("match_data", Body()
                                                      .Add("match_id", room)
                                                      .Add("op_code", NumberOf(operation))
                                                      .Add("data", Crypto::Base64(Crypto::Bytes(text)))));
    }

    Rooms::Record Hall;
    std::vector<std::string> Heard; // from the room
    bool IsOnline = false;

private:
    std::vector<Subscription> _subscriptions;
};

TEST_F(SocketTest, WaitsLongerAfterEveryFailure)
{
    std::vector<double> tries;
    Server.Fault = [&](const auto& request)
    {
        if (request.Path != "/ws")
            return std::optional<Tests::TestBackend::Answer>();
        tries.push_back(Clock::Frame().Real);
        return std::optional(Tests::TestBackend::Answer{503, ""});
    };
    IsOnline = true;
    ASSERT_TRUE(Until([&] { return tries.size() == 8; }));
    const double waits[] = {2, 4, 8, 16, 32, 60, 60};
    for (std::size_t i = 0; i < std::size(waits); ++i)
    {
        EXPECT_GT(tries[i + 1] - tries[i], waits[i] - 0.1) << i;
        EXPECT_LT(tries[i + 1] - tries[i], waits[i] + 10) << i; // a busy machine takes its time to answer
    }
    EXPECT_EQ(std::ranges::count_if(Calls, [](const std::string& call) { return call.ends_with(" hello {}"); }), 6)
        << "only after two failures is it worth asking whether the backend is there at all";

    Social->SetPaused(true);
    Social->SetPaused(false);
    Server.Fault = {};
    const double resumed = Clock::Frame().Real;
    GoOnline();
    EXPECT_LT(Clock::Frame().Real - resumed, 5);
    Server.CutSockets();
    ASSERT_TRUE(Until([&] { return *Connections == 2; }));
}

TEST_F(SocketTest, HearsWhoIsThereAndWhatWaited)
{
    for (int i = 0; i < 45; ++i)
        Server.Notify("nobody", 7, "", "{}");
    ASSERT_TRUE(Wait(Session->EnsureSignedIn()));
    const std::string me = Session->UserId();
    const std::int32_t toldOnce[] = {-2, -3, 100, 102};
    for (const std::int32_t code : toldOnce)
        Server.Notify(me, code, "ada", "{}");
    for (int i = 0; i < 126; ++i)
        Server.Notify(me, 7, "ada", "{}");
    GoOnline();
    EXPECT_EQ(Server.Count("GET /v2/notification"), 5) << "not without end";
    ASSERT_TRUE(Until([&] { return Server.Waiting(me) == 126; }));
    EXPECT_EQ(Server.Count("DELETE /v2/notification"), 1) << "all at once";
    EXPECT_NEAR(static_cast<double>(Feed->ServerNowMs()), 5000, 2000);

    const auto presenceOfAda = [&] { return Friends->Friends().at(0).Presence; };
    using Core::Social::Presence;
    const auto tell = [&](const std::string& joins, const std::string& leaves)
    { Server.SendToAll("{\"status_presence_event\":{\"joins\":[" + joins + "],\"leaves\":[" + leaves + "]}}"); };
    const std::string phone = R"({"user_id":"ada","session_id":"1","status":"{\"st\":3}"})";
    const std::string desk = R"({"user_id":"ada","session_id":"2","status":"nonsense"})";
    tell(phone + "," + desk, "");
    ASSERT_TRUE(Until([&] { return presenceOfAda() == Presence::Racing; }));
    tell("", phone);
    ASSERT_TRUE(Until([&] { return presenceOfAda() == Presence::Online; }));
    tell("", desk);
    ASSERT_TRUE(Until([&] { return presenceOfAda() == Presence::Offline; }));
    Server.SendToAll("{\"notifications\":5}");
    Server.SendToAll("[1");
    Server.SendToAll("{\"match_data\":{\"data\":\"!\"},\"cid\":\"99\"}");
    tell(phone, "");
    ASSERT_TRUE(Until([&] { return presenceOfAda() == Presence::Racing; })) << "nonsense made it deaf";
    Server.CutSockets();
    ASSERT_TRUE(Until([&] { return presenceOfAda() == Presence::Offline; }));
}

TEST_F(SocketTest, NobodyIsPutOutByTheNumberOfTheirFriends)
{
    std::string rows;
    for (int i = 100; i < 205; ++i)
        rows +=
            Format("{0}{{\"card\":{{\"id\":\"01234567-89ab-cdef-0123-456789abc{1}\",\"nick\":\"Ada\"}},\"state\":2}}",
                   rows.empty() ? "" : ",", i);
    Answers["friends"] = "{\"friends\":[" + rows + "]}";
    GoOnline();
    const auto isFollowed = [&](const std::string& id)
    {
        return std::ranges::any_of(Server.Heard, [&](const std::string& text)
                                   { return text.find("follow") != text.npos && text.find(id) != text.npos; });
    };
    EXPECT_TRUE(Until([&] { return isFollowed("abc100") && isFollowed("abc204"); }));
    EXPECT_EQ(*Connections, 1);
    EXPECT_TRUE(Socket->IsConnected());
}

TEST_F(SocketTest, ComesBackAfterAnOutageWhateverHelloSays)
{
    Answers.erase("hello");
    int failures = 4;
    Server.Fault = [&](const auto& request) {
        return request.Path == "/ws" && failures-- > 0 ? std::optional(Tests::TestBackend::Answer{503, ""})
                                                       : std::nullopt;
    };
    GoOnline();
    const double until = Clock::Frame().Real + 60;
    Calls.clear();
    ASSERT_TRUE(Until([&] { return Clock::Frame().Real > until; }));
    EXPECT_THAT(Calls, IsEmpty()) << "what the backend doesn't know is asked again and again";
}

TEST_F(SocketTest, AnInvitationNeedsNoSender)
{
    GoOnline();
    Server.Notify(Session->UserId(), 102, "",
                  R"({"from":"ada","room":")" + Lobby + R"(","inv":"01234567-89ab-cdef-0123-456789abcdef","exp":45})");
    Core::Social::RaceInviteRef invite;
    EXPECT_TRUE(Until([&] { return invite || (invite = Invites->TakePending()); }));
}

TEST_F(SocketTest, AnInvitationHoldsAsLongByAWrongClock)
{
    constexpr std::int64_t hour = 3'600'000;
    for (const std::int64_t off : {-hour, hour})
    {
        Dates::SetClockOff(off);
        const std::int64_t now = Dates::NowMs() - off; // as the backend has it
        Answers["hello"] = "{\"now\":" + std::to_string(now) + "}";
        Social->SetPaused(false); // as after a look into the device's settings
        ASSERT_TRUE(Wait(Session->EnsureSignedIn()));
        // It comes when the socket stands and nobody has asked for the time yet.
        bool isSent = false;
        Server.Fault = [&](const auto& request)
        {
            if (!std::exchange(isSent, isSent || request.Path == "/v2/rpc/friends") && isSent)
                Server.Notify(Session->UserId(), 102, "ada",
                              R"({"from":"ada","room":")" + Lobby +
                                  R"(","inv":"01234567-89ab-cdef-0123-456789abcdef","exp":)" +
                                  std::to_string(now / 1000 + 45) + "}");
            return std::optional<Tests::TestBackend::Answer>();
        };
        IsOnline = true;
        Core::Social::RaceInviteRef invite;
        ASSERT_TRUE(Until([&] { return invite || (invite = Invites->TakePending()); })) << off;
        EXPECT_NEAR(static_cast<double>(invite->SentUnix + 60 - Dates::NowMs() / 1000), 45, 2) << off;
        Server.Fault = {};
        Social->SetPaused(true);
        ASSERT_TRUE(Until([&] { return !Socket->IsConnected(); }));
    }
    Dates::SetClockOff(0);
}

TEST_F(SocketTest, ASocketThatGivesNoAnswerMakesRoomForTheNext)
{
    GoOnline();
    Server.Ignored = "match_join";
    EXPECT_EQ(Join(Lobby), "network");
    Server.Ignored.clear();
    const double since = Clock::Frame().Real;
    ASSERT_TRUE(Until([&] { return *Connections == 2; }));
    EXPECT_LT(Clock::Frame().Real - since, 5);
    EXPECT_EQ(Join(Lobby), "");
}

// As at the end of the game.
TEST_F(SocketTest, MayGoWithWhoStillWaitsForAnAnswer)
{
    ASSERT_TRUE(Wait(Session->EnsureSignedIn()));
    Server.Ignored = "status_update";
    const auto ask = [](std::shared_ptr<GameServerSocket> last) -> Task<>
    {
        try
        {
            co_await last->SetStatus("");
        }
        catch (const NetError&)
        {
        }
    };
    auto socket = std::make_shared<GameServerSocket>();
    Wait(Session->Connect(socket));
    const Subscription closed = socket->Closed.Subscribe([] {});
    const Task<> asked = ask(std::move(socket));
    Server.CutSockets();
    EXPECT_TRUE(Until([&] { return asked.IsDone(); }));
}

TEST_F(SocketTest, SaysWhyARoomStaysShut)
{
    EXPECT_EQ(Join(Lobby), "network");
    EXPECT_EQ(Room->Room(), "");
    GoOnline();
    for (const auto& [refusal, told] : std::map<std::string, std::string>{
             {"full", "full"}, {"series", "series"}, {"closed", "closed"}, {"panic in module", "network"}})
    {
        Hall.Refusal = refusal;
        EXPECT_EQ(Join(Lobby), told);
        EXPECT_EQ(Room->Room(), "");
    }
    std::string given;
    const auto create = [&](const char* answer)
    {
        Answers["room_create"] = answer;
        given.clear();
        Room->Create("{}", [&](const std::string& room, const std::string& error) { given = room + "|" + error; });
        EXPECT_TRUE(Until([&] { return !given.empty(); }));
        return given;
    };
    EXPECT_EQ(create(R"({"room":"abc"})"), "|bad reply");
    EXPECT_EQ(create("!busy"), "|busy");
    EXPECT_EQ(create(("{\"room\":\"" + Lobby + "\"}").c_str()), Lobby + "|");
}

TEST_F(SocketTest, ComesBackIntoItsRoom)
{
    GoOnline();
    EXPECT_EQ(Join(Lobby, {{"pv", "1"}, {"inv", "secret"}}), "");
    EXPECT_THAT(Heard, ElementsAre("ready", "message 100")) << "what a room says first comes before its answer";
    Heard.clear();
    Server.CutSockets();
    ASSERT_TRUE(Until([&] { return Hall.Joins.size() == 2; }));
    EXPECT_THAT(Hall.Joins[0], SizeIs(2));
    EXPECT_THAT(Hall.Joins[1], ElementsAre(std::pair("pv", "1"))) << "an invitation counts once";
    ASSERT_TRUE(Until([&] { return Heard.size() == 3; }));
    EXPECT_THAT(Heard, ElementsAre("ready", "ready", "message 100"));

    Hall.Refusal = "panic in module";
    Heard.clear();
    Server.CutSockets();
    ASSERT_TRUE(Until([&] { return !Heard.empty() && Heard.back() == "left network"; }));
    EXPECT_THAT(Hall.Joins, SizeIs(5)) << "three times";
    EXPECT_EQ(Room->Room(), "");

    Hall.Refusal.clear();
    EXPECT_EQ(Join(Lobby), "");
    Hall.Refusal = "racing";
    Server.CutSockets();
    ASSERT_TRUE(Until([&] { return Heard.back() == "left racing"; }));
    EXPECT_THAT(Hall.Joins, SizeIs(7)) << "a refusal is an answer";
}

TEST_F(SocketTest, LeavesWhatItIsNoPartOfAnyMore)
{
    GoOnline();
    std::optional<std::string> answer;
    Room->Join(Lobby, {}, [&](const std::string& error) { answer = error; });
    Room->LeaveRoom(); // before it is answered
    ASSERT_TRUE(Until([&] { return Hall.Left == 1; }));
    EXPECT_EQ(answer, "left");
    EXPECT_THAT(Hall.Sent, ElementsAre("11 {}"));

    EXPECT_EQ(Join(Lobby), "");
    const auto shed = [&]
    {
        return std::ranges::count_if(Server.Heard,
                                     [](const std::string& text) { return text.find(Other) != std::string::npos; });
    };
    for (int i = 0; i < 5; ++i)
        Say(Other, RoomOp::State, "{}");
    Heard.clear();
    Say(Lobby, RoomOp::Error, R"({"code":"race_lost"})");
    Say(Lobby, RoomOp::Error, R"({"code":"moved"})");
    Say(Lobby, RoomOp::State, "{}");
    ASSERT_TRUE(Until([&] { return Heard.size() == 2 && shed() == 2; })) << "left once, with both its messages";
    EXPECT_THAT(Heard, ElementsAre("message 103", "left moved"));
    EXPECT_EQ(Room->Room(), "");
}
}
}
