/*
 * Projects a runner's middle and the point a metre above it into the panel, and takes their
 * distance as the scale for placing a ring there.
 */
#include "Race/Hud/RunnerRing.h"

#include <algorithm>

#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Runner/RunnerView.h"

namespace Tornik::Race
{
std::optional<Rect> PlaceRing(Ui::Element& ring, const Runner::RunnerView* view, float metres, float share)
{
    constexpr float Size = 200;     // panel units, as in the style sheet
    constexpr float Middle = 0.55f; // metres over the feet
    constexpr float LeastSize = 96;
    const Camera* const camera = view ? Camera::Main() : nullptr;
    const Ui::Panel& panel = Ui::Panel::Current();
    std::optional<Vec2> centre;
    std::optional<Vec2> above;
    if (camera)
    {
        const Vec3 body = view->Owner().Position() + Vec3{0, Middle, 0};
        centre = panel.FromWorld(*camera, body);
        above = panel.FromWorld(*camera, body + Vec3{0, 1, 0});
    }
    ring.SetClass("hidden", !centre || !above);
    if (!centre || !above)
        return {};
    // Panel Y grows downward, so the difference is panel units per metre: 50 at 3 metres give 150,
    // while 20 give 60 and are raised to 96. The share comes after that floor, so at 0.5 the
    // smallest ring is 48.
    const float size = std::max((centre->Y - above->Y) * metres, LeastSize) * share;
    ring.Set(&Ui::Style::Translate, {centre->X - Size / 2, centre->Y - Size / 2});
    ring.Set(&Ui::Style::Scale, {size / Size, size / Size});
    return Rect{centre->X - size / 2, centre->Y - size / 2, size, size};
}
}
