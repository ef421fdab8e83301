#include "Services/Haptics/HapticAhap.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <string_view>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Services
{
namespace
{
constexpr std::size_t MaxCurvePoints = 16;
constexpr float ResetMs = 1; // after a segment, when its curves let go of what follows

std::string Number(float value)
{
    return FormatNumber(RoundHalfEven(static_cast<double>(value) * 10000) / 10000, "0.####");
}
std::string Seconds(float ms)
{
    return Number(ms / 1000);
}

std::string Parameter(std::string_view id, float value)
{
    return R"({"ParameterID":")" + std::string(id) + R"(","ParameterValue":)" + Number(Clamp01(value)) + "}";
}

// `type` bears its quotes and, if need be, what else the event has.
std::string Event(float ms, const std::string& type, float intensity, float sharpness)
{
    return R"(,{"Event":{"Time":)" + Seconds(ms) + R"(,"EventType":)" + type + R"(,"EventParameters":[)" +
           Parameter("HapticIntensity", intensity) + "," + Parameter("HapticSharpness", sharpness) + "]}}";
}

float PeakOf(const HapticSegment& segment)
{
    return std::ranges::max(segment.Points, {}, &HapticPoint::Intensity).Intensity;
}

// The curves of a segment reach the taps in it too, which are written so that they come out as they were drawn.
HapticTransient Compensated(const HapticTransient& tap, const HapticCue& cue)
{
    constexpr float Slack = 0.5f; // ms
    HapticTransient written = tap;
    for (const HapticSegment& segment : cue.Segments)
    {
        const float peak = PeakOf(segment);
        if (tap.TimeMs < segment.StartMs() || tap.TimeMs > segment.EndMs() + Slack || peak <= 0)
            continue;
        const HapticPoint there = segment.Sample(std::min(tap.TimeMs, segment.EndMs()));
        const float gain = there.Intensity / peak;
        written.Intensity = gain > 0.001f ? std::min(1.0f, tap.Intensity / gain) : tap.Intensity;
        written.Sharpness = tap.Sharpness - (there.Sharpness - segment.Points.front().Sharpness);
    }
    return written;
}

// In pieces that share a point, since a curve holds only so many.
void AddCurve(std::string& text, std::string_view id, const HapticSegment& segment, float neutral,
              const std::function<float(const HapticPoint&)>& valueOf)
{
    const std::size_t count = segment.Points.size() + 1; // with the reset
    const auto timeOf = [&](std::size_t i)
    { return i < segment.Points.size() ? segment.Points[i].TimeMs : segment.EndMs() + ResetMs; };
    for (std::size_t first = 0; first + 1 < count; first += MaxCurvePoints - 1)
    {
        text += R"(,{"ParameterCurve":{"ParameterID":")" + std::string(id) + R"(","Time":)" + Seconds(timeOf(first)) +
                R"(,"ParameterCurveControlPoints":[)";
        for (std::size_t i = first; i < std::min(first + MaxCurvePoints, count); ++i)
            text += (i == first ? R"({"Time":)" : R"(,{"Time":)") + Seconds(timeOf(i) - timeOf(first)) +
                    R"(,"ParameterValue":)" + Number(i < segment.Points.size() ? valueOf(segment.Points[i]) : neutral) +
                    "}";
        text += "]}}";
    }
}

void AddSegment(std::string& text, const HapticSegment& segment)
{
    const float peak = PeakOf(segment);
    const float length = segment.EndMs() - segment.StartMs();
    const float sharpness = segment.Points.front().Sharpness;
    if (length <= 0 || peak <= 0)
        return;
    text += Event(segment.StartMs(), R"("HapticContinuous","EventDuration":)" + Seconds(length), peak, sharpness);
    AddCurve(text, "HapticIntensityControl", segment, 1,
             [peak](const HapticPoint& point) { return Clamp01(point.Intensity / peak); });
    const auto shift = [sharpness](const HapticPoint& point)
    { return std::clamp(point.Sharpness - sharpness, -1.0f, 1.0f); };
    if (std::ranges::any_of(segment.Points, [&](const HapticPoint& point) { return std::abs(shift(point)) > 0.001f; }))
        AddCurve(text, "HapticSharpnessControl", segment, 0, shift);
}
}

std::string HapticAhap::Build(const HapticCue& cue)
{
    std::string pattern; // each element with a comma before it
    for (const HapticTransient& tap : cue.Transients)
    {
        const HapticTransient written = Compensated(tap, cue);
        pattern += Event(tap.TimeMs, R"("HapticTransient")", written.Intensity, written.Sharpness);
    }
    for (const HapticSegment& segment : cue.Segments)
        AddSegment(pattern, segment);
    return R"({"Version":1.0,"Metadata":{"Project":"Moxtide","Created":"HapticLibrary","Description":")" +
           std::string(HapticCueIds::NameOf(cue.Id)) + R"("},"Pattern":[)" + pattern.substr(pattern.empty() ? 0 : 1) +
           "]}";
}
}
