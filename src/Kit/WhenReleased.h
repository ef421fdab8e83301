#pragma once

#include <functional>
#include <utility>

#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
// Nothing may change under the player's finger: what is built anew waits until it is lifted.
class WhenReleased
{
public:
    WhenReleased() = default;
    ~WhenReleased() { _later.Cancel(); }
    WhenReleased(const WhenReleased&) = delete;
    WhenReleased& operator=(const WhenReleased&) = delete;

    // Now, or as soon as nothing in the element is pressed. Only the last one that waits is done.
    void Do(Ui::Element& in, std::function<void()> act)
    {
        constexpr std::int64_t LookMs = 50;
        _later.Cancel();
        if (in.FindClass("ui-active"))
            _later = in.After(LookMs, [this, &in, act = std::move(act)] { Do(in, act); });
        else
            act();
    }

private:
    Ui::Job _later;
};
}
