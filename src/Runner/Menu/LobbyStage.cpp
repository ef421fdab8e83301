#include "Runner/Menu/LobbyStage.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>
#include <utility>

#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/Rig/CheerClips.h"

namespace Tornik::Runner
{
using Core::Element;
namespace SeatLayout = Core::SeatLayout;

namespace
{
constexpr float CameraTau = 0.14f;    // seconds
constexpr float CountdownPush = 0.5f; // metres
constexpr float SnapDistance = 0.01f;
constexpr float SnapDegrees = 0.1f;
constexpr float BandEpsilon = 0.005f; // metres
constexpr float BandFit = 0.001f;
constexpr int BandIterations = 4;
constexpr float MinHead = 0.9f;
constexpr float MaxHead = 2.4f;
constexpr float Wide = 16.0f / 9;
}

// ---- Seats

MenuMascot* LobbyStage::At(std::int32_t slot) const
{
    const auto index = static_cast<std::size_t>(slot);
    return slot >= 0 && index < Slots.size() ? Slots[index].Get() : nullptr;
}
MenuMascot* LobbyStage::Template() const
{
    return At(0);
}
bool LobbyStage::IsOccupied(std::int32_t slot) const
{
    const MenuMascot* mascot = At(slot);
    return mascot && mascot->Owner().IsActive();
}
bool LobbyStage::IsBackRow(std::int32_t slot) const
{
    return slot >= 0 && slot < _count && _seats[static_cast<std::size_t>(slot)].BackRow;
}

void LobbyStage::Grow(std::int32_t seats)
{
    for (auto i = static_cast<std::int32_t>(Slots.size()); i < seats; ++i)
    {
        MenuMascot& added = Template()->MakeAnother(Owner(), Format("Slot{0}", i));
        added.Owner().SetActive(false);
        Slots.emplace_back(&added);
    }
}

float LobbyStage::CentreX() const
{
    return _home ? _home->Position.X : Eye ? Eye->Owner().Position().X : 0.3f;
}

void LobbyStage::Layout(std::int32_t seats)
{
    if (!Template())
        return;
    _count = SeatLayout::Clamp(seats);
    Grow(_count);
    _restScale = Template()->RestScale();
    _aspect = Eye ? Eye->Aspect() : Wide;
    SeatLayout::Place(_count, CentreX(), _restScale * MenuMascot::FeetPerScale, _aspect, _seats);
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(Slots.size()); ++i)
    {
        MenuMascot* mascot = At(i);
        if (!mascot)
            continue;
        if (i >= _count)
        {
            mascot->Owner().SetActive(false);
            continue;
        }
        const SeatLayout::Seat& seat = _seats[static_cast<std::size_t>(i)];
        const Object* parent = mascot->Owner().Parent();
        const Vec3 place{seat.X, seat.Y, seat.Z};
        mascot->MoveTo(parent ? parent->ToWorld(place) : place);
        mascot->TurnOffset = seat.YawDeg - MenuMascot::BaseYaw;
    }
    if (_isShown)
        AimCamera();
}

void LobbyStage::SetSlot(std::int32_t slot, bool isOccupied, Element element, const Services::ElementTheme& theme,
                         const std::vector<std::string>& cosmetics, const std::vector<Color>& tints)
{
    MenuMascot* mascot = At(slot);
    if (!mascot)
        return;
    const bool wasOccupied = IsOccupied(slot);
    if (wasOccupied != isOccupied)
        mascot->Owner().SetActive(isOccupied);
    if (!isOccupied)
        return;
    mascot->SetElement(element, theme);
    mascot->SetCosmetics(cosmetics, tints);
    if (const auto index = static_cast<std::size_t>(slot); index < MostSeats)
        _heads[index] = MeasureHead(*mascot);
    if (!wasOccupied)
        mascot->Hop();
}

float LobbyStage::MeasureHead(const MenuMascot& mascot) const
{
    const auto top = mascot.MeasureHead();
    return top ? std::clamp(*top, MinHead, MaxHead) : HeadHeight;
}

float LobbyStage::HeadOf(std::int32_t slot) const
{
    const auto index = static_cast<std::size_t>(slot);
    return IsOccupied(slot) && index < MostSeats && _heads[index] > 0 ? _heads[index] : HeadHeight;
}

Vec3 LobbyStage::HeadWorld(std::int32_t slot) const
{
    const MenuMascot* mascot = At(slot);
    return mascot ? mascot->Owner().Position() + Vec3{0, HeadOf(slot), 0} : Vec3{};
}
Vec3 LobbyStage::FeetWorld(std::int32_t slot) const
{
    const MenuMascot* mascot = At(slot);
    return mascot ? mascot->Owner().Position() - Vec3{0, mascot->RestScale() * MenuMascot::FeetPerScale, 0} : Vec3{};
}

void LobbyStage::Hop(std::int32_t slot)
{
    if (MenuMascot* mascot = At(slot))
        mascot->Hop();
}
void LobbyStage::Cheer(std::int32_t slot)
{
    if (IsOccupied(slot))
        At(slot)->Cheer();
}
void LobbyStage::PlayCheer(std::int32_t slot, Core::Meta::CheerKind kind)
{
    if (IsOccupied(slot))
        At(slot)->PlayCheer(CheerClips::Clip(kind), CheerClips::Seconds(kind));
}

// ---- On and off

void LobbyStage::Show(bool on)
{
    if (on)
    {
        Owner().SetActive(true);
        if (MenuStage)
            MenuStage->SetActive(false);
        if (Eye && !_home)
            _home = {Eye->Owner().Position(), Eye->Owner().Rotation(), Eye->FieldOfView};
        _isShown = true;
        _isCountdown = false;
        Layout(_count);
        return;
    }
    _isCountdown = false;
    if (std::exchange(_isShown, false))
    {
        _bandOffset = {};
        for (const auto& slot : Slots)
            if (MenuMascot* mascot = slot.Get())
                mascot->Owner().SetActive(false);
        if (MenuStage)
            MenuStage->SetActive(true);
        if (_home)
            SetCameraTarget(_home->Position, _home->Rotation, _home->FieldOfView);
    }
    if (!_isMoving)
        Owner().SetActive(false);
}

void LobbyStage::SetCountdown(bool on)
{
    if (std::exchange(_isCountdown, on) != on && _isShown)
        AimCamera();
}

// ---- The camera

LobbyStage::View LobbyStage::BaseView() const
{
    const SeatLayout::CameraPose pose = SeatLayout::Camera(_count, CentreX());
    return {{pose.X, pose.Y, pose.Z + (_isCountdown ? CountdownPush : 0)},
            Quaternion::Euler(pose.PitchDeg, 0, 0),
            SeatLayout::FovFor(pose.Fov, Eye->Aspect())};
}

void LobbyStage::AimCamera()
{
    if (!Eye)
        return;
    const View base = BaseView();
    SetCameraTarget(base.Position + _bandOffset, base.Rotation, base.FieldOfView);
}

void LobbyStage::SetCameraTarget(Vec3 position, Quaternion rotation, float fieldOfView)
{
    _target = {position, rotation, fieldOfView};
    _isMoving = true;
}

void LobbyStage::LateFrame()
{
    if (!Eye)
        return;
    if (_isShown && std::abs(Eye->Aspect() - _aspect) > 0.01f)
        Layout(_count);
    if (_isMoving && !_isLent)
        MoveCamera(Clock::Frame().GameDelta);
}

void LobbyStage::MoveCamera(float dt)
{
    Object& eye = Eye->Owner();
    const float share = 1 - std::exp(-dt / CameraTau);
    eye.SetPosition(Lerp(eye.Position(), _target.Position, share));
    eye.SetRotation(Slerp(eye.Rotation(), _target.Rotation, share));
    Eye->FieldOfView = Lerp(Eye->FieldOfView, _target.FieldOfView, share);
    if (Length(eye.Position() - _target.Position) > SnapDistance ||
        Angle(eye.Rotation(), _target.Rotation) > SnapDegrees ||
        std::abs(Eye->FieldOfView - _target.FieldOfView) > 0.05f)
        return;
    Arrive();
}

void LobbyStage::LetGoOfCamera()
{
    if (_isMoving && !_isShown && Eye)
        Arrive();
    _isLent = _isShown;
}

void LobbyStage::TakeCameraBack()
{
    if (std::exchange(_isLent, false) && _isShown)
        AimCamera();
}

void LobbyStage::Arrive()
{
    Eye->Owner().SetPosition(_target.Position);
    Eye->Owner().SetRotation(_target.Rotation);
    Eye->FieldOfView = _target.FieldOfView;
    _isMoving = false;
    if (!_isShown)
        Owner().SetActive(false);
}

// ---- The band between what lies on the screen

void LobbyStage::FitBand(float top, float bottom, float minGap)
{
    if (!_isShown || !Eye || std::isnan(top) || std::isnan(bottom) || std::isnan(minGap))
        return;
    const bool isWhole = top <= 0 && bottom >= 1;
    const Vec3 offset = isWhole ? Vec3{} : BandOffset(Clamp01(top), Clamp01(bottom), minGap);
    if (Length(offset - _bandOffset) <= BandEpsilon)
        return;
    _bandOffset = offset;
    AimCamera();
}

std::size_t LobbyStage::See(const View& from, AllSeen& into) const
{
    std::size_t count = 0;
    const Quaternion toEye = from.Rotation.Inverse();
    for (std::int32_t i = 0; i < _count; ++i)
    {
        const MenuMascot* mascot = At(i);
        if (!mascot)
            continue;
        const SeatLayout::Seat& seat = _seats[static_cast<std::size_t>(i)];
        const Object* parent = mascot->Owner().Parent();
        const Vec3 place{seat.X, seat.Y, seat.Z};
        const Vec3 root = (parent ? parent->ToWorld(place) : place) - from.Position;
        const Seen seen{toEye * (root + Vec3{0, HeadOf(i), 0}),
                        toEye * (root - Vec3{0, _restScale * MenuMascot::FeetPerScale, 0}), seat.BackRow};
        if (seen.Head.Z > 0.1f && seen.Feet.Z > 0.1f)
            into[count++] = seen;
    }
    return count;
}

Vec3 LobbyStage::BandOffset(float top, float bottom, float minGap) const
{
    const View base = BaseView();
    const float slope = std::tan(base.FieldOfView * Radians / 2);
    AllSeen all;
    const std::size_t count = See(base, all);
    const float room = bottom - top;
    if (room <= 0.05f || count == 0)
        return {};

    // The lines of the highest head and the lowest feet, as seen from `back` metres further away.
    struct Span
    {
        float High = std::numeric_limits<float>::max();
        float HighZ = 1;
        float Low = std::numeric_limits<float>::lowest();
        float LowZ = 1;
    };
    const auto measure = [&](float back)
    {
        Span span;
        const auto line = [&](Vec3 point) { return 0.5f - 0.5f * point.Y / ((point.Z + back) * slope); };
        for (std::size_t i = 0; i < count; ++i)
        {
            if (const float high = line(all[i].Head); high < span.High)
                std::tie(span.High, span.HighZ) = std::pair(high, all[i].Head.Z + back);
            if (const float low = line(all[i].Feet); low > span.Low)
                std::tie(span.Low, span.LowZ) = std::pair(low, all[i].Feet.Z + back);
        }
        return span;
    };

    float furthest = std::numeric_limits<float>::max();
    float depth = 0;
    for (std::size_t i = 0; i < count; ++i)
    {
        depth += (all[i].Head.Z + all[i].Feet.Z) / 2 / static_cast<float>(count);
        for (std::size_t k = i + 1; k < count && minGap > 0; ++k)
            if (all[i].IsBack == all[k].IsBack)
            {
                const float apart = std::abs(all[i].Head.X - all[k].Head.X);
                const float limit = apart * 0.5f / (std::max(Eye->Aspect(), 0.1f) * slope * minGap) -
                                    (all[i].Head.Z + all[k].Head.Z) / 2;
                furthest = std::min(furthest, std::max(limit, 0.0f));
            }
    }

    float back = 0;
    for (int i = 0; i < BandIterations; ++i)
    {
        const Span span = measure(back);
        if (span.Low - span.High <= room + BandFit)
            break;
        back = std::min((depth + back) * (span.Low - span.High) / room - depth, furthest);
    }
    const Span span = measure(back);
    float up = 0;
    if (span.Low > bottom)
        up = 2 * (bottom - span.Low) * span.LowZ * slope;
    else if (span.High < top)
        up = 2 * (top - span.High) * span.HighZ * slope;
    return base.Rotation * Vec3{0, up, -back};
}
}
