#include <algorithm>
#include <utility>

#include "Base/Build.h"
#include "Base/Format.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Application.h"
#include "Runner/RunnerView.h"
#include "Runner/VaultPose.h"
#include "Services/GameLog.h"

namespace Tornik::Runner
{
namespace
{
constexpr float RespawnHold = 0.18f; // seconds

bool IsBelow(const Object& object, const Object* root)
{
    for (const Object* above = &object; above && root; above = above->Parent())
        if (above == root)
            return true;
    return false;
}
}

// Another element is another character: the old one goes with all that was set on it.
void RunnerView::EnsureRig()
{
    Object* root = Body.RigRoot.Get();
    if (!root || !Body.RigOf)
    {
        Services::GameLog::Warn(Format("RunnerView: rig yok ({0}, sablon {1}, kok {2})", Owner().Name,
                                       Body.RigOf != nullptr, root != nullptr));
        return;
    }
    const TemplatePtr& made = Body.RigOf(_element);
    if (!made)
    {
        Services::GameLog::Warn(Format("RunnerView: rig yok ({0}, {1})", static_cast<int>(_element), Owner().Name));
        return;
    }
    if (CastRig* old = Rig())
        old->Owner().Destroy();
    Object& figure = made->Place(*root);
    _rigRest = figure.LocalRotation();
    _rig = figure.Get<CastRig>();
    _blinking.clear();
    _isBlinkedOut = false;
    figure.SetLocalRotation(RiderBase());
    TurnRigHead();
    if (!Body.RigShadows)
        _rig->CastNoShadows();
    _rig->Rank = _rank;
    UpdateVisibility();
    PaintRig();
    _rig->SetCosmetics(_cosmetics, _cosmeticTints);
    _rig->Cheer = _cheer;
    if (IsDevelopmentBuild())
    {
        const Window& window = Application::Current().Window();
        Services::GameLog::Info(Format("RunnerView: {0} → rig {1} (yaw {2}, bas {3}, ekran {4}x{5})", Owner().Name,
                                       made->Name, _rigYaw, _rig->HeadTurn, window.Width(), window.Height()));
    }
}

// Who runs along the course looks a little to the viewer; who is turned does so anyway.
void RunnerView::TurnRigHead()
{
    if (CastRig* rig = Rig())
        rig->HeadTurn = _rigYaw != 0 ? 0 : Body.HeadTurn;
}

void RunnerView::SetRigYaw(float degrees)
{
    _rigYaw = degrees;
    TurnRigHead();
    if (CastRig* rig = Rig())
        rig->Owner().SetLocalRotation(RiderBase());
}

void RunnerView::DriveRig(const Core::RunnerState& state, float dt)
{
    CastRig* rig = Rig();
    if (!rig)
        return;
    rig->SlopeDegrees = state.Grounded ? SlopeDegreesAt(_sim->Track(), state, state.X) : 0;
    rig->VaultTuck = VaultPose::Tuck(_sim->Track().Profile(), state);
    rig->Apply(state, dt);
    _ride.Step(state, dt);
    _flyer.Step(state);
}

void RunnerView::SetRank(std::int32_t rank)
{
    _rank = rank;
    if (CastRig* rig = Rig())
        rig->Rank = rank;
}

// ---- What it wears

void RunnerView::SetCosmetics(std::vector<std::string> idsBySlot, std::vector<Color> tintsBySlot)
{
    _cosmetics = std::move(idsBySlot);
    _cosmeticTints = std::move(tintsBySlot);
    _blinking.clear();
    if (CastRig* rig = Rig())
        rig->SetCosmetics(_cosmetics, _cosmeticTints);
}

bool RunnerView::Wears(std::string_view id) const
{
    return !id.empty() && std::find(_cosmetics.begin(), _cosmetics.end(), id) != _cosmetics.end();
}

void RunnerView::SetCheer(Core::Meta::CheerKind kind)
{
    _cheer = kind;
    if (CastRig* rig = Rig())
        rig->Cheer = kind;
}

bool RunnerView::IsContactShadow(const Object& object) const
{
    return IsBelow(object, Body.Shadow.Get());
}
bool RunnerView::IsLookExtra(const Object& object) const
{
    const VehicleRig* vehicle = _ride.Vehicle();
    return IsBelow(object, vehicle ? &vehicle->Owner() : nullptr) || IsBelow(object, _flyer.Root()) ||
           IsBelow(object, _flyer.Balloons());
}

// ---- What happens to it

void RunnerView::HitFlash()
{
    if (CastRig* rig = Rig())
        rig->Flash();
}
void RunnerView::RespawnFlash()
{
    if (CastRig* rig = Rig())
        rig->Flash(RespawnHold);
}
void RunnerView::SetSoot(float body, float face)
{
    if (CastRig* rig = Rig())
        rig->SetSoot(body, face);
}

// ---- In menus

void RunnerView::PlayIdleVariation(RigClip clip, float seconds)
{
    _idleVariation = clip;
    _idleVariationLeft = seconds;
}

void RunnerView::TickRigIdle(float dt, float idleClock)
{
    CastRig* rig = Rig();
    if (!rig)
        return;
    const bool isVaried = IsIdleVaried();
    _idleVariationLeft -= dt;
    rig->ApplyIdle(dt, isVaried ? _idleVariation : RigClip::Idle, isVaried ? 0 : idleClock);
}

void RunnerView::SetGroove(float energy, float blend, float playback)
{
    if (CastRig* rig = Rig())
    {
        rig->MenuPlayback = playback;
        rig->SetGroove(energy, blend);
    }
}
void RunnerView::PlayGroove(RigClip clip, float offset)
{
    if (CastRig* rig = Rig())
        rig->PlayGroove(clip, offset);
}
void RunnerView::SetLookYaw(float yaw)
{
    if (CastRig* rig = Rig())
        rig->LookYaw = yaw;
}

void RunnerView::BeginShowcase()
{
    Owner().SetLocalScale(Body.VisualScale);
}
void RunnerView::ShowcaseClip(RigClip clip, float speed01, float dt)
{
    CastRig* rig = Rig();
    if (!rig)
        return;
    rig->ApplyStaged(clip, speed01, dt);
    if (clip == RigClip::Pose || clip == RigClip::Win)
        rig->SetFace(CastRig::Face::Win);
}
}
