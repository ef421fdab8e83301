#pragma once

#include <array>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Render/Material.h"
#include "Engine/Scene/Object.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Scenery/City/CityPlan.h"
#include "Track/Scenery/ThingKind.h"
#include "Track/Scenery/Water/WaterPlan.h"
#include "Track/Shapes/MeshLists.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
class BoxClearance;

// A board beside the start of a lesson, and where the way out of its course is.
struct CampStation
{
    int Number = 0; // shown from 1 on
    std::string Title;
    float ExitX = std::numeric_limits<float>::quiet_NaN();
};

// The land around one course: what all steps that build it share. A step is a function that takes it:
//
//     void PlaceSheds(Scenery& s)
//     {
//         for (float x = s.From; x < s.To; x += 20 + 10 * s.Next01())
//             if (!s.InHeroClear(x - 3, x + 3))
//                 s.Spawn(s.Look.City->Village, x, 12, 1);
//     }
//
// x runs along the course from its start, y up, z away from the camera, which stands at z = -11. The course ends at
// z = 3; the land behind it is the apron, and ridges and whatever is far away stand beyond. Parts of the course are
// 0 to 1 of LevelLength. All steps throw the same dice one after the other: the same look gives the same land.
class Scenery final
{
public:
    static constexpr float ApronNear = 3;
    static constexpr float Lead = 40; // metres of land before the start
    static constexpr float Tail = 50; // and behind the finish

    struct Order
    {
        BiomeProfilePtr Look = PlainLook();
        std::shared_ptr<const Core::TrackProfile> Track; // none behind a menu
        float Length = 1;
        bool FarOnly = false; // nothing that one could touch
        Rect ClearZone;       // x and z of what stays empty; none without a width
        std::optional<CampStation> Camp;
    };
    Scenery(Object& owner, Order order);
    ~Scenery(); // all that it built goes

    const BiomeProfile& Look;
    const std::shared_ptr<const Core::TrackProfile> Track;
    const float LevelLength; // at least 1
    const float From, To;    // of the land
    const bool FarOnly;
    const std::optional<CampStation> Camp;
    Rect ClearZone;

    // Where things go: what stands still, what drifts above, woods on the hills, and animals.
    Object& Static;
    Object& Clouds;
    Object& FarForest;
    Object& Life;
    void SetVisible(bool visible);

    // ---- Dice
    [[nodiscard]] float Next01();                                        // below 1
    [[nodiscard]] TemplatePtr Pick(const std::vector<TemplatePtr>& set); // one throw; none of an empty set

    // ---- Things: Scenery.cpp
    // A random one of the set on the ground, turned any way; none in the clear zone.
    Object* Spawn(const std::vector<TemplatePtr>& set, float x, float z, float scale);
    // Where it is told to. A turn is degrees around the vertical.
    Object& Place(const Template& what, Vec3 position, float turn = 0, float scale = 1);
    // Keeps its material if given; otherwise the name's beginning ("Apron", "Hills", "Peaks") finds the look's.
    Object& MakeMeshObject(const std::string& name, MeshPtr mesh, const MaterialPtr& material = nullptr);
    Object& MakeMeshObject(const std::string& name, MeshData&& mesh, const MaterialPtr& material = nullptr)
    {
        return MakeMeshObject(name, std::make_shared<Mesh>(name, std::move(mesh)), material);
    }
    static void NoShadows(Object& object, bool receives = true);
    [[nodiscard]] static Bounds WorldBounds(Object& object);
    static void Move(Object& object, Vec3 by);
    [[nodiscard]] static float MeshWidth(const TemplatePtr& what, float otherwise); // of its first mesh
    void Blob(float x, float y, float z, float radius); // the shade below a thing that casts none
    [[nodiscard]] const TemplatePtr& GroundBlob() const { return _groundBlob; }
    [[nodiscard]] bool InClearZone(float x, float z) const;
    [[nodiscard]] bool IsCity() const;

    // ---- Heights, from exact to smooth: Scenery.Land.cpp
    [[nodiscard]] float CourseHeight(float x) const;
    [[nodiscard]] float Height(float x) const;     // mean of 8 m
    [[nodiscard]] float WideHeight(float x) const; // mean of 60 m: what far things stand on
    [[nodiscard]] float ApronFar() const;          // where the apron ends
    [[nodiscard]] float ApronHeight(float x, float z) const;
    [[nodiscard]] float GroundHeight(float x, float z) const { return ApronHeight(x, std::min(z, ApronFar())); }
    [[nodiscard]] Vec3 P(float x, float z, float lift = 0) const { return {x, ApronHeight(x, z) + lift, z}; }
    [[nodiscard]] float MarkDip(float x, float z) const; // 0..1: so much the land sinks before a landmark
    [[nodiscard]] float MarkDipY(float x, float z, float y) const;
    [[nodiscard]] float TerraceRiseAt(float x, float width) const; // highest terrace below a building, over WideHeight
    [[nodiscard]] bool Sloped() const;
    static constexpr float SlopeWall = 0.3f; // metres across, over which the land rises to an edge
    [[nodiscard]] float SlopeEdge(int step) const;
    [[nodiscard]] float SlopeWeight(float x, float z) const;
    [[nodiscard]] float ApronStep() const; // along x; whatever joins it has the same
    [[nodiscard]] std::vector<float> ApronRows() const;
    [[nodiscard]] float LipHeight(float x) const; // the course's edge, the lowest within 3 m
    [[nodiscard]] Color32 ApronTone(float x, float z) const;
    [[nodiscard]] Color32 GroundTone(Color32 color, float x, float z) const; // with sand, terraces and other patches
    [[nodiscard]] bool ApronBare(float x) const;                             // nothing small is strewn there

    // ---- What is taken. Whoever needs room says so here, whoever places things asks: Scenery.Claims.cpp
    struct Clearing
    {
        float From;
        float To;
        bool OnLand;
    };
    std::vector<Clearing> HeroClear;   // free of streets, groves and signs: landmarks, the camp, water that crosses
    std::vector<Bounds> Heroes;        // landmarks beside the course
    std::vector<Ref<Object>> FarMarks; // landmarks behind it
    std::vector<Ref<Object>> WetMarks; // landmarks in the sea
    std::vector<Bounds> TerraceBounds; // plinths and mounds

    // The first clearing on the way, none when [a, b] is free.
    [[nodiscard]] const Clearing* FindHeroClear(float a, float b) const;
    [[nodiscard]] bool InHeroClear(float a, float b) const { return FindHeroClear(a, b) != nullptr; }
    [[nodiscard]] bool DeckNear(float a, float b) const;
    [[nodiscard]] bool OnBridge(float x) const;
    [[nodiscard]] bool NearItemBox(float x, float reach) const;
    [[nodiscard]] bool NearObstacle(float x, float reach) const;
    [[nodiscard]] std::optional<float> AirBoxAt(float a, float b) const; // behind the last box in the air there
    [[nodiscard]] bool FrontsHero(float x, float pad) const;
    [[nodiscard]] bool NearMark(float x, float gap) const;
    [[nodiscard]] bool NearLandmark(float x, float reach) const;
    [[nodiscard]] bool AccentHitsMark(const Bounds& accent) const;
    [[nodiscard]] float LowFrontFactor(float x) const; // 0.55..1: houses are lower before a far landmark
    [[nodiscard]] bool InGalata(float x) const;
    [[nodiscard]] bool InTramDecor(float x) const;
    [[nodiscard]] int DistrictAt(float x) const;
    [[nodiscard]] bool InCalata(float x) const;
    [[nodiscard]] bool AlpsTreeless(float x) const;
    [[nodiscard]] bool AlpsBehindDeck(float x, float z) const;
    [[nodiscard]] bool SteepForBuilding(float x) const;
    [[nodiscard]] float FrontFaceZ() const;

    // ---- How things sit on uneven ground: Scenery.Seats.cpp
    // On the highest ground below it, with a plinth, a wall or a mound down to the lowest; returns how high that is.
    // Moves aside or hides what would hide an item box.
    float Seat(Object& object, bool faceLine = false);
    void SinkToLowest(Object& object); // for what grows out of the ground
    bool SitLoose(Object& object);     // for a stall or a hut without a plinth; false where it would stand askew
    [[nodiscard]] Extent GroundUnder(const Bounds& foot,
                                     bool faceLine) const; // lowest and highest, or at its front only
    void SnowSeatMound(const Bounds& foot, float low, float high);
    void FlushTerraces(); // builds what Seat collected, but for things that are gone

    // ---- What the steps remember for each other
    std::vector<Bounds> CampKits; // what a lesson needs in sight
    bool GroveHadRock = false;
    WaterPlan Water;
    CityPlan City;
    std::unique_ptr<BoxClearance> Boxes; // keeps item boxes in sight

private:
    [[nodiscard]] float ApronBase(float x, float z) const;
    [[nodiscard]] float SlopeTerrace(float x, float z, float y) const;
    [[nodiscard]] Color32 SlopeTone(Color32 color, float x, float z) const;
    [[nodiscard]] Color32 SandShift(Color32 color, float x) const;
    void MeasureWideHeights();
    void MeasureDips();

    struct Dip
    {
        float X;
        float Half; // width
        float Depth;
    };
    struct Terraces
    {
        MeshLists Stone;
        MeshLists Snow;
    };
    struct Plinth
    {
        struct Part // of the triangles
        {
            std::size_t From;
            std::size_t To;
        };
        Ref<Object> Bears;
        Part Stone;
        Part Snow;
    };
    void Underpin(const Bounds& foot, float low, float high);

    std::array<Ref<Object>, 4> _roots;
    std::uint32_t _rng;
    std::vector<float> _wideHeights; // every metre
    std::vector<Dip> _dips;
    Terraces _terraces;
    std::vector<Plinth> _plinths;
    TemplatePtr _groundBlob;
    BiomeProfilePtr _lookFile; // keeps Look
};

// Whether a name holds one of the words, as the lists of a look mean it.
[[nodiscard]] bool NameHasAny(std::string_view name, const std::vector<std::string>& tokens);
}
