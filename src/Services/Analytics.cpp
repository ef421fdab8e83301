#include "Services/Analytics.h"

#include <cmath>
#include <utility>
#include <vector>

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Json.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Story/Reminders.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Services/BuildStamp.h"
#include "Services/GameLog.h"
#include "Services/SaveService.h"
#include "Services/Version.h"

namespace Tornik::Services
{
namespace
{
class FileSink final : public IAnalyticsSink
{
public:
    void Log(std::string_view, const std::string& json) override
    {
        try
        {
            if (Files::Length(_path) > Analytics::MaxBytes)
                Files::Truncate(_path, 0);
            Files::Append(_path, json + "\n");
        }
        catch (const FileError& error)
        {
            GameLog::Warn(std::string("Analytics: yazilamadi: ") + error.what());
        }
    }

private:
    std::string _path = Device::DataFile(Analytics::FileName);
};

std::shared_ptr<IAnalyticsSink> s_sink;
double s_sessionStart = -1; // real time; -1 before any session

float SessionSeconds()
{
    return s_sessionStart < 0 ? 0 : static_cast<float>(Clock::RealNow() - s_sessionStart);
}
}

Analytics::Value::Value(std::string_view text) : _json(Json::Quote(Text::Replace(text, "\"", "'"))) {}
Analytics::Value::Value(float value) : _json(std::isfinite(value) ? FormatNumber(value, "0.###") : "null") {}

Core::Meta::FtueFunnel& Analytics::Funnel()
{
    static Core::Meta::FtueFunnel funnel;
    return funnel;
}
Core::Meta::FtueFunnel& Analytics::Guide()
{
    static Core::Meta::FtueFunnel funnel;
    return funnel;
}
Core::Meta::DodgeTiming& Analytics::Dodge()
{
    static Core::Meta::DodgeTiming timing;
    return timing;
}

void Analytics::SetSink(std::shared_ptr<IAnalyticsSink> sink)
{
    s_sink = std::move(sink);
}

void Analytics::LogMetric(std::string_view name, Pairs pairs)
{
    if (!s_sink)
        s_sink = std::make_shared<FileSink>();
    std::string json = Format("{{\"t\":{0},\"e\":\"{1}\"", Dates::NowMs() / 1000, name);
    for (const Pair& pair : pairs)
        json += Format(",\"{0}\":", pair.Key) + pair.Content.Json();
    s_sink->Log(name, json + "}");
}

void Analytics::Log(std::string_view name, Pairs pairs)
{
    LogMetric(name, pairs);
    std::vector<std::pair<std::string, std::string>> texts;
    for (const Pair& pair : pairs)
        if (pair.Content.Json() != "null")
            texts.emplace_back(pair.Key, pair.Content.Json());
    (Core::Meta::FtueFunnel::IsGuideEvent(name) ? Guide() : Funnel()).Record(name, texts, SessionSeconds());
}

void Analytics::SessionStart(bool cold)
{
    s_sessionStart = Clock::RealNow();
    Core::Meta::MetaState& state = SaveService::State();
    const std::int64_t now = Dates::NowMs() / 1000;
    // By a clock that was ahead nobody is new here for years; by one that stands before the build, nobody ever.
    const std::int64_t built = BuildStamp::TryParse(BuildStamp::OfThisBuild).value_or(0) / 1000;
    if (now >= built && (state.InstallUnix < 1 || state.InstallUnix > now))
        state.InstallUnix = now;
    state.SessionCount = SaturatingAdd(state.SessionCount, 1);
    if (Core::Meta::Reminders::OnSessionStart(state, now))
        Log("remind_on");
    const std::int64_t age = state.InstallUnix > 0 ? now - state.InstallUnix : 0;
    Funnel().Begin(state.SessionCount, age);
    Guide().Begin(state.SessionCount, age);
    Dodge().Clear();
    Log("app_open", {{"version", Version::Text}, {"cold", cold ? 1 : 0}, {"ses", state.SessionCount}});
}

void Analytics::SessionEnd()
{
    if (s_sessionStart >= 0)
        Log("session_end", {{"seconds", TruncateToInt(SessionSeconds())}});
}
}
