/*
 * Puts buoys, sailing boats and swimmers on the sea and keeps the buoys, boats and a school of
 * dolphins moving. The placing functions only create objects under s.Life; Wake then adds a
 * component there that picks out buoys and sails by name. Boats must therefore be placed before
 * Wake is called. Swimmers are placed but not moved from here.
 */
#include "Track/Scenery/Life/SeaLife.h"

#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Track/Scenery/Life/LifeLook.h"
#include "Track/Scenery/Water/Sea.h"
#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track::SeaLife
{
namespace
{
// The names begin like the sea's own: what floats is never set down on land to clear the view of an item box.
constexpr const char* BuoyName = "SeaBuoy";
constexpr const char* SailName = "SeaSail";

// The Y of place counts from the sea's level at that X, not from zero. The name matters, as Waves
// later searches by it.
Object& PlaceInSea(Scenery& s, const Template& what, const char* name, Vec3 place, float turn, float scale)
{
    Object& thing = what.Place(s.Life);
    thing.Name = name;
    thing.SetLocal({place.X, WaterScenery::SeaLevel(s, place.X) + place.Y, place.Z}, Quaternion::Euler(0, turn, 0),
                   Vec3::One() * scale);
    Scenery::NoShadows(thing);
    return thing;
}

class Waves final : public Component
{
public:
    explicit Waves(Scenery& s) : _s(s)
    {
        for (int i = 0; i < s.Life.ChildCount(); ++i)
        {
            Object& thing = s.Life.Child(i);
            const bool isBuoy = thing.Name == BuoyName;
            // Destroyed children can still be in the list and are passed over. Plain pointers are
            // kept, so what is found here has to outlive this component.
            if (!thing.IsDestroyed() && (isBuoy || thing.Name == SailName))
                (isBuoy ? _buoys : _sails).push_back({&thing, thing.LocalPosition()});
        }
        for (int i = 0; i < Dolphins && s.Look.Life->Dolphin; ++i)
            _dolphins.push_back(&PlaceInSea(s, *s.Look.Life->Dolphin, "SeaDolphin", {}, 0, 1));
    }

    void Frame() override
    {
        const Camera* const camera = Camera::Main();
        if (!camera)
            return;
        _now += Clock::Frame().GameDelta;
        // Has to come before the leaps, which read _school without asking whether it is set.
        Follow(camera->Owner().Position().X);
        for (std::size_t i = 0; i < _dolphins.size(); ++i)
            Leap(*_dolphins[i], static_cast<float>(i));
        for (std::size_t i = 0; i < _buoys.size(); ++i)
        {
            const auto k = static_cast<float>(i);
            // Each frame starts from Rest, so the bobbing never adds up to a drift. The rotation
            // is set outright and replaces the turn given at placing.
            _buoys[i].Of->SetLocalPosition(_buoys[i].Rest + Vec3{0, 0.16f * std::sin(1.3f * _now + 1.7f * k), 0});
            _buoys[i].Of->SetLocalRotation(
                Quaternion::Euler(6 * std::sin(0.9f * _now + k), 47 * k, 5 * std::cos(1.1f * _now + k)));
        }
        for (std::size_t i = 0; i < _sails.size(); ++i)
        {
            const auto k = static_cast<float>(i);
            // A boat glides up to 9 m to either side of its rest, and takes about 140 s there and
            // back.
            _sails[i].Of->SetLocalPosition(
                _sails[i].Rest + Vec3{9 * std::sin(0.045f * _now + 2.1f * k), 0.06f * std::sin(0.8f * _now + k), 0});
        }
    }

private:
    static constexpr int Dolphins = 4;
    struct Floating
    {
        Object* Of;
        Vec3 Rest; // where it was left when everything had its place
    };

    // They keep up with the race, but swim: the camera may jump to a runner, or be somewhere else altogether.
    void Follow(float cameraX)
    {
        constexpr float Fastest = 18;     // metres per second
        constexpr float Eagerness = 1.5f; // metres per second for each metre that they are off
        constexpr float OutOfSight = 90;  // metres
        // The first call and any gap over 90 m put the school right at the camera. Otherwise a gap
        // of 4 m gives 6 m/s, and from 12 m on the speed stays at 18.
        if (!_school || std::abs(cameraX - *_school) > OutOfSight)
            _school = cameraX;
        *_school += std::clamp(Eagerness * (cameraX - *_school), -Fastest, Fastest) * Clock::Frame().GameDelta;
    }

    void Leap(Object& dolphin, float number) const
    {
        // One swing drives height and tilt together. At its top the dolphin is 1.7 m above the
        // water and level, as the cosine is 0; passing the surface it is tilted by the full 42
        // degrees. Below, it sinks just 0.8 m.
        const float swing = 1.15f * _now + 0.9f * number, up = std::sin(swing);
        const float x = *_school + 14 + 3.4f * number + 1.4f * std::sin(0.35f * _now + 1.3f * number);
        dolphin.SetLocalPosition({x, WaterScenery::SeaLevel(_s, x) + up * (up > 0 ? 1.7f : 0.8f), 40 + 2.6f * number});
        dolphin.SetLocalRotation(Quaternion::Euler(0, 0, 42 * std::cos(swing)));
    }

    const Scenery& _s;
    std::vector<Floating> _buoys, _sails;
    std::vector<Object*> _dolphins;
    std::optional<float> _school; // where they are along the course
    float _now = 0;               // seconds
};
}

void PlaceBoats(Scenery& s)
{
    // Without the template the loop ends at once and draws no random numbers.
    for (float x = s.From + 30; x < s.To && s.Look.Life->BuoyPrefab; x += 80 + 70 * s.Next01())
    {
        const float z = 30 + 9 * s.Next01();
        PlaceInSea(s, *s.Look.Life->BuoyPrefab, BuoyName, {x, 0, z}, 360 * s.Next01(), 1);
    }
    for (float x = s.From + 60; x < s.To + 200 && s.Look.Life->Sailboat; x += 110 + 130 * s.Next01())
    {
        const float z = 170 + 70 * s.Next01(), turn = 70 + 40 * s.Next01();
        // Tested after the draws, so a boat left out for land doesn't shift the places of those
        // that follow.
        if (!Sea::IsLand(s, x))
            PlaceInSea(s, *s.Look.Life->Sailboat, SailName, {x, 0, z}, turn, 1.3f);
    }
}

void PlaceSwimmers(Scenery& s)
{
    if (s.Look.Life->Swimmers.empty())
        return;
    for (float x = s.From + 30 + 30 * s.Next01(); x < s.To; x += 60 + 50 * s.Next01())
    {
        const int count = s.Next01() < 0.5f ? 1 : 2;
        for (int i = 0; i < count; ++i)
        {
            const float z = WaterScenery::SeaNearZ(s) + 3 + 11 * s.Next01(), at = x + 2.4f * static_cast<float>(i);
            // Each swimmer is tested by itself, so one of a pair may be left out. The way and turn
            // are drawn even then.
            const TemplatePtr what =
                s.InHeroClear(at - 1, at + 3) || s.OnBridge(at) ? nullptr : s.Pick(s.Look.Life->Swimmers);
            const float way = s.Next01() < 0.5f ? 0.0f : 180.0f, turn = way + (s.Next01() - 0.5f) * 30;
            if (what)
                PlaceInSea(s, *what, "SeaSwimmer", {at, -0.02f, z}, turn, 1.6f);
        }
    }
}

void Wake(Scenery& s)
{
    s.Life.Add<Waves>(s);
}
}
