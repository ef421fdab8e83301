#include "Trials/Shows/LandShow.h"

#include <algorithm>
#include <array>
#include <vector>

#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/BackdropView.h"
#include "Track/Scenery/GroundLook.h"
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
constexpr float HillShare = 0.4f; // of their height
constexpr float PeakShare = 0.62f;
constexpr float Length = 90; // of the land, metres
constexpr float Width = 56;  // of what is seen where the sights stand,
constexpr float Row = 17;    // so deep
constexpr float SightY = -0.3f;
constexpr float MeadowDepth = 60;
constexpr float MeadowEnd = 12; // below the scenery's own ground

// What tells a world at first sight, from left to right. Each has a place of its own in a row behind the road; those
// with a depth lie on the water or far away.
struct Sight
{
    const char* Object;
    float Z = Row; // metres
};
const std::vector<Sight>& SightsOf(std::int32_t world)
{
    static const std::array<std::vector<Sight>, 5> Worlds = {{
        {{"alps/Barn_Red"},
         {"alps/Q_Haystack", 12},
         {"alps/Hutte_A", 20},
         {"stages/Matterhorn", 500},
         {"alps/Q_Haystack", 11},
         {"alps/Barn_Red", 23},
         {"alps/Hutte_A", 15},
         {"alps/Q_Haystack", 12},
         {"alps/Barn_Red", 18}},
        {{"north/RovEv"},
         {"north/Cabin", 14},
         {"north/KvlRorbu", 12},
         {"north/Cabin", 12},
         {"north/RovEv", 15},
         {"north/Cabin", 14}},
        {{"sea/House_Cyclades"},
         {"sea/Q_BoatSailA", 48},
         {"sea/House_BlueDome"},
         {"sea/House_Riviera", 20},
         {"sea/Q_BoatGuletA", 44},
         {"sea/House_Bodrum", 15},
         {"sea/House_Cyclades", 19},
         {"sea/Q_BoatSailA", 52}},
        {{"iceland/TurfFarm"},
         {"iceland/Basalt", 22},
         {"iceland/IronHouse", 15},
         {"iceland/Basalt", 16},
         {"iceland/RoundBarn", 19},
         {"iceland/TurfFarm", 14},
         {"iceland/Basalt", 24}},
        {{"istanbul/IstanbulEv_B"},
         {"istanbul/Ayasofya", 300},
         {"istanbul/Pera_C", 15},
         {"istanbul/IstanbulEv_D", 26},
         {"istanbul/Yali_A", 18},
         {"istanbul/IstanbulEv_B", 15},
         {"istanbul/Yali_B", 17},
         {"istanbul/Pera_C", 16}},
    }};
    return Worlds[static_cast<std::size_t>(world)];
}

void AddSights(Object& stage, std::int32_t world)
{
    const auto& sights = SightsOf(world);
    const float room = Width / static_cast<float>(sights.size());
    for (std::size_t i = 0; i < sights.size(); ++i)
        if (const auto thing = Template::Find(sights[i].Object))
        {
            const float seed = static_cast<float>(i) + static_cast<float>(world) * 10;
            const float place = (static_cast<float>(i) + 0.3f + 0.4f * Hash(seed)) * room - Width / 2;
            const float x = place * (sights[i].Z + Distance) / (Row + Distance); // where the camera sees it there
            Object& placed = thing->Place(stage);
            placed.SetLocal({x, sights[i].Z > 40 ? -1.4f : SightY, sights[i].Z},
                            Quaternion::Euler(0, 40 * (Hash(seed + 0.5f) - 0.5f), 0) * placed.LocalRotation(),
                            placed.LocalScale());
        }
}

// The ground in front, with soft patches: the road lies here, so it is calm.
void AddMeadow(Object& stage, const Track::BiomeProfile& look)
{
    MeshData ground = Shapes::Box({3 * Length, 1, MeadowDepth});
    Shapes::Paint(ground, look.Ground->Apron);
    Object& meadow = stage.AddChild("Meadow");
    meadow.SetLocalPosition({0, -0.45f, MeadowEnd - MeadowDepth / 2});
    meadow.Add<MeshRenderer>(std::make_shared<Mesh>("Meadow", std::move(ground)), look.Materials->ApronMaterial);

    const MaterialPtr material = look.Materials->ApronMaterial;
    for (int i = 0; i < 46; ++i)
    {
        const float seed = static_cast<float>(i) * 1.7f;
        MeshData patch = Shapes::Cylinder(1, 1, 0.02f, 28);
        const Color other = Lerp(look.Ground->Apron, look.Ground->ApronAlt.WithAlpha(1), 0.25f + 0.5f * Hash(seed + 4));
        Shapes::Paint(patch, other);
        Object& placed = stage.AddChild("Patch");
        placed.SetLocal({(Hash(seed) - 0.5f) * Length, 0.05f + 0.002f * static_cast<float>(i), 2 - 30 * Hash(seed + 1)},
                        {}, {1.6f + 2.6f * Hash(seed + 2), 1, 0.8f + 1.2f * Hash(seed + 3)});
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
    Object& land = Owner().AddChild("Land");
    land.SetLocalPosition({-Length / 2, 0, 0});
    auto& backdrop = land.Add<Track::BackdropView>();
    backdrop.Biome = &land.Add<Track::BiomeView>();
    backdrop.Profile = world->Biome();
    backdrop.Sun = &Owner().AddChild("Sun").Add<Light>();
    backdrop.Length = Length;
    _built = backdrop.Built.Subscribe([this, &land] { FitToLens(land); });
    AddMeadow(Owner(), look);
    AddSights(Owner(), std::clamp(_world, 0, 4));

    auto& camera = Owner().AddChild("Camera").Add<Camera>();
    camera.IsMain = true;
    camera.FieldOfView = FieldOfView;
    camera.Owner().SetLocal({0, Height, -Distance}, Quaternion::Euler(Pitch, 0, 0));
}

// It would bring all fog there is before the land, and fill the sky with hills.
void LandShow::FitToLens(Object& land) const
{
    Environment& air = Owner().Scene().Environment;
    air.FogStart += Distance;
    air.FogEnd += Distance + 40;
    for (const auto& [name, height] :
         {std::pair("HillsMid", HillShare), {"HillsFar", HillShare}, {"Peaks", PeakShare}, {"FarForest", 0.0f}})
        if (Object* const part = land.Find(name))
        {
            part->SetLocalScale({1, height, 1});
            part->SetActive(height > 0);
        }
}
}
