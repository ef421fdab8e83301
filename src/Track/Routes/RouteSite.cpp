#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
MaterialPtr RouteSite::OwnMaterial() const
{
    const auto* renderer = Course.Get<MeshRenderer>();
    return renderer ? renderer->GetMaterial() : nullptr;
}

Object& RouteSite::Spawn(const std::string& name, const MeshLists& lists, const MaterialPtr& material) const
{
    Object& shown = Course.AddChild(name);
    shown.Add<MeshRenderer>(lists.ToMesh(name), material ? material : OwnMaterial());
    Objects.All.emplace_back(&shown);
    return shown;
}

Object& RouteSite::Place(const Template& what, const std::string& name, Vec3 at) const
{
    Object& placed = what.Place(Course);
    placed.Name = name;
    placed.SetLocalPosition(at);
    Objects.All.emplace_back(&placed);
    return placed;
}

std::vector<TrackMesh::Extent> FloorsOf(const Core::LedgeSpan& deck)
{
    std::vector<TrackMesh::Extent> floors;
    float from = deck.Start;
    for (const auto& [start, end] : {std::pair{deck.Gap0Start, deck.Gap0End}, {deck.Gap1Start, deck.Gap1End}})
        if (start < end)
        {
            floors.push_back({from, start});
            from = end;
        }
    floors.push_back({from, deck.End});
    return floors;
}
}
