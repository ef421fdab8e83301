#include "Services/Audio/SfxPlayer.h"

#include <algorithm>

#include "Services/Audio/ProceduralSfx.h"

namespace Tornik::Services::Audio
{
namespace
{
constexpr float VolumeWithoutBank = 0.6f;

// Where the bank has the sound of a kind: the first clip there is, by the variant asked for, one after the other, or
// any of a list.
struct Places
{
    using Bank = SoundBank;
    SfxKind Kind;
    ClipPtr Bank::*First = nullptr;
    ClipPtr Bank::*Second = nullptr;
    ClipPtr Bank::*Third = nullptr;
    ClipList Bank::*AnyOf = nullptr;
    ClipList Bank::*ByVariant = nullptr;
};
using B = SoundBank;
using K = SfxKind;
constexpr Places Table[] = {
    {K::Jump, &B::Jump},
    {K::DoubleJump, &B::DoubleJump, &B::Jump},
    {.Kind = K::Land, .AnyOf = &B::Land},
    {K::PerfectLand, &B::LandPerfect},
    {K::BadLand, &B::LandBad},
    {K::Pickup, &B::Pickup},
    {K::Use, &B::Use},
    {K::UseSaw, &B::UseSaw, &B::Use},
    {K::UseTrap, &B::UseTrap, &B::Use},
    {K::UseShield, &B::UseShield, &B::Use},
    {K::UseTransform, &B::UseTransform, &B::Use},
    {K::UseLightning, &B::UseLightning, &B::Use},
    {.Kind = K::Hit, .AnyOf = &B::Hit},
    {K::ShieldPop, &B::ShieldPop},
    {K::Countdown, &B::Countdown},
    {K::Go, &B::Go},
    {K::Finish, &B::Finish},
    {K::Click, &B::Click},
    {K::BridgeCollapse, &B::BridgeCollapse},
    {K::TransformEnd, &B::TransformEnd},
    {K::RankUp, &B::RankUp, &B::LandPerfect},
    {K::RankDown, &B::RankDown, &B::LandBad},
    {K::UseBoost, &B::UseBoost, &B::Use},
    {K::UseMissile, &B::UseMissile, &B::UseSaw},
    {.Kind = K::AbilityNova, .First = &B::UseSaw, .ByVariant = &B::AbilityNova},
    {.Kind = K::AbilitySupernova, .First = &B::UseLightning, .ByVariant = &B::AbilitySupernova},
    {.Kind = K::AbilityHit, .First = &B::AbilityHit, .AnyOf = &B::Hit},
    {.Kind = K::ElementHit, .First = &B::AbilityHit, .ByVariant = &B::ElementHit},
    {.Kind = K::ElementAtmo, .First = &B::UseLightning, .ByVariant = &B::ElementAtmo},
    {K::Splash, &B::Splash, &B::LandBad},
    {K::Slide, &B::Slide},
    {K::WaveHit, &B::Splash},
    {K::GeyserHiss, &B::GeyserHiss, &B::Splash},
    {K::RockThud, &B::RockThud, &B::LandBad},
    {K::Rumble, &B::Rumble, &B::BridgeCollapse},
    {K::CoconutKnock, &B::CoconutKnock, &B::Pickup},
    {K::VehicleMount, &B::VehicleMount, &B::Pickup},
    {K::VehicleTrick, &B::VehicleTrick, &B::DoubleJump},
    {.Kind = K::VehicleCrash, .First = &B::VehicleCrash, .AnyOf = &B::Hit},
    {K::OstrichBip, &B::OstrichBip, &B::Pickup},
    {K::UseBirds, &B::UseBirds},
    {K::UseGum, &B::UseGum},
    {K::UseHourglass, &B::UseHourglass},
    {K::ItemReflect, &B::ItemReflect},
    {K::GumStick, &B::GumStick},
    {K::ResultFirst, &B::ResultFirst, &B::Finish},
    {K::ResultPodium, &B::ResultPodium, &B::RankUp},
    {K::ResultMid, &B::ResultMid, &B::LandPerfect},
    {K::ResultLast, &B::ResultLast, &B::RankDown},
    {K::Champion, &B::Champion, &B::Finish},
    {K::CoinTick, &B::CoinTick, &B::Pickup},
    {K::Badge, &B::Badge, &B::LandPerfect},
    {K::Ready, &B::Ready, &B::Click},
    {K::TopacKnock, &B::TopacKnock, &B::CoconutKnock, &B::Pickup},
    {K::WindPull}, // in the sets of the blue items
    {K::WindLaunch},
    {K::MirrorGlass},
    {K::MirrorCopy},
    {K::DoorIn},
    {K::DoorOut},
    {K::UseMagnet, &B::UseMagnet, &B::Use},
    {K::UseOil, &B::UseOil, &B::Use},
    {K::UseSwap, &B::UseSwap, &B::Use},
};
static_assert(std::size(Table) == SfxKindCount);
static_assert(std::ranges::is_sorted(Table, std::less(), &Places::Kind), "in the order of the kinds");

// A list that is too short repeats its last one.
ClipPtr At(const ClipList& variants, std::int32_t index)
{
    const auto last = static_cast<std::int32_t>(variants.size()) - 1;
    return last < 0 ? nullptr : variants[static_cast<std::size_t>(std::clamp(index, 0, last))];
}
}

void SfxPlayer::SetSoundsInPause(bool sounds)
{
    for (AudioSource& source : _pool)
        source.SetSoundsInPause(sounds);
}

void SfxPlayer::SetBiomeOverrides(ClipList land, ClipPtr slide, ClipPtr waveHit)
{
    _land = std::move(land);
    _slide = std::move(slide);
    _waveHit = std::move(waveHit);
}

void SfxPlayer::PlayVariant(SfxKind kind, std::int32_t variant, float volumeScale, float pitch)
{
    PlayClip(Clip(kind, variant), volumeScale, pitch);
}

void SfxPlayer::PlayClip(const ClipPtr& clip, float volumeScale, float pitch)
{
    if (!clip)
        return;
    AudioSource& source = _pool[_next];
    _next = (_next + 1) % PoolSize;
    source.SetPitch(pitch);
    source.PlayOneShot(clip, (_bank ? _bank->SfxVolume : VolumeWithoutBank) * Volume * UserVolume * volumeScale);
}

ClipPtr SfxPlayer::Clip(SfxKind kind, std::int32_t variant)
{
    if (static_cast<std::size_t>(kind) >= SfxKindCount)
        return nullptr;
    ClipPtr clip = _bank ? FromBank(kind, variant) : nullptr;
    return clip ? clip : ProceduralSfx::Get(kind);
}

ClipPtr SfxPlayer::FromBank(SfxKind kind, std::int32_t variant)
{
    if (kind == SfxKind::Land && !_land.empty())
        return Pick(_land);
    if (kind == SfxKind::Slide && _slide)
        return _slide;
    if (kind == SfxKind::WaveHit && _waveHit)
        return _waveHit;

    const Places& places = Table[static_cast<std::size_t>(kind)];
    if (places.ByVariant)
        if (ClipPtr clip = At(_bank.get()->*places.ByVariant, variant))
            return clip;
    for (const auto place : {places.First, places.Second, places.Third})
        if (place && _bank.get()->*place)
            return _bank.get()->*place;
    return places.AnyOf ? Pick(_bank.get()->*places.AnyOf) : _bank->BlueItem(kind);
}

ClipPtr SfxPlayer::Pick(const ClipList& variants)
{
    return variants.empty() ? nullptr : variants[_random.NextUInt() % variants.size()];
}
}
