#pragma once

#include <string>
#include <utility>

#include "Engine/Scene/Component.h"

namespace Tornik::UI
{
// Takes the menu's place while a development build tries a level out: the race begins at once, and the program ends
// after one that took pictures.
class RaceTrial final : public Component
{
public:
    explicit RaceTrial(std::string command) : _command(std::move(command)) {}

    void Started() override;

private:
    const std::string _command;
};
}
