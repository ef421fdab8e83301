#pragma once

#include <array>
#include <cstdint>

#include "Core/Race/RunnerState.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Race
{
// What an item has made of the player, each with a bar that runs out: form, shield, dizziness, embers.
class StatusChips
{
public:
    explicit StatusChips(Ui::Element& root); // the race's document, which outlives the chips

    void Update(const Core::RunnerState& state); // every frame

private:
    struct Chip
    {
        Ui::Element* Box = nullptr; // none where the document has none
        Ui::Element* Icon = nullptr;
        Ui::Label* Name = nullptr;
        Ui::Element* Fill = nullptr;
        float Total = 0;                            // seconds, when it was fullest
        std::int32_t Tenths = -1;                   // shown; -1: not there
        Core::ItemKind Kind = Core::ItemKind::None; // shown
        std::string_view Text;                      // shown
    };
    static void Show(Chip& chip, float left, Core::ItemKind kind, std::string_view text);

    std::array<Chip, 4> _chips;
};
}
