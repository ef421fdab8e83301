#pragma once

#include "Engine/Scene/Component.h"

namespace Tornik::Race
{
class RaceController;
class RaceHud;
}

namespace Tornik::UI
{
// What the tours want to see of the glass in a race.
class RaceTours final : public Component
{
public:
    RaceTours(Race::RaceController& race, Race::RaceHud& hud) : _race(race), _hud(hud) {}

    void Started() override;

private:
    Task<> Audit();      // the part of the race in UiAuditTour
    Task<> AuditCards(); // of the runners, whenever they come
    Task<> Pause();      // "camp pausetour": how one leaves the guide

    Race::RaceController& _race;
    Race::RaceHud& _hud;
};
}
