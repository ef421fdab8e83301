/*
 * Sets the landmark behind the finish and hangs a lamp, and where the look has the materials an
 * ember and halo cards, on it as children. Their places and sizes are therefore in the mark's own
 * metres and grow with its scale. A look without a landmark gets nothing, and one whose glow has
 * no alpha gets the bare mark.
 */
#include "Track/Scenery/Life/FinishMark.h"

#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/Life/LifeLook.h"

namespace Tornik::Track
{
namespace
{
constexpr float EmberHeight = 2.32f; // over the mark's foot

// The middle of what is seen of the mark, in its own metres.
float MiddleOf(Object& mark)
{
    // With nothing to measure, the ember's height has to do.
    if (!mark.GetBelow<Renderer>())
        return EmberHeight;
    // Bounds are in world metres, so the scale is divided out: a centre 6 m above the foot of a
    // mark scaled by 2 gives 3. The lower limit prevents a division by zero.
    return (Scenery::WorldBounds(mark).Center().Y - mark.Position().Y) / std::max(mark.LocalScale().Y, 0.01f);
}

void AddHalo(Object& mark, const char* name, const MaterialPtr& material, Vec3 at, float size, Color32 color)
{
    // The colour sits in the corners, so each halo needs a mesh of its own but all can share one
    // material.
    MeshData card = Shapes::Card(1, 1);
    card.Colors.assign(card.Positions.size(), color);
    Object& halo = mark.AddChild(name);
    halo.SetLocal(at + Vec3{0, 0.05f, 0}, {}, {size, size, 1});
    auto& renderer = halo.Add<MeshRenderer>(std::make_shared<Mesh>(name, std::move(card)), material);
    renderer.CastsShadows = renderer.ReceivesShadows = false;
}

void AddEmber(Object& mark, const MaterialPtr& material)
{
    Object& core = mark.AddChild("EmberCore");
    core.SetLocal({0, EmberHeight, 0}, {}, Vec3::One() * 0.6f);
    core.Add<MeshRenderer>(std::make_shared<Mesh>("EmberCore", Shapes::Sphere(Vec3::One() * 2)), material)
        .CastsShadows = false;
}
}

void PlaceFinishMark(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    if (!look.Life->FinishLandmark)
        return;
    Object& mark = look.Life->FinishLandmark->Place(s.Life);
    mark.SetLocalPosition({s.LevelLength + 7, s.CourseHeight(s.LevelLength) - 0.1f, 5.5f});
    if (look.Life->FinishMarkScale > 0)
        mark.SetLocalScale(Vec3::One() * look.Life->FinishMarkScale);
    if (look.Life->FinishGlow.A <= 0)
        return;

    const MaterialPtr& ember =
        look.Life->FinishCoreMaterial ? look.Life->FinishCoreMaterial : look.Materials->LavaMaterial;
    // Measured after scaling and before any halo is added, since the cards would count towards the
    // bounds.
    const float middle = ember ? EmberHeight : MiddleOf(mark);
    Object& lamp = mark.AddChild("FinishGlow");
    lamp.SetLocalPosition({0, ember ? 2.2f : middle, -1.2f});
    lamp.Add<Light>(Light::Kind::Point, look.Life->FinishGlow, 3 * look.Life->FinishGlow.A, 7.0f);
    if (ember)
        AddEmber(mark, ember);
    const MaterialPtr& halo = look.Life->FinishHaloMaterial;
    if (!halo)
        return;
    if (ember)
    {
        AddHalo(mark, "EmberHalo", halo, {0, middle, -1}, 4.6f, {255, 132, 48, 255});
        AddHalo(mark, "EmberHaloCore", halo, {0, middle, -1.05f}, 1.9f, {255, 230, 170, 255});
        return;
    }
    Color32 glow = ToColor32(look.Life->FinishGlow);
    // The alpha has already set the lamp's strength; the halos take only the hue and stay opaque
    // in colour.
    glow.A = 255;
    // From back to front the cards get smaller and brighter, each at its own depth.
    AddHalo(mark, "GlowAura", halo, {0, middle + 0.6f, 1.2f}, 15.64f, Darken(glow, 0.35f));
    AddHalo(mark, "GlowHalo", halo, {0, middle, 0.5f}, 8.74f, glow);
    AddHalo(mark, "GlowHaloCore", halo, {0, middle, 0.15f}, 3.42f, Lighten(glow, 0.65f));
}
}
