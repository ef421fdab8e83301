#include "Track/Look/BiomeProfile.h"

namespace Tornik::Track
{
namespace
{
TemplatePtr InDistricts(const BiomeProfile& look, float part, TemplatePtr BiomeProfile::*ofWorld,
                        TemplatePtr StreetDistrict::*ofDistrict)
{
    TemplatePtr found = look.*ofWorld;
    for (const StreetDistrict& district : look.Districts)
        if (district.From <= part && district.*ofDistrict)
            found = district.*ofDistrict;
    return found;
}
}

const BiomeProfilePtr& PlainLook()
{
    static const BiomeProfilePtr plain = std::make_shared<const BiomeProfile>();
    return plain;
}

TemplatePtr BiomeProfile::WallFor(float top) const
{
    return top <= LowWallTop && LowWallPrefab ? LowWallPrefab : WallPrefab;
}
TemplatePtr BiomeProfile::BarAt(float part) const
{
    return InDistricts(*this, part, &BiomeProfile::HurdlePrefab, &StreetDistrict::Bar);
}
TemplatePtr BiomeProfile::SlidePassAt(float part) const
{
    return InDistricts(*this, part, &BiomeProfile::SlidePassPrefab, &StreetDistrict::SlidePass);
}
}
