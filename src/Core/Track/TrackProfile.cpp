#include "Core/Track/TrackProfile.h"

#include <cmath>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Core/Track/DeckClearance.h"
#include "Core/Track/HeightCurve.h"
#include "Core/Track/PlainSegments.h"
#include "Core/Track/RouteCards.h"

namespace Tornik::Core
{
namespace
{
void Check(const SegmentSpec& segment, float x)
{
    const std::string kind(NameOf(segment.Kind));
    if (!std::isfinite(segment.Length) || segment.Length <= 0)
        throw ArgumentError(Format("Parca uzunlugu pozitif olmali: {0}", kind), "segments");
    if (kind.empty())
        throw ArgumentOutOfRangeError("Bilinmeyen parca turu.", "Kind", ToText(std::int64_t(segment.Kind)));
    if (x + segment.Length > TrackProfile::MaxLength)
        throw ArgumentError("Parkur cok uzun: " + ToText(x + segment.Length), "segments");
}

// Returns the length of the whole course.
float LaySegments(std::span<const SegmentSpec> segments, RouteBuild& b)
{
    b.AddKeys({{0, 0}});
    float x = 0;
    float y = 0;
    for (const SegmentSpec& segment : segments)
    {
        Check(segment, x);
        y = IsRouteCard(segment.Kind) ? AddRouteCard(segment, x, y, b) : AddPlainSegment(segment, x, y, b);
        x += segment.Length;
        ++b.Segment;
    }
    return x;
}

std::vector<TrackSample> SampleGround(const RouteBuild& b, float length)
{
    std::vector<TrackSample> samples(static_cast<std::size_t>(std::floor(length * 4)) + 1);
    const auto at = [length](std::size_t k)
    { return std::min(static_cast<float>(k) * TrackProfile::SampleStep, length); };

    HeightCurve curve(b.Keys);
    for (std::size_t k = 0; k < samples.size(); ++k)
    {
        const HeightCurve::Point point = curve.Next(at(k));
        samples[k] = {.Height = point.Y, .Slope = point.Slope};
    }
    // Both edges of a gap are ground. Where gaps overlap, the one laid first counts.
    for (const Stretch& gap : b.Gaps)
    {
        for (std::size_t k = static_cast<std::size_t>(gap.Start * 4); k < samples.size() && at(k) < gap.End; ++k)
        {
            if (at(k) > gap.Start && samples[k].HasGround())
                samples[k].GapEnd = gap.End;
        }
    }
    return samples;
}
}

TrackProfile TrackProfile::Build(std::span<const SegmentSpec> segments)
{
    if (segments.empty())
        throw ArgumentError("Parkur en az bir parca icermeli.", "segments");

    RouteBuild b;
    TrackProfile profile;
    profile._length = LaySegments(segments, b);
    profile._samples = SampleGround(b, profile._length);
    DeckClearance(b.Spans.Ledges, profile._samples).MoveBoxes(b.Boxes, b.BoxHeights);
    profile._spans = std::move(b.Spans);
    profile._boxes = std::move(b.Boxes);
    profile._boxHeights = std::move(b.BoxHeights);
    profile._boxFacts = std::move(b.BoxFacts);
    profile.DescribeBoxes();
    return profile;
}
}
