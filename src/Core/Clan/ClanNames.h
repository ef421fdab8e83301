#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik::Core::Clan
{
enum class ClanNameVerdict : std::uint8_t
{
    Ok = 0,
    Invalid = 1,
    Blocked = 2
};

// What a clan may be called. Lengths count UTF-16 units.
namespace ClanNames
{
constexpr std::int32_t NameMin = 3;
constexpr std::int32_t NameMax = 16;
constexpr std::int32_t TagMin = 3;
constexpr std::int32_t TagMax = 4;
constexpr std::u32string_view TurkishLetters = U"ÇçĞğİıÖöŞşÜü";

[[nodiscard]] ClanNameVerdict JudgeName(std::string_view name);
[[nodiscard]] ClanNameVerdict JudgeTag(std::string_view tag);
[[nodiscard]] bool IsLetterOrDigit(char32_t c);
[[nodiscard]] bool IsBlocked(std::string_view text);
[[nodiscard]] std::string NickFold(std::string_view text); // lower case, all kinds of i alike, '_' for spaces
[[nodiscard]] std::string Fold(std::string_view text);     // and the Turkish letters as plain ones
}
}
