#include "UI/Home/HomeMascot.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeAnimator.h"
#include "Services/ElementThemes.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
namespace
{
constexpr float Scale = 2.05f; // of a runner in a race
constexpr float HopSeconds = 0.52f;
constexpr float HopHeight = 0.34f; // metres of the runner's own
constexpr float BlinkSeconds = 0.12f;
constexpr float GazeReach = 0.03f; // metres
}

void HomeMascot::SetElement(Core::Element element, const Services::ElementTheme& theme)
{
    if (!_view)
    {
        Object& runner = Runner::RunnerTemplate()->Place(Owner());
        _view = runner.Get<Runner::RunnerView>();
        runner.SetLocalScale(Scale);
        auto& animator = *runner.Get<Runner::SlimeAnimator>(); // follows a race, and there is none
        animator.SetEnabled(false);
        for (const auto& pupil : animator.Pupils)
        {
            _pupils.push_back(pupil);
            _pupilRests.push_back(pupil->LocalPosition());
        }
    }
    _view->SetElement(element, theme);
    Place(0, 1);
}

void HomeMascot::Hop(int times)
{
    _hops = std::max(_hops, times);
}

void HomeMascot::Place(float height, float stretch)
{
    Object& runner = _view->Owner();
    const float feet = _view->Body.HalfHeight * Scale;
    runner.SetLocalPosition({0, feet + height * Scale, 0});
    _view->PlaceShowcaseShadow(Owner().Position().Y + 0.02f, 0, height * Scale);

    // It is squashed and stretched from its feet up.
    const Vec3 scale{1 - (stretch - 1) * 0.6f, stretch, 1 - (stretch - 1) * 0.6f};
    const Vec3 place{0, (stretch - 1) * _view->Body.HalfHeight, 0};
    for (Object* const part : {&_view->Body.Slime->Owner(), _view->Body.Eyes.Get()})
        part->SetLocal(place, part->LocalRotation(), scale);
}

void HomeMascot::Frame()
{
    if (!_view)
        return;
    const float dt = Clock::Frame().GameDelta;
    const bool isStill = Services::MotionSettings::Reduced();
    _seconds += dt;
    float height = 0;
    float stretch = isStill ? 1 : 1 + 0.018f * std::sin(_seconds * 2.4f);
    if (_hops > 0 && !isStill)
    {
        _hopTime += dt;
        const float way = std::min(_hopTime / HopSeconds, 1.0f);
        height = HopHeight * 4 * way * (1 - way);
        stretch = 1 + 0.14f * std::cos(way * 2 * std::numbers::pi_v<float> + std::numbers::pi_v<float>);
        if (way >= 1)
        {
            --_hops;
            _hopTime = 0;
        }
    }
    Place(height, stretch);
    if (!isStill)
        Look(dt);
}

void HomeMascot::Look(float dt)
{
    _blinkIn -= dt;
    const float open = _blinkIn < BlinkSeconds ? 0.12f : 1;
    if (_blinkIn < 0)
        _blinkIn = Random::Between(2.2f, 4.6f);
    Object& eyes = *_view->Body.Eyes;
    for (int i = 0; i < eyes.ChildCount(); ++i)
    {
        const Vec3 scale = eyes.Child(i).LocalScale();
        eyes.Child(i).SetLocalScale({scale.X, open * scale.X, scale.Z});
    }

    _glanceIn -= dt;
    if (_glanceIn < 0)
    {
        _glanceTo = _glanceTo == 0 ? Random::Between(-1.0f, 1.0f) : 0;
        _glanceIn = Random::Between(1.2f, 4.0f);
    }
    _glance += (_glanceTo - _glance) * std::min(9 * dt, 1.0f);
    for (std::size_t i = 0; i < _pupils.size(); ++i)
        if (_pupils[i])
            _pupils[i]->SetLocalPosition(_pupilRests[i] + Vec3{_glance * GazeReach, 0, 0});
}
}
