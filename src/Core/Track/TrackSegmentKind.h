#pragma once

#include <cstdint>
#include <string_view>

namespace Tornik::Core
{
// What a stretch of the course is. Track assets store the numbers. The first 26 and the few plain ones behind them
// follow a fixed rule each; the others are set pieces.
enum class TrackSegmentKind : std::int32_t
{
    Flat,
    HillSmall,
    HillLarge,
    Descent,
    Ramp,
    Gap,
    LowObstacle,
    ItemBox,
    Bridge,
    Wall,
    Tunnel,
    BouncePad,
    Boost,
    SwingSaw,
    Ice,
    Wave,
    Icicle,
    Crab,
    Ledge,
    Boulder,
    Avalanche,
    Coconut,
    Geyser,
    LavaBridge,
    Ash,
    LavaBomb,
    Ridge,
    CaveIn,
    SkiJump,
    Tram,
    Ferry,
    StairsDown,
    StairsUp,
    Roofs,
    Kamondo,
    GalataBridge,
    TramLine,
    Pasaj,
    TramRide,
    FerryLine,
    Viaduct,
    Wind,
    CableRoute,
    SnowTunnel,
    CrackLake,
    ChairLift,
    AvalancheBridge,
    PierCard,
    RockPoolCard,
    BoatCard,
    SurfCard,
    GeyserFieldCard,
    LavaRiverCard,
    LavaFallCard,
    ThermalCard,
    StreamCrossing,
    RackRailway,
    DrawbridgeCard,
    DonkeyPathCard,
    BoardwalkCard,
    RiftCard,
    ScreeCard,
    CurtainCard,
    SignalBeachCard,
    MistCard,
    IceFallCard,
    ConvoyCard
};

inline constexpr int TrackSegmentKindCount = 67;

// The kind's own name; empty for a number that is no kind.
[[nodiscard]] std::string_view NameOf(TrackSegmentKind kind);

// Whose set pieces they are.
namespace SegmentKinds
{
[[nodiscard]] constexpr bool Between(TrackSegmentKind kind, TrackSegmentKind first, TrackSegmentKind last)
{
    return first <= kind && kind <= last;
}
}
[[nodiscard]] constexpr bool IsKisCard(TrackSegmentKind kind)
{
    return SegmentKinds::Between(kind, TrackSegmentKind::SnowTunnel, TrackSegmentKind::AvalancheBridge);
}
[[nodiscard]] constexpr bool IsSahilCard(TrackSegmentKind kind)
{
    return SegmentKinds::Between(kind, TrackSegmentKind::PierCard, TrackSegmentKind::SurfCard) ||
           kind == TrackSegmentKind::DrawbridgeCard || kind == TrackSegmentKind::DonkeyPathCard;
}
[[nodiscard]] constexpr bool IsVolkanCard(TrackSegmentKind kind)
{
    return SegmentKinds::Between(kind, TrackSegmentKind::GeyserFieldCard, TrackSegmentKind::ThermalCard);
}
[[nodiscard]] constexpr bool IsAlpsCard(TrackSegmentKind kind)
{
    return kind == TrackSegmentKind::StreamCrossing || kind == TrackSegmentKind::RackRailway;
}
[[nodiscard]] constexpr bool IsIzlandaCard(TrackSegmentKind kind)
{
    return SegmentKinds::Between(kind, TrackSegmentKind::BoardwalkCard, TrackSegmentKind::MistCard);
}
[[nodiscard]] constexpr bool IsKuzeyCard(TrackSegmentKind kind)
{
    return kind == TrackSegmentKind::IceFallCard || kind == TrackSegmentKind::ConvoyCard;
}
}
