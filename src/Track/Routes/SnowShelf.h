#pragma once

#include "Track/Course/CourseLayout.h"
#include "Track/Routes/SnowRelief.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
// How far the front of a deck may hang down, so that the camera still sees the heads of those who run below.
[[nodiscard]] constexpr float RoomToHang(float top, float ground, float frontZ)
{
    constexpr float RunnerHeight = 1.3f;
    return top - CourseLayout::SightHeight(top, ground + RunnerHeight, frontZ);
}

// What one runs on atop a body of snow: a cornice that hangs over its face towards the camera.
struct SnowShelf
{
    SnowStyle Style;
    float Top;
    float Slab;   // thickness, metres
    float BodyZ;  // of the face below
    float FrontZ; // of the lip, where it reaches out least
    float Seed;
    const Core::TrackProfile& Below; // the cornice leaves room for those who run there

    // `piece` counts on from one stretch to the next, so that no two have the same icicles.
    void Add(MeshLists& to, Extent along, int& piece) const;

private:
    struct Edge
    {
        float X;
        float Open; // 0 drawn back, 1 hanging over
        float Z;    // of the lip,
        float Outer;
        float Drop; // and how far it hangs down
        float Dip;
        Color32 Side;
    };
    [[nodiscard]] Edge EdgeAt(float x) const;
    [[nodiscard]] float HangAt(float x, float open) const;
    void AddSegment(MeshLists& to, const Edge& a, const Edge& b) const;
    void AddIce(MeshLists& to, const Edge& a, const Edge& b, int piece) const;
    void AddCap(MeshLists& to, const Edge& at) const;

    [[nodiscard]] float BackZ() const { return std::max(BodyZ + 0.9f, 3.7f); }
    [[nodiscard]] float InnerZ() const { return BodyZ + 0.5f; }
    [[nodiscard]] float Under() const { return Top - 0.95f * Slab; }
    [[nodiscard]] Color32 Walk() const;
    [[nodiscard]] Color32 Lip() const;
    [[nodiscard]] Color32 Deep() const;
};
}
