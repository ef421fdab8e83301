/*
 * Draws a frame around one element. Show picks the target and the parent that the ring lies in,
 * Track copies the target's place into that parent's coordinates, and Round fits the corners to
 * it. Track has to run every frame, as the target can move or scroll without notice, and it does
 * nothing until Show has made the ring visible. Breathing, snapping and bumping are classes that
 * timers of the ring put on or take off.
 */
#include "Kit/FocusRing.h"

#include <cmath>

#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
namespace
{
constexpr float Outset = 7; // panel units on every side
constexpr float GlowGap = 9;
constexpr float LargestPill = 30; // rounding of a button
constexpr float CardRadius = 22;  // of what has no rounding of its own
constexpr std::int64_t BreathMs = 700;
constexpr std::int64_t SnapMs = 40;
constexpr std::int64_t BumpMs = 110;

const char* BumpClass(Services::NavDir towards)
{
    switch (towards)
    {
    case Services::NavDir::Left:
        return "focus-ring--bump-left";
    case Services::NavDir::Right:
        return "focus-ring--bump-right";
    case Services::NavDir::Up:
        return "focus-ring--bump-up";
    default:
        return "focus-ring--bump-down";
    }
}

// A button 44 high gets 22, one 80 high gets 30 rather than 40.
float RoundingOf(const Ui::Element& target, float height)
{
    if (target.HasClass("btn"))
        return std::min(height / 2, LargestPill);
    const float own = target.CornerRadii().front();
    return own > 0.5f ? own : CardRadius;
}
}

FocusRing::FocusRing(Ui::Element& root)
    : _root(&root), _ring(std::make_shared<Ui::Element>("focus-ring focus-ring--off fit-ignore")),
      _glow(_ring->Add<Ui::Element>("focus-ring__glow"))
{
    _ring->SetName("focus-ring");
    _ring->SetPickable(false);
    _glow->SetPickable(false);
    root.Add(_ring);
    // The timer belongs to the ring, so a bare pointer will do; a shared_ptr in there would make
    // the ring keep itself alive.
    _ring->Every(BreathMs,
                 [ring = _ring.get()]
                 {
                     if (!ring->HasClass("focus-ring--off") && !Services::MotionSettings::Reduced())
                         ring->ToggleClass("focus-ring--breath");
                 });
}

void FocusRing::Show(Ui::Element* target)
{
    if (!target || !_root)
        return Hide();
    _target = target;
    const bool isUnder = target->HasClass("focus-under") && target->Parent();
    Ui::Element* const around = isUnder ? target->Parent() : _root.Get();
    // Also true when the ring was thrown out with the root's other children; adding it brings it
    // back.
    const bool isElsewhere = _ring->Parent() != around;
    if (isElsewhere)
        around->Add(_ring);
    if (isUnder)
        _ring->SendToBack();
    else
        _ring->BringToFront();
    // The exchange stands first so that `_isVisible` is set in either case.
    if (!std::exchange(_isVisible, true) || isElsewhere) // it is there at once, and only moves from one to the next
    {
        _ring->AddClass("focus-ring--snap");
        _ring->After(SnapMs, [ring = _ring.get()] { ring->RemoveClass("focus-ring--snap"); });
    }
    _ring->RemoveClass("focus-ring--off");
    _shown = {};
    Track();
}

void FocusRing::Hide()
{
    _target = nullptr;
    _isVisible = false;
    _ring->AddClass("focus-ring--off");
}

void FocusRing::Track()
{
    const Ui::Element* const target = _target.Get();
    if (!_isVisible || !_root || !target || !target->Panel() || !_ring->Parent())
        return;
    const Rect place = _ring->Parent()->ToLocal(target->WorldRect());
    // A size that isn't a number can't be written; a later frame tries again.
    if (std::isnan(place.Width) || std::isnan(place.Height))
        return;
    // A button at 10, 20 of 100 by 40 gives 3, 13 and 114 by 54; its rounding of 20 becomes 27,
    // and 36 for the glow.
    const Rect shown{place.X - Outset, place.Y - Outset, place.Width + 2 * Outset, place.Height + 2 * Outset};
    // Compared with what was last written, not with the last frame, so slow drift adds up until it
    // is written.
    const auto isNear = [](float a, float b) { return std::abs(a - b) < 0.5f; };
    if (isNear(shown.X, _shown.X) && isNear(shown.Y, _shown.Y) && isNear(shown.Width, _shown.Width) &&
        isNear(shown.Height, _shown.Height))
        return;
    _shown = shown;
    _ring->Set(&Ui::Style::Left, shown.X);
    _ring->Set(&Ui::Style::Top, shown.Y);
    _ring->Set(&Ui::Style::Width, shown.Width);
    _ring->Set(&Ui::Style::Height, shown.Height);
    Round(RoundingOf(*target, place.Height) + Outset);
}

void FocusRing::Round(float radius)
{
    if (std::abs(radius - _radius) < 0.5f)
        return;
    _radius = radius;
    _ring->SetRadius(radius);
    _glow->SetRadius(radius + GlowGap);
}

void FocusRing::Bump(Services::NavDir towards)
{
    if (towards == Services::NavDir::None || !_isVisible)
        return;
    // Points to a literal, so it is still good when the timer takes the class off.
    const char* const bump = BumpClass(towards);
    _ring->AddClass(bump);
    _ring->After(BumpMs, [ring = _ring.get(), bump] { ring->RemoveClass(bump); });
}
}
