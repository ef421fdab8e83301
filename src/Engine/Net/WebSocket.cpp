/*
 * Gives the main thread a handle on a session that lives on the network thread. Connect makes a
 * fresh Connection and hands the session callbacks that reach it; these set IsOpen and pass
 * messages and the end on to the owner. Drop, GiveUp and Close finish that Connection, and all
 * ends go through End.
 */
#include "Engine/Net/WebSocket.h"

#include <utility>

#include "Engine/Net/Url.h"
#include "Engine/Net/WebSocketSession.h"

namespace Tornik
{
// Outlives its socket for as long as somebody waits for its end.
struct WebSocket::Connection
{
    WebSocket* Owner = nullptr; // none once it was given up
    bool IsOpen = false;
    std::shared_ptr<IWebSocketSession> Session;
    TaskSource<> Over;

    void End(const std::string& reason)
    {
        // IsOpen is the latch: a second End, or one for a connection that never opened, stops
        // here, so Closed is raised once at most.
        if (!std::exchange(IsOpen, false))
            return;
        if (Owner)
            Owner->Closed(reason);
        Over.Complete();
    }
};

WebSocket::~WebSocket()
{
    GiveUp();
}

void WebSocket::GiveUp()
{
    // Without an owner, End tells nobody but still completes Over, so a waiting Close goes on.
    if (_connection)
        _connection->Owner = nullptr;
    Drop({});
}

void WebSocket::Drop(const std::string& reason)
{
    // Taken out first, so that a handler of Closed that calls back into this socket finds no
    // connection; the local copy keeps it alive meanwhile.
    const auto connection = std::exchange(_connection, nullptr);
    if (!connection)
        return;
    connection->Session->GiveUp();
    connection->End(reason); // and whoever hears of it may let go of this socket
    connection->Owner = nullptr;
}

Task<> WebSocket::Connect(Options options)
{
    const Url url(options.Url); // raises what is wrong before anything starts
    Drop("connects anew");

    const auto connection = std::make_shared<Connection>();
    const std::weak_ptr<Connection> link = connection;
    // The link is weak because Connection holds the session and the session holds these callbacks;
    // a strong one would keep both forever.
    const auto whileAlive = [link](auto action)
    {
        return [link, action](const auto&... arguments)
        {
            if (const auto alive = link.lock())
                action(*alive, arguments...);
        };
    };
    Reply<void> connected;
    const auto done = connected.GetTask();
    connection->Owner = this;
    connection->Session =
        StartWebSocket(url, std::move(options), std::move(connected),
                       {
                           .Opened = whileAlive([](Connection& c) { c.IsOpen = c.Owner; }),
                           .Received = whileAlive(
                               [](Connection& c, const std::string& message)
                               {
                                   // Messages still queued when the connection was dropped end
                                   // here. While IsOpen is set there is an owner.
                                   if (c.IsOpen)
                                       c.Owner->Received(message);
                               }),
                           .Closed = whileAlive([](Connection& c, const std::string& reason) { c.End(reason); }),
                       });
    _connection = connection;
    co_await done; // from here on the socket itself may be gone
    // A Drop may come after the session has succeeded but before this resumes. Only the local copy
    // is asked, never a member.
    if (!connection->Owner)
        throw NetError(NetError::Kind::Stopped, "given up while it connected");
}

bool WebSocket::IsConnected() const
{
    return _connection && _connection->IsOpen;
}

void WebSocket::Send(std::string message)
{
    if (IsConnected())
        _connection->Session->Send(std::move(message));
}

Task<> WebSocket::Close()
{
    const auto connection = _connection;
    if (!IsConnected())
    {
        GiveUp();
        co_return;
    }
    connection->Session->Close();
    co_await connection->Over.GetTask();
}
}
