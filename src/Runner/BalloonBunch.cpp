#include "Runner/BalloonBunch.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Runner/Elastic.h"

namespace Tornik::Runner
{
namespace
{
constexpr float ReleaseSeconds = 1.3f;
constexpr float GrowSeconds = 0.22f;
constexpr float ArmIn = 0.15f;
constexpr float ArmOut = 0.2f;
constexpr float Lift = 1.05f; // of the runner's height, as are the next two
constexpr float Size = 0.5f;
constexpr std::array<Vec3, BalloonBunch::Count> Spread = {
    {{-0.28f, 0, 0.08f}, {0.05f, 0.23f, -0.07f}, {0.32f, -0.03f, 0.03f}}};
constexpr float Stiffness = 34;
constexpr float Damping = 6.5f;
constexpr float Inertia = 0.035f;
constexpr float Lean = 0.012f;    // back, for each m/s
constexpr float RiseSpeed = 3.2f; // m/s
constexpr float RiseAccel = 12;
constexpr float ReleaseDrag = 2.5f;
constexpr float KnotFollow = 3;
constexpr float TeleportJump = 2; // metres
constexpr std::array<Color, 4> Candy = {
    {{0.94f, 0.22f, 0.30f, 1}, {1, 0.82f, 0.18f, 1}, {0.30f, 0.70f, 1, 1}, {0.35f, 0.85f, 0.40f, 1}}};

float HueOf(Color color) // degrees
{
    const float most = std::max({color.R, color.G, color.B});
    const float range = most - std::min({color.R, color.G, color.B});
    if (range <= 0)
        return 0;
    const float sixth = most == color.R   ? (color.G - color.B) / range
                        : most == color.G ? (color.B - color.R) / range + 2
                                          : (color.R - color.G) / range + 4;
    return 60 * (sixth < 0 ? sixth + 6 : sixth);
}

MeshPtr BuildMesh()
{
    constexpr int rings = 15;
    constexpr int sides = 18;
    constexpr float bottom = 0.5f;
    constexpr float top = 0.55f;
    MeshData data;
    for (int i = 0; i < rings; ++i)
    {
        const float y = (bottom + top) * static_cast<float>(i) / (rings - 1) - bottom;
        const float end = y < 0 ? y / bottom : y / top;
        const float round = 0.42f * std::sqrt(std::max(1 - end * end, 0.0f)) * (y < 0 ? 1 - 0.4f * end * end : 1);
        const float radius = i == 0 ? 0.06f : round;
        for (int j = 0; j < sides; ++j)
        {
            const float angle = 2 * Pi * static_cast<float>(j) / sides;
            data.Positions.push_back({radius * std::cos(angle), y, radius * std::sin(angle)});
        }
    }
    const auto neck = static_cast<std::uint32_t>(data.Positions.size());
    data.Positions.push_back({0, -bottom, 0});
    data.Positions.push_back({0, -bottom - 0.1f, 0});
    for (std::uint32_t c = 0; c < (rings - 1) * sides; ++c)
    {
        const std::uint32_t n = c % sides + 1 == sides ? c + 1 - sides : c + 1;
        data.AddTriangle(c, c + sides, n);
        data.AddTriangle(n, c + sides, n + sides);
    }
    for (std::uint32_t j = 0; j < sides; ++j)
    {
        const std::uint32_t n = (j + 1) % sides;
        data.AddTriangle(j, n, neck + 1);
        data.AddTriangle(n, j, neck);
    }
    data.RecalculateNormals();
    return std::make_shared<Mesh>("Balloon", std::move(data));
}
}

const MeshPtr& BalloonBunch::BalloonMesh()
{
    static const auto& mesh = *new MeshPtr(BuildMesh());
    return mesh;
}

std::array<Color, BalloonBunch::Count> BalloonBunch::PickColors(Color own)
{
    struct Choice
    {
        Color Is;
        float Distance = -1;
    };
    Choice farthest;
    Choice second;
    for (const Color candy : Candy)
    {
        const float apart = std::abs(HueOf(own) - HueOf(candy));
        const Choice choice{candy, std::min(apart, 360 - apart)};
        if (choice.Distance > farthest.Distance)
            second = std::exchange(farthest, choice);
        else if (choice.Distance > second.Distance)
            second = choice;
    }
    return {farthest.Is, own, second.Is};
}

BalloonBunch& BalloonBunch::Create(Object& parent)
{
    Object& object = parent.AddChild("BalloonBunch");
    auto& bunch = object.Add<BalloonBunch>();
    for (std::size_t i = 0; i < Count; ++i)
    {
        auto& shape =
            object.AddChild(Format("Balloon{0}", i)).Add<MeshRenderer>(BalloonMesh(), Material::Find("Balloon"));
        shape.CastsShadows = shape.ReceivesShadows = false;
        bunch._balloons[i].Shape = &shape;
    }
    bunch._strings = &object.Add<LineRenderer>(Material::Find("String"));
    bunch._strings->Width = 0.022f;
    bunch._strings->CastsShadows = false;
    bunch._strings->Points.resize(2 * Count);
    object.SetActive(false);
    return bunch;
}

// ---- In a hand

void BalloonBunch::Attach(CastRig& rig, Color own)
{
    const CastRig::Arm* arm = rig.NearArm();
    Attach(arm ? *arm : CastRig::Arm(), rig.BodyHeight(), own);
}

void BalloonBunch::Attach(CastRig::Arm arm, float height, Color own)
{
    _arm = std::move(arm);
    _height = std::max(height, 0.6f);
    _handPlace = HandPlace();
    _handSpeed = {};
    const auto colors = PickColors(own);
    for (std::size_t i = 0; i < Count; ++i)
    {
        _balloons[i].Is = colors[i];
        _balloons[i].Shape->Properties.Set("_BaseColor", colors[i]);
        _balloons[i].Offset = Target(i);
        _balloons[i].Speed = {};
    }
    _mode = Mode::Held;
    _time = 0;
    Owner().SetActive(true);
    Step(0);
}

void BalloonBunch::Release()
{
    if (_mode != Mode::Held)
        return;
    _mode = Mode::Released;
    _time = 0;
    _knot = _handPlace;
    _flySpeed = _handSpeed;
}

void BalloonBunch::Clear()
{
    _raised = 0;
    _mode = Mode::Off;
    Owner().SetActive(false);
}

Vec3 BalloonBunch::HandPlace() const
{
    return _arm.Hand ? _arm.Hand->Position() : Owner().Position();
}
Vec3 BalloonBunch::Target(std::size_t balloon) const
{
    return (Vec3::Up() * Lift + Spread[balloon]) * _height;
}

float BalloonBunch::TopY() const
{
    float top = -std::numeric_limits<float>::infinity();
    if (_mode == Mode::Held)
        for (const Balloon& balloon : _balloons)
            top = std::max(top, balloon.Shape->WorldBounds().Max.Y);
    return top;
}

// ---- In every frame

void BalloonBunch::LateFrame()
{
    Step(Clock::Frame().GameDelta);
}

void BalloonBunch::Step(float dt)
{
    if (_mode == Mode::Off)
        return;
    _raised = _mode == Mode::Held ? MoveTowards(_raised, 1, dt / ArmIn) : MoveTowards(_raised, 0, dt / ArmOut);
    _time += dt;
    if (_raised > 0)
        _arm.Aim(CastRig::StringAim, _raised);
    if (_mode == Mode::Held)
        Bob(dt);
    else
        FloatOff(dt);
    Draw();
    if (_mode == Mode::Released && _time >= ReleaseSeconds)
        Clear();
}

void BalloonBunch::Bob(float dt)
{
    // Who is thrown to another place doesn't fling them.
    const Vec3 place = HandPlace();
    const bool isMove = dt > 0 && Length(place - _handPlace) <= TeleportJump;
    const Vec3 speed = isMove ? (place - _handPlace) * (1 / dt) : Vec3{};
    const Vec3 push = isMove ? (speed - _handSpeed) * (1 / dt) : Vec3{};
    _handPlace = place;
    _handSpeed = speed;
    const auto now = static_cast<float>(std::fmod(Clock::Frame().Game, 2 * static_cast<double>(Pi) / 2.1));
    for (std::size_t i = 0; i < Count; ++i)
    {
        Balloon& balloon = _balloons[i];
        const Vec3 target = Target(i) - Vec3{Lean * speed.X * _height, 0, 0};
        balloon.Speed += ((target - balloon.Offset) * Stiffness - balloon.Speed * Damping - push * Inertia) * dt;
        balloon.Offset += balloon.Speed * dt;
        const float bob = 0.03f * _height * std::sin((0.7f * static_cast<float>(i) + now) * 2.1f);
        balloon.Place = place + balloon.Offset + Vec3::Up() * bob;
    }
}

void BalloonBunch::FloatOff(float dt)
{
    const float drag = std::exp(-ReleaseDrag * dt);
    _flySpeed = {_flySpeed.X * drag, MoveTowards(_flySpeed.Y, RiseSpeed, RiseAccel * dt), _flySpeed.Z * drag};
    Vec3 middle;
    for (std::size_t i = 0; i < Count; ++i)
    {
        const float sway = 0.4f * std::sin(3 * _time + static_cast<float>(i));
        _balloons[i].Place += (_flySpeed + Vec3{sway, 0, 0}) * dt;
        middle += _balloons[i].Place * (1.0f / Count);
    }
    _knot = Lerp(_knot + _flySpeed * dt, middle - Vec3::Up() * (_height * Lift), 1 - std::exp(-KnotFollow * dt));
}

void BalloonBunch::Draw()
{
    const bool isHeld = _mode == Mode::Held;
    const float grown =
        isHeld ? Elastic(Clamp01(_time / GrowSeconds)) : 1 - Clamp01((_time - (ReleaseSeconds - 0.3f)) / 0.3f);
    const float size = std::max(grown, 0.0f) * _height * Size;
    const Vec3 root = isHeld ? _handPlace : _knot;
    for (std::size_t i = 0; i < Count; ++i)
    {
        const Vec3 place = _balloons[i].Place;
        Object& object = _balloons[i].Shape->Owner();
        object.SetRotation(Slerp({}, Quaternion::FromTo(Vec3::Up(), Normalized(place - root)), 0.6f));
        object.SetPosition(place);
        // In metres, whatever holds the bunch.
        object.SetLocalScale(size / std::max(Owner().WorldScale().Y, 0.001f));
        _strings->Points[2 * i] = root;
        _strings->Points[2 * i + 1] = place - object.Up() * (0.6f * size);
    }
}
}
