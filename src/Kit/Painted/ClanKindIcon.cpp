#include "Kit/Painted/ClanKindIcon.h"

#include <algorithm>

namespace Tornik::UI
{
using Core::Clan::ClanFeedKind;

namespace
{
// Draws on a square whose sides are 1.
class Pen
{
public:
    Pen(Ui::Painter& painter, const Rect& area)
        : _painter(painter), _size(std::min(area.Width, area.Height)),
          _corner(area.Center() - Vec2{_size, _size} * 0.5f)
    {
    }
    void Poly(std::initializer_list<Vec2> points)
    {
        Trace(points);
        _painter.ClosePath();
        _painter.Fill();
    }
    void Line(float width, std::initializer_list<Vec2> points)
    {
        Trace(points);
        _painter.LineWidth = width * _size;
        _painter.Stroke();
    }
    void Round(Vec2 from, Vec2 to, float radius)
    {
        const Vec2 corner = At(from);
        const Vec2 size = At(to) - corner;
        _painter.BeginPath();
        _painter.RoundedRect({corner.X, corner.Y, size.X, size.Y}, radius * _size);
        _painter.Fill();
    }
    void Dot(Vec2 centre, float radius)
    {
        Circle(centre, radius);
        _painter.Fill();
    }
    void Ring(Vec2 centre, float radius, float width)
    {
        Circle(centre, radius);
        _painter.LineWidth = width * _size;
        _painter.Stroke();
    }

private:
    [[nodiscard]] Vec2 At(Vec2 share) const { return _corner + share * _size; }
    void Trace(std::initializer_list<Vec2> points)
    {
        _painter.BeginPath();
        for (const Vec2 point : points)
            _painter.LineTo(At(point));
    }
    void Circle(Vec2 centre, float radius)
    {
        _painter.BeginPath();
        _painter.Arc(At(centre), radius * _size, 0, 360);
        _painter.ClosePath();
    }

    Ui::Painter& _painter;
    float _size;
    Vec2 _corner;
};
}

ClanKindIcon::ClanKindIcon(ClanFeedKind kind) : Glyph("clan-kind"), _kind(kind)
{
    Follow("--kind-glyph", _glyph);
    Follow("--kind-tile", _tile);
}

void ClanKindIcon::Draw(Ui::Painter& painter, const Rect& area)
{
    if (std::min(area.Width, area.Height) <= 1 || _glyph.A <= 0)
        return;
    painter.LineJoin = Ui::LineJoin::Round;
    painter.LineCap = Ui::LineCap::Round;
    painter.FillColor = painter.StrokeColor = _glyph;
    Pen pen(painter, area);
    const auto cutOut = [&] { painter.FillColor = _tile; };
    switch (_kind)
    {
    case ClanFeedKind::League:
        pen.Line(0.12f, {{0.26f, 0.5f}, {0.5f, 0.28f}, {0.74f, 0.5f}});
        pen.Line(0.12f, {{0.26f, 0.74f}, {0.5f, 0.52f}, {0.74f, 0.74f}});
        break;
    case ClanFeedKind::Room:
        pen.Poly({{0.5f, 0.17f},
                  {0.85f, 0.48f},
                  {0.75f, 0.48f},
                  {0.75f, 0.82f},
                  {0.25f, 0.82f},
                  {0.25f, 0.48f},
                  {0.15f, 0.48f}});
        cutOut();
        pen.Poly({{0.42f, 0.58f}, {0.58f, 0.58f}, {0.58f, 0.82f}, {0.42f, 0.82f}});
        break;
    case ClanFeedKind::Chest:
        pen.Round({0.18f, 0.26f}, {0.82f, 0.46f}, 0.08f);
        pen.Round({0.18f, 0.5f}, {0.82f, 0.8f}, 0.05f);
        cutOut();
        pen.Round({0.44f, 0.42f}, {0.56f, 0.6f}, 0.03f);
        break;
    case ClanFeedKind::Goal:
        pen.Line(0.14f, {{0.25f, 0.52f}, {0.43f, 0.7f}, {0.76f, 0.32f}});
        break;
    case ClanFeedKind::Join:
        pen.Line(0.15f, {{0.5f, 0.24f}, {0.5f, 0.76f}});
        pen.Line(0.15f, {{0.24f, 0.5f}, {0.76f, 0.5f}});
        break;
    case ClanFeedKind::Say:
    case ClanFeedKind::Tip:
        pen.Round({0.16f, 0.2f}, {0.84f, 0.64f}, 0.12f);
        pen.Poly({{0.28f, 0.6f}, {0.48f, 0.6f}, {0.26f, 0.84f}});
        cutOut();
        for (const float x : {0.34f, 0.5f, 0.66f})
            pen.Dot({x, 0.42f}, 0.055f);
        break;
    case ClanFeedKind::Meet:
        pen.Ring({0.5f, 0.5f}, 0.31f, 0.1f);
        pen.Line(0.09f, {{0.5f, 0.32f}, {0.5f, 0.5f}, {0.63f, 0.6f}});
        break;
    case ClanFeedKind::Pin:
        pen.Poly({{0.2f, 0.42f}, {0.64f, 0.22f}, {0.64f, 0.78f}, {0.2f, 0.58f}});
        pen.Round({0.14f, 0.4f}, {0.26f, 0.6f}, 0.03f);
        pen.Line(0.08f, {{0.74f, 0.4f}, {0.84f, 0.34f}});
        pen.Line(0.08f, {{0.76f, 0.5f}, {0.88f, 0.5f}});
        pen.Line(0.08f, {{0.74f, 0.6f}, {0.84f, 0.66f}});
        break;
    case ClanFeedKind::Kick:
        pen.Line(0.1f, {{0.46f, 0.22f}, {0.24f, 0.22f}, {0.24f, 0.78f}, {0.46f, 0.78f}});
        pen.Line(0.11f, {{0.42f, 0.5f}, {0.8f, 0.5f}});
        pen.Line(0.11f, {{0.66f, 0.35f}, {0.81f, 0.5f}, {0.66f, 0.65f}});
        break;
    }
}
}
