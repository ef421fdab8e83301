#include "Services/Ads/AdDevice.h"

#include <cstdlib>

#include "Base/Build.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"

namespace Tornik::Services::AdDevice
{
const std::string& Country()
{
    static const std::string country = []
    {
        const char* const chosen = IsDevelopmentBuild() ? std::getenv("TORNIK_AD_REGION") : nullptr;
        return Text::ToUpperInvariant(Text::Trim(chosen && *chosen ? std::string(chosen) : Device::Country()));
    }();
    return country;
}

Core::Meta::AdRegion Region()
{
    return Core::Meta::AdConsent::RegionOf(Country());
}
}
