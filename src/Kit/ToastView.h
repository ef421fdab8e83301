#pragma once

#include <string_view>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// The one line that tells what has just happened, and goes by itself. Lies in the menu as the label "menu-toast".
class ToastView
{
public:
    static constexpr double Seconds = 2.4;

    explicit ToastView(const Ui::Element& root);

    void Show(std::string_view text); // takes the place of the one before
    void Tick();                      // every frame

private:
    Ref<Ui::Label> _label;
    double _until = -1; // real time in seconds; below 0: nothing is shown
};
}
