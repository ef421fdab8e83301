/*
 * Starts the game in two steps. Created empties the service locator and fills it, with the
 * backend's services or the local ones, and then installs what runs beside them. Started hands
 * over to Run, a coroutine that loads the save and the sound settings, opens the main menu and
 * takes the splash away. Times taken along the way end up in one report, which is left out when
 * Run fails.
 */
#include "Services/BootEntry.h"

#include <algorithm>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Services/Analytics.h"
#include "Services/AppLifecycle.h"
#include "Services/Audio/SoundSettings.h"
#include "Services/Backend/PlatformServices.h"
#include "Services/Backend/SocialServices.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"
#include "Services/Haptics/Haptics.h"
#include "Services/LiveConfigService.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/PlayerSettings.h"
#include "Services/Save/CloudSave.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services
{
namespace
{
constexpr double BarWaitSeconds = 0.4;
constexpr double BarEndSeconds = 1.1; // since the program's start: after a long load nobody waits for the bar, too

std::int32_t Ms(double seconds)
{
    // A half goes to the even number: 0.0625 seconds are 62.5 ms and give 62.
    return RoundHalfEvenToInt(static_cast<double>(static_cast<float>(seconds) * 1000.0f));
}

void ReportTimings(double awakeAt, double awakeEnd, double card, double menu, double reveal)
{
    Analytics::LogMetric("boot_timing", {{"boot_ms", Ms(awakeAt)},
                                         {"services_ms", Ms(awakeEnd)},
                                         {"card_ms", Ms(card)},
                                         {"menu_ms", Ms(menu)},
                                         {"reveal_ms", Ms(reveal)}});
    GameLog::Info(Format("Acilis: Boot {0} ms, servisler {1} ms, perde {2} ms, menu {3} ms, acilis {4} ms", Ms(awakeAt),
                         Ms(awakeEnd), Ms(card), Ms(menu), Ms(reveal)));
}
}

BootEntry::BootEntry(Backend::PlatformSettings platform, std::shared_ptr<const HapticLibrary> haptics)
    : _platform(std::move(platform)), _haptics(std::move(haptics))
{
}

void BootEntry::Created()
{
    _awakeAt = Clock::RealNow();
    GameLog::HookErrorFile();
    Diag::FieldReports::Install();
    // Drops whatever was registered before, so it must stay ahead of all registrations below.
    ServiceLocator::Clear();
    ServiceLocator::Register(std::make_shared<SceneFlow>());
    if (_platform.Configured())
        Backend::PlatformServices::Register(_platform);
    else
        Backend::SocialServices::RegisterLocal();
    LiveConfigService::BindCharacterTest();
    Haptics::Install(_haptics);
    AppLifecycle::Install();
    Save::CloudSave::Install();
    Perf::PerformanceDirector::Install();
    _awakeEnd = Clock::RealNow();
}

void BootEntry::Started()
{
    Analytics::SessionStart(true);
    // Goes on while its scene is replaced, so it holds nothing of this component.
    Run(Overlay, _awakeAt, _awakeEnd).Forget();
}

Task<> BootEntry::Run(Ref<SceneOverlay> overlay, double awakeAt, double awakeEnd)
{
    try
    {
        // The overlay can go during any wait, so it is asked for again after each one before it is
        // used.
        if (overlay)
            overlay->ShowLoading();
        // The first look at the save loads it, before there is a menu to wait for it.
        (void)PlayerProgress::RacesPlayed();
        (void)PlayerProgress::SelectedElement();
        Audio::SoundSettings::Load();
        // Gives the loading card two frames before the menu's loading begins.
        co_await NextFrame();
        co_await NextFrame();

        const double card = Clock::RealNow();
        co_await ServiceLocator::Get<SceneFlow>().LoadAsync(GameScene::MainMenu);
        const double menu = Clock::RealNow();
        if (overlay)
        {
            overlay->SetLoadProgress(0.9f);
            co_await NextFrame();
            co_await NextFrame();
            overlay->SetLoadProgress(1);
            // With the bar full at 0.6 seconds it waits until 1.0 at most, at 0.9 until 1.1. At
            // 2.0 the deadline has passed, and the loop doesn't run at all.
            const double deadline = std::min(Clock::RealNow() + BarWaitSeconds, BarEndSeconds);
            while (overlay && !overlay->BarSettled() && Clock::RealNow() < deadline)
                co_await NextFrame();
        }
        // Without an overlay nothing lies between the last two times, so they are nearly the same.
        ReportTimings(awakeAt, awakeEnd, card, menu, Clock::RealNow());
    }
    catch (const std::exception& error)
    {
        GameLog::Error(std::string("Acilis tamamlanamadi: ") + error.what());
    }
    // Also when it failed: below it stands what the player can do about it.
    if (overlay)
        co_await overlay->HideSplashAsync();
}
}
