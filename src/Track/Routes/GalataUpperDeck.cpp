#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/GalataBridge.h"
#include "Track/Routes/StreetLights.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
// A deck that runners cross comes so near that whatever stands at the edge would be in their way.
bool IsRunOver(const Core::TrackProfile& profile, float x)
{
    return std::ranges::any_of(
        profile.Ledges(), [x](const Core::LedgeSpan& deck)
        { return deck.Kind == Core::DeckKind::Bridge && deck.Start - 1 <= x && x <= deck.End + 1; });
}

void AddKiosk(MeshLists& to, float x, float y)
{
    constexpr Extent Z{8.8f, 11.7f};
    AddBox(to, Around(x, 1.4f), {y, y + 4.2f}, Z, Kiosk);
    for (const float sill : {y + 1.1f, y + 2.5f})
        AddBox(to, Around(x, 1.05f), {sill, sill + 0.9f}, {Z.From - 0.04f, Z.From}, Glass);
    AddBox(to, Around(x, 1.6f), {y + 4.2f, y + 4.45f}, Z.Wider(0.2f), Girder);
    AddPyramid(to, Around(x, 1.6f), Z.Wider(0.2f), {y + 4.45f, y + 6.05f}, KioskRoof);
    AddBox(to, Around(x, 0.06f), {y + 6.05f, y + 6.75f}, Around(10.25f, 0.06f), Iron);
}

void AddKioskWindow(MeshLists& to, float x, Extent y, float z)
{
    const Extent depth{z - 0.08f, z + 0.1f};
    AddBox(to, {x - 0.42f, x - 0.32f}, {y.From - 0.08f, y.To + 0.1f}, depth, KioskTrim2);
    AddBox(to, {x + 0.32f, x + 0.42f}, {y.From - 0.08f, y.To + 0.1f}, depth, KioskTrim2);
    AddBox(to, Around(x, 0.42f), {y.To, y.To + 0.1f}, depth, KioskTrim2);
    AddBox(to, Around(x, 0.32f), y, {z + 0.02f, z + 0.11f}, KioskGlass);
    AddBox(to, Around(x, 0.5f), {y.From - 0.18f, y.From - 0.08f}, {z - 0.16f, z + 0.1f}, KioskTrim2);
    AddBox(to, Around(x, 0.02f), y, {z, z + 0.02f}, KioskTrim2);
}

void AddTallKiosk(MeshLists& to, float x, float y)
{
    constexpr Extent Z{8.8f, 11.7f};
    const auto out = [&](float front, float back) { return Extent{Z.From - front, Z.To + back}; };
    AddBox(to, Around(x, 1.5f), {y, y + 5}, out(-0.1f, 0), Kiosk);
    for (const float side : {x - 1.58f, x + 1.3f})
        AddBox(to, {side, side + 0.28f}, {y, y + 5}, out(0.02f, 0.05f), KioskTrim2);
    AddBox(to, Around(x, 1.6f), {y + 2.6f, y + 2.78f}, out(0.08f, 0.08f), KioskTrim2);
    for (const float window : {x - 0.7f, x + 0.7f})
    {
        AddKioskWindow(to, window, {y + 0.9f, y + 2.3f}, Z.From);
        AddKioskWindow(to, window, {y + 3.15f, y + 4.75f}, Z.From);
    }
    for (float tooth = x - 1.4f; tooth < x + 1.5f; tooth += 0.5f)
        AddBox(to, {tooth, tooth + 0.14f}, {y + 4.7f, y + 5}, {Z.From - 0.25f, Z.From + 0.1f}, KioskTrim2);
    AddBox(to, Around(x, 1.8f), {y + 5, y + 5.22f}, out(0.35f, 0.3f), Girder);
    AddPyramid(to, Around(x, 1.8f), out(0.35f, 0.3f), {y + 5.22f, y + 6.92f}, KioskRoof);
    AddBox(to, Around(x, 0.05f), {y + 6.92f, y + 7.72f}, Around(Z.Middle(), 0.05f), Iron);
}
}

void GalataBridge::AddUpperPiece(Extent along, float top)
{
    const float under = top - UpperDepth, front = UpperFrontZ();
    AddBox(Painted, along, {under, top}, {front, UpperBackZ}, Girder, Asphalt);
    AddBox(Painted, along, {under - 0.08f, under}, {front - 0.05f, front + 0.12f}, GirderDark);
    AddBox(Painted, along, {top + 0.94f, top + 1}, {UpperBackZ - 0.12f, UpperBackZ - 0.04f}, Iron);
    AddBox(Painted, Around(along.From + 1, 0.03f), {top, top + 1}, {UpperBackZ - 0.11f, UpperBackZ - 0.05f}, Iron);
}

void GalataBridge::AddWirePole(float x, float top)
{
    AddBox(Painted, Around(x, 0.1f), {top, top + 6.6f}, Around(9, 0.1f), GirderDark);
    AddBox(Painted, Around(x, 0.05f), {top + 6.1f, top + 6.2f}, {5.8f, 9}, GirderDark);
}

void GalataBridge::AddUpperDeck()
{
    const float front = UpperFrontZ();
    const auto topAt = [&](float x) { return RoadAt(std::clamp(x, Along.From, Along.To)) + UpperHeight; };

    for (float x = Along.From - 1; x < Along.To + 0.99f; x += 2)
    {
        const Extent along{x, std::min(x + 2, Along.To + 1)};
        const float top = topAt(x + 1), under = top - UpperDepth;
        AddUpperPiece(along, top);
        AddBox(Painted, Around(x + 1, 0.1f), {under - 0.3f, under}, {front + 0.2f, UpperBackZ - 0.2f},
               Darken(GirderDark, 0.35f));
        if (!IsRunOver(Site.Profile, x + 1))
        {
            AddBox(Painted, along, {top + 0.94f, top + 1}, {front + 0.04f, front + 0.12f}, Iron);
            AddBox(Painted, Around(x + 1, 0.03f), {top, top + 1}, {front + 0.05f, front + 0.11f}, Iron);
        }
    }

    // Lamps at its edge, poles with the trams' wire behind.
    int count = 0;
    for (float x = Along.From + 4; x < Along.To - 2; x += 12, ++count)
    {
        const float top = topAt(x);
        const Vec3 foot{x, top, front + 0.28f};
        if (!IsRunOver(Site.Profile, x) && !StreetLights::HidesBox(Site, foot))
        {
            AddBox(Painted, Around(x, 0.08f), {top, top + 4.2f}, Around(foot.Z, 0.08f), GirderDark);
            if (Site.Look.BogazRules)
                StreetLights::AddLantern(Painted, foot + Vec3{0, 4.2f, 0});
            else
                AddBox(Painted, Around(x, 0.25f), {top + 4.2f, top + 4.6f}, {front + 0.05f, front + 0.5f}, LampGlow);
        }
        if (count % 2 == 0)
            AddWirePole(x + 6, top);
    }
    for (float x = Along.From; x < Along.To - 0.01f; x += 6)
        AddBox(Painted, {x, std::min(x + 6, Along.To)}, {topAt(x) + 5.85f, topAt(x) + 5.9f}, {5.9f, 5.95f}, Rod);

    for (float x = Along.From + 5; x < Along.To; x += 10)
        for (const float z : {4.2f, UpperBackZ - 0.8f})
            AddBox(Painted, Around(x, 0.2f), {Water - 0.6f, topAt(x) - UpperDepth}, {z, z + 0.4f}, GirderDark);

    for (const float x : {Middle - KioskFromMiddle, Middle + KioskFromMiddle})
        (Site.Look.BogazRules ? AddTallKiosk : AddKiosk)(Painted, x, topAt(x));
}

// Blocks of stone on which the upper road ends, with a lantern each.
void GalataBridge::AddUpperEnds() const
{
    const float front = UpperFrontZ(), length = Site.Profile.Length();
    MeshLists stone, painted;
    for (const float side : {-1.0f, 1.0f})
    {
        const float x = side < 0 ? Along.From - 1 : Along.To + 1;
        const float top = RoadAt(std::clamp(x, 0.0f, length)) + UpperHeight;
        const float ground = RoadAt(std::clamp(x + 2 * side, 0.0f, length));
        const Extent block = Between(x - 0.4f * side, x + 3.6f * side);
        const float lamp = side < 0 ? block.From + 0.5f : block.To - 0.5f;

        AddBox(painted, Between(x, x + 2.5f * side), {top - UpperDepth, top}, {front, UpperBackZ}, Girder, Asphalt);
        AddBox(stone, block, {ground - 0.3f, top - 0.5f}, {front - 0.1f, UpperBackZ + 0.4f}, AbutStone);
        for (float y = ground + 0.6f; y < top - 0.9f; y += 0.9f)
            AddBox(stone, block.Wider(0.02f), {y, y + 0.06f}, {front - 0.12f, UpperBackZ + 0.42f}, AbutDark);
        AddBox(stone, block.Wider(0.15f), {top - 0.5f, top - 0.3f}, {front - 0.25f, UpperBackZ + 0.55f}, KioskTrim2,
               AbutStone);
        AddBox(stone, Around(lamp, 0.3f), {top - 0.3f, top + 1.2f}, {front - 0.1f, front + 0.5f}, AbutStone);
        AddBox(stone, Around(lamp, 0.36f), {top + 1.2f, top + 1.34f}, {front - 0.16f, front + 0.56f}, KioskTrim2);
        AddBox(painted, Around(lamp, 0.05f), {top + 1.34f, top + 2.6f}, Around(front + 0.2f, 0.05f), Iron);
        StreetLights::AddLantern(painted, {lamp, top + 2.6f, front + 0.2f});
    }
    Site.Spawn("Route_GalataUpperEnds", stone, Site.Masonry());
    Site.Spawn("Route_GalataUpperEndsPaint", painted, Site.Paintwork());
}
}
