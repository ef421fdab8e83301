#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Levels/BoxTyping.h"
#include "Core/Levels/BoxWorld.h"
#include "Core/Levels/PieceList.h"
#include "Core/Track/TrackProfile.h"

// How the level script adds its plain item boxes. Every stretch between two stations that are there already is solved
// on its own, as a shortest path over the places where a box could stand. Positions are metres along the list as it was
// before any box was added.
namespace Tornik::Core::LevelScript
{
struct Range
{
    float From;
    float To; // both ends included
};

// Where the planning makes exceptions.
struct Zones
{
    std::vector<Range> Relax;  // new boxes needn't keep clear of obstacles
    std::vector<Range> NoGrow; // no box may lengthen the track
    bool Converged = false;    // the last planning pass found nothing to add
};

// One way to add a box: before a piece, or inside a flat piece that is rebuilt around it.
struct Slot
{
    int Piece;
    std::span<const std::string_view> With; // what replaces the piece; empty inserts before it
    float Center;                           // of the new box
    float Grow;                             // change of the track's length
};

[[nodiscard]] std::vector<Slot> Slots(const PieceList& pieces);
[[nodiscard]] int CompareSlots(const Slot& a, const Slot& b);
void Apply(PieceList& pieces, const Slot& slot);

struct SlotCost
{
    float Penalty;
    float Offset; // from where a runner meets the station to the box's centre
};
[[nodiscard]] SlotCost SlotPenalty(const PieceList& pieces, const Slot& slot, const BoxWorld& world, bool strictClear);

// How much longer the stretch around x between two decisions may grow. At the track's ends other limits hold.
struct Room
{
    float Meters;
    bool Edge;
};
[[nodiscard]] Room DecisionRoom(const std::vector<float>& decisions, float x, float length);

// The cost of two stations in a row: `apart` between the points where runners meet them, `centers` between their
// centres.
[[nodiscard]] float Edge(float apart, float centers, bool feast, bool slow);

// Adds the boxes and returns the chosen slots. `explain` receives the reason for every box at a place that breaks a
// rule.
std::vector<Slot> PlaceStations(PieceList& pieces, const BoxWorld& world, const Zones& zones,
                                std::vector<std::string>* explain = nullptr);
}
