// What fades as one picture. Where nothing of it lies over anything else, paler colours do; all else is drawn on a page
// of its own first.
#include <algorithm>
#include <cmath>

#include <epoxy/gl.h>

#include "Engine/Ui/Canvas.h"

namespace Tornik::Ui
{
namespace
{
constexpr std::size_t MostParts = 24; // more of them are not compared
constexpr int PagesKeptFor = 300;     // pictures of the canvas
}

void Canvas::BeginGroup()
{
    _groups.push_back({_steps.size(), _vertices.size(), {}, false});
}

// What was drawn since `firstVertex` is one part of the group: it doesn't lie over itself.
void Canvas::NotePart(std::size_t firstVertex)
{
    if (_groups.empty() || firstVertex == _vertices.size())
        return;
    _groups.back().Add(BoundsOf(std::span(_vertices).subspan(firstVertex)));
}

void Canvas::Group::Add(const Rect& part)
{
    // Soft edges may meet.
    const auto isOver = [&](const Rect& other)
    {
        const Rect both = Common(part, other);
        return both.Width > 2 && both.Height > 2;
    };
    LiesOverItself = LiesOverItself || Parts.size() == MostParts || std::any_of(Parts.begin(), Parts.end(), isOver);
    if (!LiesOverItself || Parts.empty())
        Parts.push_back(part);
    else
        Parts.front() = Around(Parts.front(), part);
}

void Canvas::EndGroup(float opacity)
{
    const Group group = std::move(_groups.back());
    _groups.pop_back();
    if (_steps.size() == group.FirstStep)
        return;
    if (group.LiesOverItself)
        return AddLayer(group, opacity, _groups.size() + 1);

    const auto paler = [opacity](std::uint8_t channel)
    { return static_cast<std::uint8_t>(static_cast<float>(channel) * opacity + 0.5f); };
    for (std::size_t i = group.FirstVertex; i < _vertices.size(); ++i)
    {
        Color32& c = _vertices[i].Tint;
        c = {paler(c.R), paler(c.G), paler(c.B), paler(c.A)};
    }
    if (!_groups.empty())
        for (const Rect& part : group.Parts)
            _groups.back().Add(part);
    // It needn't stand apart from what comes before it.
    if (group.FirstStep > 0 && (_groups.empty() || _groups.back().FirstStep < group.FirstStep))
    {
        Step& before = _steps[group.FirstStep - 1];
        const Step& first = _steps[group.FirstStep];
        if (before.End == first.Begin && before.Texture == first.Texture && before.Clip == first.Clip)
        {
            before.End = first.End;
            _steps.erase(_steps.begin() + static_cast<std::ptrdiff_t>(group.FirstStep));
        }
    }
}

void Canvas::AddLayer(const Group& group, float opacity, std::size_t depth)
{
    Rect all = group.Parts.front();
    for (const Rect& part : group.Parts)
        all = Around(all, part);
    const Vec2 corner{std::floor(all.X), std::floor(all.Y)};
    const Rect area =
        Common({corner.X, corner.Y, std::ceil(all.Right()) - corner.X, std::ceil(all.Bottom()) - corner.Y},
               {0, 0, _pixels.X, _pixels.Y});

    Layer layer;
    layer.Area = area;
    const auto first = _steps.begin() + static_cast<std::ptrdiff_t>(group.FirstStep);
    layer.Steps.assign(first, _steps.end());
    _steps.erase(first, _steps.end());
    if (area.Width <= 0 || area.Height <= 0)
        return;
    layer.Page = TakePage(area, depth, layer.Corner);
    const RenderTexture& page = *layer.Page;
    _layers.push_back(std::move(layer));

    const Vec2 texel{1 / static_cast<float>(page.Width()), 1 / static_cast<float>(page.Height())};
    const Vec2 from = _layers.back().Corner;
    const Rect uv{from.X * texel.X, (from.Y + area.Height) * texel.Y, area.Width * texel.X, -area.Height * texel.Y};
    const std::size_t vertex = _vertices.size();
    Fill(WithUv(OutlineOf(area, {}), uv, {}), Premultiplied(Color::White().WithAlpha(opacity)), page.Id(),
         {{0, 0, _pixels.X, _pixels.Y}, nullptr}, false);
    NotePart(vertex);
}

// A free place on a page. Groups inside others have pages of their own, since none can be read and drawn on at once.
std::shared_ptr<RenderTexture> Canvas::TakePage(const Rect& area, std::size_t depth, Vec2& corner)
{
    for (Page& page : _pages)
    {
        if (page.Depth != depth)
            continue;
        if (page.UsedAt != _count)
            page.Row = page.Next = {};
        page.UsedAt = _count;
        const Vec2 size{static_cast<float>(page.Texture->Width()), static_cast<float>(page.Texture->Height())};
        if (page.Next.X + area.Width > size.X) // a new row, under the highest of this one
            page.Next = {0, page.Next.Y + page.Row.Y}, page.Row = {};
        if (page.Next.X + area.Width > size.X || page.Next.Y + area.Height > size.Y)
            continue;
        corner = page.Next;
        page.Next.X += area.Width;
        page.Row.Y = std::max(page.Row.Y, area.Height);
        return page.Texture;
    }
    auto texture = std::make_shared<RenderTexture>("Layer", static_cast<int>(_pixels.X), static_cast<int>(_pixels.Y));
    _pages.push_back({texture, depth, _count, {area.Width, 0}, {0, area.Height}});
    corner = {};
    return texture;
}

void Canvas::DrawLayers() const
{
    int window = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &window);
    for (const Layer& layer : _layers)
    {
        // From the top of the window to the bottom of the page.
        const float bottom = _pixels.Y - layer.Area.Bottom();
        const Vec2 moved{layer.Corner.X - layer.Area.X, layer.Corner.Y - bottom};
        glBindFramebuffer(GL_FRAMEBUFFER, layer.Page->Framebuffer());
        glScissor(static_cast<int>(layer.Corner.X), static_cast<int>(layer.Corner.Y),
                  static_cast<int>(layer.Area.Width), static_cast<int>(layer.Area.Height));
        constexpr float clear[4] = {0, 0, 0, 0};
        glClearBufferfv(GL_COLOR, 0, clear);
        DrawSteps(layer.Steps, layer.Area, moved);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(window));
}

void Canvas::ForgetPages()
{
    std::erase_if(_pages, [this](const Page& page) { return _count - page.UsedAt > PagesKeptFor; });
}
}
