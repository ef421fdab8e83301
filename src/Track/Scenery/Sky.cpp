#include "Track/Scenery/Sky.h"

#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/TrackPropsView.h"

namespace Tornik::Track::Sky
{
namespace
{
constexpr float CloudSpacing = 34;
constexpr float CloudDrift = 0.5f; // metres per second
constexpr float FlyerDrift = 2.6f;
constexpr float WrapMargin = 20; // beyond the land: what drifts out comes in again at the start

// Moves what it is given along the course, round and round.
class Drift final : public Component
{
public:
    explicit Drift(const Scenery& scenery) : _s(scenery) {}

    void AddCloud(Object& cloud, Object* shadow)
    {
        _clouds.push_back({&cloud, shadow});
        if (shadow)
            ShadeBelow(cloud, *shadow);
    }
    void AddFlyer(Object& flyer, float phase) { _flyers.push_back({&flyer, phase}); }

    void Frame() override
    {
        const FrameTime& time = Clock::Frame();
        for (const auto& [cloud, shadow] : _clouds)
        {
            if (!cloud)
                continue;
            Advance(*cloud, CloudDrift * time.GameDelta);
            if (shadow)
                ShadeBelow(*cloud, *shadow);
        }
        const auto now = static_cast<float>(std::fmod(time.Game, 1000 * 2 * static_cast<double>(Pi)));
        for (const auto& [flyer, phase] : _flyers)
        {
            if (!flyer)
                continue;
            Advance(*flyer, FlyerDrift * time.GameDelta);
            Scenery::Move(*flyer, {0, 0.24f * time.GameDelta * std::sin(1.7f * now + phase), 0});
            flyer->SetLocalRotation(Quaternion::Euler(0, 0, 8 * std::sin(5 * now + phase)));
        }
    }

private:
    void Advance(Object& object, float by) const
    {
        Vec3 at = object.LocalPosition();
        at.X += by;
        if (at.X > _s.To + WrapMargin)
            at.X = _s.From - WrapMargin;
        object.SetLocalPosition(at);
    }
    void ShadeBelow(const Object& cloud, Object& shadow) const
    {
        constexpr float Ahead = 2; // the sun stands behind
        const Vec3 at = cloud.LocalPosition();
        shadow.SetLocalPosition(_s.P(at.X + Ahead, std::min(at.Z, _s.ApronFar() - 2), 0.12f));
    }

    struct Cloud
    {
        Ref<Object> Of;
        Ref<Object> Shadow;
    };
    struct Flyer
    {
        Ref<Object> Of;
        float Phase;
    };
    const Scenery& _s;
    std::vector<Cloud> _clouds;
    std::vector<Flyer> _flyers;
};

Drift& DriftOf(Scenery& s)
{
    Drift* const known = s.Clouds.Get<Drift>();
    return known ? *known : s.Clouds.Add<Drift>(s);
}

bool CloudOverFarMark(const Scenery& s, float x)
{
    constexpr float Reach = 100;
    if (!s.Look.Air->FarMarkClearSky)
        return false;
    const float nearest = s.Look.Air->FarMarkMinDepth > 0 ? s.Look.Air->FarMarkMinDepth : 100;
    for (std::size_t i = 0; i < std::min(s.Look.LandmarkAt.size(), s.Look.LandmarkDepth.size()); ++i)
        if (s.Look.LandmarkDepth[i] >= nearest && std::abs(x - s.Look.LandmarkAt[i] * s.LevelLength) < Reach)
            return true;
    return false;
}

Object* PlaceCloudShadow(Scenery& s, float cloudScale)
{
    const TemplatePtr& blob = s.GroundBlob();
    if (!s.Look.Air->CloudShadows || s.FarOnly || !blob)
        return nullptr;
    Object& shadow = blob->Place(s.Clouds);
    shadow.SetLocalScale({4.2f * cloudScale, 1, 2.4f * cloudScale});
    return &shadow;
}

// What the camera's place along the course does to the air.
class CourseAir final : public Component
{
public:
    explicit CourseAir(const Scenery& scenery) : _s(scenery) {}

    void Frame() override
    {
        const Camera* const camera = Camera::Main();
        if (!camera)
            return;
        const float part = Clamp01(camera->Owner().Position().X / _s.LevelLength);
        ShaderGlobals::Set("_TornikTrackT", part);
        SetDusk(DuskAt(_s.Look, part));
        if (_s.Look.Air->FogClearFrom > 0)
            SetFog(camera->Owner(), ClearAt(_s.Look, part));
    }

private:
    void SetDusk(float dusk)
    {
        ShaderGlobals::Set("_TornikDusk", dusk);
        if (_s.Look.Air->DuskFrom <= 0)
            return;
        ShaderGlobals::Set("_TornikEnvTint", Lerp(_s.Look.Air->EnvTint, _s.Look.Air->DuskTint, dusk));
        if (!_sun)
            _sun = FindSun();
        if (_sun)
            _sun->Intensity = Lerp(_s.Look.Air->LightIntensity, _s.Look.Air->DuskIntensity, dusk);
    }

    void SetFog(Object& camera, float clear)
    {
        constexpr float ClearStart = 120, ClearEnd = 560;
        Environment& air = Owner().Scene().Environment;
        air.FogStart = Lerp(_s.Look.Air->FogStart, ClearStart, clear);
        air.FogEnd = Lerp(_s.Look.Air->FogEnd, ClearEnd, clear);
        FadeWeather(camera, 1 - clear);
    }

    void FadeWeather(const Object& camera, float share) const
    {
        const TemplatePtr& weather = _s.Look.Air->WeatherPrefab;
        Object* const shown = weather ? camera.FindChild(weather->Name) : nullptr;
        if (!shown)
            return;
        for (MeshRenderer* const flakes : shown->GetAllBelow<MeshRenderer>())
        {
            Color color = flakes->GetMaterial()->GetColor("_BaseColor");
            color.A *= share;
            flakes->Properties.Set("_BaseColor", color);
        }
    }

    [[nodiscard]] Light* FindSun() const
    {
        Scene& scene = Owner().Scene();
        if (scene.Environment.Sun)
            return scene.Environment.Sun.Get();
        for (int i = 0; i < scene.RootCount(); ++i)
            for (Light* light : scene.Root(i).GetAllBelow<Light>())
                if (light->Is == Light::Kind::Sun)
                    return light;
        return nullptr;
    }

    const Scenery& _s;
    Ref<Light> _sun;
};
}

float ClearAt(const BiomeProfile& look, float part)
{
    return look.Air->FogClearFrom > 0 ? SmoothStep((part - look.Air->FogClearFrom) / 0.06f) : 0;
}

float DuskAt(const BiomeProfile& look, float part)
{
    return look.Air->DuskFrom > 0 ? SmoothStep((part - look.Air->DuskFrom) / std::max(0.01f, 1 - look.Air->DuskFrom))
                                  : 0;
}

void WatchAir(Scenery& s)
{
    if (s.Track)
        s.Clouds.Add<CourseAir>(s);
}

void PlaceClouds(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    if (look.Air->Clouds.empty() || look.Air->ClearSky)
        return;
    const bool isHigh = look.IstanbulCity || look.Air->HighClouds;
    for (float x = s.From; x < s.To;)
    {
        const TemplatePtr what = s.Pick(look.Air->Clouds);
        if (what && !CloudOverFarMark(s, x))
        {
            const float up = s.Next01();
            const float back = s.Next01();
            const float scale = (1.6f + 1.4f * s.Next01()) * (isHigh ? 2.6f : 1);
            Object& cloud = what->Place(s.Clouds);
            const float base = s.Height(x);
            cloud.SetLocal(isHigh ? Vec3{x, base + 46 + 14 * up, 100 + 40 * back}
                                  : Vec3{x, base + 10 + 7 * up, 18 + 26 * back},
                           {}, {scale, scale, scale});
            TrackPropsView::ApplyRole(&cloud, look.Materials->CloudMaterial);
            Scenery::NoShadows(cloud);
            DriftOf(s).AddCloud(cloud, PlaceCloudShadow(s, scale));
        }
        x += CloudSpacing * (0.7f + 0.6f * s.Next01()) * (isHigh ? 2 : 1);
    }
}

void PlaceFlyers(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    if (look.Air->Flyers.empty())
        return;
    const bool isSparse = look.Air->FlyerGap > 0;
    for (float x = s.From + 40 * s.Next01(); x < s.To;)
    {
        const float chance = s.Next01();
        const int count = isSparse ? (chance < 0.3f ? 2 : 1) : static_cast<int>(3 * chance) + 1;
        const Vec2 apart = isSparse ? Vec2{9, 2.5f} : Vec2{2.4f, 0.7f};
        for (int i = 0; i < count; ++i)
        {
            const TemplatePtr what = s.Pick(look.Air->Flyers);
            const float up = s.Next01();
            const float back = s.Next01();
            const float scale = (0.8f + 0.5f * s.Next01()) * look.Air->FlyerScale;
            const float phase = 2 * Pi * s.Next01();
            if (!what)
                continue;
            const Vec2 by = apart * static_cast<float>(i);
            Object& flyer = what->Place(s.Clouds);
            flyer.SetLocal({x + by.X, s.Height(x) + 6.5f + 4 * up + by.Y, 16 + 22 * back}, {}, {scale, scale, scale});
            if (look.IstanbulCity || look.AlpsRoutes || look.Air->GullNoShadow)
                Scenery::NoShadows(flyer);
            DriftOf(s).AddFlyer(flyer, phase);
        }
        const float room = s.Next01();
        x += isSparse ? look.Air->FlyerGap * (1 + room) : 55 + 70 * room;
    }
}

void PlaceLightPools(Scenery& s)
{
    constexpr float Width = 6.2f, Depth = 4.2f;
    constexpr float Before = 0.6f; // the lamp
    constexpr float Lift = 0.1f;   // over the ground's relief
    constexpr int Parts = 6;
    if (!s.Look.Air->LightPoolMaterial)
        return;
    const int count = s.Static.ChildCount(); // those that follow are pools
    for (int i = 0; i < count; ++i)
    {
        const Object& lamp = s.Static.Child(i);
        if (lamp.IsDestroyed() || !IsAlso(lamp, "lamp"))
            continue;
        const Vec3 at = lamp.LocalPosition() - Vec3{0, 0, Before};
        const float ground = s.GroundHeight(at.X, at.Z);
        MeshData pool = Shapes::Plane(Width, Depth, Parts);
        for (Vec3& point : pool.Positions) // a flat one would lie in the snow
            point.Y = s.GroundHeight(at.X + point.X, std::max(at.Z + point.Z, Scenery::ApronNear)) - ground + Lift;
        Object& light = s.Static.AddChild("LightPool");
        light.SetLocalPosition({at.X, ground, at.Z});
        auto& renderer = light.Add<MeshRenderer>(std::make_shared<Mesh>("LightPool", std::move(pool)),
                                                 s.Look.Air->LightPoolMaterial);
        renderer.CastsShadows = renderer.ReceivesShadows = false;
    }
}
}
