#pragma once

#include "Track/Look/CoursePalette.h"

namespace Tornik::Track
{
// Colours of a natural ledge.
struct LedgeTones
{
    Color32 Light;
    Color32 Mid;
    Color32 Dark;
    Color32 Joint;
    Color32 Walk;
    Color32 Accent;
    Color32 Deep;
    Color32 Stain;
    Color32 StainAlt;
};

inline constexpr LedgeTones LavaTones = {
    CoursePalette::Detail::Hex(0x605858), CoursePalette::Detail::Hex(0x464042), CoursePalette::Detail::Hex(0x302C30),
    CoursePalette::Detail::Hex(0x1C191D), CoursePalette::Detail::Hex(0x484244), CoursePalette::Detail::Hex(0x6E8B3D),
    CoursePalette::Detail::Hex(0x161418), CoursePalette::Detail::Hex(0xFF9A3C), CoursePalette::Detail::Hex(0x4A6B2E)};
inline constexpr LedgeTones WetTones = {
    CoursePalette::Detail::Hex(0x545A60), CoursePalette::Detail::Hex(0x3A3F45), CoursePalette::Detail::Hex(0x282C31),
    CoursePalette::Detail::Hex(0x1A1C20), CoursePalette::Detail::Hex(0x42484E), CoursePalette::Detail::Hex(0x607E38),
    CoursePalette::Detail::Hex(0x121418), CoursePalette::Detail::Hex(0x96AAB6), CoursePalette::Detail::Hex(0x4A6B2E)};
inline constexpr LedgeTones SinterTones = {
    CoursePalette::Detail::Hex(0xDEBA84), CoursePalette::Detail::Hex(0xD0AE7C), CoursePalette::Detail::Hex(0xB4966A),
    CoursePalette::Detail::Hex(0x967E5E), CoursePalette::Detail::Hex(0xD6CCB6), CoursePalette::Detail::Hex(0xE2D6BE),
    CoursePalette::Detail::Hex(0x766E62), CoursePalette::Detail::Hex(0xB8743A), CoursePalette::Detail::Hex(0x49B8C8)};
inline constexpr LedgeTones SinterR2Tones = {
    CoursePalette::Detail::Hex(0xE4DCCA), CoursePalette::Detail::Hex(0xC2B8A4), CoursePalette::Detail::Hex(0x948A7A),
    CoursePalette::Detail::Hex(0x70685E), CoursePalette::Detail::Hex(0xD6D2C8), CoursePalette::Detail::Hex(0xECEAE4),
    CoursePalette::Detail::Hex(0x686866), CoursePalette::Detail::Hex(0xB07846), CoursePalette::Detail::Hex(0x60BEC4)};
}
