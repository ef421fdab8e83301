/*
 * Shows a ring that grows and fades, with one mesh and one material for all rings. Start makes it
 * visible, Step moves it on until its time is over and hides it then, and a new Start begins from
 * the smallest size again.
 */
#include "Runner/Vfx/ExpandingRing.h"

#include "Engine/Render/Shapes.h"

namespace Tornik::Runner
{
namespace
{
MeshPtr MakeMesh()
{
    MeshData ring;
    ring.Append(Shapes::Ring(0.47f, 0.06f, 40), Matrix::FromParts({}, Quaternion::Euler(-32, 0, 0), Vec3::One()));
    return std::make_shared<Mesh>("Ring", std::move(ring));
}
}

ExpandingRing::ExpandingRing(Object& parent, const std::string& name)
{
    static const auto& mesh = *new MeshPtr(MakeMesh());
    static const auto& material = *new MaterialPtr(std::make_shared<Material>("Ring", "Sprite"));
    _shape = &parent.AddChild(name).Add<MeshRenderer>(mesh, material);
    _shape->CastsShadows = false;
    Thing().SetActive(false);
}

void ExpandingRing::Start(Color tint, float size, float seconds)
{
    _tint = tint;
    _size = size;
    _seconds = _left = seconds;
    Thing().SetActive(true);
    Step(0);
}

void ExpandingRing::Stop()
{
    _left = 0;
    Thing().SetActive(false);
}

void ExpandingRing::Step(float dt)
{
    static const PropertyId baseColor = "_BaseColor";
    if (_left <= 0)
        return;
    _left -= dt;
    const float left = Clamp01(_left / _seconds);
    // After half the time `left` is 0.5: the scale is 0.3 plus three quarters of the size, and
    // half the alpha remains.
    Thing().SetLocalScale(0.3f + _size * (1 - left * left));
    Thing().SetActive(_left > 0);
    _shape->Properties.Set(baseColor, _tint.WithAlpha(_tint.A * left));
}
}
