#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "Base/Event.h"
#include "Base/Task.h"
#include "Services/Diag/FieldReport.h"
#include "Services/Diag/LiveStream.h"
#include "Services/Diag/StallWatch.h"

namespace Tornik::Services::Backend
{
class PlatformSession;
}

namespace Tornik::Services::Diag
{
// Lets the makers of the game watch it while it is played, when the backend asks for that and the player shares how the
// game runs: what the reports note, how many frames there are, and where the main thread stands still.
class LiveLog : public std::enable_shared_from_this<LiveLog>
{
public:
    LiveLog(std::string device, std::string hello) : _hello(std::move(hello)), _stream(std::move(device)) {}

    // From any thread; the text has no names any more.
    void Add(std::string_view kind, std::string_view text) { _stream.Add(kind, text); }
    [[nodiscard]] bool IsOn() const { return _stream.IsOn(); }
    [[nodiscard]] const std::string& SessionId() const { return _stream.SessionId(); }

    // ---- On the main thread
    void Frame(const ReportContext& context);
    void Paused() { _stream.Wake(); }
    void Resumed();
    void Off(); // and what was noted so far is forgotten
    void End();

    // ---- On the thread that watches the main one; times of its clock, milliseconds
    void CheckStall(std::int64_t now, std::int64_t lastBeat, bool isForeground, const ReportContext& context);

private:
    void FollowSession();
    void FollowConsent();
    void MeasureFrame();
    void AskWhetherWanted(double now);
    Task<> Ask();
    void AskLater();
    void KeepTarget(double now);
    Task<> FindTarget();
    void Hello();
    void TellSlowFrames();
    void TellFrames(double now, const ReportContext& context);
    void TellRace(double now);
    void BeginSummary(double now);
    void AddStack(const std::string& stack);

    const std::string _hello;
    LiveStream _stream;
    std::shared_ptr<Backend::PlatformSession> _session;
    Subscription _accountChanged;

    // Real seconds of the main loop.
    double _nextTick = 0;
    double _nextAsk = 0;
    double _nextTarget = 0;
    double _nextRaceLine = 0;
    double _summarySince = 0;
    bool _isAsking = false;
    std::int32_t _failedAsks = 0;

    std::int32_t _framesToSkip = 0;
    std::int32_t _frames = 0;     // of the summary
    float _longestFrame = 0;      // seconds
    std::int32_t _slowFrames = 0; // since the last tick
    float _longestSlow = 0;

    StallWatch _stall{700, 1000};
    bool _isStackTold = false; // of the stall
};
}
