/*
 * Supplies the four worlds from which the track generators draw: templates with the lowest level
 * that may use them, connectors, a boost chance and, for three worlds, their own start, end, gates
 * and warm-up. The generators filter the templates by level and then draw by index, so the order
 * of a list is part of the result: moving or inserting an entry gives other tracks for the same
 * seed. In each world every level from 1 to 9 brings at least one new template, which is what the
 * cup generator's opening draws from.
 */
#include "Core/Levels/LevelGrammar.h"

namespace Tornik::Core
{
// Start, End, Gates and Warmup aren't set here, so they take the defaults that WorldGrammar gives
// them. Both generators throw when Gates or Warmup is empty, so those defaults must hold
// something. The templates aren't sorted by level, and needn't be: the filter tests each entry by
// itself, so level 1 finds its six wherever they stand.
const WorldGrammar& LevelGrammar::Mountain()
{
    // Built on the first call and kept until the program ends, so the returned reference stays
    // valid and later calls share the same table. There are no Ledge_ pieces here: Ridge_84 from
    // level 4, CaveIn_90 from 5 and SkiJump_90 from 6 fill that role, because route cards count as
    // ledges. Flat_16 stands twice among the three connectors, which gives it two of the three
    // slots.
    static const WorldGrammar grammar = {
        .Name = "Dag",
        .Templates =
            {
                {1, {"HillSmall_24"}},
                {1, {"HillMedium_36"}},
                {1, {"HillSmall_24", "Flat_20", "HillSmall_24"}},
                {1, {"HillMedium_36", "Flat_20", "HillSmall_24"}},
                {1, {"HillSmall_24", "Flat_16", "HillMedium_36"}},
                {1, {"Flat_30"}},
                {2, {"Obstacle_20"}},
                {2, {"HillMedium_36", "Obstacle_20"}},
                {3, {"Wall_16"}},
                {3, {"HillSmall_24", "Flat_20", "Wall_16"}},
                {4, {"Ridge_84"}},
                {5, {"Boulder_16"}},
                {7, {"Boulder_16", "Flat_16", "WallLow_16"}},
                {8, {"Descent_30", "Boulder_16"}},
                {5, {"CaveIn_90"}},
                {6, {"SkiJump_90"}},
                {8, {"HillSmall_24", "Flat_16", "Ridge_84"}},
                {4, {"Ramp_26", "HillLarge_48", "Descent_40"}},
                {4, {"HillMedium_36", "Descent_30"}},
                {4, {"Descent_40", "Flat_20", "Obstacle_20"}},
                {5, {"Tunnel_14"}},
                {5, {"Descent_30", "Tunnel_22"}},
                {5, {"Obstacle_20", "Flat_20", "Tunnel_14"}},
                {6, {"Bounce_16", "Gap_9"}},
                {6, {"Ramp_18", "Gap_6"}},
                {6, {"Boost_20", "Gap_9"}},
                {6, {"Bounce_16", "Flat_20"}},
                {7, {"SwingSaw_14"}},
                {7, {"SwingSaw_14", "Flat_16", "SwingSaw_14"}},
                {7, {"HillMedium_36", "SwingSawLow_14"}},
                {8, {"Ramp_26", "Flat_16", "Bridge_14"}},
                {8, {"HillLarge_48", "Descent_55"}},
                {8, {"Wall_16", "Flat_16", "Bounce_16"}},
                {9, {"Descent_40", "SwingSaw_14"}},
                {9, {"Tunnel_14", "Wall_16"}},
                {9, {"Bounce_16", "Gap_12"}},
                {9, {"WallLow_16", "Flat_16", "SwingSaw_14"}},
            },
        .Connectors = {"Flat_16", "Flat_20", "Flat_16"},
        .BoostChance = 0.7f,
    };
    return grammar;
}

// Ice makes the joins matter here. The templates put a flat piece between ice and a wall
// themselves, as in Ice_40, Flat_16, Wall_16; where separate templates meet, the cup generator
// adds the level ground.
const WorldGrammar& LevelGrammar::Glacier()
{
    // Ice_24 is also a gate here, and the generator puts Flat_16 behind each gate. The boost
    // chance of 0.45 is the lowest of the four worlds.
    static const WorldGrammar grammar = {
        .Name = "Buzul",
        .Templates =
            {
                {1, {"Ice_24"}},
                {1, {"HillSmall_24", "Ice_24"}},
                {1, {"Ice_40"}},
                {1, {"Flat_30"}},
                {2, {"Descent_30", "Ice_40"}},
                {2, {"Obstacle_20"}},
                {2, {"Ice_24", "Flat_16", "Obstacle_20"}},
                {3, {"Ice_40", "Flat_16", "Wall_16"}},
                {3, {"WallLow_16"}},
                {3, {"Descent_30", "Ice_60"}},
                {4, {"Boost_12", "Ice_40"}},
                {5, {"Flat_16", "Ledge_24"}},
                {6, {"Avalanche_24"}},
                {8, {"Ice_24", "Flat_20", "Avalanche_24"}},
                {7, {"Ledge_32"}},
                {4, {"Icicle_14"}},
                {4, {"Ice_24", "Flat_16", "Icicle_14"}},
                {5, {"Descent_40", "Ice_24", "Flat_16", "Tunnel_14"}},
                {5, {"Tunnel_22"}},
                {5, {"Icicle_14", "Flat_16", "Obstacle_20"}},
                {6, {"Bounce_16", "Gap_9"}},
                {6, {"Ice_40", "Flat_16", "Bounce_16"}},
                {6, {"Ramp_18", "Gap_6"}},
                {7, {"Icicle_14", "Flat_16", "Icicle_14"}},
                {7, {"Ice_60", "Flat_16", "Icicle_14"}},
                {8, {"Ramp_26", "Flat_16", "Bridge_14"}},
                {8, {"HillLarge_48", "Descent_55", "Ice_40"}},
                {9, {"Ice_24", "Flat_16", "Ice_24"}},
                {9, {"Icicle_14", "Flat_16", "Wall_16"}},
                {9, {"Bounce_16", "Gap_12"}},
            },
        .Connectors = {"Flat_20", "Flat_30", "Flat_16"},
        .BoostChance = 0.45f,
        .Start = {"Flat_30", "ItemBox_8", "Ice_24"},
        .End = {"Flat_16", "ItemBox_8", "Boost_12", "Ice_24", "Flat_30"},
        .Gates = {"Tunnel_22", "WallLow_16", "Ice_24"},
        .Warmup = {{"Ice_24"}, {"Flat_30"}, {"HillSmall_24", "Ice_24"}},
    };
    return grammar;
}

// The world hazard comes earliest here, with Coconut_14 at level 3, while the first ledge follows
// at level 4. At level 3 the generator therefore has a world hazard to place but no ledge to wait
// for.
const WorldGrammar& LevelGrammar::Coast()
{
    // Gates hold both walls and a tunnel. A tunnel drawn when the last challenge was a wall is
    // refused by the pair rules, and the generator draws again.
    static const WorldGrammar grammar = {
        .Name = "Kiyi",
        .Templates =
            {
                {1, {"Flat_16", "HillSmall_24"}},
                {1, {"HillSmall_24", "Flat_16", "HillSmall_24"}},
                {1, {"Flat_30"}},
                {1, {"Obstacle_20"}},
                {2, {"HillMedium_36", "Descent_30"}},
                {2, {"Crab_14"}},
                {3, {"HillSmall_24", "Flat_20", "Wall_16"}},
                {3, {"Crab_14", "Flat_16", "HillSmall_24"}},
                {4, {"Descent_30", "Flat_16", "Crab_14"}},
                {4, {"Ledge_24"}},
                {3, {"Coconut_14"}},
                {6, {"Coconut_14", "Flat_16", "HillSmall_24"}},
                {7, {"HillSmall_24", "Flat_20", "Ledge_32"}},
                {4, {"WallLow_16", "Flat_16", "Crab_14"}},
                {5, {"Crab_14", "Flat_16", "Tunnel_14"}},
                {5, {"Crab_14", "Flat_16", "Crab_14"}},
                {6, {"Bounce_16", "HillSmall_24"}},
                {6, {"Ramp_18", "Gap_6"}},
                {6, {"Bounce_16", "Gap_9"}},
                {7, {"HillSmall_24", "Flat_16", "SwingSaw_14"}},
                {7, {"SwingSaw_14", "Flat_16", "Crab_14"}},
                {8, {"Ramp_26", "Flat_16", "Bridge_14"}},
                {8, {"HillMedium_36", "Descent_40", "Flat_16", "Gap_9"}},
                {9, {"Coconut_14", "Flat_16", "Crab_14"}},
                {9, {"Crab_14", "Flat_16", "Gap_9"}},
                {9, {"Bounce_16", "Gap_12"}},
            },
        .Connectors = {"Flat_16", "Flat_20"},
        .BoostChance = 0.7f,
        .Start = {"Flat_30", "ItemBox_8", "HillSmall_24"},
        .End = {"Flat_20", "ItemBox_8", "Boost_12", "HillSmall_24", "Flat_30"},
        .Gates = {"WallLow_16", "Wall_16", "Tunnel_14"},
        .Warmup = {{"Flat_30"}, {"HillSmall_24"}, {"Flat_16", "HillSmall_24"}},
    };
    return grammar;
}

// LavaBridge_14 isn't the piece that the one-bridge rule looks for, since that test wants the
// exact name Bridge_14, so it may come back within a track. Geysers are left out of the hazard
// spacing as well.
const WorldGrammar& LevelGrammar::Volcano()
{
    // Ash isn't among the slick pieces, so no extra level ground is added between it and a wall or
    // gap; the template Ash_24, Flat_16, WallLow_16 brings its own.
    static const WorldGrammar grammar = {
        .Name = "Volkan",
        .Templates =
            {
                {1, {"Ash_24"}},
                {1, {"HillSmall_24", "Flat_16", "Ash_24"}},
                {1, {"Flat_30"}},
                {1, {"Obstacle_20"}},
                {2, {"Geyser_14"}},
                {2, {"Ash_40"}},
                {3, {"Geyser_14", "Flat_16", "Gap_6"}},
                {3, {"Ash_24", "Flat_16", "WallLow_16"}},
                {4, {"Ledge_24"}},
                {4, {"LavaBridge_14"}},
                {5, {"LavaBomb_16"}},
                {5, {"Geyser_14", "Flat_16", "Ledge_24"}},
                {6, {"HillMedium_36", "Descent_30", "Ash_24"}},
                {6, {"Bounce_16", "Gap_9"}},
                {7, {"LavaBomb_16", "Flat_16", "Wall_16"}},
                {7, {"Ash_24", "Flat_16", "Ledge_32"}},
                {8, {"Geyser_14", "Flat_20", "Gap_9"}},
                {8, {"SwingSaw_14", "Flat_16", "Ash_24"}},
                {9, {"LavaBridge_14", "Flat_16", "LavaBomb_16"}},
                {9, {"Ramp_26", "Flat_16", "Geyser_14"}},
                {9, {"Bounce_16", "Gap_12"}},
            },
        .Connectors = {"Flat_16", "Flat_20"},
        .BoostChance = 0.55f,
        .Start = {"Flat_30", "ItemBox_8", "Ash_24"},
        .End = {"Flat_20", "ItemBox_8", "Boost_12", "Ash_24", "Flat_30"},
        .Gates = {"Tunnel_14", "Wall_16", "WallLow_16"},
        .Warmup = {{"Flat_30"}, {"HillSmall_24"}, {"Ash_24"}},
    };
    return grammar;
}
}
