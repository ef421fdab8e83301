#pragma once

#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
// A ring that fills clockwise from the top, in colours that code sets. Cheap to set every frame.
class RingGauge final : public Glyph
{
public:
    [[nodiscard]] float Fraction() const { return _fraction; }
    void SetFraction(float fraction); // kept within 0..1
    [[nodiscard]] Color FillColor() const { return _fill; }
    void SetFillColor(Color color) { Change(_fill, color); }
    [[nodiscard]] Color TrackColor() const { return _track; }
    void SetTrackColor(Color color) { Change(_track, color); }
    [[nodiscard]] float LineWidth() const { return _width; }
    void SetLineWidth(float width) { Change(_width, width); }

    // A ring that is too small for its line draws nothing.
    static void DrawRing(Ui::Painter& painter, const Rect& area, float width, Color track, Color fill, float fraction);

private:
    void Draw(Ui::Painter& painter, const Rect& area) override
    {
        DrawRing(painter, area, _width, _track, _fill, _fraction);
    }

    float _fraction = 0;
    Color _fill = Color::White();
    Color _track = DefaultInk.WithAlpha(0.55f);
    float _width = 12;
};

// The same in the style sheet's colours: the track is the border's, the fill the text's.
class ProgressRing final : public Glyph
{
public:
    [[nodiscard]] float Value() const { return _value; }
    void SetValue(float value); // kept within 0..1
    [[nodiscard]] float Thickness() const { return _thickness; }
    void SetThickness(float thickness);

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;

    float _value = 0;
    float _thickness = 8;
};
}
