#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <optional>
#include <span>
#include <vector>

#include "Base/Crypto.h"
#include "Core/Net/BotSpans.h"
#include "Core/Net/LockstepSession.h"
#include "Core/Net/RaceProtocol.h"

namespace Tornik::Core::Net
{
// The relay's state of one race: every seat's input for every tick. The relay runs no race; it closes ticks by wall
// clock, fills what didn't come in time and hands silent seats to bots, which every client then runs alike. Times are
// seconds of the relay's clock. Nothing is allocated after construction.
class RaceRoom
{
public:
    static constexpr std::int32_t HandoverMarginTicks = 30;
    static constexpr double HistoryMinInterval = 0.05;
    static constexpr double DropSeconds = 6;
    static constexpr double JoinTimeoutSeconds = 15;
    static constexpr double IdleCloseSeconds = 30;
    static constexpr std::int32_t MaxTicks = LockstepSession::Capacity;

    enum class RejoinResult : std::uint8_t
    {
        Ok = 0,
        BadMac = 1,
        Stale = 2,
        Left = 3,
        Closed = 4
    };

    // One token after the other; without one for every seat all are random. Tickets bring the real ones.
    RaceRoom(std::uint32_t id, const RaceProtocol::Key& key, std::int32_t players, std::int32_t delay, double now,
             std::span<const std::uint8_t> tokens = {});

    void Join(std::int32_t slot, double now);
    void Leave(std::int32_t slot);
    void Heard(std::int32_t slot, double now);
    // The bytes of the ticks upTo - frames.size() to upTo - 1.
    void ReceiveInput(std::int32_t slot, std::int32_t upTo, std::int32_t ack, std::span<const std::uint8_t> frames,
                      double now);
    std::int32_t Advance(double now); // how many ticks it closed

    std::int32_t WriteStepFor(RaceProtocol::Buffer buffer, std::int32_t slot); // 0 before the first tick
    std::int32_t WriteHistory(RaceProtocol::Buffer buffer, std::int32_t from, std::int32_t& next) const; // 0 at the end
    std::int32_t WriteRejoined(RaceProtocol::Buffer buffer) const;

    std::int32_t RequestHandover(std::int32_t slot, double now); // the tick from which a returning player drives, or -1
    bool AllowHistory(std::int32_t slot, double now);
    [[nodiscard]] RejoinResult CheckRejoin(std::int32_t slot, RaceProtocol::Packet packet) const;
    RejoinResult TryRejoin(std::int32_t slot, RaceProtocol::Packet packet, double now, std::int32_t& have);
    void SetToken(std::int32_t slot, const RaceProtocol::Key& token);
    void FlagDesync(std::int32_t slot);

    [[nodiscard]] std::uint32_t Id() const { return _id; }
    [[nodiscard]] const RaceProtocol::Key& Key() const { return _key; }
    [[nodiscard]] std::int32_t Players() const { return static_cast<std::int32_t>(_seats.size()); }
    [[nodiscard]] std::int32_t Delay() const { return _delay; }
    [[nodiscard]] std::int32_t Tick() const { return _tick; } // next to close
    [[nodiscard]] bool Started() const { return _startAt >= 0; }
    [[nodiscard]] bool Closed() const { return _closed; }
    [[nodiscard]] double StartAt() const { return _startAt; } // -1 before the start
    [[nodiscard]] const BotSpans& Bots() const { return _bots; }
    [[nodiscard]] std::int32_t DesyncMask() const { return _desyncMask; }
    [[nodiscard]] std::int32_t Rejoins() const { return _rejoins; }
    [[nodiscard]] std::int32_t RejoinRejects() const { return _rejoinRejects; }

    [[nodiscard]] bool IsSeat(std::int32_t slot) const { return slot >= 0 && slot < Players(); }
    [[nodiscard]] bool IsJoined(std::int32_t slot) const { return IsSeat(slot) && SeatOf(slot).Joined; }
    [[nodiscard]] bool AllJoined() const;
    [[nodiscard]] bool HasLeft(std::int32_t slot) const { return IsSeat(slot) && SeatOf(slot).Left; }
    [[nodiscard]] bool IsDropped(std::int32_t slot) const { return _bots.IsOpen(slot); }
    [[nodiscard]] std::int32_t DropTick(std::int32_t slot) const { return _bots.LastFrom(slot); }
    [[nodiscard]] std::int32_t LateCount(std::int32_t slot) const { return IsSeat(slot) ? SeatOf(slot).LateCount : 0; }
    [[nodiscard]] std::int32_t KnownUpTo(std::int32_t slot) const { return IsSeat(slot) ? SeatOf(slot).Known : 0; }
    [[nodiscard]] bool IsListening(std::int32_t slot, double now) const;
    [[nodiscard]] bool TryFrame(std::int32_t slot, std::int32_t tick,
                                std::uint8_t& input) const; // closed, and no bot's
    [[nodiscard]] const Crypto::HmacKey& TokenSigner(std::int32_t slot) const { return SeatOf(slot).Signer; }

private:
    struct Seat
    {
        explicit Seat(const RaceProtocol::Key& token) : Signer(token) {}

        std::vector<std::uint8_t> Inputs = std::vector<std::uint8_t>(MaxTicks);
        std::vector<std::uint8_t> Present = std::vector<std::uint8_t>(MaxTicks);
        Crypto::HmacKey Signer; // of the rejoin token
        std::int32_t Known = 0;
        bool Joined = false;
        bool Left = false;
        double LastHeard = 0;
        std::int32_t LateCount = 0;
        std::int32_t Ack = 0;
        std::int64_t LastAttempt = 0;
        double HistoryAt = std::numeric_limits<double>::lowest();
        std::int32_t StepsWritten = 0;
    };

    [[nodiscard]] const Seat& SeatOf(std::int32_t slot) const { return _seats[static_cast<std::size_t>(slot)]; }
    [[nodiscard]] Seat& SeatOf(std::int32_t slot) { return _seats[static_cast<std::size_t>(slot)]; }
    void Begin(double now);
    void BeginWhenAllJoined(double now);
    void CloseTick(double now);
    void Store(Seat& seat, std::int32_t tick, std::uint8_t input);
    [[nodiscard]] RejoinResult ReadRejoin(std::int32_t slot, RaceProtocol::Packet packet, std::int64_t& attempt,
                                          std::int32_t& have) const;

    std::uint32_t _id;
    RaceProtocol::Key _key;
    std::int32_t _delay;
    std::vector<Seat> _seats;
    BotSpans _bots;
    double _createdAt;
    double _lastHeard;
    double _startAt = -1;
    bool _closed = false;
    std::int32_t _tick = 0;
    std::int32_t _lateMask = 0;
    std::int32_t _desyncMask = 0;
    std::int32_t _rejoins = 0;
    std::int32_t _rejoinRejects = 0;
};
}
