#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Little-endian records in a buffer of the caller's: datagrams, the rejoin file, looks and race starts.
namespace Tornik::Core::Net
{
class ByteWriter
{
public:
    explicit ByteWriter(std::span<std::uint8_t> buffer, std::size_t position = 0) : _buffer(buffer), _position(position)
    {
    }

    [[nodiscard]] std::size_t Position() const { return _position; }
    [[nodiscard]] std::int32_t Length() const { return static_cast<std::int32_t>(_position); }
    [[nodiscard]] bool Overflowed() const { return _overflowed; } // something didn't fit and was left out

    void U8(std::int32_t value);  // the low 8 bits
    void U16(std::int32_t value); // clamped to 0..65535
    void U32(std::uint32_t value);
    void I32(std::int32_t value) { U32(static_cast<std::uint32_t>(value)); }
    void U64(std::uint64_t value);
    void Bytes(std::span<const std::uint8_t> bytes);
    // A length byte and UTF-8; a longer text is cut to 255 bytes, at the start of a character.
    void Str(std::string_view text);

private:
    std::span<std::uint8_t> _buffer;
    std::size_t _position;
    bool _overflowed = false;
};

// Every read is checked against the end. After the first one that doesn't fit all reads give 0 or empty, and Failed
// stays true: a reader may read a whole record and ask once.
class ByteReader
{
public:
    explicit ByteReader(std::span<const std::uint8_t> data) : _data(data) {}

    [[nodiscard]] bool Failed() const { return _failed; }
    [[nodiscard]] bool HasMore() const { return Remaining() > 0; }
    [[nodiscard]] std::int32_t Remaining() const
    {
        return _failed ? 0 : static_cast<std::int32_t>(_data.size() - _position);
    }

    std::int32_t U8();
    std::int32_t U16();
    std::uint32_t U32();
    std::int32_t I32() { return static_cast<std::int32_t>(U32()); }
    std::uint64_t U64();
    std::string Str();
    std::span<const std::uint8_t> Bytes(std::int32_t count);
    void Skip(std::int32_t count) { (void)Bytes(count); }
    // What is left, without moving on.
    [[nodiscard]] std::span<const std::uint8_t> Rest() const
    {
        return _failed ? std::span<const std::uint8_t>() : _data.subspan(_position);
    }

private:
    std::span<const std::uint8_t> _data;
    std::size_t _position = 0;
    bool _failed = false;
};
}
