#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "Core/Levels/PieceList.h"
#include "Core/Track/SegmentSpec.h"

namespace Tornik::Core
{
// A named piece of track. Authors and generators write courses as lists of these names.
struct Piece
{
    std::string_view Name;
    TrackSegmentKind Kind;
    float Length;     // metres
    float Height;     // metres; what it measures depends on the kind
    std::uint8_t Tag; // a code of BoxTags, or the variant of a set piece

    [[nodiscard]] SegmentSpec Spec() const { return {Kind, Length, Height, Tag}; }
};

// The catalogue: a name means one kind, length, height and tag everywhere.
namespace PieceLibrary
{
[[nodiscard]] std::span<const Piece> All();
[[nodiscard]] const Piece* TryGet(std::string_view name); // null for a name that isn't in the catalogue

// Names that the catalogue lacks are left out; those who must not lose a piece test with TryGet first.
[[nodiscard]] std::vector<SegmentSpec> Specs(const PieceList& names);
[[nodiscard]] float LengthOf(std::string_view name); // 0 for an unknown name
[[nodiscard]] float TotalLength(const PieceList& names);

// Flat runs, item boxes and boosts: filler between the pieces that ask something of the runner.
[[nodiscard]] bool IsConnector(std::string_view name);
}
}
