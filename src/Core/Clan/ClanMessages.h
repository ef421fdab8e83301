#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// What members can say: 1 to 8 are phrases, 9 to 12 drawn faces, 13 to 15 tips that the game writes itself.
namespace Tornik::Core::Clan::ClanMessages
{
constexpr std::array<std::string_view, 8> Words = {
    "Yarışalım mı?", "Oda kurdum, gel", "Hadi sandık!",    "Tebrikler!",
    "Teşekkürler",   "İyi yarıştı",     "Bugün oynayamam", "Hoş geldin!",
};
constexpr std::array<std::string_view, 4> Emoji = {"smile", "clap", "fire", "sad"};

constexpr std::int32_t WordCount = 8;
constexpr std::int32_t Count = 12;
constexpr std::int32_t TipMin = 13;
constexpr std::int32_t TipMax = 15;
constexpr std::int32_t PinCount = 4; // pinned notices are 1 to 4

[[nodiscard]] constexpr bool Valid(std::int32_t message)
{
    return message >= 1 && message <= Count;
}
[[nodiscard]] constexpr bool IsEmoji(std::int32_t message)
{
    return message > WordCount && message <= Count;
}
[[nodiscard]] constexpr bool IsTip(std::int32_t message)
{
    return message >= TipMin && message <= TipMax;
}
[[nodiscard]] constexpr bool IsSpoken(std::int32_t message) // reads as words
{
    return (Valid(message) && !IsEmoji(message)) || IsTip(message);
}
// Empty for the other kinds.
[[nodiscard]] constexpr std::string_view Text(std::int32_t message)
{
    return Valid(message) && !IsEmoji(message) ? Words[static_cast<std::size_t>(message - 1)] : std::string_view();
}
[[nodiscard]] constexpr std::string_view EmojiId(std::int32_t message)
{
    return IsEmoji(message) ? Emoji[static_cast<std::size_t>(message - WordCount - 1)] : std::string_view();
}
}
