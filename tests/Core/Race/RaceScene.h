#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "Core/Levels/PieceLibrary.h"
#include "Core/Race/IRollbackState.h"
#include "Core/Race/RaceSim.h"
#include "Core/Race/RaceSnapshot.h"

// Whole races without a player: what tests and benchmarks of the race run.
namespace Tornik::Core
{
// Presses buttons by chance, and remembers its dice, so that a rollback must bring them back.
class RestlessInput : public IRunnerInput, public IRollbackState
{
public:
    explicit RestlessInput(std::uint32_t seed) : _dice(seed) {}

    RunnerInputFrame Next(const RunnerState&, const TrackQuery&, std::int32_t) override
    {
        const std::uint32_t roll = _dice.NextUInt();
        const auto oneIn = [roll](int shift, std::uint32_t count) { return (roll >> shift & 0xFF) % count == 0; };
        return {.JumpPressed = oneIn(0, 25),
                .JumpHeld = oneIn(0, 3),
                .SlidePressed = oneIn(8, 60),
                .ItemPressed = oneIn(16, 20),
                .AbilityPressed = oneIn(16, 21),
                .DuckHeld = oneIn(24, 30)};
    }

    [[nodiscard]] std::int32_t StateSize() const override { return 1; }
    void SaveState(std::uint32_t* words) const override { *words = _dice.State; }
    void LoadState(const std::uint32_t* words) override { _dice.State = *words; }

private:
    DeterministicRandom _dice;
};

// A course with every segment kind there is, `count` pieces of the catalogue from the one at `first`.
inline std::shared_ptr<const TrackProfile> CatalogueCourse(std::size_t first = 0, std::size_t count = SIZE_MAX)
{
    const auto& pieces = PieceLibrary::All();
    std::vector<SegmentSpec> segments = {SegmentSpec::Flat(30)};
    for (std::size_t i = first; i < std::min(pieces.size(), first + std::min(count, pieces.size())); ++i)
    {
        segments.push_back(pieces[i].Spec());
        segments.push_back(SegmentSpec::Flat(6));
    }
    segments.push_back(SegmentSpec::Flat(30));
    return std::make_shared<const TrackProfile>(TrackProfile::Build(segments));
}

inline std::unique_ptr<RaceSim> RestlessRace(std::shared_ptr<const TrackProfile> track, int runners = 8,
                                             std::uint32_t seed = 7)
{
    std::vector<RaceEntrant> entrants;
    for (int i = 0; i < runners; ++i)
        entrants.push_back({.Name = "",
                            .Sim = std::make_shared<RunnerSim>(MovementParams{}, track),
                            .Input = std::make_shared<RestlessInput>(seed * 100 + i)});
    return std::make_unique<RaceSim>(track, std::move(entrants), seed);
}

// Hands out all kinds in turn, whatever the boxes give. It depends on the tick alone, so a replay gets the same.
inline void HandOutItems(RaceSim& race)
{
    constexpr int Every = 30;
    constexpr int Kinds = static_cast<int>(ItemKind::Door);
    const int runner = race.RaceTick() / Every % static_cast<int>(race.Entrants().size());
    if (!race.Started() || race.RaceTick() % Every != 0)
        return;
    RunnerState& s = race.Entrants()[runner].Sim->State();
    const auto kind = static_cast<ItemKind>(1 + race.RaceTick() / Every % Kinds);
    (ItemKinds::IsDefense(kind) ? s.HeldItem : s.HeldAttack) = kind;
    (ItemKinds::IsDefense(kind) ? s.HeldItemTicks : s.HeldAttackTicks) = 600;
}

inline void StepWithItems(RaceSim& race)
{
    HandOutItems(race);
    race.Step();
}
}
