#pragma once

#include <string>
#include <string_view>

#include "Engine/Scene/Component.h"
#include "Trials/Tours/TourEnd.h"

namespace Tornik::Race
{
class RaceController;
class RaceHud;
}

namespace Tornik::UI
{
// Plays with a gamepad and a finger that aren't there: the buttons on the glass must go when the pad is used, and come
// back with the finger. Pictures and what it saw lie in phantom-….
class PhantomTour final : public Component
{
public:
    // Before the race: a pad, and buttons that could go. False once it has run: it needs no second time.
    [[nodiscard]] static bool Prepare();
    [[nodiscard]] static bool IsPrepared();

    PhantomTour(Race::RaceController& race, const Race::RaceHud& hud) : _race(race), _hud(hud) {}

    void Started() override;
    void Destroyed() override; // the player's own way to play comes back, however the race ended

private:
    Task<TourEnd::Faults> Run();
    void Look(std::string_view step, bool needsButtons);

    Race::RaceController& _race;
    const Race::RaceHud& _hud;
    std::string _log;
    TourEnd::Faults _faults;
};
}
