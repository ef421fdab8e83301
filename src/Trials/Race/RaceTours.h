#pragma once

#include <functional>
#include <string>
#include <utility>

#include "Engine/Scene/Component.h"

namespace Tornik::Race
{
class RaceController;
class RaceHud;
}

namespace Tornik::UI
{
// What the tours want to see of the glass in a race, and what shall happen in it.
class RaceTours final : public Component
{
public:
    RaceTours(Race::RaceController& race, Race::RaceHud& hud, std::string line)
        : _race(race), _hud(hud), _line(std::move(line))
    {
    }

    void Created() override;
    void Started() override;

private:
    void NameRivals();   // as people, whose names are as long as they get
    Task<> Audit();      // the part of the race in UiAuditTour
    Task<> AuditCards(); // of the runners, whenever they come
    Task<> Pause();      // "camp pausetour": how one leaves the guide
    Task<> Miss();       // the first dodge of the coach who plays
    void StepInOnline();
    Task<> AtSecond(std::string_view word, std::function<void()> act); // of the race, as it follows the word

    Race::RaceController& _race;
    Race::RaceHud& _hud;
    const std::string _line;
    bool _isAudited = false;
};
}
