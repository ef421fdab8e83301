#pragma once

#include <cstdint>
#include <string>

#include "Base/Records.h"

namespace Tornik::Services::Platform
{
// Where the backend is. Without one the game plays offline.
struct PlatformSettings
{
    std::string Scheme = "https";
    std::string Host;
    std::int32_t Port = 0;
    std::string ServerKey;

    [[nodiscard]] bool Configured() const { return !Host.empty() && !ServerKey.empty() && Port > 0; }

    static constexpr auto Fields()
    {
        return std::tuple{Field("scheme", &PlatformSettings::Scheme), Field("host", &PlatformSettings::Host),
                          Field("port", &PlatformSettings::Port), Field("serverKey", &PlatformSettings::ServerKey)};
    }

    // assets/platform.json; the settings of no backend when there is no such file.
    [[nodiscard]] static PlatformSettings Load();
};
}
