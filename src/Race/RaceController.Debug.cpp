/*
 * Holds the race's switches for development builds, which the session carries and which do nothing
 * in other builds. Some merely answer whether a probe is wanted; others act while the race runs:
 * they cut the connection, leave an online race, measure judder, or photograph the course. The
 * pictures advance with the player's position and keep their progress in the _strip fields, so
 * CaptureStrip has to be called again and again.
 */
#include <cmath>

#include "Base/Build.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Race/Probes/DebugShot.h"
#include "Race/Probes/JudderProbe.h"
#include "Race/RaceController.h"
#include "Services/GameLog.h"
#include "Services/Net/NetService.h"

namespace Tornik::Race
{
bool RaceController::DebugPilot() const
{
    return IsDevelopmentBuild() && _session.DebugPilot;
}

bool RaceController::DebugCameraProbe() const
{
    return IsDevelopmentBuild() && !Online() && _session.DebugCamera;
}

bool RaceController::DebugStrip() const
{
    return IsDevelopmentBuild() && !Online() && _session.DebugStrip;
}

bool RaceController::DebugAtmosphere() const
{
    return IsDevelopmentBuild() && !Online() && _session.DebugAtmosphere;
}

void RaceController::RunOnlineSwitches()
{
    if (!IsDevelopmentBuild() || !Online() || !_race->Started())
        return;
    // True once: a due time is set to 0 in the session, and 0 or less means off. With 10 set, the
    // first call at 10 s or later fires and later ones don't.
    const auto isDue = [this](float& seconds)
    { return seconds > 0 && _race->ElapsedRaceTime() >= seconds && std::exchange(seconds, 0.0f) > 0; };
    if (isDue(_session.DebugMenuAfter))
        DebugMenuDue = true;
    if (isDue(_session.DebugBlackoutAt))
        _net->DebugBlackout(_session.DebugBlackoutFor > 0 ? static_cast<double>(_session.DebugBlackoutFor) : 3);
    // The menu is asked first, so that the switch isn't used up while leaving is impossible; it
    // then fires as soon as the menu is available.
    if (MenuAvailable() && isDue(_session.DebugLeaveAfter))
    {
        Services::GameLog::Info("Race: gelistirme AYRIL (autotest)");
        LeaveOnline();
    }
}

void RaceController::StartJudderProbe()
{
    // The pointer also marks that the probe exists, so repeated calls add no second one.
    if (_judder || !IsDevelopmentBuild() || Online() || !_session.DebugJudder || !_race->Started())
        return;
    _judder = &Owner().AddChild("JudderProbe").Add<JudderProbe>(*this, _parts.ItemEffects.Get());
}

// Pictures of the whole course, to be looked at.
void RaceController::CaptureStrip()
{
    constexpr float Step = 40; // metres
    constexpr double FinishDelay = 1.2;
    if (!DebugStrip() || _stripDone || !_race->Started())
        return;
    if (PlayerFinished())
    {
        const double now = Clock::Frame().Real;
        // Negative until the first call after the finish, which sets the time for the last
        // picture, 1.2 s of real time later.
        if (_stripFinishAt < 0)
            _stripFinishAt = now + FinishDelay;
        else if (now >= _stripFinishAt)
        {
            _stripDone = true;
            TakeStripPicture("bitis", true);
        }
        return;
    }
    const float x = PlayerSim()->State().X;
    if (x >= _stripNext)
    {
        // Named after the planned place, not the actual one: passing 80 at 80.3 gives 0080, so
        // that the names are the same from run to run.
        TakeStripPicture(Format("{0:0000}", std::lround(_stripNext)), false);
        _stripNext += Step;
    }
    CaptureStripFork(x);
}

void RaceController::CaptureStripFork(float x)
{
    constexpr float Decide = 16; // metres before a deck
    constexpr float Pass = 4;    // and after its start
    constexpr float Touching = 8;
    const auto& decks = _race->Track().Ledges();
    // Decks of one kind that begin less than 8 m after the previous one ends count as a single
    // fork. After an end at 100, a start at 107 is skipped, one at 108 is not. Nothing is skipped
    // between the two pictures of a fork.
    while (_stripFork > 0 && _stripFork < decks.size() && !_stripForkDecided &&
           decks[_stripFork].Kind == decks[_stripFork - 1].Kind &&
           decks[_stripFork].Start < decks[_stripFork - 1].End + Touching)
        ++_stripFork; // goes on from the one before
    if (_stripFork >= decks.size())
        return;
    const float start = decks[_stripFork].Start;
    const std::string tag = Format("gecit-{0:0000}", std::lround(start));
    // A deck at 200 is taken at 184, where the ways part, and again at 204. The flag tells which
    // picture is next, and the second one moves on to the next deck.
    if (!_stripForkDecided && x >= start - Decide)
    {
        _stripForkDecided = true;
        TakeStripPicture(tag + "-karar", false);
    }
    else if (_stripForkDecided && x >= start + Pass)
    {
        _stripForkDecided = false;
        ++_stripFork;
        TakeStripPicture(tag + "-gecis", false);
    }
}

void RaceController::TakeStripPicture(std::string tag, bool isLast)
{
    const Core::LevelRef level = _session.SelectedLevel;
    // Captures nothing on purpose: the lambda is gone when this method returns, while its
    // coroutine may still be waiting. Parameters live on in the coroutine itself.
    const auto take = [](std::string picture, bool last) -> Task<>
    {
        co_await SaveShot(std::move(picture));
        // Written after the last picture's SaveShot has returned, so the file tells whoever waits
        // for it that the strip is through.
        if (last)
            Files::Replace(Device::PersistentDataFolder() + "/strip-done.txt", "ok");
    };
    take(Format("strip-{0:00}-{1:00}-{2}.png", level.WorldIndex, level.LevelIndex, tag), isLast).Forget();
}
}
