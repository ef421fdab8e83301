#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Records.h"
#include "Engine/Device/Phone.h"
#include "Services/Perf/QualityTier.h"

namespace Tornik::Services::Perf
{
struct DeviceFacts
{
    Phone::System System = Phone::System::None;
    std::string Model;
    std::string Gpu;
    std::int32_t RamMb = 0; // 0: unknown
};

// How much a device can draw, by what is known of it before it has drawn anything.
namespace DeviceTier
{
constexpr std::int32_t SaverRamMb = 3500; // with less memory a phone has to save, whatever its graphics can do
constexpr std::int32_t HighRamMb = 7000;

[[nodiscard]] QualityTier Classify(const DeviceFacts& device);
[[nodiscard]] QualityTier OfApple(std::string_view model); // "iPhone14,2"
[[nodiscard]] QualityTier OfGpu(std::string_view name);    // "Adreno (TM) 650"
}

// What the game has found out about its device. Lies in the save.
struct AutoTier
{
    QualityTier Tier = QualityTier::Balanced;
    bool IsLowRate = false;      // races run at the reduced frame rate
    std::int32_t SlowStreak = 0; // slow races in a row

    bool operator==(const AutoTier&) const = default;
};

// A row of the backend's table of devices that were overrated.
struct DeviceOverride
{
    std::string ModelPrefix;
    std::int32_t MostTier = -1; // below 0: no cap
    bool IsLowRate = false;

    [[nodiscard]] AutoTier ApplyTo(AutoTier found) const; // only ever lowers it

    static constexpr auto Fields()
    {
        return std::tuple{Field("p", &DeviceOverride::ModelPrefix), Field("max", &DeviceOverride::MostTier),
                          Field("r30", &DeviceOverride::IsLowRate)};
    }

    // The row with the longest prefix, in whatever case; of equal ones the first.
    [[nodiscard]] static std::optional<DeviceOverride> For(std::string_view model,
                                                           std::span<const DeviceOverride> table);
};
struct DeviceTable
{
    std::vector<DeviceOverride> Items;
    static constexpr auto Fields() { return std::tuple{Field("items", &DeviceTable::Items)}; }
};

// The share of the screen's pixels in each direction that the world is drawn with.
namespace RenderScale
{
constexpr float Smallest = 0.5f;

// `own` is what the tier draws with on a small screen, `shortSide` the screen's pixels, 0 when they aren't known.
[[nodiscard]] float For(QualityTier tier, float own, std::int32_t shortSide, float thermal);
}
}
