#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Net/LinkQuality.h"
#include "Core/Net/RoomMessages.h"
#include "Services/Net/Transport.h"

namespace Tornik::Services::Net
{
// Measures how far each race relay is: six datagrams to every one, all at the same time. Over after seven seconds at
// the latest.
class UdpProbe
{
public:
    static constexpr std::size_t MaxTargets = 16;
    static constexpr std::int32_t Rounds = 6;
    static constexpr std::int32_t SwitchAfterRounds = 2;
    static constexpr double RoundSeconds = 0.4;
    static constexpr double TimeoutSeconds = 4;
    static constexpr std::int32_t BusyRooms = 480;

    struct Target
    {
        std::string Id;
        std::string Host;
        std::int32_t Port = 0;
        RaceAddress Address;
        std::optional<Endpoint> End; // none until resolved
        std::size_t AddressIndex = 0;
        std::int32_t Round = 0; // probes sent
        std::int32_t Rooms = 0; // that the relay said it has open
        double Next = 0;
        Core::Net::RttTracker Rtt;

        [[nodiscard]] bool Busy() const { return Rooms >= BusyRooms; }
    };

    UdpProbe(const std::vector<Core::Net::RaceServerInfo>& relays, double now);

    void Poll(double now);
    [[nodiscard]] bool Done() const { return _done; }
    [[nodiscard]] const std::vector<Target>& Targets() const { return _targets; }

private:
    bool Begin(Target& target, double now);
    void Receive(const UdpArrival& arrival);
    void SendTo(Target& target, std::size_t index, double now);

    std::vector<Target> _targets;
    UdpSockets _sockets;
    double _deadline;
    bool _done = false;
};
}
