#include "Services/LiveConfigService.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <utility>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Records.h"
#include "Core/Meta/News/OpsRules.h"
#include "Core/Meta/Save/SaveLimits.h"
#include "Core/Meta/Season/ClockReturn.h"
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

void NoteClock(Core::Meta::MetaState& state, std::int64_t offMs)
{
    constexpr std::int64_t littleMs = Dates::DayMs / 2;
    constexpr std::int64_t sameMs = 60'000; // an answer takes its time
    if (std::abs(offMs) < littleMs)
        offMs = 0;
    if (offMs == state.ClockOffMs || (offMs != 0 && std::abs(offMs - state.ClockOffMs) < sameMs))
        return;
    state.ClockOffMs = offMs;
    SaveService::MarkDirty();
}

LiveConfig Load()
{
    try
    {
        LiveConfig config;
        if (const auto text = Files::TryReadText(LiveConfigService::FilePath()))
            FromJson(*text, config);
        Core::Meta::SaveLimits::Apply(config);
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
    return Device::DataFile("live-config.json");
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

// Until the backend has told its time, a clock that was wrong the last time may still be, or may have been set right.
// The earlier time counts of those that don't lie before what was seen: it costs nothing to go on from there.
std::int64_t LiveConfigService::NowMs()
{
    if (const auto* const ops = KnownClock())
        return ops->ServerNow();
    const Core::Meta::MetaState& state = SaveService::State();
    const std::int64_t now = Dates::NowMs();
    const std::int64_t corrected = SaturatingAdd(now, state.ClockOffMs);
    for (const std::int64_t time : {std::min(now, corrected), std::max(now, corrected)})
        if (Core::Meta::DayIndex::FromUtc(time) >= state.LastSeenDay)
            return time;
    return now;
}

std::int32_t LiveConfigService::Today()
{
    Core::Meta::MetaState& state = SaveService::State();
    const std::int64_t now = NowMs();
    const bool isSure = KnownClock() != nullptr;
    if (isSure)
        NoteClock(state, now - Dates::NowMs());
    const std::int32_t today = Core::Meta::DayIndex::FromUtc(now);
    constexpr std::int32_t clockError = 2; // days that a clock may go back without anything having been wrong before
    if (state.LastSeenDay > today + (isSure ? 0 : clockError))
    {
        GameLog::Info(Format("Takvim: gun {0} saatin ilerisindeydi, {1} oldu", state.LastSeenDay, today));
        Core::Meta::ClockReturn::Apply(state, today, Config());
        SaveService::MarkDirty();
    }
    else if (state.LastSeenDay < today)
    {
        state.LastSeenDay = today;
        SaveService::MarkDirty();
    }
    return state.LastSeenDay;
}

void LiveConfigService::BindCharacterTest()
{
    Core::Meta::CharacterUnlocks::TestOpen = [] { return Config().UnlockAllLevels; };
}
}
