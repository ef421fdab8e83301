#include "TestBackend.h"

#include <algorithm>

#include "Base/Crypto.h"
#include "Base/Dates.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Tests
{
using namespace Core::Meta::MiniJson;

namespace
{
constexpr const char* ServerKey = "game";

std::string AfterBlank(const std::string& text)
{
    return text.substr(std::min(text.find(' ') + 1, text.size()));
}
// Of a query whose values need no escapes.
std::string ValueOf(const std::string& query, const std::string& name)
{
    for (const std::string& part : Text::Split(query, '&'))
        if (part.starts_with(name + "="))
            return part.substr(name.size() + 1);
    return {};
}
}

TestBackend::TestBackend(Function function, RoomsOf rooms)
    : _function(std::move(function)), _rooms(std::move(rooms)),
      _server(
          [this](const Request& request)
          {
              const Mishap mishap = Befalls ? Befalls(request) : Mishap();
              if (mishap.ComesTwice)
                  (void)Serve(request);
              Answer answer = Serve(request);
              answer.IsCutOff = answer.IsCutOff || mishap.IsAnswerLost;
              answer.LateSeconds = mishap.LateSeconds;
              return answer;
          },
          [this](const Request& request, const std::shared_ptr<WireServer::Line>& line) { Welcome(request, line); })
{
}

TestBackend::Mishaps TestBackend::BadLine(std::int32_t percent, std::uint32_t seed)
{
    return [percent, chance = Core::DeterministicRandom(seed)](const Request&) mutable
    {
        constexpr std::int32_t kinds = 3;
        constexpr std::int32_t mostSeconds = 30;
        const std::int32_t kind = chance.NextInt(100) < percent ? chance.NextInt(kinds) : kinds;
        return Mishap{kind == 0, kind == 1, kind == 2 ? 1.0 + chance.NextInt(mostSeconds) : 0};
    };
}

Services::Backend::PlatformSettings TestBackend::Settings() const
{
    return {"http", "127.0.0.1", _server.Port(), ServerKey};
}

int TestBackend::Count(std::string_view path) const
{
    return static_cast<int>(
        std::ranges::count_if(Asked, [path](const std::string& asked) { return asked.ends_with(path); }));
}

bool TestBackend::IsThere(const std::string& user) const
{
    return std::ranges::any_of(_users, [&](const auto& known) { return known.second == user; });
}

std::int64_t TestBackend::UnixNow() const
{
    return (Dates::NowMs() + ClockOffMs) / 1000;
}

void TestBackend::Delete(const std::string& user)
{
    const auto isTheirs = [&user](const auto& entry) { return entry.second.User == user; };
    std::erase_if(_users, [&user](const auto& entry) { return entry.second == user; });
    std::erase_if(_tokens, isTheirs);
    std::erase_if(_renewals, isTheirs);
    std::erase_if(_objects, [&user](const auto& entry) { return entry.first.starts_with(user); });
    _notifications.erase(user);
}

TestBackend::Answer TestBackend::Refuse(int status, int code, const std::string& message)
{
    return {status, Body().Add("code", code).Add("message", message)};
}

std::string TestBackend::Issue(std::map<std::string, Session>& into, const std::string& user, std::int64_t seconds)
{
    const Session session{user, UnixNow() + seconds};
    const std::string claims = Body().Add("uid", user).Add("usn", user).Add("exp", session.Ends).Add("n", ++_ids);
    std::string token = "e30." + Crypto::Base64Url(Crypto::Bytes(claims)) + ".c2ln";
    into[token] = session;
    return token;
}

TestBackend::Answer TestBackend::Serve(const Request& request)
{
    Asked.push_back(request.Method + " " + request.Path);
    if (Fault)
        if (const auto fault = Fault(request))
            return *fault;
    if (request.Path.starts_with("/v2/account/"))
        return Authenticate(request);
    const std::string token =
        request.Path == "/ws" ? ValueOf(request.Query, "token") : AfterBlank(request.Authorization);
    const auto session = _tokens.find(token);
    if (session == _tokens.end() || session->second.Ends <= UnixNow())
        return Refuse(401, 16, "Auth token invalid");
    const std::string user = session->second.User;
    if (request.Path == "/ws")
        return {101, {}};
    if (request.Path.starts_with("/v2/rpc/"))
        return Call(user, request);
    if (request.Path == "/v2/storage")
        return request.Method == "PUT" ? WriteObjects(user, ParseObject(request.Body))
                                       : ReadObjects(ParseObject(request.Body));
    const std::string id = ValueOf(request.Query, "ids");
    if (request.Path == "/v2/user")
    {
        return {200, IsThere(id) ? Format("{{\"users\":[{{\"id\":\"{0}\"}}]}}", id) : "{}"};
    }
    if (request.Path == "/v2/notification" && request.Method == "GET")
        return ListNotices(user, request.Query);
    if (request.Path == "/v2/notification")
    {
        const std::string ids = "&" + request.Query + "&";
        std::erase_if(_notifications[user],
                      [&](const Notice& notice) { return ids.find("&ids=" + notice.Id + "&") != ids.npos; });
        return {};
    }
    if (request.Path.starts_with("/v2/friend") && Befriend)
    {
        Befriend(request.Method == "DELETE"                ? FriendAct::Delete
                 : request.Path.ends_with("/friend/block") ? FriendAct::Block
                                                           : FriendAct::Add,
                 user, id);
        return {};
    }
    return Refuse(404, 5, "Not Found");
}

TestBackend::Answer TestBackend::Authenticate(const Request& request)
{
    if (request.Authorization != "Basic " + Crypto::Base64(Crypto::Bytes(std::string(ServerKey) + ":")))
        return Refuse(401, 16, "Server key invalid");
    const Value body = ParseObject(request.Body);
    std::string user;
    bool isNew = false;
    if (request.Path == "/v2/account/session/refresh")
    {
        const auto renewal = _renewals.find(Str(body, "token"));
        if (renewal == _renewals.end() || renewal->second.Ends <= UnixNow())
            return Refuse(401, 16, "Refresh token invalid or expired.");
        user = renewal->second.User;
        if (!IsThere(user))
            return Refuse(404, 5, "User account not found.");
    }
    else
    {
        const std::string device = Str(body, "id");
        if (device.size() < 10 || device.size() > 128)
            return Refuse(400, 3, "Device ID invalid, must be 10-128 bytes.");
        isNew = !_users.contains(device);
        if (isNew)
        {
            const std::string id = Crypto::RandomId();
            _users[device] = Format("{0}-{1}-{2}-{3}-{4}", id.substr(0, 8), id.substr(8, 4), id.substr(12, 4),
                                    id.substr(16, 4), id.substr(20));
        }
        user = _users[device];
    }
    Body answer;
    if (isNew)
        answer.Add("created", true);
    return {200, answer.Add("token", Issue(_tokens, user, TokenSeconds))
                     .Add("refresh_token", Issue(_renewals, user, RenewalSeconds))};
}

TestBackend::Answer TestBackend::Call(const std::string& user, const Request& request)
{
    const Value payload = Parse(request.Body);
    const bool isBare = request.Query == "unwrap";
    if (isBare ? !payload.IsObject() : !payload.AsText())
        return Refuse(400, 3, "the payload can't be read");
    const auto reply = _function(user, request.Path.substr(std::string_view("/v2/rpc/").size()),
                                 isBare ? request.Body : *payload.AsText());
    if (!reply)
        return Refuse(404, 5, "RPC function not found");
    if (reply->IsRefused)
        return Refuse(reply->Status, reply->Status == 404 ? 5 : 3, reply->Text);
    return {200, isBare ? reply->Text : std::string(Body().Add("payload", reply->Text))};
}

TestBackend::Answer TestBackend::ReadObjects(const Value& body) const
{
    std::string found;
    for (const Value& id : body["object_ids"].Items())
    {
        const auto object = _objects.find(Str(id, "user_id") + "/" + Str(id, "collection") + "/" + Str(id, "key"));
        if (object == _objects.end())
            continue;
        found += found.empty() ? "" : ",";
        found += Body()
                     .Add("collection", Str(id, "collection"))
                     .Add("key", Str(id, "key"))
                     .Add("user_id", Str(id, "user_id"))
                     .Add("value", object->second.Value)
                     .Add("version", std::to_string(object->second.Version))
                     .Add("update_time", Dates::ToText(object->second.WrittenAtMs, "yyyy-MM-dd'T'HH:mm:ss'Z'"));
    }
    return {200, found.empty() ? "{}" : "{\"objects\":[" + found + "]}"};
}

TestBackend::Answer TestBackend::WriteObjects(const std::string& user, const Value& body)
{
    for (const Value& wanted : body["objects"].Items())
    {
        const std::string place = user + "/" + Str(wanted, "collection") + "/" + Str(wanted, "key");
        const auto known = _objects.find(place);
        const std::string version = Str(wanted, "version");
        if (!version.empty() && version != (known == _objects.end() ? "*" : std::to_string(known->second.Version)))
            return Refuse(400, 3, "Storage write rejected - version check failed.");
        _objects[place] = {Str(wanted, "value"), ++_ids, Dates::NowMs()};
    }
    return {200, "{\"acks\":[]}"};
}
}
