#include "Kit/Texts/LeagueText.h"

#include <algorithm>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Net/Rating.h"
#include "Services/L.h"

namespace Tornik::UI::LeagueText
{
namespace Rating = Core::Net::Rating;

std::int32_t Clamp(std::int32_t league)
{
    return std::clamp(league, 0, Rating::LeagueCount - 1);
}

std::string Short(std::int32_t league)
{
    return L::T(Rating::LeagueNames[static_cast<std::size_t>(Clamp(league))]);
}

std::string Name(std::int32_t league)
{
    return L::F("{0} Ligi", Short(league));
}

std::string Line(std::int32_t rating)
{
    return Name(Rating::LeagueOf(rating)) + " · " + std::to_string(rating);
}

std::string ToNext(std::int32_t rating)
{
    const std::int32_t league = Rating::LeagueOf(rating);
    return league == Rating::LeagueCount - 1 ? L::T("En üst lig")
                                             : L::F("{0}'ne {1} puan", Name(league + 1), Rating::ToNextLeague(rating));
}

std::string Emblem(std::int32_t league)
{
    return "icon--league-" + std::to_string(Clamp(league));
}

std::string Rule(const Core::Meta::MetaState* state)
{
    if (!state)
        return {};
    const std::int32_t league = Rating::LeagueOf(state->Rating);
    if (league == 0)
        return L::T("Yarıştan ayrılmazsan puan kaybetmezsin");
    if (state->RatedRaces >= Rating::WarmupRaces)
        return L::F("Bu sezon {0}'nin altına düşmezsin", Name(std::max(league, state->SeasonBestLeague)));
    return L::F("İlk {0} lig yarışında ayrılmazsan kayıp yok", Rating::WarmupRaces);
}
}
