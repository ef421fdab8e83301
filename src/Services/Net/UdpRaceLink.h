#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "Core/Net/LinkQuality.h"
#include "Core/Net/LockstepSession.h"
#include "Core/Net/RaceReconnect.h"
#include "Core/Net/RejoinRecord.h"
#include "Core/Net/RoomMessages.h"
#include "Core/Net/TicketExchange.h"
#include "Services/Net/Transport.h"

namespace Tornik::Services::Net
{
// The way to the race relay for one seat of one race: finds the relay's address, takes the seat, sends the own inputs,
// feeds what comes back into the session, and leads back after an interruption. Its owner polls it every frame; nothing
// here waits. Times are seconds of the owner's clock.
class UdpRaceLink final : public Core::Net::ILockstepLink
{
public:
    using RejectReason = Core::Net::RaceProtocol::RejectReason;
    using LinkPhase = Core::Net::LinkPhase;

    UdpRaceLink(const Core::Net::SeatTicket& ticket, std::shared_ptr<Core::Net::LockstepSession> session, double now);
    // Back into a race that the app had left.
    UdpRaceLink(const Core::Net::RejoinRecord& record, std::shared_ptr<Core::Net::LockstepSession> session, double now);

    void Begin(double now);
    void Poll(double now);
    void SendInputs(const Core::Net::LockstepSession& session, std::int32_t startTick,
                    std::span<const std::uint8_t> frames) override;
    void SetChecksum(std::int32_t tick, std::uint64_t checksum); // rides on the next inputs
    void Renew(const Core::Net::SeatTicket& ticket);             // a fresh ticket for the same seat
    void End(RejectReason reason);                               // the race is over for this seat
    void StopRenewal() { _renewal.Stop(); }
    void Leave();
    void DebugBlackout(double seconds); // development builds: as if the network were gone

    bool TakeTokenFresh() { return std::exchange(_tokenFresh, false); }       // the way back is to be saved
    bool TakeTicketRequest() { return std::exchange(_ticketRequest, false); } // the room must give a new ticket

    [[nodiscard]] LinkPhase Phase() const;
    [[nodiscard]] RejectReason GoneReason() const;
    [[nodiscard]] std::int32_t Interruptions() const { return _policy.Interruptions(); }
    [[nodiscard]] double InterruptedAt() const { return _policy.InterruptedAt(); }
    [[nodiscard]] bool HasToken() const { return _tokenMac.has_value(); }
    [[nodiscard]] const Core::Net::RaceProtocol::Key& Token() const { return _token; }
    [[nodiscard]] std::uint32_t RoomId() const { return _room; }
    [[nodiscard]] const std::string& Host() const { return _host; }
    [[nodiscard]] std::int32_t Port() const { return _port; }
    [[nodiscard]] const std::string& Rid() const { return _rid; }
    [[nodiscard]] const Core::Net::RttTracker& Rtt() const { return _rtt; }
    [[nodiscard]] bool RejoinMode() const { return _rejoinMode; }
    [[nodiscard]] bool Begun() const { return _begun; }
    [[nodiscard]] bool Joined() const { return _joined; }
    [[nodiscard]] bool Failed() const { return _failed; }
    [[nodiscard]] const std::string& Error() const { return _error; }
    [[nodiscard]] std::string Summary() const;
    [[nodiscard]] std::string RejoinSummary() const; // empty after a race without interruptions

    bool CaughtUp = false; // the race scene steps and is not behind

private:
    UdpRaceLink(std::string host, std::int32_t port, const Core::Net::RaceProtocol::Key& roomKey, std::int32_t slot,
                std::string rid, std::shared_ptr<Core::Net::LockstepSession> session, double now, bool rejoin);

    void UseTicket(const Core::Net::SeatTicket& ticket);
    void UseToken(const Core::Net::RaceProtocol::Key& token);
    bool PickAddress(double now);
    bool FromServer(const Endpoint& sender);
    void Receive(const UdpArrival& arrival, double now);
    void OnChallenge(Core::Net::RaceProtocol::Packet packet, double now);
    void OnJoined(std::uint32_t room, std::int32_t slot, double now);
    void OnReject(RejectReason reason, double now);
    [[nodiscard]] bool IsLost(RejectReason reason);
    void SendTicket(double now);
    void SendPing(double now);
    void SendRejoin();
    void TickRejoin(double now);
    void Recreate(double now);
    void ForgetCookies();
    void Fail(const std::string& why);
    void Send(std::int32_t length); // seals with the room key
    void SendRaw(std::int32_t length);

    bool _rejoinMode; // back into a race that the app had left
    Core::Net::RaceReconnect _policy;
    Core::Net::TicketRenewal _renewal;
    std::optional<Core::Net::TicketHandshake> _handshake;
    bool _ticketPath = false; // the seat is being taken with a ticket
    Core::Net::RaceProtocol::Key _token{};
    std::optional<Crypto::HmacKey> _tokenMac; // none until a token is known
    std::optional<Core::Net::RaceProtocol::Cookie> _rejoinCookie;
    std::int64_t _attempt = 0;
    bool _tokenFresh = false;
    bool _ticketRequest = false;
    bool _staleLogged = false;
    bool _versionLogged = false;
    bool _lostAsked = false;
    std::int32_t _questions = 0;                 // for the seat
    std::int32_t _refusedQuestion = 0;           // the first that was refused; 0 without one
    RejectReason _ended = RejectReason::Unknown; // unknown while it runs

    std::shared_ptr<Core::Net::LockstepSession> _session;
    std::int32_t _slot;
    std::string _host;
    std::int32_t _port;
    std::string _rid;
    Crypto::HmacKey _roomMac;
    std::array<std::uint8_t, Core::Net::RaceProtocol::MaxTicketPacket> _out{};

    UdpSockets _sockets;
    RaceAddress _address;
    std::optional<Endpoint> _server;
    std::size_t _index = 0; // of the resolved address in use
    bool _pinned = false;   // the relay has answered from it
    std::uint32_t _room = 0;
    double _switchAt = 0;
    double _resolveRetryAt = 0;
    double _nextJoin = 0;
    double _nextPing = 0;
    double _joinDeadline = 0;
    double _lastPoll = 0;
    double _blackoutUntil = -1;
    double _blackoutFor = 0;
    std::int32_t _pingSequence = 0;
    Core::Net::RttTracker _rtt;
    bool _begun = false;
    bool _joined = false;
    bool _failed = false;
    std::string _error;
    std::int32_t _stepPackets = 0;
    std::int32_t _sent = 0;
    std::int32_t _rejected = 0;
    std::int32_t _checksumTick = -1;
    std::uint64_t _checksum = 0;
};
}
