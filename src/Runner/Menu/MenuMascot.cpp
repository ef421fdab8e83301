#include "Runner/Menu/MenuMascot.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Engine/Render/Rendering.h"
#include "Runner/Menu/MenuMotion.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/ElementThemes.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Runner
{
namespace
{
constexpr float IdleLoopSeconds = 4;
constexpr float StretchAfter = 45; // seconds without a touch
constexpr float StretchSeconds = 1.7f;
constexpr float PoseSeconds = 1.2f;
constexpr float WaveSeconds = 1.7f;
constexpr float SpinSeconds = 0.9f;

constexpr float Breath = 0.02f;      // of its height
constexpr float IdleGroove = 0.005f; // of its height, on every beat
constexpr float DanceGroove = 0.01f;
constexpr float SwayYaw = 11; // degrees
constexpr float FacingTheViewer = 55;
constexpr float RideTurn = -48; // shows the vehicle from its side
constexpr float FigureFade = 0.6f;
constexpr float EnergyUp = 0.38f;
constexpr float EnergyDown = 0.68f;
constexpr float EnergyGone = 0.2f; // when there is something else to do
constexpr float OwnBeatSeconds = 0.5f;

constexpr Color DimTint = {0.16f, 0.14f, 0.22f, 0.6f};
}

MenuMascot& MenuMascot::Place(Object& parent, const std::string& name)
{
    Object& object = parent.AddChild(name);
    object.SetLocalScale(MenuScale);
    auto& mascot = object.Add<MenuMascot>();
    Object& runner = RunnerTemplate()->Place(object);
    auto& view = *runner.Get<RunnerView>();
    runner.SetLocalPosition({0, view.Body.HalfHeight - FeetPerScale, 0});
    mascot.View = &view;
    return mascot;
}

MenuMascot& MenuMascot::PlaceOn(Object& spot)
{
    MenuMascot& mascot = Place(spot);
    mascot.StandAt(spot.Position());
    return mascot;
}

MenuMascot& MenuMascot::MakeAnother(Object& parent, const std::string& name) const
{
    MenuMascot& other = Place(parent, name);
    other._baseScale = _baseScale;
    other.Owner().SetLocalScale(_baseScale);
    other.Fidgets = Fidgets;
    return other;
}

void MenuMascot::Created()
{
    const double now = Clock::Frame().Game;
    _lastTouch = now;
    _danceAt = now + static_cast<double>(Random::Between(10.0f, 15.0f));
    _waveAt = now + static_cast<double>(Random::Between(2.0f, 6.0f));
    _breathClock = Random::Between(0.0f, IdleLoopSeconds);
    _look = HeadLook(static_cast<std::uint32_t>(Random::Between(0, std::numeric_limits<int>::max())));
    _music = Services::ServiceLocator::TryGet<Services::Audio::AudioDirector>();
    _baseScale = Owner().LocalScale();
    _basePlace = Owner().LocalPosition();
}

void MenuMascot::Started()
{
    if (Fidgets)
        _shadows.emplace();
}

void MenuMascot::Disabled()
{
    _posesAfterSpin = false;
    _hopTime = -1;
    _spinLeft = 0;
}

void MenuMascot::Destroyed()
{
    _shadows.reset();
}

// ---- What it does

void MenuMascot::Hop()
{
    if (_hopTime < 0 && !Services::MotionSettings::Reduced())
        _hopTime = 0;
}

void MenuMascot::Touch()
{
    _lastTouch = Clock::Frame().Game;
    _hasStretched = false;
}

void MenuMascot::Poke()
{
    Hop();
    Touch();
}

void MenuMascot::Cheer()
{
    if (Dropping())
    {
        _afterDrop = &MenuMascot::Cheer;
        return;
    }
    Poke();
    StartRoutine(2);
}

void MenuMascot::ShowOff()
{
    Touch();
    _spinLeft = SpinSeconds;
    _posesAfterSpin = true;
}

void MenuMascot::Entrance()
{
    PlayCheer(RigClip::Pose, PoseSeconds);
}

void MenuMascot::PlayClip(RigClip clip, float seconds)
{
    Touch();
    Play(clip, seconds);
}

// A dance would hide it.
void MenuMascot::Play(RigClip clip, float seconds)
{
    _dance.Stop();
    if (View)
        View->PlayIdleVariation(clip, seconds);
}

void MenuMascot::PlayCheer(RigClip clip, float seconds)
{
    Hop();
    PlayClip(clip, seconds);
}

void MenuMascot::DropIn(float height, float seconds, bool withEntrance)
{
    _dropTime = 0;
    _dropHeight = height;
    _dropSeconds = std::max(seconds, 0.05f);
    _afterDrop = withEntrance ? &MenuMascot::Entrance : &MenuMascot::Hop;
    Owner().SetLocalPosition(_basePlace + Vec3{0, height, 0});
    Play(RigClip::Jump, seconds);
}

void MenuMascot::Land()
{
    _dropSeconds = 0;
    _hopTime = -1;
    Owner().SetLocalPosition(_basePlace);
}

// ---- How it looks

void MenuMascot::SetElement(Core::Element element, const Services::ElementTheme& theme)
{
    _element = element;
    if (!View)
        return;
    View->SetRigYaw(FacingTheViewer);
    View->SetElement(element, theme);
}

void MenuMascot::SetCosmetics(const std::vector<std::string>& idsBySlot, const std::vector<Color>& tintsBySlot)
{
    _cosmetics.clear();
    for (std::size_t i = 0; i < idsBySlot.size(); ++i)
        _cosmetics += (i ? "," : "") + idsBySlot[i];
    if (View)
        View->SetCosmetics(idsBySlot, tintsBySlot);
}

void MenuMascot::SetBody(Color color)
{
    if (View)
        View->SetBaseColor(color);
}

void MenuMascot::SetDim(bool isDim)
{
    if (View)
        View->SetStatus(isDim ? DimTint : Color::Clear(), Color::Black());
}

void MenuMascot::ShowFlyer(std::string_view id)
{
    if (id == _flyer)
        return;
    _flyer = id;
    if (!View)
        return;
    if (id.empty())
    {
        View->Flyer().ClearPreview();
        return;
    }
    _previewTime = 0;
    View->Flyer().BeginPreview(id);
    Hop();
}

void MenuMascot::ShowVehicle(std::string_view id)
{
    if (id == _vehicle)
        return;
    _vehicle = id;
    if (!View)
        return;
    if (id.empty())
    {
        View->Ride().ClearPreview();
        return;
    }
    _previewTime = 0;
    Hop();
}

std::string MenuMascot::LookKey() const
{
    return std::string(Core::ElementNames[static_cast<std::size_t>(_element)]) + "|" + _cosmetics + "|" + _vehicle +
           "|" + _flyer;
}

// ---- Where it is

void MenuMascot::MoveTo(Vec3 world)
{
    _basePlace = Owner().Parent() ? Owner().Parent()->ToLocal(world) : world;
    Owner().SetLocalPosition(_basePlace);
}
void MenuMascot::StandAt(Vec3 feetWorld)
{
    MoveTo(feetWorld + Vec3{0, FeetPerScale * RestScale(), 0});
}
Vec3 MenuMascot::Spot() const
{
    return Owner().Parent() ? Owner().Parent()->ToWorld(_basePlace) : _basePlace;
}
Vec3 MenuMascot::Feet() const
{
    return Spot() - Vec3{0, FeetPerScale * RestScale(), 0};
}
float MenuMascot::RestScale() const
{
    return (Owner().Parent() ? Owner().Parent()->WorldScale().Y : 1) * _baseScale.Y;
}
Vec3 MenuMascot::HeadWorld() const
{
    return View ? View->HeadWorld() : Owner().Position() + Vec3::Up();
}
std::optional<float> MenuMascot::MeasureHead() const
{
    const CastRig* rig = View ? View->Rig() : nullptr;
    if (!rig || !rig->Owner().IsActiveInScene())
        return std::nullopt;
    return WorldBoundsOf(rig->Owner()).Max.Y - Owner().Position().Y;
}
bool MenuMascot::IsLookExtra(const Object& object) const
{
    return View && View->IsLookExtra(object);
}
bool MenuMascot::IsContactShadow(const Object& object) const
{
    return View && View->IsContactShadow(object);
}

// ---- The music

double MenuMascot::Beat() const
{
    return _music ? _music->MenuBeat() : _ownBeat;
}
float MenuMascot::BeatSeconds() const
{
    return _music ? static_cast<float>(_music->MenuBeatSeconds()) : OwnBeatSeconds;
}

void MenuMascot::StartRoutine(int figures)
{
    const double now = Clock::Frame().Game;
    _dance.Start(figures, Beat(), Random::Value());
    _danceAt = now + static_cast<double>(Random::Between(20.0f, 30.0f));
    BeginFigure();
    if (_energy.Value < 0.05f)
        _figureSince = -1; // it comes in with the energy
}

void MenuMascot::BeginFigure()
{
    _figureSince = Clock::Frame().Game;
    const auto inBar = static_cast<float>(MenuMotion::InBar(Beat(), DanceRoutine::BarBeats));
    if (View)
        View->PlayGroove(_dance.Figure(),
                         MenuMotion::GroovePlayback(static_cast<double>(BeatSeconds())) * inBar * BeatSeconds());
}

void MenuMascot::TickRoutine(double now)
{
    if (_dance.IsRunning())
    {
        if (_dance.Tick(Beat()))
            BeginFigure();
    }
    else if (!_hasStretched && now - _lastTouch > static_cast<double>(StretchAfter))
    {
        _hasStretched = true;
        Play(RigClip::Stretch, StretchSeconds);
    }
    else if (View && View->IsIdleVaried()) // what it was asked to do comes before its own ideas
        return;
    else if (now >= _danceAt && _hopTime < 0 && _spinLeft <= 0)
        StartRoutine(Random::Between(2, 4));
    else if (now >= _waveAt)
    {
        _waveAt = now + static_cast<double>(Random::Between(8.0f, 14.0f));
        Play(RigClip::Wave, WaveSeconds);
    }
}

void MenuMascot::TickEnergy(double now, float dt)
{
    const float energy = _dance.IsRunning() ? 1.0f : 0.0f;
    const float down = View && View->IsIdleVaried() ? EnergyGone : EnergyDown;
    _energy.Follow(energy, energy > _energy.Value ? EnergyUp : down, dt);
    _sway.Follow(_dance.IsRunning() && _dance.Figure() == RigClip::Dance ? 1.0f : 0.0f, EnergyUp, dt);
    if (!View)
        return;
    const float blend = _figureSince < 0 ? 1 : SmootherStep(static_cast<float>(now - _figureSince) / FigureFade);
    const bool isDancing = _energy.Value > 0.001f;
    View->SetGroove(_energy.Value, blend,
                    isDancing ? MenuMotion::GroovePlayback(static_cast<double>(BeatSeconds())) : 1);
}

void MenuMascot::StopDancing()
{
    _dance.Stop();
    _energy.Set(0);
    View->SetGroove(0, 1, 1);
}

// ---- In every frame

void MenuMascot::Frame()
{
    if (Services::MotionSettings::Reduced())
    {
        StandStill();
        return;
    }
    const double now = Clock::Frame().Game;
    const float dt = Clock::Frame().GameDelta;
    _breathClock = std::fmod(_breathClock + dt, IdleLoopSeconds);
    _ownBeat += static_cast<double>(dt / OwnBeatSeconds);
    if (View)
        View->SetLookYaw(_look.Tick(now) * (1 - _energy.Value));
    if (View && !_flyer.empty())
    {
        StopDancing();
        View->Flyer().TickPreview(_previewTime += dt);
    }
    else if (View && !_vehicle.empty())
    {
        StopDancing();
        _previewTime += dt;
        View->Ride().Preview(_vehicle, std::fmod(_previewTime, 1.0f), dt);
    }
    else
    {
        if (Fidgets)
            TickRoutine(now);
        TickEnergy(now, dt);
        if (View)
            View->TickRigIdle(dt, _breathClock);
    }
    PoseBody(now, dt);
}

// For players who want as little motion as possible. It still blinks.
void MenuMascot::StandStill()
{
    _dropSeconds = _spinLeft = 0;
    _hopTime = -1;
    Owner().SetLocal(_basePlace, Quaternion::Euler(0, TurnOffset + BaseYaw, 0), _baseScale);
    if (!View)
        return;
    StopDancing();
    View->SetGroove(0, 1, 0);
    View->SetLookYaw(0);
    if (!_flyer.empty())
        View->Flyer().TickPreview(0);
    else if (!_vehicle.empty())
        View->Ride().Preview(_vehicle, 0, 0);
    else
        View->TickRigIdle(Clock::Frame().GameDelta, 0);
    View->PlaceShowcaseShadow(Feet().Y, 0, 0);
}

void MenuMascot::PoseBody(double now, float dt)
{
    const float fidget = Fidgets ? 1.0f : 0.0f;
    const auto wave = [now](double rate, double phase) { return static_cast<float>(std::sin(rate * now + phase)); };

    const float breath = 1 + Breath * std::sin(2 * Pi * _breathClock / IdleLoopSeconds);
    float squash = 1 - MenuMotion::BeatDip(Beat()) * fidget * Lerp(IdleGroove, DanceGroove, _energy.Value);
    float lift = 0;
    if (_hopTime >= 0)
    {
        _hopTime += dt;
        if (_hopTime >= MenuMotion::HopSeconds)
            _hopTime = -1;
        else
        {
            lift = MenuMotion::HopHeight(_hopTime);
            squash *= MenuMotion::HopSquash(_hopTime);
        }
    }
    // What it loses in height it gains in width.
    const float width = (2 - squash) * (2 - breath);
    Owner().SetLocalScale(_baseScale * Vec3{width, squash * breath, width});
    Owner().SetLocalPosition(_basePlace + Vec3{0, lift + DropOffset(dt), 0});

    float yaw = fidget * (2.5f * wave(0.69, 0) + 1.2f * wave(1.13, 0.7)) + TurnOffset + BaseYaw +
                (_vehicle.empty() ? 0 : RideTurn) + SwayYaw * _sway.Value * _energy.Value * MenuMotion::BarSway(Beat());
    if (_spinLeft > 0)
    {
        _spinLeft = std::max(_spinLeft - dt, 0.0f);
        yaw += 360 * SmootherStep(1 - _spinLeft / SpinSeconds);
        if (_spinLeft <= 0 && std::exchange(_posesAfterSpin, false))
            Play(RigClip::Pose, PoseSeconds);
    }
    Owner().SetLocalRotation(Quaternion::Euler(0, yaw, fidget * 1.2f * wave(0.43, 0.3)));
    if (View)
        View->PlaceShowcaseShadow(Feet().Y, 0, Owner().Position().Y - Spot().Y);
}

// It falls faster and faster.
float MenuMascot::DropOffset(float dt)
{
    if (_dropSeconds <= 0)
        return 0;
    _dropTime += dt;
    const float part = _dropTime / _dropSeconds;
    if (part < 1)
        return _dropHeight * (1 - part * part);
    _dropSeconds = 0;
    (this->*_afterDrop)();
    return 0;
}
}
