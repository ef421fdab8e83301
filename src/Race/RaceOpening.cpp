#include "Race/RaceOpening.h"

#include <utility>

#include "Engine/Math/Vectors.h"
#include "Runner/RunnerView.h"

namespace Tornik::Race
{
namespace
{
constexpr float RowYaw = 55; // degrees towards the camera
constexpr float RowSpacing = 1.4f;
constexpr float RowBack = 4.1f;
constexpr float RowDistance = 4.6f;
constexpr float RowHeight = 1.1f;
constexpr float JogSpeed = 0.3f; // of a runner's full speed
}

RaceOpening::RaceOpening(const Core::RaceSim& race, std::vector<Runner::RunnerView*> views, std::int32_t player,
                         std::int32_t speaker, bool hasLine)
    : _race(race), _views(std::move(views)), _speaker(speaker), _hasLine(hasLine && speaker >= 0)
{
    const float rowStart = race.StateOf(player).X - RowBack;
    for (std::size_t i = 0; i < _views.size(); ++i)
        _places.push_back({race.StateOf(i).X, _views[i]->LaneZ(), rowStart + static_cast<float>(i) * RowSpacing});
    _rowCenter = rowStart + static_cast<float>(_views.size() - 1) * RowSpacing / 2;
    Tick(0);
}

void RaceOpening::Tick(float stepFraction)
{
    if (!_active)
        return;
    if (_race.Started())
    {
        for (Runner::RunnerView* const view : _views)
            view->ClearStaging();
        _active = false;
        return;
    }
    const float time = (static_cast<float>(_race.Tick()) + Clamp01(stepFraction)) / 60;
    const bool isSameTick = std::exchange(_seenTick, _race.Tick()) == _race.Tick();
    _time = isSameTick ? std::max(_time, time) : time;
    for (std::size_t i = 0; i < _views.size(); ++i)
        Stage(i);
}

void RaceOpening::Stage(std::size_t runner) const
{
    using Runner::RigClip;
    const Place& place = _places[runner];
    const float way = Clamp01((_time - TalkEnd - static_cast<float>(runner) * Stagger) / LineupSeconds);
    const float part = SmoothStep(way);
    const bool jogs = way > 0 && way < 1;
    const bool talks = Talking() && static_cast<std::int32_t>(runner) == _speaker;
    const RigClip clip = _time >= ReadyAt ? RigClip::Ready
                         : jogs           ? RigClip::Run
                         : talks          ? RigClip::Talk
                                          : RigClip::Idle;
    _views[runner]->SetStaging(Lerp(place.RowX, place.HomeX, part), place.HomeZ * part, RowYaw * (1 - part), clip,
                               clip == RigClip::Run ? JogSpeed : 0);
}

bool RaceOpening::Frame(CameraFrame& frame) const
{
    if (!_active)
        return false;
    constexpr float RunnerHalf = 1.05f;
    const float part = SmoothStep((_time - TalkEnd) / CameraSeconds);
    const float halfRow = static_cast<float>(_views.size() - 1) * RowSpacing / 2 + RunnerHalf;
    frame = {Lerp(RowDistance, frame.Distance, part), Lerp(RowHeight, frame.Height, part),
             Lerp(_rowCenter, frame.FocusX, part), Lerp(halfRow, 0, part)};
    return true;
}
}
