#include "Engine/Ui/Panel.h"
#include "Engine/Render/Camera.h"

namespace Tornik::Ui
{
std::optional<Vec2> Panel::FromWorld(const Camera& camera, Vec3 point) const
{
    const auto place = camera.ToViewport(point);
    return place ? std::optional(Vec2{place->X * _size.X, (1 - place->Y) * _size.Y}) : std::nullopt;
}
}
