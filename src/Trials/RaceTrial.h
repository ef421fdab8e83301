#pragma once

#include "Engine/Scene/Component.h"

namespace Tornik::UI
{
// Takes the menu's place while a development build tries a level out: the race begins at once, and the program ends
// after one that took pictures.
class RaceTrial final : public Component
{
public:
    void Started() override;
};
}
