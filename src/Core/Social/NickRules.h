#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik::Core::Social
{
enum class NickVerdict : std::uint8_t
{
    Ok = 0,
    Empty = 1,
    TooShort = 2,
    Invalid = 3,
    Blocked = 4
};

// What a nickname may be. Lengths count UTF-16 units.
namespace NickRules
{
constexpr std::int32_t MinLength = 3;
constexpr std::int32_t MaxLength = 12;
constexpr std::int32_t EntryMaxLength = 10; // on the game's own keyboard

constexpr std::array<std::string_view, 16> Adjectives = {"Zıpzıp", "Hızlı",  "Minik",  "Sakar",  "Cesur",  "Turbo",
                                                         "Hınzır", "Uykucu", "Kıpır",  "Komik",  "Tembel", "Çılgın",
                                                         "Neşeli", "Şaşkın", "Parlak", "Fırtına"};
constexpr std::array<std::string_view, 14> Nouns = {"Jöle",  "Pelte", "Balon", "Kaya",  "Damla",  "Kor",   "Volt",
                                                    "Sümük", "Köpük", "Şeker", "Lokum", "Tosbik", "Kabak", "Puf"};

// Letters, digits and single spaces between them; the rest is left out.
[[nodiscard]] std::string Sanitize(std::string_view raw);
[[nodiscard]] bool IsValid(std::string_view nick); // long enough, and nothing to clean
[[nodiscard]] NickVerdict Judge(std::string_view raw);
[[nodiscard]] bool IsBlocked(std::string_view nick);

// Under what the backend keeps nicknames apart: names that read alike share it.
[[nodiscard]] std::string Key(std::string_view nick);
[[nodiscard]] bool KeyReservable(std::string_view key);

[[nodiscard]] char32_t ToLowerTr(char32_t c);           // I is ı, İ is i
[[nodiscard]] std::string Generate(std::uint32_t seed); // the same name for the same seed
}
}
