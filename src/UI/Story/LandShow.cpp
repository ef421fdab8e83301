#include "UI/Story/LandShow.h"

#include <cmath>

#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Track/BiomeEnvironment.h"
#include "Track/BiomeView.h"
#include "Track/CourseShades.h"
#include "UI/Story/StoryPlace.h"

namespace Tornik::UI
{
using Track::Hash;

namespace
{
// From far away through a long lens, so that things at the edges stand as straight as those in the middle.
constexpr float FieldOfView = 16; // degrees
constexpr float Distance = 46;    // metres to where the road will lie
constexpr float Height = 6.5f;
constexpr float Pitch = 4.4f;
constexpr float RidgeShare = 0.5f; // of their height
constexpr float PeakShare = 0.34f;
constexpr float Length = 90; // of the land, metres
constexpr float MeadowDepth = 60;
constexpr float MeadowEnd = 12; // below the scenery's own ground

// The ground in front, with soft patches: the road lies here, so it is calm.
void AddMeadow(Object& stage, const Track::BiomeProfile& look)
{
    MeshData ground = Shapes::Box({3 * Length, 1, MeadowDepth});
    Shapes::Paint(ground, look.Apron);
    Object& meadow = stage.AddChild("Meadow");
    meadow.SetLocalPosition({0, -1.02f, MeadowEnd - MeadowDepth / 2});
    meadow.Add<MeshRenderer>(std::make_shared<Mesh>("Meadow", std::move(ground)), look.ApronMaterial);

    const MaterialPtr material = look.ApronMaterial;
    for (int i = 0; i < 46; ++i)
    {
        const float seed = static_cast<float>(i) * 1.7f;
        MeshData patch = Shapes::Cylinder(1, 1, 0.02f, 28);
        const Color other = Lerp(look.Apron, look.ApronAlt.WithAlpha(1), 0.25f + 0.5f * Hash(seed + 4));
        Shapes::Paint(patch, other);
        Object& placed = stage.AddChild("Patch");
        placed.SetLocal(
            {(Hash(seed) - 0.5f) * Length, -0.52f + 0.002f * static_cast<float>(i), 2 - 30 * Hash(seed + 1)}, {},
            {1.6f + 2.6f * Hash(seed + 2), 1, 0.8f + 1.2f * Hash(seed + 3)});
        auto& renderer = placed.Add<MeshRenderer>(std::make_shared<Mesh>("Patch", std::move(patch)), material);
        renderer.CastsShadows = false;
    }
}
}

void LandShow::Started()
{
    const auto* const world = StoryPlace::DefinitionOf(_world);
    if (!world || !world->Biome())
        return;
    const Track::BiomeProfile& look = *world->Biome();
    auto& sun = Owner().AddChild("Sun").Add<Light>();
    Track::BiomeEnvironment::Apply(&look, Owner().Scene(), &sun, false);
    Environment& air = Owner().Scene().Environment;
    air.FogStart += Distance;
    air.FogEnd += Distance + 40;

    Object& land = Owner().AddChild("Land");
    land.SetLocalPosition({-Length / 2, 0, 0});
    auto& scenery = land.Add<Track::BiomeView>();
    scenery.ApplyBiome(world->Biome());
    scenery.BuildBackdrop(Length, false);
    AddMeadow(Owner(), look);
    // Such a lens would fill the sky with them.
    for (const auto* const part : land.GetAllBelow<MeshRenderer>())
        if (const std::string& name = part->Owner().Name; name == "Ridge" || name == "Peaks")
            part->Owner().SetLocalScale({1, name == "Ridge" ? RidgeShare : PeakShare, 1});

    auto& camera = Owner().AddChild("Camera").Add<Camera>();
    camera.IsMain = true;
    camera.FieldOfView = FieldOfView;
    camera.Owner().SetLocal({0, Height, -Distance}, Quaternion::Euler(Pitch, 0, 0));
}
}
