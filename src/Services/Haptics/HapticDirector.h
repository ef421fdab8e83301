#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <span>
#include <vector>

#include "Services/Haptics/HapticCue.h"
#include "Services/Haptics/HapticDirectorTuning.h"

namespace Tornik::Services
{
enum class HapticResult : std::int32_t
{
    Played,
    Escalated,   // was playing already and became stronger
    Unsupported, // no such cue, or no device
    Disabled,    // by the player
    Background,  // the game isn't in front
    Priority,    // something more important plays
    Guard,       // something of the first rank has just ended
    Restart,     // too soon after its last start
    Silent       // the device can't play it, or nothing of it would be felt
};

// What vibrates. A slot is a cue's place, a step the place of a strength in the tuning's Steps.
class IHapticBackend
{
public:
    virtual ~IHapticBackend() = default;

    [[nodiscard]] virtual bool Supported() const = 0;
    [[nodiscard]] virtual bool SupportsEscalation() const = 0;
    [[nodiscard]] virtual bool CanPlay(std::int32_t slot) const = 0;
    virtual void Play(std::int32_t slot, std::int32_t step, bool oneShot) = 0;
    virtual void Escalate(std::int32_t slot, std::int32_t step) = 0;
    virtual void Stop() = 0;
};

namespace HapticSteps
{
[[nodiscard]] std::int32_t Nearest(std::span<const float> steps, float scale); // as the hand feels it: by ratio
}

// Decides on every request whether it's played, and how strongly: what matters is never drowned by what doesn't, and a
// busy race doesn't numb the hand. A refused request changes nothing. `now` is real time in seconds.
class HapticDirector
{
public:
    HapticDirector(std::span<const HapticCue> cues, const HapticDirectorTuning& tuning, IHapticBackend* backend);

    bool Enabled = true;
    bool Foreground = true;
    float Strength = 1;

    HapticResult Request(std::int32_t slot, float scale, double now, bool oneShot = false);
    void Reset(); // silence; what was played lately still counts as played

    [[nodiscard]] std::int32_t SlotCount() const { return static_cast<std::int32_t>(_cues.size()); }
    [[nodiscard]] const HapticCue& Cue(std::int32_t slot) const { return _cues[static_cast<std::size_t>(slot)]; }
    [[nodiscard]] std::int32_t Playing(double now) const { return now < _currentEnd ? _current : -1; }
    [[nodiscard]] float EnergyInWindow(double now) const;

private:
    static constexpr double Never = -std::numeric_limits<double>::infinity();
    struct Spend
    {
        double At = 0;
        float Energy = 0;
    };

    [[nodiscard]] bool IsRestart(std::int32_t slot, double now) const;
    HapticResult Escalate(std::int32_t slot, std::int32_t step, double now);
    [[nodiscard]] std::int32_t StepFor(std::int32_t slot, float scale, double now) const; // -1 = silent
    void Start(std::int32_t slot, std::int32_t step, double now);

    std::span<const HapticCue> _cues;
    HapticDirectorTuning _tuning;
    IHapticBackend* _backend;       // may be null
    std::vector<double> _lastStart; // by slot
    std::array<Spend, 32> _spent{}; // a ring
    std::size_t _nextSpend = 0;
    std::int32_t _current = -1; // slot
    std::int32_t _currentStep = 0;
    double _currentEnd = 0;
    double _firstRankEnd = Never; // of the last cue of priority 0
};
}
