#include "Track/Scenery/Scenery.h"

#include <ranges>

#include "Engine/Math/Noise.h"
#include "Engine/Render/Renderer.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Villages.h"
#include "Track/Shapes/TrackMesh.h"

// How things sit on uneven ground, and what fills the room below them.
namespace Tornik::Track
{
namespace
{
constexpr float LevelEnough = 0.25f;

}

Extent Scenery::GroundUnder(const Bounds& foot, bool faceLine) const
{
    const float x[] = {foot.Min.X, foot.Center().X, foot.Max.X};
    const float z[] = {foot.Min.Z, faceLine ? foot.Min.Z + 1 : foot.Center().Z, faceLine ? foot.Min.Z : foot.Max.Z};
    Extent ground{std::numeric_limits<float>::max(), std::numeric_limits<float>::lowest()};
    for (const float atX : x)
        for (const float atZ : z)
        {
            const float y = GroundHeight(atX, atZ);
            ground = {std::min(ground.From, y), std::max(ground.To, y)};
        }
    return ground;
}

float Scenery::Seat(Object& object, bool faceLine)
{
    if (!Boxes->ShiftClearOfBoxes(object, faceLine))
        return 0;
    const Bounds foot = WorldBounds(object);
    const auto [low, high] = GroundUnder(foot, faceLine);
    const float by = high + (Look.SnowSeat ? -0.14f : 0.05f) - foot.Min.Y;
    Move(object, {0, by, 0});
    if (high - low < LevelEnough)
        return 0;
    // In deep snow a hut digs itself in, and only its front has to stand free.
    if (Look.SnowSeat && high - low > 0.8f && !faceLine && foot.Size().X < 12)
    {
        Move(object, {0, -by, 0});
        return Seat(object, true);
    }
    const std::size_t stone = _terraces.Stone.Triangles.size(), snow = _terraces.Snow.Triangles.size();
    Underpin(foot, low, high);
    _plinths.push_back({&object, {stone, _terraces.Stone.Triangles.size()}, {snow, _terraces.Snow.Triangles.size()}});
    return high - low;
}

void Scenery::Underpin(const Bounds& foot, float low, float high)
{
    if (Look.SnowSeat || Look.Decor->TurfSeat)
        return SnowSeatMound(foot, low, high);
    const Color32 wall = ColorOr(Look.Course->Wall, {167, 161, 152, 255}),
                  top = ColorOr(Look.Course->WallTop, {201, 195, 184, 255});
    if (Look.Decor->DryStoneSeat)
        return Villages::DryStoneSet(*this, _terraces.Stone, foot, low, high, wall);
    const auto around = [&foot](float by, bool isZ) {
        return isZ ? Extent{foot.Min.Z - by, foot.Max.Z + by} : Extent{foot.Min.X - by, foot.Max.X + by};
    };
    TrackMesh::AddBox(_terraces.Stone, around(0.4f, false), {low - 0.3f, high + 0.06f}, around(0.4f, true), wall, top);
    TrackMesh::AddBox(_terraces.Stone, around(0.52f, false), {high - 0.06f, high + 0.12f}, around(0.52f, true), top);
    TerraceBounds.push_back(
        {{foot.Min.X - 0.52f, low - 0.3f, foot.Min.Z - 0.52f}, {foot.Max.X + 0.52f, high + 0.12f, foot.Max.Z + 0.52f}});
}

void Scenery::SinkToLowest(Object& object)
{
    const Bounds foot = WorldBounds(object);
    const float sunk = foot.Size().X < 8 ? 0.05f : 0.3f;
    Move(object, {0, GroundUnder(foot, false).From - sunk - foot.Min.Y, 0});
}

bool Scenery::SitLoose(Object& object)
{
    constexpr float Steepest = 0.6f, Sunk = 0.28f; // metres
    const Bounds foot = WorldBounds(object);
    const auto [low, high] = GroundUnder(foot, false);
    if (high - low > Steepest)
        return false;
    Move(object, {0, std::max(low, high - Sunk) - foot.Min.Y, 0});
    return true;
}

// A drift around the foot of a building: level with it inside, with the land outside, longer on the lee side.
void Scenery::SnowSeatMound(const Bounds& foot, float low, float high)
{
    constexpr float Room = 0.25f;
    const float reach = std::clamp((high - low + 0.3f) * 1.15f, 0.7f, 3.6f);
    const float lee = 1.35f * reach;
    const Vec2 from{foot.Min.X - Room - reach, foot.Min.Z - Room - reach};
    const Vec2 size{foot.Max.X + Room + lee - from.X, foot.Max.Z + Room + 0.5f * reach - from.Y};
    const float cell = std::max(0.4f, std::max(size.X, size.Y) / 44);
    const auto parts = [cell](float length) { return std::max(CeilToInt(length / cell), 2); };
    const int columns = parts(size.X), rows = parts(size.Y);
    const Color32 snow = ColorOr(Look.Ground->Apron, {238, 242, 248, 255});
    const Color shade = Look.Ground->HillMidB.A > 0 ? Color(Look.Ground->HillMidB) : Color{0.62f, 0.7f, 0.84f, 1};
    const Color32 shaded = MixExactly(snow, ToColor32(shade), 0.55f);
    const Vec3 middle = foot.Center();
    const float top = high + 0.04f;

    MeshLists& to = _terraces.Snow;
    const std::uint32_t first = to.Next();
    std::vector<bool> isRim;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column)
        {
            const float x = from.X + size.X * static_cast<float>(column) / static_cast<float>(columns);
            const float z = from.Y + size.Y * static_cast<float>(row) / static_cast<float>(rows);
            const float wobble = Noise(0.1f * middle.X + 1.3f * std::atan2(z - middle.Z, x - middle.X), 2.9f);
            const Vec2 out{std::max({foot.Min.X - Room - x, x - foot.Max.X - Room, 0.0f}),
                           std::max({foot.Min.Z - Room - z, z - foot.Max.Z - Room, 0.0f})};
            const float side = z > foot.Max.Z ? 0.5f * reach : x > foot.Max.X ? lee : reach;
            const float part = Clamp01(Length(out) / (side * (0.8f + 0.4f * wobble)));
            const float ground = GroundHeight(x, z) - 0.04f;
            const float slope = SmoothStep(part);
            const float crest = top + 0.24f * (1 - Clamp01(2.5f * part)) * (x > foot.Max.X ? 1.4f : 1.0f);
            const float y = Lerp(crest, ground, slope) + 0.06f * std::sin(Pi * part) * Noise(0.7f * x, 0.7f * z + 5);
            const float dark =
                Clamp01(1.6f * slope) * (1 - SmoothStep((slope - 0.7f) / 0.3f)) * (z < foot.Min.Z ? 0.6f : 0.4f);
            to.Add({x, std::max(ground, y), z}, Mix(snow, shaded, dark));
            isRim.push_back(part >= 0.999f);
        }
    const auto stride = static_cast<std::uint32_t>(columns + 1);
    for (std::uint32_t row = 0; row < static_cast<std::uint32_t>(rows); ++row)
        for (std::uint32_t column = 0; column + 1 < stride; ++column)
        {
            const std::uint32_t a = row * stride + column, above = a + stride;
            if (isRim[a] && isRim[a + 1] && isRim[above] && isRim[above + 1])
                continue;
            to.AddTriangle(first + a, first + above, first + a + 1);
            to.AddTriangle(first + a + 1, first + above, first + above + 1);
        }
    TerraceBounds.push_back(
        {{foot.Min.X - Room, low - 0.3f, foot.Min.Z - Room}, {foot.Max.X + Room, top, foot.Max.Z + Room}});
}

void Scenery::FlushTerraces()
{
    const auto erase = [](MeshLists& from, const Plinth::Part& part)
    {
        const auto at = from.Triangles.begin();
        from.Triangles.erase(at + static_cast<std::ptrdiff_t>(part.From), at + static_cast<std::ptrdiff_t>(part.To));
    };
    for (const Plinth& plinth : _plinths | std::views::reverse) // from the last on, so that the others stay in place
        if (!plinth.Bears || plinth.Bears->IsDestroyed() || !plinth.Bears->IsActive())
        {
            erase(_terraces.Stone, plinth.Stone);
            erase(_terraces.Snow, plinth.Snow);
        }
    _plinths.clear();
    const auto flush = [this](MeshLists& lists, const char* name, const MaterialPtr& material)
    {
        if (!lists.Triangles.empty())
            MakeMeshObject(name, lists.ToMesh(name), material);
        lists = {};
    };
    flush(_terraces.Snow, "SnowSeats", Look.Materials->ApronMaterial);
    flush(_terraces.Stone, "Terraces", Look.Materials->RockMaterial);
}
}
