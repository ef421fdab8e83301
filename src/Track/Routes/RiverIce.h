#pragma once

#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
// A frozen river or lake across the course, with snow along its banks. Plates over its cracks lie free: no ice covers
// them, and no bank.
struct RiverIce
{
    const Core::TrackProfile& Profile;
    float HalfWidth; // of the course
    Color32 Ice;
    Color32 Sheen; // frosted ice, and what skates have scratched
    float Seed;

    void Add(MeshLists& ice, MeshLists& banks, Extent along) const;

private:
    struct Piece
    {
        Extent Along;
        bool HasBankBefore;
        bool HasBankAfter;
        float Seed;
    };
    void AddPiece(MeshLists& ice, const Piece& piece) const;
    void AddScratches(MeshLists& ice, const Piece& piece) const;
    void AddBank(MeshLists& banks, const Piece& piece, bool isAfter) const;
    [[nodiscard]] float ShoreAt(const Piece& piece, float z, bool isAfter) const;
    [[nodiscard]] Vec3 At(float x, float z, float up = 0) const;
    [[nodiscard]] float Edge() const { return 0.92f * HalfWidth; }
};
}
