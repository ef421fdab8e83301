/*
 * Renders a camera once into a small shared texture and then restores its target and aspect.
 */
#include "Engine/Render/DrawAhead.h"

#include <memory>
#include <utility>

#include "Engine/Render/Camera.h"

namespace Tornik
{
void DrawAhead(Camera& camera)
{
    static const auto picture = std::make_shared<RenderTexture>("Ahead", 64, 36);
    // Pins the aspect while the old target still decides it, so that the view stays the same.
    const float aspect = std::exchange(camera.TargetAspect, camera.Aspect());
    const RenderTexturePtr target = std::exchange(camera.Target, picture);
    camera.Render();
    camera.Target = target;
    camera.TargetAspect = aspect;
}
}
