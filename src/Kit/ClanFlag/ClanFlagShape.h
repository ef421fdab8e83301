#pragma once

#include <array>
#include <cstdint>

#include "Engine/Math/Vectors.h"

// The outlines that clan flags can have, and where their pictures lie in the atlas. A place on the cloth is (u, v): u
// from the pole to the free end, v from the upper to the lower edge, both 0 to 1.
namespace Tornik::UI::ClanFlagShape
{
inline constexpr float Width = 42; // of the cloth, in flag units
inline constexpr float Height = 28;
inline constexpr int Strips = 4; // bands of cloth from top to bottom; between them there may be gaps

// Cells of the atlas.
inline constexpr int SeasonCell = 10; // among the patterns, which begin at 1
inline constexpr int WhiteCell = 11;
inline constexpr int FrameCell =
    47; // among the boxes, which begin with the emblems; frames and tops count from 1 and 0
inline constexpr int CornerCell = 50;
inline constexpr int TopCell = 51;

struct Band
{
    float Top = 0;
    float Bottom = 0;
};
struct Place
{
    Vec2 Centre{15, 14}; // flag units
    float Scale = 1;
};

[[nodiscard]] std::array<Band, Strips> Bounds(std::int32_t shape, float u);
[[nodiscard]] Place EmblemPlace(std::int32_t shape);
[[nodiscard]] Rect PatternUv(int cell);
[[nodiscard]] Rect BoxUv(int cell);
[[nodiscard]] Vec2 Uv(const Rect& cell, float u, float v); // v 0 is the cell's upper edge
}
