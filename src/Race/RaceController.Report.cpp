#include <algorithm>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Modes/PauseRules.h"
#include "Engine/Device/Device.h"
#include "Race/RaceController.h"
#include "Services/GameLog.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"

namespace Tornik::Race
{
using Core::Net::BotSpans;
using Services::GameLog;

bool RaceController::BotFinished(std::int32_t entrant) const
{
    const Core::RunnerState& state = _race->Entrants()[static_cast<std::size_t>(entrant)].Sim->State();
    return Online() &&
           Core::Modes::PauseRules::BotFinished(&_net->Lockstep()->Bots(), entrant, state.Finished, state.FinishTick);
}

// What the connection made of this race, in one line, for whoever looks into a complaint.
void RaceController::ReportOnline() const
{
    const auto humans = std::min(_net->Start()->PlayerCount, static_cast<std::int32_t>(_race->Entrants().size()));
    for (std::int32_t seat = 0; seat < humans; ++seat)
    {
        if (!BotFinished(seat))
            continue;
        const Core::RunnerState& state = _race->Entrants()[static_cast<std::size_t>(seat)].Sim->State();
        _net->MarkBotFinished(seat);
        Services::Net::NetLog::Write(Format("slot {0} bitisi bot surerken (adim {1}): puan yok", seat,
                                            state.FinishTick + Core::RaceSim::StartTick));
    }
    const std::string report = DescribeOnline(humans);
    try
    {
        Files::Replace(Device::PersistentDataFolder() + "/net-report.txt", report);
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("net-report yazilamadi: ") + error.what());
    }
    GameLog::Info("Online rapor: " + report);
}

std::string RaceController::DescribeOnline(std::int32_t humans) const
{
    const Core::Net::LockstepSession& session = *_net->Lockstep();
    const BotSpans& bots = session.Bots();
    const Core::Net::PredictiveStepper::Counters counts =
        _predict ? _predict->Counts() : Core::Net::PredictiveStepper::Counters();
    std::string text =
        Format("tick {0} checksum {1} desync {2} slot {3} rank {4}", _race->Tick(),
               Core::SimHash::Hex(_race->Checksum()), _net->DesyncCount, _playerIndex, _race->RankOf(_playerIndex));
    for (std::int32_t seat = 0; seat < humans; ++seat)
        if (session.IsDropped(seat))
            text += Format(" dropped{0}@{1}", seat, session.DropTick(seat));
    text += Format(" server {0:X8} late {1} serverSteps {2} streamStalls {3}", _net->Start()->RoomId, session.LateOwn(),
                   session.ServerSteps(), counts.StreamStalls);
    if (_predict && _predict->ServerLost())
        text += " SERVER-LOST";
    if (session.ServerDesync())
        text += " SERVER-DESYNC";
    if (_net->RaceInterruptions() > 0 || counts.FastForwarded > 0)
        text += Format(" interruptions {0} fastForward {1}", _net->RaceInterruptions(), counts.FastForwarded);
    for (std::int32_t seat = 0; seat < humans; ++seat)
        for (std::int32_t k = 0; k < bots.Count(seat); ++k)
        {
            const std::int32_t end = bots.To(seat, k);
            text += Format(" bot{0}[{1},{2})", seat, bots.From(seat, k),
                           end == BotSpans::Open ? std::string("-") : Format("{0}", end));
        }
    if (BotFinished(_playerIndex))
        text += " BOT-FINISH";
    if (_predict)
    {
        text +=
            Format(" predict lead {0} rollbacks {1} rolled {2} maxRollback {3} resyncs {4} skipped {5} catchups {6}",
                   _predict->Lead().Delay(), counts.Rollbacks, counts.RolledTicks, counts.MaxRollback, counts.Resyncs,
                   counts.Skipped, counts.CatchUps);
        _smooth.AppendTo(text, static_cast<double>(_race->ElapsedRaceTime()) / 60);
    }
    return text + " | " + _net->RttSummary();
}
}
