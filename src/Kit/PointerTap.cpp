#include "Kit/PointerTap.h"

#include <array>

#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Panel.h"

namespace Tornik::UI::PointerTap
{
std::optional<Vec2> HitPoint(const Ui::Element* target)
{
    // Parts of its width and height.
    constexpr std::array<Vec2, 5> Probes = {{{0.5f, 0.5f}, {0.28f, 0.5f}, {0.72f, 0.5f}, {0.5f, 0.28f}, {0.5f, 0.72f}}};
    if (!target || !target->Panel())
        return {};
    const Rect place = target->WorldRect();
    if (!(place.Width >= 1 && place.Height >= 1)) // what isn't displayed has no size
        return {};
    for (const Vec2 probe : Probes)
    {
        const Vec2 point{place.X + place.Width * probe.X, place.Y + place.Height * probe.Y};
        if (const Ui::Element* met = target->Panel()->Pick(point); met && target->Contains(met))
            return point;
    }
    return {};
}

bool Tap(const Ui::Element& target)
{
    constexpr std::int64_t HeldMs = 90;
    const auto point = HitPoint(&target);
    if (!point)
        return false;
    Ui::Panel& panel = *target.Panel();
    panel.PointerDown(Pointer, *point);
    panel.Root().After(HeldMs, [&panel, at = *point] { panel.PointerUp(Pointer, at); });
    return true;
}

bool IsText(const Ui::Element* element)
{
    return element && (dynamic_cast<const Ui::TextField*>(element) || element->Above<Ui::TextField>());
}
}
