#pragma once

#include <functional>

#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
// Moves a land that is wider than the screen: under a finger, which may fling it, by the wheel, and by gliding to a
// place. The land keeps its height, so it is as wide as the screen's shape lets it be. Places are in map units.
class StoryMapView
{
public:
    static constexpr float DragThreshold = 12; // panel units; less is a tap

    StoryMapView(Ui::Element& viewport, Ui::Element& content, std::function<void()> moved);

    void Fit(); // after a layout
    void ZoomIn();
    void Tick(double now); // in every frame, but at most 60 times a second
    void SetScroll(float x);
    // Brings a place to where nothing hides it.
    void GlideTo(float x, bool instant);
    // A notch hides so much of its left side: the map begins beside it. Panel units.
    void SetNotch(float width) { _notch = width; }

    [[nodiscard]] float Scroll() const { return _scroll; }
    [[nodiscard]] float Scale() const { return _scale; } // panel units for one of the map
    [[nodiscard]] float Width() const;                   // panel units
    [[nodiscard]] float MinScroll() const { return -ToMap(_notch); }
    [[nodiscard]] float MaxScroll() const;

private:
    void Down(const Ui::UiEvent& event);
    void Move(Ui::UiEvent& event);
    void Up(Ui::UiEvent& event);
    void EndDrag();
    void Wheel(Ui::UiEvent& event);
    [[nodiscard]] float FocusOn(float x) const; // the scroll that shows it where nothing hides it
    [[nodiscard]] float ToMap(float panelUnits) const { return panelUnits / std::max(_scale, 0.01f); }

    Ref<Ui::Element> _viewport;
    Ref<Ui::Element> _content;
    std::function<void()> _moved;
    float _scroll = 0; // at the left edge
    float _scale = 1;
    float _notch = 0;
    double _openedAt = 0;

    int _pointer = -1; // -1: none is down
    bool _isDragging = false;
    bool _hasBegun = false; // to drag, since the last tick
    float _downX = 0;
    float _downScroll = 0;
    double _draggedAt = 0;
    float _velocity = 0; // map units a second
    double _tickedAt = 0;
    float _tickedScroll = 0;

    double _glideAt = -1; // below 0: it doesn't
    float _glideFrom = 0;
    float _glideTo = 0;
};
}
