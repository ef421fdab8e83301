#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik
{
// The parts of an address such as https://example.com:8080/path?query. Anything else raises ArgumentError.
struct Url
{
    explicit Url(const std::string& text);

    bool IsSecure = false; // https or wss
    std::string Host;      // without the brackets of an IPv6 address
    std::uint16_t Port = 0;
    std::string Authority; // host and port as a server wants to hear them
    std::string Target;    // path and query

    [[nodiscard]] static std::string Escape(std::string_view text); // fit to stand in a query
};
}
