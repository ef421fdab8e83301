#pragma once

#include <functional>
#include <map>
#include <string>

#include "Base/Event.h"
#include "Core/Net/RoomOp.h"

namespace Tornik::Services::Net
{
// The backend's rooms, as the online service uses them. All answers come on the main thread, possibly at once. An
// answer is a room id or an error text, the other one empty.
class IRoomChannel
{
public:
    using RoomAnswer = std::function<void(const std::string& room, const std::string& error)>;
    using ErrorAnswer = std::function<void(const std::string& error)>; // empty on success
    using TextAnswer = std::function<void(const std::string& json)>;   // empty on failure

    virtual ~IRoomChannel() = default;

    [[nodiscard]] virtual bool Ready() const = 0; // connected
    [[nodiscard]] virtual std::string UserId() const = 0;
    [[nodiscard]] virtual std::string Room() const = 0;

    virtual void Create(const std::string& body, RoomAnswer done) = 0;
    virtual void Queue(const std::string& body, RoomAnswer done) = 0;
    virtual void Join(const std::string& room, const std::map<std::string, std::string>& meta, ErrorAnswer done) = 0;
    virtual void Send(Core::Net::RoomOp operation, const std::string& json) = 0; // nothing without a room
    virtual void LeaveRoom() = 0;
    virtual void Servers(TextAnswer done) = 0;

    Event<> ReadyChanged;
    Event<Core::Net::RoomOp, const std::string&> Message;
    Event<const std::string&> Left; // the channel left the room by itself: why
};
}
