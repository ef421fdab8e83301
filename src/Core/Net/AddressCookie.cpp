/*
 * Makes and checks cookies that show a sender can receive at its address, without storing anything
 * per sender. A cookie is the start of a keyed hash over endpoint, label and time window.
 * Challenge sends one out, and Check computes it again when it comes back.
 */
#include "Core/Net/AddressCookie.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Base/Numbers.h"

namespace Tornik::Core::Net
{
namespace
{
Crypto::HmacKey KeyOf(std::optional<std::span<const std::uint8_t>> secret)
{
    if (secret)
        return Crypto::HmacKey(*secret);
    // Cookies made with a random key fail the check of any instance that has another key.
    std::array<std::uint8_t, 32> random;
    Crypto::RandomBytes(random);
    return Crypto::HmacKey(random);
}
}

void IRoomSink::Reject(const Endpoint& to, RaceProtocol::RejectReason reason)
{
    std::array<std::uint8_t, 2> out;
    RaceProtocol::WriteReject(out, reason);
    Send(to, out);
}

AddressCookie::AddressCookie(std::optional<std::span<const std::uint8_t>> secret) : _key(KeyOf(secret)) {}

std::int64_t AddressCookie::Window(double now)
{
    // Floor, unlike truncation, keeps the window around zero as long as the others: -5 falls into
    // window -1.
    return TruncateToInt64(std::floor(now / WindowSeconds));
}

RaceProtocol::Cookie AddressCookie::Compute(const Endpoint& endpoint, std::string_view label, std::int64_t window) const
{
    Crypto::Digest digest;
    _key.Compute(Crypto::Bytes(Format("{0}|{1}|{2}", ToText(endpoint), label, window)), digest);
    RaceProtocol::Cookie cookie;
    std::copy_n(digest.begin(), cookie.size(), cookie.begin());
    return cookie;
}

RaceProtocol::Cookie AddressCookie::Make(const Endpoint& endpoint, std::string_view label, double now) const
{
    return Compute(endpoint, label, Window(now));
}

bool AddressCookie::Check(std::span<const std::uint8_t> cookie, const Endpoint& endpoint, std::string_view label,
                          double now) const
{
    // The window before counts too, or a cookie made just before a change would fail at once. Made
    // at 19 (window 1), it passes at 25 (window 2) and fails at 30 (window 3).
    const std::int64_t window = Window(now);
    const bool current = Crypto::FixedTimeEquals(cookie, Compute(endpoint, label, window));
    const bool previous = Crypto::FixedTimeEquals(cookie, Compute(endpoint, label, window - 1));
    return current || previous;
}

void AddressCookie::Challenge(IRoomSink& sink, const Endpoint& endpoint, std::string_view label,
                              const Crypto::HmacKey& sealer, double now) const
{
    std::array<std::uint8_t, RaceProtocol::ChallengeBody + RaceProtocol::MacBytes> out;
    RaceProtocol::Seal(out, RaceProtocol::WriteChallenge(out, Make(endpoint, label, now)), sealer);
    sink.Send(endpoint, out);
}
}
