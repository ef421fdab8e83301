#include "Track/Scenery/BiomeView.h"

#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Material.h"
#include "Engine/Render/StaticBatch.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/AirLook.h"
#include "Track/Props/FlagWave.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/BackWalls.h"
#include "Track/Scenery/Backdrop.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/Camp.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/Decor.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/Dressing.h"
#include "Track/Scenery/Landmarks.h"
#include "Track/Scenery/Life/Wildlife.h"
#include "Track/Scenery/Scenery.h"
#include "Track/Scenery/Sky.h"
#include "Track/Scenery/Villages.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track
{
namespace
{
void ClearLand(Scenery& s)
{
    s.Boxes->ClearBoxWindowsIn(s.Static);
}
void ClearLife(Scenery& s)
{
    s.Boxes->ClearBoxWindowsIn(s.Life);
}
void FlushTerraces(Scenery& s)
{
    s.FlushTerraces();
}
// Before the rest is merged: a flag that gets a cloth of its own later has all of it merged once more.
void WaveFlags(Scenery& s)
{
    if (s.Track)
        FlagWave::AddToAll(s.Static);
}
// Everything that shares no mesh with many others becomes a few large ones.
void Merge(Scenery& s)
{
    if (s.Look.Decor->CombineDecor || !s.Track)
        s.Static.Add<StaticBatch>();
}

// One part of the scenery. `Near` ones are left out where only the horizon is shown.
struct Step
{
    void (*Build)(Scenery&);
    bool IsNear = true;
};

// The order counts. Each step sees the room that those before it claimed, and all throw the same dice, so that a new
// step gives everything after it another place.
constexpr Step Steps[] = {
    // The land.
    {WaterScenery::CollectStraits, false},
    {Backdrop::BuildApron},
    {AlpsScenery::BuildCalata},
    {AlpsScenery::BuildSlopeStones},
    {Backdrop::BuildHills, false},
    {BackWalls::BuildBackWalls, false},
    {Backdrop::BuildPeaks, false},
    // What takes the best places.
    {Landmarks::PlaceLandmarks, false},
    {Dressing::ClearWoodsBeforeMarks, false},
    {CityScenery::CityAfterLandmarks, false},
    {Landmarks::SettleWetMarks, false},
    {Landmarks::ClearSnowSeats, false},
    {WaterScenery::BuildStraitWater, false},
    {WaterScenery::BuildHarbors, false},
    // What stands between.
    {Camp::PlaceCampStation},
    {Dressing::PlaceHeroSettings},
    {Dressing::PlaceRoadside},
    {Dressing::PlaceZoneDressing},
    {Villages::PlaceAlpsAccents},
    {WaterScenery::BuildCape},
    {WaterScenery::BuildFrontLakes},
    {WaterScenery::BuildFrontIce},
    {WaterScenery::BuildFjordShore},
    {Decor::PlaceFrontGrove},
    {AlpsScenery::PlaceAlpsFront},
    {Decor::PlaceDecor},
    {CityScenery::PlaceGalataLife},
    {Decor::KeepOffLanes},
    // What hid an item box moves or goes.
    {ClearLand},
    {Decor::ClearHouses},
    {Dressing::ClearNearTreesBeforeMarks},
    {FlushTerraces, false},
    {Sky::PlaceLightPools},
    {WaveFlags},
    {Merge, false},
    // What moves.
    {Sky::PlaceClouds, false},
    {Sky::PlaceFlyers, false},
    {Sky::WatchAir, false},
    {Wildlife::PlaceLife},
    {ClearLife},
    {Wildlife::WakeLife, false},
};
}

BiomeView::BiomeView() = default;
BiomeView::~BiomeView() = default;

void BiomeView::ApplyBiome(BiomeProfilePtr look)
{
    if (look)
        _look = std::move(look);
}

void BiomeView::Build(const Core::TrackProfile& profile)
{
    BuildAll(std::make_shared<const Core::TrackProfile>(profile), profile.Length(), false);
}

void BiomeView::BuildBackdrop(float length, bool farOnly)
{
    BuildAll(nullptr, length, farOnly);
}

void BiomeView::BuildAll(std::shared_ptr<const Core::TrackProfile> track, float length, bool farOnly)
{
    Clear();
    ShaderGlobals::Set("_TornikDusk", 0.0f);
    ShaderGlobals::Set("_TornikGroundNear", _look->Air->GroundEffectNear);
    ShaderGlobals::Set("_TornikAtmoContrast", _look->Air->AtmoKeepContrast ? 1.0f : 0.0f);
    _built = std::make_unique<Scenery>(Owner(), Scenery::Order{.Look = _look,
                                                               .Track = std::move(track),
                                                               .Length = length,
                                                               .FarOnly = farOnly,
                                                               .ClearZone = _clearZone,
                                                               .Camp = _camp ? std::optional(*_camp) : std::nullopt});
    for (const Step& step : Steps)
        if (!step.IsNear || !farOnly)
        {
            step.Build(*_built);
            Loading::Pause();
        }
    if (farOnly || !_built->Boxes->BoxClearOn())
        return;
    auto [text, seats] = _built->Boxes->ReportBoxClear();
    _boxReport = std::move(text);
    _boxSeats = std::move(seats);
}

void BiomeView::SetBuiltVisible(bool visible)
{
    if (_built)
        _built->SetVisible(visible);
}

void BiomeView::Clear()
{
    _built.reset();
}

void BiomeView::SetCampStation(int number, std::string title, float exitX)
{
    _camp = std::make_unique<CampStation>(number, std::move(title), exitX);
}

float BiomeView::CampExitX() const
{
    return _camp ? _camp->ExitX : std::numeric_limits<float>::quiet_NaN();
}

std::string BiomeView::UnplacedHero() const
{
    return _built ? Text::Join(_built->City.LostHeroes, ", ") : std::string();
}

std::string BiomeView::FrontBoatReport() const
{
    if (!_built)
        return {};
    constexpr float Probe = 330; // metres along the course
    Scenery& s = *_built;
    const WaterPlan::BoatCount& boats = s.Water.Boats;
    std::string report =
        Format("konan {0}, kuru pencere {1}, kot (MinDrop/MaxDrop) {2}, kot siniri {3}, liman penceresi disi {4}",
               boats.Placed, boats.Dry, boats.Drop, boats.Sea, boats.Window);
    if (s.Track)
        report += Format(" | deniz basamagi {0}, x330 deniz {1:0.0} parkur {2:0.0}", s.Look.Waters->SeaSteps.size(),
                         FrontWater(s, FrontWater::OfLook(s)).LevelAt(Probe), s.CourseHeight(Probe));
    return report;
}

void BiomeView::TriggerFlock()
{
    if (_built)
        Wildlife::TriggerFlock(*_built);
}
}
