#include "Track/DeckPainter.h"

#include "Track/CourseLayout.h"
#include "Track/CoursePalette.h"
#include "Track/CourseShades.h"

namespace Tornik::Track
{
using Core::DeckKind;
using TrackMesh::AddBox;

DeckForm DeckForm::Of(DeckKind kind)
{
    switch (kind)
    {
    case DeckKind::Wharf:
        return {DeckBuild::Planks, 0.5f};
    case DeckKind::Cable:
    case DeckKind::Pier:
    case DeckKind::Footbridge:
    case DeckKind::Boardwalk:
        return {DeckBuild::Planks, 0.35f, true};
    case DeckKind::Roof:
    case DeckKind::Stair:
    case DeckKind::Street:
    case DeckKind::Quay:
        return {DeckBuild::Masonry, 0.6f};
    case DeckKind::Bridge:
        return {DeckBuild::Masonry, 0.7f, true};
    case DeckKind::Shore:
    case DeckKind::IceStep:
    case DeckKind::IceBrow:
    case DeckKind::Plateau:
        return {DeckBuild::Snow, 0.4f};
    default:
        return {DeckBuild::Rock, 0.6f};
    }
}

DeckPainter::DeckPainter(MeshLists& to, const TrackColors& colors, TrackMesh::Extent across)
    : _to(to), _colors(colors), _across(across), _behind{std::max(across.From, CourseLayout::DeepLaneBackZ), across.To}
{
}

void DeckPainter::Add(TrackMesh::Extent along, float top, const DeckForm& form)
{
    // Snow is lighter than any runner on it or below.
    const bool isSnow = form.Is == DeckBuild::Snow;
    const float bottom = top - (isSnow ? 0.16f : 0.26f);
    const Color32 side = isSnow                       ? CoursePalette::SnowShade
                         : form.Is == DeckBuild::Rock ? ToColor32(_colors.Wall)
                                                      : ToColor32(_colors.DeckSide);
    const Color32 floor = isSnow                       ? CoursePalette::SnowLit
                          : form.Is == DeckBuild::Rock ? ToColor32(_colors.Top)
                                                       : ToColor32(_colors.DeckTop);
    AddBox(_to, along, {bottom, top}, _across, side, floor);
    AddBox(_to, along, {top - form.Thickness, bottom}, _behind, isSnow ? side : Darken(side, 0.2f));
    // A light edge, as the ground has one: it shows where to land.
    AddBox(_to, along, {top - 0.12f, top + 0.005f}, {_across.From - 0.07f, _across.From + 0.14f},
           Lighten(floor, 0.35f));
    switch (form.Is)
    {
    case DeckBuild::Planks:
        AddSeams(along, top);
        break;
    case DeckBuild::Masonry:
        AddJoints(along, top, bottom);
        break;
    case DeckBuild::Rock:
        AddLumps(along, top - form.Thickness);
        break;
    case DeckBuild::Snow:
        AddIcicles(along, bottom);
        break;
    }
    if (form.HasRail)
        AddRail(along, top);
}

void DeckPainter::AddSeams(TrackMesh::Extent along, float top)
{
    const Color32 seam = ToColor32(Lerp(_colors.DeckTop, _colors.DeckSide, 0.5f));
    for (float x = along.From + 0.7f; x < along.To - 0.1f; x += 0.7f)
        TrackMesh::Face(_to, {x - 0.03f, top + 0.004f, _across.From}, {x - 0.03f, top + 0.004f, _across.To},
                        {x + 0.03f, top + 0.004f, _across.To}, {x + 0.03f, top + 0.004f, _across.From}, seam);
}

void DeckPainter::AddJoints(TrackMesh::Extent along, float top, float bottom)
{
    const Color32 joint = ToColor32(Darken(_colors.DeckSide, 0.22f));
    const float z = _across.From - 0.005f;
    for (float x = along.From + 1.1f; x < along.To - 0.2f; x += 1.1f)
        TrackMesh::Face(_to, {x, bottom, z}, {x, top - 0.12f, z}, {x + 0.05f, top - 0.12f, z}, {x + 0.05f, bottom, z},
                        joint);
}

void DeckPainter::AddLumps(TrackMesh::Extent along, float bottom)
{
    const Color32 side = ToColor32(_colors.Wall);
    const TrackMesh::RockColors colors{ToColor32(_colors.WallTop), side, Darken(side, 0.35f)};
    for (float x = along.From + 0.5f; x < along.To - 0.4f; x += 1.5f)
    {
        const float drop = 0.25f + 0.4f * Hash(x);
        const float half = std::min(1.0f, std::min(x - along.From, along.To - x) + 0.35f);
        TrackMesh::RockLump(_to, {x, bottom - drop * 0.3f, _behind.From + 0.5f}, {half, drop + 0.1f, 0.6f}, x, colors);
    }
}

void DeckPainter::AddIcicles(TrackMesh::Extent along, float bottom)
{
    const Color32 ice = ToColor32(_colors.Ice), tip = ToColor32(Lighten(_colors.Ice, 0.6f));
    const float z = _across.From + 0.02f;
    for (float x = along.From + 0.2f; x < along.To - 0.2f; x += 0.3f + 0.7f * Hash(x * 2.3f))
    {
        const float length = 0.1f + 0.15f * Hash(x * 1.7f);
        const std::uint32_t s = _to.Next();
        _to.Add({x - 0.11f, bottom + 0.01f, z}, ice);
        _to.Add({x + 0.11f, bottom + 0.01f, z}, ice);
        _to.Add({x, bottom - length, z}, tip);
        _to.AddTriangle(s, s + 1, s + 2);
    }
}

void DeckPainter::AddRail(TrackMesh::Extent along, float top)
{
    const Color32 color = ToColor32(Darken(_colors.DeckSide, 0.15f));
    const TrackMesh::Extent z{_across.To - 0.16f, _across.To - 0.06f};
    for (float x = along.From + 0.2f; x < along.To; x += 1.8f)
        AddBox(_to, {x, x + 0.12f}, {top, top + CourseLayout::RailHeight}, z, color);
    AddBox(_to, along, {top + CourseLayout::RailHeight - 0.12f, top + CourseLayout::RailHeight}, z, color);
}

void DeckPainter::AddPost(float x, float ground, float bottom)
{
    const TrackMesh::Extent z{_across.To - 0.6f, _across.To - 0.15f};
    AddBox(_to, {x, x + 0.45f}, {ground, bottom}, z, ToColor32(Darken(_colors.DeckSide, 0.2f)));
}
}
