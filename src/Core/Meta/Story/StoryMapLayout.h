#pragma once

#include <array>
#include <cstdint>
#include <span>

// The picture of one world on the story map: ten levels along a winding road that climbs to the final and runs on to
// the gate of the next world. Map units, x to the right and y down.
namespace Tornik::Core::Meta::StoryMapLayout
{
constexpr float Width = 4020;
constexpr float Height = 977;
constexpr float NodeStart = 200; // x of level 1
constexpr float NodeGap = 300;
constexpr float GateX = 3420;
constexpr float NodeSize = 124;
constexpr float CurrentSize = 144;
constexpr float FinalSize = 176;
constexpr float Mid = 620; // each world stretches the heights about this line

struct Point
{
    float X = 0;
    float Y = 0;

    bool operator==(const Point&) const = default;
};
using Road = std::array<Point, 22>;

// The way from one road point to the next is a Bezier curve through these.
struct ControlPair
{
    Point First;
    Point Second;
};

[[nodiscard]] float NodeX(std::int32_t level);
[[nodiscard]] std::int32_t Clamp(std::int32_t world);
[[nodiscard]] float NodeY(std::int32_t world, std::int32_t level);
[[nodiscard]] float SizeOf(std::int32_t level, bool current);
[[nodiscard]] Road Points(std::int32_t world);
[[nodiscard]] ControlPair Controls(std::span<const Point> points, std::int32_t i); // i is no more than the last but one
[[nodiscard]] float RidgeAt(std::span<const Point> points, float x);               // the road's height
[[nodiscard]] float Bez(float a, float b, float c, float d, float t);
}
