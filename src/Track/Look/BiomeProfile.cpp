/*
 * Builds the shared plain look and answers questions about a look by reading its parts: which
 * wall, bar or slide pass stands at a place, and whether it is of lava. FollowWorld derives the
 * building flags from the Id, so it has to run before they are read. The queries keep no state and
 * change nothing.
 */
#include "Track/Look/BiomeProfile.h"

#include "Track/Course/CourseLook.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Look/SoundLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/Bank/BankLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Life/LifeLook.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track
{
namespace
{
TemplatePtr InDistricts(const BiomeProfile& look, float part, TemplatePtr PropLook::*ofWorld,
                        TemplatePtr StreetDistrict::*ofDistrict)
{
    TemplatePtr found = (*look.Props).*ofWorld;
    for (const StreetDistrict& district : look.City->Districts)
        if (district.From <= part && district.*ofDistrict)
            found = district.*ofDistrict;
    return found;
}
}

const BiomeProfilePtr& PlainLook()
{
    // Built at the first call and kept; the language makes that safe from several threads. Later
    // calls get a reference to the same pointer.
    static const BiomeProfilePtr plain = []
    {
        auto look = std::make_shared<BiomeProfile>();
        GroundLook& ground = *look->Ground; // green hills
        ground.Apron = ground.HillMidA = Color::FromHex(0x62BC78);
        ground.HillMidB = Color::FromHex(0x4BA463);
        ground.HillFarA = Color::FromHex(0x9ADFB0);
        ground.HillFarB = Color::FromHex(0x7FCF98);
        return look;
    }();
    return plain;
}

// Defaulted here and not in the header, which only forward declares the records of the parts.
BiomeProfile::BiomeProfile() = default;
BiomeProfile::BiomeProfile(const BiomeProfile& other) = default;
BiomeProfile& BiomeProfile::operator=(const BiomeProfile& other) = default;
BiomeProfile::~BiomeProfile() = default;

void BiomeProfile::FollowWorld()
{
    // Every flag is assigned, so those of an earlier Id, or set by hand, are lost.
    AlpsRoutes = Id == "alpler";
    SnowSeat = Id == "kuzey";
    IzlandaR2Views = TrackR2 = BasaltStepsColumns = Id == "izlanda";
    IstanbulCity = BogazRules = PeraRich = Id == "istanbul";
}

TemplatePtr BiomeProfile::WallFor(float top) const
{
    // A top equal to LowWallTop still counts as low.
    return top <= Props->LowWallTop && Props->LowWallPrefab ? Props->LowWallPrefab : Props->WallPrefab;
}
TemplatePtr BiomeProfile::BarAt(float part) const
{
    return InDistricts(*this, part, &PropLook::HurdlePrefab, &StreetDistrict::Bar);
}
TemplatePtr BiomeProfile::SlidePassAt(float part) const
{
    return InDistricts(*this, part, &PropLook::SlidePassPrefab, &StreetDistrict::SlidePass);
}
bool BiomeProfile::IsOfLava() const
{
    // Either sign is enough.
    return Routes->BoardwalkPrefab || Course->LavaCrustFace;
}
}
