#include "Core/Social/PlatformCodec.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Net/RoomWire.h"
#include "Core/Social/NickRules.h"
#include "Core/Social/ProfileCodec.h"
#include "Core/Social/SocialRules.h"

namespace Tornik::Core::Social::PlatformCodec
{
namespace
{
using namespace Meta::MiniJson;

std::int32_t Element(const Value& object)
{
    return std::clamp(Int(object, "element", 0), 0, MaxElement);
}

// Who sends a notification, by its own word and the backend's.
std::optional<std::string> Sender(const Value& content, std::string_view senderId)
{
    std::string from = Str(content, "from");
    if (!ProfileCodec::SafeId(from) || (!senderId.empty() && from != senderId))
        return {};
    return from;
}

// The lines of a board that `read` accepts, at most `most`.
template <typename Entry, typename Read>
std::vector<Entry> Board(std::string_view json, std::size_t most, Read read)
{
    std::vector<Entry> entries;
    const Value reply = ParseObject(json);
    for (const Value& raw : reply["entries"].Items())
    {
        if (entries.size() == most)
            break;
        Entry entry;
        entry.Id = Str(raw, "id");
        entry.Nick = Str(raw, "n");
        entry.Element = Int(raw, "e", -1);
        const std::int32_t length = Text::Length16(entry.Nick);
        if (ProfileCodec::SafeId(entry.Id) && length >= NickRules::MinLength && length <= NickRules::MaxLength &&
            entry.Element >= 0 && entry.Element <= MaxElement && read(raw, entry))
            entries.push_back(std::move(entry));
    }
    return entries;
}
}

std::string StatusJson(Presence presence)
{
    return Body().Add("st", static_cast<int>(presence));
}
Presence ParseStatus(std::string_view json)
{
    const std::int32_t status = Int(ParseObject(json), "st", 1);
    return status >= 1 && status <= 3 ? static_cast<Presence>(status) : Presence::Online;
}

std::optional<PlayerCard> TryCard(const Value& raw)
{
    PlayerCard card{Str(raw, "id"), Str(raw, "nick"), Element(raw),
                    std::clamp(Int(raw, "rating", Net::Rating::Start), 0, MaxRating)};
    if (!ProfileCodec::SafeId(card.Id) || !NickRules::IsValid(card.Nick))
        return {};
    return card;
}

std::vector<PlayerCard> ParseCards(std::string_view json, std::string_view list, std::string_view exceptId)
{
    std::vector<PlayerCard> cards;
    const Value reply = ParseObject(json);
    for (const Value& raw : reply[list].Items())
        if (auto card = TryCard(raw); card && card->Id != exceptId && cards.size() < MaxCards)
            cards.push_back(std::move(*card));
    return cards;
}

std::optional<FriendLists> ParseFriends(std::string_view json)
{
    const Value reply = ParseObject(json);
    if (!reply)
        return {};
    FriendLists lists;
    for (const Value& row : reply["friends"].Items())
    {
        auto card = TryCard(row["card"]);
        const std::int32_t state = Int(row, "state", 0);
        if (!card || state < 1 || state > 3)
            continue;
        const auto relation = static_cast<FriendState>(state);
        auto& list = relation == FriendState::IncomingRequest ? lists.Requests : lists.Friends;
        if (list.size() < MaxCards)
            list.push_back({std::move(*card), relation});
    }
    for (const Value& id : reply["blocked"].Items())
        if (const std::string* text = id.AsText(); text && ProfileCodec::SafeId(*text))
            lists.Blocked.insert(*text);
    return lists;
}

std::optional<RaceInvite> TryParseRoomInvite(std::string_view json, std::string_view senderId)
{
    const Value content = ParseObject(json);
    const auto from = Sender(content, senderId);
    RaceInvite invite;
    invite.RoomCode = Str(content, "room");
    invite.Invite = Str(content, "inv");
    invite.ExpiresUnix = Num(content, "exp", 0);
    if (!from || !Net::RoomWire::IsRoomId(invite.RoomCode) || !IsUuid(invite.Invite) || invite.ExpiresUnix < 1)
        return {};
    invite.FromId = *from;
    if (std::string nick = Str(content, "nick"); NickRules::IsValid(nick))
        invite.FromNick = std::move(nick);
    invite.SentUnix = invite.ExpiresUnix - SocialRules::InviteTtlSeconds;
    return invite;
}

std::optional<DatedInvite> TryParseInvite(std::string_view json, std::string_view senderId)
{
    const Value content = ParseObject(json);
    const auto from = Sender(content, senderId);
    DatedInvite dated;
    dated.SentMs = Num(content, "ts", 0);
    dated.Invite.FromNick = Str(content, "nick");
    dated.Invite.RoomCode = Str(content, "room");
    dated.Invite.FromElement = Element(content);
    dated.Invite.SentUnix = dated.SentMs / 1000;
    if (!from || !NickRules::IsValid(dated.Invite.FromNick) || !IsRoomCode(dated.Invite.RoomCode) || dated.SentMs < 1)
        return {};
    dated.Invite.FromId = *from;
    return dated;
}

bool IsUuid(std::string_view text)
{
    for (std::size_t i = 0; i < text.size(); ++i)
    {
        const bool isDash = i == 8 || i == 13 || i == 18 || i == 23;
        if (isDash ? text[i] != '-' : std::string_view("0123456789abcdef").find(text[i]) == std::string_view::npos)
            return false;
    }
    return text.size() == 36;
}
bool IsRoomCode(std::string_view text)
{
    return text.size() == SocialRules::RoomCodeLength &&
           text.find_first_not_of(SocialRules::RoomCodeAlphabet) == std::string_view::npos;
}

std::vector<Meta::CupEntry> ParseCupBoard(std::string_view json)
{
    auto entries = Board<Meta::CupEntry>(json, 1000,
                                         [](const Value& raw, Meta::CupEntry& entry)
                                         {
                                             entry.Ticks = Int(raw, "t", -1);
                                             return Meta::CupGroups::ValidTicks(entry.Ticks);
                                         });
    Meta::CupGroups::Sort(entries);
    return entries;
}
std::vector<Meta::EliteEntry> ParseEliteTop(std::string_view json)
{
    auto entries =
        Board<Meta::EliteEntry>(json, 200,
                                [](const Value& raw, Meta::EliteEntry& entry)
                                {
                                    entry.Rating = Int(raw, "r", -1);
                                    return entry.Rating >= Meta::EliteCodec::Floor && entry.Rating <= MaxRating;
                                });
    Meta::EliteCodec::Sort(entries);
    if (entries.size() > static_cast<std::size_t>(Meta::EliteCodec::TopSize))
        entries.resize(static_cast<std::size_t>(Meta::EliteCodec::TopSize));
    return entries;
}

std::string ProfileSetJson(std::int32_t element, std::int32_t rating, const Meta::ProfileCard* card)
{
    Body body =
        Body().Add("element", std::clamp(element, 0, MaxElement)).Add("rating", std::clamp(rating, 0, MaxRating));
    return card ? body.AddRaw("card", "{" + ProfileCodec::Body(*card) + "}") : body;
}
std::string RowsJson(std::string_view batch)
{
    return Body().AddRaw("rows", batch.empty() ? "{}" : batch);
}
}
