#include "Engine/Ui/Controls.h"

#include <algorithm>
#include <cmath>

#include "Base/Text.h"
#include "Engine/Ui/Image.h"
#include "Engine/Ui/Panel.h"

namespace Tornik::Ui
{
// ---- Pictures

ImageView::ImageView(std::shared_ptr<const Image> image, std::string_view classes) : Element(classes)
{
    if (image)
        SetImage(std::move(image));
}

void ImageView::SetImage(std::shared_ptr<const Image> image)
{
    Set(&Style::BackgroundImage, std::move(image));
    InvalidateContent();
}

bool ImageView::SetAttribute(std::string_view name, const std::string& value)
{
    if (name != "src")
        return Element::SetAttribute(name, value);
    SetImage(Image::Find(value));
    return true;
}

Vec2 ImageView::MeasureContent(float)
{
    const auto& image = Resolved().BackgroundImage;
    return image ? Vec2{static_cast<float>(image->Width()), static_cast<float>(image->Height())} : Vec2{};
}

// ---- Slider

Slider::Slider(float low, float high, std::string_view classes) : Element(classes), _low(low), _high(high), _value(low)
{
    AddClass(BuiltInClass);
    _fill = Add<Element>("ui-slider__track")->Add<Element>("ui-slider__fill");
    _knob = Child(0)->Add<Element>("ui-slider__knob");
    SetValueSilently(low);
}

bool Slider::SetAttribute(std::string_view name, const std::string& value)
{
    const float number = static_cast<float>(Text::ParseDouble(value).value_or(0));
    if (name == "low")
        SetRange(number, _high);
    else if (name == "high")
        SetRange(_low, number);
    else if (name == "value")
        SetValueSilently(number);
    else
        return Element::SetAttribute(name, value);
    return true;
}

void Slider::SetRange(float low, float high)
{
    _low = low;
    _high = high;
    SetValueSilently(_value);
}

void Slider::SetValue(float value)
{
    const float before = _value;
    SetValueSilently(value);
    if (_value == before)
        return;
    Tell(EventKind::Changed);
}

void Slider::SetValueSilently(float value)
{
    _value = std::max(std::min(value, _high), _low);
    const float share = _high > _low ? (_value - _low) / (_high - _low) * 100 : 0;
    _fill->Set(&Style::Width, Percent(share));
    _knob->Set(&Style::Left, Percent(share));
}

void Slider::Handle(UiEvent& event)
{
    if (event.Kind == EventKind::PointerDown && event.Button == 0)
        Capture(event.Pointer);
    if ((event.Kind == EventKind::PointerDown || event.Kind == EventKind::PointerMove) && HasCapture(event.Pointer))
    {
        const Rect content = ContentRect();
        SetValue(_low +
                 (_high - _low) * Clamp01((event.LocalPosition().X - content.X) / std::max(content.Width, 1.0f)));
        event.Stop();
    }
}

// ---- Scrolling

namespace
{
constexpr float WheelStep = 90;    // units a line
constexpr float PullShare = 0.45f; // of the finger's way, beyond an end
constexpr float Friction = 3.2f;   // of the momentum, a second
constexpr float SpringBack = 14;   // of the pull, a second
constexpr float SlowestGlide = 15; // units a second
constexpr float SlowestCatch = 90; // units a second; what moves less can be aimed at

float LengthSquared(Vec2 v)
{
    return Dot(v, v);
}
}

ScrollView::ScrollView(std::string_view classes) : Element(classes)
{
    _viewport = Add<Element>("ui-scroll__viewport");
    _vertical = Add<Scroller>();
    _horizontal = Add<Scroller>();
    _content = _viewport->Add<Element>("ui-scroll__content");
    for (Element* part : {_viewport, _content})
        part->On(EventKind::GeometryChanged, [this](UiEvent&) { KeepWithin(); });
}

bool ScrollView::SetAttribute(std::string_view name, const std::string& value)
{
    if (name == "direction")
        SetHorizontal(value == "horizontal");
    else if (name == "content-class")
        _content->AddClass(value);
    else
        return Element::SetAttribute(name, value);
    return true;
}

void ScrollView::SetHorizontal(bool horizontal)
{
    SetClass("ui-scroll--horizontal", horizontal);
}

Vec2 ScrollView::Reach() const
{
    const Rect view = _viewport->LayoutRect();
    const Rect content = _content->LayoutRect();
    const auto beyond = [](float size, float room) { return std::isnan(size) ? 0 : std::max(size - room, 0.0f); };
    return {beyond(content.Width, view.Width), beyond(content.Height, view.Height)};
}

void ScrollView::SetOffset(Vec2 offset)
{
    _wanted = offset;
    _speed = {};
    KeepWithin();
    // Rows that were added just now are still to be laid out; from then on the offset is what it is.
    _settling.Cancel(); // that was for another offset
    _settling = After(0, [this] { _wanted = std::isnan(_viewport->LayoutRect().Width) ? _wanted : _offset; });
}

void ScrollView::KeepWithin()
{
    const Vec2 reach = Reach();
    const Vec2 before = _offset;
    _offset = {std::clamp(_wanted.X, 0.0f, reach.X), std::clamp(_wanted.Y, 0.0f, reach.Y)};
    Show();
    if (_offset == before)
        return;
    Tell(EventKind::Changed);
}

void ScrollView::Show()
{
    const Vec2 place = _offset + _pull;
    _content->Set(&Style::Translate, {-place.X, -place.Y});
    const Rect view = _viewport->LayoutRect();
    const Rect content = _content->LayoutRect();
    const auto bar = [](float offset, float room, float size)
    {
        const float length = room * room / std::max(size, 1.0f);
        return Vec2{size > room ? offset / (size - room) * (room - length) : 0, length};
    };
    if (_vertical->Resolved().Display == Display::None || std::isnan(view.Width))
        return;
    const Vec2 down = bar(_offset.Y, view.Height, content.Height);
    const Vec2 along = bar(_offset.X, view.Width, content.Width);
    _vertical->Set(&Style::Right, 0);
    _vertical->Set(&Style::Top, down.X);
    _vertical->Set(&Style::Height, Reach().Y > 0 ? down.Y : 0);
    _horizontal->Set(&Style::Bottom, 0);
    _horizontal->Set(&Style::Left, along.X);
    _horizontal->Set(&Style::Width, Reach().X > 0 ? along.Y : 0);
}

void ScrollView::ScrollTo(const Element* element)
{
    if (!element || !_content->Contains(element))
        return;
    const Rect view = _viewport->LayoutRect();
    const Rect place = _content->ToLocal(element->WorldRect());
    if (std::isnan(place.Width) || std::isnan(view.Width))
        return;
    // The beginning counts more than the end of what is larger than the view.
    const auto near = [](float offset, float room, float begin, float end)
    { return std::min(std::max(offset, end - room), begin); };
    SetOffset(
        {near(_offset.X, view.Width, place.X, place.Right()), near(_offset.Y, view.Height, place.Y, place.Bottom())});
}

void ScrollView::Handle(UiEvent& event)
{
    const Element* captor = Panel() ? Panel()->Captor(event.Pointer) : nullptr;
    switch (event.Kind)
    {
    case EventKind::PointerDown:
        if (_finger < 0 && event.Button == 0 && !captor)
        {
            _finger = event.Pointer;
            _isDragged = false;
            _pressedAt = event.Position;
            _speed = {};
            _glidedFrom = _offset;
        }
        break;
    case EventKind::PointerMove:
        if (event.Pointer == _finger && (!captor || captor == this))
            Drag(event);
        break;
    case EventKind::PointerUp:
    case EventKind::PointerCancel:
    case EventKind::CaptureLost:
    case EventKind::PointerLeave: // it may be lifted where nobody tells the list
        if (event.Pointer == _finger)
            _finger = -1;
        break;
    case EventKind::Wheel:
    {
        const Vec2 reach = Reach();
        const Vec2 before = _offset;
        const float step = -event.Scroll.Y * WheelStep;
        SetOffset(_offset + (reach.Y > 0 ? Vec2{event.Scroll.X * WheelStep, step} : Vec2{step, 0}));
        if (_offset != before)
            event.Stop();
        break;
    }
    default:
        break;
    }
}

bool ScrollView::CatchesPresses() const
{
    return _finger < 0 && LengthSquared(_speed - _pull * SpringBack) > SlowestCatch * SlowestCatch;
}

void ScrollView::Drag(const UiEvent& event)
{
    const Vec2 reach = Reach();
    if (!_isDragged)
    {
        const Vec2 way = event.Position - _pressedAt;
        const bool isSideways = std::abs(way.X) > std::abs(way.Y);
        if (std::max(std::abs(way.X), std::abs(way.Y)) < Ui::Panel::ThumbRoll || (isSideways ? reach.X : reach.Y) <= 0)
            return;
        _isDragged = true;
        _hasBegun = true;
        _glidedFrom = _offset;
        Capture(event.Pointer);
        if (!_gliding.IsWaiting())
            _gliding = Every(0, [this] { Glide(); });
    }
    const Vec2 scale = ToLocal(Vec2{1, 1}) - ToLocal(Vec2{0, 0});
    const Vec2 way{reach.X > 0 ? -event.Delta.X * scale.X : 0, reach.Y > 0 ? -event.Delta.Y * scale.Y : 0};
    const Vec2 free = _offset + _pull * (1 / PullShare) + way;
    _wanted = {std::clamp(free.X, 0.0f, reach.X), std::clamp(free.Y, 0.0f, reach.Y)};
    _pull = (free - _wanted) * PullShare;
    KeepWithin();
}

// One frame of momentum, and of springing back from beyond an end.
void ScrollView::Glide()
{
    const float seconds = std::max(Panel()->FrameSeconds(), 0.001f);
    if (std::exchange(_hasBegun, false) || _finger >= 0) // a flick may begin and end within a frame
    {
        _speed = Lerp(_speed, (_offset - _glidedFrom) * (1 / seconds), 0.5f);
        _glidedFrom = _offset;
        return;
    }
    _pull = _pull * std::exp(-SpringBack * seconds);
    _speed = _speed * std::exp(-Friction * seconds);
    _wanted = _offset + _speed * seconds;
    const Vec2 reach = Reach();
    if (_wanted.X < 0 || _wanted.Y < 0 || _wanted.X > reach.X || _wanted.Y > reach.Y)
        _speed = {};
    if (LengthSquared(_speed) < SlowestGlide * SlowestGlide && LengthSquared(_pull) < 0.25f)
    {
        _pull = {};
        _gliding.Cancel();
    }
    KeepWithin();
}

// ---- Documents

DocumentRoot::DocumentRoot(StyleSheets sheets) : _own(std::move(sheets))
{
    SetPickable(false);
}

std::shared_ptr<const StyleSheets> DocumentRoot::FindSheets(std::shared_ptr<const StyleSheets> outer) const
{
    StyleSheets all = outer ? *outer : StyleSheets();
    for (const auto& sheet : _own)
        if (std::find(all.begin(), all.end(), sheet) == all.end())
            all.push_back(sheet);
    return outer && all.size() == outer->size() ? outer : std::make_shared<const StyleSheets>(std::move(all));
}
}
