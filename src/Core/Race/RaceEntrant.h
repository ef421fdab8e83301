#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Core/Race/Element.h"
#include "Core/Race/IRunnerInput.h"
#include "Core/Race/RunnerSim.h"

namespace Tornik::Core
{
// One seat of a race.
struct RaceEntrant
{
    std::string Name;
    std::shared_ptr<RunnerSim> Sim;
    std::shared_ptr<IRunnerInput> Input;
    bool IsPlayer = false;                     // the one whose device this is
    bool CountsForFinish = IsPlayer;           // the race waits for it
    std::optional<Core::Element> Element = {}; // the next in turn without
};
}
