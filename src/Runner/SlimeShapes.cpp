/*
 * Builds the slimes' meshes from code and numbers alone. A row of Designs gives an element its
 * body form, crest, extras, eyelid and brow, and Make turns the row into a set of parts. The
 * outline from ProfileOf is used twice: it is turned into the body, and Skin reads from it where
 * eyes, brows, paws and mouth lie, so they follow when a form changes. All keeps its sets after
 * the first call, while Rock, Balloon and Ghost build a new mesh at each call.
 */
#include "Runner/SlimeShapes.h"

#include <array>
#include <cmath>
#include <functional>

#include "Engine/Math/Noise.h"
#include "Engine/Render/Shapes.h"

namespace Tornik::Runner::SlimeShapes
{
using Core::Element;

namespace
{
// Yaw 0 looks along -z and grows towards +x, so the face points along about (0.59, -0.81) in x and
// z.
constexpr float FaceYaw = 36; // degrees from the viewer's side towards where the runner runs

// Vertex colours go over the colour of the part.
constexpr Color Full = Color::White();
constexpr Color Dim = {0.82f, 0.82f, 0.86f, 1};
constexpr Color Dark = {0.6f, 0.58f, 0.68f, 1};

// One shape put together from simple ones.
class Clay
{
public:
    // The shape is turned about its own origin and then moved to `at`. For a Drop that origin is
    // its lower end, not its middle.
    Clay& Add(MeshData shape, Vec3 at, Vec3 turn = {}, Color color = Full)
    {
        return Place(std::move(shape), Matrix::FromParts(at, Quaternion::Euler(turn), Vec3::One()), color);
    }
    Clay& Place(MeshData shape, const Matrix& place, Color color = Full)
    {
        // Painted while it is still apart, so the colour doesn't touch the shapes already in the
        // clay.
        Shapes::Paint(shape, color);
        _data.Append(shape, place);
        return *this;
    }
    // Works on what has been added so far, so it comes after the last Add or Place: a later shape
    // would miss it.
    Clay& Ground(float from, float to, float amount)
    {
        Shapes::Ground(_data, from, to, amount);
        return *this;
    }
    [[nodiscard]] MeshPtr Bake(std::string name) const { return std::make_shared<Mesh>(std::move(name), _data); }

private:
    MeshData _data;
};

// ---- Bodies

constexpr float FootRoom = 0.05f; // the body is that far above the ground, on its feet

// Filled by position in Designs and in Rock, so the order of the fields matters. With three
// numbers, as for Poison, a body is smooth, has 20 sides and no tip.
struct BodyForm
{
    float Width;     // radius, metres
    float Roundness; // 1 a ball, towards 0 a barrel
    float Pear;      // how much wider below than above
    float Tip = 0;   // how far its top is drawn up, metres
    int Sides = 20;
    bool IsSmooth = true;
};

// The outline from the bottom to the top, as radius and height. Skin counts on this order, since
// it searches upwards.
std::vector<Vec2> ProfileOf(const BodyForm& form)
{
    const int rings = form.IsSmooth ? 14 : 6;
    std::vector<Vec2> profile;
    for (int i = 0; i <= rings; ++i)
    {
        // Equal angles from -90 to 90 degrees, so `up` goes from -1 to 1 and the rings lie closer
        // together towards both ends.
        const float angle = Pi * (static_cast<float>(i) / static_cast<float>(rings) - 0.5f);
        const float up = std::sin(angle);
        // The ends are set to 0 by hand: a rounded quarter turn can have a cosine just below 0,
        // and a broken power of that is not a number. A smaller Roundness keeps the sides full: a
        // cosine of 0.5 becomes 0.55 with 0.85, but 0.81 with 0.3.
        const float around = i == 0 || i == rings ? 0 : std::pow(std::cos(angle), form.Roundness);
        // Only the part above 0.55 is drawn up, slowly at first: at 0.775 by a quarter of Tip, at
        // 1 by the whole.
        const float drawn = form.Tip * std::pow(Clamp01((up - 0.55f) / 0.45f), 2.0f);
        // Pear 0.2 makes the radius up to 1.2 times as wide below and 0.8 times above. The lower
        // half is flattened by FootRoom, so a body reaches from -0.39 to 0.44 plus its Tip.
        profile.push_back({form.Width * around * (1 - form.Pear * up) * (1 - 0.5f * Clamp01(drawn * 2)),
                           (up < 0 ? HalfHeight - FootRoom : HalfHeight) * up + drawn});
    }
    return profile;
}

// The surface of a body: where its face goes.
class Skin
{
public:
    // Takes the form that the body is made from; with another one, the parts would float or sink
    // in.
    explicit Skin(const BodyForm& form) : _profile(ProfileOf(form)) {}

    // At a height and a direction around, with z into the body, pushed out by `out` metres.
    [[nodiscard]] Matrix At(float yaw, float y, float out = 0, float roll = 0) const
    {
        const auto [radius, slope] = Measure(y);
        const float turn = yaw * Radians;
        // Square to the outline: where the body narrows upwards the slope is negative, and the
        // normal leans up.
        const Vec3 normal = Normalized({std::sin(turn), -slope, -std::cos(turn)});
        const Vec3 at = Vec3{std::sin(turn) * radius, y, -std::cos(turn) * radius} + normal * out;
        // The roll acts first, in the plane of the part, and then the part is laid against the
        // surface.
        return Matrix::FromParts(at, Quaternion::LookRotation(-normal) * Quaternion::Euler(0, 0, roll), Vec3::One());
    }
    // Just the place, without the turn. A negative `out` goes below the surface, as for the eyes.
    [[nodiscard]] Vec3 PointAt(float yaw, float y, float out) const { return At(yaw, y, out).Point({}); }

private:
    struct Ring
    {
        float Radius;
        float Slope; // of the radius by the height
    };
    // Straight between two points of the outline. A height beyond its ends goes on along the first
    // or last piece.
    [[nodiscard]] Ring Measure(float y) const
    {
        std::size_t i = 0;
        // Stops at the last piece at the latest, so that the point i + 1 exists. The outline needs
        // two points or more.
        while (i + 2 < _profile.size() && _profile[i + 1].Y < y)
            ++i;
        const Vec2 step = _profile[i + 1] - _profile[i];
        // The floor keeps two points at the same height from dividing by zero.
        const float slope = step.X / std::max(step.Y, 1e-4f);
        return {_profile[i].X + slope * (y - _profile[i].Y), slope};
    }

    std::vector<Vec2> _profile;
};

// ---- Crests. They stand on the top of the head, at height `top`.

MeshData Drop(float radius, float height) // a ball drawn up to a point
{
    std::vector<Vec2> profile;
    constexpr int rings = 10;
    for (int i = 0; i <= rings; ++i)
    {
        const float t = static_cast<float>(i) / rings;
        // The root pushes the widest place down to about a fifth of the height, where it is 1.075
        // times `radius`. Both ends close on the axis.
        profile.push_back(
            {i == 0 || i == rings ? 0 : radius * std::sin(Pi * std::sqrt(t)) * (1.15f - 0.3f * t), height * t});
    }
    return Shapes::Lathe(profile, 12);
}
MeshData Crystal(float radius, float height)
{
    // Begins a little below its origin and is widest at 62% of its height: at 0.26 for a height of
    // 0.42.
    const std::array profile = {Vec2{0, -0.05f}, Vec2{radius * 0.8f, 0}, Vec2{radius, height * 0.62f}, Vec2{0, height}};
    return Shapes::Lathe(profile, 6, false);
}
MeshData Ball(Vec3 size, int sides = 14)
{
    return Shapes::Sphere(size, sides);
}

// A positive turn about z tips a shape's top towards -x, the runner's back, and a negative one
// forwards. The drops start below `top`, so that their roots are hidden in the head.
void WaterCrest(Clay& clay, float top)
{
    clay.Add(Drop(0.11f, 0.34f), {-0.02f, top - 0.08f, 0}, {0, 0, 28});
    clay.Add(Drop(0.06f, 0.18f), {0.15f, top - 0.08f, -0.04f}, {0, 0, -32}, Dim);
}
void FireCrest(Clay& clay, float top)
{
    // The side flames start lower than the middle one, because the head falls away to the sides.
    clay.Add(Drop(0.15f, 0.5f), {0, top - 0.12f, 0}, {0, 0, 10});
    clay.Add(Drop(0.11f, 0.34f), {0.16f, top - 0.13f, 0}, {0, 0, -26}, Dim);
    clay.Add(Drop(0.12f, 0.38f), {-0.18f, top - 0.14f, 0}, {0, 0, 38}, Dim);
}
void PoisonCrest(Clay& clay, float top)
{
    // Goes out along the underside first, then around the rim and up, so the cap is closed from
    // below. Its radius of 0.56 against the body's 0.4 makes the outline of a mushroom.
    const std::array cap = {Vec2{0, -0.10f},    Vec2{0.44f, -0.12f}, Vec2{0.56f, -0.07f}, Vec2{0.55f, 0.02f},
                            Vec2{0.45f, 0.14f}, Vec2{0.28f, 0.23f},  Vec2{0.12f, 0.265f}, Vec2{0, 0.27f}};
    clay.Add(Shapes::Lathe(cap, 22), {-0.02f, top, 0}, {0, 0, 7});
    constexpr Color spot = {0.36f, 0.42f, 0.75f, 1};
    for (const Vec3 at : {Vec3{0.2f, 0.13f, -0.33f}, Vec3{-0.16f, 0.2f, -0.24f}, Vec3{-0.41f, 0.08f, -0.22f},
                          Vec3{0.42f, 0.1f, -0.08f}, Vec3{0.08f, 0.26f, 0}})
        clay.Add(Ball({0.17f, 0.1f, 0.17f}, 10), at + Vec3{0, top, 0}, {}, spot);
}
void LightningCrest(Clay& clay, float top)
{
    const auto bar = [](float length) { return Shapes::Box({length, 0.09f, 0.09f}, 0.015f); };
    // Two steep bars with a falling one between them make the zigzag. They overlap where they
    // meet, so a new length needs new places too.
    clay.Add(bar(0.26f), {-0.03f, top + 0.06f, 0}, {0, 0, 62});
    clay.Add(bar(0.2f), {0.01f, top + 0.19f, 0}, {0, 0, -18});
    clay.Add(bar(0.28f), {0.04f, top + 0.31f, 0}, {0, 0, 62});
}
void IceCrest(Clay& clay, float top)
{
    clay.Add(Crystal(0.1f, 0.42f), {0, top - 0.08f, 0}, {0, 0, 6});
    clay.Add(Crystal(0.08f, 0.32f), {0.15f, top - 0.1f, -0.03f}, {0, 0, -24}, Dim);
    clay.Add(Crystal(0.085f, 0.34f), {-0.16f, top - 0.12f, 0.02f}, {0, 0, 32}, Dim);
    clay.Add(Crystal(0.06f, 0.24f), {-0.28f, top - 0.2f, -0.04f}, {0, 0, 56});
}
// A shell, so it's on the back.
void StoneCrest(Clay& clay, float)
{
    // Measured from the middle of the body and not from its top, which is why the height goes
    // unused. The spots below are measured from here.
    constexpr Vec3 back = {-0.3f, 0.06f, 0.02f};
    clay.Add(Ball({0.62f, 0.84f, 0.92f}, 18), back, {0, 0, 10});
    // A ring lies flat until turned: 90 degrees set it upright, and 10 more follow the tilt of the
    // shell.
    clay.Add(Shapes::Ring(0.41f, 0.1f, 20), back + Vec3{0.08f, 0, 0}, {0, 0, 100}, Dark);
    for (const Vec3 at : {Vec3{-0.24f, 0.2f, -0.24f}, Vec3{-0.3f, -0.05f, -0.22f}, Vec3{-0.1f, 0.33f, -0.2f},
                          Vec3{-0.14f, 0.04f, -0.39f}, Vec3{-0.13f, -0.24f, -0.3f}})
        clay.Add(Ball({0.16f, 0.16f, 0.12f}, 8), back + at, {}, Dark);
}
void WindCrest(Clay& clay, float top)
{
    // Each turn of the swirl is smaller and further forward.
    struct Turn
    {
        float X, Y, Size;
    };
    // Only the second turn, of size 0.37, falls between the limits for Dim, which sets it off from
    // its neighbours.
    for (const Turn turn : {Turn{0, 0, 0.5f}, Turn{0.03f, 0.12f, 0.37f}, Turn{0.0f, 0.23f, 0.25f},
                            Turn{0.07f, 0.31f, 0.15f}, Turn{0.15f, 0.33f, 0.09f}})
        clay.Add(Ball({turn.Size, turn.Size * 0.42f + 0.03f, turn.Size}), {turn.X, top + turn.Y, 0}, {0, 0, 12},
                 turn.Size > 0.3f && turn.Size < 0.4f ? Dim : Full);
}
void ShadowCrest(Clay& clay, float top)
{
    for (const float side : {-1.0f, 1.0f})
    {
        const float x = side * 0.2f + 0.02f;
        // The lower piece leans outwards by 24 degrees, and the cone on it leans back in by 12, so
        // the horn bends.
        clay.Add(Shapes::Cylinder(0.11f, 0.075f, 0.18f, 10), {x, top - 0.02f, 0}, {0, 0, -side * 24});
        clay.Add(Shapes::Cylinder(0.075f, 0, 0.22f, 10), {x + side * 0.055f, top + 0.155f, 0}, {0, 0, side * 12});
    }
}
void MetalCrest(Clay& clay, float top)
{
    clay.Add(Shapes::Cylinder(0.34f, 0.34f, 0.07f, 16), {0, top + 0.0f, 0}, {}, Dim);
    clay.Add(Shapes::Cylinder(0.27f, 0.24f, 0.17f, 6), {0, top + 0.11f, 0}, {0, 15, 0});
}
void NatureCrest(Clay& clay, float top)
{
    clay.Add(Shapes::Cylinder(0.035f, 0.03f, 0.2f, 8), {0, top + 0.06f, 0}, {}, Dim);
    clay.Add(Ball({0.42f, 0.08f, 0.22f}), {0.18f, top + 0.2f, -0.02f}, {-14, 0, 24});
    clay.Add(Ball({0.36f, 0.08f, 0.2f}), {-0.16f, top + 0.19f, -0.02f}, {-14, 0, -30}, Dim);
}

// ---- What else belongs to a body, in its colour

void NoExtras(Clay&) {}
// Both lean back, the rear one by 42 degrees and the front one by 2, so they stay apart when seen
// from the side.
void LightningExtras(Clay& clay) // a hare's ears
{
    for (const float side : {-1.0f, 1.0f})
        clay.Add(Drop(0.1f, 0.42f), {side * 0.2f - 0.06f, 0.3f, 0}, {0, 0, 22 - side * 20}, side < 0 ? Dim : Full);
}
void ShadowExtras(Clay& clay) // a tail
{
    clay.Add(Drop(0.12f, 0.5f), {-0.32f, -0.3f, 0.02f}, {0, 0, 62});
}
void IceExtras(Clay& clay)
{
    clay.Add(Crystal(0.1f, 0.3f), {-0.36f, -0.2f, 0}, {0, 0, 72}, Dim);
}
void NatureExtras(Clay& clay) // a rolled-up tail
{
    clay.Add(Shapes::Ring(0.13f, 0.1f, 16), {-0.5f, -0.18f, 0}, {90, 0, 0}, Dim);
}
void MetalExtras(Clay& clay) // bands and rivets
{
    // Sized by hand for Metal's body, whose radius is about 0.39 at the lower band and 0.36 at the
    // upper. A change of its form needs new radii here.
    for (const float y : {-0.27f, 0.33f})
        clay.Add(Shapes::Ring(y < 0 ? 0.43f : 0.39f, 0.05f, 24), {0, y, 0}, {}, Dark);
}

struct Design
{
    Core::Element Element;
    BodyForm Body;
    // Gets the height of the head with its tip, while Extras places its shapes from the body's
    // middle.
    void (*Crest)(Clay& clay, float top);
    void (*Extras)(Clay& clay);
    float Lid;  // 0..1: how far the eyes are shut
    float Brow; // degrees; above 0 they frown
};
// All returns its sets in the order of these rows, and its header promises them by element.
constexpr Design Designs[] = {
    {Element::Water, {0.46f, 0.8f, 0.12f, 0.06f}, WaterCrest, NoExtras, 0.18f, -8},
    {Element::Fire, {0.45f, 0.85f, 0.14f, 0.04f}, FireCrest, NoExtras, 0.42f, 16},
    {Element::Poison, {0.4f, 0.5f, 0.05f}, PoisonCrest, NoExtras, 0.52f, 4},
    {Element::Lightning, {0.43f, 0.75f, 0.1f}, LightningCrest, LightningExtras, 0.1f, -14},
    {Element::Ice, {0.49f, 0.65f, 0.08f, 0, 8, false}, IceCrest, IceExtras, 0.36f, 8},
    {Element::Stone, {0.42f, 0.7f, 0.1f}, StoneCrest, NoExtras, 0.6f, -4},
    {Element::Wind, {0.47f, 0.95f, 0}, WindCrest, NoExtras, 0.12f, -12},
    {Element::Shadow, {0.44f, 0.75f, 0.16f}, ShadowCrest, ShadowExtras, 0.5f, 18},
    {Element::Metal, {0.42f, 0.3f, 0.04f}, MetalCrest, MetalExtras, 0.3f, 0},
    {Element::Nature, {0.45f, 0.8f, 0.22f}, NatureCrest, NatureExtras, 0.25f, -6},
};

// ---- Parts

constexpr float EyeRadius = 0.165f;
constexpr float EyeY = 0.1f;
// At 9 and 61 degrees the eyes lie to both sides of FaceYaw.
constexpr float EyeBackYaw = FaceYaw - 27;
constexpr float EyeFrontYaw = FaceYaw + 25;

// Over the upper part of an eye, like a cap pulled down.
void AddLid(Clay& body, Vec3 eye, float shut, float yaw)
{
    // A little larger than the eye, so that the lid covers it and doesn't cut into it.
    constexpr float radius = EyeRadius * 1.07f;
    std::vector<Vec2> cap;
    constexpr int rings = 6;
    for (int i = 0; i <= rings; ++i)
    {
        // Runs from 90 degrees down to 0: from the open rim up to the pole, half a ball.
        const float angle = Pi / 2 * static_cast<float>(rings - i) / rings;
        cap.push_back({i == rings ? 0 : radius * std::sin(angle), radius * std::cos(angle)});
    }
    // At 0 the cap is tipped back by 54 degrees, at 0.6 it covers just the upper half, and above
    // that it tips forward over the eye. The turn by -yaw then makes it face the way the eye does.
    const Quaternion turn = Quaternion::Euler(0, -yaw, 0) * Quaternion::Euler(54 - 90 * shut, 0, 0);
    body.Place(Shapes::Lathe(cap, 14), Matrix::FromParts(eye, turn, Vec3::One()), Dim);
}

// A wide open smile.
MeshData Smile(float width, float height)
{
    MeshData smile;
    constexpr int corners = 12;
    std::vector<Vec2> outline;
    for (int i = 0; i <= corners; ++i)
    {
        const float angle = Pi * static_cast<float>(i) / corners;
        outline.push_back({std::cos(angle) * width / 2, -std::sin(angle) * height});
    }
    // The hub of a fan, at index 0. It stands out slightly towards the viewer, since z goes into
    // the body.
    smile.Positions.push_back({0, -height * 0.3f, -0.012f});
    for (const Vec2 point : outline)
        smile.Positions.push_back({point.X, point.Y, 0});
    for (std::uint32_t i = 1; i <= corners; ++i)
        smile.AddTriangle(0, i, i + 1);
    // The outline has 13 points, at 1 to 13. This last triangle joins its two ends along the
    // straight upper lip.
    smile.AddTriangle(0, corners + 1, 1);
    smile.RecalculateNormals();
    return smile;
}

SlimePartsSetPtr Make(const Design& design)
{
    using Set = SlimePartsSet;
    const Skin skin(design.Body);
    auto set = std::make_shared<Set>();
    set->Element = design.Element;
    // The middle of an eye lies 0.045 m under the skin, so with its radius of 0.165 it stands out
    // by 0.12.
    set->EyeBack = skin.PointAt(EyeBackYaw, EyeY, -0.045f);
    set->EyeFront = skin.PointAt(EyeFrontYaw, EyeY, -0.045f);
    set->EyeRadius = EyeRadius;

    // What never moves by itself is drawn with the body: its parts stay away.
    Clay body;
    body.Add(Shapes::Lathe(ProfileOf(design.Body), design.Body.Sides, design.Body.IsSmooth), Vec3{});
    design.Extras(body);
    AddLid(body, set->EyeBack, design.Lid, EyeBackYaw);
    AddLid(body, set->EyeFront, design.Lid, EyeFrontYaw);
    // Shaded only now, so that extras and lids are shaded together with the body.
    set->Body = body.Ground(-HalfHeight, 0.1f, 0.22f).Bake("SlimeBody");

    // The place goes into the vertices, so a part drawn at the body's own place, without a turn,
    // already sits right.
    const auto bake = [&](Set::Part part, MeshData shape, const Matrix& place, Color color = Full)
    { set->Parts[part] = Clay().Place(std::move(shape), place, color).Bake(std::string(Set::PartNames[part])); };
    const auto at = [](Vec3 place) { return Matrix::FromParts(place, {}, Vec3::One()); };

    bake(Set::FootF, Ball({0.3f, 0.17f, 0.24f}), at({0.2f, -HalfHeight + 0.075f, -0.16f}), Dim);
    bake(Set::FootB, Ball({0.3f, 0.17f, 0.24f}), at({-0.14f, -HalfHeight + 0.075f, -0.2f}), Dim);
    const auto paw = [] { return Ball({0.17f, 0.15f, 0.14f}, 12); };
    bake(Set::PawF, paw(), skin.At(FaceYaw + 44, -0.16f, 0.03f));
    bake(Set::PawB, paw(), skin.At(FaceYaw - 62, -0.14f, 0.03f)); // still, but inked

    const auto brow = [] { return Ball({0.2f, 0.05f, 0.05f}, 10); };
    // Opposite rolls: a positive Brow lowers the inner end of both.
    bake(Set::BrowB, brow(), skin.At(EyeBackYaw - 2, EyeY + 0.2f, 0.05f, -design.Brow));
    bake(Set::BrowF, brow(), skin.At(EyeFrontYaw - 2, EyeY + 0.2f, 0.05f, design.Brow));
    bake(Set::Mouth, Smile(0.2f, 0.11f), skin.At(FaceYaw, -0.09f, 0.015f));
    const auto cheek = [] { return Ball({0.12f, 0.08f, 0.03f}, 10); };
    // Both cheeks are one mesh in a single slot, so they can only be moved or hidden together.
    set->Parts[Set::CheekB] = Clay()
                                  .Place(cheek(), skin.At(EyeBackYaw - 14, -0.1f, 0.005f))
                                  .Place(cheek(), skin.At(EyeFrontYaw + 14, -0.1f, 0.005f))
                                  .Bake("Cheeks");

    Clay crest;
    // The real top of the outline: 0.5 for Water, whose Tip is 0.06.
    design.Crest(crest, HalfHeight + design.Body.Tip);
    set->Parts[Set::Crest] = crest.Bake("Crest");
    return set;
}
}

const std::vector<SlimePartsSetPtr>& All()
{
    static const auto& sets = []() -> const std::vector<SlimePartsSetPtr>&
    {
        // Never deleted, so the sets can still be used while other statics are destroyed at exit.
        auto* all = new std::vector<SlimePartsSetPtr>;
        for (const Design& design : Designs)
            all->push_back(Make(design));
        return *all;
    }();
    return sets;
}

MeshPtr Rock()
{
    MeshData stone = Shapes::Lathe(ProfileOf({0.5f, 0.75f, 0.05f, 0, 8, false}), 8, false);
    // The corners of neighbouring faces lie in the same place, and stay together.
    for (Vec3& corner : stone.Positions)
        corner *= 0.88f + 0.26f * Noise(corner.X * 3.1f + 7.3f, corner.Y * 2.7f + corner.Z * 3.7f + 3.1f);
    // The old normals belong to the corners before they were moved.
    stone.RecalculateNormals();
    return Clay().Add(std::move(stone), {}, {}, Color::FromHex(0x9A8F96)).Ground(-HalfHeight, 0.2f, 0.3f).Bake("Rock");
}

// No wider than a slime, so that its eyes fit.
MeshPtr Balloon()
{
    return Clay()
        .Add(Ball({0.94f, 1.0f, 0.94f}, 22), {0, 0.08f, 0})
        .Add(Shapes::Cylinder(0.09f, 0.03f, 0.08f, 10), {0, -0.43f, 0}, {}, Dim)
        .Bake("Balloon");
}

MeshPtr Ghost()
{
    // Six waves on 24 sides leave four corners for each; with far fewer the waves would be lost.
    constexpr int sides = 24;
    // Doesn't start on the axis, so the bell is open below. Only its first ring lies under -0.4
    // and is moved, to between -0.51 and -0.37, still below the next one.
    const std::array bell = {Vec2{0.46f, -0.44f}, Vec2{0.45f, -0.25f}, Vec2{0.44f, 0.0f}, Vec2{0.4f, 0.2f},
                             Vec2{0.3f, 0.36f},   Vec2{0.16f, 0.45f},  Vec2{0.0f, 0.48f}};
    MeshData ghost = Shapes::Lathe(bell, sides);
    // Its hem hangs in waves.
    for (Vec3& point : ghost.Positions)
        if (point.Y < -0.4f)
            point.Y += 0.07f * std::sin(6 * std::atan2(point.Z, point.X));
    return Clay().Add(std::move(ghost), Vec3{}).Bake("Ghost");
}
}
