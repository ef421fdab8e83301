#include "Engine/Render/WorldRenderer.h"

#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>

#include "Base/Format.h"
#include "Base/Log.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Frustum.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/ShaderGlobals.h"
#include "Engine/Scene/Loading.h"

namespace Tornik
{
namespace
{
void MakeTexture(Gpu::Name& name, int format, int width, int height, int sampling)
{
    name.Release();
    name.Make();
    glBindTexture(GL_TEXTURE_2D, name.Id());
    glTexStorage2D(GL_TEXTURE_2D, 1, static_cast<unsigned>(format), width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, sampling);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, sampling);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

// Whether the picture can be read as the bytes that a screen shows, without the way through linear light and back.
bool KeepsEncoding()
{
    static const bool keeps = epoxy_has_gl_extension("GL_EXT_texture_sRGB_decode");
    return keeps;
}

void MakeTarget(Gpu::Name& name, const Gpu::Name& color, const Gpu::Name* depth)
{
    name.Release();
    name.Make();
    glBindFramebuffer(GL_FRAMEBUFFER, name.Id());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color.Id(), 0);
    if (depth)
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth->Id(), 0);
}

// Nobody needs what this part of the bound target holds. Cards that draw tile by tile would read it before they draw on
// it, or write it back when they have.
void Drop(unsigned attachment)
{
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &attachment);
}

void Bind(int unit, const Gpu::Name& texture)
{
    glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(unit));
    glBindTexture(GL_TEXTURE_2D, texture.Id());
}

const Mesh& ScreenTriangle()
{
    static const auto& mesh =
        *new Mesh("Screen", {.Positions = {{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}}, .Submeshes = {{0, 1, 2}}});
    return mesh;
}
}

WorldRenderer& WorldRenderer::Get()
{
    static auto& renderer = *new WorldRenderer;
    return renderer;
}

void WorldRenderer::Add(Renderer& renderer)
{
    renderer._place = static_cast<int>(_renderers.size());
    _renderers.push_back(&renderer);
    _boxes.Add();
}

void WorldRenderer::Remove(Renderer& renderer)
{
    _renderers.back()->_place = renderer._place;
    _renderers[static_cast<std::size_t>(renderer._place)] = _renderers.back();
    _renderers.pop_back();
    _boxes.Remove(static_cast<std::size_t>(renderer._place));
    renderer._place = -1;
}

void WorldRenderer::Target::Make(int width, int height)
{
    Width = width;
    Height = height;
    MakeTexture(Color, GL_SRGB8_ALPHA8, width, height, GL_LINEAR);
    if (KeepsEncoding())
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SRGB_DECODE_EXT, GL_SKIP_DECODE_EXT);
    Loading::Pause();
    MakeTexture(Depth, GL_DEPTH_COMPONENT24, width, height, GL_NEAREST);
    MakeTarget(All, Color, &Depth);
    MakeTarget(ColorOnly, Color, nullptr);
}

WorldRenderer::Target& WorldRenderer::TargetFor(int width, int height)
{
    for (auto& target : _targets)
        if (target->Width == width && target->Height == height)
        {
            if (!target->Color.IsMade())
                target->Make(width, height);
            return *target;
        }
    // A window that is being resized asks for many sizes, one after the other.
    constexpr std::size_t mostTargets = 4;
    if (_targets.size() == mostTargets)
        _targets.erase(_targets.begin());
    _targets.push_back(std::make_unique<Target>());
    _targets.back()->Make(width, height);
    return *_targets.back();
}

void WorldRenderer::ResetState()
{
    GpuMesh::SetDefaults();
    // Whoever drew last may have left these on.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
}

void WorldRenderer::DrawFrame(int width, int height)
{
    ++_frame;
    _timer.Start();
    ResetState();
    const auto isReady = [](const Camera* camera) { return !camera->Owner().Scene().IsBeingBuilt(); };
    const Camera* main = Camera::Main();
    for (const Camera* camera : std::vector(Cameras))
        if (camera->Target && isReady(camera))
            Draw(*camera, 0, 0);
    if (main && isReady(main) && !_isDrawing)
        return Draw(*main, width, height); // over all of the window
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void WorldRenderer::EndFrame(float cpuMs)
{
    _now.Number = _frame;
    _now.CpuMs = cpuMs;
    _now.GpuMs = _timer.Stop();
    Last = std::exchange(_now, {});
    if (const unsigned error = glGetError(); error != GL_NO_ERROR)
        Log::Error(Format("the graphics interface reports error 0x{0:x4}", static_cast<int>(error)));
}

void WorldRenderer::Draw(const Camera& camera, int width, int height)
{
    // Frames that go by in the middle of a picture show none.
    if (std::exchange(_isDrawing, true))
        return;
    const std::unique_ptr<bool, void (*)(bool*)> end(&_isDrawing, [](bool* isDrawing) { *isDrawing = false; });
    const Environment& environment = camera.Owner().Scene().Environment;
    const Light* sun = Sun(environment);
    const int finer = camera.Target && camera.Target->Samples() > 1 ? 2 : 1;
    const auto pixels = [&](int size)
    { return std::max(1, TruncateToInt(static_cast<float>(size) * (camera.Target ? 1 : Settings.Scale))) * finer; };
    if (camera.Target)
    {
        width = camera.Target->Width();
        height = camera.Target->Height();
    }
    Target& target = TargetFor(pixels(width), pixels(height));
    Loading::Pause();

    _stream.Clear();
    _boxes.Wake(_renderers);
    FillFrame(camera, environment, target);
    _hasShadows = sun && sun->ShadowStrength > 0 && ShadowDistance() > 0;
    if (_hasShadows)
        GatherShadows(camera, *sun);
    _pictureValues = _stream.Add(&_values, sizeof _values);
    GatherPicture(camera);
    _stream.Upload();
    if (_hasShadows)
        DrawShadows();

    const auto aim = [&]
    {
        ResetState();
        glBindFramebuffer(GL_FRAMEBUFFER, target.All.Id());
        glViewport(0, 0, target.Width, target.Height);
        glDepthFunc(GL_LEQUAL);
        _stream.Bind(UniformBlock::Frame, _pictureValues, sizeof _values);
        Bind(ShadowTextureUnit, _shadowMap);
    };
    aim();
    const Vec4 background = LinearOf(camera.Background);
    glClearColor(background.X, background.Y, background.Z, background.W);
    glDepthMask(true);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    _picture.DrawSolid(_stream, _now, aim);
    if (camera.ClearsTo == Camera::Clear::Sky)
        DrawSky(camera, environment);
    if (Loading::Pause())
        aim();
    if (camera.HasPasses && Settings.HasPasses)
    {
        DrawPasses(camera, target);
        Loading::Pause();
        aim();
    }
    _picture.DrawSeeThrough(_stream, _now, aim);
    Drop(GL_DEPTH_ATTACHMENT);
    Present(camera, environment, target, width, height);
}

void WorldRenderer::FillFrame(const Camera& camera, const Environment& environment, const Target& target)
{
    const Object& owner = camera.Owner();
    const float tangent = camera.IsOrthographic ? 0 : std::tan(camera.FieldOfView * Radians / 2);
    const auto vector = [](Vec3 v, float w) { return Vec4{v.X, v.Y, v.Z, w}; };
    const float fogDepth = std::max(environment.FogEnd - environment.FogStart, 0.01f);

    _values.ViewProjection = camera.Projection() * Matrix::View({}, owner.Rotation());
    _values.CameraPosition = vector(owner.Position(), environment.FogStart);
    _values.CameraForward = vector(owner.Forward(), 1 / fogDepth);
    _values.CameraRight = vector(owner.Right() * (tangent * camera.Aspect()), camera.IsOrthographic ? 1 : 0);
    _values.CameraUp = vector(owner.Up() * tangent, 0);
    _values.AmbientSky = LinearOf(environment.AmbientSky);
    _values.AmbientEquator = LinearOf(environment.AmbientEquator);
    _values.AmbientGround = LinearOf(environment.AmbientGround);
    _values.FogColor = LinearOf(environment.FogColor);
    _values.FogColor.W = environment.HasFog ? 1.0f : 0.0f;
    _values.Picture = {static_cast<float>(target.Width), static_cast<float>(target.Height), camera.Near, camera.Far};
    const FrameTime& time = Clock::Frame();
    // Waves and flickers repeat after an hour, before their steps grow coarse.
    _values.Time = {static_cast<float>(std::fmod(time.Game, 3600)), static_cast<float>(std::fmod(time.Real, 3600)), 0,
                    0};
    FillLights(camera, environment);
    ShaderGlobals::Fill(_values.Globals);
}

void WorldRenderer::GatherPicture(const Camera& camera)
{
    const Object& owner = camera.Owner();
    const Frustum frustum(_values.ViewProjection, owner.Position());
    _picture.Begin(camera.View(), owner.Position(), ShaderPass::Color, frustum);
    for (std::size_t i = 0; i < _renderers.size(); ++i) // others may come and go while a load pauses
    {
        if (Renderer* const renderer = _renderers[i];
            frustum.Shows(_boxes.Get(renderer, i)) && camera.Layers >> renderer->Owner().Layer & 1)
        {
            renderer->_seenInFrame = _frame;
            ++_now.Renderers;
            renderer->Draw(_picture);
        }
        Loading::Pause(); // also where nothing is seen: what is new is measured first
    }
    _picture.Finish(_stream);
}

void WorldRenderer::DrawFullScreen(const Material& material)
{
    const Shader& shader = *material.GetShader();
    UniformStream& stream = _screenStream;
    stream.Clear();
    std::vector<Vec4> values(static_cast<std::size_t>(shader.ValueCount()));
    shader.Pack(material.Values, nullptr, values.data());
    const std::uint32_t place = stream.Add(values.data(), values.size() * sizeof(Vec4));
    stream.Upload();
    GpuMesh::Of(ScreenTriangle()).Bind();
    glUseProgram(shader
                     .Program(ShaderPass::Color,
                              material.Keywords() | ShaderGlobals::Keywords() | shader.Features(material, nullptr))
                     .Id);
    stream.Bind(UniformBlock::Material, place, values.size() * sizeof(Vec4));
    stream.Bind(UniformBlock::Instances, place, InstancesInBlock * 80);
    DrawList::BindTextures(material, nullptr);
    DrawList::SetBlending(material);
    glDisable(GL_CULL_FACE);
    glDrawElements(GL_TRIANGLES, 3, GL_UNSIGNED_SHORT, nullptr);
    ++_now.Draws;
}

void WorldRenderer::DrawSky(const Camera&, const Environment& environment)
{
    static const auto& plain = *new Material("Sky", "Sky");
    glEnable(GL_DEPTH_TEST);
    DrawFullScreen(environment.Sky ? *environment.Sky : plain);
}

void WorldRenderer::DrawPasses(const Camera& camera, Target& target)
{
    bool isFirst = true;
    for (IRenderPass* pass : std::vector(Passes))
        if (pass->Wants(camera))
        {
            if (std::exchange(isFirst, false))
            {
                glBindFramebuffer(GL_FRAMEBUFFER, target.ColorOnly.Id());
                glDisable(GL_DEPTH_TEST);
                Bind(DepthTextureUnit, target.Depth);
            }
            pass->Draw({camera, target.Width, target.Height});
        }
}

void WorldRenderer::Present(const Camera& camera, const Environment& environment, const Target& from, int width,
                            int height)
{
    static const PropertyId tint("_Tint"), grade("_Grade");
    static const PostProfile plain;
    static auto& material = *new Material("Present", "Present");
    // What stands before a plain colour lies on a screen that has the same one.
    const bool isScenery = camera.ClearsTo == Camera::Clear::Sky;
    const PostProfile& post = camera.HasPasses && isScenery && environment.Post ? *environment.Post : plain;
    material.Set(tint, post.Tint);
    material.Set(grade, Vec4{post.Saturation, post.Contrast, post.Corners, 0});
    material.SetKeyword("SMOOTH", Settings.IsSmooth && from.Width == width);
    material.SetKeyword("ENCODE", !KeepsEncoding());
    material.SetKeyword("SEE_THROUGH", camera.Target != nullptr);

    glBindFramebuffer(GL_FRAMEBUFFER, camera.Target ? camera.Target->Framebuffer() : 0);
    Drop(camera.Target ? GL_COLOR_ATTACHMENT0 : GL_COLOR);
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST);
    Bind(PictureTextureUnit, from.Color);
    DrawFullScreen(material);
}
}
