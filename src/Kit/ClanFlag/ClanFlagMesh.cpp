#include "Kit/ClanFlag/ClanFlagMesh.h"

#include <algorithm>
#include <array>

#include "Engine/Math/FlagCloth.h"
#include "Kit/ClanFlag/ClanFlagShape.h"

namespace Tornik::UI::ClanFlagMesh
{
using Core::Clan::ClanFlag;
using namespace ClanFlagShape;

namespace
{
constexpr int Columns = 19; // the last lies beyond the free end, where the cloth fades out
constexpr int RowsPerStrip = 8;
constexpr int Rows = Strips * RowsPerStrip;
constexpr int PatchSide = 5;      // vertices
constexpr float EdgeWidth = 1.3f; // flag units
constexpr Vec2 Layout{48, 40};    // all of the flag, with pole and finial
constexpr Vec2 ClothCorner{4.1f, 4.6f};
constexpr float MetresPerUnit = 0.1f;

class Builder
{
public:
    Builder(Ui::Mesh& mesh, const Rect& area, const Pose& pose)
        : _mesh(mesh), _scale(std::min(area.Width / Layout.X, area.Height / Layout.Y)),
          _corner(area.Center() - Layout * (_scale / 2)), _pose(pose)
    {
    }

    // A flat part, by its corners in flag units.
    void Flat(Vec2 from, Vec2 to, const Rect& cell, Color color)
    {
        const int first = Count();
        const auto add = [&](float x, float y, float u, float v) {
            Vertex(_corner + Vec2{x, y} * _scale, Uv(cell, u, v), color, 1, 1);
        };
        add(from.X, from.Y, 0, 0);
        add(to.X, from.Y, 1, 0);
        add(to.X, to.Y, 1, 1);
        add(from.X, to.Y, 0, 1);
        Quad(first, first + 1, first + 2, first + 3);
    }

    // Where the cloth's points are now; its layers lie on them.
    void Weave(std::int32_t shape)
    {
        const float pixel = 1 / _scale;
        for (int column = 0; column < Columns; ++column)
        {
            const float inner = (static_cast<float>(column) - 1) * (1 - 2 * EdgeWidth / Width) / 15;
            _u[At(column)] = column == 0    ? 0
                             : column < 17  ? EdgeWidth / Width + inner
                             : column == 17 ? 1
                                            : 1 + pixel / Width;
            const auto bands = Bounds(shape, _u[At(column)]);
            for (int strip = 0; strip < Strips; ++strip)
                WeaveStrip(column, strip, bands, pixel);
        }
        for (int column = 0; column < Columns; ++column)
            for (int row = 0; row < Rows; ++row)
            {
                const int before = std::max(column - 1, 0);
                const int after = std::min(column + 1, Columns - 1);
                const float way = (_u[At(after)] - _u[At(before)]) * Width * MetresPerUnit;
                _points[At(column, row)].Shade =
                    Shade(_points[At(after, row)].Depth - _points[At(before, row)].Depth, way);
            }
    }

    // A picture over the whole cloth, or one colour from the middle of its cell.
    void Layer(int cell, bool isSolid, Color color, bool isEdgeOnly = false)
    {
        const Rect uv = PatternUv(cell);
        const int first = Count();
        for (int column = 0; column < Columns; ++column)
            for (int row = 0; row < Rows; ++row)
            {
                const Point& point = _points[At(column, row)];
                Vertex(point.Place, isSolid ? Uv(uv, 0.5f, 0.5f) : Uv(uv, _u[At(column)], point.V), color, point.Shade,
                       point.Alpha);
            }
        for (int column = 0; column < Columns - 1; ++column)
            for (int row = 0; row < Rows; ++row)
            {
                const int step = row % RowsPerStrip;
                const bool isInner = column >= 1 && column <= 15 && step >= 2 && step <= 4;
                const int at = first + column * Rows + row;
                if (step < RowsPerStrip - 1 && !(isEdgeOnly && isInner))
                    Quad(at, at + Rows, at + Rows + 1, at + 1);
            }
    }

    // A square picture on the cloth that waves with it.
    void Patch(int cell, Vec2 centre, float half, Color color)
    {
        constexpr float Reach = 0.02f; // for the slope
        const Rect uv = BoxUv(cell);
        const int first = Count();
        for (int row = 0; row < PatchSide; ++row)
            for (int column = 0; column < PatchSide; ++column)
            {
                const Vec2 share{static_cast<float>(column) / (PatchSide - 1),
                                 static_cast<float>(row) / (PatchSide - 1)};
                const float u = (centre.X + (2 * share.X - 1) * half) / Width;
                const float v = (centre.Y + (2 * share.Y - 1) * half) / Height;
                const float rise = PosedDepth(u + Reach, v) - PosedDepth(u - Reach, v);
                Vertex(Posed(u, v).Place, Uv(uv, share.X, share.Y), color,
                       Shade(rise, 2 * Reach * Width * MetresPerUnit), 1);
            }
        for (int row = 0; row < PatchSide - 1; ++row)
            for (int column = 0; column < PatchSide - 1; ++column)
            {
                const int at = first + row * PatchSide + column;
                Quad(at, at + 1, at + PatchSide + 1, at + PatchSide);
            }
    }

private:
    struct Point
    {
        Vec2 Place;
        float Depth = 0; // metres
        float V = 0;
        float Alpha = 1;
        float Shade = 1;
    };

    static constexpr std::size_t At(int column) { return static_cast<std::size_t>(column); }
    static constexpr std::size_t At(int column, int row) { return static_cast<std::size_t>(column * Rows + row); }

    static float Shade(float rise, float way) { return way > 0 ? std::clamp(1 - 0.16f * rise / way, 0.8f, 1.08f) : 1; }

    void WeaveStrip(int column, int strip, const std::array<Band, Strips>& bands, float pixel)
    {
        const auto i = static_cast<std::size_t>(strip);
        const auto [top, bottom] = bands[i];
        const float gapAbove = strip == 0 ? 1 : top - bands[i - 1].Bottom;
        const float gapBelow = strip == Strips - 1 ? 1 : bands[i + 1].Top - bottom;
        const auto fringe = [&](float gap) { return std::min(pixel / Height, gap / 2); };
        float bevelAbove = std::min(gapAbove / 2, EdgeWidth / Height);
        float bevelBelow = std::min(gapBelow / 2, EdgeWidth / Height);
        if (const float room = 0.9f * (bottom - top); bevelAbove + bevelBelow > room)
        {
            const float share = room / std::max(bevelAbove + bevelBelow, 0.00001f);
            bevelAbove *= share;
            bevelBelow *= share;
        }
        const float from = top + bevelAbove;
        const float to = bottom - bevelBelow;
        const std::array<float, RowsPerStrip> rows = {
            top - fringe(gapAbove),     top, from,   from + (to - from) / 3,
            from + (to - from) * 2 / 3, to,  bottom, bottom + fringe(gapBelow)};
        for (int row = 0; row < RowsPerStrip; ++row)
        {
            Point point = Posed(_u[At(column)], rows[static_cast<std::size_t>(row)]);
            const bool isFringe = row == 0 || row == RowsPerStrip - 1 || column == Columns - 1;
            point.Alpha = isFringe ? 0 : 1;
            _points[At(column, strip * RowsPerStrip + row)] = point;
        }
    }

    [[nodiscard]] Vec3 Blown(float u, float v) const // metres, y up
    {
        const Vec3 flat{u * Width * MetresPerUnit, (0.5f - v) * Height * MetresPerUnit, 0};
        return _pose.Amplitude > 0
                   ? FlagCloth::Pose(flat, std::clamp(u, 0.0f, 1.0f), _pose.Time, _pose.Phase, 3, 3.1f, _pose.Amplitude)
                   : flat;
    }
    [[nodiscard]] float PosedDepth(float u, float v) const { return Blown(u, v).Z; }
    [[nodiscard]] Point Posed(float u, float v) const
    {
        constexpr float Shear = 0.28f; // one looks at it a little from above
        const Vec3 cloth = Blown(u, v) * (1 / MetresPerUnit);
        const Vec2 place = ClothCorner + Vec2{cloth.X, Height / 2 - cloth.Y + Shear * cloth.Z};
        return {.Place = _corner + place * _scale, .Depth = cloth.Z * MetresPerUnit, .V = v};
    }

    [[nodiscard]] int Count() const { return static_cast<int>(_mesh.Vertices.size()); }
    void Vertex(Vec2 place, Vec2 uv, Color color, float shade, float alpha)
    {
        const auto lit = [shade](float c) { return std::min(1.0f, c * shade); };
        _mesh.Vertices.push_back({place, ToColor32({lit(color.R), lit(color.G), lit(color.B), color.A * alpha}), uv});
    }
    void Quad(int a, int b, int c, int d)
    {
        for (const int index : {a, b, c, a, c, d})
            _mesh.Indices.push_back(static_cast<std::uint16_t>(index));
    }

    Ui::Mesh& _mesh;
    float _scale;
    Vec2 _corner;
    Pose _pose;
    std::array<float, Columns> _u{};
    std::array<Point, static_cast<std::size_t>(Columns* Rows)> _points{};
};

void Clear(Ui::Mesh& mesh)
{
    mesh.Vertices.clear();
    mesh.Indices.clear();
}
}

void Build(Ui::Mesh& mesh, const ClanFlag& flag, const ClanFlagPalette& palette, const Rect& area, const Pose& pose)
{
    Clear(mesh);
    if (!flag.InRange() || !(area.Width > 0 && area.Height > 0))
        return;
    mesh.Vertices.reserve(MaxVertices);
    mesh.Indices.reserve(MaxIndices);

    Builder builder(mesh, area, pose);
    const Vec2 white = Uv(PatternUv(WhiteCell), 0.5f, 0.5f);
    builder.Flat({1.1f, 2.2f}, {4.1f, Layout.Y}, {white.X, white.Y, 0, 0}, palette.Pole);
    builder.Flat({0, 0}, {5.2f, 5.2f}, BoxUv(TopCell + flag.Top), palette.Top);

    builder.Weave(flag.Shape);
    builder.Layer(WhiteCell, true, palette.Ground);
    if (flag.Pattern > 0)
        builder.Layer(flag.Pattern, false, palette.Pattern);
    if (flag.Season > 0)
        builder.Layer(SeasonCell, false, palette.Season);
    if (flag.Edge > 0)
        builder.Layer(WhiteCell, true, palette.Edge, true);

    const Place emblem = EmblemPlace(flag.Shape);
    const float half = 9 * emblem.Scale;
    if (flag.Frame > 0)
        builder.Patch(FrameCell + flag.Frame, emblem.Centre, half, palette.Frame);
    builder.Patch(flag.Emblem, emblem.Centre, half, palette.Emblem);
    if (flag.Corner > 0)
        builder.Patch(CornerCell, {4.6f, 5.4f}, 3.4f, palette.Corner);
}

void BuildGlyph(Ui::Mesh& mesh, int cell, Color color, const Rect& area)
{
    Clear(mesh);
    const float side = std::min(area.Width, area.Height);
    if (!(side > 0))
        return;
    const Vec2 corner = area.Center() - Vec2{side, side} * 0.5f;
    const Rect uv = BoxUv(cell);
    for (const Vec2 share : {Vec2{0, 0}, {1, 0}, {1, 1}, {0, 1}})
        mesh.Vertices.push_back({corner + share * side, ToColor32(color), Uv(uv, share.X, share.Y)});
    mesh.Indices = {0, 1, 2, 0, 2, 3};
}
}
