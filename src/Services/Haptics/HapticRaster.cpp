#include "Services/Haptics/HapticRaster.h"

#include <algorithm>
#include <numeric>

#include "Base/Numbers.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Services
{
namespace
{
// Fills the whole milliseconds between two times where nothing stronger is yet.
template <typename Strength>
void Fill(std::vector<float>& raster, float fromMs, float toMs, Strength&& strengthAt)
{
    const auto limit = [&raster](float ms)
    { return std::clamp<std::int64_t>(RoundHalfEvenToInt(static_cast<double>(ms)), 0, std::ssize(raster)); };
    for (std::int64_t i = limit(fromMs); i < limit(toMs); ++i)
    {
        float& cell = raster[static_cast<std::size_t>(i)];
        cell = std::max(cell, strengthAt(static_cast<float>(i) + 0.5f));
    }
}

float ShapeOf(HapticPrimitive primitive, float part)
{
    if (!IsEnvelope(primitive))
        return 1;
    return primitive == HapticPrimitive::QuickFall ? 1 - part : part;
}

std::vector<float> Silence(float ms)
{
    return std::vector<float>(static_cast<std::size_t>(CeilToInt(ms)) + 1);
}
}

std::vector<float> HapticRaster::Flat(const HapticCue& cue)
{
    std::vector<float> raster = Silence(cue.LengthMs);
    for (const HapticSegment& segment : cue.Segments)
        Fill(raster, segment.StartMs(), segment.EndMs(), [&](float ms) { return segment.Sample(ms).Intensity; });
    for (const HapticTransient& tap : cue.Transients)
        Fill(raster, tap.TimeMs, tap.TimeMs + cue.TransientMs, [&](float) { return tap.Intensity; });
    return raster;
}

std::vector<float> HapticRaster::Composition(const HapticAndroidData& data, const HapticAndroidCaps& caps)
{
    const auto length = [&caps](HapticPrimitive primitive) { return static_cast<float>(caps.DurationOf(primitive)); };
    float total = 0;
    for (std::size_t i = 0; i < data.Primitives.size(); ++i)
        total += static_cast<float>(data.Delays[i]) + length(data.Primitives[i]);
    std::vector<float> raster = Silence(total);
    float time = 0;
    for (std::size_t i = 0; i < data.Primitives.size(); ++i)
    {
        const HapticPrimitive primitive = data.Primitives[i];
        const float start = time + static_cast<float>(data.Delays[i]);
        time = start + length(primitive);
        Fill(raster, start, time,
             [&](float ms) { return Clamp01(data.Scales[i] * ShapeOf(primitive, (ms - start) / length(primitive))); });
    }
    return raster;
}

std::vector<float> HapticRaster::Waveform(const HapticAndroidData& data)
{
    std::vector<float> raster;
    for (std::size_t i = 0; i < data.Timings.size(); ++i)
        raster.insert(raster.end(), static_cast<std::size_t>(data.Timings[i]),
                      static_cast<float>(data.Amplitudes[i]) / 255);
    raster.push_back(0);
    return raster;
}

float HapticRaster::FeltMs(std::span<const float> raster, float floor, float ringMs)
{
    const float peak = raster.empty() ? 0 : std::ranges::max(raster);
    if (peak <= 0)
        return 0;
    const auto isFelt = [least = peak * floor](float strength) { return strength >= least; };
    const auto first = std::ranges::find_if(raster, isFelt);
    const auto last = std::find_if(raster.rbegin(), raster.rend(), isFelt).base();
    return static_cast<float>(last - first) + ringMs;
}
}
