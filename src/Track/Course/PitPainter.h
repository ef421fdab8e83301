#pragma once

#include <vector>

#include "Core/Track/TrackSpans.h"
#include "Track/Course/FacePainter.h"
#include "Track/Course/PitWater.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
struct TrackColors;

// What the painters of a course paint into, and by what.
struct CoursePaint
{
    MeshLists& To;
    std::vector<std::uint32_t>& Water; // corners in To that are shown as water
    const TrackSurface& Surface;
    const TrackColors& Colors;
    const BiomeProfile& Look;
    float HalfWidth;
    float Depth;  // of the course's front below its edge
    float Length; // of the course
};

// A column of the course without ground. The walls say where its neighbours have some.
struct PitColumn
{
    float X0;
    float Y0;
    float X1;
    float Y1;
    bool LeftWall = false;
    bool RightWall = false;
    float Quay = 0; // the height from which a basin's level is measured

    [[nodiscard]] float Along(float x) const { return X1 == X0 ? 0 : Clamp01((x - X0) / (X1 - X0)); }
    [[nodiscard]] float HeightAt(float x) const { return Y0 + (Y1 - Y0) * Along(x); }
    [[nodiscard]] PitColumn Lowered(float by) const { return {X0, Y0 - by, X1, Y1 - by, LeftWall, RightWall}; }
};

// Gaps to jump over, as each world has them: gorges, clefts in the snow, holes in the ice, harbour basins, coves, and
// plain pits. A pit is painted column by column; what stands in it follows from x alone.
class PitPainter
{
public:
    static constexpr float WaterDepth = PitWater::Depth;
    static constexpr float QuayDrop = PitWater::BasinDepth; // of a harbour basin's

    // A basin's stones are an object of their own: they come together in `quay` until its last column.
    PitPainter(const CoursePaint& paint, MeshLists& quay);

    void Add(const PitColumn& pit);
    void AddCanyon(const PitColumn& column, float lowerY); // what opens when a bridge has fallen
    void AddAlpsFall(const Core::BridgeSpan& bridge, const Core::TrackProfile& profile); // the rock around it

private:
    static constexpr float FoamFront = 0.04f; // metres that the foam along the cut through water reaches down
    enum class RockWall : std::uint8_t
    {
        Plain, // steps out into the pit
        Carved // undercut, with a recess behind
    };
    struct End // of a pit, where ground begins
    {
        float X;
        float Top;
        float Bottom;
        float Into; // 1 when the pit lies ahead, -1 behind

        [[nodiscard]] bool IsLeft() const { return Into > 0; }
        [[nodiscard]] Vec2 At(float out, float y) const { return {X + Into * out, y}; }
    };
    [[nodiscard]] static std::vector<End> EndsOf(const PitColumn& pit, const PitColumn& water);
    [[nodiscard]] static std::vector<End> EndsOf(const PitColumn& pit, float waterDepth)
    {
        return EndsOf(pit, pit.Lowered(waterDepth));
    }
    void AddPlainPit(const PitColumn& pit);
    void AddWaterSurface(const PitColumn& water, Extent across, bool hasFoam);
    void CityPitWater(const PitColumn& water, bool hasBack);
    void CityPitStones(const PitColumn& pit, const PitColumn& water, bool hasBack);
    void Front(const PitColumn& pit, const PitColumn& water, Color32 color);
    void Band(const End& end, Vec2 upper, Vec2 lower, Color32 above, Color32 below);
    void Band(const End& end, Vec2 upper, Vec2 lower, Extent across, Color32 above, Color32 below);
    void Gradient(const PitColumn& top, const PitColumn& bottom, float z, Color32 above, Color32 below);
    void CleftQuad(const PitColumn& at, Extent across, Color32 near, Color32 far); // level, seen from above

    // The upper edge of a band of a back wall, which lies between top and bottom. `wave` moves it, in bands.
    template <typename Wave>
    static PitColumn BandEdge(const PitColumn& top, const PitColumn& bottom, int band, int bands, Wave&& wave)
    {
        const auto at = [&](float x, float from, float to)
        {
            const bool isInner = band > 0 && band < bands;
            const float down = (isInner ? wave(x) : 0) + static_cast<float>(band);
            return Lerp(from, to, Clamp01(down / static_cast<float>(bands)));
        };
        return {top.X0, at(top.X0, top.Y0, bottom.Y0), top.X1, at(top.X1, top.Y1, bottom.Y1)};
    }
    // What lies on a band that stands out, so high at both ends of the column.
    void Ledge(const PitColumn& edge, Vec2 height, Extent across, Color32 color, Color32 foot);

    // ---- PitPainter.Alps.cpp: gorges and coves
    void AddGorge(const PitColumn& pit);
    void AlpsRampFront(const Core::BridgeSpan& bridge, const Core::TrackProfile& profile);
    void RivieraPit(const PitColumn& pit);
    void AlpsPitLip(const PitColumn& pit);
    void AlpsPitBackWall(const PitColumn& pit, const PitColumn& water);
    void AlpsPitWall(const End& end, RockWall wall);
    void AlpsPitRecess(const End& end);
    void AlpsPitOutcrops(const PitColumn& pit, const PitColumn& water, RockWall wall);
    void AlpsWallLumps(const End& end, RockWall wall);
    void AlpsPitBank(const PitColumn& water, RockWall wall);
    void AlpsBankStones(const PitColumn& water);
    void Lump(Vec3 center, Vec3 half, float seed, Color32 top, Color32 side, Color32 dark);
    [[nodiscard]] Color32 AlpsPitRock(float shade) const;

    // ---- PitPainter.North.cpp
    void AddCleft(const PitColumn& pit);
    void CleftBackWall(const PitColumn& pit, const PitColumn& water);
    void CleftIcicles(Vec3 at, float seed);
    void CleftWall(const End& end);
    void CleftIceFloor(const PitColumn& water);
    void AddIceHole(const PitColumn& pit);
    void IceHoleWall(const End& end);
    void SlushFloe(const PitColumn& water);
    void PitFront(const End& end, int pieces, float top, float z, const std::function<Vec2(int)>& reach,
                  const std::function<Color32(int)>& color);

    // ---- PitPainter.Quays.cpp
    [[nodiscard]] float BasinDrop() const; // from the quay to the water
    [[nodiscard]] float WaterFrontZ() const;
    void AddQuayPit(const PitColumn& pit);
    void AddQuayPitR4(const PitColumn& pit);
    void QuayRows(Extent along, float top, float water, float z);
    void QuaySide(const End& end);
    void QuayEnd(const End& end, Color32 block, Color32 side, Color32 top);
    void QuayLadder(const End& end);
    [[nodiscard]] Color32 QuayStoneTone(float x, int row, float top, float water) const;

    CoursePaint _paint;
    MeshLists& _to;
    MeshLists& _quay;
    const TrackSurface& _surface;
    const TrackColors& _colors;
    FacePainter _faces;
    Extent _across; // the whole pit
};
}
