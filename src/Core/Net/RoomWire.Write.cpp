#include "Core/Net/RoomWire.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Base/Crypto.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Net/NetCodec.h"

namespace Tornik::Core::Net
{
std::string RoomWire::Platform;
std::string RoomWire::Build;

namespace
{
using Meta::MiniJson::Quote;

std::string Real(double value, double fallback)
{
    return ToText(std::isfinite(value) ? value : fallback);
}
std::string DataLockText()
{
    return FormatNumber(std::int64_t{RoomWire::DataLock}, "X8");
}

std::string List(std::span<const std::int32_t> values, std::size_t count)
{
    std::string text = "[";
    for (std::size_t i = 0; i < count; ++i)
        text += (i > 0 ? "," : "") + std::to_string(values[i]);
    return text + "]";
}

// Members without the braces around them.
std::string Track(std::int32_t world, std::int32_t level, const Modes::MatchConfig& match,
                  const std::optional<Modes::TournamentPlan>& plan)
{
    std::string text = Format("\"w\":{0},\"l\":{1},\"n\":{2},\"f\":{3},\"k\":{4},\"plan\":", world, level, match.Seats,
                              static_cast<int>(match.Fill), static_cast<int>(match.Skill));
    if (!plan || plan->Races() < 2)
        return text + "null";
    const std::size_t races = plan->Worlds.size();
    return text + Format("{{\"pick\":{0},\"worlds\":{1},\"levels\":{2}}}", static_cast<int>(plan->Pick),
                         List(plan->Worlds, races), List(plan->Levels, races));
}

std::string VersionMembers()
{
    std::string text = Format("\"pv\":{0},\"dl\":{1}", RaceProtocol::ProtocolVersion, Quote(DataLockText()));
    if (!RoomWire::Platform.empty())
        text += ",\"pf\":" + Quote(RoomWire::Platform);
    if (!RoomWire::Build.empty())
        text += ",\"bld\":" + Quote(RoomWire::Build);
    return text;
}
}

std::string RoomWire::LookText(const std::optional<Meta::Look>& look, std::int32_t character)
{
    if (!look)
        return {};
    std::array<std::uint8_t, 512> buffer;
    ByteWriter writer(buffer);
    LookCodec::Write(writer, *look, character);
    return Crypto::Base64(std::span(buffer).first(writer.Position()));
}

std::optional<Meta::Look> RoomWire::ReadLook(std::string_view text, std::int32_t& character)
{
    character = -1;
    if (text.empty() || text.size() > static_cast<std::size_t>(MaxLookChars))
        return {};
    const auto bytes = Crypto::FromBase64(text);
    if (!bytes)
        return {};
    ByteReader reader(*bytes);
    return LookCodec::Read(reader, character);
}

std::string RoomWire::Ready(bool ready)
{
    return ready ? "{\"r\":true}" : "{\"r\":false}";
}

std::string RoomWire::Pick(std::int32_t element, std::string_view look)
{
    return Format("{{\"el\":{0}", element) + (look.empty() ? "" : ",\"look\":" + Quote(look)) + "}";
}

std::string RoomWire::Vote(std::int32_t candidate)
{
    return Format("{{\"c\":{0}}}", candidate);
}

std::string RoomWire::Settings(std::int32_t world, std::int32_t level, const Modes::MatchConfig& match,
                               const std::optional<Modes::TournamentPlan>& plan)
{
    return "{" + Track(world, level, match, plan) + "}";
}

std::string RoomWire::Rtt(std::span<const RelayRtt> relays)
{
    std::string text = "{\"srv\":{";
    for (const RelayRtt& relay : relays)
    {
        if (text.back() == ']')
            text += ",";
        text += Quote(relay.Id) + Format(":[{0},{1}]", std::max(0, relay.P90), std::max(0, relay.Samples));
    }
    return text + "}}";
}

std::string RoomWire::Left(bool finished)
{
    return finished ? "{\"fin\":true}" : "{\"fin\":false}";
}

std::map<std::string, std::string> RoomWire::JoinMeta(std::int32_t element, std::int32_t rating, double mu,
                                                      double sigma, std::string_view look, std::string_view invite)
{
    std::map<std::string, std::string> meta = {
        {"pv", std::to_string(RaceProtocol::ProtocolVersion)},
        {"dl", DataLockText()},
        {"el", std::to_string(std::max(0, element))},
        {"rating", std::to_string(std::max(0, rating))},
        {"mu", Real(mu, SkillRating::Mu0)},
        {"sigma", Real(sigma, SkillRating::Sigma0)},
    };
    const auto add = [&](const char* key, std::string_view value)
    {
        if (!value.empty())
            meta.emplace(key, value);
    };
    add("look", look.size() <= static_cast<std::size_t>(MaxLookChars) ? look : std::string_view());
    add("inv", invite);
    add("pf", Platform);
    add("bld", Build);
    return meta;
}

std::string RoomWire::RoomCreate(std::int32_t world, std::int32_t level, const Modes::MatchConfig& match,
                                 const std::optional<Modes::TournamentPlan>& plan, bool clan)
{
    return "{" + Track(world, level, match, plan) + (clan ? ",\"clan\":true," : ",") + VersionMembers() + "}";
}

std::string RoomWire::QueueJoin(double mu, double sigma, std::int32_t waitSeconds, std::string_view from, bool cup)
{
    std::string text = "{\"mu\":" + Real(mu, SkillRating::Mu0) + ",\"sigma\":" + Real(sigma, SkillRating::Sigma0) +
                       Format(",\"wait\":{0},", std::max(0, waitSeconds)) + VersionMembers();
    if (cup)
        text += ",\"mode\":\"cup\"";
    else if (!from.empty())
        text += ",\"from\":" + Quote(from);
    return text + "}";
}

std::string RoomWire::RaceServers()
{
    return "{" + VersionMembers() + "}";
}

std::string RoomWire::RoomInvite(std::string_view room, std::string_view friendId)
{
    return "{\"room\":" + Quote(room) + ",\"to\":" + Quote(friendId) + "}";
}
}
