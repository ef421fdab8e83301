#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "Core/Race/Element.h"
#include "Core/Race/IRunnerInput.h"
#include "Core/Race/RunnerSim.h"

namespace Tornik::Core
{
// One seat of a race.
struct RaceEntrant
{
    RaceEntrant(std::string name, std::shared_ptr<RunnerSim> sim, std::shared_ptr<IRunnerInput> input, bool isPlayer,
                bool countsForFinish = false, std::optional<Core::Element> element = {})
        : Name(std::move(name)), Sim(std::move(sim)), Input(std::move(input)), IsPlayer(isPlayer),
          CountsForFinish(isPlayer || countsForFinish), Element(element)
    {
    }

    std::string Name;
    std::shared_ptr<RunnerSim> Sim;
    std::shared_ptr<IRunnerInput> Input;
    bool IsPlayer;        // a human
    bool CountsForFinish; // the race waits for it
    std::optional<Core::Element> Element;
};
}
