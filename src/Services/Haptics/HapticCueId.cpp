/*
 * Maps each HapticCueId to its own spelling in the enum. A compile-time table of pairs is filled
 * through a macro, and the lookup searches it from the front. Nothing is allocated or changed, so
 * calls have no order to keep. The views that come back point at string literals, which live as
 * long as the program.
 */
#include "Services/Haptics/HapticCueId.h"

#include <algorithm>
#include <utility>

namespace Tornik::Services
{
namespace
{
// Makes the enumerator and its text from one word, so the two can't drift apart: NAMED(Go) gives
// HapticCueId::Go with "Go". A rename in the enum that isn't repeated here fails to compile.
#define NAMED(id)                                                                                                      \
    {                                                                                                                  \
        HapticCueId::id, #id                                                                                           \
    }
// An enumerator that is added to the enum but not here still compiles, and its name is then empty.
// The order of the pairs doesn't matter to the search.
constexpr std::pair<HapticCueId, std::string_view> Names[] = {
    NAMED(UiTap),           NAMED(UiTouch),         NAMED(UiHeavy),
    NAMED(UiSuccess),       NAMED(SawHit),          NAMED(MissileHit),
    NAMED(LightningHit),    NAMED(Landing),         NAMED(PerfectLanding),
    NAMED(MissileWarning),  NAMED(TrapHit),         NAMED(RockShove),
    NAMED(SnowmanHit),      NAMED(BeachBallHit),    NAMED(BalloonPop),
    NAMED(OilSlip),         NAMED(BirdHit),         NAMED(GumStick),
    NAMED(HourglassRewind), NAMED(GullHit),         NAMED(MagnetPull),
    NAMED(MagnetRelease),   NAMED(SwapHit),         NAMED(ShieldAbsorb),
    NAMED(AshBlind),        NAMED(IcicleHit),       NAMED(BoulderHit),
    NAMED(AvalancheRumble), NAMED(AvalancheHit),    NAMED(LavaBurn),
    NAMED(CrabPinch),       NAMED(CoconutHit),      NAMED(TramGrab),
    NAMED(WaterFall),       NAMED(ObstacleCrash),   NAMED(SlamStart),
    NAMED(SlamLand),        NAMED(SlamPerfect),     NAMED(Combo2),
    NAMED(Combo3),          NAMED(Combo4),          NAMED(Pickup),
    NAMED(ItemThrow),       NAMED(Boost),           NAMED(SpringLaunch),
    NAMED(RockForm),        NAMED(RockLanding),     NAMED(BalloonForm),
    NAMED(BalloonLanding),  NAMED(BalloonEnd),      NAMED(GhostForm),
    NAMED(SledStart),       NAMED(SledTick),        NAMED(DealtHit),
    NAMED(OwnUltimate),     NAMED(CountdownTick),   NAMED(Go),
    NAMED(FinishFirst),     NAMED(FinishOther),     NAMED(Heartbeat),
    NAMED(UltimateWarning), NAMED(SingleWater),     NAMED(SingleFire),
    NAMED(SinglePoison),    NAMED(SingleLightning), NAMED(SingleIce),
    NAMED(SingleStone),     NAMED(SingleWind),      NAMED(SingleShadow),
    NAMED(SingleMetal),     NAMED(SingleNature),    NAMED(UltimateWater),
    NAMED(UltimateFire),    NAMED(UltimatePoison),  NAMED(UltimateLightning),
    NAMED(UltimateIce),     NAMED(UltimateStone),   NAMED(UltimateWind),
    NAMED(UltimateShadow),  NAMED(UltimateMetal),   NAMED(UltimateNature),
    NAMED(CastWater),       NAMED(CastFire),        NAMED(CastPoison),
    NAMED(CastLightning),   NAMED(CastIce),         NAMED(CastStone),
    NAMED(CastWind),        NAMED(CastShadow),      NAMED(CastMetal),
    NAMED(CastNature),      NAMED(WindPull),        NAMED(WindLaunch),
    NAMED(MirrorArm),       NAMED(MirrorCopy),      NAMED(DoorPass)};
#undef NAMED
}

// The numbers have gaps and so can't serve as an index into the table. 7, for example, lies
// between UiSuccess (3) and SawHit (10), matches no pair and gives an empty view.
std::string_view HapticCueIds::NameOf(HapticCueId id)
{
    const auto* const found = std::ranges::find(Names, id, &std::pair<HapticCueId, std::string_view>::first);
    // The end has to be ruled out first, as there is no pair behind it to read.
    return found == std::end(Names) ? std::string_view() : found->second;
}
}
