#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "Base/Endpoint.h"
#include "Engine/Net/UdpSocket.h"

namespace Tornik::Services::Net
{
// Milliseconds since the first use, for pings and arrivals.
namespace NetClock
{
[[nodiscard]] std::int32_t Ms();
}

struct UdpArrival
{
    std::vector<std::uint8_t> Packet;
    std::int32_t At = 0; // NetClock
    Endpoint From;
};

// What the reading threads hand to the main one.
class UdpInbox
{
public:
    void Put(UdpArrival arrival);
    [[nodiscard]] std::vector<UdpArrival> TakeAll();

private:
    std::mutex _mutex;
    std::vector<UdpArrival> _arrivals;
};

// The sockets of one owner, one for each address family, made when first needed. A family whose socket can't be had is
// not tried again.
class UdpSockets
{
public:
    // The threads are called threadPrefix + "4" and "6". `title` begins what is logged.
    UdpSockets(std::string threadPrefix, std::string title);
    ~UdpSockets();

    bool Send(std::span<const std::uint8_t> packet, const Endpoint& to); // whether the socket took it
    [[nodiscard]] std::vector<UdpArrival> TakeArrivals() { return _inbox->TakeAll(); }
    void Close();                                                     // the next Send begins anew
    [[nodiscard]] const std::string& Error() const { return _error; } // why a socket can't be had

private:
    struct Receiver
    {
        std::unique_ptr<UdpSocket> Socket;
        bool Failed = false;
        bool Warned = false;
    };
    Receiver& Open(UdpSocket::Family family);

    std::string _threadPrefix;
    std::string _title;
    std::string _error;
    std::shared_ptr<UdpInbox> _inbox = std::make_shared<UdpInbox>();
    Receiver _v4;
    Receiver _v6;
};

// A host name on its way to addresses. Never waits; a late answer is dropped.
class RaceAddress
{
public:
    static constexpr double ResolveSeconds = 3;

    RaceAddress(std::string host, double now);

    void Poll(double now);
    [[nodiscard]] bool Done() const { return !_state->Addresses.empty() || !_state->Error.empty(); }
    [[nodiscard]] bool Failed() const { return _state->Addresses.empty() && !_state->Error.empty(); }
    [[nodiscard]] const std::string& Error() const { return _state->Error; }
    [[nodiscard]] const std::vector<IpAddress>& Addresses() const { return _state->Addresses; }

    // The families take turns, the resolver's first choice leads.
    [[nodiscard]] static std::vector<IpAddress> Usable(const std::vector<IpAddress>& addresses);

private:
    struct State
    {
        std::vector<IpAddress> Addresses;
        std::string Error;
    };

    std::string _host;
    double _deadline;
    std::shared_ptr<State> _state = std::make_shared<State>();
};
}
