#include "UI/Story/StoryMapView.h"

#include <algorithm>
#include <cmath>

#include "Core/Meta/Story/StoryMapLayout.h"
#include "Engine/Clock.h"
#include "Kit/FocusNavigator.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
namespace Map = Core::Meta::StoryMapLayout;
using Services::MotionSettings::Reduced;

namespace
{
constexpr float UnknownUnits = 2120;  // across, before the first layout
constexpr float FocusFraction = 0.4f; // amid what the goal and the card leave free
constexpr float GlideSeconds = 0.5f;
constexpr float OpenZoom = 1.05f;
constexpr float OpenSeconds = 0.35f;

constexpr float Friction = 5;         // of a fling, a second
constexpr float SlowestGlide = 5;     // map units a second
constexpr double LongestPause = 0.08; // seconds between the last move and the release of a fling
constexpr float WheelStep = 3 * 18;   // panel units a notch, which turns three lines

float EaseOut(float t, int power)
{
    return 1 - std::pow(1 - std::clamp(t, 0.0f, 1.0f), static_cast<float>(power));
}
}

StoryMapView::StoryMapView(Ui::Element& viewport, Ui::Element& content, std::function<void()> moved)
    : _viewport(&viewport), _content(&content), _moved(std::move(moved))
{
    using Ui::EventKind;
    // Before the nodes below the finger learn of it.
    viewport.On(
        EventKind::PointerDown, [this](const Ui::UiEvent& event) { Down(event); }, Ui::Phase::Trickle);
    viewport.On(
        EventKind::PointerMove, [this](Ui::UiEvent& event) { Move(event); }, Ui::Phase::Trickle);
    viewport.On(
        EventKind::PointerUp, [this](Ui::UiEvent& event) { Up(event); }, Ui::Phase::Trickle);
    // A finger that leaves before it drags may be lifted where the map doesn't learn of it.
    for (const auto kind : {EventKind::PointerCancel, EventKind::CaptureLost, EventKind::PointerLeave})
        viewport.On(kind,
                    [this](const Ui::UiEvent& event)
                    {
                        if (event.Pointer == _pointer)
                            EndDrag();
                    });
    viewport.On(EventKind::Wheel, [this](Ui::UiEvent& event) { Wheel(event); });
    FocusNavigator::RegisterReveal(viewport, [this](const Ui::Element& element)
                                   { GlideTo(_content->ToLocal(element.WorldRect()).Center().X, false); });
}

float StoryMapView::Width() const
{
    const float width = _viewport->LayoutRect().Width;
    return width > 0 ? width : UnknownUnits * _scale;
}

float StoryMapView::FocusOn(float x) const
{
    return x - ToMap(Width()) * FocusFraction;
}

float StoryMapView::MaxScroll() const
{
    return std::max(MinScroll(), FocusOn(Map::GateX)); // the last place that there is
}

void StoryMapView::Fit()
{
    const float height = _viewport->LayoutRect().Height;
    if (height > 1)
        _scale = height / Map::Height;
    _content->Set(&Ui::Style::Scale, Vec2{_scale, _scale});
}

void StoryMapView::ZoomIn()
{
    _openedAt = Clock::Frame().Real;
}

void StoryMapView::SetScroll(float x)
{
    _scroll = std::clamp(x, MinScroll(), MaxScroll());
    _content->Set(&Ui::Style::Translate, Ui::Offset{-_scroll * _scale, 0});
    _moved();
}

void StoryMapView::GlideTo(float x, bool instant)
{
    const float target = std::clamp(FocusOn(x), MinScroll(), MaxScroll());
    _velocity = 0;
    _glideAt = -1;
    if (instant || Reduced())
        return SetScroll(target);
    _glideAt = Clock::Frame().Real;
    _glideFrom = _scroll;
    _glideTo = target;
}

void StoryMapView::Tick(double now)
{
    const float opened = Reduced() ? 1 : EaseOut(static_cast<float>(now - _openedAt) / OpenSeconds, 2);
    const float scale = _scale * (OpenZoom + (1 - OpenZoom) * opened);
    _content->Set(&Ui::Style::Scale, Vec2{scale, scale});
    const auto seconds = static_cast<float>(now - std::exchange(_tickedAt, now));
    if (_glideAt >= 0)
    {
        const float part = static_cast<float>(now - _glideAt) / GlideSeconds;
        SetScroll(_glideFrom + (_glideTo - _glideFrom) * EaseOut(part, 3));
        if (part >= 1)
            _glideAt = -1;
    }
    else if (std::exchange(_hasBegun, false) || _isDragging) // a flick may begin and end between two ticks
        _velocity += ((_scroll - _tickedScroll) / seconds - _velocity) / 2;
    else if (std::abs(_velocity) > SlowestGlide)
    {
        const float left = std::exp(-Friction * seconds);
        SetScroll(_scroll + _velocity * (1 - left) / Friction);
        _velocity = _scroll <= MinScroll() || _scroll >= MaxScroll() ? 0 : _velocity * left;
    }
    _tickedScroll = _scroll;
}

void StoryMapView::Down(const Ui::UiEvent& event)
{
    if (_pointer >= 0)
        return;
    _pointer = event.Pointer;
    _isDragging = false;
    _downX = event.Position.X;
    _downScroll = _tickedScroll = _scroll;
    _velocity = 0;
    _glideAt = -1;
}

void StoryMapView::Move(Ui::UiEvent& event)
{
    if (event.Pointer != _pointer)
        return;
    const float way = event.Position.X - _downX;
    if (!_isDragging && std::abs(way) > DragThreshold)
    {
        _isDragging = true;
        _hasBegun = true;
        SetScroll(_downScroll - ToMap(way - event.Delta.X));
        _tickedScroll = _scroll;      // it may have come this far slowly
        _viewport->Capture(_pointer); // so that no node gets the click
    }
    if (!_isDragging)
        return;
    SetScroll(_downScroll - ToMap(way));
    _draggedAt = Clock::Frame().Real;
    event.Stop();
}

void StoryMapView::Up(Ui::UiEvent& event)
{
    if (event.Pointer != _pointer)
        return;
    if (_isDragging)
        event.Stop();
    EndDrag();
}

void StoryMapView::EndDrag()
{
    if (_pointer < 0) // losing the capture is the end of what has ended
        return;
    const int pointer = std::exchange(_pointer, -1);
    const bool wasDragging = std::exchange(_isDragging, false);
    if (!wasDragging || Clock::Frame().Real - _draggedAt > LongestPause)
        _velocity = 0;
    if (wasDragging && _viewport->HasCapture(pointer))
        _viewport->Release(pointer);
}

void StoryMapView::Wheel(Ui::UiEvent& event)
{
    _velocity = 0;
    _glideAt = -1;
    SetScroll(_scroll + ToMap((event.Scroll.X - event.Scroll.Y) * WheelStep));
    event.Stop();
}
}
