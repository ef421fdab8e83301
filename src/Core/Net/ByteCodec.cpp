/*
 * Writes and reads little-endian values in a fixed buffer. In both classes the calls end in Bytes,
 * which checks the room, moves the position and remembers a failure, so callers can test once
 * after a whole record.
 */
#include "Core/Net/ByteCodec.h"

#include <algorithm>

#include "Base/Crypto.h"

namespace Tornik::Core::Net
{
void ByteWriter::Bytes(std::span<const std::uint8_t> bytes)
{
    // After one overflow even smaller writes are dropped, so no later field slides into the place
    // of a missing one.
    if (_overflowed || bytes.size() > _buffer.size() - _position)
    {
        _overflowed = true;
        return;
    }
    std::ranges::copy(bytes, _buffer.begin() + static_cast<std::ptrdiff_t>(_position));
    _position += bytes.size();
}

void ByteWriter::U8(std::int32_t value)
{
    const auto byte = static_cast<std::uint8_t>(value);
    Bytes({&byte, 1});
}

void ByteWriter::U16(std::int32_t value)
{
    // 258 is written as 2, 1, and 70000 as 65535 instead of wrapping to 4464.
    const std::int32_t clamped = std::clamp(value, 0, 65535);
    const std::uint8_t bytes[] = {static_cast<std::uint8_t>(clamped), static_cast<std::uint8_t>(clamped >> 8)};
    Bytes(bytes);
}

void ByteWriter::U32(std::uint32_t value)
{
    const std::uint8_t bytes[] = {static_cast<std::uint8_t>(value), static_cast<std::uint8_t>(value >> 8),
                                  static_cast<std::uint8_t>(value >> 16), static_cast<std::uint8_t>(value >> 24)};
    Bytes(bytes);
}

void ByteWriter::U64(std::uint64_t value)
{
    U32(static_cast<std::uint32_t>(value));
    U32(static_cast<std::uint32_t>(value >> 32));
}

void ByteWriter::Str(std::string_view text)
{
    std::size_t length = std::min<std::size_t>(text.size(), 255);
    // If the first byte left out continues a character, the cut moves back to that character's
    // start. With 254 ASCII bytes and a two-byte character, length goes from 255 to 254.
    while (length < text.size() && length > 0 && (static_cast<std::uint8_t>(text[length]) & 0xC0) == 0x80)
        --length;
    U8(static_cast<std::int32_t>(length));
    Bytes(Crypto::Bytes(text.substr(0, length)));
}

std::span<const std::uint8_t> ByteReader::Bytes(std::int32_t count)
{
    if (_failed || count < 0 || count > Remaining())
    {
        _failed = true;
        return {};
    }
    // A view into the caller's data, not a copy, so it lasts no longer than that data.
    const auto bytes = _data.subspan(_position, static_cast<std::size_t>(count));
    _position += bytes.size();
    return bytes;
}

std::int32_t ByteReader::U8()
{
    const auto bytes = Bytes(1);
    return bytes.empty() ? 0 : bytes[0];
}

std::int32_t ByteReader::U16()
{
    const auto bytes = Bytes(2);
    return bytes.empty() ? 0 : bytes[0] | bytes[1] << 8;
}

std::uint32_t ByteReader::U32()
{
    const auto bytes = Bytes(4);
    if (bytes.empty())
        return 0;
    return std::uint32_t{bytes[0]} | std::uint32_t{bytes[1]} << 8 | std::uint32_t{bytes[2]} << 16 |
           std::uint32_t{bytes[3]} << 24;
}

std::uint64_t ByteReader::U64()
{
    // The low half is read in its own statement, because the operands of | have no fixed order of
    // evaluation.
    const std::uint64_t low = U32();
    return low | std::uint64_t{U32()} << 32;
}

std::string ByteReader::Str()
{
    const auto bytes = Bytes(U8());
    return {bytes.begin(), bytes.end()};
}
}
