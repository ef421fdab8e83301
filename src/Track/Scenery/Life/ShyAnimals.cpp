#include "Track/Scenery/Life/ShyAnimals.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/Life/Birds.h"
#include "Track/Scenery/Life/LifeLook.h"

namespace Tornik::Track::ShyAnimals
{
namespace
{
// Where animals of a kind may wait, along the course: so far from its ends, and from each other.
struct Haunts
{
    float First;
    float Last; // before the finish
    float Every;
};

std::vector<float> FindPlaces(Scenery& s, Haunts where, const std::function<bool(float)>& isFree)
{
    std::vector<float> places;
    const float end = std::min(s.To, s.LevelLength - where.Last);
    for (float x = std::max(s.From, where.First); x < end; x += (0.7f + 0.6f * s.Next01()) * where.Every)
        if (s.Track->HasGround(x) && !s.DeckNear(x, x) && isFree(x))
            places.push_back(x);
    return places;
}

constexpr float OutOfSight = 18; // metres before the camera: as far as the widest picture reaches there

struct Habits
{
    float Farthest; // metres before the camera where one appears, out of sight
    float Notices;  // metres that are left to the camera when it flees
    float Flight;   // seconds
    int Together;   // that share a place
};

class Waiting : public Component
{
public:
    void Frame() override
    {
        const Camera* const camera = Camera::Main();
        if (!camera)
            return;
        Now += Clock::Frame().GameDelta;
        for (std::size_t i = 0; i < _animals.size(); ++i)
            Step(i, camera->Owner().Position().X);
    }

protected:
    Waiting(Scenery& s, Habits habits, std::vector<float> places, std::size_t count)
        : S(s), _habits(habits), _places(std::move(places)), _animals(count)
    {
    }

    // Where one rests: x along the course, y its heading in degrees, z the depth.
    virtual void Show(std::size_t number, bool isShown) = 0;
    [[nodiscard]] virtual Vec3 DrawOffset() = 0;
    virtual void Rest(std::size_t number, Vec3 at) = 0;
    virtual void Flee(std::size_t number, Vec3 from, float part) = 0; // 0..1 of its flight

    Scenery& S;
    float Now = 0; // seconds

private:
    struct Animal
    {
        int Place = -1; // also after it has left, so that nobody takes it at once
        bool IsOut = false;
        float FledAt = -1; // seconds; below 0 it rests
        Vec3 Offset;
    };

    void Step(std::size_t number, float cameraX)
    {
        Animal& animal = _animals[number];
        if (!animal.IsOut)
            return Appear(number, cameraX);
        const float x = _places[static_cast<std::size_t>(animal.Place)];
        if (animal.FledAt < 0 && x - cameraX < _habits.Notices)
            animal.FledAt = Now;
        const float part = animal.FledAt < 0 ? 0 : (Now - animal.FledAt) / _habits.Flight;
        const Vec3 at = animal.Offset + Vec3{x, 0, 0};
        if (part >= 1)
        {
            animal.IsOut = false;
            Show(number, false);
        }
        else if (animal.FledAt < 0)
            Rest(number, at);
        else
            Flee(number, at, part);
    }

    void Appear(std::size_t number, float cameraX)
    {
        const auto next = std::ranges::lower_bound(_places, cameraX + OutOfSight);
        for (auto place = next; place != _places.end() && *place <= cameraX + _habits.Farthest; ++place)
        {
            const auto index = static_cast<int>(place - _places.begin());
            if (std::ranges::count(_animals, index, &Animal::Place) >= _habits.Together)
                continue;
            _animals[number] = {index, true, -1, DrawOffset()};
            Rest(number, _animals[number].Offset + Vec3{*place, 0, 0});
            Show(number, true);
            return;
        }
    }

    const Habits _habits;
    const std::vector<float> _places; // in order
    std::vector<Animal> _animals;
};

class Perching final : public Waiting
{
public:
    Perching(Scenery& s, std::vector<float> places)
        : Waiting(s, {.Farthest = 28, .Notices = 1, .Flight = FlightSeconds, .Together = 2}, std::move(places), Count),
          _birds(Bird::Make(s, "Perch", Count, {ToColor32(s.Look.Life->PerchBody), ToColor32(s.Look.Life->PerchTip)},
                            0.85f))
    {
    }

private:
    static constexpr int Count = 12;
    static constexpr float FlightSeconds = 5; // until it has left the picture

    void Show(std::size_t number, bool isShown) override { _birds[number].Show(isShown); }
    Vec3 DrawOffset() override
    {
        const float along = (S.Next01() - 0.5f) * 1.6f;
        return {along, 0, 2.507f + 0.393f * S.Next01()};
    }
    [[nodiscard]] Vec3 On(Vec3 at) const
    {
        return {at.X, S.CourseHeight(std::clamp(at.X, 0.0f, S.LevelLength)) + 0.0595f, at.Z};
    }
    void Rest(std::size_t number, Vec3 at) override
    {
        const float bob = 0.06f * std::abs(std::sin(3 * Now + static_cast<float>(number)));
        _birds[number].Pose(On(at) + Vec3{0, bob, 0}, {}, 8);
    }
    void Flee(std::size_t number, Vec3 from, float part) override
    {
        const float wings = 55 * std::sin(1.7f * static_cast<float>(number) + 2 * Pi * 11 * Now);
        const float seconds = FlightSeconds * part;
        const Vec3 way{1.5f * seconds * seconds, (2.3f + 0.5f * seconds) * seconds + 0.2f * std::sin(3.75f * seconds),
                       2.9f * seconds};
        _birds[number].Pose(On(from) + way, Quaternion::Euler(0, 0, 25), wings);
    }

    std::vector<Bird> _birds;
};

class OnGround : public Waiting
{
protected:
    OnGround(Scenery& s, Habits habits, std::vector<float> places, const std::vector<TemplatePtr>& set, int count)
        : Waiting(s, habits, std::move(places), static_cast<std::size_t>(count))
    {
        for (int i = 0; i < count; ++i)
        {
            const TemplatePtr& what = set[static_cast<std::size_t>(i) % set.size()];
            Object& animal = what ? what->Place(s.Life) : s.Life.AddChild("Nobody");
            Scenery::NoShadows(animal);
            animal.SetActive(false);
            _bodies.push_back(&animal);
        }
    }

    void Show(std::size_t number, bool isShown) final { _bodies[number]->SetActive(isShown); }
    [[nodiscard]] Vec3 Drawn(float nearZ, float depth) const
    {
        const float along = (S.Next01() - 0.5f) * 2, turn = S.Next01() < 0.5f ? 0.0f : 180.0f;
        return {along, turn, nearZ + depth * S.Next01()};
    }
    void Pose(std::size_t number, Vec3 at, float lift, Quaternion turn, float scale = 1) const
    {
        // On the last of the course, or on the land behind it.
        const float ground = at.Z < Scenery::ApronNear ? S.CourseHeight(at.X) : S.ApronHeight(at.X, at.Z);
        _bodies[number]->SetLocal({at.X, ground + lift, at.Z}, turn, Vec3::One() * scale);
    }

private:
    std::vector<Object*> _bodies;
};

class Hares final : public OnGround
{
public:
    Hares(Scenery& s, std::vector<float> places)
        : OnGround(s, {.Farthest = 30, .Notices = 1, .Flight = Hops * 0.42f, .Together = 1}, std::move(places),
                   s.Look.Life->Hares, 6)
    {
    }

private:
    static constexpr float Hops = 3;

    Vec3 DrawOffset() override { return Drawn(2.2f, 2.4f); }
    void Rest(std::size_t number, Vec3 at) override
    {
        Pose(number, at, 0.02f * std::abs(std::sin(2.2f * Now + static_cast<float>(number))),
             Quaternion::Euler(0, at.Y, 0));
    }
    void Flee(std::size_t number, Vec3 from, float part) override
    {
        const float hops = Hops * part, up = std::sin(Fraction(hops) * Pi);
        const float gone = Clamp01((part - 0.8f) / 0.2f); // into a burrow: it is still in the picture
        Pose(number, from + Vec3{2.3f * hops, 0, 1.1f * hops}, 0.7f * up * (1 - gone),
             Quaternion::Euler(0, -25, 18 * up), 1 - gone);
    }
};

class Lizards final : public OnGround
{
public:
    Lizards(Scenery& s, std::vector<float> places)
        : OnGround(s, {.Farthest = 30, .Notices = 0, .Flight = 0.55f, .Together = 1}, std::move(places),
                   s.Look.Life->Lizards, 5)
    {
    }

private:
    Vec3 DrawOffset() override { return Drawn(2, 2.2f); }
    void Rest(std::size_t number, Vec3 at) override
    {
        Pose(number, at, 0.012f * std::abs(std::sin(1.6f * Now + static_cast<float>(number))),
             Quaternion::Euler(0, at.Y, 0));
    }
    void Flee(std::size_t number, Vec3 from, float part) override
    {
        Pose(number, from + Vec3{0.9f * part, 0, 2.6f * part}, 0,
             Quaternion::Euler(0, from.Y + 12 * std::sin(40 * part), 0), 1 - Clamp01((part - 0.6f) / 0.4f));
    }
};

template <typename Kind>
void AddOnGround(Scenery& s, const std::vector<TemplatePtr>& set, Haunts where)
{
    if (set.empty())
        return;
    where.First += 30 * s.Next01();
    s.Life.Add<Kind>(s, FindPlaces(s, where, [&s](float x) { return !s.OnBridge(x) && !s.InHeroClear(x - 2, x + 8); }));
}
}

void AddPerchingBirds(Scenery& s)
{
    std::vector<float> places = FindPlaces(s, {.First = 20, .Last = 20, .Every = 38}, [](float) { return true; });
    // On squares there are always some.
    for (const float part : s.Look.Life->PigeonSquaresAt)
        for (int i = -2; i <= 2; ++i)
            if (const float x = part * s.LevelLength + 2.6f * static_cast<float>(i);
                s.Track->HasGround(x) && !s.DeckNear(x, x))
                places.push_back(x);
    std::ranges::sort(places);
    s.Life.Add<Perching>(s, std::move(places));
}

void AddHares(Scenery& s)
{
    AddOnGround<Hares>(s, s.Look.Life->Hares, {.First = 24, .Last = 30, .Every = 55});
}

void AddLizards(Scenery& s)
{
    AddOnGround<Lizards>(s, s.Look.Life->Lizards, {.First = 30, .Last = 30, .Every = 60});
}
}
