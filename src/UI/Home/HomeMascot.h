#pragma once

#include "Core/Race/Element.h"
#include "Runner/Rig/CastRig.h"

namespace Tornik::Services
{
struct ElementTheme;
}

namespace Tornik::UI
{
// The player's own character on the home stage. It breathes and blinks, and shows that it is glad when something good
// happens. Its object stands where the feet are.
class HomeMascot final : public Component
{
public:
    void SetElement(Core::Element element, const Services::ElementTheme& theme);
    void Entrance() { Act(Runner::RigClip::Pose, 1.2f); }
    void ShowOff() { Act(Runner::RigClip::DanceSpin, 2); }
    void Poke() { Act(Runner::RigClip::Win, 1.2f); }
    void Cheer() { Act(Runner::RigClip::Win, 2); }
    void Frame() override;

private:
    void Act(Runner::RigClip clip, float seconds);

    Ref<Runner::CastRig> _rig;
    Runner::RigClip _clip = Runner::RigClip::Idle;
    float _clipLeft = 0; // seconds until it only stands again
};
}
