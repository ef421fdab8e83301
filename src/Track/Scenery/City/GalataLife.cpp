/*
 * Places anglers and ferries in an Istanbul level, and builds a jetty to the moored ferry where
 * there is a gap. PlaceFishers walks along the Galata stretch and asks FisherSpot for a place at
 * each step. PlaceFerries goes through PlaceFerry, whose result may be null, and reads a ferry's
 * bounds only once it has its final place.
 */
#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Renderer.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Routes/GalataBridge.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/City/StreetFronts.h"
#include "Track/Scenery/Water/FrontPieces.h"
#include "Track/Scenery/Water/WaterScenery.h"

// Anglers along the rail of the bridge, ferries at the quay and out in the strait.
namespace Tornik::Track::CityScenery
{
namespace
{
constexpr float FerryScale = 1.8f;
constexpr float Draught = 0.8f;

struct Spot
{
    float Y;
    float Z;
};

// On the bridge's deck, or before the street where nothing happens.
std::optional<Spot> FisherSpot(const Scenery& s, float x)
{
    // Without the gallery each x has a place on the upper deck, and the checks below don't apply.
    if (!s.Look.Routes->GalataGallery)
        return Spot{s.CourseHeight(x) + GalataBridge::UpperHeight, 11.45f};
    if (const auto deck = StreetFronts::BridgeOver(s, x, 1))
        return Spot{*deck, 11.45f};
    const float middle = (s.Look.Routes->GalataFrom + s.Look.Routes->GalataTo) / 2 * s.LevelLength;
    // Beside the street two stretches stay free, from 13 - 4.5 = 8.5 to 13 + 4.5 = 17.5 on either
    // side of the middle.
    if (std::abs(std::abs(x - middle) - 13) < 4.5f || StreetFronts::BridgeOver(s, x, 9) || s.NearObstacle(x, 2.5f))
        return std::nullopt;
    return Spot{s.CourseHeight(x), 3.3f};
}

void PlaceFishers(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    if (!look.City->BridgeFisher)
        return;
    for (float x = look.Routes->GalataFrom * s.LevelLength + 6; x < look.Routes->GalataTo * s.LevelLength - 6;
         x += 8 + 4 * s.Next01())
        if (const auto spot = FisherSpot(s, x))
        {
            // Between 168 and 192 degrees. Drawn before the call, because two draws among its
            // arguments would have no fixed order.
            const float turn = 180 + (s.Next01() - 0.5f) * 24;
            s.Place(*look.City->BridgeFisher, {x, spot->Y, spot->Z}, turn, 0.95f + 0.1f * s.Next01());
        }
}

// A ferry on the sea, beside every item box; none when there is no room.
Object* PlaceFerry(Scenery& s, float x, float z, float turn)
{
    Object& ferry = s.Place(*s.Look.City->MooredFerry, {x, 0, z}, turn, FerryScale);
    const auto launch = [&]
    {
        const Bounds of = Scenery::WorldBounds(ferry);
        // Puts the lowest point Draught below the sea: at a sea level of -3 it comes to -3.8,
        // whatever its height was before, so launch can be repeated after a shift.
        Scenery::Move(ferry, {0, WaterScenery::SeaLevel(s, of.Center().X) - Draught - of.Min.Y, 0});
    };
    launch();
    Scenery::NoShadows(ferry);
    if (!s.Boxes->ShiftAfloat(ferry))
        return nullptr;
    launch(); // the sea follows the course up and down
    return &ferry;
}

void Gangway(Scenery& s, const Bounds& ferry, const CityPlan::Quay& quay)
{
    // A gap of 1 or less gets no jetty. Otherwise the jetty runs 0.3 past the near side of the
    // ferry, so that no slit is left between them.
    if (ferry.Min.Z <= quay.EdgeZ + 1)
        return;
    MeshLists jetty;
    FrontPieces::AddPier(jetty, {ferry.Min.X + 3, ferry.Min.X + 5.6f}, quay.EdgeZ, ferry.Min.Z + 0.3f,
                         {quay.WaterY + 1.05f, quay.WaterY - 0.4f});
    s.MakeMeshObject("SeaGangway", jetty.ToMesh("SeaGangway"), s.Look.Materials->WoodMaterial);
}

void PlaceFerries(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    if (!look.City->MooredFerry || look.Backdrop != BackdropKind::Sea)
        return;
    if (const float x = look.City->MooredFerryAt * s.LevelLength; x > 0)
        if (Object* const ferry = PlaceFerry(s, x, WaterScenery::SeaNearZ(s) + 7.5f, 0))
        {
            WaterScenery::WaterAround(s, *ferry);
            const Bounds of = Scenery::WorldBounds(*ferry);
            for (const CityPlan::Quay& quay : s.City.QuaySpans)
                if (look.BogazRules && of.Center().X > quay.From && of.Center().X < quay.To)
                    Gangway(s, of, quay);
        }
    for (std::size_t i = 0; i < look.City->StraitFerryAt.size(); ++i)
    {
        const float x = look.City->StraitFerryAt[i] * s.LevelLength;
        // Three lanes, 38 to 46, 64 to 72 and 90 to 98, so ferries next to each other in the list
        // start in different ones.
        const float z = 38 + 26 * static_cast<float>(i % 3) + 8 * s.Next01();
        PlaceFerry(s, x, z, i % 2 == 1 ? 180.0f : 0.0f);
    }
}
}

void PlaceGalataLife(Scenery& s)
{
    if (!s.Look.IstanbulCity || !s.Track)
        return;
    PlaceFishers(s);
    PlaceFerries(s);
}
}
