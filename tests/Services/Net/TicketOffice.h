#pragma once

#include <map>
#include <string>

#include "Base/Crypto.h"
#include "TestRelay.h"

namespace Tornik::Tests
{
// What the backend does for a seat at a relay: signs its ticket and derives the keys that go with it.
class TicketOffice
{
public:
    [[nodiscard]] std::string Keys() const { return "k1:" + _key; } // for the relay

    Core::Net::SeatTicket Issue(const TestRelay& relay, const std::string& race, const std::string& user,
                                std::int32_t slot, const Core::Net::RaceSetup& setup)
    {
        using Core::Net::RaceTicket;
        // A newer ticket wins, so a seat never gets two of the same second.
        std::int64_t& last = _lastIssued[race + "/" + std::to_string(slot)];
        last = std::max(relay.UnixNow(), last + 1);

        RaceTicket ticket;
        ticket.Rid = race;
        ticket.Uid = user;
        ticket.Srv = relay.Tag();
        ticket.Rs = relay.Rules();
        ticket.Jti = Crypto::RandomId();
        ticket.Slot = slot;
        ticket.Iat = last;
        ticket.Exp = last + RaceTicket::TtlSeconds;
        ticket.Setup = setup;
        const auto key = Crypto::Bytes(_key);
        return {.Ticket = ticket.Encode("k1", key),
                .Host = "127.0.0.1",
                .Rid = race,
                .SlotKey = RaceTicket::SlotKey(key, race, slot, ticket.Jti),
                .RoomKey = RaceTicket::RoomKey(key, race),
                .Port = relay.Port(),
                .Slot = slot,
                .Exp = ticket.Exp};
    }

private:
    std::string _key = Crypto::RandomId() + Crypto::RandomId();
    std::map<std::string, std::int64_t> _lastIssued; // by race and slot
};
}
