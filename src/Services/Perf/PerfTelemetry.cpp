#include "Services/Perf/PerfTelemetry.h"

#include <algorithm>
#include <cmath>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Services/Analytics.h"
#include "Services/Diag/FieldReports.h"
#include "Services/Diag/Outbox.h"
#include "Services/Perf/QualityApplier.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services::Perf
{
void PerfTelemetry::Begin(std::int32_t panelHz)
{
    _summary = {};
    _summary.Model = Device::Model();
    _summary.Os = Device::OperatingSystem();
    _summary.Gpu = Device::Graphics().Device;
    _summary.RamMb = Device::MachineMemory();
    _summary.ScreenWidth = Application::Current().Window().Width();
    _summary.ScreenHeight = Application::Current().Window().Height();
    _summary.BatteryFirst = Device::Battery().Level;
    _summary.PanelHz = panelHz;
    _race = {};
    _begun = Clock::RealNow();
    Device::ForgetMostMemory();
}

void PerfTelemetry::Frame(FrameContext context, float ms, std::int32_t thermalStep)
{
    if (context == FrameContext::Menu)
    {
        _summary.Menu.Add(ms);
        return;
    }
    _summary.Race.Add(ms);
    _race.Frames.Add(ms);
    _race.HottestStep = std::max(_race.HottestStep, thermalStep);
}

void PerfTelemetry::BeginRace()
{
    _race = {};
    ++_summary.Races;
}

void PerfTelemetry::Note(const PowerReading& power, std::int32_t thermalStep)
{
    _summary.HottestLevel = std::max(_summary.HottestLevel, static_cast<std::int32_t>(power.Thermal));
    _summary.HottestStep = std::max(_summary.HottestStep, thermalStep);
    _summary.MostHeadroom = std::fmax(_summary.MostHeadroom, power.Headroom); // one that isn't a number counts less
    _summary.SavedPower |= power.SavesPower;
    _summary.WasBatteryMode |= power.IsBatteryMode;
}
void PerfTelemetry::Note(GraphicsChoice choice)
{
    _summary.Choice = choice;
    _summary.Tier = QualityApplier::Tier();
    _summary.RenderScale = QualityApplier::Scale();
}
void PerfTelemetry::NoteRaceRate(std::int32_t rate)
{
    _summary.LeastRaceRate = std::min(_summary.LeastRaceRate, rate);
}

void PerfTelemetry::End()
{
    if (_summary.Menu.Seconds() + _summary.Race.Seconds() < ShortestSeconds)
        return;
    const Device::BatteryReading battery = Device::Battery();
    constexpr std::int64_t megabyte = 1 << 20;
    _summary.Build = Diag::FieldReports::BuildLabel();
    _summary.BatteryLast = battery.Level;
    _summary.IsCharging = battery.IsCharging || battery.IsFull;
    _summary.MostMemoryMb = static_cast<std::int32_t>(Device::MostMemory() / megabyte);
    _summary.Seconds = Clock::RealNow() - _begun;
    _summary.Funnel = Analytics::Funnel().Keys() > 0 ? Analytics::Funnel().ToJson() : std::string();
    _summary.Guide = Analytics::Guide().Keys() > 0 ? Analytics::Guide().ToJson() : std::string();
    _summary.Dodges = Analytics::Dodge().Count() > 0 ? Analytics::Dodge().ToJson() : std::string();
    _summary.Pads = PadReport ? PadReport() : std::string();
    const std::string json = _summary.ToJson();
    TryOrWarn("PerfTelemetry: yazilamadi",
              [&]
              {
                  Files::Replace(Device::DataFile(LastFile), json);
                  Diag::Outbox::Sessions().File.AddLatest(Dates::NowMs() / 1000, json, MostPending);
              });
}
}
