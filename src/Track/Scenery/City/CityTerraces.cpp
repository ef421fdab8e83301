/*
 * Builds the stepped ground beside the course and the water that cuts into it. BuildTerraceApron
 * drives the work: it turns course heights into flat levels, stores them in Scenery.City, derives
 * the quays from those levels, then paints land, water and rails from both. The order matters,
 * since a quay's water is set below the lowest terrace along it, and the painter cuts the land
 * where quays begin and end. TerraceY and BuildQuayWall read the same stored state, so they belong
 * after it; with no terraces stored, the first returns nothing and the second follows the plain
 * apron height.
 */
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/City/MeshPieces.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

// The city's ground: level squares that step with the course, each with a wall to the next one, and quays where the
// sea comes up to the street.
namespace Tornik::Track::CityScenery
{
namespace
{
using Level = CityPlan::Level;
using Quay = CityPlan::Quay;

constexpr float Overlap = 60; // of the land, at both ends
// Half the height of the kerb's coping: Kerb goes this far above and below the ground line, so its
// face is 0.28 tall.
constexpr float CopingHeight = 0.14f;
constexpr float CopingOut = 0.07f;
constexpr float QuayZ = 8;       // where an open quay ends
constexpr float QuayDrop = 1.1f; // from there to the water
// Walls and quay faces go down this far below the water level, so that their lower edge is hidden
// under the surface.
constexpr float UnderWater = 0.4f;

// Terrace ground is not quite flat. At the near edge it lies 0.06 under the level, with no noise,
// so the kerb there runs straight. Towards the far edge it rises by up to 0.3 and the noise gains
// weight. The noise depends on x and z but not on the level, so two squares that meet at one x
// differ by exactly their levels.
float LevelY(const Scenery& s, float x, float z, float level)
{
    // Clamped, so a z beyond the apron, such as that of the quay wall, takes the height of its
    // nearer edge.
    const float back = Clamp01((z - Scenery::ApronNear) / (s.ApronFar() - Scenery::ApronNear));
    return level - 0.06f + 0.3f * back * back + back * (Noise(0.045f * x + 11, 0.08f * z) - 0.5f) * 0.16f;
}

// The highest of the course around there, so that no step of it stands over its square.
float TrackTop(const Scenery& s, float x)
{
    float top = std::numeric_limits<float>::lowest();
    // The samples reach 1.5 to both sides, further than the one-unit step of ComputeTerraces, so a
    // peak of the course between two of its positions still counts. Positions off the course are
    // clamped to its ends; s.Track must be set.
    for (const float by : {-1.5f, -0.75f, 0.0f, 0.75f, 1.5f})
        top = std::max(top, s.CourseHeight(std::clamp(x + by, 0.0f, s.Track->Length())));
    return top;
}

// Walks the range in steps of one and keeps the highest and lowest height since the square began.
// A square takes its highest point as its level, so the course does not rise through it.
std::vector<Level> ComputeTerraces(const Scenery& s, float from, float to)
{
    constexpr float Rise = 1; // of the course, that begins another square
    constexpr float Shortest = 3;
    std::vector<Level> terraces;
    constexpr float Nothing = std::numeric_limits<float>::lowest();
    float start = from, top = Nothing, low = std::numeric_limits<float>::max();
    for (float x = from; x <= to; ++x)
    {
        const float height = std::max(s.Height(x), TrackTop(s, x));
        float newTop = std::max(top, height);
        low = std::min(low, height);
        // The spread counts both climbs and falls. With heights 0, 0.4, 0.8, 1.2 at x = 0 to 3,
        // the spread at 3 is 1.2 and the length 3, so a square from 0 to 3 at level 0.8 is closed
        // and the next starts at 1.2. A spread that comes too early waits until the square is 3
        // long.
        if (newTop - low > Rise && x - start >= Shortest)
        {
            // The old top, not newTop: the height at x already belongs to the next square.
            terraces.push_back({start, x, top});
            start = x;
            newTop = low = height;
        }
        top = newTop;
    }
    // The last square has no successor to close it. It runs on past the scanned range, so a
    // position a little beyond still finds a level.
    terraces.push_back({start, to + Overlap, top});
    return terraces;
}

float LowestTerrace(const Scenery& s, float from, float to)
{
    float lowest = std::numeric_limits<float>::max();
    // Squares are at least 3 long, so a step of 2 cannot jump over one that lies inside the range.
    // With from above to, the loop does not run and the result is the largest float.
    for (float x = from; x <= to; x += 2)
        lowest = std::min(lowest, s.City.TerraceLevel(x));
    return lowest;
}

// Turns the shares of the level's length in the look into positions: 0.75 of a level 400 long is x
// = 300. Spans are appended, so the list is expected to be empty before.
void CollectQuays(Scenery& s)
{
    constexpr float Shortest = 4;
    const BiomeProfile& look = s.Look;
    // A list may be shorter than the list of spans; a missing entry, or one of zero or less, takes
    // the default.
    const auto entry = [](const std::vector<float>& list, std::size_t i, float otherwise)
    { return i < list.size() && list[i] > 0 ? list[i] : otherwise; };
    if (look.City->QuayOpenFrom > 0)
    {
        s.City.QuayOpenX = look.City->QuayOpenFrom * s.LevelLength;
        // The upper bound never falls below the start, so at least one terrace is sampled even
        // when the quay opens past the end of the scenery.
        s.City.QuayWaterY = LowestTerrace(s, s.City.QuayOpenX, std::max(s.To, s.City.QuayOpenX)) - QuayDrop;
    }
    for (std::size_t i = 0; i < look.City->QuayOpenSpans.size(); ++i)
    {
        const float from = look.City->QuayOpenSpans[i].X * s.LevelLength,
                    to = look.City->QuayOpenSpans[i].Y * s.LevelLength;
        // Spans under 4 long are dropped. The edge stays at least 1 short of the far end of the
        // apron, which leaves Side some wall to build at both ends.
        if (to - from >= Shortest)
            s.City.QuaySpans.push_back({from, to,
                                        LowestTerrace(s, from, to) - entry(look.City->QuaySpanDrop, i, QuayDrop),
                                        std::min(entry(look.City->QuaySpanEdgeZ, i, QuayZ), s.ApronFar() - 1)});
    }
}

// Collects the land, kerbs, steps and quay walls in one mesh, which Build hands over at its end.
// Meant for a single Build, after terraces and quays are stored.
class Painter
{
public:
    explicit Painter(Scenery& s)
        : _s(s), _wall(Mix(ToColor32(s.Look.Course->Wall), {120, 104, 90, 255}, 0.22f)),
          _joint(Mix(_wall, {60, 50, 44, 255}, 0.5f)), _cap(ToColor32(s.Look.Course->WallTop))
    {
    }

    void Build()
    {
        const std::vector<Level>& terraces = _s.City.Terraces;
        for (std::size_t i = 0; i < terraces.size(); ++i)
        {
            const Level& here = terraces[i];
            const float end = std::min(here.To, _s.To);
            // Strips are at most 4 long and clipped to the scenery, as the squares reach beyond
            // it. The 0.01 keeps rounding from leaving a sliver at the end.
            for (float x = std::max(here.From, _s.From); x < end - 0.01f;)
            {
                const float to = std::min(x + 4, end);
                if (IsBare((x + to) / 2))
                {
                    x = to;
                    continue;
                }
                Loading::Pause();
                // A strip must lie wholly inside or outside a quay, because Ground picks its rows
                // once for the whole strip. With a span from 9.5, a strip from 8 to 12 becomes 8
                // to 9.5, and the next one starts at 9.5.
                const float cut = Cut(x, to);
                Ground(x, cut, here.Y);
                x = cut;
            }
            if (i + 1 < terraces.size() && here.To > _s.From && here.To < _s.To && !IsBare(here.To))
                Step(here.To, here.Y, terraces[i + 1].Y);
        }
        // The open quay runs on to the end, so it has one side wall where a span has two.
        if (_s.City.QuayOpenX < _s.To)
            Side(_s.City.QuayOpenX, 1, _s.City.QuayWaterY, QuayZ);
        for (const Quay& quay : _s.City.QuaySpans)
        {
            Side(quay.From, 1, quay.WaterY, quay.EdgeZ);
            Side(quay.To, -1, quay.WaterY, quay.EdgeZ);
        }
        MakePieces(_s, "Apron", _mesh, _s.Look.Materials->RockMaterial);
    }

private:
    [[nodiscard]] bool IsBare(float x) const { return _s.OnBridge(x) || _s.InGalata(x); }
    [[nodiscard]] Vec3 At(float x, float z, float level, float lift = 0) const
    {
        return {x, LevelY(_s, x, z, level) + lift, z};
    }

    // Where a quay begins or ends on the way.
    [[nodiscard]] float Cut(float from, float to) const
    {
        const auto cutAt = [&](float x)
        {
            // Each hit shortens the strip, so the nearest cut wins whatever the order of the
            // quays. A cut at the strip's own start is left out, as it would give an empty strip
            // and Build would stop advancing.
            if (x > from && x < to)
                to = x;
        };
        cutAt(_s.City.QuayOpenX);
        for (const Quay& quay : _s.City.QuaySpans)
        {
            cutAt(quay.From);
            cutAt(quay.To);
        }
        return to;
    }

    // The z lines between which ground and steps are laid, in rising order. On a quay they end at
    // its edge, and lines less than 1 before the edge are dropped to avoid thin quads: an edge at
    // 8 keeps 5.5 but not 9.
    [[nodiscard]] std::vector<float> Rows(float x) const
    {
        const float far = _s.ApronFar();
        if (!_s.City.InQuayOpen(x))
            return {Scenery::ApronNear, 5.5f, 9, 14, std::min(far - 3, 21.0f), far};
        const float edge = _s.City.QuayEdgeAt(x);
        std::vector<float> rows = {Scenery::ApronNear};
        for (const float row : {5.5f, 9.0f, 13.0f, 17.0f})
            if (row < edge - 1)
                rows.push_back(row);
        rows.push_back(edge);
        return rows;
    }

    [[nodiscard]] Color32 Tone(float x, float z) const { return _s.ApronTone(x, z); }

    void Ground(float x0, float x1, float level)
    {
        // Probed slightly inside the strip, since x0 may lie exactly on the line where a quay
        // begins or ends.
        const std::vector<float> rows = Rows(x0 + 0.01f);
        for (std::size_t i = 0; i + 1 < rows.size(); ++i)
        {
            const float z0 = rows[i], z1 = rows[i + 1];
            AddQuad(_mesh, {At(x0, z0, level), At(x0, z1, level), At(x1, z1, level), At(x1, z0, level)},
                    {Tone(x0, z0), Tone(x0, z1), Tone(x1, z1), Tone(x1, z0)});
        }
        if (_s.City.InQuayOpen(x0 + 0.01f))
            QuayEdge(x0, x1, level);
        Kerb(At(x0, Scenery::ApronNear, level), At(x1, Scenery::ApronNear, level));
    }

    void Kerb(Vec3 a, Vec3 b)
    {
        constexpr float Skirt = 6;
        constexpr float Wide = 0.35f;
        constexpr Vec3 Back{0, 0, -1};
        // A positive amount lowers the point and a negative one raises it; out shifts it in z,
        // with negative values standing out from the wall.
        const auto down = [](Vec3 p, float by, float out = 0) { return Vec3{p.X, p.Y - by, p.Z + out}; };
        AddQuad(_mesh, {down(a, CopingHeight), down(b, CopingHeight), down(b, Skirt), down(a, Skirt)}, _wall, Back);
        AddQuad(_mesh,
                {down(a, -CopingHeight, -CopingOut), down(b, -CopingHeight, -CopingOut),
                 down(b, CopingHeight, -CopingOut), down(a, CopingHeight, -CopingOut)},
                {_cap, _cap, _joint, _joint}, Back);
        AddQuad(_mesh,
                {down(a, -CopingHeight, -CopingOut), down(a, -CopingHeight, Wide), down(b, -CopingHeight, Wide),
                 down(b, -CopingHeight, -CopingOut)},
                _cap);
    }

    // The wall between two squares, facing the lower one, with a cap on its upper edge. With left
    // 3 and right 1.5 it faces +X and is 1.8 tall: 1.5 of difference and 0.3 sunk into the lower
    // ground.
    void Step(float x, float left, float right)
    {
        // A difference in height too small to be worth a wall. The name hides the type Level
        // inside this method.
        constexpr float Level = 0.05f;
        constexpr float Sunk = 0.3f;
        if (std::abs(left - right) < Level)
            return;
        const float side = left > right ? 1 : -1;
        const float high = std::max(left, right), low = std::min(left, right);
        const Vec3 out{side, 0, 0};
        std::vector<float> rows = Rows(x);
        if (side < 0)
            std::ranges::reverse(rows); // its ink would lie over a wall whose corners run the other way
        // The cap reaches 0.3 back over the higher square and 0.07 out past the wall, whichever
        // side is lower.
        const float inside = x - 0.3f * side, edge = x + CopingOut * side;
        for (std::size_t i = 0; i + 1 < rows.size(); ++i)
        {
            const Vec3 top0 = At(x, rows[i], high), top1 = At(x, rows[i + 1], high);
            const auto moved = [](Vec3 p, float toX, float lift) { return Vec3{toX, p.Y + lift, p.Z}; };
            AddQuad(_mesh, {top0, top1, At(x, rows[i + 1], low, -Sunk), At(x, rows[i], low, -Sunk)},
                    {_wall, _wall, _joint, _joint}, out);
            AddQuad(_mesh,
                    {moved(top0, inside, 0.06f), moved(top1, inside, 0.06f), moved(top1, edge, 0.06f),
                     moved(top0, edge, 0.06f)},
                    _cap);
            AddQuad(_mesh,
                    {moved(top0, edge, 0.06f), moved(top1, edge, 0.06f), moved(top1, edge, -CopingHeight),
                     moved(top0, edge, -CopingHeight)},
                    {_cap, _cap, _joint, _joint}, out);
        }
    }

    // The raised lip of the quay and its face down into the water. The lip stands 0.08 out over
    // the edge, which is also where the foam line in Water begins.
    void QuayEdge(float x0, float x1, float level)
    {
        constexpr float Wide = 0.45f;
        constexpr float Out = 0.08f;
        constexpr float Lift = 0.1f;
        const float z = _s.City.QuayEdgeAt(x0 + 0.01f), foot = _s.City.QuayWaterAt(x0 + 0.01f) - UnderWater;
        const float y0 = At(x0, z, level).Y, y1 = At(x1, z, level).Y;
        const Vec3 near0{x0, y0 + Lift, z - Wide}, near1{x1, y1 + Lift, z - Wide};
        const Vec3 far0{x0, y0 + Lift, z + Out}, far1{x1, y1 + Lift, z + Out};
        AddQuad(_mesh, {near0, far0, far1, near1}, _cap);
        AddQuad(_mesh, {near0, near1, {x1, y0 - 0.02f, z - Wide}, {x0, y0 - 0.02f, z - Wide}},
                {_cap, _cap, _joint, _joint}, {0, 0, -1});
        AddQuad(_mesh, {far1, far0, {x0, foot, far0.Z}, {x1, foot, far1.Z}}, _joint, {0, 0, 1});
    }

    // The wall of a square that ends at the water, which lies behind it (1) or before it (-1).
    void Side(float x, float side, float water, float from)
    {
        // Half a unit to the landward side, because at x itself the level could be that of the
        // square across the line.
        const float level = _s.City.TerraceLevel(x - 0.5f * side);
        for (float z = from; z < _s.ApronFar(); z += 3)
        {
            float near = z, far = std::min(z + 3, _s.ApronFar());
            // Swapping the ends turns the order of the corners, so the wall faces the water on
            // this side too.
            if (side < 0)
                std::swap(near, far);
            AddQuad(
                _mesh,
                {At(x, near, level), At(x, far, level), {x, water - UnderWater, far}, {x, water - UnderWater, near}},
                {_wall, _wall, _joint, _joint}, {side, 0, 0});
        }
    }

    Scenery& _s;
    const Color32 _wall, _joint, _cap;
    MeshData _mesh;
};

// Water before the street, with a pale line along the quay. Further out it becomes the sea.
void Water(Scenery& s, const char* name, const Quay& quay)
{
    constexpr float Width = 12;
    const bool hasSea = s.Look.Backdrop == BackdropKind::Sea;
    // Reaches slightly past the near line of the sea, or past the far shore, so that no gap opens
    // at the seam.
    const float far = hasSea                       ? WaterScenery::SeaNearZ(s) + 0.1f
                      : s.Look.City->FarShoreZ > 0 ? s.Look.City->FarShoreZ + 1
                                                   : 300;
    // With a sea, the far edge takes the sea's own level at that x and the surface slopes gently
    // between the two. The colour then stays the same throughout, so the join does not show.
    const auto farY = [&](float x) { return hasSea ? WaterScenery::SeaLevel(s, x) : quay.WaterY; };
    const Color32 near = ToColor32(s.Look.Waters->BackdropA),
                  deep = hasSea ? near : ToColor32(s.Look.Waters->BackdropB);
    const Color32 foam = ColorOr(s.Look.Waters->BackdropC, Lighten(near, 0.5f));
    MeshData water;
    for (float x = quay.From; x < quay.To; x += Width)
    {
        // The foam line lies 0.02 above the water so that the two surfaces do not flicker through
        // each other.
        const float to = std::min(x + Width, quay.To), y = quay.WaterY, line = y + 0.02f, z = quay.EdgeZ;
        AddQuad(water, {{x, y, z}, {x, farY(x), far}, {to, farY(to), far}, {to, y, z}}, {near, deep, deep, near});
        AddQuad(water, {{x, line, z + 0.08f}, {x, line, z + 1.3f}, {to, line, z + 1.3f}, {to, line, z + 0.08f}},
                {foam, near, near, foam});
    }
    s.MakeMeshObject(name, std::move(water), s.Look.Materials->WaterMaterial);
}

// A rail along the water, open here and there, with posts for the boats in its gaps.
void PlaceRails(Scenery& s, const Quay& quay)
{
    constexpr float Module = 2.05f;
    constexpr float FromEdge = 0.55f;
    if (s.InGalata((quay.From + quay.To) / 2)) // the bridge has its own
        return;
    const float end = std::min(quay.To, s.LevelLength);
    for (float x = std::max(quay.From, 0.0f) + 2; x < end - 2;)
    {
        const float z = quay.EdgeZ - FromEdge;
        // A run of whole modules, cut 2 short of the end: a draw of 0.5 gives 6 + 3 = 9 modules,
        // or 18.45.
        const float stretch = std::min(x + Module * (6 + std::floor(6 * s.Next01())), end - 2);
        // A module whose two ends lie on different terraces is left out, as one straight rail
        // cannot follow the step.
        for (; x + Module <= stretch && !s.Look.Decor->Fences.empty(); x += Module)
            if (!s.OnBridge(x) && s.City.TerraceLevel(x) == s.City.TerraceLevel(x + Module))
                Scenery::NoShadows(s.Place(*s.Look.Decor->Fences.front(), s.P(x + Module / 2, z)));
        const float gap = 5 + 5 * s.Next01();
        // Posts stand 4.5 apart and keep 1 clear of the next rail. A draw of 0.5 makes a gap of
        // 7.5, with posts at 1.2 and 5.7.
        for (float post = x + 1.2f; s.Look.Waters->HarborBollard && post < std::min(x + gap, end) - 1; post += 4.5f)
            if (!s.OnBridge(post))
                Scenery::NoShadows(s.Place(*s.Look.Waters->HarborBollard, s.P(post, z)));
        x += gap;
    }
}
}

// The same height the painter uses, so things placed by it stand on the painted ground. Empty when
// there are no terraces, which leaves the choice of another height to the caller.
std::optional<float> TerraceY(const Scenery& s, float x, float z)
{
    if (s.City.Terraces.empty())
        return std::nullopt;
    return LevelY(s, x, z, s.City.TerraceLevel(x));
}

// The wall along the near line of the sea, left out at bridges and wherever a quay lets the water
// in.
void BuildQuayWall(Scenery& s)
{
    constexpr float Wide = 0.6f;
    constexpr float Beyond = 200; // the ends of the land
    constexpr float UnderSea = 0.3f;
    const float z = WaterScenery::SeaNearZ(s), back = z + Wide;
    const Color32 top = ToColor32(s.Look.Course->WallTop), wall = ToColor32(s.Look.Course->Wall),
                  low = Mix(wall, ToColor32(s.Look.Waters->BackdropB), 0.45f);
    const auto foot = [&s](float x) { return s.WideHeight(x) - s.Look.Waters->SeaDrop - UnderSea; };
    // A piece is skipped whole if it overlaps a quay at all; one that merely touches a span's end
    // is kept.
    const auto isOpen = [&s](float from, float to)
    {
        return s.OnBridge(from) || s.OnBridge(to) || s.InGalata((from + to) / 2) || to > s.City.QuayOpenX ||
               std::ranges::any_of(s.City.QuaySpans, [&](const Quay& q) { return to > q.From && from < q.To; });
    };
    MeshData quay;
    const auto build = [&](float from, float to, float step, const auto& height)
    {
        for (float x0 = from; x0 < to - 0.01f; x0 += step)
        {
            const float x1 = std::min(x0 + step, to), y0 = height(x0), y1 = height(x1);
            if (isOpen(x0, x1))
                continue;
            AddQuad(quay, {{x0, y0, z}, {x1, y1, z}, {x1, y1, back}, {x0, y0, back}}, top);
            AddQuad(quay, {{x0, foot(x0), back}, {x1, foot(x1), back}, {x1, y1, back}, {x0, y0, back}},
                    {low, low, wall, wall}, {0, 0, -1});
        }
    };
    const float from = s.From - Beyond, to = s.To + Beyond;
    // Each square passes its own level instead of looking it up by x, so the pieces on both sides
    // of a step keep their own heights at the shared line.
    for (const Level& square : s.City.Terraces)
        build(std::max(square.From, from), std::min(square.To, to), 6,
              [&](float x) { return LevelY(s, x, z, square.Y); });
    if (s.City.Terraces.empty())
        build(from, to, 12, [&](float x) { return s.ApronHeight(x, z); });
    s.MakeMeshObject("QuayWall", std::move(quay), s.Look.Materials->RockMaterial);
}

// Returns false, with nothing changed, when the look is not this city or there is no course to
// follow.
bool BuildTerraceApron(Scenery& s)
{
    if (!s.Look.IstanbulCity || !s.Track)
        return false;
    // Stored before the quays are collected, as their water levels are measured from the terraces.
    s.City.Terraces = ComputeTerraces(s, s.From - Overlap, s.To + Overlap);
    CollectQuays(s);
    Painter(s).Build();
    // The open quay's water runs 160 past the end of the scenery, so its end lies well beyond the
    // land; rails are placed along the spans alone.
    if (s.City.QuayOpenX < s.To)
        Water(s, "SeaQuay", {s.City.QuayOpenX, s.To + 160, s.City.QuayWaterY, QuayZ});
    for (const Quay& quay : s.City.QuaySpans)
    {
        Water(s, "SeaQuaySpan", quay);
        PlaceRails(s, quay);
    }
    return true;
}
}
