#pragma once

#include "Services/Haptics/GamepadVibrator.h"
#include "Services/Haptics/HapticAndroidPlatform.h"

namespace Tornik::Services
{
// Lets the gamepad that is in use rumble. It may come and go at any time.
class GamepadHaptics final : public Services::HapticAndroidPlatform
{
public:
    GamepadHaptics() : GamepadHaptics(std::make_shared<GamepadVibrator>()) {}

    [[nodiscard]] bool Supported() const override;
    [[nodiscard]] bool CanPlay(std::int32_t slot) const override;
    [[nodiscard]] bool SupportsEscalation() const override { return true; }
    void Escalate(std::int32_t, std::int32_t step) override { _vibrator->Strengthen(step); }
    void Frame(double now) override { _vibrator->Frame(now); }
    [[nodiscard]] std::string Describe() const override { return "gamepad, " + HapticAndroidPlatform::Describe(); }

private:
    explicit GamepadHaptics(const std::shared_ptr<GamepadVibrator>& vibrator)
        : HapticAndroidPlatform(vibrator), _vibrator(vibrator)
    {
    }

    std::shared_ptr<GamepadVibrator> _vibrator;
};
}
