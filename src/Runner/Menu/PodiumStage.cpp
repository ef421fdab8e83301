#include "Runner/Menu/PodiumStage.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/Rig/CheerClips.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeEffects.h"

namespace Tornik::Runner
{
namespace
{
constexpr float RiseSeconds = 0.45f;
constexpr double CheerDelay = 0.3;
constexpr double CheerEvery = 4.4;
constexpr double SadEvery = 7.5;
constexpr float SadSeconds = 2.4f;
constexpr float PushSeconds = 3.6f;
constexpr float PushFrom = 1.07f;
constexpr float MinDistance = 8;
constexpr float MinHead = 0.9f; // metres each
constexpr float MaxHead = 2.6f;
constexpr float DefaultHead = 1.2f;
constexpr float HeadReleasePerSecond = 0.9f;
}

MenuMascot* PodiumStage::MascotOf(std::int32_t slot) const
{
    return IsSlot(slot) ? Slots[static_cast<std::size_t>(slot)].Get() : nullptr;
}

// ---- The show

void PodiumStage::FillSlots()
{
    for (std::size_t i = 0; i < Slots.size(); ++i)
        if (!Slots[i])
        {
            Slots[i] = &MenuMascot::Place(Owner(), Format("Slot{0}", i));
            Slots[i]->Owner().SetActive(false);
        }
}

void PodiumStage::SetSlot(std::int32_t slot, const std::optional<Figure>& figure)
{
    MenuMascot* mascot = MascotOf(slot);
    if (!mascot)
        return;
    Build();
    Slot& state = At(slot);
    state = {.Spot = state.Spot, .IsUsed = figure.has_value()};
    if (slot == YouSlot)
        BuildStage(state.IsUsed);
    mascot->Owner().SetActive(state.IsUsed);
    if (!figure)
        return;
    state.IsSad = figure->IsSad;
    state.Cheer = figure->Cheer;
    mascot->Fidgets = !state.IsSad; // who has lost doesn't dance
    mascot->SetElement(figure->Theme.Element, figure->Theme);
    mascot->SetCosmetics(figure->Cosmetics, figure->Tints);
    if (auto* effects = mascot->View ? mascot->View->Owner().Get<SlimeEffects>() : nullptr)
        effects->SetTheme(figure->Theme.Primary, figure->Theme.Secondary);
    mascot->StandAt(Owner().ToWorld(state.Spot));
    state.HeadAbove = std::clamp(mascot->MeasureHead().value_or(DefaultHead), MinHead, MaxHead);
    state.SnapsHead = true;
    mascot->Owner().SetActive(false);
}

void PodiumStage::BeginShow(bool isReduced)
{
    Build();
    _isReduced = isReduced;
    for (std::size_t rank = 0; rank < _steps.size(); ++rank)
    {
        _steps[rank].RisesSince = -1;
        SetRise(rank, isReduced ? 1 : 0);
    }
    for (std::int32_t slot = 0; slot < SlotCount; ++slot)
    {
        At(slot).HasLanded = false;
        MenuMascot* const mascot = MascotOf(slot);
        if (!mascot)
            continue;
        for (ParticleSystem* const particles : mascot->Owner().GetAllBelow<ParticleSystem>(Object::Which::All))
            particles->Clear(); // what flew in the show before
        mascot->Owner().SetActive(false);
    }
    _pushSince = isReduced ? -1 : Clock::Frame().Game;
    PlaceCamera(isReduced ? 1 : 0);
}

void PodiumStage::RaiseStep(std::int32_t rank, bool isInstant)
{
    const auto index = static_cast<std::size_t>(rank);
    if (rank < 0 || index >= _steps.size() || !_steps[index].Is)
        return;
    const bool isAtOnce = isInstant || _isReduced;
    _steps[index].RisesSince = isAtOnce ? -1 : Clock::Frame().Game;
    if (isAtOnce)
        SetRise(index, 1);
}

// Down in the stage at 0, on it at 1.
void PodiumStage::SetRise(std::size_t rank, float part)
{
    Object* step = _steps[rank].Is;
    const Vec3 place = step->LocalPosition();
    const float height = StepHeight(static_cast<std::int32_t>(rank));
    step->SetLocalPosition({place.X, Is.StageHeight - (1 - part) * (height + 0.02f), place.Z});
}

bool PodiumStage::StepUp(std::int32_t rank) const
{
    const auto index = static_cast<std::size_t>(rank);
    return rank >= 0 && index < _steps.size() && _steps[index].Is && _steps[index].RisesSince < 0 &&
           _steps[index].Is->LocalPosition().Y > Is.StageHeight - 0.01f;
}

float PodiumStage::Land(std::int32_t slot, bool isInstant)
{
    MenuMascot* mascot = MascotOf(slot);
    if (!mascot || !IsUsed(slot) || HasLanded(slot))
        return 0;
    Slot& state = At(slot);
    const double now = Clock::Frame().Game;
    mascot->Owner().SetActive(true);
    state.HasLanded = state.SnapsHead = true;
    if (isInstant || _isReduced)
    {
        state.NextCheer = now + 0.1;
        mascot->Land();
        return 0;
    }
    state.NextCheer = now + static_cast<double>(DropSeconds) + CheerDelay;
    mascot->DropIn(DropHeight(slot), DropSeconds, false);
    return DropSeconds;
}

// From just above the screen.
float PodiumStage::DropHeight(std::int32_t slot) const
{
    if (!Eye)
        return 6;
    const MenuMascot& mascot = *MascotOf(slot);
    const Vec3 place = mascot.Spot();
    const float depth = Dot(place - Eye->Owner().Position(), Eye->Owner().Forward());
    const float top = Eye->FromViewport({0.5f, 1.08f}, std::max(depth, 1.0f)).Y;
    const float head = At(slot).HeadAbove > 0 ? At(slot).HeadAbove : DefaultHead;
    return std::max(3.0f, top - place.Y + head + mascot.RestScale() * MenuMascot::FeetPerScale);
}

void PodiumStage::Burst(bool isGold)
{
    if (_isReduced || !IsUsed(0) || !Slots[0]->View)
        return;
    if (auto* effects = Slots[0]->View->Owner().Get<SlimeEffects>())
        effects->Celebrate(isGold ? 110 : 80, isGold);
}

void PodiumStage::Puff(std::int32_t slot)
{
    const MenuMascot* mascot = MascotOf(slot);
    if (_isReduced || !mascot || !IsUsed(slot) || !mascot->View)
        return;
    if (auto* effects = mascot->View->Owner().Get<SlimeEffects>())
        effects->Puff(10);
}

void PodiumStage::Rest()
{
    if (!_stage)
        return;
    for (std::size_t rank = 0; rank < _steps.size(); ++rank)
    {
        _steps[rank].RisesSince = -1;
        SetRise(rank, 1);
    }
    for (std::int32_t slot = 0; slot < SlotCount; ++slot)
    {
        MenuMascot* mascot = MascotOf(slot);
        if (!mascot || !IsUsed(slot))
            continue;
        if (!std::exchange(At(slot).HasLanded, true))
        {
            mascot->Owner().SetActive(true);
            At(slot).NextCheer = Clock::Frame().Game;
        }
        mascot->Land();
        At(slot).SnapsHead = true;
    }
    _pushSince = -1;
    PlaceCamera(1);
}

// ---- In every frame

void PodiumStage::Frame()
{
    if (!_stage)
        return;
    TrackHeads(Clock::Frame().GameDelta);
    RaiseSteps();
    LetCheer();
    PushCamera();
}

// Names jump up with a head at once and sink slowly.
void PodiumStage::TrackHeads(float dt)
{
    for (std::int32_t slot = 0; slot < SlotCount; ++slot)
    {
        const MenuMascot* mascot = MascotOf(slot);
        if (!mascot || !IsUsed(slot) || !mascot->Owner().IsActiveInScene())
            continue;
        const auto above = mascot->MeasureHead();
        if (!above)
            continue;
        Slot& state = At(slot);
        const float top = mascot->Owner().Position().Y + std::clamp(*above, MinHead, MaxHead);
        const bool isAtOnce = std::exchange(state.SnapsHead, false) || mascot->Dropping() || top >= state.HeadTop;
        state.HeadTop = isAtOnce ? top : MoveTowards(state.HeadTop, top, HeadReleasePerSecond * dt);
    }
}

Vec3 PodiumStage::HeadWorld(std::int32_t slot) const
{
    const MenuMascot* mascot = MascotOf(slot);
    if (!mascot)
        return {};
    const bool isFalling = mascot->Dropping();
    const Vec3 place = isFalling ? mascot->Spot() : mascot->Owner().Position();
    const Slot& state = At(slot);
    const float above = state.HeadAbove > 0 ? state.HeadAbove : DefaultHead;
    return {place.X, !isFalling && state.HeadTop > place.Y ? state.HeadTop : place.Y + above, place.Z};
}

void PodiumStage::RaiseSteps()
{
    for (std::size_t rank = 0; rank < _steps.size(); ++rank)
    {
        double& since = _steps[rank].RisesSince;
        if (since < 0)
            continue;
        const float left = std::min(static_cast<float>(Clock::Frame().Game - since) / RiseSeconds, 1.0f) - 1;
        if (left >= 0)
            since = -1;
        SetRise(rank, 1 + 2.9f * left * left * left + 1.9f * left * left); // a little too far, and back
    }
}

void PodiumStage::LetCheer()
{
    const double now = Clock::Frame().Game;
    for (std::int32_t slot = 0; slot < SlotCount; ++slot)
    {
        MenuMascot* mascot = MascotOf(slot);
        Slot& state = At(slot);
        if (!mascot || !state.HasLanded || now < state.NextCheer || mascot->Dropping())
            continue;
        if (state.IsSad)
            mascot->PlayClip(RigClip::Lose, SadSeconds);
        else
            mascot->PlayCheer(CheerClips::Clip(state.Cheer), CheerClips::Seconds(state.Cheer));
        state.NextCheer = now + (state.IsSad ? SadEvery : CheerEvery + 0.37 * slot);
    }
}

// ---- The camera

void PodiumStage::Layout(float u0, float u1, float ground, float top)
{
    if (!Eye || !std::isfinite(u0) || !std::isfinite(u1) || !std::isfinite(ground) || !std::isfinite(top))
        return;
    Build();
    Eye->FieldOfView = Is.FieldOfView;
    const float slope = std::tan(Is.FieldOfView * Radians / 2);
    const float aspect = std::max(Eye->Aspect(), 0.5f);
    const float left = StageLeft();
    const float right = StageRight(IsUsed(YouSlot));
    const bool hasFigure = IsUsed(0) && At(0).HeadAbove > 0 && Slots[0];
    const float figure = hasFigure ? At(0).HeadAbove + Slots[0]->RestScale() * MenuMascot::FeetPerScale : 2.5f;

    _cameraTurn = Quaternion::Euler(Is.Pitch, 0, 0);
    const Vec3 way = _cameraTurn * Vec3{(u0 + u1 - 1) * slope * aspect, (2 * ground - 1) * slope, 1};
    const Vec3 anchor = Owner().ToWorld({(left + right) / 2, Is.StageHeight, -StageDepth() / 2});
    const float distance = std::max(
        {(right - left + 0.3f) / (std::max(u1 - u0, 0.15f) * 2 * slope * aspect),
         (figure + Is.StageHeight + StepHeight(0) + 0.2f) / (std::max(top - ground, 0.15f) * 2 * slope), MinDistance});
    _cameraTo = anchor - way * distance;
    _cameraFrom = anchor - way * (distance * PushFrom);
    _hasLayout = true;
    PlaceCamera(_pushSince < 0 ? 1 : static_cast<float>(Clock::Frame().Game - _pushSince) / PushSeconds);
}

void PodiumStage::PushCamera()
{
    if (_pushSince < 0)
        return;
    const float part = static_cast<float>(Clock::Frame().Game - _pushSince) / PushSeconds;
    if (part >= 1)
        _pushSince = -1;
    PlaceCamera(part);
}

void PodiumStage::PlaceCamera(float part)
{
    if (!Eye || !_hasLayout)
        return;
    const float left = 1 - Clamp01(part);
    Eye->Owner().SetPosition(Lerp(_cameraFrom, _cameraTo, 1 - left * left * left));
    Eye->Owner().SetRotation(_cameraTurn);
}
}
