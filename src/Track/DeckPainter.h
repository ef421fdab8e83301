#pragma once

#include <cstdint>

#include "Core/Track/LedgeSpan.h"
#include "Track/TrackColors.h"
#include "Track/TrackMesh.h"

namespace Tornik::Track
{
// What a deck is built of. Its edge shows it from afar.
enum class DeckBuild : std::uint8_t
{
    Planks,
    Masonry,
    Rock,
    Snow
};

struct DeckForm
{
    DeckBuild Is = DeckBuild::Planks;
    float Thickness = 0.5f; // metres
    bool HasRail = false;   // at the far side

    [[nodiscard]] static DeckForm Of(Core::DeckKind kind);
};

// Decks to run on, in a world's colours. Runners pass below them too, and must be seen: towards the camera a deck is a
// thin plate, and what bears it stands behind all lanes.
class DeckPainter
{
public:
    DeckPainter(MeshLists& to, const TrackColors& colors, TrackMesh::Extent across);

    void Add(TrackMesh::Extent along, float top, const DeckForm& form);
    void AddSeams(TrackMesh::Extent along, float top); // between planks
    void AddPost(float x, float ground, float bottom);

private:
    void AddJoints(TrackMesh::Extent along, float top, float bottom);
    void AddLumps(TrackMesh::Extent along, float bottom);
    void AddIcicles(TrackMesh::Extent along, float bottom);
    void AddRail(TrackMesh::Extent along, float top);

    MeshLists& _to;
    const TrackColors& _colors;
    TrackMesh::Extent _across;
    TrackMesh::Extent _behind; // the lanes
};
}
