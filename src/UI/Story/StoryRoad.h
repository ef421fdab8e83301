#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
// The road through one world of the story map, golden as far as the player has come. It is kept as triangles, so that
// it costs nothing while the map moves and little while the gold grows.
class StoryRoad final : public Ui::Element
{
public:
    StoryRoad();
    void Show(std::int32_t world);
    void SetDone(float x); // where the gold ends, in map units; 0: there is none

private:
    struct Mark // along the road
    {
        Vec2 Place;
        Vec2 Aside;    // to its left, of length 1
        float Way = 0; // from the road's beginning
    };
    void Build(Ui::Mesh& mesh) const;
    [[nodiscard]] Mark At(float way) const;
    [[nodiscard]] float WayTo(float x) const;
    void AddRibbon(Ui::Mesh& mesh, float from, float to, float width, Color32 color) const;

    std::vector<Mark> _marks;
    std::int32_t _world = -1;
    float _done = 0;
};
}
