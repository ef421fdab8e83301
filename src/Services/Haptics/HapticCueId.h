/*
 * Numbers the cues and works out which one belongs to a combo step or to a skill of an element.
 * The skill cues lie in three blocks of ten, and a block's first number plus the element's own
 * number gives the cue. The arithmetic is constexpr and checks no range, so it holds only while
 * the blocks and Core::Element keep the same order.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "Core/Race/Element.h"

namespace Tornik::Services
{
// Everything that can be felt. The numbers between the groups are free.
enum class HapticCueId : std::int32_t
{
    // Menus
    UiTap = 0,
    UiTouch,
    UiHeavy,
    UiSuccess,

    // Hits and landings
    SawHit = 10,
    MissileHit,
    LightningHit,
    Landing,
    PerfectLanding,
    MissileWarning,

    // What happens to the player's runner
    TrapHit = 20,
    RockShove,
    SnowmanHit,
    BeachBallHit,
    BalloonPop,
    OilSlip,
    BirdHit,
    GumStick,
    HourglassRewind,
    GullHit,
    MagnetPull,
    MagnetRelease,
    SwapHit,
    ShieldAbsorb,
    AshBlind,
    IcicleHit,
    BoulderHit,
    AvalancheRumble,
    AvalancheHit,
    LavaBurn,
    CrabPinch,
    CoconutHit,
    TramGrab,
    WaterFall,
    // This is 44, right before SlamStart at 45, so the group is full. One more enumerator here
    // would silently share SlamStart's number.
    ObstacleCrash,

    // What it does itself
    SlamStart = 45,
    SlamLand,
    SlamPerfect,
    Combo2,
    Combo3,
    Combo4,
    Pickup,
    ItemThrow,
    Boost,
    SpringLaunch,
    RockForm,
    RockLanding,
    BalloonForm,
    BalloonLanding,
    BalloonEnd,
    GhostForm,
    SledStart,
    SledTick,
    DealtHit,
    OwnUltimate,
    CountdownTick,
    Go,

    // The finish, and warnings
    FinishFirst = 70,
    FinishOther,
    Heartbeat,
    UltimateWarning,

    // Skills, by Core::Element
    SingleWater = 80,
    SingleFire,
    SinglePoison,
    SingleLightning,
    SingleIce,
    SingleStone,
    SingleWind,
    SingleShadow,
    SingleMetal,
    // 89, the last before UltimateWater. An eleventh element would run into the next block, so all
    // three would have to move.
    SingleNature,
    UltimateWater = 90,
    UltimateFire,
    UltimatePoison,
    UltimateLightning,
    UltimateIce,
    UltimateStone,
    UltimateWind,
    UltimateShadow,
    UltimateMetal,
    UltimateNature,
    CastWater = 100,
    CastFire,
    CastPoison,
    CastLightning,
    CastIce,
    CastStone,
    CastWind,
    CastShadow,
    CastMetal,
    CastNature,

    // Later items
    WindPull = 110,
    WindLaunch,
    MirrorArm,
    MirrorCopy,
    DoorPass
};

namespace HapticCueIds
{
[[nodiscard]] std::string_view NameOf(HapticCueId id); // empty for a free number

// Steps below 2, zero and negative ones too, are a plain perfect landing. Everything from 4
// upwards stays at Combo4.
[[nodiscard]] constexpr HapticCueId Combo(std::int32_t step)
{
    return step < 2    ? HapticCueId::PerfectLanding
           : step == 2 ? HapticCueId::Combo2
           : step == 3 ? HapticCueId::Combo3
                       : HapticCueId::Combo4;
}
// An element numbered 3 gives 80 + 3 = 83, SingleLightning, and from CastWater 100 + 3 = 103,
// CastLightning.
[[nodiscard]] constexpr HapticCueId OfElement(HapticCueId first, Core::Element element)
{
    return static_cast<HapticCueId>(static_cast<std::int32_t>(first) + static_cast<std::int32_t>(element));
}
[[nodiscard]] constexpr HapticCueId Single(Core::Element element)
{
    return OfElement(HapticCueId::SingleWater, element);
}
[[nodiscard]] constexpr HapticCueId Ultimate(Core::Element element)
{
    return OfElement(HapticCueId::UltimateWater, element);
}
[[nodiscard]] constexpr HapticCueId Cast(Core::Element element)
{
    return OfElement(HapticCueId::CastWater, element);
}
}
}
