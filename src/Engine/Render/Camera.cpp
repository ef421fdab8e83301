/*
 * Enters cameras and lights into the renderer's lists while they are enabled, and works out how a
 * camera maps the world to its picture. Aspect feeds Projection, and that together with View feeds
 * ToViewport; FromViewport goes the other way by plain geometry. The lists hold bare pointers, so
 * each Enabled needs its Disabled before the component goes.
 */
#include "Engine/Render/Camera.h"

#include <algorithm>
#include <cmath>

#include "Engine/Application.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/ShaderGlobals.h"
#include "Engine/Render/WorldRenderer.h"

namespace Tornik
{
Camera* Camera::Main()
{
    const auto& cameras = WorldRenderer::Get().Cameras;
    // With several marked, the one enabled first wins.
    const auto main = std::find_if(cameras.begin(), cameras.end(), [](const Camera* camera) { return camera->IsMain; });
    return main == cameras.end() ? nullptr : *main;
}

void Camera::Enabled()
{
    WorldRenderer::Get().Cameras.push_back(this);
}
void Camera::Disabled()
{
    std::erase(WorldRenderer::Get().Cameras, this);
}
void Light::Created()
{
    // On for good: some lamps only light up in the middle of a race, when nobody should wait for another shader.
    if (Is == Kind::Point)
        ShaderGlobals::SetKeyword("LAMPS", true);
}
void Light::Enabled()
{
    WorldRenderer::Get().Lights.push_back(this);
}
void Light::Disabled()
{
    std::erase(WorldRenderer::Get().Lights, this);
}

float Camera::Aspect() const
{
    // A height of 0 gives 1 instead of a division by zero.
    const auto ratio = [](int width, int height)
    { return height > 0 ? static_cast<float>(width) / static_cast<float>(height) : 1; };
    // The order matters: a fixed aspect beats the target's, and the window is asked only when an
    // application runs.
    if (TargetAspect > 0)
        return TargetAspect;
    if (Target)
        return ratio(Target->Width(), Target->Height());
    if (!Application::IsRunning())
        return 16.0f / 9;
    const Window& window = Application::Current().Window();
    return ratio(window.Width(), window.Height());
}

Matrix Camera::View() const
{
    return Matrix::View(Owner().Position(), Owner().Rotation());
}

Matrix Camera::Projection() const
{
    // OrthographicSize is half the height: 5 gives a view 10 high and, at 16 by 9, about 17.8
    // wide.
    if (IsOrthographic)
        return Matrix::Orthographic(2 * OrthographicSize * Aspect(), 2 * OrthographicSize, Near, Far);
    return Matrix::Perspective(FieldOfView, Aspect(), Near, Far);
}

std::optional<Vec2> Camera::ToViewport(Vec3 point) const
{
    const Vec4 clip = ViewProjection() * Vec4{point.X, point.Y, point.Z, 1};
    // Dividing by a W of 0 or less would fail or mirror a point from behind into the picture.
    if (clip.W <= 0)
        return std::nullopt;
    // From -1..1 to 0..1: 0.5 after the division becomes 0.75.
    return Vec2{clip.X / clip.W * 0.5f + 0.5f, clip.Y / clip.W * 0.5f + 0.5f};
}

Vec3 Camera::FromViewport(Vec2 place, float depth) const
{
    // Half the height of the view at that depth: 60 degrees at 10 metres give about 5.77, so a
    // place.Y of 1 lies that far above the middle.
    const float height = IsOrthographic ? OrthographicSize : depth * std::tan(FieldOfView * Radians / 2);
    const Object& owner = Owner();
    return owner.Position() + owner.Forward() * depth + owner.Up() * (height * (place.Y * 2 - 1)) +
           owner.Right() * (height * Aspect() * (place.X * 2 - 1));
}

void Camera::Render()
{
    const Window& window = Application::Current().Window();
    WorldRenderer::Get().Draw(*this, window.Width(), window.Height());
}
}
