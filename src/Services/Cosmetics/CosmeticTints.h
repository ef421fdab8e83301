/*
 * Turns the number of a tint or of a cup's hue into colours, whatever the number is. The two kinds
 * index different tables and treat a bad number differently: Get takes the nearest tint, Hue gives
 * a pair that colours nothing.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "Core/Meta/Cups/CupColors.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Engine/Math/Vectors.h"

// The colours that cosmetics are painted with. Without alpha a thing keeps its own.
namespace Tornik::Services::CosmeticTints
{
constexpr std::array<std::string_view, Core::Meta::Cosmetics::TintCount> Names = {
    "Orijinal", "Kırmızı", "Turuncu", "Sarı", "Nane", "Gök", "Mor", "Pembe", "Gece", "Kar", "Turkuaz"};
// In the order of Names, as one number indexes both. The first has an alpha of 0.
constexpr std::array<Color, Core::Meta::Cosmetics::TintCount> Swatch = {
    Color::FromHex(0xFFFFFF, 0), Color::FromHex(0xE8343F), Color::FromHex(0xFF8A2A), Color::FromHex(0xFFD23F),
    Color::FromHex(0x25C28A),    Color::FromHex(0x3196E6), Color::FromHex(0x8B5AE6), Color::FromHex(0xFF6FB5),
    Color::FromHex(0x3A3550),    Color::FromHex(0xF4F1EA), Color::FromHex(0x16C2CC)};

struct TwoTone
{
    Color Main;
    Color Dark;

    bool operator==(const TwoTone&) const = default;
};
constexpr TwoTone Pattern = {Color::FromHex(0xF7B32B), Color::FromHex(0x0F4C5C)}; // of the road pattern

[[nodiscard]] constexpr Color Get(std::int32_t tint)
{
    // A tint of -3 gives the first entry, which leaves a thing its own colour; 50 gives the last.
    return Swatch[static_cast<std::size_t>(std::clamp<std::int32_t>(tint, 0, Swatch.size() - 1))];
}
[[nodiscard]] constexpr TwoTone Hue(std::int32_t hue) // of a cup's colour
{
    const auto index = static_cast<std::size_t>(hue);
    // A main colour without alpha and a clear dark one stand for no hue.
    if (hue < 0 || index >= Core::Meta::CupColors::Hues.size())
        return {Swatch[0], Color::Clear()};
    const auto& [id, name, main, dark] = Core::Meta::CupColors::Hues[index];
    return {Color::FromHex(static_cast<std::uint32_t>(main)), Color::FromHex(static_cast<std::uint32_t>(dark))};
}
}
