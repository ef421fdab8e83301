#include "Core/Net/RemoteInput.h"

namespace Tornik::Core::Net
{
RemoteInput::RemoteInput(std::shared_ptr<LockstepSession> session, std::int32_t slot,
                         std::shared_ptr<IRunnerInput> fallback)
    : _session(std::move(session)), _slot(slot), _fallback(std::move(fallback)),
      _fallbackState(dynamic_cast<IRollbackState*>(_fallback.get()))
{
}

RunnerInputFrame RemoteInput::Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick)
{
    std::uint8_t packed = 0;
    _usingFallback = false;
    if (_session->TryGetInput(_slot, _session->Tick(), packed))
        return RunnerInputFrame::Unpack(packed);
    if (_session->Predicting && !_session->IsDroppedAt(_slot, _session->Tick()))
        return RunnerInputFrame::Unpack(_session->Predict(_slot, _session->Tick()));
    _usingFallback = true;
    return _fallback ? _fallback->Next(state, track, tick) : RunnerInputFrame{};
}

std::int32_t RemoteInput::StateSize() const
{
    return _fallbackState ? _fallbackState->StateSize() : 0;
}

void RemoteInput::SaveState(std::uint32_t* words) const
{
    if (_fallbackState)
        _fallbackState->SaveState(words);
}

void RemoteInput::LoadState(const std::uint32_t* words)
{
    if (_fallbackState)
        _fallbackState->LoadState(words);
}
}
