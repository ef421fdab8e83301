#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Base/Task.h"
#include "Services/Backend/GameServerSocket.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/Backend/SocialFeed.h"
#include "Services/Net/IRoomChannel.h"

namespace Tornik::Services::Backend
{
// Rooms on the backend's socket. A room that the socket lost is joined again when it's back.
class NakamaRoom final : public Net::IRoomChannel, public std::enable_shared_from_this<NakamaRoom>
{
public:
    static constexpr int RejoinTries = 3;
    static constexpr double RejoinRetrySeconds = 2;
    static constexpr double ShedEverySeconds = 5;

    NakamaRoom(std::shared_ptr<PlatformSession> session, std::shared_ptr<GameServerSocket> socket,
               const std::shared_ptr<SocialFeed>& feed);

    [[nodiscard]] bool Ready() const override { return _socket->IsConnected(); }
    [[nodiscard]] std::string UserId() const override { return _session->UserId(); }
    [[nodiscard]] std::string Room() const override { return _room; }

    void Create(const std::string& body, RoomAnswer done) override;
    void Queue(const std::string& body, RoomAnswer done) override;
    void Join(const std::string& room, const std::map<std::string, std::string>& meta, ErrorAnswer done) override;
    void Send(Core::Net::RoomOp operation, const std::string& json) override;
    void LeaveRoom() override;
    void Servers(TextAnswer done) override;

private:
    void AskForRoom(std::string id, std::string body, RoomAnswer done) const;
    Task<> JoinAsync(std::string room, std::map<std::string, std::string> meta, ErrorAnswer done);
    Task<> Rejoin(std::string room);
    Task<> Leave(std::string room);
    Task<> Release(std::string room); // leaves it as a player, and then its messages
    void Forget();
    void GiveUp(const std::string& room, const std::string& reason);
    void OnSocket(bool up);
    void OnMessage(const GameServerSocket::RoomMessage& message);
    void Shed(const std::string& room);

    const std::shared_ptr<PlatformSession> _session;
    const std::shared_ptr<GameServerSocket> _socket;
    std::string _room; // as soon as it is asked for: its first messages come before the answer
    std::map<std::string, std::string> _meta;
    std::string _joiningRoom;
    std::int32_t _joins = 0;               // so that only the latest attempt to join says that it is over
    std::int32_t _connections = 0;         // of the socket
    std::map<std::string, double> _shedAt; // seconds since the start, by room
    std::vector<Subscription> _subscriptions;
};
}
