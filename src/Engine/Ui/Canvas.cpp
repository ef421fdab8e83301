#include "Engine/Ui/Canvas.h"

#include <algorithm>
#include <cmath>

#include <cairo.h>

#include "Engine/Ui/Painter.h"

namespace Tornik::Ui
{
namespace
{
constexpr int TileSize = 1024;            // larger drawings are cut into tiles
constexpr std::size_t MostDrawings = 500; // of images, before those that went out of use are dropped
constexpr float LeastOpacity = 0.002f;

Color32 Premultiplied(Color color, float opacity)
{
    const float alpha = color.A * opacity;
    return ToColor32({color.R * alpha, color.G * alpha, color.B * alpha, alpha});
}

void Put(float (&to)[4], float a, float b, float c, float d)
{
    to[0] = a;
    to[1] = b;
    to[2] = c;
    to[3] = d;
}
void Put(float (&to)[4], const Rect& rect)
{
    Put(to, rect.X, rect.Y, rect.Width, rect.Height);
}
void PutEdges(float (&to)[4], const Rect& rect)
{
    Put(to, rect.X, rect.Y, rect.Right(), rect.Bottom());
}

Rect Common(const Rect& a, const Rect& b)
{
    const float x = std::max(a.X, b.X);
    const float y = std::max(a.Y, b.Y);
    return {x, y, std::max(std::min(a.Right(), b.Right()) - x, 0.0f),
            std::max(std::min(a.Bottom(), b.Bottom()) - y, 0.0f)};
}

Rect Around(const Affine& transform, const Rect& r)
{
    Vec2 least{INFINITY, INFINITY};
    Vec2 most{-INFINITY, -INFINITY};
    for (const Vec2 corner : {Vec2{r.X, r.Y}, Vec2{r.Right(), r.Y}, Vec2{r.X, r.Bottom()}, Vec2{r.Right(), r.Bottom()}})
    {
        const Vec2 p = transform * corner;
        least = {std::min(least.X, p.X), std::min(least.Y, p.Y)};
        most = {std::max(most.X, p.X), std::max(most.Y, p.Y)};
    }
    return {least.X, least.Y, most.X - least.X, most.Y - least.Y};
}

bool IsStraight(const Affine& t)
{
    return t.B == 0 && t.C == 0;
}

// Radii as they are drawn: no two corners may want more than a side has.
void PutRadii(float (&to)[4], const Style& s, Vec2 size)
{
    float radii[4] = {s.BorderTopLeftRadius, s.BorderTopRightRadius, s.BorderBottomRightRadius,
                      s.BorderBottomLeftRadius};
    const float sides[4] = {size.X, size.Y, size.X, size.Y};
    float share = 1;
    for (int i = 0; i < 4; ++i)
        if (const float wanted = radii[i] + radii[(i + 1) % 4]; wanted > sides[i])
            share = std::min(share, sides[i] / wanted);
    Put(to, radii[0] * share, radii[1] * share, radii[2] * share, radii[3] * share);
}
}

int Canvas::Draw(Element& root, Vec2 pixels, float scale, bool isNew)
{
    if (isNew || pixels != _pixels)
    {
        _pixels = pixels;
        _scale = scale;
        _painted = 0;
        ++_count;
        _quads.clear();
        _steps.clear();
        _meshVertices.clear();
        _meshIndices.clear();
        const Rect all{0, 0, pixels.X, pixels.Y};
        Visit(root, {scale, 0, 0, scale, 0, 0}, 1, {all, all, 0});
        Upload();
        std::erase_if(_images, [](const auto& image) { return image.second.Source.expired(); });
        if (_drawnImages.size() > MostDrawings)
            std::erase_if(_drawnImages, [this](const auto& image) { return image.second.UsedAt != _count; });
    }
    Repeat();
    return isNew ? _painted : 0;
}

void Canvas::Visit(Element& element, const Affine& above, float opacity, const Clip& clip)
{
    const Style& style = element.Resolved();
    const Rect place = element.LayoutRect();
    opacity *= style.Opacity;
    if (style.Display == Display::None || std::isnan(place.Width) || opacity < LeastOpacity)
        return;
    const Affine transform = above * element.LocalTransform();
    const Rect box{0, 0, place.Width, place.Height};
    const Rect shown = Common(Around(transform, box), clip.Pixels);
    const bool isInView = shown.Width > 0 && shown.Height > 0;
    if (!isInView && element.ClipsChildren())
        return;

    if (style.Visibility == Visibility::Visible)
    {
        Quad base{};
        Put(base.Matrix, transform.A, transform.B, transform.C, transform.D);
        base.Move[0] = transform.X;
        base.Move[1] = transform.Y;
        base.Fill = Premultiplied(Color::White(), opacity);
        base.ClipRadius = clip.Radius;
        Put(base.Place, box);
        Put(base.Box, box);
        PutEdges(base.Clip, clip.Pixels);
        PutEdges(base.Round, clip.Round);
        if (isInView)
        {
            AddBox(element, base);
            AddImage(element, base);
        }
        // What an element paints may reach beyond its box, but a text doesn't reach far.
        if (element.IsPainted() && (isInView || element._paint))
            AddPainting(element, transform, base);
        if (element._buildMesh)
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
            AddMesh(mesh, transform, opacity, clip);
        }
    }

    if (!element.ClipsChildren())
    {
        for (const auto& child : element.Hierarchy())
            Visit(*child, transform, opacity, clip);
        return;
    }
    const Edges border = element.Border();
    const Rect inside{border.Left, border.Top, box.Width - border.Left - border.Right,
                      box.Height - border.Top - border.Bottom};
    const Rect view = Around(transform, inside);
    Clip inner{Common(view, clip.Pixels), clip.Round, clip.Radius};
    if (const float radius = style.BorderTopLeftRadius - border.Left; radius > 0)
    {
        inner.Round = view;
        inner.Radius = std::min(radius, std::min(inside.Width, inside.Height) / 2) *
                       std::sqrt(std::abs(transform.A * transform.D - transform.B * transform.C));
    }
    for (const auto& child : element.Hierarchy())
        Visit(*child, transform, opacity, inner);
}

// The colour behind everything, and the border.
void Canvas::AddBox(const Element& element, const Quad& base)
{
    const Style& s = element.Resolved();
    const float opacity = static_cast<float>(base.Fill.A) / 255;
    Quad quad = base;
    quad.Kind = 0;
    quad.Fill = Premultiplied(s.BackgroundColor, opacity);
    PutRadii(quad.Radii, s, {base.Box[2], base.Box[3]});
    Put(quad.Border, s.BorderLeftWidth, s.BorderTopWidth, s.BorderRightWidth, s.BorderBottomWidth);
    const Color colors[4] = {s.BorderLeftColor, s.BorderTopColor, s.BorderRightColor, s.BorderBottomColor};
    bool hasBorder = false;
    for (int i = 0; i < 4; ++i)
    {
        quad.BorderColors[i] = Premultiplied(colors[i], opacity);
        hasBorder = hasBorder || (quad.Border[i] > 0 && quad.BorderColors[i].A > 0);
    }
    if (!hasBorder)
        Put(quad.Border, 0, 0, 0, 0);
    if (quad.Fill.A > 0 || hasBorder)
        Add(quad, 0);
}

void Canvas::AddImage(const Element& element, const Quad& base)
{
    const Style& s = element.Resolved();
    const auto& image = s.BackgroundImage;
    if (!image)
        return;
    const Rect box = element.LayoutRect();
    Quad quad = base;
    quad.Kind = 1;
    PutRadii(quad.Radii, s, {box.Width, box.Height});
    if (image->Kind == ImageKind::Vector)
    {
        AddTiles(DrawingOf(image, {box.Width, box.Height}), quad);
        return;
    }
    const unsigned texture = TextureOf(image);
    const bool isUpsideDown = image->Kind == ImageKind::RenderTexture;
    if (s.SliceLeft + s.SliceTop + s.SliceRight + s.SliceBottom > 0)
    {
        AddSlices(s, quad, *image, texture, isUpsideDown);
        return;
    }
    Rect uv{0, 0, 1, 1};
    if (s.BackgroundSize != BackgroundSize::Stretch && image->Width > 0 && image->Height > 0)
    {
        const float x = box.Width / static_cast<float>(image->Width);
        const float y = box.Height / static_cast<float>(image->Height);
        const float scale = s.BackgroundSize == BackgroundSize::Contain ? std::min(x, y) : std::max(x, y);
        const Vec2 share{scale / x, scale / y}; // of the picture's size in the box's
        if (s.BackgroundSize == BackgroundSize::Contain)
            Put(quad.Place, box.Width * (1 - share.X) / 2, box.Height * (1 - share.Y) / 2, box.Width * share.X,
                box.Height * share.Y);
        else
            uv = {(1 - 1 / share.X) / 2, (1 - 1 / share.Y) / 2, 1 / share.X, 1 / share.Y};
    }
    PutEdges(quad.Uv, uv);
    if (isUpsideDown)
        Put(quad.Uv, uv.X, 1 - uv.Y, uv.Right(), 1 - uv.Bottom());
    Add(quad, texture);
}

// The corners keep their size, the edges stretch one way, the middle both.
void Canvas::AddSlices(const Style& s, const Quad& base, const Image& image, unsigned texture, bool isUpsideDown)
{
    const auto cut =
        [](float size, float before, float after, float pixels, float scale, float(&places)[4], float(&uvs)[4])
    {
        const float fit = std::min(1.0f, size / std::max((before + after) * scale, 0.001f));
        Put(places, 0, before * scale * fit, size - after * scale * fit, size);
        Put(uvs, 0, before / pixels, 1 - after / pixels, 1);
    };
    float x[4];
    float y[4];
    float u[4];
    float v[4];
    cut(base.Box[2], s.SliceLeft, s.SliceRight, static_cast<float>(image.Width), s.SliceScale, x, u);
    cut(base.Box[3], s.SliceTop, s.SliceBottom, static_cast<float>(image.Height), s.SliceScale, y, v);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
        {
            if (x[column + 1] <= x[column] || y[row + 1] <= y[row])
                continue;
            Quad quad = base;
            Put(quad.Place, x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]);
            const float top = isUpsideDown ? 1 - v[row] : v[row];
            const float bottom = isUpsideDown ? 1 - v[row + 1] : v[row + 1];
            Put(quad.Uv, u[column], top, u[column + 1], bottom);
            Add(quad, texture);
        }
}

void Canvas::AddPainting(Element& element, const Affine& transform, const Quad& base)
{
    const Rect place = element.LayoutRect();
    const Vec2 size{place.Width, place.Height};
    if (!element._drawing || element._mustPaint || element._drawing->Size != size)
    {
        const auto area = element._paint ? std::nullopt : element.PaintedArea();
        Mesh mesh = element._drawing ? std::move(element._drawing->Mesh) : Mesh();
        element._drawing = std::make_unique<Drawing>(
            Paint([&element](Painter& painter) { element.Paint(painter); }, area ? &*area : nullptr));
        element._drawing->Size = size;
        element._drawing->Mesh = std::move(mesh);
        if (!element._buildMesh)
            element._mustPaint = false;
        ++_painted;
    }
    Quad quad = base;
    quad.Kind = 1;
    if (IsStraight(transform))
    {
        // On whole pixels, letters are as sharp as they were painted.
        quad.Move[0] = std::round(transform.X);
        quad.Move[1] = std::round(transform.Y);
    }
    AddTiles(*element._drawing, quad);
}

void Canvas::AddTiles(const Drawing& drawing, const Quad& base)
{
    constexpr auto page = static_cast<float>(Atlas::PageSize);
    for (const Drawing::Tile& tile : drawing.Tiles)
    {
        Quad quad = base;
        Put(quad.Place, tile.Place);
        const Rect pixels{static_cast<float>(tile.Slot.X), static_cast<float>(tile.Slot.Y),
                          static_cast<float>(tile.Slot.Width), static_cast<float>(tile.Slot.Height)};
        Put(quad.Uv, pixels.X / page, pixels.Y / page, pixels.Right() / page, pixels.Bottom() / page);
        Add(quad, _atlas->TextureOf(tile.Slot.Page));
    }
}

void Canvas::Add(const Quad& quad, unsigned texture)
{
    // A colour needs no texture, so it joins whatever step is under way.
    const bool joins = !_steps.empty() && !_steps.back().IsMesh &&
                       (texture == 0 || _steps.back().Texture == 0 || _steps.back().Texture == texture);
    if (!joins)
        _steps.push_back({.Texture = texture,
                          .Begin = _quads.size(),
                          .End = _quads.size(),
                          .FirstVertex = 0,
                          .IsMesh = false,
                          .Clip = {}});
    else if (texture != 0)
        _steps.back().Texture = texture;
    _quads.push_back(quad);
    _steps.back().End = _quads.size();
}

void Canvas::AddMesh(const Mesh& mesh, const Affine& transform, float opacity, const Clip& clip)
{
    if (mesh.Indices.empty())
        return;
    const std::size_t begin = _meshIndices.size();
    _steps.push_back({.Texture = mesh.Picture ? TextureOf(mesh.Picture) : 0,
                      .Begin = begin,
                      .End = begin + mesh.Indices.size(),
                      .FirstVertex = _meshVertices.size(),
                      .IsMesh = true,
                      .Clip = clip.Pixels});
    const bool isCamera = mesh.Picture && mesh.Picture->Kind == ImageKind::RenderTexture;
    for (MeshVertex vertex : mesh.Vertices)
    {
        vertex.Position = transform * vertex.Position;
        vertex.Tint.A = static_cast<std::uint8_t>(static_cast<float>(vertex.Tint.A) * opacity);
        if (!isCamera)
            vertex.Uv.Y = 1 - vertex.Uv.Y;
        _meshVertices.push_back(vertex);
    }
    _meshIndices.insert(_meshIndices.end(), mesh.Indices.begin(), mesh.Indices.end());
}

const Drawing& Canvas::DrawingOf(const std::shared_ptr<const Image>& image, Vec2 size)
{
    const Vec2 pixels = size * _scale;
    DrawnImage& drawn = _drawnImages[{image.get(), RoundHalfEvenToInt(static_cast<double>(pixels.X)),
                                      RoundHalfEvenToInt(static_cast<double>(pixels.Y))}];
    if (drawn.Source.lock() != image)
    {
        const Rect area{0, 0, size.X, size.Y};
        drawn.Source = image;
        drawn.Picture = Paint([&](Painter& painter) { image->Draw(painter, size); }, &area);
        ++_painted;
    }
    drawn.UsedAt = _count;
    return drawn.Picture;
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
Drawing Canvas::Paint(const std::function<void(Painter&)>& paint, const Rect* area) const
{
    const auto d = [](float value) { return static_cast<double>(value); };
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
    for (int y = top; y < bottom; y += TileSize)
        for (int x = left; x < right; x += TileSize)
        {
            const int width = std::min(right - x, TileSize);
            const int height = std::min(bottom - y, TileSize);
            const Surface tile(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
            PaintOn(tile.get(),
                    [&](cairo_t* target)
                    {
                        cairo_translate(target, -x, -y);
                        cairo_scale(target, d(_scale), d(_scale));
                        if (!record)
                            return direct(target);
                        cairo_set_source_surface(target, record.get(), 0, 0);
                        cairo_paint(target);
                    });
            cairo_surface_flush(tile.get());
            std::uint8_t* data = cairo_image_surface_get_data(tile.get());
            ToRgba(data, width * height);
            const Rect place{static_cast<float>(x) / _scale, static_cast<float>(y) / _scale,
                             static_cast<float>(width) / _scale, static_cast<float>(height) / _scale};
            drawing.Tiles.push_back({place, _atlas->Take(width, height)});
            _atlas->Fill(drawing.Tiles.back().Slot, data);
        }
    return drawing;
}
}
