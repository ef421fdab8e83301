/*
 * Builds cues out of word definitions and answers questions about them, such as the intensity at a
 * given time. HapticCue::Build looks up each placed word and lets a Drawing shift, scale and, if
 * asked, reverse its taps, curves and primitives into the cue. Then it sorts the marks, warns of
 * segments that lie too close together, and measures length and energy. Primitives survive only if
 * every word was found and none that drew something lacks them; otherwise the cue is marked as not
 * composable.
 */
#include "Services/Haptics/HapticCue.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "Base/Format.h"
#include "Services/Haptics/HapticLibrary.h"

namespace Tornik::Services
{
namespace
{
float Limited(float value) // to 0..1; what is no number is nothing
{
    // The comparison is false for NaN, and infinity comes out as 1.
    return value > 0 ? std::min(value, 1.0f) : 0;
}

// How long a word lasts, and where its envelopes lie in it.
struct WordSpan
{
    float Length = 0;
    float EnvelopeStart = 0;
    float EnvelopeEnd = 0;
};

WordSpan SpanOf(const HapticWordDef& word, HapticWordPart part)
{
    // The start begins at the largest float so that the first curve replaces it; without a usable
    // curve it stays above the end, and both become 0. Length counts from the word's zero: taps at
    // 0 and 120 with a curve from 20 to 220 give 220.
    WordSpan span{0, std::numeric_limits<float>::max(), 0};
    if (part != HapticWordPart::Continuous)
        for (const HapticTransient& tap : word.Transients)
            span.Length = std::max(span.Length, tap.TimeMs);
    if (part != HapticWordPart::Transients)
        for (const HapticContinuous& curve : word.Continuous)
            if (curve.Points.size() >= 2)
            {
                span.EnvelopeStart = std::min(span.EnvelopeStart, curve.StartMs + curve.Points.front().TimeMs);
                span.EnvelopeEnd = std::max(span.EnvelopeEnd, curve.StartMs + curve.DurationMs());
                span.Length = std::max(span.Length, span.EnvelopeEnd);
            }
    if (span.EnvelopeStart > span.EnvelopeEnd)
        span.EnvelopeStart = span.EnvelopeEnd = 0;
    return span;
}

// Draws one word into a cue.
class Drawing
{
public:
    // Holds references, so cue, word and placement must outlive it. The span covers just the
    // placed part, so a reversed word is mirrored within what is really drawn.
    Drawing(HapticCue& cue, const HapticWordDef& word, const HapticPlacement& place)
        : _cue(cue), _word(word), _place(place), _span(SpanOf(word, place.Part))
    {
    }

    void AddTaps() const
    {
        if (_place.Part == HapticWordPart::Continuous)
            return;
        for (const HapticTransient& tap : _word.Transients)
            _cue.Transients.push_back(Placed(tap, 0));
    }

    // False when a curve has too few points to be one.
    [[nodiscard]] bool AddEnvelopes() const
    {
        if (_place.Part == HapticWordPart::Transients)
            return true;
        bool isWhole = true;
        for (const HapticContinuous& curve : _word.Continuous)
        {
            if (curve.Points.size() < 2)
            {
                isWhole = false;
                continue;
            }
            HapticSegment segment;
            for (const HapticPoint& point : curve.Points)
                segment.Points.push_back(Placed(point, curve.StartMs));
            // TimeOf has mirrored the times, so the points now run from late to early, while
            // Sample and Measure need them ascending.
            if (_place.Reverse)
                std::ranges::reverse(segment.Points);
            _cue.Segments.push_back(std::move(segment));
        }
        return isWhole;
    }

    void AddPrimitives() const
    {
        // Envelope primitives belong to the curves and the others to the taps, so placing one part
        // of a word brings along just the primitives of that part.
        for (const HapticPrimitiveHit& hit : _word.Android)
            if (IsEnvelope(hit.Primitive))
            {
                if (_place.Part != HapticWordPart::Transients)
                    _cue.Primitives.push_back(Ramp(hit));
            }
            else if (_place.Part != HapticWordPart::Continuous)
                _cue.Primitives.push_back(
                    {hit.Primitive, TimeOf(hit.TimeMs), Limited(hit.Intensity * _place.Scale), 0});
    }

private:
    [[nodiscard]] float TimeOf(float wordMs) const
    {
        // With an offset of 100, a time scale of 2 and a length of 50, a mark at 10 lands at 120,
        // or at 180 in reverse.
        return _place.OffsetMs + _place.TimeScale() * (_place.Reverse ? _span.Length - wordMs : wordMs);
    }

    template <typename Mark>
    [[nodiscard]] Mark Placed(const Mark& mark, float startMs) const
    {
        return {TimeOf(startMs + mark.TimeMs), Limited(mark.Intensity * _place.Scale),
                Limited(mark.Sharpness + _place.SharpnessShift)};
    }

    // Backwards a rise is a fall. It keeps its distance from the start of the envelope, wherever that now is.
    [[nodiscard]] HapticPrimitiveHit Ramp(const HapticPrimitiveHit& hit) const
    {
        // Already stretched, so the limit for a QuickRise is compared with the time as played, not
        // as written in the word.
        const float length = _place.TimeScale() * (_span.EnvelopeEnd - _span.EnvelopeStart);
        HapticPrimitive primitive = hit.Primitive;
        float time = hit.TimeMs;
        if (_place.Reverse)
        {
            primitive =
                primitive == HapticPrimitive::QuickFall ? HapticPrimitive::QuickRise : HapticPrimitive::QuickFall;
            // The mirrored envelope starts at Length - EnvelopeEnd, and the old distance from
            // EnvelopeStart is added to that. For a length of 220, an envelope from 0 to 100 and a
            // hit at 0, the result is 120.
            time += _span.Length - _span.EnvelopeEnd - _span.EnvelopeStart;
        }
        else if (primitive == HapticPrimitive::SlowRise && length <= HapticCue::QuickRiseMaxMs)
            primitive = HapticPrimitive::QuickRise;
        return {primitive, _place.OffsetMs + _place.TimeScale() * time, Limited(hit.Intensity * _place.Scale), length};
    }

    HapticCue& _cue;
    const HapticWordDef& _word;
    const HapticPlacement& _place;
    WordSpan _span;
};

void Sort(HapticCue& cue)
{
    std::ranges::stable_sort(cue.Transients, {}, &HapticTransient::TimeMs);
    std::ranges::stable_sort(cue.Segments, {}, &HapticSegment::StartMs);
    // At the same time a tap comes before an envelope, since false sorts before true. Other ties
    // keep the order of the words.
    std::ranges::stable_sort(cue.Primitives, {},
                             [](const HapticPrimitiveHit& hit)
                             { return std::tuple(hit.TimeMs, IsEnvelope(hit.Primitive)); });
}

void Measure(HapticCue& cue)
{
    // Adds to what the cue holds, so it may run just once for each cue. Energy is intensity times
    // seconds, with a tap counted as a block of TransientMs.
    for (const HapticTransient& tap : cue.Transients)
    {
        cue.LengthMs = std::max(cue.LengthMs, tap.TimeMs + cue.TransientMs);
        cue.Energy += tap.Intensity * cue.TransientMs / 1000;
    }
    for (const HapticSegment& segment : cue.Segments)
    {
        cue.LengthMs = std::max(cue.LengthMs, segment.EndMs());
        for (std::size_t i = 1; i < segment.Points.size(); ++i)
        {
            const HapticPoint& from = segment.Points[i - 1];
            const HapticPoint& to = segment.Points[i];
            // The area under a straight line: from 0.2 to 0.6 in 500 ms gives 0.4 * 500 / 1000 =
            // 0.2.
            cue.Energy += (from.Intensity + to.Intensity) / 2 * (to.TimeMs - from.TimeMs) / 1000;
        }
    }
    for (const HapticPrimitiveHit& hit : cue.Primitives)
        cue.LengthMs = std::max(cue.LengthMs, hit.TimeMs + cue.TransientMs);
}
}

HapticPoint HapticSegment::Sample(float timeMs) const
{
    // Written as a negation so that NaN counts as outside. The segment needs at least one point,
    // as the first is read here.
    if (!(timeMs >= StartMs() && timeMs <= EndMs()))
        return {timeMs, 0, Points.front().Sharpness};
    const auto to = std::find_if(Points.begin() + 1, Points.end(),
                                 [timeMs](const HapticPoint& point) { return point.TimeMs >= timeMs; });
    if (to == Points.end())
        return Points.back();
    const HapticPoint& from = *(to - 1);
    const float length = to->TimeMs - from.TimeMs;
    // Between 0.2 at 0 ms and 0.6 at 100 ms, time 25 gives the part 0.25 and an intensity of 0.3.
    // Two points at the same time would divide by zero, so the later one is taken.
    const float part = length > 0 ? (timeMs - from.TimeMs) / length : 1;
    return {timeMs, from.Intensity + (to->Intensity - from.Intensity) * part,
            from.Sharpness + (to->Sharpness - from.Sharpness) * part};
}

float HapticCue::PeakIntensity() const
{
    float peak = 0;
    for (const HapticTransient& tap : Transients)
        peak = std::max(peak, tap.Intensity);
    for (const HapticSegment& segment : Segments)
        for (const HapticPoint& point : segment.Points)
            peak = std::max(peak, point.Intensity);
    return peak;
}

std::uint32_t HapticCue::PrimitiveMask() const
{
    std::uint32_t mask = 0;
    for (const HapticPrimitiveHit& hit : Primitives)
        mask |= MaskOf(hit.Primitive);
    return mask;
}

HapticCue HapticCue::Build(const HapticCueDef& definition, const HapticLibrary& words, float transientMs,
                           std::vector<std::string>* warnings)
{
    const std::string_view id = HapticCueIds::NameOf(definition.Id);
    // The cue's name is always {0}, so the details of a pattern start at {1}.
    const auto warn = [&](std::string_view pattern, const auto&... details)
    {
        if (warnings)
            warnings->push_back(Format(pattern, id, details...));
    };

    HapticCue cue;
    cue.Id = definition.Id;
    cue.Name = definition.Name.empty() ? std::string(id) : definition.Name;
    cue.Priority = std::clamp(definition.Priority, 0, 3);
    cue.Class = definition.Class;
    cue.CooldownMs = std::max(0.0f, definition.CooldownMs);
    cue.UiFallback = definition.UiFallback;
    cue.TransientMs = transientMs;
    cue.Composable = !definition.Words.empty();
    if (definition.Words.empty())
        warn("{0}: kelime yok");
    for (const HapticPlacement& place : definition.Words)
    {
        const HapticWordDef* const word = words.Word(place.Word);
        if (!word)
        {
            warn("{0}: {1} kelimesi kutuphanede yok", NameOf(place.Word));
            cue.Composable = false;
            continue;
        }
        // With a scale of 0 or NaN the word is still drawn, but silent, and its times still count
        // towards the length.
        if (!(place.Scale > 0))
            warn("{0}: {1} carpani {2}", NameOf(place.Word), place.Scale);
        const std::size_t drawn = cue.Transients.size() + cue.Segments.size();
        const std::size_t said = cue.Primitives.size();
        const Drawing drawing(cue, *word, place);
        drawing.AddTaps();
        if (!drawing.AddEnvelopes())
            warn("{0}: {1} zarfinda iki nokta yok", NameOf(place.Word));
        drawing.AddPrimitives();
        // A word that was drawn but has no primitives would be missing from a composition, so the
        // whole cue gives it up. A word that draws nothing doesn't matter here.
        if (cue.Transients.size() + cue.Segments.size() > drawn && cue.Primitives.size() == said)
            cue.Composable = false;
    }
    // Has to precede Measure, or primitives that won't be used could lengthen the cue.
    if (!cue.Composable)
        cue.Primitives.clear();
    // The loop below compares neighbours, which makes sense only once the segments are in order of
    // start.
    Sort(cue);
    for (std::size_t i = 1; i < cue.Segments.size(); ++i)
        if (cue.Segments[i].StartMs() - cue.Segments[i - 1].EndMs() < SegmentGapMs)
            warn("{0}: sureli parcalar ust uste (AHAP egrisi tek; en az {1} ms ara)", SegmentGapMs);
    Measure(cue);
    return cue;
}
}
