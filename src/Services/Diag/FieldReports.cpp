/*
 * Gathers what happens in the game and turns errors, hangs and badly ended earlier runs into
 * reports. Threads meet at one process-wide desk that holds the recent crumbs, the names to hide,
 * the current context and the live log. Log messages come in through a listener, which notes
 * warnings and errors as crumbs and makes a report of an error the gate lets through. The main
 * thread beats once a frame and publishes a new context when the game's state has changed, while a
 * watchdog thread compares that beat with the same clock to find hangs. Finished reports go
 * through Append into a file outbox, which is sent after bad ends have been read and whenever the
 * game comes back to the foreground.
 */
#include "Services/Diag/FieldReports.h"

#include <mutex>
#include <thread>

#include "Base/Build.h"
#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/MainThread.h"
#include "Base/Stopwatch.h"
#include "Base/Text.h"
#include "Core/Meta/Shop/Looks.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/RunRecord.h"
#include "Engine/Device/Stack.h"
#include "Engine/Scene/Scene.h"
#include "Services/AppLifecycle.h"
#include "Services/Diag/Breadcrumbs.h"
#include "Services/Diag/CrashReporter.h"
#include "Services/Diag/ErrorGate.h"
#include "Services/Diag/ExitRow.h"
#include "Services/Diag/LiveLog.h"
#include "Services/Diag/NameRedactor.h"
#include "Services/Diag/Outbox.h"
#include "Services/GameLog.h"
#include "Services/Net/NetService.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Services/TryOrWarn.h"
#include "Services/Version.h"

namespace Tornik::Services::Diag
{
namespace
{
constexpr std::int64_t MostPendingBytes = 262'144;
// Sixteen of these make 4 s, so a quiet run gives a sign of life about that often.
constexpr auto WatchPeriod = std::chrono::milliseconds(250);
constexpr int PeriodsPerSign = 16;          // of life
constexpr std::int64_t ReadEndsMs = 15'000; // at the latest: the menu may never come
constexpr int StackCalls = 24;
constexpr std::string_view CursorFile = "diag-exit-cursor.txt";

// What all threads report with. Never taken down: they may do so until the very end.
struct Desk
{
    // This part is used without Mutex, from the logging thread and the watchdog as well as the
    // main one, so whatever is added here must cope with that by itself.
    const Stopwatch Clock;
    Breadcrumbs Crumbs{FieldReport::MaxCrumbs};
    NameRedactor Names;
    ErrorGate Gate;
    std::atomic<bool> IsOpen = false; // a FieldReports is installed

    // Context and Live are shared pointers so that the lock is held only while a pointer is
    // copied. A reader keeps its object alive even if another thread puts a new one in its place.
    std::mutex Mutex; // of what follows
    FieldReport Device;
    std::string Build;
    std::shared_ptr<const ReportContext> Context = std::make_shared<const ReportContext>();
    std::shared_ptr<LiveLog> Live;

    [[nodiscard]] std::int64_t Ms() const { return static_cast<std::int64_t>(Clock.Ms()); }
    // Returns a copy, never a reference, because nothing protects the field once the lock is gone.
    template <typename T>
    [[nodiscard]] T Get(T Desk::*part)
    {
        const std::lock_guard lock(Mutex);
        return this->*part;
    }
    // T is deduced from the member pointer alone. That lets callers pass nullptr for Live, or a
    // pointer to a ReportContext that is not const for Context, and have it converted.
    template <typename T>
    void Set(T Desk::*part, std::type_identity_t<T> value)
    {
        const std::lock_guard lock(Mutex);
        this->*part = std::move(value);
    }
};
Desk& TheDesk()
{
    // Allocated and never deleted, so no destructor runs at exit while another thread may still be
    // reporting.
    static auto& desk = *new Desk;
    return desk;
}

void Live(std::string_view kind, std::string_view text)
{
    // The local pointer keeps the live log alive if Destroyed clears the desk's own at the same
    // moment.
    if (const auto live = TheDesk().Get(&Desk::Live))
        live->Add(kind, text);
}

void Note(std::string_view kind, std::string_view line)
{
    // Names are taken out once, before the text goes anywhere, so crumbs, live log and crash
    // reporter all get the same redacted line.
    const std::string plain = FieldReports::Redact(line);
    TheDesk().Crumbs.Add(TheDesk().Clock.Ms() / 1000, plain);
    Live(kind, plain);
    // Warnings and errors from Hear are left out here; an error that becomes a report reaches the
    // crash reporter through Append instead.
    if (MainThread::IsCurrent() && kind != "hata" && kind != "uyari")
        CrashReporter::Breadcrumb(kind, plain);
}

// Fills in what all kinds of report share: the device facts, build, times, context and crumbs. The
// caller adds what belongs to its own kind.
FieldReport NewReport(std::string_view kind)
{
    Desk& desk = TheDesk();
    FieldReport report = desk.Get(&Desk::Device);
    report.Kind = kind;
    report.Build = FieldReports::BuildLabel();
    report.UnixSeconds = Dates::NowMs() / 1000;
    report.SessionSeconds = desk.Clock.Ms() / 1000;
    report.Context = *desk.Get(&Desk::Context);
    // Both times come from the desk's clock. With 95 s of session and a SinceMs of 60000, the
    // scene has lasted 35 s.
    report.SceneSeconds = report.SessionSeconds - static_cast<double>(report.Context.SinceMs) / 1000;
    for (const std::string& crumb : desk.Crumbs.All())
        report.Crumbs.push_back(FieldReports::Redact(crumb)); // a name may have become known since
    return report;
}

// Called on the logging thread and the watchdog as well as the main thread. It must not log, since
// an error logged here would come back through Hear.
void Append(const FieldReport& report)
{
    try
    {
        Outbox::Reports().File.Add(report.UnixSeconds, report.ToJson(), MostPendingBytes);
    }
    catch (const FileError&)
    {
        // There is no better place to complain.
    }
    // Runs even if the file could not be written. An error fills Message and Stack, an earlier
    // run's end fills Ended, so joining the two yields whichever is there.
    CrashReporter::Capture(report.Kind, report.Message + report.Ended.Description, report.Stack + report.Ended.Trace);
}

// On the thread that logs, which must not do so again.
void Hear(Log::Level level, const std::string& message)
{
    Desk& desk = TheDesk();
    // IsOpen mutes the listener before Created is done and after Destroyed, as the listener itself
    // stays registered.
    if (level == Log::Level::Info || !desk.IsOpen)
        return;
    const bool isWarning = level == Log::Level::Warning;
    Note(isWarning ? "uyari" : "hata", (isWarning ? "W " : "E ") + message);
    if (isWarning)
        return;
    // Whoever watches live sees where each error comes from, also one that was reported already.
    const bool isNew = desk.Gate.Allow(message);
    const auto live = desk.Get(&Desk::Live);
    // A repeated error goes on only while somebody watches live, and then only as far as its
    // stack; it makes no second report.
    if (!isNew && !(live && live->IsOn()))
        return;
    const std::string stack = FieldReports::Redact(Stack::Here(StackCalls));
    Live("yigin", stack);
    if (!isNew)
        return;
    FieldReport report = NewReport(FieldReport::Error);
    // Info and warnings have returned by now, so whatever isn't Error is labelled an exception.
    report.Message = FieldReports::Redact((level == Log::Level::Error ? "Error: " : "Exception: ") + message);
    report.Stack = stack;
    Append(report);
}

std::string ScreenState()
{
    return " (" + Application::Current().Window().State() + ")";
}

std::string Joined(const Core::Meta::Look& look)
{
    std::vector<std::string> worn(look.Ids.begin(), look.Ids.end());
    // Empty slots would leave stray commas: "a", "" and "b" become "a,b".
    std::erase(worn, "");
    return Text::Join(worn, ",");
}
}

// ---- From any thread

void FieldReports::Crumb(std::string_view line)
{
    // The space is part of the prefix, so a line that begins with "network" is still of kind
    // "log".
    Note(line.starts_with("net ") ? "net" : "log", line);
}
void FieldReports::AddName(std::string_view name)
{
    TheDesk().Names.Add(name);
}
std::string FieldReports::Redact(std::string_view text)
{
    return TheDesk().Names.Redact(text);
}

std::string FieldReports::BuildLabel()
{
    const std::string build = TheDesk().Get(&Desk::Build);
    return std::string(Version::Text) + (build.empty() ? "" : " " + build);
}
void FieldReports::SetBuild(std::string_view stamp)
{
    TheDesk().Set(&Desk::Build, std::string(stamp));
}

void FieldReports::LiveOff()
{
    if (const auto live = TheDesk().Get(&Desk::Live))
        live->Off();
}

// Drops the crumbs and turns the live log off. The names to hide are kept, and so are reports that
// already wait in the outbox.
void FieldReports::Forget()
{
    LiveOff();
    TheDesk().Crumbs.Clear();
}

// ---- On the main thread

FieldReports& FieldReports::Install()
{
    return Scenes::Kept().Add("FieldReports").Add<FieldReports>();
}

void FieldReports::Created()
{
    Desk& desk = TheDesk();
    const Device::GraphicsFacts graphics = Device::Graphics();
    FieldReport device;
    device.Model = Device::Model();
    device.Os = Device::OperatingSystem();
    device.Gpu = graphics.Device + " · " + graphics.Interface + " · " + graphics.Version;
    device.RamMb = Device::MachineMemory();
    const Window& window = Application::Current().Window();
    const auto live = std::make_shared<LiveLog>(device.Model, Format("{0} | {1} | {2} | {3} MB | ekran {4}x{5}",
                                                                     device.Model, device.Os, device.Gpu, device.RamMb,
                                                                     window.Width(), window.Height()));
    // Takes both a development build and the marker file; otherwise the crash reporter isn't
    // started from here.
    if (IsDevelopmentBuild() && Files::Exists(Device::DataFile("crash-reporter.txt")))
        CrashReporter::Start();
    CrashReporter::Tag("canli", live->SessionId());
    desk.Set(&Desk::Device, std::move(device));
    desk.Set(&Desk::Live, live);
    AddName(Device::HomeFolder()); // errors name files, and their folders the person at this machine
    // The listener is registered once per process, even if Created runs again for another
    // component. A second registration would note each message twice.
    static std::once_flag once;
    std::call_once(once, [] { Log::Listen(Hear).Keep(); });
    // Set after Device and Live, so that an error heard from another thread can't make a report
    // without the device facts.
    desk.IsOpen = true;

    _pause = AppLifecycle::PauseChanged().Subscribe([this](bool paused) { OnPause(paused); });
    _focus = Application::Current().FocusChanged.Subscribe(
        [](bool hasFocus) { Note("yasam", hasFocus ? "odak geldi" : "odak gitti" + ScreenState()); });
    // The desk's clock may have run for a while already, and _lastBeat starts at 0. Without this
    // beat the watchdog's first look could take all that time for a hang.
    Beat();
    Stack::WatchMainThread();
    _watchdog.emplace("TornikWatchdog", WatchPeriod,
                      [this]
                      {
                          Watch();
                          // Taken after Watch returns, so the time Watch spends waiting or
                          // collecting stacks isn't mistaken for a rest of the whole program.
                          _lastLook = TheDesk().Ms();
                      });
}

void FieldReports::Started()
{
    AddName(PlayerProfile::Nick());
    TestItself().Forget();
}

void FieldReports::Destroyed()
{
    // Must go before Live is cleared below, because OnPause uses the live log without checking for
    // null.
    _pause = {};
    _watchdog.reset();
    TheDesk().IsOpen = false;
    const auto live = TheDesk().Get(&Desk::Live);
    // Taken off the desk before it ends, so threads that look for it from now on find none. The
    // local pointer keeps it for End.
    TheDesk().Set(&Desk::Live, nullptr);
    if (live)
        live->End();
}

void FieldReports::Beat()
{
    _lastBeat = TheDesk().Ms();
}

void FieldReports::Frame()
{
    // Comes first, so the work below counts towards the next beat and a hang in it is noticed.
    Beat();
    FollowConsent();
    // Before the live log's turn, which then gets the context of this frame.
    FollowContext();
    Desk& desk = TheDesk();
    if (const auto live = desk.Get(&Desk::Live))
        live->Frame(*desk.Get(&Desk::Context));
    // Waits for the build stamp so that the reports on earlier runs carry the full label. If no
    // stamp has come after 15 s, they go out with the version alone.
    if (_hasReadEnds || (desk.Get(&Desk::Build).empty() && desk.Ms() < ReadEndsMs))
        return;
    // Set before the attempt, so a failure isn't tried again in each frame.
    _hasReadEnds = true;
    ReadBadEnds();
    Outbox::Reports().Send().Forget();
}

void FieldReports::OnPause(bool isPaused)
{
    // Not null here: Created sets it before it subscribes to pauses, and Destroyed unsubscribes
    // before it clears it.
    const auto live = TheDesk().Get(&Desk::Live);
    if (!isPaused)
        Beat(); // first: the watchdog would take the time away for a hang
    _isForeground = !isPaused;
    Note("yasam", (isPaused ? "arka plan" : "on plan") + ScreenState());
    if (isPaused)
    {
        live->Paused();
        return;
    }
    live->Resumed();
    Outbox::Reports().Send().Forget();
}

// Services that aren't there yet count as Boot, Menu or Offline. It also moves the roster
// subscription to the current net service, so it has a side effect on each call.
FieldReports::Seen FieldReports::Look()
{
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    const auto* const director = Perf::PerformanceDirector::Instance();
    auto* const net = ServiceLocator::TryGet<Net::NetService>();
    FollowRoster(net);
    return {.Scene = static_cast<std::int32_t>(flow ? flow->Current() : GameScene::Boot),
            .IsLoading = flow && flow->IsLoading(),
            .Context = static_cast<std::int32_t>(director ? director->Context() : Perf::FrameContext::Menu),
            .Net = static_cast<std::int32_t>(net ? net->State() : Net::NetState::Offline),
            .Tier = static_cast<std::int32_t>(Perf::QualityApplier::Tier()),
            .ThermalStep = director ? director->ThermalStep() : 0,
            .TargetRate = Application::Current().TargetFrameRate()};
}

void FieldReports::FollowRoster(Net::NetService* net)
{
    if (net == _net)
        return;
    _net = net;
    // The old subscription is dropped first; its callback holds a plain pointer to the earlier
    // service.
    _roster = {};
    if (net)
        _roster = net->RosterChanged.Subscribe(
            [net]
            {
                for (const auto& player : net->Roster())
                    AddName(player->Name);
            });
}

// What happened while the player didn't share it isn't told later either.
void FieldReports::FollowConsent()
{
    const bool isSharing = PrivacySettings::ShareUsage();
    // The exchange stands first so that _isSharing is updated in either case. Only a change from
    // not sharing to sharing gets past this line; a player who shares from the start loses
    // nothing.
    if (std::exchange(_isSharing, isSharing) || !isSharing)
        return;
    // Crumbs are noted whether the player shares or not, so those from the time without consent
    // are thrown away here, together with the reports and sessions that wait to be sent.
    TheDesk().Crumbs.Clear();
    TryOrWarn("FieldReports: bekleyenler silinemedi",
              []
              {
                  Outbox::Reports().File.Clear();
                  Outbox::Sessions().File.Clear();
              });
}

void FieldReports::FollowContext()
{
    const Seen now = Look();
    if (now == _seen)
        return;
    // A change of quality tier, heat or target rate also makes a new context, but it leaves no
    // crumb and the scene's time runs on.
    const bool isOtherScene = now.Scene != _seen.Scene || now.IsLoading != _seen.IsLoading;
    _seen = now;
    Desk& desk = TheDesk();
    const auto element = PlayerProgress::SelectedElement();
    const Core::Meta::Look look = Core::Meta::Looks::Of(SaveService::State(), static_cast<std::int32_t>(element));
    // A new object each time: the watchdog or a logging thread may still be reading the old one,
    // so a published context is never altered.
    auto context = std::make_shared<ReportContext>();
    context->Scene = NameOf(static_cast<GameScene>(now.Scene));
    context->Context = now.Context == static_cast<std::int32_t>(Perf::FrameContext::Race) ? "Race" : "Menu";
    context->Net = Net::NameOf(static_cast<Net::NetState>(now.Net));
    context->IsLoading = now.IsLoading;
    context->Element = static_cast<std::int32_t>(element);
    context->Vehicle = look.Vehicle;
    context->Look = Joined(look);
    context->Tier = Perf::NameOf(static_cast<Perf::QualityTier>(now.Tier));
    context->RenderScale = Perf::QualityApplier::Scale();
    context->ThermalStep = now.ThermalStep;
    context->TargetRate = now.TargetRate;
    context->SinceMs = isOtherScene ? desk.Ms() : desk.Get(&Desk::Context)->SinceMs;
    // Copied now, as the context is moved away in the next step and the crumb needs the name after
    // that.
    const std::string scene = context->Scene;
    desk.Set(&Desk::Context, std::move(context));
    if (isOtherScene)
        Crumb((now.IsLoading ? "yukleniyor " : "sahne ") + scene);
}

// How earlier runs ended is told once, so the cursor moves before anything else happens.
void FieldReports::ReadBadEnds()
{
    try
    {
        const std::string cursorPath = Device::DataFile(CursorFile);
        // A missing file or one without a number gives 0, which asks for the ends from the
        // beginning.
        const std::int64_t cursor =
            Text::ParseInt64(Text::Trim(Files::TryReadText(cursorPath).value_or(""))).value_or(0);
        std::vector<ExitRow> rows;
        std::int64_t newest = cursor;
        for (const std::string& line : RunRecord::BadEnds(cursor))
            if (const auto row = ExitRow::Parse(line))
            {
                // Counts each row that could be parsed, also those not worth a report, so that
                // they aren't looked at again in the next run.
                newest = std::max(newest, row->AtMs);
                rows.push_back(*row);
            }
        // If this fails with a FileError, the reports below are skipped and the same rows come up
        // again next time. Once it has succeeded, a crash further down loses reports rather than
        // repeating them.
        if (newest > cursor)
            Files::Replace(cursorPath, std::to_string(newest));
        for (const ExitRow& row : rows)
        {
            if (!row.IsWorthAReport())
                continue;
            FieldReport report = NewReport(FieldReport::Exit);
            report.Context.Scene = report.Context.Context = report.Context.Net = {}; // of this run, not of that one
            report.Crumbs.clear();
            report.Ended = {.Reason = row.ReasonName(),
                            .Description = Redact(row.Description),
                            .Trace = Redact(row.Trace),
                            .Status = row.Status,
                            .Importance = row.Importance,
                            .AtMs = row.AtMs,
                            .PssKb = row.PssKb,
                            .RssKb = row.RssKb};
            Append(report);
            Crumb("onceki kapanis " + report.Ended.Reason);
        }
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("FieldReports: kapanis nedenleri okunamadi: ") + error.what());
    }
}

// ---- On a thread of its own

void FieldReports::Watch()
{
    Desk& desk = TheDesk();
    // Then the whole program stood: it was stopped, or the machine slept. That is no hang.
    constexpr std::int64_t longestRest = 1000;
    // A look normally follows the last one after about 250 ms. If the last ended at 40000 and it
    // is 43000 now, the watchdog itself stood still too, so the beat is renewed. The first look
    // has no predecessor, hence the -1.
    if (_lastLook >= 0 && desk.Ms() - _lastLook > longestRest)
        Beat();
    const bool wasForeground = _isForeground; // before the beat, which is a new one when the player has come back
    const std::int64_t beat = _lastBeat;      // before the clock, which can't be behind it then
    std::int64_t now = desk.Ms();
    // A hang that lasts only just long enough must not end between two looks.
    while (beat == _lastBeat && now - beat < HangWatch::ThresholdMs &&
           now - beat >= HangWatch::ThresholdMs - WatchPeriod.count())
    {
        // Looks by the millisecond through the last period before the threshold. Were that 2000
        // ms, looks at 1900 and 2150 would miss a hang that ended at 2050. The wait stops as soon
        // as a new beat comes or the threshold is reached.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        now = desk.Ms();
    }
    // The player may have left during the wait above, so the game must have been in front both
    // before and after it.
    const bool isForeground = wasForeground && _isForeground;
    // The live log judges the same beat with limits of its own, so it may tell of a stall that is
    // too short for a report.
    if (const auto live = desk.Get(&Desk::Live))
        live->CheckStall(now, beat, isForeground, *desk.Get(&Desk::Context));
    const StallWatch::Sign sign = _hangs.Check(now, beat, isForeground);
    // The first look gives a sign, since _watched starts at 0. An event gives one at once, and the
    // count doesn't move then because the right side isn't evaluated.
    if (sign.Is != StallWatch::Event::None || _watched++ % PeriodsPerSign == 0)
        RunRecord::SignOfLife(isForeground, _hangs.IsHanging());
    if (sign.Is == StallWatch::Event::None)
        return;
    // Whatever event isn't Started is written as the end of the hang, with its length in StallMs.
    const bool hasStarted = sign.Is == StallWatch::Event::Started;
    FieldReport report = NewReport(hasStarted ? FieldReport::Hang : FieldReport::HangEnd);
    report.StallMs = sign.Ms;
    // All threads, because the main one may be waiting for something another thread holds. This is
    // done only at the start, while it still stands there.
    if (hasStarted)
        report.Stack = Redact(Stack::OfAllThreads(StackCalls));
    Append(report);
}
}
