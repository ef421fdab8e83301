/*
 * Decides what a runner looks like: its element's shapes, its form, its colours, the sled, the
 * flicker after a stun and the shadow. UpdateLook compares the race state with what is shown and
 * calls the costlier steps only on a change. UpdateVisibility alone weighs rig, slime and face
 * against each other, so whatever changes one of its flags must call it. Colours run through
 * ApplyColor, which keeps the plain colour in _currentColor and mixes the status over it when
 * painting.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Engine/Render/Shapes.h"
#include "Runner/AboutDepth.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeAnimator.h"
#include "Services/ElementThemes.h"

namespace Tornik::Runner
{
using Core::ItemKind;

namespace
{
const PropertyId BaseColorId = "_BaseColor";
const PropertyId EmissionId = "_EmissionColor";
const PropertyId VertexColorId = "_VertexColorStrength";

constexpr Color XRayTint = {0.1f, 0.08f, 0.3f, 0.6f};
// Must equal EyeRadius in RunnerTemplate.cpp, since PlaceEyes divides by it to scale the eyes.
constexpr float ProceduralEyeRadius = 0.14f; // of the template's eyes
constexpr float ShadowFadeHeight = 4;        // metres above the ground
constexpr float ShadowLift = 0.03f;
constexpr double BlinksPerSecond = 14; // off and on
constexpr Color SafeGlow = {0.4f, 0.4f, 0.4f, 0};

void SetShown(const Ref<Object>& object, bool isShown)
{
    if (Object* of = object.Get())
        of->SetActive(isShown);
}

// The colour of the status over another one.
Color Mixed(Color color, Color status)
{
    // The status' alpha is its strength: 0.25 moves the colour a quarter of the way. It is made
    // opaque first so that it doesn't thin out the result.
    if (status.A <= 0)
        return color;
    return Lerp(color, status.WithAlpha(1), status.A);
}

// ---- The sled. Planks over two runners whose tips turn up.
struct Plank
{
    Vec3 From;
    Vec3 To;
    Color32 Top;
    Color32 Sides;
};

void AddPlank(MeshData& mesh, const Plank& plank)
{
    // From must be the lower corner on each axis, as the size is To minus From. The box is made
    // around the origin and moved to the middle of the two.
    MeshData box = Shapes::Box(plank.To - plank.From);
    for (const Vec3 normal : box.Normals)
        box.Colors.push_back(normal.Y > 0 ? plank.Top : plank.Sides);
    mesh.Append(box, Matrix::FromParts((plank.From + plank.To) * 0.5f, {}, Vec3::One()));
}

MeshPtr MakeSledMesh()
{
    constexpr Color32 iron{90, 58, 40, 255};
    MeshData mesh;
    AddPlank(mesh, {{-0.45f, 0.10f, -0.26f}, {0.45f, 0.16f, 0.26f}, {196, 128, 70, 255}, {120, 70, 40, 255}});
    for (const float z : {-0.22f, 0.22f})
    {
        AddPlank(mesh, {{-0.35f, 0.02f, z - 0.03f}, {-0.29f, 0.10f, z + 0.03f}, iron, iron});
        AddPlank(mesh, {{0.29f, 0.02f, z - 0.03f}, {0.35f, 0.10f, z + 0.03f}, iron, iron});
        AddPlank(mesh, {{-0.5f, -0.02f, z - 0.035f}, {0.45f, 0.02f, z + 0.035f}, iron, iron});
        AddPlank(mesh, {{0.45f, -0.02f, z - 0.035f}, {0.53f, 0.20f, z + 0.035f}, iron, iron});
    }
    return std::make_shared<Mesh>("Sled", std::move(mesh));
}

// All runners share one.
const RunnerBody::Look& SledLook(const MaterialPtr& rock)
{
    static auto& sled = *new RunnerBody::Look{MakeSledMesh(), nullptr};
    // The mesh exists from the first call, but the material waits for a call that brings a rock
    // material. It is a copy, so painting it white leaves the rocks alone.
    if (!sled.Material && rock)
    {
        sled.Material = rock->Copy("Sled");
        sled.Material->Set(VertexColorId, 1.0f);
        sled.Material->Set(BaseColorId, Color::White());
    }
    return sled;
}
}

// ---- The element

const SlimePartsSet* RunnerView::SetFor(Core::Element element) const
{
    const SlimePartsSet* first = nullptr;
    for (const SlimePartsSetPtr& set : Body.PartSets)
    {
        if (set && set->Element == element)
            return set.get();
        // Remembers the first set that isn't null for an element without one of its own. The
        // result is null only if there is no set at all.
        if (!first)
            first = set.get();
    }
    return first;
}

void RunnerView::SetElement(Core::Element element, const Services::ElementTheme& theme)
{
    _element = element;
    if (const SlimePartsSet* set = SetFor(element))
    {
        Body.SlimeLook.Mesh = set->Body;
        // In another form the slime keeps that form's mesh; it picks up the new body from
        // SlimeLook when it changes back.
        if (MeshRenderer* slime = Body.Slime.Get(); slime && _shownForm == ItemKind::None)
            slime->Mesh = set->Body;
        ShowPartsOf(*set);
        PlaceEyes(*set);
    }
    ColorStaticParts(theme.Primary);
    SetBaseColor(theme.Body);
    EnsureRig();
}

void RunnerView::ShowPartsOf(const SlimePartsSet& set)
{
    for (std::size_t part = 0; part < SlimePartsSet::PartCount; ++part)
    {
        const RunnerBody::Part& slot = Body.PartSlots[part];
        MeshRenderer* shape = slot.Shape.Get();
        if (!shape)
            continue;
        shape->Mesh = set.Parts[part];
        if (Object* pivot = slot.Pivot.Get(); pivot && shape->Mesh)
        {
            const Vec3 middle = shape->Mesh->GetBounds().Center();
            // The pivot goes to the mesh's middle and the shape back by as much, so nothing moves
            // but the part now turns about its centre. A middle of (0.2, 0.1, 0) puts the shape at
            // (-0.2, -0.1, 0).
            pivot->SetLocal(middle);
            shape->Owner().SetLocalPosition(-middle);
        }
    }
    if (auto* animator = Owner().Get<SlimeAnimator>())
    {
        using Parts = SlimePartsSet;
        animator->SetLimbs(PartTransform(Parts::FootF), PartTransform(Parts::FootB), PartTransform(Parts::PawF));
        animator->SetFace(PartTransform(Parts::BrowB), PartTransform(Parts::BrowF), PartTransform(Parts::Mouth),
                          PartTransform(Parts::Crest));
    }
}

void RunnerView::PlaceEyes(const SlimePartsSet& set)
{
    Object* eyes = Body.Eyes.Get();
    if (!eyes)
        return;
    for (const auto& [name, place] : {std::pair("EyeL", set.EyeBack), std::pair("EyeR", set.EyeFront)})
        if (Object* eye = eyes->FindChild(name))
        {
            eye->SetLocalPosition(place);
            eye->SetLocalScale(set.EyeRadius / ProceduralEyeRadius);
        }
}

Object* RunnerView::PartTransform(std::size_t part) const
{
    const RunnerBody::Part& slot = Body.PartSlots[part];
    MeshRenderer* shape = slot.Shape.Get();
    return slot.Pivot ? slot.Pivot.Get() : shape ? &shape->Owner() : nullptr;
}

// ---- Colours

void RunnerView::ColorStaticParts(Color crest)
{
    // Parts in the body's colour are left out here, as ApplyColor paints them along with the
    // slime.
    for (std::size_t part = 0; part < SlimePartsSet::PartCount; ++part)
        if (MeshRenderer* shape = Body.PartSlots[part].Shape.Get(); shape && !SlimePartsSet::IsBodyColored(part))
            shape->Properties.Set(BaseColorId, SlimePartsSet::IsInk(part)     ? Body.Ink
                                               : SlimePartsSet::IsBlush(part) ? Body.Blush
                                                                              : crest);
}

void RunnerView::SetBaseColor(Color color)
{
    _baseColor = color;
    ApplyColor(color);
}

void RunnerView::SetStatus(Color tint, Color emission)
{
    _statusTint = tint;
    _statusEmission = emission;
    // While no colour is set the status is only kept, and the next ApplyColor mixes it in.
    if (_currentColor != Color::Clear())
        ApplyColor(_currentColor);
}

void RunnerView::ApplyColor(Color color)
{
    // Kept without the status and before any return. SetStatus can then mix from the plain colour
    // again, without one tint piling up on another.
    _currentColor = color;
    MeshRenderer* slime = Body.Slime.Get();
    // During x-ray the colour is only remembered, so that the x-ray tint isn't painted over.
    if (!slime || _isXRay)
        return;
    const Color shown = Mixed(color, _statusTint);
    const auto paint = [&](MeshRenderer& renderer)
    {
        renderer.Properties.Set(BaseColorId, shown);
        renderer.Properties.Set(EmissionId, _statusEmission);
    };
    paint(*slime);
    for (std::size_t part = 0; part < SlimePartsSet::PartCount; ++part)
        if (MeshRenderer* shape = Body.PartSlots[part].Shape.Get(); shape && SlimePartsSet::IsBodyColored(part))
            paint(*shape);
    PaintRig();
}

// A character keeps its own colours: only what happens to it tints it.
void RunnerView::PaintRig()
{
    // Entries in _blinking mean that this runner flickers by switching its renderers, so it gets
    // no glow as well.
    if (CastRig* rig = Rig())
        rig->SetTint(Mixed(_isStunShown ? Lerp(Color::White(), Body.Stun, 0.55f) : Color::White(), _statusTint),
                     _isBlinkedOut && _blinking.empty() ? SafeGlow : _statusEmission);
}

// ---- Forms

const RunnerBody::Look& RunnerView::LookOf(ItemKind form) const
{
    switch (form)
    {
    case ItemKind::Rock:
        return Body.RockLook;
    case ItemKind::Balloon:
        return Body.BalloonLook;
    case ItemKind::Ghost:
        return Body.GhostLook;
    default:
        return Body.SlimeLook;
    }
}

void RunnerView::UpdateLook(const Core::RunnerState& state)
{
    // A coach's ghost looks like one only while it has no transformation; a real one wins.
    const ItemKind form = CoachGhost && state.Transformation == ItemKind::None ? ItemKind::Ghost : state.Transformation;
    const bool isStunned = state.StunRemaining > 0;
    if (form != _shownForm || isStunned != _isStunShown)
        ShowForm(form, isStunned);
    // The exchange stores the new value and gives back the old, so the object is touched only when
    // the shield comes or goes.
    if (const bool hasShield = state.ShieldRemaining > 0; std::exchange(_isShieldShown, hasShield) != hasShield)
        SetShown(Body.Shield, hasShield);
    UpdateSled(state.SledRemaining > 0);
    UpdateBlink(state);
}

void RunnerView::ShowForm(ItemKind form, bool isStunned)
{
    // Both are set first because UpdateVisibility reads the form and PaintRig the stun.
    _shownForm = form;
    _isStunShown = isStunned;
    const RunnerBody::Look& look = LookOf(form);
    if (MeshRenderer* slime = Body.Slime.Get())
    {
        slime->Mesh = look.Mesh;
        // A change of form during x-ray must not bring the usual material back.
        slime->SetMaterial(_isXRay && Body.XRayMaterial ? Body.XRayMaterial : look.Material);
        slime->CastsShadows = !_isXRay && form != ItemKind::Ghost;
    }
    UpdateVisibility();
    if (auto* animator = Owner().Get<SlimeAnimator>())
        animator->BaseScale = 1;

    const Color color = form == ItemKind::Rock      ? Color::White()
                        : form == ItemKind::Balloon ? Body.Balloon
                        : form == ItemKind::Ghost   ? Body.Ghost
                                                    : _baseColor;
    // The stun goes into the current colour itself, so a status that changes during a stun is
    // mixed over the stunned colour.
    ApplyColor(isStunned ? Lerp(color, Body.Stun, 0.7f) : color);
}

void RunnerView::PreviewForm(ItemKind form)
{
    _shownForm = form;
    UpdateVisibility();
    if (CastRig* rig = Rig())
        rig->PreviewForm();
}

void RunnerView::UpdateVisibility()
{
    CastRig* rig = Rig();
    if (rig)
    {
        rig->SetVisible(!_isXRay && !_isGagHidden);
        rig->SetForm(_shownForm, Body.GhostLook.Material);
    }
    // A rig replaces the slime, except in x-ray, where the rig hides and the slime shows instead.
    if (MeshRenderer* slime = Body.Slime.Get())
        slime->SetEnabled((!rig || _isXRay) && !_isGagHidden);
    const bool hasFace = !rig && !_isGagHidden && !_isXRay;
    // A rock has no eyes, while a balloon and a ghost keep them. The other parts fit only the
    // plain slime.
    SetShown(Body.Eyes, hasFace && _shownForm != ItemKind::Rock);
    SetShown(Body.Parts, hasFace && _shownForm == ItemKind::None);
}

void RunnerView::SetGagHidden(bool hidden)
{
    if (std::exchange(_isGagHidden, hidden) != hidden)
        UpdateVisibility();
}

void RunnerView::SetFrozen(bool on)
{
    if (CastRig* rig = Rig())
        rig->Frozen = on;
    if (auto* animator = Owner().Get<SlimeAnimator>())
        animator->Frozen = on;
}
void RunnerView::Hold(float seconds)
{
    if (CastRig* rig = Rig())
        rig->Hold(seconds);
    // The later end wins, so a short hold can't cut a longer one off.
    if (auto* animator = Owner().Get<SlimeAnimator>())
        animator->HoldUntil = std::max(animator->HoldUntil, Clock::Frame().Real + static_cast<double>(seconds));
}

void RunnerView::SetXRay(bool on)
{
    // The flag is changed before the rest runs, as UpdateVisibility depends on it.
    if (std::exchange(_isXRay, on) == on)
        return;
    SetShown(Body.Skeleton, on);
    UpdateVisibility();
    MeshRenderer* slime = Body.Slime.Get();
    if (!slime || !Body.XRayMaterial)
        return;
    slime->SetMaterial(on ? Body.XRayMaterial : CurrentBodyMaterial());
    slime->CastsShadows = !on && _shownForm != ItemKind::Ghost;
    slime->Properties.Set(BaseColorId, on ? XRayTint : _currentColor);
}

void RunnerView::UpdateSled(bool isShown)
{
    if (isShown && !_sled)
    {
        const RunnerBody::Look& look = SledLook(Body.RockLook.Material);
        Object& sled = Owner().AddChild("Sled");
        // The sled's runners reach 0.02 below its origin, so this height makes them just touch the
        // ground at the feet.
        sled.SetLocalPosition({0, 0.02f - Body.HalfHeight, 0});
        sled.Add<MeshRenderer>(look.Mesh, look.Material).CastsShadows = false;
        _sled = &sled;
    }
    SetShown(_sled, isShown);
}

// Whoever can't be stunned again for a moment flickers: rivals vanish, but players must see where they are themselves,
// so their own character glows. A slime has no such glow.
void RunnerView::UpdateBlink(const Core::RunnerState& state)
{
    const bool isSafe = state.StunImmune > 0 && state.StunRemaining <= 0;
    // At 2.00 s the product is 28, even and out; at 2.08 s it is 29, odd and back in. That makes
    // seven flickers a second.
    const bool isOut = isSafe && static_cast<std::int64_t>(Clock::Frame().Game * BlinksPerSecond) % 2 == 0;
    if (isOut == _isBlinkedOut)
        return;
    _isBlinkedOut = isOut;
    // The player's own character stays visible and only has its glow painted anew.
    if (Rig() && _confirmed && _confirmedIndex == _confirmed->PlayerIndex())
        return PaintRig();
    // Gathered at the first flicker and used again after that. Hidden renderers are taken too, and
    // some may be gone later, so each is asked for before use.
    if (_blinking.empty())
        for (Object* root : {Body.Figure.Get(), Body.RigRoot.Get()})
            if (root)
                for (Renderer* renderer : root->GetAllBelow<Renderer>(Object::Which::All))
                    _blinking.emplace_back(renderer);
    for (const auto& blinking : _blinking)
        if (Renderer* renderer = blinking.Get())
            renderer->SetEnabled(!isOut);
    // The loop has switched on everything, even what the form, a rig or x-ray hides, so visibility
    // is worked out again.
    if (!isOut)
        UpdateVisibility();
}

// ---- The shadow on the ground

void RunnerView::PlaceShadow(Vec3 foot, float slopeDegrees, float nearness)
{
    // Callers must have checked that there is a shadow.
    Object& shadow = *Body.Shadow;
    // Raised a little so that it doesn't flicker against the ground in the same plane.
    shadow.SetPosition({foot.X, foot.Y + ShadowLift, foot.Z});
    shadow.SetRotation(AboutDepth(slopeDegrees));
    shadow.SetLocalScale((0.55f + 0.45f * nearness) * Body.ShadowSize);
}

void RunnerView::UpdateShadow(const Core::RunnerState& state, Vec3 drawn)
{
    if (!Body.Shadow || !_sim)
        return;
    const Core::TrackQuery& track = _sim->Track();
    // A ghost casts none, nor does a runner that waits to respawn or is hidden by a gag or a door.
    // In a wave it shows only over a shallow pool.
    const bool isShown = _shownForm != ItemKind::Ghost && state.RespawnRemaining <= 0 &&
                         (!state.InWave || track.Profile().IsShallowPoolAt(state.X)) && !_isGagHidden &&
                         !DoorHidesShadow();
    SetShown(Body.Shadow, isShown);
    if (!isShown)
        return;
    // Asks for the ground below the drawn position, which is where the shadow must lie, and not
    // below state.X.
    const float ground = Core::RunnerSim::GroundYAt(track, state, drawn.X);
    const float height = drawn.Y - HalfHeightWorld() - ground;
    // One metre up gives 0.75, and with it a scale of 0.89 and an opacity of 0.86. A runner drawn
    // below the ground counts as standing on it.
    const float nearness = Clamp01(1 - std::max(height, 0.0f) / ShadowFadeHeight);
    PlaceShadow({drawn.X, ground, drawn.Z}, SlopeDegreesAt(track, state, drawn.X), nearness);
    if (auto* shade = Body.Shadow->Get<MeshRenderer>())
        shade->Properties.Set(BaseColorId, Color::White().WithAlpha(0.45f + 0.55f * nearness));
}

// Needs no sim: the caller gives the ground, the slope and the height, and only x and z come from
// the runner.
void RunnerView::PlaceShowcaseShadow(float groundY, float slopeDegrees, float height)
{
    if (!Body.Shadow)
        return;
    SetShown(Body.Shadow, true);
    const Vec3 at = Owner().Position();
    PlaceShadow({at.X, groundY, at.Z}, slopeDegrees, Clamp01(1 - height / ShadowFadeHeight));
}
}
