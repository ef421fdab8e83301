#pragma once

#include "Engine/Render/Material.h"
#include "Runner/Vfx/ToonShape.h"

// What the particles of the race are drawn with. All pictures are worked out from simple figures at the first call.
namespace Tornik::Runner::ToonAtlas
{
inline constexpr int Columns = 8;
inline constexpr int Rows = 8;
inline constexpr int CellPixels = 128;
inline constexpr int RampRows = 32;
inline constexpr int AgeSteps = 8;
inline constexpr int Tones = 8;
inline constexpr int FlipbookCells = 8; // the first ones: two moving pictures
inline constexpr int FlipbookFrames = 4;

[[nodiscard]] constexpr bool IsFlipbook(ToonShape shape)
{
    const auto cell = static_cast<int>(shape);
    return cell < FlipbookCells && cell % FlipbookFrames == 0;
}

// Red is the tone, alpha the distance to the edge: 0.5 on it, 1 in the middle.
[[nodiscard]] const TexturePtr& Shapes();
// A row for each ToonRamp: eight tones for each of eight ages.
[[nodiscard]] const TexturePtr& Ramps();
// White on clear, four by four: a picture for each VfxCell.
[[nodiscard]] const TexturePtr& Sprites();

// Of all toon effects: reads Uv as (u, v, age 0..1, ToonRamp) and Uv1 as (ToonShape, pictures that take turns, seed
// 0..1).
[[nodiscard]] const MaterialPtr& ToonMaterial();
// Of all others: the alpha byte of a vertex colour is the number of its VfxCell.
[[nodiscard]] const MaterialPtr& SpriteMaterial();
}
