#include "Kit/Painted/ClanEmojiView.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Tornik::UI
{
namespace
{
void StrokeArc(Ui::Painter& painter, Vec2 centre, float radius, float from, float to)
{
    painter.BeginPath();
    painter.Arc(centre, radius, from, to);
    painter.Stroke();
}
}

ClanEmojiView::ClanEmojiView(std::string_view id) : Glyph("clan-emoji"), _id(id)
{
    Follow("--emoji-face", _face);
    Follow("--emoji-ink", _ink);
    Follow("--emoji-flame", _flame);
    Follow("--emoji-core", _core);
    Follow("--emoji-hand", _hand);
}

void ClanEmojiView::Draw(Ui::Painter& painter, const Rect& area)
{
    const Frame frame{area.Center(), std::min(area.Width, area.Height)};
    if (frame.Size <= 1)
        return;
    painter.LineJoin = Ui::LineJoin::Round;
    painter.LineCap = Ui::LineCap::Round;
    painter.StrokeColor = _ink;
    if (_id == "fire")
    {
        Flame(painter, frame.Centre, 0.48f * frame.Size, _flame);
        Flame(painter, frame.At(0, 0.12f), 0.28f * frame.Size, _core);
    }
    else if (_id == "clap")
        Clap(painter, frame);
    else if (_id == "laugh")
        Laugh(painter, frame);
    else
        Face(painter, frame, _id == "sad");
}

void ClanEmojiView::Head(Ui::Painter& painter, const Frame& frame) const
{
    painter.FillColor = _face;
    painter.LineWidth = 0.06f * frame.Size;
    Disc(painter, frame.Centre, 0.46f * frame.Size);
    painter.Fill();
    painter.Stroke();
    painter.FillColor = _ink;
}

void ClanEmojiView::Face(Ui::Painter& painter, const Frame& frame, bool isSad) const
{
    Head(painter, frame);
    for (const float x : {-0.15f, 0.15f})
    {
        Disc(painter, frame.At(x, -0.1f), 0.055f * frame.Size);
        painter.Fill();
    }
    painter.LineWidth = 0.07f * frame.Size;
    if (isSad)
        StrokeArc(painter, frame.At(0, 0.3f), 0.17f * frame.Size, 220, 320);
    else
        StrokeArc(painter, frame.At(0, 0.04f), 0.2f * frame.Size, 30, 150);
}

void ClanEmojiView::Laugh(Ui::Painter& painter, const Frame& frame) const
{
    Head(painter, frame);
    for (const float x : {-0.15f, 0.15f})
        StrokeArc(painter, frame.At(x, -0.06f), 0.07f * frame.Size, 200, 340);
    painter.BeginPath();
    painter.MoveTo(frame.At(-0.22f, 0.06f));
    painter.LineTo(frame.At(0.22f, 0.06f));
    painter.Arc(frame.At(0, 0.06f), 0.22f * frame.Size, 0, 180);
    painter.ClosePath();
    painter.Fill();
}

void ClanEmojiView::Flame(Ui::Painter& painter, Vec2 centre, float height, Color fill) const
{
    const auto at = [&](float x, float y) { return centre + Vec2{x, y} * height; };
    painter.FillColor = fill;
    painter.LineWidth = 0.12f * height;
    painter.BeginPath();
    painter.MoveTo(at(0.08f, -1));
    painter.BezierTo(at(0.9f, -0.2f), at(0.8f, 0.9f), at(0, 0.9f));
    painter.BezierTo(at(-0.8f, 0.9f), at(-0.8f, -0.1f), at(-0.2f, -0.45f));
    painter.BezierTo(at(-0.1f, -0.1f), at(0.15f, -0.4f), at(0.08f, -1));
    painter.ClosePath();
    painter.Fill();
    painter.Stroke();
}

void ClanEmojiView::Clap(Ui::Painter& painter, const Frame& frame) const
{
    const float size = frame.Size;
    const auto line = [&](Vec2 from, Vec2 to)
    {
        Path(painter, {from, to}, false);
        painter.Stroke();
    };
    for (const float side : {-1.0f, 1.0f})
    {
        const float tilt = -0.32f * side;
        const Vec2 centre = frame.At(0.13f * side, 0.1f);
        const Vec2 up{std::sin(tilt), -std::cos(tilt)};
        const float radius = 0.13f * size;
        const Vec2 half = Vec2{std::cos(tilt), std::sin(tilt)} * radius;
        const Vec2 top = centre + up * (0.3f * size);
        const Vec2 bottom = centre - up * (0.3f * size);

        painter.FillColor = _hand;
        painter.LineWidth = 0.055f * size;
        painter.BeginPath();
        painter.MoveTo(top);
        painter.ArcTo(top + half, bottom + half, radius);
        painter.ArcTo(bottom + half, bottom - half, 0.8f * radius);
        painter.ArcTo(bottom - half, top - half, 0.8f * radius);
        painter.ArcTo(top - half, top + half, radius);
        painter.ClosePath();
        painter.Fill();
        painter.Stroke();

        painter.LineWidth = 0.035f * size;
        for (const float share : {1 / 3.0f, 2 / 3.0f})
        {
            const Vec2 begin = top - half + half * (2 * share) - up * (0.03f * size);
            line(begin, begin - up * (0.16f * size));
        }
    }
    painter.LineWidth = 0.06f * size;
    line(frame.At(-0.17f, -0.31f), frame.At(-0.27f, -0.46f));
    line(frame.At(0, -0.32f), frame.At(0, -0.48f));
    line(frame.At(0.17f, -0.31f), frame.At(0.27f, -0.46f));
}
}
