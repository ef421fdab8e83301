#pragma once

#include <array>
#include <cstdint>

#include "Engine/Render/Lines.h"
#include "Runner/Rig/CastRig.h"

namespace Tornik::Runner
{
// The three balloons that lift a runner who has chosen nothing better. They bob above its raised hand, trail behind
// when it speeds up, and float away once it lets go.
class BalloonBunch final : public Component
{
public:
    static constexpr std::size_t Count = 3;

    static BalloonBunch& Create(Object& parent); // hidden

    // `own` is the runner's colour: that of the middle balloon; the others differ from it as much as they can.
    void Attach(CastRig& rig, Color own);
    void Attach(CastRig::Arm arm, float height, Color own); // metres; the arm may be missing
    void Release();
    void Clear();
    void Step(float dt); // for a still; else it steps by itself

    [[nodiscard]] bool Held() const { return _mode == Mode::Held; }
    [[nodiscard]] float TopY() const; // of held ones; else far below everything
    [[nodiscard]] Vec3 BalloonPosition(std::size_t balloon) const { return _balloons[balloon].Place; }
    [[nodiscard]] Color ColorOf(std::size_t balloon) const { return _balloons[balloon].Is; }

    [[nodiscard]] static std::array<Color, Count> PickColors(Color own);
    [[nodiscard]] static const MeshPtr& BalloonMesh();

    void LateFrame() override;
    [[nodiscard]] int Order() const override { return 1; } // after the rig that holds them

private:
    enum class Mode : std::uint8_t
    {
        Off,
        Held,
        Released
    };
    struct Balloon
    {
        MeshRenderer* Shape = nullptr; // below this object
        Vec3 Offset;                   // from the hand, on a spring
        Vec3 Speed;
        Vec3 Place; // of its middle, in the world
        Color Is;
    };

    [[nodiscard]] Vec3 HandPlace() const;
    [[nodiscard]] Vec3 Target(std::size_t balloon) const;
    void Bob(float dt);
    void FloatOff(float dt);
    void Draw();

    std::array<Balloon, Count> _balloons;
    LineRenderer* _strings = nullptr; // on this object
    CastRig::Arm _arm;                // that holds them
    Vec3 _handPlace;
    Vec3 _handSpeed;
    Vec3 _knot; // where the strings meet after letting go
    Vec3 _flySpeed;
    float _height = 1.4f;
    float _time = 0;   // in this mode
    float _raised = 0; // 0..1, of the arm
    Mode _mode = Mode::Off;
};
}
