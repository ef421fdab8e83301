// What people do with the user interface: pointers, clicks, the wheel, the keyboard.
#include <algorithm>
#include <cmath>

#include "Engine/Ui/Panel.h"

namespace Tornik::Ui
{
// ---- What lies under a point

namespace
{
// A thumb rarely comes down quite where it was meant to. So what can be pressed may reach beyond its box: by --reach
// on all sides, or by --reach-left and so on. Neither looks nor layout know of it.
Rect ReachOf(const Element& element, Vec2 size)
{
    const float all = element.CustomNumber("--reach").value_or(0);
    const auto on = [&](std::string_view side) { return element.CustomNumber(side).value_or(all); };
    const float left = on("--reach-left");
    const float top = on("--reach-top");
    return {-left, -top, left + size.X + on("--reach-right"), top + size.Y + on("--reach-bottom")};
}
}

Element* Panel::Pick(Vec2 point) const
{
    return PickIn(*_root, point);
}

// `point` is in the parent's units. The children lie over the element, the last one on top.
Element* Panel::PickIn(Element& element, Vec2 point)
{
    const Style& style = element.Resolved();
    if (style.Display == Display::None)
        return nullptr;
    const Affine transform = element.LocalTransform();
    if (transform.Determinant() == 0)
        return nullptr;
    const Vec2 local = transform.Inverse() * point;
    const Rect place = element.LayoutRect();
    const bool isInside = Rect{0, 0, place.Width, place.Height}.Contains(local);
    if (element.ClipsChildren() && !isInside)
        return nullptr;
    for (auto child = element._children.rbegin(); child != element._children.rend(); ++child)
        if (Element* found = PickIn(**child, local))
            return found;
    if (!element._pickable || style.Visibility != Visibility::Visible)
        return nullptr;
    const bool isMeant =
        isInside || (element.IsPressable() && ReachOf(element, {place.Width, place.Height}).Contains(local));
    return isMeant ? &element : nullptr;
}

namespace
{
// Switched off, an element leaves the pointer to what is around it, but its clicks to nobody.
Element* EnabledFrom(Element* element)
{
    Element* enabled = element;
    for (; element; element = element->Parent())
        if (!element->IsEnabled())
            enabled = element->Parent();
    return enabled;
}

Element* CommonAbove(Element* a, const Element* b)
{
    while (a && !a->Contains(b))
        a = a->Parent();
    return a;
}
}

Element* Panel::CatcherOf(Element* element)
{
    Element* catcher = nullptr;
    for (; element; element = element->Parent())
        if (element->CatchesPresses())
            catcher = element;
    return catcher;
}

// ---- Events

void Panel::Input(std::span<const InputEvent> events, const FrameTime&)
{
    _input.insert(_input.end(), events.begin(), events.end());
}

void Panel::UiEvents(const FrameTime&)
{
    for (const InputEvent& event : std::exchange(_input, {}))
        Take(event);
}

void Panel::Take(const InputEvent& input)
{
    const Vec2 point = FromPixels(input.Position);
    switch (input.What)
    {
    case InputEvent::Kind::PointerDown:
    case InputEvent::Kind::PointerMove:
    case InputEvent::Kind::PointerUp:
    case InputEvent::Kind::PointerCancel:
    {
        Pointer& pointer = PointerOf(input.Pointer);
        pointer.IsTouch = input.IsTouch;
        if (input.What == InputEvent::Kind::PointerDown)
            Down(pointer, point, input.Button);
        else if (input.What == InputEvent::Kind::PointerMove)
            Move(pointer, point);
        else if (input.What == InputEvent::Kind::PointerUp)
            Up(pointer, point, input.Button);
        else
            Cancel(pointer);
        break;
    }
    case InputEvent::Kind::Wheel:
    {
        UiEvent event{.Kind = EventKind::Wheel};
        event.Position = point;
        event.Scroll = input.Scroll;
        Dispatch(event, EnabledFrom(Pick(point)));
        break;
    }
    case InputEvent::Kind::KeyDown:
    case InputEvent::Kind::KeyUp:
    {
        UiEvent event{.Kind = input.What == InputEvent::Kind::KeyDown ? EventKind::KeyDown : EventKind::KeyUp};
        event.Key = input.Key;
        event.KeyCode = input.KeyCode;
        event.Modifiers = input.Modifiers;
        event.Repeat = input.Repeat;
        Dispatch(event, Focused());
        break;
    }
    case InputEvent::Kind::TextTyped:
    case InputEvent::Kind::TextEditing:
        if (Element* focused = Focused())
            focused->Write(input.Text, input.What == InputEvent::Kind::TextTyped);
        break;
    default:
        break;
    }
}

void Panel::Dispatch(UiEvent& event, Element* target)
{
    std::vector<std::shared_ptr<Element>> path; // kept alive, whatever the handlers do
    for (Element* e = target; e; e = e->Parent())
        path.push_back(e->shared_from_this());
    event.Target = target;
    for (auto e = path.rbegin(); e != path.rend() && !event.Stopped; ++e)
        (*e)->Run(event, Phase::Trickle);
    for (auto e = path.begin(); e != path.end() && !event.Stopped; ++e)
        (*e)->Run(event, Phase::Bubble);
}

Panel::Pointer& Panel::PointerOf(int id)
{
    const auto known = std::find_if(_pointers.begin(), _pointers.end(), [id](const auto& p) { return p->Id == id; });
    if (known != _pointers.end())
        return **known;
    _pointers.push_back(std::make_unique<Pointer>());
    _pointers.back()->Id = id;
    return *_pointers.back();
}

void Panel::PointerDown(int pointer, Vec2 point)
{
    Down(PointerOf(pointer), point, 0);
}

void Panel::PointerMove(int pointer, Vec2 point)
{
    Move(PointerOf(pointer), point);
}

void Panel::PointerUp(int pointer, Vec2 point)
{
    Up(PointerOf(pointer), point, 0);
}

void Panel::Send(EventKind kind, Pointer& pointer, Vec2 point, int button, Element* target)
{
    UiEvent event{.Kind = kind};
    event.Pointer = pointer.Id;
    event.IsTouch = pointer.IsTouch;
    event.Button = button;
    event.Position = point;
    event.Delta = point - pointer.Place;
    pointer.Place = point;
    Dispatch(event, target);
}

void Panel::Down(Pointer& pointer, Vec2 point, int button)
{
    pointer.Place = pointer.PressedAt = point;
    pointer.WasCaptured = false;
    Element* met = pointer.Captor ? pointer.Captor.Get() : Pick(point);
    Element* target = EnabledFrom(met);
    if (Element* catcher = CatcherOf(target))
        target = catcher, met = nullptr;
    GoOver(pointer, target);
    if (button == 0)
    {
        Element* active = met == target ? target : nullptr;
        while (active && !active->IsPressable())
            active = active->Parent();
        SetActive(pointer, active);
        pointer.Pressed = target;
        Element* focused = target;
        while (focused && !focused->IsFocusable())
            focused = focused->Parent();
        SetFocus(focused);
    }
    Send(EventKind::PointerDown, pointer, point, button, target);
}

// Whoever leaves a button on purpose goes further than a thumb rolls, or than the button shrinks or slides under it. It
// must still lie open: where it was pressed, but off the edges, which may lie below its neighbours.
bool Panel::RollsOff(const Pointer& pointer, Vec2 point) const
{
    const Vec2 way = point - pointer.PressedAt;
    if (!pointer.Active || std::max(std::abs(way.X), std::abs(way.Y)) >= ThumbRoll)
        return false;
    const Element& active = *pointer.Active;
    const Rect place = active.LayoutRect();
    const Vec2 pressed = active.ToLocal(pointer.PressedAt);
    const auto inside = [](float at, float size) { return std::clamp(at, size * 0.25f, size * 0.75f); };
    const Vec2 open{inside(pressed.X, place.Width), inside(pressed.Y, place.Height)};
    return active.Contains(EnabledFrom(Pick(active.WorldTransform() * open)));
}

void Panel::Move(Pointer& pointer, Vec2 point)
{
    Element* target = pointer.Captor ? pointer.Captor.Get() : EnabledFrom(Pick(point));
    GoOver(pointer, target);
    if (pointer.Active)
        pointer.Active->SetClass("ui-active", !pointer.WasCaptured &&
                                                  (pointer.Active->Contains(target) || RollsOff(pointer, point)));
    Send(EventKind::PointerMove, pointer, point, 0, target);
}

void Panel::Up(Pointer& pointer, Vec2 point, int button)
{
    const Ref<Element> active = pointer.Active;
    const Ref<Element> pressed = pointer.Pressed;
    Element* const under = EnabledFrom(Pick(point));
    const bool isRoll = active && !active->Contains(under) && RollsOff(pointer, point);
    const Ref<Element> meant = isRoll ? pressed.Get() : under; // what the click is for
    Send(EventKind::PointerUp, pointer, point, button, pointer.Captor ? pointer.Captor.Get() : under);
    if (button != 0)
        return;
    const bool isClick = !pointer.WasCaptured && active && meant && active->Contains(meant.Get());
    pointer.Pressed = nullptr;
    SetActive(pointer, nullptr);
    Capture(pointer.Id, nullptr);
    if (isClick && pressed)
        Send(EventKind::Click, pointer, point, button, CommonAbove(pressed.Get(), meant.Get()));
    if (pointer.IsTouch)
        GoOver(pointer, nullptr);
}

void Panel::Cancel(Pointer& pointer)
{
    Element* target = pointer.Captor ? pointer.Captor.Get() : pointer.Pressed.Get();
    Send(EventKind::PointerCancel, pointer, pointer.Place, 0, target);
    pointer.Pressed = nullptr;
    SetActive(pointer, nullptr);
    Capture(pointer.Id, nullptr);
    GoOver(pointer, nullptr);
}

void Panel::GoOver(Pointer& pointer, Element* element)
{
    const Ref<Element> before = std::exchange(pointer.Over, element);
    if (before == element)
        return;
    const auto tell = [&](EventKind kind, Element* from, const Element* other)
    {
        std::vector<Ref<Element>> changed;
        for (Element* e = from; e && !e->Contains(other); e = e->Parent())
            changed.emplace_back(e);
        for (const auto& e : changed)
            if (e)
            {
                if (!pointer.IsTouch)
                    e->SetClass("ui-hover", kind == EventKind::PointerEnter);
                e->Tell(kind, pointer.Id, pointer.Place);
            }
    };
    tell(EventKind::PointerLeave, before.Get(), element);
    tell(EventKind::PointerEnter, element, before.Get());
}

void Panel::SetActive(Pointer& pointer, Element* element)
{
    if (pointer.Active)
        pointer.Active->RemoveClass("ui-active");
    pointer.Active = element;
    if (element)
        element->AddClass("ui-active");
}

void Panel::Capture(int id, Element* element)
{
    Pointer& pointer = PointerOf(id);
    const Ref<Element> before = std::exchange(pointer.Captor, element);
    if (before == element)
        return;
    if (before)
    {
        before->Tell(EventKind::CaptureLost, id);
    }
    if (element && pointer.Pressed)
    {
        pointer.WasCaptured = pointer.WasCaptured || !(pointer.Active == element);
        if (pointer.WasCaptured && pointer.Active)
            pointer.Active->RemoveClass("ui-active");
        GoOver(pointer, element);
    }
}

Element* Panel::Captor(int id) const
{
    const auto known = std::find_if(_pointers.begin(), _pointers.end(), [id](const auto& p) { return p->Id == id; });
    return known == _pointers.end() ? nullptr : (*known)->Captor.Get();
}

void Panel::SetFocus(Element* element)
{
    const Ref<Element> before = std::exchange(_focused, element);
    if (before == element)
        return;
    const auto tell = [](Element* target, EventKind kind)
    {
        if (!target)
            return;
        target->SetClass("ui-focus", kind == EventKind::Focused);
        target->Tell(kind);
    };
    tell(before.Get(), EventKind::Blurred);
    tell(element, EventKind::Focused);
}
}
