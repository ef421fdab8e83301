#include "Track/Props/TrackPropsView.h"
#include "Core/Track/TrackSpans.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Shapes/TrackMesh.h"

// A breaking wave that carries runners. Its swell stands behind the lanes and curls over them towards the viewer, so
// that those who run on below stay in sight; a sheet of water runs on the ground. Its deck is level, at the height 0.
namespace Tornik::Track
{
using namespace PropsPalette;

namespace
{
constexpr float HalfDepth = 2.9f;
constexpr float Rise = TrackPropsView::SurfRise;

// Around the wave at one x, from the ground behind it over its crest and the deck, and below them back to the ground.
class Section
{
public:
    static constexpr std::uint32_t Points = 15;
    struct Corner
    {
        float Z, Y;
        Color32 Color;
    };

    Section(float x, float half)
    {
        constexpr float Tail = 3.4f, Face = 1.7f; // metres in which it rises and breaks
        const float whole = x < -half ? 1 - (-half - x) / Tail : x > half ? 1 - (x - half) / Face : 1;
        _height = Rise * (x > half ? std::sqrt(Clamp01(whole)) : SmoothStep(whole));
        _lip = Lerp(Foot - 0.2f, -HalfDepth, SmoothStep(x > half ? 1.25f * whole : whole));
        _foam = Noise(1.1f * x + 3.7f, 0.4f);
        _front = Clamp01((x - half + 0.9f) / 1.4f);
    }

    [[nodiscard]] Corner At(std::uint32_t point) const
    {
        constexpr std::uint32_t Under = 7; // from there on
        const float top = _height - Rise, white = Clamp01(_foam * 1.6f - 0.3f + _front);
        const Color32 deck = Mix(SurfFace, SeaLip, 0.45f + 0.4f * _front), crest = Mix(SeaLip, Foam, 0.4f + white);
        switch (point)
        {
        case 0:
            return {Back, -Rise, SeaBody};
        case 1:
            return {Back - 0.7f, top - 0.3f * _height, SeaBody};
        case 2:
            return {Foot + 0.55f, top + Crest * _height, crest};
        case 3:
            return {Foot + 0.2f, top + 0.6f * Crest * _height, Mix(crest, deck, 0.5f)};
        case 4:
            return {std::max(_lip, Foot - 0.45f), top, deck};
        case 5:
            return {std::min(_lip + 0.35f + 0.7f * _foam, Foot), top, deck};
        case 6:
            return {_lip, top - 0.03f, Mix(SeaLip, Foam, 0.5f + white)};
        default:
            break;
        }
        // It hangs over, hollow, and is white again where it lands.
        const float part = 1 - std::pow(1 - static_cast<float>(point - Under) / (Points - 1 - Under), 1.6f);
        const float down = part * part * part, fringe = 0.1f + 0.22f * _foam;
        const Color32 hollow =
            down < 0.4f ? Mix(SurfFace, SeaBody, 2.5f * down) : Mix(SeaBody, SurfShade, 0.5f * (down - 0.4f));
        return {Lerp(_lip, Foot, 1 - (1 - part) * (1 - part)), Lerp(top - fringe, -Rise, down),
                point == Under        ? Mix(SeaLip, Foam, white)
                : point == Points - 1 ? Foam
                                      : hollow};
    }

private:
    static constexpr float Foot = 2.35f, Back = 4.3f; // behind all lanes
    static constexpr float Crest = 0.12f;             // over the deck, a part of its height

    float _height, _lip, _foam, _front;
};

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

}

MeshPtr TrackPropsView::MakeSurfCrest(float deckLength)
{
    constexpr float Before = 3.4f, Beyond = 1.7f, Step = 0.3f;
    const float half = deckLength / 2;
    const int columns = CeilToInt((deckLength + Before + Beyond) / Step) + 1;
    MeshLists crest;
    for (int i = 0; i < columns; ++i)
    {
        const float x = Lerp(-half - Before, half + Beyond, static_cast<float>(i) / static_cast<float>(columns - 1));
        const Section section(x, half);
        for (std::uint32_t point = 0; point < Section::Points; ++point)
        {
            const auto [z, y, color] = section.At(point);
            crest.Add({x, y, z}, color);
        }
    }
    TrackMesh::JoinGrid(crest, 0, static_cast<std::uint32_t>(columns), Section::Points);
    for (int i = 0; i < 9; ++i) // foam that lies on the deck
    {
        const float place = (static_cast<float>(i) + 0.5f) / 9, chance = Hash(5.3f * place);
        AddPatch(crest, {Lerp(0.8f - half, half - 0.8f, place), 0.012f, Lerp(-2.3f, 1.6f, Hash(2.9f * place))},
                 {0.4f + 0.5f * chance, 0.07f + 0.08f * chance}, Mix(SeaLip, Foam, 0.4f + 0.5f * chance));
    }
    AddSheet(crest, half);
    return crest.ToMesh("SurfCrest");
}
}
