#include <array>

#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/AlpsDecks.h"
#include "Track/Shapes/PropMesh.h"

// A walk along a rocky ridge. Slabs behind it step down to the ground.
namespace Tornik::Track::AlpsDecks
{
using TrackMesh::AddBox;

namespace
{
struct Ridge
{
    const RouteSite& Site;
    const Core::LedgeSpan& Deck;
    int Index;
    Extent Along{Deck.Start - 0.4f, Deck.End + 0.4f};
    float Top = Deck.TopY;
    float FrontZ = Site.DeckFrontZ();
    float BackZ = Site.HalfWidth;
    Color Wall = Site.Colors.Wall;
    Color WallTop = Site.Colors.WallTop;

    [[nodiscard]] MeshLists Walk() const;
    [[nodiscard]] MeshLists Rock() const;
    [[nodiscard]] MeshLists Fence() const;

private:
    struct Corner
    {
        float Y;
        float Z;
    };
    // Over the whole length, from a lower or nearer edge to the other one.
    void Band(MeshLists& to, Corner a, Corner b, Color32 color) const
    {
        TrackMesh::Face(to, {Along.From, a.Y, a.Z}, {Along.From, b.Y, b.Z}, {Along.To, b.Y, b.Z}, {Along.To, a.Y, a.Z},
                        color);
    }
    void AddSlabs(MeshLists& to, int row) const;
    void AddIvy(MeshLists& to) const;
};

MeshLists Ridge::Walk() const
{
    MeshLists walk;
    Band(walk, {Top, FrontZ + 0.08f}, {Top, BackZ}, ToColor32(Site.Colors.Top));
    Band(walk, {Top + 0.005f, FrontZ + 0.08f}, {Top + 0.005f, FrontZ + 0.34f}, Site.Surface.Grass);
    Band(walk, {Top - 0.08f, FrontZ}, {Top, FrontZ + 0.08f}, ToColor32(WallTop));
    Band(walk, {Top - 0.2f, FrontZ}, {Top - 0.08f, FrontZ}, ToColor32(Wall));
    const float z = FrontZ - 0.012f;
    int count = 0;
    for (float x = Deck.Start + 0.8f; x + 0.5f <= Deck.End; x += 2.2f, ++count)
        AddTriangle(walk, {x, Top - 0.05f, z}, {x + 0.5f, Top - 0.12f, z}, {x, Top - 0.19f, z},
                    ToColor32(count % 2 == 0 ? Site.Colors.Boost : Site.Colors.BoostAlt));
    return walk;
}

MeshLists Ridge::Rock() const
{
    MeshLists rock;
    const Color32 wall = ToColor32(Wall);
    const auto end = [&](float x)
    {
        return std::array{Vec3{x, Top - 0.2f, FrontZ}, Vec3{x, Top - 0.5f, BackZ}, Vec3{x, Top, BackZ},
                          Vec3{x, Top - 0.08f, FrontZ}};
    };
    const auto left = end(Along.From), right = end(Along.To);
    TrackMesh::Face(rock, left[0], right[0], right[1], left[1], ToColor32(Lerp(Wall, WallTop, 0.6f)));
    TrackMesh::Face(rock, left[0], left[1], left[2], left[3], wall);
    TrackMesh::Face(rock, right[0], right[3], right[2], right[1], wall);
    for (int row = 0; row < 4; ++row)
        AddSlabs(rock, row);
    AddIvy(rock);
    return rock;
}

// It hangs over the slabs, which would be a bare wall as high as half the picture.
void Ridge::AddIvy(MeshLists& to) const
{
    constexpr float Hidden = 0.8f; // metres below the walk that its edge hides
    const float z = BackZ - 0.02f;
    const Color32 half = Mix(Site.Surface.GrassDark, Site.Surface.Grass, 0.4f);
    for (float x = Along.From + 0.7f; x < Along.To - 0.7f; x += 1.2f + 2.6f * Hash(1.7f * x))
        for (int strand = 0; strand < 4; ++strand)
        {
            const auto n = static_cast<float>(strand);
            const float foot = x + 0.24f * (n - 1.5f), chance = Hash(3.3f * x + n);
            const float length = std::min(Hidden + 0.5f + 1.5f * chance, Top - Site.Profile.HeightAt(foot) - 0.5f);
            if (length > Hidden)
                AddTriangle(to, {foot - 0.2f, Top - 0.5f, z - 0.01f * n}, {foot + 0.2f, Top - 0.5f, z - 0.01f * n},
                            {foot + 0.1f * (chance - 0.5f), Top - length, z - 0.01f * n},
                            strand % 2 == 0 ? Site.Surface.GrassDark : half);
        }
}

void Ridge::AddSlabs(MeshLists& to, int row) const
{
    const Color32 wall = ToColor32(Wall), light = ToColor32(WallTop);
    const Color32 dark = ToColor32(Darken(Wall, 0.45f));
    const std::array tones = {ToColor32(Lerp(WallTop, Site.Colors.Top, 0.3f)), light, MixExactly(wall, light, 0.6f),
                              MixExactly(wall, light, 0.3f)};
    const auto number = static_cast<float>(row);
    float next = 0;
    for (float from = Along.From - 0.55f * number; from < Along.To - 0.05f; from = next)
    {
        const float chance = Hash(3.1f * number + (1.3f * from + 7 * static_cast<float>(Index)));
        next = from + 0.9f + 1.3f * chance;
        const float low = std::max(from, Along.From), high = std::min(next, Along.To);
        const float foot = std::min(Site.Profile.HeightAt(low), Site.Profile.HeightAt(high)) - 0.3f;
        const float height = Top - 0.4f - foot;
        if (height < 0.3f || high - low < 0.2f)
            continue;
        const float bottom = row == 0 ? 0 : Clamp01(0.25f * number + (Hash(2.3f * from + number) - 0.5f) * 0.05f);
        const float top =
            row == 3 ? 1 : Clamp01(0.25f * (number + 1) + (Hash(2.3f * high + number + 1) - 0.5f) * 0.05f);
        const int tone = TruncateToInt(4 * chance) + (row == 0 ? 3 : row);
        const Color32 face = tones[static_cast<std::size_t>(tone % 4)];
        const float front = BackZ + 0.02f + 0.12f * (3 - number);
        TrackMesh::ChamferSlab(to, {low - 0.04f, high + 0.04f}, {foot + height * bottom - 0.03f, foot + height * top},
                               {front + 0.12f * chance, BackZ + 1.6f}, 0.1f,
                               {row == 0 ? MixExactly(face, dark, 0.2f) : face, light, dark});
        if (row == 1 && chance > 0.55f)
            AddBox(to, {low + 0.2f, high - 0.3f}, {foot + height * top, foot + height * top + 0.06f},
                   {front + 0.18f, BackZ + 0.8f}, Site.Surface.GrassDark, Site.Surface.Grass);
    }
}

MeshLists Ridge::Fence() const
{
    const Color32 side = ToColor32(Site.Colors.DeckSide), top = ToColor32(Site.Colors.DeckTop);
    MeshLists fence;
    for (float x = Deck.Start + 0.3f; x <= Deck.End; x += 2.4f)
        AddBox(fence, {x, x + 0.1f}, {Top, Top + 1}, {BackZ - 0.14f, BackZ - 0.04f}, side, top);
    AddBox(fence, {Deck.Start + 0.3f, Deck.End}, {Top + 0.72f, Top + 0.82f}, {BackZ - 0.13f, BackZ - 0.07f}, side, top);
    return fence;
}
}

bool BuildRidge(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    if (!site.Look.AlpsRoutes)
        return false;
    const Ridge ridge{site, deck, index};
    const std::string number = std::to_string(index);
    site.Spawn("Route_Ridge_" + number, ridge.Walk(), site.Surface.Rock);
    auto& rock = *site.Spawn("Route_RidgeRock_" + number, ridge.Rock(), site.Surface.Rock).Get<MeshRenderer>();
    rock.ReceivesShadows = false;
    // The underside is lit as if it looked at the camera from below.
    std::fill_n(rock.Mesh->Edit().Normals.begin(), 4, Vec3{0, 0.41036466f, -0.9119215f});
    site.Spawn("Route_RidgeFence_" + number, ridge.Fence(), site.Timber());
    return true;
}
}
