/*
 * Walks the element tree, turns what can be seen into triangles and steps, and has them drawn.
 * Draw either rebuilds everything or repeats the kept steps. In a rebuild, Visit hands the
 * transform and the clip down from parent to child: it deals with opacity, VisitVisible with the
 * element's own parts, VisitInside with children that are cut off at its border. The lists are
 * cleared before the walk and uploaded after it, and only then is dropped what the new picture did
 * not use.
 */
#include "Engine/Ui/Canvas.h"

#include <algorithm>
#include <cmath>

namespace Tornik::Ui
{
namespace
{
// A threshold for cleaning up, not a cap: what the present picture uses stays, however much it is.
// `_shapes` is held to the same number.
constexpr std::size_t MostImages = 500; // in the atlas, before those that went out of use are dropped
// 0.002 * 255 = 0.51, so what is fainter adds about half a level of an 8-bit colour at most.
constexpr float LeastOpacity = 0.002f;
constexpr int StillFor = 30;              // frames, before all that is shown becomes one picture
constexpr std::size_t LeastToKeep = 1500; // corners; fewer are drawn as fast as a picture of the whole window
}

void Canvas::Draw(Element& root, Vec2 pixels, float scale, bool isNew)
{
    // A device that was lost took everything with it.
    const bool isLost = _generation != Gpu::Generation();
    if (isLost)
        Prepare();
    // The kept steps name textures of the lost context, so they may not be repeated even if
    // nothing in the tree changed.
    isNew = isNew || isLost;
    _painted = 0;
    if (isNew)
    {
        _pixels = pixels;
        _broughtBack = 0;
        if (isLost || _scale != scale)
            PaintAnew(scale);
        // Has to rise before the walk: the cleaning below compares UsedAt with it to tell what
        // this picture used.
        ++_count;
        _vertices.clear();
        _indices.clear();
        _steps.clear();
        _layers.clear();
        _showsCameras = false;
        Visit(root, {scale, 0, 0, scale, 0, 0}, {{0, 0, pixels.X, pixels.Y}, nullptr});
        Upload();
        std::erase_if(_paintedImages,
                      [this](const auto& image) {
                          // The key is the image's address, which another image may get once this
                          // one is gone, so expired entries go at once. The size is read anew for
                          // each entry: of 520 live images with 60 out of use, 20 go and 500 stay.
                          return image.second.Source.expired() ||
                                 (_paintedImages.size() > MostImages && image.second.UsedAt != _count);
                      });
        if (_shapes.size() > MostImages)
            std::erase_if(_shapes, [this](const auto& shape) { return shape.second.UsedAt != _count; });
        ForgetPages();
        _letters->Forget();
        _repeated = 0;
    }
    else if (++_repeated == StillFor && _vertices.size() >= LeastToKeep && !_showsCameras)
    {
        // A group that starts at the first step and vertex and covers the window at full opacity,
        // so it takes in everything. The steps change by this, hence the second Upload and `isNew`
        // for Repeat. The count passes StillFor once after a rebuild, so this is tried in the 30th
        // repeated frame and not again.
        AddLayer({0, 0, {{0, 0, pixels.X, pixels.Y}}, true}, 1, 0);
        Upload();
        isNew = true;
    }
    Repeat(isNew);
}

// What was painted at another scale is of no use, and would only leave gaps between all that is new.
void Canvas::PaintAnew(float scale)
{
    _scale = scale;
    ++_edition;
    _paintedImages.clear();
    _shapes.clear();
    // The letters were made with the old atlas, so they go before it is replaced and come back
    // with the new one and the new scale.
    _letters.reset();
    for (auto* atlas : {&_atlas, &_restless})
        *atlas = std::make_shared<Atlas>(std::move(**atlas));
    _letters = std::make_unique<Letters>(_atlas, scale);
}

int Canvas::Steps() const
{
    std::size_t steps = _steps.size();
    for (const Layer& layer : _layers)
        steps += layer.Steps.size();
    return static_cast<int>(steps);
}

void Canvas::Visit(Element& element, const Affine& above, const Clip& clip)
{
    const Style& style = element.Resolved();
    // An element without a layout has a width that is not a number. The negated comparison also
    // drops an opacity that is not a number, which `<` would let through.
    if (style.Display == Display::None || std::isnan(element.LayoutRect().Width) || !(style.Opacity >= LeastOpacity))
        return;
    if (style.Opacity >= 1)
        return VisitVisible(element, above, clip);
    // Children are visited before the group ends, so the whole subtree fades as one. A child at
    // 0.5 within a parent at 0.5 opens a group inside the group.
    BeginGroup();
    VisitVisible(element, above, clip);
    EndGroup(style.Opacity);
}

void Canvas::VisitVisible(Element& element, const Affine& above, const Clip& clip)
{
    const Style& style = element.Resolved();
    const Rect place = element.LayoutRect();
    Pose pose{above * element.LocalTransform(), clip, {place.Width, place.Height}};
    const Affine& t = pose.Transform;
    // Flattened to a line or a point, it covers no area, and neither can its children, whose
    // transforms are multiplied by this one.
    if (t.Determinant() == 0)
        return;
    pose.IsStill = t.B == 0 && t.C == 0 && std::abs(t.A - _scale) < 1e-4f && std::abs(t.D - _scale) < 1e-4f;
    const Rect box{0, 0, place.Width, place.Height};
    // Compares bounding boxes, so a turned element near the edge may pass though none of it is
    // seen; it is never the other way round.
    const auto isSeen = [&](const Rect& area)
    {
        const Rect shown = Common(BoundsOf(OutlineOf(area, t)), clip.Pixels);
        return shown.Width > 0 && shown.Height > 0;
    };
    const bool isInView = isSeen(box);
    if (style.Visibility == Visibility::Visible)
    {
        if (isInView)
        {
            // The order is that of painting: the border comes last and lies on top. Each part is
            // noted by the first vertex it added.
            for (const auto add : {&Canvas::AddFilling, &Canvas::AddImage, &Canvas::AddBorder})
            {
                const std::size_t first = _vertices.size();
                (this->*add)(style, pose);
                NotePart(first);
            }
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
        // With clipping, nothing of the children can show outside the box, so the whole subtree is
        // skipped. Without it they are visited even if this element is hidden or out of view.
        if (isInView)
            VisitInside(element, pose);
        return;
    }
    for (const auto& child : element.Hierarchy())
        Visit(*child, t, clip);
}

void Canvas::VisitInside(Element& element, const Pose& pose)
{
    const Rect inside = Inset({0, 0, pose.Size.X, pose.Size.Y}, element.Border());
    const Radii radii = Radii::Of(element.Resolved(), pose.Size).Inside(element.Border());
    Outline outline = radii.AreZero() ? OutlineOf(inside, pose.Transform, pose.IsStill)
                                      : OutlineOf(inside, radii, StepsFor(radii, pose.Transform), pose.Transform);
    Clip clip{Common(BoundsOf(outline), pose.Within.Pixels), pose.Within.Round};
    const bool isUpright = pose.Transform.B == 0 && pose.Transform.C == 0;
    if (!radii.AreZero() || !isUpright)
    {
        outline = Widened(outline, -0.5f); // what is cut fades out over the next pixel
        if (clip.Round)
            outline = Clipped(outline, *clip.Round);
        // Points to a local variable: it holds while the children are visited below, so no Clip
        // may be kept beyond this call. The outline is already cut by that of the elements above,
        // so one pointer is enough for all of them.
        clip.Round = &outline;
    }
    if (outline.empty())
        return;
    for (const auto& child : element.Hierarchy())
        Visit(*child, pose.Transform, clip);
}
}
