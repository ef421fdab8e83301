#include "Services/Backend/NakamaRoom.h"

#include <algorithm>
#include <array>

#include "Base/Format.h"
#include "Core/Net/RoomWire.h"
#include "Engine/Clock.h"
#include "Engine/Waits.h"
#include "Services/Backend/Answering.h"
#include "Services/Backend/IOpsService.h"
#include "Services/GameLog.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services::Backend
{
using Core::Net::RoomOp;
using Core::Net::RoomWire;

namespace
{
// Why a room can't be joined, as the player is told.
std::string ReasonOf(const std::exception& error)
{
    constexpr std::array<std::string_view, 6> refusals = {"denied", "version", "maintenance",
                                                          "full",   "racing",  "series"};
    const std::string_view message = error.what();
    if (std::ranges::find(refusals, message) != refusals.end())
        return std::string(message);
    return message == "Match not found" ? "closed" : "network";
}

void TellOps(const std::string& code)
{
    auto* const ops = ServiceLocator::TryGet<IOpsService>();
    if (ops && (code == "maintenance" || code == "version"))
        ops->Refresh();
}
}

NakamaRoom::NakamaRoom(std::shared_ptr<PlatformSession> session, std::shared_ptr<GameServerSocket> socket,
                       const std::shared_ptr<SocialFeed>& feed)
    : _session(std::move(session)), _socket(std::move(socket))
{
    _subscriptions.push_back(feed->SocketChanged.Subscribe([this](bool up) { OnSocket(up); }));
    _subscriptions.push_back(
        _socket->Received.Subscribe([this](const GameServerSocket::RoomMessage& message) { OnMessage(message); }));
}

void NakamaRoom::Create(const std::string& body, RoomAnswer done)
{
    AskForRoom("room_create", body, std::move(done));
}
void NakamaRoom::Queue(const std::string& body, RoomAnswer done)
{
    AskForRoom("queue_join", body, std::move(done));
}

void NakamaRoom::AskForRoom(std::string id, std::string body, RoomAnswer done) const
{
    const auto tell = [done = std::move(done)](const CallReply& reply)
    {
        const std::string room = reply.Ok() ? RoomWire::ParseRoomReply(reply.Payload) : std::string();
        std::string error;
        if (room.empty())
            error = reply.Ok() ? "bad reply" : reply.Status == 0 ? "network" : reply.Error;
        Answer(done, room, error);
    };
    AnswerFrom<CallReply>(_session, std::move(id), std::move(body), std::identity(), tell);
}

void NakamaRoom::Servers(TextAnswer done)
{
    AnswerFrom(_session, "race_servers", RoomWire::RaceServers(), &CallReply::Payload, std::move(done));
}

void NakamaRoom::Join(const std::string& room, const std::map<std::string, std::string>& meta, ErrorAnswer done)
{
    JoinAsync(room, meta, std::move(done)).Forget();
}

Task<> NakamaRoom::JoinAsync(std::string room, std::map<std::string, std::string> meta, ErrorAnswer done)
{
    const auto self = shared_from_this();
    std::string reason;
    if (!Ready())
        reason = "network";
    else
    {
        const std::int32_t join = ++_joins;
        _room = _joiningRoom = room;
        _meta = meta;
        _meta.erase("inv"); // an invitation opens the door once
        try
        {
            co_await _socket->Join(room, std::move(meta));
            if (_room != room)
            {
                Release(room).Forget();
                reason = "left";
            }
        }
        catch (const std::exception& error)
        {
            reason = ReasonOf(error);
            if (_room == room && _joins == join)
                Forget();
            TellOps(reason);
        }
        if (_joins == join)
            _joiningRoom.clear();
    }
    Answer(done, reason);
}

void NakamaRoom::Forget()
{
    _room.clear();
    _meta.clear();
}

void NakamaRoom::Send(RoomOp operation, const std::string& json)
{
    if (!_room.empty() && Ready())
        _socket->Send(_room, operation, json);
}

void NakamaRoom::LeaveRoom()
{
    const std::string old = _room;
    Forget();
    // One that is still being joined is left when that is done.
    if (!old.empty() && old != _joiningRoom && Ready())
        Leave(old).Forget();
}

Task<> NakamaRoom::Leave(std::string room)
{
    try
    {
        co_await _socket->Leave(std::move(room));
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Odadan cikilamadi: ") + error.what());
    }
}
Task<> NakamaRoom::Release(std::string room)
{
    _socket->Send(room, RoomOp::LeaveRoom, "{}");
    return Leave(std::move(room));
}

void NakamaRoom::OnSocket(bool up)
{
    if (up)
        ++_connections;
    ReadyChanged();
    if (up && !_room.empty() && _joiningRoom.empty())
        Rejoin(_room).Forget();
}

Task<> NakamaRoom::Rejoin(std::string room)
{
    const auto self = shared_from_this();
    const std::int32_t join = ++_joins;
    _joiningRoom = room;
    std::int32_t connection = _connections;
    for (int attempt = 1;; ++attempt)
    {
        if (std::exchange(connection, _connections) != _connections)
            attempt = 1;
        std::string reason;
        try
        {
            co_await _socket->Join(room, _meta);
        }
        catch (const std::exception& error)
        {
            reason = ReasonOf(error);
            TellOps(reason);
        }
        if (reason.empty() && _room != room)
            Release(room).Forget();
        if (reason.empty() && _room == room)
            GameLog::Info("Oda: soket dondu, odaya geri katildi");
        if (reason.empty() || _room != room)
            break;
        if (reason != "network" || (attempt >= RejoinTries && Ready()))
        {
            GiveUp(room, reason);
            break;
        }
        if (!Ready())
        {
            GameLog::Warn("Oda: geri katilma olmadi (ag), soket donunce yeniden");
            break;
        }
        co_await RealSeconds(RejoinRetrySeconds);
        if (_room != room || !Ready())
            break;
    }
    if (_joins == join)
        _joiningRoom.clear();
}

void NakamaRoom::GiveUp(const std::string& room, const std::string& reason)
{
    GameLog::Warn(Format("Oda: geri katilinamadi ({0}), odadan cikildi", reason));
    if (_room != room)
        return;
    Forget();
    Left(reason);
}

void NakamaRoom::OnMessage(const GameServerSocket::RoomMessage& message)
{
    if (message.Room != _room)
        return Shed(message.Room);
    if (message.Operation == RoomOp::Error)
    {
        const std::string code = RoomWire::ParseError(message.Text);
        if (code == "moved" && message.Room == _joiningRoom)
            return;
        if (code == "replaced" || code == "moved")
        {
            Forget();
            Left(code);
            return;
        }
        TellOps(code);
    }
    Message(message.Operation, message.Text);
}

// A room that still talks to the player believes them inside.
void NakamaRoom::Shed(const std::string& room)
{
    if (room == _joiningRoom || !Ready())
        return;
    const double now = Clock::RealNow();
    const auto shed = _shedAt.find(room);
    if (shed != _shedAt.end() && now - shed->second < ShedEverySeconds)
        return;
    constexpr std::size_t most = 16;
    if (_shedAt.size() > most)
        _shedAt.clear();
    _shedAt[room] = now;
    Release(room).Forget();
}
}
