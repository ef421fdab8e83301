#pragma once

#include "Track/Scenery/Scenery.h"
#include "Track/Scenery/Water/FrontWater.h"

// The bank of grass that falls from the course towards the camera, with flowers, stones and fences. None of it reaches
// over the line from the camera to the course's edge.
namespace Tornik::Track
{
class FrontBank
{
public:
    explicit FrontBank(Scenery& s);
    void Build();

    [[nodiscard]] Vec3 PointAt(float x, float z) const;
    [[nodiscard]] bool IsOpen(float x) const; // a gap, a bridge or water: no bank

private:
    // Where the bank runs out into a lake.
    struct Shore
    {
        float In; // metres from the lake's end
        float Water;
    };
    [[nodiscard]] std::optional<Shore> ShoreAt(float x) const;
    [[nodiscard]] bool OverLake(float x) const;
    [[nodiscard]] float LipAt(float x) const;
    [[nodiscard]] float WholeAt(float x) const;
    void MeasureEnds();
    [[nodiscard]] float ShoreHeight(float x, float z, float y) const;
    [[nodiscard]] Color32 ToneAt(Vec3 at) const;
    [[nodiscard]] Color32 ShoreTone(Vec3 at, Color32 dry) const;
    void BuildGround();
    void Strew();
    void PlaceKit(const Template& kit, float x, float& lastFence);

    Scenery& _s;
    const BiomeProfile& _look;
    std::vector<float> _lip;   // height of the course's edge, every metre
    std::vector<float> _floor; // to which the bank falls
    std::vector<float> _whole; // 0 where it ends, 1 from a few metres on
    std::optional<FrontWater> _lake;
    Scenery::Span _lakeAlong{0, 0};
};
}
