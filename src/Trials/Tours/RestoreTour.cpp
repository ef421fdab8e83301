/*
 * Waits for the cloud save to settle and for scene loading to end, then records how this start got
 * its player. Look does the work in order: it polls, logs one report line, asks for a picture,
 * writes the same line to restore-done.txt and hands its faults to TourEnd. Run marks a tour as
 * expected first, so the exit code stays at failure until Look has told its end.
 */
#include "Trials/Tours/RestoreTour.h"

#include <string>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/DebugShot.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"
#include "Services/Save/CloudSave.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/TourEnd.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI::RestoreTour
{
using namespace Services;

namespace
{
constexpr double WaitSeconds = 10; // for the save from the cloud
constexpr std::int64_t PollMs = 250;
constexpr std::int64_t ShotMs = 1500;
constexpr std::int64_t FinishMs = 600; // after the picture

// An account comes from the device's own file or is new: there is no keychain.
std::string Report(bool hasSettled)
{
    const auto* const cloud = Save::CloudSave::Instance();
    const auto* const session = ServiceLocator::TryGet<Backend::PlatformSession>();
    const std::string user = session ? session->UserId() : std::string();
    // Only the first six characters of the id go into the report. An id of five or fewer, or no
    // session, gives "-".
    return Format("keychain=0 cloud={0} settled={1} nick={2} races={3} uid={4}",
                  cloud && cloud->RestoredThisLaunch() ? 1 : 0, hasSettled ? 1 : 0, PlayerProfile::Nick(),
                  PlayerProgress::RacesPlayed(), user.size() > 5 ? user.substr(0, 6) : "-");
}

Task<> Look(MenuContext& menu)
{
    const auto* const cloud = Save::CloudSave::Instance();
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    const double until = Clock::Frame().Real + WaitSeconds;
    bool hasSettled = false;
    // Waits at least once, 250 ms. The ten seconds limit only the wait for the cloud: a scene that
    // is still loading keeps the loop going beyond them.
    do
    {
        co_await After(*menu.Root, PollMs);
        // Without a cloud there is nothing to wait for, which counts as settled.
        hasSettled = !cloud || cloud->LaunchSettled();
    } while ((!hasSettled && Clock::Frame().Real < until) || (flow && flow->IsLoading()));

    const std::string report = Report(hasSettled);
    GameLog::Info("Geri yukleme turu: " + report);
    co_await After(*menu.Root, ShotMs);
    SaveShot("restore-01-home.png").Forget();
    // SaveShot isn't awaited, so this pause gives the picture time before the done file appears.
    co_await After(*menu.Root, FinishMs);
    Files::Replace(Device::DataFile("restore-done.txt"), report);
    TourEnd::Faults faults;
    if (!hasSettled)
        faults.push_back("the save from the cloud never settled: " + report);
    const auto* const session = ServiceLocator::TryGet<Backend::PlatformSession>();
    // Having no session at all is no fault, only one without a user.
    if (session && session->UserId().empty())
        faults.push_back("the backend let nobody in: " + report);
    TourEnd::Tell(faults);
}
}

void Run(MenuContext& menu)
{
    TourEnd::Expect(); // a save that has come opens the menu anew, and the tour with it
    TourEnd::OnError(Look(menu));
}
}
