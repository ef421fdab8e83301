#include "Core/Clan/ClanBadge.h"

#include <algorithm>

#include "Base/Text.h"

namespace Tornik::Core::Clan::ClanCodec
{
namespace
{
using namespace Meta::MiniJson;

std::string Cut(const Value& object, std::string_view key, int units)
{
    return Text::Cut16(Str(object, key), units);
}

std::int32_t Within(const Value& object, std::string_view key, std::int32_t low, std::int32_t high,
                    std::int32_t fallback)
{
    const std::int32_t value = Int(object, key, fallback);
    return value >= low && value <= high ? value : fallback;
}
}

std::optional<ClanBadge> Badge(const Value& raw)
{
    const ClanBadge badge{Cut(raw, "cid", 64), Cut(raw, "tag", 8), Cut(raw, "flag", 64), raw["frame"].IsTrue(),
                          Within(raw, "badge", 0, 3, 0)};
    if (badge.Cid.empty() || badge.Tag.empty())
        return {};
    return badge;
}

std::vector<std::optional<ClanBadge>> Badges(const Value& raw, std::int32_t seats)
{
    std::vector<std::optional<ClanBadge>> badges(static_cast<std::size_t>(std::max(0, seats)));
    for (std::size_t i = 0; i < std::min(badges.size(), raw.Items().size()); ++i)
        badges[i] = Badge(raw.Items()[i]);
    return badges;
}

std::optional<ClanRoomHead> Head(const Value& raw)
{
    const ClanRoomHead head{Cut(raw, "cid", 64), Cut(raw, "name", 64), Cut(raw, "tag", 8), Cut(raw, "flag", 64)};
    if (head.Cid.empty())
        return {};
    return head;
}

std::map<std::string, std::int32_t> Points(const Value& raw)
{
    constexpr std::size_t most = 8;
    std::map<std::string, std::int32_t> points;
    for (const auto& [clan, content] : raw.Members())
        if (points.size() < most && content.IsObject())
            points[clan] = Within(content, "p", 0, 1000, 0);
    return points;
}
}
