#include "Engine/Ui/Canvas.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <cairo.h>

#include "Engine/Ui/Painter.h"

namespace Tornik::Ui
{
namespace
{
constexpr int TileSize = 250;           // of drawings that change often; fits into the small atlas
constexpr int LargeTileSize = 1000;     // of all others
constexpr int LargestCopy = 512;        // pixels; larger pictures are not copied into the atlas
constexpr std::size_t MostImages = 500; // in the atlas, before those that went out of use are dropped
// Pictures of the canvas: what is painted again within Soon, OftenPainted times on end, changes often; what then stays
// as it is for Quiet of them goes back to all others, a few at a time.
constexpr int OftenPainted = 4;
constexpr std::int64_t Soon = 20;
constexpr std::int64_t Quiet = 100;
constexpr int MostBroughtBack = 4;
constexpr int Overlap = 1;          // pixels around each tile that belong to its neighbours, for when it is scaled
constexpr float LargestShape = 500; // pixels; larger corners are not painted and kept
constexpr float LargePlain = 10000; // pixels
constexpr float LeastOpacity = 0.002f;

Color32 Premultiplied(Color color, float opacity)
{
    const float alpha = color.A * opacity;
    return ToColor32({color.R * alpha, color.G * alpha, color.B * alpha, alpha});
}

Rect Common(const Rect& a, const Rect& b)
{
    const float x = std::max(a.X, b.X);
    const float y = std::max(a.Y, b.Y);
    return {x, y, std::max(std::min(a.Right(), b.Right()) - x, 0.0f),
            std::max(std::min(a.Bottom(), b.Bottom()) - y, 0.0f)};
}

bool Contains(const Rect& outer, const Rect& inner)
{
    return inner.X >= outer.X && inner.Y >= outer.Y && inner.Right() <= outer.Right() &&
           inner.Bottom() <= outer.Bottom();
}

Rect BoundsOf(const Outline& outline)
{
    Vec2 least = outline.front().Place;
    Vec2 most = least;
    for (const OutlinePoint& point : outline)
    {
        least = {std::min(least.X, point.Place.X), std::min(least.Y, point.Place.Y)};
        most = {std::max(most.X, point.Place.X), std::max(most.Y, point.Place.Y)};
    }
    return {least.X, least.Y, most.X - least.X, most.Y - least.Y};
}

Vec2 Rounded(Vec2 v)
{
    return {std::round(v.X), std::round(v.Y)};
}

bool IsMirrored(const Affine& t)
{
    return t.A * t.D - t.B * t.C < 0;
}

// The outline of a box in pixels: `steps` + 1 points for each corner.
Outline OutlineOf(const Rect& box, const Radii& radii, int steps, const Affine& transform, bool onPixels)
{
    constexpr Vec2 inward[4] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    const Vec2 corners[4] = {{box.X, box.Y}, {box.Right(), box.Y}, {box.Right(), box.Bottom()}, {box.X, box.Bottom()}};
    Outline outline;
    outline.reserve(static_cast<std::size_t>(4 * (steps + 1)));
    for (int corner = 0; corner < 4; ++corner)
    {
        const float radius = radii.Corners[corner];
        const Vec2 centre = corners[corner] + inward[corner] * radius;
        for (int step = 0; step <= steps; ++step)
        {
            const float angle = (180 + 90 * (static_cast<float>(corner) +
                                             (steps > 0 ? static_cast<float>(step) / static_cast<float>(steps) : 0))) *
                                Radians;
            const Vec2 place = steps > 0 ? centre + Vec2{std::cos(angle), std::sin(angle)} * radius : corners[corner];
            const Vec2 pixel = transform * place;
            outline.push_back({onPixels && steps == 0 ? Rounded(pixel) : pixel});
        }
    }
    if (IsMirrored(transform))
        std::reverse(outline.begin(), outline.end());
    return outline;
}

// The outline of a rectangle with the part of a texture that it shows.
Outline WithUv(Outline outline, const Rect& uv, const Affine& transform)
{
    const Vec2 uvs[4] = {{uv.X, uv.Y}, {uv.Right(), uv.Y}, {uv.Right(), uv.Bottom()}, {uv.X, uv.Bottom()}};
    for (std::size_t i = 0; i < 4; ++i)
        outline[i].Uv = uvs[IsMirrored(transform) ? 3 - i : i];
    return outline;
}

// Enough that the eye sees no corners.
int StepsFor(const Radii& radii, float scale)
{
    if (radii.AreZero())
        return 0;
    const float largest = *std::max_element(std::begin(radii.Corners), std::end(radii.Corners)) * scale;
    return std::clamp(CeilToInt(std::sqrt(largest) * 1.3f), 2, 16);
}

float ScaleOf(const Affine& t)
{
    return std::sqrt(std::abs(t.A * t.D - t.B * t.C));
}
}

void Canvas::Draw(Element& root, Vec2 pixels, float scale, bool isNew)
{
    // A device that was lost took everything with it.
    if (_generation != Gpu::Generation())
    {
        Prepare();
        isNew = true;
    }
    _painted = 0;
    if (isNew)
    {
        _pixels = pixels;
        _scale = scale;
        _broughtBack = 0;
        ++_count;
        _vertices.clear();
        _indices.clear();
        _steps.clear();
        Visit(root, {scale, 0, 0, scale, 0, 0}, 1, {{0, 0, pixels.X, pixels.Y}, nullptr});
        Upload();
        std::erase_if(_paintedImages,
                      [this](const auto& image) {
                          return image.second.Source.expired() ||
                                 (_paintedImages.size() > MostImages && image.second.UsedAt != _count);
                      });
        if (_shapes.size() > MostImages)
            std::erase_if(_shapes, [this](const auto& shape) { return shape.second.UsedAt != _count; });
    }
    Repeat();
}

void Canvas::Visit(Element& element, const Affine& above, float opacity, const Clip& clip)
{
    const Style& style = element.Resolved();
    const Rect place = element.LayoutRect();
    opacity *= style.Opacity;
    if (style.Display == Display::None || std::isnan(place.Width) || opacity < LeastOpacity)
        return;
    Pose pose{above * element.LocalTransform(), opacity, clip, {place.Width, place.Height}};
    const Affine& t = pose.Transform;
    pose.IsStill = t.B == 0 && t.C == 0 && std::abs(t.A - _scale) < 1e-4f && std::abs(t.D - _scale) < 1e-4f;
    const Rect box{0, 0, place.Width, place.Height};
    const auto isSeen = [&](const Rect& area)
    {
        const Rect shown = Common(BoundsOf(OutlineOf(area, {}, 0, t, false)), clip.Pixels);
        return shown.Width > 0 && shown.Height > 0;
    };
    const bool isInView = isSeen(box);
    if (style.Visibility == Visibility::Visible)
    {
        if (isInView)
        {
            AddFilling(style, pose);
            AddImage(style, pose);
            AddBorder(style, pose);
        }
        const Vec2 beyond = element.PaintsBeyond();
        if (element.IsPainted() &&
            (isInView || element._paint || isSeen(Inset(box, {-beyond.X, -beyond.Y, -beyond.X, -beyond.Y}))))
            AddPainting(element, pose);
        if (element._buildMesh)
            AddMesh(element, pose);
    }
    if (element.ClipsChildren())
    {
        if (isInView)
            VisitInside(element, pose);
        return;
    }
    for (const auto& child : element.Hierarchy())
        Visit(*child, t, opacity, clip);
}

void Canvas::VisitInside(Element& element, const Pose& pose)
{
    const Rect inside = Inset({0, 0, pose.Size.X, pose.Size.Y}, element.Border());
    const Radii radii = Radii::Of(element.Resolved(), pose.Size).Inside(element.Border());
    Outline outline = OutlineOf(inside, radii, StepsFor(radii, ScaleOf(pose.Transform)), pose.Transform, pose.IsStill);
    Clip clip{Common(BoundsOf(outline), pose.Within.Pixels), pose.Within.Round};
    if (!radii.AreZero())
    {
        outline = Widened(outline, -0.5f); // what is cut fades out over the next pixel
        if (clip.Round)
            outline = Clipped(outline, *clip.Round);
        clip.Round = &outline;
    }
    if (outline.empty())
        return;
    for (const auto& child : element.Hierarchy())
        Visit(*child, pose.Transform, pose.Opacity, clip);
}

namespace
{
Edges BorderOf(const Style& s)
{
    return {s.BorderLeftWidth, s.BorderTopWidth, s.BorderRightWidth, s.BorderBottomWidth};
}

// What is seen of a border.
struct Rim
{
    explicit Rim(const Style& s) : Colors{s.BorderTopColor, s.BorderRightColor, s.BorderBottomColor, s.BorderLeftColor}
    {
        const float widths[4] = {s.BorderTopWidth, s.BorderRightWidth, s.BorderBottomWidth, s.BorderLeftWidth};
        for (int i = 0; i < 4; ++i)
            if (widths[i] > 0 && Colors[i].A > 0)
            {
                IsOneColor = IsOneColor && (!First || *First == Colors[i]);
                First = First ? First : &Colors[i];
            }
    }
    Rim(const Rim&) = delete;

    const Color Colors[4]; // clockwise from the top
    const Color* First = nullptr;
    bool IsOneColor = true;
};
}

void Canvas::AddFilling(const Style& s, const Pose& pose)
{
    const Color32 fill = Premultiplied(s.BackgroundColor, pose.Opacity);
    if (fill.A == 0)
        return;
    const Rim rim(s);
    BoxShape shape{.Corners = Radii::Of(s, pose.Size), .Border = BorderOf(s), .Scale = _scale};
    if (shape.Corners.AreZero() && pose.IsStill && !rim.First)
        return AddRectangle({0, 0, pose.Size.X, pose.Size.Y}, fill, pose);
    shape.HalfUnderBorder = rim.First && rim.IsOneColor && rim.First->A == 1;
    AddShape(shape, fill, pose);
}

void Canvas::AddBorder(const Style& s, const Pose& pose)
{
    const Rim rim(s);
    if (!rim.First)
        return;
    BoxShape shape{.Corners = Radii::Of(s, pose.Size), .Border = BorderOf(s), .Scale = _scale, .IsBorder = true};
    if (!rim.IsOneColor)
        std::copy(std::begin(rim.Colors), std::end(rim.Colors), shape.Colors);
    AddShape(shape, Premultiplied(rim.IsOneColor ? *rim.First : Color::White(), pose.Opacity), pose);
}

void Canvas::AddRectangle(const Rect& place, Color32 color, const Pose& pose)
{
    Fill(OutlineOf(place, {}, 0, pose.Transform, pose.IsStill), color, 0, pose.Within, !pose.IsStill);
}

// A painted box is cut into nine: its corners stay as they were painted, the rest is stretched. All boxes of one style
// share one small picture, whatever their size.
void Canvas::AddShape(BoxShape shape, Color32 color, const Pose& pose)
{
    const Affine& t = pose.Transform;
    const Vec2 corner = Rounded({t.X, t.Y});
    const Vec2 size = pose.IsStill ? Rounded({t.X + pose.Size.X * t.A, t.Y + pose.Size.Y * t.D}) - corner
                                   : Rounded(pose.Size * _scale);
    if (size.X < 1 || size.Y < 1)
        return;
    const Edges ends = shape.Ends();
    shape.Size = {std::min(size.X, ends.Left + ends.Right + 2), std::min(size.Y, ends.Top + ends.Bottom + 2)};
    if (std::max(shape.Size.X, shape.Size.Y) > LargestShape)
        return AddLargeShape(shape, color, pose);
    const AtlasSlot& slot = ShapeSlot(shape);

    const Affine toWindow = pose.IsStill ? Affine{1, 0, 0, 1, corner.X, corner.Y}
                                         : t * Affine{pose.Size.X / size.X, 0, 0, pose.Size.Y / size.Y, 0, 0};
    // One empty pixel lies around the picture, so that its edges are soft where they fall between pixels.
    struct Cuts
    {
        float Places[4];
        float Texels[4];
    };
    const auto cut = [](float whole, float painted, float before, float after)
    {
        if (whole <= painted)
            return Cuts{{-1, whole + 1, whole + 1, whole + 1}, {-1, painted + 1, painted + 1, painted + 1}};
        return Cuts{{-1, before, whole - after, whole + 1}, {-1, before, painted - after, painted + 1}};
    };
    const Cuts x = cut(size.X, shape.Size.X, ends.Left, ends.Right);
    const Cuts y = cut(size.Y, shape.Size.Y, ends.Top, ends.Bottom);
    const float texel = 1 / static_cast<float>(_atlas->PageSize);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
        {
            const bool isHollow =
                shape.IsBorder && row == 1 && column == 1 && size.X > shape.Size.X && size.Y > shape.Size.Y;
            const Rect place{x.Places[column], y.Places[row], x.Places[column + 1] - x.Places[column],
                             y.Places[row + 1] - y.Places[row]};
            if (isHollow || place.Width <= 0 || place.Height <= 0)
                continue;
            const Vec2 from{static_cast<float>(slot.X + Overlap) + x.Texels[column],
                            static_cast<float>(slot.Y + Overlap) + y.Texels[row]};
            const Rect uv{from.X * texel, from.Y * texel, (x.Texels[column + 1] - x.Texels[column]) * texel,
                          (y.Texels[row + 1] - y.Texels[row]) * texel};
            const bool isPlain = !shape.IsBorder && row == 1 && column == 1 && place.Width * place.Height >= LargePlain;
            Fill(WithUv(OutlineOf(place, {}, 0, toWindow, false), uv, toWindow), color,
                 isPlain ? 0 : _atlas->TextureOf(slot.Page), pose.Within, false);
        }
}

// Corners as large as a hill are not painted and kept, but drawn along their outlines.
void Canvas::AddLargeShape(const BoxShape& shape, Color32 color, const Pose& pose)
{
    constexpr int steps = 48; // a corner
    const auto outlineAt = [&](float part)
    {
        const Edges& border = shape.Border;
        const Edges edges{border.Left * part, border.Top * part, border.Right * part, border.Bottom * part};
        return OutlineOf(Inset({0, 0, pose.Size.X, pose.Size.Y}, edges), shape.Corners.Inside(edges), steps,
                         pose.Transform, false);
    };
    if (shape.IsBorder)
        Ring(outlineAt(0), outlineAt(1), color, pose.Within);
    else
        Fill(outlineAt(shape.HalfUnderBorder ? 0.5f : 0), color, 0, pose.Within, true);
}

const AtlasSlot& Canvas::ShapeSlot(const BoxShape& shape)
{
    PaintedShape& painted = _shapes[shape.Key()];
    painted.UsedAt = _count;
    if (painted.Picture.Tiles.empty())
    {
        const Rect area{0, 0, shape.Size.X / _scale, shape.Size.Y / _scale};
        painted.Picture = Paint([&shape](Painter& painter) { shape.Paint(painter); }, &area, false);
    }
    return painted.Picture.Tiles.front().Slot;
}

// ---- Pictures

void Canvas::AddImage(const Style& s, const Pose& pose)
{
    const auto& image = s.BackgroundImage;
    if (!image)
        return;
    // It fills what the border leaves free, and reaches a pixel under it so that nothing shines through between them.
    const auto free = [this](float border) { return std::max(border - 1 / _scale, 0.0f); };
    const Edges edges{free(s.BorderLeftWidth), free(s.BorderTopWidth), free(s.BorderRightWidth),
                      free(s.BorderBottomWidth)};
    const Rect box = Inset({0, 0, pose.Size.X, pose.Size.Y}, edges);
    if (box.Width <= 0 || box.Height <= 0)
        return;
    if (image->Kind != ImageKind::Vector && s.SliceLeft + s.SliceTop + s.SliceRight + s.SliceBottom > 0)
        return AddSlices(s, box, pose);

    const Radii radii = Radii::Of(s, pose.Size).Inside(edges);
    Outline mask;
    if (!radii.AreZero())
        mask = Widened(OutlineOf(box, radii, StepsFor(radii, ScaleOf(pose.Transform)), pose.Transform, false), -0.5f);
    // The whole picture's place; what reaches beyond the box is cut away.
    Rect place = box;
    if (s.BackgroundSize != BackgroundSize::Stretch && image->Width > 0 && image->Height > 0)
    {
        const Vec2 size{static_cast<float>(image->Width), static_cast<float>(image->Height)};
        const float x = box.Width / size.X;
        const float y = box.Height / size.Y;
        const float scale = s.BackgroundSize == BackgroundSize::Contain ? std::min(x, y) : std::max(x, y);
        place = {box.X + (box.Width - size.X * scale) / 2, box.Y + (box.Height - size.Y * scale) / 2, size.X * scale,
                 size.Y * scale};
    }
    const Rect shown = Common(place, box);
    const float largest = std::max(place.Width, place.Height) * _scale;
    if (image->Kind == ImageKind::Vector || (image->Kind != ImageKind::RenderTexture && largest <= LargestCopy))
    {
        AddTiles(PaintedImageOf(image, {place.Width, place.Height}), place, shown, pose,
                 mask.empty() ? nullptr : &mask);
        return;
    }
    Rect uv{(shown.X - place.X) / place.Width, (shown.Y - place.Y) / place.Height, shown.Width / place.Width,
            shown.Height / place.Height};
    if (image->Kind == ImageKind::RenderTexture)
        uv = {uv.X, 1 - uv.Y, uv.Width, -uv.Height};
    AddPicture(shown, uv, TextureOf(image), pose, mask.empty() ? nullptr : &mask, !pose.IsStill);
}

// The corners keep their size, the edges stretch one way, the middle both.
void Canvas::AddSlices(const Style& s, const Rect& box, const Pose& pose)
{
    struct Span
    {
        float Begin, End; // units
        float UvBegin, UvEnd;
    };
    const auto cut = [&s](float size, float before, float after, int pixels)
    {
        const float fit = std::min(s.SliceScale, size / std::max(before + after, 0.001f));
        const auto whole = static_cast<float>(std::max(pixels, 1));
        const float end = whole - after;
        // What is stretched keeps half a pixel away from the corners, whose colours would be drawn out with it.
        return std::array{Span{0, before * fit, 0, before / whole},
                          Span{before * fit, size - after * fit, (before + 0.5f) / whole, (end - 0.5f) / whole},
                          Span{size - after * fit, size, end / whole, 1}};
    };
    const Image& image = *s.BackgroundImage;
    const unsigned texture = TextureOf(s.BackgroundImage);
    for (const Span& y : cut(box.Height, s.SliceTop, s.SliceBottom, image.Height))
        for (const Span& x : cut(box.Width, s.SliceLeft, s.SliceRight, image.Width))
        {
            const Rect place{box.X + x.Begin, box.Y + y.Begin, x.End - x.Begin, y.End - y.Begin};
            Rect uv{x.UvBegin, y.UvBegin, x.UvEnd - x.UvBegin, y.UvEnd - y.UvBegin};
            if (image.Kind == ImageKind::RenderTexture)
                uv = {uv.X, 1 - uv.Y, uv.Width, -uv.Height};
            if (place.Width > 0 && place.Height > 0)
                AddPicture(place, uv, texture, pose, nullptr, false);
        }
}

void Canvas::AddPicture(const Rect& place, const Rect& uv, unsigned texture, const Pose& pose, const Outline* mask,
                        bool isSoft)
{
    Outline outline = WithUv(OutlineOf(place, {}, 0, pose.Transform, pose.IsStill), uv, pose.Transform);
    if (mask)
        outline = Clipped(outline, *mask);
    Fill(outline, Premultiplied(Color::White(), pose.Opacity), texture, pose.Within, isSoft);
}

// Draws the part `shown` of a drawing that was painted for the place `whole`.
void Canvas::AddTiles(const Drawing& drawing, const Rect& whole, const Rect& shown, const Pose& pose,
                      const Outline* mask)
{
    for (const Drawing::Tile& tile : drawing.Tiles)
    {
        const Rect place{whole.X + tile.Place.X, whole.Y + tile.Place.Y, tile.Place.Width, tile.Place.Height};
        const Rect part = Common(place, shown);
        if (part.Width <= 0 || part.Height <= 0)
            continue;
        const Atlas& atlas = *tile.Slot.Owner();
        const float page = 1 / static_cast<float>(atlas.PageSize);
        const Vec2 pixels{static_cast<float>(tile.Slot.Width - 2 * Overlap) / place.Width,
                          static_cast<float>(tile.Slot.Height - 2 * Overlap) / place.Height};
        const Rect uv{(static_cast<float>(tile.Slot.X + Overlap) + (part.X - place.X) * pixels.X) * page,
                      (static_cast<float>(tile.Slot.Y + Overlap) + (part.Y - place.Y) * pixels.Y) * page,
                      part.Width * pixels.X * page, part.Height * pixels.Y * page};
        const bool isSoft = !pose.IsStill && drawing.Tiles.size() == 1; // between tiles it would show
        AddPicture(part, uv, atlas.TextureOf(tile.Slot.Page), pose, mask, isSoft);
    }
}

// ---- What elements paint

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
        const Vec2 corner = Rounded({pose.Transform.X, pose.Transform.Y});
        still.Transform.X = corner.X;
        still.Transform.Y = corner.Y;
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
    Begin(texture, {-1e6f, -1e6f, 2e6f, 2e6f}, pose.Within);
    const std::size_t first = _vertices.size();
    for (const MeshVertex& vertex : mesh.Vertices)
    {
        const auto channel = [](std::uint8_t c) { return static_cast<float>(c) / 255; };
        const Color tint{channel(vertex.Tint.R), channel(vertex.Tint.G), channel(vertex.Tint.B),
                         channel(vertex.Tint.A)};
        const Vec2 uv{vertex.Uv.X, isUpright ? 1 - vertex.Uv.Y : vertex.Uv.Y};
        Corner(pose.Transform * vertex.Position, uv, Premultiplied(tint, pose.Opacity));
    }
    for (std::size_t i = 0; i + 2 < mesh.Indices.size(); i += 3)
        Triangle(first + mesh.Indices[i], first + mesh.Indices[i + 1], first + mesh.Indices[i + 2]);
}

const Drawing& Canvas::PaintedImageOf(const std::shared_ptr<const Image>& image, Vec2 size)
{
    const auto pixels = [this](float units) { return RoundHalfEvenToInt(static_cast<double>(units * _scale)); };
    PaintedImage& painted = _paintedImages[{image.get(), pixels(size.X), pixels(size.Y)}];
    if (painted.Source.lock() != image)
    {
        const Rect area{0, 0, size.X, size.Y};
        painted.Source = image;
        painted.Picture = Paint([&](Painter& painter) { image->PaintOn(painter, size); }, &area, false);
        ++_painted;
    }
    painted.UsedAt = _count;
    return painted.Picture;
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

// ---- Triangles

// Joins the step under way where it can: that is what keeps steps few.
void Canvas::Begin(unsigned texture, const Rect& bounds, const Clip& clip)
{
    const Rect all{0, 0, _pixels.X, _pixels.Y};
    const Rect needed = Contains(clip.Pixels, bounds) ? all : clip.Pixels;
    if (!_steps.empty())
    {
        const Step& last = _steps.back();
        if (last.Texture == texture && (last.Clip == needed || (needed == all && Contains(last.Clip, bounds))))
            return;
    }
    _steps.push_back({texture, needed, _indices.size(), _indices.size()});
}

// The texture that a mere colour takes: the one in use, if it has a white spot.
unsigned Canvas::White(Vec2& uv)
{
    const unsigned last = _steps.empty() ? 0 : _steps.back().Texture;
    if (last == 0)
        return 0;
    Atlas& atlas = _restless->Has(last) ? *_restless : *_atlas;
    uv = atlas.WhiteUv();
    return atlas.Has(last) ? last : atlas.AnyPage();
}

void Canvas::Triangle(std::size_t a, std::size_t b, std::size_t c)
{
    for (const std::size_t corner : {a, b, c})
        _indices.push_back(static_cast<std::uint32_t>(corner));
    _steps.back().End = _indices.size();
}

// Texture 0: the colour alone. A soft outline fades out over one pixel, and so does every edge where something was cut
// away.
void Canvas::Fill(const Outline& wanted, Color32 color, unsigned texture, const Clip& clip, bool isSoft)
{
    const bool isCut = clip.Round && !wanted.empty() && !Holds(*clip.Round, wanted);
    const Outline cut = isCut ? Clipped(wanted, *clip.Round) : Outline();
    const Outline& outline = isCut ? cut : wanted;
    if (outline.size() < 3)
        return;

    Rect bounds = BoundsOf(outline);
    const bool hasPicture = texture != 0;
    Vec2 white;
    // A large plain area is worth a step without any texture; a small one joins the step under way.
    if (!hasPicture && bounds.Width * bounds.Height < LargePlain)
        texture = White(white);
    bounds = {bounds.X - 1, bounds.Y - 1, bounds.Width + 2, bounds.Height + 2};
    Begin(texture, bounds, clip);

    const std::size_t first = _vertices.size();
    const std::size_t count = outline.size();
    for (const OutlinePoint& point : isSoft ? Widened(outline, -0.5f) : outline)
        Corner(point.Place, hasPicture ? point.Uv : white, color);
    for (std::size_t i = 2; i < count; ++i)
        Triangle(first, first + i - 1, first + i);
    constexpr Color32 clear{0, 0, 0, 0};
    if (isSoft)
        for (const OutlinePoint& point : Widened(outline, 0.5f))
            Corner(point.Place, hasPicture ? point.Uv : white, clear);
    for (std::size_t i = 0; i < count; ++i)
    {
        const std::size_t next = (i + 1) % count;
        std::size_t outside = first + count + i;
        std::size_t nextOutside = first + count + next;
        if (!isSoft)
        {
            if (!outline[i].IsCut)
                continue;
            outside = _vertices.size();
            nextOutside = outside + 1;
            const Vec2 out = Outward(outline[i].Place, outline[next].Place);
            for (const OutlinePoint& point : {outline[i], outline[next]})
                Corner(point.Place + out, hasPicture ? point.Uv : white, clear);
        }
        Triangle(first + i, first + next, nextOutside);
        Triangle(first + i, nextOutside, outside);
    }
}

// What lies between two outlines of as many points, with soft edges on both sides.
void Canvas::Ring(const Outline& outer, const Outline& inner, Color32 color, const Clip& clip)
{
    constexpr Color32 clear{0, 0, 0, 0};
    const std::pair<Outline, Color32> lines[] = {{Widened(outer, 0.5f), clear},
                                                 {Widened(outer, -0.5f), color},
                                                 {Widened(inner, 0.5f), color},
                                                 {Widened(inner, -0.5f), clear}};
    Begin(0, BoundsOf(lines[0].first), clip);
    const std::size_t first = _vertices.size();
    const std::size_t count = outer.size();
    for (const auto& [line, its] : lines)
        for (const OutlinePoint& point : line)
            Corner(point.Place, {}, its);
    for (std::size_t line = 0; line < 3; ++line)
        for (std::size_t i = 0; i < count; ++i)
        {
            const std::size_t a = first + line * count + i;
            const std::size_t b = first + line * count + (i + 1) % count;
            Triangle(a, b, b + count);
            Triangle(a, b + count, a + count);
        }
}
}
