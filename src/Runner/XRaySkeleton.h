#pragma once

#include <array>

#include "Engine/Render/Renderer.h"

namespace Tornik::Runner
{
class CastRig;

// The bones of a runner that is struck by lightning: flat cards in front of it, towards the viewer, that follow its
// pose.
class XRaySkeleton final : public Component
{
public:
    struct Bones
    {
        Vec3 Head;
        Vec3 Neck;
        Vec3 Seat;
        Vec3 HandL;
        Vec3 HandR;
        Vec3 FootL;
        Vec3 FootR;
        Vec3 Crown{}; // the head's top; the skull fills the head
    };
    static constexpr std::size_t CardCount = 8; // spine, legs, arms, pelvis, ribs, skull
    using Corners = std::array<Vec3, 4 * CardCount>;

    static XRaySkeleton& Create(Object& parent); // hidden

    void Show(CastRig* rig); // none hides it
    void Hide();
    void ShowStatic(Vec3 center, float height); // standing, of no runner

    [[nodiscard]] static Bones BonesOf(const CastRig& rig); // what it lacks is guessed
    [[nodiscard]] static Corners Layout(const Bones& bones);

    void LateFrame() override;
    [[nodiscard]] int Order() const override { return 1; } // after the rig

private:
    void Place(const Bones& bones);

    MeshPtr _mesh;
    Ref<CastRig> _rig;
};
}
