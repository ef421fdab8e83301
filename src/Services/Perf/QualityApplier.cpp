#include "Services/Perf/QualityApplier.h"

#include "Engine/Render/Material.h"
#include "Engine/Render/Rendering.h"
#include "Services/EdgeOutlineFeature.h"
#include "Services/Perf/DeviceTier.h"

namespace Tornik::Services::Perf
{
namespace
{
QualityTier s_tier = QualityTier::High; // as the engine begins
}

void QualityApplier::Apply(QualityTier tier, float thermalScale, std::int32_t shortSide)
{
    s_tier = tier;
    Rendering::SetQualityLevel(static_cast<int>(tier));
    EdgeOutlineFeature::Active = tier != QualityTier::Saver;
    ShaderGlobals::SetKeyword("TORNIK_LITE", tier == QualityTier::Saver);
    float& scale = Rendering::Settings().Scale;
    scale = RenderScale::For(tier, scale, shortSide, thermalScale);
}

QualityTier QualityApplier::Tier()
{
    return s_tier;
}
float QualityApplier::Scale()
{
    return Rendering::Settings().Scale;
}
}
