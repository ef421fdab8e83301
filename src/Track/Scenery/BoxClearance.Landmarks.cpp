#include "Track/Scenery/BoxClearance.h"
#include "Base/Format.h"
#include "Core/Track/TrackProfile.h"
#include "Track/Scenery/LandmarkClearance.h"
#include "Track/Scenery/Scenery.h"

// Landmarks can't go, so they look for a place in several rounds, each content with less.
namespace Tornik::Track
{
namespace
{
constexpr float MaxShift = 45;
constexpr float Slack = 1.5f; // metres of the course that it may hide more than before
constexpr float WideSlack = 6;
constexpr float SeatSlack = 0.6f;
constexpr float HiddenLittle = 0.08f; // of a landmark: one is in sight while the race is counted down
constexpr float HiddenMost = 0.25f;   // where there is no better place

float OverlapX(const Bounds& a, const Bounds& b)
{
    constexpr float Room = 1;
    return std::max(0.0f, std::min(a.Max.X + Room, b.Max.X) - std::max(a.Min.X - Room, b.Min.X));
}
}

bool BoxClearance::MarksOk(const Bounds& from, const Bounds& to) const
{
    constexpr float Same = 0.01f;
    return std::abs(to.Center().X - from.Center().X) < Same ||
           std::ranges::all_of(_marks, [&](const Place& mark)
                               { return OverlapX(to, mark.Final) <= OverlapX(from, mark.Home) + Same; });
}

float BoxClearance::KeepMark(const Bounds& from, float shift)
{
    _marks.push_back({from, BoxWindow::Moved(from, shift)});
    return shift;
}

float BoxClearance::LandmarkShiftY(float from, float to) const
{
    return std::min(_s.WideHeight(to), _s.CourseHeight(to) + _s.WideHeight(from) - _s.CourseHeight(from));
}

float BoxClearance::LandmarkBoxShift(const Mark& mark)
{
    _landmarkFaceSeat = false;
    _lastShiftedMark = nullptr;
    const Bounds from = Scenery::WorldBounds(mark.Of);
    if (!BoxClearOn())
        return KeepMark(from, 0);
    const Core::TrackProfile* const track = _s.Track.get();
    const std::string& name = mark.Of.Name;
    const float hidden = LandmarkClearance::Occlusion(track, from.Min.X, from.Max.X, from.Min.Z);
    const bool isSeated = !mark.IsWet && _s.Look.SeatLandmarks && IsBuilding(mark.Of);
    const auto accepts = [&](float slack, bool faceOnly, float atStart = HiddenMost)
    {
        return [&, slack, faceOnly, atStart](const Bounds& to)
        {
            return LandmarkClearance::HiddenAtStart(to) <= atStart &&
                   (to.Min.X >= mark.PrevEnd - 0.01f || to.Min.X >= from.Min.X) &&
                   LandmarkClearance::Occlusion(track, to.Min.X, to.Max.X, to.Min.Z) <= hidden + slack &&
                   CrowdOk(mark.Of, to) && (!(isSeated || faceOnly) || SeatOk(from, to, false, faceOnly, SeatSlack)) &&
                   MarksOk(from, to);
        };
    };
    const auto search = [&](const BoxWindow::Accepts& ok, const BoxWindow::Question& question)
    { return BoxWindow::ClearShift(track, from, MaxShift, ok, question); };

    const BoxWindow::Question strict{.MaxDepth = BoxSight::NearDepth, .Station = false, .Landmark = true};
    const BoxWindow::Question plain{.MaxDepth = BoxSight::BuildingDepth, .Station = false};
    for (const auto& [slack, atStart] : {std::pair{Slack, HiddenLittle}, {Slack, HiddenMost}, {WideSlack, HiddenMost}})
        if (const float shift = search(accepts(slack, false, atStart), strict); !std::isnan(shift))
        {
            if (shift != 0)
                _clearNotes.push_back(Format("simge {0} {1:+0.0;-0.0} m", name, shift));
            return Shifted(mark, from, shift, isSeated);
        }
    float shift = search(accepts(WideSlack, false), plain);
    std::string detail;
    if (std::isnan(shift) && isSeated)
    {
        const float face = search(accepts(WideSlack, true), plain);
        if (!std::isnan(face) && !mark.IsFar)
        {
            _landmarkFaceSeat = true;
            _clearNotes.push_back(Format("simge {0} {1:+0.0;-0.0} m (on yuz oturur)", name, face));
            return Shifted(mark, from, face, true);
        }
        if (!std::isnan(face))
            detail = Format(" (orta sira; on yuz {0:+0.0;-0.0} m'de tam taban kaide {1:0.00}->{2:0.00})", face,
                            SeatSpan(from, false).Size(), SeatSpan(BoxWindow::Moved(from, face), false).Size());
    }
    if (std::isnan(shift))
    {
        if (detail.empty())
        {
            const float window = search({}, plain);
            detail = std::isnan(window) ? " (pencere tek basina da yer yok)"
                                        : Format(" (pencere {0:+0.0;-0.0} m isterdi; {1})", window,
                                                 WhyNot(from, BoxWindow::Moved(from, window), mark, isSeated, hidden));
        }
        if (_s.Look.BoxClearHeroFallback && !BoxWindow::HeroClear(track, from))
        {
            const auto fits = accepts(WideSlack, false);
            shift = search([&](const Bounds& to) { return BoxWindow::HeroClear(track, to) && fits(to); },
                           {.MaxDepth = 0, .Station = false});
            if (!std::isnan(shift))
                detail += " (kutu penceresi yok; kahraman karesi icin)";
        }
    }
    const auto hero = [&](float at)
    {
        return BoxWindow::HeroClear(track, BoxWindow::Moved(from, at)) ? " (kahraman karesi temiz)"
                                                                       : " (kahraman karesinde kutu)";
    };
    if (std::isnan(shift))
    {
        ++_kept;
        _clearNotes.push_back(Format("simge {0}: {1:0} m icinde ayrilamadi{2}", name, MaxShift, detail) +
                              (_s.Look.BoxClearHeroFallback ? hero(0) : ""));
        return KeepMark(from, 0);
    }
    _clearNotes.push_back(Format("simge {0} {1:+0.0;-0.0} m{2}", name, shift, detail) + hero(shift));
    return Shifted(mark, from, shift, isSeated);
}

std::string BoxClearance::WhyNot(const Bounds& from, const Bounds& to, const Mark& mark, bool isSeated,
                                 float occlusion) const
{
    if (to.Min.X < mark.PrevEnd - 0.01f && to.Min.X < from.Min.X)
        return "rota sirasi";
    if (isSeated && !SeatOk(from, to, false, false, SeatSlack))
    {
        const Span before = SeatSpan(from, false), after = SeatSpan(to, false);
        return Format("kaide/tepe kotu buyurdu: kaide {0:0.00}->{1:0.00}, kot {2:0.00}->{3:0.00}", before.Size(),
                      after.Size(), before.High - _s.CourseHeight(from.Center().X),
                      after.High - _s.CourseHeight(to.Center().X));
    }
    if (!MarksOk(from, to))
        return "baska simgenin onune biner";
    const float hidden = LandmarkClearance::Occlusion(_s.Track.get(), to.Min.X, to.Max.X, to.Min.Z);
    if (hidden > occlusion + Slack)
        return Format("onunde engel {0:0.00} -> {1:0.00}", occlusion, hidden);
    return "sik yapi";
}

float BoxClearance::Shifted(const Mark& mark, const Bounds& from, float shift, bool isSeated)
{
    if (shift != 0)
    {
        ++_shifted;
        _lastShiftedMark = &mark.Of;
        const std::string& name = mark.Of.Name;
        const float x0 = from.Center().X, x1 = x0 + shift;
        if (isSeated)
            NoteSeat("simge " + name, from, shift, false, _landmarkFaceSeat);
        else
            _seatNotes.push_back(Format(
                "simge {0} taban kotu {1:0.00}->{2:0.00} (dogal kutle, kaide yok; yeni yerin genis zemini {3:0.00})",
                name, _s.WideHeight(x0) - _s.CourseHeight(x0), LandmarkShiftY(x0, x1) - _s.CourseHeight(x1),
                _s.WideHeight(x1) - _s.CourseHeight(x1)));
    }
    return KeepMark(from, shift);
}

void BoxClearance::NoteSeatDrop(const Object& object, float drop)
{
    if (BoxClearOn() && &object == _lastShiftedMark)
        _seatNotes.push_back(
            Format("simge {0} gercek kaide {1:0.00}{2}", object.Name, drop, _landmarkFaceSeat ? " (on yuz)" : ""));
}
}
