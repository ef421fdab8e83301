#pragma once

#include "Engine/Scene/Template.h"

namespace Tornik::Runner
{
// The spinning top that flies out from under whom it has tripped.
class TopacKick final : public Component
{
public:
    // Below the parent of all runners, so that it flies free of them. Hidden.
    static TopacKick& Create(Object& world, const Template& top);

    void Play(Vec3 feet, float side); // side: where the hit came from, 1 or -1
    void Hide();
    [[nodiscard]] bool Visible() const { return _isFlying; }
    void Step(float dt);

    void LateFrame() override;

private:
    Vec3 _velocity;
    float _time = 0;
    float _side = 1;
    float _spin = 0;       // degrees about its own axis
    float _tumble = 0;     // and of that axis
    float _center = 0.55f; // metres above its tip
    bool _isFlying = false;
};
}
