#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Core/Track/TrackProfile.h"
#include "Core/Track/TrackSnapshot.h"

namespace Tornik::Core
{
class ItemSystem;
struct RunnerState;

// One race's view of its course: the profile, and what the race has changed on it. Bridges fall behind the leader, ice
// plates crack, gates stand open for a while, lifts leave early with a runner, and drawbridges heed who is on or under
// them. Runners, items and bots read the course through it alone. Nothing here allocates once the race runs.
class TrackQuery
{
public:
    static constexpr std::int32_t NoRide = TrackSnapshot::NoRide;

    explicit TrackQuery(std::shared_ptr<const TrackProfile> profile);

    // Who races here, in entrant order, and with which items. Both belong to the race and outlive the query's use.
    void SetRaceContext(std::vector<const RunnerState*> runners, const ItemSystem* items);
    [[nodiscard]] std::span<const RunnerState* const> Runners() const { return _runners; }
    [[nodiscard]] const ItemSystem* Items() const { return _items; } // null outside a race

    [[nodiscard]] const TrackProfile& Profile() const { return *_profile; }
    [[nodiscard]] const std::shared_ptr<const TrackProfile>& SharedProfile() const { return _profile; }
    [[nodiscard]] float Length() const { return _profile->Length(); }

    void SaveTo(TrackSnapshot& snapshot) const;
    // A list that the snapshot lacks, or has for another course, leaves this one's as it is.
    void LoadFrom(const TrackSnapshot& snapshot);

    // The ground as the race has it: fallen bridges lie low, plates bridge their cracks whether broken or not.
    [[nodiscard]] float HeightAt(float x) const;
    [[nodiscard]] float SlopeAt(float x) const;
    [[nodiscard]] bool HasGround(float x) const { return _profile->HasGround(x) || PlateAt(x) >= 0; }

    // Bridges. The race calls the update once a tick, after all runners.
    void UpdateCollapses(float leaderX, std::int32_t tick);
    [[nodiscard]] bool IsBridgeCollapsed(int index) const { return _state.Bridges[index].Collapsed; }
    [[nodiscard]] std::int32_t BridgeCollapseTick(int index) const { return _state.Bridges[index].CollapseTick; }
    [[nodiscard]] int CollapsedBridgeAt(float x) const; // -1 without one
    [[nodiscard]] bool OnCollapsedBridge(float x) const { return CollapsedBridgeAt(x) >= 0; }
    [[nodiscard]] bool OnLavaLowerPath(float x, float y) const;
    [[nodiscard]] bool SafeNow(float x, int layer) const; // for a door's exit
    // The first fallen bridge that starts within the lookahead.
    [[nodiscard]] const BridgeSpan* TryGetNextDrop(float x, float lookahead) const;

    // Plates. The race calls the update once a tick, after that of the bridges.
    void UpdatePlates(std::int32_t tick);
    [[nodiscard]] int PlateCount() const { return static_cast<int>(_state.PlateTouch.size()); }
    [[nodiscard]] std::int32_t PlateTouchTick(int index) const { return _state.PlateTouch[index]; }
    [[nodiscard]] bool IsPlateBroken(int index, std::int32_t tick) const;
    [[nodiscard]] bool IsPlateBroken(int index) const { return IsPlateBroken(index, _state.PlateTick); }
    [[nodiscard]] int PlateAt(float x) const; // -1 without one

    // Gates by number. One that doesn't exist is never open and can't be broken.
    [[nodiscard]] int GateCount() const { return static_cast<int>(_state.GateOpenUntil.size()); }
    [[nodiscard]] bool IsGateOpen(int gate, std::int32_t tick) const { return tick < GateOpenUntil(gate); }
    [[nodiscard]] std::int32_t GateOpenUntil(int gate) const;
    void BreakGate(int gate, std::int32_t tick);

    // Decks ahead that start within the lookahead; null without one.
    [[nodiscard]] const LedgeSpan* TryGetNextGate(float x, float lookahead) const;
    [[nodiscard]] const LedgeSpan* TryGetNextLanding(float x, float lookahead) const; // looks 18 m further
    [[nodiscard]] const LedgeSpan* TryGetNextLedge(float x, float lookahead) const;   // one to jump onto
    [[nodiscard]] int LedgeAt(float x) const;                                         // -1 without a deck
    [[nodiscard]] int ForkAt(float x) const;                                          // the deck it leads to, or -1
    [[nodiscard]] std::optional<float> DownhillAhead(float x, float lookahead) const; // where it starts

    // Moving platforms by index, as this race has them.
    [[nodiscard]] float FerryDeckStart(int ferry, std::int32_t tick) const;
    [[nodiscard]] float FerryVelocity(int ferry, std::int32_t tick) const;
    [[nodiscard]] float FerryTopY(int ferry, std::int32_t tick) const;
    [[nodiscard]] bool FerryOnDeck(int ferry, float x, std::int32_t tick) const;

    // A lift leaves soon after a runner boards it, and makes up for it at the other end.
    void BoardLift(int ferry, std::int32_t tick);
    // Whether it stands at its lower station now and still will so many ticks later.
    [[nodiscard]] bool LiftDocked(int ferry, std::int32_t tick, std::int32_t aheadTicks) const;

    // A drawbridge doesn't rise under a runner nor come down on one. Every runner on or under it says so at every tick;
    // answers heed only the ticks before, so it doesn't matter who is stepped first.
    void RideFerry(int ferry, std::int32_t tick);
    void UnderFerry(int ferry, std::int32_t tick);
    [[nodiscard]] std::int32_t DrawLastRide(int ferry) const { return _state.Platforms[ferry].Ride.Last; }
    [[nodiscard]] std::int32_t DrawLastUnder(int ferry) const { return _state.Platforms[ferry].Under.Last; }
    [[nodiscard]] bool DrawRidden(int ferry, std::int32_t tick) const;
    [[nodiscard]] bool DrawDown(int ferry, std::int32_t tick) const;
    // Whether a runner there is under the near half, where the ditch is too shallow to stand in.
    [[nodiscard]] bool DrawShallowUnder(int ferry, float x, float y) const;

    // Whether a jump from x lands on a raft.
    [[nodiscard]] bool RaftUnderAfter(float x, float speed, std::int32_t tick, float flightSeconds,
                                      int exceptFerry) const;

    [[nodiscard]] std::optional<TrackProfile::DoorExit> TryDoorExit(float entryX, int layer,
                                                                    float distance = TrackProfile::DoorDistance) const
    {
        return _profile->FindDoorExit(entryX, layer, distance, this);
    }

    // What no race changes, straight from the profile.
    [[nodiscard]] const std::vector<ObstacleSpan>& Obstacles() const { return _profile->Obstacles(); }
    [[nodiscard]] const std::vector<float>& ItemBoxes() const { return _profile->ItemBoxes(); }
    [[nodiscard]] const std::vector<float>& ItemBoxHeights() const { return _profile->ItemBoxHeights(); }
    [[nodiscard]] const std::vector<BridgeSpan>& Bridges() const { return _profile->Bridges(); }
    [[nodiscard]] const std::vector<HazardSpan>& Hazards() const { return _profile->Hazards(); }
    [[nodiscard]] const std::vector<float>& BouncePads() const { return _profile->BouncePads(); }
    [[nodiscard]] const std::vector<BoostSpan>& Boosts() const { return _profile->Boosts(); }
    [[nodiscard]] const std::vector<WaveSpan>& Waves() const { return _profile->Waves(); }
    [[nodiscard]] const std::vector<IceSpan>& IceStrips() const { return _profile->IceStrips(); }
    [[nodiscard]] const std::vector<LedgeSpan>& Ledges() const { return _profile->Ledges(); }
    [[nodiscard]] const std::vector<AshSpan>& AshStrips() const { return _profile->AshStrips(); }
    [[nodiscard]] float GapEndAt(float x) const { return _profile->GapEndAt(x); }
    [[nodiscard]] const ObstacleSpan* TryGetNextObstacle(float x, float maxDistance) const
    {
        return _profile->TryGetNextObstacle(x, maxDistance);
    }
    [[nodiscard]] const HazardSpan* TryGetNextHazard(float x, float maxDistance) const
    {
        return _profile->TryGetNextHazard(x, maxDistance);
    }
    [[nodiscard]] const WaveSpan* TryGetNextWave(float x, float maxDistance) const
    {
        return _profile->TryGetNextWave(x, maxDistance);
    }
    [[nodiscard]] std::optional<float> TryGetPadAt(float x) const { return _profile->TryGetPadAt(x); }
    [[nodiscard]] bool IsBoostAt(float x) const { return _profile->IsBoostAt(x); }
    [[nodiscard]] bool IsIceAt(float x) const { return _profile->IsIceAt(x); }
    [[nodiscard]] bool IsAshAt(float x) const { return _profile->IsAshAt(x); }
    [[nodiscard]] bool IsUpdraftAt(float x) const { return _profile->IsUpdraftAt(x); }
    [[nodiscard]] bool IsLavaAt(float x) const { return _profile->IsLavaAt(x); }
    [[nodiscard]] bool IsInsideTunnel(float x) const { return _profile->IsInsideTunnel(x); }
    [[nodiscard]] bool IsWaveAt(float x, std::int32_t tick, bool onDeck = false, float deckY = 0) const
    {
        return _profile->IsWaveAt(x, tick, onDeck, deckY);
    }

private:
    std::shared_ptr<const TrackProfile> _profile;
    TrackSnapshot _state;
    std::vector<const RunnerState*> _runners;
    const ItemSystem* _items = nullptr;
};
}
