/*
 * Puts grazing animals beside the course in one of two ways. If the look names parts of the
 * course, a herd, which is a single template, goes near each of them; otherwise loose groups are
 * strewn from s.From to s.To. Either way, each animal or herd placed has its animation put out of
 * step by Enliven.
 */
#include "Track/Scenery/Life/Grazers.h"

#include "Engine/Scene/Animator.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/Life/LifeLook.h"

namespace Tornik::Track::Grazers
{
namespace
{
// No two of them do the same at the same time.
void Enliven(Scenery& s, Object& animal)
{
    auto* const animator = animal.GetBelow<Animator>();
    if (!animator)
        return;
    // Speed varies from 0.8 to 1.2 and the current state restarts at a random point. Without an
    // animator no random numbers are drawn.
    animator->SleepsUnseen = true;
    animator->PlaybackSpeed = 0.8f + 0.4f * s.Next01();
    animator->Play(animator->GetStatus().Current, 0, s.Next01());
}

void PlaceGroup(Scenery& s, const Template& what, float start, int count)
{
    constexpr float AtTheStart = 18; // where the race is presented
    const BiomeProfile& look = s.Look;
    float heading = 0; // degrees, of the one before
    bool isFirst = true;
    for (int i = 0; i < count; ++i)
    {
        // Drawn anew for each animal and multiplied by its number: with FrontVary the second
        // stands 1.5 to 3 m from the start, the third 3 to 6 m.
        const float apart = look.City->FrontVary ? 1.5f + 1.5f * s.Next01() : 2.2f + 1.6f * s.Next01();
        const float x = start + apart * static_cast<float>(i), z = look.Life->GrazersNearZ + 6 * s.Next01();
        const bool isOneWay = s.Next01() < 0.5f;
        const float sway = (s.Next01() - 0.5f) * 50;
        if ((look.City->FrontVary && x < AtTheStart) || AlpsScenery::BehindRidge(s, x))
            continue;
        // A herd looks one way.
        if (isFirst || !look.City->FrontVary)
            heading = look.Life->GrazersFaceX ? (isOneWay ? 0.0f : 180.0f) : (isOneWay ? 90.0f : -90.0f);
        // Cleared only once an animal is really placed, so a skipped one never sets the herd's
        // direction.
        isFirst = false;
        Object& animal = what.Place(s.Life);
        animal.SetLocalPosition(s.P(x, z, -0.05f));
        animal.SetLocalRotation(Quaternion::Euler(0, heading + sway, 0));
        // The size follows from z and needs no further random draw: z 8 gives 58.4, so 0.4, so a
        // scale of 0.98.
        if (look.City->FrontVary)
            animal.SetLocalScale(Vec3::One() * (0.9f + 0.2f * Fraction(7.3f * z)));
        Enliven(s, animal);
    }
}

// The mean height of level ground, none when it is uneven.
std::optional<float> LevelAt(const Scenery& s, float x, float z)
{
    // Nine samples cover 5.2 by 3.2 m, about the room a herd takes up.
    constexpr float HalfX = 2.6f, HalfZ = 1.6f;
    constexpr float Uneven = 0.416f;
    float low = std::numeric_limits<float>::max(), high = std::numeric_limits<float>::lowest(), sum = 0;
    for (const float byX : {-HalfX, 0.0f, HalfX})
        for (const float byZ : {-HalfZ, 0.0f, HalfZ})
        {
            const float y = s.ApronHeight(x + byX, z + byZ);
            low = std::min(low, y);
            high = std::max(high, y);
            sum += y;
        }
    return high - low > Uneven ? std::nullopt : std::optional(sum / 9);
}

// Tries the wanted place, then steps of 9 m to either side, and takes the first that fits; if none
// does, there is no herd. With a middle of 10 the places 10, 19 and 1 fall short of 20, so 28 is
// the first that can serve.
void PlaceHerd(Scenery& s, const Template& what, float middle, bool isTurned)
{
    for (const float by : {0, 9, -9, 18, -18, 27, -27, 36, -36})
    {
        const float x = middle + by, z = s.Look.Life->GrazersNearZ;
        const auto ground = LevelAt(s, x, z);
        if (!ground || x < 20 || x > s.LevelLength - 15 || s.OnBridge(x - 2.6f) || s.OnBridge(x + 2.6f) ||
            s.InGalata(x) || s.InHeroClear(x - 3.6f, x + 3.6f))
            continue;
        Object& herd = what.Place(s.Life);
        herd.SetLocal({x, *ground - 0.04f, z},
                      Quaternion::Euler(0, (isTurned ? 180.0f : 0.0f) + (s.Next01() - 0.5f) * 30, 0),
                      Vec3::One() * s.Look.Life->GrazerScale);
        Enliven(s, herd);
        return;
    }
}
}

void PlaceGrazers(Scenery& s)
{
    const LifeLook& look = *s.Look.Life;
    // Also keeps the remainder below from dividing by zero.
    if (look.Grazers.empty())
        return;
    for (std::size_t i = 0; i < look.GrazerAt.size(); ++i)
        if (const TemplatePtr& what = look.Grazers[i % look.Grazers.size()])
            PlaceHerd(s, *what, look.GrazerAt[i] * s.LevelLength, i % 2 == 1);
    if (!look.GrazerAt.empty())
        return;
    const float gap = look.GrazerGap > 0 ? look.GrazerGap : 45;
    for (float x = s.From + 20 + 25 * s.Next01(); x < s.To; x += gap + gap * s.Next01())
    {
        const int count = static_cast<int>(3 * s.Next01()) + 1;
        const TemplatePtr what = s.Pick(look.Grazers);
        // The checks reach past the third animal, which stands at most 7.6 m from x.
        if (what && !s.OnBridge(x - 5) && !s.OnBridge(x + 12) && !s.InHeroClear(x - 2, x + 10))
            PlaceGroup(s, *what, x, count);
    }
}
}
