/*
 * Sets up a row of runners before a fixed camera and plays one page of state changes on them.
 * Started builds the stage and reads page and character from the command; AddRunner makes the
 * simulations, whose states the bound views share. Frame calls no simulation step: after a short
 * wait it changes the state of each column by hand, then tells the views that a step has passed.
 * In the end it stops the game's time.
 */
#include "Trials/Shows/HitShow.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeEffects.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Services/AutoTest.h"
#include "Services/ElementThemes.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Trials/NamedWords.h"

namespace Tornik::UI
{
using Core::HazardKind;
using Core::ItemKind;
using Core::RunnerState;

namespace
{
// Frame calls the entry of each column without asking whether there is one, so a page in Pages
// with fewer entries than this would leave null pointers to be called.
constexpr std::size_t Columns = 8;
constexpr float Apart = 2.4f; // metres
constexpr float StunSeconds = 1.2f;
constexpr float Settle = 0.5f; // seconds until it begins

using Change = void (*)(RunnerState&);

// Without further arguments the hazard is Geyser and the attacker -1, which is no index among the
// runners. With 0, as for the first Saw, the hit comes from the runner at index 0.
template <ItemKind Item, HazardKind Hazard = HazardKind::Geyser, int From = -1>
void Hit(RunnerState& state)
{
    state.StunRemaining = StunSeconds;
    state.LastHitBy = Item;
    state.LastHazard = Hazard;
    state.LastHitFrom = From;
    state.LastHitTick = 100;
    ++state.HitsTaken;
}
// Of the attackers there is one of each element, in their order.
template <Core::Element Of>
void HitByAbility(RunnerState& state)
{
    Hit<ItemKind::Nova, HazardKind::Geyser, static_cast<int>(Of)>(state);
}
// A balloon is also lifted off the ground, to 0.8; the other forms stay where they stand.
template <ItemKind Form>
void Become(RunnerState& state)
{
    state.Transformation = Form;
    if (Form == ItemKind::Balloon)
    {
        state.Grounded = false;
        state.Y = 0.8f;
    }
}

// By page, then by column. The entries are plain function pointers, so a lambda here must not
// capture anything.
constexpr std::array<std::array<Change, Columns>, 4> Pages = {
    {{Hit<ItemKind::Snowman>, Hit<ItemKind::BeachBall>, Hit<ItemKind::Saw, HazardKind::Saw, 0>,
      Hit<ItemKind::Lightning>, Hit<ItemKind::Trap, HazardKind::Saw, 0>, Hit<ItemKind::Saw, HazardKind::Saw>,
      Hit<ItemKind::Trap, HazardKind::Boulder>, Hit<ItemKind::Missile>},
     {HitByAbility<Core::Element::Water>, HitByAbility<Core::Element::Fire>, HitByAbility<Core::Element::Poison>,
      HitByAbility<Core::Element::Ice>, HitByAbility<Core::Element::Wind>, HitByAbility<Core::Element::Shadow>,
      HitByAbility<Core::Element::Metal>, HitByAbility<Core::Element::Nature>},
     {Become<ItemKind::Rock>, Become<ItemKind::Ghost>, Become<ItemKind::Balloon>,
      [](RunnerState& state) { state.ShieldRemaining = 3; }, [](RunnerState& state) { state.SledRemaining = 3; },
      [](RunnerState& state) { state.EmberRemaining = 3; }, Hit<ItemKind::Trap, HazardKind::SulfurVent>,
      Hit<ItemKind::Oil>},
     {[](RunnerState& state) { ++state.BalloonPops; }, [](RunnerState& state) { ++state.ShieldAbsorbs; },
      [](RunnerState& state) { ++state.WallsBroken; }, [](RunnerState& state) { ++state.Dodges; },
      [](RunnerState& state)
      {
          state.Grounded = false;
          state.VelY = 14;
      },
      [](RunnerState& state) { state.LastSwapTick = 100; },
      [](RunnerState& state) { ++state.AbilitiesUsed, state.LastAbilityTick = 100; },
      [](RunnerState& state) { state.Finished = true; }}}};
}

void HitShow::Started()
{
    Object& stage = Owner();
    stage.Scene().Environment.HasFog = false;
    Track::BiomeEnvironment::AddSun(stage.AddChild("Sun"));
    auto& camera = stage.AddChild("Camera").Add<Camera>();
    camera.IsMain = true;
    constexpr float away = 40; // metres, so that nobody is seen from aside
    const float width = Columns * Apart;
    // Half the row is 9.6 m wide and seen from 40 m; dividing by the aspect turns this into the
    // vertical angle. At 16:9 that is 2 * atan(0.135), about 15.4 degrees.
    camera.FieldOfView = 2 * std::atan(width / 2 / away / camera.Aspect()) * Degrees;
    camera.Owner().SetLocalPosition({width / 2, 1.2f, -away});

    Object& ground = stage.AddChild("Ground");
    MeshData box = Shapes::Box({width, 0.1f, 3});
    Shapes::Paint(box, Color::FromHex(0xFFE094));
    ground.SetLocalPosition({width / 2, -0.05f, 0});
    ground.Add<MeshRenderer>(std::make_shared<Mesh>("Strip", std::move(box)), Material::Find("Toon"));

    auto& vfx = stage.AddChild("Vfx").Add<Runner::VfxPlayer>();
    std::vector<Color> colors;
    std::vector<Core::Element> elements;
    // The place in both lists equals the value of the element. HitByAbility relies on it when it
    // gives an element as the index of the attacker.
    for (std::size_t i = 0; i < Core::ElementNames.size(); ++i)
    {
        elements.push_back(static_cast<Core::Element>(i));
        colors.push_back(Services::ElementThemes::Shared().Get(elements.back()).Primary);
    }
    vfx.SetRunners(std::move(colors), std::move(elements));
    vfx.SetToon(!AutoTest::HasWord(_command, "classic"));

    const auto page = static_cast<std::size_t>(TruncateToInt(std::max(AutoTest::NumberAfter(_command, "hits"), 1.0)));
    // "hits 2" gives index 1. Anything below 1 gives the first page, and anything beyond the last,
    // such as 9, the last.
    _page = std::min(page, Pages.size()) - 1;
    for (std::size_t column = 0; column < Columns; ++column)
        AddRunner(column, AutoTest::CharacterOf(_command).value_or(Core::Element::Water), vfx);
}

void HitShow::AddRunner(std::size_t column, Core::Element element, Runner::VfxPlayer& vfx)
{
    static const std::vector<Core::SegmentSpec> course = {Core::SegmentSpec::Flat(100)};
    static const auto track = std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(course));
    auto runner = std::make_shared<Core::RunnerSim>(Core::MovementParams{}, track);
    // The middle of the column: 1.2 m for the first and 18 m for the last, on a strip of 19.2 m.
    runner->State().X = (static_cast<float>(column) + 0.5f) * Apart;
    Object& object = Runner::RunnerTemplate()->Place(Owner());
    auto& view = *object.Get<Runner::RunnerView>();
    view.Bind(runner);
    const auto& theme = Services::ElementThemes::Shared().Get(element);
    view.SetElement(element, theme);
    auto& effects = *object.Get<Runner::SlimeEffects>();
    effects.SetTheme(theme.Primary, theme.Secondary);
    effects.SetVfx(&vfx);
    _runners.push_back(std::move(runner));
}

void HitShow::Frame()
{
    const float dt = Clock::Frame().GameDelta;
    _time += dt;
    // True in a single frame, because the changes count up and must not be applied twice.
    const bool begins = !_hasBegun && _time >= Settle;
    _hasBegun = _hasBegun || begins;
    for (std::size_t column = 0; column < _runners.size(); ++column)
    {
        RunnerState& state = _runners[column]->State();
        // Counted down before the change is applied, so that a new stun starts with its full 1.2
        // seconds.
        state.StunRemaining = std::max(state.StunRemaining - dt, 0.0f);
        if (begins)
            Pages[_page][column](state);
    }
    for (auto* const view : Owner().GetAllBelow<Runner::RunnerView>())
        view->OnSimStepped(1);
    // Counted from the moment of the change: "after 0.4" stops the time at 0.9 s. At least 0.1 s
    // passes, so the change has begun to show.
    if (_time >= Settle + static_cast<float>(std::max(AutoTest::NumberAfter(_command, "after"), 0.1)))
        Clock::SetTimeScale(0);
}
}
