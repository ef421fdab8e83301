/*
 * Picks the segment kind that stands for a level by comparing it with the other levels of its
 * world. TryPick walks a fixed order of kinds, skips those that the level lacks, and asks
 * IntroducedAt where each of the others first appears. The latest newcomer wins.
 */
#include "Core/Levels/TrackSignature.h"

#include <algorithm>

namespace Tornik::Core
{
namespace
{
using Kind = TrackSegmentKind;

// From the big set pieces to the plain features; flat runs, hills and the like are never a signature.
constexpr Kind Order[] = {
    Kind::ConvoyCard,
    Kind::IceFallCard,
    Kind::ChairLift,
    Kind::AvalancheBridge,
    Kind::CrackLake,
    Kind::SnowTunnel,
    Kind::DrawbridgeCard,
    Kind::DonkeyPathCard,
    Kind::SurfCard,
    Kind::BoatCard,
    Kind::RockPoolCard,
    Kind::PierCard,
    Kind::SignalBeachCard,
    Kind::CurtainCard,
    Kind::ScreeCard,
    Kind::MistCard,
    Kind::RiftCard,
    Kind::BoardwalkCard,
    Kind::ThermalCard,
    Kind::LavaFallCard,
    Kind::LavaRiverCard,
    Kind::GeyserFieldCard,
    Kind::CableRoute,
    Kind::FerryLine,
    Kind::TramRide,
    Kind::Pasaj,
    Kind::Kamondo,
    Kind::GalataBridge,
    Kind::TramLine,
    Kind::Ferry,
    Kind::Roofs,
    Kind::RackRailway,
    Kind::StreamCrossing,
    Kind::SkiJump,
    Kind::CaveIn,
    Kind::Ridge,
    Kind::SwingSaw,
    Kind::Bridge,
    Kind::LavaBridge,
    Kind::Geyser,
    Kind::LavaBomb,
    Kind::Ice,
    Kind::Icicle,
    Kind::Avalanche,
    Kind::Crab,
    Kind::Coconut,
    Kind::Boulder,
    Kind::Ash,
    Kind::Wave,
    Kind::Viaduct,
    Kind::Wind,
    Kind::Tram,
    Kind::Ledge,
};
}

bool TrackSignature::Contains(const Kinds& kinds, TrackSegmentKind kind)
{
    return std::find(kinds.begin(), kinds.end(), kind) != kinds.end();
}

// Levels count from 1, which leaves 0 free to mean that no level has the kind.
int TrackSignature::IntroducedAt(std::span<const Kinds> world, TrackSegmentKind kind)
{
    for (std::size_t i = 0; i < world.size(); ++i)
        if (Contains(world[i], kind))
            return static_cast<int>(i) + 1;
    return 0;
}

std::optional<TrackSegmentKind> TrackSignature::TryPick(std::span<const Kinds> world, int level)
{
    // Checked before the subtraction below, as level 0 would index in front of the span.
    if (level < 1 || static_cast<std::size_t>(level) > world.size())
        return std::nullopt;
    const Kinds& kinds = world[level - 1];
    std::optional<Kind> pick;
    int latest = 0;
    for (const Kind kind : Order)
    {
        if (!Contains(kinds, kind))
            continue;
        // Only a strictly later level replaces the pick, so the order above settles ties: if Ice
        // and Crab both first appear in level 3, Ice stays.
        if (const int introduced = IntroducedAt(world, kind); introduced > latest)
        {
            pick = kind;
            latest = introduced;
        }
    }
    // LowObstacle isn't in the order, so it can't beat another kind and serves only when nothing
    // else was found.
    if (!pick && Contains(kinds, Kind::LowObstacle))
        pick = Kind::LowObstacle;
    return pick;
}
}
