#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Net/RoomMessages.h"
#include "Services/Net/IRoomChannel.h"
#include "Services/Net/UdpProbe.h"

namespace Tornik::Services::Net
{
// How far the race relays are from this device. The room gets to know it, since it picks the one for all its players.
class RelayDistances
{
public:
    void Measure() { _isWanted = true; } // as soon as there is a moment for it
    void Forget();

    // Once a frame; without a channel nothing new begins. Answers with a report for the room when one is ready.
    [[nodiscard]] std::optional<std::string> Tick(IRoomChannel* channel, double now);

    [[nodiscard]] std::int32_t MsTo(const std::string& host, std::int32_t port) const; // there and back; -1 if unknown

private:
    using Relays = std::vector<Core::Net::RaceServerInfo>;

    [[nodiscard]] std::optional<std::string> Report();

    bool _isWanted = false;
    std::shared_ptr<std::optional<Relays>> _relays; // null unless they were asked for; none until the answer is there
    std::unique_ptr<UdpProbe> _probe;
    std::map<std::string, std::int32_t> _medians; // ms, by host:port
};
}
