#include "Kit/Texts/ProfileText.h"

#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Profile/ProfileTitles.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/TrackText.h"
#include "Services/L.h"

namespace Tornik::UI::ProfileCardView
{
using Core::Meta::BadgeKind;
using Core::Meta::TitleKind;

namespace
{
// One that isn't there yet is known by its number.
std::string World(std::int32_t world)
{
    const std::string name = TrackText::World(world);
    return name.empty() ? std::to_string(world + 1) : name;
}
}

std::string TitleText(std::string_view titleBadge)
{
    const auto title = Core::Meta::ProfileTitles::FromBadge(titleBadge).value_or(Core::Meta::ProfileTitle{});
    switch (title.Kind)
    {
    case TitleKind::WorldMaster:
        return L::F("{0} Ustası", World(title.World));
    case TitleKind::Elite:
        return L::T("Elit");
    case TitleKind::CupChampion:
        return L::T("Kupa Şampiyonu");
    case TitleKind::TournamentMaster:
        return L::T("Turnuva Ustası");
    case TitleKind::Veteran:
        return L::T("Usta Yarışçı");
    case TitleKind::Legend:
        return L::T("Efsane");
    case TitleKind::SeasonPremium:
        return L::F("{0} Geçidi", World(title.World));
    case TitleKind::Founder:
        return L::T("Kurucu");
    case TitleKind::Pathfinder:
        return L::T("Yol Açan");
    default:
        return L::T("Yarışçı");
    }
}

std::string BadgeText(std::string_view id)
{
    constexpr std::int32_t StarsOfAWorld = 30;
    const auto [kind, n, m] = Core::Meta::ProfileBadges::Parse(id);
    switch (kind)
    {
    case BadgeKind::SeasonLeague: // seasons count from 0 and are shown from 1
        return L::F("Sezon {0} · {1}", n + 1, LeagueText::Short(m));
    case BadgeKind::WorldStars:
        return L::F("{0} ★ {1}", World(n), StarsOfAWorld);
    case BadgeKind::WorldTrophy:
        return L::F("{0} kupası", World(n));
    case BadgeKind::FriendlyCups:
        return L::F("{0} dostluk kupası", n);
    case BadgeKind::Wins:
        return L::F("{0} birincilik", n);
    case BadgeKind::Elite:
        return L::F("Elit #{0}", m);
    case BadgeKind::CupPodium:
        return L::F("Kupa {0}.", m);
    case BadgeKind::SeasonPass:
        return L::F("Sezon {0} geçidi", n + 1);
    case BadgeKind::Camp:
        return L::T("Antrenman");
    case BadgeKind::SeasonPremium:
        return L::F("Sezon {0} premium", n + 1);
    case BadgeKind::Founder:
        return L::T("Kurucu");
    case BadgeKind::Invite:
        return L::T(n == 10 ? "Yol Açan" : "Yol Arkadaşı");
    case BadgeKind::Unknown:
        break;
    }
    return {};
}
}
