/*
 * Sums up an online race once it is over. Report marks the human seats whose finish a bot drove,
 * then has Describe put the counters of race, session, stepper and network into one line, which
 * goes to a file and to the game log. Parts that apply only to some races, such as drops, lost
 * servers or bot spans, are added only when they occurred.
 */
#include <algorithm>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Modes/PauseRules.h"
#include "Engine/Device/Device.h"
#include "Race/OnlineLink.h"
#include "Race/RaceStage.h"
#include "Services/GameLog.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"

namespace Tornik::Race
{
using Core::Net::BotSpans;
using Services::GameLog;
using Services::Net::NetLog;

bool OnlineLink::BotFinished(std::int32_t entrant) const
{
    const Core::RunnerState& state = _stage.Race()->StateOf(entrant);
    return Core::Modes::PauseRules::BotFinished(&_session->Bots(), entrant, state.Finished, state.FinishTick);
}

// What the connection made of this race, in one line, for whoever looks into a complaint.
void OnlineLink::Report()
{
    const Core::RaceSim& race = *_stage.Race();
    NetLog::Write(
        Format("yaris bitti: adim {0} kesin {1}", race.Tick(), _stepper ? _stepper->Confirmed() : _session->Tick()));
    // Seats from PlayerCount up are not looked at, and the smaller of the two numbers keeps the
    // loops inside the list of entrants.
    const auto humans = std::min(_start.PlayerCount, static_cast<std::int32_t>(race.Entrants().size()));
    for (std::int32_t seat = 0; seat < humans; ++seat)
    {
        if (!BotFinished(seat))
            continue;
        // Marked before the report is built; the log line notes that such a finish earns no
        // points.
        _net.MarkBotFinished(seat);
        // Adding StartTick moves the finish tick to the step numbering that the rest of the log
        // uses.
        NetLog::Write(Format("slot {0} bitisi bot surerken (adim {1}): puan yok", seat,
                             race.StateOf(seat).FinishTick + Core::RaceSim::StartTick));
    }
    const std::string report = Describe(humans);
    // A failed write only costs the file: the warning is logged, and the same text still reaches
    // the game log below.
    try
    {
        Files::Replace(Device::DataFile("net-report.txt"), report);
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("net-report yazilamadi: ") + error.what());
    }
    GameLog::Info("Online rapor: " + report);
}

std::string OnlineLink::Describe(std::int32_t humans) const
{
    const Core::RaceSim& race = *_stage.Race();
    const BotSpans& bots = _session->Bots();
    // Without a stepper, default counters let the shared lines below run unchanged; the prediction
    // part is left out.
    const Core::Net::PredictiveStepper::Counters counts =
        _stepper ? _stepper->Counts() : Core::Net::PredictiveStepper::Counters();
    std::string text =
        Format("tick {0} checksum {1} desync {2} slot {3} rank {4}", race.Tick(), Core::SimHash::Hex(race.Checksum()),
               _net.DesyncCount(), _stage.Player, race.RankOf(_stage.Player));
    for (std::int32_t seat = 0; seat < humans; ++seat)
        if (_session->IsDropped(seat))
            text += Format(" dropped{0}@{1}", seat, _session->DropTick(seat));
    const std::uint32_t room = _net.Start() ? _net.Start()->RoomId : 0; // as the relay has told since the race began
    text += Format(" server {0:X8} late {1} serverSteps {2} streamStalls {3}", room, _session->LateOwn(),
                   _session->ServerSteps(), counts.StreamStalls);
    if (_stepper && _stepper->ServerLost())
        text += " SERVER-LOST";
    if (_session->ServerDesync())
        text += " SERVER-DESYNC";
    if (_net.RaceInterruptions() > 0 || counts.FastForwarded > 0)
        text += Format(" interruptions {0} fastForward {1}", _net.RaceInterruptions(), counts.FastForwarded);
    // Spans are half-open: bot2[120,300) means that the bot drove seat 2 from tick 120 through
    // 299. One that never ended shows a dash as its end.
    for (std::int32_t seat = 0; seat < humans; ++seat)
        for (std::int32_t k = 0; k < bots.Count(seat); ++k)
        {
            const std::int32_t end = bots.To(seat, k);
            text += Format(" bot{0}[{1},{2})", seat, bots.From(seat, k),
                           end == BotSpans::Open ? std::string("-") : Format("{0}", end));
        }
    if (BotFinished(_stage.Player))
        text += " BOT-FINISH";
    if (_stepper)
    {
        text +=
            Format(" predict lead {0} rollbacks {1} rolled {2} maxRollback {3} resyncs {4} skipped {5} catchups {6}",
                   _stepper->Lead().Delay(), counts.Rollbacks, counts.RolledTicks, counts.MaxRollback, counts.Resyncs,
                   counts.Skipped, counts.CatchUps);
        // At 60 ticks a second, 5400 ticks become 90 seconds.
        _smooth.AppendTo(text, static_cast<double>(race.ElapsedRaceTime()) / 60);
    }
    return text + " | " + _net.RttSummary();
}
}
