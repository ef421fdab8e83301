#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "Core/Track/TrackSpans.h"
#include "Engine/Render/Renderer.h"
#include "Track/Course/PitPainter.h"
#include "Track/Look/TrackColors.h"
#include "Track/Look/TrackSurface.h"
#include "Track/Routes/AlpsMine.h"
#include "Track/Routes/BridgeHump.h"
#include "Track/Scenery/BiomeView.h"
#include "Track/Scenery/Water/QuayLevels.h"
#include "Track/Shapes/MeshLists.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Core
{
class TrackProfile;
class TrackQuery;
struct RunnerState;
}

namespace Tornik::Track
{
class TrackPropsView;

// The course as players see it. From a race's profile it builds one large mesh of all ground, pits, steps and tunnels,
// and objects of their own for whatever changes during a race: bridges that fall, rubble, lamps, waves.
//
//     TrackView& course = TrackView::AddTo(scene); // with its scenery and props
//     course.ApplyBiome(look);
//     course.Build(profile);
//     ...after every fixed step:
//     course.SetRaceTick(tick);
//     course.SetRouteState(query, player, tick);
//
// x runs along the course, y up, z across it from -HalfWidth at the near edge, where the camera is.
//
// Painters add columns and decks to the lists below, one file for each subject.
class TrackView final : public Component
{
public:
    static constexpr float DeckDropSeconds = 0.6f;
    static constexpr float DeckDropTiltDeg = 12;
    static constexpr float DeckDropDistance = 7; // metres
    static constexpr float GateCrumbleSeconds = 0.22f;
    static constexpr float GateRebuildSeconds = 0.35f;

    // An object with this view, one with its scenery and one with its props, with the game's own templates.
    static TrackView& AddTo(Scene& scene);

    // Set before the first build.
    Ref<BiomeView> Scenery;
    Ref<TrackPropsView> Props; // none: obstacles and the finish gate are plain boxes
    float Width = 6;           // metres across the course
    float SkirtDepth = 5;      // of its coloured face, metres
    float FillDepth = 40;      // below that; 0 without
    int SampleStride = 2;      // a column's width in samples of the profile
    float PadLength = 14;      // level ground before the start and after the finish; 0 without
    float FinishPostHeight = 4;
    MaterialPtr LavaMaterial;
    MaterialPtr PropsMaterial;
    MaterialPtr WaterMaterial; // a look brings its own

    void ApplyBiome(const BiomeProfilePtr& look);  // before Build; none changes nothing
    void Build(const Core::TrackProfile& profile); // again and again, if need be

    // The race, after every fixed step. The player may be none.
    void SetRaceTick(std::int32_t tick);
    void SetRouteState(const Core::TrackQuery& query, const Core::RunnerState* player, std::int32_t tick);
    void SetBridgeCollapsed(int bridge); // falls from now on; once is enough
    // Poses what has fallen by the race's own ticks, for a course that is shown at some moment of a race.
    void PoseCollapsesAt(const Core::TrackQuery& query, std::int32_t tick);
    void RefreshWaves() { UpdateWaves(); }

    [[nodiscard]] BiomeView* Biome() const { return Scenery.Get(); }
    [[nodiscard]] float HalfWidth() const { return Width * 0.5f; }
    // Whether the course lies on lava.
    [[nodiscard]] bool IzlChapter() const;
    [[nodiscard]] MaterialPtr LedgeMaterial();

    // The look's ground texture, over whatever the renderer shows.
    static void ApplyGroundDetail(Renderer& renderer, const BiomeProfile& look);

    // Moves scenery away from the camera until none of it reaches into the runners' lanes.
    static void KeepBehindDeepLane(Object& object) { KeepBehind(object, Lanes::DeepLaneBackZ); }

    void Created() override;
    void Frame() override;
    void Destroyed() override;

private:
    using Profile = Core::TrackProfile;

    // A stretch of the ground's edge: from x0 at height y0 to x1 at y1.
    struct Column
    {
        float X0;
        float Y0;
        float X1;
        float Y1;

        [[nodiscard]] float Middle() const { return (X0 + X1) / 2; }
        [[nodiscard]] float Lowest() const { return std::min(Y0, Y1); }
        [[nodiscard]] float Highest() const { return std::max(Y0, Y1); }
    };

    // ---- TrackView.cpp: the build, the look, the race
    void BuildColumns(const Profile& profile);
    void BuildPads(const Profile& profile);
    void BuildBridges(const Profile& profile);
    void AddPlainFinish(const Profile& profile);
    void AddPlainObstacles(const Profile& profile);
    void ShowTrack();
    void SetTrackTriangles(MeshData& data);
    void PoseGates(const Core::TrackQuery& query, std::int32_t tick);
    void PoseLamps(const Core::RunnerState* player);
    void PoseDrop(std::size_t deck, float t);
    void ClearDecks();

    // ---- TrackView.Columns.cpp: ground, pits, canyons, tunnels
    template <typename ColorAt>
    void AddTop(const Column& column, float lift, Extent across, ColorAt&& colorAt);
    void AddGround(const Column& column);
    [[nodiscard]] CoursePaint Paint();
    void AddPit(const PitColumn& pit);
    void FlushQuayPit();
    bool AddTunnelColumn(const Profile& profile, float x0, float x1);
    void AddTunnelUnderHill(const Core::LedgeSpan& tunnel, const Column& column);
    void AddTunnelFloorMarks(const Core::LedgeSpan& tunnel, const Column& column);
    void AddLayeredFace(const Column& column);
    void AddCityWall(const Column& column);
    void MountainFace(const Column& column, float bottom, float z);
    void MeadowMountainFace(const Column& column, float bottom, float z);
    void TopStrip(const Column& column);

    // ---- TrackView.Faces.cpp: what the camera sees below the edge of a meadow
    void ApplySurface(const BiomeProfile& look);
    [[nodiscard]] Color32 Mottle(Color32 color, float x, float z) const;
    [[nodiscard]] float InkAt(float x) const;
    [[nodiscard]] float LipAt(float x) const;
    void AddMeadowFace(const Column& column);
    void MeadowBedFace(const Column& column);
    void AddFill(const Column& column, float from, float z);
    [[nodiscard]] FacePainter Faces();
    void AddTufts(const Column& column, float z);
    void AddFaceStones(const Column& column, float z);

    // ---- TrackView.Stairs.cpp: steps and steel bridges
    bool AddStairsColumn(const Profile& profile, float x0, float x1);
    void DrawStairs(const Core::StairSpan& stairs);
    void DrawSlope(const Core::StairSpan& stairs);
    void Riser(MeshLists& to, float x, float from, float until, Color32 color, bool down) const;
    void StepNose(MeshLists& to, float edge, float high, float x0, float x1, float y, bool down) const;
    [[nodiscard]] MaterialPtr StairFaceMat();
    bool AddSpanFace(const Column& column);
    void FlushGirder();
    struct GirderPiece
    {
        Vec2 From, To; // of the road, as one runs on it
        float Start;   // of the two metres it belongs to, which the pattern follows
        bool IsFirst;  // of them
    };
    void PlainGirder(const GirderPiece& piece);
    void BogazGirder(const GirderPiece& piece);
    void AddRails(const GirderPiece& piece, Color32 color);

    // ---- TrackView.Shapes.cpp: faces of the main mesh, and objects from lists
    void GradientQuad(const Column& top, float bottom0, float bottom1, float z, Color32 above, Color32 below);
    void FrontQuad(const Column& top, float bottom0, float bottom1, float topZ, float bottomZ, Color32 color);
    void MoveToLip(std::size_t start);
    Object& AddShown(const std::string& name, const MeshLists& lists, const MaterialPtr& material);
    Object& Spawn(const std::string& name, const MeshLists& lists, const MaterialPtr& material = nullptr)
    {
        return Site().Spawn(name, lists, material);
    }
    [[nodiscard]] RouteSite Site(); // during a build
    static void UpNormals(Object& object);
    [[nodiscard]] MaterialPtr OwnMaterial() const; // of the main mesh

    // ---- TrackView.Routes.cpp: decks, signs, lamps, rubble, sheets
    void BuildRoutes(const Profile& profile);
    void BuildRoute(int index, const Core::LedgeSpan& ledge, const Profile& profile);
    void BuildDeck(int index, const Core::BridgeSpan& bridge);
    void AddSeams(MeshLists& to, Extent along, float top) const;
    void BuildLedge(int index, const Core::LedgeSpan& ledge, float groundAtStart, float groundAtEnd);
    void BuildSheets(const Profile& profile);
    void BuildRoughGround(const Profile& profile);
    bool LayScree(const Core::ScreeSpan& scree, const Profile& profile); // false: the look has none
    void Lamp(const Core::LedgeSpan& landing);
    void TunnelFrames(const Core::LedgeSpan& ledge, const Profile& profile);
    void Rubble(const Core::LedgeSpan& ledge);
    [[nodiscard]] bool IsMine(const Core::LedgeSpan& tunnel) const;
    [[nodiscard]] Color LampIdle() const;

    // ---- TrackView.Winter.cpp: what changes in a race over ice and snow
    void BuildPlates(const Profile& profile);
    void PoseLiftLamps(const Core::TrackQuery& query, std::int32_t tick);
    void PosePlates(const Core::TrackQuery& query, std::int32_t tick);
    void UpdateKisState(const Core::TrackQuery& query, std::int32_t tick);

    // ---- TrackView.Waves.cpp
    void BuildWaves(const Profile& profile);
    void BuildWave(int index, const Core::WaveSpan& wave, float groundY);
    void BuildHarborWater(int index, const Core::WaveSpan& wave, float groundY, float end);
    [[nodiscard]] static float HarborVisualEnd(const Profile& profile, int wave);
    void ClearWaves();
    void UpdateWaves();
    [[nodiscard]] MaterialPtr LavaRiverMaterial();

    static void Kill(Ref<Object>& object);

    // ---- The look
    BiomeProfilePtr _look = PlainLook();
    TrackColors _colors;
    TrackSurface _surface;
    MaterialPtr _defaultTrackMaterial; // before any look
    MaterialPtr _ledgeMaterial;
    MaterialPtr _stairFaceMaterial;

    // ---- The main mesh while it is built: then its lists go into it.
    MeshLists _main;
    std::vector<std::uint32_t> _lipTriangles; // corners in _main, shown with materials of their own
    std::vector<std::uint32_t> _waterTriangles;
    std::vector<std::uint32_t> _paintTriangles;
    MeshLists _girders;
    MeshLists _quayPit; // the stones of one harbour basin
    int _pitCount = 0;
    bool _stairFace = false; // while a flight's steps over beds are drawn
    MeshPtr _mesh;
    const Profile* _profile = nullptr; // while it's being built
    std::vector<bool> _stairsDrawn;
    std::optional<QuayLevels> _quays; // of a city by the sea

    // ---- Objects of their own
    RouteObjects _routes;
    AlpsMine _mine;
    BridgeHump _hump;
    struct Deck
    {
        Ref<Object> Shown;
        Vec3 Pivot;            // it tips about this
        double DropStart = -1; // game time; below 0 while it stands
    };
    std::vector<Deck> _decks;     // by bridge
    std::vector<float> _gateAnim; // by gate: 0 crumbled to 1 standing
    struct WaveSlab
    {
        Ref<Object> Shown;
        Core::WaveSpan Span;
        float GroundY;
    };
    std::vector<WaveSlab> _waveSlabs;
    MaterialPtr _lavaRiver;
    MaterialPtr _lavaRiverSource;
    float _lavaRiverCrust = 0;

    std::int32_t _tick = 0;
};
}
