#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// The one line that tells what has just happened, and goes by itself. Lies in the menu as the label "menu-toast", and
// moves up or down rather than hide a button, and a little rather than hide words.
class ToastView
{
public:
    static constexpr double Seconds = 2.4;

    explicit ToastView(const Ui::Element& root);

    void Show(std::string_view text);         // once the one before could be read
    void Hold(bool holds);                    // what is told waits, as long as nobody would read it
    void Clear();                             // nothing more is told
    void Tick();                              // every frame, after all that may move buttons
    [[nodiscard]] std::string Newest() const; // of those shown and waiting; empty when there is none

private:
    void Put(std::string text);
    void Hide();
    void KeepClear() const;
    [[nodiscard]] double ReadingTime() const;

    Ref<Ui::Label> _label;
    std::deque<std::string> _waiting;
    double _since = -1; // real time in seconds; below 0: nothing is shown
    double _lookAt = 0; // when it looks for buttons again
    bool _isHeld = false;
};
}
