#include "Items/MirrorCopies.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSystem.h"
#include "Engine/Ui/PaintPicture.h"
#include "Items/ItemGlyph.h"
#include "Runner/RunnerView.h"
#include "Runner/Vfx/VfxPlayer.h"

namespace Tornik::Items
{
using Core::ItemKind;

namespace
{
const PropertyId BaseMapId = "_BaseMap";
const PropertyId BaseColorId = "_BaseColor";

// Seconds since the start, at which each part of it is over.
constexpr float PaneEnd = 0.1f;
constexpr float ShowEnd = 0.22f;
constexpr float FlightStart = 0.3f;
constexpr float Arrival = 0.78f;
constexpr float End = 1.08f;

constexpr float IconSize = 1.35f; // metres
constexpr float PaneSize = 1.8f;
constexpr float IconLift = 0.55f; // above a runner's mark
constexpr float Arc = 1.4f;
constexpr float Reach = 45; // within which the other runner is looked for
constexpr float SplitGap = 0.22f;

constexpr Color AttackTint = {1, 0.72f, 0.7f, 1};
constexpr Color PowerTint = {0.75f, 0.97f, 1, 1};

// The same sign as on the item's button.
const TexturePtr& IconOf(ItemKind kind)
{
    constexpr int pixels = 128;
    static auto& icons = *new std::array<TexturePtr, static_cast<std::size_t>(ItemKind::Door) + 1>;
    TexturePtr& icon = icons[static_cast<std::size_t>(kind) % icons.size()];
    if (!icon)
        icon = std::make_shared<Texture>(
            "ItemIcon",
            Ui::PaintPicture(pixels, pixels, [kind](Ui::Painter& painter) { PaintItemGlyph(painter, kind, pixels); }));
    return icon;
}

// The part of a sign between two of its verticals, where it has it in the whole.
MeshPtr IconMesh(float from, float to)
{
    MeshData quad;
    for (const auto& [x, y] : {Vec2{from, 0}, Vec2{from, 1}, Vec2{to, 1}, Vec2{to, 0}})
    {
        quad.Positions.push_back({x - 0.5f, y - 0.5f, 0});
        quad.Uv.push_back({x, y, 0, 0});
    }
    quad.Normals.assign(4, -Vec3::Forward());
    quad.AddTriangle(0, 1, 2);
    quad.AddTriangle(0, 2, 3);
    return std::make_shared<Mesh>("MirrorIcon", std::move(quad));
}
}

MirrorCopies::MirrorCopies(Object& parent, const ItemScene& scene) : _scene(scene), _copies(scene.Views.size())
{
    const MeshPtr full = IconMesh(0, 1);
    const MeshPtr left = IconMesh(0, 0.5f);
    const MeshPtr right = IconMesh(0.5f, 1);
    const auto material = std::make_shared<Material>("MirrorIcon", "Sprite");
    const auto make = [&](const char* name, std::size_t index, const MeshPtr& mesh)
    {
        auto& quad = parent.AddChild(Format("{0}_{1}", name, index)).Add<MeshRenderer>(mesh, material);
        quad.CastsShadows = quad.ReceivesShadows = false;
        quad.Owner().SetActive(false);
        return &quad;
    };
    for (std::size_t i = 0; i < _copies.size(); ++i)
    {
        _copies[i].Full = make("MirrorFull", i, full);
        _copies[i].Left = make("MirrorLeft", i, left);
        _copies[i].Right = make("MirrorRight", i, right);
    }
}

Vec3 MirrorCopies::Above(std::int32_t runner) const
{
    return _scene.Views[static_cast<std::size_t>(runner)]->MarkWorld() + Vec3{0, IconLift, 0};
}

void MirrorCopies::Update(float dt)
{
    _scene.ForEach(Core::RaceEvent::Kind::Mirror, _heard,
                   [this](std::int32_t runner, const Core::RunnerState& shown) { Start(runner, shown); });
    for (std::int32_t i = 0; i < _scene.RunnerCount(); ++i)
    {
        Copy& copy = _copies[static_cast<std::size_t>(i)];
        if (copy.Time < 0)
            continue;
        const float before = copy.Time;
        copy.Time += dt;
        if (copy.Time < End)
        {
            Draw(i, copy, before);
            continue;
        }
        copy.Time = -1;
        for (MeshRenderer* quad : {copy.Full, copy.Left, copy.Right})
            quad->Owner().SetActive(false);
    }
}

std::int32_t MirrorCopies::SourceOf(const Core::ItemSystem& items, std::int32_t runner, const Core::RunnerState& copied)
{
    std::int32_t source = -1;
    float nearest = Reach;
    for (std::int32_t i = 0; i < items.RacerCount(); ++i)
    {
        const Core::RunnerState& other = items.RunnerStateAt(i);
        const bool hasSame = other.HeldItem == copied.LastMirrored || other.HeldAttack == copied.LastMirrored;
        const float distance = std::abs(other.X - copied.X);
        if (i == runner || !hasSame || distance >= nearest)
            continue;
        nearest = distance;
        source = i;
    }
    return source;
}

void MirrorCopies::Start(std::int32_t runner, const Core::RunnerState& shown)
{
    Copy& copy = _copies[static_cast<std::size_t>(runner)];
    for (MeshRenderer* half : {copy.Left, copy.Right}) // of the copy before
        half->Owner().SetActive(false);
    copy.From = SourceOf(*_scene.Items, runner, shown);
    copy.Kind = shown.LastMirrored;
    copy.Time = copy.From < 0 ? Arrival - 0.0001f : 0; // without one it just arrives
    if (copy.From >= 0)
        SetIcon(*copy.Full, ItemKind::Mirror, Color::White());
}

void MirrorCopies::SetIcon(MeshRenderer& quad, ItemKind kind, Color tint)
{
    quad.Properties.Set(BaseMapId, IconOf(kind));
    quad.Properties.Set(BaseColorId, tint);
    quad.Owner().SetActive(true);
}

// In front of all lanes, with a soft light behind it.
void MirrorCopies::Pose(MeshRenderer& quad, Vec3 place, float size, float alpha) const
{
    const Color color = quad.Properties.GetColor(BaseColorId).WithAlpha(Clamp01(alpha));
    const Vec3 at{place.X, place.Y, std::min(place.Z, 0.0f) - 1.2f};
    quad.Owner().SetPosition(at);
    quad.Owner().SetLocalScale({size, size, 1});
    quad.Properties.Set(BaseColorId, color);
    if (alpha > 0.5f && _scene.Vfx)
        _scene.Vfx->EmitOne(
            {Runner::VfxChannel::Glow, Runner::VfxCell::Soft, at + Vec3{0, 0, 0.3f}, {}, 0.9f * size, 0.22f, color});
}

void MirrorCopies::Draw(std::int32_t runner, Copy& copy, float before) const
{
    const Vec3 to = Above(runner);
    const Color tint = Core::ItemKinds::IsDefense(copy.Kind) ? PowerTint : AttackTint;
    if (copy.Time >= Arrival)
    {
        if (before < Arrival)
            SetIcon(*copy.Full, copy.Kind, tint);
        DrawArrival(copy, to, before);
        return;
    }
    if (copy.From < 0)
        return;
    const Vec3 from = Above(copy.From);
    const Vec3 giver = _scene.Views[static_cast<std::size_t>(copy.From)]->Owner().Position();
    const Vec3 taker = _scene.Views[static_cast<std::size_t>(runner)]->Owner().Position();
    const Vec3 between = (giver + taker) * 0.5f + Vec3{0, 0.7f, 0};
    if (copy.Time < PaneEnd)
        Pose(*copy.Full, between, (0.4f + 0.75f * copy.Time / PaneEnd) * PaneSize, 1);
    else if (copy.Time < ShowEnd)
    {
        if (before < PaneEnd)
        {
            SetIcon(*copy.Full, copy.Kind, tint);
            if (_scene.Vfx)
                _scene.Vfx->Play(_scene.Vfx->Effects.ToonMirrorShatter, between);
        }
        const float part = (copy.Time - PaneEnd) / (ShowEnd - PaneEnd);
        Pose(*copy.Full, from, (0.5f + 0.5f * part + 0.18f * std::sin(Pi * part)) * IconSize, 1);
    }
    else
    {
        if (copy.Full->Owner().IsActive())
        {
            copy.Full->Owner().SetActive(false);
            SetIcon(*copy.Left, copy.Kind, tint);
            SetIcon(*copy.Right, copy.Kind, tint);
        }
        DrawSplit(copy, from, to, taker.X >= giver.X);
    }
}

// The half on the copier's side goes, the other one fades.
void MirrorCopies::DrawSplit(const Copy& copy, Vec3 from, Vec3 to, bool isAhead) const
{
    MeshRenderer& traveller = isAhead ? *copy.Right : *copy.Left;
    MeshRenderer& stayer = isAhead ? *copy.Left : *copy.Right;
    const float gap = (isAhead ? 0.5f : -0.5f) * SplitGap * Clamp01((copy.Time - ShowEnd) / (FlightStart - ShowEnd));
    const float way = SmoothStep((copy.Time - FlightStart) / (Arrival - FlightStart));
    const float height = std::sin(Pi * way);
    Pose(stayer, from - Vec3{gap, 0, 0}, IconSize, 1 - Clamp01((copy.Time - FlightStart) / 0.3f));
    Pose(traveller, Lerp(from + Vec3{gap, 0, 0}, to, way) + Vec3{0, Arc * height, 0}, (1 + 0.15f * height) * IconSize,
         1);
}

void MirrorCopies::DrawArrival(const Copy& copy, Vec3 above, float before) const
{
    if (before < Arrival && _scene.Vfx)
        _scene.Vfx->Play(_scene.Vfx->Effects.ToonMirrorCopy, above);
    copy.Left->Owner().SetActive(false);
    copy.Right->Owner().SetActive(false);
    const float part = (copy.Time - Arrival) / (End - Arrival);
    Pose(*copy.Full, above + Vec3{0, 0.25f * part, 0}, (1.25f - 0.25f * Clamp01(4 * part)) * IconSize, 1 - part * part);
}
}
