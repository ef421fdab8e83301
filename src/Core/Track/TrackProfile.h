#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "Core/Track/ItemBoxFacts.h"
#include "Core/Track/SegmentSpec.h"
#include "Core/Track/SignalLight.h"
#include "Core/Track/TrackSample.h"
#include "Core/Track/TrackSpans.h"

namespace Tornik::Core
{
class TrackQuery;
struct RunnerState;

// The course of a race as it was built: a height every quarter of a metre, and everything that stands, moves or waits
// on it, in the order in which it was laid. It never changes, so the race, its bots, all views and any number of
// threads share one. What a race changes is kept by its TrackQuery.
//
// Positions x are metres from the start, heights are metres, ticks are those of the race. A deck, a platform, a hazard,
// a box and so on go by their index in the lists below; layer -1 is the ground, any other the deck of that index.
class TrackProfile
{
public:
    static constexpr float SampleStep = 0.25f;
    static constexpr float MaxLength = 20'000; // far beyond any race; a broken track file asks for more

    static constexpr std::int32_t PlateBreakTicks = 40; // from the first step on a plate
    static constexpr std::int32_t GateOpenTicks = 75;
    static constexpr float BouncePadRadius = 1.5f;
    static constexpr float DoorDistance = 20;
    static constexpr float DrawRamp = 7;        // length of a drawbridge ditch's walls
    static constexpr float DrawHeadroom = 2.4f; // what a runner needs under the bridge
    static constexpr float RackFloor = 0.9f;    // deck of a rack railway car above its rails
    static constexpr float TramFloor = 2.3f;    // and of a tram
    // Where the views show a footbridge across the course's width.
    static constexpr float FootbridgeFrontZ = 2.2f;
    static constexpr float FootbridgeBackZ = 4.6f;
    static constexpr float FootbridgeViewZ = 3.4f;
    static constexpr float FootbridgeLaneShare = 0.3f;

    struct DoorExit
    {
        float X;
        int Layer;
    };

    // Raises an ArgumentError for a list that makes no course: an empty one, a length that isn't above 0, a set piece
    // that doesn't fit its segment.
    [[nodiscard]] static TrackProfile Build(std::span<const SegmentSpec> segments);

    // Decks reached by walking on from a fork, where the ground sinks away beside them.
    [[nodiscard]] static bool ForkStepDeck(DeckKind kind);
    // Decks that meet the ground at both ends, so that one walks on and off.
    [[nodiscard]] static bool IzlandaWalkIn(DeckKind kind);
    [[nodiscard]] static bool KuzeyWalkIn(DeckKind kind) { return kind == DeckKind::Plateau; }
    [[nodiscard]] static bool IsIceFallDeck(DeckKind kind);

    [[nodiscard]] static SignalLight SignalLightAt(const HazardSpan& wave, std::int32_t tick);
    // Whether an ice drip hangs within reach of a runner on the step below it.
    [[nodiscard]] static bool DripDown(const HazardSpan& drip, std::int32_t tick);
    // How far before the end of its ditch a drawbridge of this height ends, so that runners below get out.
    [[nodiscard]] static float DrawExitGap(float height) { return DrawRamp * DrawHeadroom / height; }

    [[nodiscard]] float Length() const { return _length; }
    [[nodiscard]] int SampleCount() const { return static_cast<int>(_samples.size()); }
    [[nodiscard]] int GateCount() const { return _spans.GateCount; }

    [[nodiscard]] const std::vector<float>& ItemBoxes() const { return _boxes; }
    [[nodiscard]] const std::vector<float>& ItemBoxHeights() const { return _boxHeights; } // above the ground
    [[nodiscard]] const std::vector<ObstacleSpan>& Obstacles() const { return _spans.Obstacles; }
    [[nodiscard]] const std::vector<BridgeSpan>& Bridges() const { return _spans.Bridges; }
    [[nodiscard]] const std::vector<LedgeSpan>& Ledges() const { return _spans.Ledges; }
    [[nodiscard]] const std::vector<float>& BouncePads() const { return _spans.BouncePads; }
    [[nodiscard]] const std::vector<BoostSpan>& Boosts() const { return _spans.Boosts; }
    [[nodiscard]] const std::vector<HazardSpan>& Hazards() const { return _spans.Hazards; }
    [[nodiscard]] const std::vector<IceSpan>& IceStrips() const { return _spans.Ice; }
    [[nodiscard]] const std::vector<AshSpan>& AshStrips() const { return _spans.Ash; }
    [[nodiscard]] const std::vector<WaveSpan>& Waves() const { return _spans.Waves; }
    [[nodiscard]] const std::vector<UpdraftSpan>& Updrafts() const { return _spans.Updrafts; }
    [[nodiscard]] const std::vector<WaveSpan>& Winds() const { return _spans.Winds; } // covered = the gust blows
    [[nodiscard]] const std::vector<WaveSpan>& CrossWinds() const { return _spans.CrossWinds; }
    [[nodiscard]] const std::vector<IceSpan>& Viaducts() const { return _spans.Viaducts; }
    [[nodiscard]] const std::vector<IceSpan>& Crowds() const { return _spans.Crowds; }
    [[nodiscard]] const std::vector<IceSpan>& ConvoyLanes() const { return _spans.ConvoyLanes; }
    [[nodiscard]] const std::vector<StairSpan>& Stairs() const { return _spans.Stairs; }
    [[nodiscard]] const std::vector<FerrySpan>& Ferries() const { return _spans.Ferries; }
    [[nodiscard]] const std::vector<ScreeSpan>& Screes() const { return _spans.Screes; }
    [[nodiscard]] const std::vector<PlateSpan>& Plates() const { return _spans.Plates; }
    [[nodiscard]] const std::vector<PloughSpan>& Ploughs() const { return _spans.Ploughs; }

    // The ground. Before the start and past the end it's that of the first and last sample.
    [[nodiscard]] float HeightAt(float x) const
    {
        const std::size_t k = SampleAt(x);
        const float height = _samples[k].Height;
        if (k + 1 == _samples.size())
            return height;
        const float part = std::clamp((x - static_cast<float>(k) * SampleStep) * 4, 0.0f, 1.0f);
        return height + (_samples[k + 1].Height - height) * part;
    }
    [[nodiscard]] float SlopeAt(float x) const { return _samples[SampleAt(x)].Slope; } // dy/dx
    [[nodiscard]] bool HasGround(float x) const { return _samples[SampleAt(x)].HasGround(); }
    [[nodiscard]] float GapEndAt(float x) const { return _samples[SampleAt(x)].GapEnd; } // -1 on ground

    // The first one not passed yet, if it is that near; null otherwise.
    [[nodiscard]] const ObstacleSpan* TryGetNextObstacle(float x, float maxDistance) const;
    [[nodiscard]] const HazardSpan* TryGetNextHazard(float x, float maxDistance) const;
    [[nodiscard]] const WaveSpan* TryGetNextWave(float x, float maxDistance) const;
    [[nodiscard]] std::optional<float> TryGetPadAt(float x) const; // where the pad is

    [[nodiscard]] bool IsBoostAt(float x) const;
    [[nodiscard]] bool IsIceAt(float x) const;
    [[nodiscard]] bool IsAshAt(float x) const;
    [[nodiscard]] bool IsUpdraftAt(float x) const;
    [[nodiscard]] bool IsScreeAt(float x) const;
    [[nodiscard]] bool IsViaductAt(float x) const;
    [[nodiscard]] bool IsCrowdAt(float x) const;
    [[nodiscard]] bool IsConvoyLaneAt(float x) const;
    [[nodiscard]] bool IsLavaAt(float x) const;
    [[nodiscard]] bool IsInsideTunnel(float x) const;
    [[nodiscard]] bool IsShallowPoolAt(float x) const;
    [[nodiscard]] int BridgeIndexAt(float x) const; // -1 without a bridge

    // Water, lava and wind at a tick. A runner on a deck meets only the waves of that deck.
    [[nodiscard]] bool IsWaveAt(float x, std::int32_t tick, bool onDeck = false, float deckY = 0) const;
    [[nodiscard]] bool IsGustAt(float x, std::int32_t tick) const;
    [[nodiscard]] bool IsCrossGustAt(float x, std::int32_t tick) const;
    [[nodiscard]] bool InPloughDraft(float x, std::int32_t tick) const;

    // The lower branch of a fork: stretches that run under a deck or a drawbridge.
    [[nodiscard]] bool IsLowerPathCrowdAt(float x) const;
    [[nodiscard]] bool IsLowerPathAshAt(float x) const;
    [[nodiscard]] bool IsLowerPathConvoyAt(float x) const;

    // What an entry of the general lists is in particular.
    [[nodiscard]] bool IsSignalWave(int hazard) const;
    [[nodiscard]] bool IsIceDrip(int hazard) const;
    [[nodiscard]] bool IsMistUpdraft(int updraft) const;
    [[nodiscard]] bool IsDonkeyPath(int wind) const;

    // Whether a runner at x with this speed gets under every ice drip of the next 30 m while it is up.
    [[nodiscard]] bool IceFallClear(float x, float speed, std::int32_t tick) const;

    // Where a door opened at entryX lets out: at the distance, or as near to it as it is safe. With a race's track,
    // what the race has changed counts too.
    [[nodiscard]] std::optional<DoorExit> TryDoorExit(float entryX, int layer, float distance = DoorDistance) const;
    [[nodiscard]] std::optional<DoorExit> FindDoorExit(float entryX, int layer, float distance,
                                                       const TrackQuery* live) const;
    [[nodiscard]] int DoorExitLayer(float x, int layer) const;
    [[nodiscard]] bool IsSafeSpot(float x, int layer) const;
    [[nodiscard]] bool InDrawExitGap(float x) const;

    // Item boxes by index. The ground under the runner is the caller's, since a race may have changed it.
    [[nodiscard]] int BoxLayer(int box) const { return _boxFacts[box].Layer; }
    [[nodiscard]] float BoxRest(int box) const { return _boxFacts[box].Rest; }
    [[nodiscard]] float BoxCeiling(int box) const { return _boxFacts[box].Ceiling; }
    [[nodiscard]] bool IsAirBox(int box) const;
    [[nodiscard]] bool CanReachBox(int box, const RunnerState& runner, float mainFloor) const;
    [[nodiscard]] bool InBoxLayer(int box, const RunnerState& runner, float mainFloor) const;
    [[nodiscard]] bool InDoorLayer(float x, int layer, const RunnerState& runner, float mainFloor) const;

    // These take any index. A box that isn't there has no mark and is its own segment and station.
    [[nodiscard]] bool IsForkGround(int box) const;
    [[nodiscard]] bool IsAuthoredBox(int box) const;
    [[nodiscard]] bool IsDefensiveBox(int box) const;
    [[nodiscard]] int SegmentOf(int box) const;
    [[nodiscard]] int StationOf(int box) const;
    [[nodiscard]] int ForkAirOf(int box) const; // the upper choice to a lower one; -1 without
    [[nodiscard]] BoxType BoxTypeAt(int box) const;
    [[nodiscard]] BoxContext BoxContextAt(int box) const;

private:
    TrackProfile() = default;

    void DescribeBoxes();
    void FindBoxLayers();
    void FindBoxStations();
    void FindBoxTypes();
    [[nodiscard]] BoxContext ContextAt(float x) const;
    [[nodiscard]] float LowestBetween(float from, float to) const;
    [[nodiscard]] float CeilingOver(float x, float floor) const;
    [[nodiscard]] const ItemBoxFacts* FactsOf(int box) const; // null for a box that isn't there

    // A walkable layer around a floor, and how far up it reaches.
    struct Room
    {
        int Layer;
        float Floor;
        float Top;     // for runners on decks and platforms
        float Ceiling; // for all others
    };
    [[nodiscard]] bool InRoom(const Room& room, const RunnerState& runner) const;
    [[nodiscard]] float FloorOf(int layer, float mainFloor) const
    {
        return layer < 0 ? mainFloor : Ledges()[layer].TopY;
    }

    [[nodiscard]] bool UnderDeck(const Stretch& stretch) const;
    template <typename Spans>
    [[nodiscard]] bool OnLowerPath(const Spans& spans, float x) const;
    [[nodiscard]] bool HasFloorAround(float x, int layer) const;
    [[nodiscard]] float IceFallStartAt(float x) const;

    [[nodiscard]] std::size_t SampleAt(float x) const
    {
        const float position = x * 4;
        if (!(position > 0)) // NaN too
            return 0;
        const std::size_t last = _samples.size() - 1;
        return position < static_cast<float>(last) ? static_cast<std::size_t>(position) : last;
    }

    float _length = 0;
    std::vector<TrackSample> _samples; // never empty
    TrackSpans _spans;
    std::vector<float> _boxes;
    std::vector<float> _boxHeights;
    std::vector<ItemBoxFacts> _boxFacts;
};
}
