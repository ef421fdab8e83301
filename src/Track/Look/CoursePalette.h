/*
 * Turns six-digit hex numbers into colour constants and adds a few tables of tones and depths.
 * Each single colour goes through Detail::Hex while compiling, so nothing here runs at start-up,
 * there is no state to share, and other static initialisers may use the values at any time. Being
 * inline, each constant is one object for the whole program, however many sources include it. The
 * shades of a material are written out separately and not worked out from a base: whoever changes
 * one tone has to adjust its lighter and darker neighbours by hand.
 */
#pragma once

#include <array>

#include "Engine/Math/Vectors.h"

// Named colours of the course's dressing that are the same in every look.
namespace Tornik::Track::CoursePalette
{
namespace Detail
{
// Takes the colour as 0xRRGGBB, red in the highest of the three bytes. 0xB28052 gives 178, 128 and
// 82. Anything above the lower 24 bits is dropped without an error, so an alpha written in front
// has no effect: the fourth value is 255 for every colour made here.
[[nodiscard]] constexpr Color32 Hex(std::uint32_t rgb)
{
    // Each cast keeps the lowest eight bits of its shifted number, which is what cuts one channel
    // out: 0xB28052 >> 8 is 0xB280, and the cast leaves 0x80. The casts also have to be explicit,
    // because braces refuse a narrowing conversion.
    return {static_cast<std::uint8_t>(rgb >> 16), static_cast<std::uint8_t>(rgb >> 8), static_cast<std::uint8_t>(rgb),
            255};
}
}

inline constexpr Color32 PlankLight = Detail::Hex(0xB28052);
inline constexpr Color32 PlankDark = Detail::Hex(0x7A5232);
inline constexpr Color32 PlankEdge = Detail::Hex(0x5C3C24);
inline constexpr Color32 RailIron = Detail::Hex(0x34363C);
inline constexpr Color32 RailShine = Detail::Hex(0x969AA2);
inline constexpr Color32 Sleeper = Detail::Hex(0x6E4E34);
inline constexpr Color32 PlatformStone = Detail::Hex(0xC4BEB2);
inline constexpr Color32 PlatformEdge = Detail::Hex(0xE8D678);
inline constexpr Color32 AlpsLampHousing = Detail::Hex(0x2E3238);
inline constexpr Color32 AlpsLampTrim = Detail::Hex(0x787C84);
inline constexpr Color32 Lead = Detail::Hex(0x8E9CAB);
inline constexpr Color32 LeadDark = Detail::Hex(0x6C7888);
inline constexpr Color32 BazaarStone = Detail::Hex(0xE3D3B3);
inline constexpr Color32 BazaarBrick = Detail::Hex(0xB5654A);
inline constexpr Color32 BazaarGlow = Detail::Hex(0xFFE3A0);
inline constexpr Color32 BazaarShade = Detail::Hex(0x4A3A33);
inline constexpr Color32 RoofTile = Detail::Hex(0xC9553B);
inline constexpr Color32 RoofRidge = Detail::Hex(0xA8402E);
inline constexpr Color32 EaveWood = Detail::Hex(0xFFF7EA);
inline constexpr Color32 Chimney = Detail::Hex(0xBF7A62);
inline constexpr Color32 Iron = Detail::Hex(0x2E2F38);
// The third of SignTones has this value too, but as a number of its own: changing one leaves the
// other.
inline constexpr Color32 Shop = Detail::Hex(0x3F4E47);
// Also the first of AwnTones, written out again there. To recolour both, change both.
inline constexpr Color32 Awning = Detail::Hex(0xD8433A);
inline constexpr Color32 Girder = Detail::Hex(0x5C7470);
inline constexpr Color32 GirderDark = Detail::Hex(0x3E504E);
inline constexpr Color32 Asphalt = Detail::Hex(0x606268);
inline constexpr Color32 LampGlow = Detail::Hex(0xFFD68C);
inline constexpr Color32 Rod = Detail::Hex(0x463A2C);
inline constexpr Color32 Cornice = Detail::Hex(0xECDEC4);
inline constexpr Color32 CorniceShade = Detail::Hex(0xCCBA9E);
inline constexpr Color32 Rail = Detail::Hex(0x78746E);
inline constexpr Color32 ShopGlow = Detail::Hex(0xFFCE80);
inline constexpr Color32 ShopFrame = Detail::Hex(0x5C3E2C);
inline constexpr Color32 PassageWall = Detail::Hex(0xD6C4AA);
inline constexpr Color32 ShutterC = Detail::Hex(0x5F6E68);
inline constexpr Color32 GlassDark = Detail::Hex(0x3A4652);
inline constexpr Color32 RoofLead = Detail::Hex(0x969EAC);
inline constexpr Color32 RoofLeadDark = Detail::Hex(0x747C8C);
inline constexpr Color32 GlassPaleC = Detail::Hex(0xCFE0E6);
inline constexpr Color32 Ivy = Detail::Hex(0x4A7042);
inline constexpr Color32 TableCloth = Detail::Hex(0xF4EEE2);
inline constexpr Color32 TeaTable = Detail::Hex(0xAA7852);
// Equal to TableCloth by value only; either can change without the other.
inline constexpr Color32 PalaceStone = Detail::Hex(0xF4EEE2);
inline constexpr Color32 PalaceShade = Detail::Hex(0xCEC6B8);
inline constexpr Color32 PalaceGlass = Detail::Hex(0x404A5C);
inline constexpr Color32 PontoonWood = Detail::Hex(0x76543A);
inline constexpr Color32 PontoonSteel = Detail::Hex(0x2E3A4E);
inline constexpr Color32 PontoonVoid = Detail::Hex(0x283A46);
inline constexpr Color32 Lifebuoy = Detail::Hex(0xE85C34);
inline constexpr Color32 CutStone = Detail::Hex(0xDECEB0);
inline constexpr Color32 Bronze = Detail::Hex(0x8C683A);
inline constexpr Color32 NicheDark = Detail::Hex(0x4A362E);
inline constexpr Color32 Rivet = Detail::Hex(0x303C3C);
inline constexpr Color32 Pier = Detail::Hex(0x848A88);
inline constexpr Color32 PierWet = Detail::Hex(0x465456);
inline constexpr Color32 Kiosk = Detail::Hex(0xD6DCD2);
inline constexpr Color32 KioskRoof = Detail::Hex(0x6E7A86);
inline constexpr Color32 Glass = Detail::Hex(0x96BAC4);
inline constexpr Color32 KioskTrim2 = Detail::Hex(0xF0ECE2);
inline constexpr Color32 KioskGlass = Detail::Hex(0x4C6270);
inline constexpr Color32 AbutStone = Detail::Hex(0xD6CCB8);
inline constexpr Color32 AbutDark = Detail::Hex(0x968C7A);
inline constexpr Color32 GalleryWall = Detail::Hex(0xE2D8C4);
inline constexpr Color32 GalleryPier = Detail::Hex(0xC8BEAA);
// Shares its red of 240 with KioskTrim2 but is a little yellower: blue is 218 here and 226 there.
// The two are not interchangeable where their faces meet.
inline constexpr Color32 KioskTrim = Detail::Hex(0xF0EADA);
inline constexpr Color32 KioskBase = Detail::Hex(0xB0A898);
inline constexpr Color32 Finial = Detail::Hex(0xD4B25C);
inline constexpr Color32 CrustDark = Detail::Hex(0x221E20);
inline constexpr Color32 CrustMid = Detail::Hex(0x3A3232);
inline constexpr Color32 Moss = Detail::Hex(0x6E8B3D);
inline constexpr Color32 MossDeep = Detail::Hex(0x4A6B2E);
inline constexpr Color32 WetBasalt = Detail::Hex(0x2C2F34);
// From light to deep the four main tones keep one tint, with green 2 and blue 6 above red: 84, 86,
// 90 here and 24, 26, 30 in RiftDeep. A new step that breaks this would stand out as a different
// stone. RiftJoint lies between RiftDark and RiftDeep.
inline constexpr Color32 RiftLight = Detail::Hex(0x54565A);
inline constexpr Color32 RiftMid = Detail::Hex(0x3E4044);
inline constexpr Color32 RiftDark = Detail::Hex(0x2C2E32);
inline constexpr Color32 RiftDeep = Detail::Hex(0x181A1E);
inline constexpr Color32 RiftJoint = Detail::Hex(0x1E1F22);
inline constexpr Color32 Gravel = Detail::Hex(0x76706A);
inline constexpr Color32 GravelDark = Detail::Hex(0x464240);
inline constexpr Color32 MudWet = Detail::Hex(0x423A34);
inline constexpr Color32 MudDark = Detail::Hex(0x2E2926);
inline constexpr Color32 MudGrey = Detail::Hex(0x766E64);
inline constexpr Color32 MudPale = Detail::Hex(0x968E80);
inline constexpr Color32 MudOchre = Detail::Hex(0xC48E46);
inline constexpr Color32 MudRust = Detail::Hex(0x965438);
inline constexpr Color32 MudSinter = Detail::Hex(0xD6CEBA);
inline constexpr Color32 MudSulfur = Detail::Hex(0xD6B848);
inline constexpr Color32 PileWood = Detail::Hex(0x3A2C22);
inline constexpr Color32 PileWoodLit = Detail::Hex(0x54402E);
inline constexpr Color32 SnowBank = Detail::Hex(0xEEF3FA);
inline constexpr Color32 SnowShade = Detail::Hex(0xC9D7E8);
inline constexpr Color32 LiftSteel = Detail::Hex(0x2B3350);
inline constexpr Color32 LiftSteelLight = Detail::Hex(0x6F84A8);
inline constexpr Color32 GlyphBox = Detail::Hex(0xFFC93C);
inline constexpr Color32 GlyphBand = Detail::Hex(0xFFF0A0);
inline constexpr Color32 GlyphHelp = Detail::Hex(0x12B2A6); // what carries one up
inline constexpr Color32 DriftLit = Detail::Hex(0xF6F9FC);
// One step away from SnowShade in red and green, so the two can't be told apart by eye, yet they
// are set separately.
inline constexpr Color32 DriftShade = Detail::Hex(0xC8D6E8);
inline constexpr Color32 HumpConcrete = Detail::Hex(0x4A5264);
inline constexpr Color32 HumpShade = Detail::Hex(0x363C4E);
inline constexpr Color32 HumpRailCol = Detail::Hex(0x343A48);
inline constexpr Color32 HumpPole = Detail::Hex(0x2A2E36);
inline constexpr Color32 HumpLamp = Detail::Hex(0xFFB65C);
inline constexpr Color32 CleftRock = Detail::Hex(0x606674);
inline constexpr Color32 CleftRockDark = Detail::Hex(0x282C38);
inline constexpr Color32 CleftIce = Detail::Hex(0xB0D6EA);
inline constexpr Color32 CleftSnow = Detail::Hex(0xF0F5FA);
inline constexpr Color32 HoleIceTop = Detail::Hex(0xD6ECF6);
inline constexpr Color32 HoleIceDeep = Detail::Hex(0x6096BE);
inline constexpr Color32 HoleDark = Detail::Hex(0x1A2C4A);
inline constexpr Color32 HoleWater = Detail::Hex(0x14243E);
// Lighter than HoleWater, 34, 58, 92 against 20, 36, 62, so the two can be told apart although
// both are dark blue.
inline constexpr Color32 HoleWaterFar = Detail::Hex(0x223A5C);
inline constexpr Color32 HoleSlush = Detail::Hex(0xC4D6E4);
inline constexpr Color32 ScoopDeep = Detail::Hex(0x7086AC);
inline constexpr Color32 StepStone = Detail::Hex(0x70747A);
inline constexpr Color32 StepStoneDark = Detail::Hex(0x484C52);
inline constexpr Color32 LineBlue = Detail::Hex(0x4A78D2);
inline constexpr Color32 LineWhite = Detail::Hex(0xF4F7FB);
// Snow grows bluer as it darkens: from SnowLit to SnowDeep red falls from 243 to 140 but blue only
// from 251 to 218. Darkening all channels alike would give grey instead.
inline constexpr Color32 SnowLit = Detail::Hex(0xF3F7FB);
inline constexpr Color32 SnowMid = Detail::Hex(0xD8E2FC);
inline constexpr Color32 SnowCool = Detail::Hex(0xBCC8F6);
inline constexpr Color32 SnowDeep = Detail::Hex(0x8C98DA);
// Runs from light to dark through IceMid and IceCool to IceDeep. IceVein stands outside that row,
// being lighter than even this tone.
inline constexpr Color32 IceLit = Detail::Hex(0xD6EEF8);
inline constexpr Color32 IceMid = Detail::Hex(0x96CAE4);
inline constexpr Color32 IceCool = Detail::Hex(0x68A0C6);
inline constexpr Color32 IceDeep = Detail::Hex(0x3A6892);
inline constexpr Color32 IceVein = Detail::Hex(0xECF8FD);
inline constexpr Color32 ArchCaveDark = Detail::Hex(0x1E324E);
inline constexpr Color32 ArchCaveFloor = Detail::Hex(0x365070);
// All three tones keep blue 50 to 52 above red, so they differ in brightness and hardly in tint.
inline constexpr Color32 GraniteLit = Detail::Hex(0x7C84AE);
inline constexpr Color32 GraniteMid = Detail::Hex(0x5C6390);
inline constexpr Color32 GraniteDark = Detail::Hex(0x444A76);
// The lightest of the three; TunnelDeep and TunnelShadow darken from here.
inline constexpr Color32 TunnelMouth = Detail::Hex(0xD6ECF8);
inline constexpr Color32 TunnelDeep = Detail::Hex(0x7CAACE);
inline constexpr Color32 TunnelShadow = Detail::Hex(0x48709C);
inline constexpr Color32 PileDark = Detail::Hex(0x543E28);
inline constexpr Color32 PileWet = Detail::Hex(0x3A302C);
inline constexpr Color32 ShelfRock = Detail::Hex(0xB8AA94);
inline constexpr Color32 ShelfRockDark = Detail::Hex(0x60564C);
inline constexpr Color32 ShelfRockTop = Detail::Hex(0xDED2BE);
// The rock tones differ in warmth as well as in brightness. Red exceeds blue by 62 here, by 36 in
// ShelfRock, by 24 in ShelfRockPale and by nothing in ShelfRockCool.
inline constexpr Color32 ShelfRockWarm = Detail::Hex(0xCCB28E);
inline constexpr Color32 ShelfRockPale = Detail::Hex(0xD6CEBE);
inline constexpr Color32 ShelfRockCool = Detail::Hex(0x969896);
inline constexpr Color32 ShelfCrack = Detail::Hex(0x3A3432);
inline constexpr Color32 Lichen = Detail::Hex(0x929C70);
inline constexpr Color32 Barnacle = Detail::Hex(0xE6E2D6);
inline constexpr Color32 PoolPebble = Detail::Hex(0x8C806E);
// A far paler colour than Girder, not another name for it: red is 206 here and 92 there. Asphalt9
// and Asphalt are likewise two colours, so mind the digit.
inline constexpr Color32 Girder9 = Detail::Hex(0xCED4D8);
inline constexpr Color32 GirderShade = Detail::Hex(0x969EA6);
inline constexpr Color32 Asphalt9 = Detail::Hex(0x8A8894); // paler than asphalt is: dark runners race on it
inline constexpr Color32 Stripe = Detail::Hex(0xEEECE2);
inline constexpr Color32 GirderCool = Detail::Hex(0xAAB6C4);
inline constexpr Color32 GirderSlope = Detail::Hex(0x687282);
inline constexpr Color32 GirderRib = Detail::Hex(0x848E9E);
inline constexpr Color32 DrainDark = Detail::Hex(0x2E323C);
inline constexpr Color32 ObsDeep = Detail::Hex(0x1A1522);
inline constexpr Color32 ObsTop = Detail::Hex(0x221C2C);
inline constexpr Color32 ObsSheen = Detail::Hex(0x60527A);
inline constexpr Color32 ObsEdge = Detail::Hex(0x9682BE);
// The middle tone: BasaltColDark and BasaltColLight lie about 20 below and above it in each
// channel. Moving this one alone makes one of the two steps flatter.
inline constexpr Color32 BasaltCol = Detail::Hex(0x3A3540);
inline constexpr Color32 BasaltColDark = Detail::Hex(0x26222E);
inline constexpr Color32 BasaltColLight = Detail::Hex(0x4E4854);
inline constexpr Color32 BasaltTop = Detail::Hex(0x5C5660);
inline constexpr Color32 AshTop = Detail::Hex(0x7A7378);
inline constexpr Color32 AshDark = Detail::Hex(0x464046);
inline constexpr Color32 CrustLip = Detail::Hex(0x2A2226);
inline constexpr Color32 EmberSeam = Detail::Hex(0xFF9A3C);

// The length comes from the list, so a tone added here changes size() and with it any choice made
// by a remainder of it. Reordering changes which colour an index means.
inline constexpr std::array FacadeTones = {Detail::Hex(0xEFD6AA), Detail::Hex(0xE2C4AC), Detail::Hex(0xD6CEBE),
                                           Detail::Hex(0xE8CE9E)};
// Four entries, as in FacadeTones and AwnTones. An index is good for all three lists only while
// their lengths stay equal.
inline constexpr std::array SignTones = {Detail::Hex(0x7A3B32), Detail::Hex(0x2B3E62), Detail::Hex(0x3F4E47),
                                         Detail::Hex(0xB0843A)};
inline constexpr std::array AwnTones = {Detail::Hex(0xD8433A), Detail::Hex(0x2E4A78), Detail::Hex(0x3A6E52),
                                        Detail::Hex(0x8C2834)};

// Depths at which a face changes its tone.
inline constexpr std::array PlainBands = {0.4f, 1.0f, 1.6f, 2.4f, 3.4f};
// Finer near zero than PlainBands: steps of 0.3 up to 1.45, then wider ones, with the same last
// two depths. At a depth of 1.3 four of these limits are passed but only two of the plain ones.
// Both lists rise, and a new depth has to keep that order for the bands to follow one another.
// Eight limits part nine bands, five part six, so a list of tones needs one entry more than its
// limits to give each band its own.
inline constexpr std::array BogazBands = {0.25f, 0.55f, 0.85f, 1.15f, 1.45f, 1.8f, 2.4f, 3.4f};

// The one colour here held as floats, where 1 is full, and not as bytes. Its red of 0.3 would be
// about 77 of 255, so its numbers can't be compared with those above without scaling.
inline constexpr Color AlpsLampIdle{0.3f, 0.24f, 0.14f, 1};
}
