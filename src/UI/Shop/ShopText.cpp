#include "UI/Shop/ShopText.h"

#include <algorithm>
#include <array>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/ShopShelf.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Kit/Texts/TrackText.h"
#include "Services/L.h"
#include "Services/SaveService.h"

namespace Tornik::UI::ShopText
{
using Core::Meta::ShopShelf::SourceOf;
namespace InviteRewards = Core::Meta::InviteRewards;

namespace
{
// Friends to bring; 0 when it isn't on the road.
std::int32_t FriendsFor(std::string_view id)
{
    const auto step = std::ranges::find_if(InviteRewards::Ladder, [id](const InviteRewards::Step& one)
                                           { return one.Item == id || one.SecondItem == id; });
    return step == InviteRewards::Ladder.end() ? 0 : step->Brought;
}

std::string OfPass(std::string_view id)
{
    const std::int32_t tier = Core::Meta::SeasonPremium::TierOf(Services::SaveService::State().SeasonIndex, id);
    return tier < 1 ? L::T("SEZON GEÇİDİ PREMİUMU") : L::F("GEÇİT PREMİUM · {0}. KADEME", tier);
}

std::string OfStory(std::string_view id)
{
    const std::string world = TrackText::World(Core::Meta::Flyers::WorldOf(id));
    return world.empty() ? L::T("MACERA FİNALİNDE KAZANILIR") : L::F("{0} FİNALİNİ 1. BİTİR", L::Upper(world));
}
}

std::string Source(std::string_view id)
{
    constexpr std::array<std::string_view, 6> Words = {"GEÇİT",  "KUPA ÖDÜLÜ", "MACERA",
                                                       "TAKVİM", "ELİT",       "DAVET"}; // by source
    return L::T(Words[static_cast<std::size_t>(SourceOf(id))]);
}

std::string HowToEarn(std::string_view id)
{
    using Core::Meta::ShopShelf::Source;
    switch (SourceOf(id))
    {
    case Source::Invite:
        return FriendsFor(id) > 0 ? L::F("DAVETLE AÇILIR · {0}. ARKADAŞ ›", FriendsFor(id)) : L::T("DAVETLE AÇILIR ›");
    case Source::Cup:
        return L::T("HAFTALIK KUPA'DA İLK 3");
    case Source::Calendar:
        return L::T("SEZON TAKVİMİNİN 20. GÜNÜ");
    case Source::Pass:
        return OfPass(id);
    case Source::Elite:
        return L::T("ELİT İLK 100'DE KAZANILIR");
    default:
        return OfStory(id);
    }
}

std::string InviteStep(std::string_view id)
{
    return FriendsFor(id) > 0 ? L::F("Davet merdiveninde {0}. arkadaşta açılır", FriendsFor(id))
                              : L::T("Davetle açılır");
}

std::string SetName(std::string_view setId)
{
    const auto set = std::ranges::find(Core::Meta::Shop::Sets, setId, &Core::Meta::ShopSet::Id);
    return L::T(set == Core::Meta::Shop::Sets.end() ? std::string_view("HAFTANIN SETİ") : set->Name);
}
}
