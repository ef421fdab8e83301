#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Colours that only cups award: the variant "item~hue" is owned, worn and shown as an item of its own.
namespace Tornik::Core::Meta::CupColors
{
struct Hue
{
    std::string_view Id;
    std::string_view Name; // as shown
    std::int32_t Main;     // RGB
    std::int32_t Dark;     // RGB
};

struct Variant
{
    std::string_view Base;
    std::int32_t Hue = -1;
};

constexpr char Separator = '~';

constexpr std::array<Hue, 6> Hues = {{
    {"mercan", "Mercan", 0xFF7F6E, 0xD2456A},
    {"kor", "Kor", 0xFF6B1A, 0xA3200F},
    {"cini", "Çini", 0x2BB3C9, 0x1F4FA8},
    {"cam", "Çam", 0x3DBE6E, 0x1E6B47},
    {"buz", "Buz", 0xCFEFFF, 0x5B9BD5},
    {"yildiz", "Yıldız", 0x3C2F80, 0xFFC93C},
}};
constexpr std::array<std::string_view, 5> WorldHue = {"cam", "buz", "mercan", "kor", "cini"}; // of each world's cup

[[nodiscard]] std::int32_t HueIndex(std::string_view hueId); // -1 without it
[[nodiscard]] std::optional<Variant> TrySplit(std::string_view id);
[[nodiscard]] inline bool IsCupColor(std::string_view id)
{
    return TrySplit(id).has_value();
}
[[nodiscard]] std::string_view BaseOf(std::string_view id); // the id itself when it is no variant
[[nodiscard]] std::string Compose(std::string_view baseId, std::string_view hueId);
// What a variant is called after its hue: "Mercan Kep".
[[nodiscard]] std::string_view NounOf(std::string_view baseId, std::string_view displayName);
}
