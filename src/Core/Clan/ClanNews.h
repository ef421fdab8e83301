#pragma once

#include <cstdint>
#include <set>
#include <span>
#include <string>
#include <string_view>

#include "Core/Clan/ClanFeedCard.h"

namespace Tornik::Core::Clan
{
// How a new card is announced. The player chooses how much of it they want.
namespace ClanNews
{
constexpr std::int32_t NotifyAll = 0;
constexpr std::int32_t NotifyMeetAndTag = 1;
constexpr std::int32_t NotifyNone = 2;

[[nodiscard]] ClanNewsKind Decide(const ClanFeedCard& card, std::string_view me, std::span<const std::string> muted,
                                  std::int32_t notify);
}

// How much of the feed the player hasn't read: what the backend counted, and what came since.
class ClanUnreadCounter
{
public:
    [[nodiscard]] std::int32_t Value() const;
    void Reset(std::int32_t unread, std::int32_t top);     // `top` is the newest card that is counted in
    bool Add(const ClanFeedCard& card, ClanNewsKind kind); // false for one that is counted already
    bool Seen(std::int32_t top);                           // whether there was anything unread

private:
    std::set<std::string, std::less<>> _live;
    std::int32_t _base = 0;
    std::int32_t _top = 0;
    bool _allRead = false;
};
}
