#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "Core/Track/TrackSpans.h"
#include "Engine/Render/Material.h"
#include "Engine/Scene/Object.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/BiomeProfilePtr.h"
#include "Track/Props/KuzeyProps.h"
#include "Track/Props/LavaFall.h"
#include "Track/Shapes/GroundLine.h"

namespace Tornik::Core
{
class TrackProfile;
class TrackQuery;
}

namespace Tornik
{
class Light;
class ParticleSystem;
class Renderer;
}

namespace Tornik::Track
{
struct PropLook;

// What stands and moves on a course: obstacles, the finish gate, pads, platforms and hazards, each from a template. A
// race tells it the tick after every fixed step; in between it shows how far the next step has come.
class TrackPropsView final : public Component
{
public:
    static constexpr float TickSnap = 4; // metres in one tick; more is a jump and isn't swept across
    static constexpr float CowBoxClear = 6;
    static constexpr float SurfRise = 2.2f; // of a surf's deck over the ground

    // What is shown where a look has nothing of its own. One that is none leaves its thing out; without a hurdle, wall
    // and tunnel segment there are no obstacles.
    struct TemplateSet
    {
        TemplatePtr Pad;
        TemplatePtr Boost;
        TemplatePtr BeachSignal;
        TemplatePtr Hurdle;
        TemplatePtr Wall;
        TemplatePtr TunnelSegment;
        TemplatePtr StartGate;
        TemplatePtr FinishGate;
        TemplatePtr Tram;
        TemplatePtr Ferry;
        TemplatePtr LargeFerry;
        TemplatePtr Raft;
        TemplatePtr Surf;
        TemplatePtr RackCar;
        TemplatePtr Chair;
        TemplatePtr Drawbridge;
        TemplatePtr Fissure;

        [[nodiscard]] static const TemplateSet& OfTheGame();
    };
    TemplateSet Templates;
    float BladeSpinDegreesPerSecond = 540;
    // Where the finish gate stands; not a number: at the end of the course.
    float FinishX = std::numeric_limits<float>::quiet_NaN();

    void ApplyBiome(const BiomeProfilePtr& look); // for the next build
    void Build(const Core::TrackProfile& profile);
    void Clear();

    [[nodiscard]] bool DrawsObstacles() const;
    [[nodiscard]] bool DrawsFinishGate() const;

    void SetRaceTick(std::int32_t tick) { _tick = tick; }
    void ShowCountdown(float seconds); // by the lamps over the start; 0: go
    // How far the floor of a platform is above the level that carries, since its car tilts.
    [[nodiscard]] float FloorAbove(int platform, float x) const;
    // The query must last as long as the race is shown.
    void SetRaceState(const Core::TrackQuery& query, std::int32_t tick);
    void RefreshHazards() { Frame(); }
    void Pose();

    // ---- For the parts of this view, and for others that place things on a course
    Object& Place(const Template& what, const std::string& name, float x, float y);
    Object& AddOwned(const std::string& name, Vec3 position); // an empty one to build on; goes with the course
    // In place of all materials below the object, but those of particles. None of the two changes nothing.
    static void ApplyRole(Object* object, const MaterialPtr& material);
    // x, moved away from item boxes as far as the stretch allows.
    [[nodiscard]] static float ClearOfBoxes(const Core::TrackProfile& profile, float x, float low, float high);

    // How an Alpine boulder rolls off its ledge: depth across the course, and degrees.
    struct BoulderRoll
    {
        float Depth;
        float Degrees;
    };
    [[nodiscard]] static BoulderRoll AlpsBoulderDepth(const Core::HazardSpan& boulder, float height, float warning);

    [[nodiscard]] const BiomeProfile& Look() const { return *_look; }
    [[nodiscard]] TemplatePtr TemplateFor(Core::HazardKind kind) const; // the look's own, or the plain one
    [[nodiscard]] std::int32_t Tick() const { return _tick; }
    // Seconds for what sways and spins; they begin anew each hour, to stay exact.
    [[nodiscard]] static float SwayTime();
    static void Show(Object& object, bool isShown)
    {
        if (object.IsActive() != isShown)
            object.SetActive(isShown);
    }
    [[nodiscard]] std::int32_t PrevTick() const { return _tick < 1 ? 0 : _tick - 1; }
    [[nodiscard]] float TickLerp(float previous, float now) const;
    [[nodiscard]] float Alpha() const { return _alpha; }
    // What falls on the course sinks away when it has lain there, and grows out of something before it can hurt again.
    [[nodiscard]] float Gone(const Core::HazardSpan& span) const;  // 0 while it is there, then rising to 1
    [[nodiscard]] float Grown(const Core::HazardSpan& span) const; // rising to 1 before it's there

    void Frame() override;

private:
    // ---- TrackPropsView.cpp
    [[nodiscard]] TemplatePtr Choose(TemplatePtr PropLook::*ofWorld, const TemplatePtr& plain) const;
    void BuildObstacles(const Core::TrackProfile& profile);
    void BuildFinishGate(const Core::TrackProfile& profile);
    void BuildPads(const Core::TrackProfile& profile);
    void BuildBoosts(const Core::TrackProfile& profile);
    void BuildStartGate(const Core::TrackProfile& profile);
    void PlaceSlidePass(const Template& pass, const std::string& name, float x, float y);
    void PlaceFootbridgeCrowd(const Core::TrackProfile& profile);
    void PlaceStreetCrowd(const Core::TrackProfile& profile);
    void PlaceWaterfalls(const Core::TrackProfile& profile);

    // ---- TrackPropsView.Hazards.cpp
    void BuildHazards(const Core::TrackProfile& profile);
    void BuildHazard(const Core::TrackProfile& profile, int index);
    [[nodiscard]] static bool CenterOrigin(Core::HazardKind kind);
    [[nodiscard]] bool AlpsBoulders() const;
    bool DressAlpsBoulder(Object& boulder, int index, float x);
    struct Hazard
    {
        Ref<Object> Blade; // its moving part
        Core::HazardSpan Span;
        bool IsSoft;      // wears steam, which is flat and must face the viewer
        Ref<Object> Lift; // arrows on what lifts runners and doesn't hurt, while it does
        Vec3 Size;        // of the moving part
    };
    [[nodiscard]] float JetCharge(const Core::HazardSpan& jet) const;
    [[nodiscard]] float JetPower(const Core::HazardSpan& jet, float time) const;
    void PoseHazards();
    void BuildLavaFall(const std::string& name, const Core::HazardSpan& span, const Core::TrackProfile& profile,
                       float ground);
    void PoseRolling(Object& blade, const Core::HazardSpan& span) const;
    void PoseWalking(Object& blade, const Core::HazardSpan& span, float time) const;
    void PoseRising(Object& blade, const Hazard& hazard, float time) const;

    // ---- TrackPropsView.Ferries.cpp: everything that carries runners or drives among them
    struct FerryForm
    {
        TemplatePtr Shown;
        const char* Name;  // before its number
        float Stretch = 1; // along the course, to the length of its deck
    };
    [[nodiscard]] FerryForm FormOf(const Core::FerrySpan& ferry, float part) const;
    [[nodiscard]] bool TramSpanHas(float part) const;
    struct Ferry
    {
        Ref<Object> Shown;
        Core::FerrySpan Span;
        int Index;                         // in the profile
        float Velocity;                    // when it was last posed
        float Depth = 0;                   // of one that comes back beside its way out
        float Shore = 0;                   // where a raft comes out from below the ground
        std::int32_t CarriesFor = 0;       // ticks of a tram's cycle
        std::array<Ref<Object>, 2> Dust{}; // of a tram: where it comes, and where it goes
    };
    void BuildFerries(const Core::TrackProfile& profile);
    [[nodiscard]] static MeshPtr MakeSurfCrest(float deckLength); // TrackPropsView.Surf.cpp
    void PlaceDrawbridgePiers(const Core::TrackProfile& profile);
    [[nodiscard]] float DeckStart(const Ferry& ferry) const; // now, between two ticks
    [[nodiscard]] float DeckTop(const Ferry& ferry) const;
    void UpdateFerries();
    void PoseFerry(Ferry& ferry, float time, float number);
    [[nodiscard]] static float ChangeLine(Ferry& ferry, float out, float back, bool isBack);
    [[nodiscard]] bool MakesRoom(const Ferry& cabin, float x) const;
    void PoseSurf(const Ferry& ferry) const;
    void PoseDrawbridge(const Ferry& ferry);

    // ---- TrackPropsView.Winds.cpp
    struct Wind
    {
        Core::WaveSpan Span;
        GroundLine Ground;
        std::vector<Ref<Object>> Shown; // streaks or donkeys
        bool IsCaravan;
    };
    void BuildWinds(const Core::TrackProfile& profile);
    void BuildCaravan(int index, Wind& wind, const Core::TrackProfile& profile);
    void UpdateWinds();
    void PoseDonkey(Object& donkey, const Wind& wind, float number) const;
    void PoseStreak(Object& streak, const Wind& wind, float number) const;

    // ---- TrackPropsView.Trams.cpp
    [[nodiscard]] MeshPtr MakeTramDust(float deckLength) const;
    void AddTramDust(Ferry& tram, const MeshPtr& cloud);
    void PoseTram(const Ferry& tram) const;

    // ---- TrackPropsView.Updrafts.cpp
    void BuildUpdrafts(const Core::TrackProfile& profile);
    void BuildMist(int updraft, const Core::TrackProfile& profile);
    void BuildEmbers(int updraft, const Core::TrackProfile& profile);

    // ---- TrackPropsView.Beach.cpp: waves that run up a beach, and the lights that announce them
    struct SignalWave
    {
        Ref<Object> Water;
        Ref<Object> Foam; // on its crest and before its foot
        MeshPtr Shape;
        float Half;                                    // of its length
        std::vector<std::array<Ref<Object>, 3>> Lamps; // lit, by Core::SignalLight
        Core::HazardSpan Span;
    };
    void BuildSignalWave(int index, const Core::TrackProfile& profile);
    [[nodiscard]] TemplatePtr SignalOf(bool isPlain) const;
    Object& AddPlainSignal(const std::string& name, Vec2 at);
    static void AddSignalLamps(Object& sign);
    [[nodiscard]] static MeshPtr BuildRush(int index, float half);
    [[nodiscard]] static MeshPtr BuildRushFoam(int index, float half);
    static void ShapeRush(Mesh& wave, float half, float level, float time);
    [[nodiscard]] static float RushLevel(const Core::HazardSpan& wave, std::int32_t tick);
    void UpdateSignalWaves();

    // ---- TrackPropsView.Shores.cpp
    void PlaceShelfRocks(const Core::TrackProfile& profile);
    [[nodiscard]] bool ShelfNearBox(const Core::TrackProfile& profile, float x) const;
    void BuildCurtains(const Core::TrackProfile& profile);
    void BuildCurtain(int ledge, const Core::TrackProfile& profile);
    void PoseCurtainDrops();
    struct CurtainDrop
    {
        Ref<Object> Shown;
        float X;
        float Top;
        float Bottom;
        float Phase; // 0..1, of its way down
    };

    // ---- TrackPropsView.Bombs.cpp
    struct BombPhases // ticks into the cycle
    {
        std::int32_t HoldEnd;
        std::int32_t DropEnd;
        std::int32_t RestEnd;
    };
    struct Bomb
    {
        Ref<Object> Rock;
        Light* Glow; // these live as long as the rock
        ParticleSystem* Trail;
        std::vector<Renderer*> Hot;
        Core::HazardSpan Span;
        BombPhases Phases;
    };
    struct BombPose
    {
        Vec3 At;
        float Turned = 0; // 0..1
        float Size = 1;
        float Heat = 0;
        float Glow = 0; // of the vent
        float Sparks = 0;
        bool IsShown = true;
    };
    [[nodiscard]] static std::optional<BombPhases> MeasureBombPhases(const Core::HazardSpan& span);
    bool BuildBombVent(int index, const Core::HazardSpan& span, float ground); // false: a plain one will do
    void UpdateBombs();
    [[nodiscard]] BombPose PoseOf(const Bomb& bomb) const;
    void PoseBomb(const Bomb& bomb) const;

    BiomeProfilePtr _look = PlainLook();
    std::vector<Ref<Object>> _spawned;      // all that Clear destroys
    std::array<Ref<Object>, 3> _startLamps; // red, yellow, green
    std::vector<Hazard> _hazards;
    std::vector<Ferry> _ferries;
    std::vector<Wind> _winds;
    std::vector<SignalWave> _signalWaves;
    std::vector<LavaFall> _lavaFalls;
    LavaMaterials _lava;
    std::vector<Bomb> _bombs;
    std::vector<CurtainDrop> _curtainDrops;
    KuzeyProps _kuzey{*this};
    const Core::TrackQuery* _query = nullptr; // none outside a race
    std::int32_t _tick = 0;
    float _alpha = 0; // how much of the fixed step after the tick is over
    std::int32_t _alphaTick = -1;
};
}
