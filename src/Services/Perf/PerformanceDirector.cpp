#include "Services/Perf/PerformanceDirector.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Phone.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"
#include "Engine/Ui/Image.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/ITelemetryTransport.h"
#include "Services/Diag/Outbox.h"
#include "Services/GameLog.h"
#include "Services/Net/NetService.h"
#include "Services/Perf/TierTuner.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services::Perf
{
namespace
{
constexpr double PollSeconds = 10; // between two looks at how the device is doing

PerformanceDirector* s_instance = nullptr;

std::int32_t PanelHz()
{
    const Window& window = Application::Current().Window();
    double most = window.RefreshRate();
    for (const double rate : window.RefreshRates())
        most = std::max(most, rate);
    return most > 1 ? RoundHalfEvenToInt(most) : FramePolicy::Usual;
}
}

PerformanceDirector& PerformanceDirector::Install()
{
    return Scenes::Kept().Add("PerformanceDirector").Add<PerformanceDirector>();
}
PerformanceDirector* PerformanceDirector::Instance()
{
    return s_instance;
}

void PerformanceDirector::Created()
{
    s_instance = this;
    _model = Device::Model();
    // Exact frames look the same on a warm machine.
    _watch =
        Clock::IsExact() ? std::make_unique<PowerWatch>([] { return PowerReading(); }) : std::make_unique<PowerWatch>();
    _power = _watch->Last();
    _nextPoll = Clock::Frame().Real + PollSeconds;
    _panelHz = PanelHz();
    FollowRate();
    _telemetry.Begin(_panelHz);
    _telemetry.Note(_power, _governor.Step());
    FollowSave();
    _pause = AppLifecycle::PauseChanged().Subscribe([this](bool paused) { OnPause(paused); });
    _lowMemory = Application::Current().LowMemory.Subscribe(
        []
        {
            GameLog::Warn("Perf: dusuk bellek uyarisi; kullanilmayan varliklar birakiliyor");
            Template::ForgetUnused();
            Ui::Image::ForgetFiles();
        });
}

void PerformanceDirector::Started()
{
    AskForOverride().Forget();
    Diag::Outbox::Sessions().Send().Forget();
}

void PerformanceDirector::Destroyed()
{
    if (s_instance == this)
        s_instance = nullptr;
}

void PerformanceDirector::Frame()
{
    if (Clock::Frame().Real >= _nextPoll)
        PollPower();
    FollowScene();
    FollowSave();
    FollowRate();
    // In the background frames are few, and nobody sees them.
    if (!Application::Current().IsPaused())
        _telemetry.Frame(_context, Clock::Frame().RealDelta * 1000, _governor.Step());
}

// ---- How much is drawn

GraphicsChoice PerformanceDirector::Choice() const
{
    return static_cast<GraphicsChoice>(std::clamp(SaveService::State().Graphics, 0, 3));
}

void PerformanceDirector::SetChoice(GraphicsChoice choice)
{
    SaveService::State().Graphics = static_cast<std::int32_t>(choice);
    SaveService::MarkDirty();
    Apply();
}

QualityTier PerformanceDirector::Tier() const
{
    return TierFor(Choice(), SavesPower() ? QualityTier::Saver : _found.Tier);
}

bool PerformanceDirector::IsRaceRateReduced() const
{
    return Choice() == GraphicsChoice::Auto && _found.IsLowRate;
}

// The save says what was found out about this device; another one may have come, from another device or from nobody.
void PerformanceDirector::FollowSave()
{
    Core::Meta::MetaState& state = SaveService::State();
    if (state.AutoTier < 0 || state.AutoTierModel != _model)
    {
        state.AutoTier = static_cast<std::int32_t>(DeviceTier::Classify({.System = Phone::Runs(),
                                                                         .Model = _model,
                                                                         .Gpu = Device::Graphics().Device,
                                                                         .RamMb = Device::MachineMemory()}));
        state.AutoTierModel = _model;
        state.AutoRace30 = false;
        state.AutoSlowStreak = 0;
        SaveService::MarkDirty();
    }
    _found = {TierOf(state.AutoTier), state.AutoRace30, state.AutoSlowStreak};
    if (_override)
        _found = _override->ApplyTo(_found);
    Apply();
}

void PerformanceDirector::SetOverride(const std::optional<DeviceOverride>& row)
{
    _override = row;
    FollowSave();
}

void PerformanceDirector::Apply()
{
    const Window& window = Application::Current().Window();
    const Applied wanted{Tier(), _governor.Scale(), Choice(), std::min(window.Width(), window.Height())};
    if (_applied == wanted)
        return;
    _applied = wanted;
    QualityApplier::Apply(wanted.Tier, wanted.ThermalScale, wanted.ShortSide);
    _telemetry.Note(wanted.Choice);
}

// A table of devices that were overrated, asked for until there is an answer.
Task<> PerformanceDirector::AskForOverride()
{
    const auto transport = ServiceLocator::TryGetShared<Backend::ITelemetryTransport>();
    if (!transport || _hasAsked || _isAsking || Backend::AccountDeletion::Running)
        co_return;
    _isAsking = true;
    const std::string model = _model;
    const std::string json = co_await transport->DeviceTable();
    if (!s_instance)
        co_return;
    s_instance->_isAsking = false;
    if (json.empty())
        co_return;
    s_instance->_hasAsked = true;
    try
    {
        DeviceTable table;
        FromJson(json, table);
        const auto row = DeviceOverride::For(model, table.Items);
        if (!row)
            co_return;
        GameLog::Warn(Format("Perf: sunucu tablosu {0} → tavan {1}, dusuk hiz {2}", row->ModelPrefix, row->MostTier,
                             row->IsLowRate));
        s_instance->SetOverride(row);
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("Perf: sunucu tablosu okunamadi: ") + error.what());
    }
}

// ---- How warm it is

void PerformanceDirector::WatchPower(PowerWatch::Read read)
{
    _watch = std::make_unique<PowerWatch>(std::move(read));
}

void PerformanceDirector::PollPower()
{
    const double now = Clock::Frame().Real;
    _nextPoll = now + PollSeconds;
    // The backend may have come after the game. One that has no such table is asked more and more rarely.
    if (now >= _nextAsk)
    {
        _nextAsk = 2 * now;
        AskForOverride().Forget();
    }
    _power = _watch->Last();
    if (_governor.Update(_power.Thermal, _power.Headroom, now))
        GameLog::Warn(Format("Perf: isi adimi {0} (durum {1}, pay {2:0.00})", _governor.Step(), NameOf(_power.Thermal),
                             _power.Headroom));
    _telemetry.Note(_power, _governor.Step());
}

// ---- What it is used for

void PerformanceDirector::FollowScene()
{
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    const bool isLoading = flow && flow->IsLoading();
    const bool isRace = flow && flow->Current() == GameScene::Race && !isLoading;
    const FrameContext before = std::exchange(_context, isRace ? FrameContext::Race : FrameContext::Menu);
    if (_context == FrameContext::Race && before == FrameContext::Menu)
        _telemetry.BeginRace();
    if (_context == FrameContext::Menu && before == FrameContext::Race)
        TuneAfterRace();

    using Phone::GameMode;
    const auto* const net = isRace ? ServiceLocator::TryGet<Net::NetService>() : nullptr;
    const bool isOnline = net && net->State() == Net::NetState::Racing;
    Phone::Tell({isLoading, !isRace ? GameMode::None : isOnline ? GameMode::Uninterruptible : GameMode::Playing});
}

std::int32_t PerformanceDirector::RateOf(FrameContext context) const
{
    return FramePolicy::For(context, IsRaceRateReduced() || _governor.IsRateReduced(), _panelHz);
}

void PerformanceDirector::FollowRate()
{
    const std::int32_t rate = RateOf(_context);
    if (std::exchange(_rate, rate) == rate)
        return;
    Application::Current().SetTargetFrameRate(rate);
    if (_context == FrameContext::Race)
        _telemetry.NoteRaceRate(rate);
}

void PerformanceDirector::TuneAfterRace()
{
    const PerfTelemetry::Race& race = _telemetry.LastRace();
    if (Choice() != GraphicsChoice::Auto || SavesPower())
        return;
    const AutoTier before = _found;
    const AutoTier now = TierTuner::AfterRace(before, race.Frames.ShareFrom(TierTuner::SlowFrameMs),
                                              race.Frames.Count(), race.HottestStep);
    if (now == before)
        return;
    Core::Meta::MetaState& state = SaveService::State();
    state.AutoTier = static_cast<std::int32_t>(now.Tier);
    state.AutoRace30 = now.IsLowRate;
    state.AutoSlowStreak = now.SlowStreak;
    SaveService::MarkDirty();
    const auto describe = [this](const AutoTier& found)
    { return std::string(NameOf(found.Tier)) + (found.IsLowRate ? Format("@{0}", ReducedRate()) : ""); };
    if (now.Tier != before.Tier || now.IsLowRate != before.IsLowRate)
        GameLog::Warn(Format("Perf: otomatik kademe {0} → {1} (yavas yaris)", describe(before), describe(now)));
}

void PerformanceDirector::OnPause(bool isPaused)
{
    if (isPaused)
    {
        _telemetry.End();
        return;
    }
    _nextPoll = 0;
    _telemetry.Begin(_panelHz);
    _telemetry.Note(_power, _governor.Step());
    _telemetry.Note(Choice());
    AskForOverride().Forget();
    Diag::Outbox::Sessions().Send().Forget();
}
}
