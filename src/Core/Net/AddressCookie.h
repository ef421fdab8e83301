#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "Base/Crypto.h"
#include "Base/Endpoint.h"
#include "Core/Net/RaceProtocol.h"

namespace Tornik::Core::Net
{
// Sends one datagram.
class IRoomSink
{
public:
    virtual ~IRoomSink() = default;
    virtual void Send(const Endpoint& to, RaceProtocol::Packet packet) = 0;
    void Reject(const Endpoint& to, RaceProtocol::RejectReason reason);
};

// Proves that a sender receives what is sent to its address. A cookie holds for 10 to 20 seconds, for one address and
// one purpose; nothing is kept for it.
class AddressCookie
{
public:
    static constexpr double WindowSeconds = 10;

    // Without a secret a random one is made; it never leaves the process.
    explicit AddressCookie(std::optional<std::span<const std::uint8_t>> secret = {});

    [[nodiscard]] static std::int64_t Window(double now);
    [[nodiscard]] RaceProtocol::Cookie Make(const Endpoint& endpoint, std::string_view label, double now) const;
    [[nodiscard]] bool Check(std::span<const std::uint8_t> cookie, const Endpoint& endpoint, std::string_view label,
                             double now) const;
    // Sends one, sealed for whom it asks to come back with it.
    void Challenge(IRoomSink& sink, const Endpoint& endpoint, std::string_view label, const Crypto::HmacKey& sealer,
                   double now) const;

private:
    [[nodiscard]] RaceProtocol::Cookie Compute(const Endpoint& endpoint, std::string_view label,
                                               std::int64_t window) const;

    Crypto::HmacKey _key;
};
}
