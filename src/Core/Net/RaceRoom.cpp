#include "Core/Net/RaceRoom.h"

#include <algorithm>

#include "Base/Numbers.h"

namespace Tornik::Core::Net
{
RaceRoom::RaceRoom(std::uint32_t id, const RaceProtocol::Key& key, std::int32_t players, std::int32_t delay, double now,
                   std::span<const std::uint8_t> tokens)
    : _id(id), _key(key), _delay(std::max(1, delay)), _bots(std::clamp(players, 0, RaceProtocol::MaxSlots)),
      _createdAt(now), _lastHeard(now)
{
    const auto seats = static_cast<std::size_t>(_bots.Slots());
    const bool given = tokens.size() >= seats * RaceProtocol::KeyBytes;
    for (std::size_t slot = 0; slot < seats; ++slot)
    {
        RaceProtocol::Key token;
        if (given)
            std::ranges::copy(tokens.subspan(slot * token.size(), token.size()), token.begin());
        else
            Crypto::RandomBytes(token);
        Seat& seat = _seats.emplace_back(token);
        seat.Known = _delay;
        seat.LastHeard = now;
    }
}

void RaceRoom::Heard(std::int32_t slot, double now)
{
    if (!IsSeat(slot) || _closed)
        return;
    SeatOf(slot).LastHeard = now;
    _lastHeard = now;
}

void RaceRoom::Join(std::int32_t slot, double now)
{
    if (!IsSeat(slot) || _closed)
        return;
    SeatOf(slot).Joined = true;
    Heard(slot, now);
    BeginWhenAllJoined(now);
}

void RaceRoom::BeginWhenAllJoined(double now)
{
    if (!Started() && AllJoined())
        Begin(now);
}

bool RaceRoom::AllJoined() const
{
    return std::ranges::all_of(_seats, &Seat::Joined);
}

void RaceRoom::Begin(double now)
{
    _startAt = now;
    for (std::int32_t slot = 0; slot < Players(); ++slot)
        if (!SeatOf(slot).Joined)
            _bots.Begin(slot, 0);
}

void RaceRoom::Leave(std::int32_t slot)
{
    if (!IsSeat(slot) || SeatOf(slot).Left)
        return;
    SeatOf(slot).Left = true;
    _bots.Begin(slot, std::max(_tick, SeatOf(slot).Known));
}

void RaceRoom::Store(Seat& seat, std::int32_t tick, std::uint8_t input)
{
    seat.Inputs[static_cast<std::size_t>(tick)] = input;
    seat.Present[static_cast<std::size_t>(tick)] = 1;
    seat.Known = std::max(seat.Known, tick + 1);
}

void RaceRoom::ReceiveInput(std::int32_t slot, std::int32_t upTo, std::int32_t ack,
                            std::span<const std::uint8_t> frames, double now)
{
    if (!IsSeat(slot) || _closed)
        return;
    Heard(slot, now);
    Seat& seat = SeatOf(slot);
    seat.Ack = std::max(seat.Ack, ack);
    if (!seat.Joined)
        Join(slot, now);
    if (seat.Left)
        return;
    std::int64_t tick = std::int64_t{upTo} - static_cast<std::int64_t>(frames.size());
    for (const std::uint8_t input : frames)
    {
        if (tick >= _tick && tick >= _delay && tick < MaxTicks)
            Store(seat, static_cast<std::int32_t>(tick), input);
        ++tick;
    }
}

std::int32_t RaceRoom::Advance(double now)
{
    if (_closed)
        return 0;
    if (!Started())
    {
        if (now - _createdAt < JoinTimeoutSeconds)
            return 0;
        Begin(now);
    }
    if (now - _lastHeard >= IdleCloseSeconds)
    {
        _closed = true;
        return 0;
    }
    const std::int32_t before = _tick;
    const std::int32_t due = std::min(TruncateToInt((now - _startAt) / RaceProtocol::TickSeconds), MaxTicks);
    while (_tick < due)
        CloseTick(now);
    _closed = _tick == MaxTicks;
    return _tick - before;
}

void RaceRoom::CloseTick(double now)
{
    _lateMask = 0;
    for (std::int32_t slot = 0; slot < Players(); ++slot)
    {
        Seat& seat = SeatOf(slot);
        if (!_bots.IsOpen(slot) && !seat.Left && _tick >= _delay && now - seat.LastHeard >= DropSeconds)
            _bots.Begin(slot, _tick);
        if (seat.Present[static_cast<std::size_t>(_tick)])
            continue;
        // Held buttons stay held, nothing is pressed.
        const std::uint8_t before = _tick == 0 ? std::uint8_t{0} : seat.Inputs[static_cast<std::size_t>(_tick - 1)];
        Store(seat, _tick, before & LockstepSession::HeldMask);
        if (!_bots.BotAt(slot, _tick) && _tick >= _delay)
        {
            _lateMask |= 1 << slot;
            ++seat.LateCount;
        }
    }
    ++_tick;
}

std::int32_t RaceRoom::WriteStepFor(RaceProtocol::Buffer buffer, std::int32_t slot)
{
    if (!IsSeat(slot))
        return 0;
    const std::int32_t missing =
        std::clamp(_tick - SeatOf(slot).Ack, RaceProtocol::StepWindow, RaceProtocol::CatchUpWindow);
    const std::int32_t count = std::min(_tick, missing);
    if (count < 1)
        return 0;

    std::array<std::uint8_t, RaceProtocol::CatchUpWindow * RaceProtocol::MaxSlots> frames;
    std::size_t written = 0;
    for (std::int32_t tick = _tick - count; tick < _tick; ++tick)
        for (const Seat& seat : _seats)
            frames[written++] = seat.Inputs[static_cast<std::size_t>(tick)];

    RaceProtocol::StepTail tail;
    tail.LateMask = _lateMask;
    tail.DesyncMask = _desyncMask;
    // The last span of a seat and the one before: a client that missed how that one ended could place neither. Those
    // before take turns, for who comes back into the race with a new ticket and knows none.
    const std::int32_t turn = SeatOf(slot).StepsWritten++;
    for (std::int32_t other = 0; other < Players(); ++other)
    {
        const auto name = [&](std::int32_t k) {
            tail.Drops[static_cast<std::size_t>(tail.DropCount++)] = {other, _bots.From(other, k), _bots.To(other, k)};
        };
        const std::int32_t older = std::max(0, _bots.Count(other) - 2);
        if (older > 0)
            name(turn % older);
        for (std::int32_t k = older; k < _bots.Count(other); ++k)
            name(k);
    }
    return RaceProtocol::WriteStep(buffer, _tick - 1, Players(), count, frames, tail);
}

std::int32_t RaceRoom::WriteHistory(RaceProtocol::Buffer buffer, std::int32_t from, std::int32_t& next) const
{
    next = from;
    if (from < 0 || from >= _tick)
        return 0;
    const std::int32_t count = std::min(_tick - from, RaceProtocol::HistoryTicks(Players()));
    std::array<std::uint8_t, RaceProtocol::HistoryPacket> frames;
    std::size_t written = 0;
    for (std::int32_t tick = from; tick < from + count; ++tick)
        for (const Seat& seat : _seats)
            frames[written++] = seat.Inputs[static_cast<std::size_t>(tick)];
    next = from + count;
    return RaceProtocol::WriteHistory(buffer, from, count, Players(), frames);
}

std::int32_t RaceRoom::WriteRejoined(RaceProtocol::Buffer buffer) const
{
    return RaceProtocol::WriteRejoined(buffer, _tick, _bots);
}

std::int32_t RaceRoom::RequestHandover(std::int32_t slot, double now)
{
    if (!IsSeat(slot) || SeatOf(slot).Left || _closed)
        return -1;
    Heard(slot, now);
    // The eighth span is the last one that the seat can have: its bot drives to the end.
    if (_bots.IsOpen(slot) && !_bots.Full(slot))
        _bots.End(slot, std::min(MaxTicks, _tick + HandoverMarginTicks));
    return !_bots.IsOpen(slot) && _bots.LastTo(slot) > _tick ? _bots.LastTo(slot) : -1;
}

bool RaceRoom::AllowHistory(std::int32_t slot, double now)
{
    if (!IsSeat(slot) || now - SeatOf(slot).HistoryAt < HistoryMinInterval)
        return false;
    SeatOf(slot).HistoryAt = now;
    Heard(slot, now);
    return true;
}

RaceRoom::RejoinResult RaceRoom::ReadRejoin(std::int32_t slot, RaceProtocol::Packet packet, std::int64_t& attempt,
                                            std::int32_t& have) const
{
    if (!IsSeat(slot) || !RaceProtocol::RejoinLength(static_cast<std::int32_t>(packet.size())))
        return RejoinResult::BadMac;
    if (_closed)
        return RejoinResult::Closed;
    ByteReader body = RaceProtocol::Body(packet, RaceProtocol::HeadBytes);
    if (!RaceProtocol::Verify(packet, SeatOf(slot).Signer) || !RaceProtocol::ReadRejoin(body, attempt, have))
        return RejoinResult::BadMac;
    if (attempt <= SeatOf(slot).LastAttempt)
        return RejoinResult::Stale;
    return SeatOf(slot).Left ? RejoinResult::Left : RejoinResult::Ok;
}

RaceRoom::RejoinResult RaceRoom::CheckRejoin(std::int32_t slot, RaceProtocol::Packet packet) const
{
    std::int64_t attempt = 0;
    std::int32_t have = 0;
    return ReadRejoin(slot, packet, attempt, have);
}

RaceRoom::RejoinResult RaceRoom::TryRejoin(std::int32_t slot, RaceProtocol::Packet packet, double now,
                                           std::int32_t& have)
{
    std::int64_t attempt = 0;
    have = 0;
    const RejoinResult result = ReadRejoin(slot, packet, attempt, have);
    const bool wellFormed = IsSeat(slot) && RaceProtocol::RejoinLength(static_cast<std::int32_t>(packet.size()));
    if (wellFormed && (result == RejoinResult::BadMac || result == RejoinResult::Stale))
        ++_rejoinRejects;
    if (result != RejoinResult::Ok && result != RejoinResult::Left)
        return result;
    Seat& seat = SeatOf(slot);
    seat.LastAttempt = attempt;
    if (result == RejoinResult::Left)
        return result;
    seat.Joined = true;
    Heard(slot, now);
    seat.Ack = std::max(seat.Ack, have);
    ++_rejoins;
    return result;
}

void RaceRoom::SetToken(std::int32_t slot, const RaceProtocol::Key& token)
{
    if (!IsSeat(slot))
        return;
    SeatOf(slot).Signer = Crypto::HmacKey(token);
    SeatOf(slot).LastAttempt = 0;
}

void RaceRoom::FlagDesync(std::int32_t slot)
{
    if (IsSeat(slot))
        _desyncMask |= 1 << slot;
}

bool RaceRoom::IsListening(std::int32_t slot, double now) const
{
    return IsJoined(slot) && !HasLeft(slot) && now - SeatOf(slot).LastHeard < DropSeconds;
}

bool RaceRoom::TryFrame(std::int32_t slot, std::int32_t tick, std::uint8_t& input) const
{
    input = 0;
    if (!IsSeat(slot) || tick < 0 || tick >= _tick || _bots.BotAt(slot, tick))
        return false;
    input = SeatOf(slot).Inputs[static_cast<std::size_t>(tick)];
    return true;
}
}
