#pragma once

#include <cstdint>
#include <string>

#include "Core/Race/RunnerState.h"
#include "Services/ElementThemes.h"

namespace Tornik::Race
{
class RaceStage;

// What the race shouts at the player.
namespace CallOuts
{
[[nodiscard]] std::string OfHit(const RaceStage& stage, const Core::RunnerState& hit); // "ECE · FÜZE!"
[[nodiscard]] std::string OfThreat(Core::ItemKind kind);                               // "FÜZE!"
[[nodiscard]] std::string OfAbility(const Services::ElementTheme& theme, bool isSuper);
[[nodiscard]] bool SwipesToDuck(); // on the device in hand
// The same obstacle again: how to get past it. `id` is what the analytics call the advice; empty for the first time.
struct Advice
{
    std::string Text;
    std::string_view Id;
};
[[nodiscard]] Advice OfCrash(const Core::RunnerState& state);
}
}
