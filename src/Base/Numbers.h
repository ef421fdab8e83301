#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

// Rounding and narrowing under their own names, because the game uses several kinds on purpose.
// A value that doesn't fit the result saturates; NaN becomes 0.
namespace Tornik
{
template <typename To, typename From>
[[nodiscard]] constexpr To Saturate(From value)
{
    using Limits = std::numeric_limits<To>;
    if constexpr (std::is_floating_point_v<From>)
    {
        if (value != value)
            return 0;
        // The limits as powers of two: the largest integer itself may not be exact in the source type.
        const From above = static_cast<From>(Limits::max() / 2 + 1) * 2;
        if (value >= above)
            return Limits::max();
        if (value <= static_cast<From>(Limits::min()))
            return Limits::min();
        return static_cast<To>(value);
    }
    else
    {
        if constexpr (std::is_signed_v<From>)
        {
            if constexpr (std::is_signed_v<To>)
            {
                if (value < static_cast<std::int64_t>(Limits::min()))
                    return Limits::min();
            }
            else if (value < 0)
                return 0;
        }
        if (value > 0 && static_cast<std::uint64_t>(value) > static_cast<std::uint64_t>(Limits::max()))
            return Limits::max();
        return static_cast<To>(value);
    }
}

[[nodiscard]] constexpr std::int32_t TruncateToInt(float value)
{
    return Saturate<std::int32_t>(value);
}
[[nodiscard]] constexpr std::int32_t TruncateToInt(double value)
{
    return Saturate<std::int32_t>(value);
}
[[nodiscard]] constexpr std::int64_t TruncateToInt64(double value)
{
    return Saturate<std::int64_t>(value);
}

[[nodiscard]] inline std::int32_t FloorToInt(float value)
{
    return TruncateToInt(std::floor(value));
}
[[nodiscard]] inline std::int32_t FloorToInt(double value)
{
    return TruncateToInt(std::floor(value));
}
[[nodiscard]] inline std::int32_t CeilToInt(float value)
{
    return TruncateToInt(std::ceil(value));
}
[[nodiscard]] inline std::int32_t CeilToInt(double value)
{
    return TruncateToInt(std::ceil(value));
}

// Halves go to the even neighbour. Independent of the floating-point environment.
[[nodiscard]] inline double RoundHalfEven(double value)
{
    const double below = std::floor(value);
    const double part = value - below;
    if (part < 0.5)
        return below;
    if (part > 0.5)
        return below + 1.0;
    return std::fmod(below, 2.0) == 0.0 ? below : below + 1.0;
}
[[nodiscard]] inline float RoundHalfEven(float value)
{
    return static_cast<float>(RoundHalfEven(static_cast<double>(value)));
}
[[nodiscard]] inline std::int32_t RoundHalfEvenToInt(double value)
{
    return TruncateToInt(RoundHalfEven(value));
}

// Halves go away from zero.
[[nodiscard]] inline double RoundAwayFromZero(double value)
{
    return std::round(value);
}
[[nodiscard]] inline float RoundAwayFromZero(float value)
{
    return std::round(value);
}
[[nodiscard]] inline std::int32_t RoundAwayFromZeroToInt(double value)
{
    return TruncateToInt(std::round(value));
}

// Integer division towards minus infinity, and the remainder that goes with it (0 <= r < divisor for divisor > 0).
template <typename T>
[[nodiscard]] constexpr T FloorDivide(T value, T divisor)
{
    const T quotient = value / divisor;
    return value % divisor != 0 && (value < 0) != (divisor < 0) ? quotient - 1 : quotient;
}
template <typename T>
[[nodiscard]] constexpr T FloorRemainder(T value, T divisor)
{
    const T remainder = value % divisor;
    return remainder != 0 && (remainder < 0) != (divisor < 0) ? remainder + divisor : remainder;
}

// Sums, differences and products that stay at the end of the range instead of wrapping.
template <typename T>
[[nodiscard]] constexpr T SaturatingAdd(T a, T b)
{
    T sum{};
    if (!__builtin_add_overflow(a, b, &sum))
        return sum;
    return a < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}
template <typename T>
[[nodiscard]] constexpr T SaturatingSubtract(T a, T b)
{
    T difference{};
    if (!__builtin_sub_overflow(a, b, &difference))
        return difference;
    return a < b ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}
template <typename T>
[[nodiscard]] constexpr T SaturatingMultiply(T a, T b)
{
    T product{};
    if (!__builtin_mul_overflow(a, b, &product))
        return product;
    return (a < 0) != (b < 0) ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}
}
