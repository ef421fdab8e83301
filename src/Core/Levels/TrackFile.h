#pragma once

#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "Base/Records.h"
#include "Core/Levels/BoxWorld.h"
#include "Core/Levels/PieceList.h"
#include "Core/Track/SegmentSpec.h"

namespace Tornik::Core
{
// A track as it lies among the assets: JSON with its name and its catalogue pieces in course order.
struct TrackFile
{
    std::string DisplayName = "Greybox";
    std::vector<std::string> Pieces;

    static constexpr auto Fields()
    {
        return std::tuple{Field("DisplayName", &TrackFile::DisplayName), Field("Pieces", &TrackFile::Pieces)};
    }

    // Where a story level's track lies below the assets.
    [[nodiscard]] static std::string PathOf(const BoxWorld& world, int level);

    // Text that is no track, or a piece that the catalogue lacks, raises a FormatError.
    [[nodiscard]] static TrackFile Parse(std::string_view text);
    // A few pieces to the line, for people who read or compare the files.
    [[nodiscard]] std::string ToText() const;

    [[nodiscard]] PieceList Names() const; // views this record
    [[nodiscard]] std::vector<SegmentSpec> Specs() const;
};
}
