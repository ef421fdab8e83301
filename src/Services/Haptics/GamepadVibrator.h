#pragma once

#include <array>

#include "Base/Stopwatch.h"
#include "Services/Haptics/IHapticPlugin.h"

namespace Tornik::Services
{
// The gamepad in use as a device that vibrates: what is dull on its slow motor, what is sharp on its fast one. The
// motors only know how strongly they turn now, so an effect is played frame by frame.
class GamepadVibrator final : public Services::IHapticPlugin
{
public:
    std::vector<std::int32_t> Init(std::span<const float> steps) override;
    std::int32_t RegisterPulse(std::int32_t slot, std::int64_t ms) override;
    std::int32_t RegisterWaveform(std::int32_t slot, std::span<const std::int64_t> timings,
                                  std::span<const std::int32_t> amplitudes) override;
    std::int32_t RegisterComposition(std::int32_t, std::span<const Services::HapticPrimitive>, std::span<const float>,
                                     std::span<const std::int32_t>) override
    {
        return 0; // it has no primitives
    }
    std::int32_t RegisterEnvelope(std::int32_t slot, std::span<const float> intensities,
                                  std::span<const float> sharpness, std::span<const std::int64_t> durations,
                                  float initialSharpness) override;
    void Play(std::int32_t slot, std::int32_t step) override;
    void Stop() override;
    void DiagBeginRace() override;
    [[nodiscard]] std::vector<std::int64_t> Diag() const override { return {_diag.begin(), _diag.end()}; }

    void Strengthen(std::int32_t step); // what plays
    void Frame(double now);             // seconds of real time

private:
    struct Point // between two of them it goes straight
    {
        float Ms = 0;
        float Intensity = 0;
        float Sharpness = 0.5f;
    };
    using Effect = std::vector<Point>;
    struct Motors
    {
        float Slow = 0;
        float Fast = 0;

        bool operator==(const Motors&) const = default;
    };

    std::int32_t Keep(std::int32_t slot, Effect effect, const Stopwatch& watch);
    [[nodiscard]] Motors At(float ms) const;
    void Turn(const Motors& motors);
    void NoteLength();

    std::vector<float> _steps;
    std::vector<Effect> _effects; // by slot
    const Effect* _playing = nullptr;
    float _strength = 0;
    double _startedAt = 0;
    std::int32_t _pad = -1; // that turns
    Motors _motors;
    std::array<std::int64_t, Measures> _diag{};
};
}
