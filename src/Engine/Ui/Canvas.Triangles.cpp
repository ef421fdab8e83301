// Triangles, and in how few steps they are drawn.
#include "Engine/Ui/Canvas.h"

namespace Tornik::Ui
{
// Joins the step under way where it can: that is what keeps steps few.
void Canvas::Begin(unsigned texture, const Rect& bounds, const Clip& clip)
{
    const Rect all{0, 0, _pixels.X, _pixels.Y};
    const Rect needed = Holds(clip.Pixels, bounds) ? all : clip.Pixels;
    const std::size_t own = _groups.empty() ? 0 : _groups.back().FirstStep; // groups stand apart
    if (_steps.size() > own)
    {
        const Step& last = _steps.back();
        const bool isNext = last.End == _indices.size(); // what a group on a page of its own draws may lie between
        if (isNext && last.Texture == texture && (last.Clip == needed || (needed == all && Holds(last.Clip, bounds))))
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
    const std::size_t count = outer.size();
    std::vector<MeshVertex> corners;
    std::vector<std::uint16_t> indices;
    for (const auto& [line, its] : lines)
        for (const OutlinePoint& point : line)
            corners.push_back({point.Place, its, {}});
    for (std::size_t line = 0; line < 3; ++line)
        for (std::size_t i = 0; i < count; ++i)
        {
            const std::size_t a = line * count + i;
            const std::size_t b = line * count + (i + 1) % count;
            for (const std::size_t corner : {a, b, b + count, a, b + count, a + count})
                indices.push_back(static_cast<std::uint16_t>(corner));
        }
    AddTriangles(corners, indices, clip.Round);
}
}
