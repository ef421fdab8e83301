#pragma once

#include <cstdint>
#include <memory>

#include "Core/Net/LockstepSession.h"
#include "Core/Race/IRollbackState.h"
#include "Core/Race/IRunnerInput.h"

namespace Tornik::Core::Net
{
// The input of a human seat in an online race, the own one included: the byte that the relay confirmed, else a guess,
// else the seat's bot. It reads the tick that the session is at; the tick it is asked for counts from the start signal.
class RemoteInput : public IRunnerInput, public IRollbackState
{
public:
    // `fallback` drives while the relay says that a bot does; none stands still.
    RemoteInput(std::shared_ptr<LockstepSession> session, std::int32_t slot, std::shared_ptr<IRunnerInput> fallback);

    RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) override;

    [[nodiscard]] std::int32_t StateSize() const override;
    void SaveState(std::uint32_t* words) const override;
    void LoadState(const std::uint32_t* words) override;

    [[nodiscard]] bool UsingFallback() const { return _usingFallback; }

private:
    std::shared_ptr<LockstepSession> _session;
    std::int32_t _slot;
    std::shared_ptr<IRunnerInput> _fallback;
    IRollbackState* _fallbackState; // the same object, when it has hidden state
    bool _usingFallback = false;
};
}
