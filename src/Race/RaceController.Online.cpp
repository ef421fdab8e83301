#include <algorithm>
#include <chrono>

#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Race/RaceController.h"
#include "Runner/RunnerView.h"
#include "Services/L.h"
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

std::int32_t RaceController::StepOnline()
{
    _net->PollNow();
    _pendingLocal = _pendingLocal.Or(_localOnline->Next(PlayerSim()->State(), _race->Query(), _race->RaceTick()));
    return StepPredicted();
}

std::int32_t RaceController::StepPredicted()
{
    const LockstepSession& session = *_net->Lockstep();
    if (!_predict)
        CreateStepper();
    if (_predict->NeedsFastForward())
    {
        _net->SetRaceCaughtUp(false); // the frames catch up
        return 0;
    }
    _net->SetRaceCaughtUp(_predict->Begun() && _predict->Behind() == 0);
    if (NetPhase() != LinkPhase::Live)
        _pendingLocal = {};
    if (_predict->Begun() && !std::exchange(_begunLogged, true))
        NetLog::Write(Format("sunucu basladi: kesin {0}, tek karede {1} adim yetisildi, oncüluk {2}/{3}",
                             _predict->Confirmed(), _predict->Counts().StartSnap,
                             session.Tick() - _predict->Confirmed(), _predict->Lead().Delay()));
    AdjustLeadFloor();
    ReportDiagnostics();

    const std::int32_t rollbacks = _predict->Counts().Rollbacks;
    const std::int32_t deficit = _predict->Lead().Delay() + session.ServerKnown() - session.Tick();
    const bool hadBegun = _predict->Begun();
    const std::int32_t steps = _predict->Advance(static_cast<double>(Clock::FixedStep), _pendingLocal.Pack());
    if (hadBegun)
        _smooth.OnStep(Clock::Frame().Real, deficit, steps);
    if (steps > 0)
        _pendingLocal = {};
    if (_predict->Counts().Rollbacks != rollbacks)
        PassOnCorrections();

    if (_predict->ServerLost() && !std::exchange(_serverLostLogged, true))
        NetLog::Write(Format("SUNUCU KOPTU (adim {0}): akis {1} s gelmedi", session.Tick(), DropSeconds));
    if (session.ServerDesync() && !std::exchange(_serverDesyncLogged, true))
        NetLog::Write(Format("SUNUCU DESYNC (adim {0}): hakem simulasyonu ozetimizi tutmadi", session.Tick()));
    ReportChecksum();
    return steps;
}

void RaceController::CreateStepper()
{
    std::int32_t lead = std::max(1, std::min(6, _net->Start()->Delay) - LocalDelayTicks);
    const std::int32_t rtt = _net->RaceServerRttMs();
    if (rtt > 0)
    {
        _delayFloor = NetTiming::LeadFloorForRtt(rtt);
        lead = std::max(lead, _delayFloor - LocalDelayTicks);
    }
    _predict = std::make_unique<PredictiveStepper>(*_net->Lockstep(), *_race, *_net, LocalDelayTicks, lead,
                                                   ObserveFromTick, DropSeconds);
    if (rtt > 0)
        _predict->SetLeadFloor(_delayFloor);
    _net->BeginRaceLink();
    NetLog::Write(Format("tahmin modu: yerel gecikme {0} adim, baslangic one gecme {1}", LocalDelayTicks, lead) +
                  (rtt > 0 ? Format(" (sonda RTT {0} ms)", rtt) : std::string()));
}

void RaceController::AdjustLeadFloor()
{
    const std::int32_t rtt = _net->FloorRttMs();
    if (_net->Lockstep()->Tick() % 60 != 0 || rtt <= 0)
        return;
    const std::int32_t floor = NetTiming::LeadFloorForRtt(rtt / 2);
    if (std::exchange(_delayFloor, floor) != floor && _predict->SetLeadFloor(floor))
        NetLog::Write(Format("one gecme tabani {0} (RTT p90 {1} ms)", floor - LocalDelayTicks, rtt / 2));
}

void RaceController::ReportDiagnostics()
{
    const LockstepSession& session = *_net->Lockstep();
    if (session.Tick() % 300 != 0 || std::exchange(_lastDiagTick, session.Tick()) == session.Tick())
        return;
    const PredictiveStepper::Counters& counts = _predict->Counts();
    NetLog::Write(Format("tahmin: adim {0} kesin {1} one {2}/{3} geri sarma {4} ({5} adim, en derin {6}) yeniden {7} "
                         "atlanan {8} yetisme {9} akis-bekleme {10} gec {11}",
                         session.Tick(), _predict->Confirmed(), session.Tick() - _predict->Confirmed(),
                         _predict->Lead().Delay(), counts.Rollbacks, counts.RolledTicks, counts.MaxRollback,
                         counts.Resyncs, counts.Skipped, counts.CatchUps, counts.StreamStalls, session.LateOwn()));
}

void RaceController::PassOnCorrections()
{
    for (std::size_t i = 0; i < _views.size(); ++i)
    {
        float dx = 0;
        float dy = 0;
        if (!_predict->TakeCorrection(static_cast<std::int32_t>(i), dx, dy))
            continue;
        _views[i]->AddCorrection(dx, dy);
        _smooth.OnCorrection(dx, dy);
    }
}

void RaceController::ReportChecksum()
{
    const std::int32_t tick = _predict->Confirmed() / 60 * 60;
    std::uint64_t checksum = 0;
    if (tick <= _lastConfirmedReport || !_predict->ConfirmedChecksumAt(tick, checksum))
        return;
    _lastConfirmedReport = tick;
    _net->ReportChecksum(tick, checksum);
}

// After a long interruption the race runs faster than it's seen, a part of it in every frame.
void RaceController::FastForward()
{
    if (!_predict || _left || _resultsSent)
        return;
    if (NetPhase() == LinkPhase::Gone)
    {
        HandleLoss();
        return;
    }
    if (_predict->NeedsFastForward())
    {
        const LockstepSession& session = *_net->Lockstep();
        if (_fastForwardFrom < 0)
            _fastForwardFrom = session.Tick();
        if (!std::exchange(_fastForwardLogged, true))
            NetLog::Write(Format("hizli ileri sarma: adim {0} → kesin {1} (sunucu {2})", session.Tick(),
                                 session.ServerKnown(), session.ServerFrontier()));
        _pendingLocal = {};
        const auto start = std::chrono::steady_clock::now();
        std::int32_t stepped = 0;
        while (_predict->NeedsFastForward() && std::chrono::steady_clock::now() - start < FastForwardBudget)
        {
            const std::int32_t ticks = _predict->FastForward(FastForwardChunk);
            if (ticks == 0)
                break;
            stepped += ticks;
        }
        _fastForwarded += stepped;
        if (stepped > 0)
            JumpViews();
    }
    UpdateCatchUp();
}

void RaceController::UpdateCatchUp()
{
    if (_fastForwardFrom < 0)
    {
        _catchUpProgress = NetPhase() == LinkPhase::CatchingUp ? 0 : 1;
        return;
    }
    const LockstepSession& session = *_net->Lockstep();
    _catchUpProgress = Clamp01(static_cast<float>(session.Tick() - _fastForwardFrom) /
                               static_cast<float>(std::max(1, session.ServerFrontier() - _fastForwardFrom)));
    if (_predict->NeedsFastForward() || _predict->Behind() > 0)
        return;
    NetLog::Write(Format("yarisa yetisildi: {0} adim sarildi, adim {1}", _fastForwarded, session.Tick()));
    _fastForwardFrom = -1;
    _fastForwarded = 0;
}

void RaceController::HandleLoss()
{
    if (std::exchange(_goneHandled, true))
        return;
    using Reason = RaceProtocol::RejectReason;
    const Reason reason = _net->RaceGoneReason();
    NetLog::Write(Format("yarisa donulemedi: {0}", RaceProtocol::NameOf(reason)));
    if (!Services::Net::NetService::PendingNotice)
        Services::Net::NetService::PendingNotice = reason == Reason::Unknown ? "Yarış sunucusuna bağlanılamadı"
                                                   : reason == Reason::Left  ? "Oda kapandı"
                                                                             : "Yarış bitti";
    LeaveOnline();
}
}
