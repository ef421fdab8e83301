#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Engine/Ui/Element.h"
#include "Kit/QuickTaps.h"

namespace Tornik::UI
{
// Gems are spent by a second press only, within a few seconds of the first.
class PressAgain
{
public:
    static constexpr double Seconds = 3;

    // `changed` runs whenever a button has to read otherwise.
    PressAgain(Ui::Element* host, std::function<void()> changed) : _host(host), _changed(std::move(changed)) {}
    PressAgain(const PressAgain&) = delete;
    PressAgain& operator=(const PressAgain&) = delete;

    [[nodiscard]] bool Press(std::string_view what); // whether this is the second one
    [[nodiscard]] bool IsArmed(std::string_view what) const;
    void Forget();

private:
    Ref<Ui::Element> _host;
    std::function<void()> _changed;
    std::string _what; // was pressed once; empty for nothing
    double _until = 0; // real time
    Ui::Job _end;
    QuickTaps _taps;
};
}
