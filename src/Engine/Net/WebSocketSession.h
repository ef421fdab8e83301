#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Engine/Net/Reply.h"
#include "Engine/Net/Url.h"
#include "Engine/Net/WebSocket.h"

namespace Tornik
{
// The network thread's side of one web socket's connection. Everything here returns at once.
class IWebSocketSession
{
public:
    // Called on the main thread.
    struct Listener
    {
        std::function<void()> Opened;
        std::function<void(const std::string&)> Received;
        std::function<void(const std::string&)> Closed; // only after Opened
    };

    virtual ~IWebSocketSession() = default;
    virtual void Send(std::string message) = 0;
    virtual void Close() = 0;  // in agreement with the server
    virtual void GiveUp() = 0; // at once
};

// Starts to connect; the reply says how that ended.
[[nodiscard]] std::shared_ptr<IWebSocketSession>
StartWebSocket(Url url, WebSocket::Options options, Reply<void> connected, IWebSocketSession::Listener listener);
}
