#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Base/Task.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
// What a tour has found on the screens that it has judged.
struct FitReport
{
    std::string Text;
    std::vector<std::string> Faults; // for the tour's end
    std::int32_t Findings = 0;       // with those that are no faults

    // Judges this frame, and leaves its picture in the game's data folder.
    Task<> Judge(Ref<Ui::Element> root, std::string label, std::string picture);
    [[nodiscard]] std::string Totals() const; // the last lines
};
}
