// The plain SHA-256 functions are the only ones that work on a state of ours without allocating.
#define OPENSSL_SUPPRESS_DEPRECATED

#include "Base/Crypto.h"

#include <algorithm>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include "Base/Errors.h"

namespace Tornik::Crypto
{
namespace
{
constexpr std::size_t BlockSize = 64;
constexpr char Alphabet[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// Collects six bits per character and hands out a byte once eight are there. "QQ" is 16 and 16:
// after twelve bits the value is 1040, 1040 >> 4 gives the byte 65, and the four bits left over
// are zero. "QR" leaves a 1 there and is refused, as is a single character. Padding must be gone
// before the call, since '=' isn't in the alphabet.
std::optional<std::vector<std::uint8_t>> Decode(std::string text)
{
    std::vector<std::uint8_t> data;
    std::uint32_t bits = 0;
    int count = 0;
    for (const char c : text)
    {
        // The bound of 64 leaves out the closing zero of the array, so a zero character in the
        // text is refused too.
        const char* found = std::find(Alphabet, Alphabet + 64, c);
        if (found == Alphabet + 64)
            return {};
        bits = bits << 6 | static_cast<std::uint32_t>(found - Alphabet);
        count += 6;
        if (count >= 8)
        {
            count -= 8;
            data.push_back(static_cast<std::uint8_t>(bits >> count));
        }
    }
    // What is left over must be fewer than six bits, all zero: one text for one content.
    if (count >= 6 || (bits & ((1u << count) - 1)) != 0)
        return {};
    return data;
}
}

Digest Sha256(std::span<const std::uint8_t> data)
{
    Digest digest;
    SHA256(data.data(), data.size(), digest.data());
    return digest;
}

Digest HmacSha256(std::span<const std::uint8_t> key, std::span<const std::uint8_t> data)
{
    Digest digest;
    HmacKey(key).Compute(data, digest);
    return digest;
}

std::string Sha1Hex(std::string_view text)
{
    std::uint8_t digest[SHA_DIGEST_LENGTH];
    SHA1(Bytes(text).data(), text.size(), digest);
    return Hex(digest);
}

// Holds both hashes with the masked key block already taken in. That is as good as the key itself,
// so it is wiped before the memory is given back.
struct HmacKey::State
{
    SHA256_CTX Inner;
    SHA256_CTX Outer;

    ~State() { OPENSSL_cleanse(this, sizeof *this); }
};

HmacKey::HmacKey(std::span<const std::uint8_t> key) : _state(std::make_unique<State>())
{
    std::array<std::uint8_t, BlockSize> block{};
    // A key longer than a block is replaced by its hash: 100 bytes become 32, and the other 32 of
    // the block stay zero. A shorter key is filled up with zeros, and one of exactly 64 bytes is
    // used as it is.
    if (key.size() > BlockSize)
        std::ranges::copy(Sha256(key), block.begin());
    else
        std::ranges::copy(key, block.begin());
    const auto start = [&](SHA256_CTX& context, std::uint8_t mask)
    {
        for (auto& byte : block)
            byte ^= mask;
        SHA256_Init(&context);
        SHA256_Update(&context, block.data(), block.size());
        // The same XOR a second time brings the bare key back, which the next call needs for its
        // own mask.
        for (auto& byte : block)
            byte ^= mask;
    };
    start(_state->Inner, 0x36);
    start(_state->Outer, 0x5C);
    OPENSSL_cleanse(block.data(), block.size());
}

HmacKey::~HmacKey() = default;
HmacKey::HmacKey(HmacKey&&) noexcept = default;
HmacKey& HmacKey::operator=(HmacKey&&) noexcept = default;

void HmacKey::Compute(std::span<const std::uint8_t> data, Digest& result) const
{
    Compute(data, {}, result);
}

void HmacKey::Compute(std::span<const std::uint8_t> first, std::span<const std::uint8_t> second, Digest& result) const
{
    // Works on a copy, so the stored state stays at the key block and serves the next message as
    // well.
    SHA256_CTX context = _state->Inner;
    SHA256_Update(&context, first.data(), first.size());
    SHA256_Update(&context, second.data(), second.size());
    SHA256_Final(result.data(), &context);
    context = _state->Outer;
    // The result first holds the inner hash, which the outer one reads before the final value
    // overwrites it.
    SHA256_Update(&context, result.data(), result.size());
    SHA256_Final(result.data(), &context);
}

bool FixedTimeEquals(std::span<const std::uint8_t> a, std::span<const std::uint8_t> b)
{
    // The lengths come first because the comparison reads a.size() bytes from both. Only the
    // contents are compared in constant time, not the lengths.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

void RandomBytes(std::span<std::uint8_t> into)
{
    if (RAND_bytes(into.data(), static_cast<int>(into.size())) != 1)
        throw InvalidOperationError("the system gives no random bytes");
}

std::string RandomId()
{
    std::array<std::uint8_t, 16> bytes;
    RandomBytes(bytes);
    return Hex(bytes);
}

std::string Hex(std::span<const std::uint8_t> data)
{
    std::string text;
    text.reserve(data.size() * 2);
    for (const std::uint8_t byte : data)
    {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

std::string Base64(std::span<const std::uint8_t> data)
{
    // Every three bytes begun take four characters, and EVP_EncodeBlock writes a closing zero
    // besides. Four bytes need 8 + 1; the resize then cuts to the 8 it reports.
    std::string text((data.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(static_cast<std::size_t>(
        EVP_EncodeBlock(reinterpret_cast<std::uint8_t*>(text.data()), data.data(), static_cast<int>(data.size()))));
    return text;
}

std::string Base64Url(std::span<const std::uint8_t> data)
{
    std::string text = Base64(data);
    // For empty data nothing is found, and npos + 1 wraps round to 0, which is the right length.
    text.resize(text.find_last_not_of('=') + 1);
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}

std::optional<std::vector<std::uint8_t>> FromBase64(std::string_view text)
{
    if (text.size() % 4 != 0)
        return {};
    // "QQ==" has its last other character at 1, so the padding is 4 - 2 = 2. An '=' further in
    // isn't counted here and fails in Decode.
    const auto padding = text.size() - (text.find_last_not_of('=') + 1);
    if (padding > 2)
        return {};
    return Decode(std::string(text.substr(0, text.size() - padding)));
}

std::optional<std::vector<std::uint8_t>> FromBase64Url(std::string_view text)
{
    std::string standard(text);
    // Without this check the standard letters would pass as well, and one content would have two
    // texts.
    if (standard.find_first_of("+/") != std::string::npos)
        return {};
    std::ranges::replace(standard, '-', '+');
    std::ranges::replace(standard, '_', '/');
    return Decode(std::move(standard));
}
}
