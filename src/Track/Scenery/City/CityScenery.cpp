/*
 * Decides when the skyline is built and sets boats beside the quays. Looks whose rows leave room
 * for landmarks skip the skyline in BuildCityBackdrop and get it in CityAfterLandmarks, so that
 * call has to follow once the landmarks stand.
 */
#include "Track/Scenery/City/CityScenery.h"

#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/FarShore.h"
#include "Track/Scenery/City/Skyline.h"

namespace Tornik::Track::CityScenery
{
namespace
{
// Its rows leave room for the landmarks, so they wait for them.
bool WaitsForLandmarks(const Scenery& s)
{
    return s.Look.IstanbulCity && s.Track;
}

void PlaceQuayBoats(Scenery& s)
{
    constexpr float FromQuay = 2;
    for (const float part : s.Look.City->QuayBoatsAt)
    {
        // Boats are listed as parts of the level's length; one that doesn't lie at open water is
        // left out.
        const float x = part * s.LevelLength;
        if (!s.Look.City->QuayBoat || !s.City.InQuayOpen(x))
            continue;
        Object& boat =
            s.Place(*s.Look.City->QuayBoat, {x, s.City.QuayWaterAt(x) - 0.05f, s.City.QuayEdgeAt(x) + FromQuay});
        Scenery::NoShadows(boat);
        // Pitch and yaw are drawn in a statement of their own, since C++ leaves the order of
        // arguments open and the boats would otherwise differ between compilers.
        const float pitch = (s.Next01() - 0.5f) * 3, yaw = (s.Next01() - 0.5f) * 5;
        boat.SetLocalRotation(Quaternion::Euler(pitch, yaw, (s.Next01() - 0.5f) * 3));
    }
}
}

void BuildCityBackdrop(Scenery& s)
{
    if (!s.IsCity())
        Skyline::BuildPlainHills(s);
    else if (!WaitsForLandmarks(s))
        Skyline::Build(s);
}

void CityAfterLandmarks(Scenery& s)
{
    if (!WaitsForLandmarks(s))
        return;
    if ((s.Look.Backdrop == BackdropKind::City && s.IsCity()) || s.Look.Backdrop == BackdropKind::Sea)
        Skyline::Build(s);
    if (s.Look.Backdrop == BackdropKind::Sea)
        Skyline::BuildHills(s);
    FarShore::Build(s);
    PlaceQuayBoats(s);
}

}
