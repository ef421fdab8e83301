// What elements paint by themselves.
#include <algorithm>
#include <cmath>

#include <cairo.h>

#include "Engine/Ui/Canvas.h"
#include "Engine/Ui/Painter.h"

namespace Tornik::Ui
{
namespace
{
constexpr int TileSize = 250;       // of drawings that change often; fits into the small atlas
constexpr int LargeTileSize = 1000; // of all others
// Pictures of the canvas: what is painted again within Soon, OftenPainted times on end, changes often; what then stays
// as it is for Quiet of them goes back to all others, a few at a time.
constexpr int OftenPainted = 4;
constexpr std::int64_t Soon = 20;
constexpr std::int64_t Quiet = 100;
constexpr int MostBroughtBack = 4;
}

bool Canvas::IsStillGood(const Element& element, Vec2 size)
{
    const Drawing* known = element._drawing.get();
    if (!known || element._mustPaint || known->Size != size)
        return false;
    if (known->Tiles.empty())
        return true;
    const auto atlas = known->Tiles.front().Slot.Owner();
    if (atlas == _restless && _count - known->PaintedAt > Quiet && _broughtBack < MostBroughtBack)
        return ++_broughtBack, false;
    return atlas != nullptr;
}

void Canvas::AddPainting(Element& element, const Pose& pose)
{
    Drawing* known = element._drawing.get();
    if (!IsStillGood(element, pose.Size))
    {
        const bool isHasty = known && known->Scale == _scale && _count - known->PaintedAt <= Soon;
        const int times = isHasty ? known->Times + 1 : 1;
        Mesh mesh = known ? std::move(known->Mesh) : Mesh();
        const auto area = element._paint ? std::nullopt : element.PaintedArea();
        element._drawing.reset(); // its place in the atlas can be taken again at once
        element._drawing = std::make_unique<Drawing>(Paint([&element](Painter& painter) { element.Paint(painter); },
                                                           area ? &*area : nullptr, times >= OftenPainted));
        known = element._drawing.get();
        known->Size = pose.Size;
        known->Scale = _scale;
        known->PaintedAt = _count;
        known->Times = times;
        known->Mesh = std::move(mesh);
        element._mustPaint = element._buildMesh != nullptr;
        ++_painted;
    }
    // On whole pixels, letters are as sharp as they were painted.
    Pose still = pose;
    if (pose.IsStill)
    {
        still.Transform.X = std::round(pose.Transform.X);
        still.Transform.Y = std::round(pose.Transform.Y);
    }
    constexpr Rect everywhere{-1e6f, -1e6f, 2e6f, 2e6f};
    AddTiles(*known, {}, everywhere, still, nullptr);
}

void Canvas::AddMesh(Element& element, const Pose& pose)
{
    if (!element._drawing)
        element._drawing = std::make_unique<Drawing>();
    Mesh& mesh = element._drawing->Mesh;
    if (std::exchange(element._mustPaint, false) || mesh.Vertices.empty())
    {
        mesh = {};
        element._buildMesh(mesh);
        ++_painted;
    }
    if (mesh.Indices.empty())
        return;
    const unsigned texture = mesh.Picture ? TextureOf(mesh.Picture) : 0;
    const bool isUpright = !mesh.Picture || mesh.Picture->Kind != ImageKind::RenderTexture;
    std::vector<MeshVertex> corners;
    corners.reserve(mesh.Vertices.size());
    for (const MeshVertex& vertex : mesh.Vertices)
    {
        const auto channel = [](std::uint8_t c) { return static_cast<float>(c) / 255; };
        const Color tint{channel(vertex.Tint.R), channel(vertex.Tint.G), channel(vertex.Tint.B),
                         channel(vertex.Tint.A)};
        corners.push_back({pose.Transform * vertex.Position,
                           Premultiplied(tint),
                           {vertex.Uv.X, isUpright ? 1 - vertex.Uv.Y : vertex.Uv.Y}});
    }
    const Outline* round = pose.Within.Round;
    const bool isCut =
        round && !std::all_of(corners.begin(), corners.end(),
                              [round](const MeshVertex& corner) { return Holds(*round, {{corner.Position}}); });
    const std::size_t first = _vertices.size();
    Begin(texture, {-1e6f, -1e6f, 2e6f, 2e6f}, pose.Within);
    if (!isCut)
        _vertices.insert(_vertices.end(), corners.begin(), corners.end());
    for (std::size_t i = 0; i + 2 < mesh.Indices.size(); i += 3)
    {
        const std::uint16_t* const index = &mesh.Indices[i];
        if (isCut)
            AddCutTriangle({corners[index[0]], corners[index[1]], corners[index[2]]}, *round);
        else
            Triangle(first + index[0], first + index[1], first + index[2]);
    }
    NotePart(first);
    if (mesh.Indices.size() > 6)
        NotePart(first); // more than a rectangle may well lie over itself
}

// What of a triangle lies inside an outline. It fades out where it was cut.
void Canvas::AddCutTriangle(const std::array<MeshVertex, 3>& corners, const Outline& by)
{
    const auto& [a, b, c] = corners;
    const Vec2 ab = b.Position - a.Position;
    const Vec2 ac = c.Position - a.Position;
    // In place of the picture's, each point knows its shares of the first two corners.
    Outline shape{{a.Position, {1, 0}}, {b.Position, {0, 1}}, {c.Position, {0, 0}}};
    if (ab.X * ac.Y < ab.Y * ac.X)
        std::swap(shape[1], shape[2]);
    shape = Clipped(shape, by);
    const std::size_t first = _vertices.size();
    const auto add = [&](const OutlinePoint& point, Vec2 moved, bool isClear)
    {
        const Vec2 share = point.Uv;
        const float rest = 1 - share.X - share.Y;
        const auto mix = [&](std::uint8_t Color32::*channel)
        {
            const float mixed = static_cast<float>(a.Tint.*channel) * share.X +
                                static_cast<float>(b.Tint.*channel) * share.Y +
                                static_cast<float>(c.Tint.*channel) * rest;
            return static_cast<std::uint8_t>(isClear ? 0 : std::clamp(mixed + 0.5f, 0.0f, 255.0f));
        };
        Corner(point.Place + moved, a.Uv * share.X + b.Uv * share.Y + c.Uv * rest,
               {mix(&Color32::R), mix(&Color32::G), mix(&Color32::B), mix(&Color32::A)});
    };
    for (const OutlinePoint& point : shape)
        add(point, {}, false);
    for (std::size_t i = 2; i < shape.size(); ++i)
        Triangle(first, first + i - 1, first + i);
    for (std::size_t i = 0; i < shape.size(); ++i)
    {
        const std::size_t next = (i + 1) % shape.size();
        if (!shape[i].IsCut)
            continue;
        const Vec2 out = Outward(shape[i].Place, shape[next].Place);
        const std::size_t outside = _vertices.size();
        add(shape[i], out, true);
        add(shape[next], out, true);
        Triangle(first + i, first + next, outside + 1);
        Triangle(first + i, outside + 1, outside);
    }
}

namespace
{
// Cairo keeps pixels as one number each; the graphics card takes them as bytes in order.
void ToRgba(std::uint8_t* data, int count)
{
    for (int i = 0; i < count; ++i, data += 4)
        std::swap(data[0], data[2]);
}

struct SurfaceDeleter
{
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
using Surface = std::unique_ptr<cairo_surface_t, SurfaceDeleter>;

void PaintOn(cairo_surface_t* surface, const std::function<void(cairo_t*)>& paint)
{
    cairo_t* target = cairo_create(surface);
    paint(target);
    cairo_destroy(target);
}
}

// `area` is where something will be painted; none: wherever it turns out to be.
Drawing Canvas::Paint(const std::function<void(Painter&)>& paint, const Rect* area, bool changesOften) const
{
    const auto direct = [&](cairo_t* target)
    {
        Painter painter(target);
        paint(painter);
    };
    Surface record;
    Rect reach = area ? *area : Rect{};
    if (!area)
    {
        record.reset(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, nullptr));
        PaintOn(record.get(), direct);
        double x = 0;
        double y = 0;
        double width = 0;
        double height = 0;
        cairo_recording_surface_ink_extents(record.get(), &x, &y, &width, &height);
        reach = {static_cast<float>(x), static_cast<float>(y), static_cast<float>(width), static_cast<float>(height)};
    }

    Drawing drawing;
    const int left = FloorToInt(reach.X * _scale);
    const int top = FloorToInt(reach.Y * _scale);
    const int right = CeilToInt(reach.Right() * _scale);
    const int bottom = CeilToInt(reach.Bottom() * _scale);
    const bool isSmall = changesOften && (right - left) * (bottom - top) <= TileSize * TileSize;
    const int tileSize = isSmall ? TileSize : LargeTileSize;
    Atlas& atlas = isSmall ? *_restless : *_atlas;
    for (int y = top; y < bottom; y += tileSize)
        for (int x = left; x < right; x += tileSize)
        {
            const int width = std::min(right - x, tileSize);
            const int height = std::min(bottom - y, tileSize);
            const int framedWidth = width + 2 * Overlap;
            const int framedHeight = height + 2 * Overlap;
            const Surface tile(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, framedWidth, framedHeight));
            PaintOn(tile.get(),
                    [&](cairo_t* target)
                    {
                        cairo_translate(target, Overlap - x, Overlap - y);
                        cairo_scale(target, static_cast<double>(_scale), static_cast<double>(_scale));
                        if (!record)
                            return direct(target);
                        cairo_set_source_surface(target, record.get(), 0, 0);
                        cairo_paint(target);
                    });
            cairo_surface_flush(tile.get());
            std::uint8_t* data = cairo_image_surface_get_data(tile.get());
            ToRgba(data, framedWidth * framedHeight);
            const Rect place{static_cast<float>(x) / _scale, static_cast<float>(y) / _scale,
                             static_cast<float>(width) / _scale, static_cast<float>(height) / _scale};
            drawing.Tiles.push_back({place, atlas.Take(framedWidth, framedHeight)});
            atlas.Fill(drawing.Tiles.back().Slot, data);
        }
    return drawing;
}
}
