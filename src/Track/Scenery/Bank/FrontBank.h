#pragma once

#include <array>
#include <initializer_list>
#include <optional>
#include <span>

#include "Track/Routes/BridgeHump.h"
#include "Track/Scenery/Scenery.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Shapes/TrackMesh.h"

// The bank that falls from the course towards the camera, with all that grows and stands on it. None of it reaches over
// the line from the camera to the course's edge.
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
    static constexpr float BackZ = -3.2f, Depth = 7.4f; // from the course to the camera
    static constexpr std::array<float, 8> Rows = {0, 0.05f, 0.12f, 0.22f, 0.36f, 0.55f, 0.78f, 1}; // of the depth
    static constexpr int Before = 40, After = 45; // metres that it runs on beyond the course

    // Where the bank runs out into a lake.
    struct Shore
    {
        float In; // metres from the lake's end
        float Water;
    };
    [[nodiscard]] std::optional<Shore> ShoreAt(float x) const;
    [[nodiscard]] bool OverLake(float x) const;
    [[nodiscard]] bool IsCoast() const;
    [[nodiscard]] float EdgeAt(float x) const; // of the course, as one sees it
    [[nodiscard]] float MeasureLip(float x) const;
    [[nodiscard]] bool HasShore(const FrontWater::Sheet& lake, float end) const;
    [[nodiscard]] float LipAt(float x) const;
    [[nodiscard]] float FloorAt(float x) const;
    [[nodiscard]] float HighestAt(float x, float z) const; // that something may reach there
    [[nodiscard]] float WholeAt(float x) const;
    void MeasureEnds();
    [[nodiscard]] float ShoreHeight(float x, float z, float y, float top) const;
    [[nodiscard]] Color32 ToneAt(Vec3 at) const;
    [[nodiscard]] float SlopeAt(float x) const { return LipAt(x) - FloorAt(x); } // metres that it falls there
    [[nodiscard]] Color32 ShoreTone(Vec3 at, Color32 dry) const;
    void AddGround(MeshData& ground);
    // So far over the ground as it is drawn; none where there is no bank.
    [[nodiscard]] std::optional<Vec3> OnGround(float x, float z, float over = 0) const;
    void Strew();
    void PlaceKit(const Template& kit, float x, float& lastFence) const;

    // ---- FrontBank.Coast.cpp
    struct Terrace // at one x
    {
        Vec3 Foot;    // of its wall
        Vec3 Back;    // of the earth behind
        float Height; // of the wall; 0 where it has fallen
    };
    void AddTerraces(MeshData& to) const;
    [[nodiscard]] std::optional<Terrace> TerraceAt(float x, float z) const;
    // The earth reaches that share of the wall's height at its two ends.
    void AddTerrace(MeshData& to, const Terrace& a, const Terrace& b, float z, Vec2 earth) const;
    [[nodiscard]] static Color32 BeachTone(float over, Color32 sand, Color32 dry); // so far over the water
    void AddBeach(MeshData& to, float x) const;
    void AddTideEdge(MeshData& to, const std::array<Vec3, 3>& ground, float water, float seawards) const;
    void AddScrub(MeshLists& to, float x) const;
    void AddPine(MeshLists& to, float x) const;

    // ---- FrontBank.Lava.cpp
    void AddCushion(MeshLists& to, float x, float z, Vec3 half, const TrackMesh::RockColors& colors) const;
    void AddCushions(MeshLists& to, float x, const TrackMesh::RockColors& colors) const;
    [[nodiscard]] std::optional<Vec3> Footing(float x, float z, float& height) const;
    void AddPillows(MeshLists& to, float x) const;
    void AddColumns(MeshLists& to, float x) const;
    void AddPool(MeshLists& to, float x) const;
    void AddRipples(MeshData& to, Extent along) const;

    // ---- FrontBank.Shapes.cpp: what the banks are made of. All of it follows the ground.
    struct Relief // steps of the ground, lit along their edge and in the shade below
    {
        float Height; // metres, more on slopes
        float Lean;   // metres that their foot lies before the edge, for each of their height
        Color32 Edge;
    };
    [[nodiscard]] static TrackMesh::RockColors RockOf(const BiomeProfile& look);
    [[nodiscard]] static Relief ReliefOf(const BiomeProfile& look);
    struct Mound // what stands half in the ground
    {
        std::span<const Vec2> Profile; // out and up, parts of its size
        std::size_t Cap;               // first part of it that carries what lies on top
        float Rough;                   // by which its corners differ
    };
    struct Lane // of a band, at one line across
    {
        float Across; // metres from its middle, away from the viewer
        float Over;   // the ground
        Color32 Color;
        float Share; // of that colour over the ground's own
    };
    [[nodiscard]] float RoomAt(float x, float z) const; // metres over dry ground that something may fill
    void AddStep(MeshData& to, Extent along, float z) const;
    void AddMound(MeshData& to, const Mound& shape, Vec2 at, Vec2 size, const TrackMesh::RockColors& colors) const;
    // Farthest from the viewer in its middle, by `bend` metres, and narrow at its ends.
    void AddBand(MeshData& to, Extent along, float z, float bend, std::initializer_list<Lane> lanes) const;
    void AddTrail(MeshData& to, Extent along, float z, float bend, float half, Color32 color, float share) const;

    // ---- FrontBank.Groups.cpp: what the eye may rest on stands in groups, with much plain ground between
    static constexpr float GroupHalf = 4.5f;  // metres to each side of its middle
    static constexpr float GroupReach = 3.4f; // of what is high in it
    using Group = void (FrontBank::*)(MeshData&, float x, float z) const;
    struct Groups
    {
        std::span<const Group> Level;
        std::span<const Group> Steep;
        void (FrontBank::*Rest)(MeshData&, Extent along) const = nullptr; // what lies between two
    };
    [[nodiscard]] static std::vector<float> MeasureGroups(float length);
    [[nodiscard]] bool IsBesideGroup(float x) const;
    [[nodiscard]] Groups GroupsOfLook() const;
    void AddGroups(MeshData& to) const;
    // A group that is put together from bodies.
    template <void (FrontBank::*Add)(MeshLists&, float x) const>
    void Bodies(MeshData& to, float x, float /*z*/) const
    {
        MeshLists bodies;
        (this->*Add)(bodies, x);
        to.Append(bodies.ToData(), Matrix{});
    }
    void AddSteps(MeshData& to) const;
    void AddRest(MeshData& to, Extent along) const { AddStep(to, along, -5.2f); }
    void AddBoulders(MeshData& to, float x, float z) const;
    void AddGrove(MeshData& to, float x, float z) const; // of what the look has for it

    // ---- FrontBank.Meadow.cpp
    [[nodiscard]] Groups MeadowGroups() const;
    void AddFlowers(MeshData& to, float x, float z) const;
    void AddHay(MeshData& to, float x, float z) const;
    void AddPasture(MeshData& to, float x, float z) const;
    void AddBrook(MeshData& to, float x, float z) const;
    void AddRoses(MeshData& to, float x, float z) const;
    void AddDrift(MeshData& to, Extent along, float z, Color32 color) const;
    void AddFence(MeshData& to, Extent along, float z) const;
    std::optional<Vec3> AddPost(MeshData& to, Vec2 at, float height) const;

    // ---- FrontBank.Snow.cpp: what wind and frost make of it, and who went there
    [[nodiscard]] static Groups SnowGroups();
    void AddIce(MeshData& to, float x, float z) const;
    void AddHare(MeshData& to, float x, float z) const;
    void AddSkis(MeshData& to, float x, float z) const;
    void AddStroke(MeshData& to, Vec2 from, Vec2 till, float width) const; // pressed into the snow, at x and z

    Scenery& _s;
    const BiomeProfile& _look;
    std::vector<float> _lip;   // height of the course's edge, every metre
    std::vector<float> _floor; // to which the bank falls
    std::vector<float> _views; // height of the camera for a runner there, every metre
    std::vector<float> _whole; // 0 where it ends, 1 from a few metres on
    std::vector<std::optional<std::array<float, Rows.size()>>> _heights; // of the ground, every metre
    std::vector<FrontWater::Sheet> _lakes;
    const BridgeHump _bridge;          // over a strait
    const TrackMesh::RockColors _rock; // its top is what lies on it
    const Color32 _shade;              // of its ground
    const Relief _relief;
    const std::vector<float> _groups; // their middles
};
}
