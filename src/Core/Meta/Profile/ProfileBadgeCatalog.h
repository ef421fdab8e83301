#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Meta/Profile/ProfileBadges.h"

namespace Tornik::Core::Meta
{
// A row of the profile editor: a badge, or a title by the badge that brings it.
struct BadgeEntry
{
    std::string Id; // empty for the plain title
    bool Owned = false;
    std::int32_t Have = 0;
    std::int32_t Need = 0; // 0 when there is no progress to show

    [[nodiscard]] BadgeInfo Info() const { return ProfileBadges::Parse(Id); }

    bool operator==(const BadgeEntry&) const = default;
};

// What the profile editor lists: what is owned, then what can still be won.
namespace ProfileBadgeCatalog
{
[[nodiscard]] std::vector<BadgeEntry> Badges(const MetaState& state, std::int32_t worldCount, std::int32_t season);
[[nodiscard]] std::vector<BadgeEntry> Titles(const MetaState& state, std::int32_t worldCount);
}
}
