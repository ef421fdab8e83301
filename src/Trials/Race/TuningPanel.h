#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Race/MovementTuning.h"
#include "Engine/Scene/Component.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Race
{
class RaceController;
}

namespace Tornik::UI
{
// Sliders for how runners move, at work at once in the race that runs, and in all later ones until they are put back.
// Only offline: the others of a room move as the game is shipped.
class TuningPanel final : public Component
{
public:
    static constexpr std::string_view Key = "tornik.tuning.v1"; // of what is kept, in the preferences

    explicit TuningPanel(Race::RaceController& race) : _race(race) {}

    void Started() override;
    void Destroyed() override;

private:
    struct Entry
    {
        std::string_view Label; // as it stands: the panel is for who makes the game
        float Low;
        float High;
        float Core::MovementTuning::*Value;
    };
    static const std::array<Entry, 8> Entries;

    [[nodiscard]] static std::optional<Core::MovementTuning> Saved(); // none that can't be read
    static void Save(const Core::MovementTuning& tuning);
    void AddSlider(Ui::Element& rows, const Entry& entry);
    void Reset();

    Race::RaceController& _race;
    Ref<Ui::DocumentRoot> _root;
};
}
