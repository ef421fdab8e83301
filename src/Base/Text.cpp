/*
 * Turns UTF-8 into code points or UTF-16 units and back, and builds measuring, comparing, case
 * mapping, trimming and number parsing on that. Most functions read through ForEach and write
 * through AppendCodePoint, so broken input comes out as U+FFFD instead of stopping them. Split,
 * Join and Replace work on the bytes as they are and mend nothing. No state is kept between calls.
 */
#include "Base/Text.h"

#include <charconv>
#include <cmath>
#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace Tornik::Text
{
namespace
{
constexpr char32_t Replacement = 0xFFFD;

// Calls `use` with every code point; broken UTF-8 gives U+FFFD.
template <typename Use>
void ForEach(std::string_view text, Use&& use)
{
    const auto* data = reinterpret_cast<const std::uint8_t*>(text.data());
    const auto length = static_cast<std::int32_t>(text.size());
    for (std::int32_t i = 0; i < length;)
    {
        UChar32 c = 0;
        // Moves `i` past what it read, broken bytes included, and leaves `c` negative for those;
        // the loop needs no step of its own.
        U8_NEXT(data, i, length, c);
        use(c < 0 ? Replacement : static_cast<char32_t>(c));
    }
}

// One code point in, one out, so a mapping that needs two letters can't be made here; CaseOf can
// do that.
template <typename Map>
std::string Mapped(std::string_view text, Map&& map)
{
    std::string result;
    result.reserve(text.size());
    ForEach(text, [&](char32_t c) { AppendCodePoint(result, map(c)); });
    return result;
}

// Maps the string as a whole by the rules of the locale, so the result may have another length
// than the text.
std::string CaseOf(std::string_view text, const icu::Locale& locale, bool upper)
{
    auto string = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<std::int32_t>(text.size())));
    upper ? string.toUpper(locale) : string.toLower(locale);
    std::string result;
    string.toUTF8String(result);
    return result;
}

char32_t Upper(char32_t c)
{
    return static_cast<char32_t>(u_toupper(static_cast<UChar32>(c)));
}

template <typename Number>
std::optional<Number> ParseWhole(std::string_view text)
{
    while (!text.empty() && IsWhiteSpace(static_cast<unsigned char>(text.front())))
        text.remove_prefix(1);
    while (!text.empty() && IsWhiteSpace(static_cast<unsigned char>(text.back())))
        text.remove_suffix(1);
    // from_chars takes a minus but no plus, so the plus is dropped here. Without the second check
    // "+-5" would pass as -5.
    if (!text.empty() && text.front() == '+')
    {
        text.remove_prefix(1);
        if (!text.empty() && text.front() == '-')
            return {};
    }
    Number value{};
    const auto end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    // The number must reach the end of the text: "12a" stops at the 'a' and gives none, as does a
    // value out of range.
    if (error != std::errc() || stop != end || text.empty())
        return {};
    return value;
}
}

void AppendCodePoint(std::string& text, char32_t codePoint)
{
    // The macro below checks nothing, so surrogates and values beyond Unicode have to be replaced
    // before it. Four bytes hold whatever is left.
    if (codePoint > 0x10FFFF || (codePoint >= 0xD800 && codePoint < 0xE000))
        codePoint = Replacement;
    char bytes[4];
    std::int32_t length = 0;
    U8_APPEND_UNSAFE(bytes, length, codePoint);
    text.append(bytes, static_cast<std::size_t>(length));
}

std::u16string ToUtf16(std::string_view text)
{
    std::u16string units;
    // Enough for the whole result: no code point takes more units than it has bytes in UTF-8.
    units.reserve(text.size());
    ForEach(text,
            [&](char32_t c)
            {
                if (c < 0x10000)
                    units += static_cast<char16_t>(c);
                else
                {
                    units += static_cast<char16_t>(U16_LEAD(c));
                    units += static_cast<char16_t>(U16_TRAIL(c));
                }
            });
    return units;
}

std::string FromUtf16(std::u16string_view text)
{
    std::string result;
    result.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i)
    {
        char32_t c = text[i];
        // Only a lead with a trail right after it makes one code point, and `++i` skips that
        // trail. A lone half goes on as it is and becomes U+FFFD in AppendCodePoint.
        if (U16_IS_LEAD(c) && i + 1 < text.size() && U16_IS_TRAIL(text[i + 1]))
            c = static_cast<char32_t>(U16_GET_SUPPLEMENTARY(c, text[++i]));
        AppendCodePoint(result, c);
    }
    return result;
}

std::u32string CodePoints(std::string_view text)
{
    std::u32string result;
    ForEach(text, [&](char32_t c) { result += c; });
    return result;
}

int Length16(std::string_view text)
{
    int units = 0;
    ForEach(text, [&](char32_t c) { units += c < 0x10000 ? 1 : 2; });
    return units;
}

// With 2 units, 'a' U+1F600 'b' gives "a": the pair would bring the length to 3, and 'b' is then
// refused too, though it alone would have fitted.
std::string Cut16(std::string_view text, int units)
{
    std::string result;
    int length = 0;
    ForEach(text,
            [&](char32_t c)
            {
                length += c < 0x10000 ? 1 : 2;
                if (length <= units)
                    AppendCodePoint(result, c);
                else
                    length = units; // nothing after the first character that doesn't fit
            });
    return result;
}

// Differs from the order of the UTF-8 bytes: U+1F600 starts with the unit D83D and so comes before
// U+FF01.
int Compare16(std::string_view a, std::string_view b)
{
    return ToUtf16(a).compare(ToUtf16(b));
}

std::uint32_t Hash16(std::string_view text)
{
    std::uint32_t hash = 2166136261u;
    // Takes each 16-bit unit in one step, not as two bytes, so a byte-wise FNV-1a gives other
    // values. The product wraps at 32 bits.
    for (const char16_t unit : ToUtf16(text))
        hash = (hash ^ unit) * 16777619u;
    return hash;
}

std::string ToUpperInvariant(std::string_view text)
{
    return Mapped(text, Upper);
}
std::string ToLowerInvariant(std::string_view text)
{
    return Mapped(text, [](char32_t c) { return static_cast<char32_t>(u_tolower(static_cast<UChar32>(c))); });
}
std::string ToUpperTurkish(std::string_view text)
{
    return CaseOf(text, icu::Locale("tr"), true);
}
std::string ToLowerTurkish(std::string_view text)
{
    return CaseOf(text, icu::Locale("tr"), false);
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b)
{
    return ToUpperInvariant(a) == ToUpperInvariant(b);
}
// An empty part is found in every text.
bool ContainsIgnoreCase(std::string_view text, std::string_view part)
{
    return ToUpperInvariant(text).find(ToUpperInvariant(part)) != std::string::npos;
}

bool IsWhiteSpace(char32_t c)
{
    return c == 0x85 || u_isUWhiteSpace(static_cast<UChar32>(c));
}
bool IsControl(char32_t c)
{
    return u_charType(static_cast<UChar32>(c)) == U_CONTROL_CHAR;
}
bool IsFormatCharacter(char32_t c)
{
    return u_charType(static_cast<UChar32>(c)) == U_FORMAT_CHAR;
}
bool IsLetter(char32_t c)
{
    return u_isalpha(static_cast<UChar32>(c));
}
bool IsDigit(char32_t c)
{
    return u_isdigit(static_cast<UChar32>(c));
}
bool IsBlank(std::string_view text)
{
    bool blank = true;
    ForEach(text, [&](char32_t c) { blank = blank && IsWhiteSpace(c); });
    return blank;
}

// Goes by code points, so that a blank of several bytes is removed whole. Text of blanks only
// gives an empty string.
std::string Trim(std::string_view text)
{
    const std::u32string points = CodePoints(text);
    std::size_t first = 0;
    std::size_t last = points.size();
    while (first < last && IsWhiteSpace(points[first]))
        ++first;
    while (last > first && IsWhiteSpace(points[last - 1]))
        --last;
    std::string result;
    for (std::size_t i = first; i < last; ++i)
        AppendCodePoint(result, points[i]);
    return result;
}

// Always gives one part more than there are separators: "a,,b" makes three, the middle one empty,
// and an empty text makes one empty part.
std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    for (;;)
    {
        const auto end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos)
            return parts;
        text.remove_prefix(end + 1);
    }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator)
{
    std::string result;
    for (std::size_t i = 0; i < parts.size(); ++i)
    {
        if (i > 0)
            result += separator;
        result += parts[i];
    }
    return result;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with)
{
    std::string result;
    for (;;)
    {
        // An empty `what` would be found at the front for ever, so it counts as not found and the
        // text comes back unchanged. What was put in isn't searched again.
        const auto found = what.empty() ? std::string_view::npos : text.find(what);
        result += text.substr(0, found);
        if (found == std::string_view::npos)
            return result;
        result += with;
        text.remove_prefix(found + what.size());
    }
}

std::optional<std::int32_t> ParseInt(std::string_view text)
{
    return ParseWhole<std::int32_t>(text);
}
std::optional<std::int64_t> ParseInt64(std::string_view text)
{
    return ParseWhole<std::int64_t>(text);
}
std::optional<double> ParseDouble(std::string_view text)
{
    if (const auto number = ParseWhole<double>(text))
        return number;
    // What is too small to tell from 0 is 0.
    const auto wide = ParseWhole<long double>(text);
    return wide && std::abs(*wide) < 1 ? std::optional(0.0) : std::nullopt;
}
}
