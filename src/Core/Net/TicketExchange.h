#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "Base/Crypto.h"
#include "Core/Net/RaceProtocol.h"

namespace Tornik::Core::Net
{
// Carries a seat ticket through the relay's question whether the sender really is where it says.
class TicketHandshake
{
public:
    TicketHandshake(std::string ticketText, const RaceProtocol::Key& slotKey);

    std::int32_t Write(RaceProtocol::Buffer buffer) const; // the sealed Ticket; 0 when it doesn't fit
    bool OnChallenge(RaceProtocol::Packet packet);
    void Forget() { _hasCookie = false; } // a cookie holds for one address and socket

    [[nodiscard]] bool HasCookie() const { return _hasCookie; }
    [[nodiscard]] const RaceProtocol::Key& RejoinToken() const { return _rejoinToken; }

private:
    std::string _ticketText;
    RaceProtocol::Key _rejoinToken;
    Crypto::HmacKey _slotMac;
    RaceProtocol::Cookie _cookie{};
    bool _hasCookie = false;
};

// Decides when the room must be asked for a fresh ticket, and when to give up. Times are seconds of the caller's clock.
class TicketRenewal
{
public:
    static constexpr double AskEverySeconds = 2.5;
    static constexpr double GiveUpSeconds = 20;
    static constexpr double SilenceSeconds = 5;
    static constexpr std::int32_t VersionRejects = 3;
    static constexpr double VersionSpanSeconds = 1;

    void OnStale(double now);
    void OnVersion(double now);
    void OnRejoinSent(double now);
    void OnAnswer(); // the relay took the seat back
    void OnTicket() { _stale = false; }
    void Stop() { _stopped = true; }
    bool Tick(double now); // whether to ask now

    [[nodiscard]] bool GaveUp() const { return _gaveUp; }
    [[nodiscard]] RaceProtocol::RejectReason GiveUpReason() const { return _reason; }
    [[nodiscard]] std::int32_t Asks() const { return _asks; }

private:
    void GiveUp(RaceProtocol::RejectReason reason);

    double _staleSince = -1;
    double _silentSince = -1;
    double _nextAsk = std::numeric_limits<double>::lowest();
    double _firstVersion = -1;
    bool _stale = false;
    bool _stopped = false;
    bool _gaveUp = false;
    std::int32_t _versions = 0;
    std::int32_t _asks = 0;
    RaceProtocol::RejectReason _reason = RaceProtocol::RejectReason::Unknown;
};
}
