#include "Core/Net/RaceTicket.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Save/MiniJson.h"

namespace Tornik::Core::Net
{
namespace
{
bool IsIdCharacter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
}

std::string IntegerList(std::span<const std::int32_t> values)
{
    std::string text = "[";
    for (const std::int32_t value : values)
        text += (text.size() > 1 ? "," : "") + std::to_string(value);
    return text + "]";
}

// Reads up to four whole numbers of 0 to `highest`. False when one is anything else or there are more.
bool ReadIntegers(const Meta::MiniJson::Value& list, std::int32_t highest,
                  std::array<std::int32_t, RaceProtocol::MaxSlots>& into, std::int32_t& count)
{
    if (list.Items().size() > into.size())
        return false;
    for (const auto& item : list.Items())
    {
        const double* number = item.AsNumber();
        if (!number || *number < 0 || *number > highest || *number != std::floor(*number))
            return false;
        into[static_cast<std::size_t>(count++)] = static_cast<std::int32_t>(*number);
    }
    return true;
}

bool ReadSetup(const Meta::MiniJson::Value& m, RaceSetup& setup)
{
    using namespace Meta::MiniJson;
    setup = {};
    setup.World = Int(m, "w", -1);
    setup.Level = Int(m, "l", -1);
    setup.Seed = Saturate<std::uint32_t>(Num(m, "s", 0));
    setup.Humans = Int(m, "h", 0);
    setup.Delay = Int(m, "d", 0);
    setup.Seats = Int(m, "n", 0);
    setup.Fill = Int(m, "f", 0);
    setup.Skill = Int(m, "k", 0);
    setup.TuningHash = Saturate<std::uint32_t>(Num(m, "t", 0));
    if (!ReadIntegers(m["e"], 255, setup.Elements, setup.ElementCount))
        return false;
    if (const Value* levels = m.Find("b"))
    {
        const bool complete =
            !levels->Items().empty() && ReadIntegers(*levels, 100, setup.BotLevels, setup.BotLevelCount);
        if (!complete || setup.BotLevelCount != setup.Seats - setup.Humans || setup.Fill != 0 ||
            setup.Seats != setup.ElementCount)
            return false;
    }
    const auto within = [](std::int32_t value, std::int32_t low, std::int32_t high)
    { return value >= low && value <= high; };
    return within(setup.Humans, 1, RaceProtocol::MaxSlots) && within(setup.Delay, 1, 12) &&
           within(setup.World, 0, 255) && within(setup.Level, 0, 255) &&
           within(setup.Seats, std::max(2, setup.Humans), 8) && within(setup.Fill, 0, 1) && within(setup.Skill, 0, 2);
}
}

Modes::MatchConfig RaceSetup::Match() const
{
    Modes::MatchConfig match =
        Modes::MatchConfig::Friendly(Seats, static_cast<Modes::SeatFill>(Fill), static_cast<Modes::BotSkill>(Skill));
    if (BotLevelCount > 0)
    {
        match.BotLevels.emplace(BotLevels.begin(), BotLevels.begin() + BotLevelCount);
        match.BotElements.emplace(Elements.begin() + std::min(Humans, ElementCount), Elements.begin() + ElementCount);
    }
    return match;
}

std::string_view RaceTicket::NameOf(Verdict verdict)
{
    static constexpr std::string_view names[] = {"Ok",     "Malformed",   "UnknownKey", "BadMac",    "Expired",
                                                 "NotYet", "WrongServer", "WrongRules", "BadPayload"};
    return names[static_cast<std::size_t>(verdict)];
}

Crypto::Digest RaceTicket::Mac(std::span<const std::uint8_t> key, std::string_view text)
{
    return Crypto::HmacSha256(key, Crypto::Bytes(text));
}

RaceTicket::Key RaceTicket::Derive(std::span<const std::uint8_t> key, std::string_view label)
{
    const Crypto::Digest digest = Mac(key, label);
    Key derived;
    std::copy_n(digest.begin(), derived.size(), derived.begin());
    return derived;
}

RaceTicket::Key RaceTicket::SlotKey(std::span<const std::uint8_t> key, std::string_view rid, std::int32_t slot,
                                    std::string_view jti)
{
    return Derive(key, Format("slot|{0}|{1}|{2}", rid, slot, jti));
}

RaceTicket::Key RaceTicket::RoomKey(std::span<const std::uint8_t> key, std::string_view rid)
{
    return Derive(key, Format("room|{0}", rid));
}

RaceTicket::Key RaceTicket::RejoinToken(const Key& slotKey)
{
    return Derive(slotKey, "rejoin");
}

bool RaceTicket::KeyId(std::string_view text)
{
    return !text.empty() && text.size() <= 16 && std::ranges::all_of(text, IsIdCharacter);
}

bool RaceTicket::Id(std::string_view text)
{
    return !text.empty() && text.size() <= 64 &&
           std::ranges::all_of(text, [](char c) { return IsIdCharacter(c) || c == '.'; });
}

bool RaceTicket::IsHex(std::string_view text)
{
    return text.size() >= MinKeyChars && text.size() % 2 == 0 &&
           std::ranges::all_of(text, [](char c)
                               { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); });
}

std::optional<std::vector<std::uint8_t>> RaceTicket::FromBase64Url(std::string_view text)
{
    constexpr std::size_t longest = 2400;
    if (text.empty() || text.size() > longest)
        return {};
    std::string standard(text);
    std::ranges::replace(standard, '-', '+');
    std::ranges::replace(standard, '_', '/');
    if (standard.size() % 4 != 1)
        standard.append((4 - standard.size() % 4) % 4, '=');
    return Crypto::FromBase64(standard);
}

std::string RaceTicket::Json() const
{
    using Meta::MiniJson::Quote;
    const auto elements =
        std::span(Setup.Elements)
            .first(static_cast<std::size_t>(Setup.ElementCount > 0 ? Setup.ElementCount : RaceProtocol::MaxSlots));
    std::string race =
        Format("\"w\":{0},\"l\":{1},\"s\":{2},\"h\":{3},\"d\":{4},\"n\":{5},\"f\":{6},\"k\":{7},\"t\":{8},\"e\":",
               Setup.World, Setup.Level, Setup.Seed, Setup.Humans, Setup.Delay, Setup.Seats, Setup.Fill, Setup.Skill,
               Setup.TuningHash) +
        IntegerList(elements);
    if (Setup.BotLevelCount > 0)
        race +=
            ",\"b\":" + IntegerList(std::span(Setup.BotLevels).first(static_cast<std::size_t>(Setup.BotLevelCount)));
    return "{\"rid\":" + Quote(Rid) + ",\"uid\":" + Quote(Uid) + Format(",\"slot\":{0}", Slot) +
           ",\"srv\":" + Quote(Srv) + ",\"rs\":" + Quote(Rs) + ",\"m\":{" + race + "}" +
           Format(",\"iat\":{0},\"exp\":{1}", Iat, Exp) + ",\"jti\":" + Quote(Jti) + "}";
}

std::string RaceTicket::Encode(std::string_view keyId, std::span<const std::uint8_t> key) const
{
    const std::string signedPart = Format("{0}.{1}.{2}", Version, keyId, Crypto::Base64Url(Crypto::Bytes(Json())));
    return signedPart + "." + Crypto::Base64Url(Mac(key, signedPart));
}

RaceTicket::Verdict RaceTicket::Verify(std::string_view text, const SigningKeys& keys, std::int64_t nowUnix,
                                       std::string_view serverId, std::string_view rules, RaceTicket& into,
                                       std::span<const std::uint8_t>& key)
{
    key = {};
    if (text.empty() || text.size() > MaxBytes)
        return Verdict::Malformed;
    const auto parts = Text::Split(text, '.');
    if (parts.size() != 4 || parts[0] != Version || parts[1].empty())
        return Verdict::Malformed;
    const auto signer = keys.find(parts[1]);
    if (signer == keys.end() || signer->second.empty())
        return Verdict::UnknownKey;

    const auto mac = FromBase64Url(parts[3]);
    const std::string_view signedPart = text.substr(0, text.size() - parts[3].size() - 1);
    if (!mac || !Crypto::FixedTimeEquals(*mac, Mac(signer->second, signedPart)))
        return Verdict::BadMac;
    key = signer->second;

    const auto body = FromBase64Url(parts[2]);
    if (!body || !Parse(std::string_view(reinterpret_cast<const char*>(body->data()), body->size()), into))
        return Verdict::BadPayload;
    if (into.Exp + SkewSeconds < nowUnix)
        return Verdict::Expired;
    if (nowUnix + SkewSeconds < into.Iat)
        return Verdict::NotYet;
    if (into.Srv != serverId)
        return Verdict::WrongServer;
    return into.Rs == rules ? Verdict::Ok : Verdict::WrongRules;
}

bool RaceTicket::Parse(std::string_view json, RaceTicket& into)
{
    using namespace Meta::MiniJson;
    const Value ticket = ParseObject(json);
    if (!ticket["m"].IsObject())
        return false;
    into.Rid = Str(ticket, "rid");
    into.Uid = Str(ticket, "uid");
    into.Srv = Str(ticket, "srv");
    into.Rs = Str(ticket, "rs");
    into.Jti = Str(ticket, "jti");
    into.Slot = Int(ticket, "slot", -1);
    into.Iat = Num(ticket, "iat", 0);
    into.Exp = Num(ticket, "exp", 0);
    // An issue time of at least 0 keeps the difference within range.
    return ReadSetup(ticket["m"], into.Setup) && Id(into.Rid) && Id(into.Uid) && Id(into.Jti) && Id(into.Srv) &&
           into.Slot >= 0 && into.Slot < into.Setup.Humans && into.Iat >= 0 && into.Iat < into.Exp &&
           into.Exp - into.Iat <= TtlSeconds;
}

RaceTicket::SigningKeys RaceTicket::ParseKeys(std::string_view raw, std::int32_t& invalid)
{
    invalid = 0;
    SigningKeys keys;
    std::string pieces(raw);
    std::ranges::replace(pieces, ',', ' ');
    std::ranges::replace(pieces, ';', ' ');
    for (const std::string& part : Text::Split(pieces, ' '))
    {
        const std::string piece = Text::Trim(part);
        if (piece.empty())
            continue;
        const auto colon = piece.find(':');
        const std::string id = colon == std::string::npos ? "" : Text::Trim(piece.substr(0, colon));
        const std::string key = colon == std::string::npos ? "" : Text::Trim(piece.substr(colon + 1));
        // The bytes of the key are the digits themselves, not what they spell.
        if (!KeyId(id) || !IsHex(key) || !keys.emplace(id, std::vector<std::uint8_t>(key.begin(), key.end())).second)
            ++invalid;
    }
    return keys;
}
}
