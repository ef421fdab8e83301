/*
 * Keeps the local race in step with an online session. Step gathers the player's input, lets a
 * predictive stepper advance the race, and then passes corrections to the views and checksums to
 * the network. When the stepper needs a fast-forward, Step does nothing more and CatchUp does the
 * work in slices of a frame. The stepper is created by the first Step; until then the queries
 * answer with fallbacks. RunOut plays an unconfirmed race to its end with bots in the other seats.
 */
#include "Race/OnlineLink.h"

#include <algorithm>
#include <chrono>

#include "Base/Format.h"
#include "Bots/BotInput.h"
#include "Core/Net/RemoteInput.h"
#include "Engine/Clock.h"
#include "Race/RaceStage.h"
#include "Runner/RunnerView.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"

namespace Tornik::Race
{
using namespace Core::Net;
using Services::Net::NetLog;

namespace
{
constexpr std::int32_t LocalDelayTicks = 2;
constexpr std::int32_t ObserveFromTick = 240;
constexpr double DropSeconds = 6;
constexpr std::chrono::milliseconds FastForwardBudget{8}; // of a frame
constexpr std::int32_t FastForwardChunk = 30;             // ticks
}

OnlineLink::OnlineLink(Services::Net::NetService& net, RaceStage& stage)
    : _net(net), _stage(stage), _start(*net.Start()), _session(net.Lockstep())
{
}

std::shared_ptr<Core::IRunnerInput> OnlineLink::InputOf(std::int32_t seat,
                                                        std::shared_ptr<Bots::BotInput> fallback) const
{
    return std::make_shared<RemoteInput>(_session, seat, std::move(fallback));
}

std::int32_t OnlineLink::Step()
{
    const Core::RaceSim& race = *_stage.Race();
    _net.PollNow();
    // Input is merged until a step has used it. If Advance runs no tick this time, a press stays
    // in _pending for the next call instead of getting lost.
    _pending = _pending.Or(_local->Next(race.StateOf(_stage.Player), race.Query(), race.RaceTick()));
    if (!_stepper)
        CreateStepper();
    if (_stepper->NeedsFastForward())
    {
        _net.SetRaceCaughtUp(false); // the frames catch up
        return 0;
    }
    _net.SetRaceCaughtUp(_stepper->Begun() && _stepper->Behind() == 0);
    // Presses made outside the live phase are dropped, so they do not take effect later.
    if (Phase() != LinkPhase::Live)
        _pending = {};
    AdjustLeadFloor();
    ReportDiagnostics();

    // These values are read before Advance, which changes them. The deficit is how many ticks the
    // race lacks to its intended lead: a lead of 4, server tick 100 and own tick 102 give 2.
    const std::int32_t rollbacks = _stepper->Counts().Rollbacks;
    const std::int32_t deficit = _stepper->Lead().Delay() + _session->ServerKnown() - _session->Tick();
    const bool hadBegun = _stepper->Begun();
    const std::int32_t steps = _stepper->Advance(static_cast<double>(Clock::FixedStep), _pending.Pack());
    if (hadBegun)
        _smooth.OnStep(Clock::Frame().Real, deficit, steps);
    if (steps > 0)
        _pending = {};
    // Views need correcting only if this very call rolled the race back.
    if (_stepper->Counts().Rollbacks != rollbacks)
        PassOnCorrections();
    Note();
    ReportChecksum();
    return steps;
}

void OnlineLink::CreateStepper()
{
    // The lead is the agreed delay, capped at 6, less the local delay, and at least 1: a delay of
    // 5 gives 3, 9 gives 4, and 2 gives 1.
    std::int32_t lead = std::max(1, std::min(6, _start.Delay) - LocalDelayTicks);
    const std::int32_t rtt = _net.RaceServerRttMs();
    if (rtt > 0)
    {
        _delayFloor = NetTiming::LeadFloorForRtt(rtt);
        // The floor includes the local delay, so that is taken off before comparing: a floor of 7
        // asks for a lead of 5.
        lead = std::max(lead, _delayFloor - LocalDelayTicks);
    }
    _stepper = std::make_unique<PredictiveStepper>(*_session, *_stage.Race(), _net, LocalDelayTicks, lead,
                                                   ObserveFromTick, DropSeconds);
    if (rtt > 0)
        _stepper->SetLeadFloor(_delayFloor);
    _net.BeginRaceLink();
    NetLog::Write(Format("tahmin modu: yerel gecikme {0} adim, baslangic one gecme {1}", LocalDelayTicks, lead) +
                  (rtt > 0 ? Format(" (sonda RTT {0} ms)", rtt) : std::string()));
}

void OnlineLink::Note()
{
    // True just once for each flag, on the first call that finds the condition met. While it is
    // not met, the mark stays unset.
    const auto isNew = [](bool& noted, bool now) { return now && !std::exchange(noted, true); };
    if (isNew(_noted.Begun, _stepper->Begun()))
        NetLog::Write(Format("sunucu basladi: kesin {0}, tek karede {1} adim yetisildi, oncüluk {2}/{3}",
                             _stepper->Confirmed(), _stepper->Counts().StartSnap,
                             _session->Tick() - _stepper->Confirmed(), _stepper->Lead().Delay()));
    if (isNew(_noted.ServerLost, _stepper->ServerLost()))
        NetLog::Write(Format("SUNUCU KOPTU (adim {0}): akis {1} s gelmedi", _session->Tick(), DropSeconds));
    if (!isNew(_noted.Desync, _session->ServerDesync()))
        return;
    NetLog::Write(Format("SUNUCU DESYNC (adim {0}): hakem simulasyonu ozetimizi tutmadi", _session->Tick()));
    std::string checksums = "ozetlerimiz:";
    for (const auto& [tick, checksum] : _net.OwnChecksums())
        checksums += Format(" {0}={1}", tick, Core::SimHash::Hex(checksum));
    NetLog::Write(checksums);
}

void OnlineLink::AdjustLeadFloor()
{
    const std::int32_t rtt = _net.FloorRttMs();
    // Looks only on ticks divisible by 60, and leaves the floor alone while no round trip has been
    // measured.
    if (_session->Tick() % 60 != 0 || rtt <= 0)
        return;
    const std::int32_t floor = NetTiming::LeadFloorForRtt(rtt / 2);
    // The new floor is remembered even if the stepper does not take it, so the same value is not
    // offered again until it changes.
    if (std::exchange(_delayFloor, floor) != floor && _stepper->SetLeadFloor(floor))
        NetLog::Write(Format("one gecme tabani {0} (RTT p90 {1} ms)", floor - LocalDelayTicks, rtt / 2));
}

void OnlineLink::ReportDiagnostics()
{
    // Rounds down to blocks of 300, so a jump from tick 290 to 320 still gives a report, with 300
    // as its tick.
    const std::int32_t begun = _session->Tick() / 300 * 300; // who catches up runs over single ticks
    if (std::exchange(_lastDiagTick, begun) == begun)
        return;
    const PredictiveStepper::Counters& counts = _stepper->Counts();
    NetLog::Write(Format("tahmin: adim {0} kesin {1} one {2}/{3} geri sarma {4} ({5} adim, en derin {6}) yeniden {7} "
                         "atlanan {8} yetisme {9} akis-bekleme {10} gec {11}",
                         begun, _stepper->Confirmed(), _session->Tick() - _stepper->Confirmed(),
                         _stepper->Lead().Delay(), counts.Rollbacks, counts.RolledTicks, counts.MaxRollback,
                         counts.Resyncs, counts.Skipped, counts.CatchUps, counts.StreamStalls, _session->LateOwn()));
}

void OnlineLink::PassOnCorrections()
{
    for (std::size_t i = 0; i < _stage.Views().size(); ++i)
    {
        // The index serves as both view and runner number, so the views have to be in the order of
        // the runners.
        float dx = 0;
        float dy = 0;
        if (!_stepper->TakeCorrection(static_cast<std::int32_t>(i), dx, dy))
            continue;
        _stage.Views()[i]->AddCorrection(dx, dy);
        _smooth.OnCorrection(dx, dy);
    }
}

void OnlineLink::ReportChecksum()
{
    // Rounds the confirmed tick down to a full 60: 143 gives 120. A jump from 119 to 185 reports
    // 180 and leaves 120 out.
    const std::int32_t tick = _stepper->Confirmed() / 60 * 60;
    std::uint64_t checksum = 0;
    // If the checksum is not there yet, the last reported tick stays as it was and the next step
    // tries again.
    if (tick <= _lastConfirmedReport || !_stepper->ConfirmedChecksumAt(tick, checksum))
        return;
    _lastConfirmedReport = tick;
    _net.ReportChecksum(tick, checksum);
}

void OnlineLink::MeasureFrame()
{
    _smooth.Tick(Clock::Frame().Real, Clock::TimeScale() < 0.999f);
}

void OnlineLink::CatchUp()
{
    if (!_stepper)
        return;
    if (_stepper->NeedsFastForward())
        FastForward();
    UpdateProgress();
}

// A part of it in every frame.
void OnlineLink::FastForward()
{
    // A negative value means that no fast-forward is under way. The start is set once and kept
    // over the frames, so progress is measured over the whole stretch.
    if (_fastForwardFrom < 0)
        _fastForwardFrom = _session->Tick();
    if (!std::exchange(_noted.FastForward, true))
        NetLog::Write(Format("hizli ileri sarma: adim {0} → kesin {1} (sunucu {2})", _session->Tick(),
                             _session->ServerKnown(), _session->ServerFrontier()));
    _pending = {};
    const auto start = std::chrono::steady_clock::now();
    std::int32_t stepped = 0;
    // The clock is read only between chunks, so the last chunk may run past the 8 ms.
    while (_stepper->NeedsFastForward() && std::chrono::steady_clock::now() - start < FastForwardBudget)
    {
        const std::int32_t ticks = _stepper->FastForward(FastForwardChunk);
        // Without this, a stepper that cannot move would keep the loop spinning until the budget
        // is used up.
        if (ticks == 0)
            break;
        stepped += ticks;
    }
    _fastForwarded += stepped;
    if (stepped > 0)
        _stage.Jump();
}

void OnlineLink::UpdateProgress()
{
    if (_fastForwardFrom < 0)
    {
        _progress = Phase() == LinkPhase::CatchingUp ? 0 : 1;
        return;
    }
    // From tick 100 with the server at 500, tick 300 gives 200 / 400 = 0.5. The lower bound of 1
    // avoids a division by zero when the server is no further than the start.
    _progress = Clamp01(static_cast<float>(_session->Tick() - _fastForwardFrom) /
                        static_cast<float>(std::max(1, _session->ServerFrontier() - _fastForwardFrom)));
    // The start mark stays until nothing is left behind, and IsCatchingUp stays true with it.
    if (_stepper->NeedsFastForward() || _stepper->Behind() > 0)
        return;
    NetLog::Write(Format("yarisa yetisildi: {0} adim sarildi, adim {1}", _fastForwarded, _session->Tick()));
    _fastForwardFrom = -1;
    _fastForwarded = 0;
}

void OnlineLink::RunOut()
{
    Core::RaceSim& race = *_stage.Race();
    _hasRunOut = !FinishConfirmed();
    if (!_hasRunOut)
        return;
    // Each seat but the player's own goes to a bot from the current tick, with no end.
    for (std::int32_t seat = 0; seat < _session->PlayerCount(); ++seat)
        if (seat != _stage.Player)
            _session->ApplyBotSpan(seat, _session->Tick(), BotSpans::Open);
    while (!race.Finished())
    {
        // Race and session advance together so that their ticks stay matched. The loop runs the
        // whole rest of the race within this one call.
        race.Step();
        _session->Advance();
    }
    _stage.Jump();
}

LinkPhase OnlineLink::Phase() const
{
    // Counts as live before the first Step has created the stepper.
    return _stepper ? _net.RacePhase() : LinkPhase::Live;
}

bool OnlineLink::IsCatchingUp() const
{
    return _stepper && (_fastForwardFrom >= 0 || _stepper->NeedsFastForward() || Phase() != LinkPhase::Live);
}

bool OnlineLink::IsBotDriving() const
{
    return _session->IsDroppedAt(_stage.Player, _session->Tick());
}

std::int32_t OnlineLink::InputDelayTicks() const
{
    return _stepper ? _stepper->LocalDelay() : _session->Delay();
}

const Core::RunnerState* OnlineLink::ConfirmedRunner(std::int32_t runner) const
{
    // Null until the stepper exists, so callers have to check.
    return _stepper ? _stepper->ConfirmedRunner(runner) : nullptr;
}

std::int32_t OnlineLink::ConfirmedTick() const
{
    return _stepper ? _stepper->ConfirmedView() : _stage.Race()->Tick();
}
}
