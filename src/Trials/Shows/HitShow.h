#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Scene/Component.h"

namespace Tornik::Core
{
class RunnerSim;
}
namespace Tornik::Runner
{
class VfxPlayer;
}

namespace Tornik::UI
{
// What hits, abilities and items do to a character, to be looked at: a development build shows it for the trial "hits",
// eight side by side, and stops the time a moment later.
//
//     hits 2 as Stone after 0.4    the second eight on another character, 0.4 s after they began
//     hits 1 classic               without gags and cartoon effects
class HitShow final : public Component
{
public:
    explicit HitShow(std::string command) : _command(std::move(command)) {}
    void Started() override;
    void Frame() override;

private:
    void AddRunner(std::size_t column, Core::Element element, Runner::VfxPlayer& vfx);

    std::string _command;
    std::size_t _page = 0;
    std::vector<std::shared_ptr<Core::RunnerSim>> _runners;
    float _time = 0; // seconds
    bool _hasBegun = false;
};
}
