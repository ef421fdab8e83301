#include "Track/Scenery/Scenery.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Loading.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/DecorLook.h"

namespace Tornik::Track
{
namespace
{
// Each look throws dice of its own, or all levels would begin at the same trees.
std::uint32_t SeedOf(const BiomeProfile& look)
{
    std::uint32_t seed = 7;
    for (const char letter : look.Name)
        seed = seed * 31 + static_cast<std::uint8_t>(letter);
    return seed;
}
constexpr float ShadowsUntilZ = 11;

// Two trees beside each other are never quite the same green.
constexpr std::array<std::uint32_t, 4> LeafTints = {0xFFFFFF, 0xF3F7E4, 0xE9F2F0, 0xFFF4E2};

void Vary(Object& tree, std::uint32_t tint)
{
    for (MeshRenderer* renderer : tree.GetAllBelow<MeshRenderer>())
        renderer->Properties.Set("_BaseColor", Color::FromHex(tint));
}
}

Scenery::Scenery(Object& owner, Order order)
    : Look(*order.Look), Track(std::move(order.Track)), LevelLength(std::max(order.Length, 1.0f)), From(-Lead),
      To(order.Length + Tail), FarOnly(order.FarOnly), Camp(std::move(order.Camp)), ClearZone(order.ClearZone),
      Static(owner.AddChild("BiomeStatic")), Clouds(owner.AddChild("Clouds")), FarForest(owner.AddChild("FarForest")),
      Life(owner.AddChild("AmbientLife")),
      Boxes(std::make_unique<BoxClearance>(*this)), _roots{Ref<Object>(&Static), Ref<Object>(&Clouds),
                                                           Ref<Object>(&FarForest), Ref<Object>(&Life)},
      _rng(1 + SeedOf(Look) * 0x9E3779B1u), _groundBlob(Template::Find("course/GroundBlob")),
      _lookFile(std::move(order.Look))
{
    MeasureWideHeights();
    MeasureDips();
}

Scenery::~Scenery()
{
    for (const Ref<Object>& root : _roots)
        if (root)
            root->Destroy();
}

bool Scenery::IsCity() const
{
    return !Look.City->Districts.empty();
}
float Scenery::FrontFaceZ() const
{
    return Look.City->StreetZ - 4.3f;
}

void Scenery::SetVisible(bool visible)
{
    for (const Ref<Object>& root : _roots)
        if (root)
            root->SetActive(visible);
}

// ---- Dice

float Scenery::Next01()
{
    _rng ^= _rng << 13;
    _rng ^= _rng >> 17;
    _rng ^= _rng << 5;
    return static_cast<float>(_rng & 0xFFFFFF) / static_cast<float>(1 << 24);
}

TemplatePtr Scenery::Pick(const std::vector<TemplatePtr>& set)
{
    if (set.empty())
        return nullptr;
    return set[static_cast<std::size_t>(Next01() * static_cast<float>(set.size())) % set.size()];
}

// ---- Things

Object* Scenery::Spawn(const std::vector<TemplatePtr>& set, float x, float z, float scale)
{
    constexpr float Sunk = 0.05f;
    constexpr float Tilt = 5;
    const bool isUnderSnow = Look.Decor->DeepSnow && (&set == &Look.Decor->Bushes || &set == &Look.Decor->Rocks ||
                                                      &set == &Look.Decor->Flowers);
    if (set.empty() || isUnderSnow || InClearZone(x, z))
        return nullptr;
    Loading::Pause();
    const TemplatePtr what = Pick(set);
    if (!what)
        return nullptr;
    const float tiltX = (Next01() - 0.5f) * Tilt;
    const float turn = Next01() * 360;
    const float tiltZ = (Next01() - 0.5f) * Tilt;
    const float y = ApronHeight(x, z) - Sunk;
    Object& placed = what->Place(Static);
    Quaternion stands = Quaternion::Euler(tiltX, turn, tiltZ);
    if (const ThingKind kind = KindOf(*what); IsStone(kind) || IsLow(kind)) // it lies on the slope
        stands =
            Quaternion::Euler(0, 0, std::atan(ApronHeight(x + 0.5f, z) - ApronHeight(x - 0.5f, z)) / Radians) * stands;
    placed.SetLocal({x, y, z}, stands, {scale, scale, scale});
    const bool isTree = &set == &Look.Decor->Trees || &set == &Look.Decor->Pines;
    if (isTree || &set == &Look.Decor->Bushes)
        Vary(placed, LeafTints[static_cast<std::size_t>(Next01() * LeafTints.size()) % LeafTints.size()]);
    if (&set == &Look.Decor->Fences && !Look.Decor->FencesOwnMaterial)
        TrackPropsView::ApplyRole(&placed, Look.Materials->WoodMaterial);
    if (z > ShadowsUntilZ || (Look.IstanbulCity && z > Look.City->StreetZ - 4))
    {
        NoShadows(placed);
        Blob(x, y, z, (isTree ? 1.5f : &set == &Look.Decor->Flowers ? 0.55f : 0.95f) * scale);
    }
    return &placed;
}

Object& Scenery::Place(const Template& what, Vec3 position, float turn, float scale)
{
    Loading::Pause();
    Object& placed = what.Place(Static);
    placed.SetLocal(position, Quaternion::Euler(0, turn, 0), {scale, scale, scale});
    return placed;
}

Object& Scenery::MakeMeshObject(const std::string& name, MeshPtr mesh, const MaterialPtr& material)
{
    const auto starts = [&name](const char* with) { return name.starts_with(with); };
    MaterialPtr of = material;
    if (!of && starts("Apron"))
        of = Look.Materials->ApronMaterial;
    if (!of && starts("Peaks"))
        of = Look.Materials->PeakMaterial;
    if (!of && (starts("Hills") || starts("Apron")))
        of = Look.Materials->HillMaterial;
    if (!of)
        of = Material::Find("World");
    Object& made = Static.AddChild(name);
    auto& renderer = made.Add<MeshRenderer>(std::move(mesh), of);
    renderer.CastsShadows = false;
    if (starts("Apron"))
        TrackView::ApplyGroundDetail(renderer, Look);
    return made;
}

void Scenery::NoShadows(Object& object, bool receives)
{
    for (Renderer* renderer : object.GetAllBelow<Renderer>(Object::Which::All))
    {
        renderer->CastsShadows = false;
        renderer->ReceivesShadows = receives;
    }
}

Bounds Scenery::WorldBounds(Object& object)
{
    return WorldBoundsOf(object);
}

void Scenery::Move(Object& object, Vec3 by)
{
    object.SetLocalPosition(object.LocalPosition() + by);
}

float Scenery::MeshWidth(const TemplatePtr& what, float otherwise)
{
    const auto* const body = what ? what->Sample().GetBelow<MeshRenderer>(Object::Which::All) : nullptr;
    return body && body->Mesh ? body->Mesh->GetBounds().Size().X : otherwise;
}

void Scenery::Blob(float x, float y, float z, float radius)
{
    constexpr float Lift = 0.09f; // over the ground's relief
    if (_groundBlob)
        _groundBlob->Place(Static).SetLocal({x, y + Lift, z}, {}, {2.2f * radius, 1, 1.6f * radius});
}

bool NameHasAny(std::string_view name, const std::vector<std::string>& tokens)
{
    return std::ranges::any_of(tokens, [name](const std::string& t)
                               { return !t.empty() && name.find(t) != std::string_view::npos; });
}
}
