/*
 * Builds the raised decks, chairlift lines, slide pass roofs and lake plates of a course, and
 * moves the plates while a race runs. The builders gather boxes and quads in a MeshLists in course
 * coordinates and hand it to Spawn; plates differ, as their meshes lie about their own middle.
 * BuildPlates fills _plates in the order of profile.Plates(), and UpdateKisState later walks that
 * list by the same index. So the query has to belong to the profile the plates were built from.
 */
#include "Track/TrackView.h"

#include "Core/Track/TrackProfile.h"
#include "Core/Track/TrackQuery.h"
#include "Track/CourseLayout.h"
#include "Track/CoursePalette.h"
#include "Track/CourseShades.h"
#include "Track/DeckPainter.h"
#include "Track/PropsPalette.h"
#include "Track/TrackPropsView.h"

namespace Tornik::Track
{
using TrackMesh::AddBox;

// A footbridge gets a depth range of its own, while other kinds reach from the upper deck's front
// to the back of the course. FloorsOf may split a ledge into several floors, and the rows of posts
// start anew on each.
void TrackView::BuildSpanDeck(int index, const Core::LedgeSpan& ledge, const Profile& profile, const DeckForm& form)
{
    constexpr float PostSpacing = 7;
    constexpr float LeastPost = 0.8f;
    const float h = HalfWidth();
    const bool isBehind = ledge.Kind == Core::DeckKind::Footbridge;
    MeshLists lists;
    DeckPainter deck(lists, _colors,
                     isBehind ? TrackMesh::Extent{Profile::FootbridgeFrontZ, Profile::FootbridgeBackZ}
                              : TrackMesh::Extent{CourseLayout::UpperDeckFrontZ(h), h});
    const float bottom = ledge.TopY - form.Thickness;
    for (const TrackMesh::Extent& floor : FloorsOf(ledge))
    {
        deck.Add(floor, ledge.TopY, form);
        // Posts start 0.6 inside the floor: one from 0 to 20 gets them at 0.6, 7.6 and 14.6. A
        // post is left out where the gap below the deck is 0.8 or less, and over a pit it goes on
        // down by the water's depth.
        for (float x = floor.From + 0.6f; x < floor.To && form.Is != DeckBuild::Snow; x += PostSpacing)
            if (const float ground = profile.HeightAt(x); bottom - ground > LeastPost)
                deck.AddPost(x, profile.HasGround(x) ? ground : ground - PitPainter::WaterDepth, bottom);
    }
    Spawn("RouteDeck_" + std::to_string(index), lists);
}

// The cables of chairlifts, and the pylons that hold them.
void TrackView::BuildLifts(const Profile& profile)
{
    constexpr float CableAbove = 5.1f; // over the line on which RackRailY puts a deck's underside
    constexpr float PylonSpacing = 16;
    const Color32 steel = PropsPalette::ChairSteel;
    MeshLists lines;
    float built = -1;
    for (const Core::FerrySpan& lift : profile.Ferries())
    {
        // Spans with the same start share one line. Just the line built last is remembered, so
        // such spans have to follow each other in Ferries().
        if (!lift.Lift() || lift.Rack || lift.Start == built)
            continue;
        built = lift.Start;
        const auto cable = [&](float x) { return CourseLayout::RackRailY(lift, x) + CableAbove; };
        // Two parallel cables, in pieces 2 long that take their height at both ends and so follow
        // the slope. The last piece may reach past End + 2: from 10 to 21, pieces start at 8, 10
        // and so on to 22, and the last ends at 24.
        for (const float z : {CourseLayout::ChairZ, CourseLayout::ChairReturnZ})
            for (float x = lift.Start - 2; x < lift.End + 2; x += 2)
                TrackMesh::Quad(lines,
                                {{x, cable(x), z + CourseLayout::ChairHangerZ},
                                 {x, cable(x) + 0.09f, z + CourseLayout::ChairHangerZ},
                                 {x + 2, cable(x + 2) + 0.09f, z + CourseLayout::ChairHangerZ},
                                 {x + 2, cable(x + 2), z + CourseLayout::ChairHangerZ}},
                                {steel, steel, steel, steel}, true);
        for (float x = lift.Start - 2; x <= lift.End + 2; x += PylonSpacing)
        {
            // The arm's underside is at top - 0.2, which is 0.1 over the cable's lower edge. The
            // cable is 0.09 thick, so it passes just beneath. The mast starts 3 below the ground,
            // so that no gap shows on a slope.
            const float top = cable(x) + 0.3f;
            AddBox(lines, {x - 0.2f, x + 0.2f}, {profile.HeightAt(x) - 3, top}, {4.6f, 5}, steel);
            AddBox(lines, {x - 0.15f, x + 0.15f}, {top - 0.2f, top}, {1.9f, 5}, steel);
            AddBox(lines, {x - 0.3f, x + 0.3f}, {top, top + 0.14f}, {1.8f, 5.1f}, PropsPalette::ChairSnow);
        }
    }
    if (!lines.IsEmpty())
        Spawn("LiftLines", lines);
}

// Roofs over passages for sliders, where no ready-made ones are shown.
void TrackView::SlidePassMasses(const Profile& profile)
{
    constexpr float Height = 1.4f;
    if (Props && Props->DrawsObstacles())
        for (std::size_t i = 0; i < profile.Obstacles().size(); ++i)
        {
            const Core::ObstacleSpan& o = profile.Obstacles()[i];
            // The look is asked by share of the course, not by distance, hence the division by the
            // length.
            if (o.Kind != Core::ObstacleKind::Tunnel || (_look && _look->SlidePassAt(o.Start / profile.Length())))
                continue;
            const float h = HalfWidth();
            // The height at the middle serves the whole passage, so roof and back wall are level
            // even where the ground isn't.
            const float ground = profile.HeightAt((o.Start + o.End) / 2);
            const float roof = ground + o.Bottom;
            const Color32 side = ToColor32(_colors.Tunnel), top = ToColor32(_colors.TunnelTop);
            MeshLists pass;
            AddBox(pass, {o.Start, o.End}, {roof, roof + Height}, {-h, h}, side, top);
            AddBox(pass, {o.Start - 0.15f, o.End + 0.15f}, {roof + Height, roof + Height + 0.25f},
                   {-h - 0.15f, h + 0.15f}, top);
            AddBox(pass, {o.Start, o.End}, {ground, roof}, {h - 0.4f, h}, Darken(side, 0.3f));
            Spawn("SlidePassMass_" + std::to_string(i), pass, _surface.Rock);
        }
}

// ---- Plates on a frozen lake

void TrackView::BuildPlates(const Profile& profile)
{
    _plates.clear();
    const float h = HalfWidth();
    for (std::size_t i = 0; i < profile.Plates().size(); ++i)
    {
        const Core::PlateSpan& plate = profile.Plates()[i];
        const float half = (plate.End - plate.Start) / 2;
        MeshLists lists; // about its own middle, so that it can tip
        AddBox(lists, {-half, half}, {-0.35f, 0}, {-h, h}, ToColor32(_colors.Ice), ToColor32(_colors.IceAlt));
        // The white rim rises 0.005 above the ice, as two faces at one height would flicker.
        AddBox(lists, {-half, half}, {-0.1f, 0.005f}, {-h - 0.06f, 0.14f - h}, {255, 255, 255, 255});
        Object& shown = Spawn("LakePlate_" + std::to_string(i), lists);
        shown.SetLocalPosition({plate.Start + half, plate.TopY, 0});
        _plates.emplace_back(&shown);
    }
}

// Trembles from the first step on, tips over when it breaks, and is gone.
void TrackView::PosePlate(int plate, const Core::TrackQuery& query, std::int32_t tick)
{
    constexpr float SinkTicks = 36;
    Object& shown = *_plates[static_cast<std::size_t>(plate)];
    const Core::PlateSpan& span = query.Profile().Plates()[static_cast<std::size_t>(plate)];
    const std::int32_t touch = query.PlateTouchTick(plate);
    const auto since = static_cast<float>(touch < 0 ? 0 : tick - touch);
    // Stays 0 until PlateBreakTicks have passed since the first touch, then grows to 1 within 36
    // ticks. At 18 ticks after the break it is 0.5: the plate is 2.6 * 0.25 = 0.65 lower and
    // tilted by 19 degrees. All of it comes from the tick alone, so a plate shows again when a
    // race starts over.
    const float sunk = Clamp01((since - Profile::PlateBreakTicks) / SinkTicks);
    if (shown.IsActive() != (sunk < 1))
        shown.SetActive(sunk < 1);
    const float tremble = touch >= 0 && sunk == 0 ? 0.8f * std::sin(since * 1.9f) : 0;
    shown.SetLocal({(span.Start + span.End) / 2, span.TopY - 2.6f * sunk * sunk, 0},
                   Quaternion::Euler(0, 0, tremble - 38 * sunk));
}

void TrackView::UpdateKisState(const Core::TrackQuery& query, std::int32_t tick)
{
    if (Props)
        Props->SetRaceState(query, tick);
    // The smaller count keeps the index valid for both the built plates and the query.
    const int count = std::min(static_cast<int>(_plates.size()), query.PlateCount());
    for (int i = 0; i < count; ++i)
        if (_plates[static_cast<std::size_t>(i)])
            PosePlate(i, query, tick);
}
}
