#pragma once

#include <string_view>
#include <vector>

#include "Core/Levels/PieceList.h"

namespace Tornik::Core
{
// What a generated track of a world is made of. Generators draw indices into these lists, so their order is behaviour:
// another order is another track for every seed.
struct WorldGrammar
{
    struct Template
    {
        int MinLevel;
        PieceList Pieces;
    };

    std::string_view Name;
    std::vector<Template> Templates;
    PieceList Connectors;
    float BoostChance = 0; // that a boost follows the box of a cycle
    PieceList Start = {"Flat_30", "ItemBox_8"};
    PieceList End = {"Flat_30", "ItemBox_8", "Boost_12", "Flat_45"};
    PieceList Gates = {"Tunnel_14", "WallLow_16", "Wall_16"};
    std::vector<PieceList> Warmup = {{"HillSmall_24"}, {"Flat_30"}, {"HillMedium_36"}};
};
}
