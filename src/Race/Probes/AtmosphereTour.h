#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Waits.h"

namespace Tornik::Race
{
class AtmosphereView;
class RaceController;
class RaceHud;

// Shows the air of every element, one after the other, and takes a picture of each. Only where a development build asks
// for it.
class AtmosphereTour final : public Component
{
public:
    AtmosphereTour(RaceController& race, AtmosphereView& view, RaceHud& hud) : _race(race), _view(view), _hud(hud) {}

    void Started() override;

private:
    Task<> Run();

    RaceController& _race;
    AtmosphereView& _view;
    RaceHud& _hud;
    WaitOwner _waits;
};
}
