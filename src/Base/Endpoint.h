#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Where a datagram comes from or goes to. Plain values with one text each, so that a proof can be bound to them.
namespace Tornik
{
struct IpAddress
{
    bool IsV6 = false;
    std::array<std::uint8_t, 16> Bytes{}; // the first four of an IPv4 address

    // An IPv4 address that comes in the clothes of IPv6 counts as IPv4.
    [[nodiscard]] static IpAddress V6(const std::array<std::uint8_t, 16>& bytes);
    [[nodiscard]] static std::optional<IpAddress> Parse(std::string_view text);

    bool operator==(const IpAddress&) const = default;
};

struct Endpoint
{
    IpAddress Address;
    std::uint16_t Port = 0;

    bool operator==(const Endpoint&) const = default;
};

[[nodiscard]] std::string ToText(const IpAddress& address); // 192.0.2.1, 2001:db8::1
[[nodiscard]] std::string ToText(const Endpoint& endpoint); // 192.0.2.1:7777, [2001:db8::1]:7777
}
