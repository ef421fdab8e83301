/*
 * Drives one slot's button from the runner's state. Each Update shows the held item and its time,
 * then compares the state with the one seen before to start icon flights, and Advance moves these
 * until they end. The classes for flights, pops and the halo are set after both steps, so that
 * whatever these begin is visible in the same frame. Flights, pops and nudges are measured in real
 * time, call-outs and blinking in game time.
 */
#include "Race/Hud/SlotButton.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSystem.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Items/ItemGlyph.h"
#include "Items/ItemLabels.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Runner/RunnerView.h"
#include "Services/Analytics.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/Moments.h"

namespace Tornik::Race
{
using Core::ItemKind;
using UI::Kit::Box;

namespace
{
constexpr double FlightSeconds = 0.4;
constexpr double ShrinkSeconds = 0.2; // of a button to its size, as in the style sheet

template <typename T>
T* AddGlyph(Ui::Element& in, std::string_view classes, auto... arguments)
{
    T* const glyph = in.Add<T>(arguments...);
    glyph->AddClass(classes);
    return glyph;
}
}

bool IsTargetBehind(const RaceStage& stage)
{
    // The targets come as a bit mask by entrant, and the lowest bit set is the one compared: a
    // mask of 4 means entrant 2. The test against 0 has to come first, since countr_zero would
    // then give 32, which is no entrant.
    const std::uint32_t struck = stage.Race()->Items().SkillTargets(stage.Player, 1);
    return struck != 0 && stage.Race()->StateOf(std::countr_zero(struck)).X < stage.PlayerSim()->State().X;
}

SlotButton::SlotButton(const RaceStage& stage, Ui::Element& root, Holds holds)
    : _stage(stage), _holds(holds), _button(root.Find(holds == Holds::Power ? "btn-item" : "btn-skill"))
{
    constexpr float RingWidth = 12;
    // All other elements stay null without the button, so Update, Press and CallOut each test for
    // it before they touch any of them.
    if (!_button)
        return;
    _wrap = _button->Parent();
    _ring = AddGlyph<UI::RingGauge>(*_button, "control__ring");
    _ring->SetLineWidth(RingWidth);
    _ring->SendToBack();
    _halo = Box(*_button, "control__halo fit-ignore");
    _halo->SendToBack();
    _icon = Box(*_button, "control__icon");
    const auto addFace = [&stage](Ui::Element& in)
    {
        Ui::Element* const face = Box(in, "face control__face hidden");
        UI::Portrait::SetFace(Box(*face, "face__art"), static_cast<std::int32_t>(stage.PlayerTheme().Element));
        return face;
    };
    // Only this slot gets a face and scope glyphs. In the other one _face stays null, which is
    // where ShowHeld stops.
    if (holds == Holds::Attack)
    {
        _face = addFace(*_button);
        _scope = Box(*_button, "control__scope hidden");
        _scopeOne = AddGlyph<UI::ScopeGlyph>(*_scope, "control__people", 1);
        _scopeAll = AddGlyph<UI::ScopeGlyph>(*_scope, "control__people", 3);
    }
    _name = UI::Kit::Text(*_wrap, {}, "control__label");
    _gain = UI::Kit::Text(*_wrap, {}, holds == Holds::Power ? "control__gain" : "control__gain control__gain--high");
    if (Ui::Element* const layer = root.Find("flights"))
    {
        // Start does nothing for a flight without an icon, so in the attack slot _moved never runs
        // and only an item pushed out makes the button pop.
        if (holds == Holds::Power) // an attack leaves for somebody else
            _moved.Icon = Box(*layer, "hud-flight fit-cover hidden");
        _pushedOut.Icon = Box(*layer, "hud-flight fit-cover hidden");
        _pushedOut.Face = addFace(*_pushedOut.Icon);
    }
    _shown = ItemKind::Saw; // so that the empty button gets its face
    ShowHeld(ItemKind::None, false);
}

void SlotButton::Update(const Core::RunnerState& state)
{
    if (!_button)
        return;
    const bool isPower = _holds == Holds::Power;
    const ItemKind held = isPower ? state.HeldItem : state.HeldAttack;
    const Core::ItemSystem& items = _stage.Race()->Items();
    const bool isAbility = Core::ItemKinds::IsSkill(held);
    const bool needsAPlace = held == ItemKind::WindTunnel || held == ItemKind::Door;
    // Abilities are locked by the finish alone, a wind tunnel or a door while it can't be used
    // where the player is, and other items not at all.
    const bool isLocked = isAbility ? items.InFinishLock(state) : needsAPlace && !items.CanUse(_stage.Player, held);
    ShowHeld(held, isLocked);
    ShowTime(held, isPower ? state.HeldItemTicks : state.HeldAttackTicks, isPower && state.MirrorArmed);
    constexpr double BeatSeconds = 0.8;
    // The whole part of the quotient changes every 0.8 seconds, and odd ones set the class: 0.5 s
    // gives 0 and is off, 1 s gives 1 and is on.
    _button->SetClass("control--beat", held == ItemKind::Supernova && !isLocked &&
                                           static_cast<std::int64_t>(Clock::Frame().Game / BeatSeconds) % 2 != 0);
    _button->SetClass("control--cooldown", isAbility && !isLocked && state.AbilityCooldown > 0);
    if (held == ItemKind::Nova)
        _scopeOne->SetBack(IsTargetBehind(_stage));
    WatchEvents(state);
    Advance(_moved);
    Advance(_pushedOut);

    const FrameTime& now = Clock::Frame();
    _button->SetClass("control--awaiting", _moved.Since >= 0 || _pushedOut.Since >= 0);
    // The exchange clears the flag as it reads it, so the class stays on for a single frame per
    // pop.
    _halo->SetClass("control__halo--on", std::exchange(_isHaloDue, false)); // and fades from the next frame on
    _button->SetClass("control--popped", now.Real < _popUntil);
    _button->SetClass("fit-ok", now.Real < _popUntil + ShrinkSeconds); // over its name for a moment
    _button->SetClass("control--nudged", now.Real < _nudgeUntil);
    _gain->SetClass("control__gain--visible", IsCallingOut());
}

void SlotButton::ShowHeld(ItemKind held, bool isLocked)
{
    // Classes, text and glyph are only touched when the item or its lock changes, though Update
    // calls this every frame.
    if (held == _shown && isLocked == _isLocked)
        return;
    _shown = held;
    _isLocked = isLocked;
    const bool isEmpty = held == ItemKind::None;
    const bool isAbility = Core::ItemKinds::IsSkill(held);
    _wrap->SetClass("control-wrap--empty", isEmpty);
    _button->SetClass("control--empty", isEmpty);
    _button->SetClass("control--has-item", !isEmpty);
    _button->SetClass("control--locked", isLocked);
    _button->SetClass("control--super", held == ItemKind::Supernova && !isLocked);
    // The exchange hands back the old role's class for removal while _role takes the new one.
    // Without the removal the classes of earlier items would pile up on the button.
    _button->RemoveClass(std::exchange(_role, Items::ItemLabels::RoleClass(held)));
    _button->AddClass(_role);
    _name->SetText(isAbility && isLocked ? L::T("BİTİŞ") : NameOf(held));
    _icon->SetClass("control__icon--lock", isLocked);
    // Icon and face take turns: an unlocked ability shows the face, and anything else shows the
    // icon, which also carries the lock.
    _icon->SetClass("hidden", isAbility && !isLocked);
    // An empty button shows what it's for.
    const ItemKind sample = _holds == Holds::Power ? ItemKind::Shield : ItemKind::Lightning;
    Items::ShowItemGlyph(*_icon, isLocked ? ItemKind::None : isEmpty ? sample : held);
    if (!_face)
        return;
    _face->SetClass("hidden", !isAbility || isLocked);
    _scope->SetClass("hidden", !isAbility || isLocked);
    _scopeOne->SetClass("hidden", held != ItemKind::Nova);
    _scopeAll->SetClass("hidden", held != ItemKind::Supernova);
}

// The ring runs out with the item, which blinks at the end.
void SlotButton::ShowTime(ItemKind held, std::int32_t ticks, bool isArmed)
{
    constexpr std::int32_t BlinkTicks = 120;
    constexpr double BlinkPhases = 8; // per second
    // Each item keeps for its own time.
    const bool isNew = std::exchange(_timed, held) != held || (isArmed && !_isArmed);
    // Stored after the comparison above, so only the moment of arming counts as new, not every
    // frame in which the mirror stays armed.
    _isArmed = isArmed;
    // A new item takes its first ticks as the full ring. After that the maximum keeps the fraction
    // from going over 1 if the same item gets more time: 300 ticks that rise to 400 make 400 the
    // full ring.
    _fullTicks = held == ItemKind::None ? 0 : isNew ? ticks : std::max(_fullTicks, ticks);
    // Rounded up, so the ring is empty only when no tick is left: 1 of 600 gives 699 / 600 = 1
    // percent, and 0 gives 599 / 600 = 0.
    const std::int32_t percent = _fullTicks < 1 ? 0 : (ticks * 100 + _fullTicks - 1) / _fullTicks;
    if (std::exchange(_percent, percent) != percent)
        _ring->SetFraction(static_cast<float>(percent) / 100);
    // Under 120 ticks the class changes every eighth of a second, which makes four blinks a
    // second.
    _wrap->SetClass("control-wrap--expiring",
                    held != ItemKind::None && ticks > 0 && ticks < BlinkTicks &&
                        static_cast<std::int64_t>(Clock::Frame().Game * BlinkPhases) % 2 != 0);
}

void SlotButton::WatchEvents(const Core::RunnerState& state)
{
    // The old slots are kept for the comparisons below, because the new state alone doesn't tell
    // what was swapped out or used.
    const Core::ItemSlots::Snapshot before = std::exchange(_slots, Core::ItemSlots::Snapshot::Of(state));
    const ItemKind last = std::exchange(_lastItem, state.LastItem);
    const bool isPrimed = std::exchange(_isPrimed, true);
    // What a correction from the network takes back and gives again is told once.
    const bool hasPicked = state.ItemsPicked > _picked;
    const bool hasUsed = state.ItemsUsed > _used;
    // The highest count seen is kept: with 5 known, a correction to 4 and back to 5 isn't a new
    // pick. The first time, or after Forget, the counts are taken as they are, even if lower.
    _picked = isPrimed ? std::max(_picked, state.ItemsPicked) : state.ItemsPicked;
    _used = isPrimed ? std::max(_used, state.ItemsUsed) : state.ItemsUsed;
    // Leaves only after slots, last item and counts are stored, so the next call has something to
    // compare with and nothing older is told as news.
    if (!isPrimed)
        return;
    // The second test catches a last item that changed while the count did not rise above the
    // highest one seen.
    if (hasPicked || (state.ItemsPicked > 0 && state.LastItem != last))
        if (IsMine(state.LastItem))
        {
            CallOut("+" + NameOf(state.LastItem));
            Start(_moved, Flight::Way::In, state.LastItem);
            if (const ItemKind lost = Core::ItemSlots::SwappedOut(before, state); lost != ItemKind::None)
            {
                Start(_pushedOut, Flight::Way::Lost, lost);
                Services::Moments::Tell(_button, 150, "degisim");
                Pop();
            }
        }
    if (hasUsed)
        if (const ItemKind used = Core::ItemSlots::UsedItem(before, state); IsMine(used))
        {
            // When a pick and a use fall into the same update, this takes _moved over from the way
            // in, so only the way out is seen.
            Start(_moved, Flight::Way::Out, used);
            _gainUntil = 0;
        }
}

void SlotButton::Start(Flight& flight, Flight::Way way, ItemKind kind) const
{
    constexpr float Middle = 0.55f; // metres over the runner's feet
    const Camera* const camera = Camera::Main();
    if (!flight.Icon || !camera || !_button->IsShown()) // a demonstration may have no buttons
        return;
    const Vec3 runner = _stage.Views()[static_cast<std::size_t>(_stage.Player)]->Owner().Position();
    const auto point = Ui::Panel::Current().FromWorld(*camera, runner + Vec3{0, Middle, 0});
    if (!point)
        return;
    // The runner's end of the path is fixed here, while Advance asks for the button's place in
    // every frame. A flight that is still going is simply started over with the new values.
    flight.Runner = *point;
    flight.Goes = way;
    flight.Since = Clock::Frame().Real;
    const bool isAbility = Core::ItemKinds::IsSkill(kind);
    // An ability has no item glyph here. The face, where the flight has one, is shown in its
    // place.
    Items::ShowItemGlyph(*flight.Icon, isAbility ? ItemKind::None : kind);
    if (flight.Face)
        flight.Face->SetClass("hidden", !isAbility);
    flight.Icon->RemoveClass("hidden");
}

void SlotButton::Advance(Flight& flight)
{
    if (flight.Since < 0)
        return;
    const auto done = static_cast<float>((Clock::Frame().Real - flight.Since) / FlightSeconds);
    if (done < 1)
    {
        flight.Place(_button->WorldRect().Center(), done);
        return;
    }
    // Reset before the pop, so that Update no longer finds this flight under way when it sets the
    // awaiting class.
    flight.Since = -1;
    flight.Icon->AddClass("hidden");
    // An icon that lands in a slot which has been emptied meanwhile makes no pop.
    if (flight.Goes == Flight::Way::In && _shown != ItemKind::None)
        Pop();
}

void SlotButton::Flight::Place(Vec2 button, float done) const
{
    constexpr float Arc = 90; // panel units, like the next
    constexpr float Rise = 110;
    constexpr float HalfIcon = 44; // as in the style sheet
    constexpr float Shrinks = 0.4f;
    // This is the way of a lost item, straight up and slowing down: halfway through its time it
    // has risen 110 * 0.75 = 82.5 units. It shrinks to 0.6 and fades out completely.
    Vec2 at = button - Vec2{0, Rise * (1 - (1 - done) * (1 - done))};
    float scale = 1 - Shrinks * done;
    float opacity = 1 - done;
    if (Goes != Way::Lost)
    {
        constexpr float InScale = 1.25f;
        constexpr float InShrinks = 0.35f;
        constexpr float Fades = 0.6f;
        const bool isIn = Goes == Way::In;
        const float eased = SmoothStep(done);
        // In and out share one path with the ends exchanged. The sine is 0 at both ends and 1 in
        // the middle, so the icon starts and lands exactly and passes 90 units above the straight
        // line halfway.
        at = (isIn ? Runner : button) + ((isIn ? button : Runner) - (isIn ? Runner : button)) * eased;
        at.Y -= Arc * std::sin(std::numbers::pi_v<float> * done);
        // On the way in it shrinks from 1.25 to 0.9 and stays opaque. On the way out it goes from
        // 1 to 0.6 and fades to 0.4.
        scale = isIn ? InScale - InShrinks * done : scale;
        opacity = isIn ? 1 : 1 - Fades * done;
    }
    Icon->Set(&Ui::Style::Translate, {at.X - HalfIcon, at.Y - HalfIcon});
    Icon->Set(&Ui::Style::Scale, {scale, scale});
    Icon->Set(&Ui::Style::Opacity, opacity);
}

void SlotButton::Press()
{
    constexpr double Seconds = 0.12;
    // Goes by what the last Update showed, and only an empty power slot answers.
    if (_holds != Holds::Power || _shown != ItemKind::None || !_button)
        return;
    _nudgeUntil = Clock::Frame().Real + Seconds;
    Services::Haptics::Tap();
    Services::Analytics::Log("slot_empty_press");
}

void SlotButton::Pop()
{
    constexpr double Seconds = 0.35;
    _popUntil = Clock::Frame().Real + Seconds;
    _isHaloDue = true;
    Services::Moments::Tell(_button, 100, "slot-pop");
}

void SlotButton::CallOut(std::string_view text)
{
    constexpr double Seconds = 1.2;
    if (!_button)
        return;
    _gain->SetText(text);
    // A later call replaces the text and starts the time again.
    _gainUntil = Clock::Frame().Game + Seconds;
}

bool SlotButton::IsCallingOut() const
{
    return Clock::Frame().Game < _gainUntil;
}

bool SlotButton::IsMine(ItemKind kind) const
{
    // Defences belong to the power button and whatever else there is to the attack button, so one
    // pick is never told by both.
    return kind != ItemKind::None && Core::ItemKinds::IsDefense(kind) == (_holds == Holds::Power);
}

std::string SlotButton::NameOf(ItemKind kind) const
{
    // An empty slot is called by its purpose, and the two abilities have names of their own in the
    // player's theme.
    switch (kind)
    {
    case ItemKind::None:
        return L::T(_holds == Holds::Power ? "GÜÇ" : "SALDIRI");
    case ItemKind::Nova:
        return L::T(_stage.PlayerTheme().NovaName);
    case ItemKind::Supernova:
        return L::T(_stage.PlayerTheme().SupernovaName);
    default:
        return L::T(Items::ItemLabels::Name(kind));
    }
}
}
