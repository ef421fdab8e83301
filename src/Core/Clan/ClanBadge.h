#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Save/MiniJson.h"

namespace Tornik::Core::Clan
{
// What others see of a player's clan.
struct ClanBadge
{
    std::string Cid;
    std::string Tag;
    std::string Flag;
    bool Frame = false;
    std::int32_t Badge = 0; // 0..3

    bool operator==(const ClanBadge&) const = default;
};

// The clan that a private room belongs to.
struct ClanRoomHead
{
    std::string Cid;
    std::string Name;
    std::string Tag;
    std::string Flag;

    bool operator==(const ClanRoomHead&) const = default;
};

// Clan parts of the backend's messages.
namespace ClanCodec
{
[[nodiscard]] std::optional<ClanBadge> Badge(const Meta::MiniJson::Value& raw);
// One entry a seat, whatever the list holds.
[[nodiscard]] std::vector<std::optional<ClanBadge>> Badges(const Meta::MiniJson::Value& raw, std::int32_t seats);
[[nodiscard]] std::optional<ClanRoomHead> Head(const Meta::MiniJson::Value& raw);
[[nodiscard]] std::map<std::string, std::int32_t> Points(const Meta::MiniJson::Value& raw); // by clan id
}
}
