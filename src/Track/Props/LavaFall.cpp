/*
 * Pours lava onto the course while a hazard is active and gives warning before it.
 * LavaMaterials::Follow prepares the copies of the look's lava that FromCliff hangs on its meshes,
 * so it has to run first; FromModel instead takes the parts its template already has. Both end in
 * AddFoot, which makes the rings, glow and spray that Pose relies on. Pose, once a frame, turns
 * the hazard's state into one flow from 0 to 1, and ShowFlow and ShowFoot draw everything from
 * that and the warning.
 */
#include "Track/Props/LavaFall.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Particles.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Shapes/LavaShapes.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
namespace
{
constexpr float CliffLip = 5.4f; // of the cliff as it is made
// What moves has no dark crust yet: it is the brightest thing around.
constexpr Color Molten{1, 0.8f, 0.24f, 1}, Streaks{0.88f, 0.3f, 0.06f, 1};

// Of what the look's volcano throws up.
MaterialPtr SparksOf(const BiomeProfile& look)
{
    const TemplatePtr& sparks = look.Props->Sparks;
    const auto* const shown = sparks ? sparks->Sample().GetBelow<ParticleSystem>(Object::Which::All) : nullptr;
    return shown ? shown->GetMaterial() : nullptr;
}
}

void LavaMaterials::Follow(const BiomeProfile& look)
{
    const MaterialPtr source = look.Materials->LavaMaterial ? look.Materials->LavaMaterial : Material::Find("Lava");
    // As long as the source stays the same the copies do too, so calling this again costs little
    // and falls already built go on sharing them.
    if (source == Source)
        return;
    Source = source;
    // Copies are changed, not the source, which other things of the look may be drawn with.
    Fall = source->Copy(source->Name + "_Fall");
    Fall->Set("_UseUV", 1.0f);
    Fall->Set("_UVScale", Vec4{4.5f, 1.4f, 0, 0});
    Fall->Set("_FlowDir", Vec4{0, 1, 0, 0});
    Fall->Set("_CrustAmount", 0.95f);
    Fall->Set("_CrustColor", Streaks);
    Fall->Set("_HotColor", Molten);
    // Relative to the source, so a look with slower lava gets a slower fall as well.
    Fall->Set("_Speed", 2.6f * source->Values.GetFloat("_Speed"));
    Fall->Set("_Pulse", 0.1f);
    Pool = source->Copy(source->Name + "_Pool");
    Pool->Set("_Scale", 1.1f);
    // Copied from the pool after its scale is set, so that the flood has the same pattern size and
    // differs in crust and colours alone.
    Flood = Pool->Copy(source->Name + "_Flood");
    Flood->Set("_CrustAmount", 1.2f);
    Flood->Set("_CrustColor", Streaks);
    Flood->Set("_HotColor", Molten);
}

MaterialPtr EmbersOf(const BiomeProfile& look)
{
    const MaterialPtr& own = look.Materials->EmberMaterial;
    const MaterialPtr sparks = own ? nullptr : SparksOf(look);
    return own ? own : sparks ? sparks : Material::Find("course/Ember");
}

float LavaFall::SpoutHeight(const Core::HazardSpan& hazard, const Core::TrackProfile& profile, float ground)
{
    constexpr float OverDeck = 3.2f, Otherwise = 5.5f, Near = 2;
    const auto& decks = profile.Ledges();
    // Takes the first basalt arch that comes within 2 m of the hazard. With its top at 4 m and the
    // ground at 1 m lava comes out 6.2 m above its foot; without an arch it is 5.5 m.
    const auto arch = std::ranges::find_if(decks,
                                           [&](const Core::LedgeSpan& deck) {
                                               return deck.Kind == Core::DeckKind::BasaltArch &&
                                                      deck.Start - Near <= hazard.X && hazard.X <= deck.End + Near;
                                           });
    return arch == decks.end() ? Otherwise : arch->TopY + OverDeck - ground;
}

// The look must have a cliff prefab. _sheetY stays 0 here, as the sheet is placed by its foot.
LavaFall LavaFall::FromCliff(Object& root, const Core::HazardSpan& hazard, float height, const BiomeProfile& look,
                             const LavaMaterials& lava)
{
    LavaFall fall(root, hazard);
    fall._height = height;
    Object& cliff = look.Props->LavaCliffPrefab->Place(root);
    cliff.Name = "Cliff";
    // Stretched in height alone, so that its lip meets the top of the lava: a height of 8.1 m
    // scales it by 1.5.
    cliff.SetLocal({}, {}, {1, height / CliffLip, 1});
    AddMesh(root, "Pool", LavaShapes::PoolDisc(hazard.Radius), lava.Pool, false);
    AddMesh(root, "Tongue", LavaShapes::TongueMesh(height), lava.Fall, false);
    AddMesh(root, "Crust", LavaShapes::CrustMesh(hazard.Radius), Material::Find("course/Rock"));
    AddMesh(root, "Cracks", LavaShapes::CrackMesh(hazard.Radius), Material::Find("course/Signal"), false);

    Object& blade = root.AddChild("Blade"); // all that burns
    fall._sheet = &AddMesh(blade, "Sheet", LavaShapes::BraidMesh(height), lava.Fall, false);
    fall._flood = &AddMesh(blade, "Flood", LavaShapes::FloodMesh(hazard.Radius), lava.Flood, false);
    fall._flood->SetLocalPosition({0, 0, LavaShapes::FloodBackZ});
    fall._drip = &AddMesh(root, "Drip", LavaShapes::LipDrips(height), Material::Find("course/Hot"), false);
    fall.AddFoot(LavaShapes::LandZ, 0.45f, 1, look);
    return fall;
}

LavaFall LavaFall::FromModel(Object& root, const Core::HazardSpan& hazard, const BiomeProfile& look)
{
    LavaFall fall(root, hazard);
    fall._sheet = root.FindChild("Blade");
    fall._drip = root.FindChild("Drip");
    // The model's blade is placed by its middle, so the whole height is twice that. There is no
    // flood here, and ShowFlow skips it.
    fall._sheetY = hazard.CenterOffset(0);
    fall._height = 2 * fall._sheetY;
    fall.AddFoot(0, hazard.Radius + 0.3f, hazard.Radius, look);
    return fall;
}

void LavaFall::AddFoot(float z, float ringRadius, float sprayRadius, const BiomeProfile& look)
{
    const MeshPtr ring = LavaShapes::RingMesh(ringRadius);
    for (std::size_t i = 0; i < _rings.size(); ++i)
    {
        _rings[i] = &AddMesh(*_root, "Ring_" + std::to_string(i), ring, Material::Find("course/Signal"), false);
        _rings[i]->SetLocalPosition({0, 0.1f, z});
    }
    Object& air = _root->AddChild("Glow");
    air.SetLocalPosition({0, 1.4f, z - 0.6f});
    // Starts dark, like the spray with its rate of 0; ShowFoot and ShowFlow turn them up.
    _glow = &air.Add<Light>(Light::Kind::Point, Color{1, 0.55f, 0.2f, 1}, 0.0f, 7.0f);
    Object& foot = _root->AddChild("Spray");
    foot.SetLocalPosition({0, 0.15f, z - 0.6f}); // before the lava, not within
    const MaterialPtr sparks = SparksOf(look);
    _spray = &foot.Add<ParticleSystem>(sparks ? sparks : EmbersOf(look));
    ParticleSettings& s = _spray->Settings;
    s.Lifetime = {0.45f, 0.9f};
    s.Speed = {3, 6};
    s.Size = {0.12f, 0.28f};
    s.Gravity = 1.3f;
    s.From = {1, 0.75f, 0.3f, 1};
    s.To = {1, 0.4f, 0.12f, 1};
    s.Capacity = 120;
    s.Rate = 0;
    s.Shape = {.Angle = 32, .Radius = std::max(0.2f, sprayRadius)};
    s.ColorOver = {{{0, Color::White()}, {1, {1, 0.4f, 0.3f, 1}}}, {{0, 1}, {0.7f, 1}, {1, 0}}};
}

void LavaFall::Pose(std::int32_t tick)
{
    constexpr float PourSeconds = 0.35f, EndSeconds = 0.45f;
    constexpr float DripWay = 1.2f;
    constexpr float WarningShare = 0.6f;
    // The plain pointers below belong to the root's objects, so nothing may be touched once it is
    // gone.
    if (!_root)
        return;
    const bool isPouring = _hazard.Active(tick);
    const float seconds = Clock::Frame().GameDelta, time = TrackPropsView::SwayTime();
    // The first pose takes the state as it is: a fall first seen in the middle of its pour is
    // there in full instead of growing.
    if (std::exchange(_isNew, false))
        _flow = isPouring ? 1.0f : 0.0f;
    else
        _flow = Clamp01(_flow + (isPouring ? seconds / PourSeconds : -seconds / EndSeconds));
    const float warning = _hazard.Warning(tick);
    ShowFlow(isPouring);
    // A full warning stirs the foot to 0.6, so there is still a step up when the lava lands.
    ShowFoot(std::max(_flow, WarningShare * warning), time);
    if (_drip)
    {
        TrackPropsView::Show(*_drip, warning > 0);
        // Slides down 1.2 m and starts again at the top.
        _drip->SetLocalPosition({0, -std::fmod(3 * time, DripWay), 0});
    }
}

// It grows down from where it comes out, and when it ends the last of it drops.
void LavaFall::ShowFlow(bool isPouring) const
{
    constexpr float SprayRate = 70, Least = 0.001f;
    const bool isThere = _flow > 0.02f;
    // Keeps the scale above zero, even while the sheet is hidden.
    const float part = std::max(_flow, Least);
    if (_sheet)
    {
        TrackPropsView::Show(*_sheet, isThere);
        // While pouring, the top stays at the spout; afterwards the foot stays on the ground. With
        // a height of 5 m, _sheetY 0 and a flow of 0.4, the sheet covers 3 to 5 m on the way in
        // and 0 to 2 m on the way out.
        _sheet->SetLocal({0, _sheetY * part + (isPouring ? (1 - _flow) * _height : 0), 0}, {}, {1, part, 1});
    }
    if (_flood)
    {
        TrackPropsView::Show(*_flood, isThere);
        // Grows in depth only, away from the back edge where FromCliff put its origin.
        _flood->SetLocalScale({1, 1, part});
    }
    _spray->Settings.Rate = SprayRate * _flow;
}

// The pool stirs and glows before lava comes: whoever runs below a deck doesn't see the drops.
void LavaFall::ShowFoot(float stir, float time) const
{
    constexpr float GlowIntensity = 2.4f;
    for (std::size_t i = 0; i < _rings.size(); ++i)
    {
        // The two rings are half a cycle apart, so one is midway, at size 1.1, when the other
        // starts anew at 0.35.
        const float spread = Fraction(0.75f * time + static_cast<float>(i) / static_cast<float>(_rings.size()));
        const float size = 0.35f + 1.5f * spread;
        TrackPropsView::Show(*_rings[i], stir > 0.05f);
        _rings[i]->SetLocalScale({size, 1, size});
    }
    _glow->Intensity = stir > 0.05f ? GlowIntensity * stir : 0; // only a few lights can shine at once
}
}
