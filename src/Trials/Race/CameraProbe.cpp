/*
 * Runs one Step each time the camera reports that it moved, beginning once the race has started. A
 * step adds a CSV row with the shake, compares the runner with the previous frame to find
 * landings, forms, hits, boosts and trams, and takes the pictures due for them. It also drives a
 * BlueItemProbe on the same frame numbers. After 40 seconds of game time, or when the race is
 * finished, the rows and a summary are written out.
 */
#include "Trials/Race/CameraProbe.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <exception>
#include <utility>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Waits.h"
#include "Race/Camera/RaceCamera.h"
#include "Race/RaceController.h"
#include "Runner/VehicleRide.h"
#include "Services/DebugShot.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
using namespace Race;

namespace
{
constexpr double Seconds = 40;
constexpr float VisibleOffset = 0.01f; // metres

// Frames after a moment at which it is worth a picture.
constexpr std::array LandFrames = {0, 3, 8};
constexpr std::array FormFrames = {0, 6, 12, 30, 120};
constexpr std::array HitFrames = {1, 4, 10};
constexpr std::array TramFrames = {6, 30};

// Takes the name by value because the coroutine goes on after its caller has returned.
Task<> SaveShotLater(std::string file)
{
    co_await GameSeconds(0.25);
    Services::SaveShot(std::move(file)).Forget();
}
}

void CameraProbe::Started()
{
    if (_wish.IsStill)
    {
        // Sets every one of these limits to zero for a run without shake, to compare others with.
        Track::CameraTuning& tuning = _camera.Tuning;
        tuning.Shake.MaxOffset = tuning.Shake.MaxRoll = tuning.LandKickMax = tuning.PerfectKick = 0;
    }
    _rows = "frame,time,dt,trauma,offsetX,offsetY,roll,landings,lastLanding,hits\n";
    _frames = _camera.Moved.Subscribe([this] { Step(); });
}

void CameraProbe::Step()
{
    if (!_race.Race()->Started())
        return;
    const Core::RunnerState& state = _race.PlayerSim()->State();
    // The first step of the race: with the present state as the previous one, nothing counts as a
    // change yet. The blue probe is made only now because its constructor copies the runners'
    // states.
    if (!_blue)
    {
        _before = state;
        _blue.emplace(_race, _items, _wish.HasShots);
    }
    _clock += static_cast<double>(Clock::Frame().GameDelta);
    Measure();
    // Before TakeDue, so that pictures with delay 0 are taken in this very frame.
    Notice(state);
    if (_wish.HasShots)
        TakeDue();
    _blue->Step(_frame);
    // Only after everything that compares against the previous frame.
    _before = state;
    ++_frame;
    if (_clock >= Seconds || _race.Race()->Finished())
        Finish();
}

void CameraProbe::Measure()
{
    const Track::CameraShake& shake = _camera.ShakeModel();
    const Core::RunnerState& state = _race.PlayerSim()->State();
    const float offset = std::hypot(shake.OffsetX(), shake.OffsetY());
    _most.Offset = std::max(_most.Offset, offset);
    _most.Roll = std::max(_most.Roll, std::abs(shake.Roll()));
    _most.Trauma = std::max(_most.Trauma, shake.Trauma());
    // Starts at 0 and only goes down, so it stays 0 if the camera is never pushed below its place.
    _most.Dip = std::min(_most.Dip, shake.OffsetY());
    // Offsets of 0.03 and 0.04 m make 0.05 m, which is above the 0.01 m limit and counts as a
    // visible frame.
    _most.Visible += offset > VisibleOffset;
    _rows += Format("{0},{1:0.000},{2:0.0000},{3:0.000},{4:0.0000},{5:0.0000},{6:0.000},{7},{8},{9}\n", _frame, _clock,
                    Clock::Frame().GameDelta, shake.Trauma(), shake.OffsetX(), shake.OffsetY(), shake.Roll(),
                    state.LandingCount, static_cast<std::int32_t>(state.LastLanding), state.HitsTaken);
}

void CameraProbe::Notice(const Core::RunnerState& state)
{
    if (state.LandingCount != _before.LandingCount)
    {
        ++_landings;
        const bool isPerfect = state.LastLanding == Core::LandingQuality::Perfect;
        // Looks at the frame before the landing to tell whether the runner came down slamming.
        // Plain landings that are neither slammed nor perfect are counted but not photographed.
        const std::string tag = _before.Slamming ? "slam" : "inis";
        if (isPerfect || _before.Slamming)
            Add("land", isPerfect ? tag + "-mukemmel" : tag, _shown.Lands, 3, LandFrames);
    }
    if (state.Transformation != _before.Transformation && state.Transformation != Core::ItemKind::None)
        Add("form", Core::ItemKinds::NameOf(state.Transformation), _shown.Forms, 3, FormFrames);
    if (state.HitsTaken != _before.HitsTaken)
    {
        ++_hits;
        Add("hit", Core::ItemKinds::NameOf(state.LastHitBy), _shown.Hits, 3, HitFrames);
    }
    const bool isBoosted = Runner::VehicleRide::SpeedMomentRemaining(state, &_race.PlayerSim()->Track()) > 0;
    // The exchange stands first so that the flag is updated in every frame, and only the start of
    // a boost gets a picture. This path goes round TakeDue and so has to check HasShots itself.
    if (!std::exchange(_wasBoosted, isBoosted) && isBoosted && _wish.HasShots && _shown.Speeds < 3)
        SaveShotLater(Format("speed-{0:00}.png", ++_shown.Speeds)).Forget();
    NoticeTram(state);
}

void CameraProbe::NoticeTram(const Core::RunnerState& state)
{
    const auto& ferries = _race.Race()->Track().Ferries();
    // The index is below 0 when there is no ferry, so it must be tested before it is used.
    const bool isOnRoof = state.FerryIndex >= 0 && ferries[static_cast<std::size_t>(state.FerryIndex)].Chase;
    const bool isOnTram = state.HangFerry >= 0 || isOnRoof;
    // Changing between hanging and standing on the roof is no new moment, as the runner was on the
    // tram already.
    if (!std::exchange(_wasOnTram, isOnTram) && isOnTram)
        Add("tram", isOnRoof ? "tavan" : "takili", _shown.Trams, 6, TramFrames);
}

void CameraProbe::Add(std::string_view what, std::string_view tag, std::int32_t& count, std::int32_t most,
                      std::span<const std::int32_t> after)
{
    if (count < most)
        _moments.push_back({Format("{0}-{1:00}-{2}", what, ++count, tag), _frame, after});
}

// Moments stay in the list; each delay matches exactly once because the frame number rises by one
// a step. A first hit at frame 200 is photographed at 201, 204 and 210, the second as hit-01-, the
// tag and -04.png.
void CameraProbe::TakeDue()
{
    for (const Moment& moment : _moments)
        if (std::ranges::find(moment.After, _frame - moment.Frame) != moment.After.end())
            Services::SaveShot(Format("{0}-{1:00}.png", moment.Name, _frame - moment.Frame)).Forget();
}

void CameraProbe::Finish()
{
    // Step has no flag for being done; letting go of the subscription is what ends the measuring.
    _frames = {};
    const float scale = _wish.IsStill ? 0 : Services::MotionSettings::ShakeScale();
    const std::string report =
        Format("kamera: siddet {0:0.00}, {1} kare, {2} inis, {3} vurus\n en buyuk ofset {4:0.000} m, en buyuk "
               "yuvarlanma {5:0.00} derece, en buyuk travma {6:0.00}\n en derin dikey ofset {7:0.000} m, ofsetin {8} "
               "m'yi astigi kare {9} (%{10:0.0})\n",
               scale, _frame, _landings, _hits, _most.Offset, _most.Roll, _most.Trauma, _most.Dip, VisibleOffset,
               _most.Visible, 100.0 * _most.Visible / std::max(_frame, 1));
    // A failed write skips the files after it and leaves a warning, while the race goes on and the
    // summary still reaches the log. The blue probe exists here, since Step makes it before it can
    // get to Finish.
    try
    {
        Files::Replace(Device::DataFile("camera-frames.csv"), _rows);
        Files::Replace(Device::DataFile("camera.txt"), report);
        _blue->Finish();
    }
    catch (const std::exception& error)
    {
        Services::GameLog::Warn(std::string("kamera olcumu yazilamadi: ") + error.what());
    }
    Services::GameLog::Info(report);
}
}
