#include <algorithm>

#include "Core/Clan/ClanCodec.h"
#include "Core/Clan/ClanMessages.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Clan::ClanCodec
{
namespace
{
using Meta::MiniJson::Body;

constexpr std::int32_t Version = 2; // of the protocol

std::string_view EntryText(ClanEntry entry)
{
    switch (entry)
    {
    case ClanEntry::Request:
        return "request";
    case ClanEntry::Closed:
        return "closed";
    default:
        return "open";
    }
}

Body WithSettings(Body body, ClanEntry entry, std::int32_t league, std::string_view lang)
{
    return body.Add("entry", EntryText(entry))
        .Add("league", std::clamp(league, -1, Net::Rating::LeagueCount - 1))
        .Add("lang", lang);
}
}

std::string GetBody(std::string_view cid)
{
    return Body().AddIfAny("cid", cid).Add("v", Version);
}
std::string FeedBody(bool seen)
{
    Body body = Body().Add("v", Version);
    return seen ? body.Add("seen", true) : body;
}
std::string Say(std::int32_t message, std::string_view to)
{
    return Body().Add("n", message).AddIfAny("to", ClanMessages::IsSpoken(message) ? to : std::string_view());
}
std::string React(std::int32_t id, std::int32_t reaction)
{
    return Body().Add("id", id).Add("r", reaction);
}
std::string Meet(std::int32_t kind, std::int64_t atMs)
{
    return Body().Add("k", kind).Add("at", atMs);
}
std::string MeetAnswer(std::int32_t id, std::int32_t answer)
{
    return Body().Add("id", id).Add("a", answer);
}
std::string MeetCancel(std::int32_t id)
{
    return Body().Add("id", id);
}
std::string Pin(std::int32_t notice)
{
    return Body().Add("n", notice);
}
std::string Mute(std::string_view uid, bool on)
{
    return Body().Add("u", uid).Add("on", on);
}
std::string Prefs(std::int32_t notify)
{
    return Body().Add("notify", notify);
}
std::string Players(std::string_view uid)
{
    return Body().AddRaw("ids", "[" + Json::Quote(uid) + "]");
}
std::string Cid(std::string_view cid)
{
    return Body().Add("cid", cid);
}
std::string Target(std::string_view uid)
{
    return Body().Add("u", uid);
}
std::string Approve(std::string_view uid, bool ok)
{
    return Body().Add("u", uid).Add("ok", ok);
}
std::string Role(std::string_view uid, bool deputy)
{
    return Body().Add("u", uid).Add("role", deputy ? "deputy" : "member");
}
std::string FlagBody(std::string_view code)
{
    return Body().Add("flag", code);
}
std::string Week(std::int32_t week)
{
    return Body().Add("week", week);
}
std::string Room(std::string_view room)
{
    return Body().Add("room", room);
}
std::string Lang(std::string_view lang)
{
    return Body().AddIfAny("lang", lang);
}
std::string Settings(ClanEntry entry, std::int32_t league, std::string_view lang)
{
    return WithSettings({}, entry, league, lang);
}
std::string Create(std::string_view name, std::string_view tag, std::string_view flag, ClanEntry entry,
                   std::int32_t league, std::string_view lang)
{
    return WithSettings(Body().Add("name", name).Add("tag", tag).Add("flag", flag), entry, league, lang);
}
std::string Rename(std::string_view name, std::string_view tag)
{
    return Body().AddIfAny("name", name).AddIfAny("tag", tag);
}
}
