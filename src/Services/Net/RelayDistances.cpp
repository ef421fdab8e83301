/*
 * Runs one measurement in steps spread over many Tick calls. A wish becomes a question on the room
 * channel, the answered list becomes a UdpProbe, and the finished probe becomes a log line, a map
 * of medians and a report for the room. Which of _relays and _probe is set tells the step.
 */
#include "Services/Net/RelayDistances.h"

#include <utility>

#include "Base/Format.h"
#include "Core/Net/RoomWire.h"
#include "Services/Net/NetLog.h"

namespace Tornik::Services::Net
{
using namespace Core::Net;

namespace
{
std::string KeyOf(const std::string& host, std::int32_t port)
{
    return Format("{0}:{1}", host, port);
}
}

void RelayDistances::Forget()
{
    // The pending callback holds its own share of the old slot, so a late answer lands where
    // nobody reads it.
    _isWanted = false;
    _relays.reset();
    _probe.reset();
    _medians.clear();
}

std::optional<std::string> RelayDistances::Tick(IRoomChannel* channel, double now)
{
    if (_probe)
    {
        _probe->Poll(now);
        return _probe->Done() ? Report() : std::nullopt;
    }
    if (_relays && *_relays)
    {
        // The copy is made before the last shared pointer here lets go of the list.
        const Relays relays = **std::exchange(_relays, nullptr);
        if (relays.empty())
            NetLog::Write("bolge olcumu: yaris sunucusu listesi bos");
        else
            _probe = std::make_unique<UdpProbe>(relays, now);
        return {};
    }
    // A wish made during a measurement stays set and starts another one afterwards.
    if (!_isWanted || _relays || !channel || !channel->Ready())
        return {};
    _isWanted = false;
    _relays = std::make_shared<std::optional<Relays>>();
    channel->Servers([relays = _relays](const std::string& json) { *relays = RoomWire::ParseServers(json); });
    return {};
}

std::optional<std::string> RelayDistances::Report()
{
    const auto probe = std::exchange(_probe, nullptr);
    std::string line = "bolge olcumu:";
    std::vector<RoomWire::RelayRtt> measured;
    for (const UdpProbe::Target& target : probe->Targets())
    {
        const RttTracker& rtt = target.Rtt;
        _medians[KeyOf(target.Host, target.Port)] = rtt.P50();
        line += " " + target.Id + "=";
        if (rtt.Samples() > 0)
        {
            line += Format("p50 {0} p90 {1} n{2}", rtt.P50(), rtt.P90(), rtt.Samples());
            // The room is told p90, while MsTo answers with p50.
            measured.push_back({target.Id, rtt.P90(), rtt.Samples()});
        }
        else
            line += "yok";
        line += target.Busy() ? "(dolu)" : "";
    }
    NetLog::Write(line);
    if (measured.empty())
        return {};
    return RoomWire::Rtt(measured);
}

std::int32_t RelayDistances::MsTo(const std::string& host, std::int32_t port) const
{
    const auto found = _medians.find(KeyOf(host, port));
    return found == _medians.end() ? -1 : found->second;
}
}
