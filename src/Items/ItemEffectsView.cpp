/*
 * Shows the item system's entities by pools of objects, where an object's index is that of its
 * entry in the system's list. OnSimStepped records where the moving ones are, and Frame poses them
 * between those records, while traps, snowmen and oil are put on whatever floor bears them. Bind
 * must come first, as it sets the item system and the track and fills the pools. BindBlue then
 * adds the doors, winds and mirrors, which Frame updates once they exist.
 */
#include "Items/ItemEffectsView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Format.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Items/FloorAt.h"
#include "Items/ItemV3View.h"
#include "Track/Lanes.h"

namespace Tornik::Items
{
namespace
{
constexpr float SnowmanSize = 0.4f;    // of its template's
constexpr float PopSeconds = 0.28f;    // in which a trap or a snowman comes up
constexpr float TopSpin = 900;         // degrees a second
constexpr float TopLean = 9;           // degrees
constexpr float TopWobble = 300;       // degrees a second
constexpr float MissileHeight = 1.3f;  // metres above the ground
constexpr float MissileAimNear = 1.5f; // metres from its target, within which it flies at the body
constexpr float MissileAimSpan = 4;    // and before that turns down to it
constexpr float MissileBodyHeight = 0.6f;
constexpr float OilLift = 0.02f;

// 1 as it comes up, 0 before.
float Popped(double time, double shownAt)
{
    // Subtracts in double before narrowing, so short spans survive a long clock. 0.14 seconds
    // after appearing gives 0.5.
    return Clamp01(static_cast<float>(time - shownAt) / PopSeconds);
}
// Degrees of a steady turn; exact however long the game has run.
float TurnAt(double time, float degreesPerSecond)
{
    // After an hour at 900 degrees a second the angle is 3,240,000, where neighbouring floats are
    // 0.25 apart. Taking the remainder in double first avoids such jerks.
    return static_cast<float>(std::fmod(time * static_cast<double>(degreesPerSecond), 360.0));
}

// Whether the object is to be posed: it shows its entry of the pool as long as that is active.
template <typename Entry>
bool Show(Object& object, const Entry& entry)
{
    object.SetActive(entry.Active);
    return entry.Active;
}
}

const ItemEffectsView::Art& ItemEffectsView::Art::OfTheGame()
{
    static const auto& art =
        *new Art{Template::Find("items/Topac"),   Template::Find("items/Trap"),    Template::Find("items/Oil"),
                 Template::Find("items/Missile"), Template::Find("items/Snowman"), Template::Find("items/BeachBall")};
    return art;
}

ItemEffectsView::ItemEffectsView(Art art) : _art(std::move(art)) {}

// ---- Binding

void ItemEffectsView::Bind(const Core::ItemSystem& items, const Core::TrackQuery& track)
{
    // Only pointers are kept, so the item system and the track must outlive their use here.
    _items = &items;
    _track = &track;
    // A second Bind keeps the pools and the ash of the first, so its item system needs lists of
    // the same sizes.
    EnsurePools();
    if (!_ash)
        _ash.emplace(Owner(), items.RacerCount());
    _sky = &Owner().GetOrAdd<ItemV3View>();
    _sky->Bind(items, track);
}

void ItemEffectsView::BindBlue(Runner::VfxPlayer* vfx, const Core::IConfirmedView* confirmed,
                               const std::vector<Runner::RunnerView*>& views)
{
    // Takes over what Bind has stored. The effects below are built on this same member, so it must
    // be filled before them.
    _scene = {_items, _track, confirmed, vfx, views};
    if (!_items)
        return;
    constexpr const char* name = "RunnerEffects";
    // Removes the objects of an earlier binding, which would otherwise stay beside the new ones.
    if (Object* before = Owner().FindChild(name))
        before->Destroy();
    Object& root = Owner().AddChild(name);
    _doors.emplace(root, _scene);
    _winds.emplace(root, _scene);
    _mirrors.emplace(root, _scene);
}

Object& ItemEffectsView::Spawn(const TemplatePtr& from, const char* name, std::size_t index)
{
    // A missing template still yields an empty object, so the pool keeps its length and its
    // indices. It starts inactive until a pose method shows it.
    Object& object = from ? from->Place(Owner()) : Owner().AddChild(name);
    object.Name = Format("{0}_{1}", name, index);
    object.SetActive(false);
    return object;
}

Object& ItemEffectsView::SpawnOilFallback(std::size_t index)
{
    Object& disc = Owner().AddChild(Format("Oil_{0}", index));
    const Renderer* trap = _art.Trap ? _art.Trap->Sample().GetBelow<Renderer>(Object::Which::All) : nullptr;
    MeshData shape;
    // One metre across in x, since Lay multiplies x by the length of the oil; z is stretched to
    // 1.4.
    shape.Append(Shapes::Cylinder(0.5f, 0.5f, 0.04f, 20), Matrix::FromParts({}, {}, {1, 1, 1.4f}));
    auto& renderer = disc.Add<MeshRenderer>(std::make_shared<Mesh>("Oil", std::move(shape)),
                                            trap ? trap->GetMaterial() : Material::Find("Toon"));
    // The tint goes into this renderer's properties, because the material may be the one the traps
    // use.
    renderer.Properties.Set("_BaseColor", Color{0.16f, 0.12f, 0.2f, 1});
    disc.SetActive(false);
    return disc;
}

void ItemEffectsView::EnsurePools()
{
    // Filled saws stand for the whole set, as the pools are filled together.
    if (!_saws.empty())
        return;
    const auto fill = [this](Pool& pool, std::size_t count, const TemplatePtr& from, const char* name)
    {
        for (std::size_t i = 0; i < count; ++i)
            pool.push_back(&Spawn(from, name, i));
    };
    fill(_saws, _items->Saws().size(), _art.Saw, "Topac");
    fill(_traps, _items->Traps().size(), _art.Trap, "Trap");
    fill(_missiles, _items->Missiles().size(), _art.Missile, "Missile");
    for (std::size_t i = 0; i < _items->Oils().size(); ++i)
    {
        Slick& slick = _oils.emplace_back(_art.Oil ? &Spawn(_art.Oil, "Oil", i) : &SpawnOilFallback(i));
        if (auto* shape = slick.Shown->Get<MeshRenderer>(); shape && shape->Mesh)
        {
            // Lay bends the mesh of each slick on its own, so each gets a copy. The flat original
            // is kept as the source for every new laying.
            _flatOil = shape->Mesh;
            slick.Shape = shape->Mesh = std::make_shared<Mesh>(_flatOil->Name, _flatOil->Data());
        }
    }
    fill(_snowmen, _items->Snowmen().size(), _art.Snowman, "Snowman");
    fill(_balls, _items->BeachBalls().size(), _art.BeachBall, "BeachBall");
    _trapsShownAt.resize(_traps.size());
    _snowmenShownAt.resize(_snowmen.size());
    _sawLerp = StepLerp(_saws.size());
    _missileLerp = StepLerp(_missiles.size());
    _ballLerp = StepLerp(_balls.size());
}

void ItemEffectsView::OnSimStepped()
{
    if (!_items)
        return;
    // Saws and missiles are recorded by x alone; their height is taken from the track when they
    // are posed. Beach balls fly freely and need both.
    for (std::size_t i = 0; i < _saws.size(); ++i)
        _sawLerp.Capture(i, _items->Saws()[i].Active, _items->Saws()[i].X, 0);
    for (std::size_t i = 0; i < _missiles.size(); ++i)
        _missileLerp.Capture(i, _items->Missiles()[i].Active, _items->Missiles()[i].X, 0);
    for (std::size_t i = 0; i < _balls.size(); ++i)
    {
        const Core::BeachBallState& ball = _items->BeachBalls()[i];
        _ballLerp.Capture(i, ball.Active, ball.X, ball.Y);
    }
    // Set by Bind together with _items, so the check above covers it.
    _sky->OnSimStepped();
}

// ---- In every frame

void ItemEffectsView::Frame()
{
    if (!_items)
        return;
    const float alpha = StepLerp::Alpha();
    const double time = Clock::Frame().Game;
    PoseSaws(alpha, time);
    PoseMissiles(alpha, time);
    PoseOils();
    PoseTraps(time);
    PoseSnowmen(time);
    PoseBeachBalls(alpha);
    _ash->Update(*_items, _scene.Views, static_cast<float>(time));
    // BindBlue makes the three together, so testing one is enough.
    if (!_doors)
        return;
    const float dt = Clock::Frame().GameDelta;
    _doors->Update(dt);
    _winds->Update(dt);
    _mirrors->Update(dt);
}

float ItemEffectsView::SlopeDegrees(float x) const
{
    return std::atan(_track->SlopeAt(x)) * Degrees;
}

float ItemEffectsView::DepthAt(float x) const
{
    return Track::Lanes::GroundDepth(_track->Profile(), x);
}

Quaternion ItemEffectsView::TopacPose(float slope, float spin, float wobble, float lean)
{
    // The lean axis is level and circles with the wobble. Read from the right, the product spins
    // the top about its own axis, leans it, then tilts it with the ground, so the fast spin
    // doesn't carry the lean around.
    const Vec3 leanAxis = Quaternion::AngleAxis(wobble, Vec3::Up()) * Vec3::Forward();
    return Quaternion::AngleAxis(slope, Vec3::Forward()) * Quaternion::AngleAxis(lean, leanAxis) *
           Quaternion::AngleAxis(-spin, Vec3::Up());
}

void ItemEffectsView::PoseSaws(float alpha, double time)
{
    for (std::size_t i = 0; i < _saws.size(); ++i)
    {
        const Core::SawState& saw = _items->Saws()[i];
        if (!Show(*_saws[i], saw))
            continue;
        const float x = _sawLerp.At(i, alpha, {saw.X, 0}).X;
        // The height is read at the smoothed x, so the top follows the ground between two steps as
        // well.
        _saws[i]->SetLocalPosition({x, _track->HeightAt(x), DepthAt(x)});
        // The direction sets the sense of the spin. The 97 degrees per index keep several tops
        // from wobbling in step.
        _saws[i]->SetLocalRotation(TopacPose(SlopeDegrees(x), TurnAt(time, TopSpin) * saw.Dir,
                                             TurnAt(time, TopWobble) + 97 * static_cast<float>(i), TopLean));
    }
}

// Cruises at a level height and dives at the body of its target.
void ItemEffectsView::PoseMissiles(float alpha, double time)
{
    for (std::size_t i = 0; i < _missiles.size(); ++i)
    {
        const Core::MissileState& missile = _items->Missiles()[i];
        if (!Show(*_missiles[i], missile))
            continue;
        const float x = _missileLerp.At(i, alpha, {missile.X, 0}).X;
        const Core::RunnerState& target = _items->RunnerStateAt(missile.Target);
        // 0 from 5.5 metres away, 1 within 1.5: at 3.5 metres it is 0.5. Once there is a contact
        // tick it stays 1, whatever the distance.
        const float aim =
            missile.ContactTick >= 0 ? 1 : Clamp01(1 - (std::abs(target.X - x) - MissileAimNear) / MissileAimSpan);
        const float cruise = _track->HeightAt(x) + MissileHeight;
        // The bob calms down as the missile closes in, from 0.06 to 0.018 metres.
        const float bob = static_cast<float>(std::sin(9 * time)) * 0.06f * (1 - 0.7f * aim);
        const float slope = SlopeDegrees(x);
        // Squaring lets the dive begin gently: at an aim of 0.5 the missile has come a quarter of
        // the way down to the body.
        _missiles[i]->SetLocalPosition({x, Lerp(cruise, target.Y + MissileBodyHeight, aim * aim) + bob, DepthAt(x)});
        // Flying left it is turned half round, which mirrors the tilt; the negated slope keeps its
        // nose along the ground.
        _missiles[i]->SetLocalRotation(missile.Dir < 0 ? Quaternion::Euler(0, 180, -slope)
                                                       : Quaternion::Euler(0, 0, slope));
    }
}

void ItemEffectsView::PoseOils()
{
    // Show stands first in the condition because it also switches the object on or off. Oil that
    // lies still on solid ground keeps its mesh; it is laid again only if its x changed or part of
    // it may ride on a ferry.
    for (std::size_t i = 0; i < _oils.size(); ++i)
        if (const Core::OilState& oil = _items->Oils()[i];
            Show(*_oils[i].Shown, oil) && (_oils[i].LaidAt != oil.X || _oils[i].MayRide))
            Lay(_oils[i], oil);
}

void ItemEffectsView::Lay(Slick& slick, const Core::OilState& oil) const
{
    slick.LaidAt = oil.X;
    slick.MayRide = false;
    // The oil reaches from X to X + Length, while the mesh is centred, hence the middle.
    const float middle = oil.X + oil.Length / 2, ground = _track->HeightAt(middle);
    slick.Shown->SetLocalPosition({middle, ground + OilLift, DepthAt(middle)});
    if (!slick.Shape)
        return;
    const MeshData& flat = _flatOil->Data();
    MeshData& shape = slick.Shape->Edit();
    slick.IsBorne.resize(shape.Positions.size());
    for (std::size_t i = 0; i < shape.Positions.size(); ++i)
    {
        // Starts from the flat mesh each time, so that laying it again doesn't stretch it further.
        // The object isn't tilted: the slope comes from the heights of the vertices.
        const float x = flat.Positions[i].X * oil.Length;
        const std::optional<float> floor = FloorAt(*_track, middle + x, _items->CurrentTick());
        slick.IsBorne[i] = floor.has_value();
        // One vertex over a gap is enough on a course with ferries. PoseOils then lays the slick
        // in every frame, as the floor there comes and goes.
        slick.MayRide |= !_track->HasGround(middle + x) && !_track->Profile().Ferries().empty();
        // Heights are relative to the object, which stands at the ground height of its middle: a
        // floor at 2.3 over a ground of 2.0 lifts the vertex by 0.3. A vertex without a floor
        // stays level, and its triangles are dropped below.
        shape.Positions[i] = {x, flat.Positions[i].Y + floor.value_or(ground) - ground, flat.Positions[i].Z};
    }
    std::vector<std::uint32_t>& shown = shape.Triangles(); // up to the brink of a gap
    shown.clear();
    const std::vector<std::uint32_t>& all = flat.Submeshes.front();
    // A triangle stays only if its three corners are borne. The indices are read from the flat
    // mesh, so triangles dropped earlier return when a ferry arrives.
    for (auto corner = all.begin(); corner != all.end(); corner += 3)
        if (std::all_of(corner, corner + 3, [&slick](std::uint32_t vertex) { return slick.IsBorne[vertex]; }))
            shown.insert(shown.end(), corner, corner + 3);
    shape.RecalculateNormals();
}

template <typename Entry>
std::optional<Vec3> ItemEffectsView::Rest(Object& object, const Entry& entry, double& shownAt, double time) const
{
    const auto floor = entry.Active ? FloorAt(*_track, entry.X, _items->CurrentTick()) : std::nullopt;
    // Asked before SetActive, while the object still tells whether it was shown in the last frame.
    // The pop therefore starts again when a ferry brings back the floor.
    if (floor && !object.IsActive())
        shownAt = time;
    object.SetActive(floor.has_value());
    return floor ? std::optional(Vec3{entry.X, *floor, DepthAt(entry.X)}) : std::nullopt;
}

void ItemEffectsView::PoseTraps(double time)
{
    for (std::size_t i = 0; i < _traps.size(); ++i)
    {
        const auto place = Rest(*_traps[i], _items->Traps()[i], _trapsShownAt[i], time);
        if (!place)
            continue;
        const float up = Popped(time, _trapsShownAt[i]);
        // The swell is 1 at both ends and 1.35 halfway, where the height is 1.35 * 0.6 = 0.81. A
        // trap begins at a fifth of its height and settles at its full size.
        const float swell = 1 + 0.35f * std::sin(Pi * up);
        _traps[i]->SetLocal(*place, Quaternion::Euler(0, 0, SlopeDegrees(place->X)),
                            {swell, swell * (0.2f + 0.8f * up), swell});
    }
}

void ItemEffectsView::PoseSnowmen(double time)
{
    for (std::size_t i = 0; i < _snowmen.size(); ++i)
    {
        const auto place = Rest(*_snowmen[i], _items->Snowmen()[i], _snowmenShownAt[i], time);
        if (!place)
            continue;
        const float up = Popped(time, _snowmenShownAt[i]);
        const float swell = 1 + 0.06f * std::sin(Pi * up);
        // Height starts at three tenths of the width and ends equal to it, at 0.4. Position and
        // scale alone are set, so a snowman doesn't tilt with the slope.
        const float width = SnowmanSize * swell;
        _snowmen[i]->SetLocalPosition(*place);
        _snowmen[i]->SetLocalScale({width, width * (0.3f + 0.7f * up), width});
    }
}

// Rolls, and gives way where it touches the ground.
void ItemEffectsView::PoseBeachBalls(float alpha)
{
    constexpr float radius = Core::ItemSystem::BeachBallRadius;
    for (std::size_t i = 0; i < _balls.size(); ++i)
    {
        const Core::BeachBallState& ball = _items->BeachBalls()[i];
        if (!Show(*_balls[i], ball))
            continue;
        const Vec2 at = _ballLerp.At(i, alpha, {ball.X, ball.Y});
        // 1 when the ball touches the ground and 0 from a quarter of a metre above it; an eighth
        // gives 0.5.
        const float pressed = 1 - Clamp01((at.Y - radius - _track->HeightAt(at.X)) * 4);
        // The middle sinks as the ball flattens, so that it stays on the ground. The roll comes
        // straight from x, about 57 degrees for each radius travelled, so it needs no stored angle
        // and turns back when the ball does.
        _balls[i]->SetLocal({at.X, at.Y - 0.12f * pressed, DepthAt(at.X)},
                            Quaternion::Euler(0, 0, -at.X / radius * Degrees),
                            {1 + 0.18f * pressed, 1 - 0.25f * pressed, 1 + 0.18f * pressed});
    }
}
}
