#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Core::Clan
{
enum class ClanRole : std::uint8_t
{
    Member = 0,
    Deputy = 1,
    Leader = 2
};

// How players get in.
enum class ClanEntry : std::uint8_t
{
    Open = 0,
    Request = 1,
    Closed = 2
};

// A clan as everybody sees it.
struct ClanCard
{
    std::string Cid;
    std::string Name;
    std::string Tag;
    std::string Flag; // code of a ClanFlag
    std::string Lang;
    ClanEntry Entry = ClanEntry::Open;
    std::int32_t League = -1; // the lowest that may join; -1 lets everybody in
    std::int32_t Count = 0;   // members
    std::int32_t Emblems = 0; // won from chests
    std::int32_t Decor = 0;   // won pieces of the flag's decor
    std::int32_t Active = 0;  // members who raced this week
    bool Asked = false;       // the player waits for an answer of this clan
    std::int32_t Pin = 0;     // pinned notice, 0 for none

    bool operator==(const ClanCard&) const = default;
};
}
