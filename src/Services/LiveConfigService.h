#pragma once

#include "Core/Meta/Save/LiveConfig.h"

namespace Tornik::Services
{
// The numbers that the backend can change. What it sends is stored and takes effect at the next menu, never in a race.
class LiveConfigService
{
public:
    [[nodiscard]] static const Core::Meta::LiveConfig& Config();
    static void ApplyPending();
    static void SetPending(const Core::Meta::LiveConfig& config, std::int32_t version);
};
}
