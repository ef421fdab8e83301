#pragma once

#include <cstdint>
#include <memory>

#include "Engine/Render/Material.h"

namespace Tornik
{
class Camera;

// What the weakest device can do without. The player's quality level and the device's temperature move these.
struct RenderSettings
{
    float Scale = 1;           // of the world's picture, 0.5..1; the user interface stays sharp
    float ShadowDistance = 45; // metres along the view
    int ShadowPixels = 2048;
    bool HasPasses = true; // of IRenderPass
    bool IsSmooth = true;  // softens the steps of slanting edges
};

// What a pass before the see-through things may use. The camera's picture is the target; its depth is there to read,
// but not to test against.
struct PassContext
{
    const Tornik::Camera& Camera;
    int Width = 0; // of the picture, pixels
    int Height = 0;

    // The material over the whole picture, blended as it says. Its shader reads _CameraDepth.
    void DrawFullScreen(const Material& material) const;
};

class IRenderPass
{
public:
    virtual ~IRenderPass() = default;
    [[nodiscard]] virtual bool Wants(const Camera& camera) = 0;
    virtual void Draw(const PassContext& context) = 0;
};

// The simplest one: a material over the picture of every camera, for as long as it lives.
class ScreenPass : public IRenderPass
{
public:
    explicit ScreenPass(MaterialPtr material);
    ~ScreenPass() override;
    ScreenPass(const ScreenPass&) = delete;
    ScreenPass& operator=(const ScreenPass&) = delete;

    bool IsActive = true;

    [[nodiscard]] bool Wants(const Camera&) override { return IsActive && _material; }
    void Draw(const PassContext& context) override { context.DrawFullScreen(*_material); }

private:
    MaterialPtr _material;
};

// The drawing of the world as a whole.
namespace Rendering
{
[[nodiscard]] RenderSettings& Settings();

// Levels 0 saver, 1 balanced, 2 high; beyond them counts as the last. Sets Settings to what the level has.
constexpr int QualityLevels = 3;
void SetQualityLevel(int level);
[[nodiscard]] int QualityLevel();

// Metres at which shadows end at the latest, at every level: a menu needs none far away.
[[nodiscard]] float& ShadowCap();

// Solid things are drawn, those seen through not yet. The pass must outlive its removal.
void AddPass(IRenderPass& pass);
void RemovePass(IRenderPass& pass);

// Of the last whole frame.
struct Statistics
{
    std::int64_t Number = 0; // of the frame among those that were drawn: unattended runs leave most out
    int Renderers = 0;       // seen by a camera, counted once for each
    int Draws = 0;           // calls
    int Triangles = 0;
    int Materials = 0; // changes of the shader or its values
    float CpuMs = 0;   // of the main thread, waits for the screen left out
    float GpuMs = 0;   // 0 where the device doesn't tell
};
[[nodiscard]] const Statistics& LastFrame();
}
}
