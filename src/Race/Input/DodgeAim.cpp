/*
 * Works out how far ahead of a dodge the player has to be prompted, as the sum of the item rules'
 * lead, the race's input delay and the time a hand needs.
 */
#include "Race/Input/DodgeAim.h"

#include "Engine/Clock.h"
#include "Race/RaceController.h"
#include "Services/Input/GamepadReader.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
using Core::Meta::DodgeTiming;

namespace
{
// From the decision to the race: a finger has further to go than a thumb that rests on its button.
std::int32_t LatencyTicks()
{
    constexpr std::int32_t Pad = 4;
    constexpr std::int32_t Touch = 6;
    return Services::GamepadReader::Active() ? Pad : Touch;
}
std::int32_t OwnTicks(const RaceController& race)
{
    return Core::ItemSystem::DodgeAimBeforeTicks(race.Race()->Items().Tuning()) + race.LocalInputDelayTicks();
}
}

DodgeTiming::Input DodgeAim::Input()
{
    // An active gamepad goes before the touch scheme in the settings, just as it does for the
    // latency.
    if (Services::GamepadReader::Active())
        return DodgeTiming::Input::Pad;
    return Services::ControlSettings::Scheme() == Services::ControlScheme::Buttons ? DodgeTiming::Input::Buttons
                                                                                   : DodgeTiming::Input::Swipe;
}

std::int32_t DodgeAim::LeadTicks(const RaceController& race)
{
    return OwnTicks(race) + LatencyTicks();
}

float DodgeAim::Lead(const RaceController& race)
{
    // Only the hand's share follows the time scale, since hands don't slow down with the race: at
    // half speed a touch takes 3 ticks, not 6. A paused race counts as full speed.
    const float pace = race.Paused() ? 1 : Clock::TimeScale();
    return static_cast<float>(OwnTicks(race)) + static_cast<float>(LatencyTicks()) * pace;
}
}
