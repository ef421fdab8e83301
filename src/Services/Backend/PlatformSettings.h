#pragma once

#include <cstdint>
#include <string>

#include "Base/Records.h"

namespace Tornik::Services::Backend
{
// Where the backend is. Without one the game plays offline.
struct PlatformSettings
{
    std::string Scheme = "https";
    std::string Host;
    std::int32_t Port = 443;
    std::string ServerKey;

    [[nodiscard]] bool Configured() const { return !Host.empty() && !ServerKey.empty() && Port > 0; }

    static constexpr auto Fields()
    {
        return std::tuple{Field("scheme", &PlatformSettings::Scheme), Field("host", &PlatformSettings::Host),
                          Field("port", &PlatformSettings::Port), Field("serverKey", &PlatformSettings::ServerKey)};
    }

    // assets/platform.json, in development builds rather the one in the data folder; no backend without either.
    [[nodiscard]] static PlatformSettings Load();
};
}
