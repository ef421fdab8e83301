#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

// Composite formatting without a locale: Format("{0} / {1:0.0}", a, b). Arguments may be used in any order and more
// than once, {0,-10} pads to the right of the value and {0,10} to the left, {{ and }} are braces. What a player wrote
// is always an argument, never a pattern.
//
// Number formats: "0" and "#" digits with ".", "," groups of three, positive;negative;zero sections with any text
// around the digits, and the named ones "D3", "F2", "N0", "X8", "x16". Decimals are rounded half away from zero on the
// shortest decimal text of the value.
namespace Tornik
{
// The shortest text that reads back as the same value: 3, 85.5, 1E-05.
[[nodiscard]] std::string ToText(float value);
[[nodiscard]] std::string ToText(double value);
[[nodiscard]] std::string ToText(std::int64_t value);
[[nodiscard]] std::string FormatNumber(double value, std::string_view format);
[[nodiscard]] std::string FormatNumber(float value, std::string_view format);
[[nodiscard]] std::string FormatNumber(std::int64_t value, std::string_view format);

class FormatArgument
{
public:
    template <typename T>
    requires std::is_integral_v<T> FormatArgument(T value)
        : _kind(std::is_same_v<T, bool> ? Kind::Bool : Kind::Integer), _integer(static_cast<std::int64_t>(value))
    {
    }
    FormatArgument(float value) : _kind(Kind::Single), _single(value) {}
    FormatArgument(double value) : _kind(Kind::Double), _double(value) {}
    FormatArgument(std::string_view text) : _kind(Kind::Text), _text(text) {}
    FormatArgument(const std::string& text) : _kind(Kind::Text), _text(text) {}
    FormatArgument(const char* text) : _kind(Kind::Text), _text(text ? text : "") {}

    [[nodiscard]] std::string Formatted(std::string_view format) const;

private:
    enum class Kind : std::uint8_t
    {
        Bool,
        Integer,
        Single,
        Double,
        Text
    };

    Kind _kind;
    std::int64_t _integer = 0;
    float _single = 0;
    double _double = 0;
    std::string_view _text;
};

// A placeholder without an argument, or a brace without its partner, raises FormatError.
[[nodiscard]] std::string FormatWith(std::string_view pattern, std::span<const FormatArgument> arguments);

template <typename... Arguments>
[[nodiscard]] std::string Format(std::string_view pattern, const Arguments&... arguments)
{
    if constexpr (sizeof...(Arguments) == 0)
        return FormatWith(pattern, {});
    else
    {
        const FormatArgument list[] = {FormatArgument(arguments)...};
        return FormatWith(pattern, list);
    }
}
}
