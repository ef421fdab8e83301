#pragma once

#include <functional>
#include <limits>
#include <mutex>
#include <optional>

#include "Base/Repeater.h"
#include "Services/Perf/ThermalGovernor.h"

namespace Tornik::Services::Perf
{
struct PowerReading
{
    ThermalLevel Thermal = ThermalLevel::Nominal;
    float Headroom = std::numeric_limits<float>::quiet_NaN(); // as ThermalGovernor has it
    bool SavesPower = false;                                  // the person has asked the device to
    bool IsBatteryMode = false;                               // or to do so for this game

    [[nodiscard]] bool Saves() const { return SavesPower || IsBatteryMode; }
};

// How the device is doing, read every few seconds by a thread: some sensors take longer than a frame has.
class PowerWatch
{
public:
    using Read = std::function<PowerReading()>;

    PowerWatch();
    explicit PowerWatch(Read read) : _read(std::move(read)) {} // is asked anew by every Last

    [[nodiscard]] PowerReading Last() const;

private:
    const Read _read;
    mutable std::mutex _mutex;
    PowerReading _last;
    std::optional<Repeater> _reader;
};
}
