/*
 * Sends a pair of runners across the land now and then, moved by the actor script of the intro.
 * Frame() counts time only while there is room for them, begins a run once `_next` has come, and
 * moves it until both are past EndX. Stop() then hides them and draws the next gap. The runners
 * are made once and used again, with new elements and outfits for each run.
 */
#include "UI/Home/MenuLife.h"

#include <utility>
#include <vector>

#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Runner/RunnerOutfit.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Services/ElementThemes.h"
#include "Services/PlayerSettings.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/Home/HomeSets.h"

namespace Tornik::UI
{
namespace
{
constexpr float StartX = -28, EndX = 31; // metres from the stage's origin
constexpr float Speed = 6.4f, Stride = 0.85f;
constexpr float Lane = 0.45f, Behind = 1.9f;
constexpr float Yaw = 12; // degrees
constexpr float LeanShare = 0.45f;

// Over the hill behind the home stage; İstanbul has a quay there.
IntroStage StageOf(std::int32_t world)
{
    return world == IntroScript::IstanbulWorld ? IntroStage{.Origin = {0, 0, 8.4f}} : IntroScript::Alps().Stage;
}
}

void MenuLife::Created()
{
    // Makes the outfits differ from one menu to the next.
    _seed = static_cast<std::uint32_t>(Random::Between(0, 1 << 20));
}

bool MenuLife::HasRoom() const
{
    return _sets && _sets->World() >= 0 && !_sets->IsIndoors() && !IntroCinematic::Playing() &&
           !Services::MotionSettings::Reduced();
}

void MenuLife::Frame()
{
    // Losing the room, such as by going indoors, ends a run at once. The clock below rests
    // meanwhile, so the time away doesn't use up the gap.
    if (!HasRoom())
    {
        if (_isRunning)
            Stop();
        return;
    }
    const float dt = Clock::Frame().GameDelta;
    _seconds += dt;
    if (!_isRunning && _seconds >= _next)
        Begin();
    if (_isRunning)
        Run(dt);
}

void MenuLife::Begin()
{
    std::vector<Core::Element> others;
    // Leaves out the player's own element, so no runner comes as the player's double.
    for (std::size_t i = 0; i < Core::ElementNames.size(); ++i)
        if (static_cast<Core::Element>(i) != Services::PlayerProgress::SelectedElement())
            others.push_back(static_cast<Core::Element>(i));
    _stage = StageOf(_sets->World());
    for (int k = 0; k < Runners; ++k)
    {
        const auto slot = static_cast<std::size_t>(k);
        const auto number = static_cast<float>(k);
        // The first steps of a shuffle: slot k swaps with one from k onwards, so the two never
        // share an element. It counts on Between() leaving out its upper bound for whole numbers.
        std::swap(others[slot], others[static_cast<std::size_t>(Random::Between(k, static_cast<int>(others.size())))]);
        Ref<Runner::RunnerView>& view = _pool[slot];
        if (!view)
        {
            Object& runner = Runner::RunnerTemplate()->Place(Owner());
            runner.Name = "RidgeRunner";
            view = runner.Get<Runner::RunnerView>();
            view->BeginShowcase();
        }
        view->SetElement(others[slot], Services::ElementThemes::Shared().Get(others[slot]));
        // The seconds lived shift the seed, so later runs bring other outfits.
        Runner::RunnerOutfit::OfBot(k, _seed + static_cast<std::uint32_t>(_seconds)).PutOn(*view);
        view->SetRigYaw(Yaw);
        // The second starts 1.9 m behind, at -29.9. Take-off is 0.32 s before each would reach the
        // origin: after 28 / 6.4 - 0.32 = 4.06 s for the first and 4.35 s for the second, so both
        // jump at the same spot, about 2 m short of it.
        const float x = StartX - Behind * number;
        _run[slot] = {.Element = others[slot],
                      .X0 = x,
                      .Z = k == 0 ? Lane : -Lane,
                      .Speed = Speed,
                      .Yaw = Yaw,
                      .AirAt = -x / Speed - 0.32f, // just before the middle
                      .AirSeconds = 0.72f,
                      .AirHeight = 0.9f + 0.2f * number};
    }
    _since = 0;
    _isRunning = true;
}

void MenuLife::Run(float dt)
{
    _since += dt;
    bool isAnyoneThere = false;
    for (std::size_t k = 0; k < _run.size(); ++k)
    {
        Runner::RunnerView& view = *_pool[k];
        const auto pose = IntroScript::ActorAt(_run[k], _since, view.FootOffset(), _stage);
        // EndX counts from the stage's origin, while the pose's place includes it.
        const bool isVisible = pose.Position.X - _stage.Origin.X <= EndX;
        // Also what brings the runners back after Stop() has hidden them; Begin() doesn't.
        view.Owner().SetActive(isVisible);
        isAnyoneThere |= isVisible;
        if (!isVisible)
            continue;
        view.Owner().SetPosition(pose.Position);
        // They lean by less than half the slope: on 20 degrees, by 9.
        view.Owner().SetRotation(Quaternion::AngleAxis(LeanShare * pose.Slope, Vec3::Forward()));
        view.PlaceShowcaseShadow(pose.Ground + _stage.Origin.Y, pose.Slope, pose.Air);
        view.ShowcaseClip(pose.Clip, Stride, dt);
    }
    if (!isAnyoneThere)
        Stop();
}

void MenuLife::Stop()
{
    _isRunning = false;
    for (const Ref<Runner::RunnerView>& view : _pool)
        if (view)
            view->Owner().SetActive(false);
    // The gap counts from the end of a run, also of one cut short: stopped at 40 with a gap of 50,
    // the next begins at 90.
    _next = _seconds + Random::Between(MinGap, MaxGap);
}
}
