/*
 * Checks the player's position every frame and takes a picture at each 40 m mark, and two at each
 * fork. Once the player has finished, those stop; one last picture follows 1.2 real seconds later,
 * and a marker file after it is saved.
 */
#include "Trials/Race/CourseStrip.h"

#include <cmath>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Race/RaceController.h"
#include "Services/DebugShot.h"

namespace Tornik::UI
{
using namespace Race;

void CourseStrip::Frame()
{
    constexpr float Step = 40; // metres
    constexpr double FinishDelay = 1.2;
    if (_isDone || !_race.Race()->Started())
        return;
    if (_race.PlayerFinished())
    {
        const double now = Clock::Frame().Real;
        if (_finishAt < 0)
            _finishAt = now + FinishDelay;
        else if (now >= _finishAt)
        {
            _isDone = true;
            Take("bitis", true);
        }
        return;
    }
    const float x = _race.PlayerSim()->State().X;
    // One mark a frame at most; if a frame crosses two, the second is taken in the next.
    if (x >= _next)
    {
        Take(Format("{0:0000}", std::lround(_next)), false);
        _next += Step;
    }
    TakeFork(x);
}

void CourseStrip::TakeFork(float x)
{
    constexpr float Decide = 16; // metres before a deck
    constexpr float Pass = 4;    // and after its start
    constexpr float Touching = 8;
    const auto& decks = _race.Race()->Track().Ledges();
    // Decks of one kind with less than 8 m between them count as one fork: after a deck ending at
    // 100, one starting at 105 is passed over.
    while (_fork > 0 && _fork < decks.size() && !_isForkDecided && decks[_fork].Kind == decks[_fork - 1].Kind &&
           decks[_fork].Start < decks[_fork - 1].End + Touching)
        ++_fork; // goes on from the one before
    if (_fork >= decks.size())
        return;
    const float start = decks[_fork].Start;
    const std::string tag = Format("gecit-{0:0000}", std::lround(start));
    // For a deck starting at 200, the first picture comes at 184 and the second at 204, after
    // which the next deck is looked at.
    if (!_isForkDecided && x >= start - Decide)
    {
        _isForkDecided = true;
        Take(tag + "-karar", false);
    }
    else if (_isForkDecided && x >= start + Pass)
    {
        _isForkDecided = false;
        ++_fork;
        Take(tag + "-gecis", false);
    }
}

void CourseStrip::Take(std::string tag, bool isLast)
{
    const Core::LevelRef level = Services::GameSession::Current().SelectedLevel;
    // Must not capture anything: the lambda is gone when Take returns, while its coroutine goes on
    // with its own parameters.
    const auto take = [](std::string picture, bool last) -> Task<>
    {
        co_await Services::SaveShot(std::move(picture));
        if (last)
            Files::Replace(Device::DataFile("strip-done.txt"), "ok");
    };
    take(Format("strip-{0:00}-{1:00}-{2}.png", level.WorldIndex, level.LevelIndex, tag), isLast).Forget();
}
}
