#include "Core/Clan/ClanBadge.h"

#include <algorithm>

#include "Core/Clan/ClanFields.h"

namespace Tornik::Core::Clan::ClanCodec
{
std::vector<std::int32_t> Counts(const Value& list, std::int32_t max)
{
    std::vector<std::int32_t> counts;
    for (const Value& item : list.Items())
    {
        const double* number = item.AsNumber();
        counts.push_back(number && *number >= 0 ? static_cast<std::int32_t>(std::min<double>(*number, max)) : 0);
    }
    return counts;
}

std::vector<std::string> Ids(const Value& list, std::size_t most)
{
    std::vector<std::string> ids;
    for (const Value& item : list.Items())
    {
        const std::string* id = item.AsText();
        if (ids.size() < most && id && !id->empty() && Tornik::Text::Length16(*id) <= MaxText &&
            std::ranges::find(ids, *id) == ids.end())
            ids.push_back(*id);
    }
    return ids;
}

std::optional<ClanBadge> Badge(const Value& raw)
{
    const ClanBadge badge{Text(raw, "cid"), Text(raw, "tag", MaxTag), Text(raw, "flag"), Bool(raw, "frame"),
                          Int(raw, "badge", 0, MaxBadge)};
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
    const ClanRoomHead head{Text(raw, "cid"), Text(raw, "name"), Text(raw, "tag", MaxTag), Text(raw, "flag")};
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
            points[clan] = Int(content, "p", 0, 1000);
    return points;
}
}
