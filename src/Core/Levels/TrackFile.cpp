/*
 * Reads and writes tracks as JSON; Parse checks every piece name against the catalogue, so Specs
 * loses none of a parsed track.
 */
#include "Core/Levels/TrackFile.h"

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Core/Levels/PieceLibrary.h"

namespace Tornik::Core
{
std::string TrackFile::PathOf(const BoxWorld& world, int level)
{
    return Format("tracks/{0}-{1:00}.json", world.Key, level);
}

TrackFile TrackFile::Parse(std::string_view text)
{
    TrackFile file;
    FromJson(text, file);
    for (const std::string& piece : file.Pieces)
        if (!PieceLibrary::TryGet(piece))
            throw FormatError("Bilinmeyen parca: " + piece);
    return file;
}

std::string TrackFile::ToText() const
{
    constexpr std::size_t LineLength = 100;
    std::string text = "{\n  \"DisplayName\": " + Json::Quote(DisplayName) + ",\n  \"Pieces\": [";
    // Starting with a full line makes the first piece wrap onto a line of its own.
    std::size_t column = LineLength;
    for (std::size_t i = 0; i < Pieces.size(); ++i)
    {
        const std::string piece = Json::Quote(Pieces[i]) + (i + 1 < Pieces.size() ? "," : "");
        // The space before a piece counts too: at column 90, a piece of 9 characters still fits
        // and fills the line to exactly 100.
        const bool wrap = column + piece.size() >= LineLength;
        text += wrap ? "\n    " : " ";
        text += piece;
        column = wrap ? 4 + piece.size() : column + 1 + piece.size();
    }
    return text + "\n  ]\n}\n";
}

PieceList TrackFile::Names() const
{
    return {Pieces.begin(), Pieces.end()};
}
std::vector<SegmentSpec> TrackFile::Specs() const
{
    return PieceLibrary::Specs(Names());
}
}
