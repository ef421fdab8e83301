#include "Runner/RunnerFlyer.h"

#include <cmath>
#include <limits>

#include "Core/Meta/Shop/Flyers.h"
#include "Core/Race/RunnerSim.h"
#include "Runner/BalloonBunch.h"
#include "Runner/Rig/CastRig.h"
#include "Runner/Rig/Costumes.h"
#include "Runner/RunnerView.h"

namespace Tornik::Runner
{
namespace
{
constexpr float PreviewHover = 0.32f; // metres

RigClip ClipOf(FlyerPose pose)
{
    return pose == FlyerPose::Sling ? RigClip::Ride : RigClip::Jump;
}
}

void RunnerFlyer::Set(std::string_view id)
{
    const std::string wanted(id.empty() ? Core::Meta::Flyers::Default : id);
    if (wanted == _id && (_flyer || wanted == Core::Meta::Flyers::Default))
        return;
    _id = wanted;
    if (FlyerRig* old = _flyer.Get())
        old->Owner().Destroy();
    _flyer = nullptr;
    LetGo();
    Object* root = _view.Body.RigRoot.Get();
    if (const TemplatePtr made = root ? Costumes::Flyer(wanted) : nullptr)
    {
        Object& flyer = made->Place(*root);
        _flyer = flyer.Get<FlyerRig>();
        _rest = flyer.LocalRotation();
        flyer.SetActive(false);
    }
}

void RunnerFlyer::Attach(CastRig& rig)
{
    _flyer->Attach(rig, _view.Yawed(_rest));
}

// The runner has its hands free.
void RunnerFlyer::LetGo()
{
    if (CastRig* rig = _view.Rig())
    {
        rig->FlyerArms.reset();
        rig->FlyerClip.reset();
    }
}

bool RunnerFlyer::Show()
{
    CastRig* rig = _view.Rig();
    if (!_flyer || !rig)
        return false;
    Attach(*rig);
    rig->FlyerArms = _flyer->Pose();
    rig->FlyerClip.reset();
    if (_flyer->Pose() == FlyerPose::Sling)
        rig->FlyerClip = RigClip::Ride;
    return true;
}

void RunnerFlyer::Release()
{
    if (_flyer)
        _flyer->Release();
    LetGo();
}

void RunnerFlyer::Hide()
{
    if (_flyer)
        _flyer->Clear();
    LetGo();
}

RunnerFlyer::Broken RunnerFlyer::TryBreak()
{
    if (!_flyer || !_flyer->Break())
        return {false, _view.Owner().Position()};
    LetGo();
    return {true, _flyer->Center(), _flyer->BreakStyle()};
}

void RunnerFlyer::Step(const Core::RunnerState& state)
{
    if (!IsVisible() || !_view.Sim())
        return;
    const float highest = _view.Sim()->Params().BalloonHighLift;
    _flyer->SetState(highest > 0 ? state.BalloonFlap / highest : 0, state.BalloonDive > 0 ? 1 : 0);
}

float RunnerFlyer::TopY() const
{
    return IsVisible() ? _flyer->TopY() : -std::numeric_limits<float>::infinity();
}
const Object* RunnerFlyer::Balloons() const
{
    return _bunch ? &_bunch->Owner() : nullptr;
}

// ---- In menus

void RunnerFlyer::BeginPreview(std::string_view id)
{
    Set(id);
    CastRig* rig = _view.Rig();
    _previewRig = rig;
    if (!rig)
        return;
    if (_flyer)
    {
        if (_bunch)
            _bunch->Clear();
        rig->PreviewFlyerArms(_flyer->Pose());
        Attach(*rig);
        return;
    }
    if (!_bunch)
        _bunch = &BalloonBunch::Create(_view.Owner());
    _bunch->Attach(*rig, _view.PrimaryColor());
}

void RunnerFlyer::TickPreview(float time)
{
    CastRig* rig = _view.Rig();
    if (!rig)
        return;
    if (!(_previewRig == rig)) // another character
        BeginPreview(_id);
    rig->PreviewPose(ClipOf(Pose()), 0.4f, CastRig::Face::Win);
    rig->Owner().SetLocalPosition({0, PreviewHover + 0.035f * std::sin(2.2f * time), 0});
    if (!_flyer)
        return;
    rig->FlyerArms = Pose();
    _flyer->SetState(0.5f + 0.5f * std::sin(0.9f * time), 0);
}

void RunnerFlyer::PreviewStill(std::string_view id, const Still& still)
{
    constexpr float step = 1.0f / 30;
    constexpr int settles = 20; // steps
    Set(id);
    CastRig* rig = _view.Rig();
    if (!rig)
        return;
    rig->PreviewPose(ClipOf(Pose()), still.Time, CastRig::Face::Win);
    if (!_flyer)
        return;
    rig->PreviewFlyerArms(Pose());
    Attach(*rig);
    _flyer->SetState(still.Lift, still.Low);
    for (int i = 0; i < settles; ++i)
        _flyer->Step(step);
    if (still.BrokenFor && _flyer->Break())
        for (float time = 0; time < *still.BrokenFor; time += step)
            _flyer->Step(step);
}

void RunnerFlyer::ClearPreview()
{
    Hide();
    if (_bunch)
        _bunch->Clear();
    _previewRig = nullptr;
    if (CastRig* rig = _view.Rig())
    {
        rig->DropFlyerArms();
        rig->Owner().SetLocalPosition({});
    }
}
}
