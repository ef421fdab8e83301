/*
 * Supplies the value types and scalar helpers that the maths of this layer is built from. All of
 * them are plain aggregates, so they copy freely, and most functions are constexpr; those that
 * need a square root or a power are only inline. Interpolation goes through Clamp01 and therefore
 * never runs past its ends. Colours stay in sRGB floats until ToLinear prepares them for light
 * calculations or ToColor32 packs them into bytes.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "Base/Numbers.h"

// Vectors, colours and small scalar helpers of everything that is seen. The race itself never uses these: its angles go
// through Core's own tables.
namespace Tornik
{
struct Vec2
{
    float X = 0;
    float Y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {X + o.X, Y + o.Y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {X - o.X, Y - o.Y}; }
    constexpr Vec2 operator-() const { return {-X, -Y}; }
    constexpr Vec2 operator*(float s) const { return {X * s, Y * s}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr bool operator==(const Vec2&) const = default;
};

struct Vec3
{
    float X = 0;
    float Y = 0;
    float Z = 0;

    constexpr Vec3 operator+(Vec3 o) const { return {X + o.X, Y + o.Y, Z + o.Z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {X - o.X, Y - o.Y, Z - o.Z}; }
    constexpr Vec3 operator-() const { return {-X, -Y, -Z}; }
    constexpr Vec3 operator*(float s) const { return {X * s, Y * s, Z * s}; }
    // Component by component, as for a scale along each axis; Dot and Cross are the other
    // products.
    constexpr Vec3 operator*(Vec3 o) const { return {X * o.X, Y * o.Y, Z * o.Z}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
    // Compares exactly, without tolerance. That suits a test against the zero vector Normalized
    // returns, but rarely two computed positions.
    constexpr bool operator==(const Vec3&) const = default;

    static constexpr Vec3 Up() { return {0, 1, 0}; }
    static constexpr Vec3 Right() { return {1, 0, 0}; }
    static constexpr Vec3 Forward() { return {0, 0, 1}; }
    static constexpr Vec3 One() { return {1, 1, 1}; }
};
constexpr Vec3 operator*(float s, Vec3 v)
{
    return v * s;
}
constexpr Vec2 operator*(float s, Vec2 v)
{
    return v * s;
}

struct Vec4
{
    float X = 0;
    float Y = 0;
    float Z = 0;
    // With W at 0 a matrix leaves its translation out, as for a direction; a point needs W = 1.
    float W = 0;

    constexpr Vec4 operator+(Vec4 o) const { return {X + o.X, Y + o.Y, Z + o.Z, W + o.W}; }
    constexpr Vec4 operator*(float s) const { return {X * s, Y * s, Z * s, W * s}; }
    constexpr bool operator==(const Vec4&) const = default;
};

[[nodiscard]] constexpr float Dot(Vec2 a, Vec2 b)
{
    return a.X * b.X + a.Y * b.Y;
}
[[nodiscard]] constexpr float Dot(Vec3 a, Vec3 b)
{
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z;
}
// In the left-handed world: the outward normal of a face whose corners a, b, c run clockwise as seen is Cross(b - a, c
// - a).
[[nodiscard]] constexpr Vec3 Cross(Vec3 a, Vec3 b)
{
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
[[nodiscard]] inline float Length(Vec2 v)
{
    return std::sqrt(Dot(v, v));
}
[[nodiscard]] inline float Length(Vec3 v)
{
    return std::sqrt(Dot(v, v));
}
// Zero stays zero.
[[nodiscard]] inline Vec3 Normalized(Vec3 v)
{
    const float length = Length(v);
    // Anything up to 1e-5 long counts as zero, which avoids dividing by nearly nothing. Callers
    // can detect the case by comparing with Vec3{}, as LookRotation does.
    return length > 1e-5f ? v * (1.0f / length) : Vec3{};
}

[[nodiscard]] constexpr float Clamp01(float t)
{
    return t < 0 ? 0.0f : t > 1 ? 1.0f : t;
}
[[nodiscard]] constexpr float Lerp(float a, float b, float t)
{
    // The clamp rules out extrapolation: Lerp(2, 6, 1.5) is 6, not 8.
    return a + (b - a) * Clamp01(t);
}
[[nodiscard]] constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t)
{
    return a + (b - a) * Clamp01(t);
}
[[nodiscard]] constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t)
{
    return a + (b - a) * Clamp01(t);
}
[[nodiscard]] constexpr float InverseLerp(float a, float b, float value)
{
    // Equal ends would divide by zero, so they give 0. Descending ranges work too: from 10 to 0,
    // the value 7.5 gives 0.25.
    return a == b ? 0.0f : Clamp01((value - a) / (b - a));
}
// Lands exactly on the target.
[[nodiscard]] constexpr float MoveTowards(float value, float target, float step)
{
    // From 9 towards 10 with a step of 2, min stops at 10. The step must not be negative, or the
    // value moves away from its target.
    return value < target ? std::min(value + step, target) : std::max(value - step, target);
}
[[nodiscard]] constexpr float SmoothStep(float t)
{
    t = Clamp01(t);
    // The slope is 0 at both ends, so motion starts and stops gently: 0.25 gives 0.15625.
    return t * t * (3 - 2 * t);
}
[[nodiscard]] constexpr float SmootherStep(float t)
{
    t = Clamp01(t);
    // Here the second derivative is 0 at the ends as well. Noise blends its cells with this, so no
    // creases show where they meet.
    return t * t * t * (t * (t * 6 - 15) + 10);
}

constexpr float Pi = 3.14159265f;
constexpr float Radians = Pi / 180; // times degrees
constexpr float Degrees = 180 / Pi; // times radians

// What a person would write in a style sheet: sRGB, alpha not multiplied in. The renderer turns it into linear light.
struct Color
{
    float R = 0;
    float G = 0;
    float B = 0;
    float A = 1;

    // Scales alpha along with the rest: White() * 0.5f is also half transparent. Follow with
    // WithAlpha to keep the opacity.
    constexpr Color operator*(float s) const { return {R * s, G * s, B * s, A * s}; }
    constexpr Color operator*(Color o) const { return {R * o.R, G * o.G, B * o.B, A * o.A}; }
    constexpr bool operator==(const Color&) const = default;

    // 0xFFE094 and, with alpha, FromHex(0xFFE094, 0.5f).
    static constexpr Color FromHex(std::uint32_t rgb, float alpha = 1)
    {
        // The shift binds before the mask, so each channel is cut to one byte and bits above the
        // lowest 24 are ignored. 0xFFE094 splits into 255, 224 and 148, giving about 1, 0.878 and
        // 0.580.
        return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
                static_cast<float>(rgb & 255) / 255, alpha};
    }
    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    [[nodiscard]] constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
};
[[nodiscard]] constexpr Color Lerp(Color a, Color b, float t)
{
    t = Clamp01(t);
    // Blends the stored sRGB values directly, not linear light.
    return {a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t};
}
[[nodiscard]] inline float SrgbToLinear(float c)
{
    // The sRGB curve is a straight line near black and a power above it; 0.04045 is where the
    // pieces meet.
    return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f);
}
[[nodiscard]] inline Color ToLinear(Color c)
{
    // Alpha is coverage rather than light, so it passes through unchanged.
    return {SrgbToLinear(c.R), SrgbToLinear(c.G), SrgbToLinear(c.B), c.A};
}

// Four bytes in memory order red, green, blue, alpha, as vertex colours and pictures keep them.
struct Color32
{
    // Defaults to opaque white, which leaves a colour multiplied by it unchanged, whereas Color
    // defaults to opaque black.
    std::uint8_t R = 255;
    std::uint8_t G = 255;
    std::uint8_t B = 255;
    std::uint8_t A = 255;

    constexpr bool operator==(const Color32&) const = default;
};
[[nodiscard]] inline Color32 ToColor32(Color c)
{
    // Clamping before the conversion keeps the number within 0 to 255; a channel of 1.2 would
    // otherwise not fit the byte.
    const auto byte = [](float v)
    { return static_cast<std::uint8_t>(RoundHalfEvenToInt(static_cast<double>(Clamp01(v) * 255))); };
    return {byte(c.R), byte(c.G), byte(c.B), byte(c.A)};
}

// y grows downwards on the screen, upwards elsewhere. Left and top belong to it, right and bottom don't.
struct Rect
{
    float X = 0;
    float Y = 0;
    float Width = 0;
    float Height = 0;

    [[nodiscard]] constexpr float Right() const { return X + Width; }
    [[nodiscard]] constexpr float Bottom() const { return Y + Height; }
    [[nodiscard]] constexpr Vec2 Center() const { return {X + Width / 2, Y + Height / 2}; }
    [[nodiscard]] constexpr bool Contains(Vec2 p) const
    {
        // Of two rectangles side by side, only the right one contains a point on the shared edge,
        // so no point belongs to both.
        return p.X >= X && p.X < Right() && p.Y >= Y && p.Y < Bottom();
    }
    [[nodiscard]] constexpr bool Overlaps(const Rect& o) const
    {
        // Strict comparisons mean that touching is not overlapping: spans 0 to 10 and 10 to 20
        // fail at 10 < 10.
        return X < o.Right() && o.X < Right() && Y < o.Bottom() && o.Y < Bottom();
    }
    constexpr bool operator==(const Rect&) const = default;
};

struct Bounds
{
    // A default box is the single point at the origin, and Include only ever grows it. To enclose
    // points elsewhere, set both corners to the first point before including the rest.
    Vec3 Min;
    Vec3 Max;

    [[nodiscard]] constexpr Vec3 Center() const { return (Min + Max) * 0.5f; }
    [[nodiscard]] constexpr Vec3 Size() const { return Max - Min; }
    void Include(Vec3 p)
    {
        Min = {std::min(Min.X, p.X), std::min(Min.Y, p.Y), std::min(Min.Z, p.Z)};
        Max = {std::max(Max.X, p.X), std::max(Max.Y, p.Y), std::max(Max.Z, p.Z)};
    }
};
}
