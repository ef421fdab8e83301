#include "Kit/ScreenCorner.h"

#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Engine/Ui/Panel.h"
#include "Kit/SafeAreaPadding.h"

namespace Tornik::UI::ScreenCorner
{
namespace
{
// Without transforms: where the fitting itself moves an element mustn't change the next fit.
Rect LayoutPlace(const Ui::Element& element)
{
    Rect place = element.LayoutRect();
    for (const Ui::Element* above = element.Parent(); above && above->Parent(); above = above->Parent())
    {
        place.X += above->LayoutRect().X;
        place.Y += above->LayoutRect().Y;
    }
    return place;
}

Rect ScreenOf(const Ui::Panel& panel)
{
    return {0, 0, panel.Size().X, panel.Size().Y};
}

void Fit(Ui::Element& control)
{
    const Ui::Panel* const panel = control.Panel();
    if (!panel)
        return;
    const Rect box = LayoutPlace(control);
    if (!(box.Width > 0 && box.Height > 0))
        return;
    const Vec2 push = Push(box, ScreenOf(*panel), Radius(SafeAreaPadding::Insets(panel)), Rounds(control, box), Gap);
    if (Dot(push, push) >= 0.25f)
        control.Set(&Ui::Style::Translate, Ui::Offset{RoundHalfEven(push.X), RoundHalfEven(push.Y)});
    else if (control.IsSet(&Ui::Style::Translate))
        control.Unset(&Ui::Style::Translate);
}
}

float Radius(const Ui::Edges& insets)
{
    return std::max({insets.Left, insets.Top, insets.Right, insets.Bottom});
}

Corners Rounds(const Ui::Element& element, const Rect& box)
{
    const Ui::Style& style = element.Resolved();
    const float most = std::max(std::min(box.Width, box.Height) / 2, 0.0f);
    const auto round = [&](float radius, float across, float down)
    {
        const float scale = style.SliceScale > 0 ? style.SliceScale : 1;
        const float slice = style.BackgroundImage ? scale * std::min(across, down) : 0;
        return std::clamp(std::max(radius, slice), 0.0f, most) * RoundShare;
    };
    const auto [topLeft, topRight, bottomRight, bottomLeft] = element.CornerRadii();
    return {round(topLeft, style.SliceLeft, style.SliceTop), round(topRight, style.SliceRight, style.SliceTop),
            round(bottomLeft, style.SliceLeft, style.SliceBottom),
            round(bottomRight, style.SliceRight, style.SliceBottom)};
}

Overrun Overflow(const Rect& box, const Rect& screen, float radius, const Corners& rounds)
{
    Overrun worst;
    if (radius <= 1)
        return worst;
    for (std::size_t i = 0; i < rounds.size(); ++i)
    {
        const Vec2 out{i % 2 == 0 ? -1.0f : 1.0f, i < 2 ? -1.0f : 1.0f}; // from the middle to this corner
        const auto corner = [&](const Rect& rect, float inset) {
            return Vec2{out.X < 0 ? rect.X + inset : rect.Right() - inset,
                        out.Y < 0 ? rect.Y + inset : rect.Bottom() - inset};
        };
        const Vec2 centre = corner(screen, radius);
        const Vec2 beyond = corner(box, rounds[i]) - centre;
        if (beyond.X * out.X <= 0 || beyond.Y * out.Y <= 0)
            continue;
        const float distance = Length(beyond);
        if (distance - radius > worst.Depth)
            worst = {distance - radius, beyond * (-1 / distance)};
    }
    return worst;
}

Vec2 Push(const Rect& box, const Rect& screen, float radius, const Corners& rounds, float gap)
{
    const auto [depth, inward] = Overflow(box, screen, radius, rounds);
    return depth > -gap ? inward * (depth + gap) : Vec2{};
}

float LeftRoom(const Rect& box, const Rect& screen, float radius, float round, float gap)
{
    if (radius <= 1)
        return 0;
    const float over = box.Right() - round - (screen.Right() - radius);
    const float up = screen.Y + radius - (box.Y + round);
    if (over <= 0 || up <= 0)
        return 0;
    const float reach = radius - gap;
    return up < reach ? std::max(over - std::sqrt(reach * reach - up * up), 0.0f) : over;
}

float CardRoom(const Ui::Element* element, float cardRight)
{
    const Ui::Element* const card = element ? element->Parent() : nullptr;
    if (!card || !element->Panel())
        return 0;
    const Rect place = element->LayoutRect();
    const float cardWidth = card->LayoutRect().Width;
    if (!(place.Width > 0 && place.Height > 0 && cardWidth > 0))
        return 0;
    const Rect screen = ScreenOf(*element->Panel());
    const Rect box{screen.Right() - cardRight - (cardWidth - place.Right()) - place.Width, LayoutPlace(*element).Y,
                   place.Width, place.Height};
    return LeftRoom(box, screen, Radius(SafeAreaPadding::Insets(element->Panel())), Rounds(*element, box)[1], Gap);
}

void KeepAll(Ui::Element* root)
{
    if (!root)
        return;
    for (const char* const name : {"kclose", SafeClass})
        for (Ui::Element* const control : root->All(name))
            Keep(control, root);
}

void Keep(Ui::Element* control, const Ui::Element* root)
{
    if (!control || control->HasClass(KeptClass))
        return;
    control->AddClass(KeptClass);
    for (Ui::Element* moved = control; moved; moved = moved == root ? nullptr : moved->Parent())
        moved->On(Ui::EventKind::GeometryChanged,
                  [kept = Ref<Ui::Element>(control)](Ui::UiEvent&)
                  {
                      if (kept)
                          Fit(*kept);
                  });
}
}
