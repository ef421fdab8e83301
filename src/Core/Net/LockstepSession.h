#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Core/Net/BotSpans.h"
#include "Core/Net/ByteCodec.h"
#include "Core/Race/RunnerInputFrame.h"

namespace Tornik::Core::Net
{
// All inputs of one online race as this client knows them: what the relay confirmed for every seat, what the own seat
// has scheduled, and where bots drive. The link fills it, the predictive stepper reads it and moves its Tick. Ticks
// count from the race's first one, 60 a second. An input byte is a packed RunnerInputFrame.
class LockstepSession
{
public:
    static constexpr std::int32_t Capacity = 24000; // ticks; 400 seconds
    // The race is over then, whoever still runs: for the game and for the server's referee. What the relay has closed
    // until then has a second to arrive everywhere, before it closes itself.
    static constexpr std::int32_t LastTick = Capacity - 60;
    static constexpr std::int32_t DefaultDelay = 3;
    static constexpr std::int32_t MinDelay = 2;
    static constexpr std::int32_t MaxDelay = 10;
    static constexpr std::int32_t MaxSendFrames = 60;
    static constexpr std::uint8_t JumpHeldBit = RunnerInputFrame{.JumpHeld = true}.Pack();
    static constexpr std::uint8_t DuckHeldBit = RunnerInputFrame{.DuckHeld = true}.Pack();
    static constexpr std::uint8_t HeldMask = JumpHeldBit | DuckHeldBit;

    LockstepSession(std::int32_t playerCount, std::int32_t localSlot, std::int32_t delay);

    // Bodies of relay messages, between kind and seal. False when a message doesn't fit this race; it then changes
    // nothing.
    bool ApplyServerStep(ByteReader& reader);
    bool ApplyRejoined(ByteReader& reader);
    bool ApplyHistory(ByteReader& reader);
    // One seat's bytes out of a table of `stride` bytes a tick. Only the next unknown tick can be added, so repeated
    // and reordered messages do no harm.
    void ReceiveInputsStrided(std::int32_t slot, std::int32_t startTick, std::span<const std::uint8_t> frames,
                              std::int32_t offset, std::int32_t stride, std::int32_t count);
    void ApplyBotSpan(std::int32_t slot, std::int32_t from, std::int32_t to);
    void UpdateServerKnown();

    // The own seat: schedules this tick's byte `Delay` ticks ahead.
    void PushLocal(std::uint8_t packed);
    // The last scheduled bytes, some of them sent before already: a lost datagram costs nothing. How many there are.
    std::int32_t BuildSend(std::span<std::uint8_t> buffer, std::int32_t& startTick) const;

    [[nodiscard]] bool TryGetInput(std::int32_t slot, std::int32_t tick,
                                   std::uint8_t& packed) const; // confirmed, no bot
    [[nodiscard]] std::uint8_t Predict(std::int32_t slot, std::int32_t tick) const;
    [[nodiscard]] std::uint8_t LastKnownFrame(std::int32_t slot) const;
    [[nodiscard]] std::int32_t KnownUpTo(std::int32_t slot) const;

    [[nodiscard]] bool IsDropped(std::int32_t slot) const { return _bots.IsOpen(slot); }
    [[nodiscard]] bool IsDroppedAt(std::int32_t slot, std::int32_t tick) const { return _bots.BotAt(slot, tick); }
    [[nodiscard]] std::int32_t DropTick(std::int32_t slot) const { return _bots.LastFrom(slot); }
    [[nodiscard]] std::int32_t ReturnTick(std::int32_t slot) const { return _bots.LastTo(slot); }
    [[nodiscard]] const BotSpans& Bots() const { return _bots; }

    void SetDelay(std::int32_t delay);
    void Advance() { ++_tick; }
    void Rewind(std::int32_t tick);
    // The earliest tick behind the current one whose driver changed since the last call, or -1.
    std::int32_t TakeDropRewind();
    // Whether the relay flagged the own input as late since the last call.
    bool TakeLateOwn();
    // Fills a tick between two scheduled ones: held buttons go on, nothing is pressed.
    [[nodiscard]] static std::uint8_t FillFrame(std::uint8_t packed, std::uint8_t previous)
    {
        return static_cast<std::uint8_t>((previous & DuckHeldBit) | (packed & JumpHeldBit));
    }

    [[nodiscard]] std::int32_t PlayerCount() const { return _playerCount; }
    [[nodiscard]] std::int32_t LocalSlot() const { return _localSlot; }
    [[nodiscard]] std::int32_t Delay() const { return _delay; }
    [[nodiscard]] std::int32_t Tick() const { return _tick; }                     // next to be simulated
    [[nodiscard]] std::int32_t ServerKnown() const { return _serverKnown; }       // every seat is known below it
    [[nodiscard]] std::int32_t ServerFrontier() const { return _serverFrontier; } // the relay has closed all below it
    [[nodiscard]] std::int32_t LateOwn() const { return _lateOwn; }
    [[nodiscard]] std::int32_t ServerSteps() const { return _serverSteps; }
    [[nodiscard]] bool ServerDesync() const { return _serverDesync; }

    bool Predicting = false; // seats whose input is missing may be guessed

private:
    [[nodiscard]] bool IsSeat(std::int32_t slot) const { return slot >= 0 && slot < _playerCount; }

    std::int32_t _playerCount;
    std::int32_t _localSlot;
    std::int32_t _delay;
    std::int32_t _tick = 0;
    std::int32_t _baseKnown; // first tick with real inputs
    std::int32_t _serverKnown;
    std::int32_t _serverFrontier = 0;
    std::int32_t _serverSteps = 0;
    std::int32_t _lateOwn = 0;
    std::int32_t _lateSeen = 0;
    std::int32_t _dropRewind = -1;
    std::int32_t _localWritten; // one past the last scheduled tick
    bool _serverDesync = false;
    std::vector<std::vector<std::uint8_t>> _inputs; // by seat and tick
    std::vector<std::int32_t> _known;               // by seat: one past the last confirmed tick
    std::vector<std::uint8_t> _localPending;
    BotSpans _bots;
};

// Where the own inputs go.
class ILockstepLink
{
public:
    virtual ~ILockstepLink() = default;
    virtual void SendInputs(const LockstepSession& session, std::int32_t startTick,
                            std::span<const std::uint8_t> frames) = 0;
};
}
