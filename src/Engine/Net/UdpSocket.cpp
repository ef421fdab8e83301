/*
 * Sends datagrams from the caller's thread and receives them on its own. The constructor binds the
 * socket and then starts Read, which sleeps in poll on the socket and on an eventfd; ReadPacket
 * takes one datagram a round and passes it to the listener. The destructor signals the eventfd and
 * joins, so the thread is gone before the members it uses.
 */
#include "Engine/Net/UdpSocket.h"

#include <array>
#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <poll.h>
#include <pthread.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>
#include <vector>

#include "Engine/Net/NetError.h"

namespace Tornik
{
namespace
{
// Reads errno, so it must come right after the call that failed.
[[noreturn]] void Fail()
{
    throw NetError(NetError::Kind::Connection, std::strerror(errno));
}

// A system address of either family, with its real length.
struct SystemAddress
{
    sockaddr_storage Storage{};
    // Starts as the room there is; recvfrom and getsockname replace it with the length they wrote.
    socklen_t Length = sizeof Storage;

    [[nodiscard]] sockaddr* Get() { return reinterpret_cast<sockaddr*>(&Storage); }
};

SystemAddress ToSystem(const Endpoint& endpoint)
{
    SystemAddress address;
    const std::uint16_t port = htons(endpoint.Port);
    if (endpoint.Address.IsV6)
    {
        auto& v6 = reinterpret_cast<sockaddr_in6&>(address.Storage);
        v6.sin6_family = AF_INET6;
        v6.sin6_port = port;
        // The bytes are in network order already. Only the port is a number and needs htons: 80
        // goes out as the bytes 0 and 80.
        std::memcpy(&v6.sin6_addr, endpoint.Address.Bytes.data(), sizeof v6.sin6_addr);
        address.Length = sizeof v6;
    }
    else
    {
        auto& v4 = reinterpret_cast<sockaddr_in&>(address.Storage);
        v4.sin_family = AF_INET;
        v4.sin_port = port;
        std::memcpy(&v4.sin_addr, endpoint.Address.Bytes.data(), sizeof v4.sin_addr);
        address.Length = sizeof v4;
    }
    return address;
}

Endpoint FromSystem(const SystemAddress& address)
{
    // Zeroed, so that behind an IPv4 address the last twelve bytes are always the same.
    std::array<std::uint8_t, 16> bytes{};
    if (address.Storage.ss_family == AF_INET6)
    {
        const auto& v6 = reinterpret_cast<const sockaddr_in6&>(address.Storage);
        std::memcpy(bytes.data(), &v6.sin6_addr, sizeof v6.sin6_addr);
        return {IpAddress::V6(bytes), ntohs(v6.sin6_port)};
    }
    const auto& v4 = reinterpret_cast<const sockaddr_in&>(address.Storage);
    std::memcpy(bytes.data(), &v4.sin_addr, sizeof v4.sin_addr);
    return {{false, bytes}, ntohs(v4.sin_port)};
}
}

UdpSocket::Handle::Handle(int value) : _value(value)
{
    // After a throw here the destructor doesn't run, so there is no close of a negative value. If
    // _wake is the one to fail, _socket is closed as a finished member.
    if (value < 0)
        Fail();
}
UdpSocket::Handle::~Handle()
{
    close(_value);
}

UdpSocket::UdpSocket(Family family, const std::string& threadName, Listener listener)
    : _socket(socket(family == Family::V6 ? AF_INET6 : AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)),
      _wake(eventfd(0, EFD_CLOEXEC)), _listener(std::move(listener))
{
    const int on = 1;
    const int bufferBytes = 65536;
    setsockopt(_socket, SOL_SOCKET, SO_RCVBUF, &bufferBytes, sizeof bufferBytes);
    // Without it the socket would take IPv4 packets too, as mapped addresses. It has to be set
    // before the bind.
    if (family == Family::V6 && setsockopt(_socket, IPPROTO_IPV6, IPV6_V6ONLY, &on, sizeof on) != 0)
        Fail();
    SystemAddress any = ToSystem({{family == Family::V6, {}}, 0});
    if (bind(_socket, any.Get(), any.Length) != 0)
        Fail();
    // Started last: the thread uses the other members, and a throw with it running would end the
    // program.
    _thread = std::thread(
        [this, threadName]
        {
            pthread_setname_np(pthread_self(), threadName.c_str());
            Read();
        });
}

UdpSocket::~UdpSocket()
{
    eventfd_write(_wake, 1);
    _thread.join();
}

void UdpSocket::Send(std::span<const std::uint8_t> packet, const Endpoint& to) const
{
    SystemAddress address = ToSystem(to);
    // With MSG_DONTWAIT a full send buffer is an error at once instead of a wait.
    if (sendto(_socket, packet.data(), packet.size(), MSG_DONTWAIT, address.Get(), address.Length) < 0)
        Fail();
}

std::uint16_t UdpSocket::Port() const
{
    SystemAddress own;
    getsockname(_socket, own.Get(), &own.Length);
    return FromSystem(own).Port;
}

void UdpSocket::Read() const
{
    // More than a UDP packet can hold, so none is cut short.
    std::vector<std::uint8_t> buffer(65536);
    pollfd waits[] = {{_wake, POLLIN, 0}, {_socket, POLLIN, 0}};
    for (;;)
    {
        poll(waits, 2, -1);
        // Looked at before the socket, so waiting packets don't delay the end. The eventfd is
        // never read and thus stays readable, even if the signal came during a listener's call.
        if (waits[0].revents != 0)
            return;
        try
        {
            ReadPacket(buffer);
        }
        catch (const NetError& error)
        {
            if (_listener.Failed)
                _listener.Failed(error.what());
            // Watches the wake handle alone, for up to 5 ms, so the pause doesn't hold up the end
            // either.
            poll(waits, 1, 5); // an error that stays must not keep the machine busy
        }
    }
}

void UdpSocket::ReadPacket(std::span<std::uint8_t> buffer) const
{
    SystemAddress from;
    const ssize_t length = recvfrom(_socket, buffer.data(), buffer.size(), MSG_DONTWAIT, from.Get(), &from.Length);
    // Zero is an empty datagram, not an end. The span points into the buffer that the next packet
    // overwrites, so a listener must copy what it keeps.
    if (length >= 0)
        _listener.Received(buffer.first(static_cast<std::size_t>(length)), FromSystem(from));
    else if (errno != EAGAIN && errno != EINTR)
        Fail();
}
}
