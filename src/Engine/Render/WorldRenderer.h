#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <vector>

#include "Engine/Render/DrawList.h"
#include "Engine/Render/GpuTimer.h"
#include "Engine/Render/RendererBoxes.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Scene/Scene.h"

namespace Tornik
{
class Camera;
class Light;
class Renderer;

// Draws the world through its cameras: the sun's shadows first, then what is solid, sky, passes, what is seen through,
// and the finished picture onto the window. Everything that wants to be drawn is in its lists for as long as it is
// enabled.
class WorldRenderer
{
public:
    static WorldRenderer& Get();

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    std::vector<Camera*> Cameras;
    std::vector<Light*> Lights;
    std::vector<IRenderPass*> Passes;
    RenderSettings Settings;
    float ShadowCap = std::numeric_limits<float>::infinity();
    Rendering::Statistics Last;

    // All enabled cameras, in order; the window's picture is complete but for the user interface.
    void DrawFrame(int width, int height);
    void Draw(const Camera& camera, int width, int height);
    void EndFrame(float cpuMs); // with the user interface drawn
    [[nodiscard]] std::int64_t Picture() const { return _frame; }

private:
    friend struct PassContext;

    // Colour and depth of the world, before they go to the window or a texture.
    struct Target
    {
        int Width = 0;
        int Height = 0;
        Gpu::Name Color{Gpu::Kind::Texture};
        Gpu::Name Depth{Gpu::Kind::Texture};
        Gpu::Name All{Gpu::Kind::Framebuffer};
        Gpu::Name ColorOnly{Gpu::Kind::Framebuffer}; // while the depth is read

        void Make(int width, int height);
    };

    static void ResetState();
    Target& TargetFor(int width, int height);
    void FillFrame(const Camera& camera, const Environment& environment, const Target& target);
    void FillLights(const Camera& camera, const Environment& environment);
    [[nodiscard]] Light* Sun(const Environment& environment) const;
    [[nodiscard]] float ShadowDistance() const { return std::min(Settings.ShadowDistance, ShadowCap); }
    void GatherShadows(const Camera& camera, const Light& sun);
    void GatherPicture(const Camera& camera);
    void DrawShadows();
    void DrawSky(const Camera& camera, const Environment& environment);
    void DrawPasses(const Camera& camera, Target& target);
    void Present(const Camera& camera, const Environment& environment, const Target& from, int width, int height);
    void DrawFullScreen(const Material& material);

    std::vector<Renderer*> _renderers;
    RendererBoxes _boxes; // of each of them
    FrameValues _values{};
    DrawList _shadows;
    DrawList _picture;
    UniformStream _stream;
    UniformStream _screenStream;
    std::uint32_t _shadowValues = 0; // FrameBlock as the sun sees it
    std::uint32_t _pictureValues = 0;
    bool _hasShadows = false;
    Gpu::Name _shadowMap{Gpu::Kind::Texture};
    Gpu::Name _shadowTarget{Gpu::Kind::Framebuffer};
    int _shadowPixels = 0;
    std::vector<std::unique_ptr<Target>> _targets;
    Rendering::Statistics _now;
    std::int64_t _frame = 0;
    bool _isDrawing = false;
    GpuTimer _timer;
};
}
