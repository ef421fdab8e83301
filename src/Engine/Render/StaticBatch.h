#pragma once

#include <vector>

#include "Engine/Render/Renderer.h"

namespace Tornik
{
// Draws many small things that stand still as few large ones. Add it to their root when everything is in place:
//
//     scenery.Add<StaticBatch>();
//
// The things themselves stay as they are for whoever asks for them. One that is moved, changed, hidden or destroyed
// afterwards is drawn by itself again. Left out from the start are things that are see-through, have values of their
// own or lie below something that acts in every frame, and those that share their mesh with many others: these are
// drawn in one go anyway.
class StaticBatch final : public Component
{
public:
    void Enabled() override;
    void Disabled() override;
    void LateFrame() override;
    [[nodiscard]] int Order() const override { return 2000; } // after all that moves

    [[nodiscard]] int Count() const { return static_cast<int>(_members.size()); }

private:
    struct Member
    {
        Ref<Renderer> Held; // none once it is gone
        MeshRenderer* Of;
        std::uint32_t Stamp;
        std::uint32_t MeshVersion;
        const Mesh* Shape;
        std::vector<MaterialPtr> Materials;

        [[nodiscard]] bool HasChanged() const;
    };

    void Gather();
    void Merge();
    void Release(Member& member);

    std::vector<Member> _members;
    std::vector<Ref<Object>> _merged;
};
}
