// What can be used on a screen, and what lies beside what.
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "Engine/Ui/Controls.h"
#include "Kit/FocusNavigator.h"
#include "Kit/PointerTap.h"
#include "Services/Input/SpatialNav.h"

namespace Tornik::UI
{
namespace
{
constexpr float LeastSize = 8; // panel units
constexpr float RowTolerance = 12;

bool IsDisplayed(const Ui::Element& element)
{
    constexpr float LeastOpacity = 0.05f;
    const Ui::Style& style = element.Resolved();
    return style.Display != Ui::Display::None && style.Visibility != Ui::Visibility::Hidden &&
           (style.Opacity >= LeastOpacity || element.HasClass("focus-faded")) && !element.HasClass("focus-skip") &&
           !element.HasClass("sheet--leaving");
}
bool IsTarget(const Ui::Element& element)
{
    return dynamic_cast<const Ui::Button*>(&element) || dynamic_cast<const Ui::Slider*>(&element) ||
           dynamic_cast<const Ui::TextField*>(&element) || element.HasClass("focus-target");
}
// What leads out of a screen is nobody's first choice.
bool IsExit(const Ui::Element& element)
{
    const auto* button = dynamic_cast<const Ui::Button*>(&element);
    const std::string_view name = element.Name();
    return (button && button->Text() == "X") || element.HasClass("kclose") || name.ends_with("-close") ||
           name.ends_with("-back") || name.ends_with("-done");
}
bool IsPane(const Ui::Element& element)
{
    return dynamic_cast<const Ui::ScrollView*>(&element) || element.HasClass("fit-pan") ||
           element.HasClass("focus-group");
}
Rect ViewOf(const Ui::Element& pane)
{
    const auto* scroll = dynamic_cast<const Ui::ScrollView*>(&pane);
    return scroll ? scroll->Viewport()->WorldRect() : pane.WorldRect();
}
Ui::Element* PaneOf(const Ui::Element& element)
{
    Ui::Element* pane = element.Parent();
    while (pane && !IsPane(*pane))
        pane = pane->Parent();
    return pane;
}

bool IsLargeEnough(const Rect& place)
{
    return place.Width >= LeastSize && place.Height >= LeastSize; // false for what isn't a number
}
bool IsUsableIn(const Ui::Element& element, const Ui::Element* pane)
{
    return element.IsEnabledInHierarchy() && IsLargeEnough(element.WorldRect()) &&
           (PointerTap::HitPoint(&element) || (pane && PointerTap::HitPoint(pane)));
}

Rect Clipped(const Rect& place, const Rect& view)
{
    const float x = std::max(place.X, view.X), y = std::max(place.Y, view.Y);
    return {x, y, std::min(place.Right(), view.Right()) - x, std::min(place.Bottom(), view.Bottom()) - y};
}
// What a button leaves of the card that bears it. So one gets from the card to the button and back.
Rect Beside(const Rect& button, const Rect& card)
{
    if (button.Y >= card.Bottom() || button.Bottom() <= card.Y || button.X >= card.Right() || button.Right() <= card.X)
        return card;
    const std::array parts = {Rect{card.X, card.Y, card.Width, button.Y - card.Y},
                              Rect{card.X, button.Bottom(), card.Width, card.Bottom() - button.Bottom()},
                              Rect{card.X, card.Y, button.X - card.X, card.Height},
                              Rect{button.Right(), card.Y, card.Right() - button.Right(), card.Height}};
    return *std::ranges::max_element(parts, {}, [](const Rect& part) { return part.Width * part.Height; });
}
// The place moved into the view, as far as it fits.
Rect BroughtInto(Rect place, const Rect& view)
{
    if (place.X < view.X)
        place.X = view.X;
    else if (place.Right() > view.Right())
        place.X = view.Right() - place.Width;
    if (place.Y < view.Y)
        place.Y = view.Y;
    else if (place.Bottom() > view.Bottom())
        place.Y = view.Bottom() - place.Height;
    const Rect seen = Clipped(place, view);
    return {seen.X, seen.Y, std::max(seen.Width, 0.0f), std::max(seen.Height, 0.0f)};
}

// As one reads: by rows, whose elements needn't be exactly level. This is no order to sort by.
bool ReadsBefore(const Rect& a, const Rect& b)
{
    return std::abs(a.Y - b.Y) > RowTolerance ? a.Y < b.Y : a.X < b.X;
}
}

// The innermost layer that keeps the focus to itself, of several side by side the last one. Floating cards keep
// nothing: they come on their own, and nobody shall press them by accident.
Ui::Element* FocusNavigator::FindScope() const
{
    Ui::Element* scope = _scopeOf ? _scopeOf() : nullptr;
    if (!scope || !scope->Panel())
        scope = _root.Get();
    const auto look = [this, &scope](const auto& self, const Ui::Element& in) -> void
    {
        for (const auto& child : in.Hierarchy())
        {
            const bool isFloating =
                std::ranges::any_of(_floating, [&](const auto& card) { return card == child.get(); });
            if (!IsDisplayed(*child) || isFloating)
                continue;
            if (child->HasClass("fit-modal") || child->HasClass("focus-scope"))
                scope = child.get();
            self(self, *child);
        }
    };
    if (scope)
        look(look, *scope);
    return scope;
}

void FocusNavigator::Collect()
{
    _targets.clear();
    if (!_scope)
        return;
    CollectFrom(*_scope, nullptr);
    for (const Ref<Ui::Element>& card : _floating)
        if (card && card->Panel() && !_scope->Contains(card.Get()))
            CollectFrom(*card, nullptr);
}

void FocusNavigator::CollectFrom(Ui::Element& element, Ui::Element* pane)
{
    if (!IsDisplayed(element))
        return;
    if (IsPane(element))
        pane = &element;
    const std::size_t before = _targets.size();
    if (IsTarget(element))
        AddTarget(element, pane);
    const std::size_t below = _targets.size();
    for (const auto& child : element.Hierarchy())
        CollectFrom(*child, pane);
    for (std::size_t i = below; i < _targets.size() && before < below; ++i)
        _targets[before].Place = Beside(_targets[i].Place, _targets[before].Place);
}

void FocusNavigator::AddTarget(Ui::Element& element, Ui::Element* pane)
{
    if (!IsUsableIn(element, pane))
        return;
    Target target{&element, pane, element.WorldRect(), false};
    if (pane)
    {
        const Rect seen = Clipped(target.Place, ViewOf(*pane));
        target.IsHidden = !IsLargeEnough(seen) || !PointerTap::HitPoint(&element);
        if (!target.IsHidden)
            target.Place = seen;
    }
    _targets.push_back(target);
}

bool FocusNavigator::IsUsable(const Ui::Element& element) const
{
    const auto holds = [&element](const Ref<Ui::Element>& in) { return in && in->Contains(&element); };
    if (!element.Panel() || !_scope || !(holds(_scope) || std::ranges::any_of(_floating, holds)))
        return false;
    for (const Ui::Element* e = &element; e; e = e->Parent())
        if (!IsDisplayed(*e))
            return false;
    return IsUsableIn(element, PaneOf(element));
}

Ui::Element* FocusNavigator::Default() const
{
    const Target* best = nullptr;
    const Target* exit = nullptr;
    for (const Target& target : _targets)
    {
        if (target.Element->HasClass("focus-default"))
            return target.Element;
        if (target.IsHidden)
            continue;
        if (IsExit(*target.Element))
            exit = exit ? exit : &target;
        else if (!best || ReadsBefore(target.Place, best->Place))
            best = &target;
    }
    const Target* const found = best ? best : exit;
    return found ? found->Element : nullptr;
}

// Whatever has taken the place of the one that is gone.
Ui::Element* FocusNavigator::NearestToLost() const
{
    if (!_lastPlace)
        return nullptr;
    const float reach = std::max(_lastPlace->Width, _lastPlace->Height) / 2;
    float least = reach * reach;
    Ui::Element* nearest = nullptr;
    for (const Target& target : _targets)
    {
        const Vec2 way = target.Place.Center() - _lastPlace->Center();
        const float distance = Dot(way, way);
        if (distance < least || (!nearest && distance == least))
        {
            least = distance;
            nearest = target.Element;
        }
    }
    return nearest;
}

Ui::Element* FocusNavigator::Remembered()
{
    for (const auto& [scope, target] : _memory)
        if (scope == _scope.Get() && target &&
            std::ranges::find(_targets, target.Get(), &Target::Element) != _targets.end())
        {
            _isChosen = true;
            return target.Get();
        }
    return nullptr;
}

// Within its pane first, also to what is scrolled out of view.
int FocusNavigator::Step(int from, Services::NavDir towards)
{
    constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
    const Target& source = _targets[static_cast<std::size_t>(from)];
    const auto find = [&](const Rect& place, auto&& counts)
    {
        _search.clear();
        for (const Target& target : _targets)
            _search.push_back(counts(target) ? target.Place : Rect{NaN, NaN, 0, 0}); // which lies nowhere
        return Services::SpatialNav::Find(place, towards, _search, from);
    };
    if (source.Pane)
    {
        const int inPane = find(source.Place, [&](const Target& target) { return target.Pane == source.Pane; });
        if (inPane >= 0)
            return inPane;
    }
    const bool isVertical = towards == Services::NavDir::Up || towards == Services::NavDir::Down;
    if (isVertical && source.Element->HasClass("focus-column"))
    {
        const int inColumn = find(source.Place,
                                  [&](const Target& target) {
                                      return !target.IsHidden && target.Place.X < source.Place.Right() &&
                                             source.Place.X < target.Place.Right();
                                  });
        if (inColumn >= 0)
            return inColumn;
    }
    return find(source.IsHidden ? BroughtInto(source.Place, ViewOf(*source.Pane)) : source.Place,
                [](const Target& target) { return !target.IsHidden; });
}
}
