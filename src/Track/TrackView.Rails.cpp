#include "Track/TrackView.h"

#include "Core/Track/TrackProfile.h"
#include "Track/CoursePalette.h"
#include "Track/CourseShades.h"

namespace Tornik::Track
{
using TrackMesh::AddBox;

namespace
{
constexpr Color32 Groove{96, 92, 88, 255}, Pole{52, 62, 64, 255};
constexpr float TramDeckTop = 2.3f; // above its rails
constexpr float WireHeight = 5.35f;
constexpr float WireZ = 1.2f; // over the middle of the rails
constexpr float PoleZ = 3.8f;
}

// Wherever a tram may come, rails and a wire tell of it.
void TrackView::BuildTramRails(const Profile& profile)
{
    constexpr float Beyond = 1.5f; // at both ends
    MeshLists line;
    float built = -1; // start of the line before: trams that follow each other share one
    for (const Core::FerrySpan& tram : profile.Ferries())
    {
        if (!tram.Tram || tram.Start == built)
            continue;
        built = tram.Start;
        const TrackMesh::Extent along{tram.Start - Beyond, tram.End + Beyond};
        const float y = tram.TopY - TramDeckTop;
        for (const float z : {WireZ - 0.72f, WireZ + 0.72f})
        {
            AddBox(line, along, {y - 0.01f, y + 0.03f}, {z - 0.13f, z + 0.13f}, Groove);
            AddBox(line, along, {y + 0.03f, y + 0.05f}, {z - 0.05f, z + 0.05f}, CoursePalette::RailShine);
        }
        AddTramWire(line, along, y, profile);
    }
    if (!line.IsEmpty())
        Spawn("TramRails", line, _surface.Sign ? _surface.Sign : _surface.Metal).Get<MeshRenderer>()->CastsShadows =
            false;
}

// Poles at even distances behind the course, and a wire that sags between them.
void TrackView::AddTramWire(MeshLists& to, TrackMesh::Extent along, float rails, const Profile& profile) const
{
    constexpr float Spacing = 18;
    constexpr int Pieces = 6;
    constexpr float Half = 0.025f; // of the wire's thickness
    const float wire = rails + WireHeight;
    const int count = std::max(1, static_cast<int>(std::ceil((along.To - along.From) / Spacing)));
    const float step = (along.To - along.From) / static_cast<float>(count);
    for (int i = 0; i <= count; ++i)
    {
        const float x = along.From + step * static_cast<float>(i);
        const float foot = std::min(rails, profile.HeightAt(x)) - 0.1f;
        AddBox(to, {x - 0.08f, x + 0.08f}, {foot, wire + 0.45f}, {PoleZ - 0.08f, PoleZ + 0.08f}, Pole);
        AddBox(to, {x - 0.04f, x + 0.04f}, {wire + 0.36f, wire + 0.42f}, {WireZ - 0.04f, PoleZ}, Pole);
        AddBox(to, {x - 0.03f, x + 0.03f}, {wire, wire + 0.38f}, {WireZ - 0.03f, WireZ + 0.03f}, Pole);
        for (int j = 0; j < Pieces && i < count; ++j)
        {
            const auto point = [&](int k, float lift)
            {
                const float q = static_cast<float>(k) / Pieces;
                return Vec3{x + step * q, wire - q * (1 - q) + lift, WireZ};
            };
            TrackMesh::Face(to, point(j, Half), point(j + 1, Half), point(j + 1, -Half), point(j, -Half), Pole);
        }
    }
}
}
