#include "Services/LiveConfigService.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Records.h"
#include "Core/Meta/News/OpsRules.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Engine/Device/Device.h"
#include "Services/Backend/IOpsService.h"
#include "Services/GameLog.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services
{
using Core::Meta::LiveConfig;

namespace
{
std::optional<LiveConfig> s_config;
bool s_pending = false;

const Backend::IOpsService* KnownClock()
{
    const auto* const ops = ServiceLocator::TryGet<Backend::IOpsService>();
    return ops && ops->State() ? ops : nullptr;
}

LiveConfig Load()
{
    try
    {
        LiveConfig config;
        if (const auto text = Files::TryReadText(LiveConfigService::FilePath()))
            FromJson(*text, config);
        return config;
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("LiveConfigService: okunamadi, varsayilanlar: ") + error.what());
        return {};
    }
}
}

const LiveConfig& LiveConfigService::Config()
{
    if (!s_config)
        s_config = Load();
    return *s_config;
}

std::string LiveConfigService::FilePath()
{
    return Files::Join(Device::PersistentDataFolder(), "live-config.json");
}

std::int32_t LiveConfigService::StoredVersion()
{
    try
    {
        const auto text = Files::TryReadText(FilePath());
        return text ? Core::Meta::OpsRules::ConfigFileVersion(*text) : 0;
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("LiveConfigService: surum okunamadi: ") + error.what());
        return 0;
    }
}

bool LiveConfigService::Store(const std::string& text)
{
    if (!TryOrWarn("LiveConfigService: ayar yazilamadi", [&] { Files::Replace(FilePath(), text); }))
        return false;
    s_pending = true;
    return true;
}

void LiveConfigService::ApplyPending()
{
    if (!std::exchange(s_pending, false) || !s_config)
        return;
    *s_config = Load();
    GameLog::Info(Format("LiveConfigService: uzaktan ayar v{0} uygulandi", StoredVersion()));
}

std::int64_t LiveConfigService::NowMs()
{
    const auto* const ops = KnownClock();
    return ops ? ops->ServerNow() : Dates::NowMs();
}

std::int32_t LiveConfigService::Today()
{
    Core::Meta::MetaState& state = SaveService::State();
    const std::int32_t told = Core::Meta::DayIndex::FromUtc(NowMs());
    const std::int32_t today = KnownClock() ? told : std::max(told, state.LastSeenDay);
    if (today != state.LastSeenDay)
    {
        state.LastSeenDay = today;
        SaveService::MarkDirty();
    }
    return today;
}

void LiveConfigService::BindCharacterTest()
{
    Core::Meta::CharacterUnlocks::TestOpen = [] { return Config().UnlockAllLevels; };
}
}
