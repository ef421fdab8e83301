#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Crypto
{
using Digest = std::array<std::uint8_t, 32>;

[[nodiscard]] inline std::span<const std::uint8_t> Bytes(std::string_view text)
{
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

[[nodiscard]] Digest Sha256(std::span<const std::uint8_t> data);
[[nodiscard]] Digest HmacSha256(std::span<const std::uint8_t> key, std::span<const std::uint8_t> data);
[[nodiscard]] std::string Sha1Hex(std::string_view text); // for names of cache files, never for trust

// One key, many messages. Allocates when it is made and never again.
class HmacKey
{
public:
    explicit HmacKey(std::span<const std::uint8_t> key);
    ~HmacKey();
    HmacKey(HmacKey&&) noexcept;
    HmacKey& operator=(HmacKey&&) noexcept;

    // The code of the parts as if they stood in one piece.
    void Compute(std::span<const std::uint8_t> data, Digest& result) const;
    void Compute(std::span<const std::uint8_t> first, std::span<const std::uint8_t> second, Digest& result) const;

private:
    struct State;
    std::unique_ptr<State> _state;
};

// Compares all bytes whatever differs, so the time tells nothing.
[[nodiscard]] bool FixedTimeEquals(std::span<const std::uint8_t> a, std::span<const std::uint8_t> b);

void RandomBytes(std::span<std::uint8_t> into); // strong
[[nodiscard]] std::string RandomId();           // 128 random bits as 32 lower-case hex digits

[[nodiscard]] std::string Hex(std::span<const std::uint8_t> data);       // lower case
[[nodiscard]] std::string Base64(std::span<const std::uint8_t> data);    // with padding
[[nodiscard]] std::string Base64Url(std::span<const std::uint8_t> data); // URL alphabet, no padding
[[nodiscard]] std::optional<std::vector<std::uint8_t>> FromBase64(std::string_view text);
[[nodiscard]] std::optional<std::vector<std::uint8_t>> FromBase64Url(std::string_view text);
}
