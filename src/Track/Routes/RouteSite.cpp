/*
 * Puts what the builders have made into the course and records it in Objects.All. Spawn does so
 * for a mesh and Place for a template; SpawnAlong cuts a long mesh into pieces for Spawn, and Tile
 * sets a row of templates with Place and moves each back with KeepBehind.
 */
#include "Track/Routes/RouteSite.h"

#include <map>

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

void RouteSite::SpawnAlong(const std::string& name, const MeshLists& lists, const MaterialPtr& material) const
{
    // A triangle goes by the X of its first corner, rounded down: 39 falls into piece 0, 41 into 1
    // and -1 into -1.
    constexpr float Stretch = 40;
    constexpr std::uint32_t Nowhere = ~0u;
    std::map<int, MeshLists> pieces;
    // Holds one new number for a corner, so triangles that share a corner have to fall into the
    // same piece.
    std::vector<std::uint32_t> moved(lists.Positions.size(), Nowhere);
    for (std::size_t i = 0; i < lists.Triangles.size(); i += 3)
    {
        // A face's triangles begin on the same side of it, and so stay together.
        MeshLists& piece = pieces[FloorToInt(lists.Positions[lists.Triangles[i]].X / Stretch)];
        for (std::size_t k = i; k < i + 3; ++k)
        {
            const std::uint32_t corner = lists.Triangles[k];
            if (moved[corner] == Nowhere)
            {
                // Next has to be read before Add, while it is still the number that this corner
                // will get.
                moved[corner] = piece.Next();
                piece.Add(lists.Positions[corner], lists.Colors[corner]);
            }
            piece.Triangles.push_back(moved[corner]);
        }
    }
    for (const auto& [number, piece] : pieces)
        Spawn(name, piece, material);
}

Object& RouteSite::Place(const Template& what, const std::string& name, Vec3 at) const
{
    Object& placed = what.Place(Course);
    placed.Name = name;
    placed.SetLocalPosition(at);
    Objects.All.emplace_back(&placed);
    return placed;
}

void RouteSite::Tile(const Template& piece, const std::string& name, Extent along, const Tiling& how) const
{
    constexpr float Shortest = 0.5f;
    const float length = along.To - along.From;
    if (length < Shortest)
        return;
    // For 25 m and pieces of 10 m, 2.5 rounds to the even 2: each covers 12.5 m, stretched by
    // 1.25. A short stretch still gets one piece.
    const int count = std::max(1, RoundHalfEvenToInt(static_cast<double>(length / how.Length)));
    const float each = length / static_cast<float>(count), stretch = each / how.Length;
    for (int i = 0; i < count; ++i)
    {
        Object& placed = Place(piece, name + "_" + std::to_string(i),
                               {along.From + each * (static_cast<float>(i) + 0.5f), how.Y, how.Z});
        const bool isMirrored = how.Pieces == Mirrored::All || (how.Pieces == Mirrored::EveryOther && i % 2 == 1);
        placed.SetLocalScale({isMirrored ? -stretch : stretch, 1, 1});
        // Comes last, because it measures the piece where it stands and as it is scaled.
        KeepBehind(placed, how.NearestZ);
    }
}

void KeepBehind(Object& placed, float z)
{
    const Matrix toParent = placed.Parent() ? placed.Parent()->WorldToLocal() : Matrix{};
    // Starting from z makes the shift zero or more, so a thing that is far enough back stays
    // there.
    float nearest = z;
    for (const auto* part : placed.GetAllBelow<MeshRenderer>(Object::Which::All))
        if (part->Mesh)
            nearest =
                std::min(nearest, (toParent * part->Owner().LocalToWorld()).Around(part->Mesh->GetBounds()).Min.Z);
    placed.SetLocalPosition(placed.LocalPosition() + Vec3{0, 0, z - nearest});
}

std::vector<Extent> FloorsOf(const Core::LedgeSpan& deck)
{
    // A deck from 0 to 50 with a gap from 10 to 14 gives 0 to 10 and 14 to 50. The gaps have to be
    // in order; one that doesn't end after its start counts as none.
    std::vector<Extent> floors;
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
