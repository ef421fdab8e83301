#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "Services/Perf/FrameStats.h"
#include "Services/Perf/QualityTier.h"

namespace Tornik::Services::Perf
{
// How the game ran on a device from when the player came until they went.
struct PerfSummary
{
    static constexpr std::int32_t Version = 1;

    std::string Build;
    std::string Model;
    std::string Os;
    std::string Gpu;
    std::int32_t RamMb = 0;
    std::int32_t ScreenWidth = 0; // pixels
    std::int32_t ScreenHeight = 0;
    QualityTier Tier = QualityTier::Balanced; // the last one
    GraphicsChoice Choice = GraphicsChoice::Auto;
    float RenderScale = 0;
    FrameStats Menu; // all outside of races
    FrameStats Race;
    std::int32_t Races = 0;
    std::int32_t MostMemoryMb = 0;
    std::int32_t HottestLevel = 0; // ThermalLevel
    std::int32_t HottestStep = 0;  // of the governor
    std::int32_t LeastRaceRate = 60;
    std::int32_t PanelHz = 0;
    float MostHeadroom = std::numeric_limits<float>::quiet_NaN();
    bool SavedPower = false; // at any time
    bool WasBatteryMode = false;
    float BatteryFirst = -1; // 0..1; below 0: unknown
    float BatteryLast = -1;
    bool IsCharging = false;
    double Seconds = 0;
    std::string Funnel; // these three are JSON
    std::string Guide;
    std::string Dodges;
    std::string Pads;

    [[nodiscard]] std::string ToJson() const;
};
}
