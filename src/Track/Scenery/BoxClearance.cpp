/*
 * Keeps item boxes in sight by sliding things along x, and by removing those that find no place
 * and may go. Single things are tested as they are placed; later a whole tree is gone through once
 * everything stands. What had its turn in the first step is remembered, so the second does not
 * shift it again and only clears away what was hidden. A new place has to pass tests for ground,
 * neighbours and landmarks, the last against the list that the landmark search fills. Without a
 * course that has item boxes things stay as they are. Counts and notes gather along the way for
 * one report at the end.
 */
#include "Track/Scenery/BoxClearance.h"

#include "Base/Format.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/Loading.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/LandmarkClearance.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/Scenery.h"

namespace Tornik::Track
{
namespace
{
constexpr float MaxBuildingShift = 25;
constexpr float CrowdGap = 25;   // between tall houses that would stand side by side
constexpr float CrowdDepth = 23; // from there on back nobody counts them
constexpr float CrowdHeight = 4;
constexpr float SeatSlack = 0.3f;
constexpr float SeatFloor = 0.25f; // a step of the ground that any house may have below it
constexpr float TooWide = 40;      // land rather than a thing on it
constexpr float TallestPlinth = 1.5f;

// Both halves have to hold: a low shed in front or a tower far back does not crowd anyone.
bool IsNearAndTall(const Bounds& b)
{
    return b.Center().Z < CrowdDepth && b.Size().Y > CrowdHeight;
}

float Overlap(float a0, float a1, float b0, float b1)
{
    return std::max(0.0f, std::min(a1, b1) - std::max(a0, b0));
}

// A positive by makes near misses count, a negative one forgives some overlap. With by at -1, a
// from 0 to 10 and b from 9.5 on do not touch, as 10 is not beyond 10.5; with b from 8.5 on they
// do.
bool FootprintsTouch(const Bounds& a, const Bounds& b, float by)
{
    return a.Min.X < b.Max.X + by && a.Max.X > b.Min.X - by && a.Min.Z < b.Max.Z + by && a.Max.Z > b.Min.Z - by;
}
}

bool BoxClearance::BoxClearOn() const
{
    // Code that follows _s.Track relies on this having been asked first; it is what rules out a
    // null course.
    return _s.Look.Decor->ClearBoxWindows && _s.Track && !_s.Track->ItemBoxes().empty();
}

// ---- Everything below a root

void BoxClearance::ClearBoxWindowsIn(Object& root)
{
    if (!BoxClearOn())
        return;
    std::vector<Bounds> removed;
    ClearChildren(root, removed, 0);
    if (removed.empty())
        return;
    // A blob on the ground would be left lying without the thing it belonged to. Only direct
    // children of the root are looked at, as points, and half a metre beside a removed footprint
    // is near enough.
    for (int i = 0; i < root.ChildCount(); ++i)
    {
        Object& blob = root.Child(i);
        const Vec3 at = blob.Position();
        if (!blob.IsDestroyed() && blob.Name.starts_with("GroundBlob") &&
            std::ranges::any_of(removed,
                                [at](const Bounds& b) {
                                    return FootprintsTouch({at, at}, b, 0.5f);
                                }))
            blob.Destroy();
    }
}

void BoxClearance::ClearChildren(Object& parent, std::vector<Bounds>& removed, int depth)
{
    constexpr float Group = 8; // wider ones are judged one by one
    // Going from the last to the first keeps the indices still to come valid when a child goes.
    for (int i = parent.ChildCount() - 1; i >= 0; --i)
    {
        Loading::Pause();
        Object& child = parent.Child(i);
        if (child.IsDestroyed())
            continue;
        // ShiftClearOfBoxes hid this one and has counted it already, so _removed stays as it is. A
        // small box around its position stands for its bounds, so that its blob is found as well.
        if (!child.IsActive() && _seated.contains(&child))
        {
            removed.push_back(BoxSight::Around(child.Position(), {2, 2, 2}));
            child.Destroy();
            continue;
        }
        if (BoxWindow::Exempt(child.Name) || IsLandmarkObject(child))
            continue;
        // Only children of the root are opened up, so this goes one level down at most; a group
        // inside a group is judged as a whole. One with its own renderer counts as a single thing,
        // and so does one with particles under IzlandaR2Views, where the plume has to stay with
        // its source.
        const bool isGroup = depth == 0 && child.ChildCount() > 1 && !child.Get<Renderer>() &&
                             Scenery::WorldBounds(child).Size().X > Group &&
                             !(_s.Look.IzlandaR2Views && child.GetBelow<ParticleSystem>());
        if (isGroup)
            ClearChildren(child, removed, depth + 1);
        else
            ClearObject(child, removed);
    }
}

void BoxClearance::ClearObject(Object& object, std::vector<Bounds>& removed)
{
    const Renderer* const body = object.GetBelow<Renderer>();
    if (!body || IsLow(KindOf(object)) || BoxWindow::Exempt(body->Owner().Name))
        return;
    // These bounds, plume included, serve for the whole decision: the width limit, the box test
    // and the search for a new place.
    const Bounds from = SteamAwareBounds(object);
    if (from.Size().X > TooWide)
        return;
    const auto remove = [&]
    {
        removed.push_back(from);
        object.Destroy();
        ++_removed;
    };
    const bool isLoose = IsLooseDecor(object);
    const float z = from.Center().Z;
    // Goes whether or not it hides a box. Both ends are tested, so reaching behind the deck with
    // one of them is enough.
    if (isLoose && (_s.AlpsBehindDeck(from.Min.X, z) || _s.AlpsBehindDeck(from.Max.X, z)))
        return remove();
    const BoxWindow::Question question{.MaxDepth = isLoose ? BoxSight::NearDepth : BoxSight::BuildingDepth};
    // Below zero means that no box is hidden. What had its turn when it was placed is not shifted
    // a second time.
    if (BoxWindow::Blocking(_s.Track.get(), from, question) < 0 || _seated.contains(&object))
        return;
    // What is moved is set on the ground. Before the course that falls, and a bridge lies elsewhere: it would stand in
    // the air.
    if (isLoose || from.Max.Z < -Scenery::ApronNear || _s.InGalata(from.Center().X))
        return remove();
    const bool isBuilding = IsBuilding(object);
    // Each condition guards something else: solid ground, a plinth that hardly grows, distance to
    // other buildings, and the view of the landmarks. Only buildings are tested for crowding.
    const float shift =
        BoxWindow::ClearShift(_s.Track.get(), from, MaxBuildingShift,
                              [&](const Bounds& to)
                              {
                                  return !_s.InGalata(to.Center().X) && SeatOk(from, to, false, false, SeatSlack) &&
                                         (!isBuilding || CrowdOk(object, to)) && LandmarkViewOk(from, to);
                              },
                              {});
    if (!std::isnan(shift))
    {
        NoteSeat(object.Name, from, shift, false);
        Scenery::Move(object, {shift, 0, 0});
        ++_shifted;
        // Move changes x only, so the height still fits the old ground and has to be set anew.
        if (isBuilding && _s.Look.Marks->SeatLandmarks)
            _s.Seat(object);
        else
            _s.SinkToLowest(object);
    }
    else if (isBuilding)
    {
        // A building without a place stays, though it hides a box, and is named in the report.
        // Anything else is removed.
        ++_kept;
        _clearNotes.push_back(Format("{0} @ {1:0}: cikamadi (setsiz)", object.Name, from.Center().X));
    }
    else
        remove();
}

// ---- One thing

bool BoxClearance::ShiftClearOfBoxes(Object& object, bool street)
{
    // True here means that the caller may go on, not that the boxes are clear. Landmarks have
    // their own search, and loose things are left to ClearObject, which is why neither is
    // remembered as seated.
    if (!BoxClearOn() || IsLandmarkObject(object) || IsLooseDecor(object))
        return true;
    _seated.insert(&object);
    const Bounds from = Scenery::WorldBounds(object);
    if (from.Size().X > TooWide)
        return true;
    // Houses of a row stand wall to wall, so the distance CrowdOk asks for would refuse them. They
    // are only tested for running into each other.
    const bool isInRow = street && IsStreetKit(object);
    const float shift = BoxWindow::ClearShift(_s.Track.get(), from, MaxBuildingShift,
                                              [&](const Bounds& to)
                                              {
                                                  return SeatSpan(to, street).Size() <= TallestPlinth &&
                                                         SeatOk(from, to, street, false, SeatSlack) &&
                                                         (isInRow ? !StreetOverlap(object, to) : CrowdOk(object, to)) &&
                                                         LandmarkViewOk(from, to);
                                              },
                                              {});
    if (std::isnan(shift))
    {
        ++_removed;
        _clearNotes.push_back(
            Format("{0} @ {1:0}: {2:0} m icinde yer yok, konmadi", object.Name, from.Center().X, MaxBuildingShift));
        // Hidden rather than destroyed, so the caller's reference still holds after false.
        // ClearChildren destroys it later, if it lies in the tree that is cleared.
        object.SetActive(false);
        return false;
    }
    if (shift != 0)
    {
        NoteSeat(object.Name, from, shift, street);
        // Unlike ClearObject, this does not set the thing on its new ground; the height stays as
        // it was.
        Scenery::Move(object, {shift, 0, 0});
        ++_shifted;
    }
    return true;
}

bool BoxClearance::ShiftAfloat(Object& ferry)
{
    const Bounds from = Scenery::WorldBounds(ferry);
    // On water there is no ground, neighbour or landmark to ask about, so the search runs without
    // conditions. With the clearing off the shift is 0 and the ferry stays.
    const float x = from.Center().X,
                by = BoxClearOn() ? BoxWindow::ClearShift(_s.Track.get(), from, MaxBuildingShift, {}, {}) : 0;
    if (std::isnan(by))
    {
        ++_removed;
        _clearNotes.push_back(
            Format("{0} @ {1:0}: suda {2:0} m icinde yer yok, konmadi", ferry.Name, x, MaxBuildingShift));
        // Destroyed at once, so the caller must not touch the ferry after false.
        ferry.Destroy();
        return false;
    }
    if (by != 0)
    {
        ++_shifted;
        _clearNotes.push_back(Format("{0} @ {1:0}: suda {2:+0.0;-0.0} m", ferry.Name, x, by));
        Scenery::Move(ferry, {by, 0, 0});
    }
    return true;
}

float BoxClearance::StreetClearX(float x, float width, float faceZ, float height, float depth) const
{
    constexpr float Search = 40;
    if (!BoxClearOn())
        return x;
    // Tries half-metre steps, from 10 for example 10, 10.5 and so on to 49.5. The ground is taken
    // at the middle of the front for each try. If all fail, the x that came in goes back, so the
    // caller can't tell that from a first try that fitted.
    for (float at = x; at < x + Search; at += 0.5f)
    {
        const float ground = _s.GroundHeight(at + width / 2, faceZ);
        const Bounds front{{at, ground, faceZ}, {at + width, ground + height, faceZ + depth}};
        if (BoxWindow::Blocking(_s.Track.get(), front, {}) < 0)
            return at;
    }
    return x;
}

// ---- What a new place has to offer

BoxClearance::Span BoxClearance::SeatSpan(const Bounds& b, bool faceLine) const
{
    // High and low ground under the footprint; their difference is the plinth a level house needs.
    // Ground from 1.2 to 2.0 makes 0.8 m.
    const Extent ground = _s.GroundUnder(b, faceLine);
    return {ground.To, ground.From};
}

// The house needs no taller plinth there, and stands no higher over the course.
bool BoxClearance::SeatOk(const Bounds& from, const Bounds& to, bool faceLine, bool toFace, float slack) const
{
    const Span before = SeatSpan(from, faceLine), after = SeatSpan(to, faceLine || toFace);
    // With a slack of 0.3, a plinth of 0.1 m may grow to 0.25 + 0.3 = 0.55 m and one of 1 m to 1.3
    // m. Heights count from the course at each place, so a course that climbs along with the
    // ground does no harm.
    return after.Size() <= std::max(before.Size(), SeatFloor) + slack &&
           after.High - _s.CourseHeight(to.Center().X) <= before.High - _s.CourseHeight(from.Center().X) + slack;
}

const std::vector<BoxClearance::Neighbour>& BoxClearance::Neighbours()
{
    Object& root = _s.Static;
    // Within a frame only children added since the last call are looked at. A new frame, or fewer
    // children than were counted, starts the list over, since the indices may no longer fit.
    if (_knownInFrame != Clock::Frame().Number || root.ChildCount() < _known)
    {
        _neighbours.clear();
        _known = 0;
        _knownInFrame = Clock::Frame().Number;
    }
    for (; _known < root.ChildCount(); ++_known)
    {
        Object& object = root.Child(_known);
        if (object.IsDestroyed() || !IsBuilding(object) || !object.GetBelow<Renderer>() || IsLooseDecor(object))
            continue;
        const Bounds box = Scenery::WorldBounds(object);
        if (box.Size().X <= TooWide)
            _neighbours.push_back({&object, object.Stamp(), box, IsStreetKit(object)});
    }
    // A building may have moved since it was listed. Its stamp tells, and only then are the bounds
    // measured again.
    for (Neighbour& neighbour : _neighbours)
        if (neighbour.Of && neighbour.Of->Stamp() != neighbour.Stamp)
        {
            neighbour.Stamp = neighbour.Of->Stamp();
            neighbour.Box = Scenery::WorldBounds(*neighbour.Of);
        }
    return _neighbours;
}

bool BoxClearance::CrowdOk(const Object& self, const Bounds& to)
{
    return std::ranges::none_of(Neighbours(),
                                [&](const Neighbour& other)
                                {
                                    // The thing itself is in the list at its old place and would
                                    // block short moves. Those that are gone or hidden take no
                                    // room.
                                    if (other.Of == &self || !other.Of || !other.Of->IsActive())
                                        return false;
                                    // Two tall houses near the front with centres 24 m apart crowd
                                    // each other; at 26 m only the half metre between footprints
                                    // matters.
                                    const bool crowds = IsNearAndTall(to) && IsNearAndTall(other.Box) &&
                                                        !other.IsStreetKit &&
                                                        std::abs(other.Box.Center().X - to.Center().X) < CrowdGap;
                                    return crowds || FootprintsTouch(to, other.Box, 0.5f);
                                });
}

bool BoxClearance::StreetOverlap(const Object& self, const Bounds& to)
{
    constexpr float Allowed = 1;
    // With StreetNoOverlap off nothing counts as overlap. Otherwise houses of a row may run into
    // each other by up to a metre.
    return _s.Look.City->StreetNoOverlap && std::ranges::any_of(Neighbours(),
                                                                [&](const Neighbour& other)
                                                                {
                                                                    return other.IsStreetKit && other.Of != &self &&
                                                                           other.Of && other.Of->IsActive() &&
                                                                           FootprintsTouch(to, other.Box, -Allowed);
                                                                });
}

// A thing that moves may not cover more of a landmark behind it than it did.
bool BoxClearance::LandmarkViewOk(const Bounds& from, const Bounds& to)
{
    const auto covered = [this](const Bounds& by, const Bounds& mark)
    {
        // The camera stands where it would be for the covering thing, so the old and the new place
        // are each seen from their own point of the course.
        const Vec3 camera = BoxSight::CameraOf(*_s.Track, by.Center().X);
        const BoxSight::Picture a = BoxSight::See(camera, by), b = BoxSight::See(camera, mark);
        return 100 * Overlap(a.Low.X, a.High.X, b.Low.X, b.High.X) * Overlap(a.Low.Y, a.High.Y, b.Low.Y, b.High.Y);
    };
    // The deeper of both places decides which landmarks lie behind. Half a unit more is let
    // through: an overlap of 0.1 by 0.2 gives 2, and the new place may give up to 2.5.
    const float z = std::max(from.Center().Z, to.Center().Z);
    return std::ranges::all_of(
        _marks, [&](const Place& mark)
        { return mark.Final.Center().Z <= z || covered(from, mark.Final) + 0.5f >= covered(to, mark.Final); });
}

// ---- Names

bool BoxClearance::IsLandmarkObject(const Object& object) const
{
    // The start of the name is enough, so something added after the template's name does no harm.
    // Empty entries of the list are skipped.
    return std::ranges::any_of(_s.Look.Landmarks, [&object](const TemplatePtr& landmark)
                               { return landmark && object.Name.starts_with(landmark->Name); });
}

bool BoxClearance::IsLooseDecor(const Object& object) const
{
    return IsLoose(KindOf(object)) || NameHasAny(object.Name, _s.Look.Decor->BoxLooseDecor);
}

bool BoxClearance::IsStreetKit(const Object& object) const
{
    return IsAlso(object, "row") || NameHasAny(object.Name, _s.Look.Decor->BoxStreetKits);
}

// A plume is as large as it gets, not as it is now.
Bounds BoxClearance::SteamAwareBounds(Object& object) const
{
    Bounds bounds = Scenery::WorldBounds(object);
    // From a source at x 100 the plume takes 97.5 to 107.5 and rises 12 m, further to one side
    // than to the other. Only a system whose owner is named exactly Steam counts.
    if (_s.Look.IzlandaR2Views)
        for (const ParticleSystem* steam : object.GetAllBelow<ParticleSystem>())
            if (steam->Owner().Name == "Steam")
            {
                const Vec3 at = steam->Owner().Position();
                bounds.Include(at + Vec3{-2.5f, 0, -2});
                bounds.Include(at + Vec3{7.5f, 12, 2});
            }
    return bounds;
}

// ---- Notes

void BoxClearance::NoteSeat(const std::string& name, const Bounds& from, float shift, bool faceLine, bool toFace)
{
    const Bounds to = BoxWindow::Moved(from, shift);
    // With toFace only the new place is measured along the front, so the two plinths in the note
    // are not of the same kind; the ending says so.
    const Span before = SeatSpan(from, faceLine), after = SeatSpan(to, faceLine || toFace);
    const float x0 = from.Center().X, x1 = to.Center().X;
    _seatNotes.push_back(Format("{0} {1:0.0}->{2:0.0} kaide {3:0.00}->{4:0.00} kot {5:0.00}->{6:0.00}", name, x0, x1,
                                before.Size(), after.Size(), before.High - _s.CourseHeight(x0),
                                after.High - _s.CourseHeight(x1)) +
                         (toFace ? " (on yuz)" : ""));
}

BoxClearance::Report BoxClearance::ReportBoxClear()
{
    if (!BoxClearOn())
        return {};
    const auto join = [](const std::vector<std::string>& notes, const char* between)
    {
        std::string all;
        for (const std::string& note : notes)
            all += (all.empty() ? "" : between) + note;
        return all;
    };
    // The counts cover everything since this object was made, landmarks included; asking for the
    // report does not reset them.
    Report report{Format("{0} kutu, kaldirilan {1}, kayan {2}, kalan {3}", _s.Track->ItemBoxes().size(), _removed,
                         _shifted, _kept),
                  join(_seatNotes, "\n")};
    if (!_clearNotes.empty())
        report.Text += " | " + join(_clearNotes, "; ");
    return report;
}
}
