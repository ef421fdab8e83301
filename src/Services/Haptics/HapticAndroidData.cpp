#include "Services/Haptics/HapticAndroidData.h"

namespace Tornik::Services
{
std::string_view NameOf(HapticAndroidRung rung)
{
    constexpr std::array<std::string_view, HapticAndroidRungs> Names = {"Off", "Pulse", "Waveform", "Composition",
                                                                        "Envelope"};
    return Names[static_cast<std::size_t>(rung)];
}

std::string_view NameOf(HapticPrimitive primitive)
{
    constexpr std::array<std::string_view, HapticPrimitiveCount> Names = {
        "None", "Click", "Thud", "Spin", "QuickRise", "SlowRise", "QuickFall", "Tick", "LowTick"};
    return Names[static_cast<std::size_t>(primitive)];
}

HapticAndroidCaps HapticAndroidCaps::FromReport(std::span<const std::int32_t> report)
{
    constexpr std::size_t Fields = 8; // before the lengths
    if (report.size() < Fields)
        return {};
    HapticAndroidCaps caps = {.Api = report[0],
                              .HasVibrator = report[1] != 0,
                              .AmplitudeControl = report[2] != 0,
                              .Envelope = report[3] != 0,
                              .EnvelopeMinMs = report[4],
                              .EnvelopeMaxMs = report[5],
                              .EnvelopeMaxSize = report[6],
                              .PrimitiveMask = static_cast<std::uint32_t>(report[7])};
    for (std::size_t i = 1; i < caps.PrimitiveMs.size() && Fields + i - 1 < report.size(); ++i)
        caps.PrimitiveMs[i] = report[Fields + i - 1];
    return caps;
}
}
