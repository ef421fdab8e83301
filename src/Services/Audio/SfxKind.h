#pragma once

#include <cstddef>
#include <cstdint>

namespace Tornik::Services::Audio
{
// Everything that makes a short sound, in races and in menus.
enum class SfxKind : std::uint8_t
{
    Jump,
    DoubleJump,
    Land,
    PerfectLand,
    BadLand,
    Pickup,
    Use,
    UseSaw,
    UseTrap,
    UseShield,
    UseTransform,
    UseLightning,
    Hit,
    ShieldPop,
    Countdown,
    Go,
    Finish,
    Click,
    BridgeCollapse,
    TransformEnd,
    RankUp,
    RankDown,
    UseBoost,
    UseMissile,
    AbilityNova,
    AbilitySupernova,
    AbilityHit,
    ElementHit,
    ElementAtmo,
    Splash,
    Slide,
    WaveHit,
    GeyserHiss,
    RockThud,
    Rumble,
    CoconutKnock,
    VehicleMount,
    VehicleTrick,
    VehicleCrash,
    OstrichBip,
    UseBirds,
    UseGum,
    UseHourglass,
    ItemReflect,
    GumStick,
    ResultFirst,
    ResultPodium,
    ResultMid,
    ResultLast,
    Champion,
    CoinTick,
    Badge,
    Ready,
    TopacKnock,
    WindPull,
    WindLaunch,
    MirrorGlass,
    MirrorCopy,
    DoorIn,
    DoorOut,
    UseMagnet,
    UseOil,
    UseSwap
};
inline constexpr std::size_t SfxKindCount = 63;
static_assert(static_cast<std::size_t>(SfxKind::UseSwap) + 1 == SfxKindCount);
}
