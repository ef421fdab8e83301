#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <thread>

#include "Base/Endpoint.h"

namespace Tornik
{
// A socket for datagrams of one address family, on a port of the system's choice, with a thread of its own that reads.
class UdpSocket
{
public:
    enum class Family : std::uint8_t
    {
        V4,
        V6
    };

    // Both are called on the reading thread. After an error, which is rare and passes, it goes on reading.
    struct Listener
    {
        std::function<void(std::span<const std::uint8_t> packet, const Endpoint& from)> Received;
        std::function<void(const std::string& reason)> Failed = {};
    };

    // The thread bears the name, of at most 15 characters. Raises NetError when there is no such socket to be had.
    UdpSocket(Family family, const std::string& threadName, Listener listener);
    ~UdpSocket(); // not from the listener; when it returns, the listener isn't called any more
    UdpSocket(const UdpSocket&) = delete;
    UdpSocket& operator=(const UdpSocket&) = delete;

    // Never waits. Raises NetError when the system doesn't take the packet.
    void Send(std::span<const std::uint8_t> packet, const Endpoint& to) const;
    [[nodiscard]] std::uint16_t Port() const;

private:
    // One of the system's handles.
    class Handle
    {
    public:
        explicit Handle(int value); // raises NetError for none
        Handle(const Handle&) = delete;
        Handle& operator=(const Handle&) = delete;
        ~Handle();
        operator int() const { return _value; }

    private:
        int _value;
    };

    void Read() const;
    void ReadPacket(std::span<std::uint8_t> buffer) const;

    Handle _socket;
    Handle _wake; // readable once the thread is to end
    Listener _listener;
    std::thread _thread;
};
}
