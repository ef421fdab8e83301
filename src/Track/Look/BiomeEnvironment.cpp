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
    Environment& air = scene.Environment;
    if (look->Air->Sky)
        air.Sky = look->Air->Sky;
    air.AmbientSky = look->Air->AmbientSky;
    air.AmbientEquator = look->Air->AmbientEquator;
    air.AmbientGround = look->Air->AmbientGround;
    air.HasFog = true;
    air.FogColor = look->Air->FogColor;
    air.FogStart = look->Air->FogStart;
    air.FogEnd = look->Air->FogEnd;
    SetGlobals(look->Air->EnvTint, look->Air->SnowCover, *look);
    if (sun)
    {
        sun->Color = look->Air->LightColor;
        sun->Intensity = look->Air->LightIntensity;
        sun->ShadowStrength = look->Air->ShadowStrength;
        sun->Owner().SetRotation(Quaternion::Euler(look->Air->LightEuler));
    }
    if (post && look->Air->Post)
        air.Post = look->Air->Post;
}

void Blend(const BiomeProfile* a, const BiomeProfile* b, float t, Scene& scene, Light* sun, const MaterialPtr& sky)
{
    if (!a || !b)
        return;
    t = Clamp01(t);
    Environment& air = scene.Environment;
    air.AmbientSky = Lerp(a->Air->AmbientSky, b->Air->AmbientSky, t);
    air.AmbientEquator = Lerp(a->Air->AmbientEquator, b->Air->AmbientEquator, t);
    air.AmbientGround = Lerp(a->Air->AmbientGround, b->Air->AmbientGround, t);
    air.HasFog = true;
    air.FogColor = Lerp(a->Air->FogColor, b->Air->FogColor, t);
    air.FogStart = Lerp(a->Air->FogStart, b->Air->FogStart, t);
    air.FogEnd = Lerp(a->Air->FogEnd, b->Air->FogEnd, t);
    SetGlobals(Lerp(a->Air->EnvTint, b->Air->EnvTint, t), Lerp(a->Air->SnowCover, b->Air->SnowCover, t),
               t < 0.5f ? *a : *b);
    if (sun)
    {
        sun->Color = Lerp(a->Air->LightColor, b->Air->LightColor, t);
        sun->Intensity = Lerp(a->Air->LightIntensity, b->Air->LightIntensity, t);
        sun->Owner().SetRotation(
            Slerp(Quaternion::Euler(a->Air->LightEuler), Quaternion::Euler(b->Air->LightEuler), t));
    }
    if (!sky || !a->Air->Sky || !b->Air->Sky)
        return;
    for (const char* name : {"_TopColor", "_HorizonColor", "_SunColor"})
        if (a->Air->Sky->Has(name) && b->Air->Sky->Has(name))
            sky->Set(name, Lerp(a->Air->Sky->GetColor(name), b->Air->Sky->GetColor(name), t));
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
