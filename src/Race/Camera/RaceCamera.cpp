/*
 * Places the race camera once a frame, after the player's view is known. LateFrame works out a
 * focus from the runner, the road ahead and the part of the screen that the HUD covers, and
 * smoothed followers go after it; an opening or a lesson's glide sets them outright instead.
 * Shake, punch and spotlight are added only in Place, so they never disturb the followers. Moved
 * comes last, when position and field of view are final. Distances are positive here and become a
 * negative Z on the object.
 */
#include "Race/Camera/RaceCamera.h"

#include <algorithm>
#include <cmath>

#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Race/Modes/CampLesson.h"
#include "Race/RaceController.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeEffects.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
void RaceCamera::Created()
{
    _camera = Owner().Get<Camera>();
    _fov.Set(Tuning.FovMin);
}

void RaceCamera::Impact(Track::CameraImpact impact)
{
    _shake.AddTrauma(Tuning.TraumaOf(impact));
}

void RaceCamera::Punch(float fovDelta, float seconds)
{
    _punchAmount = fovDelta;
    _punchSeconds = seconds;
    _punchUntil = _clock + static_cast<double>(seconds);
}

float RaceCamera::PunchNow() const
{
    // Fades evenly: 4 degrees over half a second are 2 after a quarter. A punch of no length is
    // over at once, so nothing is divided by zero.
    return _clock >= _punchUntil ? 0 : _punchAmount * static_cast<float>(_punchUntil - _clock) / _punchSeconds;
}

void RaceCamera::Spotlight(Object& focus, float seconds)
{
    _spotlight = Ref<Object>(&focus);
    _spotlightStart = _clock;
    // Just enough for the 0.2 seconds in and the 0.3 out, which would otherwise overlap.
    _spotlightSeconds = std::max(seconds, 0.5f);
    // Starts from the shift last shown, so that a spotlight which cuts another short doesn't jump.
    _spotlightBefore = _spotlightShift;
}

// From what the camera would frame without it.
Vec3 RaceCamera::SpotlightShift(Vec3 from) const
{
    constexpr float In = 0.2f; // seconds
    constexpr float Out = 0.3f;
    constexpr float Distance = 0.58f; // of the distance
    const auto t = static_cast<float>(_clock - _spotlightStart);
    if (!_spotlight || t > _spotlightSeconds)
        return {};
    const float distance = from.Z * Distance;
    // The race goes on meanwhile: the player stays in the picture, clear of the buttons in its corners.
    const Vec3 player = _race.Stage().PlayerView()->Owner().Position();
    // Half the picture's height at the player's depth, from the closer distance. With 5 metres the
    // middle may be 2 above or below the player, and on 16:9 about 3.6 to either side.
    const float halfView = std::tan(FieldOfView() * Radians / 2) * (distance + player.Z);
    const Vec2 room = Vec2{_camera->Aspect(), 1} * (0.4f * halfView);
    const Vec3 focus = _spotlight->Position();
    const Vec3 shift = Vec3{std::clamp(focus.X + 0.6f, player.X - room.X, player.X + room.X),
                            std::clamp(focus.Y + 1.3f, player.Y - room.Y, player.Y + room.Y), distance} -
                       from;
    return Lerp(_spotlightBefore, shift, SmoothStep(t / In)) * SmoothStep((_spotlightSeconds - t) / Out);
}

void RaceCamera::SnapToTarget()
{
    const Runner::RunnerView* const view = _race.Stage().PlayerView();
    if (!view)
        return;
    const Vec3 body = view->Owner().Position();
    _x.Set(body.X + Tuning.LookAheadMin);
    _y.Set(body.Y + Tuning.HeightOffset);
    // Makes the next FollowHeight take its target at once rather than drift there from the old
    // one.
    _yPrimed = false;
    _back.Set(0);
    _shake.Reset();
}

void RaceCamera::LateFrame()
{
    const Runner::RunnerView* const view = _race.Stage().PlayerView();
    if (!_camera || !view)
        return;
    const float dt = Clock::Frame().GameDelta;
    // Game time, so punch and spotlight slow down and stop with the race.
    _clock += static_cast<double>(dt);

    const Core::RunnerState& state = _race.PlayerSim()->State();
    const Core::MovementParams& movement = _race.PlayerSim()->Params();
    // 0 at base speed, 1 at the highest. Where both are equal the division would be by zero.
    const float speed = movement.BaseSpeed == movement.MaxSpeed
                            ? 0
                            : Clamp01((state.Speed - movement.BaseSpeed) / (movement.MaxSpeed - movement.BaseSpeed));
    const float preview = SmoothStep(_race.Race()->PreviewProgress());
    const float offset = Lerp(Tuning.PreviewHeight, Tuning.HeightOffset, preview);
    const Vec3 body = view->Owner().Position() + view->CameraShift();
    // Who fell is where it comes back, whomever it has swapped with.
    const bool isDown = state.RespawnRemaining > 0;
    const float x = isDown ? body.X : state.X;
    // In the air the road below counts, not the runner, so that an ordinary jump doesn't lift the
    // view.
    const float ground = state.Grounded && !isDown ? state.Y : _race.PlayerSim()->Track().HeightAt(x);
    const float lookAhead = state.Finished ? 0 : Lerp(Tuning.LookAheadMin, Tuning.LookAheadMax, speed);
    float distance = Lerp(Tuning.PreviewDistance, Tuning.Distance, preview);
    // Someone high up does take it along: with the ground at 2 and the body at 10, this is 7.
    const float feet = std::max(ground, body.Y - 3);
    // Rise and lower aim add up, but stop at the lowest road ahead. A rise of -1 and an aim 2
    // lower make -3; if the road drops only 1.5 below the feet, -1.5 is used. Higher ground ahead
    // doesn't set this limit above 0.
    const float lower = std::max(RiseAhead(state) - AimLower(x, feet), std::min(LowestAhead(x) - feet, 0.0f));
    const float aim = state.Finished ? 0 : lower * preview;
    const float height = offset + feet + aim;
    // Who jumps high where the way goes down is further from it than the picture is high.
    _back.Follow(std::clamp(2 * (Floor(*view, distance) - height), 0.0f, Tuning.BackMost), Tuning.FovSmooth, dt);
    distance += _back.Value;
    // Worked out again, because from further away the picture is higher and the camera may stand
    // lower.
    const float floor = Floor(*view, distance);
    // Who falls into a pit leaves the view at its edge: below there is nothing to see.
    const Focus focus = {std::max(body.Y, ground), body.X + lookAhead, std::max(height, floor), offset, floor};

    CameraFrame scripted = {Tuning.Distance, Tuning.HeightOffset, focus.X};
    const CampLesson* const camp = _race.Camp();
    if ((_race.Stage().Opening() && _race.Stage().Opening()->Frame(scripted)) ||
        (camp && camp->Glide(scripted, Tuning.PreviewDistance, Tuning.PreviewHeight)))
    {
        _x.Set(scripted.FocusX);
        _y.Set(_race.PlayerSim()->Track().HeightAt(scripted.FocusX) + scripted.Height);
        // The target goes along and counts as primed, so that Follow later goes on from this place
        // without a jump.
        _yTarget.Set(_y.Value);
        _yPrimed = true;
        const float halfView = std::tan(_camera->FieldOfView * Radians / 2) * _camera->Aspect(); // a metre away
        // Far enough for the half width asked for: 6 metres, with 0.75 seen at one metre, need a
        // distance of 8.
        distance = std::max(scripted.Distance, scripted.HalfWidth / halfView);
    }
    else
        Follow(focus, dt);

    _fov.Follow(state.Finished ? Tuning.FovMin - 6 : Lerp(Tuning.FovMin, Tuning.FovMax, speed), Tuning.FovSmooth, dt);
    // Before FeelLandings, as a race set back takes over the landing count here and would
    // otherwise be felt as a landing. Both come before the shake's step, so that a hit shows in
    // this frame.
    FeelHits(state);
    FeelLandings(state);
    _shake.Step(dt, Services::MotionSettings::ShakeScale(), Tuning.Shake);
    Place(distance);
    Moved();
}

float RaceCamera::WayAt(float x) const
{
    const Core::TrackQuery& track = _race.PlayerSim()->Track();
    // Past the end of the track the road counts as level with its end.
    const float at = std::min(x, track.Profile().Length());
    const int fallen = track.CollapsedBridgeAt(at);
    const bool isPit =
        fallen >= 0 && _race.PlayerSim()->State().X < track.Profile().Bridges()[static_cast<std::size_t>(fallen)].Start;
    return isPit ? track.Profile().HeightAt(at) : track.HeightAt(at);
}

float RaceCamera::AimLower(float x, float feet) const
{
    return Track::RaceEye::AimLower(x, feet, [this](float at) { return WayAt(at); });
}

float RaceCamera::LowestAhead(float x) const
{
    constexpr float Step = 2;
    float lowest = WayAt(x);
    for (float ahead = Step; ahead <= Track::RaceEye::AimReach; ahead += Step)
        lowest = std::min(lowest, WayAt(x + ahead));
    return lowest;
}

float RaceCamera::RiseAhead(const Core::RunnerState& state) const
{
    // On a ledge or a ferry, or hanging from one, the runner isn't carried by the road, so the
    // road's slope says nothing about where it goes.
    if (state.LedgeIndex >= 0 || state.FerryIndex >= 0 || state.HangFerry >= 0)
        return 0;
    // At 10 metres a second and a HeightSmooth of 0.3 this compares the road here with that 3
    // metres ahead; downhill it is negative.
    return WayAt(state.X + state.Speed * Tuning.HeightSmooth) - WayAt(state.X);
}

float RaceCamera::FieldOfView() const
{
    // On 4:3 this is 1.33: a field of 40 degrees becomes about 51.8, which keeps the width of the
    // picture. Wider screens stay at 1.
    const float narrow = std::max(1.0f, 16.0f / 9 / _camera->Aspect());
    return 2 * std::atan(std::tan(_fov.Value * Radians / 2) * narrow) / Radians;
}

float RaceCamera::Floor(const Runner::RunnerView& view, float distance) const
{
    float top = view.HeadTopY();
    if (const auto* effects = _race.Demo() ? view.Owner().Get<Runner::SlimeEffects>() : nullptr)
        top = std::max(top, effects->CarryTopY());
    // A punch that narrows the view raises the floor, or the head would leave the picture. One
    // that widens it doesn't count.
    const float angle = FieldOfView() + std::min(PunchNow(), 0.0f);
    const float screen = 2 * std::tan(angle * Radians / 2) * (distance + view.Owner().Position().Z);
    // Puts the head just below the inset. With the top at 3, a picture 10 high, an inset of 0.1
    // and a margin of 0.05 the camera stays above 3 - 10 * 0.35 = -0.5.
    return top - screen * (0.5f - _race.HudTopInset - Tuning.InsetMargin);
}

void RaceCamera::Follow(const Focus& focus, float dt)
{
    constexpr float Leap = 6; // metres; nobody runs so far back, or so far ahead of the view
    const Runner::RunnerView& view = *_race.Stage().PlayerView();
    const float way = focus.X - _x.Value;
    // A lesson begins again, or the coach shows what comes later in it: there at once.
    if (_race.Camp() ? std::abs(way) > Leap : _race.Demo() && way < -Leap)
    {
        _x.Set(focus.X);
        _yPrimed = false;
        _y.Set(focus.Height);
    }
    if (view.DoorPanning())
    {
        // Where the follower would be if it had always been at this speed.
        _x.Speed = std::max(0.0f, _race.PlayerSim()->State().Speed);
        // A follower at a steady speed trails by speed times smoothing time: 8 metres a second and
        // 0.25 make 2 metres.
        _x.Value = focus.X - _x.Speed * Tuning.FollowSmooth;
    }
    else
        _x.Follow(focus.X, Tuning.FollowSmooth, dt);
    FollowHeight(focus, dt);
}

void RaceCamera::FollowHeight(const Focus& focus, float dt)
{
    if (!_yPrimed)
    {
        _yTarget.Set(focus.Height);
        _yPrimed = true;
    }
    _yTarget.Follow(focus.Height, Tuning.DeadZoneRecenter, dt);
    // The target drifts slowly inside the zone and is dragged by its edge. With a zone of 0.5, a
    // height that goes from 0 to 2 brings it to 1.5 at once and the rest of the way gradually.
    _yTarget.Value = std::clamp(_yTarget.Value, focus.Height - Tuning.DeadZone, focus.Height + Tuning.DeadZone);
    _y.Follow(_yTarget.Value, Tuning.HeightSmooth, dt);

    // Whoever falls or is thrown up takes the view along.
    const float ceiling = std::max(focus.Floor, focus.BodyY + focus.Offset + Tuning.FallSlack);
    // The ceiling is never below the floor, so the two limits can't contradict each other. The
    // speed is cut as well, or the follower would push on against the limit in the next frame.
    if (_y.Value > ceiling)
    {
        _y.Value = ceiling;
        _y.Speed = std::min(_y.Speed, 0.0f);
    }
    else if (_y.Value < focus.Floor)
    {
        _y.Value = focus.Floor;
        _y.Speed = std::max(_y.Speed, 0.0f);
    }
}

void RaceCamera::FeelHits(const Core::RunnerState& state)
{
    for (const Core::RaceEvent& event : _race.Events().Since(_heard))
        if (event.What == Core::RaceEvent::Kind::SetBack)
        {
            _seenLandings = state.LandingCount;
            if (_race.Demo())
                SnapToTarget();
        }
        else if (event.What == Core::RaceEvent::Kind::Hit && event.Runner == _race.PlayerIndex())
            Impact(Track::CameraImpact::Hit);
}

void RaceCamera::FeelLandings(const Core::RunnerState& state)
{
    // Any change of the count is one landing, however many there were since the last frame.
    if (std::exchange(_seenLandings, state.LandingCount) != state.LandingCount)
    {
        float kick = std::min(Tuning.LandKickMax, Tuning.LandKickPerSpeed * std::max(0.0f, -_fallSpeed));
        if (state.LastLanding == Core::LandingQuality::Bad)
            _shake.AddTrauma(Tuning.LandBadTrauma);
        else if (state.LastLanding == Core::LandingQuality::Perfect)
            kick += Tuning.PerfectKick;
        if (_wasSlamming)
            _shake.AddTrauma(Tuning.SlamTrauma);
        if (kick > 0)
            _shake.Kick(0, -kick, Tuning.Shake);
    }
    // Kept for the next frame: on landing the runner's own fall speed is already gone, so the kick
    // above uses the last one from the air.
    _fallSpeed = state.Grounded ? 0 : state.VelY;
    _wasSlamming = !state.Grounded && state.Slamming;
}

void RaceCamera::Place(float distance)
{
    const Vec3 followed{_x.Value, _y.Value, distance};
    // Remembered as shown, for Spotlight to start from.
    _spotlightShift = SpotlightShift(followed);
    const Vec3 framed = followed + _spotlightShift;
    Owner().SetPosition({framed.X + _shake.OffsetX(), framed.Y + _shake.OffsetY(), -framed.Z});
    Owner().SetRotation(Quaternion::AngleAxis(_shake.Roll(), Vec3::Forward()));
    _camera->FieldOfView = FieldOfView() + PunchNow();
}
}
