#include <algorithm>
#include <cmath>
#include <filesystem>
#include <optional>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"

// How warm the machine is, as its kernel has it.
namespace Tornik::Device
{
namespace
{
constexpr float DegreesOfHeadroom = 30; // below the throttling point nothing is used up of it

std::string Line(const std::filesystem::path& path)
{
    try
    {
        return Text::Trim(Files::ReadText(path));
    }
    catch (const FileError&)
    {
        return {};
    }
}

// Sensors that have nothing to say give 0, or less than the coldest winter.
std::optional<float> Degrees(const std::filesystem::path& path)
{
    const auto thousandths = Text::ParseInt64(Line(path));
    return thousandths && *thousandths > 0 && *thousandths < 200'000
               ? std::optional(static_cast<float>(*thousandths) / 1000)
               : std::nullopt;
}

HeatReading HeatOf(const std::filesystem::path& zone)
{
    const auto now = Degrees(zone / "temp");
    if (!now)
        return {};
    float slows = 1000; // from here on the machine slows itself down, or wants to
    float ends = 1000;  // and here it goes off
    for (int i = 0;; ++i)
    {
        const std::string point = "trip_point_" + std::to_string(i);
        const std::string type = Line(zone / (point + "_type"));
        if (type.empty())
            break;
        const auto at = Degrees(zone / (point + "_temp"));
        if (at && (type == "passive" || type == "hot"))
            slows = std::min(slows, *at);
        if (at && type == "critical")
            ends = std::min(ends, *at);
    }
    slows = std::min(slows, ends - 10);
    if (slows > 200)
        return {};
    const float headroom = std::max(1 - (slows - *now) / DegreesOfHeadroom, 0.0f);
    const int level = *now >= ends - 3 ? 3 : *now >= slows ? 2 : *now >= slows - 5 ? 1 : 0;
    return {level, headroom};
}
}

HeatReading Heat(const std::string& folder)
{
    HeatReading hottest;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none))
        if (entry.path().filename().string().starts_with("thermal_zone"))
        {
            const HeatReading heat = HeatOf(entry.path());
            hottest.Level = std::max(hottest.Level, heat.Level);
            hottest.Headroom = std::fmax(hottest.Headroom, heat.Headroom); // one that isn't a number counts less
        }
    return hottest;
}
}
