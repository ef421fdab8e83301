#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Core::Clan
{
// What stands beside a player's name for the clan.
struct ClanBadge
{
    std::string Cid;
    std::string Tag;
    std::string Flag; // code of the flag's colours and signs
    bool Frame = false;
    std::int32_t Badge = 0; // 0..3

    bool operator==(const ClanBadge&) const = default;
};
}
