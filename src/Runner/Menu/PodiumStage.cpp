#include "Runner/Menu/PodiumStage.h"

#include <algorithm>
#include <cmath>

#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeEffects.h"

namespace Tornik::Runner
{
namespace
{
// Metres.
constexpr float StepWidth = 2.05f;
constexpr float StepDepth = 1.8f;
constexpr float StepPitch = StepWidth + 0.12f;
constexpr std::array StepHeights = {1.05f, 0.75f, 0.55f};
constexpr float StageHeight = 0.22f;
constexpr float StageMargin = 0.45f;
constexpr float StageDepth = StepDepth + 1.6f;
constexpr float RoomForYou = 2.4f;
constexpr float CapHeight = 0.12f;
constexpr float Bevel = 0.06f;
constexpr float FigureScale = 2.2f;
constexpr float FigureYaw = 24; // degrees, towards the viewer
constexpr float DefaultHead = 3.1f; // with what grows on it

constexpr float RiseSeconds = 0.45f;
constexpr double DropSeconds = 0.42;
constexpr float PushSeconds = 3.6f;
constexpr float PushFrom = 1.07f;
constexpr float FieldOfView = 34;
constexpr float Pitch = 7;
constexpr float LeastDistance = 8;

constexpr std::array StepColors = {Color::FromHex(0xF2A60F), Color::FromHex(0x7FA9C9), Color::FromHex(0xD97A2B)};
constexpr std::array CapColors = {Color::FromHex(0xFFD64D), Color::FromHex(0xDCEBF5), Color::FromHex(0xFAB373)};
constexpr Color StageColor = Color::FromHex(0xFFF5DE);
constexpr Color StageFront = Color::FromHex(0x3B2B4F);

float StepX(int rank)
{
    return rank == 0 ? 0 : rank == 1 ? -StepPitch : StepPitch;
}
constexpr float StageLeft = -StepWidth / 2 - StepPitch - StageMargin;
constexpr float StageRight(bool withYou)
{
    return StepWidth / 2 + StepPitch + StageMargin + (withYou ? RoomForYou : 0);
}

void AddBox(MeshData& into, Vec3 low, Vec3 high, float bevel, Color color)
{
    MeshData box = Shapes::Box(high - low, bevel);
    Shapes::Paint(box, color);
    into.Append(box, Matrix::FromParts((low + high) * 0.5f, {}, Vec3::One()));
}

Object& AddMesh(Object& owner, const char* name, MeshData data)
{
    Object& part = owner.AddChild(name);
    part.Add<MeshRenderer>(std::make_shared<Mesh>(name, std::move(data)), Material::Find("Obstacle"));
    return part;
}

// Rises past its height and settles.
float Overshoot(float t)
{
    const float u = t - 1;
    return 1 + 2.9f * u * u * u + 1.9f * u * u;
}
}

void PodiumStage::Created()
{
    for (int rank = 0; rank < 3; ++rank)
    {
        BuildStep(rank);
        _places[Index(rank)].Feet = {StepX(rank), StepHeights[Index(rank)] + StageHeight, 0};
    }
    _places[You].Feet = {StageRight(false) - StageMargin + RoomForYou - 0.7f, StageHeight, -0.1f};
    BuildStage(false);
    for (Place& place : _places)
    {
        place.Body = &RunnerTemplate()->Place(Owner());
        place.Body->SetLocalScale(FigureScale);
        place.Body->SetActive(false);
        place.View = place.Body->Get<RunnerView>();
        place.Effects = place.Body->Get<SlimeEffects>();
    }
}

void PodiumStage::BuildStep(int rank)
{
    const float height = StepHeights[Index(rank)];
    const float w = StepWidth / 2;
    const float d = StepDepth / 2;
    constexpr float Overhang = 0.07f;
    MeshData data;
    AddBox(data, {-w, -0.25f, -d}, {w, height - CapHeight, d}, Bevel, StepColors[Index(rank)]);
    AddBox(data, {-w - Overhang, height - CapHeight, -d - Overhang}, {w + Overhang, height, d + Overhang}, Bevel,
           CapColors[Index(rank)]);
    _steps[Index(rank)].Body = &AddMesh(Owner(), "Step", std::move(data));
    SetRise(rank, 1);
}

void PodiumStage::BuildStage(bool withYou)
{
    const float right = StageRight(withYou);
    const float e = StageDepth / 2;
    MeshData data;
    AddBox(data, {StageLeft, -0.6f, -e}, {right, StageHeight - 0.09f, e}, Bevel, StageFront);
    AddBox(data, {StageLeft + 0.1f, StageHeight - 0.12f, -e + 0.1f}, {right - 0.1f, StageHeight, e - 0.1f}, 0.036f,
           StageColor);
    if (_stage)
        _stage->Destroy();
    _stage = &AddMesh(Owner(), "Stage", std::move(data));
}

void PodiumStage::SetSlot(int slot, const std::optional<Figure>& figure)
{
    Place& place = _places[Index(slot)];
    if (slot == You && figure.has_value() != place.Who.has_value())
        BuildStage(figure.has_value());
    place.Who = figure;
    place.IsThere = false;
    place.HeadY = 0;
    place.Body->SetActive(false);
    if (!figure)
        return;
    place.View->SetElement(figure->Theme.Element, figure->Theme);
    place.Effects->SetTheme(figure->Theme.Primary, figure->Theme.Secondary);
    place.Body->SetLocalRotation(Quaternion::Euler(0, FigureYaw, 0));
}

void PodiumStage::BeginShow(bool isReduced)
{
    _isReduced = isReduced;
    for (int rank = 0; rank < 3; ++rank)
    {
        _steps[Index(rank)].RisesAt = -1;
        SetRise(rank, isReduced ? 1.0f : 0.0f);
    }
    for (Place& place : _places)
    {
        place.IsThere = false;
        place.Body->SetActive(false);
    }
    _pushesAt = isReduced ? -1 : Clock::Frame().Real;
    PlaceCamera(Clock::Frame().Real);
}

void PodiumStage::SetRise(int rank, float share)
{
    const float hidden = StepHeights[Index(rank)] + 0.02f;
    _steps[Index(rank)].Body->SetLocalPosition({StepX(rank), StageHeight - (1 - share) * hidden, 0});
}

void PodiumStage::RaiseStep(int rank, bool isInstant)
{
    const bool isStill = isInstant || _isReduced;
    _steps[Index(rank)].RisesAt = isStill ? -1 : Clock::Frame().Real;
    if (isStill)
        SetRise(rank, 1);
}

void PodiumStage::Land(int slot, bool isInstant)
{
    Place& place = _places[Index(slot)];
    if (!place.Who || place.IsThere)
        return;
    const double now = Clock::Frame().Real;
    place.IsThere = true;
    place.LandedAt = isInstant || _isReduced ? now - DropSeconds : now;
    place.NextCheer = place.LandedAt + DropSeconds + 0.3;
    place.Body->SetActive(true);
    Move(place, now);
}

void PodiumStage::Puff(int slot)
{
    const Place& place = _places[Index(slot)];
    if (!_isReduced && place.Who)
        place.Effects->Puff(10);
}
void PodiumStage::Burst(bool isGold)
{
    if (!_isReduced && _places[0].Who)
        _places[0].Effects->Celebrate(isGold ? 110 : 80, isGold);
}

// From just above the picture.
float PodiumStage::DropHeight(const Place& place) const
{
    const Vec3 feet = Owner().ToWorld(place.Feet);
    if (!Eye)
        return 6;
    const float depth = Dot(feet - Eye->Owner().Position(), Eye->Owner().Forward());
    return std::max(3.0f, Eye->FromViewport({0.5f, 1.05f}, std::max(1.0f, depth)).Y - feet.Y);
}

// Down in one fall, then a hop now and then, which sad ones leave out.
void PodiumStage::Move(Place& place, double now)
{
    constexpr float HopSeconds = 0.5f;
    constexpr float HopHeight = 0.45f;
    constexpr double HopEvery = 4.4;
    const float fallen = Clamp01(static_cast<float>((now - place.LandedAt) / DropSeconds));
    float height = (1 - fallen * fallen) * (fallen < 1 ? DropHeight(place) : 0);
    const auto hop = static_cast<float>(now - place.NextCheer) / HopSeconds;
    if (hop >= 2)
        place.NextCheer = now + HopEvery;
    else if (hop > 0 && !_isReduced && !place.Who->IsSad)
    {
        const float t = hop - std::floor(hop);
        height += 4 * HopHeight * t * (1 - t);
    }
    const float foot = place.View->FootOffset() * FigureScale;
    place.Body->SetLocalPosition(place.Feet + Vec3{0, height + foot, 0});
    place.View->PlaceShowcaseShadow(Owner().ToWorld(place.Feet).Y, 0, height);
}

// Names jump up with a head at once and sink slowly, so that they don't dance.
void PodiumStage::TrackHead(Place& place, float dt) const
{
    constexpr float SinkPerSecond = 0.9f;
    const float feet = Owner().ToWorld(place.Feet).Y;
    const float top = std::clamp(place.View->Body.Figure ? WorldBoundsOf(*place.View->Body.Figure).Max.Y : feet,
                                 feet + 1.2f, feet + 4.5f);
    place.HeadY = place.HeadY <= 0 || top > place.HeadY ? top : std::max(top, place.HeadY - SinkPerSecond * dt);
}

void PodiumStage::Frame()
{
    const double now = Clock::Frame().Real;
    for (int rank = 0; rank < 3; ++rank)
    {
        Step& step = _steps[Index(rank)];
        if (step.RisesAt < 0)
            continue;
        const float t = static_cast<float>(now - step.RisesAt) / RiseSeconds;
        SetRise(rank, t >= 1 ? 1 : Overshoot(t));
        if (t >= 1)
            step.RisesAt = -1;
    }
    for (Place& place : _places)
    {
        if (!place.IsThere)
            continue;
        Move(place, now);
        TrackHead(place, Clock::Frame().RealDelta);
    }
    if (_pushesAt >= 0)
        PlaceCamera(now);
}

void PodiumStage::Fit(float left, float right, float ground, float top)
{
    if (!Eye || !(std::isfinite(left) && std::isfinite(right) && std::isfinite(ground) && std::isfinite(top)))
        return;
    Eye->FieldOfView = FieldOfView;
    const float t = std::tan(FieldOfView * Radians / 2);
    const float aspect = std::max(Eye->Aspect(), 0.5f);
    const float stageRight = StageRight(IsUsed(You));
    const Quaternion turn = Quaternion::Euler(Pitch, 0, 0);
    const Vec3 ray = turn * Vec3{(left + right - 1) * t * aspect, (2 * ground - 1) * t, 1};
    const Vec3 anchor = Owner().ToWorld({(StageLeft + stageRight) / 2, StageHeight, -StepDepth / 2});
    const float wide = (stageRight - StageLeft + 0.3f) / (std::max(right - left, 0.15f) * 2 * t * aspect);
    const float high = (DefaultHead + StageHeight + StepHeights[0] + 0.2f) / (std::max(top - ground, 0.15f) * 2 * t);
    const float distance = std::max({wide, high, LeastDistance});
    _nearEye = anchor - ray * distance;
    _farEye = anchor - ray * (distance * PushFrom);
    Eye->Owner().SetRotation(turn);
    _isFitted = true;
    PlaceCamera(Clock::Frame().Real);
}

void PodiumStage::PlaceCamera(double now)
{
    if (!Eye || !_isFitted)
        return;
    const float t = _pushesAt < 0 ? 1 : Clamp01(static_cast<float>(now - _pushesAt) / PushSeconds);
    if (t >= 1)
        _pushesAt = -1;
    const float left = (1 - t) * (1 - t) * (1 - t);
    Eye->Owner().SetPosition(Lerp(_nearEye, _farEye, left));
}

Vec3 PodiumStage::HeadWorld(int slot) const
{
    const Place& place = _places[Index(slot)];
    const Vec3 feet = Owner().ToWorld(place.Feet);
    return {feet.X, place.HeadY > feet.Y ? place.HeadY : feet.Y + DefaultHead, feet.Z};
}

Vec3 PodiumStage::StepFrontWorld(int rank) const
{
    return _steps[Index(rank)].Body->ToWorld({0, 0.52f * StepHeights[Index(rank)], -StepDepth / 2});
}

Rect PodiumStage::Footprint(float margin, float front) const
{
    const Vec3 at = Owner().Position();
    const float e = StageDepth / 2;
    return {at.X + StageLeft - margin, at.Z - e - front, StageRight(true) - StageLeft + 2 * margin,
            StageDepth + margin + front};
}
}
