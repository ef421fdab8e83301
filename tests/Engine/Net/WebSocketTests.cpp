#include "Engine/Net/WebSocket.h"

#include "Loopback.h"

#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>

using namespace Tornik;
using namespace Tornik::Tests;
using Kind = NetError::Kind;

namespace
{
namespace websocket = boost::beast::websocket;
using Peer = websocket::stream<tcp::socket&>;

// A server that keeps to the protocol until the connection stands.
Server::Serve Accepting(std::function<void(Peer&)> serve)
{
    return [serve](tcp::socket& caller)
    {
        Peer peer(caller);
        peer.accept();
        serve(peer);
    };
}

void Echo(Peer& peer)
{
    for (;;)
    {
        boost::beast::flat_buffer message;
        peer.read(message);
        peer.text(peer.got_text());
        peer.write(message.data());
    }
}

void SayNothing(Peer& peer)
{
    WaitForHangUp(peer.next_layer());
}

// A socket that writes down what it hears.
struct Listening
{
    WebSocket Socket;
    std::vector<std::string> Messages;
    int Closes = 0;
    Subscription Received =
        Socket.Received.Subscribe([this](const std::string& message) { Messages.push_back(message); });
    Subscription Closed = Socket.Closed.Subscribe([this](const std::string&) { ++Closes; });

    std::optional<NetError> Connect(const Server& server)
    {
        return ErrorOf(Socket.Connect({.Url = server.Address("ws"),
                                       .ConnectSeconds = 0.5,
                                       .SilentSeconds = 0.4,
                                       .CloseSeconds = 0.3,
                                       .MaxMessage = 1000}));
    }
};
}

TEST(WebSocket, TalksClosesAndConnectsAgain)
{
    const Server server(Accepting(Echo));
    Listening client;
    client.Socket.Send("into the void");
    for (int round = 1; round <= 2; ++round)
    {
        ASSERT_FALSE(client.Connect(server));
        EXPECT_TRUE(client.Socket.IsConnected());
        client.Messages.clear();
        for (const char* message : {"bir", "iki", "üç"})
            client.Socket.Send(message);
        EXPECT_TRUE(RunUntil([&] { return client.Messages.size() == 3; }));
        EXPECT_EQ(client.Messages, (std::vector<std::string>{"bir", "iki", "üç"}));
        EXPECT_FALSE(ErrorOf(client.Socket.Close()));
        EXPECT_FALSE(client.Socket.IsConnected());
        EXPECT_EQ(client.Closes, round);
    }
}

TEST(WebSocket, SaysEverythingBeforeItCloses)
{
    std::mutex mutex;
    std::vector<std::string> heard;
    const Server server(Accepting(
        [&](Peer& peer)
        {
            for (;;)
            {
                boost::beast::flat_buffer message;
                peer.read(message);
                const std::lock_guard lock(mutex);
                heard.push_back(boost::beast::buffers_to_string(message.data()));
            }
        }));
    Listening client;
    ASSERT_FALSE(client.Connect(server));
    std::vector<std::string> said;
    for (int i = 0; i < 20; ++i)
        client.Socket.Send(said.emplace_back(1000, static_cast<char>('a' + i)));
    const auto closing = client.Socket.Close();
    client.Socket.Send("too late");
    EXPECT_FALSE(ErrorOf(closing));
    const std::lock_guard lock(mutex);
    EXPECT_EQ(heard, said);
}

TEST(WebSocket, EveryBadServerEndsTheConnection)
{
    const struct
    {
        const char* Name;
        std::function<void(Peer&)> Serve;
    } cases[] = {
        {"hangs up", [](Peer&) {}},
        {"says goodbye", [](Peer& peer) { peer.close(websocket::close_code::going_away); }},
        {"falls silent", SayNothing},
        {"says too much",
         [](Peer& peer)
         {
             peer.write(net::buffer(std::string(1001, 'x')));
             SayNothing(peer);
         }},
        {"talks nonsense",
         [](Peer& peer)
         {
             net::write(peer.next_layer(), net::buffer(std::string("\xFF\xFF\xFF\xFF what?")));
             SayNothing(peer);
         }},
    };
    for (const auto& bad : cases)
    {
        const Server server(Accepting(bad.Serve));
        Listening client;
        ASSERT_FALSE(client.Connect(server)) << bad.Name;
        EXPECT_TRUE(RunUntil([&] { return client.Closes == 1; })) << bad.Name;
        EXPECT_FALSE(client.Socket.IsConnected()) << bad.Name;
        EXPECT_TRUE(client.Messages.empty()) << bad.Name;
    }
}

TEST(WebSocket, SaysWhyThereIsNoConnection)
{
    const struct
    {
        Server::Serve Serve;
        Kind Expected;
        int Status = 0;
    } cases[] = {
        {Saying("HTTP/1.1 401 Unauthorized\r\nContent-Length: 0\r\n\r\n"), Kind::Refused, 401},
        {Saying("what?\r\n\r\n"), Kind::Malformed},
        {Saying("HTTP/1.1 101 Swi"), Kind::CutOff},
        {WaitForHangUp, Kind::TimeOut},
    };
    for (const auto& [serve, expected, status] : cases)
    {
        const Server server(serve);
        Listening client;
        const auto error = client.Connect(server);
        ASSERT_TRUE(error);
        EXPECT_EQ(error->What, expected) << error->what();
        EXPECT_EQ(error->Status, status);
        EXPECT_EQ(client.Closes, 0);
    }
}

TEST(WebSocket, ASilentServerCantHoldUpTheEnd)
{
    const Server server(Accepting(SayNothing));
    {
        Listening client;
        ASSERT_FALSE(client.Connect(server));
        EXPECT_FALSE(ErrorOf(client.Socket.Close()));
        EXPECT_EQ(client.Closes, 1);
    }
    {
        Listening client; // asked twice, closed once
        ASSERT_FALSE(client.Connect(server));
        const auto first = client.Socket.Close();
        EXPECT_FALSE(ErrorOf(client.Socket.Close()));
        EXPECT_TRUE(first.IsDone());
        EXPECT_EQ(client.Closes, 1);
    }
    {
        Listening client; // closed before it stood
        const auto connecting = client.Socket.Connect({.Url = server.Address("ws")});
        EXPECT_FALSE(ErrorOf(client.Socket.Close()));
        EXPECT_TRUE(ErrorOf(connecting));
        EXPECT_FALSE(client.Socket.IsConnected());
    }
    // Gone while it connects: whoever waits hears of it.
    auto socket = std::make_unique<WebSocket>();
    const auto connecting = socket->Connect({.Url = server.Address("ws")});
    socket.reset();
    EXPECT_TRUE(ErrorOf(connecting));
}
