#include "Base/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <vector>

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Tornik
{
namespace
{
// A value as decimal digits: 0.d1d2d3… times ten to the Exponent. Zero has no digits.
struct Decimal
{
    bool Negative = false;
    std::string Digits;
    int Exponent = 0;

    // Keeps `decimals` digits behind the point; a half goes away from zero.
    void Round(int decimals)
    {
        const int keep = Exponent + decimals;
        if (keep >= static_cast<int>(Digits.size()))
            return;
        const bool up = keep >= 0 && Digits[static_cast<std::size_t>(keep)] >= '5';
        Digits.resize(static_cast<std::size_t>(std::max(keep, 0)));
        if (up)
        {
            int i = keep - 1;
            while (i >= 0 && Digits[static_cast<std::size_t>(i)] == '9')
                Digits[static_cast<std::size_t>(i--)] = '0';
            if (i >= 0)
                ++Digits[static_cast<std::size_t>(i)];
            else
            {
                Digits.insert(0, 1, '1');
                ++Exponent;
            }
        }
        while (!Digits.empty() && Digits.back() == '0')
            Digits.pop_back();
    }

    [[nodiscard]] char At(int place) const // place 0 is the first digit behind the point, -1 the ones
    {
        const int index = place + Exponent;
        return index >= 0 && index < static_cast<int>(Digits.size()) ? Digits[static_cast<std::size_t>(index)] : '0';
    }
    [[nodiscard]] int WholeDigits() const { return Digits.empty() ? 0 : std::max(Exponent, 0); }
    [[nodiscard]] int Decimals() const
    {
        return Digits.empty() ? 0 : std::max(static_cast<int>(Digits.size()) - Exponent, 0);
    }
};

template <typename Number>
Decimal ToDecimal(Number value)
{
    char text[64];
    std::to_chars_result end;
    if constexpr (std::is_integral_v<Number>)
        end = std::to_chars(text, text + sizeof text, value);
    else
        end = std::to_chars(text, text + sizeof text, value, std::chars_format::scientific);
    std::string_view rest(text, static_cast<std::size_t>(end.ptr - text));
    Decimal result;
    if (!rest.empty() && rest.front() == '-')
    {
        result.Negative = true;
        rest.remove_prefix(1);
    }
    int exponent = 0;
    if (const auto e = rest.find('e'); e != std::string_view::npos)
    {
        auto digits = rest.substr(e + 1);
        if (digits.front() == '+')
            digits.remove_prefix(1);
        std::from_chars(digits.data(), digits.data() + digits.size(), exponent);
        rest = rest.substr(0, e);
        exponent += 1;
    }
    else
        exponent = static_cast<int>(rest.size());
    for (const char c : rest)
        if (c != '.')
            result.Digits += c;
    const auto leading = result.Digits.find_first_not_of('0');
    if (leading == std::string::npos)
        return {result.Negative, "", 0};
    result.Digits.erase(0, leading);
    result.Exponent = exponent - static_cast<int>(leading);
    while (result.Digits.back() == '0')
        result.Digits.pop_back();
    return result;
}

std::string Fixed(const Decimal& value, int minWhole, int minDecimals, int maxDecimals, bool grouped)
{
    std::string text;
    const int whole = std::max(value.WholeDigits(), minWhole);
    for (int i = whole; i > 0; --i)
    {
        text += value.At(-i);
        if (grouped && i > 1 && (i - 1) % 3 == 0)
            text += ',';
    }
    const int decimals = std::clamp(value.Decimals(), minDecimals, maxDecimals);
    if (decimals > 0)
        text += '.';
    for (int i = 0; i < decimals; ++i)
        text += value.At(i);
    return text;
}

// A pattern cut into what stands before, inside and behind the digits.
struct Section
{
    std::string Before, After;
    int MinWhole = 0, MinDecimals = 0, MaxDecimals = 0;
    bool Grouped = false, HasDigits = false;

    explicit Section(std::string_view pattern)
    {
        bool decimals = false;
        for (const char c : pattern)
        {
            if (c == '0' || c == '#')
            {
                HasDigits = true;
                if (decimals)
                {
                    ++MaxDecimals;
                    if (c == '0')
                        MinDecimals = MaxDecimals;
                }
                else if (c == '0' || MinWhole > 0)
                    ++MinWhole;
            }
            else if (c == '.' && !decimals)
                decimals = true;
            else if (c == ',' && HasDigits)
                Grouped = true;
            else
                (HasDigits ? After : Before) += c;
        }
    }
};

std::vector<std::string_view> Sections(std::string_view pattern)
{
    std::vector<std::string_view> sections;
    for (auto end = pattern.find(';'); end != std::string_view::npos; end = pattern.find(';'))
    {
        sections.push_back(pattern.substr(0, end));
        pattern.remove_prefix(end + 1);
    }
    sections.push_back(pattern);
    return sections;
}

std::string Custom(Decimal value, std::string_view pattern)
{
    const auto sections = Sections(pattern);
    const auto rounded = [&](std::string_view text)
    {
        const Section section(text);
        Decimal result = value;
        result.Round(section.MaxDecimals);
        return std::pair{section, result};
    };
    const auto write = [](const Section& section, const Decimal& number)
    {
        const std::string digits = section.HasDigits ? Fixed(number, section.MinWhole, section.MinDecimals,
                                                             section.MaxDecimals, section.Grouped)
                                                     : "";
        return section.Before + digits + section.After;
    };

    const bool ownNegative = value.Negative && sections.size() > 1 && !sections[1].empty();
    const auto [section, number] = rounded(ownNegative ? sections[1] : sections[0]);
    if (number.Digits.empty())
    {
        if (sections.size() > 2 && !sections[2].empty())
            return write(Section(sections[2]), number);
        return write(Section(sections[0]), number);
    }
    return (value.Negative && !ownNegative ? "-" : "") + write(section, number);
}

std::string HexText(std::uint64_t value, int digits, bool upper)
{
    char text[17];
    const auto end = std::to_chars(text, text + 16, value, 16);
    std::string result(text, end.ptr);
    if (static_cast<int>(result.size()) < digits)
        result.insert(0, static_cast<std::size_t>(digits) - result.size(), '0');
    if (upper)
        for (char& c : result)
            c = c >= 'a' ? static_cast<char>(c - 'a' + 'A') : c;
    return result;
}

// "F2", "N0", "D3": a letter with up to two digits. None for a custom pattern.
struct Named
{
    char Letter = 0;
    int Precision = -1;

    explicit Named(std::string_view format)
    {
        if (format.empty() || format.size() > 3 ||
            std::string_view("FfNnDdXx").find(format[0]) == std::string_view::npos)
            return;
        int precision = -1;
        if (format.size() > 1)
        {
            const auto end = format.data() + format.size();
            if (std::from_chars(format.data() + 1, end, precision).ptr != end)
                return;
        }
        Letter = format[0];
        Precision = precision;
    }
};

template <typename Number>
std::string NumberText(Number value, std::string_view format)
{
    if constexpr (std::is_floating_point_v<Number>)
    {
        if (!std::isfinite(value))
            return std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
    }
    if (format.empty())
        return ToText(value);
    const Named named(format);
    switch (named.Letter)
    {
    case 0:
        return Custom(ToDecimal(value), format);
    case 'X':
    case 'x':
        if constexpr (std::is_integral_v<Number>)
            return HexText(static_cast<std::uint64_t>(value), named.Precision, named.Letter == 'X');
        throw FormatError("hexadecimal digits are for integers");
    case 'D':
    case 'd':
    {
        const Decimal number = ToDecimal(value);
        return (number.Negative ? "-" : "") + Fixed(number, std::max(named.Precision, 1), 0, 0, false);
    }
    default:
    {
        const bool grouped = named.Letter == 'N' || named.Letter == 'n';
        const int decimals = named.Precision < 0 ? 2 : named.Precision;
        Decimal number = ToDecimal(value);
        number.Round(decimals);
        return (number.Negative && !number.Digits.empty() ? "-" : "") + Fixed(number, 1, decimals, decimals, grouped);
    }
    }
}

template <typename Number>
std::string Shortest(Number value)
{
    if (!std::isfinite(value))
        return NumberText(value, "0");
    const Decimal number = ToDecimal(value);
    const std::string sign = number.Negative && !number.Digits.empty() ? "-" : "";
    constexpr int largest = std::is_same_v<Number, float> ? 7 : 15;
    if (number.Digits.empty() || (number.Exponent > -4 && number.Exponent <= largest))
        return sign + Fixed(number, 1, 0, 400, false);
    std::string text = sign + number.Digits.substr(0, 1);
    if (number.Digits.size() > 1)
        text += "." + number.Digits.substr(1);
    const int exponent = number.Exponent - 1;
    const std::string power = std::to_string(std::abs(exponent));
    return text + (exponent < 0 ? "E-" : "E+") + (power.size() < 2 ? "0" : "") + power;
}
}

std::string ToText(float value)
{
    return Shortest(value);
}
std::string ToText(double value)
{
    return Shortest(value);
}
std::string ToText(std::int64_t value)
{
    return std::to_string(value);
}
std::string FormatNumber(double value, std::string_view format)
{
    return NumberText(value, format);
}
std::string FormatNumber(float value, std::string_view format)
{
    return NumberText(value, format);
}
std::string FormatNumber(std::int64_t value, std::string_view format)
{
    return NumberText(value, format);
}

std::string FormatArgument::Formatted(std::string_view format) const
{
    switch (_kind)
    {
    case Kind::Bool:
        return _integer != 0 ? "True" : "False";
    case Kind::Integer:
        return FormatNumber(_integer, format);
    case Kind::Single:
        return FormatNumber(_single, format);
    case Kind::Double:
        return FormatNumber(_double, format);
    default:
        return std::string(_text);
    }
}

std::string FormatWith(std::string_view pattern, std::span<const FormatArgument> arguments)
{
    std::string result;
    result.reserve(pattern.size() + arguments.size() * 8);
    for (std::size_t i = 0; i < pattern.size(); ++i)
    {
        const char c = pattern[i];
        const bool doubled = i + 1 < pattern.size() && pattern[i + 1] == c;
        if ((c != '{' && c != '}') || doubled)
        {
            result += c;
            i += c == '{' || c == '}' ? 1 : 0;
            continue;
        }
        const auto close = pattern.find('}', i);
        if (c == '}' || close == std::string_view::npos)
            throw FormatError("a brace without its partner in \"" + std::string(pattern) + "\"");
        const std::string_view item = pattern.substr(i + 1, close - i - 1);
        const auto colon = item.find(':');
        const std::string_view place = item.substr(0, colon);
        const auto comma = place.find(',');
        const auto index = Text::ParseInt(place.substr(0, comma));
        const auto width = comma == std::string_view::npos ? 0 : Text::ParseInt(place.substr(comma + 1));
        if (!index || !width || *index < 0 || *index >= static_cast<int>(arguments.size()))
            throw FormatError("no argument for {" + std::string(item) + "} in \"" + std::string(pattern) + "\"");
        const std::string text = arguments[static_cast<std::size_t>(*index)].Formatted(
            colon == std::string_view::npos ? "" : item.substr(colon + 1));
        const int missing = std::abs(*width) - Text::Length16(text);
        const std::string padding(static_cast<std::size_t>(std::max(missing, 0)), ' ');
        result += *width < 0 ? text + padding : padding + text;
        i = close;
    }
    return result;
}
}
