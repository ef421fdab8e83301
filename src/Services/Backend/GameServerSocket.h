#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Base/Task.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Net/RoomOp.h"
#include "Engine/Net/WebSocket.h"
#include "Engine/Waits.h"
#include "Services/Backend/Notification.h"

namespace Tornik::Services::Backend
{
// The backend's live line: who is there, what happens to the player, and the messages of rooms. What the backend
// refuses raises BackendError, a request that gets no answer NetError.
class GameServerSocket
{
public:
    static constexpr double AnswerSeconds = 12;

    struct Presence
    {
        std::string UserId;
        std::string SessionId; // a player may be there on several devices
        std::string Status;
    };
    using Presences = std::vector<Presence>;
    struct RoomMessage
    {
        std::string Room;
        Core::Net::RoomOp Operation{};
        std::string Text;
    };

    GameServerSocket();
    ~GameServerSocket();

    Task<> Connect(std::string address); // which holds the token
    [[nodiscard]] bool IsConnected() const { return _socket.IsConnected(); }
    Task<> Close() { return _socket.Close(); }

    Task<> SetStatus(std::string status);
    Task<Presences> Follow(std::vector<std::string> userIds); // answers with those who are there
    Task<> Join(std::string room, std::map<std::string, std::string> metadata);
    Task<> Leave(std::string room);
    void Send(const std::string& room, Core::Net::RoomOp operation, const std::string& text);

    Event<const Notification&> Notified;
    Event<const Presences&, const Presences&> PresencesChanged; // who left, then who came
    Event<const RoomMessage&> Received;
    Event<> Closed; // also by ourselves

    [[nodiscard]] static Notification ReadNotification(const Core::Meta::MiniJson::Value& raw);

private:
    using Value = Core::Meta::MiniJson::Value;

    Task<Value> Ask(std::string_view what, const Core::Meta::MiniJson::Body& content);
    void OnMessage(const std::string& text);
    void OnClosed();
    void Answer(const std::string& id, const Value& message);

    WebSocket _socket;
    std::map<std::string, TaskSource<Value>> _asked; // by the request's id
    WaitOwner _patience;                             // with the answers
    std::int32_t _ids = 0;
    Subscription _received;
    Subscription _closed;
};
}
