#include "Race/RaceWarmup.h"

#include <algorithm>

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/DrawAhead.h"
#include "Engine/Scene/Scene.h"
#include "Services/PerfProbe.h"

namespace Tornik::Race::RaceWarmup
{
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
