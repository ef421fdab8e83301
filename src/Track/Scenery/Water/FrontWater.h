#pragma once

#include <optional>

#include "Engine/Render/Material.h"
#include "Track/Scenery/Water/WaterShapes.h"

// Water or ice between the course and the camera. It lies in windows, each as low as the ground there asks for, so that
// it never covers the course.
namespace Tornik::Track
{
class FrontWater
{
public:
    static constexpr float NearZ = -3.15f, ShallowZ = -4.35f, FarZ = -10.6f, BelowBridgeZ = 3;

    struct Sheet
    {
        Extent Along{0, 0};
        float Drop = 0; // below the ground that it follows
        bool IsIce = false;
        bool FollowsSea = false; // one level for all windows that aren't dry
        bool ClosesStart = false;
        MaterialPtr Material;
        Color32 Near, Far, Shallow;
        std::optional<float> Level = {}; // none: it follows the ground
    };
    // What the look asks for, from one end to the other.
    [[nodiscard]] static Sheet OfLook(const Scenery& s);

    // Whether it ends at a bank that runs down into it.
    [[nodiscard]] static bool HasBankShore(const BiomeProfile& look);
    // That one, or lakes with such banks: they lie beside level stretches of the course, each with a level of its own.
    [[nodiscard]] static std::vector<Sheet> LakesOf(const Scenery& s);

    // The lowest ground around, which it follows.
    [[nodiscard]] static float GroundAlong(const Core::TrackProfile& track, const BiomeProfile& look, float x);

    FrontWater(Scenery& s, Sheet sheet);

    [[nodiscard]] float LevelAt(float x) const;
    [[nodiscard]] bool IsDry(float x) const;
    [[nodiscard]] bool Covers(float x) const { return _sheet.Along.Contains(x) && !IsDry(x); }
    [[nodiscard]] bool IsLevel(float from, float to) const;        // wet, and without a step
    [[nodiscard]] Vec3 IceAt(float x, float z, float level) const; // rises to a bank of snow along the course

    void Build();
    void BuildRink(float middle);

private:
    [[nodiscard]] int WindowOf(float x) const { return FloorToInt(x / _window); }
    [[nodiscard]] float GroundIn(int window) const; // its lowest
    [[nodiscard]] float SeaAt(float x) const;
    [[nodiscard]] bool IsLow(int window) const;
    [[nodiscard]] bool CrossesMoat(int window) const;
    void MeasureSea();
    void MeasureIce();

    void AddStep(float x, float top, float bottom);
    void AddSurface(float from, float to, float level);
    void AddIce(float from, float to, float level);
    [[nodiscard]] Color32 IceTone(Vec3 at, float level) const;
    void AddIceRidge(float x, float top, float bottom);
    void AddSurf(float from, float to, float level);
    void CloseEnds();
    void AddCap(float from, float to, float level, bool isStart);
    [[nodiscard]] float HighestAt(const Bounds& thing) const;
    void PlaceBankTrees();
    void AddFoamRing(Object& thing, float level);
    void PlaceRocks();
    void PlaceBoats();
    void PlaceMirror();

    // ---- FrontWater.Quay.cpp
    void AddTideLine(float from, float to, float level);
    void FitQuay();
    void DressCliff();

    Scenery& _s;
    Sheet _sheet;
    const float _window; // metres
    float _seaLow = 0;
    float _iceLow = 0;
    MeshData _water, _foam;
    MeshLists _pieces;
};
}
