/*
 * Builds small birds and butterflies from two plain meshes and poses them anew each frame. Make
 * hangs the bodies under s.Life and the wings under their body, so showing, scaling or moving a
 * body takes its wings along. The flock has one moving point from which each bird's place is
 * worked out, while each butterfly keeps a flight of its own. Both measure distance from the main
 * camera's X, and without a camera they return before their clock advances.
 */
#include "Track/Scenery/Life/Birds.h"

#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Renderer.h"

namespace Tornik::Track
{
namespace
{
// Looks along +x; the nose has the colour of the wings' tips.
MeshPtr BodyOf(Bird::Plumage plumage)
{
    MeshData body;
    body.Positions = {{0.28f, 0, 0}, {0, 0.08f, 0}, {-0.28f, 0, 0}, {0, -0.07f, 0}, {0, 0, 0.08f}, {0, 0, -0.08f}};
    body.Colors.assign(body.Positions.size(), plumage.Body);
    body.Colors.front() = plumage.Tip;
    body.Triangles() = {0, 4, 1, 0, 1, 5, 2, 1, 4, 2, 5, 1, 0, 3, 4, 0, 5, 3, 2, 4, 3, 2, 3, 5};
    body.RecalculateNormals();
    return std::make_shared<Mesh>("LifeBody", std::move(body));
}

// Seen from above and from below.
MeshPtr WingOf(Bird::Plumage plumage)
{
    // The root lies at Z 0 and the tip at Z 0.42, so a turn about X makes the wing flap. The
    // corners are there twice, and the second triangle runs the other way round (3, 5, 4) to match
    // its downward normals.
    MeshData wing;
    for (const Vec3 normal : {Vec3::Up(), -Vec3::Up()})
    {
        wing.Positions.insert(wing.Positions.end(), {{0.1f, 0, 0}, {-0.12f, 0, 0}, {-0.04f, 0.02f, 0.42f}});
        wing.Colors.insert(wing.Colors.end(), {plumage.Body, plumage.Body, plumage.Tip});
        wing.Normals.insert(wing.Normals.end(), 3, normal);
    }
    wing.Triangles() = {0, 1, 2, 3, 5, 4};
    return std::make_shared<Mesh>("LifeWing", std::move(wing));
}

Object& AddPart(Object& parent, std::string name, const MeshPtr& mesh)
{
    Object& part = parent.AddChild(std::move(name));
    part.Add<MeshRenderer>(mesh, Material::Find("World")).CastsShadows = false;
    return part;
}

// Swings between minus and plus the given degrees. The number shifts the phase by 1.7 radians, so
// that neighbours don't beat in step.
float Beat(std::size_t number, float now, float perSecond, float degrees)
{
    return degrees * std::sin(1.7f * static_cast<float>(number) + 2 * Pi * perSecond * now);
}
}

std::vector<Bird> Bird::Make(Scenery& s, const char* name, int count, Plumage plumage, float scale)
{
    const MeshPtr body = BodyOf(plumage), wing = WingOf(plumage);
    std::vector<Bird> birds;
    for (int i = 0; i < count; ++i)
    {
        Object& bird = AddPart(s.Life, name, body);
        bird.SetLocalScale(Vec3::One() * scale);
        Object &left = AddPart(bird, "WingL", wing), &right = AddPart(bird, "WingR", wing);
        // Mirrors the shared mesh to the other side, which is why Pose needs opposite angles to
        // lift both wings.
        right.SetLocalScale({1, 1, -1});
        bird.SetActive(false);
        birds.push_back({bird, left, right});
    }
    return birds;
}

void Bird::Pose(Vec3 position, Quaternion rotation, float wings) const
{
    _body->SetLocalPosition(position);
    _body->SetLocalRotation(rotation);
    _left->SetLocalRotation(Quaternion::Euler(-wings, 0, 0));
    _right->SetLocalRotation(Quaternion::Euler(wings, 0, 0));
}

// ---- The flock

Flock::Flock(Scenery& s) : _s(s), _birds(Bird::Make(s, "Flock", 7, {{52, 58, 72, 255}, {210, 214, 226, 255}}, 1.1f)) {}

void Flock::Show(bool isShown)
{
    for (const Bird& bird : _birds)
        bird.Show(isShown);
}

// The clock runs on, but with _next at 0 no wait is left, so the next Frame that finds a camera
// calls Begin.
void Flock::Restart()
{
    Show(false);
    _next = 0;
    _isCalled = true;
}

void Flock::Begin(float cameraX)
{
    constexpr float Behind = 32, Ahead = 40;
    constexpr float OutOfSight = 62; // ahead, as far as the widest picture reaches at that depth
    _way = _s.Next01() < 0.5f ? 1.0f : -1.0f;
    const float up = _s.Next01();
    // The exchange uses up the call, so later flocks start 62 m ahead again. That distance has to
    // stay below Gone in Frame, or a flock could vanish in the frame it begins.
    const float from = !std::exchange(_isCalled, false) ? OutOfSight : _way > 0 ? -Behind : Ahead;
    _middle = {cameraX + from, _s.Height(cameraX) + 11 + 5 * up, 24 + 14 * _s.Next01()};
    Show(true);
}

void Flock::Frame()
{
    constexpr float Speed = 4.2f, Climb = 0.25f;
    constexpr float Gone = 70; // metres from the camera
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    const float cameraX = camera->Owner().Position().X, seconds = Clock::Frame().GameDelta;
    _now += seconds;
    if (!_birds.front().IsShown())
    {
        if (_now < _next)
            return;
        Begin(cameraX);
    }
    _middle = _middle + Vec3{_way * Speed, Climb, 0} * seconds;
    const Quaternion heading = Quaternion::Euler(0, _way > 0 ? 0.0f : 180.0f, 0);
    for (std::size_t i = 0; i < _birds.size(); ++i)
    {
        // Bird 0 leads, odd numbers form one arm and even ones the other. Bird 5 has rank 3 and
        // side -1, which puts it 4.2 m behind the leader, 1.05 m lower and 3.3 m less in Z.
        const float rank = std::floor((static_cast<float>(i) + 1) / 2), side = i == 0       ? 0.0f
                                                                               : i % 2 == 1 ? -1.0f
                                                                                            : 1.0f;
        _birds[i].Pose(_middle + Vec3{-_way * 1.4f, 0.35f * side, 1.1f * side} * rank, heading,
                       Beat(i, _now, 3.2f, 38));
    }
    if (std::abs(_middle.X - cameraX) > Gone)
    {
        Show(false);
        _next = _now + 10 + 10 * _s.Next01();
    }
}

// ---- Butterflies

Butterflies::Butterflies(Scenery& s)
    : _s(s), _flies(Bird::Make(s, "Butterfly", 6, {{40, 30, 30, 255}, {255, 196, 70, 255}}, 0.6f)),
      _flights(_flies.size())
{
}

void Butterflies::Frame()
{
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    const float seconds = Clock::Frame().GameDelta;
    _now += seconds;
    for (std::size_t i = 0; i < _flies.size(); ++i)
        Step(i, camera->Owner().Position().X, seconds);
}

void Butterflies::Step(std::size_t number, float cameraX, float seconds)
{
    constexpr float OutOfSight = 28, Lost = 60; // metres from the camera
    constexpr float Fastest = 1.3f;
    constexpr float NearZ = 3.3f, FarZ = 8;
    const auto k = static_cast<float>(number);
    auto& [position, velocity] = _flights[number];
    // One that is hidden or over 60 m off, as after a jump of the camera, reappears 2 to 22 m
    // ahead, within the picture. One merely left more than 28 m behind is moved 28 to 36 m ahead,
    // where its arrival isn't seen.
    const bool isLost = !_flies[number].IsShown() || std::abs(position.X - cameraX) > Lost;
    if (isLost || position.X < cameraX - OutOfSight)
    {
        const float ahead = isLost ? 2 + 20 * _s.Next01() : OutOfSight + 8 * _s.Next01(), z = 3.5f + 4 * _s.Next01(),
                    along = (_s.Next01() - 0.5f) * 1.2f;
        position = {cameraX + ahead, 0, z};
        velocity = {along, 0, (_s.Next01() - 0.5f) * 0.6f};
        _flies[number].Show(true);
    }
    velocity = velocity + Vec3{std::sin(1.3f * _now + 2.1f * k), 0, std::cos(0.9f * _now + k)} * (0.8f * seconds);
    if (const float speed = Length(velocity); speed > Fastest)
        velocity = velocity * (Fastest / speed);
    position = position + velocity * seconds;
    // Only the place is held, not the velocity, so it slides along the edge until the steering
    // turns it back.
    position.Z = std::clamp(position.Z, NearZ, FarZ);
    _flies[number].Pose(_s.P(position.X, position.Z, 0.7f + 0.25f * std::sin(2.3f * _now + k)),
                        Quaternion::Euler(0, velocity.X >= 0 ? 0.0f : 180.0f, 0), Beat(number, _now, 7, 70));
}
}
