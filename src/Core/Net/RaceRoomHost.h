#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Net/AddressCookie.h"
#include "Core/Net/RaceRoom.h"

namespace Tornik::Core::Net
{
// Checks what the clients say about the race by running it itself. A relay may have one.
class IRoomReferee
{
public:
    virtual ~IRoomReferee() = default;
    virtual void StepTo(std::int32_t tick) = 0;
    virtual bool Check(std::int32_t tick, std::uint64_t checksum) = 0;
    [[nodiscard]] virtual bool Finished() const = 0;
};

// A race room on the network: checks and dispatches its datagrams, knows where every seat is, and sends the closed
// ticks. What is malformed or forged gets no answer, it is only counted.
class RaceRoomHost
{
public:
    RaceRoomHost(std::unique_ptr<RaceRoom> room, IRoomSink& sink, const AddressCookie& cookies);

    bool Handle(RaceProtocol::Packet packet, const Endpoint& from, double now); // whether it was accepted
    // A seat whose ticket the gate has verified.
    bool Admit(std::int32_t slot, const Endpoint& from, double now, std::int64_t ticketIat,
               const RaceProtocol::Key& rejoinToken);
    std::int32_t Tick(double now); // how many ticks it closed

    [[nodiscard]] RaceRoom& Room() { return *_room; }
    [[nodiscard]] const RaceRoom& Room() const { return *_room; }
    [[nodiscard]] std::int32_t BadPackets() const { return _badPackets; }
    [[nodiscard]] std::int32_t Foreign() const { return _foreign; } // well sealed, from the wrong place
    [[nodiscard]] std::int32_t HistoryPackets() const { return _historyPackets; }
    [[nodiscard]] std::int32_t Handovers() const { return _handovers; }

    std::unique_ptr<IRoomReferee> Referee; // dropped when it fails; the race goes on
    std::function<void(const std::string&)> Log;

private:
    struct Seat
    {
        std::optional<Endpoint> End; // none until admitted
        std::int64_t TicketIat = 0;
        std::int32_t SpansLogged = 0;
        bool OpenLogged = false;
    };

    bool Bad();
    bool IsForeign();
    bool HandleRejoin(RaceProtocol::Packet packet, std::int32_t slot, const Endpoint& from, double now);
    bool HandlePing(ByteReader body, std::int32_t slot, const Endpoint& from, double now);
    bool HandleInput(ByteReader body, std::int32_t slot, double now);
    bool HandleResume(std::int32_t slot, double now);
    void CheckReport(ByteReader& body, std::int32_t slot);
    void Reply(std::int32_t slot, std::int32_t length);
    void SendHistory(std::int32_t slot, std::int32_t from);
    void LogDrop(std::int32_t slot);
    void Write(const std::string& line) const;
    [[nodiscard]] std::string RejoinLabel(std::int32_t slot) const;
    [[nodiscard]] std::string_view BotWord(std::int32_t slot) const;
    [[nodiscard]] Seat& SeatOf(std::int32_t slot) { return _seats[static_cast<std::size_t>(slot)]; }

    std::unique_ptr<RaceRoom> _room;
    IRoomSink& _sink;
    const AddressCookie& _cookies;
    Crypto::HmacKey _roomMac;
    std::array<Seat, RaceProtocol::MaxSlots> _seats;
    std::array<std::uint8_t, RaceProtocol::HistoryPacket> _out{};
    std::int32_t _badPackets = 0;
    std::int32_t _foreign = 0;
    std::int32_t _historyPackets = 0;
    std::int32_t _handovers = 0;
    std::int32_t _desyncLogs = 0;
};
}
