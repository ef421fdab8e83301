/*
 * Feeds a live stream with lines about how the game runs, as long as the backend wants it and the
 * player shares usage. Frame drives it on the main thread: frames are measured each time while the
 * stream is on, and once a second it follows account and consent, asks the backend if an answer is
 * due, renews the stream's target and adds its lines. The watchdog thread calls CheckStall, which
 * adds lines about a main loop that doesn't answer. The two sides meet in the stream; the counters
 * and times belong to the main thread, the stall state to the watchdog. A change of account turns
 * the stream off and makes the backend be asked again.
 */
#include "Services/Diag/LiveLog.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Stack.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services::Diag
{
using Backend::AccountDeletion;
using Backend::PlatformSession;

namespace
{
constexpr double TickSeconds = 1;
constexpr double TargetSeconds = 10; // a token lives a minute or longer
constexpr double SummarySeconds = 5;
constexpr double RaceSeconds = 2;
constexpr double RetrySeconds = 30;
constexpr double MostRetrySeconds = 300;
constexpr float SlowFrame = 0.1f;    // seconds
// Has to agree with the 700 ms that _stall is built with, or a long frame would be told twice or
// left out.
constexpr float StalledFrame = 0.7f; // from here on the other thread tells of it
constexpr double Never = std::numeric_limits<double>::infinity();

std::int32_t Ms(float seconds)
{
    return RoundHalfEvenToInt(static_cast<double>(seconds) * 1000);
}

std::string Place(const ReportContext& context)
{
    return context.Scene + (context.IsLoading ? " yukleniyor " : " ") + context.Context;
}

std::string BatteryText()
{
    const float level = Device::Battery().Level;
    // A negative level gives "?"; 0.5 gives "%50".
    return level < 0 ? "?" : Format("%{0}", RoundHalfEvenToInt(static_cast<double>(level * 100)));
}
}

// ---- On the main thread

void LiveLog::Frame(const ReportContext& context)
{
    const double now = Clock::Frame().Real;
    if (_stream.IsOn())
        MeasureFrame();
    if (now < _nextTick)
        return;
    // Counted from now, not from the tick that was due, so a long pause isn't followed by a burst
    // of ticks.
    _nextTick = now + TickSeconds;
    // Account and consent come before the question, which depends on both and may be asked in this
    // same tick.
    FollowSession();
    FollowConsent();
    AskWhetherWanted(now);
    if (!_stream.IsOn())
        return;
    KeepTarget(now);
    TellSlowFrames();
    TellFrames(now, context);
    TellRace(now);
}

void LiveLog::End()
{
    // Dropped first, since its callback uses this object.
    _accountChanged = {};
    _session.reset();
    _stream.End();
}

// What was noted of one player is sent for no other.
void LiveLog::FollowSession()
{
    auto session = ServiceLocator::TryGetShared<PlatformSession>();
    if (session == _session)
        return;
    _session = std::move(session);
    _accountChanged = {};
    if (_session)
        _accountChanged = _session->AccountChanged().Subscribe(
            [this]
            {
                Off();
                _nextAsk = 0;
            });
}

void LiveLog::FollowConsent()
{
    const bool isSharing = PrivacySettings::ShareUsage();
    // The refusal is asked for first, so it is taken also when the player doesn't share. After a
    // refusal alone _nextAsk stays as it is, usually Never, so the backend isn't asked again at
    // once; without consent it becomes 0 and the question follows as soon as sharing is back.
    if (_stream.TakeRefusal() || !isSharing)
        Off();
    if (!isSharing)
        _nextAsk = 0;
}

void LiveLog::Off()
{
    if (_stream.IsCollecting())
        _stream.Turn(false);
}

void LiveLog::Resumed()
{
    _framesToSkip = 2; // they last for as long as the player was away
    _nextAsk = 0;
    // Starts the summary anew, or the time away would pull the frame rate down.
    BeginSummary(Clock::Frame().Real);
}

void LiveLog::MeasureFrame()
{
    if (_framesToSkip > 0)
    {
        --_framesToSkip;
        return;
    }
    const float seconds = Clock::Frame().RealDelta;
    ++_frames;
    _longestFrame = std::max(_longestFrame, seconds);
    // Stalled frames still count for the summary above, but not as slow ones: 0.15 s is slow, 0.9
    // s is left to CheckStall.
    if (seconds < SlowFrame || seconds >= StalledFrame)
        return;
    ++_slowFrames;
    _longestSlow = std::max(_longestSlow, seconds);
}

void LiveLog::AskWhetherWanted(double now)
{
    if (_isAsking || now < _nextAsk || AccountDeletion::Running || !PrivacySettings::ShareUsage() || !_session ||
        _session->UserId().empty())
        return;
    // One question at a time. Never also serves as a mark: Ask uses its answer only if the mark is
    // still there when the reply comes.
    _isAsking = true;
    _nextAsk = Never; // whoever sets it earlier wants a new answer in place of this one
    Ask().Forget();
}

Task<> LiveLog::Ask()
{
    // Keeps this object alive across the wait, even if its owner lets go of it meanwhile.
    const auto self = shared_from_this();
    const Backend::CallReply reply = co_await _session->Call("live_config", "{}", true);
    _isAsking = false;
    if (AccountDeletion::Running || !PrivacySettings::ShareUsage())
        _nextAsk = 0;
    // An account change, a resume or missing consent has set another time, so this answer is
    // dropped and the next tick may ask again.
    if (_nextAsk != Never)
        co_return;
    // A 403 or an unknown call counts as a plain no. Other failures say nothing about what is
    // wanted, so the stream stays as it is and the question is repeated later.
    if (!reply.Ok() && reply.Status != 403 && !reply.IsUnknown())
    {
        AskLater();
        co_return;
    }
    _failedAsks = 0;
    const bool wasOn = _stream.IsOn();
    // A plain text search, so the payload must have no space after the colon: "on": true would
    // count as no.
    const bool isWanted = reply.Ok() && reply.Payload.find("\"on\":true") != std::string::npos;
    // A no is passed on even if the stream wasn't on, because it may have been collecting while
    // the answer was open.
    if (isWanted != wasOn || !isWanted)
        _stream.Turn(isWanted);
    if (isWanted && !wasOn)
        Hello();
}

void LiveLog::AskLater()
{
    // Waits 30, 60, 120 and 240 s, then 300 s each time, as 480 is cut to the maximum. An answer
    // sets the count back to 0.
    const double wait = RetrySeconds * std::exp2(std::min(_failedAsks++, 4));
    _nextAsk = Clock::Frame().Real + std::min(wait, MostRetrySeconds);
}

void LiveLog::KeepTarget(double now)
{
    if (!_session || now < _nextTarget)
        return;
    _nextTarget = now + TargetSeconds;
    FindTarget().Forget();
}

Task<> LiveLog::FindTarget()
{
    const auto self = shared_from_this();
    // Passes on the token the stream was refused with. If no token comes back, the old target
    // stays and the next try follows after TargetSeconds.
    const PlatformSession::Access access = co_await _session->GetAccess(_stream.RefusedToken());
    if (!access.Token.empty())
        _stream.SetTarget(access.Address + "/v2/rpc/live_log?unwrap", access.Token);
}

void LiveLog::Hello()
{
    _stream.SetBuild(FieldReports::BuildLabel());
    _stream.Add("basla", "oturum " + _stream.SessionId() + " | " + _hello);
    BeginSummary(Clock::Frame().Real);
    // Makes the target due at once, so the first lines needn't wait for an earlier deadline.
    _nextTarget = 0;
    KeepTarget(Clock::Frame().Real);
}

void LiveLog::BeginSummary(double now)
{
    // Resets only the summary's values; the slow frames belong to the tick and are cleared where
    // they are told.
    _summarySince = now;
    _frames = 0;
    _longestFrame = 0;
}

void LiveLog::TellSlowFrames()
{
    if (_slowFrames == 0)
        return;
    _stream.Add("takilma", Format("{0} kare 100 ms ustu, en uzun {1} ms", _slowFrames, Ms(_longestSlow)));
    _slowFrames = 0;
    _longestSlow = 0;
}

void LiveLog::TellFrames(double now, const ReportContext& context)
{
    if (now < _summarySince + SummarySeconds)
        return;
    constexpr std::int64_t megabyte = 1 << 20;
    // The build stamp may have become known since Hello, so the label is set again.
    _stream.SetBuild(FieldReports::BuildLabel());
    // Divides by the time that really passed, since the ticks rarely hit 5 s exactly: 300 frames
    // in 5 s give 60.0.
    _stream.Add("fps", Format("{0:0.0}, en uzun kare {1} ms | {2} | hedef {3} isi {4} kalite {5} | ",
                              _frames / (now - _summarySince), Ms(_longestFrame), Place(context), context.TargetRate,
                              context.ThermalStep, context.Tier) +
                           Format("pil {0} bellek {1} MB", BatteryText(), Device::Memory().Reserved / megabyte));
    BeginSummary(now);
}

void LiveLog::TellRace(double now)
{
    const auto* const net = ServiceLocator::TryGet<Net::NetService>();
    if (now < _nextRaceLine || !net ||
        (net->State() != Net::NetState::Starting && net->State() != Net::NetState::Racing))
        return;
    _nextRaceLine = now + RaceSeconds;
    _stream.Add("yaris", FieldReports::Redact(net->LiveRaceSummary()));
}

// ---- On the thread that watches the main one

void LiveLog::CheckStall(std::int64_t now, std::int64_t lastBeat, bool isForeground, const ReportContext& context)
{
    if (!_stream.IsOn())
    {
        // While the stream is off no stall is followed, so one that began then isn't carried over
        // when it is turned on.
        _stall.Reset();
        return;
    }
    const StallWatch::Sign sign = _stall.Check(now, lastBeat, isForeground);
    switch (sign.Is)
    {
    case StallWatch::Event::None:
        return;
    case StallWatch::Event::Started:
        // The stack follows with the first Progress and only once per stall, so a short one is
        // told without it.
        _isStackTold = false;
        _stream.Add("donma", Format("basladi: ana dongu {0} ms yanit vermiyor | {1} ag {2}", sign.Ms, Place(context),
                                    context.Net));
        break;
    case StallWatch::Event::Progress:
        _stream.Add("donma", Format("suruyor {0} ms", sign.Ms));
        // The exchange returns the old value and sets the mark in one step.
        if (!std::exchange(_isStackTold, true))
            AddStack(Stack::OfMainThread(12));
        break;
    case StallWatch::Event::Paused:
        _stream.Add("donma", Format("bitti: {0} ms, uygulama duraklatildi", sign.Ms));
        break;
    case StallWatch::Event::Ended:
        _stream.Add("donma", Format("bitti: {0} ms", sign.Ms));
        break;
    }
    _stream.Wake(); // at once: nobody knows whether there will be a later
}

// An event has room for a few lines.
void LiveLog::AddStack(const std::string& stack)
{
    constexpr std::size_t most = 380;
    std::string part;
    for (const std::string& line : Text::Split(FieldReports::Redact(stack), '\n'))
    {
        // Lines are kept whole: with 300 characters gathered, a line of 90 sends those off and
        // begins the next part. A single line longer than the limit goes out undivided.
        if (!part.empty() && part.size() + line.size() > most)
            _stream.Add("yigin", std::exchange(part, {}));
        if (!line.empty())
            part += line + "\n";
    }
    // What is left after the last line, which hasn't reached the limit.
    _stream.Add("yigin", part);
}
}
