#include "Track/Props/TrackPropsView.h"
#include "Core/Track/TrackSpans.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Shapes/TrackMesh.h"

// A breaking wave that carries runners. It is cut open towards the viewer, so that those who run on below stay in
// sight: a band of water that curls at its front, with the swell behind the lanes and a sheet of water on the ground.
// Its deck is level, at the height 0.
namespace Tornik::Track
{
using namespace PropsPalette;

namespace
{
constexpr float HalfDepth = 2.9f;
constexpr float Rise = TrackPropsView::SurfRise;
constexpr float CurlRadius = 0.6f;
constexpr float CurlBack = 0.35f; // of its middle from the front end of the deck

// A cut through the band, from its outer side, which ends in foam, to its inner one.
struct Cut
{
    Vec2 Outer, Inner;
};

// Along the swell behind, the deck, and round the curl.
std::vector<Cut> CutsOf(float half)
{
    constexpr int Slope = 6, Curl = 14;
    constexpr float Thin = 0.3f, Thick = 0.52f, Tip = 0.05f;
    std::vector<Cut> cuts;
    for (int i = 0; i <= Slope; ++i)
    {
        const float part = static_cast<float>(i) / Slope, c = 0.58f + 0.42f * part;
        const float y = (0.5f - 0.5f * std::cos(Pi * c)) * Rise - Rise;
        const Vec2 outer{3.5f * c - 3.4f - half, y};
        cuts.push_back({outer, outer - Vec2{-0.1f * (1 - part), Lerp(Tip, Thin, part)}});
    }
    const float lip = half - CurlBack;
    for (const float part : {0.25f, 0.5f, 0.75f})
        cuts.push_back(
            {{Lerp(0.1f - half, lip, part), 0}, {Lerp(0.1f - half, lip, part), -Lerp(Thin, Thick, part * part)}});
    for (int i = 0; i <= Curl; ++i)
    {
        constexpr float Turn = 285; // degrees
        const float part = static_cast<float>(i) / Curl, angle = (90 - Turn * part) * Radians;
        const Vec2 way{std::cos(angle), std::sin(angle)}, middle{lip, -CurlRadius};
        const float radius = CurlRadius * (1 - 0.38f * part);
        cuts.push_back({middle + way * radius, middle + way * (radius - Lerp(Thick, Tip, std::sqrt(part)))});
    }
    return cuts;
}

// What fills the wave behind the lanes: lit from above, white where it meets the ground.
void AddSwell(MeshLists& to, float half)
{
    constexpr int Pieces = 24;
    constexpr float Z = HalfDepth - 0.25f, Tail = 3.2f, Face = 1.5f; // metres in which it slopes
    const float from = -half - Tail, until = half + 1.1f;
    const auto top = [=](float x)
    { return (SmoothStep((x - from) / Tail) * SmoothStep((until - x) / Face) * 0.97f - 1) * Rise; };
    for (int i = 0; i < Pieces; ++i)
    {
        const float a = Lerp(from, until, static_cast<float>(i) / Pieces),
                    b = Lerp(from, until, static_cast<float>(i + 1) / Pieces);
        const auto band = [&](float low, float high, Color32 above, Color32 below)
        {
            const auto y = [&](float x, float part) { return Lerp(-Rise, top(x), part); };
            TrackMesh::Facing(to, {{a, y(a, high), Z}, {a, y(a, low), Z}, {b, y(b, high), Z}, {b, y(b, low), Z}}, above,
                              below);
        };
        band(0.14f, 1, SurfFace, SeaBody);
        band(0, 0.14f, Foam, Mix(SeaLip, Foam, 0.6f));
    }
}

// Flat on the water, longest along the course.
void AddPatch(MeshLists& to, Vec3 middle, Vec2 half, Color32 color)
{
    const auto at = [=](float x, float z) { return middle + Vec3{x * half.X, 0, z * half.Y}; };
    TrackMesh::Face(to, at(-1, 0), at(-0.4f, 1), at(0.5f, 0.8f), at(1, 0), color);
    TrackMesh::Face(to, at(-1, 0), at(1, 0), at(0.3f, -1), at(-0.6f, -0.7f), color);
}

// It runs before the wave and under it, with foam along its edges and in flakes between them.
void AddSheet(MeshLists& to, float half)
{
    constexpr int Pieces = 26, Flakes = 14;
    constexpr float Before = 5, Behind = 4, Y = 0.04f - Rise;
    const float from = -half - Behind, until = half + Before;
    const auto reach = [=](float z) { return until - 0.12f * z * z + 0.5f * std::sin(2.3f * z) - 0.6f; };
    const Color32 water = Mix(SeaBody, SeaLip, 0.5f);
    for (int i = 0; i < Pieces; ++i)
    {
        const float a = Lerp(-HalfDepth, HalfDepth, static_cast<float>(i) / Pieces),
                    b = Lerp(-HalfDepth, HalfDepth, static_cast<float>(i + 1) / Pieces);
        const auto strip = [&](float back, float front, Color32 color)
        {
            const auto x = [&](float z, float part) { return Lerp(from, reach(z), part); };
            TrackMesh::Face(to, {x(a, back), Y, a}, {x(b, back), Y, b}, {x(b, front), Y, b}, {x(a, front), Y, a},
                            color);
        };
        strip(0, 0.06f, Foam);
        strip(0.06f, 0.9f, water);
        strip(0.9f, 1, Foam);
    }
    for (int i = 0; i < Flakes; ++i)
    {
        const float place = (static_cast<float>(i) + 0.5f) / Flakes, chance = Hash(3.7f * place);
        AddPatch(to, {Lerp(from + 1.5f, until - 2.5f, place), Y + 0.012f, (2 * Hash(9.1f * place) - 1) * 2.4f},
                 {0.5f + 0.8f * chance, 0.1f + 0.12f * chance}, Mix(SeaLip, Foam, 0.2f + 0.5f * chance));
    }
}

// A row of foam across the wave, thicker here and thinner there.
void AddFoam(MeshLists& to, Vec2 middle, float radius)
{
    constexpr TrackMesh::RockColors White{Foam, Foam, Mix(Foam, SeaLip, 0.5f)};
    const int count = CeilToInt(HalfDepth / (1.3f * radius));
    const float step = 2 * HalfDepth / static_cast<float>(count);
    for (int i = 0; i < count; ++i)
    {
        const float seed = middle.X + 0.37f * static_cast<float>(i), size = radius * (0.8f + 0.5f * Hash(seed));
        TrackMesh::RockLump(to, {middle.X, middle.Y, step * (static_cast<float>(i) + 0.5f) - HalfDepth},
                            {size, size, 0.7f * step}, seed, White);
    }
}
}

MeshPtr TrackPropsView::MakeSurfCrest(float deckLength)
{
    struct Band
    {
        float From, To; // of the way inwards
        Color32 Tail, Front;
    };
    const std::array<Band, 3> bands = {{{0, 0.26f, SeaLip, Foam},
                                        {0.26f, 0.66f, SurfFace, Mix(SurfFace, SeaLip, 0.5f)},
                                        {0.66f, 1, SeaBody, Mix(SeaBody, SurfShade, 0.25f)}}};
    constexpr int Strips = 9;
    const float half = deckLength / 2;
    const std::vector<Cut> cuts = CutsOf(half);
    const auto at = [](Vec2 point, float z) { return Vec3{point.X, point.Y, z}; };
    MeshLists crest;
    for (std::size_t i = 0; i + 1 < cuts.size(); ++i)
    {
        const Cut &a = cuts[i], &b = cuts[i + 1];
        const float part = static_cast<float>(i) / static_cast<float>(cuts.size());
        for (const Band& band : bands)
            for (const float side : {-1.0f, 1.0f})
            {
                const Vec3 corners[] = {at(Lerp(a.Outer, a.Inner, band.To), side * HalfDepth),
                                        at(Lerp(a.Outer, a.Inner, band.From), side * HalfDepth),
                                        at(Lerp(b.Outer, b.Inner, band.From), side * HalfDepth),
                                        at(Lerp(b.Outer, b.Inner, band.To), side * HalfDepth)};
                const Color32 color = Mix(band.Tail, band.Front, 1.6f * part);
                TrackMesh::Quad(crest, corners, {color, color, color, color}, side < 0);
            }
        for (int strip = 0; strip < Strips; ++strip) // the foam of its edge runs up in tongues
        {
            const auto z = [](int edge) { return Lerp(-HalfDepth, HalfDepth, static_cast<float>(edge) / Strips); };
            const float tongue = 0.5f + 0.3f * Hash(1.3f * static_cast<float>(strip) + 0.7f);
            const Color32 top = part < tongue ? Mix(SeaBody, SeaLip, 1.2f * part) : Foam;
            TrackMesh::Face(crest, at(a.Outer, z(strip)), at(a.Outer, z(strip + 1)), at(b.Outer, z(strip + 1)),
                            at(b.Outer, z(strip)), top);
        }
        TrackMesh::Face(crest, at(a.Inner, HalfDepth), at(a.Inner, -HalfDepth), at(b.Inner, -HalfDepth),
                        at(b.Inner, HalfDepth), Mix(SeaBody, SurfShade, 0.5f));
    }
    for (const auto& [angle, radius] : {std::pair{75.0f, 0.26f}, {5.0f, 0.36f}})
        AddFoam(crest,
                Vec2{half - CurlBack, -CurlRadius} +
                    Vec2{std::cos(angle * Radians), std::sin(angle * Radians)} * (0.9f * CurlRadius),
                radius);
    AddSwell(crest, half);
    AddSheet(crest, half);
    for (const auto& [x, radius] : {std::pair{0.15f, 0.25f}, {0.7f, 0.36f}}) // where it lands
        AddFoam(crest, {half + x, 0.4f * radius - Rise}, radius);
    return crest.ToMesh("SurfCrest");
}
}
