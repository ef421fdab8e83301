#include "Services/Audio/SfxPlaces.h"

#include <algorithm>
#include <functional>
#include <iterator>

namespace Tornik::Services::Audio
{
namespace
{
using B = SoundBank;
using K = SfxKind;
#define OWN(field) #field, &B::field
constexpr SfxPlaces Table[] = {
    {K::Jump, OWN(Jump)},
    {K::DoubleJump, OWN(DoubleJump), &B::Jump},
    {.Kind = K::Land, .AnyOf = &B::Land},
    {K::PerfectLand, OWN(LandPerfect)},
    {K::BadLand, OWN(LandBad)},
    {K::Pickup, OWN(Pickup)},
    {K::Use, OWN(Use)},
    {K::UseSaw, OWN(UseSaw), &B::Use},
    {K::UseTrap, OWN(UseTrap), &B::Use},
    {K::UseShield, OWN(UseShield), &B::Use},
    {K::UseTransform, OWN(UseTransform), &B::Use},
    {K::UseLightning, OWN(UseLightning), &B::Use},
    {.Kind = K::Hit, .AnyOf = &B::Hit},
    {K::ShieldPop, OWN(ShieldPop)},
    {K::Countdown, OWN(Countdown)},
    {K::Go, OWN(Go)},
    {K::Finish, OWN(Finish)},
    {K::Click, OWN(Click)},
    {K::BridgeCollapse, OWN(BridgeCollapse)},
    {K::TransformEnd, OWN(TransformEnd)},
    {K::RankUp, OWN(RankUp), &B::LandPerfect},
    {K::RankDown, OWN(RankDown), &B::LandBad},
    {K::UseBoost, OWN(UseBoost), &B::Use},
    {K::UseMissile, OWN(UseMissile), &B::UseSaw},
    {.Kind = K::AbilityNova, .First = &B::UseSaw, .ByVariant = &B::AbilityNova},
    {.Kind = K::AbilitySupernova, .First = &B::UseLightning, .ByVariant = &B::AbilitySupernova},
    {.Kind = K::AbilityHit, .File = "AbilityHit", .First = &B::AbilityHit, .AnyOf = &B::Hit},
    {.Kind = K::ElementHit, .First = &B::AbilityHit, .ByVariant = &B::ElementHit},
    {.Kind = K::ElementAtmo, .First = &B::UseLightning, .ByVariant = &B::ElementAtmo},
    {K::Splash, OWN(Splash), &B::LandBad},
    {K::Slide, OWN(Slide)},
    {.Kind = K::WaveHit, .First = &B::Splash},
    {K::GeyserHiss, OWN(GeyserHiss), &B::Splash},
    {K::RockThud, OWN(RockThud), &B::LandBad},
    {K::Rumble, OWN(Rumble), &B::BridgeCollapse},
    {K::CoconutKnock, OWN(CoconutKnock), &B::Pickup},
    {K::VehicleMount, OWN(VehicleMount), &B::Pickup},
    {K::VehicleTrick, OWN(VehicleTrick), &B::DoubleJump},
    {.Kind = K::VehicleCrash, .File = "VehicleCrash", .First = &B::VehicleCrash, .AnyOf = &B::Hit},
    {K::OstrichBip, OWN(OstrichBip), &B::Pickup},
    {K::UseBirds, OWN(UseBirds)},
    {K::UseGum, OWN(UseGum)},
    {K::UseHourglass, OWN(UseHourglass)},
    {K::ItemReflect, OWN(ItemReflect)},
    {K::GumStick, OWN(GumStick)},
    {K::ResultFirst, OWN(ResultFirst), &B::Finish},
    {K::ResultPodium, OWN(ResultPodium), &B::RankUp},
    {K::ResultMid, OWN(ResultMid), &B::LandPerfect},
    {K::ResultLast, OWN(ResultLast), &B::RankDown},
    {K::Champion, OWN(Champion), &B::Finish},
    {K::CoinTick, OWN(CoinTick), &B::Pickup},
    {K::Badge, OWN(Badge), &B::LandPerfect},
    {K::Ready, OWN(Ready), &B::Click},
    {K::TopacKnock, OWN(TopacKnock), &B::CoconutKnock, &B::Pickup},
    {K::WindPull}, // in the sets of the blue items
    {K::WindLaunch},
    {K::MirrorGlass},
    {K::MirrorCopy},
    {K::DoorIn},
    {K::DoorOut},
    {K::UseMagnet, OWN(UseMagnet), &B::Use},
    {K::UseOil, OWN(UseOil), &B::Use},
    {K::UseSwap, OWN(UseSwap), &B::Use},
};
#undef OWN
static_assert(std::size(Table) == SfxKindCount, "each kind has a row");
static_assert(std::ranges::is_sorted(Table, std::less(), &SfxPlaces::Kind), "in the order of the kinds");
}

std::span<const SfxPlaces> SfxPlaces::All()
{
    return Table;
}
}
