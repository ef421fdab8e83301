/*
 * Builds one mesh for a body of snow or ice under a deck and spawns it as a single object. The
 * face is made column by column along an outline, and neighbouring strips share a column, so they
 * meet exactly. An arch raises the foot of the columns within it, and a passage is lined behind
 * that opening. Then the floors of the deck get their shelf and, on a drift, low hummocks. Depth
 * and colour come from the relief, whose seed follows from the index of the deck.
 */
#include "Track/Routes/SnowMass.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Routes/RockBody.h"
#include "Track/Routes/SnowShelf.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;

namespace
{
using Edge = RockBody::Outline::Edge;

class Body
{
public:
    // Members are initialised in the order of their declaration: the relief must come before the
    // seed taken from it, and the seed before the outline that uses it.
    Body(const RouteSite& site, int index, const Core::LedgeSpan& deck, const SnowMass& mass)
        : _site(site), _deck(deck), _mass(mass), _index(index), _relief(mass.FaceOf(index)), _seed(_relief.Seed),
          _outline(site.Profile, deck, _seed), _isHewn(mass.Style != SnowStyle::Drift)
    {
    }

    [[nodiscard]] MeshLists Paint() const
    {
        MeshLists mesh;
        mesh.Reserve(16384, 24576);
        AddFaces(mesh);
        const SnowShelf shelf{_mass.Style,        _deck.TopY, _mass.Slab,   _mass.BodyZ,
                              _site.DeckFrontZ(), _seed,      _site.Profile};
        // The shelf counts this up as it goes, so a second floor continues the numbers of the
        // first and its icicles differ. Deck 2 starts at 346.
        int piece = 173 * _index;
        for (const Extent& floor : FloorsOf(_deck))
        {
            shelf.Add(mesh, floor, piece);
            if (_mass.Style == SnowStyle::Drift)
                AddHummocks(mesh, floor);
        }
        return mesh;
    }

private:
    // Points and Colors run in parallel, one entry for each row boundary. At.Foot is already
    // raised by the arch, while Ground keeps the foot of the outline.
    struct Column
    {
        Edge At;
        float Ground;             // below the arch, where there is one
        std::vector<Vec3> Points; // from the foot up
        std::vector<Color32> Colors;
    };

    void AddFaces(MeshLists& mesh) const;
    [[nodiscard]] Column ColumnAt(float x, int rows) const;
    [[nodiscard]] float ArchFoot(float x, float ground) const;
    void AddPassage(MeshLists& mesh, const Column& a, const Column& b, int column) const;
    void AddTop(MeshLists& mesh, const Column& a, const Column& b) const;
    void AddHummocks(MeshLists& mesh, Extent along) const;

    // The site, deck and mass are borrowed and must outlive the body; Build uses it up within one
    // expression.
    const RouteSite& _site;
    const Core::LedgeSpan& _deck;
    const SnowMass& _mass;
    int _index;
    SnowRelief _relief;
    float _seed;
    RockBody::Outline _outline;
    bool _isHewn; // its faces have edges; those of a drift are smooth
};

// All columns have the same number of rows, so that row n of one can be joined to row n of the
// next whatever their heights.
void Body::AddFaces(MeshLists& mesh) const
{
    // A strip with a lower side than this gets no face and no top, which also drops places where
    // the outline has its top below its foot.
    constexpr float LeastHeight = 0.3f;
    const float rowHeight = _isHewn ? 0.75f : 0.3f, width = _isHewn ? 0.9f : 0.36f;
    const Extent along = _outline.Along();
    const int count = std::max(1, CeilToInt((along.To - along.From) / width));
    const auto x = [&](int i) { return Lerp(along.From, along.To, static_cast<float>(i) / static_cast<float>(count)); };
    // The tallest column sets the rows, measured before the arch shortens any. A hewn face 4 m
    // high gives 4 / 0.75, rounded up to 6; lower columns squeeze their rows.
    int rows = 2;
    for (int i = 0; i <= count; ++i)
        if (const Edge at = _outline.At(x(i)); at.Top > at.Foot)
            rows = std::max(rows, CeilToInt((at.Top - at.Foot) / rowHeight));

    Column a = ColumnAt(along.From, rows);
    for (int i = 0; i < count; ++i)
    {
        Column b = ColumnAt(x(i + 1), rows);
        // This comes before the test of height, because a passage needs its lining even where
        // hardly any snow is left above it.
        AddPassage(mesh, a, b, i);
        if (a.At.Top - a.At.Foot >= LeastHeight && b.At.Top - b.At.Foot >= LeastHeight)
        {
            for (std::size_t row = 0; row + 1 < a.Points.size(); ++row)
            {
                const Vec3 corners[] = {a.Points[row], a.Points[row + 1], b.Points[row + 1], b.Points[row]};
                // Hewn faces are coloured by the middle of a facet, which keeps their edges hard;
                // a drift blends the colours of its corners.
                if (_isHewn)
                    AddFacets(mesh, corners, Hash(5.3f * a.At.X + static_cast<float>(row)) > 0.5f,
                              [&](Vec3 middle) { return _relief.ColorAt(middle, a.At.Foot, a.At.Top); });
                else
                    AddQuad(mesh, corners, {a.Colors[row], a.Colors[row + 1], b.Colors[row + 1], b.Colors[row]});
            }
            AddTop(mesh, a, b);
        }
        a = std::move(b);
    }
}

// Depends on x and the number of rows alone, apart from the fixed data of the body, so one result
// serves the strips on both sides.
Body::Column Body::ColumnAt(float x, int rows) const
{
    Edge at = _outline.At(x);
    const float ground = at.Foot;
    at.Foot = ArchFoot(x, ground);
    Column column{at, ground, {}, {}};
    for (int row = 0; row <= rows; ++row)
    {
        const float y = Lerp(at.Foot, at.Top, static_cast<float>(row) / static_cast<float>(rows));
        // The first and last rows stay in place: the passage starts from the first point and the
        // top surface from the last, and a shift there would tear them apart.
        const bool isInside = _isHewn && 0 < row && row < rows;
        const Vec2 aside = isInside ? Vec2{Hash(7.1f * x + static_cast<float>(row)) - 0.5f,
                                           Hash(3.7f * x + 2.3f * static_cast<float>(row)) - 0.5f} *
                                          0.55f
                                    : Vec2{};
        column.Points.push_back(_relief.PointAt({x + aside.X, y + aside.Y}, at.Top, at.Crack));
        column.Colors.push_back(_relief.ColorAt(column.Points.back(), at.Foot, at.Top));
    }
    return column;
}

// The front edge takes its depth from the last point of the face, so the top follows the relief.
// The back edge waves with x alone, which lets adjoining strips meet.
void Body::AddTop(MeshLists& mesh, const Column& a, const Column& b) const
{
    const float backZ = _site.HalfWidth + 1.7f;
    const auto front = [](const Column& c) { return Vec3{c.At.X, c.At.Top - 0.02f, c.Points.back().Z}; };
    const auto back = [&](const Column& c) {
        return Vec3{c.At.X, c.At.Top - 0.02f + 0.14f * Noise(_seed + 0.35f * c.At.X, 2), backZ};
    };
    AddQuad(mesh, {front(a), back(a), back(b), front(b)}, {SnowLit, SnowMid, SnowMid, SnowLit});
}

// ---- The passage under a bridge of snow

// Where the body begins: on the ground, or at the arch, which is a little ragged.
float Body::ArchFoot(float x, float ground) const
{
    const auto [from, to] = _mass.Arch;
    // With the default arch of 1 to 0, any x is either below 1 or above 0, so the foot stays on
    // the ground everywhere.
    if (x < from || x > to)
        return ground;
    // The crown stays below the cornice: a deck at 5 m with a slab of 1 m puts it at 3.75 m.
    const float crown = _deck.TopY - 0.95f * _mass.Slab - 0.3f;
    // Distance from the middle, 0 to 1, for a half ellipse. In an arch from 2 to 6, x = 5.2 gives
    // 0.6 and a root of 0.8. The least half width of 0.5 prevents a division by zero, and the
    // clamp keeps the root real.
    const float aside = Clamp01(std::abs(x - (from + to) / 2) / std::max((to - from) / 2, 0.5f));
    const float rise = (0.06f * Noise(0.8f * x + _seed, 6.6f) + 0.94f) * std::sqrt(1 - aside * aside);
    return Lerp(ground, std::max(ground, crown), rise);
}

// Lines the opening with a roof, a back wall and a floor. The roof falls towards the back: an
// opening of 3 m is 2.16 m high there.
void Body::AddPassage(MeshLists& mesh, const Column& a, const Column& b, int column) const
{
    constexpr float Depth = 2.8f;
    if (a.At.Foot - a.Ground < 0.05f && b.At.Foot - b.Ground < 0.05f)
        return;
    const float z = _mass.BodyZ + Depth;
    const Vec3 lipA = a.Points.front(), lipB = b.Points.front();
    const Vec3 roofA{a.At.X, Lerp(a.Ground, a.At.Foot, 0.72f), z}, roofB{b.At.X, Lerp(b.Ground, b.At.Foot, 0.72f), z};
    const Vec3 footA{a.At.X, a.Ground, z}, footB{b.At.X, b.Ground, z};
    AddQuad(mesh, {lipA, lipB, roofB, roofA}, {IceCool, IceCool, ArchCaveDark, ArchCaveDark});
    TrackMesh::Face(mesh, footA, roofA, roofB, footB, ArchCaveDark);
    AddQuad(mesh, {{a.At.X, a.Ground + 0.3f, lipA.Z - 0.4f}, footA, footB, {b.At.X, b.Ground + 0.3f, lipB.Z - 0.4f}},
            {ArchCaveFloor, ArchCaveDark, ArchCaveDark, ArchCaveFloor});

    // Numbers the strip so that the hashes below, told apart by their second argument, give it its
    // own icicle. Openings under 0.9 m get none.
    const int piece = 31 * _index + column;
    if (a.At.Foot - a.Ground < 0.9f || Noise(0.5f * a.At.X + _seed, 2.2f) < 0.45f || Hash(piece, 47) > 0.7f)
        return;
    const Vec3 from = Lerp(lipA, lipB, Hash(piece, 48)) + Vec3{0, 0.03f, -0.04f};
    const float half = 0.05f * Hash(piece, 50) + 0.05f;
    AddTriangle(mesh, from - Vec3{half, 0, 0}, from + Vec3{half, 0, 0},
                from - Vec3{0, 0.4f * Hash(piece, 49) + 0.21f, 0}, IceVein);
}

// ---- Snow that the wind has heaped behind the lanes of a drift

void Body::AddHummocks(MeshLists& mesh, Extent along) const
{
    constexpr std::uint32_t Columns = 15, Rows = 5;
    constexpr float FrontZ = 2.4f;
    // Starts 1 m inside the floor and stops 3.5 m before its end. The length is cut 0.5 m before
    // that end, so even the last hummock has 3 m of room; a floor of 4.5 m or less gets none.
    for (float x = along.From + 1; x < along.To - 3.5f; x += 2 * Noise(0.5f * x, _seed + 3) + 5)
    {
        const float many = Noise(0.11f * x + _seed, 8.2f);
        if (many < 0.55f)
            continue;
        const float length = std::min(x + 3 * Noise(0.3f * x, _seed) + 3, along.To - 0.5f) - x;
        // From 0.15 m at the threshold to 0.35 m; a noise of 0.7 gives 0.25 m.
        const float height = 0.2f * SmoothStep(SmoothStep(0.55f, 0.85f, many)) + 0.15f;
        // Must be read before the points are added, as the grid is joined from this index, column
        // after column.
        const std::uint32_t first = mesh.Next();
        for (std::uint32_t i = 0; i < Columns; ++i)
        {
            const float t = static_cast<float>(i) / (Columns - 1);
            // In floats the sine of Pi can come out just below zero, and a fractional power of
            // that would be NaN, hence the maximum.
            const float rise = std::pow(std::max(std::sin(Pi * t), 0.0f), 1.5f);
            for (std::uint32_t j = 0; j < Rows; ++j)
            {
                const float r = static_cast<float>(j) / (Rows - 1);
                const float across = std::pow(std::max(std::sin(Pi * r), 0.0f), 0.8f);
                mesh.Add(
                    {x + length * t, _deck.TopY - 0.03f + height * rise * across, Lerp(FrontZ, _mass.BodyZ + 1.6f, r)},
                    Mix(SnowCool, SnowLit, 0.45f * rise + 0.55f));
            }
        }
        TrackMesh::JoinGrid(mesh, first, Columns, Rows);
    }
}

// Takes the first material that exists. Ice without its own falls back to that of the snow mass
// before it tries rock, and the material of the ledge stands in at the end.
MaterialPtr MaterialOf(const RouteSite& site, SnowStyle style)
{
    const BiomeProfile& look = site.Look;
    if (style == SnowStyle::Ice && look.Materials->IceMassMaterial)
        return look.Materials->IceMassMaterial;
    if (look.Materials->SnowMassMaterial)
        return look.Materials->SnowMassMaterial;
    const MaterialPtr& own = style == SnowStyle::Ice         ? look.Materials->RockMaterial
                             : look.Materials->TrackMaterial ? look.Materials->TrackMaterial
                                                             : look.Materials->ApronMaterial;
    return own ? own : site.Ledge;
}
}

void SnowMass::Build(const RouteSite& site, int index, const Core::LedgeSpan& deck) const
{
    // Indexed by the value of the style, so the order must match that of SnowStyle.
    constexpr std::array Names = {"Snow", "Ice", "Drift"};
    Object& shown =
        site.Spawn(std::string("Route_Snow") + Names[static_cast<std::size_t>(Style)] + "_" + std::to_string(index),
                   Body(site, index, deck, *this).Paint(), MaterialOf(site, Style));
    shown.Get<MeshRenderer>()->ReceivesShadows = Style != SnowStyle::Ice;
}
}
