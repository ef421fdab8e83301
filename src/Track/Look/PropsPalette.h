#pragma once

#include <array>

#include "Engine/Math/Vectors.h"

// Named colours of what stands on a course. Some names are those of the course's own palette with other values, so the
// two are never joined.
namespace Tornik::Track::PropsPalette
{
// Iceland sets.
inline constexpr Color32 Steel{170, 176, 181, 255};
inline constexpr Color32 Iron{38, 40, 43, 255};
inline constexpr Color32 Rhy0{158, 88, 60, 255};
inline constexpr Color32 Rhy1{170, 134, 62, 255};
inline constexpr Color32 Rhy2{112, 130, 94, 255};
inline constexpr Color32 Rhy3{82, 80, 84, 255};

// Iceland sets, geysers and steam.
inline constexpr Color32 DangerTip{255, 224, 112, 255}; // the points of what hurts
inline constexpr Color32 IzlFoam{242, 247, 248, 255};

// Geysers and steam.
inline constexpr Color32 FallWater{120, 182, 204, 255};
inline constexpr Color32 FallLight{196, 226, 236, 255};

// Mediterranean surf and shelf rocks.
inline constexpr Color32 StoneDark{36, 38, 42, 255};
inline constexpr Color32 SeaBody{56, 150, 184, 255};
inline constexpr Color32 SeaLip{140, 214, 228, 255};
inline constexpr Color32 Foam{244, 250, 252, 255};
inline constexpr Color32 SurfFace{92, 190, 204, 255};
inline constexpr Color32 SurfShade{18, 70, 104, 255};

// Winter-north sets.
inline constexpr Color32 HangSnow{242, 246, 251, 255};
inline constexpr Color32 HangShade{190, 207, 226, 255};
inline constexpr Color32 HangIce{160, 208, 232, 255};
inline constexpr Color32 HangIceDeep{82, 132, 172, 255};
inline constexpr Color32 HangDeep{150, 172, 206, 255};
inline constexpr Color32 SpikeLight{206, 238, 255, 255};
inline constexpr Color32 SpikeMid{92, 178, 244, 255};
inline constexpr Color32 SpikeDark{40, 106, 196, 255};
inline constexpr Color32 HangRock{74, 80, 88, 255};
inline constexpr Color32 HangGlint{250, 254, 255, 255};
inline constexpr Color32 WallRed{178, 62, 70, 255};
inline constexpr Color32 WallRedDark{134, 48, 60, 255};
inline constexpr Color32 WallTrim{242, 238, 230, 255};
inline constexpr Color32 WallWindow{255, 207, 122, 255};
inline constexpr Color32 SlopeWarm{255, 240, 230, 255};
inline constexpr Color32 SlopeValley{158, 180, 232, 255};
inline constexpr Color32 BallShade{96, 140, 222, 255};
inline constexpr Color32 Gabbro{46, 50, 56, 255};
inline constexpr Color32 GabbroLit{88, 94, 104, 255};

// Lava fall.
inline constexpr Color32 CrustDark{34, 30, 34, 255};
inline constexpr Color32 CrustAsh{70, 64, 68, 255};
inline constexpr Color32 CrackHot{255, 128, 40, 255};
inline constexpr Color32 CrustOxide{92, 44, 34, 255};

// Volcanic vents and updrafts, lava fall.
inline constexpr Color32 EmberHot{255, 154, 60, 255};
inline constexpr Color32 EmberCool{200, 70, 30, 255};

inline constexpr Color BombHot{1, 0.38f, 0.08f, 1};

// The outline of a wave that rushes in, and its colours corner by corner.
inline constexpr std::array<Vec2, 14> RushProfile = {{{-3.4f, -0.12f},
                                                      {-3.4f, 0.06f},
                                                      {-2.6f, 0.22f},
                                                      {-1.9f, 0.36f},
                                                      {-1.25f, 0.62f},
                                                      {-0.85f, 0.9f},
                                                      {-0.75f, 1.02f},
                                                      {-1.3f, 1.0f},
                                                      {-1.95f, 0.66f},
                                                      {-0.4f, 0.72f},
                                                      {0.3f, 0.34f},
                                                      {0.8f, 0.1f},
                                                      {1.1f, 0.02f},
                                                      {1.1f, -0.12f}}};
inline constexpr std::array<Color32, 14> RushColors = {{{214, 240, 240, 255},
                                                        {196, 226, 236, 255},
                                                        {22, 62, 74, 255},
                                                        {32, 88, 100, 255},
                                                        {78, 182, 182, 255},
                                                        {120, 210, 206, 255},
                                                        {240, 248, 248, 255},
                                                        {236, 246, 246, 255},
                                                        {214, 240, 240, 255},
                                                        {40, 110, 120, 255},
                                                        {52, 126, 134, 255},
                                                        {170, 214, 218, 255},
                                                        {236, 244, 245, 255},
                                                        {20, 30, 36, 255}}};

// Strands of a lava fall: place, depth, width and weight.
inline constexpr std::array<Vec4, 4> Braids = {
    {{0, -0.5f, 0.22f, 0.2f}, {2.1f, -0.12f, 0.25f, 0.24f}, {4, 0.26f, 0.2f, 0.22f}, {5.3f, 0.58f, 0.15f, 0.18f}}};
}
