/*
 * Moves UDP packets from reading threads to the owner's thread and turns host names into addresses
 * without waiting. Each socket's listener stamps a packet with NetClock and puts it into a locked
 * inbox, which the owner empties through TakeArrivals. Send opens the socket for the target's
 * family on demand and turns a NetError into false. RaceAddress starts its lookup on construction
 * and needs Poll calls to notice a timeout.
 */
#include "Services/Net/Transport.h"

#include <chrono>

#include "Base/Format.h"
#include "Core/Net/RaceProtocol.h"
#include "Engine/Net/NameLookUp.h"
#include "Engine/Net/NetError.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Net
{
namespace RaceProtocol = Core::Net::RaceProtocol;

std::int32_t NetClock::Ms()
{
    using namespace std::chrono;
    static const auto start = steady_clock::now();
    return static_cast<std::int32_t>(duration_cast<milliseconds>(steady_clock::now() - start).count());
}

void UdpInbox::Put(UdpArrival arrival)
{
    const std::lock_guard lock(_mutex);
    _arrivals.push_back(std::move(arrival));
}

std::vector<UdpArrival> UdpInbox::TakeAll()
{
    const std::lock_guard lock(_mutex);
    // Swaps the whole list out under the lock, so the packets are handled without holding up a
    // reading thread.
    return std::exchange(_arrivals, {});
}

UdpSockets::UdpSockets(std::string threadPrefix, std::string title)
    : _threadPrefix(std::move(threadPrefix)), _title(std::move(title))
{
}
UdpSockets::~UdpSockets() = default;

void UdpSockets::Close()
{
    // A fresh Receiver also clears Failed and Warned, so a family that was given up gets another
    // try. Packets already in the inbox stay there.
    _v4 = {};
    _v6 = {};
}

UdpSockets::Receiver& UdpSockets::Open(UdpSocket::Family family)
{
    const bool v6 = family == UdpSocket::Family::V6;
    Receiver& receiver = v6 ? _v6 : _v4;
    if (receiver.Socket || receiver.Failed)
        return receiver;
    const std::string name = _threadPrefix + (v6 ? "6" : "4");
    // Holds the inbox itself and not this object, because it runs on the reading thread. The lower
    // size limit lets receivers look at the first byte unchecked.
    const auto received = [inbox = _inbox](std::span<const std::uint8_t> packet, const Endpoint& from)
    {
        if (packet.size() >= 2 && packet.size() <= RaceProtocol::HistoryPacket) // no relay sends a longer one
            inbox->Put({{packet.begin(), packet.end()}, NetClock::Ms(), from});
    };
    const auto failed = [name, warned = std::make_shared<bool>(false)](const std::string& reason)
    {
        if (!std::exchange(*warned, true))
            GameLog::Warn(name + " okuma: " + reason);
    };
    try
    {
        receiver.Socket = std::make_unique<UdpSocket>(family, name, UdpSocket::Listener{received, failed});
    }
    catch (const NetError& error)
    {
        receiver.Failed = true;
        _error = Format("({0}): {1}", v6 ? "IPv6" : "IPv4", error.what());
        GameLog::Warn(_title + " " + _error);
    }
    return receiver;
}

bool UdpSockets::Send(std::span<const std::uint8_t> packet, const Endpoint& to)
{
    Receiver& receiver = Open(to.Address.IsV6 ? UdpSocket::Family::V6 : UdpSocket::Family::V4);
    if (!receiver.Socket)
        return false;
    try
    {
        receiver.Socket->Send(packet, to);
        return true;
    }
    catch (const NetError& error)
    {
        if (!std::exchange(receiver.Warned, true))
            GameLog::Warn(_threadPrefix + (to.Address.IsV6 ? "6" : "4") + " gonderme: " + error.what());
        return false;
    }
}

RaceAddress::RaceAddress(std::string host, double now) : _host(std::move(host)), _deadline(now + ResolveSeconds)
{
    if (_host.empty())
    {
        _state->Error = "adres yok";
        return;
    }
    // Name and state are parameters because those live in the coroutine's frame. Captures would be
    // gone with the lambda when the constructor returns. The shared state also outlives a
    // RaceAddress that is replaced during its lookup.
    const auto resolve = [](std::string name, std::shared_ptr<State> state) -> Task<>
    {
        std::string error = "adres bulunamadi: " + name;
        try
        {
            const auto addresses = Usable(co_await LookUpName(name));
            if (state->Error.empty()) // else it took too long
                state->Addresses = addresses;
        }
        catch (const NetError& reason)
        {
            error = Format("adres cozulemedi: {0} ({1})", name, reason.what());
        }
        // A lookup that ends without addresses must leave an error, or Done would stay false until
        // the deadline.
        if (state->Addresses.empty() && state->Error.empty())
            state->Error = error;
    };
    resolve(_host, _state).Forget();
}

void RaceAddress::Poll(double now)
{
    if (!Done() && now >= _deadline)
        _state->Error = Format("adres {0} s'de cozulemedi: {1}", ResolveSeconds, _host);
}

std::vector<IpAddress> RaceAddress::Usable(const std::vector<IpAddress>& addresses)
{
    std::vector<IpAddress> leading;
    std::vector<IpAddress> other;
    // With the answers 6a, 6b, 4a the leading list is 6a, 6b and the other is 4a, which gives 6a,
    // 4a, 6b. An empty list never gets to front().
    for (const IpAddress& address : addresses)
        (address.IsV6 == addresses.front().IsV6 ? leading : other).push_back(address);
    std::vector<IpAddress> result;
    for (std::size_t i = 0; i < std::max(leading.size(), other.size()); ++i)
    {
        if (i < leading.size())
            result.push_back(leading[i]);
        if (i < other.size())
            result.push_back(other[i]);
    }
    return result;
}
}
