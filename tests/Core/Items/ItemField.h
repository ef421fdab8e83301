/*
 * Sets up a real race on a flat track for item tests and lets them steer it tick by tick. Each
 * runner reads its input from a pad that the field also holds, so a test changes a pad and steps
 * the race to make a runner act.
 */
#pragma once

#include <memory>
#include <vector>

#include "Core/Items/ItemSystem.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Core
{
// Runners of a race that has just begun. They do what a test tells them and otherwise just run.
class ItemField
{
public:
    explicit ItemField(int runners, std::vector<SegmentSpec> segments = {SegmentSpec::Flat(1200)},
                       std::uint32_t seed = 1)
        : _pads(runners)
    {
        const auto track = std::make_shared<const TrackProfile>(TrackProfile::Build(segments));
        std::vector<RaceEntrant> entrants;
        for (auto& pad : _pads)
        {
            // Must exist before the entrant is made, as both share this one pad.
            pad = std::make_shared<Pad>();
            entrants.push_back({.Name = "", .Sim = std::make_shared<RunnerSim>(MovementParams{}, track), .Input = pad});
        }
        Race = std::make_unique<RaceSim>(track, std::move(entrants), seed);
        // Steps through the time before the start, so items are tried in a running race.
        Run(RaceSim::StartTick);
        // Comes after the steps, so that all runners are level at 100 whatever happened before.
        for (int i = 0; i < runners; ++i)
            Put(i, 100);
    }

    RunnerState& At(int runner) { return Race->Entrants()[runner].Sim->State(); }
    ItemSystem& Items() { return Race->Items(); }
    void Put(int runner, float x) { At(runner).X = x; }
    void Run(int ticks)
    {
        for (int i = 0; i < ticks; ++i)
            Race->Step();
    }
    // Presses for one tick, which it runs.
    void Press(int runner, const RunnerInputFrame& frame)
    {
        _pads[runner]->Frame = frame;
        Run(1);
        // Cleared again, or the button would be pressed anew in each later tick.
        _pads[runner]->Frame = {};
    }
    void Use(int runner, ItemKind kind)
    {
        // Defenses and attacks have a slot and a button each. The item replaces whatever the slot
        // held, and the matching button uses it within the same tick.
        const bool defense = ItemKinds::IsDefense(kind);
        (defense ? At(runner).HeldItem : At(runner).HeldAttack) = kind;
        Press(runner, {.ItemPressed = defense, .AbilityPressed = !defense});
    }
    void Duck(int runner) { Press(runner, {.SlidePressed = true}); }

    std::unique_ptr<RaceSim> Race;

private:
    struct Pad : IRunnerInput
    {
        RunnerInputFrame Next(const RunnerState&, const TrackQuery&, std::int32_t) override { return Frame; }
        RunnerInputFrame Frame;
    };
    std::vector<std::shared_ptr<Pad>> _pads;
};
}
