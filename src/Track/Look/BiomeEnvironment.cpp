#include "Track/Look/BiomeEnvironment.h"

#include "Engine/Render/Light.h"
#include "Track/Look/AirField.h"
#include "Track/Look/BiomeProfile.h"

namespace Tornik::Track::BiomeEnvironment
{
namespace
{
void SetGlobals(Color tint, Color snow, const BiomeProfile& edge)
{
    ShaderGlobals::Set("_TornikEnvTint", tint);
    ShaderGlobals::Set("_TornikSnow", snow);
    ShaderGlobals::Set("_TornikEdgeFade", Vec4{edge.EdgeFadeStart, edge.EdgeFadeEnd, 0, 0});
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
    if (look->Sky)
        air.Sky = look->Sky;
    air.AmbientSky = look->AmbientSky;
    air.AmbientEquator = look->AmbientEquator;
    air.AmbientGround = look->AmbientGround;
    air.HasFog = true;
    air.FogColor = look->FogColor;
    air.FogStart = look->FogStart;
    air.FogEnd = look->FogEnd;
    SetGlobals(look->EnvTint, look->SnowCover, *look);
    if (sun)
    {
        sun->Color = look->LightColor;
        sun->Intensity = look->LightIntensity;
        sun->ShadowStrength = look->ShadowStrength;
        sun->Owner().SetRotation(Quaternion::Euler(look->LightEuler));
    }
    if (post && look->Post)
        air.Post = look->Post;
}

void Blend(const BiomeProfile* a, const BiomeProfile* b, float t, Scene& scene, Light* sun, const MaterialPtr& sky)
{
    if (!a || !b)
        return;
    t = Clamp01(t);
    Environment& air = scene.Environment;
    air.AmbientSky = Lerp(a->AmbientSky, b->AmbientSky, t);
    air.AmbientEquator = Lerp(a->AmbientEquator, b->AmbientEquator, t);
    air.AmbientGround = Lerp(a->AmbientGround, b->AmbientGround, t);
    air.HasFog = true;
    air.FogColor = Lerp(a->FogColor, b->FogColor, t);
    air.FogStart = Lerp(a->FogStart, b->FogStart, t);
    air.FogEnd = Lerp(a->FogEnd, b->FogEnd, t);
    SetGlobals(Lerp(a->EnvTint, b->EnvTint, t), Lerp(a->SnowCover, b->SnowCover, t), t < 0.5f ? *a : *b);
    if (sun)
    {
        sun->Color = Lerp(a->LightColor, b->LightColor, t);
        sun->Intensity = Lerp(a->LightIntensity, b->LightIntensity, t);
        sun->Owner().SetRotation(Slerp(Quaternion::Euler(a->LightEuler), Quaternion::Euler(b->LightEuler), t));
    }
    if (!sky || !a->Sky || !b->Sky)
        return;
    for (const char* name : {"_TopColor", "_HorizonColor", "_SunColor"})
        if (a->Sky->Has(name) && b->Sky->Has(name))
            sky->Set(name, Lerp(a->Sky->GetColor(name), b->Sky->GetColor(name), t));
    air.Sky = sky;
}

Object* SpawnWeather(const BiomeProfile* look, Object* camera)
{
    if (!look || !look->WeatherPrefab || !camera)
        return nullptr;
    AirField::Define();
    Object& weather = look->WeatherPrefab->Place(*camera);
    weather.SetLocal({0, 9, 12}, {}, weather.LocalScale());
    return &weather;
}
}
