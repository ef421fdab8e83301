#include "Track/Look/BiomeEnvironment.h"

#include "Engine/Render/Light.h"
#include "Track/Look/AirField.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/BiomeProfile.h"

namespace Tornik::Track::BiomeEnvironment
{
namespace
{
void SetGlobals(Color tint, Color snow, const BiomeProfile& edge)
{
    ShaderGlobals::Set("_TornikEnvTint", tint);
    ShaderGlobals::Set("_TornikSnow", snow);
    ShaderGlobals::Set("_TornikEdgeFade", Vec4{edge.Air->EdgeFadeStart, edge.Air->EdgeFadeEnd, 0, 0});
}
}

Light& AddSun(Object& sun)
{
    sun.SetLocalRotation(Quaternion::Euler(44, -38, 0));
    return sun.Add<Light>(Light::Kind::Sun, Color::FromHex(0xFFF4DC), 1.15f);
}

void Apply(const BiomeProfile* look, Scene& scene, Light* sun, bool post)
{
    if (!look)
        return;
    const AirLook& own = *look->Air;
    Environment& air = scene.Environment;
    if (own.Sky)
        air.Sky = own.Sky;
    air.AmbientSky = own.AmbientSky;
    air.AmbientEquator = own.AmbientEquator;
    air.AmbientGround = own.AmbientGround;
    air.HasFog = true;
    air.FogColor = own.FogColor;
    air.FogStart = own.FogStart;
    air.FogEnd = own.FogEnd;
    SetGlobals(own.EnvTint, own.SnowCover, *look);
    if (sun)
    {
        sun->Color = own.LightColor;
        sun->Intensity = own.LightIntensity;
        sun->ShadowStrength = own.ShadowStrength;
        sun->Owner().SetRotation(Quaternion::Euler(own.LightEuler));
    }
    if (post && own.Post)
        air.Post = own.Post;
}

void Blend(const BiomeProfile* a, const BiomeProfile* b, float t, Scene& scene, Light* sun, const MaterialPtr& sky)
{
    if (!a || !b)
        return;
    const AirLook &from = *a->Air, &to = *b->Air;
    t = Clamp01(t);
    Environment& air = scene.Environment;
    air.AmbientSky = Lerp(from.AmbientSky, to.AmbientSky, t);
    air.AmbientEquator = Lerp(from.AmbientEquator, to.AmbientEquator, t);
    air.AmbientGround = Lerp(from.AmbientGround, to.AmbientGround, t);
    air.HasFog = true;
    air.FogColor = Lerp(from.FogColor, to.FogColor, t);
    air.FogStart = Lerp(from.FogStart, to.FogStart, t);
    air.FogEnd = Lerp(from.FogEnd, to.FogEnd, t);
    SetGlobals(Lerp(from.EnvTint, to.EnvTint, t), Lerp(from.SnowCover, to.SnowCover, t), t < 0.5f ? *a : *b);
    if (sun)
    {
        sun->Color = Lerp(from.LightColor, to.LightColor, t);
        sun->Intensity = Lerp(from.LightIntensity, to.LightIntensity, t);
        sun->Owner().SetRotation(Slerp(Quaternion::Euler(from.LightEuler), Quaternion::Euler(to.LightEuler), t));
    }
    if (!sky || !from.Sky || !to.Sky)
        return;
    for (const char* name : {"_TopColor", "_HorizonColor", "_SunColor"})
        if (from.Sky->Has(name) && to.Sky->Has(name))
            sky->Set(name, Lerp(from.Sky->GetColor(name), to.Sky->GetColor(name), t));
    air.Sky = sky;
}

Object* SpawnWeather(const BiomeProfile* look, Object* camera)
{
    if (!look || !look->Air->WeatherPrefab || !camera)
        return nullptr;
    AirField::Define();
    Object& weather = look->Air->WeatherPrefab->Place(*camera);
    weather.SetLocal({0, 9, 12}, {}, weather.LocalScale());
    return &weather;
}
}
