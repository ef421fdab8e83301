#include "Track/Props/TrackPropsView.h"

#include "Track/Course/CourseLayout.h"
#include "Track/Lanes.h"
#include "Track/Props/Veil.h"

// A tram is there only while it carries, from one tick to the next. Dust hides how it comes and goes.
namespace Tornik::Track
{
namespace
{
constexpr float DustZ = Lanes::TramZ - 1.45f; // just before the edge of a tram's roof
}

MeshPtr TrackPropsView::MakeTramDust(float deckLength) const
{
    constexpr Color32 Dust{240, 218, 180, 255};
    constexpr float Beyond = 1.2f, Height = 3; // over the ends of a tram, and as high as its roof
    return Veil::Cloud(Look(), deckLength + 2 * Beyond, Height, Dust);
}

void TrackPropsView::AddTramDust(Ferry& tram, const MeshPtr& cloud)
{
    const Core::FerrySpan& f = tram.Span;
    while (tram.CarriesFor < f.PeriodTicks && f.Present(tram.CarriesFor - f.PhaseTicks + f.PeriodTicks))
        ++tram.CarriesFor;
    for (std::size_t i = 0; i < tram.Dust.size(); ++i)
    {
        const float start = i == 0 ? f.Start : f.End - f.DeckLength;
        Object& dust = AddOwned("TramDust", {start + f.DeckLength / 2, f.TopY - CourseLayout::TramDeckTop, DustZ});
        Veil::Add(dust, cloud);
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

    const float now = static_cast<float>(f.Local(PrevTick())) + _alpha;
    Veil::Pose(*tram.Dust[0], now, f.PeriodTicks);
    Veil::Pose(*tram.Dust[1], now - static_cast<float>(tram.CarriesFor), f.PeriodTicks);
}
}
