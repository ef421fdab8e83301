/*
 * Builds the rock that icicles hang from and whatever carries it. Build takes two colours from the
 * look and makes a Shelf, whose width, seed and underside then shape the bearer, so that both fit
 * together. The bearer is a wall up from the ground, a knoll of blocks, or a wall set back whose
 * foot is sunk below the shelf. Shelf and Wall work alike: they take a cross-section at even steps
 * along x and join neighbours with quads. Variation comes from the index by way of Fraction, Noise
 * and Hash, so the same input gives the same rock again.
 */
#include "Track/Shapes/KuzeyLedge.h"

#include <array>
#include <functional>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Props/PropLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::KuzeyLedge
{
using namespace PropsPalette;

namespace
{
// Both the back of the shelf and the face of the wall are placed by this depth, so they stay
// together when it changes.
constexpr float WallCliffZ = 2.6f;
// Build moves the wall behind such a shelf back by 4, so its top starts from 2.6 + 4 = 6.6, just
// behind this cliff. Change the two together.
constexpr float DripCliffZ = 6.2f;

struct Rock
{
    Color32 Lit;
    Color32 Dark;
};
Rock RockOf(const BiomeProfile& look, bool isWall)
{
    // An alpha of zero means that the look brings no rock colour of its own.
    const Color32 rock = look.Props->IcicleRock.A > 0 ? ToColor32(look.Props->IcicleRock) : HangRock;
    return isWall ? Rock{rock, Mix(rock, {48, 42, 104, 255}, 0.45f)}
                  : Rock{Mix(rock, HangIce, 0.8f), Mix(rock, HangIce, 0.6f)}; // a fall that froze
}

// The shelf itself, in the frame of its icicles.
class Shelf
{
public:
    // The factors of the index spread neighbours apart: as a wall, shelf 0 has a half width of 0.2
    // * 0.8 + 1.8 = 1.96 and shelf 1 has 0.818 * 0.8 + 1.8 = 2.45. The underside lies 0.15 over
    // the top of the icicle's range, radius included.
    Shelf(int index, const Core::HazardSpan& icicle, bool isWall, const Rock& rock)
        : _rock(rock), _isWall(isWall), _index(static_cast<float>(index)), _seed(2.17f * _index + 0.5f),
          _half((Fraction(0.618f * _index + 0.2f) * 0.8f + 1.8f) * (isWall ? 1 : 0.72f)),
          _nose((Fraction(0.37f * _index + 0.6f) * 0.8f + 2) * (isWall ? 1 : 0.75f)),
          _underside(icicle.HighY + icicle.Radius + 0.15f)
    {
    }

    [[nodiscard]] float Half() const { return _half; }
    [[nodiscard]] float Seed() const { return _seed; }
    [[nodiscard]] float Underside() const { return _underside; }

    [[nodiscard]] MeshLists Paint() const
    {
        constexpr int Columns = 16;
        MeshLists mesh;
        mesh.Reserve(2048, 3072);
        // A column's right edge is worked out from the same share as the next one's left edge, so
        // the two match exactly and no crack opens between them.
        for (int j = 0; j < Columns; ++j)
            AddColumn(mesh, EdgeAt(Lerp(-_half, _half, static_cast<float>(j) / Columns)),
                      EdgeAt(Lerp(-_half, _half, static_cast<float>(j + 1) / Columns)));
        return mesh;
    }

private:
    // The lip at one place along the shelf: how deep its edge is, and from where to where it reaches.
    struct Edge
    {
        float X, Z, Bottom, Top;
    };
    // Zero in the middle and one at either end. The power keeps most of the lip straight: half way
    // out it is only 0.18, so the bend comes near the ends.
    [[nodiscard]] float EndShare(float x) const { return std::pow(std::abs(x) / _half, 2.5f); }
    [[nodiscard]] Edge EdgeAt(float x) const
    {
        const float bottom = _underside + 0.1f * std::sin(5.3f * x + _index);
        const float thick = _isWall ? 1.0f : 0.525f;
        // The middle juts out to about z = -0.45, while the ends recede by the whole nose.
        // Thickness loses half of its share towards the ends too, so the shelf tapers in both
        // directions.
        return {x, _nose * EndShare(x) - 0.45f + 0.12f * Noise(1.7f * x + _seed, 2), bottom,
                bottom + thick * (0.18f * Noise(2.1f * x + _seed, 5) + 0.5f * (1 - EndShare(x)) + 0.5f)};
    }
    [[nodiscard]] float Cliff() const { return _isWall ? WallCliffZ : DripCliffZ; }
    [[nodiscard]] float Drop() const { return _isWall ? 0.9f : 1.2f; }
    // Down the face below the lip, in four bands.
    [[nodiscard]] Vec3 FaceAt(const Edge& e, int band) const
    {
        // Band 0 is the lip's lower edge and band 4 the line at the cliff. Depth grows evenly but
        // the drop with the square: half way back a wall's shelf has sunk by 0.9 * 0.25 = 0.225
        // only.
        const auto k = static_cast<float>(band);
        const float t = k / 4;
        // The first and last lines stay without notches, because the lip and the cliff join on
        // there.
        const float notch = band >= 1 && band <= 3 ? 0.16f * Fraction(3.3f * e.X + 1.7f * k + _index) : 0;
        return {e.X, e.Bottom - Drop() * t * t - notch, Lerp(e.Z, Cliff(), t)};
    }

    void AddColumn(MeshLists& mesh, const Edge& a, const Edge& b) const
    {
        const Color32 ice = Mix(_rock.Lit, HangIce, 0.45f);
        const Color32 shade = Mix(_rock.Lit, HangShade, 0.25f);
        const float rise = _isWall ? 0.5f : 0.4f;
        // Higher than the lower edge and a little nearer to the camera, so the icy front leans
        // out.
        const auto lip = [](const Edge& e) { return Vec3{e.X, e.Bottom + 0.22f, e.Z - 0.03f}; };
        const auto top = [](const Edge& e) { return Vec3{e.X, e.Top, e.Z + 0.15f}; };
        const auto back = [&](const Edge& e) { return Vec3{e.X, e.Top + rise, Cliff()}; };
        AddQuad(mesh, {{a.X, a.Bottom, a.Z}, lip(a), lip(b), {b.X, b.Bottom, b.Z}}, {ice, _rock.Lit, _rock.Lit, ice});
        AddQuad(mesh, {lip(a), top(a), top(b), lip(b)}, {_rock.Lit, shade, shade, _rock.Lit});
        AddQuad(mesh, {top(a), back(a), back(b), top(b)}, {HangSnow, HangSnow, HangSnow, HangSnow});
        for (int band = 0; band < 4; ++band)
        {
            const Color32 c = band == 0 ? Mix(_rock.Dark, HangIce, 0.5f) : _rock.Dark;
            AddQuad(mesh, {FaceAt(a, band), FaceAt(b, band), FaceAt(b, band + 1), FaceAt(a, band + 1)},
                    {c, c, _rock.Dark, _rock.Dark});
        }
        // A wall's shelf ends at the depth where the wall's own face stands. The one far back
        // hangs free there, so it gets a face below it, snow on top and a back.
        if (!_isWall)
            AddCliff(mesh, a, b, back(a), back(b));
        AddTeeth(mesh, a, b);
    }

    void AddCliff(MeshLists& mesh, const Edge& a, const Edge& b, Vec3 backA, Vec3 backB) const
    {
        // Between the shelf and this foot lie at least 3.5 metres, and noise adds to that. The
        // foot is also 1.6 times as wide as the top, so the cliff spreads downwards.
        const auto foot = [&](const Edge& e)
        { return e.Bottom - Drop() - (1.5f * Noise(0.9f * e.X + _seed, 4) + 3.5f); };
        // Starts 0.02 above the last line of the shelf's face, so that the two overlap and leave
        // no slit.
        const auto hang = [&](const Edge& e) { return Vec3{e.X, e.Bottom - Drop() + 0.02f, Cliff()}; };
        const Vec3 behind{0, -0.1f, 1.6f};
        AddQuad(mesh, {{1.6f * a.X, foot(a), Cliff() + 0.6f}, hang(a), hang(b), {1.6f * b.X, foot(b), Cliff() + 0.6f}},
                {_rock.Dark, _rock.Lit, _rock.Lit, _rock.Dark});
        AddQuad(mesh, {backA, backA + behind, backB + behind, backB}, {HangSnow, HangShade, HangShade, HangSnow});
        AddQuad(mesh, {backA + behind, {a.X, foot(a), Cliff() + 2.2f}, {b.X, foot(b), Cliff() + 2.2f}, backB + behind},
                {_rock.Lit, _rock.Dark, _rock.Dark, _rock.Lit});
    }

    // Small ones under the lip, but none where the icicles hang that fall.
    void AddTeeth(MeshLists& mesh, const Edge& a, const Edge& b) const
    {
        // Three places in each column, at 1/6, 3/6 and 5/6 of its width. None falls on a border,
        // so neighbouring columns can't put two teeth on the same spot.
        for (int l = 0; l < 3; ++l)
        {
            const float u = (static_cast<float>(l) + 0.5f) / 3;
            const float x = Lerp(a.X, b.X, u);
            if (std::abs(x) < 0.45f || Noise(1.4f * x + _seed, 7) < 0.45f)
                continue;
            const float y = Lerp(a.Bottom, b.Bottom, u);
            const float z = Lerp(a.Z, b.Z, u) - 0.02f;
            // Teeth get shorter as the lip recedes, but keep at least 0.3 of their length, or
            // those at the very ends would shrink to nothing.
            const float length = std::max(1 - EndShare(x), 0.3f) * (0.2f + 0.55f * Fraction(7.3f * x + _index));
            AddTriangle(mesh, {x - 0.07f, y + 0.02f, z}, {x + 0.07f, y + 0.02f, z}, {x, y - length, z + 0.02f},
                        HangGlint);
        }
    }

    Rock _rock;
    bool _isWall;
    // Has to stand before the seed, the half width and the nose: members are initialised in the
    // order of their declaration, and those three are worked out from it.
    float _index;
    float _seed;
    float _half; // of its width
    float _nose; // how far its ends recede
    float _underside;
};

// A wall that rises from the ground to the ledge, with snow on it and behind it.
using GroundAt = std::function<float(float x)>;
class Wall
{
public:
    // The extra 6 metres on each side leave room for the slope down to the ground, which takes
    // 4.5. The wall so keeps its full height for 1.5 metres beyond the given half width. Its top
    // is set near the snowy back edge of a wall's shelf.
    Wall(const Shelf& shelf, float half, const Rock& rock, GroundAt groundAt, float back)
        : _groundAt(std::move(groundAt)), _rock(rock), _seed(shelf.Seed()), _half(half + 6),
          _top(shelf.Underside() + 1.65f), _back(back)
    {
    }

    [[nodiscard]] MeshLists Paint() const
    {
        constexpr int Columns = 18;
        MeshLists mesh;
        mesh.Reserve(4096, 6144);
        for (int i = 0; i < Columns; ++i)
            AddColumn(mesh, ColumnAt(Lerp(-_half, _half, static_cast<float>(i) / Columns)),
                      ColumnAt(Lerp(-_half, _half, static_cast<float>(i + 1) / Columns)));
        // Moved only when all columns are done, so the depths in ColumnAt can be written as if the
        // wall stood right behind the course.
        for (Vec3& p : mesh.Positions)
            p.Z += _back;
        return mesh;
    }

private:
    static constexpr int Rows = 4;
    struct Column
    {
        float X;
        float Shoulder; // 1 in the middle, 0 where the wall ends in the ground
        std::array<Vec3, Rows + 1> Face;
        std::array<Vec3, 4> Snow;       // lip, slope, its top, and down again behind
        std::array<Vec3, 2> Bank;       // at the foot
        std::array<bool, Rows> HasSnow; // on the ledge over that row
    };

    [[nodiscard]] Column ColumnAt(float x) const
    {
        const float ground = _groundAt(x);
        // All heights hang on this share. At full height it is 1; at x = _half it is 0, the crest
        // falls to 0.4 under the ground and the snow loses its thickness, so the wall runs out
        // without an open end.
        const float shoulder = SmoothStep((_half - std::abs(x)) / 4.5f);
        const float crest =
            Lerp(ground - 0.4f, _top + 0.6f * Noise(0.55f * x + _seed, 1) + 0.25f * (Noise(2.3f * x + _seed, 6) - 0.5f),
                 shoulder);
        Column c{};
        c.X = x;
        c.Shoulder = shoulder;
        for (std::size_t row = 0; row <= Rows; ++row)
        {
            // The foot starts 0.4 under the ground, so that no gap shows on a slope. Each row
            // comes 0.1375 nearer than the one below, from 3.15 at the foot to 2.6 at the crest,
            // so the wall leans towards the course; the hash then makes it jagged.
            const auto r = static_cast<float>(row);
            c.Face[row] = {x, Lerp(ground - 0.4f, crest, r / Rows),
                           WallCliffZ + 0.55f * (1 - 0.25f * r) + 0.9f * Hash(0.8f * x + 3.1f * r + _seed) * shoulder};
        }
        // The snow's lip lies behind the crest, so a strip of it rises from the rock's edge to
        // there.
        const float lipZ = c.Face[Rows].Z + 1.1f + 0.5f * Noise(0.7f * x, _seed);
        const float slope = crest + shoulder * (1.4f + 0.8f * Noise(0.3f * x + _seed, 2));
        c.Snow = {{{x, crest + 0.3f * shoulder, lipZ},
                   {x, slope, lipZ + 1.6f},
                   {x, slope - shoulder * (0.4f + 1.2f * Noise(0.2f * x + _seed, 7)), lipZ + 3.4f},
                   {x, ground - 0.5f, lipZ + 7}}}; // no deeper, or one sees a large bare side in passing
        // Stands before the foot of the face, at 2.2 to 3.05 against 3.15, and covers the line
        // where rock meets ground.
        c.Bank = {
            {{x, ground - 0.3f, 2.2f}, {x, ground + shoulder * (0.6f + 0.5f * Noise(1.1f * x + _seed, 8)), 3.05f}}};
        // Row 0 has the bank instead, and the sloping ends stay bare, as their rows lie too close
        // together for a ledge of snow.
        for (std::size_t row = 0; row < Rows; ++row)
            c.HasSnow[row] =
                row > 0 && shoulder > 0.9f && Noise(0.5f * x + _seed, 9 + 3.3f * static_cast<float>(row)) > 0.52f;
        return c;
    }

    void AddColumn(MeshLists& mesh, const Column& a, const Column& b) const
    {
        const auto strip = [&](Vec3 lowA, Vec3 highA, Vec3 highB, Vec3 lowB, Color32 low, Color32 high) {
            AddQuad(mesh, {lowA, highA, highB, lowB}, {low, high, high, low});
        };
        const Color32 lit = Mix(_rock.Lit, {200, 206, 214, 255}, 0.32f);
        for (std::size_t row = 0; row < Rows; ++row)
        {
            // Each block has a tone of its own, or the wall would look like a drift of snow.
            const float tone = Hash(1.9f * a.X + _seed, static_cast<int>(row));
            AddFacets(mesh, {a.Face[row], a.Face[row + 1], b.Face[row + 1], b.Face[row]},
                      Hash(2.9f * a.X + static_cast<float>(row) + _seed) > 0.5f,
                      [&](Vec3 at)
                      { return Mix(_rock.Dark, lit, 0.7f * tone + 0.3f * Noise(0.9f * at.X + _seed, 1.3f * at.Y)); });
            // The left column decides for the whole width of the block, so the flags of the wall's
            // last column are not read.
            if (a.HasSnow[row])
            {
                // The lower edge stands out from the rock and the upper one is set back by 0.25,
                // so the snow looks like it lies on a step.
                constexpr Vec3 Out{0, -0.05f, -0.18f}, Up{0, 0.3f, 0.25f};
                strip(a.Face[row] + Out, a.Face[row] + Up, b.Face[row] + Up, b.Face[row] + Out, HangShade, HangSnow);
            }
        }
        strip(a.Face[Rows], a.Snow[0], b.Snow[0], b.Face[Rows], HangShade, HangSnow);
        strip(a.Snow[0], a.Snow[1], b.Snow[1], b.Snow[0], HangSnow, HangShade);
        strip(a.Snow[1], a.Snow[2], b.Snow[2], b.Snow[1], HangShade, HangSnow);
        strip(a.Snow[2], a.Snow[3], b.Snow[3], b.Snow[2], HangShade, HangDeep);
        strip(a.Bank[0], a.Bank[1], b.Bank[1], b.Bank[0], HangSnow, Mix(_rock.Lit, HangShade, 0.5f));
    }

    GroundAt _groundAt;
    Rock _rock;
    float _seed;
    float _half;
    float _top;
    float _back; // how much further behind the course it stands
};

struct Block
{
    // Depth comes before height here, and the list in PaintKnoll fills the fields by position:
    // keep the order.
    Extent X, Z, Y;
    float Seed;
    Color32 Low, High;
};

// A rock with seven sides under a cap of snow.
void AddBlock(MeshLists& mesh, const Block& block)
{
    constexpr std::size_t Sides = 7;
    constexpr std::array Scales = {1.0f, 0.97f, 0.9f, 0.78f};
    // Between -0.5 and 0.5, and the same for the same k and seed. Corners are worked out anew for
    // each quad that touches them, so they have to come out equal each time.
    const auto jitter = [&](std::size_t k)
    { return Fraction(0.618f * static_cast<float>(k) + 3.17f * block.Seed) - 0.5f; };
    const float height = block.Y.To - block.Y.From;
    const std::array levels = {block.Y.From, block.Y.From + height * Clamp01(0.45f + 0.1f * jitter(40)),
                               block.Y.From + 0.82f * height, block.Y.To};
    const Vec2 center{block.X.Middle(), block.Z.Middle()};
    const Vec2 half{(block.X.To - block.X.From) / 2, (block.Z.To - block.Z.From) / 2};
    const auto corner = [&](std::size_t level, std::size_t i)
    {
        // Corner 7 is corner 0 again, jitter included, which closes the ring.
        i %= Sides;
        // Starts on the side of the camera. A step is 51 degrees and the jitter moves a corner by
        // at most 0.15 of one, so corners never change places.
        const float angle = -Pi / 2 + 2 * Pi * (static_cast<float>(i) + 0.3f * jitter(i)) / Sides;
        const float reach = (0.86f + 0.28f * (jitter(i + 10) + 0.5f)) * Scales[level];
        // The foot gets no shift, and only the upper two levels go up and down, so the block
        // stands level.
        const float aside = level == 0 ? 0 : 0.22f * jitter(20 + 4 * i + level);
        const float up = level == 2 ? 0.15f * jitter(50 + i) : level == 3 ? 0.35f * jitter(30 + i) : 0;
        return Vec3{center.X + reach * half.X * std::cos(angle) + aside, levels[level] + up,
                    center.Y + reach * half.Y * std::sin(angle) + 0.6f * aside};
    };

    const Color32 middle = Mix(block.Low, block.High, 0.55f);
    const std::array<Color32, 3> below = {Mix(block.Low, {18, 22, 30, 255}, 0.35f), middle, block.High};
    const std::array<Color32, 3> above = {block.Low, middle, Mix(block.High, HangShade, 0.25f)};
    const Vec3 apex{center.X, block.Y.To + 0.18f, center.Y};
    const Vec3 up{0, 0.06f, 0};
    for (std::size_t i = 0; i < Sides; ++i)
    {
        for (std::size_t level = 0; level < 3; ++level)
        {
            const Color32 low = level == 1 && jitter(7 + i) > 0 ? block.Low : below[level];
            AddQuad(mesh, {corner(level, i), corner(level + 1, i), corner(level + 1, i + 1), corner(level, i + 1)},
                    {low, above[level], above[level], low});
        }
        // Outwards from the apex and down, so that the cap hangs over the edge of the rock and
        // hides the uneven rim.
        const auto lip = [&](Vec3 rim) { return rim + Normalized(rim - apex) * 0.08f - Vec3{0, 0.12f, 0}; };
        const Vec3 a = corner(3, i);
        const Vec3 b = corner(3, i + 1);
        AddQuad(mesh, {lip(a), a + up, b + up, lip(b)}, {HangShade, HangSnow, HangSnow, HangShade});
        AddTriangle(mesh, a + up, apex, b + up, HangSnow);
    }
}

// A few blocks that lean on a mound of snow.
MeshLists PaintKnoll(const Shelf& shelf, const Rock& rock, float ground)
{
    constexpr std::uint32_t Rows = 6;
    constexpr std::uint32_t Columns = 13;
    const float half = shelf.Half();
    const float seed = shelf.Seed();
    const float g = ground - 0.4f;
    const float foot = g - 0.4f;
    const float top = shelf.Underside() + 1.95f;
    const float d = top - g;
    const Color32 high = Mix(rock.Lit, {214, 206, 200, 255}, 0.14f);
    MeshLists mesh;
    mesh.Reserve(4096, 6144);
    // The first three are stacked and overlap, so that no gap shows through: with d = 5 the lowest
    // ends at 2.1 and the next begins at 1.8, that one ends at 3.8 and the last begins at 3.5. The
    // other two lean on the sides.
    for (const Block& block : std::array<Block, 5>{{
             {{-2.6f - half, half + 2.2f}, {2.3f, 7.8f}, {foot, g + 0.42f * d}, seed, rock.Dark, rock.Lit},
             {{-1.3f - half, half + 1.1f}, {2.45f, 6.6f}, {g + 0.36f * d, g + 0.76f * d}, seed + 3.1f, rock.Lit, high},
             {{-0.5f - half, half + 0.6f}, {2.55f, 5.4f}, {g + 0.7f * d, top + 0.3f}, seed + 6.7f, rock.Dark, rock.Lit},
             {{-5.2f - half, -2.2f - half}, {3.2f, 5.6f}, {foot, g + 0.3f * d}, seed + 9.3f, rock.Lit, high},
             {{half + 2, half + 4.4f}, {3.8f, 6.2f}, {foot, g + 0.22f * d}, seed + 11.9f, rock.Dark, rock.Lit},
         }})
        AddBlock(mesh, block);

    // Taken after the blocks are in the mesh, as the mound's triangles count from its own first
    // vertex.
    const std::uint32_t first = mesh.Next();
    for (std::uint32_t row = 0; row < Rows; ++row)
        for (std::uint32_t column = 0; column < Columns; ++column)
        {
            // From 0 at the front to 1 at the back, where the mound is 35 percent narrower and
            // only the noise is left of its rise.
            const float b = static_cast<float>(row) / (Rows - 1);
            const float f = static_cast<float>(column) / (Columns - 1);
            const float x = (1 - 0.35f * b) * Lerp(-2.4f - half, half + 2, f);
            const float rise = 0.62f * d * (1 - b * b) + 0.3f * Noise(0.4f * x + seed, 2 * b);
            // At the right end the sine of a rounded Pi can come out just below zero, and a
            // negative base with the power 0.6 would give NaN.
            mesh.Add({x, g - 0.3f + std::pow(std::max(std::sin(Pi * f), 0.0f), 0.6f) * rise, 6.4f + 9 * b},
                     Mix(HangSnow, HangShade, 0.25f + 0.5f * b));
        }
    for (std::uint32_t row = 0; row + 1 < Rows; ++row)
        for (std::uint32_t column = 0; column + 1 < Columns; ++column)
        {
            // Vertices lie row by row, so the one behind is 13 further on: the first cell joins 0,
            // 13 and 14, then 0, 14 and 1, all counted from the first.
            const std::uint32_t q = first + row * Columns + column;
            mesh.AddTriangle(q, q + Columns, q + Columns + 1);
            mesh.AddTriangle(q, q + Columns + 1, q + 1);
        }
    return mesh;
}
}

void Build(Object& root, int index, const Core::HazardSpan& icicle, const Core::TrackProfile& profile,
           const BiomeProfile& look, bool isWall)
{
    const Rock rock = RockOf(look, isWall);
    const Shelf shelf(index, icicle, isWall, rock);
    const auto number = static_cast<float>(index);
    const MaterialPtr material = Material::Find("course/Snowbank");
    Object& ledge = root.AddChild("Ledge");
    // A turn between -7 and 7: index 0 gets (0.1 - 0.5) * 14 = -5.6. The bearer is a child of the
    // root and does not turn along.
    ledge.SetLocalRotation(Quaternion::Euler(0, (Fraction(0.43f * number + 0.1f) - 0.5f) * 14, 0));
    AddMesh(ledge, "Mesh", shelf.Paint().ToMesh("Ledge"), material, false);

    // The profile's heights don't know the root, so its own height is taken off. Along the course
    // the root is expected at the hazard's X, as x = 0 is looked up there.
    const float rootY = root.LocalPosition().Y;
    const auto ground = [&](float x) { return profile.HeightAt(icicle.X + x) - rootY; };
    // No real ground is used here: the wall just goes down past the shelf by 5 metres, the same at
    // each x.
    const auto sunk = [&](float) { return shelf.Underside() - 5; };
    // Both lambdas refer to locals of this function. That holds because each Wall is painted and
    // gone within this statement.
    const MeshLists bearer = !isWall                   ? Wall(shelf, 0.6f * shelf.Half(), rock, sunk, 4).Paint()
                             : look.Props->IcicleKnoll ? PaintKnoll(shelf, rock, ground(0))
                                                       : Wall(shelf, shelf.Half(), rock, ground, 0).Paint();
    AddMesh(root.AddChild("Wall"), "Mesh", bearer.ToMesh("LedgeWall"), material, false)
        .Get<MeshRenderer>()
        ->ReceivesShadows = false;
}
}
