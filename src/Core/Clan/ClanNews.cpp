#include "Core/Clan/ClanNews.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Clan/ClanMessages.h"

namespace Tornik::Core::Clan
{
ClanNewsKind ClanNews::Decide(const ClanFeedCard& card, std::string_view me, std::span<const std::string> muted,
                              std::int32_t notify)
{
    const bool isChat = card.Kind == ClanFeedKind::Say || card.Kind == ClanFeedKind::Tip;
    if (notify == NotifyNone || (!card.Uid.empty() && card.Uid == me) ||
        (isChat && std::ranges::find(muted, card.Uid) != muted.end()))
        return ClanNewsKind::None;
    if (card.Kind == ClanFeedKind::Room || card.Kind == ClanFeedKind::Meet)
        return ClanNewsKind::Strip;
    if (notify == NotifyMeetAndTag)
        return isChat && !card.To.empty() && card.To == me ? ClanNewsKind::Strip : ClanNewsKind::None;
    return isChat && (ClanMessages::IsSpoken(card.Message) || !card.To.empty()) ? ClanNewsKind::Strip
                                                                                : ClanNewsKind::Count;
}

std::int32_t ClanUnreadCounter::Value() const
{
    return SaturatingAdd(_base, static_cast<std::int32_t>(_live.size()));
}

void ClanUnreadCounter::Reset(std::int32_t unread, std::int32_t top)
{
    _base = std::max(0, unread);
    _top = std::max(0, top);
    _allRead = _base == 0;
    _live.clear();
}

bool ClanUnreadCounter::Add(const ClanFeedCard& card, ClanNewsKind kind)
{
    if (kind == ClanNewsKind::None)
        return false;
    if (card.Id < 1) // a call into a room is no entry of the feed
        return !card.Room.empty() && _live.insert("r" + card.Room).second;
    // A card that the backend counted is new again when it is said once more after everything was read.
    const bool isAgain = card.Repeat >= 2 && _allRead;
    return (card.Id > _top || isAgain) && _live.insert("i" + std::to_string(card.Id)).second;
}

bool ClanUnreadCounter::Seen(std::int32_t top)
{
    const bool hadAny = Value() != 0;
    Reset(0, std::max(_top, top));
    return hadAny;
}
}
