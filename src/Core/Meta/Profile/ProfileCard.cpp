#include "Core/Meta/Profile/ProfileCard.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Profile/ProfileTitles.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPremium.h"

namespace Tornik::Core::Meta
{
ProfileCard ProfileCard::Own(const MetaState& state, std::int32_t friends)
{
    ProfileCard card;
    card.AccountId = state.AccountId;
    card.Nick = state.Nick;
    card.Title = ProfileTitles::Current(state);
    card.Showcase = ProfileBadges::Showcase(state);
    card.Character = state.Element;
    card.Rating = state.Rating;
    card.SeasonBestLeague = state.SeasonBestLeague;
    card.FrameLeague = ProfileBadges::FrameLeague(state);
    card.PassSeason = SeasonPremium::LatestOwned(state);
    card.Races = state.RacesPlayed;
    card.Wins = state.TotalWins;
    card.FriendlyCups = state.FriendlyCups;
    for (const std::int32_t stars : state.Stars)
        card.StoryStars = SaturatingAdd(card.StoryStars, std::max(0, stars));
    card.Friends = friends;
    return card;
}
}
