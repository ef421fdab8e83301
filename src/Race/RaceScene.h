#pragma once

namespace Tornik
{
class Scene;
}
namespace Tornik::Items
{
class ItemEffectsView;
}

namespace Tornik::Race
{
class AtmosphereView;
class RaceCamera;
class RaceController;
class RaceHud;

// The scene of a race. What is raced, and how, stands in the session record.
void BuildRaceScene(Scene& scene);

// What a race is made of, for trials that join it by Services::TrialHook<RaceParts> before it starts.
struct RaceParts
{
    Scene& Place;
    RaceController& Race;
    RaceCamera& Eye;
    AtmosphereView& Air;
    RaceHud& Hud;
    Items::ItemEffectsView& Effects;
};
}
