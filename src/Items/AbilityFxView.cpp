#include "Items/AbilityFxView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Format.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RaceSim.h"
#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Items/AbilityShapes.h"
#include "Items/StepLerp.h"
#include "Runner/Vfx/ToonAtlas.h"

namespace Tornik::Items
{
using Core::Element;
using Core::ItemKind;
using Core::ItemKinds::SuperTier;

namespace
{
const PropertyId BaseColorId = "_BaseColor";

constexpr float SkyHeight = 9; // metres
constexpr float RingSeconds = 0.5f;
constexpr float RingScale = 3.5f;
constexpr float SuperRingScale = 12;
constexpr float BodyHeight = 0.4f; // above a runner's middle, where shots arrive

Vec3 SpinOf(Element element) // degrees a second
{
    switch (element)
    {
    case Element::Fire:
        return {0, 0, 720};
    case Element::Stone:
        return {0, 0, -540};
    case Element::Wind:
        return {0, 900, 0};
    case Element::Ice:
    case Element::Shadow:
    case Element::Metal:
    case Element::Nature:
        return {};
    default:
        return {0, 0, 240};
    }
}

// What flies off it.
Runner::VfxCell CellOf(Element element)
{
    using Cell = Runner::VfxCell;
    constexpr std::array cells = {Cell::Drop,   Cell::Flame,   Cell::Bubble, Cell::Bolt, Cell::Ice,
                                  Cell::Debris, Cell::Sparkle, Cell::Smoke,  Cell::Chip, Cell::Leaf};
    return cells[static_cast<std::size_t>(element) % cells.size()];
}
}

const AbilityFxView::Art& AbilityFxView::Art::OfTheGame()
{
    static const auto& art = []() -> const Art&
    {
        auto* made = new Art{.Wave = AbilityShapes::Wave(),
                             .Fog = AbilityShapes::Fog(),
                             .Glow = Material::Find("Item"),
                             .Band = std::make_shared<Material>("AbilityBand", "Sprite"),
                             .Magnet = Material::Find("Item")};
        for (std::size_t i = 0; i < made->Shots.size(); ++i)
            made->Shots[i] = AbilityShapes::Shot(static_cast<Element>(i));
        return *made;
    }();
    return art;
}

AbilityFxView::AbilityFxView(Art art) : _art(std::move(art)) {}

// ---- Making

void AbilityFxView::Created()
{
    _sparks = &Owner().AddChild("Particles").Add<ParticleSystem>(Runner::ToonAtlas::SpriteMaterial());
    _sparks->Settings = {.Gravity = 0.25f, .InWorld = true, .Capacity = 600};
    _sparks->Settings.SizeOver = {{0, 1}, {1, 0.3f}};
    MakePools();
}

void AbilityFxView::MakePools()
{
    for (std::size_t i = 0; i < Pool; ++i)
    {
        Shot& shot = _shots[i];
        shot.Thing = &Owner().AddChild(Format("Shot_{0}", i));
        shot.Shape = &shot.Thing->Add<MeshRenderer>(nullptr, _art.Glow);
        shot.Shape->CastsShadows = false;
        shot.Thing->SetActive(false);
        _rings[i] = {Owner(), Format("Ring_{0}", i)};
    }
}

void AbilityFxView::Bind(const Core::RaceSim& race, const Core::IConfirmedView* confirmed,
                         const std::vector<Object*>& runners, const std::vector<Look>& looks)
{
    _race = &race;
    _isPreview = false;
    _confirmed = confirmed;
    ClearRunners();
    for (std::size_t i = 0; i < std::min(runners.size(), race.Entrants().size()); ++i)
    {
        Racer& runner = _runners.emplace_back();
        runner.Body = runners[i];
        if (i < looks.size())
            runner.Colors = looks[i];
        MakeMagnet(runner, i);
    }
}

void AbilityFxView::ClearRunners()
{
    for (const Racer& runner : _runners)
        if (runner.Magnet)
        {
            runner.Magnet->Destroy();
            runner.Field->Owner().Destroy();
        }
    _runners.clear();
}

// ---- In every frame

void AbilityFxView::Frame()
{
    if (_isPreview)
        StepPreview();
    if (!_race)
        return;
    for (std::int32_t i = 0; IsRunner(i); ++i)
        DropFromSky(i);
    NoticeNews();
    const float dt = Clock::Frame().GameDelta;
    StepShots(dt);
    for (auto& ring : _rings)
        ring.Step(Clock::Frame().RealDelta); // at their own pace, also in slow motion
    StepStatus(dt);
    StepGround(dt);
    StepMagnets(Clock::Frame().Game);
}

Vec3 AbilityFxView::PlaceOf(std::int32_t runner) const
{
    return _runners[Index(runner)].Body->Position();
}

template <typename Call>
void AbilityFxView::ForEachTarget(std::int32_t user, Call&& call) const
{
    for (std::int32_t target = 0; IsRunner(target); ++target)
        if (_race->Items().IsPendingTarget(user, target))
            call(target);
}

float AbilityFxView::SecondsToContact(std::int32_t user) const
{
    const std::int32_t contact = _race->Items().PendingAbilityContactTick(user);
    if (contact < 0)
        return 0.1f;
    const float now = StepLerp::Alpha() + static_cast<float>(_race->RaceTick() - 1);
    return std::max(0.05f, (static_cast<float>(contact) - now) / 60);
}

void AbilityFxView::NoticeNews()
{
    using Kind = Core::RaceEvent::Kind;
    if (!_confirmed)
        return;
    for (const Core::RaceEvent& event : _confirmed->Events().Since(_heard))
        if (event.What == Kind::SetBack)
            Forget();
        else if (!IsRunner(event.Runner))
            continue;
        else if (event.What == Kind::Skill)
            NoticeAbility(event.Runner, event.State.LastAbilityTier == SuperTier);
        else if (event.What == Kind::Hit)
            NoticeHit(event.Runner, event.State, event.Lag);
}

void AbilityFxView::Forget()
{
    for (Racer& runner : _runners)
    {
        runner.SkyDropFor = -1;
        runner.StatusLeft = 0;
    }
    for (Shot& shot : _shots)
    {
        shot.IsFlying = false;
        shot.Thing->SetActive(false);
    }
}

void AbilityFxView::NoticeAbility(std::int32_t runner, bool isSuper)
{
    const Vec3 from = PlaceOf(runner);
    ShowUse(runner, from, isSuper);
    if (isSuper)
        return;
    const float seconds = SecondsToContact(runner);
    ForEachTarget(runner, [&](std::int32_t target) { LaunchAt(target, runner, seconds); });
}

void AbilityFxView::ShowUse(std::int32_t user, Vec3 from, bool isSuper)
{
    Burst(from + Vec3{0, 0.3f, 0}, user, isSuper ? 36 : 16);
    Spread(from, user, isSuper ? SuperRingScale : RingScale);
    if (!isSuper)
        return;
    _lastSuperUser = user;
    Sweep(user, from);
}

void AbilityFxView::LaunchAt(std::int32_t target, std::int32_t user, float seconds)
{
    Launch(PlaceOf(user) + Vec3{0, 0.5f, 0}, PlaceOf(target) + Vec3{0, BodyHeight, 0}, user, seconds, target);
}

void AbilityFxView::LaunchDrop(std::int32_t target, std::int32_t user, float seconds, std::int32_t follows)
{
    const Vec3 to = PlaceOf(target) + Vec3{0, BodyHeight, 0};
    Launch(to + Vec3{-1.5f, SkyHeight, 0}, to, user, seconds, follows);
}

// Shortly before a Supernova strikes, something falls on each of its victims.
void AbilityFxView::DropFromSky(std::int32_t user)
{
    const Core::ItemSystem& items = _race->Items();
    if (items.PendingAbilityTier(user) != SuperTier)
        return;
    const std::int32_t contact = items.PendingAbilityContactTick(user);
    const float seconds = SecondsToContact(user);
    if (contact == _runners[Index(user)].SkyDropFor || seconds > SkyDropSeconds)
        return;
    _runners[Index(user)].SkyDropFor = contact;
    ForEachTarget(user, [&](std::int32_t target) { LaunchDrop(target, user, seconds, target); });
}

void AbilityFxView::NoticeHit(std::int32_t runner, const Core::RunnerState& hit, float lag)
{
    if (!Core::ItemKinds::IsSkill(hit.LastHitBy) || !IsRunner(hit.LastHitFrom))
        return;
    const std::int32_t by = hit.LastHitFrom;
    const std::int32_t drop = _runners[Index(by)].SkyDropFor;
    const bool hasSeenDrop = drop >= 0 && std::abs(drop - hit.LastHitTick) < 3;
    if (hit.LastHitBy == ItemKind::Supernova && !hasSeenDrop)
        LaunchDrop(runner, by, SkyDropSeconds);
    const float seconds = std::max({hit.StunRemaining, hit.SlipRemaining, hit.EmberRemaining, hit.SlowRemaining});
    Racer& victim = _runners[Index(runner)];
    victim.StatusLeft = std::max(0.0f, seconds - lag);
    victim.StatusFrom = by;
    victim.StatusSince = 0;
}

void AbilityFxView::Sweep(std::int32_t user, Vec3 from)
{
    constexpr float Ahead = 3; // metres: whoever sends it stays in sight
    const auto shot = [&](Element element) { return _art.Shots[static_cast<std::size_t>(element)]; };
    switch (LookOf(user).Element)
    {
    case Element::Water:
        LaunchSweep(user, from + Vec3{Ahead, 0.9f, 0}, {24, 0.2f, 0}, 1, _art.Wave ? _art.Wave : shot(Element::Water),
                    _art.Wave ? Vec3{3.2f, 2.4f, 3.4f} : Vec3{5, 2.6f, 3});
        break;
    case Element::Poison:
        LaunchSweep(user, from + Vec3{Ahead, 1, 0}, {24, 0.3f, 0}, 1.2f, _art.Fog ? _art.Fog : shot(Element::Poison),
                    _art.Fog ? Vec3{2.6f, 2.2f, 2.6f} : Vec3{4, 4, 4});
        break;
    case Element::Wind:
        LaunchSweep(user, from + Vec3{Ahead, 1.2f, 0}, {16, 0.2f, 0}, 1, shot(Element::Wind), {4, 4.5f, 4});
        break;
    case Element::Fire:
        Burst(from + Vec3{0, 0.4f, 0}, user, 60, 1.6f);
        break;
    case Element::Lightning:
    case Element::Metal:
        break;
    default:
        Burst(from + Vec3{0, 0.3f, 0}, user, 50, 1.4f);
    }
}

void AbilityFxView::LaunchSweep(std::int32_t by, Vec3 from, Vec3 way, float seconds, const MeshPtr& shape, Vec3 scale)
{
    Shot& shot = Launch(from, from + way, by, seconds);
    shot.Shape->Mesh = shape;
    shot.Thing->SetLocalScale(scale);
    shot.Spin.Z = 0; // a wave stays upright
    if (!_race)
        return;
    const Core::RunnerState& user = _race->StateOf(by);
    if (user.LedgeIndex >= 0 || user.FerryIndex >= 0)
        return;
    shot.Ground = _race->Query().HeightAt(user.X);
    shot.From.Y -= user.Y - *shot.Ground; // also from a jump
    shot.To.Y -= user.Y - *shot.Ground;
}

AbilityFxView::Shot& AbilityFxView::Launch(Vec3 from, Vec3 to, std::int32_t by, float seconds, std::int32_t follows)
{
    Shot& shot = _shots[std::exchange(_nextShot, (_nextShot + 1) % Pool)]; // the oldest makes room
    shot.IsFlying = true;
    shot.From = from;
    shot.To = to;
    shot.Age = 0;
    shot.Duration = seconds;
    shot.By = by;
    shot.Follows = follows;
    shot.Ground.reset();
    shot.Spin = SpinOf(LookOf(by).Element);
    shot.Shape->Mesh = _art.Shots[static_cast<std::size_t>(LookOf(by).Element)];
    shot.Shape->Properties.Set(BaseColorId, LookOf(by).Primary);
    shot.Thing->SetPosition(from);
    shot.Thing->SetLocalScale(1);
    shot.Thing->SetActive(true);
    return shot;
}

void AbilityFxView::StepShots(float dt)
{
    for (Shot& shot : _shots)
    {
        if (!shot.IsFlying)
            continue;
        shot.Age += dt;
        if (IsRunner(shot.Follows))
            shot.To = PlaceOf(shot.Follows) + Vec3{0, BodyHeight, 0};
        const Element element = LookOf(shot.By).Element;
        const float part = Clamp01(shot.Age / shot.Duration);
        const float arc = element == Element::Water ? 0.6f * std::sin(Pi * part) : 0;
        Vec3 way = shot.To - shot.From;
        Vec3 at = Lerp(shot.From, shot.To, SmoothStep(part)) + Vec3{0, arc, 0};
        if (shot.Ground)
        {
            constexpr float Reach = 2; // metres, before and behind its middle
            const Core::TrackQuery& track = _race->Query();
            way = {2 * Reach, track.HeightAt(at.X + Reach) - track.HeightAt(at.X - Reach), 0};
            at.Y += track.HeightAt(at.X) - *shot.Ground;
        }
        shot.Thing->SetPosition(at);
        shot.Thing->SetRotation((Dot(way, way) > 0.0001f ? Quaternion::FromTo(Vec3::Right(), way) : Quaternion{}) *
                                Quaternion::Euler(shot.Spin * shot.Age));
        for (int i = 0; i < 2; ++i)
            Emit({at, {}, 0.28f, 0.3f}, shot.By, CellOf(element));
        if (part < 1)
            continue;
        shot.IsFlying = false;
        shot.Thing->SetActive(false);
        Burst(at, shot.By, 22);
        Spread(at, shot.By, RingScale);
    }
}

void AbilityFxView::Emit(const Spark& spark, std::int32_t by, Runner::VfxCell cell)
{
    ParticleSystem::Start start;
    start.Position = spark.Position;
    start.Velocity = spark.Velocity;
    start.Size = spark.Size;
    start.Life = spark.Life;
    start.Color = ToColor32(Lerp(LookOf(by).Primary, LookOf(by).Secondary, Random::Value()));
    start.Color->A = static_cast<std::uint8_t>(cell);
    _sparks->Emit(start);
}

// Mostly across the picture.
void AbilityFxView::Burst(Vec3 at, std::int32_t by, int count, float speed)
{
    for (int i = 0; i < count; ++i)
    {
        const Vec3 way = Normalized(Random::InSphere() * Vec3{1, 1, 0.3f});
        Emit({at, way * (Random::Between(2.5f, 6.5f) * speed), Random::Between(0.2f, 0.44f),
              Random::Between(0.4f, 0.7f)},
             by, CellOf(LookOf(by).Element));
    }
}

void AbilityFxView::Spread(Vec3 at, std::int32_t by, float size)
{
    auto& ring = _rings[std::exchange(_nextRing, (_nextRing + 1) % Pool)];
    ring.Thing().SetPosition(at + Vec3{0, 0.1f, -0.5f});
    ring.Start(LookOf(by).Primary, size, RingSeconds);
}

// As long as a hit lasts, its element comes off its victim.
void AbilityFxView::StepStatus(float dt)
{
    for (Racer& runner : _runners)
    {
        if (runner.StatusLeft <= 0)
            continue;
        runner.StatusLeft -= dt;
        runner.StatusSince += dt;
        if (runner.StatusSince < 0.025f)
            continue;
        runner.StatusSince = 0;
        const Element element = LookOf(runner.StatusFrom).Element;
        const bool isPoison = element == Element::Poison;
        const Vec3 at =
            runner.Body->Position() + Vec3{Random::Between(-0.35f, 0.35f), Random::Between(0.0f, 0.7f), -0.2f};
        const Vec3 speed = element == Element::Water ? Vec3{0, Random::Between(-2.5f, -1.0f), 0}
                           : isPoison ? Vec3{Random::Between(-0.3f, 0.3f), Random::Between(0.4f, 0.9f), 0}
                           : element == Element::Fire
                               ? Vec3{Random::Between(-0.4f, 0.4f), Random::Between(1.5f, 3.0f), 0}
                               : Random::InSphere() * 3;
        Emit({at, speed, isPoison ? 0.36f : 0.24f, isPoison ? 1 : 0.6f}, runner.StatusFrom, CellOf(element));
    }
}
}
