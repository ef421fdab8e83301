#include <array>

#include "Core/Clan/ClanCodec.h"
#include "Core/Clan/ClanFields.h"
#include "Core/Clan/ClanMessages.h"

namespace Tornik::Core::Clan::ClanCodec
{
namespace
{
constexpr std::array<std::string_view, 10> FeedKinds = {"league", "room", "chest", "goal", "join",
                                                        "say",    "tip",  "meet",  "pin",  "kick"};

bool IsValid(const ClanFeedCard& card)
{
    switch (card.Kind)
    {
    case ClanFeedKind::Say:
        return ClanMessages::Valid(card.Message);
    case ClanFeedKind::Tip:
        return ClanMessages::IsTip(card.Message);
    case ClanFeedKind::Meet:
        return card.Message >= 1 && card.Message <= 3 && card.TimeMs > 0;
    case ClanFeedKind::Pin:
        return card.Message >= 0 && card.Message <= ClanMessages::PinCount;
    case ClanFeedKind::Kick:
        return !card.To.empty();
    default:
        return true;
    }
}

std::optional<ClanFeedCard> FeedCard(const Value& raw)
{
    const auto kind = std::ranges::find(FeedKinds, Meta::MiniJson::Str(raw, "k"));
    if (kind == FeedKinds.end())
        return {};
    ClanFeedCard card;
    card.Kind = static_cast<ClanFeedKind>(kind - FeedKinds.begin());
    const bool hasMessage = card.Kind == ClanFeedKind::Say || card.Kind == ClanFeedKind::Tip ||
                            card.Kind == ClanFeedKind::Meet || card.Kind == ClanFeedKind::Pin;
    card.Uid = Text(raw, "u");
    card.Nick = Text(raw, "nick");
    card.Room = Text(raw, "room", MaxRoom);
    card.AtMs = Ms(raw, "at");
    card.Message = hasMessage ? Int(raw, "n", -1, MaxCount) : 0;
    card.League = Int(raw, "lg", -1, 9, -1);
    card.Level = Int(raw, "lv", 0, 9);
    card.Id = Int(raw, "id", 0, MaxInt);
    card.To = Text(raw, "to");
    if (card.Kind == ClanFeedKind::Kick)
        card.ToNick = Text(raw, "tn");
    card.Repeat = Int(raw, "x", 1, MaxCount, 1);
    card.Value = Int(raw, "v", 0, MaxCount);
    card.TimeMs = Ms(raw, "t");
    if (raw["re"].Items().size() == 5)
        card.Reactions = Counts(raw["re"]);
    card.MyReaction = Int(raw, "my", 0, 5);
    if (card.Kind == ClanFeedKind::Room)
        card.RoomState = Int(raw, "st", 0, 2, -1);
    if (!IsValid(card))
        return {};
    return card;
}
}

std::optional<ClanFeedView> FeedView(std::string_view json)
{
    const Value reply = Meta::MiniJson::ParseObject(json);
    if (!Bool(reply, "ok"))
        return {};
    ClanFeedView view;
    view.V11 = reply.Find("read") != nullptr;
    view.ReadMs = Ms(reply, "read");
    const Value& cards = reply["cards"]; // the latest last
    EachRow(
        cards,
        [&](const Value& raw)
        {
            if (auto card = FeedCard(raw))
                view.Cards.push_back(std::move(*card));
        },
        std::max(cards.Items().size(), MaxRows) - MaxRows);
    return view;
}

std::optional<ClanNewsItem> News(std::string_view json, std::string_view senderId)
{
    const Value content = Meta::MiniJson::ParseObject(json);
    auto card = FeedCard(content);
    if (!card || (!senderId.empty() && !card->Uid.empty() && card->Uid != senderId))
        return {};
    return ClanNewsItem{std::move(*card), ClanNewsKind::None, Bool(content, "off")};
}

std::optional<ClanRoomCall> Call(std::string_view json, std::string_view senderId)
{
    const Value content = Meta::MiniJson::ParseObject(json);
    ClanRoomCall call{Text(content, "room", MaxRoom), Text(content, "from"), Text(content, "nick")};
    if (call.From.empty())
        call.From = senderId;
    if (call.Room.empty() || call.From.empty())
        return {};
    return call;
}
}
