#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// Lives in a clan by itself, for OnlineTrial: one player founds it, the other one finds it. They talk, answer, set a
// date and meet in its room; later they open the chest that the race has filled, and leave.
class ClanVisit
{
public:
    using Press = std::function<bool(const Ui::Element*)>; // as a finger would; false when it isn't there

    ClanVisit(bool isFounder, Press press) : _isFounder(isFounder), _press(std::move(press)) {}

    void Go(bool hasRaced); // one step on, from wherever the menu is
    [[nodiscard]] bool IsOver() const { return _hasLeft; }
    [[nodiscard]] std::int32_t Done() const { return _said + _answered + _opened + _hasLeft; } // of four things

private:
    bool Tap(std::string_view name);
    bool TapPart(std::string_view host, std::string_view partClass); // the first one
    void Found();
    void Type(std::string_view field, std::string_view text);
    void Talk();
    void Leave();

    const bool _isFounder;
    const Press _press;
    bool _said = false;
    bool _answered = false;
    bool _opened = false;
    bool _hasLeft = false;
};
}
