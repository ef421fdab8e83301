#include "Track/Course/TrackView.h"

#include "Core/Track/TrackProfile.h"
#include "Core/Track/TrackQuery.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Routes/RouteLook.h"

namespace Tornik::Track
{
using TrackMesh::AddBox;

// ---- Plates on a frozen lake

void TrackView::BuildPlates(const Profile& profile)
{
    constexpr float ModelLength = 4.8f, ModelWidth = 3, ModelTop = 0.45f;
    const float h = HalfWidth();
    const RouteSite site = Site();
    for (std::size_t i = 0; i < profile.Plates().size(); ++i)
    {
        const Core::PlateSpan& plate = profile.Plates()[i];
        const float length = plate.End - plate.Start - 0.2f;
        const std::string name = "Plate_" + std::to_string(i);
        MeshLists lists; // about its own middle, so that it can tip
        if (!site.Look.Routes->LakePlatePrefab)
        {
            const Extent along{-length / 2, length / 2};
            AddBox(lists, along, {-ModelTop, 0}, {-0.95f * h, 0.95f * h},
                   ToColor32(Lerp(_colors.Ice, _colors.Ink, 0.25f)), ToColor32(_colors.Ice));
            for (const auto& [x, z] : {std::pair{-0.25f, Extent{-0.7f, 0.2f}}, {0.1f, {-0.3f, 0.8f}}})
                AddBox(lists, {x * length, x * length + 0.05f}, {0.001f, 0.02f}, {z.From * h, z.To * h},
                       ToColor32(_colors.IceAlt));
        }
        Object& shown = site.Spawn(name, lists);
        shown.SetLocalPosition({(plate.Start + plate.End) / 2, plate.TopY, 0});
        if (site.Look.Routes->LakePlatePrefab)
        {
            Object& ice = site.Look.Routes->LakePlatePrefab->Place(shown);
            ice.Name = "Ice";
            ice.SetLocal({0, -ModelTop, 0}, {}, {length / ModelLength, 1, 1.9f * h / ModelWidth});
        }
        _routes.Plates.emplace_back(&shown);
    }
}

// A broken one has settled and lies askew. It still bears whoever comes later. The race may take a break back, so every
// plate is posed by the tick alone.
void TrackView::PosePlates(const Core::TrackQuery& query, std::int32_t tick)
{
    constexpr float SettleTicks = 30, Settles = 0.06f, Tilts = 2.5f; // metres, degrees
    const int count = std::min(static_cast<int>(_routes.Plates.size()), query.PlateCount());
    for (int i = 0; i < count; ++i)
    {
        Object* const plate = _routes.Plates[static_cast<std::size_t>(i)].Get();
        if (!plate)
            continue;
        const float since = static_cast<float>(tick - Profile::PlateBreakTicks - query.PlateTouchTick(i));
        const float settled = query.IsPlateBroken(i, tick) ? Clamp01(since / SettleTicks) : 0;
        const Vec3 at = plate->LocalPosition();
        const float y = query.Profile().Plates()[static_cast<std::size_t>(i)].TopY - Settles * settled;
        if (at.Y != y)
            plate->SetLocal({at.X, y, at.Z}, Quaternion::Euler(0, 0, -Tilts * settled));
    }
}

// Lit while a lift waits below, and dark a little before it leaves.
void TrackView::PoseLiftLamps(const Core::TrackQuery& query, std::int32_t tick)
{
    constexpr std::int32_t Ahead = 8;
    const auto& cars = query.Profile().Ferries();
    for (const RouteObjects::LiftLamp& lamp : _routes.LiftLamps)
    {
        bool isLit = false;
        const auto first = static_cast<std::size_t>(lamp.Car);
        for (std::size_t i = first; i < cars.size() && cars[i].Start == cars[first].Start && !isLit; ++i)
            isLit = query.LiftDocked(static_cast<int>(i), tick, Ahead);
        if (!lamp.Lit || !lamp.Dark || lamp.Lit->IsActive() == isLit)
            continue;
        lamp.Lit->SetActive(isLit);
        lamp.Dark->SetActive(!isLit);
    }
}

void TrackView::UpdateKisState(const Core::TrackQuery& query, std::int32_t tick)
{
    if (Props)
        Props->SetRaceState(query, tick);
    PoseLiftLamps(query, tick);
    PosePlates(query, tick);
}
}
