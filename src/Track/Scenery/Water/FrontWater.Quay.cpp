#include "Track/Scenery/Water/FrontWater.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Shapes/TrackMesh.h"

// What a harbour's wall has: weed along the water, fenders, rings, ladders and steps. The course's edge stays free.
namespace Tornik::Track
{
using TrackMesh::AddBox;

namespace
{
constexpr float WallZ = -3.12f; // before the stones that stand out
constexpr Color32 Rubber{58, 54, 66, 255}, Iron{74, 70, 80, 255}, Rope{232, 206, 150, 255};

// Faces the camera, and one sees the wall through it.
void AddHoop(MeshLists& to, Vec3 middle, float radius, float width, Color32 color)
{
    constexpr int Sides = 10;
    const auto at = [&](int k, float r, float z)
    {
        const float angle = 2 * Pi * static_cast<float>(k) / Sides;
        return Vec3{middle.X + r * std::sin(angle), middle.Y + r * std::cos(angle), z};
    };
    const float back = middle.Z + width;
    for (int k = 0; k < Sides; ++k)
    {
        TrackMesh::Face(to, at(k, radius - width, middle.Z), at(k, radius, middle.Z), at(k + 1, radius, middle.Z),
                        at(k + 1, radius - width, middle.Z), color);
        TrackMesh::Face(to, at(k, radius, middle.Z), at(k, radius, back), at(k + 1, radius, back),
                        at(k + 1, radius, middle.Z), Lighten(color, 0.15f));
    }
}

void AddTyre(MeshLists& to, float x, float top)
{
    AddBox(to, Around(x, 0.025f), {top - 0.4f, top - 0.08f}, {WallZ - 0.06f, WallZ}, Rope);
    AddHoop(to, {x, top - 0.6f, WallZ - 0.18f}, 0.27f, 0.14f, Rubber);
}

void AddMooringRing(MeshLists& to, float x, float top)
{
    AddBox(to, Around(x, 0.09f), Around(top - 0.4f, 0.09f), {WallZ - 0.05f, WallZ}, Iron);
    AddHoop(to, {x, top - 0.54f, WallZ - 0.1f}, 0.16f, 0.045f, Iron);
}

void AddLadder(MeshLists& to, float x, float top, float water)
{
    const Extent z{WallZ - 0.12f, WallZ - 0.06f};
    for (const float side : {-0.2f, 0.2f})
        AddBox(to, Around(x + side, 0.03f), {water - 0.2f, top - 0.05f}, z, Iron);
    for (float y = top - 0.25f; y > water; y -= 0.26f)
        AddBox(to, Around(x, 0.2f), Around(y, 0.025f), z, Iron);
}

void AddStairs(MeshLists& to, float x, float top, float water, Color32 stone)
{
    constexpr float Rise = 0.2f, Tread = 0.36f;
    for (float y = top - 0.3f; y > water - Rise; y -= Rise, x += Tread)
        AddBox(to, {x, x + Tread}, {water - 0.3f, y}, {WallZ - 0.5f, WallZ}, Darken(stone, 0.22f),
               Lighten(stone, 0.1f));
}

// Flat rock just over the water, with boulders where it ends.
void AddFootPath(MeshLists& to, const BiomeProfile& look, float x, float level, float reach)
{
    const Color32 soil = ColorOr(look.Course->Soil, {196, 170, 130, 255}),
                  dark = ColorOr(look.Course->StoneDark, {140, 110, 90, 255}),
                  wet = Mix(dark, {52, 70, 72, 255}, 0.55f);
    const Color32 top = Mix(Mix(soil, {176, 170, 150, 255}, 0.5f), dark, 0.25f), side = Mix(top, dark, 0.6f);
    for (float at = x - reach; at < x + reach;)
    {
        const float chance = SeaHash(1.7f * at), width = 0.7f + 1.2f * SeaHash(3.1f * at);
        const float middle = 1 - std::abs(at + width / 2 - x) / (reach + 1);
        const float front = WallZ - 0.3f - (0.4f + 0.9f * chance) * middle,
                    high = level + 0.1f + 0.35f * middle * chance;
        TrackMesh::AddBox(to, {at - 0.05f, at + width + 0.05f}, {level - 0.4f, level + 0.07f}, {front - 0.06f, WallZ},
                          wet);
        TrackMesh::ChamferSlab(to, {at, at + width}, {level - 0.1f, high}, {front, WallZ}, 0.12f,
                               {side, Mix(top, side, 0.6f * chance), dark});
        at += width;
    }
    for (const float end : {-1.0f, -0.82f, 0.95f})
        TrackMesh::RockLump(to, {x + end * (reach + 0.4f), level + 0.05f, WallZ - 0.35f - 0.4f * SeaHash(x + end)},
                            Vec3{0.62f, 0.36f, 0.42f} * (0.7f + 0.5f * SeaHash(x - end)), x + end, {top, side, wet});
}
}

bool FrontWater::HasWall(Extent along) const
{
    constexpr float Step = 0.5f; // a pit is wider
    for (float x = along.From; x < along.To; x += Step)
        if (!_s.Track->HasGround(x))
            return false;
    return _s.Track->HasGround(along.To) && !_s.OnBridge(along.Middle());
}

void FrontWater::AddTideLine(float from, float to, float level)
{
    if (!_s.Track->HasGround(from) || !_s.Track->HasGround(to))
        return;
    const auto top = [&](float x) { return level + 0.1f + 0.2f * Noise(0.7f * x, 5.1f); };
    const Color32 weed = Mix(ColorOr(_s.Look.Course->StoneDark, {120, 110, 96, 255}), {66, 104, 66, 255}, 0.6f);
    TrackMesh::Facing(
        _pieces,
        {{from, top(from), WallZ}, {from, level - 0.1f, WallZ}, {to, top(to), WallZ}, {to, level - 0.1f, WallZ}}, weed,
        Darken(weed, 0.35f));
}

void FrontWater::FitQuay()
{
    constexpr float Apart = 4.5f, Room = 1.5f; // metres
    int number = 0;
    for (float x = std::max(_sheet.Along.From, 0.0f) + Apart; x < std::min(_sheet.Along.To, _s.Track->Length()) - Apart;
         x += Apart + 3 * SeaHash(0.83f * x), ++number)
    {
        const float level = LevelAt(x), top = std::min(_s.Track->HeightAt(x - Room), _s.Track->HeightAt(x + Room));
        const bool isWall = InSpans(_s.Look.Course->AshlarSpans, x / _s.Track->Length()) && HasWall(Around(x, Room)) &&
                            std::abs(_s.Track->SlopeAt(x)) < 0.05f;
        if (!isWall || !Covers(x) || top - level < 0.8f || top - level > 2)
            continue;
        switch (number % 5)
        {
        case 0:
            AddStairs(_pieces, x - 0.7f, top, level, ColorOr(_s.Look.Course->Stone, {190, 180, 160, 255}));
            break;
        case 2:
            AddMooringRing(_pieces, x, top);
            break;
        case 3:
            AddLadder(_pieces, x, top, level);
            break;
        default:
            AddTyre(_pieces, x, top);
            AddTyre(_pieces, x + 0.75f, top);
        }
    }
}

// What rock shows where it falls into the sea, in groups: boulders, a path along the water, scrub that hangs from it.
void FrontWater::DressCliff()
{
    constexpr float Pitch = 17, Reach = 4.2f;
    constexpr TrackMesh::CreeperColors Green{{82, 100, 66, 255}, {112, 130, 80, 255}, {128, 140, 92, 255}},
        Blooming{{82, 100, 66, 255}, {112, 130, 80, 255}, {186, 100, 122, 255}};
    const float end = std::min(_sheet.Along.To, _s.Track->Length()) - Reach;
    for (int number = CeilToInt((std::max(_sheet.Along.From, 0.0f) + Reach) / Pitch);; ++number)
    {
        const float x = (static_cast<float>(number) + 0.4f * SeaHash(static_cast<float>(number))) * Pitch;
        if (x > end)
            return;
        const float top = std::min(_s.Track->HeightAt(x - Reach), _s.Track->HeightAt(x + Reach)), level = LevelAt(x);
        const bool isCliff = !InSpans(_s.Look.Course->AshlarSpans, x / _s.Track->Length()) &&
                             HasWall(Around(x, Reach)) && std::abs(_s.Track->HeightAt(x) - top) < 0.1f;
        if (!isCliff || !Covers(x - Reach) || !Covers(x + Reach) || top - level < 0.7f || top - level > 2.5f)
            continue;
        MeshLists rock;
        if (number % 3 != 1)
            AddFootPath(rock, _s.Look, x, level, Reach * (number % 3 == 0 ? 1 : 0.6f));
        if (number % 3 != 0)
            TrackMesh::Creeper(rock, Around(x, 0.8f * Reach), top - 0.24f, 0.8f, WallZ - 0.06f,
                               number % 2 == 0 ? Blooming : Green);
        AddFoamRing(
            _s.MakeMeshObject("FrontLakeCliff", rock.ToMesh("FrontLakeCliff"), _s.Look.Materials->ApronMaterial),
            level);
    }
}
}
