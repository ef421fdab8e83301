#pragma once

#include "Base/Event.h"
#include "Engine/Scene/Component.h"

namespace Tornik::Services
{
// Going to the background, coming back and ending, and what must happen then: the system may end the program right
// after. Lives for the whole run.
class AppLifecycle final : public Component
{
public:
    static AppLifecycle& Install();
    [[nodiscard]] static Event<bool>& PauseChanged(); // true: to the background, or ending

    void Created() override;
    void SetPaused(bool paused);

private:
    bool _paused = false;
    Subscription _pausing;
    Subscription _quitting;
};
}
