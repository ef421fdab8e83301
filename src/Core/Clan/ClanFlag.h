#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Clan/ClanFlagTable.h"

namespace Tornik::Core::Clan
{
enum class ClanFlagVerdict : std::uint8_t
{
    Ok = 0,
    Invalid = 1,
    LowContrast = 2, // the emblem vanishes on its ground
    Blacklisted = 3
};

// A clan's flag: places in the lists of ClanFlagTable. Its code has two digits for each field.
struct ClanFlag
{
    std::int32_t Shape = 0;
    std::int32_t Pattern = 0;
    std::int32_t Emblem = 0;
    std::int32_t Ground = 0; // colours
    std::int32_t PatternColor = 0;
    std::int32_t EmblemColor = 0;
    std::int32_t Frame = 0; // from here on decor, which makes no flag another one
    std::int32_t Top = 0;
    std::int32_t Edge = 0;
    std::int32_t Corner = 0;
    std::int32_t Season = 0;

    static constexpr std::int32_t FieldCount = 11;
    static constexpr std::size_t CodeLength = 2 * FieldCount;

    // By place in the code; -1 and no effect for a place that isn't there.
    [[nodiscard]] std::int32_t Field(std::int32_t index) const;
    void SetField(std::int32_t index, std::int32_t value);
    [[nodiscard]] static std::int32_t FieldLimit(std::int32_t index);

    [[nodiscard]] bool InRange() const;
    [[nodiscard]] std::string Encode() const; // of a flag in range
    [[nodiscard]] static std::optional<ClanFlag> TryDecode(std::string_view code);
    [[nodiscard]] static ClanFlag DecodeStart(std::string_view code); // all before the first fault

    // The six parts that make a flag its own, see ClanFlagTable::SignatureRow. -1 where there is none.
    [[nodiscard]] std::int32_t Part(std::int32_t index) const;
    // Two flags are too similar exactly when they share one of their keys.
    [[nodiscard]] std::string Key(std::int32_t skip) const;
    [[nodiscard]] std::string Signature() const { return Key(-1); }
    [[nodiscard]] std::vector<std::string> Keys() const;
    [[nodiscard]] static std::int32_t SameParts(const ClanFlag& a, const ClanFlag& b);
    [[nodiscard]] static std::int32_t DiffMask(const ClanFlag& a, const ClanFlag& b); // a bit for each other part
    [[nodiscard]] static bool TooSimilar(const ClanFlag& a, const ClanFlag& b);

    [[nodiscard]] static bool ContrastOk(std::int32_t colorA, std::int32_t colorB);
    [[nodiscard]] std::int32_t BlacklistMatch() const; // -1 for none
    [[nodiscard]] ClanFlagVerdict Judge() const;
    [[nodiscard]] static bool EmblemOpen(std::int32_t emblem, std::int32_t chestOwned);

    bool operator==(const ClanFlag&) const = default;
};
}
