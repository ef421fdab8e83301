#pragma once

#include <string_view>
#include <vector>

#include "Engine/Math/Vectors.h"

namespace Tornik::Runner
{
// A flat figure in -1..1, made of simple ones that are named in a text:
//
//     disc x y r            bar x y x y r r       a bar with round ends, each with its radius
//     star n outer inner turn                     a polygon with n points
//     ring n distance r turn                      n discs around the middle
//     spiral arms turns width turn
//     hole x y r            cuts a disc out of all before it
//
// Parts are separated by semicolons.
class Figure
{
public:
    explicit Figure(std::string_view text);

    [[nodiscard]] float DepthAt(Vec2 place) const; // from the edge inwards; below 0 outside

private:
    struct Bar
    {
        Vec2 From;
        Vec2 To;
        float FromRadius;
        float ToRadius;
        bool Cuts = false;
    };
    void Add(std::string_view kind, const std::vector<float>& numbers);

    std::vector<Bar> _bars;
    std::vector<std::vector<Vec2>> _polygons;
};
}
