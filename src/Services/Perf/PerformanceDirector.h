#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "Base/Event.h"
#include "Base/Task.h"
#include "Engine/Scene/Component.h"
#include "Services/Perf/DeviceTier.h"
#include "Services/Perf/FramePolicy.h"
#include "Services/Perf/PerfTelemetry.h"
#include "Services/Perf/PowerWatch.h"
#include "Services/Perf/QualityApplier.h"
#include "Services/Perf/ThermalGovernor.h"

namespace Tornik::Services::Perf
{
// Fits the game to the device: how much is drawn, and how often, by what the device is, how warm it is and how it fared
// so far. Lives for the whole run.
class PerformanceDirector final : public Component
{
public:
    static PerformanceDirector& Install();
    [[nodiscard]] static PerformanceDirector* Instance(); // none before the start and after the end

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;

    [[nodiscard]] GraphicsChoice Choice() const;
    void SetChoice(GraphicsChoice choice);                           // at once, and in the save
    [[nodiscard]] QualityTier Tier() const;                          // in force
    [[nodiscard]] bool SavesPower() const { return _power.Saves(); } // the device; by itself the game does so too
    [[nodiscard]] std::int32_t ThermalStep() const { return _governor.Step(); }
    [[nodiscard]] bool IsRaceRateReduced() const; // on this device, for good
    [[nodiscard]] std::int32_t ReducedRate() const { return FramePolicy::Reduced(_panelHz); }
    [[nodiscard]] std::int32_t RateOf(FrameContext context) const; // as things are now

    // A race from when its scene is there until the next one loads.
    [[nodiscard]] FrameContext Context() const { return _context; }

    void SetOverride(const std::optional<DeviceOverride>& row); // what the backend knows of this device
    void WatchPower(PowerWatch::Read read);                     // in place of the device's own sensors

private:
    void FollowSave();
    void Apply();
    void PollPower();
    void FollowScene();
    void FollowRate();
    void TuneAfterRace();
    void OnPause(bool isPaused);
    Task<> AskForOverride();

    std::unique_ptr<PowerWatch> _watch;
    PowerReading _power;
    double _nextPoll = 0; // real time, as the next
    double _nextAsk = 0;  // for the override
    ThermalGovernor _governor;
    PerfTelemetry _telemetry;
    FrameContext _context = FrameContext::Menu;
    std::int32_t _panelHz = 60;
    std::int32_t _rate = 0; // frames a second, as last asked for

    std::string _model;
    AutoTier _found; // as far as the backend lets it
    std::optional<DeviceOverride> _override;
    bool _hasAsked = false; // for it, and was answered
    bool _isAsking = false;
    struct Applied
    {
        QualityTier Tier;
        float ThermalScale;
        GraphicsChoice Choice;
        std::int32_t ShortSide; // of the window: a larger one isn't drawn with more pixels
        bool operator==(const Applied&) const = default;
    };
    std::optional<Applied> _applied;

    Subscription _pause;
    Subscription _lowMemory;
};
}
