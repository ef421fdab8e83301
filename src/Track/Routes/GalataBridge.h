#pragma once

#include "Track/Routes/RouteSite.h"

// Where the course of a city is the road of a long bridge: what bears it, what stands on it, and the water below. The
// look says where it begins and ends.
namespace Tornik::Track
{
struct GalataBridge
{
    static constexpr float GirderDepth = 1.3f;   // from the road to its lower edge
    static constexpr float KioskFromMiddle = 13; // two of them
    static constexpr float UpperHeight = 3.6f;   // of the road above, over the first
    static constexpr float UpperDepth = 0.45f;   // and its thickness
    static constexpr float UpperBackZ = 12;
    static constexpr float Ashore = 4; // its pavement goes on so far beyond its ends

    const RouteSite& Site;
    Extent Along;
    float Middle;
    float FrontZ; // of the course
    float Water;
    MeshLists Painted;
    MeshLists Stone;

    // Its ends; none in a world without one.
    [[nodiscard]] static std::optional<Extent> EndsOn(const BiomeProfile& look, float courseLength);
    // Whether x lies on it, or so near.
    [[nodiscard]] static bool Bears(const BiomeProfile& look, float courseLength, float x, float near = 0);

    [[nodiscard]] float RoadAt(float x) const;
    [[nodiscard]] bool HasRoad(float x) const;
    [[nodiscard]] float UpperFrontZ() const { return Site.HalfWidth + 0.5f; }

    // ---- GalataBridge.cpp: what bears the road
    // Faces the camera and follows the road, from so far below it to so far.
    void AddPlate(Extent along, Extent below, float z, Color32 color);
    void AddGirder(Extent along);
    void AddPavement();
    void AddAbutments();
    void AddWater() const;

    // ---- GalataUpperDeck.cpp: a second road behind and above the first
    void AddUpperDeck();
    void AddUpperPiece(Extent along, float top); // with the railing behind
    void AddWirePole(float x, float top);        // for its trams
    void AddUpperEnds() const;

    // ---- GalataGallery.cpp: shops below the road, and a second one only where runners cross above
    void AddGallery();
};

void AddPyramid(MeshLists& to, Extent x, Extent z, Extent up, Color32 color);

// Nothing where the look has none.
void BuildGalataBridge(const RouteSite& site);
}
