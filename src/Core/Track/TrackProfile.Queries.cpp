#include <algorithm>
#include <cmath>

#include "Core/Race/MovementParams.h"
#include "Core/Track/DeckRules.h"
#include "Core/Track/TrackProfile.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
namespace
{
constexpr float IceFallReach = 30;

template <typename Spans>
bool AnyContains(const Spans& spans, float x)
{
    return std::any_of(spans.begin(), spans.end(), [x](const auto& span) { return span.Contains(x); });
}

template <typename Spans>
bool AnyCovered(const Spans& spans, float x, std::int32_t tick)
{
    return std::any_of(spans.begin(), spans.end(),
                       [&](const auto& span) { return span.Contains(x) && span.Covered(tick); });
}

bool Listed(const std::vector<int>& indices, int index)
{
    return std::find(indices.begin(), indices.end(), index) != indices.end();
}

// Only the first span that isn't passed yet can be the next one, however far it is.
template <typename Span, typename Passed>
const Span* FirstAhead(const std::vector<Span>& spans, const Passed& passed)
{
    const auto next = std::find_if_not(spans.begin(), spans.end(), passed);
    return next == spans.end() ? nullptr : &*next;
}

// Between a gate and the rock that its deck leads through, where the other path passes overhead.
bool BehindGate(const TrackProfile& track, float x)
{
    constexpr float Step = 0.5f;
    return std::any_of(track.Ledges().begin(), track.Ledges().end(),
                       [&](const LedgeSpan& deck)
                       { return deck.EnteredByGate() && deck.Contains(x) && track.HeightAt(x) < deck.OtherY - Step; });
}
}

bool TrackProfile::ForkStepDeck(DeckKind kind)
{
    return DeckRules::Of(kind).HasForkStep;
}

bool TrackProfile::IzlandaWalkIn(DeckKind kind)
{
    return kind == DeckKind::Boardwalk || kind == DeckKind::RiftRim || kind == DeckKind::CaveLedge ||
           kind == DeckKind::BasaltSteps;
}

bool TrackProfile::IsIceFallDeck(DeckKind kind)
{
    return kind == DeckKind::IceStep || kind == DeckKind::IceBrow;
}

SignalLight TrackProfile::SignalLightAt(const HazardSpan& wave, std::int32_t tick)
{
    constexpr std::int32_t WarnTicks = 30;
    if (wave.Active(tick))
        return SignalLight::Red;
    return wave.Active(tick + WarnTicks) ? SignalLight::Yellow : SignalLight::Green;
}

bool TrackProfile::DripDown(const HazardSpan& drip, std::int32_t tick)
{
    constexpr float Reach = 1;
    return drip.CenterOffset(tick) - drip.Radius < Reach;
}

const ObstacleSpan* TrackProfile::TryGetNextObstacle(float x, float maxDistance) const
{
    const auto* next = FirstAhead(Obstacles(), [x](const ObstacleSpan& o) { return o.End < x; });
    return next && next->Start <= x + maxDistance ? next : nullptr;
}

const HazardSpan* TrackProfile::TryGetNextHazard(float x, float maxDistance) const
{
    const auto* next = FirstAhead(Hazards(), [x](const HazardSpan& h) { return h.X + h.Radius < x; });
    return next && next->X <= x + maxDistance ? next : nullptr;
}

const WaveSpan* TrackProfile::TryGetNextWave(float x, float maxDistance) const
{
    const auto* next = FirstAhead(Waves(), [x](const WaveSpan& wave) { return wave.End < x; });
    return next && next->Start <= x + maxDistance ? next : nullptr;
}

std::optional<float> TrackProfile::TryGetPadAt(float x) const
{
    for (const float pad : BouncePads())
    {
        if (std::abs(pad - x) <= BouncePadRadius)
            return pad;
    }
    return std::nullopt;
}

bool TrackProfile::IsBoostAt(float x) const
{
    return AnyContains(Boosts(), x);
}
bool TrackProfile::IsIceAt(float x) const
{
    return AnyContains(IceStrips(), x);
}
bool TrackProfile::IsAshAt(float x) const
{
    return AnyContains(AshStrips(), x);
}
bool TrackProfile::IsUpdraftAt(float x) const
{
    return AnyContains(Updrafts(), x);
}
bool TrackProfile::IsScreeAt(float x) const
{
    return AnyContains(Screes(), x);
}
bool TrackProfile::IsViaductAt(float x) const
{
    return AnyContains(Viaducts(), x);
}
bool TrackProfile::IsCrowdAt(float x) const
{
    return AnyContains(Crowds(), x);
}
bool TrackProfile::IsConvoyLaneAt(float x) const
{
    return AnyContains(ConvoyLanes(), x);
}

bool TrackProfile::IsLavaAt(float x) const
{
    return std::any_of(Waves().begin(), Waves().end(),
                       [x](const WaveSpan& wave) { return wave.Lava && wave.Contains(x); });
}

bool TrackProfile::IsInsideTunnel(float x) const
{
    return std::any_of(Obstacles().begin(), Obstacles().end(),
                       [x](const ObstacleSpan& o)
                       { return o.Kind == ObstacleKind::Tunnel && o.Start <= x && x <= o.End; });
}

bool TrackProfile::IsShallowPoolAt(float x) const
{
    return std::any_of(Ledges().begin(), Ledges().end(),
                       [x](const LedgeSpan& deck) {
                           return (deck.Kind == DeckKind::CaveLedge || deck.Kind == DeckKind::Footbridge) &&
                                  deck.Contains(x);
                       });
}

int TrackProfile::BridgeIndexAt(float x) const
{
    for (std::size_t i = 0; i < Bridges().size(); ++i)
    {
        if (Bridges()[i].Start <= x && x < Bridges()[i].End)
            return static_cast<int>(i);
    }
    return -1;
}

bool TrackProfile::IsWaveAt(float x, std::int32_t tick, bool onDeck, float deckY) const
{
    constexpr float SameDeck = 0.1f;
    return std::any_of(Waves().begin(), Waves().end(),
                       [&](const WaveSpan& wave)
                       {
                           return wave.Contains(x) && wave.OnDeck == onDeck &&
                                  (!onDeck || std::abs(wave.DeckY - deckY) <= SameDeck) && wave.Covered(tick);
                       });
}

bool TrackProfile::IsGustAt(float x, std::int32_t tick) const
{
    return AnyCovered(Winds(), x, tick);
}
bool TrackProfile::IsCrossGustAt(float x, std::int32_t tick) const
{
    return AnyCovered(CrossWinds(), x, tick);
}

bool TrackProfile::InPloughDraft(float x, std::int32_t tick) const
{
    return std::any_of(Ploughs().begin(), Ploughs().end(),
                       [&](const PloughSpan& plough) { return plough.Shelters(x, tick); });
}

bool TrackProfile::UnderDeck(const Stretch& stretch) const
{
    const auto over = [&](const auto& span) { return span.Start < stretch.End && stretch.Start < span.End; };
    return std::any_of(Ledges().begin(), Ledges().end(), over) ||
           std::any_of(Ferries().begin(), Ferries().end(),
                       [&](const FerrySpan& ferry) { return ferry.Draw && over(ferry); });
}

template <typename Spans>
bool TrackProfile::OnLowerPath(const Spans& spans, float x) const
{
    return std::any_of(spans.begin(), spans.end(),
                       [&](const Stretch& stretch) { return stretch.Contains(x) && UnderDeck(stretch); });
}

bool TrackProfile::IsLowerPathCrowdAt(float x) const
{
    return OnLowerPath(Crowds(), x);
}
bool TrackProfile::IsLowerPathAshAt(float x) const
{
    return OnLowerPath(AshStrips(), x);
}
bool TrackProfile::IsLowerPathConvoyAt(float x) const
{
    return OnLowerPath(ConvoyLanes(), x);
}

bool TrackProfile::IsSignalWave(int hazard) const
{
    return Listed(_spans.SignalWaves, hazard);
}
bool TrackProfile::IsIceDrip(int hazard) const
{
    return Listed(_spans.IceDrips, hazard);
}
bool TrackProfile::IsMistUpdraft(int updraft) const
{
    return Listed(_spans.Mists, updraft);
}
bool TrackProfile::IsDonkeyPath(int wind) const
{
    return Listed(_spans.Donkeys, wind);
}

bool TrackProfile::IceFallClear(float x, float speed, std::int32_t tick) const
{
    constexpr float SlowestSlide = MovementParams().BaseSpeed;
    constexpr float SlideFactor = 1.15f; // runners are faster on the ice than before it
    constexpr float Margin = 0.5f;
    const float walking = std::max(speed, 1.0f);
    const float sliding = std::max(walking, SlowestSlide) * SlideFactor;
    for (const int index : _spans.IceDrips)
    {
        const HazardSpan& drip = Hazards()[index];
        if (drip.X < x || drip.X > x + IceFallReach)
            continue;
        const float walk = std::max(0.0f, std::min(drip.X - x, IceFallStartAt(drip.X) - x));
        const float arrival = walk / walking + (drip.X - x - walk) / sliding;
        const float half = (drip.Radius + Margin) / sliding;
        const std::int32_t last = tick + WholeTicks(arrival + half);
        for (std::int32_t at = tick + WholeTicks(arrival - half); at <= last; ++at)
        {
            if (DripDown(drip, at))
                return false;
        }
    }
    return true;
}

// Where the last run of ice steps begins that x has reached; x itself before any.
float TrackProfile::IceFallStartAt(float x) const
{
    float start = x;
    bool inRun = false;
    for (const LedgeSpan& deck : Ledges())
    {
        const bool step = deck.Kind == DeckKind::IceStep;
        if (step && !inRun && deck.Start <= x)
            start = deck.Start;
        inRun = step;
    }
    return start;
}

bool TrackProfile::InDrawExitGap(float x) const
{
    return std::any_of(Ferries().begin(), Ferries().end(),
                       [x](const FerrySpan& ferry) { return ferry.Draw && ferry.End < x && x < ferry.End + DrawRamp; });
}

int TrackProfile::DoorExitLayer(float x, int layer) const
{
    return layer >= 0 && layer < static_cast<int>(Ledges().size()) && Ledges()[layer].Contains(x) ? layer : -1;
}

bool TrackProfile::IsSafeSpot(float x, int layer) const
{
    const float back = x - 2; // nothing that hurts from here on
    const float ahead = x + 3;
    return HasFloorAround(x, layer) &&
           std::none_of(Obstacles().begin(), Obstacles().end(),
                        [&](const ObstacleSpan& o) { return o.End >= back && o.Start <= ahead; }) &&
           std::none_of(Hazards().begin(), Hazards().end(),
                        [&](const HazardSpan& hazard)
                        { return back <= hazard.X + hazard.Reach() && ahead >= hazard.X - hazard.Reach(); }) &&
           std::none_of(Waves().begin(), Waves().end(),
                        [&](const WaveSpan& wave) { return back <= wave.End && ahead >= wave.Start; });
}

// Floor from 1 m behind x to 3 m ahead, and a way on from there.
bool TrackProfile::HasFloorAround(float x, int layer) const
{
    const float back = x - 1;
    const float ahead = x + 3;
    if (back < 0 || ahead > _length || layer >= static_cast<int>(Ledges().size()))
        return false;
    const auto holds = [&](float at) { return layer >= 0 ? Ledges()[layer].HasFloor(at) : HasGround(at); };
    for (float at = back; at < ahead; at += SampleStep)
    {
        if (!holds(at))
            return false;
    }
    if (!holds(ahead) || layer >= 0)
        return holds(ahead);
    return !BehindGate(*this, x) && !InDrawExitGap(x - 2) && !InDrawExitGap(x) && !InDrawExitGap(ahead);
}

std::optional<TrackProfile::DoorExit> TrackProfile::TryDoorExit(float entryX, int layer, float distance) const
{
    return FindDoorExit(entryX, layer, distance, nullptr);
}

std::optional<TrackProfile::DoorExit> TrackProfile::FindDoorExit(float entryX, int layer, float distance,
                                                                 const TrackQuery* live) const
{
    constexpr float FinishMargin = 4;
    constexpr float ForwardSearch = 10;
    constexpr float BackSearch = 12;
    constexpr float Step = 0.5f;
    constexpr float Shortest = 1; // or whoever comes out stands in the entry again

    const auto safe = [&](float x)
    {
        const int exitLayer = DoorExitLayer(x, layer);
        return x > entryX + Shortest && IsSafeSpot(x, exitLayer) && (!live || live->SafeNow(x, exitLayer));
    };
    const auto exit = [&](float x) { return DoorExit{x, DoorExitLayer(x, layer)}; };

    const float limit = _length - FinishMargin;
    const float target = std::min(entryX + distance, limit);
    for (float further = 0; further <= ForwardSearch && target + further <= limit; further += Step)
    {
        if (safe(target + further))
            return exit(target + further);
    }
    for (float nearer = Step; nearer <= BackSearch && target - nearer > entryX; nearer += Step)
    {
        if (safe(target - nearer))
            return exit(target - nearer);
    }
    return std::nullopt;
}
}
