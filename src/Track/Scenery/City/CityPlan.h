#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "Engine/Scene/Object.h"
#include "Track/Shapes/Extent.h"

namespace Tornik::Track
{
// What the city's steps remember for each other and for the land. All x are metres along the course.
struct CityPlan
{
    struct Level
    {
        float From;
        float To;
        float Y;
    };
    struct Quay
    {
        float From;
        float To;
        float WaterY;
        float EdgeZ = 8;
    };
    std::vector<Extent> HeroFronts;      // buildings that one remembers, with room around them
    std::vector<std::string> LostHeroes; // those that found no place in any street
    struct Front
    {
        Ref<Object> House;
        Bounds Box;
        bool HasDressedSides; // where no neighbour covers them
    };
    std::vector<Front> FrontBoxes; // every house of the street
    std::vector<Extent> FrontSpans;
    std::vector<Extent> StreetGaps;
    std::vector<Level> Terraces;                         // ascending; none where the land is natural
    std::vector<Quay> QuaySpans;                         // open water before the street
    float QuayOpenX = std::numeric_limits<float>::max(); // from there on all of it
    float QuayWaterY = 0;

    [[nodiscard]] bool InHeroFront(float a, float b) const;
    [[nodiscard]] bool FrontNear(float x, float reach) const;
    [[nodiscard]] std::optional<float> GapNear(float x, float reach) const; // middle of the nearest one to stand in
    [[nodiscard]] bool InQuaySpan(float x) const;
    [[nodiscard]] bool InQuayOpen(float x) const { return x >= QuayOpenX || InQuaySpan(x); }
    [[nodiscard]] bool NearQuayCorner(float x, float reach) const;
    [[nodiscard]] float QuayWaterAt(float x) const;
    [[nodiscard]] float QuayEdgeAt(float x) const;
    [[nodiscard]] float TerraceLevel(float x) const; // only where there are terraces

private:
    [[nodiscard]] const Quay* QuayAt(float x) const;
};
}
