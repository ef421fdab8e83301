#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Base/Event.h"
#include "Base/Task.h"
#include "Engine/Net/NetError.h"

namespace Tornik
{
// A connection over which both sides send messages at any time. One object may connect again and again. Main thread
// only; what the other side does is heard there too. A server that falls silent is asked for a sign of life, and given
// up without one.
class WebSocket
{
public:
    struct Options
    {
        std::string Url;                   // ws or wss; certificates are checked as for https
        double ConnectSeconds = 12;        // for everything until the connection stands
        double SilentSeconds = 30;         // without a sign of life
        double CloseSeconds = 5;           // for the server to agree that it is over
        std::int64_t MaxMessage = 1 << 20; // bytes; a longer one ends the connection
    };

    WebSocket() = default;
    ~WebSocket(); // ends without a word
    WebSocket(const WebSocket&) = delete;
    WebSocket& operator=(const WebSocket&) = delete;

    // Raises NetError when no connection comes about. One that stands already is given up first.
    Task<> Connect(Options options);
    [[nodiscard]] bool IsConnected() const;

    void Send(std::string message); // nothing while not connected
    // Done when it is closed; what was sent before still goes out. One that only connects is given up.
    Task<> Close();
    // At once, whatever the server says: for who knows that the line is dead.
    void Drop(const std::string& reason);

    Event<const std::string&> Received;
    Event<const std::string&> Closed; // the reason; once for every connection that stood, however it ended

private:
    struct Connection;

    void GiveUp(); // without a word to anybody

    std::shared_ptr<Connection> _connection;
};
}
