#include "UI/Menu/RoomCamera.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>
#include <vector>

#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Ui/Panel.h"
#include "Runner/Menu/MenuMascot.h"

namespace Tornik::UI
{
using Runner::MenuMascot;

namespace
{
constexpr std::int64_t StepMs = 16;
constexpr float Ease = 7;                // of the way, a second
constexpr float LeastDistance = 1.2f;    // metres to the character
constexpr float HomeSquared = 0.000001f; // metres
constexpr double PopIn = 0.4;            // seconds in which what is new swells beyond its size
constexpr double LeastSampling = 0.5;    // seconds

// Of the character's height: from above its feet to below its top, and what that takes of the box.
struct ShotRule
{
    bool FromTop; // Low counts from the top
    float Low;
    float High;
    float Fill;
    bool IsWhole; // from one side to the other
};
constexpr std::array<ShotRule, 5> Shots = {{{false, 0.05f, 0.06f, 0.86f, true},
                                            {true, 0.52f, 0.06f, 0.70f, false},
                                            {true, 0.74f, 0.04f, 0.86f, false},
                                            {false, 0.06f, 0.06f, 0.84f, true},
                                            {false, 0.12f, 0.10f, 0.86f, false}}};
}

void RoomCamera::Enter(Camera* camera, MenuMascot* mascot, Vec3 base, Vec3 jump, float farthest)
{
    if (!camera || !mascot || !_host)
        return;
    if (!_isActive)
    {
        _camera = camera;
        Object& object = camera->Owner();
        if (!_isMoving) // else it is still on its way to the home that it knows
            _home = object.Position();
        object.SetPosition(object.Position() + jump);
        _target = object.Position();
    }
    _mascot = mascot;
    _base = base;
    _farthest = farthest;
    _scale = mascot->RestScale();
    _isActive = _isMoving = true;
    Remeasure();
    _tick.Cancel();
    _tick = _host->Every(StepMs, [this] { Step(); });
}

void RoomCamera::Frame(Shot shot, Ui::Element* box, float offsetX)
{
    _shot = shot;
    _box = Ref<Ui::Element>(box);
    _offsetX = offsetX;
}

// Its furthest points within a bar of the music, which is how long it takes to move as it does.
void RoomCamera::Remeasure()
{
    if (!_mascot)
        return;
    _lookKey = _mascot->LookKey();
    if (const auto known = _reaches.find(_lookKey); known != _reaches.end())
    {
        _reach = known->second;
        _lookKey.clear();
        return;
    }
    _isNew = true;
    _sampleFrom = Clock::Frame().Real + PopIn;
    _sampleUntil = _sampleFrom + std::max<double>(LeastSampling, _mascot->BarSeconds());
    if (!_reach)
        Sample();
}

void RoomCamera::Sample()
{
    static std::vector<Renderer*> parts;
    _mascot->Owner().GetAllBelow(parts);
    const Vec3 origin = _mascot->Owner().Position();
    if (!_reach)
        _reach.emplace();
    for (const Renderer* const part : parts)
    {
        if (!part->IsEnabled() || part->GetKind() == Renderer::Kind::Particles ||
            _mascot->IsContactShadow(part->Owner()))
            continue;
        const Bounds seen = TightBounds(*part);
        _reach->Up = std::max(_reach->Up, seen.Max.Y - origin.Y);
        _reach->Aside = std::max({_reach->Aside, seen.Max.X - origin.X, origin.X - seen.Min.X});
    }
}

void RoomCamera::Measure()
{
    if (_lookKey.empty() || !_mascot || Clock::Frame().Real < _sampleFrom || _mascot->Spinning())
        return; // from the side it is another one
    if (std::exchange(_isNew, false))
        _reach.reset();
    Sample();
    if (Clock::Frame().Real < _sampleUntil)
        return;
    if (_mascot->LookKey() == _lookKey)
        _reaches[_lookKey] = *_reach;
    _lookKey.clear();
}

RoomCamera::Span RoomCamera::ToShow() const
{
    const float feet = _base.Y - _scale * MenuMascot::FeetPerScale;
    const float top = _reach ? _base.Y + _reach->Up : _mascot->HeadWorld().Y + _scale / 2;
    const float height = std::max(0.1f, top - feet);
    const ShotRule& rule = Shots[static_cast<std::size_t>(_shot)];
    const float width = rule.IsWhole && _reach ? 2 * _reach->Aside : 0;
    return {(rule.FromTop ? top : feet) - rule.Low * height, top + rule.High * height, width, rule.Fill};
}

// It only slides: up, aside and along its view.
void RoomCamera::Aim()
{
    const Rect box = _box ? _box->WorldRect() : Rect{};
    if (!_box || !_box->Panel() || !(box.Width > 1 && box.Height > 1))
        return;
    const Object& view = _camera->Owner();
    const Vec3 right = view.Rotation() * Vec3::Right(), up = view.Rotation() * Vec3::Up(),
               forward = view.Rotation() * Vec3::Forward();
    const auto [low, high, width, fill] = ToShow();
    const Vec3 middle{_base.X + _offsetX, (low + high) / 2, _base.Z};
    const auto project = [this](Vec3 point) { return _box->Panel()->FromWorld(*_camera, point); };
    const auto at = project(middle), aside = project(middle + right), above = project(middle + up);
    const auto top = project({middle.X, high, middle.Z}), bottom = project({middle.X, low, middle.Z});
    if (!at || !aside || !above || !top || !bottom)
        return;
    const float unitsAside = aside->X - at->X, unitsAbove = above->Y - at->Y; // of the panel for a metre
    if (std::abs(unitsAside) < 0.001f || std::abs(unitsAbove) < 0.001f)
        return;
    Vec3 place = view.Position() - right * ((box.Center().X - at->X) / unitsAside) -
                 up * ((box.Center().Y - at->Y) / unitsAbove);
    // As a share of the box, whichever way it is fuller.
    const float shown =
        std::max(std::abs(top->Y - bottom->Y) / box.Height, std::abs(unitsAside) * width / box.Width) / fill;
    const float distance = Dot(middle - place, forward);
    if (shown > 0 && distance > 0.01f)
        place += forward * (distance - std::clamp(shown * distance, LeastDistance, _farthest));
    _target = place;
}

void RoomCamera::Step()
{
    if (!_camera)
        return;
    if (_isActive)
    {
        Measure();
        if (_mascot)
            Aim();
    }
    Object& object = _camera->Owner();
    const float part = 1 - std::exp(-Ease * Clock::Frame().RealDelta);
    object.SetPosition(Lerp(object.Position(), _target, part));
    const Vec3 left = _target - object.Position();
    if (!_isActive && Dot(left, left) <= HomeSquared)
        Arrive();
}

void RoomCamera::Arrive()
{
    _isActive = _isMoving = false;
    _tick.Cancel();
    if (_camera)
        _camera->Owner().SetPosition(_home);
    if (const auto done = std::exchange(_onHome, {}))
        done();
}

void RoomCamera::Exit()
{
    if (_isActive || _isMoving)
        Arrive();
}

std::string RoomCamera::Describe() const
{
    if (!_isActive)
        return "kapali";
    constexpr std::array<std::string_view, 5> Names = {"Full", "Head", "Chest", "Ride", "Skill"};
    const Rect box = _box ? _box->WorldRect() : Rect{};
    const auto text = [](Vec3 place) { return Format("({0:0.00}, {1:0.00}, {2:0.00})", place.X, place.Y, place.Z); };
    return Format("{0} kutu {1} {2:0}x{3:0} tepe {4:0.00} olcek {5:0.00}", Names[static_cast<std::size_t>(_shot)],
                  _box ? _box->Name() : "-", box.Width, box.Height, _reach ? _reach->Up : 0, _scale) +
           Format(" taban {0} hedef {1}", text(_base), text(_target));
}

void RoomCamera::ExitEased(std::function<void()> done)
{
    if (!_isActive || !_camera)
    {
        if (done)
            done();
        return;
    }
    _onHome = std::move(done);
    _isActive = false;
    _target = _home;
}
}
