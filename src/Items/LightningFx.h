#pragma once

#include <array>
#include <cstdint>

#include "Engine/Render/Lines.h"
#include "Engine/Render/Particles.h"
#include "Runner/Vfx/ExpandingRing.h"

namespace Tornik::Items
{
// Lightning out of the sky, and the crackle before it. Keeps its pace in slow motion.
class LightningFx final : public Component
{
public:
    void StrikeAt(Vec3 target);
    // Maybe a bolt above a head, more and lower ones as `progress` goes from 0 to 1; once in every frame.
    void Charge(Vec3 head, float progress, float dt);

    void Created() override;
    void Frame() override;

private:
    static constexpr std::size_t Pool = 8;
    struct Bolt
    {
        LineRenderer* Line = nullptr; // below this object
        float Left = 0;               // seconds
        std::uint32_t Dice = 0xA3C59AC3;

        void Strike(Vec3 from, Vec3 to, float width);
        void Step(float dt, double now);

    private:
        float Roll(); // 0..1
    };

    Bolt& NextBolt();

    std::array<Bolt, Pool> _bolts;
    std::array<Runner::ExpandingRing, Pool> _rings;
    std::size_t _next = 0;
    ParticleSystem* _sparks = nullptr;
};
}
