#include "Core/Meta/Profile/ProfileTitles.h"

#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Meta::ProfileTitles
{
namespace
{
constexpr std::int32_t TopLeague = Net::Rating::LeagueCount - 1;

// A title that the badge brings from some value on; the larger values first.
struct TitleRow
{
    BadgeKind Badge;
    std::int32_t BadgeInfo::*Value;
    std::int32_t From;
    std::int32_t To;
    TitleKind Title;
};
constexpr std::int32_t Any = INT32_MAX;
constexpr TitleRow Table[] = {
    {BadgeKind::SeasonLeague, &BadgeInfo::B, TopLeague, Any, TitleKind::Elite},
    {BadgeKind::Elite, &BadgeInfo::A, 0, Any, TitleKind::Elite},
    {BadgeKind::WorldStars, &BadgeInfo::A, 0, Any, TitleKind::WorldMaster},
    {BadgeKind::FriendlyCups, &BadgeInfo::A, 10, Any, TitleKind::TournamentMaster},
    {BadgeKind::Wins, &BadgeInfo::A, 500, Any, TitleKind::Legend},
    {BadgeKind::Wins, &BadgeInfo::A, 100, 499, TitleKind::Veteran},
    {BadgeKind::CupPodium, &BadgeInfo::B, 1, 1, TitleKind::CupChampion},
    {BadgeKind::SeasonPremium, &BadgeInfo::A, 0, Any, TitleKind::SeasonPremium},
    {BadgeKind::Founder, &BadgeInfo::A, 0, Any, TitleKind::Founder},
    {BadgeKind::Invite, &BadgeInfo::A, 10, 10, TitleKind::Pathfinder},
};

std::int32_t WorldOf(TitleKind title, std::int32_t number)
{
    if (title == TitleKind::WorldMaster)
        return number;
    return title == TitleKind::SeasonPremium ? SeasonPass::ThemeFor(number).World : -1;
}
}

std::optional<ProfileTitle> FromBadge(std::string_view badgeId)
{
    const BadgeInfo badge = ProfileBadges::Parse(badgeId);
    for (const TitleRow& row : Table)
        if (const std::int32_t value = badge.*row.Value;
            badge.Kind == row.Badge && value >= row.From && value <= row.To)
            return ProfileTitle{row.Title, WorldOf(row.Title, badge.A)};
    return {};
}

std::vector<std::string> Earned(const MetaState& state)
{
    std::vector<std::string> earned = {""};
    std::vector<ProfileTitle> titles = {{}};
    for (const std::string& id : state.Badges)
    {
        const auto title = FromBadge(id);
        if (!title)
            continue;
        if (const std::int32_t seen = Lists::IndexOf(titles, *title); seen >= 0)
            earned[static_cast<std::size_t>(seen)] = id; // the latest badge stands for it
        else
        {
            earned.push_back(id);
            titles.push_back(*title);
        }
    }
    return earned;
}

std::string Current(const MetaState& state)
{
    return ProfileBadges::Has(state, state.Title) && FromBadge(state.Title) ? state.Title : std::string();
}

bool TrySet(MetaState& state, std::string_view badgeId)
{
    if (!badgeId.empty() && (!ProfileBadges::Has(state, badgeId) || !FromBadge(badgeId)))
        return false;
    state.Title = badgeId;
    return true;
}
}
