#pragma once

#include <bit>
#include <cstdint>
#include <string>

namespace Tornik::Core
{
// FNV-1a over 64 bits. Every value goes in as four or eight bytes, the least first.
struct SimHash
{
    static constexpr std::uint64_t Offset = 0xCBF29CE484222325;
    static constexpr std::uint64_t Prime = 0x100000001B3;

    std::uint64_t Value = Offset;

    [[nodiscard]] static constexpr SimHash Start() { return {}; }

    constexpr void Add(std::uint32_t v)
    {
        // Bytes of zero only multiply, and most of what is hashed is small: four steps in one.
        if (v <= 0xFF)
        {
            Value = (Value ^ v) * (Prime * Prime * Prime * Prime);
            return;
        }
        for (int shift = 0; shift < 32; shift += 8)
            Value = (Value ^ (v >> shift & 0xFF)) * Prime;
    }
    constexpr void Add(std::int32_t v) { Add(static_cast<std::uint32_t>(v)); }
    constexpr void Add(float v) { Add(std::bit_cast<std::uint32_t>(v)); }
    constexpr void Add(bool v) { Add(std::uint32_t{v}); }
    constexpr void Add(std::uint64_t v)
    {
        Add(static_cast<std::uint32_t>(v));
        Add(static_cast<std::uint32_t>(v >> 32));
    }

    [[nodiscard]] static std::string Hex(std::uint64_t v); // 16 digits
};
}
