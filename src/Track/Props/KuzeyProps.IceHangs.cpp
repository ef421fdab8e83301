/*
 * Builds hanging icicles with whatever carries them and moves them with the race's ticks.
 * BuildIceHang chooses a ledge, an eave or a wall, generates the cluster, glint and cord, and
 * appends them to _iceHangs; the length of that list also picks the next house, so the order of
 * building affects the look. PoseIceHang reads the height from the hazard's span and moves only
 * the blade, stretches the cord after it and shows the glint when IsAboutToFall looks ahead and
 * finds a drop. MarkLanding serves the snowballs as well.
 */
#include <array>

#include "Core/Track/TrackProfile.h"
#include "Track/Lanes.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Props/KuzeyProps.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Shapes/KuzeyLedge.h"
#include "Track/Shapes/PropMesh.h"

// Icicles that drop onto the course and are pulled up again. They hang from the eaves of a house, from a wall or from a
// ledge of rock, and tremble and sparkle before they fall.
namespace Tornik::Track
{
using namespace PropsPalette;
using Core::TrackProfile;

namespace
{
// The origin of what carries icicles, from their top at rest and from the runners' line.
constexpr float EaveGutter = 1.25f; // below
constexpr float EaveZ = 1.9f;
constexpr float WallZ = 2.2f;
constexpr float WallYScale = 1.25f;
constexpr float EaveRowScale = 0.74f; // houses in a row are narrower

// How deep the icicles hang.
constexpr float EaveBladeZ = 1.2f;
constexpr float WallBladeZ = 1.55f;
constexpr float DripBladeZ = 0.15f;

constexpr float ClusterScale = 1.3f; // to be seen from afar; a runner is no smaller than what this adds

// How far ahead IsAboutToFall looks, and so how long the icicles tremble before a drop.
constexpr std::int32_t WarnTicks = 30;

// Frozen snow that holds the icicles together: it tells them from the eave behind.
void AddCap(MeshLists& mesh, float y)
{
    // The cap is an oval, half as deep as it is wide. Its skirt reaches 0.1 below y, which hides
    // the tops of the spikes, as these vary by up to 0.06 either way.
    constexpr int Sides = 9;
    const auto rim = [&](int i, float radius, float up)
    {
        const float angle = 2 * Pi * static_cast<float>(i) / Sides;
        return Vec3{radius * std::cos(angle), y + up, 0.5f * radius * std::sin(angle)};
    };
    for (int i = 0; i < Sides; ++i)
    {
        AddQuad(mesh, {rim(i, 0.5f, -0.1f), rim(i, 0.56f, 0.06f), rim(i + 1, 0.56f, 0.06f), rim(i + 1, 0.5f, -0.1f)},
                {HangShade, HangSnow, HangSnow, HangShade});
        AddQuad(mesh, {rim(i, 0.56f, 0.06f), rim(i, 0.3f, 0.2f), rim(i + 1, 0.3f, 0.2f), rim(i + 1, 0.56f, 0.06f)},
                {HangSnow, HangSnow, HangSnow, HangSnow});
        AddTriangle(mesh, rim(i, 0.3f, 0.2f), {0, y + 0.22f, 0}, rim(i + 1, 0.3f, 0.2f), HangSnow);
    }
}

MeshPtr IcicleCluster(float radius, int index, bool hasCrust)
{
    struct Spike
    {
        float Place;
        float Length; // in radii
        float Width;
    };
    constexpr std::array<Spike, 5> Spikes = {
        {{0, 2.2f, 0.24f}, {-0.21f, 1.65f, 0.18f}, {0.21f, 1.65f, 0.18f}, {-0.39f, 1.1f, 0.13f}, {0.39f, 1.1f, 0.13f}}};
    constexpr int Sides = 6;
    constexpr std::array<Color32, Sides> Colors = {SpikeDark, SpikeDark, SpikeDark, SpikeLight, SpikeMid, SpikeDark};
    const auto a = static_cast<float>(index);
    MeshLists mesh;
    mesh.Reserve(200, 300);
    for (std::size_t i = 0; i < Spikes.size(); ++i)
    {
        // The offsets are fractions of the index and the spike's number, so a hazard looks the
        // same whenever it is built, yet differs from its neighbours.
        const auto& [place, factor, r] = Spikes[i];
        const auto n = static_cast<float>(i);
        const float x = place + (Fraction(0.31f * a + 0.618f * n) - 0.5f) * 0.06f;
        const float z = (Fraction(0.7f * a + 0.414f * n) - 0.5f) * 0.24f;
        const float top = radius + (Fraction(0.37f * a + 0.73f * n) - 0.5f) * 0.12f;
        // Lengths count from the top, one radius above the blade's origin. The middle spike is
        // about 2.2 radii long, so its tip ends some 1.2 radii below the origin, before
        // ClusterScale is applied.
        const float length = factor * radius * (0.92f + 0.16f * Fraction(0.13f * a + 0.57f * n));
        // Width is copied by name because lambdas could not capture a structured binding such as r
        // before C++20.
        const auto rim = [&, width = r](std::size_t j)
        {
            const float angle = 2 * Pi * static_cast<float>(j) / Sides;
            return Vec3{x + width * std::cos(angle), top, z + width * std::sin(angle)};
        };
        const Vec3 tip{x, top - length, z};
        // The side faces stop 72 percent of the way to the tip; the rest is added as separate
        // triangles in the danger colour, so the end that hurts stands out.
        const auto at = [&](std::size_t j) { return rim(j) + (tip - rim(j)) * 0.72f; }; // where its point begins
        for (std::size_t j = 0; j < Sides; ++j)
        {
            TrackMesh::Face(mesh, at(j), rim(j), rim(j + 1), at(j + 1), Colors[j]);
            AddTriangle(mesh, at(j), at(j + 1), tip, DangerTip);
        }

        // About a third of the spikes go without a plate. For index 0 the fractions are 0, 0.37,
        // 0.74, 0.11 and 0.48, so spikes 1, 2 and 4 get one.
        if (!hasCrust || Fraction(0.21f * a + 0.37f * n) < 0.35f)
            continue;
        const float half = std::min(1.5f * r, 0.12f); // a plate of ice that holds it
        const float skew = half * (Fraction(0.91f * n + a) - 0.5f) * 0.28f;
        const float y = top + (Fraction(1.31f * n + a) - 0.5f) * 0.12f;
        const float front = z - r + (Fraction(0.5f * a + 2.17f * n) - 0.5f) * 0.3f;
        AddQuad(mesh,
                {{x - half, y - skew, front},
                 {x - 0.8f * half, y + 0.07f - skew, front},
                 {x + 0.9f * half, y + 0.05f + skew, front},
                 {x + half, y + skew, front}},
                {HangIceDeep, HangIce, HangIce, HangIceDeep});
    }
    AddCap(mesh, radius);
    return mesh.ToMesh("IcicleCluster");
}

const MeshPtr& GlintMesh()
{
    static const MeshPtr& mesh = *new MeshPtr(
        []
        {
            constexpr Color32 C = HangGlint;
            constexpr float Long = 0.32f;
            constexpr float Thin = 0.03f;
            MeshLists cross;
            AddQuad(cross, {{-Long, -Thin, 0}, {-Long, Thin, 0}, {Long, Thin, 0}, {Long, -Thin, 0}}, {C, C, C, C});
            AddQuad(cross, {{-Thin, -Long, 0}, {-Thin, Long, 0}, {Thin, Long, 0}, {Thin, -Long, 0}}, {C, C, C, C});
            return cross.ToMesh("Glint");
        }());
    return mesh;
}

// A metre long, down from where it hangs.
const MeshPtr& CordMesh()
{
    static const MeshPtr& mesh = *new MeshPtr(
        []
        {
            // Exactly 1 m long and hanging from its origin, so that the vertical scale set in
            // PoseIceHang is the cord's length in metres.
            MeshLists cord;
            TrackMesh::AddBox(cord, {-0.04f, 0.04f}, {-1, 0}, {-0.04f, 0.04f}, HangSnow);
            return cord.ToMesh("Cord");
        }());
    return mesh;
}

// A red house behind the course, for looks that have an eave but no houses.
void AddEaveWall(Object& root, float top, float roofBase)
{
    using TrackMesh::AddBox;
    // The walls reach up to the higher of the two, so no gap is left under the roof when it sits
    // above the eave.
    const float base = std::max(top, roofBase);
    MeshLists mesh;
    mesh.Reserve(512, 768);
    AddBox(mesh, {-3.3f, 3.3f}, {-0.3f, base}, {2.2f, 6.8f}, WallRed, WallRedDark);
    for (float y = 0.25f; y < top - 0.1f; y += 0.4f)
        AddBox(mesh, {-3.3f, 3.3f}, {y, y + 0.035f}, {2.185f, 2.2f}, WallRedDark);
    for (const float x : {-3.4f, 3.14f})
        AddBox(mesh, {x, x + 0.26f}, {-0.3f, top}, {2.16f, 2.5f}, WallTrim);
    for (const float x : {-2.1f, 1.1f})
    {
        // Frames and panes stand a few centimetres in front of one another, from the wall at 2.2
        // to the panes at 2.13, so that surfaces don't share a plane and flicker.
        AddBox(mesh, {x, x + 1}, {1, 2.2f}, {2.15f, 2.19f}, WallTrim);
        AddBox(mesh, {x + 0.1f, x + 0.9f}, {1.1f, 2.1f}, {2.13f, 2.16f}, WallWindow);
    }
    AddBox(mesh, {-0.45f, 0.45f}, {-0.3f, 1.9f}, {2.15f, 2.19f}, WallTrim);
    AddBox(mesh, {-0.36f, 0.36f}, {-0.3f, 1.8f}, {2.13f, 2.16f}, WallRedDark);

    const float ridge = base + 1.9f;
    AddQuad(mesh, {{-3.5f, base, 2.1f}, {-3.5f, ridge, 4.5f}, {3.5f, ridge, 4.5f}, {3.5f, base, 2.1f}},
            {HangShade, HangSnow, HangSnow, HangShade});
    AddQuad(mesh, {{3.5f, base, 6.9f}, {3.5f, ridge, 4.5f}, {-3.5f, ridge, 4.5f}, {-3.5f, base, 6.9f}},
            {HangShade, HangSnow, HangSnow, HangShade});
    AddTriangle(mesh, {-3.3f, base, 6.8f}, {-3.3f, ridge - 0.1f, 4.5f}, {-3.3f, base, 2.2f}, WallRedDark);
    AddTriangle(mesh, {3.3f, base, 2.2f}, {3.3f, ridge - 0.1f, 4.5f}, {3.3f, base, 6.8f}, WallRed);
    AddMesh(root, "Wall", mesh.ToMesh("Wall"), Material::Find("course/Scenery"));
}

// The row of houses at that part of the course: from, to, first house and how many; their number is 0 outside of rows.
Vec4 EaveRowAt(const BiomeProfile& look, float part)
{
    // The end of a row is excluded, so where two rows touch the point belongs to the second. If
    // rows overlap, the first in the list wins.
    for (const Vec4& row : look.Props->IcicleEaveSpans)
        if (row.X <= part && part < row.Y && row.W > 0)
            return row;
    return {};
}
}

int KuzeyProps::HouseOrder(int number, int houses)
{
    if (houses < 2)
        return 0;
    int house = 0;
    // Each step lies between 1 and houses - 1, so it is no multiple of houses and two neighbours
    // always differ. With four houses the steps are 3, 2, 3, 2, which gives 0, 3, 1, 0, 2.
    for (int n = 1; n <= number; ++n) // on from the one before by a step that never comes back to it
        house += 1 + static_cast<int>(Fraction(0.6180339f * static_cast<float>(n) + 0.137f) *
                                      static_cast<float>(houses - 1));
    return house % houses;
}

void KuzeyProps::AddEave(Object& root, const Core::HazardSpan& span, const Vec4& row)
{
    const BiomeProfile& look = _view.Look();
    // Counts what has been built so far, drips and ledges included. BuildIceHang must therefore
    // call this before it adds its own entry.
    const auto number = static_cast<int>(_iceHangs.size());
    const auto houses = static_cast<int>(look.Props->IcicleHouses.size());
    const float gutter = span.HighY + span.Radius + 0.05f - EaveGutter;
    // BuildIceHang comes here only when the look has houses or a source, so without houses the
    // source is there to be placed.
    if (houses == 0)
    {
        Object& eave = look.Props->IcicleSource->Place(root);
        eave.Name = "Eave";
        eave.SetLocalPosition({0, gutter, EaveZ});
        float roof = gutter + EaveGutter;
        // The bounds are in world space, so this has to follow the positioning above, and the
        // root's height is taken off to return to its frame.
        for (const Renderer* renderer : eave.GetAllBelow<Renderer>())
            roof = std::max(roof, renderer->WorldBounds().Max.Y - root.Position().Y);
        AddEaveWall(root, gutter + 0.65f, roof - 0.35f);
        return;
    }
    const int inRow = static_cast<int>(row.W);
    // In a row the houses follow in order from its first: with first 2, three in the row and four
    // houses, number 4 gives house 3 and number 5 wraps round to 0.
    const int house = inRow > 0 ? (static_cast<int>(row.Z) + number % inRow) % houses : HouseOrder(number, houses);
    const TemplatePtr& form = look.Props->IcicleHouses[static_cast<std::size_t>(house)];
    if (!form)
        return;
    Object& eave = form->Place(root);
    eave.Name = "Eave";
    // Every other round through the houses is mirrored.
    const float mirror = number / houses % 2 == 1 ? -1.0f : 1.0f;
    eave.SetLocal({0, gutter, EaveZ}, {}, {mirror * (inRow > 0 ? EaveRowScale : 1), 1, 1});
}

bool KuzeyProps::BuildIceHang(int index, const Core::HazardSpan& span, const TrackProfile& profile, bool isDrip)
{
    const BiomeProfile& look = _view.Look();
    const TemplatePtr form = _view.TemplateFor(Core::HazardKind::Icicle);
    if (!form || !form->Sample().FindChild("Blade"))
        return false;
    const float y = span.OnDeck() ? span.DeckY : profile.HeightAt(span.X);
    Object& root = _view.AddOwned((isDrip ? "IceDrip_" : "Icicle_") + std::to_string(index), {span.X, y, 0});

    // The part is a fraction of the course's length; the lower limit of 1 avoids a division by
    // zero on an empty profile.
    const Vec4 row = EaveRowAt(look, span.X / std::max(profile.Length(), 1.0f));
    const bool hasHouse = !look.Props->IcicleHouses.empty() || look.Props->IcicleSource;
    const float lane = span.OnDeck() ? Lanes::DepthAt(0, profile, span.X, y) : 0; // in the middle of who runs there
    float depth = DripBladeZ + lane;
    bool hasCrust = false;
    // Drips always get a ledge, and so does a look without any house. A row of houses takes
    // precedence over IcicleLedge and leads to an eave even if IcicleEave is off.
    if (isDrip || !hasHouse || (look.Props->IcicleLedge && row.W <= 0))
        KuzeyLedge::Build(root, index, span, profile, look, !isDrip);
    else if (look.Props->IcicleEave || row.W > 0)
    {
        AddEave(root, span, row);
        depth = EaveBladeZ;
        hasCrust = look.Props->IcicleHouses.empty();
    }
    else
    {
        Object& wall = look.Props->IcicleSource->Place(root); // without one it would be a ledge
        wall.Name = "Wall";
        wall.SetLocal({0, 0, WallZ}, {}, {1, WallYScale, 1});
        depth = WallBladeZ;
        hasCrust = true;
    }

    Object& blade = root.AddChild("Blade");
    Object& cluster = blade.AddChild("Cluster");
    // Depth and scale belong to the cluster, not the blade: PoseIceHang overwrites the blade's
    // whole position, with a depth of 0, on each call.
    cluster.SetLocal({0, 0, depth}, {}, Vec3::One() * ClusterScale);
    AddMesh(cluster, "Spikes", IcicleCluster(span.Radius, index, hasCrust), Material::Find("course/Icicle"), false);
    Object& glint = blade.AddChild("Glint");
    glint.SetLocalPosition({0, 0.9f * span.Radius, depth - 0.45f});
    AddMesh(glint, "Glint", GlintMesh(), Material::Find("Glow"), false);
    // The cord hangs from the root, so its upper end stays in place while the blade drops away
    // from it.
    Object& cord = root.AddChild("Cord");
    cord.SetLocalPosition({0, span.HighY + 0.9f * span.Radius, depth});
    AddMesh(cord, "Cord", CordMesh(), Material::Find("course/Icicle"), false);
    MarkLanding(root, 0, lane);
    _iceHangs.push_back({span, &blade, &glint, &cord, isDrip});
    return true;
}

void KuzeyProps::MarkLanding(Object& root, float x, float z)
{
    // Looked up once, on the first call, and the result is kept. If the template isn't found then,
    // no landing is marked from that point on.
    static const TemplatePtr mark = Template::Find("north/Landing");
    if (mark)
        mark->Place(root).SetLocalPosition({x, 0.02f, z});
}

bool KuzeyProps::IsAboutToFall(const Core::HazardSpan& span, bool isDrip, std::int32_t tick)
{
    const auto isDown = [&](std::int32_t at)
    { return isDrip ? TrackProfile::DripDown(span, at) : span.CenterOffset(at) < span.HighY - 0.05f; };
    // Up now but down WarnTicks later. If it is first down at tick 100 and stays so for at least
    // 30 ticks, this holds from tick 70 to 99 and ends as the fall begins.
    return !isDown(tick) && isDown(tick + WarnTicks);
}

void KuzeyProps::PoseIceHang(const IceHang& hang, float time) const
{
    if (!hang.Blade || !hang.Glint)
        return;
    const std::int32_t tick = _view.Tick();
    const bool warns = IsAboutToFall(hang.Span, hang.IsDrip, tick);
    const float y = _view.TickLerp(hang.Span.CenterOffset(_view.PrevTick()), hang.Span.CenterOffset(tick));
    hang.Blade->SetLocalPosition({warns ? 0.05f * std::sin(42 * time) : 0, y, 0});
    // The length is the distance fallen, so the lower end keeps 0.9 radii above the blade's
    // centre: at HighY 4 and y 1 the cord is 3 m long. The minimum keeps the scale from reaching
    // zero at rest.
    if (hang.Cord)
        hang.Cord->SetLocalScale({1, std::max(hang.Span.HighY - y, 0.01f), 1});
    TrackPropsView::Show(*hang.Glint, warns);
    // The cross turns by 90 degrees per unit of time, and fmod keeps the angle small as time
    // grows. Its size pulses between 0.6 and 1.1, so it never vanishes during the warning.
    if (warns)
        hang.Glint->SetLocal(hang.Glint->LocalPosition(),
                             Quaternion::AngleAxis(std::fmod(90 * time, 360.0f), Vec3::Forward()),
                             Vec3::One() * (std::abs(std::sin(11 * time)) * 0.5f + 0.6f));
}
}
