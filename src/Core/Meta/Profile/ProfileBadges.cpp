#include "Core/Meta/Profile/ProfileBadges.h"

#include <algorithm>
#include <compare>
#include <optional>
#include <tuple>
#include <utility>

#include "Core/Meta/Profile/ProfileCard.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/FounderPack.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Wallet/InviteRewards.h"

namespace Tornik::Core::Meta::ProfileBadges
{
namespace
{
// Which letter begins the ids of a kind, how many numbers follow, and what it is worth beside other kinds.
struct KindRow
{
    BadgeKind Kind;
    char Letter;
    std::int32_t Numbers;
    std::int32_t Rank;
};
constexpr KindRow Kinds[] = {
    {BadgeKind::Elite, 'E', 2, 7},          // E3.40
    {BadgeKind::CupPodium, 'C', 2, 6},      // C9.1
    {BadgeKind::SeasonLeague, 'L', 2, 5},   // L7.3
    {BadgeKind::WorldTrophy, 'T', 1, 4},    // T0
    {BadgeKind::WorldStars, 'W', 1, 3},     // W0
    {BadgeKind::Wins, 'V', 1, 2},           // V100
    {BadgeKind::FriendlyCups, 'F', 1, 1},   // F10
    {BadgeKind::SeasonPass, 'P', 1, 0},     // P4
    {BadgeKind::Camp, 'K', 1, -1},          // K1
    {BadgeKind::SeasonPremium, 'Q', 1, -1}, // Q4
    {BadgeKind::Founder, 'R', 1, -1},       // R1
    {BadgeKind::Invite, 'Y', 1, -1},        // Y10
};

std::string Id(BadgeKind kind, std::int32_t a)
{
    return std::ranges::find(Kinds, kind, &KindRow::Kind)->Letter + std::to_string(a);
}

std::string Id(BadgeKind kind, std::int32_t a, std::int32_t b)
{
    return Id(kind, a) + '.' + std::to_string(b);
}

// Digits and nothing else.
std::optional<std::int32_t> Digits(std::string_view text, std::size_t most)
{
    if (text.empty() || text.size() > most)
        return {};
    std::int32_t value = 0;
    for (const char c : text)
    {
        if (c < '0' || c > '9')
            return {};
        value = value * 10 + (c - '0');
    }
    return value;
}

// There is one founder badge, and there are two for invitations.
bool Exists(const BadgeInfo& badge, std::string_view id)
{
    if (badge.Kind == BadgeKind::Founder)
        return id == FounderBadge();
    return badge.Kind != BadgeKind::Invite || id == InviteBadge(1) || id == InviteBadge(10);
}
}

std::string SeasonLeague(std::int32_t season, std::int32_t league)
{
    return Id(BadgeKind::SeasonLeague, season, league);
}
std::string WorldStars(std::int32_t world)
{
    return Id(BadgeKind::WorldStars, world);
}
std::string WorldTrophy(std::int32_t world)
{
    return Id(BadgeKind::WorldTrophy, world);
}
std::string FriendlyCups(std::int32_t step)
{
    return Id(BadgeKind::FriendlyCups, step);
}
std::string Wins(std::int32_t step)
{
    return Id(BadgeKind::Wins, step);
}
std::string Elite(std::int32_t window, std::int32_t place)
{
    return Id(BadgeKind::Elite, window, place);
}
std::string CupPodium(std::int32_t week, std::int32_t place)
{
    return Id(BadgeKind::CupPodium, week, place);
}
std::string SeasonPassBadge(std::int32_t season)
{
    return Id(BadgeKind::SeasonPass, season);
}
std::string SeasonPremiumBadge(std::int32_t season)
{
    return Id(BadgeKind::SeasonPremium, season);
}
std::string CampBadge()
{
    return Id(BadgeKind::Camp, 1);
}
std::string FounderBadge()
{
    return Id(BadgeKind::Founder, 1);
}
std::string InviteBadge(std::int32_t step)
{
    return Id(BadgeKind::Invite, step);
}

BadgeInfo Parse(std::string_view id)
{
    const auto row = std::ranges::find(Kinds, id.empty() ? '\0' : id.front(), &KindRow::Letter);
    if (row == std::end(Kinds))
        return {};
    const std::string_view body = id.substr(1);
    const auto dot = body.find('.');
    if ((dot != std::string_view::npos) != (row->Numbers == 2))
        return {};
    const auto a = Digits(body.substr(0, dot), MaxFirstDigits);
    const auto b = row->Numbers == 2 ? Digits(body.substr(dot + 1), MaxSecondDigits) : 0;
    const BadgeInfo badge{row->Kind, a.value_or(0), b.value_or(0)};
    return a && b && Exists(badge, id) ? badge : BadgeInfo();
}

bool Has(const MetaState& state, std::string_view id)
{
    return !id.empty() && Lists::Contains(state.Badges, id);
}

std::int32_t KindRank(BadgeKind kind)
{
    const auto row = std::ranges::find(Kinds, kind, &KindRow::Kind);
    return row == std::end(Kinds) ? -1 : row->Rank;
}

std::int32_t Primary(const BadgeInfo& badge)
{
    switch (badge.Kind)
    {
    case BadgeKind::FriendlyCups:
    case BadgeKind::Wins:
        return badge.A;
    case BadgeKind::Elite:
    case BadgeKind::CupPodium:
        return -badge.B; // a better place is a smaller one
    case BadgeKind::SeasonLeague:
        return badge.B;
    default:
        return 0;
    }
}

std::int32_t CompareWorth(const BadgeInfo& a, const BadgeInfo& b)
{
    const auto worth = [](const BadgeInfo& badge) { return std::tuple(KindRank(badge.Kind), Primary(badge), badge.A); };
    const auto order = worth(b) <=> worth(a);
    return order < 0 ? -1 : order > 0 ? 1 : 0;
}

bool Grant(MetaState& state, std::string_view id)
{
    if (id.empty() || Has(state, id))
        return false;
    state.Badges.emplace_back(id);
    return true;
}

bool GrantSeasonLeague(MetaState& state, std::int32_t season, std::int32_t league)
{
    return season >= 0 && league >= 0 && Grant(state, SeasonLeague(season, league));
}

std::int32_t Evaluate(MetaState& state, std::int32_t worldCount)
{
    const std::size_t before = state.Badges.size();
    const auto grant = [&state](bool earned, const std::string& id)
    {
        if (earned)
            Grant(state, id);
    };
    for (std::int32_t world = 0; world < worldCount; ++world)
    {
        grant(StoryGates::WorldStars(state, world) >= StoryGates::AllStars, WorldStars(world));
        grant(StoryGates::HasTrophy(state, world), WorldTrophy(world));
    }
    for (const std::int32_t step : FriendlyCupSteps)
        grant(state.FriendlyCups >= step, FriendlyCups(step));
    for (const std::int32_t step : WinSteps)
        grant(state.TotalWins >= step, Wins(step));
    grant(FounderPack::Owns(state), FounderBadge());
    grant(InviteRewards::Owns(state, InviteRewards::Pal), InviteBadge(1));
    grant(InviteRewards::Owns(state, InviteRewards::Title), InviteBadge(10));
    return static_cast<std::int32_t>(state.Badges.size() - before);
}

void Pin(MetaState& state, std::span<const std::string> ids, bool fixedSet)
{
    std::vector<std::string> pinned;
    for (const std::string& id : ids)
        if (pinned.size() < ShowcaseSize && Has(state, id) && !Lists::Contains(pinned, id))
            pinned.push_back(id);
    if (fixedSet && pinned.size() < ShowcaseSize)
        pinned.emplace_back(FixedMarker);
    state.PinnedBadges = std::move(pinned);
}

std::vector<std::string> Showcase(const MetaState& state)
{
    std::vector<std::string> shown;
    const auto show = [&shown](const std::string& id)
    {
        if (shown.size() < ShowcaseSize && !Lists::Contains(shown, id))
            shown.push_back(id);
    };
    for (const std::string& id : state.PinnedBadges)
        if (Has(state, id))
            show(id);
    if (!Lists::Contains(state.PinnedBadges, FixedMarker))
        for (const std::string& id : ByWorth(state.Badges))
            show(id);
    return shown;
}

std::vector<std::string> ByWorth(std::span<const std::string> ids)
{
    std::vector<std::string> sorted;
    for (const std::string& id : ids)
        if (Parse(id).Kind != BadgeKind::Unknown && !Lists::Contains(sorted, id))
            sorted.push_back(id);
    std::ranges::stable_sort(sorted, [](const std::string& a, const std::string& b)
                             { return CompareWorth(Parse(a), Parse(b)) < 0; });
    return sorted;
}

std::int32_t FrameLeague(const MetaState& state)
{
    if (InviteRewards::Owns(state, InviteRewards::Frame))
        return ProfileCard::GoldFrame;
    BadgeInfo latest{BadgeKind::SeasonLeague, -1, -1};
    for (const std::string& id : state.Badges)
        if (const BadgeInfo badge = Parse(id); badge.Kind == BadgeKind::SeasonLeague && badge.A > latest.A)
            latest = badge;
    return latest.B;
}
}
