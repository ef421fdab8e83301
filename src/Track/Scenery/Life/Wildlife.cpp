#include "Track/Scenery/Life/Wildlife.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Scenery/Life/Birds.h"
#include "Track/Scenery/Life/FinishMark.h"
#include "Track/Scenery/Life/Grazers.h"
#include "Track/Scenery/Life/LifeLook.h"
#include "Track/Scenery/Life/SeaLife.h"
#include "Track/Scenery/Life/ShyAnimals.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track::Wildlife
{
namespace
{
bool HasSea(const Scenery& s)
{
    return s.Look.Backdrop == BackdropKind::Sea;
}
}

void PlaceLife(Scenery& s)
{
    if (!s.Look.Life->AmbientLife || !s.Track)
        return;
    Grazers::PlaceGrazers(s);
    if (HasSea(s))
    {
        SeaLife::PlaceBoats(s);
        SeaLife::PlaceSwimmers(s);
    }
    PlaceFinishMark(s);
}

void WakeLife(Scenery& s)
{
    if (!s.Look.Life->AmbientLife)
        return;
    s.Life.Add<Flock>(s);
    if (!s.Track)
        return;
    if (HasSea(s))
        SeaLife::Wake(s);
    if (!s.Look.Life->Hares.empty())
        ShyAnimals::AddHares(s);
    if (!s.Look.Life->Lizards.empty())
        ShyAnimals::AddLizards(s);
    ShyAnimals::AddPerchingBirds(s);
    if (s.Look.Life->Butterflies)
        s.Life.Add<Butterflies>(s);
}

void PlaceFrontSwimmers(Scenery& s, const FrontWater& water, Extent along)
{
    constexpr float DeepestBelow = 1.1f; // the course: further down nobody sees them
    const BiomeProfile& look = s.Look;
    if (look.Life->Swimmers.empty())
        return;
    for (float x = along.From + 25 + 20 * s.Next01(); x < along.To; x += 55 + 45 * s.Next01())
    {
        const int count = s.Next01() < 0.5f ? 1 : 2;
        for (int i = 0; i < count; ++i)
        {
            const float at = x + 2.2f * static_cast<float>(i), z = -4.2f - 1.2f * s.Next01(), level = water.LevelAt(at);
            const TemplatePtr what = s.Pick(look.Life->Swimmers);
            const float turn = (s.Next01() < 0.5f ? 0.0f : 180.0f) + (s.Next01() - 0.5f) * 30;
            const float surface = look.Waters->FrontIce ? water.IceAt(at, z, level).Y : level;
            if (!what || s.CourseHeight(at) - surface > DeepestBelow || !water.IsLevel(at - 1.6f, at + 1.6f))
                continue;
            // On ice they lie, and look at the race.
            Object& swimmer = look.Waters->FrontIce ? s.Place(*what, {at, surface - 0.14f, z}, 30, 0.55f)
                                                    : s.Place(*what, {at, surface - 0.02f, z}, turn, 0.8f);
            if (!look.Waters->FrontIce)
                Scenery::NoShadows(swimmer);
        }
    }
}

void TriggerFlock(Scenery& s)
{
    if (auto* const flock = s.Life.Get<Flock>())
        flock->Restart();
}
}
