#include <algorithm>

#include "Base/Crypto.h"
#include "Base/Dates.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "TestBackend.h"

// Who is there, and what they are told.
namespace Tornik::Tests
{
using namespace Core::Meta::MiniJson;

namespace
{
const std::string Nobody = "00000000-0000-0000-0000-000000000000";
}

std::string TestBackend::Visitor::Presence() const
{
    return Body().Add("user_id", User).Add("session_id", Session).Add("username", User).Add("status", Status);
}

void TestBackend::Put(const std::string& user, const std::string& collection, const std::string& key,
                      const std::string& value)
{
    _objects[user + "/" + collection + "/" + key] = {value, ++_ids, Dates::NowMs()};
}

void TestBackend::Notify(const std::string& user, std::int32_t code, const std::string& sender,
                         const std::string& content, bool isStored)
{
    const std::string id = Format("notice-{0}", ++_ids);
    const std::string json = Body()
                                 .Add("id", id)
                                 .Add("subject", "game")
                                 .Add("content", content)
                                 .Add("code", code)
                                 .Add("sender_id", sender.empty() ? Nobody : sender)
                                 .Add("persistent", isStored);
    if (isStored)
        _notifications[user].push_back({id, json});
    for (const Visitor& visitor : _visitors)
        if (visitor.User == user)
            visitor.Line->Send("{\"notifications\":{\"notifications\":[" + json + "]}}");
}

TestBackend::Answer TestBackend::ListNotices(const std::string& user, const std::string& query)
{
    std::size_t limit = 0;
    std::string after;
    for (const std::string& part : Text::Split(query, '&'))
    {
        const std::string value = part.substr(part.find('=') + 1);
        if (part.starts_with("limit="))
            limit = static_cast<std::size_t>(Text::ParseInt(value).value_or(0));
        else
            after = value;
    }
    const std::vector<Notice>& all = _notifications[user];
    auto next = std::ranges::find(all, after, &Notice::Id);
    next = next == all.end() ? all.begin() : next + 1;
    std::string rows;
    for (; next != all.end() && limit > 0; ++next, --limit)
    {
        rows += (rows.empty() ? "" : ",") + next->Json;
        after = next->Id;
    }
    Body answer;
    if (!rows.empty())
        answer.AddRaw("notifications", "[" + rows + "]");
    return {200, answer.AddIfAny("cacheable_cursor", after)};
}

void TestBackend::CutSockets()
{
    for (const Visitor& visitor : _visitors)
        visitor.Line->Close();
}
void TestBackend::SendToAll(const std::string& text)
{
    for (const Visitor& visitor : _visitors)
        visitor.Line->Send(text);
}

void TestBackend::ShowPresence(const std::string& user, const std::string& joins, const std::string& leaves)
{
    const std::string event = Body().Add(
        "status_presence_event", Body().AddRaw("joins", "[" + joins + "]").AddRaw("leaves", "[" + leaves + "]"));
    for (const Visitor& visitor : _visitors)
        if (visitor.User == user || visitor.Follows.contains(user))
            visitor.Line->Send(event);
}

void TestBackend::Welcome(const Request& request, const std::shared_ptr<WireServer::Line>& line)
{
    const std::size_t token = request.Query.find("token=") + 6;
    Visitor& visitor = _visitors.emplace_back();
    visitor.Line = line;
    visitor.User = _tokens.at(request.Query.substr(token)).User;
    visitor.Session = Format("socket-{0}", ++_ids);
    line->Received = [this, &visitor](const std::string& text) { Hear(visitor, text); };
    line->Closed = [this, &visitor] { Farewell(visitor); };
    ShowPresence(visitor.User, visitor.Presence(), "");
}

void TestBackend::Farewell(const Visitor& visitor)
{
    const std::string user = visitor.User;
    const std::string presence = visitor.Presence();
    _visitors.remove_if([&](const Visitor& other) { return &other == &visitor; });
    ShowPresence(user, "", presence);
}

void TestBackend::Hear(Visitor& visitor, const std::string& text)
{
    Heard.push_back(text);
    if (text.size() > MaxMessage)
        return visitor.Line->Close();
    if (!Ignored.empty() && text.find(Ignored) != std::string::npos)
        return;
    const Value message = ParseObject(text);
    const std::string cid = Str(message, "cid");
    const auto answer = [&](const Body& body) { visitor.Line->Send(body); };
    if (const Value* update = message.Find("status_update"))
    {
        const std::string before = visitor.Presence();
        visitor.Status = Str(*update, "status");
        answer(Body().Add("cid", cid));
        ShowPresence(visitor.User, visitor.Presence(), before);
    }
    else if (const Value* follow = message.Find("status_follow"))
    {
        std::string presences;
        for (const Value& id : (*follow)["user_ids"].Items())
        {
            visitor.Follows.insert(*id.AsText());
            for (const Visitor& other : _visitors)
                if (other.User == *id.AsText())
                    presences += (presences.empty() ? "" : ",") + other.Presence();
        }
        answer(Body().Add("cid", cid).Add("status", Body().AddRaw("presences", "[" + presences + "]")));
    }
    else if (const Value* join = message.Find("match_join"))
        Join(visitor, cid, *join);
    else if (const Value* leave = message.Find("match_leave"))
    {
        if (visitor.Rooms && visitor.Rooms->Room() == Str(*leave, "match_id"))
            visitor.Rooms->LeaveRoom();
        answer(Body().Add("cid", cid));
    }
    else if (const Value* data = message.Find("match_data_send"))
    {
        const auto bytes = Crypto::FromBase64(Str(*data, "data"));
        if (visitor.Rooms && visitor.Rooms->Room() == Str(*data, "match_id"))
            visitor.Rooms->Send(static_cast<Core::Net::RoomOp>(*Text::ParseInt64(Str(*data, "op_code"))),
                                std::string(bytes->begin(), bytes->end()));
    }
    else
        visitor.Line->Close(); // unreadable
}

void TestBackend::Join(Visitor& visitor, const std::string& cid, const Value& wish)
{
    const auto send = [line = std::weak_ptr(visitor.Line)](const Body& message)
    {
        if (const auto open = line.lock())
            open->Send(message);
    };
    if (!visitor.Rooms)
    {
        visitor.Rooms = _rooms(visitor.User);
        Services::Net::IRoomChannel* const rooms = visitor.Rooms.get();
        const auto tell = [send, rooms](Core::Net::RoomOp operation, const std::string& text)
        {
            send(Body().Add("match_data", Body()
                                              .Add("match_id", rooms->Room())
                                              .Add("op_code", std::to_string(static_cast<std::int64_t>(operation)))
                                              .Add("data", Crypto::Base64(Crypto::Bytes(text)))
                                              .Add("reliable", true)));
        };
        visitor.Subscriptions.push_back(rooms->Message.Subscribe(tell));
        visitor.Subscriptions.push_back(rooms->Left.Subscribe(
            [tell](const std::string& why) { tell(Core::Net::RoomOp::Error, Body().Add("code", why)); }));
    }
    std::map<std::string, std::string> metadata;
    for (const Member& member : wish["metadata"].Members())
        metadata[member.Key] = *member.Content.AsText();
    const std::string room = Str(wish, "match_id");
    visitor.Rooms->Join(
        room, metadata,
        [send, cid, room](const std::string& error)
        {
            const bool isGone = error == "closed";
            Body answer = Body().Add("cid", cid);
            if (error.empty())
                answer.Add("match", Body().Add("match_id", room).Add("authoritative", true));
            else
                answer.Add("error",
                           Body().Add("code", isGone ? 4 : 5).Add("message", isGone ? "Match not found" : error));
            send(answer);
        });
}
}
