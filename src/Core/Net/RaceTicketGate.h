#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "Core/Net/AddressCookie.h"
#include "Core/Net/RaceRoomHost.h"
#include "Core/Net/RaceTicket.h"

namespace Tornik::Core::Net
{
// The relay's door: a seat enters with a ticket that verifies, from an address that answers. The first seat of a race
// opens its room, the others must bring the same race. Forged and broken tickets learn nothing.
class RaceTicketGate
{
public:
    static constexpr double ClosedMemorySeconds = 600;

    // Makes the room of a new race, or declines with none. The relay keeps the host for as long as the race is open
    // here.
    using Opener = std::function<std::shared_ptr<RaceRoomHost>(const std::string& raceId, const RaceSetup& setup,
                                                               const RaceProtocol::Key& roomKey, const Endpoint& from,
                                                               double now)>;

    RaceTicketGate(RaceTicket::SigningKeys keys, std::string serverId, std::string rules, IRoomSink& sink, Opener open,
                   const AddressCookie& cookies);

    // A Ticket datagram. `now` is the relay's clock, `unixNow` the time that tickets name; whether the seat was
    // admitted.
    bool Handle(RaceProtocol::Packet packet, const Endpoint& from, double now, std::int64_t unixNow);
    void Close(const std::string& raceId, double now); // remembered, so that late tickets are told
    void Sweep(double now);

    [[nodiscard]] std::int32_t Races() const { return static_cast<std::int32_t>(_races.size()); }
    [[nodiscard]] std::int32_t ClosedRemembered() const { return static_cast<std::int32_t>(_closed.size()); }
    [[nodiscard]] std::int64_t RefusedCount() const { return _refused; }
    [[nodiscard]] std::int64_t Challenges() const { return _challenges; }
    [[nodiscard]] std::int64_t Throttled() const { return _throttled; }

    std::function<void(std::string_view reason, const Endpoint& from)> Refused;
    std::function<bool()> Budget; // whether one more ticket may be verified now

private:
    struct Race
    {
        std::shared_ptr<RaceRoomHost> Host;
        RaceSetup Setup;
    };

    bool Refuse(std::string_view reason, const Endpoint& from);
    [[nodiscard]] std::string_view KidProblem(std::string_view ticketText) const;
    bool Enter(const RaceTicket& ticket, const RaceProtocol::Key& roomKey, const RaceProtocol::Key& slotKey,
               const Endpoint& from, double now);

    RaceTicket::SigningKeys _keys;
    std::string _serverId;
    std::string _rules;
    IRoomSink& _sink;
    Opener _open;
    const AddressCookie& _cookies;
    std::map<std::string, Race> _races;
    std::map<std::string, double> _closed; // until when it is remembered
    std::int64_t _refused = 0;
    std::int64_t _challenges = 0;
    std::int64_t _throttled = 0;
};
}
