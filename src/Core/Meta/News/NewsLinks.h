#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Core/WebOrigin.h"

// News come from outside, so what they point at is checked: links lead to known hosts and never to a payment page,
// pictures come from the game's own news folder, and there are four places in the game that a button may open.
namespace Tornik::Core::Meta::NewsLinks
{
constexpr std::int32_t LinkMax = 120; // UTF-16 units
constexpr std::int32_t ImageUrlMax = 80;
constexpr std::array<std::string_view, 7> Hosts = {WebOrigin::Host, "discord.gg", "discord.com", "instagram.com",
                                                   "youtube.com",   "youtu.be",   "tiktok.com"};
constexpr std::array<std::string_view, 3> HostPrefixes = {"", "www.", "m."};
constexpr std::array<std::string_view, 6> PayWords = {"checkout", "pay", "odeme", "satin-al", "store", "buy"};
constexpr std::array<std::string_view, 4> Targets = {"season", "shop-vitrin", "map", "cup"};

[[nodiscard]] bool TargetOk(std::string_view target);
// The first rule that the address breaks; empty when it is fine.
[[nodiscard]] std::string LinkError(std::string_view url);
[[nodiscard]] std::string ImageUrlError(std::string_view url);
[[nodiscard]] inline bool LinkOk(std::string_view url)
{
    return LinkError(url).empty();
}
[[nodiscard]] inline bool ImageUrlOk(std::string_view url)
{
    return ImageUrlError(url).empty();
}

// The link as every phone's browser takes it: in ASCII, and its start in small letters.
[[nodiscard]] std::string ForBrowser(std::string_view url);
[[nodiscard]] std::string AsciiLower(std::string_view text);
[[nodiscard]] bool HostAllowed(std::string_view host);
[[nodiscard]] std::optional<std::string> TryDecode(std::string_view text); // percent codes; none when they are broken
// The text as payment words are compared: plain letters and digits, nothing else.
[[nodiscard]] std::string Flat(std::string_view text);
}
