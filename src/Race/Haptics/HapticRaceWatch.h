#pragma once

#include <array>
#include <cstdint>
#include <limits>

#include "Core/Race/RaceEvents.h"
#include "Race/Haptics/HapticLedger.h"
#include "Race/Haptics/HapticRaceFrame.h"
#include "Services/Haptics/Haptics.h"

namespace Tornik::Race
{
// Lets a player feel what happens to the own runner, by comparing it with the frame before. Of all that happens in one
// frame only what matters most is played; the rest is never made up for.
class HapticRaceWatch
{
public:
    HapticRaceWatch(const Services::HapticRaceTuning& tuning, Services::IHapticSink& sink)
        : _tuning(tuning), _sink(sink)
    {
    }

    void Observe(const HapticRaceFrame& frame, double now); // real time in seconds. The first look plays nothing

private:
    using Cue = Services::HapticCueId;
    using State = Core::RunnerState;
    using States = std::array<State, Core::RaceSim::MaxEntrants>;
    enum Kind : std::int32_t // of claims that several cues share; all others go by their cue
    {
        Vault = 1001,
        Geyser,
        Skill,
        Dodge
    };
    struct Look // at the player's runner and what surrounds it, now and in the frame before
    {
        const HapticRaceFrame& Frame;
        const State& S; // as shown
        const State& C; // confirmed
        const State& SBefore;
        const State& CBefore;
        bool WasHit;
        bool IsGhost;
    };

    void Offer(Cue id, float scale = 1);
    void Claim(Cue id, std::int32_t kind, std::int32_t tick, std::int32_t tolerance, float scale = 1);
    void ClaimHit(Cue id, std::int32_t tick, float scale = 1);
    void ClaimMove(Cue id, std::int32_t tick, float scale = 1);
    void Race(const Look& look, std::span<const Core::RaceEvent> news, double now);
    void Countdown(const HapticRaceFrame& frame);
    void Finish(const Look& look);
    void Remember(const HapticRaceFrame& frame);

    // ---- What strikes the runner: HapticRaceWatch.Received.cpp
    void Hit(const Look& look, const State& hit);
    void SkillHit(const Look& look, const State& hit);
    void Mishaps(const Look& look);
    void Rewound(const Look& look);
    void Gulls(const Look& look);
    void Magnet(const Look& look);
    void Heartbeat(const Look& look);

    // ---- What it does: HapticRaceWatch.Own.cpp
    void Landing(const Look& look);
    void Dealt(const Look& look);
    void DealtTo(const Look& look, const State& now, const State& before, bool dodgeable);
    void CastSkill(const Look& look, const State& cast);
    void Items(const Look& look);
    void Moves(const Look& look);

    // ---- What is on its way: HapticRaceWatch.Warnings.cpp
    void UltimateWarning(const HapticRaceFrame& frame);
    void MissileWarning(const HapticRaceFrame& frame, double now);
    void Avalanche(const HapticRaceFrame& frame);

    Services::HapticRaceTuning _tuning;
    Services::IHapticSink& _sink;
    HapticLedger _ledger;
    std::uint32_t _heard = 0;

    bool _hasLooked = false;
    States _before; // as shown, by entrant
    States _confirmedBefore;
    std::int32_t _countdown = -1;
    bool _finished = false;
    std::int32_t _balloonEndTick = -1;

    struct // the best of this frame
    {
        Cue Id{};
        float Scale = 0;
        std::int32_t Priority = std::numeric_limits<std::int32_t>::max();
    } _offer;
    struct // while the runner is stunned by a skill
    {
        std::int32_t Tick = -1;                                        // of the hit; -1 = no heartbeat
        std::int32_t Armed = std::numeric_limits<std::int32_t>::min(); // the tick under which its beats are claimed
        std::int32_t Done = -1;                                        // beats
        float FirstMs = 0;                                             // from the hit to the first one
    } _heart;
    struct
    {
        std::int32_t Key = -1;
        float Urgency = 0; // 0 to 1
        double Next = 0;   // real time in seconds
    } _warning;
};
}
