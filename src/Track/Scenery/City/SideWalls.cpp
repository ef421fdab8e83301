/*
 * Decorates the bare side walls of houses in a row with a plinth, corner stones, floor bands and
 * shuttered windows. DressSides sorts the fronts from left to right, so the neighbours of a house
 * are the entries next to it in the list. For each side it finds a wall from the house's own
 * vertices, works out how high the next house hides it, and lets the painter decorate what shows
 * above. Flat parts and boxes gather in two buffers for the whole row and become meshes once, at
 * the end.
 */
#include <map>

#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/MeshPieces.h"
#include "Track/Scenery/City/StreetDressing.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Shapes/TrackMesh.h"

// Houses are made for a row. Where one stands free, or over its neighbour, its plain side gets floors, windows and
// corner stones.
namespace Tornik::Track::StreetDressing
{
namespace
{
using Front = CityPlan::Front;

constexpr Color32 Trim{210, 199, 177, 255};
constexpr Color32 Shutter{92, 118, 100, 255};
constexpr Color32 Frame{81, 94, 134, 255};
constexpr Color32 Plinth{158, 129, 95, 255};

constexpr float FirstFloor = 3.4f;
constexpr float Storey = 3.1f;

struct Wall
{
    float X;
    Extent Z;
    float Foot;
    float Eave;
};

// Between the corners of a house, as deep as one sees, and as high as it is in front there.
Wall FromBounds(Object& house, const Bounds& box, float side, bool isRich)
{
    constexpr float Near = 0.45f;
    const float x = side < 0 ? box.Min.X : box.Max.X, depth = box.Size().Z, front = box.Min.Z + 0.1f * depth;
    // The strip starts a tenth of the depth behind the front. On a house 12 m deep it is 10 m long
    // in the rich look (85% would be 10.2) and 5.5 m otherwise (60% would be 7.2).
    const float seen = isRich ? std::min(0.85f * depth, 10.0f) : std::min(0.6f * depth, 5.5f);
    std::optional<float> top;
    for (const MeshRenderer* const body : house.GetAllBelow<MeshRenderer>())
        for (const Vec3 corner : body->Mesh->Data().Positions)
            if (const Vec3 p = body->Owner().LocalToWorld().Point(corner);
                std::abs(p.X - x) <= Near && front - 0.3f <= p.Z && p.Z <= front + 1.3f)
                top = std::max(top.value_or(p.Y), p.Y);
    return {x, {front, front + seen}, box.Min.Y, top.value_or(box.Max.Y)};
}

// The outermost upright face of the house on that side: -1 left, 1 right. None is worth dressing on some; one that is
// made without any gets it between its corners.
std::optional<Wall> Measure(Object& house, const Bounds& box, float side, const BiomeProfile& look)
{
    constexpr float Together = 0.05f; // of one face
    constexpr float Shortest = 1.5f;
    constexpr int FewestCorners = 4;
    if (!look.BogazRules)
        return FromBounds(house, box, side, look.PeraRich);
    int corners = 0;
    struct Face
    {
        Extent Z;
        float FrontTop, BackTop;
    };
    std::map<int, Face> faces;
    for (const MeshRenderer* const body : house.GetAllBelow<MeshRenderer>())
    {
        const MeshData& mesh = body->Mesh->Data();
        const Matrix& place = body->Owner().LocalToWorld();
        for (std::size_t i = 0; i < mesh.Normals.size(); ++i)
        {
            // Normalizing takes out the scale of the house. Above 0.8 the face points within about
            // 37 degrees of straight sideways.
            if (Normalized(place.Direction(mesh.Normals[i])).X * side <= 0.8f)
                continue;
            ++corners;
            const Vec3 p = place.Point(mesh.Positions[i]);
            // Vertices whose x rounds to the same 5 cm step count as one face: 4.02 gives 80.4, so
            // key 80, which stands for 4.00.
            const auto [face, isNew] =
                faces.try_emplace(RoundHalfEvenToInt(static_cast<double>(p.X / Together)), Face{{p.Z, p.Z}, p.Y, p.Y});
            Face& of = face->second;
            // A vertex beyond an edge moves that edge and starts its top afresh; one at the edge
            // can only raise it. Heights of 0 and 9 at z = 0, then 0 and 7 at z = 8, give tops of
            // 9 and 7, and the wall later ends at the lower one.
            if (p.Z < of.Z.From - Together)
                of = {{p.Z, of.Z.To}, p.Y, of.BackTop};
            else if (p.Z <= of.Z.From + Together)
                of.FrontTop = std::max(of.FrontTop, p.Y);
            if (p.Z > of.Z.To + Together)
                of = {{of.Z.From, p.Z}, of.FrontTop, p.Y};
            else if (p.Z >= of.Z.To - Together)
                of.BackTop = std::max(of.BackTop, p.Y);
        }
    }
    if (corners < FewestCorners)
        return FromBounds(house, box, side, look.PeraRich);
    std::optional<Wall> widest;
    for (const auto& [place, face] : faces)
    {
        const float x = static_cast<float>(place) * Together, length = face.Z.To - face.Z.From;
        const float before = widest ? widest->Z.To - widest->Z.From : Shortest;
        const bool isFurtherOut = widest && x * side > widest->X * side;
        // Faces come in order of rising x. On the right a later one lies further out and wins
        // unless it is 0.3 m or more shorter; on the left it lies further in and must be over 0.3
        // m longer. The first needs more than 1.8 m, or there is no wall.
        if (length > before + (isFurtherOut ? -0.3f : 0.3f))
            widest = Wall{x, face.Z, box.Min.Y, std::min(face.FrontTop, face.BackTop)};
    }
    return widest;
}

class Painter
{
public:
    Painter(MeshData& panels, MeshLists& boxes) : _panels(panels), _boxes(boxes) {}

    // `coveredTo` is how high the neighbour hides it.
    void Dress(const Wall& wall, float side, float coveredTo)
    {
        constexpr float Enough = 1.6f; // metres of wall to see
        const float eave = wall.Eave - 0.25f, plinth = wall.Foot + 0.9f;
        if (eave - coveredTo < Enough)
            return;
        _x = wall.X + 0.02f * side;
        _side = side;
        const Extent z{wall.Z.From + 0.05f, wall.Z.To - 0.3f};
        if (plinth > coveredTo)
            Box(0.06f, {wall.Foot - 0.2f, plinth}, z, Plinth);
        bool isLong = true;
        for (float y = std::max(plinth, coveredTo); y < eave - 0.3f; y += 0.48f, isLong = !isLong)
            Box(0.07f, {y + 0.03f, std::min(y + 0.45f, eave)}, {z.From - 0.02f, z.From + (isLong ? 0.75f : 0.45f)},
                Trim);
        Box(0.12f, {eave - 0.25f, eave}, {z.From - 0.1f, z.To}, Trim);
        // With the foot at 0 and a wall 10 m high, eave is 9.75 and floors come at 3.4 and 6.5;
        // the next, 9.6, is not below 8.75.
        for (float floor = wall.Foot + FirstFloor; floor < eave - 1; floor += Storey)
        {
            if (floor > coveredTo)
                Panel(z, {floor, floor + 0.16f}, 0.03f, Trim);
            // The limits follow from Window: its sill begins 0.35 above the floor and its frame
            // ends at 2.02, so a window is drawn whole or not at all.
            for (float at = z.From + 1.1f; at + 1.1f < z.To; at += 1.7f)
                if (floor + 0.35f > coveredTo && floor + 2.1f < eave)
                    Window(at, floor + 0.55f);
        }
        Panel({z.To - 0.12f, z.To + 0.02f}, {std::max(wall.Foot, coveredTo), eave}, 0.06f, Frame); // its back corner
    }

private:
    void Window(float z, float y)
    {
        // Frame, shutters and sill each stand 1 cm further out than the last, so they don't share
        // a depth.
        Panel({z, z + 1}, {y - 0.12f, y + 1.47f}, 0.025f, Frame);
        Panel({z + 0.02f, z + 0.27f}, {y, y + 1.35f}, 0.035f, Shutter);
        Panel({z + 0.73f, z + 0.98f}, {y, y + 1.35f}, 0.035f, Shutter);
        Panel({z - 0.05f, z + 1.05f}, {y - 0.2f, y - 0.08f}, 0.045f, Trim);
    }

    void Panel(Extent z, Extent y, float out, Color32 color)
    {
        const float x = _x + out * _side;
        AddQuad(_panels, {{x, y.To, z.To}, {x, y.To, z.From}, {x, y.From, z.From}, {x, y.From, z.To}}, color,
                {_side, 0, 0});
    }

    void Box(float out, Extent y, Extent z, Color32 color)
    {
        TrackMesh::AddBox(_boxes, Between(_x, _x + out * _side), y, z, color);
    }

    MeshData& _panels;
    MeshLists& _boxes;
    // Both belong to the wall being dressed. Dress sets them before it draws, as Box and Panel
    // measure outwards from them.
    float _x = 0, _side = 1;
};

// How high the house beside it covers a wall.
float CoveredTo(const Wall& wall, const Front* beside, float side)
{
    constexpr float Touching = 0.4f;
    const bool isBeside =
        beside && (side < 0 ? beside->Box.Max.X > wall.X - Touching : beside->Box.Min.X < wall.X + Touching);
    // Decoration may start 0.6 m below the top of the neighbour's box, but not below the wall's
    // own foot.
    return isBeside ? std::max(wall.Foot, beside->Box.Max.Y - 0.6f) : wall.Foot;
}
}

void DressSides(Scenery& s)
{
    constexpr float Lowest = 3;
    if (!s.Look.City->SideDress)
        return;
    std::vector<Front>& fronts = s.City.FrontBoxes;
    std::ranges::sort(fronts, {}, [](const Front& front) { return front.Box.Min.X; });
    MeshData panels;
    MeshLists boxes;
    Painter painter(panels, boxes);
    for (std::size_t i = 0; i < fronts.size(); ++i)
    {
        const Front& front = fronts[i];
        if (!front.HasDressedSides || !front.House || front.Box.Size().Y < Lowest)
            continue;
        for (const float side : {-1.0f, 1.0f})
        {
            // The index is unsigned: at 0, i - 1 wraps to the largest value, which fails the test
            // against the size.
            const std::size_t next = side < 0 ? i - 1 : i + 1; // before the first one it is none, too
            if (const auto wall = Measure(*front.House, front.Box, side, s.Look))
                painter.Dress(*wall, side, CoveredTo(*wall, next < fronts.size() ? &fronts[next] : nullptr, side));
        }
        Loading::Pause();
    }
    if (!panels.Positions.empty())
        MakePieces(s, "TerracesSides", panels, s.Look.Materials->ApronMaterial);
    if (!boxes.IsEmpty())
        MakePieces(s, "TerracesCorners", boxes.ToMesh("TerracesCorners")->Data(), s.Look.Materials->ApronMaterial);
}
}
