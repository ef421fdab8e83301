#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Core/Lessons/CampDirector.h"
#include "Core/Lessons/CampInputBuffer.h"
#include "Core/Race/RaceSim.h"
#include "Core/Race/RaceSnapshot.h"

namespace Tornik::Core::Lessons
{
// One lesson of the training camp: a race of its own on the lesson's course, with the player in seat 0. After a mistake
// it goes back some seconds. First the coach may show how it's done, in the player's place.
class CampSession
{
public:
    // When the player really pressed, in race ticks; -1 = never.
    struct Presses
    {
        std::int32_t Jump = -1;
        std::int32_t Duck = -1;
    };
    // `presses` is asked after every tick; without it, every move counts as pressed for.
    CampSession(std::shared_ptr<const CampStrip> strip, bool isWarmup, const MovementParams& movement,
                std::shared_ptr<IRunnerInput> player, std::span<const Element> elements,
                std::span<const std::string> names, std::function<Presses()> presses);

    void Begin(double now);
    bool BeginDemo(double now, bool isSkippable); // false: there is none, and the attempt has begun
    bool Step(double now);                        // one tick; false while the race waits for the player
    bool SkipDemo(double now);
    void LapAgain(double now);
    void ReleaseFreeze() { _director->ReleaseFreeze(); }

    [[nodiscard]] const std::shared_ptr<RaceSim>& Race() const { return _race; }
    [[nodiscard]] const CampDirector& Director() const { return *_director; }
    [[nodiscard]] const CampStrip& Strip() const { return *_strip; }
    [[nodiscard]] float SlowScale() const;
    [[nodiscard]] bool DemoActive() const { return _isDemo; }
    [[nodiscard]] bool DemoSkippable() const { return _isDemo && _isSkippable; }
    [[nodiscard]] std::int32_t Rewinds() const { return _rewinds; }

    // ---- The last step
    [[nodiscard]] bool Rewound() const { return _hasRewound; }
    [[nodiscard]] bool GateFailed() const { return _hasFailed; }
    [[nodiscard]] bool DemoEnded() const { return _hasDemoEnded; }
    [[nodiscard]] std::vector<MoveEvent>& Events() { return _events; } // the player's

    [[nodiscard]] static bool ShowsDemo(CampStep step, bool isWarmup, bool isWatched)
    {
        return Meta::Camp::IsLesson(step) && !isWarmup && !isWatched;
    }
    // A script that plays the course well.
    [[nodiscard]] static std::shared_ptr<DemoInput> CoachPilot(const CampStrip& strip);

private:
    struct SourceSwitch;

    [[nodiscard]] RunnerState& State() { return _race->StateOf(0); }
    [[nodiscard]] std::unique_ptr<CampDirector> NewDirector(bool isDemo) const;
    void Load(const RaceSnapshot& snapshot);
    void StepRace(std::int32_t gate, bool isPlayers);
    void Rewind(bool toStart);
    void SaveToRing();
    [[nodiscard]] bool PlanDemo();
    void StepDemo(double now);
    void EndDemo(double now);

    std::shared_ptr<const CampStrip> _strip;
    bool _isWarmup;
    std::function<Presses()> _presses;
    std::shared_ptr<SourceSwitch> _source;
    std::shared_ptr<CampInputBuffer> _buffer;
    std::shared_ptr<RaceSim> _race;
    std::unique_ptr<CampDirector> _director;
    MoveTracker _moves;
    std::vector<MoveEvent> _events;

    RaceSnapshot _start;
    std::array<RaceSnapshot, 8> _ring; // of the last seconds
    std::size_t _ringHead = 0;
    std::int32_t _ringTick = -1;
    std::int32_t _rewinds = 0;
    bool _hasRewound = false;
    bool _hasFailed = false;
    bool _hasDemoEnded = false;

    RaceSnapshot _demoStart;
    std::int32_t _demoEnd = 0; // race tick
    bool _isDemo = false;
    bool _isSkippable = false;
};
}
