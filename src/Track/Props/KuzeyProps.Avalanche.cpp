/*
 * Builds and animates a ball of snow that rolls across the course. BuildSnowball places the
 * template, generates the slope and ball meshes from noise and the hazard's index, and records the
 * moving parts in _snowballs. PoseSnowball takes such a record and works out the phase, warning,
 * active or gone, from the view's current tick, so nothing is carried over from one call to the
 * next. Slope draws the ridge that FallingBall rolls along, so both must measure from the same
 * point. On a deck, AddWarnings supplies boards whose height follows from where the ball has just
 * been put.
 */
#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Lanes.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Props/KuzeyProps.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Shapes/PropMesh.h"

// An avalanche is one snowball. A slope behind the course rises to a ridge with a cornice, where the ball rolls and
// tips over while it warns; then it crosses the course as the race moves it. A ball on a bridge comes quicker than one
// can see it, so stakes along the bridge raise boards while it is on its way to them.
namespace Tornik::Track
{
using namespace PropsPalette;

namespace
{
constexpr float CorniceRise = 3.6f;
constexpr float CorniceZ0 = 2.25f; // where the slope begins, behind the course
constexpr float SlopeLead = 2.8f;  // before the place where the ball falls,
constexpr float SlopeTail = 9.6f;  // and beyond it
constexpr float SlopeWidth = SlopeLead + SlopeTail;
constexpr float SlopeLean = 1.25f;
constexpr int SlopeCols = 30;
constexpr int SlopeRows = 8;
constexpr float BallStartZ = 2.45f;
constexpr float RollTicks = 66; // in which it is seen to come before it hurts

// The height of a cornice's top, so many metres past the place where its ball falls.
float CorniceTop(float u)
{
    // Both branches give CorniceRise at u = 2.6, since (2.6 + 2.8) / 5.4 = 1, so the ball meets no
    // step there. FallingBall uses this smooth curve in place of RidgeAt, whose noise would make
    // the ball jitter; change the shape of one and the other has to follow.
    return u < 2.6f ? CorniceRise * SmoothStep((u + SlopeLead) / 5.4f) : CorniceRise + 0.1f * (u - 2.6f);
}

// One slope, in the frame of its hazard.
class Slope
{
public:
    // Everything in here is measured from the hazard's root: x from span.X and heights from rootY.
    // The profile is kept by reference, so a Slope must not outlive it. The index seeds the noise,
    // so the same hazard gets the same slope each time it is built.
    Slope(int index, const Core::HazardSpan& span, float rootY, const Core::TrackProfile& profile)
        : _profile(profile), _x(span.X), _rootY(rootY), _index(static_cast<float>(index)), _seed(1.7f * _index + 0.3f),
          _fall(span.Range - 0.4f)
    {
        if (!span.OnDeck())
            return;
        // The deck is found by its height, within 5 cm, and by its extent with half a metre to
        // spare at each end. There is no break, so the last match counts. Without a match _deck
        // stays empty and the foot follows the ground.
        for (const Core::LedgeSpan& deck : profile.Ledges())
            if (std::abs(deck.TopY - span.DeckY) <= 0.05f && deck.Start - 0.5f <= _x && _x <= deck.End + 0.5f)
                _deck = {deck.Start - _x, deck.End - _x};
    }

    [[nodiscard]] MeshLists Paint() const
    {
        MeshLists mesh;
        mesh.Reserve(2048, 3072);
        for (int i = 0; i < SlopeCols; ++i)
            AddColumn(mesh, From() + SlopeWidth * static_cast<float>(i) / SlopeCols,
                      From() + SlopeWidth * static_cast<float>(i + 1) / SlopeCols);
        AddCorniceRoll(mesh);
        AddRocks(mesh);
        return mesh;
    }

private:
    [[nodiscard]] float From() const { return _fall - SlopeLead; }
    [[nodiscard]] float To() const { return _fall + SlopeTail; }

    // The foot follows the ground below the hazard, but never rises above it, and lies flat below a deck.
    [[nodiscard]] float FootAt(float x) const
    {
        // The strict comparison rejects the empty interval {0, 0}; otherwise x = 0 would count as
        // deck on a slope that has none.
        if (_deck.X <= x && x <= _deck.Y && _deck.X < _deck.Y)
            return -0.3f;
        // Ground 2 m below the root gives a foot at -2.3, ground 1 m above it still gives -0.3.
        // The 0.3 m sinks the foot, so no gap opens under the slope.
        return std::min(_profile.HeightAt(_x + x) - _rootY - 0.3f, -0.3f);
    }
    [[nodiscard]] float RidgeAt(float x) const
    {
        const float u = x - _fall;
        const float along = Clamp01((u + SlopeLead) / SlopeWidth);
        // The exponent runs from 0.55 up to 0.45 of the way along to 1.2 from 0.85 on. Below 1 it
        // fattens the sine's hump, above 1 it thins it.
        const float power = 0.55f + 0.65f * Clamp01((along - 0.45f) * 2.5f); // steeper on its far side
        // At the far end the sine can come out a hair below zero by rounding, and pow of a
        // negative base with a fractional exponent is NaN, hence the max.
        const float rise = (CorniceRise + 0.3f) * std::pow(std::max(std::sin(Pi * along), 0.0f), power);
        const float fall = (FootAt(x) + 0.3f) * (1 - Clamp01(rise / 1.5f)); // both ends lie on the ground
        // The noise is scaled by the rise, so it fades out at both ends, where rise is 0 and the
        // ridge ends 0.3 above the foot. The second, finer noise sets in only where the ridge is
        // more than 1 m high.
        return rise + fall + (0.5f * Noise(0.6f * u + _seed, 1.7f) - 0.25f) * Clamp01(rise) +
               0.35f * (Noise(1.3f * u + _seed, 5.2f) - 0.5f) * Clamp01(rise - 1);
    }
    // The point at fraction u up the slope.
    [[nodiscard]] Vec3 PointAt(float x, float u) const
    {
        const float foot = FootAt(x);
        const float rise = RidgeAt(x) - foot;
        // Height is gained early: halfway up, u = 0.5, the slope already has 0.75 of its rise, so
        // it is steep at the foot and flattens towards the ridge.
        const float eased = Clamp01(1 - (1 - u) * (1 - u));
        const float lean = Clamp01(rise / 1.6f);
        // The relief is multiplied by sin(Pi * u), which vanishes at the foot and at the top. The
        // last row therefore lies on RidgeAt, where the rolled lip and the back are joined on. Low
        // parts of the slope also lean back less, because lean reaches 1 only at a rise of 1.6 m.
        return {x, foot + rise * eased + 0.16f * std::sin(Pi * u) * (Noise(0.9f * x + _seed, 5 * u) - 0.5f),
                CorniceZ0 + lean * (SlopeLean * u * u + 0.5f * u * (Noise(0.42f * x + _seed, 2.4f * u) - 0.25f)) -
                    0.35f * u * (1 - lean)};
    }
    // Blue in the valleys and gullies, warm where the low sun reaches the crest.
    [[nodiscard]] Color32 ShadeAt(float x, float u) const
    {
        // Colour depends on the height reached, not just on u: the top of a low end counts as low
        // and stays blue. The mixes below are laid over one another, so their order matters; the
        // gullies have to come after the warm crest to cut into it.
        const float high = Clamp01(u) * Clamp01(RidgeAt(x) / CorniceRise + 0.1f);
        Color32 shade = Mix(SlopeValley, HangShade, SmoothStep(0.15f, 0.6f, high));
        shade = Mix(shade, HangSnow, SmoothStep(0.62f, 0.85f, high));
        shade = Mix(shade, SlopeWarm, SmoothStep(0.9f, 1, high));
        shade = Mix(shade, SlopeValley,
                    0.7f * (1 - 0.3f * u) * SmoothStep(0.54f, 0.58f, Noise(0.45f * x + 7.3f, 3.2f * u + 0.04f * x)));
        shade = Mix(shade, HangShade,
                    0.6f * SmoothStep(0.7f, 0.74f, Noise(2.4f * x + 1.1f, 9 * u)) * SmoothStep(0.55f, 0.8f, u));
        return Mix(shade, HangShade, 0.2f * u * Noise(0.9f * x + 3.1f, 4 * u));
    }

    void AddColumn(MeshLists& mesh, float a, float b) const
    {
        for (int row = 0; row < SlopeRows; ++row)
        {
            const float low = static_cast<float>(row) / SlopeRows;
            const float high = static_cast<float>(row + 1) / SlopeRows;
            // Neighbouring columns work out their common edge from the same x with the same
            // functions, so the corners coincide and no cracks show, though each quad is added on
            // its own.
            AddQuad(mesh, {PointAt(a, low), PointAt(a, high), PointAt(b, high), PointAt(b, low)},
                    {ShadeAt(a, low), ShadeAt(a, high), ShadeAt(b, high), ShadeAt(b, low)});
        }
        const Vec3 topA = PointAt(a, 1);
        const Vec3 topB = PointAt(b, 1);
        // Behind the ridge the snow falls in two steps: after 3.2 m it has lost about a fifth of
        // its height, and after 8.5 m it is 0.2 above the foot. From the front this closes the
        // view past the crest.
        const Vec3 backA{a, Lerp(FootAt(a), topA.Y, 0.8f) + 0.2f, topA.Z + 3.2f};
        const Vec3 backB{b, Lerp(FootAt(b), topB.Y, 0.8f) + 0.2f, topB.Z + 3.2f};
        const auto high = [&](float x) { return Mix(SlopeValley, HangSnow, RidgeAt(x) / 2); };
        AddQuad(mesh, {topA, backA, backB, topB}, {ShadeAt(a, 1), high(a), high(b), ShadeAt(b, 1)});
        AddQuad(mesh, {backA, {a, FootAt(a) + 0.2f, topA.Z + 8.5f}, {b, FootAt(b) + 0.2f, topB.Z + 8.5f}, backB},
                {high(a), HangShade, HangShade, high(b)});
    }

    // The lip that the wind has rolled along the ridge, thickest in the middle.
    void AddCorniceRoll(MeshLists& mesh) const
    {
        constexpr int Segments = 22;
        constexpr std::array Colors = {HangDeep, HangShade, HangSnow, SlopeWarm, HangSnow};
        const float from = From() + 1.4f;
        const float to = To() - 2.2f;
        const auto ring = [&](std::size_t k, float x)
        {
            // The sine brings the thickness to nothing at both ends, so the lip runs out into the
            // ridge and needs no end caps.
            const float thick =
                std::sin(Pi * Clamp01((x - from) / (to - from))) * (0.32f + 0.12f * Noise(0.6f * x + _seed, 4.4f));
            // Five points, k = 0 to 4, sweep from -1.9 to 1.4 radians. The cosine is largest near
            // k = 2, which pushes the middle of the lip towards the course and makes it overhang.
            const float angle = 3.3f * static_cast<float>(k) / 4 - 1.9f;
            return Vec3{x, RidgeAt(x) - 0.12f + 0.85f * thick * std::sin(angle),
                        CorniceZ0 + 1 - 1.6f * thick * std::cos(angle)};
        };
        for (int i = 0; i < Segments; ++i)
        {
            const float a = from + (to - from) * static_cast<float>(i) / Segments;
            const float b = from + (to - from) * static_cast<float>(i + 1) / Segments;
            for (std::size_t k = 0; k < 4; ++k)
                AddQuad(mesh, {ring(k, a), ring(k + 1, a), ring(k + 1, b), ring(k, b)},
                        {Colors[k], Colors[k + 1], Colors[k + 1], Colors[k]});
        }
    }

    void AddRocks(MeshLists& mesh) const
    {
        // Walks along the slope in strides of 2.4 to 4 m. A spot that is too low is passed over
        // but still uses up one of the four tries, so a flat slope gets fewer rocks.
        float x = From() + 2.2f;
        for (int n = 0; n < 4 && x < To() - 1.6f; ++n)
        {
            const Vec3 p = PointAt(x, 0.4f + 0.4f * Fraction(5.1f * x + _index));
            if (RidgeAt(x) >= 1.4f && p.Y >= 0.4f)
            {
                // Multiplying two fractions makes small rocks more frequent than large ones; the
                // size stays between 0.3 and 0.8.
                const float size =
                    0.3f + 0.5f * Fraction(2.3f * x + 0.7f * _index) * Fraction(0.9f * x + 1.3f * _index + 0.4f);
                const Vec3 center{p.X, p.Y, p.Z + 0.25f * size};
                AddLump(mesh, center, Vec3{1.45f, 0.85f, 1} * size, 1.3f * x + _index);
            }
            x += 2.4f + 1.6f * Fraction(3.7f * x + _index);
        }
        for (int n = 0; n < 2; ++n) // at the cornice
        {
            const auto f = static_cast<float>(n);
            // The first rock falls between 0.25 and 0.4 of the stretch, the second between 0.75
            // and 0.9, so the two can't run into each other.
            const float rockX = Lerp(From() + 2.5f, To() - 3, 0.5f * f + 0.25f + 0.15f * Fraction(0.7f * _index + f));
            const Vec3 p = PointAt(rockX, 0.88f);
            if (RidgeAt(rockX) >= 2 && p.Y >= 0.6f)
                AddLump(mesh, p + Vec3{0, 0, 0.3f}, {0.9f, 0.55f, 0.6f}, 2.1f * rockX + _index);
        }
    }

    // A rock that pokes through the snow, flat on top. It stands on the slope: a round one would show its dark
    // underside to the camera and seem to float.
    static void AddLump(MeshLists& mesh, Vec3 center, Vec3 size, float seed)
    {
        // With the golden ratio these twelve corners form a regular icosahedron, which is then
        // dented by up to 18 percent each way.
        constexpr float G = 1.618034f;
        constexpr std::array<Vec3, 12> Corners = {{{-1, G, 0},
                                                   {1, G, 0},
                                                   {-1, -G, 0},
                                                   {1, -G, 0},
                                                   {0, -1, G},
                                                   {0, 1, G},
                                                   {0, -1, -G},
                                                   {0, 1, -G},
                                                   {G, 0, -1},
                                                   {G, 0, 1},
                                                   {-G, 0, -1},
                                                   {-G, 0, 1}}};
        constexpr std::array<std::array<std::size_t, 3>, 20> Faces = {
            {{0, 11, 5},  {0, 5, 1},  {0, 1, 7},  {0, 7, 10}, {0, 10, 11}, {1, 5, 9}, {5, 11, 4},
             {11, 10, 2}, {10, 7, 6}, {7, 1, 8},  {3, 9, 4},  {3, 4, 2},   {3, 2, 6}, {3, 6, 8},
             {3, 8, 9},   {4, 9, 5},  {2, 4, 11}, {6, 2, 10}, {8, 6, 7},   {9, 8, 1}}};
        std::array<Vec3, 12> placed;
        for (std::size_t k = 0; k < placed.size(); ++k)
        {
            Vec3 way =
                Normalized(Corners[k]) * (0.82f + 0.36f * Fraction(3.1f * seed + 0.618f * static_cast<float>(k)));
            // Lower corners are moved out to the full width and further down, which turns the
            // underside into upright walls set in the snow. The division is sound because none of
            // the corners lies on the vertical axis, so out isn't zero.
            if (const float out = std::sqrt(way.X * way.X + way.Z * way.Z); way.Y < 0)
                way = {way.X / out, 1.5f * way.Y, way.Z / out};
            placed[k] = center + Vec3{way.X, way.Y > 0.3f ? 0.7f * way.Y : way.Y, way.Z} * size;
        }
        for (const auto& [a, b, c] : Faces)
        {
            const Vec3 n = Normalized(Cross(placed[b] - placed[a], placed[c] - placed[a]));
            const Color32 rock = Mix(Gabbro, GabbroLit, 0.3f * n.X + 0.5f - 0.5f * n.Z);
            const Color32 color = n.Y > 0.45f ? HangSnow : Mix(rock, HangDeep, 0.5f); // no darker than what hurts
            AddTriangle(mesh, placed[a], placed[b], placed[c], color);
        }
    }

    const Core::TrackProfile& _profile;
    float _x;
    float _rootY;
    float _index;
    float _seed;
    float _fall;      // where the ball falls
    Vec2 _deck{0, 0}; // what the hazard's deck covers; nothing without one
};

// Light points all around say that it hurts.
void AddPoints(MeshLists& mesh)
{
    constexpr int Count = 12;
    constexpr float Foot = 0.62f, Tip = 1.02f, Width = 0.13f;
    for (int i = 0; i < Count; ++i)
    {
        const auto n = static_cast<float>(i);
        // Steps of equal height combined with the golden angle spread the points evenly. With
        // twelve of them, up runs from 0.917 to -0.917, never quite 1, so flat stays above zero.
        const float up = 1 - 2 * (n + 0.5f) / Count, around = 2.399963f * n; // evenly over the ball
        const float flat = std::sqrt(1 - up * up);
        const Vec3 way{flat * std::cos(around), up, flat * std::sin(around)};
        // Close to the poles the cross product with Up would shrink to almost nothing and give no
        // reliable direction, so the first and last points use Right. As way is a unit vector at
        // right angles to side, other gets the same length, Width, and the rim is square.
        const Vec3 side = Normalized(Cross(way, std::abs(up) < 0.9f ? Vec3::Up() : Vec3::Right())) * Width;
        const Vec3 other = Cross(way, side);
        const std::array rim = {side, other, -side, -other};
        for (std::size_t k = 0; k < rim.size(); ++k)
            AddTriangle(mesh, way * Foot + rim[k], way * Tip, way * Foot + rim[(k + 1) % rim.size()], DangerTip);
    }
}

// Lumpy, white on top and blue underneath.
MeshPtr SnowballMesh(int seed)
{
    constexpr int Rings = 14;
    constexpr int Columns = 22;
    const auto s = static_cast<float>(seed);
    MeshLists mesh;
    mesh.Reserve(std::size_t{Rings + 1} * (Columns + 1), std::size_t{Rings} * Columns * 6);
    for (int ring = 0; ring <= Rings; ++ring)
        for (int column = 0; column <= Columns; ++column)
        {
            const float down = Pi * static_cast<float>(ring) / Rings;
            // Each ring has one vertex more than it has columns. The modulo puts the last one at
            // exactly the angle of the first, so position and noise agree and the seam stays
            // closed.
            const float around = 2 * Pi * static_cast<float>(column % Columns) / Columns;
            const Vec3 way{std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around)};
            const float broad = Noise(2.2f * way.X + s, 2.2f * way.Y + 1.3f * way.Z + 4.1f);
            const float fine = Noise(5.3f * way.X + 2.1f * way.Z + s, 5.3f * way.Y + 1.7f);
            const float bump = 0.6f * std::max(broad - 0.45f, 0.0f) + 0.25f * std::max(fine - 0.6f, 0.0f);
            mesh.Add(way * (0.7f * (0.92f + 0.1f * broad) + bump),
                     Mix(BallShade, HangSnow, 0.6f + 0.55f * way.Y + 0.9f * bump));
        }
    for (std::uint32_t ring = 0; ring < Rings; ++ring)
        for (std::uint32_t column = 0; column < Columns; ++column)
        {
            // Indices count from the first vertex of the mesh: ring 1, column 2 gives q = 25 and
            // below = 48. The sphere must therefore go into the empty lists first, and AddPoints
            // only after it.
            const std::uint32_t q = ring * (Columns + 1) + column;
            const std::uint32_t below = q + Columns + 1;
            mesh.AddTriangle(q, q + 1, below);
            mesh.AddTriangle(q + 1, below + 1, below);
        }
    AddPoints(mesh);
    return mesh.ToMesh("Snowball");
}

constexpr float StakeHeight = 1.7f; // over the heads of runners

const MeshPtr& StakeMesh()
{
    // Built on first use and shared by all stakes. The pointer is allocated and not deleted, so no
    // destructor runs for it when the program ends.
    static const MeshPtr& mesh = *new MeshPtr(
        []
        {
            MeshLists stake;
            TrackMesh::AddBox(stake, {-0.035f, 0.035f}, {-0.1f, StakeHeight}, {-0.035f, 0.035f}, HangDeep);
            return stake.ToMesh("Stake");
        }());
    return mesh;
}

// A triangle with an exclamation mark, from its lower edge up.
const MeshPtr& WarningMesh()
{
    static const MeshPtr& mesh = *new MeshPtr(
        []
        {
            const auto triangle = [](MeshLists& to, float half, float low, float high, float z, Color32 color) {
                AddTriangle(to, {-half, low, z}, {0, high, z}, {half, low, z}, color);
            };
            const auto bar = [](MeshLists& to, float half, float low, float high) {
                TrackMesh::AddBox(to, {-half, half}, {low, high}, {-0.13f, -0.09f}, Iron);
            };
            MeshLists board;
            // The layers are set 1 cm apart, the red one nearer to the camera than the iron one
            // and the bars nearest, so they don't flicker through each other.
            triangle(board, 0.8f, 0, 1.3f, -0.07f, Iron);
            triangle(board, 0.61f, 0.11f, 1.1f, -0.08f, DangerTip);
            bar(board, 0.07f, 0.4f, 0.78f);
            bar(board, 0.07f, 0.2f, 0.32f);
            return board.ToMesh("Warning");
        }());
    return mesh;
}
}

std::vector<Ref<Object>> KuzeyProps::AddWarnings(Object& avalanche, float range)
{
    constexpr float Spacing = 12; // one is always in sight
    const MaterialPtr material = Material::Find("course/Hazard");
    std::vector<Ref<Object>> warnings;
    // With a range of 20 the stakes stand at -19, -7, 5 and 17. Stopping 2 m short of the range
    // keeps even the last board more than SinksOver from a ball at the start, so it is still fully
    // raised when the crossing begins. A range of 1.5 or less gives none.
    for (float x = 1 - range; x < range - 2; x += Spacing)
    {
        Object& stake = AddMesh(avalanche, "Stake_" + std::to_string(warnings.size()), StakeMesh(), material);
        stake.SetLocalPosition({x, 0, Lanes::DeepLaneBackZ});
        Object& warning = AddMesh(stake, "Warning", WarningMesh(), material, false);
        warning.SetLocalPosition({0, StakeHeight, 0});
        // The board is returned, not the stake. PoseSnowball finds the stake's place through the
        // board's parent, so the board has to remain its direct child.
        warnings.emplace_back(&warning);
    }
    return warnings;
}

bool KuzeyProps::BuildSnowball(int index, const Core::HazardSpan& span, const Core::TrackProfile& profile)
{
    // Checked before anything is placed, so a false return leaves the scene and _snowballs as they
    // were.
    const TemplatePtr form = _view.TemplateFor(Core::HazardKind::Avalanche);
    if (!form || !form->Sample().FindChild("Blade"))
        return false;
    const float y = span.OnDeck() ? span.DeckY : profile.HeightAt(span.X);
    Object& avalanche = _view.Place(*form, "Avalanche_" + std::to_string(index), span.X, y);
    AddMesh(avalanche, "Cornice", Slope(index, span, y, profile).Paint().ToMesh("Cornice"),
            Material::Find("course/Snowbank"));

    // The template's own look is switched off before the ball is added below the same object; the
    // other way round, the loop would hide the ball too.
    Object& blade = *avalanche.FindChild("Blade");
    for (Renderer* renderer : blade.GetAllBelow<Renderer>(Object::Which::All))
        renderer->SetEnabled(false);
    AddMesh(blade.AddChild("Snowball"), "Ball", SnowballMesh(index), Material::Find("course/Hazard"));
    const float depth = Lanes::DepthAt(0, profile, span.X, y);
    MarkLanding(avalanche, span.Range, depth);
    _snowballs.push_back(
        {span, &blade, depth, span.OnDeck() ? AddWarnings(avalanche, span.Range) : std::vector<Ref<Object>>{}});
    return true;
}

KuzeyProps::BallPose KuzeyProps::FallingBall(const Core::HazardSpan& span, float warning)
{
    constexpr float RollsBack = 2.3f; // along the ridge
    // Squaring makes the ball start slowly. It moves forward from q = 0.3 and drops from q = 0.55,
    // which is a warning of 0.74: about 49 of the 66 ticks pass on the ridge and 17 remain for the
    // fall. At 1 it is at span.Range and LowY, at depth 0.
    const float q = warning * warning;
    const float start = span.Range + RollsBack;
    const float x = start - std::min(q, 1.0f) * RollsBack;
    // The 0.4 is the same that Slope takes off the range for _fall. If only one of them changed,
    // the ball would float above the ridge or sink into it.
    const float top = CorniceTop(x - span.Range + 0.4f) + 0.6f * span.Radius;
    return {{x, Lerp(top, span.LowY, SmoothStep(0.55f, 1, q)), BallStartZ * (1 - SmoothStep(0.3f, 1, q))},
            {-260 * q, 0, -(start - x) / span.Radius * Degrees}};
}

void KuzeyProps::PoseSnowball(const Snowball& snowball) const
{
    if (!snowball.Ball)
        return;
    const Core::HazardSpan& span = snowball.Span;
    Object& ball = *snowball.Ball;
    const std::int32_t tick = _view.Tick();
    const bool isActive = span.Active(tick);
    const float toCome =
        static_cast<float>(span.PeriodTicks - Core::CycleTick(tick, span.PhaseTicks, span.PeriodTicks));
    // With 40 ticks left and an alpha of 0 this gives 1 - 40 / 66 = 0.39; with more than RollTicks
    // + alpha left it is 0. Taking alpha off keeps the motion smooth between ticks.
    const float warning = isActive ? 0 : Clamp01(1 - (toCome - _view.Alpha()) / RollTicks);
    const float gone = _view.Gone(span);
    TrackPropsView::Show(ball, isActive || warning > 0 || gone < 1);
    if (isActive)
    {
        const float x = _view.TickLerp(span.XOffset(_view.PrevTick()), span.XOffset(tick));
        // Distance over radius is the angle of a ball that rolls without slipping. As the angle
        // comes from the position, it needs no memory of earlier frames.
        ball.SetLocal({x, span.LowY, snowball.Depth},
                      Quaternion::AngleAxis(-x / span.Radius * Degrees, Vec3::Forward()), Vec3::One());
    }
    else if (warning > 0) // it grows out of the snow on the ridge
    {
        BallPose pose = FallingBall(span, warning);
        // Blends in the runners' depth as the ball leaves the ridge: nothing at BallStartZ, half
        // at half that depth, all of it at 0. So it lands just where the active branch takes over,
        // without a jump.
        pose.Position.Z += snowball.Depth * (1 - pose.Position.Z / BallStartZ);
        ball.SetLocal(pose.Position, Quaternion::Euler(pose.Degrees), Vec3::One() * SmoothStep(4 * warning));
    }
    else if (gone < 1) // and runs out into it; on a deck, through which it would be seen to fall, it runs dry
    {
        const float x = -span.Range - 1.5f * gone;
        const float size = span.OnDeck() ? 1 - gone : 1 - 0.5f * gone;
        // On a deck the ball shrinks as fast as it sinks, so the underside of a ball of this
        // radius stays level at LowY - Radius. In snow it sinks two radii and shrinks only to
        // half, which takes its top below that level.
        const float sunk = span.OnDeck() ? span.Radius * gone : 2 * span.Radius * gone;
        ball.SetLocal({x, span.LowY - sunk, snowball.Depth},
                      Quaternion::AngleAxis(-x / span.Radius * Degrees, Vec3::Forward()), Vec3::One() * size);
    }

    for (const Ref<Object>& board : snowball.Warnings)
    {
        constexpr float SinksOver = 2; // metres before the ball passes
        // Reads the position set above, so the boards must come after the ball. The ball travels
        // towards negative x: way is positive while it approaches and negative once it has passed.
        // At 1 m the board is half down.
        const float way = ball.LocalPosition().X - board->Parent()->LocalPosition().X;
        // In the warning all boards rise together and are up after an eighth of it, about 8 ticks.
        // Once the ball is gone, warning is 0 and they stay hidden.
        const float raised = SmoothStep(isActive ? way / SinksOver : 8 * warning);
        TrackPropsView::Show(*board, raised > 0);
        board->SetLocalScale({1, std::max(raised, 0.01f), 1});
    }
}
}
