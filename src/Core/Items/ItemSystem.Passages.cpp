/*
 * Moves runners by other means than running: a wind ride pulls one up to a rival and over it, a
 * door puts one further along. StartWind and OpenDoor set these up, and StepWind and StepDoors
 * carry them on tick by tick. A ride goes from pull to hop, where WindPhase becomes 2 and
 * WindTicks starts again from 0; a negative WindTarget means no ride. Both ask TryDoorExit for a
 * place to come out: without one the ride ends, or the door doesn't open.
 */
#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Core/Items/ItemSystem.Search.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
std::int32_t ItemSystem::LayerOf(const RunnerState& s) const
{
    constexpr float Slack = 0.3f;
    const auto& decks = _track.Ledges();
    // The index counts just while the runner is within the span of that deck.
    if (s.LedgeIndex >= 0 && decks[s.LedgeIndex].Contains(s.X))
        return s.LedgeIndex;
    std::int32_t highest = -1;
    for (std::int32_t i = 0; !s.Grounded && i < static_cast<std::int32_t>(decks.size()); ++i)
    {
        const LedgeSpan& deck = decks[i];
        // In the air, the highest open deck beneath the runner counts. With tops at 2 and 4, a
        // runner at 3.8 belongs to the upper one, since 4 - 0.3 is 3.7.
        if (!deck.Enclosed() && deck.Contains(s.X) && deck.TopY - Slack <= s.Y &&
            (highest < 0 || deck.TopY > decks[highest].TopY))
            highest = i;
    }
    return highest;
}

// A wind tunnel pulls its user up behind the next runner ahead and hops over it.

std::int32_t ItemSystem::WindTargetOf(std::int32_t runner) const
{
    const float x = At(runner).X;
    return FindRival(runner,
                     [&](const RunnerState& s)
                     {
                         const float ahead = s.X - x;
                         return ahead > 0 && ahead <= _tuning.WindRange && s.RespawnRemaining <= 0
                                    ? std::optional(ahead)
                                    : std::nullopt;
                     });
}

std::int32_t ItemSystem::WindPullMaxTicks() const
{
    return RoundHalfEvenToInt(_tuning.WindPullMaxSeconds / TickSeconds);
}

float ItemSystem::WindHopGravity() const
{
    const float seconds = static_cast<float>(WindHopTicks()) / 60;
    // The gravity that makes a level hop peak at WindHopHeight. A height of 2 in 0.5 seconds gives
    // 64; the hop starts at 16 and peaks at 16 * 16 / (2 * 64) = 2.
    return 8 * _tuning.WindHopHeight / (seconds * seconds);
}

void ItemSystem::StartWind(std::int32_t user)
{
    const std::int32_t target = WindTargetOf(user);
    if (target >= 0)
        _runners[user]->BeginWind(target);
}

void ItemSystem::StepWind()
{
    constexpr std::int32_t Hopping = 2;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        const RunnerState& s = At(i);
        if (s.WindTarget < 0)
            continue;
        if (!WindHolds(s))
            EndWind(i);
        else if (s.WindPhase == Hopping)
            StepHop(i);
        else
            StepPull(i);
    }
}

bool ItemSystem::WindHolds(const RunnerState& s) const
{
    const RunnerState& target = At(s.WindTarget);
    // The hop flies past the target, so the target has to be ahead during the pull alone.
    return !s.Finished && s.StunRemaining <= 0 && s.RespawnRemaining <= 0 && !target.Finished &&
           target.RespawnRemaining <= 0 && (s.WindPhase == 2 || target.X > s.X);
}

void ItemSystem::StepPull(std::int32_t runner)
{
    RunnerState& s = At(runner);
    const RunnerState& target = At(s.WindTarget);
    ++s.WindTicks;
    if (s.WindTicks > WindPullMaxTicks())
    {
        EndWind(runner);
        return;
    }
    const float goal = target.X - _tuning.WindTailGap;
    if (s.X < goal)
    {
        // The target's speed is added so that the gap closes at WindPullSpeed however fast it
        // runs. With a target at 10 and a pull of 20 the rider moves 30 / 60 = 0.5 a tick.
        const float x = std::min(goal, s.X + (std::max(0.0f, target.Speed) + _tuning.WindPullSpeed) / 60);
        _runners[runner]->Carry(x, FlightY(x, target), 0);
        if (x < goal)
            return;
    }
    BeginHop(runner, target);
}

// Clear of everything that stands between the rider and its target.
float ItemSystem::FlightY(float x, const RunnerState& target) const
{
    constexpr float SnowmanReach = SnowmanRadius + RunnerHalfWidth;
    const float base = _track.HeightAt(x);
    float y = base;
    for (const ObstacleSpan& obstacle : _track.Obstacles())
    {
        // Relies on the obstacles being sorted by Start.
        if (obstacle.Start > x + RunnerHalfWidth)
            break;
        if (obstacle.End >= x - RunnerHalfWidth)
            y = std::max(y, base + obstacle.Top);
    }
    for (const SnowmanState& snowman : _state.Snowmen)
    {
        if (!snowman.Active)
            continue;
        const float past = std::max(0.0f, std::abs(snowman.X - x) - SnowmanReach);
        // The share is 1 within reach of the snowman and falls to 0 over WindSnowmanRamp. Half-way
        // along the ramp the rider is raised by half, so it climbs gradually instead of jumping
        // up.
        const float share = std::max(0.0f, 1 - past / WindSnowmanRamp);
        y = std::max(y, base + share * (_track.HeightAt(snowman.X) + SnowmanHeight - base));
    }
    const std::int32_t layer = LayerOf(target);
    if (layer >= 0 && _track.Ledges()[layer].Contains(x))
        y = std::max(y, _track.Ledges()[layer].TopY);
    return y + _tuning.WindFlightHeight;
}

void ItemSystem::BeginHop(std::int32_t runner, const RunnerState& target)
{
    // Aims from where the target will be at the end of the hop if it keeps its speed, so that the
    // rider comes down beyond it.
    const auto landing = _track.TryDoorExit(target.X + std::max(0.0f, target.Speed) * _tuning.WindHopSeconds,
                                            LayerOf(target), _tuning.WindPassDistance);
    if (!landing)
    {
        EndWind(runner);
        return;
    }
    RunnerState& s = At(runner);
    const float landY = landing->Layer >= 0 ? _track.Ledges()[landing->Layer].TopY : _track.HeightAt(landing->X);
    const float seconds = static_cast<float>(WindHopTicks()) / 60;
    s.WindPhase = 2;
    s.WindTicks = 0;
    // Set before touchdown, because StepHop and LandWind go by the layer of the landing.
    s.LedgeIndex = landing->Layer;
    s.WindLandX = landing->X;
    // The climb to the landing plus what gravity takes back on the way. With a gravity of 64 and
    // 0.5 seconds, a level hop starts at 16 and one that lands 1 higher at 18.
    s.VelY = (landY - s.Y) / seconds + seconds * WindHopGravity() / 2;
}

void ItemSystem::StepHop(std::int32_t runner)
{
    RunnerState& s = At(runner);
    const std::int32_t left = WindHopTicks() - s.WindTicks;
    ++s.WindTicks;
    if (left > 1)
    {
        const float velY = s.VelY - WindHopGravity() / 60;
        // Dividing by the ticks left makes equal steps: 8 units in 4 ticks go 2, 2 and 2, and
        // LandWind covers the rest on the last tick.
        const float x = s.X + (s.WindLandX - s.X) / static_cast<float>(left);
        float y = s.Y + velY / 60;
        if (s.LedgeIndex < 0) // decks may lead through a hill
            y = std::max(y, _track.HeightAt(x));
        _runners[runner]->Carry(x, y, velY);
        return;
    }
    _runners[runner]->LandWind(s.WindLandX, s.LedgeIndex, At(s.WindTarget).Speed);
    ClearTrail(runner);
}

// A door opens a little ahead of its user and lets whoever runs into it out further on.

std::int32_t ItemSystem::DoorOpenTicks() const
{
    return RoundHalfEvenToInt(_tuning.DoorOpenSeconds / TickSeconds);
}

float ItemSystem::DoorEntryX(const RunnerState& s) const
{
    // At a speed of 12 and a lead of 0.5 seconds the door stands 6 ahead. Moving backward counts
    // as standing still.
    return s.X + std::max(0.0f, s.Speed) * _tuning.DoorEntryLeadSeconds;
}

std::int32_t ItemSystem::DoorLayerOf(const RunnerState& s) const
{
    return _track.Profile().DoorExitLayer(DoorEntryX(s), LayerOf(s));
}

void ItemSystem::OpenDoor(std::int32_t owner)
{
    const RunnerState& s = At(owner);
    const float entryX = DoorEntryX(s);
    const std::int32_t layer = DoorLayerOf(s);
    // There's one door for each owner, so a new one replaces a door that is still open. Without an
    // exit the old one stays as it was.
    if (const auto exit = _track.TryDoorExit(entryX, layer, _tuning.DoorDistance))
        _state.Doors[owner] = {true, entryX, exit->X, layer, exit->Layer, DoorOpenTicks(), owner};
}

void ItemSystem::StepDoors()
{
    for (std::int32_t owner = 0; owner < RacerCount(); ++owner)
    {
        DoorState& door = _state.Doors[owner];
        if (!door.Active)
            continue;
        // Runners are tested before the countdown, so a door of 3 ticks works on three. Whoever it
        // lets out may still run into the door of a later owner in the same tick.
        for (std::int32_t i = 0; i < RacerCount(); ++i)
        {
            if (TouchesDoor(i, door))
                PassDoor(i, door);
        }
        --door.RemainingTicks;
        door.Active = door.RemainingTicks >= 1;
    }
}

bool ItemSystem::TouchesDoor(std::int32_t runner, const DoorState& door) const
{
    const RunnerState& s = At(runner);
    // The reach extends back by a tick's travel, so that a fast runner can't skip the entry
    // between two ticks.
    if (s.Finished || s.RespawnRemaining > 0 || s.WindTarget >= 0 || door.EntryX > s.X + RunnerHalfWidth ||
        door.EntryX < s.X - std::abs(s.Speed) / 60 - RunnerHalfWidth)
        return false;
    // The owner passes whatever its height or layer; the others have to be low enough and on the
    // door's layer.
    if (runner == door.Owner)
        return true;
    const float ground = _track.HeightAt(s.X);
    const float floor = door.Layer >= 0 ? _track.Ledges()[door.Layer].TopY : ground;
    return s.Y - floor <= DoorReach && _track.Profile().InDoorLayer(door.EntryX, door.Layer, s, ground);
}

void ItemSystem::PassDoor(std::int32_t runner, const DoorState& door)
{
    RunnerState& s = At(runner);
    _runners[runner]->Warp(door.ExitX, door.ExitLayer);
    const auto& boxes = _track.ItemBoxes();
    // Boxes passed over by the warp are lost, but one within PickupRadius of the exit can still be
    // taken.
    while (s.NextItemBox < static_cast<std::int32_t>(boxes.size()) && boxes[s.NextItemBox] < door.ExitX - PickupRadius)
        ++s.NextItemBox;
    // Without this a rewind could lead back to the other side of the door.
    ClearTrail(runner);
    s.DoorFromX = door.EntryX;
    ++s.DoorsTaken;
}
}
