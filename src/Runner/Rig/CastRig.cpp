#include "Runner/Rig/CastRig.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Race/RunnerState.h"
#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Runner/Menu/MenuMotion.h"
#include "Runner/Rig/CheerClips.h"

namespace Tornik::Runner
{
using Core::ItemKind;

namespace
{
constexpr std::int32_t LastRank = 4; // from it on nobody cheers
constexpr float CastSeconds = 0.33f;
constexpr float LandSeconds = 0.22f;
constexpr float MaxPlayback = 2;
constexpr float Moving = 0.5f; // metres a second
constexpr float StillStride = 0.62f;
constexpr float DizzyReference = 10.5f;
constexpr float RaceScale = 1.25f; // of figures in a race, for which strides are made

constexpr int BaseLayer = 0;
constexpr int GrooveLayer = 1;
constexpr int GrooveLayerB = 2;

AnimationState StateOf(RigClip clip)
{
    return RigClipNames[static_cast<std::size_t>(clip)];
}

// Sadness is seen in the face, in menus too.
CastRig::Face FaceIn(RigClip clip)
{
    return clip == RigClip::Lose ? CastRig::Face::Hit : CastRig::Face::Win;
}
}

void CastRig::Created()
{
    if (Animator* player = _build.Player.Get())
        player->SleepsUnseen = true;
    for (const auto& face : _build.Faces)
        if (Object* object = face.Get())
            for (Renderer* renderer : object->GetAllBelow<Renderer>(Object::Which::All))
                renderer->CastsShadows = false;
    for (const auto& piece : _build.Cosmetics)
        if (Object* object = piece.Get())
            _pieces.push_back({object, object->Name.substr(std::min<std::size_t>(object->Name.size(), 4))});
    FindBones();
    FindRenderers();
}

void CastRig::Enabled()
{
    _blinkTimer = _build.Is.BlinkEvery * (0.4f + 0.6f * Random::Value());
}

// ---- In a race

void CastRig::Apply(const Core::RunnerState& state, float dt)
{
    _isCalm = false;
    _viewDt = dt;
    NoticeChanges(state);
    const Choice choice = ChooseFor(state);
    Play(choice.Is);
    _isRunning = (choice.Is == Clip::Run || choice.Is == Clip::Dizzy) && state.Grounded;
    SetStride(state.Speed / MaxSpeed);
    SetPlayback(state.Speed);
    TickBlink(dt, choice.Shows);
}

void CastRig::NoticeChanges(const Core::RunnerState& state)
{
    const double now = Clock::Frame().Game;
    const bool wasGrounded = std::exchange(_wasGrounded, state.Grounded);
    if (state.Grounded && !wasGrounded && state.Speed > Moving)
        _landUntil = now + static_cast<double>(LandSeconds);

    const bool isStunned = state.StunRemaining > 0;
    _isHanging = state.HangFerry >= 0 && !isStunned && !state.Finished;
    const bool hasCrashed = std::exchange(_seenObstacleHits, state.ObstacleHits) != state.ObstacleHits;
    if (!std::exchange(_isStunned, isStunned) && isStunned)
        _hitClip = hasCrashed ? Clip::Tumble : Clip::Hit;
}

void CastRig::CastSkill()
{
    _castUntil = Clock::Frame().Game + static_cast<double>(CastSeconds);
}

CastRig::Choice CastRig::ChooseFor(const Core::RunnerState& state)
{
    const double now = Clock::Frame().Game;
    if (!state.Finished)
        _finishedAt = -1;
    if (state.Finished)
        return Rank < LastRank ? Choice{FinishClip(), Face::Win} : Choice{Clip::Lose, Face::Hit};
    if (_isStunned)
        return {StunClip.value_or(_hitClip), Face::Hit};
    if (_isHanging || RideStance == VehicleStance::Stand)
        return {Clip::Board, Face::Win};
    if (RideStance != VehicleStance::None || state.SledRemaining > 0)
        return {Clip::Ride, Face::Win};
    if (state.SlipRemaining > 0 && state.Grounded)
        return {Clip::Slip, Face::Hit};
    if (now < _castUntil && state.Grounded)
        return {Clip::Cast, Face::Win};
    if (FlyerClip && state.Transformation == ItemKind::Balloon)
        return {*FlyerClip, Face::Win};
    if (!state.Grounded)
        return {AirClip(state), state.JumpsUsed > 1 ? Face::Win : Face::Run};
    if (state.Sliding)
        return {Clip::Slide, Face::Run};
    if (now < _landUntil)
        return {Clip::Land, Face::Run};
    if (state.Speed > Moving && state.DizzyRemaining > 0)
        return {Clip::Dizzy, Face::Dizzy};
    if (state.Speed > Moving)
        return {Clip::Run, state.BoostRemaining > 0 ? Face::Win : Face::Run};
    return {Clip::Idle, Face::Run};
}

RigClip CastRig::AirClip(const Core::RunnerState& state)
{
    return state.Slamming ? Clip::Slam : state.JumpsUsed < 2 ? Clip::Jump : Clip::Flip;
}

RigClip CastRig::FinishClip()
{
    const double now = Clock::Frame().Game;
    if (_finishedAt < 0)
        _finishedAt = now;
    const bool goesOn = CheerClips::Loops(Cheer) || now - _finishedAt < static_cast<double>(CheerClips::Seconds(Cheer));
    return goesOn ? CheerClips::Clip(Cheer) : Clip::Win;
}

float CastRig::RunPlayback(float speed) const
{
    return std::clamp(speed / _build.Is.RunSpeed, 0.0f, MaxPlayback);
}

// Whoever steps steps as fast as the ground goes by: the feet stay where they come down.
void CastRig::SetPlayback(float speed)
{
    Animator* player = _build.Player.Get();
    if (!player)
        return;
    player->PlaybackSpeed = Held()                 ? 0
                            : _clip == Clip::Run   ? RunPlayback(speed)
                            : _clip == Clip::Dizzy ? std::clamp(speed / DizzyReference, 0.0f, MaxPlayback)
                                                   : 1;
}

void CastRig::SetStride(float speed01)
{
    if (Animator* player = _build.Player.Get())
        player->SetValue("Speed", Clamp01(speed01));
}

// ---- In menus

void CastRig::ApplyIdle(float dt, Clip clip, float idleClock)
{
    _isCalm = true;
    Play(clip, MenuFade, clip == Clip::Idle ? idleClock : 0);
    if (Animator* player = _build.Player.Get())
        player->PlaybackSpeed = MenuPlayback;
    TickBlink(dt, FaceIn(clip));
}

void CastRig::ApplyStaged(Clip clip, float speed01, float dt)
{
    Play(clip);
    _isRunning = false;
    SetStride(speed01);
    // It is moved by its owner, who may be of any size: the steps follow what it really does.
    const float size = std::max(Owner().WorldScale().X / RaceScale, 0.01f);
    const float speed = std::abs(_lastSpeed.X) / size;
    if (Animator* player = _build.Player.Get())
        player->PlaybackSpeed = clip == Clip::Run && speed > Moving ? RunPlayback(speed) : 1;
    TickBlink(dt, clip == Clip::Talk ? Face::Win : Face::Run);
}

void CastRig::PreviewPose(Clip clip, float normalizedTime, Face face)
{
    Animator* player = _build.Player.Get();
    if (!player)
        return;
    _clip = clip;
    _hasStarted = true;
    SetStride(StillStride);
    player->Play(StateOf(clip), BaseLayer, normalizedTime);
    player->Update(0);
    TurnHead();
    MakeTailRoom();
    SetFace(face);
}

void CastRig::SetGroove(float energy, float blend)
{
    Animator* player = _build.Player.Get();
    if (!player || player->LayerCount() <= GrooveLayer)
        return;
    if (player->LayerCount() <= GrooveLayerB)
    {
        player->SetLayerWeight(GrooveLayer, Clamp01(energy));
        return;
    }
    const auto weights = MenuMotion::GrooveWeights(energy, blend, _isGrooveOnTop);
    player->SetLayerWeight(GrooveLayer, weights.Bottom);
    player->SetLayerWeight(GrooveLayerB, weights.Top);
}

// The new groove starts on the other layer, while the old one fades.
void CastRig::PlayGroove(Clip clip, float offset)
{
    Animator* player = _build.Player.Get();
    if (!player || !player->IsRunning() || player->LayerCount() <= GrooveLayer)
        return;
    if (player->LayerCount() > GrooveLayerB)
        _isGrooveOnTop = !_isGrooveOnTop;
    player->PlayAt(StateOf(clip), _isGrooveOnTop ? GrooveLayerB : GrooveLayer, offset);
}

float CastRig::StateTime(int layer, Clip clip) const
{
    if (layer == GrooveLayer && _isGrooveOnTop)
        layer = GrooveLayerB;
    const Animator* player = _build.Player.Get();
    if (!player || !player->IsRunning() || layer < 0 || layer >= player->LayerCount())
        return -1;
    const Animator::Status status = player->GetStatus(layer);
    if ((status.IsFading ? status.Next : status.Current) != StateOf(clip))
        return -1;
    return status.IsFading ? status.NextTime : status.CurrentTime;
}

// ---- Clips and faces

void CastRig::Play(Clip clip, float fade, float offset)
{
    if (_clip == clip && _hasStarted)
        return;
    _clip = clip;
    const bool isFirst = !std::exchange(_hasStarted, true);
    Animator* player = _build.Player.Get();
    if (!player || !player->IsRunning())
        return;
    if (isFirst && offset > 0)
        player->PlayAt(StateOf(clip), BaseLayer, offset);
    else
        player->CrossFade(StateOf(clip), fade, BaseLayer, offset);
}

void CastRig::Hold(float seconds)
{
    _holdUntil = std::max(_holdUntil, Clock::Frame().Real + static_cast<double>(seconds));
}
bool CastRig::Held() const
{
    return Frozen || Clock::Frame().Real < _holdUntil;
}

void CastRig::SetVisible(bool on)
{
    if (Owner().IsActive() == on)
        return;
    Owner().SetActive(on);
    if (on)
        _hasStarted = false;
}

void CastRig::SetFace(Face face)
{
    const auto index = static_cast<std::size_t>(face);
    const Object* shown = _build.Faces[index].Get();
    if (face == _face && shown && shown->IsActive())
        return;
    _face = face;
    for (std::size_t i = 0; i < FaceCount; ++i)
        if (Object* object = _build.Faces[i].Get(); object && object->IsActive() != (i == index))
            object->SetActive(i == index);
}

// In a race a blink covers the ordinary face alone; in menus they grin all the time.
void CastRig::TickBlink(float dt, Face wanted)
{
    _blinkTimer -= dt;
    if (_blinkTimer <= 0)
    {
        _isBlinking = !_isBlinking;
        const double turns = 0.37 * Clock::Frame().Game;
        const auto chance = static_cast<float>(turns - std::floor(turns));
        _blinkTimer = _isBlinking ? _build.Is.BlinkSeconds : _build.Is.BlinkEvery * (0.7f + 0.6f * chance);
    }
    SetFace(_isBlinking && (wanted == Face::Run || (_isCalm && wanted == Face::Win)) ? Face::Blink : wanted);
}

// ---- Places

Object* CastRig::Socket(CastSocket socket) const
{
    const auto index = static_cast<std::size_t>(socket);
    return index < SocketCount ? _build.Sockets[index].Get() : nullptr;
}
Object* CastRig::Foot(int index) const
{
    return index >= 0 && index < static_cast<int>(FootCount) ? _build.Feet[static_cast<std::size_t>(index)].Get()
                                                             : nullptr;
}

Vec3 CastRig::HeadWorld() const
{
    const Object* head = _build.Head.Get();
    return head ? head->Position() : Owner().Position() + Vec3::Up();
}

float CastRig::BodyHeight() const
{
    constexpr float overTheBone = 0.44f; // metres: the bone is in the middle of the head
    constexpr float usual = 1.4f;
    const Object* head = _build.Head.Get();
    const Object* foot = Foot(0);
    return head && foot ? head->Position().Y - foot->Position().Y + overTheBone : usual;
}
}
