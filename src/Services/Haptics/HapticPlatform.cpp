#include "Services/Haptics/HapticPlatform.h"

#include <utility>

namespace Tornik::Services
{
namespace
{
HapticPlatforms::Maker& CurrentMaker()
{
    static HapticPlatforms::Maker maker;
    return maker;
}
}

void HapticPlatforms::Use(Maker maker)
{
    CurrentMaker() = std::move(maker);
}

std::unique_ptr<IHapticPlatform> HapticPlatforms::Create()
{
    return CurrentMaker() ? CurrentMaker()() : std::make_unique<HapticNullPlatform>(false);
}
}
