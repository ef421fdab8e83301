/*
 * Reads and writes IP addresses, bringing IPv4 inside IPv6 down to plain IPv4 so that equal
 * addresses compare equal.
 */
#include "Base/Endpoint.h"

#include <algorithm>
#include <arpa/inet.h>

namespace Tornik
{
namespace
{
constexpr std::array<std::uint8_t, 12> MappedPrefix = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF};
}

IpAddress IpAddress::V6(const std::array<std::uint8_t, 16>& bytes)
{
    if (!std::equal(MappedPrefix.begin(), MappedPrefix.end(), bytes.begin()))
        return {true, bytes};
    IpAddress address;
    std::copy(bytes.begin() + MappedPrefix.size(), bytes.end(), address.Bytes.begin());
    return address;
}

std::optional<IpAddress> IpAddress::Parse(std::string_view text)
{
    std::array<std::uint8_t, 16> bytes{};
    const std::string whole(text);
    if (inet_pton(AF_INET, whole.c_str(), bytes.data()) == 1)
        return IpAddress{false, bytes};
    if (inet_pton(AF_INET6, whole.c_str(), bytes.data()) == 1)
        return V6(bytes);
    return {};
}

std::string ToText(const IpAddress& address)
{
    char text[INET6_ADDRSTRLEN] = {};
    inet_ntop(address.IsV6 ? AF_INET6 : AF_INET, address.Bytes.data(), text, sizeof text);
    return text;
}

std::string ToText(const Endpoint& endpoint)
{
    const std::string address = ToText(endpoint.Address);
    // Without brackets the port would read as one more group of the IPv6 address.
    return (endpoint.Address.IsV6 ? "[" + address + "]" : address) + ":" + std::to_string(endpoint.Port);
}
}
