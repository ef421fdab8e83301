#include "Track/Props/SteamVents.h"

#include <algorithm>

#include "Engine/Render/Renderer.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/SteamFx.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::SteamVents
{
namespace
{
constexpr Color32 Water{255, 255, 255, 255};
constexpr Color32 Creek{235, 242, 255, 127}; // it has cooled down
constexpr Color32 Sulphur{255, 240, 170, 255};

bool IsInCreek(const Core::HazardSpan& vent, const Core::TrackProfile& profile)
{
    constexpr float Reach = 6; // from the foot of the stones
    const auto ends = [&](const Core::ScreeSpan& scree) { return scree.End < vent.X && vent.X < scree.End + Reach; };
    return !vent.OnDeck() && std::ranges::any_of(profile.Screes(), ends);
}
}

TemplatePtr MouthOf(const Core::HazardSpan& vent, const Core::TrackProfile& profile, const BiomeProfile& look)
{
    return IsInCreek(vent, profile) ? look.Props->CreekPrefab : look.Props->BoardVentPrefab;
}

void FillCreek(Object& vent, const BiomeProfile& look)
{
    const MaterialLook& of = *look.Materials;
    const MaterialPtr& water = look.IzlandaR2Views && of.WaterMaterial ? of.WaterMaterial : of.FreshWaterMaterial;
    Object* const creek = vent.FindChild("Water");
    if (creek && water)
        TrackPropsView::ApplyRole(creek, water);
    else if (creek)
        creek->SetActive(false);
}

void SetMouth(Object& vent, const BiomeProfile& look)
{
    if (!look.Props->VentPrefab)
        return;
    if (auto* plain = vent.Get<MeshRenderer>())
        plain->SetEnabled(false);
    Object& mouth = look.Props->VentPrefab->Place(vent);
    mouth.Name = "Mouth";
    TrackPropsView::ApplyRole(&mouth, look.Materials->RockMaterial);
}

bool IsBelowDeck(const Core::TrackProfile& profile, float x)
{
    const float above = profile.HeightAt(x) + 0.5f;
    return std::ranges::any_of(profile.Ledges(),
                               [=](const Core::LedgeSpan& deck) { return deck.HasFloor(x) && deck.TopY > above; });
}

void KeepInSight(Object& mouth, const Core::HazardSpan& vent, const Core::TrackProfile& profile)
{
    constexpr float Depth = 0.5f; // it has to share the nearest lanes with runners
    if (!vent.OnDeck() && IsBelowDeck(profile, vent.X))
        mouth.SetLocal({vent.X, mouth.LocalPosition().Y, BeforeDecks}, {}, {1, 1, Depth});
}

bool AddSteam(Object& blade, const Core::HazardSpan& jet, const Core::TrackProfile& profile, const BiomeProfile& look)
{
    constexpr float Behind = 0.5f; // so that whoever is in it stays in sight
    auto* body = blade.Get<MeshRenderer>();
    if (!look.Materials->SteamMaterial || !body || !body->Mesh)
        return false;
    const bool lifts = jet.Kind == Core::HazardKind::Geyser;
    const Color32 color = lifts ? Water : IsInCreek(jet, profile) ? Creek : Sulphur;
    const Bounds& size = body->Mesh->GetBounds();
    const float radius = std::max(0.3f, 0.3f * size.Size().X);
    AddMesh(blade, "SoftJet", SteamFx::ColumnMesh(radius, size.Size().Y, color), look.Materials->SteamMaterial, false)
        .SetLocalPosition({size.Center().X, size.Min.Y, size.Center().Z + Behind});
    body->SetEnabled(!lifts); // what hurts keeps its outline
    return true;
}
}
