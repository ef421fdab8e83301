#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>

#include "Bots/BotMemory.h"
#include "Bots/BotProfile.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Race/IRollbackState.h"
#include "Core/Race/IRunnerInput.h"
#include "Core/Race/MovementParams.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Bots
{
// Plays a runner as a person would: it sees its own runner and the race's track with all that is on it, and presses
// buttons. Its dice are its own, so the same profile, seed and race give the same presses, after a rollback too.
//
// Each tick a list of decisions is gone through, and the first that takes charge ends it. The number of dice thrown and
// their order are part of how a race goes: a decision is made once for each thing on the course, when it's first
// considered. Distances are metres along the course, leads are metres or seconds before it.
class BotInput : public Core::IRunnerInput, public Core::IRollbackState
{
public:
    // Which boxes the bot goes for at forks.
    enum class ForkStrategy : std::uint8_t
    {
        Smart, // what it lacks
        DefenseOnly,
        AttackOnly
    };

    BotInput(BotProfile profile, std::uint32_t seed);

    Core::RunnerInputFrame Next(const Core::RunnerState& s, const Core::TrackQuery& track, std::int32_t tick) override;

    [[nodiscard]] std::int32_t StateSize() const override;
    void SaveState(std::uint32_t* words) const override;
    void LoadState(const std::uint32_t* words) override;

    // Where the ground ends next; none within the lookahead.
    [[nodiscard]] static std::optional<float> FindGapStart(const Core::TrackQuery& track, float fromX, float lookahead);

    // Settings for a whole race.
    float ForkActChance = 1; // to make a choice at a fork at all
    ForkStrategy Strategy = ForkStrategy::Smart;

private:
    using State = Core::RunnerState;
    using Track = Core::TrackQuery;
    using Frame = Core::RunnerInputFrame;
    // Answers whether it has taken charge of the tick, be it only to wait.
    using Decision = bool (BotInput::*)(const State&, const Track&, std::int32_t tick, Frame&);

    static constexpr std::int32_t HoldTicks = 13;   // of a long jump
    static constexpr std::int32_t HopHoldTicks = 6; // of a short one
    static constexpr float LedgeJumpLead = 0.42f;   // seconds before a deck

    Frame NextMove(const State& s, const Track& track, std::int32_t tick);
    void JumpForkStep(const State& s, const Track& track, Frame& frame) const;
    void DecideSavus(const State& s, std::int32_t tick, Frame& frame);
    void PressPlannedJump(const State& s, std::int32_t tick, Frame& frame);

    // What all decisions are made of.
    [[nodiscard]] float Lookahead(const State& s) const;
    [[nodiscard]] float Dodge(const State& s) const;
    [[nodiscard]] static const Core::MovementParams& MovementOf(const State& s, const Track& track);
    [[nodiscard]] static std::int32_t TicksTo(float distance, const State& s);
    [[nodiscard]] bool Chance(float chance) { return _m.Rng.NextFloat() < chance; }
    template <typename Id>
    static bool IsNew(Id& handled, Id now);
    template <typename Id>
    bool DecideOnce(Id& handled, Wide<bool>& will, Id now, float chance);

    // Presses. All answer true, so that a decision can end with one.
    bool Jump(Frame& frame, std::int32_t holdTicks); // the button is held from the next tick on
    bool HeldJump(Frame& frame);                     // from this one on, for a long jump
    bool JumpAtOnce(Frame& frame);                   // the same in place of a planned jump
    bool Hop(Frame& frame);                          // the shortest jump, in place of a planned one
    static bool Tap(Frame& frame);                   // whatever is being held
    static bool Slide(Frame& frame);
    static bool Dive(float ahead, const State& s, Frame& frame); // below a deck that starts so far ahead

    // Road.
    bool DecideDodge(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideBirdOrGum(const State& s, const Track& track, Frame& frame);
    bool HandleHazard(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    void PlanForHazard(const Core::HazardSpan& hazard, const State& s, std::int32_t tick);
    bool JumpSweeper(const Core::HazardSpan& hazard, const State& s, std::int32_t tick, Frame& frame);
    [[nodiscard]] static const Core::HazardSpan* NextHazard(float x, const Track& track, float lookahead);
    bool HandleWave(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool HandleObstacle(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool PassBar(const Core::ObstacleSpan& bar, const State& s, Frame& frame);
    void PlanGroundJump(const State& s, const Track& track, std::int32_t tick);
    void PlanJump(std::int32_t tick, bool gap);
    void DecideAirborne(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    void DecideSlam(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideLedge(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideSkiJump(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideSkiAir(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    static void DecideBalloon(const State& s, const Track& track, Frame& frame);

    // Decks and rides.
    bool DecideDeckChain(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool ReachChainedDeck(const State& s, const Track& track, Frame& frame);
    bool DecideStreet(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    [[nodiscard]] static bool FerryDocked(const Track& track, const Core::LedgeSpan& quay, std::int32_t tick);
    bool DecideGust(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideFerry(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideTramRide(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    [[nodiscard]] static bool FerryLands(const Core::FerrySpan& ferry, float x, std::int32_t tick);
    bool DecideFerryAir(const State& s, const Track& track, std::int32_t tick, Frame& frame);

    // Winter.
    bool DecideKuzey(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool HopDownIce(const State& s, const Track& track, Frame& frame);
    [[nodiscard]] static bool InIceFall(std::span<const Core::LedgeSpan> decks, std::int32_t index, float x);
    bool DecideCrossGust(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideIceFallEntry(const State& s, const Track& track, const Core::LedgeSpan& first, std::int32_t tick,
                            Frame& frame);
    bool DecideConvoyFork(const State& s, const Track& track, const Core::LedgeSpan& plateau, std::int32_t tick,
                          Frame& frame);
    bool DecideKis(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideLift(const State& s, const Track& track, std::int32_t tick, Frame& frame);

    // Volcano.
    bool DecideVolkan(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    std::optional<bool> DecideArch(const State& s, const Core::LedgeSpan& arch, Frame& frame);
    std::optional<bool> DecideRiver(const State& s, const Track& track, const Core::LedgeSpan& path, std::int32_t tick,
                                    Frame& frame);
    std::optional<bool> DecideGeyser(const State& s, const Core::LedgeSpan& deck, Frame& frame);
    std::optional<bool> DecideThermal(const State& s, const Track& track, const Core::LedgeSpan& deck, Frame& frame);

    // Iceland and the coast.
    bool DecideIzlanda(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecidePools(const State& s, const Track& track, const Core::LedgeSpan& cave, Frame& frame);
    bool DecideWalkIn(const State& s, const Track& track, const Core::LedgeSpan& deck, std::int32_t tick, Frame& frame);
    bool DecideCreek(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideScree(const State& s, const Track& track, Frame& frame);
    bool DecideSahil(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    std::optional<bool> DecideHarbor(const State& s, const Track& track, Frame& frame);
    bool ClimbBoat(const State& s, std::span<const Core::FerrySpan> boats, Frame& frame);
    bool DecideSurf(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    bool DecideBeachBallDodge(const State& s, const Track& track, std::int32_t tick, Frame& frame);

    // Items.
    void DecideBoxV5(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    void DecideDefenseV5(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    void DecideAttackV5(const State& s, const Track& track, std::int32_t tick, Frame& frame);
    void DecideForkV5(const State& s, const Track& track, Frame& frame);
    bool DecideGateKey(const State& s, const Track& track, Frame& frame) const;
    [[nodiscard]] bool SwapAhead(const State& s, const Track& track, bool attack) const;
    [[nodiscard]] bool ForkWantsAttack(const State& s, const Track& track) const;
    [[nodiscard]] bool ForkActs(std::int32_t box) const;

    BotProfile _profile;
    std::uint32_t _forkSeed;
    BotMemory _m;
};
}
