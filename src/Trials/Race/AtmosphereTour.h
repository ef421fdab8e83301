#pragma once

#include "Engine/Scene/Component.h"
#include "Trials/Tours/TourEnd.h"

namespace Tornik::Race
{
class AtmosphereView;
class RaceController;
class RaceHud;
}

namespace Tornik::UI
{
// Shows the air of every element, one after the other, and takes a picture of each.
class AtmosphereTour final : public Component
{
public:
    AtmosphereTour(Race::RaceController& race, Race::AtmosphereView& view, Race::RaceHud& hud)
        : _race(race), _view(view), _hud(hud)
    {
    }

    void Started() override;

private:
    Task<TourEnd::Faults> Run();

    Race::RaceController& _race;
    Race::AtmosphereView& _view;
    Race::RaceHud& _hud;
};
}
