#pragma once

#include "Services/Haptics/HapticPlatform.h"

namespace Tornik::Race
{
// Lets the gamepad that is in use rumble. Its motors only know how strongly they turn now, so a cue is drawn frame by
// frame: what is dull on the slow motor, what is sharp on the fast one.
class GamepadHaptics final : public Services::IHapticPlatform
{
public:
    struct Motors
    {
        float Slow = 0;
        float Fast = 0;

        bool operator==(const Motors&) const = default;
    };
    [[nodiscard]] static Motors At(const Services::HapticCue& cue, float timeMs, float strength);

    void Load(std::span<const Services::HapticCue> cues, const Services::HapticLibrary& library) override;
    [[nodiscard]] bool Supported() const override;
    [[nodiscard]] bool SupportsEscalation() const override { return true; }
    [[nodiscard]] bool CanPlay(std::int32_t slot) const override;
    void Play(std::int32_t slot, std::int32_t step, bool oneShot) override;
    void Escalate(std::int32_t slot, std::int32_t step) override;
    void Stop() override;
    void SetForeground(bool foreground) override;
    void Frame(double now) override;
    [[nodiscard]] std::string Describe() const override { return "gamepad"; }

private:
    void Turn(const Motors& motors);

    std::span<const Services::HapticCue> _cues;
    std::span<const float> _steps; // strengths
    const Services::HapticCue* _playing = nullptr;
    float _strength = 0;
    double _startedAt = 0;
    std::int32_t _pad = -1; // that turns
    Motors _motors;
};
}
