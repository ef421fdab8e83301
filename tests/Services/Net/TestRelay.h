#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <sys/socket.h>
#include <vector>

#include "Core/Net/RaceTicketGate.h"
#include "Core/Net/RoomWire.h"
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
class TestRelay final : public Core::Net::IRoomSink
{
public:
    using MakeReferee = std::function<std::unique_ptr<Core::Net::IRoomReferee>(const Core::Net::RaceRoom& room,
                                                                               const Core::Net::RaceSetup& setup)>;
    struct Options
    {
        std::string Keys; // as RaceTicket::ParseKeys reads them
        std::string Id = "relay";
        std::uint32_t DataLock = Core::Net::RoomWire::DataLock;
        std::int64_t UnixAtStart = 1'800'000'000; // the time of tickets when Poll's is 0
        Faults Line = {};
        MakeReferee Referee = {};
    };

    explicit TestRelay(Options options);

    void Poll(double now);
    // On a busy machine the sockets' threads come late. Whoever runs a race in a time of its own waits for them, or it
    // runs away from its datagrams, and from a backend's messages (SOCK_STREAM). Of all sockets of this program.
    [[nodiscard]] static bool HasUnread(int ofKind = SOCK_DGRAM);
    void Send(const Endpoint& to, Core::Net::RaceProtocol::Packet packet) override;

    [[nodiscard]] std::uint16_t Port() const { return _socket.Port(); }
    [[nodiscard]] const std::string& Id() const { return _options.Id; }
    [[nodiscard]] const std::string& Tag() const { return _tag; } // that tickets for it name
    [[nodiscard]] std::string Rules() const { return Core::Net::RaceProtocol::Rules(_options.DataLock); }
    [[nodiscard]] std::int64_t UnixNow() const { return _options.UnixAtStart + static_cast<std::int64_t>(_now); }
    [[nodiscard]] const Core::Net::RaceRoomHost& Room(std::uint32_t id) const { return *_rooms.at(id).Host; }
    [[nodiscard]] const Core::Net::RaceRoomHost* RoomOf(const std::string& race) const; // none without the race

    std::function<void(const std::string&)> Log;
    Faults Line; // may change while it runs

private:
    struct Datagram
    {
        Endpoint Peer;
        std::vector<std::uint8_t> Packet;
    };
    struct OpenRoom
    {
        std::string Race;
        std::shared_ptr<Core::Net::RaceRoomHost> Host;
        double ClosedAt = -1;
    };

    std::shared_ptr<Core::Net::RaceRoomHost> Open(const std::string& race, const Core::Net::RaceSetup& setup,
                                                  const Core::Net::RaceProtocol::Key& key, double now);
    void Carry(Datagram datagram, std::multimap<double, Datagram>& into);
    std::vector<Datagram> TakeDue(std::multimap<double, Datagram>& from) const;
    void Dispatch(const Datagram& datagram);
    void AnswerProbe(const Datagram& datagram);
    void TickRooms();
    void Write(const std::string& line) const;

    Options _options;
    std::uint64_t _boot;
    std::string _tag;
    Core::DeterministicRandom _dice;
    double _now = 0;
    Core::Net::AddressCookie _cookies;
    std::map<std::uint32_t, OpenRoom> _rooms;
    std::uint32_t _lastRoom = 0;
    Core::Net::RaceTicketGate _gate;

    std::multimap<double, Datagram> _arriving; // by the time at which they are there
    std::multimap<double, Datagram> _leaving;
    std::mutex _mutex;
    std::vector<Datagram> _inbox;
    UdpSocket _socket;
};
}
