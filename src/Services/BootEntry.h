#pragma once

#include <memory>

#include "Base/Task.h"
#include "Engine/Scene/Component.h"
#include "Services/Backend/PlatformSettings.h"
#include "Services/SceneOverlay.h"

namespace Tornik::Services
{
struct HapticLibrary;

// Where the game begins: sets up all services in their order, then leads through the splash card into the main menu.
// Must be created before everything that registers itself as a service.
class BootEntry final : public Component
{
public:
    BootEntry(Backend::PlatformSettings platform, std::shared_ptr<const HapticLibrary> haptics);

    void Created() override;
    void Started() override;

    Ref<SceneOverlay> Overlay; // set by the scene; the game starts without it too

private:
    static Task<> Run(Ref<SceneOverlay> overlay, double awakeAt, double awakeEnd);

    Backend::PlatformSettings _platform;
    std::shared_ptr<const HapticLibrary> _haptics;
    double _awakeAt = 0; // seconds since the program's start
    double _awakeEnd = 0;
};
}
