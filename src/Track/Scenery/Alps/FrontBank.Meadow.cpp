#include "Track/Scenery/Alps/FrontBank.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Scene/Loading.h"
#include "Track/CourseShades.h"
#include "Track/PropsPalette.h"

namespace Tornik::Track
{
FrontBank::Relief FrontBank::Relief::Of(const BiomeProfile& look)
{
    const Color32 stone = ToColor32(look.StoneDark);
    if (look.IzlandaR2Views) // basalt under moss
        return {Mix(ToColor32(look.GrassLipDark), ToColor32(look.Apron), 0.4f), ToColor32(look.Stone), stone};
    if (look.SnowSeat)
        return {ToColor32(look.PeakSnow), Mix(ToColor32(look.Soil), ToColor32(look.Stone), 0.4f), stone};
    return {Mix(ToColor32(look.GrassLip), ToColor32(look.Apron), 0.6f), {185, 188, 196, 255}, {98, 100, 118, 255}};
}

// Where the course climbs, steps of rock with grass on them; in Iceland also brooks, of lava where a volcano breaks
// out.
void FrontBank::AddRocks(MeshData& to) const
{
    constexpr float Steep = 1.4f; // metres of slope
    constexpr float BetweenBrooks = 24;
    constexpr Color32 Water{124, 196, 206, 255}, Foam{226, 240, 238, 255};
    const bool isHot = _look.Backdrop == BackdropKind::Volcano;
    float lastBrook = -1000;
    const float end = _s.Track->Length() + static_cast<float>(After) - 2;
    for (float x = 2 - static_cast<float>(Before); x < end;)
    {
        Loading::Pause();
        const float chance = Hash(2.3f * x + 0.7f), length = 3.5f + 4 * Hash(1.7f * x), middle = x + length / 2;
        const float slope = LipAt(middle) - FloorAt(middle);
        if (slope > Steep && _look.IzlandaR2Views && middle - lastBrook > BetweenBrooks)
            AddStream(to, lastBrook = middle, isHot ? PropsPalette::EmberHot : Water,
                      isHot ? PropsPalette::EmberCool : Foam);
        else if (slope > Steep)
        {
            const float height = 0.3f + 0.12f * std::min(slope, 5.0f);
            AddOutcrop(to, {x, x + length}, -4.4f - 0.9f * chance, height);
            AddOutcrop(to, {x + 0.6f * length, x + 1.5f * length}, -6.3f - 0.9f * Hash(5.1f * x), 1.2f * height);
        }
        x += length * (1.1f + 0.5f * chance);
    }
}
}
