#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Text is UTF-8 in std::string. Every length, cut and order that the game promises to players, peers and files counts
// UTF-16 units, so these functions do; never size(). Nothing here depends on the C locale.
namespace Tornik::Text
{
[[nodiscard]] std::u16string ToUtf16(std::string_view text);
// A surrogate without its partner becomes U+FFFD: this is the one place where such text is mended.
[[nodiscard]] std::string FromUtf16(std::u16string_view text);
void AppendCodePoint(std::string& text, char32_t codePoint);
[[nodiscard]] std::u32string CodePoints(std::string_view text);

[[nodiscard]] int Length16(std::string_view text);
// The first `units` units at the most; a pair that the cut would split is left out whole.
[[nodiscard]] std::string Cut16(std::string_view text, int units);
// Ordinal order by unit: below 0, 0 or above 0.
[[nodiscard]] int Compare16(std::string_view a, std::string_view b);
// FNV-1a with 32 bits over the units.
[[nodiscard]] std::uint32_t Hash16(std::string_view text);

[[nodiscard]] std::string ToUpperInvariant(std::string_view text);
[[nodiscard]] std::string ToLowerInvariant(std::string_view text);
[[nodiscard]] std::string ToUpperTurkish(std::string_view text); // i is İ, ı is I
[[nodiscard]] std::string ToLowerTurkish(std::string_view text); // I is ı, İ is i
// Ordinal, each character folded to its invariant upper case.
[[nodiscard]] bool EqualsIgnoreCase(std::string_view a, std::string_view b);
[[nodiscard]] bool ContainsIgnoreCase(std::string_view text, std::string_view part);

[[nodiscard]] bool IsWhiteSpace(char32_t c);
[[nodiscard]] bool IsControl(char32_t c);
[[nodiscard]] bool IsFormatCharacter(char32_t c); // general category Cf
[[nodiscard]] bool IsLetter(char32_t c);
[[nodiscard]] bool IsDigit(char32_t c);            // decimal digits of every script
[[nodiscard]] bool IsBlank(std::string_view text); // empty or white space only

[[nodiscard]] std::string Trim(std::string_view text);
[[nodiscard]] std::vector<std::string> Split(std::string_view text, char separator);
[[nodiscard]] std::string Join(const std::vector<std::string>& parts, std::string_view separator);
[[nodiscard]] std::string Replace(std::string_view text, std::string_view what, std::string_view with);

// Whole-text parses: blanks around the number and a sign are allowed, anything else gives none.
[[nodiscard]] std::optional<std::int32_t> ParseInt(std::string_view text);
[[nodiscard]] std::optional<std::int64_t> ParseInt64(std::string_view text);
[[nodiscard]] std::optional<double> ParseDouble(std::string_view text);
}
