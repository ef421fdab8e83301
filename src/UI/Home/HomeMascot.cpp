#include "UI/Home/HomeMascot.h"

#include "Engine/Clock.h"
#include "Runner/Rig/RigTemplates.h"
#include "Services/ElementThemes.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
using Runner::RigClip;

namespace
{
constexpr float Scale = 2.2f;
}

void HomeMascot::SetElement(Core::Element element, const Services::ElementTheme&)
{
    if (_rig)
        _rig->Owner().Destroy();
    const auto& figure = Runner::RigTemplate(element);
    if (!figure)
        return;
    Object& placed = figure->Place(Owner());
    placed.SetLocalScale(placed.LocalScale() * Scale);
    _rig = placed.Get<Runner::CastRig>();
}

void HomeMascot::Act(RigClip clip, float seconds)
{
    if (Services::MotionSettings::Reduced())
        return;
    _clip = clip;
    _clipLeft = seconds;
}

void HomeMascot::Frame()
{
    if (!_rig)
        return;
    const float dt = Clock::Frame().GameDelta;
    _clipLeft -= dt;
    if (_clipLeft <= 0)
        _clip = RigClip::Idle;
    _rig->MenuPlayback = Services::MotionSettings::Reduced() ? 0.0f : 1.0f;
    _rig->ApplyIdle(dt, _clip);
}
}
