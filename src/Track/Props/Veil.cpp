#include "Track/Props/Veil.h"

#include <utility>

#include "Engine/Render/Renderer.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/SteamFx.h"
#include "Track/Props/TrackPropsView.h"

namespace Tornik::Track::Veil
{
namespace
{
constexpr float RisesOver = 9, ThinsOver = 14; // ticks

void SetCover(Object& veil, float cover)
{
    static const PropertyId baseColor = "_BaseColor";
    veil.Get<MeshRenderer>()->Properties.Set(baseColor, Color{1, 1, 1, cover});
}
}

MeshPtr Cloud(const BiomeProfile& look, float length, float height, Color32 color)
{
    const Color& air = look.Air->FogColor;
    return SteamFx::CloudMesh(length, height, Mix(color, ToColor32(air), 0.35f * air.A));
}

void Add(Object& to, MeshPtr cloud)
{
    to.Add<MeshRenderer>(std::move(cloud), Material::Find("Steam")).CastsShadows = false;
    SetCover(to, 0); // takes the memory for it before the race
}

void Pose(Object& veil, float since, std::int32_t period)
{
    const auto cycle = static_cast<float>(period);
    if (since >= cycle - RisesOver)
        since -= cycle;
    else if (since < -RisesOver)
        since += cycle;
    const float risen = Clamp01(1 + since / RisesOver), thinned = Clamp01(since / ThinsOver);
    const float cover = SmoothStep(2 * risen) * (1 - SmoothStep(thinned));
    TrackPropsView::Show(veil, cover > 0);
    if (cover <= 0)
        return;
    veil.SetLocalScale(0.45f + 0.55f * SmoothStep(risen) + 0.25f * thinned);
    SetCover(veil, cover);
}
}
