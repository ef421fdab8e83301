#pragma once

#include <vector>

namespace Tornik::Track
{
// What the water's steps remember for each other and for the land.
struct WaterPlan
{
    // Land that stands out in the open sea, with room for a village.
    struct Headland
    {
        float From;
        float To;
        float Height;
        float Z;
    };
    std::vector<Headland> Headlands;

    // Where the land sinks so that water reaches from the course to the fjord.
    struct Strait
    {
        float From;
        float To;
        float Level;
    };
    std::vector<Strait> Straits;

    // A basin around a landmark that stands in water.
    struct Pocket
    {
        float From;
        float To;
        float NearZ;
        float FarZ;
        float Level;
    };
    std::vector<Pocket> Pockets;

    std::vector<float> HarborLevels;

    struct BoatCount // what became of those before the course
    {
        int Placed = 0;
        int Dry = 0;    // no water there
        int Drop = 0;   // too high or too low below the course
        int Sea = 0;    // a step in the water
        int Window = 0; // outside the stretches that the look names
    };
    BoatCount Boats;
};
}
