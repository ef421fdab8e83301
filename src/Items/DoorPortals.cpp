/*
 * Draws each door as two swirling portals, an entry and an exit, and plays effects when runners go
 * through. The constructor makes both ends of every door up front, so the doors and views of the
 * scene must be there by then. Update advances one clock, poses the doors from the state of the
 * items, and then deals with runners that entered. Without a Vfx player the portals still show,
 * but no sparks, pulses or bursts.
 */
#include "Items/DoorPortals.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Format.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Math/Random.h"
#include "Engine/Render/Shapes.h"
#include "Items/StepLerp.h"
#include "Runner/RunnerView.h"
#include "Runner/Vfx/ToonAtlas.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Track/Lanes.h"

namespace Tornik::Items
{
using Runner::VfxCell;
using Runner::VfxChannel;

namespace
{
constexpr float Width = 1.5f; // metres
constexpr float Height = 2.1f;
constexpr float Lift = 0.06f; // above the floor
constexpr float OpenSeconds = 0.16f;
constexpr float CloseSeconds = 0.22f;
constexpr float BackSpin = 200; // degrees a second
constexpr float FrontSpin = -320;
constexpr float FrontScale = 0.82f;
constexpr float Depth = Track::Lanes::Outermost + 0.45f; // behind all lanes
constexpr float PulseSeconds = 0.2f;
constexpr float PassSeconds = 0.12f; // from one end to the other

constexpr Color BackTint = {0.62f, 0.95f, 1, 1};
constexpr Color SparkTint = {0.6f, 0.96f, 1, 1};
}

// ---- Making

DoorPortals::DoorPortals(Object& parent, const ItemScene& scene) : _scene(scene)
{
    // -1 means that no exit effect is waiting; otherwise it is a time on _clock.
    _outsAt.assign(scene.Views.size(), -1);
    _doors.resize(scene.Items->Doors().size());
    // Two ends per door: i = 5 is the exit of door 2.
    for (std::size_t i = 0; i < 2 * _doors.size(); ++i)
    {
        const auto seed = static_cast<float>(i);
        Portal& portal = _doors[i / 2].Ends[i % 2];
        Object& root = parent.AddChild(Format(i % 2 == 0 ? "DoorIn_{0}" : "DoorOut_{0}", i / 2));
        portal.Root = &root;
        portal.Back =
            MakeSwirl(root, "Back", Runner::ToonShape::Swirl, Runner::ToonRamp::Ice, BackTint, 0.17f + 0.13f * seed);
        portal.Front = MakeSwirl(root, "Front", Runner::ToonShape::SwirlB, Runner::ToonRamp::White, Color::White(),
                                 0.61f + 0.07f * seed);
        // Slightly off the back swirl, towards the lanes, so the two quads don't lie in one plane.
        portal.Front.Quad->SetLocal({0, 0, -0.02f}, {}, Vec3::One() * FrontScale);
        root.SetActive(false);
    }
}

DoorPortals::Swirl DoorPortals::MakeSwirl(Object& parent, const char* name, Runner::ToonShape shape,
                                          Runner::ToonRamp ramp, Color tint, float seed)
{
    MeshData quad = Shapes::Card(1, 1);
    Shapes::Paint(quad, tint);
    // The second set of coordinates holds what stays fixed: shape and seed. Age and ramp go into
    // the first, through WriteAge. Each swirl needs a mesh of its own, or all would age together.
    quad.Uv1.assign(quad.Positions.size(), {static_cast<float>(shape), 1, seed, 0});
    Swirl swirl{&parent.AddChild(name), std::make_shared<Mesh>(name, std::move(quad)), ramp};
    // This stores the ramp as well, so the quad has it before Place first finds a changed age.
    swirl.WriteAge(0);
    auto& renderer = swirl.Quad->Add<MeshRenderer>(swirl.Shape, Runner::ToonAtlas::ToonMaterial());
    renderer.CastsShadows = renderer.ReceivesShadows = false;
    return swirl;
}

void DoorPortals::Swirl::WriteAge(float age) const
{
    for (Vec4& corner : Shape->Edit().Uv)
        corner = {corner.X, corner.Y, age, static_cast<float>(Ramp)};
}

// ---- In every frame

void DoorPortals::Update(float dt)
{
    // Advanced before anything else, since spins, pulses and waiting exits are all measured on it.
    _clock += dt;
    for (std::size_t i = 0; i < _doors.size(); ++i)
        UpdateDoor(i, dt);
    UpdatePasses();
}

// Its lower edge floats above the floor, also where that slopes.
Vec3 DoorPortals::CenterOf(float x, std::int32_t layer) const
{
    const auto& decks = _scene.Track->Ledges();
    const bool isOnDeck = layer >= 0 && layer < static_cast<std::int32_t>(decks.size());
    // A layer that is no ledge, such as -1, stands on the ground. The extra lift there grows with
    // the slope: 0.2 gives 0.2 * 1.5 * 0.35 = 0.105 m.
    const float floor =
        isOnDeck ? decks[layer].TopY : _scene.Track->HeightAt(x) + std::abs(_scene.Track->SlopeAt(x)) * Width * 0.35f;
    return {x, floor + Lift + Height / 2, Depth};
}

// Both times are in seconds. Halfway through opening, at 0.08 s, it gives 1.176 * 0.525, about
// 0.62. Closing shrinks it only to 0.72; after that UpdateDoor switches the portal off.
float DoorPortals::ScaleAt(float opened, float remaining)
{
    const float open = Clamp01(opened / OpenSeconds);
    const float close = Clamp01(1 - remaining / CloseSeconds);
    const float overshoot = 1 + 0.22f * std::sin(Pi * open) * (1 - 0.4f * open);
    return overshoot * (0.05f + 0.95f * open) * (1 - 0.28f * close);
}

void DoorPortals::Place(Portal& portal, Vec3 center, float scale, float age, float turn)
{
    // Scaling works around the middle, so the middle sinks by what the lower half loses: 0.525 m
    // at half size. The lower edge stays where it is.
    portal.Root->SetLocalPosition(center - Vec3{0, Height / 2 * (1 - scale), 0});
    portal.Root->SetLocalScale({Width * scale, Height * scale, 1});
    portal.Back.Quad->SetLocalRotation(Quaternion::Euler(0, 0, BackSpin * turn));
    portal.Front.Quad->SetLocalRotation(Quaternion::Euler(0, 0, FrontSpin * turn));
    // Writing the age touches every corner of two meshes. While a door stands open its age stays
    // 0, so this skips the work.
    if (std::abs(age - portal.ShownAge) < 0.01f)
        return;
    portal.ShownAge = age;
    portal.Back.WriteAge(age);
    portal.Front.WriteAge(age);
}

void DoorPortals::UpdateDoor(std::size_t index, float dt)
{
    const Core::DoorState& state = _scene.Items->Doors()[index];
    Door& door = _doors[index];
    const Vec3 entry = CenterOf(state.EntryX, state.Layer);
    const Vec3 exit = CenterOf(state.ExitX, state.ExitLayer);
    // True only in the update where the door opens or shuts. Both ends are switched together, and
    // the burst comes with opening alone.
    if (std::exchange(door.IsShown, state.Active) != state.Active)
        for (std::size_t end = 0; end < 2; ++end)
        {
            door.Ends[end].Root->SetActive(state.Active);
            if (state.Active && _scene.Vfx)
                _scene.Vfx->Play(_scene.Vfx->Effects.ToonDoorIn, (end == 0 ? entry : exit) + Vec3{0, 0, 0.6f},
                                 {.Scale = 0.8f});
        }
    if (!state.Active)
        return;

    const auto whole = static_cast<float>(_scene.Items->DoorOpenTicks());
    // In seconds, from ticks at 60 a second. With 300 ticks in all, 294 left and an alpha of 0.5
    // it is 6.5 / 60, about 0.11. The remaining time is derived from it, so the two always fit
    // together.
    const float opened = std::max(0.0f, (whole - static_cast<float>(state.RemainingTicks) + StepLerp::Alpha()) / 60);
    const float remaining = std::max(0.0f, whole / 60 - opened);
    const float closing = Clamp01(1 - remaining / CloseSeconds);
    const float scale = ScaleAt(opened, remaining);
    Place(door.Ends[0], entry, scale, 0.9f * closing, _clock);
    // The negated clock makes the exit spin against the entry.
    Place(door.Ends[1], exit, scale, 0.9f * closing, -_clock);
    Stream(entry, -1, dt);
    Stream(exit, 1, dt);
    // Pulses wait until the door is fully open and stop once it starts to close. Each door keeps
    // its own next time.
    if (opened >= OpenSeconds && closing <= 0 && _clock >= door.PulsesAt)
    {
        door.PulsesAt = _clock + PulseSeconds;
        Pulse(entry, exit);
    }
}

// Sparks rush from the rim into the entry, and out of the exit.
void DoorPortals::Stream(Vec3 center, float direction, float dt) const
{
    // A chance per call, so the rate doesn't hang on the frame rate: with a budget of 1 and dt =
    // 1/60 it is 0.6, about 36 sparks a second. One call emits one at most, so very long frames
    // give fewer.
    if (!_scene.Vfx || Random::Value() > Runner::VfxPlayer::Budget() * 36 * dt)
        return;
    const float angle = 2 * Pi * Random::Value();
    const Vec3 rim{Width / 2 * std::cos(angle), Height / 2 * std::sin(angle), 0};
    // At 3.2 times the rim a second, 0.28 s covers about 0.9 of it: inwards from the rim almost to
    // the middle, outwards from 0.2 to just past the rim.
    _scene.Vfx->EmitOne({VfxChannel::Spark, VfxCell::Streak,
                         center + rim * (direction < 0 ? 1 : 0.2f) - Vec3{0, 0, 0.05f}, rim * (3.2f * direction), 0.22f,
                         0.28f, SparkTint});
}

void DoorPortals::Pulse(Vec3 entry, Vec3 exit) const
{
    // Below half the budget the whole pulse is dropped, not thinned out.
    if (!_scene.Vfx || Runner::VfxPlayer::Budget() < 0.5f)
        return;
    const auto emit = [&](VfxChannel channel, VfxCell cell, Vec3 at, float size, Color color) {
        _scene.Vfx->EmitOne({channel, cell, at - Vec3{0, 0, 0.04f}, {}, size, 0.28f, color});
    };
    emit(VfxChannel::Glow, VfxCell::Ring, entry, 2.415f, SparkTint);
    emit(VfxChannel::Glow, VfxCell::Soft, entry, 1.65f, BackTint);
    emit(VfxChannel::Puff, VfxCell::Ring, exit, 1.47f, Color::White());
    emit(VfxChannel::Glow, VfxCell::Soft, exit, 1.65f, BackTint);
}

void DoorPortals::Enter(std::int32_t runner, const Core::RunnerState& shown)
{
    const auto doors = _scene.Items->Doors();
    // The runner's state gives only where it went in, so the door is found by its entry, to within
    // a centimetre. If none matches, the layer becomes -1 and the effect sits at ground height.
    const auto taken = std::ranges::find_if(doors, [&](const Core::DoorState& door)
                                            { return std::abs(door.EntryX - shown.DoorFromX) < 0.01f; });
    Vec3 at = CenterOf(shown.DoorFromX, taken == doors.end() ? -1 : taken->Layer);
    // At the runner's own depth, since the portals stand behind all lanes.
    at.Z = _scene.Views[static_cast<std::size_t>(runner)]->Owner().Position().Z;
    if (_scene.Vfx)
        _scene.Vfx->Play(_scene.Vfx->Effects.ToonDoorIn, at);
    // Entering again before this time replaces it, so only the later exit is shown.
    _outsAt[static_cast<std::size_t>(runner)] = _clock + PassSeconds;
}

void DoorPortals::UpdatePasses()
{
    _scene.ForEach(Core::RaceEvent::Kind::Door, _heard,
                   [this](std::int32_t runner, const Core::RunnerState& shown) { Enter(runner, shown); });
    for (std::int32_t i = 0; i < _scene.RunnerCount(); ++i)
    {
        float& outAt = _outsAt[static_cast<std::size_t>(i)];
        // The exit effect plays where the runner is now, not at a place noted on entering.
        // Clearing the time first makes it play once.
        if (outAt < 0 || _clock < outAt)
            continue;
        outAt = -1;
        if (_scene.Vfx)
            _scene.Vfx->Play(_scene.Vfx->Effects.ToonDoorOut,
                             _scene.Views[static_cast<std::size_t>(i)]->Owner().Position(),
                             {.Tint = _scene.Vfx->ColorOf(i)});
    }
}
}
