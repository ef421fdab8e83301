#include "Core/Track/TrackSegmentKind.h"

namespace Tornik::Core
{
namespace
{
constexpr std::string_view Name(TrackSegmentKind kind)
{
#define NAMED(kind)                                                                                                    \
    case TrackSegmentKind::kind:                                                                                       \
        return #kind;
    switch (kind)
    {
        NAMED(Flat)
        NAMED(HillSmall)
        NAMED(HillLarge)
        NAMED(Descent)
        NAMED(Ramp)
        NAMED(Gap)
        NAMED(LowObstacle)
        NAMED(ItemBox)
        NAMED(Bridge)
        NAMED(Wall)
        NAMED(Tunnel)
        NAMED(BouncePad)
        NAMED(Boost)
        NAMED(SwingSaw)
        NAMED(Ice)
        NAMED(Wave)
        NAMED(Icicle)
        NAMED(Crab)
        NAMED(Ledge)
        NAMED(Boulder)
        NAMED(Avalanche)
        NAMED(Coconut)
        NAMED(Geyser)
        NAMED(LavaBridge)
        NAMED(Ash)
        NAMED(LavaBomb)
        NAMED(Ridge)
        NAMED(CaveIn)
        NAMED(SkiJump)
        NAMED(Tram)
        NAMED(Ferry)
        NAMED(StairsDown)
        NAMED(StairsUp)
        NAMED(Roofs)
        NAMED(Kamondo)
        NAMED(GalataBridge)
        NAMED(TramLine)
        NAMED(Pasaj)
        NAMED(TramRide)
        NAMED(FerryLine)
        NAMED(Viaduct)
        NAMED(Wind)
        NAMED(CableRoute)
        NAMED(SnowTunnel)
        NAMED(CrackLake)
        NAMED(ChairLift)
        NAMED(AvalancheBridge)
        NAMED(PierCard)
        NAMED(RockPoolCard)
        NAMED(BoatCard)
        NAMED(SurfCard)
        NAMED(GeyserFieldCard)
        NAMED(LavaRiverCard)
        NAMED(LavaFallCard)
        NAMED(ThermalCard)
        NAMED(StreamCrossing)
        NAMED(RackRailway)
        NAMED(DrawbridgeCard)
        NAMED(DonkeyPathCard)
        NAMED(BoardwalkCard)
        NAMED(RiftCard)
        NAMED(ScreeCard)
        NAMED(CurtainCard)
        NAMED(SignalBeachCard)
        NAMED(MistCard)
        NAMED(IceFallCard)
        NAMED(ConvoyCard)
    }
#undef NAMED
    return {};
}
static_assert(!Name(TrackSegmentKind{TrackSegmentKindCount - 1}).empty() &&
                  Name(TrackSegmentKind{TrackSegmentKindCount}).empty(),
              "TrackSegmentKindCount is how many kinds there are");
}

std::string_view NameOf(TrackSegmentKind kind)
{
    return Name(kind);
}
}
