#pragma once

#include "Services/Platform/PlatformSettings.h"

namespace Tornik::Services::Platform
{
// The services of the backend.
struct PlatformServices
{
    static void Register(const PlatformSettings& settings);
};
}
