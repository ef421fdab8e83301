#pragma once

#include <array>
#include <vector>

#include "Engine/Render/Renderer.h"
#include "Items/ItemScene.h"

namespace Tornik::Items
{
// How a mirror copies an item: a pane shows up between the two runners and breaks into the item's sign. That splits,
// and one half flies over to the copier.
class MirrorCopies
{
public:
    MirrorCopies(Object& parent, const ItemScene& scene);

    void Update(float dt);

    // Whose item a runner has just copied: the nearest of the others who hold the same. -1 without one.
    [[nodiscard]] static std::int32_t SourceOf(const Core::ItemSystem& items, std::int32_t runner,
                                               const Core::RunnerState& copied);

private:
    struct Copy
    {
        MeshRenderer* Full = nullptr; // all three below the parent
        MeshRenderer* Left = nullptr;
        MeshRenderer* Right = nullptr;
        std::int32_t From = -1; // runner
        Core::ItemKind Kind = Core::ItemKind::None;
        float Time = -1; // seconds since it began; below 0 when none runs
    };

    void Start(std::int32_t runner, const Core::RunnerState& shown);
    void Draw(std::int32_t runner, Copy& copy, float before) const;
    void DrawArrival(const Copy& copy, Vec3 above, float before) const;
    void DrawSplit(const Copy& copy, Vec3 from, Vec3 to, bool isAhead) const;
    [[nodiscard]] Vec3 Above(std::int32_t runner) const;
    static void SetIcon(MeshRenderer& quad, Core::ItemKind kind, Color tint);
    void Pose(MeshRenderer& quad, Vec3 place, float size, float alpha) const;

    const ItemScene& _scene;
    std::vector<Copy> _copies; // by runner
    std::uint32_t _heard = 0;
};
}
