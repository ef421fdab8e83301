#include "Race/RaceWarmup.h"

#include <algorithm>

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/DrawAhead.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Services/PerfProbe.h"

namespace Tornik::Race::RaceWarmup
{
namespace
{
// What comes into a race only later: oil and a face that was hit, a rock and a sled, a missile's smoke, light, a ghost.
void ShowLateMaterials(Object& eye)
{
    Object& late = eye.AddChild("Late");
    late.SetLocalPosition({0, 0, 8});
    MeshData shape = Shapes::Card(0.1f, 0.1f);
    const auto card = std::make_shared<Mesh>("Late", shape);
    for (const char* const material : {"Oil", "Rock", "Steam", "Glow"})
        late.Add<MeshRenderer>(card, Material::Find(material)).CastsShadows = false;
    shape.Bones.resize(shape.Positions.size());
    shape.BindPoses.resize(1);
    const auto skin = std::make_shared<Mesh>("LateSkin", std::move(shape));
    late.Add<SkinnedRenderer>(skin, Material::Find("Ghost"), std::vector{Ref<Object>(&late)}).CastsShadows = false;
}
}

void Run(const Camera* main, const Core::TrackProfile& track)
{
    constexpr float Step = 45; // metres
    if (!main)
        return;
    const Object& from = main->Owner();
    Object& object = from.Scene().Add("RaceWarmupCamera");
    auto& camera = object.Add<Camera>();
    camera.SetEnabled(false);
    camera.FieldOfView = main->FieldOfView;
    camera.Near = main->Near;
    camera.Far = main->Far;
    camera.ClearsTo = main->ClearsTo;
    camera.Background = main->Background;
    camera.Layers = main->Layers;
    object.SetRotation(from.Rotation());
    ShowLateMaterials(object);
    const float height = from.Position().Y - track.HeightAt(std::clamp(from.Position().X, 0.0f, track.Length()));
    for (float x = 0; x <= track.Length() + Step; x += Step)
    {
        object.SetPosition({x, height + track.HeightAt(std::min(x, track.Length())), from.Position().Z});
        DrawAhead(camera);
    }
    Services::PerfProbe::MarkWarmupFrame(); // the last one: others go by while a race loads
    object.Destroy();
}
}
