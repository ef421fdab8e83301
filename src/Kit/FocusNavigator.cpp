/*
 * Steers a screen by pad or arrow keys. Tick takes what is held, lets `_repeat` turn it into
 * single steps, and has Refresh settle `_scope` and `_current` before Move or Activate uses them;
 * ShowRing then puts the ring on the result. Collect runs before Default or Step is asked, since
 * Step counts in places of `_targets`. `_isWanted` tells whether the ring is in use: a press or a
 * pad that becomes active sets it, a finger or the mouse clears it. The reveal functions are
 * shared by all navigators.
 */
#include "Kit/FocusNavigator.h"

#include <algorithm>

#include "Engine/Clock.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Panel.h"
#include "Kit/PointerTap.h"
#include "Kit/UiSound.h"
#include "Services/Input/GamepadReader.h"

namespace Tornik::UI
{
using Services::NavDir;
using Services::GamepadReader::KeyNavHeld;
using Services::GamepadReader::KeySubmit;

namespace
{
constexpr int LookEvery = 6; // frames
constexpr int SliderSteps = 10;

std::vector<std::pair<Ref<Ui::Element>, std::function<void(Ui::Element&)>>>& Reveals()
{
    // Never deleted, so the list is still there while other statics are destroyed at exit.
    static auto& reveals = *new std::vector<std::pair<Ref<Ui::Element>, std::function<void(Ui::Element&)>>>;
    return reveals;
}

void Reveal(Ui::Element& element)
{
    if (auto* const scroll = element.Above<Ui::ScrollView>())
        scroll->ScrollTo(&element);
    // From the inside out: the nearest registered container answers, and the return ends both
    // loops, so outer ones aren't asked.
    for (Ui::Element* above = element.Parent(); above; above = above->Parent())
        for (const auto& [container, reveal] : Reveals())
            if (container == above)
                return reveal(element);
}
}

FocusNavigator::FocusNavigator(Ui::Element& root, ScopeOf scopeOf, std::vector<Ref<Ui::Element>> floating)
    : _root(&root), _scopeOf(std::move(scopeOf)), _floating(std::move(floating)), _ring(root),
      _touched(root.Subscribe(
          Ui::EventKind::PointerDown,
          [this](Ui::UiEvent& event)
          {
              // Taps made through PointerTap carry this pointer; taken for a finger, they would
              // hide the ring that Activate works with.
              if (event.Pointer == PointerTap::Pointer)
                  return;
              _isWanted = false;
              _ring.Hide();
          },
          Ui::Phase::Trickle)),
      _isWanted(Services::GamepadReader::Active()), _hadPad(_isWanted)
{
}

void FocusNavigator::RegisterReveal(Ui::Element& container, std::function<void(Ui::Element&)> reveal)
{
    // Drops entries whose container is gone as well as an earlier one for this container, so each
    // has one function at most.
    std::erase_if(Reveals(), [&](const auto& known) { return !known.first || known.first == &container; });
    Reveals().emplace_back(&container, std::move(reveal));
}

// ---- The current one

void FocusNavigator::Focus(Ui::Element* element)
{
    if (!element)
        return;
    _current = element;
    _lastPlace = element->WorldRect();
    _untilLook = LookEvery; // it may just have been shown and have no place yet
    Reveal(*element);
    if (_isWanted)
        _ring.Show(element);
}

void FocusNavigator::EnterScope(Ui::Element* scope, Services::NavDir held, double now)
{
    if (_scope && _current)
    {
        std::erase_if(_memory, [this](const auto& known) { return !known.first || known.first == _scope.Get(); });
        _memory.emplace_back(_scope, _current);
    }
    _scope = scope;
    _current = nullptr;
    _lastPlace.reset();
    _isChosen = false;
    if (held != Services::NavDir::None) // what is still held doesn't run on in here
        _repeat.Hold(held, now);
}

void FocusNavigator::Refresh(Services::NavDir held, double now)
{
    if (Ui::Element* const scope = FindScope(); !(_scope == scope))
        EnterScope(scope, held, now);
    Ui::Element* next = nullptr;
    if (Ui::Element* const current = _current.Get(); current && IsUsable(*current))
    {
        _lastPlace = current->WorldRect();
        // A choice of the player or a focus-default is kept as long as it is usable; anything else
        // only holds the place until a focus-default turns up.
        if (_isChosen || current->HasClass("focus-default"))
            return;
        Collect();
        next = Default(); // it may have come late
        if (!next || next == current || !next->HasClass("focus-default"))
            return;
    }
    else
    {
        // Asked in this order: what is near the lost one, what was current when this scope was
        // left, where one begins. EnterScope has cleared `_lastPlace`, so a place from another
        // scope doesn't count here.
        Collect();
        next = NearestToLost();
        next = next ? next : Remembered();
        next = next ? next : Default();
    }
    _current = next;
    // With nothing usable `_lastPlace` stays as it was, so a list made anew some frames later can
    // still be entered near the same spot.
    if (!next)
        return;
    _lastPlace = next->WorldRect();
    Reveal(*next);
}

FocusNavigator::Map FocusNavigator::Survey()
{
    Refresh(NavDir::None, Clock::Frame().Real);
    // Once more, since Refresh may have returned without collecting, or Reveal may have scrolled
    // the places it collected.
    Collect();
    Map map{.Scope = _scope.Get(), .First = -1, .Stops = {}};
    const Ui::Element* const first = Default();
    for (int i = 0; i < static_cast<int>(_targets.size()); ++i)
    {
        const Target& target = _targets[static_cast<std::size_t>(i)];
        if (target.Element == first)
            map.First = i;
        const bool isSlider = dynamic_cast<Ui::Slider*>(target.Element); // which takes these itself
        map.Stops.push_back({target.Element,
                             target.Place,
                             {Step(i, NavDir::Up), Step(i, NavDir::Down), isSlider ? -1 : Step(i, NavDir::Left),
                              isSlider ? -1 : Step(i, NavDir::Right)}});
    }
    return map;
}

void FocusNavigator::Move(Services::NavDir towards)
{
    Ui::Element* const current = _current.Get();
    if (!current)
        return;
    _isChosen = true;
    auto* const slider = dynamic_cast<Ui::Slider*>(current);
    if (slider && (towards == Services::NavDir::Left || towards == Services::NavDir::Right))
    {
        // From 0 to 50 a step is 5, so right takes 20 to 25. A value that stays the same gets the
        // bump instead of the click.
        const float step = (slider->High() - slider->Low()) / SliderSteps;
        const float before = slider->Value();
        slider->SetValue(before + (towards == Services::NavDir::Right ? step : -step));
        slider->Value() == before ? _ring.Bump(towards) : UiSound::Click();
        return;
    }
    Collect();
    const auto at = std::ranges::find(_targets, current, &Target::Element);
    if (at == _targets.end())
        return Focus(Default());
    const int next = Step(static_cast<int>(at - _targets.begin()), towards);
    next < 0 ? _ring.Bump(towards) : Focus(_targets[static_cast<std::size_t>(next)].Element);
}

void FocusNavigator::Activate()
{
    const Ui::Element* const current = _current.Get();
    if (!current || dynamic_cast<const Ui::Slider*>(current))
        return;
    _isChosen = true;
    if (!PointerTap::Tap(*current))
        _ring.Bump(Services::NavDir::Down);
}

void FocusNavigator::ShowRing()
{
    if (_ring.Target() != _current.Get())
        _ring.Show(_current.Get());
    _ring.Track();
}

void FocusNavigator::Tick(bool isActive)
{
    if (!_root || !_root->Panel())
        return;
    const bool hasPad = Services::GamepadReader::Active();
    // Only the change from no pad to a pad counts, else a touch would be undone in the next frame
    // while a pad is active.
    _isWanted = _isWanted || (hasPad && !_hadPad);
    _hadPad = hasPad;
    const double now = Clock::Frame().Real;
    if (!isActive)
    {
        if (_ring.Visible())
            _ring.Hide();
        _repeat.Tick(Services::NavDir::None, now);
        return;
    }

    const Services::PadLatches pad = Services::GamepadReader::Latches();
    const Ui::Element* const written = _root->Panel()->Focused();
    const bool isTyping = written && (PointerTap::IsText(written) || written->HasClass("focus-writing"));
    // The pad leads even while text is written; the keys then belong to the text, so neither
    // arrows nor submit are read from them.
    const Services::NavDir held = pad.Nav != Services::NavDir::None ? pad.Nav
                                  : isTyping                        ? Services::NavDir::None
                                                                    : KeyNavHeld();
    const Services::NavDir step = _repeat.Tick(held, now);
    const bool submits = pad.SubmitPressed || (!isTyping && KeySubmit());
    if (step != Services::NavDir::None || submits)
    {
        Refresh(held, now);
        if (!std::exchange(_isWanted, true)) // the first press only shows where the focus is
            return ShowRing();
        if (step != Services::NavDir::None)
            Move(step);
    }
    else if (!_isWanted)
        return;
    else if (!_scope || --_untilLook <= 0)
    {
        _untilLook = LookEvery;
        Refresh(held, now);
    }
    // After Move, so a step and a submit in one frame tap the element that was just reached.
    if (submits)
        Activate();
    if (_isWanted)
        ShowRing();
}
}
