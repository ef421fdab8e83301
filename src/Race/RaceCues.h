#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Core/Race/Element.h"
#include "Core/Race/RaceEvents.h"
#include "Core/Race/RaceSim.h"
#include "Core/Race/RunnerState.h"
#include "Race/HazardEdgeWatch.h"
#include "Race/HeldPlace.h"
#include "Services/Audio/SfxKind.h"

namespace Tornik::Core
{
class IConfirmedView;
}

namespace Tornik::Race
{
// A sound of the race.
struct RaceCue
{
    Services::Audio::SfxKind Kind{};
    float Volume = 1;
    float Pitch = 1;
    std::int32_t Variant = 0; // an element
};

// Tells what is to be heard of a race by comparing it with what it was in the frame before: one sound for each thing
// that happened. Nothing that is there at the first look sounds, or when the race was set back.
class RaceCues
{
public:
    static constexpr float HearRange = 35; // metres, of hazards

    // Of the race as the player sees it, who is one of its runners.
    RaceCues(const Core::RaceSim& race, const Core::IConfirmedView& confirmed, std::span<const Core::Element> elements);

    bool WearsBell = false; // the player: it rings when they land well

    struct Moment
    {
        float Seconds = 0;            // since the one before
        std::int32_t Rank = 0;        // of the player
        std::int32_t BridgesDown = 0; // so far
    };
    // Valid until the next call.
    [[nodiscard]] std::span<const RaceCue> Observe(const Moment& moment);
    [[nodiscard]] bool PlayerWasHit() const { return _playerWasHit; } // in the last frame

private:
    using Sfx = Services::Audio::SfxKind;
    using State = Core::RunnerState;
    struct Look // at everything that is compared
    {
        State Player;
        State Confirmed;
        Moment At;
    };
    [[nodiscard]] Look Now(const Moment& moment) const;
    void Play(Sfx kind, float volume = 1, float pitch = 1, std::int32_t variant = 0);
    void PlayIfHeard(Sfx kind, float volume, float pitch = 1, std::int32_t variant = 0);

    // ---- The player's runner: RaceCues.cpp
    void Countdown();
    void Moves(const State& s, const State& before);
    void Landing(const State& s);
    void Sliding(const State& s, const State& before, float seconds);
    void Items(const State& s, const State& before);
    void Dodging(const State& s, const State& before);
    void Mishaps(const State& s, const State& before);
    void Certainties(const State& c, const State& before);

    // ---- All runners and the course: RaceCues.Others.cpp
    void News();
    void Ability(std::int32_t user, bool isSuper);
    void Hit(std::int32_t victim, const State& hit);
    void SkillHit(std::int32_t victim, const State& hit);
    void Hazards();
    [[nodiscard]] const State& StateOf(std::int32_t runner) const;
    [[nodiscard]] float Nearness(std::int32_t runner) const; // 1 beside the player, 0 out of earshot
    [[nodiscard]] std::int32_t ElementOf(std::int32_t runner) const;

    const Core::RaceSim& _race;
    const Core::IConfirmedView& _confirmed;
    std::span<const Core::Element> _elements;
    std::int32_t _player;
    std::vector<RaceCue> _cues;
    bool _playerWasHit = false;
    bool _playerWasSwapped = false;

    Look _before;
    bool _hasLooked = false;
    std::int32_t _countdown = -1; // seconds, as last heard
    float _sinceDoor;             // seconds since a door was used
    float _untilIceStep = 0;      // seconds
    std::int32_t _iceSteps = 0;
    std::uint32_t _heard = 0;
    HazardEdgeWatch _hazards;
    HeldPlace _place;
};
}
