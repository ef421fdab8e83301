#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "Core/Race/MovementParams.h"
#include "Core/Race/RunnerInputFrame.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/Cycle.h"
#include "Core/Track/LedgeSpan.h"
#include "Core/Track/ObstacleSpan.h"

namespace Tornik::Core
{
class TrackProfile;
class TrackQuery;
struct TrailPoint;

// Moves one runner, a tick at a time. On the ground its speed is measured along the slope, in the air it's level.
class RunnerSim
{
public:
    static constexpr float FixedDeltaTime = TickSeconds;
    static constexpr float DegToRad = 0.017453292f;
    static constexpr float GroundDropThreshold = 1; // a step down that one walks; deeper ones are fallen off
    static constexpr float LedgeLandTolerance = 0.35f;
    static constexpr float LedgeHeadRoom = 0.15f;
    static constexpr float TuckLookSeconds = 0.15f;
    static constexpr float RackBoardSlack = 3;
    static constexpr float HangSeconds = 2;
    static constexpr float HangStep = 0.3f; // height of the feet of who hangs from a tram
    static constexpr float HangGap = 0.35f; // behind it
    static constexpr float HangClimbBoost = 2;
    static constexpr std::int32_t HangClimbLandTicks = 36;
    static constexpr float HangCatchMargin = 0.5f;
    static constexpr float HelpReach = 8; // that a press waits for an obstacle within

    // What a transformation or oil does to movement.
    struct Mods
    {
        float GravityScale;
        float DownhillMul;
        float UphillMul;
        bool CanJump;
        bool IgnoreObstacles;
        bool SlamBonus;
        bool PerfectBonus;
    };
    static constexpr Mods NormalMods = {1, 1, 1, true, false, true, true};
    static constexpr Mods RockMods = {1, 1.6f, 1, false, false, true, true};
    static constexpr Mods BalloonMods = {0.45f, 0, 1, true, false, false, true};
    static constexpr Mods GhostMods = {1, 1, 1, true, true, true, false};
    static constexpr Mods SlipMods = {1, 1, 1, false, false, false, false};
    [[nodiscard]] static const Mods& ModsFor(const RunnerState& state);

    // At the start, on the ground and at cruise speed.
    RunnerSim(const MovementParams& parameters, std::shared_ptr<const TrackProfile> track);
    RunnerSim(const MovementParams& parameters, std::shared_ptr<TrackQuery> track);
    void AttachTrack(std::shared_ptr<TrackQuery> track); // that of the race

    [[nodiscard]] RunnerState& State() { return _state; }
    [[nodiscard]] const RunnerState& State() const { return _state; }
    [[nodiscard]] const TrackQuery& Track() const { return *_track; }
    [[nodiscard]] const MovementParams& Params() const { return _p; }
    void SetParams(const MovementParams& parameters) { _p = parameters; } // for trying out tunings
    [[nodiscard]] float BodyHeight() const { return _state.Sliding ? _p.SlideHeight : _p.StandHeight; }

    void Step(const RunnerInputFrame& input, std::int32_t tick); // both of the next, in this order
    void StepCore(const RunnerInputFrame& input, std::int32_t tick);
    void MarkDraw(std::int32_t tick); // tells the drawbridges who is on and under them

    // Moves that items make.
    void Warp(float x, std::int32_t ledge); // stands there at once
    void RestoreTrail(const TrailPoint& point);
    void Launch(float horizontalSpeed, float verticalSpeed, std::int32_t jumpsUsed);
    void DropHang(); // lets go of a tram

    // A ride in a wind tunnel. While it lasts the runner moves only by Carry.
    void BeginWind(std::int32_t target);
    void Carry(float x, float y, float velY);
    void LandWind(float x, std::int32_t ledge, float speed);
    void BreakWind(); // falls out of it
    static void ClearWind(RunnerState& state);

    // Questions that bots ask too.
    [[nodiscard]] static float GroundYAt(const TrackQuery& track, const RunnerState& state, float x);
    // What a slam from here would land on.
    [[nodiscard]] static float SlamFloorY(const TrackQuery& track, const RunnerState& state, std::int32_t tick);
    // The highest deck or platform below the runner at x.
    [[nodiscard]] static std::optional<float> TryDeckBelow(const TrackQuery& track, const RunnerState& state, float x,
                                                           std::int32_t tick, bool landableOnly);
    [[nodiscard]] static bool CanLandOnDeck(const TrackQuery& track, const RunnerState& state, int deck, float x);
    // A rack railway car takes runners only at its foot station.
    [[nodiscard]] static bool RackAtStation(const TrackQuery& track, int ferry, std::int32_t tick);

private:
    // What the ground says about speed, worked out anew for every step on it.
    struct Footing
    {
        const RunnerSim::Mods& Mods;
        float Slope;
        float Sin;
        float Cos;
        bool OnIce;
        bool InAsh;
        bool InWave;
        bool Boosting;
        float Slip; // seconds of oil before this step
        float Base; // the speed that the runner tends to
        float Cap;
    };

    void StepRespawn();
    void StepStunned(const RunnerInputFrame& input, std::int32_t tick);
    void BufferPresses(const RunnerInputFrame& input);
    [[nodiscard]] RunnerInputFrame ReleaseBuffered(const RunnerInputFrame& input);
    [[nodiscard]] bool BufferedActionReady() const;
    void ResolveObstacle();
    void Crash(const ObstacleSpan& obstacle);
    [[nodiscard]] bool HelpSlides(ObstacleKind kind) const; // or jumps
    [[nodiscard]] RunnerInputFrame KeepHelp(const RunnerInputFrame& input) const;
    void Fall();
    void EndSlide();
    void EndMoves(); // whatever the runner was doing with its body

    void StepGrounded(const RunnerInputFrame& input, std::int32_t tick);
    void SlideOnGround(const RunnerInputFrame& input, const Footing& on);
    void KeepSliding(float leastSeconds);
    void LimitSpeeds(Footing& on, std::int32_t tick);
    void LimitInWinter(Footing& on, std::int32_t tick);
    void BrakeInGust(float base);
    void Accelerate(const Footing& on, std::int32_t tick);
    [[nodiscard]] float DeckSpeed(DeckKind kind, float speed, float base, float cap) const;
    bool TryVault(const Footing& on);
    bool TryBouncePad(const Footing& on);
    void Jump(const Footing& on);
    void TakeOff(std::int32_t tick);
    void LeaveGround(std::int32_t jumpsUsed);
    void MoveOn(const Footing& on, std::int32_t tick);
    void MoveTo(float nextX, float sin, float cos, std::int32_t tick);
    [[nodiscard]] float PadHorizontalSpeed(float pad, float speed) const;
    [[nodiscard]] float LeaderGap() const;
    [[nodiscard]] bool OnIce() const;
    [[nodiscard]] bool InAsh() const;
    [[nodiscard]] bool InWaveNow(std::int32_t tick) const;
    [[nodiscard]] bool OnLavaLowerPath() const;
    [[nodiscard]] bool OnScree() const;
    [[nodiscard]] float Pull() const { return _state.PulledRemaining > 0 ? _p.MagnetPullFactor : 1; }

    void StepAirborne(const RunnerInputFrame& input, std::int32_t tick);
    void StepTunnelAir(const LedgeSpan& deck);
    void LandOrFall(float prevX, float prevY);
    void Land(float ground, bool onDeck);
    bool TryLandOnLedge(float prevY);
    [[nodiscard]] bool TuckOverGap(std::int32_t tick) const;
    [[nodiscard]] bool GapBelow(float x, std::int32_t tick) const;

    [[nodiscard]] float GroundYAt(float x) const { return GroundYAt(*_track, _state, x); }
    [[nodiscard]] const LedgeSpan* Deck() const; // the one the runner is on, or null
    [[nodiscard]] const LedgeSpan* EnclosedDeck() const;
    static void EnterDeck(RunnerState& state, std::int32_t index);
    [[nodiscard]] bool HasFooting(float x, std::int32_t tick);
    [[nodiscard]] bool StandsOnFerry(float x, std::int32_t tick);
    [[nodiscard]] bool SlipsOffIce() const;
    bool TryEnterGate(float nextX, std::int32_t tick);
    void PassGate(int deck, std::int32_t tick);
    void CrossGateAirborne(float prevX, std::int32_t tick);
    [[nodiscard]] bool NeedsStepHop(const LedgeSpan& deck, std::int32_t tick) const;
    [[nodiscard]] bool FerryAtQuay(const LedgeSpan& deck, std::int32_t tick) const;
    void StepHop(const LedgeSpan& deck);

    [[nodiscard]] float FerryCarry(float own, std::int32_t tick) const;
    bool TryLandOnFerry(float prevY, std::int32_t tick);
    [[nodiscard]] bool RidingRack(std::int32_t tick) const;
    [[nodiscard]] bool OnDrawDeck() const;
    void TryGrabTram(float prevX, std::int32_t tick);
    bool StepHang(const RunnerInputFrame& input, std::int32_t tick); // whether that was all for this tick
    void ReleaseHang(float speed);
    void Climb(float tramSpeed, std::int32_t tick);

    void StepBalloon(const RunnerInputFrame& input);
    void PopOnObstacle();

    MovementParams _p;
    std::shared_ptr<TrackQuery> _track;
    RunnerState _state;
};
}
