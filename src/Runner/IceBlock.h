#pragma once

#include "Engine/Scene/Object.h"

namespace Tornik::Runner
{
// The ice around a frozen runner. It pops into place, a little too large at first.
class IceBlock final : public Component
{
public:
    static IceBlock& Create(Object& parent); // hidden

    void Show(float height); // of the body inside, metres
    void Hide();
    [[nodiscard]] bool Visible() const { return _isShown; }
    void Step(float dt);

    void LateFrame() override;

private:
    float _time = 0; // seconds since it was shown
    float _size = 1.4f;
    bool _isShown = false;
};
}
