#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Core/Meta/News/NewsItem.h"

// Pictures for the news that the game has itself: worlds, levels and characters, each a style class.
namespace Tornik::Core::Meta::NewsArt
{
constexpr std::int32_t PosterMinLevel = 2;
constexpr std::int32_t PosterMaxLevel = 9;
constexpr std::string_view PlaceholderPrefix = "news-ph--";
constexpr std::string_view FallbackKind = "guncelleme";
constexpr std::array<std::string_view, 5> Worlds = {"alpler", "kis", "sahil", "volkan", "istanbul"};
constexpr std::array<std::string_view, 10> Elements = {"fire",   "ice",    "lightning", "metal", "nature",
                                                       "poison", "shadow", "stone",     "water", "wind"};
constexpr std::array<std::string_view, 6> Kinds = {"sezon", "dunya", "magaza", "etkinlik", "guncelleme", "topluluk"};

struct Art
{
    std::string Class;
    std::string Url; // of a picture to load over it; empty without one
};

[[nodiscard]] std::span<const std::string> Keys();
[[nodiscard]] std::string TryClass(std::string_view key);        // empty for an unlisted key
[[nodiscard]] std::string_view KnownKind(std::string_view kind); // as which one of another kind is shown
[[nodiscard]] std::string PlaceholderClass(std::string_view kind);
[[nodiscard]] Art Resolve(const NewsItem& item);
}
