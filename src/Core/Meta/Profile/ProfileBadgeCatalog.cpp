#include "Core/Meta/Profile/ProfileBadgeCatalog.h"

#include <algorithm>
#include <optional>

#include "Core/Meta/Profile/ProfileTitles.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Meta::ProfileBadgeCatalog
{
namespace
{
BadgeEntry Locked(const std::string& id, std::int32_t have = 0, std::int32_t need = 0)
{
    return {id, false, have, need};
}

BadgeEntry LockedWorld(const MetaState& state, std::int32_t world)
{
    return Locked(ProfileBadges::WorldStars(world), StoryGates::WorldStars(state, world), StoryGates::AllStars);
}

// The first step that isn't reached yet.
void AddNextStep(std::vector<BadgeEntry>& list, const MetaState& state, std::span<const std::int32_t> steps,
                 std::int32_t value, std::string (*idOf)(std::int32_t))
{
    const auto next =
        std::ranges::find_if(steps, [&](std::int32_t step) { return !ProfileBadges::Has(state, idOf(step)); });
    if (next != steps.end())
        list.push_back(Locked(idOf(*next), value, *next));
}

bool HasKind(const std::vector<std::string>& ids, BadgeKind kind)
{
    return std::ranges::any_of(ids, [kind](const std::string& id) { return ProfileBadges::Parse(id).Kind == kind; });
}
}

std::vector<BadgeEntry> Badges(const MetaState& state, std::int32_t worldCount, std::int32_t season)
{
    std::vector<BadgeEntry> list;
    const auto addMissing = [&](const BadgeEntry& entry)
    {
        if (!ProfileBadges::Has(state, entry.Id))
            list.push_back(entry);
    };

    for (const std::string& id : ProfileBadges::ByWorth(state.Badges))
        list.push_back({id, true});
    for (std::int32_t world = 0; world < worldCount; ++world)
    {
        addMissing(Locked(ProfileBadges::WorldTrophy(world)));
        addMissing(LockedWorld(state, world));
    }
    AddNextStep(list, state, ProfileBadges::WinSteps, state.TotalWins, ProfileBadges::Wins);
    AddNextStep(list, state, ProfileBadges::FriendlyCupSteps, state.FriendlyCups, ProfileBadges::FriendlyCups);
    if (season >= 0)
    {
        // Where the season would end for the player today.
        const std::int32_t league = std::max({0, state.SeasonBestLeague, Net::Rating::LeagueOf(state.Rating)});
        list.push_back(Locked(ProfileBadges::SeasonLeague(season, league)));
        addMissing(Locked(ProfileBadges::SeasonPassBadge(season)));
    }
    if (!HasKind(state.Badges, BadgeKind::CupPodium))
        list.push_back(Locked(ProfileBadges::CupPodium(0, 1)));
    if (!HasKind(state.Badges, BadgeKind::Elite))
        list.push_back(Locked(ProfileBadges::Elite(0, 1)));
    return list;
}

std::vector<BadgeEntry> Titles(const MetaState& state, std::int32_t worldCount)
{
    std::vector<BadgeEntry> list;
    std::vector<std::optional<ProfileTitle>> held;
    for (const std::string& id : ProfileTitles::Earned(state))
    {
        list.push_back({id, true});
        held.push_back(ProfileTitles::FromBadge(id));
    }
    const auto addMissing = [&](const BadgeEntry& entry)
    {
        if (!Lists::Contains(held, ProfileTitles::FromBadge(entry.Id)))
            list.push_back(entry);
    };
    for (std::int32_t world = 0; world < worldCount; ++world)
        addMissing(LockedWorld(state, world));
    addMissing(Locked(ProfileBadges::Wins(100), state.TotalWins, 100));
    addMissing(Locked(ProfileBadges::Wins(500), state.TotalWins, 500));
    addMissing(Locked(ProfileBadges::FriendlyCups(10), state.FriendlyCups, 10));
    addMissing(Locked(ProfileBadges::CupPodium(0, 1)));
    addMissing(Locked(ProfileBadges::Elite(0, 1)));
    return list;
}
}
