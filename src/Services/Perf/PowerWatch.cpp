#include "Services/Perf/PowerWatch.h"

#include "Engine/Device/Device.h"
#include "Engine/Device/Phone.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Perf
{
namespace
{
constexpr auto Period = std::chrono::seconds(5);

PowerReading ReadDevice()
try
{
    const Device::HeatReading heat = Device::Heat();
    return {.Thermal = static_cast<ThermalLevel>(heat.Level),
            .Headroom = heat.Headroom,
            .SavesPower = Device::SavesPower(),
            .IsBatteryMode = Phone::IsInBatteryMode()};
}
catch (const std::exception& error)
{
    GameLog::Warn(std::string("PowerSignals: okunamadi: ") + error.what());
    return {};
}
}

PowerWatch::PowerWatch() : _last(ReadDevice())
{
    _reader.emplace("TornikPower", Period,
                    [this]
                    {
                        const PowerReading reading = ReadDevice();
                        const std::lock_guard lock(_mutex);
                        _last = reading;
                    });
}

PowerReading PowerWatch::Last() const
{
    if (_read)
        return _read();
    const std::lock_guard lock(_mutex);
    return _last;
}
}
