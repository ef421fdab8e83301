/*
 * Compares movement as drawn with movement as simulated, for three things: a test object at
 * constant speed, the player's runner and a saw or missile. Frame begins the run once the race has
 * started and lowers the target frame rate. From then on the Synced event moves the test object,
 * and LateFrame feeds the positions to six statistics. The run ends on real time or with the race,
 * and the old frame rate comes back.
 */
#include "Trials/Race/JudderProbe.h"

#include <iterator>
#include <optional>
#include <utility>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Items/ItemEffectsView.h"
#include "Race/RaceController.h"
#include "Runner/RunnerView.h"
#include "Services/GameLog.h"

namespace Tornik::UI
{
using namespace Race;

namespace
{
constexpr double Seconds = 40;
constexpr int FramesPerSecond = 50;
constexpr float TestSpeed = 10;        // metres a second
constexpr std::int32_t MostRows = 300; // frames that are written down one by one

struct Moving
{
    float DrawnX;
    float SimulatedX;
    int Id; // 100 and up for missiles
};
// Finds the first entry that is active in the simulation and also has an active drawn object; saws
// go before missiles.
std::optional<Moving> FirstMoving(const Core::ItemSystem& items, const Object& drawn)
{
    const auto first = [&drawn](const auto& entries, std::string_view name, int firstId) -> std::optional<Moving>
    {
        for (int i = 0; i < std::ssize(entries); ++i)
            if (const auto& entry = entries[static_cast<std::size_t>(i)]; entry.Active)
                if (const Object* const thing = drawn.FindChild(Format("{0}_{1}", name, i)); thing && thing->IsActive())
                    return Moving{thing->LocalPosition().X, entry.X, firstId + i};
        return {};
    };
    const auto saw = first(items.Saws(), "Topac", 0);
    return saw ? saw : first(items.Missiles(), "Missile", 100);
}
}

void JudderProbe::Frame()
{
    if (!_hasBegun && _race.Race()->Started())
        Begin();
}

void JudderProbe::Begin()
{
    _hasBegun = true;
    _synced = _race.Stage().Synced.Subscribe([this] { OnStepped(); });
    // Kept for Finish and Destroyed, which set it again.
    _frameRateBefore = Application::Current().TargetFrameRate();
    Application::Current().SetTargetFrameRate(FramesPerSecond);
    _until = Clock::Frame().Real + Seconds;
    _rows = "frame,unscaledDt,dt,time,fixedTime,alpha,steps,probeDrawn,probeSim,runnerDrawn,runnerSim\n";
}

void JudderProbe::OnStepped()
{
    ++_steps;
    // At 60 steps a second this is about 0.167 m a step. A 50th of a second that holds one step
    // then shows a raw speed of 8.3 m/s, and one that holds two shows 16.7, which JudderStats
    // counts as a jump.
    _testX += TestSpeed * Clock::FixedStep;
    _test.Capture(0, true, _testX, 0);
}

void JudderProbe::LateFrame()
{
    if (!_hasBegun || _isDone)
        return;
    // Real time, as the eye sees it, not game time.
    const float dt = Clock::Frame().RealDelta;
    const float testDrawn = _test.At(0, Items::StepLerp::Alpha(), {_testX, 0}).X;
    const float runnerDrawn = _race.Stage().PlayerView()->Owner().Position().X;
    const float runnerX = _race.PlayerSim()->State().X;
    _stats[Test].Add(testDrawn, dt);
    _stats[TestRaw].Add(_testX, dt);
    _stats[Runner].Add(runnerDrawn, dt);
    _stats[RunnerRaw].Add(runnerX, dt);

    const auto item = FirstMoving(_race.Race()->Items(), _items.Owner());
    const int id = item ? item->Id : -1;
    // When another item is followed, or none, the distance between the two must not be taken for
    // speed, so both item series start afresh.
    if (std::exchange(_itemId, id) != id)
    {
        _stats[Item].Break();
        _stats[ItemRaw].Break();
    }
    if (item)
    {
        _stats[Item].Add(item->DrawnX, dt);
        _stats[ItemRaw].Add(item->SimulatedX, dt);
    }
    // Counts all frames but writes only the first 300. The count has already gone up inside
    // AddRow, which therefore takes one off: the first row is frame 0.
    if (_frames++ < MostRows)
        AddRow(testDrawn, runnerDrawn, runnerX);
    // Cleared after the row is written, so that the row holds the steps since the last frame.
    _steps = 0;
    if (Clock::Frame().Real >= _until || _race.Race()->Finished())
        Finish();
}

void JudderProbe::AddRow(float testDrawn, float runnerDrawn, float runnerX)
{
    const FrameTime& time = Clock::Frame();
    _rows +=
        Format("{0},{1:0.00000},{2:0.00000},{3:0.00000},{4:0.00000},{5:0.000},{6},{7:0.0000},{8:0.0000},{9:0.0000},"
               "{10:0.0000}\n",
               _frames - 1, time.RealDelta, time.GameDelta, time.Game, Clock::FixedTime(), Clock::StepFraction(),
               _steps, testDrawn, _testX, runnerDrawn, runnerX);
}

std::string JudderProbe::Line(std::string_view name, const JudderStats& stats)
{
    return Format("{0}: kare {1}, sicrama %{2:0.0} ({3}/{4}), pencere CV %{5:0.0}\n", name, stats.Frames(),
                  stats.JumpPercent(), stats.Jumps(), stats.Pairs(), stats.WindowCvPercent());
}

void JudderProbe::Finish()
{
    // In the order of Series, which also indexes the statistics.
    constexpr std::string_view Names[Count] = {"test nesnesi", "test nesnesi ham", "kosucu", "kosucu ham",
                                               "esya",         "esya ham"};
    _isDone = true;
    // Comes before the files, so a failed write can't leave the game at the test's rate.
    Application::Current().SetTargetFrameRate(_frameRateBefore);
    std::string report = Format("judder: hedef {0} fps, {1} s, {2} kare\n", FramesPerSecond, Seconds, _frames);
    for (std::size_t i = 0; i < Count; ++i)
        report += Line(Names[i], _stats[i]);
    try
    {
        Files::Replace(Device::DataFile("judder-frames.csv"), _rows);
        Files::Replace(Device::DataFile("judder.txt"), report);
    }
    catch (const std::exception& error)
    {
        Services::GameLog::Warn(std::string("judder yazilamadi: ") + error.what());
    }
    Services::GameLog::Info(report);
}

void JudderProbe::Destroyed()
{
    // If the scene goes away in the middle of a run, the frame rate is still set back. After
    // Finish the flag is already set and nothing happens here.
    if (_hasBegun && !std::exchange(_isDone, true))
        Application::Current().SetTargetFrameRate(_frameRateBefore);
}
}
