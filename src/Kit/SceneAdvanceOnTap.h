#pragma once

#include "Engine/Scene/Component.h"

namespace Tornik::UI
{
// In a scene that has no screen of its own yet, a tap leads on to the next.
class SceneAdvanceOnTap final : public Component
{
public:
    void Created() override;
    void Frame() override;
};
}
