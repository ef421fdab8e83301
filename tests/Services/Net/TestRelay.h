#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "Base/Dates.h"
#include "Core/Net/RaceTicketGate.h"
#include "Core/Net/RoomMessages.h"
#include "Core/Race/DeterministicRandom.h"
#include "Engine/Net/UdpSocket.h"

namespace Tornik::Tests
{
// What a bad connection does to datagrams, the same for the same seed.
struct Faults
{
    std::uint32_t Seed = 1;
    float Lost = 0; // of all datagrams
    float Doubled = 0;
    float Delayed = 0;
    double MostDelay = 0; // seconds
};

// A race relay on a port of this machine, with the faults of a network between it and everybody. It lives in the time
// that Poll names, so a race takes as long as the machine needs.
class TestRelay : public Core::Net::IRoomSink
{
public:
    static constexpr std::int32_t Delay = 3;

    explicit TestRelay(const Faults& faults) : _faults(faults), _dice(faults.Seed) {}

    // What the rooms' backend would hand to a player.
    [[nodiscard]] Core::Net::SeatTicket TicketFor(const std::string& race, std::int32_t slot, std::int32_t humans) const
    {
        using Core::Net::RaceTicket;
        RaceTicket ticket;
        ticket.Rid = race;
        ticket.Uid = "player-" + std::to_string(slot);
        ticket.Srv = ServerId;
        ticket.Rs = Rules();
        ticket.Jti = "t" + std::to_string(slot);
        ticket.Slot = slot;
        ticket.Iat = Dates::NowMs() / 1000;
        ticket.Exp = ticket.Iat + RaceTicket::TtlSeconds;
        ticket.Setup.Humans = humans;
        ticket.Setup.Seats = humans;
        ticket.Setup.Delay = Delay;
        ticket.Setup.ElementCount = humans;
        const auto key = Crypto::Bytes(_signingKey);
        return {.Ticket = ticket.Encode("k1", key),
                .Host = "127.0.0.1",
                .Rid = race,
                .SlotKey = RaceTicket::SlotKey(key, race, slot, ticket.Jti),
                .RoomKey = RaceTicket::RoomKey(key, race),
                .Port = _socket.Port(),
                .Slot = slot,
                .Exp = ticket.Exp};
    }

    void Poll(double now)
    {
        _now = now;
        {
            const std::scoped_lock lock(_mutex);
            for (Datagram& datagram : _inbox)
                Carry(std::move(datagram), _arriving);
            _inbox.clear();
        }
        for (const Datagram& datagram : TakeDue(_arriving))
            Dispatch(datagram);
        for (const auto& [id, room] : _rooms)
            room->Tick(now);
        for (const Datagram& datagram : TakeDue(_leaving))
            _socket.Send(datagram.Packet, datagram.Peer);
    }

    void Send(const Endpoint& to, Core::Net::RaceProtocol::Packet packet) override
    {
        Carry({to, {packet.begin(), packet.end()}}, _leaving);
    }

    [[nodiscard]] const Core::Net::RaceRoomHost& Room(std::uint32_t id) const { return *_rooms.at(id); }

private:
    struct Datagram
    {
        Endpoint Peer;
        std::vector<std::uint8_t> Packet;
    };

    static constexpr const char* ServerId = "relay.1";
    [[nodiscard]] static std::string Rules() { return Core::Net::RaceProtocol::Rules(1); }

    void Carry(Datagram datagram, std::multimap<double, Datagram>& into)
    {
        if (_dice.NextFloat() < _faults.Lost)
            return;
        const int copies = _dice.NextFloat() < _faults.Doubled ? 2 : 1;
        for (int i = 0; i < copies; ++i)
        {
            const bool delayed = _dice.NextFloat() < _faults.Delayed;
            into.emplace(_now + (delayed ? static_cast<double>(_dice.NextFloat()) * _faults.MostDelay : 0), datagram);
        }
    }

    std::vector<Datagram> TakeDue(std::multimap<double, Datagram>& from) const
    {
        std::vector<Datagram> due;
        const auto end = from.upper_bound(_now);
        for (auto it = from.begin(); it != end; ++it)
            due.push_back(std::move(it->second));
        from.erase(from.begin(), end);
        return due;
    }

    void Dispatch(const Datagram& datagram)
    {
        using namespace Core::Net;
        const auto& packet = datagram.Packet;
        if (packet.empty())
            return;
        if (packet[0] == static_cast<std::uint8_t>(RaceMsg::Ticket))
        {
            _gate.Handle(packet, datagram.Peer, _now, Dates::NowMs() / 1000);
            return;
        }
        if (packet.size() < 5)
            return;
        const std::uint32_t room =
            packet[1] | packet[2] << 8 | packet[3] << 16 | static_cast<std::uint32_t>(packet[4]) << 24;
        if (const auto found = _rooms.find(room); found != _rooms.end())
            found->second->Handle(packet, datagram.Peer, _now);
    }

    Faults _faults;
    Core::DeterministicRandom _dice;
    double _now = 0;
    std::string _signingKey = std::string(64, 'a');
    std::int32_t _invalidKeys = 0;
    Core::Net::AddressCookie _cookies;
    std::map<std::uint32_t, std::shared_ptr<Core::Net::RaceRoomHost>> _rooms;
    Core::Net::RaceTicketGate _gate{
        Core::Net::RaceTicket::ParseKeys("k1:" + _signingKey, _invalidKeys),
        ServerId,
        Rules(),
        *this,
        [this](const std::string&, const Core::Net::RaceSetup& setup, const Core::Net::RaceProtocol::Key& key,
               const Endpoint&, double now)
        {
            const auto id = static_cast<std::uint32_t>(_rooms.size() + 1);
            auto room = std::make_unique<Core::Net::RaceRoom>(id, key, setup.Humans, setup.Delay, now);
            return _rooms[id] = std::make_shared<Core::Net::RaceRoomHost>(std::move(room), *this, _cookies);
        },
        _cookies};

    std::multimap<double, Datagram> _arriving; // by the time at which they are there
    std::multimap<double, Datagram> _leaving;
    std::mutex _mutex;
    std::vector<Datagram> _inbox;
    UdpSocket _socket{UdpSocket::Family::V4,
                      "TestRelay",
                      {.Received = [this](std::span<const std::uint8_t> packet, const Endpoint& from)
                       {
                           const std::scoped_lock lock(_mutex);
                           _inbox.push_back({from, {packet.begin(), packet.end()}});
                       }}};
};
}
