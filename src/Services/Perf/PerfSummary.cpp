#include "Services/Perf/PerfSummary.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Core/Meta/Save/JsonBody.h"

namespace Tornik::Services::Perf
{
namespace
{
using Core::Meta::MiniJson::Body;

// Names of devices are told apart without the characters that JSON would have to escape.
std::string Plain(std::string text)
{
    std::erase_if(text, [](char c) { return static_cast<unsigned char>(c) < ' ' || c == '"' || c == '\\'; });
    return text;
}

Body Frames(const FrameStats& stats)
{
    Body frames;
    frames.Add("n", stats.Count());
    if (stats.Count() == 0)
        return frames;
    return frames.AddRaw("sec", FormatNumber(stats.Seconds(), "0"))
        .AddRaw("p50", FormatNumber(stats.Percentile(0.5f), "0.0"))
        .AddRaw("p90", FormatNumber(stats.Percentile(0.9f), "0.0"))
        .AddRaw("p99", FormatNumber(stats.Percentile(0.99f), "0.0"))
        .AddRaw("max", FormatNumber(stats.MostMs(), "0"))
        .AddRaw("over20", FormatNumber(stats.ShareFrom(20), "0.000"))
        .AddRaw("over34", FormatNumber(stats.ShareFrom(34), "0.000"));
}
}

std::string PerfSummary::ToJson() const
{
    Body json;
    const auto number = [&](std::string_view key, float value) { json.AddRaw(key, FormatNumber(value, "0.###")); };
    const auto part = [&](std::string_view key, const std::string& object)
    {
        if (!object.empty())
            json.AddRaw(key, object);
    };
    json.Add("v", Version)
        .Add("build", Plain(Build))
        .Add("model", Plain(Model))
        .Add("os", Plain(Os))
        .Add("gpu", Plain(Gpu))
        .Add("ram", RamMb)
        .Add("sw", ScreenWidth)
        .Add("sh", ScreenHeight)
        .Add("tier", NameOf(Tier))
        .Add("choice", NameOf(Choice));
    number("rs", RenderScale);
    json.Add("menu", Frames(Menu))
        .Add("race", Frames(Race))
        .Add("races", Races)
        .Add("memPeak", MostMemoryMb)
        .Add("thermMax", HottestLevel)
        .Add("stepMax", HottestStep)
        .Add("raceFpsMin", LeastRaceRate)
        .Add("panelHz", PanelHz);
    if (std::isfinite(MostHeadroom))
        number("headMax", MostHeadroom);
    json.Add("lowPower", SavedPower).Add("gmBattery", WasBatteryMode);
    if (BatteryFirst >= 0)
        number("batt0", BatteryFirst);
    if (BatteryLast >= 0)
        number("batt1", BatteryLast);
    json.Add("charging", IsCharging);
    number("sec", static_cast<float>(Seconds));
    part("ftue", Funnel);
    part("ftue2", Guide);
    part("savus", Dodges);
    json.AddIfAny("pads", Plain(Pads));
    return json;
}
}
