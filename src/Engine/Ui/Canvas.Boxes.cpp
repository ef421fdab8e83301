// Boxes: filling, border and the picture behind what they hold.
#include <algorithm>
#include <array>
#include <cmath>

#include "Engine/Ui/Canvas.h"
#include "Engine/Ui/Painter.h"

namespace Tornik::Ui
{
namespace
{
constexpr int LargestCopy = 512;    // pixels; larger pictures are not copied into the atlas
constexpr float LargestShape = 500; // pixels; larger corners are not painted and kept

Vec2 Rounded(Vec2 v)
{
    return {std::round(v.X), std::round(v.Y)};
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
    const Color32 fill = Premultiplied(s.BackgroundColor);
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
    AddShape(shape, Premultiplied(rim.IsOneColor ? *rim.First : Color::White()), pose);
}

void Canvas::AddRectangle(const Rect& place, Color32 color, const Pose& pose)
{
    Fill(OutlineOf(place, pose.Transform, pose.IsStill), color, 0, pose.Within, !pose.IsStill);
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
    struct Cut
    {
        float Place, EndPlace;
        float Texel, EndTexel;
    };
    const auto cut = [](float whole, float painted, float before, float after) -> std::array<Cut, 3>
    {
        if (whole <= painted)
            return {{{-1, whole + 1, -1, painted + 1}}};
        // What is stretched begins in the middle of a pixel: nothing of its neighbour may be drawn out with it.
        return {{{-1, before, -1, before},
                 {before, whole - after, before + 0.5f, painted - after - 0.5f},
                 {whole - after, whole + 1, painted - after, painted + 1}}};
    };
    const auto columns = cut(size.X, shape.Size.X, ends.Left, ends.Right);
    const auto rows = cut(size.Y, shape.Size.Y, ends.Top, ends.Bottom);
    const float texel = 1 / static_cast<float>(_atlas->PageSize);
    for (const Cut& y : rows)
        for (const Cut& x : columns)
        {
            const bool isMiddle = &y == &rows[1] && &x == &columns[1];
            const Rect place{x.Place, y.Place, x.EndPlace - x.Place, y.EndPlace - y.Place};
            if ((shape.IsBorder && isMiddle) || place.Width <= 0 || place.Height <= 0)
                continue;
            const Rect uv{(static_cast<float>(slot.X + Overlap) + x.Texel) * texel,
                          (static_cast<float>(slot.Y + Overlap) + y.Texel) * texel, (x.EndTexel - x.Texel) * texel,
                          (y.EndTexel - y.Texel) * texel};
            const bool isPlain = isMiddle && place.Width * place.Height >= LargePlain;
            Fill(WithUv(OutlineOf(place, toWindow), uv, toWindow), color, isPlain ? 0 : _atlas->TextureOf(slot.Page),
                 pose.Within, false);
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
                         pose.Transform);
    };
    if (!shape.IsBorder)
        return Fill(outlineAt(shape.HalfUnderBorder ? 0.5f : 0), color, 0, pose.Within, true);
    if (shape.IsOneColor())
        return Ring(outlineAt(0), outlineAt(1), color, pose.Within);
    // Two sides part where their widths do, from the corner inwards until the opposite ones meet.
    const Edges& b = shape.Border;
    const float deep = std::min(pose.Size.X / (b.Left + b.Right), pose.Size.Y / (b.Top + b.Bottom));
    const Rect box{0, 0, pose.Size.X, pose.Size.Y};
    const Outline outer = OutlineOf(box, pose.Transform);
    const Outline inner =
        OutlineOf(Inset(box, {b.Left * deep, b.Top * deep, b.Right * deep, b.Bottom * deep}), pose.Transform);
    const bool isMirrored = pose.Transform.Determinant() < 0; // the outlines begin with the lower side
    for (std::size_t i = 0; i < 4; ++i)
    {
        const std::size_t next = (i + 1) % 4;
        Outline part{outer[i], outer[next], inner[next], inner[i]};
        if (pose.Within.Round)
            part = Clipped(part, *pose.Within.Round);
        if (!part.empty())
            Ring(outlineAt(0), outlineAt(1), Premultiplied(shape.Colors[isMirrored ? (6 - i) % 4 : i]),
                 {pose.Within.Pixels, &part});
    }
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
        mask = Widened(OutlineOf(box, radii, StepsFor(radii, pose.Transform), pose.Transform), -0.5f);
    // The whole picture's place; what reaches beyond the box is cut away.
    Rect place = box;
    const float aspect = s.BackgroundSize == BackgroundSize::Stretch ? 0 : image->Aspect();
    if (aspect > 0)
    {
        const float wide = box.Width / aspect, high = box.Height; // the picture's height if it is as wide, or as high
        const float height = s.BackgroundSize == BackgroundSize::Contain ? std::min(wide, high) : std::max(wide, high);
        const Vec2 size{height * aspect, height};
        place = {box.X + (box.Width - size.X) / 2, box.Y + (box.Height - size.Y) / 2, size.X, size.Y};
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
    for (const Span& y : cut(box.Height, s.SliceTop, s.SliceBottom, image.Height()))
        for (const Span& x : cut(box.Width, s.SliceLeft, s.SliceRight, image.Width()))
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
    Outline outline = WithUv(OutlineOf(place, pose.Transform, pose.IsStill), uv, pose.Transform);
    if (mask)
        outline = Clipped(outline, *mask);
    Fill(outline, Premultiplied(Color::White()), texture, pose.Within, isSoft);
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
}
