/*
 * Throws the top up and back from the feet on a path of its own. Create sets it up once, hidden.
 * Play resets it and starts a flight, LateFrame moves it on by game time, and after 0.62 s it
 * hides itself, ready for the next Play.
 */
#include "Runner/TopacKick.h"

#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"

namespace Tornik::Runner
{
namespace
{
constexpr float Seconds = 0.62f;
constexpr float ShrinksFrom = 0.7f; // of them
constexpr float Gravity = 24;       // m/s²
constexpr float UpSpeed = 6.4f;     // m/s
constexpr float BackSpeed = 2.6f;
constexpr float SpinDegrees = 1100; // a second
constexpr float TumbleDegrees = 300;
constexpr float StartBack = 0.32f; // metres
constexpr float StartUp = 0.08f;
}

TopacKick& TopacKick::Create(Object& world, const Template& top)
{
    Object& object = world.AddChild("TopacKick");
    auto& kick = object.Add<TopacKick>();
    Object& body = top.Place(object);
    body.Name = "Body";
    if (auto* renderer = body.Get<MeshRenderer>(); renderer && renderer->Mesh)
    {
        kick._center = renderer->Mesh->GetBounds().Center().Y;
        renderer->CastsShadows = renderer->ReceivesShadows = false;
    }
    // Puts the middle of the mesh at the owner's origin, about which Step turns and shrinks it.
    body.SetLocalPosition({0, -kick._center, 0});
    object.SetActive(false);
    return kick;
}

void TopacKick::Play(Vec3 feet, float side)
{
    _time = _spin = _tumble = 0;
    _isFlying = true;
    _side = side < 0 ? -1.0f : 1.0f;
    _velocity = {-BackSpeed * _side, UpSpeed, 0};
    Owner().SetPosition(feet + Vec3{-StartBack * _side, _center + StartUp, 0});
    Owner().SetActive(true);
    // Takes no time, but clears the turn and size left by the last flight.
    Step(0);
}

void TopacKick::Hide()
{
    _isFlying = false;
    Owner().SetActive(false);
}

void TopacKick::Step(float dt)
{
    if (!_isFlying)
        return;
    _time += dt;
    if (_time >= Seconds)
    {
        Hide();
        return;
    }
    Owner().SetPosition(Owner().Position() + _velocity * dt);
    _velocity.Y -= Gravity * dt;
    _spin += SpinDegrees * dt;
    _tumble += TumbleDegrees * dt;
    // The spin acts first, about the top's own axis, which the tumble then tips.
    Owner().SetRotation(Quaternion::Euler(0, 0, _side * _tumble) * Quaternion::Euler(0, -_spin, 0));
    // Full size until 0.43 s; at 0.527 s `gone` is 0.5 and the scale 0.75.
    const float gone = Clamp01((_time / Seconds - ShrinksFrom) / (1 - ShrinksFrom));
    Owner().SetLocalScale(1 - gone * gone);
}

void TopacKick::LateFrame()
{
    Step(Clock::Frame().GameDelta);
}
}
