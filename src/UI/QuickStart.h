#pragma once

#include "Engine/Scene/Component.h"

namespace Tornik::UI
{
// Stands in for the menus: leads straight into the next story race, or into what a trial asks for.
class QuickStart final : public Component
{
public:
    void Frame() override;

private:
    bool _started = false;
};
}
