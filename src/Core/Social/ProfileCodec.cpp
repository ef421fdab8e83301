#include "Core/Social/ProfileCodec.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Profile/ProfileTitles.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MiniJson.h"

namespace Tornik::Core::Social::ProfileCodec
{
namespace
{
constexpr std::int32_t MaxBadgeLength = 14;

struct Number
{
    std::string_view Key;
    std::int32_t Meta::ProfileCard::*Field;
    std::int32_t Min; // also what a missing one reads as
    std::int32_t Max;
};
constexpr Number Numbers[] = {
    {"best", &Meta::ProfileCard::SeasonBestLeague, -1, Net::Rating::LeagueCount - 1},
    {"frame", &Meta::ProfileCard::FrameLeague, -1, Meta::ProfileCard::GoldFrame},
    {"pass", &Meta::ProfileCard::PassSeason, -1, MaxSeason},
    {"races", &Meta::ProfileCard::Races, 0, MaxCount},
    {"wins", &Meta::ProfileCard::Wins, 0, MaxCount},
    {"cups", &Meta::ProfileCard::FriendlyCups, 0, MaxSeason},
    {"stars", &Meta::ProfileCard::StoryStars, 0, MaxStars},
};
}

bool SafeId(std::string_view id)
{
    return !id.empty() && Text::Length16(id) <= 128 && id.find_first_of(Forbidden) == std::string_view::npos;
}

std::string Body(const Meta::ProfileCard& card)
{
    Meta::MiniJson::Body body;
    body.Add("title", ValidTitle(card.Title)).Add("show", Text::Join(ValidShowcase(card.Showcase), ","));
    for (const Number& number : Numbers)
        body.Add(number.Key, std::clamp(card.*number.Field, number.Min, number.Max));
    return body.Members();
}

bool TryParse(std::string_view json, Meta::ProfileCard& card)
{
    const Meta::MiniJson::Value content = Meta::MiniJson::ParseObject(json);
    if (!content)
        return false;
    card.Title = ValidTitle(Meta::MiniJson::Str(content, "title"));
    card.Showcase = ValidShowcase(Text::Split(Meta::MiniJson::Str(content, "show"), ','));
    for (const Number& number : Numbers)
        card.*number.Field = std::clamp(Meta::MiniJson::Int(content, number.Key, number.Min), number.Min, number.Max);
    card.Wins = std::min(card.Wins, card.Races);
    return true;
}

std::string ValidTitle(std::string_view badgeId)
{
    const bool isTitle = Text::Length16(badgeId) <= MaxBadgeLength && Meta::ProfileTitles::FromBadge(badgeId);
    return isTitle ? std::string(badgeId) : std::string();
}

std::vector<std::string> ValidShowcase(std::span<const std::string> badgeIds)
{
    std::vector<std::string> valid;
    for (const std::string& id : badgeIds)
        if (valid.size() < Meta::ProfileBadges::ShowcaseSize && Text::Length16(id) <= MaxBadgeLength &&
            Meta::ProfileBadges::Parse(id).Kind != Meta::BadgeKind::Unknown && !Meta::Lists::Contains(valid, id))
            valid.push_back(id);
    return valid;
}
}
