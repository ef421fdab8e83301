/*
 * Works out how far a landmark has to slide along x to keep item boxes in sight. It does not move
 * the landmark: the shift goes back to the caller. The search begins with its strictest demands
 * and gives up some of them from round to round; if no round finds a place, the landmark stays
 * where it is. Whatever the outcome, its old and its final bounds join a list that later landmarks
 * and houses are tested against, so landmarks have to be searched before the things that must
 * respect them. What is remembered about the seat belongs to the landmark searched last, and has
 * to be read before the next search.
 */
#include "Track/Scenery/BoxClearance.h"
#include "Base/Format.h"
#include "Core/Track/TrackProfile.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/LandmarkClearance.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/Scenery.h"

// Landmarks can't go, so they look for a place in several rounds, each content with less.
namespace Tornik::Track
{
namespace
{
constexpr float MaxShift = 45;
constexpr float Slack = 1.5f; // metres of the course that it may hide more than before
constexpr float WideSlack = 6;
// Added by SeatOk to the plinth the landmark had: one of 0.5 m may become 1.1 m.
constexpr float SeatSlack = 0.6f;
constexpr float HiddenLittle = 0.08f; // of a landmark: one is in sight while the race is counted down
constexpr float HiddenMost = 0.25f;   // where there is no better place

// Room widens the first thing on both sides, so a gap of less than a metre already counts. With a
// from 0 to 10 and b from 10.5 to 20 the result is 11 - 10.5 = 0.5; once b starts at 11 it is 0.
float OverlapX(const Bounds& a, const Bounds& b)
{
    constexpr float Room = 1;
    return std::max(0.0f, std::min(a.Max.X + Room, b.Max.X) - std::max(a.Min.X - Room, b.Min.X));
}
}

bool BoxClearance::MarksOk(const Bounds& from, const Bounds& to) const
{
    // Staying put passes at once. Otherwise the overlap with where each earlier landmark now
    // stands may not exceed the overlap both had before either moved.
    constexpr float Same = 0.01f;
    return std::abs(to.Center().X - from.Center().X) < Same ||
           std::ranges::all_of(_marks, [&](const Place& mark)
                               { return OverlapX(to, mark.Final) <= OverlapX(from, mark.Home) + Same; });
}

float BoxClearance::KeepMark(const Bounds& from, float shift)
{
    // Each way through LandmarkBoxShift ends here once, even with a shift of 0. Without the entry,
    // later things would not know that this landmark is there.
    _marks.push_back({from, BoxWindow::Moved(from, shift)});
    return shift;
}

float BoxClearance::LandmarkShiftY(float from, float to) const
{
    // Keeps the height above the course that it had, but never rises over the wide ground at the
    // new place. From ground 3 with the course at 1 to ground 6 with the course at 2: min(6, 2 +
    // 2) = 4.
    return std::min(_s.WideHeight(to), _s.CourseHeight(to) + _s.WideHeight(from) - _s.CourseHeight(from));
}

// How one of them looks for its place. Each answer is by how much it would have to move; NaN when there is none.
class BoxClearance::MarkSearch
{
public:
    // Members are set in the order in which the class declares them. HiddenAt reads _track, so
    // _hidden has to stay declared after it. The course must exist, which BoxClearOn has checked
    // by then, and mark and from are held by reference, so they have to outlive the search.
    MarkSearch(BoxClearance& boxes, const Mark& mark, const Bounds& from)
        : IsSeated(!mark.IsWet && boxes._s.Look.Marks->SeatLandmarks && IsBuilding(mark.Of)), _boxes(boxes),
          _mark(mark), _from(from), _track(*boxes._s.Track), _hidden(HiddenAt(from))
    {
    }

    const bool IsSeated; // its ground has to be as level as it was

    // It hides no box, shows between them, and is in sight at the start if that can be.
    [[nodiscard]] float Best() const
    {
        constexpr BoxWindow::Question Strict{.MaxDepth = BoxSight::NearDepth, .Station = false, .Landmark = true};
        // The first round with an answer wins. If the landmark now hides 4 m of the course, the
        // rounds allow 5.5, 5.5 and 10 m, and the second and third also let a quarter of it be
        // hidden at the start.
        for (const auto& [slack, atStart] :
             {std::pair{Slack, HiddenLittle}, {Slack, HiddenMost}, {WideSlack, HiddenMost}})
            if (const float shift = Find(Accepts(slack, false, atStart), Strict); !std::isnan(shift))
                return shift;
        return std::numeric_limits<float>::quiet_NaN();
    }
    [[nodiscard]] float BesideBoxes() const { return Find(Accepts(WideSlack), Plain); }
    [[nodiscard]] float OnItsFront() const { return Find(Accepts(WideSlack, true), Plain); } // only that is level
    [[nodiscard]] float BetweenBoxes() const                                                 // though it hides some
    {
        // Here HeroClear is an extra condition on top of the usual ones, so the place still has to
        // suit the ground, the neighbours and the other landmarks.
        return Find([this, fits = Accepts(WideSlack)](const Bounds& to)
                    { return BoxWindow::HeroClear(&_track, to) && fits(to); },
                    {.MaxDepth = 0, .Station = false});
    }

    [[nodiscard]] std::string WhyNone() const
    {
        // Asks again without any condition of our own. NaN then means that the boxes alone leave
        // no room; otherwise WhyNot tells which condition refuses the place that was found.
        const float shift = Find({}, Plain);
        return std::isnan(shift)
                   ? " (pencere tek basina da yer yok)"
                   : Format(" (pencere {0:+0.0;-0.0} m isterdi; {1})", shift, WhyNot(BoxWindow::Moved(_from, shift)));
    }

private:
    static constexpr BoxWindow::Question Plain{.MaxDepth = BoxSight::BuildingDepth, .Station = false};

    [[nodiscard]] float HiddenAt(const Bounds& at) const
    {
        // Only the near edge in z counts, not the depth of the landmark.
        return LandmarkClearance::Occlusion(&_track, at.Min.X, at.Max.X, at.Min.Z);
    }
    [[nodiscard]] float Find(const BoxWindow::Accepts& ok, const BoxWindow::Question& question) const
    {
        return BoxWindow::ClearShift(&_track, _from, MaxShift, ok, question);
    }
    [[nodiscard]] BoxWindow::Accepts Accepts(float slack, bool faceOnly = false, float atStart = HiddenMost) const
    {
        return [this, slack, faceOnly, atStart](const Bounds& to)
        {
            // A move forward is fine even for a landmark that already began before the end of the
            // previous one. With PrevEnd 100 and a start at 95, a new start at 97 passes and one
            // at 93 does not. The hidden length is compared with that of the old place, so a
            // landmark that always hid a part of the course is not refused for that.
            return LandmarkClearance::HiddenAtStart(to) <= atStart &&
                   (to.Min.X >= _mark.PrevEnd - 0.01f || to.Min.X >= _from.Min.X) && HiddenAt(to) <= _hidden + slack &&
                   _boxes.CrowdOk(_mark.Of, to) &&
                   (!(IsSeated || faceOnly) || _boxes.SeatOk(_from, to, false, faceOnly, SeatSlack)) &&
                   _boxes.MarksOk(_from, to);
        };
    }
    [[nodiscard]] std::string WhyNot(const Bounds& to) const
    {
        // The opposite of the order test in Accepts; the two have to change together. The tests
        // run one after another and the first that fails gives the reason.
        if (to.Min.X < _mark.PrevEnd - 0.01f && to.Min.X < _from.Min.X)
            return "rota sirasi";
        if (IsSeated && !_boxes.SeatOk(_from, to, false, false, SeatSlack))
        {
            const Span before = _boxes.SeatSpan(_from, false), after = _boxes.SeatSpan(to, false);
            return Format("kaide/tepe kotu buyurdu: kaide {0:0.00}->{1:0.00}, kot {2:0.00}->{3:0.00}", before.Size(),
                          after.Size(), before.High - _boxes._s.CourseHeight(_from.Center().X),
                          after.High - _boxes._s.CourseHeight(to.Center().X));
        }
        if (!_boxes.MarksOk(_from, to))
            return "baska simgenin onune biner";
        if (const float hidden = HiddenAt(to); hidden > _hidden + Slack)
            return Format("onunde engel {0:0.00} -> {1:0.00}", _hidden, hidden);
        return "sik yapi";
    }

    BoxClearance& _boxes;
    const Mark& _mark;
    const Bounds& _from;
    const Core::TrackProfile& _track;
    const float _hidden; // of the course, where it stands
};

float BoxClearance::LandmarkBoxShift(const Mark& mark)
{
    // Left over from the landmark before, these would make LandmarkFaceSeat and NoteSeatDrop speak
    // of the wrong one.
    _landmarkFaceSeat = false;
    _lastShiftedMark = nullptr;
    const Bounds from = Scenery::WorldBounds(mark.Of);
    if (!BoxClearOn())
        return KeepMark(from, 0);
    const MarkSearch search(*this, mark, from);
    const std::string& name = mark.Of.Name;
    if (const float best = search.Best(); !std::isnan(best))
    {
        // Zero is an answer too: it may stay and needs no note. Only NaN means that nothing was
        // found.
        if (best != 0)
            _clearNotes.push_back(Format("simge {0} {1:+0.0;-0.0} m", name, best));
        return Shifted(mark, from, best, search.IsSeated);
    }
    float shift = search.BesideBoxes();
    std::string detail;
    if (std::isnan(shift) && search.IsSeated)
        if (const float face = search.OnItsFront(); !std::isnan(face))
        {
            // A far one does not get the place where only its front is level. The find goes into
            // the note, with the plinth its whole footprint would need, and the search goes on.
            if (!mark.IsFar)
            {
                _landmarkFaceSeat = true;
                _clearNotes.push_back(Format("simge {0} {1:+0.0;-0.0} m (on yuz oturur)", name, face));
                return Shifted(mark, from, face, true);
            }
            detail = Format(" (orta sira; on yuz {0:+0.0;-0.0} m'de tam taban kaide {1:0.00}->{2:0.00})", face,
                            SeatSpan(from, false).Size(), SeatSpan(BoxWindow::Moved(from, face), false).Size());
        }
    if (std::isnan(shift))
    {
        if (detail.empty())
            detail = search.WhyNone();
        // Tried only if a box is in the way in that view now; otherwise a move would gain nothing
        // there.
        if (_s.Look.Decor->BoxClearHeroFallback && !BoxWindow::HeroClear(_s.Track.get(), from))
            if (shift = search.BetweenBoxes(); !std::isnan(shift))
                detail += " (kutu penceresi yok; kahraman karesi icin)";
    }
    NoteMark(name, from, shift, detail);
    return std::isnan(shift) ? KeepMark(from, 0) : Shifted(mark, from, shift, search.IsSeated);
}

void BoxClearance::NoteMark(const std::string& name, const Bounds& from, float shift, const std::string& detail)
{
    // NaN must not get into the bounds, so a landmark that stays is judged with a shift of 0.
    const bool isKept = std::isnan(shift);
    const std::string sight = BoxWindow::HeroClear(_s.Track.get(), BoxWindow::Moved(from, isKept ? 0 : shift))
                                  ? " (kahraman karesi temiz)"
                                  : " (kahraman karesinde kutu)";
    _kept += isKept ? 1 : 0;
    _clearNotes.push_back(isKept ? Format("simge {0}: {1:0} m icinde ayrilamadi{2}", name, MaxShift, detail) +
                                       (_s.Look.Decor->BoxClearHeroFallback ? sight : "")
                                 : Format("simge {0} {1:+0.0;-0.0} m{2}", name, shift, detail) + sight);
}

float BoxClearance::Shifted(const Mark& mark, const Bounds& from, float shift, bool isSeated)
{
    if (shift != 0)
    {
        ++_shifted;
        _lastShiftedMark = &mark.Of;
        const std::string& name = mark.Of.Name;
        const float x0 = from.Center().X, x1 = x0 + shift;
        // A seated one is noted with its plinth, a natural one with the height of its ground over
        // the course, since it has no plinth to compare.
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
    // The address is only compared, never followed. It is null when the last landmark did not
    // move, so nothing is noted then.
    if (BoxClearOn() && &object == _lastShiftedMark)
        _seatNotes.push_back(
            Format("simge {0} gercek kaide {1:0.00}{2}", object.Name, drop, _landmarkFaceSeat ? " (on yuz)" : ""));
}
}
