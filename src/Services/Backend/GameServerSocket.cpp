#include "Services/Backend/GameServerSocket.h"

#include "Base/Crypto.h"
#include "Base/Text.h"
#include "Engine/Waits.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta::MiniJson;

namespace
{
GameServerSocket::Presences ReadPresences(const Value& list)
{
    GameServerSocket::Presences presences;
    for (const Value& raw : list.Items())
        presences.push_back({Str(raw, "user_id"), Str(raw, "session_id"), Str(raw, "status")});
    return presences;
}
}

GameServerSocket::GameServerSocket()
    : _received(_socket.Received.Subscribe([this](const std::string& text) { OnMessage(text); })),
      _closed(_socket.Closed.Subscribe([this](const std::string&) { OnClosed(); }))
{
}
GameServerSocket::~GameServerSocket() = default;

Notification GameServerSocket::ReadNotification(const Value& raw)
{
    constexpr std::string_view nobody = "00000000-0000-0000-0000-000000000000"; // the backend itself
    std::string sender = Str(raw, "sender_id");
    if (sender == nobody)
        sender.clear();
    return {Str(raw, "id"), Int(raw, "code", 0), std::move(sender), Str(raw, "content")};
}

Task<> GameServerSocket::Connect(std::string address)
{
    WebSocket::Options options;
    options.Url = std::move(address);
    options.ConnectSeconds = AnswerSeconds;
    try
    {
        co_await _socket.Connect(std::move(options));
    }
    catch (const NetError& error)
    {
        if (error.What == NetError::Kind::Refused)
            throw BackendError(error.Status, 0, error.what());
        throw;
    }
}

void GameServerSocket::OnClosed()
{
    const auto asked = std::exchange(_asked, {});
    Closed();
    for (const auto& [id, source] : asked) // whoever waits may be the last to hold this socket
        source.Fail(std::make_exception_ptr(NetError(NetError::Kind::CutOff, "the socket closed")));
}

void GameServerSocket::OnMessage(const std::string& text)
{
    const Value message = ParseObject(text);
    if (const std::string id = Str(message, "cid"); !id.empty())
        return Answer(id, message);
    if (const Value* presences = message.Find("status_presence_event"))
        PresencesChanged(ReadPresences((*presences)["leaves"]), ReadPresences((*presences)["joins"]));
    else if (const Value* data = message.Find("match_data"))
    {
        const auto bytes = Crypto::FromBase64(Str(*data, "data"));
        const auto operation = Text::ParseInt64(Str(*data, "op_code"));
        if (bytes && operation)
            Received({Str(*data, "match_id"), static_cast<Core::Net::RoomOp>(*operation),
                      std::string(bytes->begin(), bytes->end())});
    }
    else
        for (const Value& raw : message["notifications"]["notifications"].Items())
            Notified(ReadNotification(raw));
}

void GameServerSocket::Answer(const std::string& id, const Value& message)
{
    const auto asked = _asked.find(id);
    if (asked == _asked.end())
        return;
    const TaskSource<Value> source = asked->second;
    _asked.erase(asked);
    if (const Value* error = message.Find("error"))
        source.Fail(std::make_exception_ptr(BackendError(0, Int(*error, "code", 0), Str(*error, "message"))));
    else
        source.Complete(message);
}

Task<Value> GameServerSocket::Ask(std::string_view what, const Body& content)
{
    const TaskSource<Value> source;
    if (!IsConnected())
    {
        source.Fail(std::make_exception_ptr(NetError(NetError::Kind::Connection, "the socket is closed")));
        return source.GetTask();
    }
    const std::string id = std::to_string(++_ids);
    _asked.emplace(id, source);
    RealSeconds(AnswerSeconds, _patience)
        .Then(
            [this, id]
            {
                if (_asked.contains(id))
                    _socket.Drop("no answer"); // the next one may have a better line
            });
    _socket.Send(Body().Add("cid", id).Add(what, content));
    return source.GetTask();
}

Task<> GameServerSocket::SetStatus(std::string status)
{
    (void)co_await Ask("status_update", Body().Add("status", status));
}

Task<GameServerSocket::Presences> GameServerSocket::Follow(std::vector<std::string> userIds)
{
    std::string ids;
    for (const std::string& id : userIds)
        ids += (ids.empty() ? "" : ",") + Quote(id);
    const Value answer = co_await Ask("status_follow", Body().AddRaw("user_ids", "[" + ids + "]"));
    co_return ReadPresences(answer["status"]["presences"]);
}

Task<> GameServerSocket::Join(std::string room, std::map<std::string, std::string> metadata)
{
    Body values;
    for (const auto& [key, value] : metadata)
        values.Add(key, value);
    (void)co_await Ask("match_join", Body().Add("match_id", room).Add("metadata", values));
}
Task<> GameServerSocket::Leave(std::string room)
{
    (void)co_await Ask("match_leave", Body().Add("match_id", room));
}
void GameServerSocket::Send(const std::string& room, Core::Net::RoomOp operation, const std::string& text)
{
    _socket.Send(Body().Add("match_data_send", Body()
                                                   .Add("match_id", room)
                                                   .Add("op_code", std::to_string(static_cast<std::int64_t>(operation)))
                                                   .Add("data", Crypto::Base64(Crypto::Bytes(text)))));
}
}
