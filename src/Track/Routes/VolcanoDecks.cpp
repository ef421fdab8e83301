#include "Track/Routes/VolcanoDecks.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/RouteLook.h"

namespace Tornik::Track::VolcanoDecks
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
constexpr std::array Columns = {BasaltCol, BasaltColLight, BasaltColDark};
constexpr float BehindLanes = Lanes::DeepLaneBackZ + 0.1f;

Color32 ColumnOf(int number)
{
    return Columns[static_cast<std::size_t>(number % 3)];
}
// One side of a hewn column is always darker than its top.
void AddColumn(MeshLists& to, Extent x, Extent y, Extent z, Color32 color, Color32 top)
{
    AddBox(to, x, y, z, Mix(color, BasaltColDark, 0.45f), top);
}
float BackOf(const RouteSite& site)
{
    return site.HalfWidth + 0.35f;
}
}

bool BuildObsidian(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    const float top = deck.TopY, front = site.DeckFrontZ(), back = BackOf(site);
    MeshLists rock;
    int s = 0;
    for (const auto& [from, to] : FloorsOf(deck))
    {
        AddBox(rock, {from, to}, {top - 0.3f, top}, {front + 0.02f, back}, ObsDeep, ObsTop);
        AddBox(rock, {from, to}, {top - 0.6f, top - 0.3f}, {BehindLanes, back}, ObsDeep);
        for (float x = from + 0.4f; x < to - 0.9f; x += 1.9f + 0.7f * static_cast<float>(s % 3), ++s)
        {
            const float z = 0.9f * static_cast<float>(s % 3) + front + 0.3f;
            AddBox(rock, {x, x + 0.5f + 0.4f * static_cast<float>(s % 2)}, {top, top + 0.015f}, {z, z + 0.35f},
                   ObsSheen, s % 4 == 0 ? ObsEdge : ObsSheen);
        }
        for (float x = from; x < to - 0.05f; x += 0.58f, ++s)
        {
            const float uneven = 0.03f * static_cast<float>(s % 2);
            AddColumn(rock, {x, std::min(x + 0.54f, to)}, {top - 0.32f + uneven, top - 0.02f},
                      {front - 0.06f - uneven, front + 0.12f}, ColumnOf(s), ColumnOf(s));
        }
        // Embers glow in the cracks of the deck.
        for (const auto& [x, isCrack] : {std::pair{to - 0.06f, to < deck.End - 0.1f}, {from, from > deck.Start + 0.1f}})
            if (isCrack)
                AddBox(rock, {x, x + 0.06f}, {top - 0.28f, top - 0.05f}, {front - 0.04f, back}, EmberSeam, ObsEdge);
        for (float x = from + 2.2f; x < to - 1.2f; x += 6.5f + 1.5f * static_cast<float>(s % 2), ++s)
        {
            const float foot = site.Profile.HeightAt(x) - 0.2f;
            const int count = 2 + s % 2;
            for (int i = 0; i < count; ++i, ++s)
            {
                const auto n = static_cast<float>(i);
                const float half = 0.25f + 0.08f * static_cast<float>(s % 2), z = BehindLanes + 0.62f * n;
                const float aside = 0.2f * static_cast<float>(i % 2);
                AddColumn(rock, {x - half + aside, x + half + aside},
                          {foot, top - 0.55f - 0.35f * static_cast<float>(i % 2)}, {z, z + 0.56f},
                          s % 2 == 1 ? BasaltColLight : BasaltCol, BasaltTop);
            }
        }
    }
    site.Spawn("Route_Obsidian_" + std::to_string(index), rock, site.Ledge);
    return true;
}

bool BuildAshPath(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    const float top = deck.TopY, front = site.DeckFrontZ(), back = BackOf(site), under = top - 0.26f;
    const Extent along{deck.Start, deck.End};
    MeshLists ash;
    AddBox(ash, along, {under, top}, {front, back}, AshDark, AshTop);
    AddBox(ash, along, {under - 0.1f, under}, {front - 0.08f, front + 0.25f}, CrustLip);
    int i = 0;
    for (float x = deck.Start + 1.5f; x < deck.End - 1; x += 3.1f + 0.8f * static_cast<float>(i % 3), ++i)
        AddBox(ash, {x, x + 0.25f + 0.2f * static_cast<float>(i % 2)}, {under - 0.09f, under - 0.01f},
               {front - 0.09f, front - 0.02f}, EmberSeam);
    for (float x = deck.Start + 2; x < deck.End - 2; x += 5.5f + 2 * static_cast<float>(i % 2), ++i)
        AddBox(ash, {x, x + 1.1f + 0.5f * static_cast<float>(i % 3)},
               {top, top + 0.18f + 0.1f * static_cast<float>(i % 2)}, {back - 1.05f, back}, AshDark, AshTop);
    for (float x = deck.Start + 3; x < deck.End - 2; x += 9)
        AddColumn(ash, {x - 0.25f, x + 0.25f}, {deck.OtherY - 1.2f, under}, {back - 0.75f, back}, BasaltCol,
                  BasaltColLight);
    site.Spawn("Route_AshPath_" + std::to_string(index), ash, site.Surface.Rock);
    return true;
}

bool BuildArch(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    const float top = deck.TopY, front = site.DeckFrontZ(), back = BackOf(site);
    const float middle = (deck.Start + deck.End) / 2, half = (deck.End - deck.Start) / 2;
    const std::string name = "Route_BasaltArch_" + std::to_string(index);
    if (site.Look.Routes->LavaArchPrefab)
    {
        constexpr float ModelLength = 26, ModelTop = 2.2f;
        site.Place(*site.Look.Routes->LavaArchPrefab, name, {middle, top - ModelTop, 0})
            .SetLocalScale({2 * half / ModelLength, 1, 1});
        return true;
    }
    MeshLists arch;
    AddBox(arch, {deck.Start, deck.End}, {top - 0.3f, top}, {front + 0.02f, back}, BasaltColDark, BasaltTop);
    int e = 0;
    for (float x = deck.Start; x < deck.End - 0.05f; x += 0.58f, ++e)
    {
        const float aside = std::abs(x + 0.29f - middle) / half, uneven = static_cast<float>(e % 2);
        const Extent along{x, std::min(x + 0.54f, deck.End)};
        AddColumn(arch, along, {top - 0.32f - 0.04f * uneven, top - 0.02f},
                  {front - 0.05f - 0.03f * uneven, front + 0.14f}, ColumnOf(e), ColumnOf(e));
        AddColumn(arch, along, {top - 0.45f - 0.06f * uneven - 0.45f * aside * aside, top - 0.28f}, {back - 0.2f, back},
                  ColumnOf(e), ColumnOf(e));
    }
    for (const float x : {deck.Start - 0.1f, deck.End + 0.1f})
        for (int j = 0; j < 3; ++j, ++e)
        {
            const float z = BehindLanes + 0.62f * static_cast<float>(j);
            const Color32 pier = e % 2 == 0 ? BasaltCol : BasaltColLight;
            AddColumn(arch, {x - 0.34f, x + 0.34f}, {site.Profile.HeightAt(x) - 0.3f, top - 0.28f}, {z, z + 0.6f}, pier,
                      pier);
        }
    for (float x = deck.Start + 0.9f; x < deck.End - 0.6f; x += 2.6f, ++e)
        AddBox(arch, {x, x + 0.34f}, {top, top + 0.5f + 0.2f * static_cast<float>(e % 2)}, {back - 0.5f, back - 0.1f},
               BasaltColDark, BasaltColLight);
    site.Spawn(name, arch, site.Surface.Rock);
    return true;
}
}
