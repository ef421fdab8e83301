#pragma once

#include <optional>

#include "Engine/Render/Material.h"
#include "Track/Scenery/Water/QuayLevels.h"
#include "Track/Scenery/Water/WaterShapes.h"

// Water or ice between the course and the camera. It lies in windows, each as low as the ground there asks for, so that
// it never covers the course: of one length, or as long as a city's quays.
namespace Tornik::Track
{
class FrontWater
{
public:
    static constexpr float QuayLean = 6; // metres along the course, from there to the viewer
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
    // What the look asks for first, from one end to the other.
    [[nodiscard]] static Sheet OfLook(const Scenery& s);

    // Whether it follows a city's quays.
    [[nodiscard]] static bool HasQuays(const BiomeProfile& look);
    // Whether it ends at a bank that runs down into it.
    [[nodiscard]] static bool HasBankShore(const BiomeProfile& look);
    // All that the look asks for. Lakes with such banks lie beside level stretches of the course, each with a level of
    // its own.
    [[nodiscard]] static std::vector<Sheet> LakesOf(const Scenery& s);
    [[nodiscard]] static const MaterialPtr& IceOf(const BiomeProfile& look);

    FrontWater(Scenery& s, Sheet sheet);

    [[nodiscard]] float LevelAt(float x) const;
    [[nodiscard]] bool IsDry(float x) const;
    [[nodiscard]] bool Covers(float x) const { return _sheet.Along.Contains(x) && !IsDry(x); }
    [[nodiscard]] bool IsLevel(float from, float to) const;        // wet, and without a step
    [[nodiscard]] Vec3 IceAt(float x, float z, float level) const; // rises to a bank of snow along the course

    void Build();
    void BuildRink(float middle);

private:
    // The first and the second one, without what a bridge's gallery keeps dry.
    [[nodiscard]] static std::vector<Sheet> StretchesOf(const Scenery& s);
    static void AddLakes(std::vector<Sheet>& to, const Scenery& s, const Sheet& whole);

    [[nodiscard]] int WindowOf(float x) const;
    [[nodiscard]] Extent Window(int number) const;
    [[nodiscard]] float GroundIn(int window) const; // its lowest
    [[nodiscard]] float SeaAt(float x) const;
    [[nodiscard]] bool IsLow(int window) const;
    [[nodiscard]] bool CrossesMoat(int window) const;
    void MeasureSea();
    void MeasureIce();

    void AddStep(float x, float top, float bottom);
    void AddQuayStep(float x, float top, float bottom);
    // Where the water of the place inside ends towards the viewer.
    [[nodiscard]] float OuterZ(float x, float inside) const;
    void AddSurface(float from, float to, float level);
    void AddIce(float from, float to, float level);
    [[nodiscard]] Color32 IceTone(Vec3 at, float level) const;
    void AddCrack(float x, float level);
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
    [[nodiscard]] bool HasWall(Extent along) const; // with ground over all of it
    void AddTideLine(float from, float to, float level);
    void FitQuay();
    void DressCliff();

    Scenery& _s;
    Sheet _sheet;
    const float _window; // metres, before all but quays
    std::optional<QuayLevels> _quays;
    float _seaLow = 0;
    float _iceLow = 0;
    MeshData _water, _foam;
    MeshLists _pieces;
    std::vector<Extent> _boats; // along the course
};
}
