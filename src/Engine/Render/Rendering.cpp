/*
 * Passes calls on to the one WorldRenderer, which holds the settings, passes and statistics. Only
 * the quality level is kept here.
 */
#include "Engine/Render/Rendering.h"

#include <algorithm>

#include "Engine/Render/WorldRenderer.h"

namespace Tornik
{
void PassContext::DrawFullScreen(const Material& material) const
{
    WorldRenderer::Get().DrawFullScreen(material);
}

RenderSettings& Rendering::Settings()
{
    return WorldRenderer::Get().Settings;
}
float& Rendering::ShadowCap()
{
    return WorldRenderer::Get().ShadowCap;
}
const Rendering::Statistics& Rendering::LastFrame()
{
    return WorldRenderer::Get().Last;
}
void Rendering::AddPass(IRenderPass& pass)
{
    WorldRenderer::Get().Passes.push_back(&pass);
}
void Rendering::RemovePass(IRenderPass& pass)
{
    // The list holds plain pointers, so a pass must be taken out before it is destroyed;
    // ScreenPass does so in its destructor.
    std::erase(WorldRenderer::Get().Passes, &pass);
}

ScreenPass::ScreenPass(MaterialPtr material) : _material(std::move(material))
{
    Rendering::AddPass(*this);
}
ScreenPass::~ScreenPass()
{
    Rendering::RemovePass(*this);
}

namespace
{
int s_qualityLevel = Rendering::QualityLevels - 1;
}
int Rendering::QualityLevel()
{
    return s_qualityLevel;
}
void Rendering::SetQualityLevel(int level)
{
    static constexpr RenderSettings levels[QualityLevels] = {
        {.Scale = 0.7f, .ShadowDistance = 25, .ShadowPixels = 1024, .HasPasses = false, .IsSmooth = false},
        {.ShadowDistance = 35, .ShadowPixels = 1024},
        {},
    };
    // Level 7 becomes 2 and -1 becomes 0, so the index stays within the table.
    s_qualityLevel = std::clamp(level, 0, QualityLevels - 1);
    // Replaces the settings as a whole, including values changed by hand. ShadowCap is kept apart
    // and stays.
    Settings() = levels[s_qualityLevel];
}
}
