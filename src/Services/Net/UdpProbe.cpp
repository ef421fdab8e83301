/*
 * Sends rounds of probes to several relays at once and collects round-trip times for each, a step
 * with every Poll. A target first resolves its address, then gets a probe every RoundSeconds;
 * replies find their target through the index packed into the sequence number. Once done, Poll
 * does nothing more.
 */
#include "Services/Net/UdpProbe.h"

#include <algorithm>
#include <array>

#include "Core/Net/RaceProtocol.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Net
{
using namespace Core::Net;

UdpProbe::UdpProbe(const std::vector<RaceServerInfo>& relays, double now)
    : _sockets("TornikProbe", "bolge olcumu soketi"), _deadline(now + RaceAddress::ResolveSeconds + TimeoutSeconds)
{
    // The sequence number has four bits for the index, so relays past the sixteenth are left out.
    for (std::size_t i = 0; i < std::min(relays.size(), MaxTargets); ++i)
        _targets.push_back({.Id = relays[i].Id,
                            .Host = relays[i].Host,
                            .Port = relays[i].Port,
                            .Address = RaceAddress(relays[i].Host, now),
                            .End = {},
                            .Rtt = {}});
}

void UdpProbe::Poll(double now)
{
    if (_done)
        return;
    // Replies are read before sending, so that SendTo doesn't switch away from an address that has
    // just answered.
    for (const UdpArrival& arrival : _sockets.TakeArrivals())
        Receive(arrival);
    bool busy = false;
    for (std::size_t i = 0; i < _targets.size(); ++i)
    {
        Target& target = _targets[i];
        // After the last probe one more RoundSeconds is left for its reply. Sent at 0, 0.4 and so
        // on to 2.0, the six probes leave the target finished at 2.4.
        if (target.Round >= Rounds && now >= target.Next)
            continue;
        busy = true;
        if ((target.End || Begin(target, now)) && target.Round < Rounds && now >= target.Next)
            SendTo(target, i, now);
    }
    _done = !busy || now >= _deadline;
}

bool UdpProbe::Begin(Target& target, double now)
{
    target.Address.Poll(now);
    if (!target.Address.Done())
        return false;
    target.Next = now;
    if (target.Address.Failed())
    {
        GameLog::Warn("bolge olcumu: " + target.Address.Error());
        // Counts as finished from the next Poll on, so an unresolved relay doesn't hold up the
        // others.
        target.Round = Rounds;
        return false;
    }
    target.End = Endpoint{target.Address.Addresses().front(), static_cast<std::uint16_t>(target.Port)};
    return true;
}

void UdpProbe::SendTo(Target& target, std::size_t index, double now)
{
    const auto& addresses = target.Address.Addresses();
    // With three silent addresses, rounds 0 and 1 go to the first, round 2 to the second and the
    // rest to the third.
    if (target.Round >= SwitchAfterRounds && target.Rtt.Received() == 0 && target.AddressIndex + 1 < addresses.size())
        target.End->Address = addresses[++target.AddressIndex];
    std::array<std::uint8_t, RaceProtocol::ProbeBytes> packet;
    // The shift binds first: index 3 in round 2 gives 3 | 32 = 35, and 35 & 15 is 3 again in
    // Receive.
    RaceProtocol::WriteProbe(packet, static_cast<std::int32_t>(index) | target.Round << 4, NetClock::Ms());
    if (_sockets.Send(packet, *target.End))
        target.Rtt.OnPingSent();
    target.Next = now + RoundSeconds;
    ++target.Round;
}

void UdpProbe::Receive(const UdpArrival& arrival)
{
    if (arrival.Packet.size() < RaceProtocol::ProbeBytes ||
        arrival.Packet[0] != static_cast<std::uint8_t>(RaceMsg::ProbeReply))
        return;
    ByteReader reader(std::span<const std::uint8_t>(arrival.Packet).subspan(1));
    std::int32_t sequence = 0;
    std::int32_t sentMs = 0;
    std::int32_t rooms = 0;
    std::uint64_t boot = 0;
    if (!RaceProtocol::ReadProbe(reader, sequence, sentMs, rooms, boot))
        return;
    const auto index = static_cast<std::size_t>(sequence & 15);
    if (index >= _targets.size() || _targets[index].End != arrival.From)
        return;
    _targets[index].Rtt.AddSample(std::int64_t{arrival.At} - sentMs);
    _targets[index].Rooms = rooms;
}
}
