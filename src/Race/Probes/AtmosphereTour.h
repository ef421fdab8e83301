#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Waits.h"

namespace Tornik::Race
{
class AtmosphereView;
class RaceController;

// Shows the air of every element, one after the other, and takes a picture of each. Only where a development build asks
// for it.
class AtmosphereTour final : public Component
{
public:
    AtmosphereTour(RaceController& race, AtmosphereView& view) : _race(race), _view(view) {}

    void Started() override;

private:
    Task<> Run();

    RaceController& _race;
    AtmosphereView& _view;
    WaitOwner _waits;
};
}
