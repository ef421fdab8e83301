#include "Core/Net/LockstepSession.h"

#include <algorithm>
#include <utility>

#include "Core/Net/RaceProtocol.h"

namespace Tornik::Core::Net
{
LockstepSession::LockstepSession(std::int32_t playerCount, std::int32_t localSlot, std::int32_t delay)
    : _playerCount(std::clamp(playerCount, 1, RaceProtocol::MaxSlots)), _localSlot(localSlot),
      _delay(std::max(1, delay)), _baseKnown(_delay), _serverKnown(_delay), _localWritten(_delay),
      _inputs(static_cast<std::size_t>(_playerCount), std::vector<std::uint8_t>(Capacity)),
      _known(static_cast<std::size_t>(_playerCount), _delay), _localPending(Capacity), _bots(_playerCount)
{
}

void LockstepSession::ReceiveInputsStrided(std::int32_t slot, std::int32_t startTick,
                                           std::span<const std::uint8_t> frames, std::int32_t offset,
                                           std::int32_t stride, std::int32_t count)
{
    if (!IsSeat(slot))
        return;
    auto& inputs = _inputs[static_cast<std::size_t>(slot)];
    std::int32_t& known = _known[static_cast<std::size_t>(slot)];
    for (std::int32_t i = std::max(0, known - startTick);
         i < count && startTick + i < Capacity && startTick + i == known; ++i, ++known)
        inputs[static_cast<std::size_t>(known)] = frames[static_cast<std::size_t>(offset + i * stride)];
}

bool LockstepSession::ApplyServerStep(ByteReader& reader)
{
    std::int32_t tick = 0;
    std::int32_t players = 0;
    std::int32_t count = 0;
    if (!RaceProtocol::ReadStepHead(reader, tick, players, count) || players != _playerCount || tick < 0 ||
        tick >= Capacity)
        return false;
    const auto frames = reader.Bytes(count * players);
    for (std::int32_t slot = 0; slot < players; ++slot)
        ReceiveInputsStrided(slot, tick - count + 1, frames, slot, players, count);

    const std::int32_t lateMask = reader.U8();
    const std::int32_t desyncMask = reader.U8();
    _serverDesync = _serverDesync || (desyncMask >> _localSlot & 1) != 0;
    for (std::int32_t drops = reader.U8(); drops > 0; --drops)
    {
        std::int32_t slot = 0;
        std::int32_t from = 0;
        std::int32_t to = 0;
        if (!RaceProtocol::ReadSpan(reader, slot, from, to))
            break;
        ApplyBotSpan(slot, from, to);
    }

    if (_serverFrontier < tick + 1)
    {
        _serverFrontier = tick + 1;
        ++_serverSteps;
        _lateOwn += lateMask >> _localSlot & 1;
    }
    UpdateServerKnown();
    return true;
}

bool LockstepSession::ApplyRejoined(ByteReader& reader)
{
    std::int32_t tick = 0;
    std::int32_t players = 0;
    std::int32_t spans = 0;
    if (!RaceProtocol::ReadRejoinedHead(reader, tick, players, spans) || players != _playerCount)
        return false;
    for (; spans > 0; --spans)
    {
        std::int32_t slot = 0;
        std::int32_t from = 0;
        std::int32_t to = 0;
        RaceProtocol::ReadSpan(reader, slot, from, to);
        ApplyBotSpan(slot, from, to);
    }
    _serverFrontier = std::max(_serverFrontier, std::min(tick, Capacity));
    return true;
}

bool LockstepSession::ApplyHistory(ByteReader& reader)
{
    std::int32_t from = 0;
    std::int32_t count = 0;
    std::int32_t players = 0;
    if (!RaceProtocol::ReadHistoryHead(reader, from, count, players) || players != _playerCount || from >= Capacity)
        return false;
    const auto frames = reader.Bytes(count * players);
    for (std::int32_t slot = 0; slot < players; ++slot)
        ReceiveInputsStrided(slot, from, frames, slot, players, count);
    _serverFrontier = std::max(_serverFrontier, std::min(from + count, Capacity));
    UpdateServerKnown();
    return true;
}

void LockstepSession::UpdateServerKnown()
{
    _serverKnown = std::max(_serverKnown, *std::ranges::min_element(_known));
}

void LockstepSession::ApplyBotSpan(std::int32_t slot, std::int32_t from, std::int32_t to)
{
    const std::int32_t changed = _bots.Merge(slot, from, to);
    if (changed >= 0 && changed < _tick && (_dropRewind < 0 || changed < _dropRewind))
        _dropRewind = changed;
}

void LockstepSession::PushLocal(std::uint8_t packed)
{
    std::int32_t tick = _tick + _delay;
    if (tick < _localWritten)
    {
        // The delay was lowered and this tick is scheduled already. A press must not be lost: it takes the next free
        // tick.
        if ((packed & ~HeldMask) == 0)
            return;
        tick = _localWritten;
    }
    if (tick >= Capacity)
        return;
    const std::uint8_t previous =
        _localWritten > 0 ? _localPending[static_cast<std::size_t>(_localWritten - 1)] : std::uint8_t{0};
    for (std::int32_t gap = _localWritten; gap < tick; ++gap)
        _localPending[static_cast<std::size_t>(gap)] = FillFrame(packed, previous);
    _localPending[static_cast<std::size_t>(tick)] = packed;
    _localWritten = tick + 1;
}

std::int32_t LockstepSession::BuildSend(std::span<std::uint8_t> buffer, std::int32_t& startTick) const
{
    startTick = std::max(_baseKnown, _localWritten - RaceProtocol::InputWindow);
    const std::int32_t count = std::clamp(_localWritten - startTick, 0, static_cast<std::int32_t>(buffer.size()));
    std::copy_n(_localPending.begin() + startTick, count, buffer.begin());
    return count;
}

bool LockstepSession::TryGetInput(std::int32_t slot, std::int32_t tick, std::uint8_t& packed) const
{
    packed = 0;
    if (!IsSeat(slot) || tick < 0 || tick >= KnownUpTo(slot) || _bots.BotAt(slot, tick))
        return false;
    packed = _inputs[static_cast<std::size_t>(slot)][static_cast<std::size_t>(tick)];
    return true;
}

std::uint8_t LockstepSession::Predict(std::int32_t slot, std::int32_t tick) const
{
    if (!IsSeat(slot) || tick < 0)
        return 0;
    if (tick < KnownUpTo(slot))
        return _inputs[static_cast<std::size_t>(slot)][static_cast<std::size_t>(tick)];
    if (slot == _localSlot && tick < _localWritten)
        return _localPending[static_cast<std::size_t>(tick)];
    return LastKnownFrame(slot) & HeldMask;
}

std::uint8_t LockstepSession::LastKnownFrame(std::int32_t slot) const
{
    const std::int32_t known = KnownUpTo(slot);
    return known > 0 ? _inputs[static_cast<std::size_t>(slot)][static_cast<std::size_t>(known - 1)] : std::uint8_t{0};
}

std::int32_t LockstepSession::KnownUpTo(std::int32_t slot) const
{
    return IsSeat(slot) ? _known[static_cast<std::size_t>(slot)] : 0;
}

void LockstepSession::SetDelay(std::int32_t delay)
{
    _delay = std::clamp(delay, MinDelay, MaxDelay);
}

void LockstepSession::Rewind(std::int32_t tick)
{
    if (tick >= 0 && tick <= _tick)
        _tick = tick;
}

std::int32_t LockstepSession::TakeDropRewind()
{
    return std::exchange(_dropRewind, -1);
}

bool LockstepSession::TakeLateOwn()
{
    return std::exchange(_lateSeen, _lateOwn) < _lateOwn;
}
}
