#include "Services/LiveConfigService.h"

#include <optional>
#include <utility>

#include "Base/Format.h"
#include "Services/GameLog.h"

namespace Tornik::Services
{
namespace
{
Core::Meta::LiveConfig s_config;
std::optional<std::pair<Core::Meta::LiveConfig, std::int32_t>> s_pending;
}

const Core::Meta::LiveConfig& LiveConfigService::Config()
{
    return s_config;
}

void LiveConfigService::SetPending(const Core::Meta::LiveConfig& config, std::int32_t version)
{
    s_pending.emplace(config, version);
}

void LiveConfigService::ApplyPending()
{
    const auto pending = std::exchange(s_pending, std::nullopt);
    if (!pending)
        return;
    s_config = pending->first;
    GameLog::Info(Format("LiveConfigService: uzaktan ayar v{0} uygulandi", pending->second));
}
}
