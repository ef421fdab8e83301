/*
 * Finds the place of a curtain in a cave and builds the row of basalt columns over it. The cave's
 * number among the caves decides how wide the curtain is and varies the columns, so it has to be
 * the same for both.
 */
#include "Track/Shapes/CaveCurtain.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"

namespace Tornik::Track::CaveCurtain
{
// Counts the caves before this ledge and not the ledge itself, so the first cave gets 0. The index
// must lie within the list.
int OrdinalOf(const Core::TrackProfile& profile, int ledge)
{
    const auto& ledges = profile.Ledges();
    return static_cast<int>(std::count_if(ledges.begin(), ledges.begin() + ledge,
                                          [](const Core::LedgeSpan& l)
                                          { return l.Kind == Core::DeckKind::CaveLedge; }));
}

// Right behind the cave's first pool, so that the item boxes there are seen.
Extent Along(const Core::TrackProfile& profile, const Core::LedgeSpan& cave, int ordinal)
{
    const auto pool =
        std::ranges::find_if(profile.Waves(), [&](const Core::WaveSpan& w)
                             { return w.Permanent() && !w.Lava && w.Start >= cave.Start && w.End <= cave.End; });
    // A pool that ends at 120 puts the middle at 121.6, and a wide curtain from 120 to 123.2.
    // Without a pool the middle is 11.6 after the cave's start.
    const float middle = (pool == profile.Waves().end() ? cave.Start + 10 : pool->End) + 1.6f;
    const float half = ordinal < NarrowFrom ? 1.6f : 1.0f;
    return Around(middle, half);
}

// Columns of unequal length, the lowest where the water runs.
MeshPtr BrowMesh(Extent fall, float lip, int ordinal)
{
    using namespace CoursePalette;
    constexpr float Beyond = 0.9f, BackZ = 2;
    const float from = fall.From - Beyond, length = fall.To + Beyond - from;
    // Rounded up and then divided again, so the columns fill the length exactly and are at most
    // 0.62 wide: a length of 5 gives nine of about 0.56.
    const int columns = CeilToInt(length / 0.62f);
    const float width = length / static_cast<float>(columns);
    MeshLists brow;
    for (int i = 0; i < columns; ++i)
    {
        // Gives caves different seeds, as long as a brow has no more than 53 columns.
        const int piece = 53 * ordinal + i;
        const float x = from + width * static_cast<float>(i), middle = x + width / 2;
        // The column's middle decides, so one that straddles the water's edge is either wet or dry
        // as a whole.
        const bool isWet = fall.From < middle && middle < fall.To;
        const float top = lip + (isWet ? 0.42f : 0.7f + 0.35f * Hash(piece, 41));
        const float front = Z + (isWet ? 0.2f : 0.35f + 0.6f * Hash(piece, 43));
        const Color32 dry = i % 2 == 0 ? BasaltCol : BasaltColLight;
        TrackMesh::AddBox(brow, {x, x + width}, {lip + 0.1f + 0.2f * Hash(piece, 42), top}, {front, BackZ},
                          isWet ? WetBasalt : dry, isWet ? WetBasalt : Moss);
    }
    return brow.ToMesh("CurtainBrow");
}
}
