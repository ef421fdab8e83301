/*
 * Places one object for each item box of the profile and poses it in every frame from the game
 * clock and the box's respawn progress. Build comes first, since Bind and ApplyTypes work on the
 * boxes it made: they set the shapes by type and lay the shadows anew. Shadows are objects beside
 * the boxes, not below them, so they are hidden and destroyed separately. Boxes the local runner
 * can't have any more get another material, or shrink if there is none.
 */
#include "Items/ItemBoxView.h"

#include <algorithm>
#include <array>

#include "Base/Format.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/DrawAhead.h"
#include "Engine/Render/Shapes.h"
#include "Items/ItemArt.h"
#include "Track/Look/ItemBoxLook.h"

namespace Tornik::Items
{
namespace ItemBoxLook = Track::ItemBoxLook;

namespace
{
const PropertyId BaseColorId = "_BaseColor";
constexpr const char* GlowName = "Glow"; // the child of a box that shines as long as it can be had

TemplatePtr BoxTemplate()
{
    // One sphere mesh serves the glow of each box made from this template.
    const auto glow = std::make_shared<Mesh>("Glow", Shapes::Sphere({2.1f, 2.1f, 2.1f}, 20));
    return Template::Make("ItemBox",
                          [mesh = ItemMesh("Box"), glow](Object& box)
                          {
                              box.Add<MeshRenderer>(mesh, Material::Find("ItemBox"));
                              Object& light = box.AddChild(GlowName);
                              light.Add<MeshRenderer>(glow, Material::Find("BoxGlow")).CastsShadows = false;
                          });
}
TemplatePtr ShadowTemplate()
{
    return Template::Make("ItemBoxShadow",
                          [mesh = std::make_shared<Mesh>("Shadow", Shapes::Plane(1, 1))](Object& shadow)
                          { shadow.Add<MeshRenderer>(mesh, Material::Find("ContactShadow")); });
}
}

const ItemBoxView::Art& ItemBoxView::Art::OfTheGame()
{
    // Made at the first call and deliberately not deleted, so meshes and materials aren't torn
    // down among the other statics at exit.
    static const auto& art = *new Art{BoxTemplate(), ItemMesh("BoxAttack"), ItemMesh("BoxDefense"), ShadowTemplate(),
                                      Material::Find("ItemBoxTaken")};
    return art;
}

ItemBoxView::ItemBoxView(Art art) : _art(std::move(art)) {}

float ItemBoxView::ViewDepth(const Core::TrackProfile& profile, float x, float baseY)
{
    return Track::ItemBoxLook::ViewDepth(profile, x, baseY);
}

// ---- Placing

void ItemBoxView::Clear()
{
    for (const Box& box : _boxes)
        for (Object* object : {box.Cube.Get(), box.Shadow.Get()})
            if (object)
                object->Destroy();
    _boxes.clear();
}

void ItemBoxView::Build(std::shared_ptr<const Core::TrackProfile> profile)
{
    Clear();
    _profile = std::move(profile);
    // Without a template or a profile the list stays empty, and the loops over it elsewhere do
    // nothing.
    if (!_art.Box || !_profile)
        return;
    for (std::size_t i = 0; i < _profile->ItemBoxes().size(); ++i)
    {
        const float x = _profile->ItemBoxes()[i];
        // The profile gives the box's height above the ground; the foot is that plus the ground's
        // own height. The view depth is asked for the foot, not for the hovering middle.
        const float foot = _profile->HeightAt(x) + _profile->ItemBoxHeights()[i];
        Object& cube = _art.Box->Place(Owner());
        cube.Name = Format("ItemBox_{0}", i);
        cube.SetLocalPosition({x, foot + HoverHeight, ViewDepth(*_profile, x, foot)});
        cube.SetLocalScale(Scale);
        // The face is kept because ShowTaken swaps its material. The shadow stays null until
        // BuildShadows.
        _boxes.push_back({&cube, cube.GetBelow<Renderer>(Object::Which::All), nullptr, foot + HoverHeight, nullptr});
    }
}

void ItemBoxView::Warmup(Camera& camera)
{
    if (!_art.Box)
        return;
    // These two never enter _boxes, so Frame doesn't touch them. The second wears the taken
    // material if there is one, and both are destroyed once drawn.
    const std::array boxes = {&_art.Box->Place(Owner()), &_art.Box->Place(Owner())};
    if (auto* const taken = boxes[1]->GetBelow<Renderer>(Object::Which::All); taken && _art.Taken)
        taken->SetMaterial(_art.Taken);
    for (Object* box : boxes)
        box->SetPosition(camera.Owner().Position() + camera.Owner().Forward() * 8);
    DrawAhead(camera);
    for (Object* box : boxes)
        box->Destroy();
}

void ItemBoxView::ShowType(const Box& box, Core::BoxType type) const
{
    // Any other type, or a missing mesh, leaves the box with the shape it has.
    const MeshPtr& mesh = type == Core::BoxType::Attack    ? _art.AttackMesh
                          : type == Core::BoxType::Defense ? _art.DefenseMesh
                                                           : nullptr;
    if (auto* shape = box.Cube->Get<MeshRenderer>(); shape && mesh)
        shape->Mesh = mesh;
}

void ItemBoxView::ApplyTypes(const Core::TrackProfile& profile)
{
    for (std::size_t i = 0; i < _boxes.size(); ++i)
        ShowType(_boxes[i], profile.BoxTypeAt(static_cast<int>(i)));
    BuildShadows();
}

void ItemBoxView::Bind(const Core::ItemSystem* items, const Core::RunnerState* local)
{
    _items = items;
    _local = local;
    // The pointers are stored even when null; Frame then leaves out what depends on them.
    if (!items)
        return;
    for (std::size_t i = 0; i < _boxes.size(); ++i)
        ShowType(_boxes[i], items->BoxTypeAt(static_cast<std::int32_t>(i)));
    // Shadows come before the tutorial's closing, which destroys those of closed boxes. The other
    // way round, closed boxes would get theirs back.
    BuildShadows();
    CloseTutorialBoxes();
    _taken.Reset(static_cast<int>(_boxes.size()), local ? local->ItemsPicked : 0);
}

void ItemBoxView::CloseTutorialBoxes()
{
    for (std::size_t i = 0; i < _boxes.size(); ++i)
    {
        // Without a tutorial each box is open. A closed one is made inactive, which Frame takes as
        // a reason to skip it.
        const bool isOpen = !_items->Tutorial || _items->Tutorial->IsOpen(static_cast<std::int32_t>(i));
        _boxes[i].Cube->SetActive(isOpen);
        if (Object* shadow = _boxes[i].Shadow.Get(); shadow && !isOpen)
            shadow->Destroy();
    }
}

// ---- Shadows

void ItemBoxView::BuildShadows()
{
    // The materials are made again as shadows ask for them, so none is left from an earlier
    // course.
    _shadowMaterials.clear();
    for (Box& box : _boxes)
        if (Object* shadow = box.Shadow.Get())
            shadow->Destroy();
    for (std::size_t i = 0; i < _boxes.size() && _art.Shadow; ++i)
        BuildShadow(static_cast<int>(i));
}

void ItemBoxView::BuildShadow(int index)
{
    // No surface below means no shadow, as over an open gap.
    const auto below = Track::ItemBoxLook::ShadowSurface(*_profile, index);
    if (!below)
        return;
    Box& box = _boxes[static_cast<std::size_t>(index)];
    const Vec3 at = box.Cube->LocalPosition();
    // A deck is level, so its shadow lies flat; on the ground it tilts with the slope, turned from
    // rise over run into degrees.
    const float slope = below->OnDeck ? 0 : std::atan(_profile->SlopeAt(at.X)) * Degrees;
    const float size = Track::ItemBoxLook::ShadowScale(below->Clearance);
    Object& shadow = _art.Shadow->Place(Owner());
    shadow.Name = Format("ItemBoxShadow_{0}", index);
    shadow.SetLocal({at.X, below->SurfaceY + Track::ItemBoxLook::ShadowLift, at.Z}, Quaternion::Euler(0, 0, slope),
                    {size, 1, size * Track::ItemBoxLook::ShadowDepthStretch});
    if (auto* spot = shadow.GetBelow<Renderer>(Object::Which::All))
    {
        spot->CastsShadows = false;
        spot->SetMaterial(ShadowMaterial(spot->GetMaterial(), Track::ItemBoxLook::ShadowClass(below->Clearance)));
    }
    box.Shadow = &shadow;
}

// Boxes of about the same height share one.
MaterialPtr ItemBoxView::ShadowMaterial(const MaterialPtr& source, int heightClass)
{
    const auto index = static_cast<std::size_t>(heightClass);
    // The list only grows, and slots of classes nobody has asked for stay null. Class 3 on an
    // empty list makes four slots and fills the last.
    _shadowMaterials.resize(std::max(_shadowMaterials.size(), index + 1));
    MaterialPtr& material = _shadowMaterials[index];
    if (!material && source)
    {
        // A copy, so that the opacity of one height class doesn't change the template's material
        // or the other classes.
        material = source->Copy(Format("{0}_ItemBoxShadow{1}", source->Name, heightClass));
        if (material->Has(BaseColorId))
            material->Set(BaseColorId, Color::Black().WithAlpha(Track::ItemBoxLook::ClassAlpha(heightClass)));
    }
    return material ? material : source;
}

// ---- In every frame

float ItemBoxView::RespawnScale(float progress)
{
    constexpr float hidden = 0.8f; // of the time
    constexpr float overshoot = 0.12f;
    constexpr float grown = 0.7f; // of the rest
    if (progress >= 1)
        return 1;
    if (progress < hidden)
        return 0;
    // Rescales the last fifth of the time to 0..1. At progress 0.94 the part is 0.7 and the box
    // peaks at 1.12; at 0.97 the part is 0.85, halfway back, which gives 1.06.
    const float part = (progress - hidden) / (1 - hidden);
    return part < grown ? (1 + overshoot) * SmoothStep(part / grown)
                        : 1 + overshoot - overshoot * (part - grown) / (1 - grown);
}

void ItemBoxView::Frame()
{
    // Spin and bob are worked out once from the clock, so the boxes move in step.
    const auto time = static_cast<float>(Clock::Frame().Game);
    const Quaternion spin = Quaternion::AngleAxis(Track::ItemBoxLook::Spin(time), Vec3::Up());
    const float bob = Track::ItemBoxLook::Bob(time);
    if (_local && _profile && _taken.Update(*_profile, *_local))
        ShowTaken();
    for (std::size_t i = 0; i < _boxes.size(); ++i)
    {
        const Box& box = _boxes[i];
        if (!box.Cube || !box.Cube->IsActive())
            continue;
        float scale = Scale;
        if (_items)
            scale *= RespawnScale(_items->BoxRespawnProgress(static_cast<std::int32_t>(i)));
        // With the default sizes such a box shrinks from 1.3 to 0.715. With a taken material the
        // scale stays and ShowTaken marks the box instead.
        if (!_art.Taken && _taken.IsFaded(static_cast<int>(i)))
            scale *= TakenFallbackScale;
        // The height starts from RestY, not from the last position; otherwise the bob would add up
        // from frame to frame.
        const Vec3 at = box.Cube->LocalPosition();
        box.Cube->SetLocal({at.X, box.RestY + bob, at.Z}, spin, Vec3::One() * scale);
        // The shadow doesn't grow along with its box: it is off while the scale is practically 0
        // and at full size after that.
        if (Object* shadow = box.Shadow.Get())
            shadow->SetActive(scale > 0.01f);
    }
}

void ItemBoxView::ShowTaken()
{
    if (!_art.Taken)
        return;
    for (std::size_t i = 0; i < _boxes.size(); ++i)
    {
        Box& box = _boxes[i];
        const bool isFaded = _taken.IsFaded(static_cast<int>(i));
        // Passes over boxes that already look as they should. This also protects Whole: it is
        // saved only while the face wears its own material, never the taken one.
        if (!box.Face || (box.Face->GetMaterial() == _art.Taken) == isFaded)
            continue;
        if (isFaded)
            box.Whole = box.Face->GetMaterial();
        box.Face->SetMaterial(isFaded ? _art.Taken : box.Whole);
        if (Object* glow = box.Cube->FindChild(GlowName))
            glow->SetActive(!isFaded);
    }
}
}
