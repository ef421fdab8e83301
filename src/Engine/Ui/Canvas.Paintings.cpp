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
    if (!known || element._mustPaint || known->Size != size || known->Edition != _edition)
        return false;
    const bool isRestless = !known->Tiles.empty() && known->Tiles.front().Slot.Owner() == _restless;
    if (isRestless && _count - known->PaintedAt > Quiet && _broughtBack < MostBroughtBack)
        return ++_broughtBack, false;
    return true;
}

void Canvas::AddPainting(Element& element, const Pose& pose)
{
    if (!IsStillGood(element, pose.Size))
        Repaint(element, pose.Size);
    const Drawing& drawing = *element._drawing;
    // On whole pixels, letters are as sharp as they were painted.
    Pose still = pose;
    if (pose.IsStill)
    {
        still.Transform.X = std::round(pose.Transform.X);
        still.Transform.Y = std::round(pose.Transform.Y);
    }
    constexpr Rect everywhere{-1e6f, -1e6f, 2e6f, 2e6f};
    const std::size_t first = _vertices.size();
    AddTiles(drawing, {}, everywhere, still, nullptr);
    AddLetters(drawing.Outlines, element.Resolved().TextOutlineColor, drawing.LettersArea, still);
    NotePart(first);
    const std::size_t second = _vertices.size();
    AddLetters(drawing.Letters, element.Resolved().Color, drawing.LettersArea, still);
    NotePart(second);
}

void Canvas::Repaint(Element& element, Vec2 size)
{
    const std::unique_ptr<Drawing> before = std::move(element._drawing);
    const bool isHasty = before && before->Edition == _edition && _count - before->PaintedAt <= Soon;
    const int times = isHasty ? before->Times + 1 : 1;
    if (before)
        before->Tiles.clear(); // their place in the atlas can be taken again at once

    std::vector<Letter> letters;
    auto drawing = std::make_unique<Drawing>();
    if (!element._paint && element.Spell(letters))
        SetLetters(letters, element.Resolved().TextOutlineWidth, *drawing);
    else
    {
        const auto area = element._paint ? std::nullopt : element.PaintedArea();
        *drawing = Paint([&element](Painter& painter) { element.Paint(painter); }, area ? &*area : nullptr,
                         times >= OftenPainted);
    }
    drawing->Size = size;
    drawing->Edition = _edition;
    drawing->PaintedAt = _count;
    drawing->Times = times;
    if (before)
        drawing->Mesh = std::move(before->Mesh);
    element._drawing = std::move(drawing);
    element._mustPaint = element._buildMesh != nullptr;
    ++_painted;
}

void Canvas::SetLetters(const std::vector<Letter>& letters, float outline, Drawing& drawing)
{
    Vec2 least{1e6f, 1e6f};
    Vec2 most{-1e6f, -1e6f};
    const auto set = [&](const Letter& letter, float width, std::vector<Drawing::PlacedLetter>& placed)
    {
        const float x = letter.Place.X * _scale;
        const float whole = std::floor(x);
        PaintedLetterPtr painted = _letters->Find(letter, x - whole, width);
        if (painted->IsBlank())
            return;
        const Vec2 corner{whole + static_cast<float>(painted->Left),
                          std::round(letter.Place.Y * _scale) + static_cast<float>(painted->Top)};
        least = {std::min(least.X, corner.X), std::min(least.Y, corner.Y)};
        most = {std::max(most.X, corner.X + static_cast<float>(painted->Slot.Width)),
                std::max(most.Y, corner.Y + static_cast<float>(painted->Slot.Height))};
        placed.push_back({std::move(painted), corner.X, corner.Y});
    };
    drawing.Letters.reserve(letters.size());
    for (const Letter& letter : letters)
    {
        if (outline > 0)
            set(letter, outline, drawing.Outlines);
        set(letter, 0, drawing.Letters);
    }
    drawing.LettersArea = {least.X, least.Y, most.X - least.X, most.Y - least.Y};
}

void Canvas::AddLetters(const std::vector<Drawing::PlacedLetter>& letters, Color color, const Rect& area,
                        const Pose& pose)
{
    if (letters.empty() || color.A <= 0)
        return;
    const Affine& t = pose.Transform;
    const Affine toWindow =
        pose.IsStill ? Affine{1, 0, 0, 1, t.X, t.Y} : t * Affine{1 / _scale, 0, 0, 1 / _scale, 0, 0};
    const Outline around = OutlineOf(area, toWindow);
    const Rect bounds = BoundsOf(around);
    const Rect seen = Common(bounds, pose.Within.Pixels);
    if (seen.Width <= 0 || seen.Height <= 0)
        return;
    const bool isCut = pose.Within.Round && !Holds(*pose.Within.Round, around);
    const Color32 own = Premultiplied(color);
    const Color32 white = Premultiplied(Color::White().WithAlpha(color.A));
    const float texel = 1 / static_cast<float>(_atlas->PageSize);
    const Vec2 across{toWindow.A, toWindow.B};
    const Vec2 down{toWindow.C, toWindow.D};
    int page = -1;
    for (const auto& [painted, x, y] : letters)
    {
        const AtlasSlot& slot = painted->Slot;
        const auto width = static_cast<float>(slot.Width);
        const auto height = static_cast<float>(slot.Height);
        const Rect uv{static_cast<float>(slot.X) * texel, static_cast<float>(slot.Y) * texel, width * texel,
                      height * texel};
        const Color32 tint = painted->HasOwnColors ? white : own;
        if (isCut)
        {
            Fill(WithUv(OutlineOf({x, y, width, height}, toWindow), uv, toWindow), tint, _atlas->TextureOf(slot.Page),
                 pose.Within, false);
            continue;
        }
        if (page != slot.Page)
            Begin(_atlas->TextureOf(page = slot.Page), bounds, pose.Within);
        const std::size_t first = _vertices.size();
        const Vec2 corner = toWindow * Vec2{x, y};
        Corner(corner, {uv.X, uv.Y}, tint);
        Corner(corner + across * width, {uv.Right(), uv.Y}, tint);
        Corner(corner + across * width + down * height, {uv.Right(), uv.Bottom()}, tint);
        Corner(corner + down * height, {uv.X, uv.Bottom()}, tint);
        Triangle(first, first + 1, first + 2);
        Triangle(first, first + 2, first + 3);
    }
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
    const Rect shown = Common(BoundsOf(OutlineOf(BoundsOf(mesh.Vertices), pose.Transform)), pose.Within.Pixels);
    if (shown.Width <= 0 || shown.Height <= 0)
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
    const std::size_t first = _vertices.size();
    Begin(texture, {-1e6f, -1e6f, 2e6f, 2e6f}, pose.Within);
    AddTriangles(corners, mesh.Indices, pose.Within.Round);
    NotePart(first);
    if (mesh.Indices.size() > 6 && !mesh.IsFlat)
        NotePart(first); // more than a rectangle may well lie over itself
}

// Of any shape; `round` cuts them where there is one.
void Canvas::AddTriangles(const std::vector<MeshVertex>& corners, const std::vector<std::uint16_t>& indices,
                          const Outline* round)
{
    std::vector<bool> isOutside(corners.size());
    if (round && !Holds(*round, OutlineOf(BoundsOf(corners), {})))
        for (std::size_t i = 0; i < corners.size(); ++i)
            isOutside[i] = !Holds(*round, {{corners[i].Position}});
    const std::size_t first = _vertices.size();
    _vertices.insert(_vertices.end(), corners.begin(), corners.end());
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
    {
        const std::uint16_t* const index = &indices[i];
        if (isOutside[index[0]] || isOutside[index[1]] || isOutside[index[2]])
            AddCutTriangle({corners[index[0]], corners[index[1]], corners[index[2]]}, *round);
        else
            Triangle(first + index[0], first + index[1], first + index[2]);
    }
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
