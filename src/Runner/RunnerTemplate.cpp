/*
 * Builds the tree of objects that makes up a runner and hands the builder to a template for
 * placing. BuildRunner adds the view and the animator, then the slime figure with its parts and
 * eyes, an empty root for a character rig, the effects, the trail, the shield and the shadow. It
 * notes what it builds in the view's RunnerBody, through which the view later shows, hides and
 * colours it. Meshes made here are shared by all runners, and several shapes get their mesh only
 * when the view knows its element.
 */
#include "Runner/RunnerTemplate.h"

#include "Engine/Render/Shapes.h"
#include "Runner/Rig/RigTemplates.h"
#include "Runner/RunnerTrail.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeAnimator.h"
#include "Runner/SlimeEffects.h"
#include "Runner/SlimeShapes.h"

namespace Tornik::Runner
{
namespace
{
constexpr float EyeRadius = 0.14f;
constexpr float GazeYaw = 44; // degrees from the viewer's side towards where the runner runs

MeshPtr EyeMesh()
{
    // Allocated and never deleted, so the mesh is shared and can't be destroyed at exit while
    // something still uses it. The other static references here work the same way.
    static const auto& mesh =
        *new MeshPtr(std::make_shared<Mesh>("Eye", Shapes::Sphere({EyeRadius * 2, EyeRadius * 2, EyeRadius * 2}, 16)));
    return mesh;
}

// Dark, with the sky in it. It looks out of the eye along -z.
MeshPtr PupilMesh()
{
    static const auto& mesh = []() -> const MeshPtr&
    {
        MeshData data;
        const auto add = [&](Vec3 size, Vec3 at, Color color)
        {
            MeshData ball = Shapes::Sphere(size, 12);
            Shapes::Paint(ball, color);
            // Both balls go into one mesh, so a pupil needs just one renderer and its colours must
            // sit in the vertices.
            data.Append(ball, Matrix::FromParts(at, {}, Vec3::One()));
        };
        add({0.15f, 0.18f, 0.06f}, {}, Color::FromHex(0x2B1E33));
        // The highlight reaches from -0.018 to -0.038 in z, while the dark ball's surface lies at
        // about -0.025 there, so it sticks out and stays visible.
        add({0.06f, 0.07f, 0.02f}, {-0.025f, 0.04f, -0.028f}, Color::White());
        return *new MeshPtr(std::make_shared<Mesh>("Pupil", std::move(data)));
    }();
    return mesh;
}

// The mesh may be null: the slime and its parts are built without one and get theirs from
// RunnerView.
Object& AddShape(Object& parent, const char* name, MeshPtr mesh, const char* material)
{
    Object& object = parent.AddChild(name);
    object.Add<MeshRenderer>(std::move(mesh), Material::Find(material));
    return object;
}

void BuildEyes(Object& figure, RunnerBody& body, SlimeAnimator& animator)
{
    Object& eyes = figure.AddChild("Eyes");
    const Quaternion gaze = Quaternion::Euler(0, -GazeYaw, 0);
    // RunnerView::PlaceEyes finds the eyes by these names, so both places must change together.
    for (const char* name : {"EyeL", "EyeR"})
    {
        Object& eye = AddShape(eyes, name, EyeMesh(), "Eye");
        Object& pupil = AddShape(eye, "Pupil", PupilMesh(), "Eye");
        // Sits at 0.123 from the eye's middle, just inside the radius of 0.14, so that its front
        // shows. The yaw moves it to about 0.086 in x and -0.089 in z and turns its face the same
        // way.
        pupil.SetLocal(gaze * Vec3{0, 0, -EyeRadius * 0.88f}, gaze);
        for (Object* part : {&eye, &pupil})
            part->Get<MeshRenderer>()->CastsShadows = false;
        animator.Pupils.emplace_back(&pupil);
    }
    body.Eyes = &eyes;
    animator.Eyes = &eyes;
}

void BuildParts(Object& slime, RunnerBody& body)
{
    Object& parts = slime.AddChild("Parts");
    for (std::size_t part = 0; part < SlimePartsSet::PartCount; ++part)
    {
        const std::string name(SlimePartsSet::PartNames[part]);
        const bool isDrawnOn = SlimePartsSet::IsInk(part) || SlimePartsSet::IsBlush(part);
        // The shape hangs below a pivot so that it can turn about its own middle.
        // RunnerView::ShowPartsOf moves the pivot there once the mesh is known.
        Object& pivot = parts.AddChild(name + "Pivot");
        Object& shape = AddShape(pivot, name.c_str(), nullptr, isDrawnOn ? "SlimeFace" : "Slime");
        shape.Get<MeshRenderer>()->CastsShadows = part == SlimePartsSet::Crest; // the others lie in the body's
        body.PartSlots[part] = {&pivot, shape.Get<MeshRenderer>()};
    }
    body.Parts = &parts;
}

void BuildTrail(Object& runner, RunnerView& view)
{
    Object& tail = runner.AddChild("Trail");
    tail.SetLocalPosition({-0.2f, 0, 0.1f});
    static const auto& material = *new MaterialPtr(std::make_shared<Material>("RunnerTrail", "Sprite"));
    auto& trail = tail.Add<TrailRenderer>(material);
    trail.Seconds = 0.28f;
    trail.Width = 0.62f;
    trail.WidthOver = {{0, 1}, {1, 0.1f}};
    // RunnerTrail turns it on in the frames in which the runner is fast.
    trail.IsEmitting = false;
    runner.Add<RunnerTrail>(view, trail);
}

void BuildRunner(Object& runner)
{
    auto& view = runner.Add<RunnerView>();
    auto& animator = runner.Add<SlimeAnimator>(); // after the view, which it follows in every frame
    RunnerBody& body = view.Body;

    Object& figure = runner.AddChild("Figure");
    Object& slime = AddShape(figure, "Slime", nullptr, "Slime");
    body.Figure = &figure;
    body.Slime = slime.Get<MeshRenderer>();
    BuildParts(slime, body);
    BuildEyes(figure, body, animator);
    animator.View = &view;
    animator.Body = &slime;

    Object& rigRoot = runner.AddChild("Rig");
    // The runner's origin is at the middle of its body; this puts the rig's origin at the feet.
    rigRoot.SetLocalPosition({0, -body.HalfHeight, 0});
    body.RigRoot = &rigRoot;
    body.RigOf = RigTemplate;
    animator.RigRoot = &rigRoot;

    runner.Add<SlimeEffects>(view);
    BuildTrail(runner, view);

    static const auto& bubble =
        *new MeshPtr(std::make_shared<Mesh>("Shield", Shapes::Sphere({1.75f, 1.75f, 1.75f}, 24)));
    Object& shield = AddShape(runner, "Shield", bubble, "Shield");
    shield.Get<MeshRenderer>()->CastsShadows = false;
    shield.SetLocalPosition({0, 0.2f, 0});
    // Stays hidden until RunnerView::UpdateLook finds time left on a shield.
    shield.SetActive(false);
    body.Shield = &shield;

    constexpr float width = 0.68f; // as wide as a head, with the soft edge around it
    static const auto& spot = *new MeshPtr(std::make_shared<Mesh>("Shadow", Shapes::Plane(width, width)));
    Object& shadow = AddShape(runner, "Shadow", spot, "ContactShadow");
    shadow.Get<MeshRenderer>()->CastsShadows = false;
    body.Shadow = &shadow;

    static const MeshPtr& rock = *new MeshPtr(SlimeShapes::Rock());
    static const MeshPtr& balloon = *new MeshPtr(SlimeShapes::Balloon());
    static const MeshPtr& ghost = *new MeshPtr(SlimeShapes::Ghost());
    body.PartSets = SlimeShapes::All();
    // Needs at least one set, and the first must not be null. The mesh is a start value that
    // SetElement replaces with the one of the element.
    body.SlimeLook = {body.PartSets.front()->Body, Material::Find("Slime")};
    body.RockLook = {rock, Material::Find("Rock")};
    body.BalloonLook = {balloon, Material::Find("Slime")};
    body.GhostLook = {ghost, Material::Find("Ghost")};
    body.XRayMaterial = Material::Find("XRay");
}
}

const TemplatePtr& RunnerTemplate()
{
    static const auto& runner = *new TemplatePtr(Template::Make("Runner", BuildRunner));
    return runner;
}
}
