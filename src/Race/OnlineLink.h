#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Core/Net/LinkQuality.h"
#include "Core/Net/PredictiveStepper.h"
#include "Core/Net/RaceReconnect.h"
#include "Core/Net/StartInfo.h"
#include "Core/Race/IRunnerInput.h"

namespace Tornik::Bots
{
class BotInput;
}
namespace Tornik::Services::Net
{
class NetService;
}

namespace Tornik::Race
{
class RaceStage;

// The scene's end of an online race: steps it as far as the connection allows, catches up after an interruption, knows
// what is certain, and reports how it went. It has its own share of the race's session, so that nobody can take that
// from under a running scene.
class OnlineLink
{
public:
    // Of the race that the service has announced. Both outlive it.
    OnlineLink(Services::Net::NetService& net, RaceStage& stage);

    // What steers a seat: its player's input as it arrives, and the bot while they are away.
    [[nodiscard]] std::shared_ptr<Core::IRunnerInput> InputOf(std::int32_t seat,
                                                              std::shared_ptr<Bots::BotInput> fallback) const;
    void SetLocalInput(std::shared_ptr<Core::IRunnerInput> input) { _local = std::move(input); }

    std::int32_t Step(); // every 1/60 s; the ticks that the race has made
    void CatchUp();      // every frame: after an interruption the race runs faster than it's seen
    void MeasureFrame();
    void Report(); // the race is over
    void RunOut(); // for whoever has no line and waits no longer: bots stand in for those who were still running
    [[nodiscard]] bool HasRunOut() const { return _hasRunOut; }

    [[nodiscard]] Services::Net::NetService& Net() const { return _net; }
    [[nodiscard]] const Core::Net::StartInfo& Start() const { return _start; }
    [[nodiscard]] Core::Net::LinkPhase Phase() const;
    [[nodiscard]] bool IsGone() const { return Phase() == Core::Net::LinkPhase::Gone; } // there's no way back
    [[nodiscard]] bool IsCatchingUp() const;
    [[nodiscard]] float Progress() const { return _progress; }  // of catching up, 0..1
    [[nodiscard]] bool IsBotDriving() const;                    // the player's own runner
    [[nodiscard]] bool BotFinished(std::int32_t entrant) const; // crossed the line while a bot drove it
    [[nodiscard]] std::int32_t InputDelayTicks() const;

    // ---- What is certain
    [[nodiscard]] const Core::RunnerState* ConfirmedRunner(std::int32_t runner) const; // none before the first step
    [[nodiscard]] std::int32_t ConfirmedTick() const;
    [[nodiscard]] bool FinishConfirmed() const { return !_stepper || _stepper->FinishedConfirmed(); }

private:
    void CreateStepper();
    void Note(); // in the log, what happens to the connection
    void AdjustLeadFloor();
    void ReportDiagnostics();
    void ReportChecksum();
    void PassOnCorrections();
    void FastForward();
    void UpdateProgress();
    [[nodiscard]] std::string Describe(std::int32_t humans) const;

    Services::Net::NetService& _net;
    RaceStage& _stage;
    Core::Net::StartInfo _start;
    std::shared_ptr<Core::Net::LockstepSession> _session;
    std::shared_ptr<Core::IRunnerInput> _local;
    std::unique_ptr<Core::Net::PredictiveStepper> _stepper; // from the first step on
    Core::RunnerInputFrame _pending;                        // since the last tick that was stepped
    Core::Net::SmoothnessStats _smooth;
    std::int32_t _delayFloor = -1; // ticks
    std::int32_t _lastDiagTick = -1;
    std::int32_t _lastConfirmedReport = 0;
    std::int32_t _fastForwardFrom = -1;
    std::int32_t _fastForwarded = 0;
    float _progress = 1;
    bool _hasRunOut = false;
    struct // written down once
    {
        bool Begun = false;
        bool ServerLost = false;
        bool Desync = false;
        bool FastForward = false;
    } _noted;
};
}
