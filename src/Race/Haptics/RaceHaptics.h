#pragma once

#include <optional>

#include "Engine/Scene/Component.h"
#include "Race/Haptics/HapticRaceWatch.h"

namespace Tornik::Race
{
class RaceController;

// Lets the race be felt, until shortly after the player's finish.
class RaceHaptics final : public Component
{
public:
    explicit RaceHaptics(const RaceController& race) : _race(race) {}

    void Frame() override;
    void Disabled() override;

private:
    const RaceController& _race;
    std::optional<HapticRaceWatch> _watch;
    std::optional<double> _endsAt; // real time in seconds
};
}
