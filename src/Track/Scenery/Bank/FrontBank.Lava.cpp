/*
 * Builds the lumps of stone and moss, the columns and the pool that stand in groups around an x on
 * the bank, and the ripples along an extent. Cushions and lobes go through AddCushion, which, like
 * the columns, asks Footing how much height the view leaves and drops what would be too low. A
 * pool wants nearly level ground and hands over to the lobes where it finds none. Places and sizes
 * are derived from the position through Hash and Noise, with nothing kept between calls. A smaller
 * z is nearer to the viewer.
 */
#include "Track/Scenery/Bank/FrontBank.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/FrontPieces.h"

// The groups on Iceland's moss: lobes of lava, basalt columns and warm pools.
namespace Tornik::Track
{
namespace
{
// Moves the palette up by one place: the top's colour becomes the side's, so the whole lump looks
// overgrown and not just its cap.
TrackMesh::RockColors MossOf(const TrackMesh::RockColors& rock)
{
    return {Lighten(rock.Top, 0.1f), rock.Top, Mix(rock.Top, rock.Dark, 0.5f)};
}
}

// So much of a height as the view over the course's edge leaves room for; none where the bank is open.
std::optional<Vec3> FrontBank::Footing(float x, float z, float& height) const
{
    constexpr float Least = 0.12f;
    const auto ground = OnGround(x, z);
    if (!ground)
        return std::nullopt;
    // The cut height goes back to the caller even if there is no footing, so it counts only
    // together with a result. For 0.5 wanted on ground at 2.0, a limit of 2.3 leaves 0.3; a limit
    // of 2.1 leaves 0.1, which is below Least.
    height = std::min(height, HighestAt(x, z) - ground->Y);
    return height < Least ? std::nullopt : ground;
}

// Grows out of a slope without showing its underside.
void FrontBank::AddCushion(MeshLists& to, float x, float z, Vec3 half, const TrackMesh::RockColors& colors) const
{
    constexpr float Beside = 0.4f;
    // Footing lowers half.Y in this method's own copy, so whatever uses the height has to come
    // after this call.
    const auto foot = Footing(x, z, half.Y), left = OnGround(x - Beside, z), right = OnGround(x + Beside, z),
               before = OnGround(x, z - Beside);
    if (!foot || !left || !right || !before)
        return;
    // Lets the lump into the ground by as much as the slope falls over its half width, and over
    // its depth only where the ground drops towards the viewer. With half.X 0.5, 0.16 between left
    // and right and a level depth, that is 0.05 + 0.5 * 0.16 / 0.8 = 0.15. The height grows by the
    // same amount, so foot plus half.Y stays the top.
    const float sink = 0.05f + half.X * std::abs(right->Y - left->Y) / (2 * Beside) +
                       half.Z * std::max(foot->Y - before->Y, 0.0f) / Beside;
    FrontPieces::AddCushion(to, *foot - Vec3{0, sink, 0}, {half.X, half.Y + sink, half.Z}, x, colors);
}

// Round and low, the large ones in the middle: moss, or the scrub of a coast.
void FrontBank::AddCushions(MeshLists& to, float x, const TrackMesh::RockColors& colors) const
{
    constexpr int Count = 7;
    const TrackMesh::RockColors shaded{colors.Side, Mix(colors.Side, colors.Dark, 0.4f), colors.Dark};
    for (int i = 0; i < Count; ++i)
    {
        const float aside = GroupReach * (2 * Hash(x, i) - 1), chance = Hash(x, i + 20);
        // The 1 added to GroupReach keeps a lump at the group's very edge from losing its whole
        // size.
        const float size = (1 - std::abs(aside) / (GroupReach + 1)) * chance;
        AddCushion(to, x + aside, -4.6f - 0.3f * static_cast<float>(i),
                   {0.4f + 0.7f * size, 0.2f + 0.3f * size, 0.35f + 0.25f * chance}, i % 3 == 0 ? shaded : colors);
    }
}

// Lobes that ran over one another and froze, the high ones behind, with moss on some and beside them.
void FrontBank::AddPillows(MeshLists& to, float x) const
{
    constexpr int Lobes = 11;
    const Color32 stone = Mix(_rock.Side, _rock.Dark, 0.35f);
    const TrackMesh::RockColors bare{Mix(stone, _rock.Side, 0.6f), stone, _rock.Dark},
        mossy{_rock.Top, Mix(_rock.Top, stone, 0.4f), _rock.Dark};
    for (int i = 0; i < Lobes; ++i)
    {
        const float chance = Hash(x, i), row = static_cast<float>(i) / (Lobes - 1); // from behind to the viewer
        // The lobes behind spread over 0.55 of GroupReach and those in front over 0.9, so the
        // group widens towards the viewer.
        const float aside = (Hash(x, i + 20) * 2 - 1) * GroupReach * (0.55f + 0.35f * row);
        const float middle = 1 - std::abs(aside) / (GroupReach + 1);
        const bool isMoss = chance > 0.68f;
        // Moss stays flat wherever it lies, while bare stone rises towards the middle: at middle 1
        // and chance 0.5 a lobe is 0.68 high.
        const float height = (isMoss ? 0.2f : 0.28f + 0.4f * middle) * (0.8f + 0.4f * chance);
        AddCushion(to, x + aside, -4.3f - 2.1f * row, {0.45f + 0.55f * Hash(x, i + 40), height, 0.4f + 0.2f * chance},
                   isMoss       ? MossOf(_rock)
                   : i % 3 == 0 ? mossy
                                : bare);
    }
}

// The tops of columns that the sea of lava left standing, in steps of one height.
void FrontBank::AddColumns(MeshLists& to, float x) const
{
    constexpr float Radius = 0.34f, Step = 0.13f;
    constexpr int Rows = 4, Half = 5;
    const float slant = 3 * Hash(x, 3) - 1.5f;
    const Color32 side = Mix(_rock.Side, _rock.Dark, 0.3f), light = Mix(_rock.Side, {190, 186, 200, 255}, 0.08f);
    for (int row = 0; row < Rows; ++row)
        for (int k = -Half; k <= Half; ++k)
        {
            const float n = static_cast<float>(k), m = static_cast<float>(row);
            // The hexagons point a corner along z, so columns in a row stand about the square root
            // of 3 radii apart and rows 1.5 radii. Odd rows move by half a column, or they would
            // not interlock.
            const float cx = x + (n + (row % 2 != 0 ? 0.5f : 0)) * Radius * 1.74f, cz = -4.5f - m * Radius * 1.5f;
            // Grows from the group's axis to the sides and towards the viewer; slant lets the axis
            // cross the rows obliquely.
            const float part = std::abs(n + slant * (m - 1.5f)) / (Half + 1) + 0.18f * m, chance = Hash(cx, row);
            // Whole steps let neighbours share a level: with chance 0.5, part 0 gives 5 steps or
            // 0.65, and part 0.5 gives 2.5, rounded to 3 steps or 0.39. One step of 0.13 just
            // passes Footing's least height, zero steps don't. Footing may still cut the result to
            // something between two steps.
            float height = Step * std::round((1 - part) * 5 + 2.4f * (chance - 0.5f));
            const auto foot = Footing(cx, cz, height);
            if (!foot || part > 0.75f + 0.5f * chance)
                continue;
            std::array<Vec3, 6> top;
            for (std::size_t i = 0; i < top.size(); ++i)
            {
                const float angle = (static_cast<float>(i) + 0.5f) * Pi / 3;
                top[i] = {cx + Radius * std::cos(angle), foot->Y + height, cz + Radius * std::sin(angle)};
            }
            const Color32 cap = Hash(cx, row + 9) < 0.25f ? _rock.Top : Mix(light, side, 0.5f * chance);
            // The hexagon is two quads that share the edge between corners 2 and 5.
            TrackMesh::Face(to, top[2], top[1], top[0], top[5], cap);
            TrackMesh::Face(to, top[2], top[5], top[4], top[3], cap);
            // The foot is measured at the centre only, so the sides reach 0.25 below it in case
            // the ground is lower at the corners.
            const Vec3 down{0, height + 0.25f, 0};
            for (const auto& [a, b, shade] : {std::tuple{2, 3, 0.0f}, {3, 4, 0.15f}, {4, 5, 0.5f}})
            {
                const Vec3 left = top[static_cast<std::size_t>(a)], right = top[static_cast<std::size_t>(b)];
                const Color32 color = Mix(side, _rock.Dark, shade);
                TrackMesh::Facing(to, {left, left - down, right, right - down}, color, Mix(color, _rock.Dark, 0.6f));
            }
        }
}

// Warm water in a rim of ochre; where a volcano breaks out, embers under a crust.
void FrontBank::AddPool(MeshLists& to, float x) const
{
    constexpr std::uint32_t Points = 18;
    constexpr float Z = -5.7f, MostSlope = 0.25f;
    const auto left = OnGround(x - 2, Z), right = OnGround(x + 2, Z), middle = OnGround(x, Z);
    if (!left || !right || !middle || std::abs(left->Y - right->Y) > MostSlope)
        return AddPillows(to, x);
    const bool isHot = _look.Backdrop == BackdropKind::Volcano;
    const Color32 ground = ToneAt(*middle);
    struct Ring
    {
        float Size;
        Color32 Color;
    };
    // Both choices need the same number of rings, since the conditional has to yield one array
    // type.
    const std::array rings = isHot ? std::array{Ring{1, Mix(ground, _rock.Dark, 0.6f)},
                                                Ring{0.62f, Mix(PropsPalette::EmberCool, ground, 0.6f)},
                                                Ring{0.36f, Mix(PropsPalette::EmberHot, ground, 0.45f)}}
                                   : std::array{Ring{1, Mix(ground, {196, 146, 92, 255}, 0.55f)},
                                                Ring{0.8f, {104, 168, 164, 255}}, Ring{0.56f, {66, 136, 146, 255}}};
    // The surface is level, so it takes the highest of the three points, or the ground would show
    // through at one of them.
    const float level = std::max({left->Y, right->Y, middle->Y});
    for (std::size_t i = 0; i < rings.size(); ++i)
    {
        // Has to be read before the centre is added: the fan below counts on the centre at this
        // index and the 18 rim points right after it.
        const std::uint32_t first = to.Next();
        const float y = level + 0.03f + 0.012f * static_cast<float>(i);
        to.Add({x, y, Z}, rings[i].Color);
        for (std::uint32_t k = 0; k < Points; ++k)
        {
            const float angle = static_cast<float>(k) * 2 * Pi / Points;
            // Noise gets the angle but not the ring, so the three outlines are one shape in three
            // sizes and don't cross.
            const float out = rings[i].Size * (0.8f + 0.4f * Noise(x + 1.3f * std::cos(angle), 1.3f * std::sin(angle)));
            to.Add({x + 2.5f * out * std::cos(angle), y, Z + 0.85f * out * std::sin(angle)}, rings[i].Color);
        }
        for (std::uint32_t k = 0; k < Points; ++k)
            to.AddTriangle(first, first + 1 + (k + 1) % Points, first + 1 + k);
    }
}

// Wind has combed the bare ground.
void FrontBank::AddRipples(MeshData& to, Extent along) const
{
    constexpr float Length = 0.5f, Over = 0.02f;
    constexpr int Pieces = 9;
    for (int line = 0; line < 5; ++line)
    {
        const auto n = static_cast<float>(line);
        const float start = (along.From + along.To - Length * Pieces) / 2 + 3 * (Hash(along.From, line) - 0.5f);
        const auto at = [&](int piece, float width)
        {
            const float x = start + Length * static_cast<float>(piece), part = static_cast<float>(piece) / Pieces;
            // The width vanishes where part is 0 or 1, so a ripple is pointed at both ends and
            // about 0.12 wide in its middle.
            return OnGround(x, -4.3f - 0.52f * n + 0.12f * std::sin(1.1f * x + n) - width * part * (1 - part), Over);
        };
        for (int i = 0; i < Pieces; ++i)
        {
            const auto a = at(i, 0), b = at(i + 1, 0), c = at(i + 1, 0.5f), d = at(i, 0.5f);
            if (a && b && c && d)
                AddQuad(to, {*a, *b, *c, *d}, Lighten(ToneAt(*a), 0.07f));
        }
    }
}
}
