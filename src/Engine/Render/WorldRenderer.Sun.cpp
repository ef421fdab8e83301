#include "Engine/Render/WorldRenderer.h"

#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>

#include "Engine/Render/Camera.h"
#include "Engine/Render/Frustum.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Loading.h"

// The sun, its shadows and the lamps.
namespace Tornik
{
namespace
{
constexpr float CasterDistance = 60; // metres towards the sun in which things still throw shadows into the picture

// The corners of what the camera sees up to a depth, as the sun sees them.
Bounds SeenFrom(const Matrix& sun, const Camera& camera, float depth)
{
    Bounds bounds{};
    bool isFirst = true;
    for (const float z : {camera.Near, depth})
        for (const float x : {0.0f, 1.0f})
            for (const float y : {0.0f, 1.0f})
            {
                const Vec3 corner = sun.Point(camera.FromViewport({x, y}, z));
                if (std::exchange(isFirst, false))
                    bounds = {corner, corner};
                bounds.Include(corner);
            }
    return bounds;
}
}

Light* WorldRenderer::Sun(const Environment& environment) const
{
    if (environment.Sun)
        return environment.Sun->IsRunning() ? environment.Sun.Get() : nullptr;
    const auto sun =
        std::find_if(Lights.begin(), Lights.end(), [](const Light* one) { return one->Is == Light::Kind::Sun; });
    return sun == Lights.end() ? nullptr : *sun;
}

void WorldRenderer::FillLights(const Camera& camera, const Environment& environment)
{
    const Light* sun = Sun(environment);
    const Vec3 towards = sun ? -sun->Owner().Forward() : Vec3::Up();
    _values.SunDirection = {towards.X, towards.Y, towards.Z, sun ? sun->ShadowStrength : 0};
    _values.SunColor = sun ? LinearOf(sun->Color) * sun->Intensity : Vec4{};

    const Vec3 eye = camera.Owner().Position();
    const auto distance = [&](const Light* light) { return Length(light->Owner().Position() - eye) - light->Range; };
    std::vector<const Light*> lamps;
    std::copy_if(Lights.begin(), Lights.end(), std::back_inserter(lamps),
                 [](const Light* light)
                 { return light->Is == Light::Kind::Point && light->Intensity > 0 && light->Range > 0; });
    const auto count = std::min<std::size_t>(lamps.size(), MostPointLights);
    std::partial_sort(lamps.begin(), lamps.begin() + static_cast<std::ptrdiff_t>(count), lamps.end(),
                      [&](const Light* a, const Light* b) { return distance(a) < distance(b); });
    for (std::size_t i = 0; i < count; ++i)
    {
        const Vec3 place = lamps[i]->Owner().Position();
        _values.LightPlaces[i] = {place.X, place.Y, place.Z, lamps[i]->Range};
        _values.LightColors[i] = LinearOf(lamps[i]->Color) * lamps[i]->Intensity;
    }
    _values.Time.Z = static_cast<float>(count);
}

void WorldRenderer::GatherShadows(const Camera& camera, const Light& sun)
{
    const Matrix view = Matrix::View({}, sun.Owner().Rotation());
    Bounds seen = SeenFrom(view, camera, std::min(ShadowDistance(), camera.Far));
    // Steps of whole metres in size and of whole pixels in place: or every edge of a shadow would crawl as the camera
    // moves.
    const auto snap = [&](float& min, float& max)
    {
        const float size = std::ceil((max - min) / 4) * 4 + 4;
        const float pixel = size / static_cast<float>(Settings.ShadowPixels);
        min = std::floor(((min + max - size) / 2) / pixel) * pixel;
        max = min + size;
    };
    snap(seen.Min.X, seen.Max.X);
    snap(seen.Min.Y, seen.Max.Y);
    seen.Min.Z -= CasterDistance;

    const Vec3 size = seen.Size();
    const Vec3 center = sun.Owner().Rotation() * seen.Center();
    const Matrix projection =
        Matrix::Orthographic(size.X, size.Y, -size.Z / 2, size.Z / 2) * Matrix::View({}, sun.Owner().Rotation());
    const Matrix toMap{{0.5f, 0, 0, 0, 0, 0.5f, 0, 0, 0, 0, 0.5f, 0, 0.5f, 0.5f, 0.5f, 1}};
    _values.SunProjection = toMap * projection * Matrix::FromParts(-center, {}, Vec3::One());

    FrameValues values = _values;
    values.ViewProjection = projection;
    values.CameraPosition = {center.X, center.Y, center.Z, 0};
    _shadowValues = _stream.Add(&values, sizeof values);

    const Frustum frustum(projection, center);
    _shadows.Begin(Matrix::View(center, sun.Owner().Rotation()), center, ShaderPass::Depth, frustum);
    for (std::size_t i = 0; i < _renderers.size(); ++i)
    {
        if (Renderer* const renderer = _renderers[i]; frustum.Shows(_boxes.Get(renderer, i)) &&
                                                      renderer->CastsShadows &&
                                                      camera.Layers >> renderer->Owner().Layer & 1)
            renderer->Draw(_shadows);
        Loading::Pause();
    }
    _shadows.Finish(_stream);
}

void WorldRenderer::DrawShadows()
{
    const bool isNew = _shadowMap.Make();
    if (isNew || _shadowPixels != Settings.ShadowPixels)
    {
        _shadowPixels = Settings.ShadowPixels;
        glActiveTexture(GL_TEXTURE0 + ShadowTextureUnit);
        glBindTexture(GL_TEXTURE_2D, _shadowMap.Id());
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, _shadowPixels, _shadowPixels, 0, GL_DEPTH_COMPONENT,
                     GL_UNSIGNED_INT, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        _shadowTarget.Make();
        glBindFramebuffer(GL_FRAMEBUFFER, _shadowTarget.Id());
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _shadowMap.Id(), 0);
        const unsigned none = GL_NONE;
        glDrawBuffers(1, &none);
        Loading::Pause();
    }
    const auto aim = [this]
    {
        ResetState();
        glBindFramebuffer(GL_FRAMEBUFFER, _shadowTarget.Id());
        glViewport(0, 0, _shadowPixels, _shadowPixels);
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(GL_LEQUAL);
        glDepthMask(true);
        glDisable(GL_BLEND);
        _stream.Bind(UniformBlock::Frame, _shadowValues, sizeof _values);
    };
    aim();
    glClear(GL_DEPTH_BUFFER_BIT);
    _shadows.DrawSolid(_stream, _now, aim);
}
}
