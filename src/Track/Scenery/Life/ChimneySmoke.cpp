/*
 * Lets four puffs rise in an endless loop from a hut's chimney, all placed from one clock, so
 * nothing is created or destroyed while it runs.
 */
#include "Track/Scenery/Life/ChimneySmoke.h"

#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/Life/LifeLook.h"

namespace Tornik::Track
{
namespace
{
class Smoke final : public Component
{
public:
    explicit Smoke(MaterialPtr material) : _material(std::move(material)) {}

    void Created() override
    {
        // Made on first use, shared by every chimney and never freed, so no mesh is destroyed at
        // program exit.
        static const auto& puff = *new MeshPtr(std::make_shared<Mesh>("Puff", Shapes::Sphere(Vec3::One(), 8)));
        for (std::size_t i = 0; i < _puffs.size(); ++i)
        {
            _puffs[i] = &Owner().AddChild("Smoke_" + std::to_string(i));
            auto& renderer = _puffs[i]->Add<MeshRenderer>(puff, _material);
            renderer.CastsShadows = renderer.ReceivesShadows = false;
        }
        // Gives the puffs their places and sizes at once, before the first regular frame.
        Frame();
    }

    void Frame() override
    {
        constexpr float Rise = 2.2f, Seconds = 3.4f;
        _now += Clock::Frame().GameDelta;
        for (std::size_t i = 0; i < _puffs.size(); ++i)
        {
            const auto k = static_cast<float>(i);
            // The puffs are a quarter of a cycle apart. At 1.7 s puff 0 has age 0.5 and puff 3 has
            // 0.25, as 1.25 wraps round. Size is 0.2 at both ends of the cycle and 0.75 halfway,
            // so the jump back down happens when a puff is smallest.
            const float age = Fraction(_now / Seconds + k / static_cast<float>(_puffs.size()));
            _puffs[i]->SetLocal(
                {0.1f * std::sin(1.7f * _now + k) + 0.45f * age, Rise * age, 0.06f * std::sin(1.1f * _now + 2 * k)}, {},
                Vec3::One() * (0.2f + 0.55f * std::sin(Pi * age)));
        }
    }

private:
    const MaterialPtr _material;
    std::array<Object*, 4> _puffs{};
    float _now = 0;
};
}

void AttachChimneySmoke(const Scenery& s, Object& hut)
{
    if (Object* const top = s.Look.Life->AmbientLife ? hut.FindChild("Chimney") : nullptr)
        top->Add<Smoke>(s.Look.Materials->CloudMaterial ? s.Look.Materials->CloudMaterial : Material::Find("World"));
}
}
