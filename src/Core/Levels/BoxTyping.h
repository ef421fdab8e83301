#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Core/Levels/BoxWorld.h"
#include "Core/Levels/PieceList.h"
#include "Core/Track/TrackProfile.h"

// How the level script types its boxes, and the measures of a piece list that typing and placing share. All six box
// pieces are equally long, so typing never moves anything. Red and blue are the authors' words for attack and defense.
namespace Tornik::Core::LevelScript
{
// The two stretches of a track where stations stand close together, both ends included.
struct FeastZones
{
    float MiddleStart;
    float MiddleEnd;
    float FinalStart;
    float FinalEnd;

    // The middle zone is the calmest stretch around the middle of the track.
    [[nodiscard]] static FeastZones Of(const TrackProfile& track);

    [[nodiscard]] bool InMiddle(float x) const { return MiddleStart <= x && x <= MiddleEnd; }
    [[nodiscard]] bool Contains(float x) const { return InMiddle(x) || (FinalStart <= x && x <= FinalEnd); }
};

[[nodiscard]] TrackProfile Profile(const PieceList& pieces);
[[nodiscard]] bool IsBoxPiece(std::string_view piece);
[[nodiscard]] bool HardAhead(const PieceList& pieces, int from, float lookahead, const BoxWorld& world);
[[nodiscard]] std::string_view NextBeat(const PieceList& pieces, int from, float lookahead); // empty without one
[[nodiscard]] bool AfterGap(const PieceList& pieces, int index);
// How bad the rhythm of a layout is, by the texts of its check: one for each fault in the order of types, a hundred for
// each in the spacing.
[[nodiscard]] int TypeIssues(const std::vector<std::string>& layoutIssues);

// The typing passes, in their order.
void TypeBoxes(PieceList& pieces, ForkMapping mapping, const BoxWorld& world);
void FixTypes(PieceList& pieces);  // greedy repair of the rhythm of attack and defense
void ShareBlue(PieceList& pieces); // turns forks into defense boxes while attack outweighs defense
}
