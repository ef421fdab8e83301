#include "Track/Props/TrackPropsView.h"

#include <algorithm>

#include "Engine/Render/Renderer.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Lanes.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/SteamFx.h"
#include "Track/Shapes/PropMesh.h"

// A tram is there only while it carries, from one tick to the next. Dust hides how it comes and goes.
namespace Tornik::Track
{
namespace
{
constexpr float RisesOver = 9, ThinsOver = 26; // ticks, of the dust before and after a tram comes or goes
constexpr float DustZ = Lanes::TramZ - 1.45f;  // just before the edge of a tram's roof

struct Puff
{
    float Size;
    float Cover;
};

// `since` the tram came or went, in ticks; below 0 until then.
Puff DustAt(float since)
{
    const float risen = Clamp01(1 + since / RisesOver), thinned = Clamp01(since / ThinsOver);
    return {.Size = 0.45f + 0.55f * SmoothStep(risen) + 0.25f * thinned,
            .Cover = SmoothStep(2 * risen) * (1 - SmoothStep(thinned))};
}

void SetCover(Object& dust, float cover)
{
    static const PropertyId baseColor = "_BaseColor";
    dust.Get<MeshRenderer>()->Properties.Set(baseColor, Color{1, 1, 1, cover});
}
}

MeshPtr TrackPropsView::MakeTramDust(float deckLength)
{
    constexpr Color32 Dust{240, 218, 180, 255};
    constexpr float Beyond = 1.2f, Height = 3; // over the ends of a tram, and as high as its roof
    return SteamFx::CloudMesh(deckLength + 2 * Beyond, Height, Dust);
}

void TrackPropsView::AddTramDust(Ferry& tram, const MeshPtr& cloud)
{
    const Core::FerrySpan& f = tram.Span;
    while (tram.CarriesFor < f.PeriodTicks && f.Present(tram.CarriesFor - f.PhaseTicks + f.PeriodTicks))
        ++tram.CarriesFor;
    for (std::size_t i = 0; i < tram.Dust.size(); ++i)
    {
        const float start = i == 0 ? f.Start : f.End - f.DeckLength;
        Object& dust = AddMesh(Owner(), "TramDust", cloud, Material::Find("Steam"), false);
        dust.SetLocalPosition({start + f.DeckLength / 2, f.TopY - CourseLayout::TramDeckTop, DustZ});
        _spawned.emplace_back(&dust);
        SetCover(dust, 0); // takes the memory for it before the race
        tram.Dust[i] = &dust;
    }
}

void TrackPropsView::PoseTram(const Ferry& tram) const
{
    const Core::FerrySpan& f = tram.Span;
    const bool carries = f.Present(_tick);
    Show(*tram.Shown, carries);
    if (carries)
        tram.Shown->SetLocalPosition({TickLerp(f.DeckStart(PrevTick()), f.DeckStart(_tick)) + f.DeckLength / 2,
                                      f.TopY - CourseLayout::TramDeckTop, Lanes::TramZ});

    const auto period = static_cast<float>(f.PeriodTicks);
    const float now = static_cast<float>(f.Local(PrevTick())) + _alpha;
    for (std::size_t i = 0; i < tram.Dust.size(); ++i)
    {
        float since = i == 0 ? now : now - static_cast<float>(tram.CarriesFor);
        if (since >= period - RisesOver)
            since -= period;
        else if (since < -RisesOver)
            since += period;
        const Puff dust = DustAt(since);
        Show(*tram.Dust[i], dust.Cover > 0);
        if (dust.Cover <= 0)
            continue;
        tram.Dust[i]->SetLocalScale(Vec3::One() * dust.Size);
        SetCover(*tram.Dust[i], dust.Cover);
    }
}
}
