/*
 * Turns a cue into data for one form of Android vibration and decides which form suits a device.
 * Choose goes from the richest form to the poorest and stops at the first that the device supports
 * and that fits the cue; Build then makes its data. To judge the fit, the choice runs the same
 * envelope, composition and waveform builders as Build, so a change in a builder can also change
 * which form is chosen. Nothing is kept between calls: a result follows from the cue, the caps and
 * the tuning.
 */
#include "Services/Haptics/HapticAndroidLadder.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "Base/Numbers.h"
#include "Engine/Math/Vectors.h"
#include "Services/Haptics/HapticDirector.h"
#include "Services/Haptics/HapticRaster.h"

namespace Tornik::Services
{
using Caps = HapticAndroidCaps;
using Data = HapticAndroidData;
using Rung = HapticAndroidRung;
using Tuning = HapticAndroidTuning;

namespace
{
constexpr std::array Rises = {HapticPrimitive::QuickRise, HapticPrimitive::SlowRise};
constexpr std::uint32_t RiseMask = MaskOf(Rises[0]) | MaskOf(Rises[1]);

bool IsRise(HapticPrimitive primitive)
{
    return (MaskOf(primitive) & RiseMask) != 0;
}

std::int32_t RoundMs(float ms)
{
    return RoundHalfEvenToInt(static_cast<double>(ms));
}

// ---- Composition

struct Placed
{
    HapticPrimitive Primitive{};
    float Start = 0; // ms, as Duration
    float Duration = 0;
    float Scale = 0;

    [[nodiscard]] float End() const { return Start + Duration; }
};

// The device's rise that lasts as long as the one that was drawn, as nearly as it can.
HapticPrimitive ChooseRise(const HapticPrimitiveHit& hit, const Caps& caps)
{
    // Stays empty when the hit has no span or no supported rise has a known length. Then the drawn
    // rise is kept if the device has it; otherwise the other is taken without a check, which
    // relies on IsComposable having found at least one. On equal errors the first of Rises wins.
    std::optional<HapticPrimitive> best;
    const auto error = [&](HapticPrimitive rise)
    { return std::abs(static_cast<float>(caps.DurationOf(rise)) - hit.SpanMs); };
    if (hit.SpanMs > 0)
        for (const HapticPrimitive rise : Rises)
            if (caps.Supports(rise) && caps.DurationOf(rise) > 0 && (!best || error(rise) < error(*best)))
                best = rise;
    if (best)
        return *best;
    const HapticPrimitive other = hit.Primitive == Rises[0] ? Rises[1] : Rises[0];
    return caps.Supports(hit.Primitive) ? hit.Primitive : other;
}

// A rise ends where it was drawn to end: what follows is its accent.
Placed PlaceRise(const HapticPrimitiveHit& hit, const Caps& caps)
{
    const HapticPrimitive rise = ChooseRise(hit, caps);
    const auto duration = static_cast<float>(caps.DurationOf(rise));
    const bool hasLengths = hit.SpanMs > 0 && duration > 0;
    // With a hit at 100 ms, a span of 200 and a rise of 150, the start is 150 and the end stays at
    // 300. A rise longer than its span can start before zero, which Place corrects for the whole
    // plan.
    return {rise, hasLengths ? hit.TimeMs + hit.SpanMs - duration : hit.TimeMs, duration, hit.Intensity};
}

// A device's fall is short: a long one becomes several, each weaker.
void PlaceFalls(std::vector<Placed>& plan, const HapticPrimitiveHit& hit, const Caps& caps, const Tuning& tuning)
{
    const auto duration = static_cast<float>(caps.DurationOf(hit.Primitive));
    const float rest = hit.SpanMs - duration;
    const bool isLong = duration > 0 && hit.SpanMs > 2 * duration;
    // Each further fall needs room for itself and the gap. With a fall of 100 ms, a span of 350
    // and a gap of 20, the rest is 250 and 250 / 120 gives 2, so 3 falls start at 0, 125 and 250,
    // and the last ends at 350.
    const std::int32_t falls =
        isLong ? std::min(std::max(1, tuning.FallChainMax),
                          TruncateToInt(rest / (duration + static_cast<float>(tuning.MinGapMs))) + 1)
               : 1;
    for (std::int32_t i = 0; i < falls; ++i)
    {
        const float after = falls > 1 ? static_cast<float>(i) * rest / static_cast<float>(falls - 1) : 0;
        // A chain longer than Levels repeats the last level. Levels must not be empty, or the
        // index would wrap.
        const std::size_t weaker = std::min(static_cast<std::size_t>(i), tuning.Levels.size() - 1);
        const float level = falls > 1 ? tuning.Levels[weaker] : 1;
        plan.push_back({hit.Primitive, hit.TimeMs + after, duration, hit.Intensity * level});
    }
}

std::vector<Placed> Place(const HapticCue& cue, const Caps& caps, const Tuning& tuning)
{
    std::vector<Placed> plan;
    for (const HapticPrimitiveHit& hit : cue.Primitives)
        if (IsRise(hit.Primitive))
            plan.push_back(PlaceRise(hit, caps));
        else if (hit.Primitive == HapticPrimitive::QuickFall)
            PlaceFalls(plan, hit, caps, tuning);
        else
            plan.push_back(
                {hit.Primitive, hit.TimeMs, static_cast<float>(caps.DurationOf(hit.Primitive)), hit.Intensity});
    // BuildComposition measures each pause from the entry before, so the plan must be in order of
    // start; moved rises and chained falls can break the cue's own order.
    std::ranges::stable_sort(plan, {}, &Placed::Start);
    // The first start is copied because the loop changes it. A plan that begins at -50 moves 50 ms
    // later as a whole and keeps its distances.
    if (!plan.empty() && plan.front().Start < 0)
        for (const float early = plan.front().Start; Placed & placed : plan)
            placed.Start -= early;
    return plan;
}

// Gives the lower limit of a delay, not the delay itself. After a rise, whatever starts within
// AccentJoinMs of its end, on either side, may follow without a pause. After anything else only a
// QuickFall may, even if it overlaps.
std::int32_t GapBetween(const Placed& before, const Placed& next, const Tuning& tuning)
{
    const bool joins = IsRise(before.Primitive) ? std::abs(next.Start - before.End()) <= tuning.AccentJoinMs
                                                : next.Primitive == HapticPrimitive::QuickFall &&
                                                      next.Start < before.End() + tuning.AccentJoinMs;
    return joins ? 0 : tuning.MinGapMs;
}

Data BuildComposition(const HapticCue& cue, const Caps& caps, const Tuning& tuning)
{
    const std::vector<Placed> plan = Place(cue, caps, tuning);
    // Levels are picked relative to the strongest entry and then multiplied by it. With a top of
    // 0.8, an entry of 0.4 has the ratio 0.5 and gets 0.8 times the level nearest to 0.5.
    float top = 0;
    for (const Placed& placed : plan)
        top = std::max(top, placed.Scale);
    Data data = {.Rung = Rung::Composition};
    const Placed* before = nullptr;
    for (const Placed& placed : plan)
    {
        const float ratio = top > 0 ? std::max(placed.Scale / top, 0.0001f) : 1;
        data.Primitives.push_back(placed.Primitive);
        data.Scales.push_back(top *
                              tuning.Levels[static_cast<std::size_t>(HapticSteps::Nearest(tuning.Levels, ratio))]);
        // A delay is the pause after the end of the entry before. If that one ends at 80 and this
        // one starts at 70, the -10 gives way to the limit from GapBetween.
        data.Delays.push_back(before
                                  ? std::max(GapBetween(*before, placed, tuning), RoundMs(placed.Start - before->End()))
                                  : std::max(0, RoundMs(placed.Start)));
        before = &placed;
    }
    return data;
}

// ---- Waveform

std::int32_t AmplitudeOf(float intensity)
{
    // Whatever is above zero stays at least 1: 0.001 * 255 would round to 0 and turn a faint part
    // into silence.
    return intensity > 0 ? std::clamp(RoundMs(intensity * 255), 1, 255) : 0;
}

Data BuildWaveform(const HapticCue& cue, const Tuning& tuning)
{
    std::vector<std::int32_t> cells(static_cast<std::size_t>(CeilToInt(cue.LengthMs)) + 1); // of a millisecond
    // Clips to the cells, so a pulse that runs over the end is cut. Where marks overlap the louder
    // one wins; amplitudes are not added, which keeps them within 255.
    const auto fill = [&cells](std::int32_t from, std::int32_t count, std::int32_t amplitude)
    {
        const auto size = static_cast<std::int32_t>(cells.size());
        for (std::int32_t i = std::max(from, 0); i < std::min(from + count, size); ++i)
            cells[static_cast<std::size_t>(i)] = std::max(cells[static_cast<std::size_t>(i)], amplitude);
    };
    // With a step below 1 the loop over a segment would never advance.
    const std::int32_t step = std::max(1, tuning.WaveStepMs);
    for (const HapticSegment& segment : cue.Segments)
        for (std::int32_t at = TruncateToInt(segment.StartMs()); at < CeilToInt(segment.EndMs()); at += step)
        {
            // The middle stands for the whole step. The last step may reach past the end, where
            // Sample would return silence, so the time is held at the end.
            const float middle = std::min(static_cast<float>(at) + static_cast<float>(step) / 2, segment.EndMs());
            fill(at, step, AmplitudeOf(segment.Sample(middle).Intensity));
        }
    for (const HapticTransient& tap : cue.Transients)
        fill(RoundMs(tap.TimeMs), std::clamp(tuning.TransientPulseMs, 1, 20), AmplitudeOf(tap.Intensity));
    // One cell stays even in a silent cue, so the arrays below are not empty.
    while (cells.size() > 1 && cells.back() == 0)
        cells.pop_back();

    Data data = {.Rung = Rung::Waveform};
    for (const std::int32_t amplitude : cells)
    {
        // Cells 0, 0, 128, 128, 128, 64 become amplitudes 0, 128, 64 with timings 2, 3, 1. Both
        // arrays grow together and keep the same length.
        if (data.Amplitudes.empty() || data.Amplitudes.back() != amplitude)
        {
            data.Amplitudes.push_back(amplitude);
            data.Timings.push_back(0);
        }
        ++data.Timings.back();
    }
    return data;
}

// ---- Envelope

// What of a cue is strongest at a time. A tap is a ramp up and one down.
HapticPoint StrongestAt(const HapticCue& cue, float ms, float ramp)
{
    HapticPoint strongest = {ms, 0, cue.Transients.empty() ? 0.5f : cue.Transients.front().Sharpness};
    const auto offer = [&strongest](float intensity, float sharpness)
    {
        if (intensity > strongest.Intensity)
            strongest = {strongest.TimeMs, intensity, sharpness};
    };
    // The peak comes one ramp after the tap's time. A tap of 0.8 at 100 ms with a ramp of 20 gives
    // 0.4 at 110, 0.8 at 120 and 0 at 140. Further out the value is negative and is ignored.
    for (const HapticTransient& tap : cue.Transients)
        offer(tap.Intensity * (1 - std::abs(ms - tap.TimeMs - ramp) / ramp), tap.Sharpness);
    for (const HapticSegment& segment : cue.Segments)
    {
        const HapticPoint point = segment.Sample(ms);
        offer(point.Intensity, point.Sharpness);
    }
    return strongest;
}

std::vector<float> TimesOf(const HapticCue& cue, float ramp)
{
    // PointsOf samples the cue at these times alone, so a bend that isn't listed here is lost.
    // Duplicates may stay in; PointsOf skips them.
    std::vector<float> times;
    for (const HapticTransient& tap : cue.Transients)
        times.insert(times.end(), {tap.TimeMs, tap.TimeMs + ramp, tap.TimeMs + 2 * ramp});
    for (const HapticSegment& segment : cue.Segments)
    {
        for (const HapticPoint& point : segment.Points)
            times.push_back(point.TimeMs);
        // A point one ramp ahead lets the way up to the segment begin there, instead of stretching
        // back to whatever point came before.
        if (segment.StartMs() > ramp)
            times.push_back(segment.StartMs() - ramp);
        times.insert(times.end(), {segment.StartMs() + ramp, segment.EndMs() + ramp});
    }
    std::ranges::sort(times);
    return times;
}

HapticPoint Between(const HapticPoint& from, const HapticPoint& to, float part)
{
    return {from.TimeMs + (to.TimeMs - from.TimeMs) * part, from.Intensity + (to.Intensity - from.Intensity) * part,
            from.Sharpness + (to.Sharpness - from.Sharpness) * part};
}

// Points on the straight way between their neighbours say nothing.
void DropNeedless(std::vector<HapticPoint>& points)
{
    constexpr float Same = 0.005f;
    // Goes backwards so that erasing doesn't shift the points still to be visited, and never
    // touches the first or the last. The list must not be empty, as 1 is taken from its size.
    for (std::size_t i = points.size() - 1; i-- > 1;)
    {
        const HapticPoint& before = points[i - 1];
        const HapticPoint& after = points[i + 1];
        const float length = after.TimeMs - before.TimeMs;
        if (length <= 0)
            continue;
        const HapticPoint straight = Between(before, after, (points[i].TimeMs - before.TimeMs) / length);
        if (std::abs(straight.Intensity - points[i].Intensity) <= Same &&
            std::abs(straight.Sharpness - points[i].Sharpness) <= Same)
            points.erase(points.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

std::vector<HapticPoint> PointsOf(const HapticCue& cue, float ramp)
{
    std::vector<HapticPoint> points = {{0, 0, 0.5f}};
    // The margin drops times that are equal or nearly so, and also time 0, which the first point
    // already covers.
    for (const float ms : TimesOf(cue, ramp))
        if (ms > points.back().TimeMs + 0.01f)
            points.push_back(StrongestAt(cue, ms, ramp));
    if (points.size() < 2)
        return points;
    // The first point is silent, so it borrows the next one's sharpness; otherwise the sharpness
    // would drift during the first ramp.
    points.front().Sharpness = points[1].Sharpness;
    if (const HapticPoint last = points.back(); last.Intensity > 0)
        points.push_back({last.TimeMs + ramp, 0, last.Sharpness});
    // One silent point is enough at the end. More would lengthen the envelope and count against
    // EnvelopeMaxSize.
    while (points.size() > 2 && points.back().Intensity <= 0 && points[points.size() - 2].Intensity <= 0)
        points.pop_back();
    DropNeedless(points);
    return points;
}

Data BuildEnvelope(const HapticCue& cue, const Caps& caps)
{
    const std::int32_t ramp = std::max(1, caps.EnvelopeMinMs);
    const std::vector<HapticPoint> points = PointsOf(cue, static_cast<float>(ramp));
    if (points.size() < 2)
        return {};
    Data data = {.Rung = Rung::Envelope, .EnvInitialSharpness = points[1].Sharpness};
    // An entry describes the end of a ramp, so the point at index 0 is just the start and isn't
    // sent.
    for (std::size_t i = 1; i < points.size(); ++i)
    {
        const std::int32_t length = std::max(ramp, RoundMs(points[i].TimeMs - points[i - 1].TimeMs));
        // Rounds up: a length of 250 with a maximum of 100 gives 249 / 100 + 1 = 3 ramps of 83 ms.
        // A maximum of 0 or less means no splitting.
        const std::int32_t ramps = caps.EnvelopeMaxMs > 0 ? (length - 1) / caps.EnvelopeMaxMs + 1 : 1;
        for (std::int32_t j = 1; j <= ramps; ++j)
        {
            const HapticPoint end =
                Between(points[i - 1], points[i], static_cast<float>(j) / static_cast<float>(ramps));
            data.EnvIntensities.push_back(Clamp01(end.Intensity));
            data.EnvSharpness.push_back(Clamp01(end.Sharpness));
            data.EnvDurations.push_back(std::max(ramp, length / ramps));
        }
    }
    // Android wants an envelope to finish at intensity 0, so this holds whatever the last point
    // gave.
    data.EnvIntensities.back() = 0;
    return data;
}

// ---- The choice

bool EnvelopeFits(const HapticCue& cue, const Caps& caps, const Tuning& tuning)
{
    // Envelope effects came with API 36. A tap is drawn as two ramps, so a device whose shortest
    // ramp is too long would smear it.
    if (caps.Api < 36 || !caps.Envelope || caps.EnvelopeMinMs < 1 || caps.EnvelopeMinMs > tuning.EnvelopeMaxRampMs)
        return false;
    if (caps.EnvelopeMaxSize <= 0)
        return true;
    // The number of ramps is known only after splitting, so the envelope is built in full here,
    // and again in Build.
    const Data data = BuildEnvelope(cue, caps);
    return data.Rung == Rung::Envelope && std::ssize(data.EnvIntensities) <= caps.EnvelopeMaxSize;
}

bool IsComposable(const HapticCue& cue, const Caps& caps)
{
    const std::uint32_t mask = cue.PrimitiveMask();
    const std::uint32_t taps = mask & ~RiseMask;
    // Taps must be supported as they are, while either rise can stand in for the other: a cue with
    // just QuickRise composes on a device that has just SlowRise. Compositions need API 30.
    return caps.Api >= 30 && cue.Composable && mask != 0 && (taps == 0 || caps.SupportsAll(taps)) &&
           (taps == mask || (caps.PrimitiveMask & RiseMask) != 0);
}

bool HasKnownLengths(const HapticCue& cue, const Caps& caps)
{
    const auto isKnown = [&caps](HapticPrimitive primitive) { return caps.DurationOf(primitive) > 0; };
    return std::ranges::all_of(cue.Primitives,
                               [&](const HapticPrimitiveHit& hit)
                               {
                                   return IsRise(hit.Primitive)
                                              ? std::ranges::any_of(Rises, [&](HapticPrimitive rise)
                                                                    { return caps.Supports(rise) && isKnown(rise); })
                                              : isKnown(hit.Primitive);
                               });
}

// A composition is richer, but where its primitives last much too long or short a waveform is nearer to the cue.
bool CompositionFits(const HapticCue& cue, const Caps& caps, const Tuning& tuning)
{
    constexpr float RingMs = 30; // that a motor goes on after its effect
    // Without lengths the felt time can't be worked out, so the composition is kept.
    if (!HasKnownLengths(cue, caps))
        return true;
    const float drawn = HapticRaster::FeltMs(HapticRaster::Flat(cue), tuning.PerceivedFloor, 0);
    const float composed = HapticRaster::FeltMs(HapticRaster::Composition(BuildComposition(cue, caps, tuning), caps),
                                                tuning.PerceivedFloor, RingMs);
    if (drawn == 0 || composed == 0)
        return false;
    const float waved = caps.AmplitudeControl ? HapticRaster::FeltMs(HapticRaster::Waveform(BuildWaveform(cue, tuning)),
                                                                     tuning.PerceivedFloor, RingMs)
                                              : 0;
    // Too long and too short count alike: for a drawn 100 ms, felt times of 200 and 50 both give
    // 1. The inner max keeps the divisor from falling below 1.
    const auto error = [drawn](float felt)
    { return std::max(felt, drawn) / std::max(1.0f, std::min(felt, drawn)) - 1; };
    // One of these reasons is enough to keep the composition. The waveform wins only if it is
    // clearly nearer: with a composition error of 1.0 and a WaveformMinGain of 0.3, its own error
    // must be 0.7 or less.
    return std::max(drawn, composed) <= tuning.DurationCheckMinMs || waved == 0 ||
           error(composed) < tuning.DurationTolerance || error(waved) > error(composed) - tuning.WaveformMinGain;
}
}

Rung HapticAndroidLadder::Choose(const HapticCue& cue, const Caps& caps, const Tuning& tuning, std::int32_t below)
{
    // After a refusal the caller passes the refused rung as the limit, and so gets a strictly
    // poorer one or Off.
    const auto isAllowed = [below](Rung rung) { return static_cast<std::int32_t>(rung) < below; };
    if (!caps.HasVibrator)
        return Rung::Off;
    if (isAllowed(Rung::Envelope) && EnvelopeFits(cue, caps, tuning))
        return Rung::Envelope;
    if (isAllowed(Rung::Composition) && IsComposable(cue, caps) && CompositionFits(cue, caps, tuning))
        return Rung::Composition;
    if (isAllowed(Rung::Waveform) && caps.AmplitudeControl)
        return Rung::Waveform;
    // Whatever is less important than the first rank would feel like it as a bare pulse.
    return isAllowed(Rung::Pulse) && cue.Priority == 0 ? Rung::Pulse : Rung::Off;
}

Data HapticAndroidLadder::Build(const HapticCue& cue, Rung rung, const Caps& caps, const Tuning& tuning)
{
    // Doesn't test whether the device can take the rung, so it should come from Choose with the
    // same caps and tuning.
    switch (rung)
    {
    case Rung::Envelope:
        return BuildEnvelope(cue, caps);
    case Rung::Composition:
        return BuildComposition(cue, caps, tuning);
    case Rung::Waveform:
        return BuildWaveform(cue, tuning);
    case Rung::Pulse:
        return {.Rung = Rung::Pulse, .PulseMs = std::clamp(tuning.PulseMs, 1, 20)};
    default:
        return {};
    }
}
}
