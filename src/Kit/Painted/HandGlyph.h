#pragma once

#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
// A hand that points down to where the player is to tap.
class HandGlyph final : public Glyph
{
public:
    // The finger's tip, as shares of the element's size.
    static constexpr float TipU = 0.42f;
    static constexpr float TipV = 0.98f;
    static constexpr float PressReach = 14; // panel units that a press goes down

    // Whoever changes them asks for a Repaint.
    Color Fill = Color::FromHex(0xFFC83D); // mostly it lies on paper
    Color Ink = DefaultInk;
    float Stroke = 4;

    Ui::Job Press(); // goes up and down until the job is cancelled

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;
};

// The print of a paw: a runner jumps.
class PawGlyph final : public Glyph
{
public:
    Color Fill = DefaultFill;
    Color Ink = DefaultInk;
    float Stroke = 4;

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;
};
}
