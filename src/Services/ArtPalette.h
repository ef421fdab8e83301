#pragma once

#include <array>
#include <string_view>

#include "Engine/Math/Vectors.h"

namespace Tornik::Services
{
// The game's art direction as named colours and shading values: what a new world, prop or picture starts from. The game
// itself draws by the looks of its worlds.
struct ArtPalette
{
    // "FFE094"; magenta for what isn't a colour, so that it's seen.
    [[nodiscard]] static Color Hex(std::string_view sixDigits);

    // Sky, light, ambient and fog.
    Color SkyTop = Color::FromHex(0x4FB8F5);
    Color SkyHorizon = Color::FromHex(0xDDF4FF);
    Color SkyGround = Color::FromHex(0xA8DDF0);
    Color SunColor = Color::FromHex(0xFFE27A);
    Color LightColor = Color::FromHex(0xFFF4DC);
    float LightIntensity = 1.15f;
    Vec3 LightEuler = {44, -38, 0}; // degrees
    Color AmbientSky = Color::FromHex(0xBFE9FF);
    Color AmbientEquator = Color::FromHex(0xFFE0B8);
    Color AmbientGround = Color::FromHex(0xC48A5A);
    Color FogColor = Color::FromHex(0xDDF4FF);
    float FogStart = 22;
    float FogEnd = 115;

    // The track and what stands on it.
    Color TrackTop = Color::FromHex(0xFFE094);
    Color TrackInk = Color::FromHex(0x2B1E33);
    Color SkirtA = Color::FromHex(0xE3A15C);
    Color SkirtB = Color::FromHex(0xB5723F);
    Color GroundFill = Color::FromHex(0x7D4B30);
    Color DeckTop = Color::FromHex(0xF2C27A);
    Color DeckSide = Color::FromHex(0xA8653A);
    Color GatePost = Color::FromHex(0xFFF6E6);
    Color GateBar = Color::FromHex(0xFFC93C);
    Color Obstacle = Color::FromHex(0xFF6F59);
    Color ObstacleTop = Color::FromHex(0xFFB09C);
    Color Wall = Color::FromHex(0xB9876B);
    Color WallTop = Color::FromHex(0xDDB394);
    Color Tunnel = Color::FromHex(0x6B5B95);
    Color TunnelTop = Color::FromHex(0x8D7BB8);
    Color Boost = Color::FromHex(0x2EC4B6);
    Color BoostAlt = Color::FromHex(0xA7F0E4);
    Color PadBase = Color::FromHex(0x3C4A7A);
    Color PadDome = Color::FromHex(0xFF6FB5);
    Color PadRing = Color::FromHex(0xFFF6E6);

    // Water and ice.
    Color Water = Color::FromHex(0x35A7D8);
    Color WaterFoam = Color::FromHex(0xF2FCFF);
    Color Ice = Color::FromHex(0xB5E8FF);
    Color IceAlt = Color::FromHex(0x8ED2F5);

    // Hills and what grows.
    Color Apron = Color::FromHex(0x8CCB5E);
    Color HillMidA = Color::FromHex(0x86C95F);
    Color HillMidB = Color::FromHex(0x6DB552);
    Color HillFarA = Color::FromHex(0xA9DDA0);
    Color HillFarB = Color::FromHex(0x93CFA5);
    Color Trunk = Color::FromHex(0x8A5A3B);
    Color CanopyA = Color::FromHex(0x5FB548);
    Color CanopyDeep = Color::FromHex(0x3F8F3E);
    Color CanopyLight = Color::FromHex(0x93D65C);
    Color Bark = Color::FromHex(0x7A4E34);
    Color Moss = Color::FromHex(0x8FBF4D);
    Color MossDeep = Color::FromHex(0x5E8C3A);
    Color SignWood = Color::FromHex(0xC98B52);
    Color SignText = Color::FromHex(0x4A2F22);
    Color LogEnd = Color::FromHex(0xE8BE86);
    Color PineDeep = Color::FromHex(0x2F6E52);
    Color PineLight = Color::FromHex(0x5FA777);
    Color BushDeep = Color::FromHex(0x3E8A44);
    Color BushLight = Color::FromHex(0x8ACB5A);
    Color PalmTrunkDark = Color::FromHex(0x84603E);
    Color PalmLeafDeep = Color::FromHex(0x2F8A4C);
    Color CanopyB = Color::FromHex(0x7CC44F);
    Color CanopyC = Color::FromHex(0xF0A63C);
    Color Pine = Color::FromHex(0x3F8C63);
    Color Bush = Color::FromHex(0x5DAF4C);
    Color Cloud = Color::FromHex(0xFFFFFF);
    Color RockA = Color::FromHex(0xA9A3B0);
    Color RockB = Color::FromHex(0x87808F);
    Color MushroomCap = Color::FromHex(0xF0564A);
    Color MushroomStem = Color::FromHex(0xFFF1DC);
    Color MushroomSpot = Color::FromHex(0xFFFFFF);
    Color PetalA = Color::FromHex(0xFF8FB4);
    Color PetalB = Color::FromHex(0xFFD23F);
    Color PetalC = Color::FromHex(0xB48CFF);
    Color FlowerCenter = Color::FromHex(0xFFB020);
    Color Grass = Color::FromHex(0x7CC94F);
    Color FenceWood = Color::FromHex(0xD9A066);

    // Volcano, snow and ice.
    Color Lava = Color::FromHex(0xFF6A2A);
    Color LavaGlow = Color::FromHex(0xFFC04D);
    Color Basalt = Color::FromHex(0x4A4654);
    Color BasaltDark = Color::FromHex(0x302D3A);
    Color Ash = Color::FromHex(0x8D8791);
    Color AshAlt = Color::FromHex(0x756F7B);
    Color Snow = Color::FromHex(0xFAFDFF);
    Color SnowShade = Color::FromHex(0xC9DDF2);
    Color IceCrystal = Color::FromHex(0x9BE3FF);
    Color Carrot = Color::FromHex(0xFF8A3D);
    Color Coal = Color::FromHex(0x2E2A35);
    Color Scarf = Color::FromHex(0xE84A4A);
    Color BarkDark = Color::FromHex(0x5A3A28);
    Color Obsidian = Color::FromHex(0x2A2438);
    Color ObsidianSheen = Color::FromHex(0x7A6BB0);
    Color Sulfur = Color::FromHex(0xF2D24B);
    Color SulfurDark = Color::FromHex(0xC49A2E);
    Color Scoria = Color::FromHex(0x8C4637);
    Color Ember = Color::FromHex(0xFF9A3D);
    Color Crust = Color::FromHex(0x5A3B3A);
    Color TinRoof = Color::FromHex(0x8FA6B5);
    Color WarnYellow = Color::FromHex(0xFFD02E);
    Color WarnBlack = Color::FromHex(0x2B2730);

    // Stamps and tiles.
    Color StampNavy = Color::FromHex(0x26406B);
    Color StampTeal = Color::FromHex(0x1F8A8C);
    Color StampCream = Color::FromHex(0xFFF4DC);
    Color StampCoral = Color::FromHex(0xFF7A66);
    Color StampGold = Color::FromHex(0xE8B23A);
    Color IznikCobalt = Color::FromHex(0x1F4FA3);
    Color IznikTurq = Color::FromHex(0x2AA9B8);
    Color IznikWhite = Color::FromHex(0xFBFAF4);
    Color IznikRed = Color::FromHex(0xD2402F);
    Color IznikMarble = Color::FromHex(0xEFEAE0);
    Color IznikMarbleShade = Color::FromHex(0xD3CBBD);
    Color IznikBrass = Color::FromHex(0xC99A3F);

    // Coast.
    Color PalmTrunk = Color::FromHex(0xA97C50);
    Color PalmLeaf = Color::FromHex(0x4FB25F);
    Color Coconut = Color::FromHex(0x7A4A2E);
    Color Sand = Color::FromHex(0xFFE3A8);
    Color SandShade = Color::FromHex(0xE8BF7E);
    Color UmbrellaA = Color::FromHex(0xFF5F57);
    Color UmbrellaB = Color::FromHex(0xFFF6E6);
    Color Shell = Color::FromHex(0xFFD9C7);
    Color ShellStripe = Color::FromHex(0xF2957A);
    Color SeaGrass = Color::FromHex(0x3FA37C);
    Color Pole = Color::FromHex(0x9C7350);
    Color Whitewash = Color::FromHex(0xFFFDF6);
    Color WhitewashShade = Color::FromHex(0xD9E2EC);
    Color ShutterSea = Color::FromHex(0x2F86C9);
    Color Bougainvillea = Color::FromHex(0xE6469B);
    Color Terracotta = Color::FromHex(0xD9713F);
    Color StoneWall = Color::FromHex(0xD6C3A1);
    Color StoneWallDark = Color::FromHex(0xB09A78);
    Color HullA = Color::FromHex(0x2F86C9);
    Color HullB = Color::FromHex(0xF25F4C);
    Color HullTrim = Color::FromHex(0xFFF6E6);
    Color RopeSisal = Color::FromHex(0xD8B77C);
    Color Sail = Color::FromHex(0xFFF9EA);
    Color BuoyRed = Color::FromHex(0xF0453A);
    Color LifeguardRed = Color::FromHex(0xE8352E);
    Color Lamp = Color::FromHex(0xFFE9A8);
    Color DolphinGrey = Color::FromHex(0x7E9BB5);
    Color DolphinBelly = Color::FromHex(0xE6F0F7);
    Color Coral = Color::FromHex(0xFF8B78);
    Color CoralDeep = Color::FromHex(0xD95A56);
    Color WetSand = Color::FromHex(0xD9AE74);
    Color CrabShell = Color::FromHex(0xF2603A);
    Color CrabClaw = Color::FromHex(0xFF8455);

    // City.
    Color Limestone = Color::FromHex(0xEFDFC0);
    Color LimestoneShade = Color::FromHex(0xCDB98F);
    Color Plaster = Color::FromHex(0xF5E3C6);
    Color PlasterShade = Color::FromHex(0xD6BE98);
    Color LeadDome = Color::FromHex(0x8FA3B0);
    Color MinaretWhite = Color::FromHex(0xFAF5EA);
    Color Gold = Color::FromHex(0xF2BF3A);
    Color Window = Color::FromHex(0x4A5A78);
    Color RoofTile = Color::FromHex(0xCF6442);
    Color Marble = Color::FromHex(0xF4F1EA);
    Color ClockFace = Color::FromHex(0xFFFDF2);
    Color IronBlack = Color::FromHex(0x2C2B33);
    Color LampGlow = Color::FromHex(0xFFDF8A);
    Color TramRed = Color::FromHex(0xD9302C);
    Color TramCream = Color::FromHex(0xFFF0D2);
    Color TramDark = Color::FromHex(0x3A2A30);
    Color FerryWhite = Color::FromHex(0xFCFBF6);
    Color FerryHull = Color::FromHex(0x2A3550);
    Color FerryFunnel = Color::FromHex(0xF2A93B);
    Color FerryDeck = Color::FromHex(0xB98A58);
    Color Bosphorus = Color::FromHex(0x2C86B0);
    Color HouseA = Color::FromHex(0xE8A08A);
    Color HouseB = Color::FromHex(0x9CC4B2);
    Color HouseC = Color::FromHex(0xF0CF84);
    Color WoodTrim = Color::FromHex(0x9A6A44);
    Color WoodDark = Color::FromHex(0x6B4630);
    Color AwningRed = Color::FromHex(0xE0473C);
    Color AwningWhite = Color::FromHex(0xFFF8EC);
    Color Simit = Color::FromHex(0xD08A3C);
    Color BridgeSteel = Color::FromHex(0x7F8FA0);
    Color Cable = Color::FromHex(0x4F5966);
    Color Asphalt = Color::FromHex(0x5B5C68);
    Color Concrete = Color::FromHex(0xB8B6B0);
    Color SeaRock = Color::FromHex(0x6F7680);
    Color CityYellow = Color::FromHex(0xFFC62E);
    Color TeaAmber = Color::FromHex(0xC4551F);
    Color CatGinger = Color::FromHex(0xF09A45);
    Color HanStone = Color::FromHex(0xC9AE86);
    Color HanShade = Color::FromHex(0xA1875F);
    Color TileTurquoise = Color::FromHex(0x38B2B0);
    Color TileNavy = Color::FromHex(0x27477F);
    Color StoneRedBand = Color::FromHex(0xB95A45);
    Color Porphyry = Color::FromHex(0x7A3B48);
    Color Bronze = Color::FromHex(0x9C7A45);
    Color GraniteRed = Color::FromHex(0xA85A4C);
    Color Brick = Color::FromHex(0xBC6244);
    Color ArchShadow = Color::FromHex(0x5A4652);
    Color AsiBoyasi = Color::FromHex(0xA63A2C);
    Color QuayStone = Color::FromHex(0xA9A08F);
    Color SlateRoof = Color::FromHex(0x66707F);
    Color PeraCream = Color::FromHex(0xF6E7C8);
    Color PeraSand = Color::FromHex(0xE6CC9E);
    Color PeraOchre = Color::FromHex(0xDDA04E);
    Color PeraRose = Color::FromHex(0xE3A79B);
    Color PeraSage = Color::FromHex(0xAEBF9A);
    Color PeraGray = Color::FromHex(0xBDBBB8);
    Color PeraTrim = Color::FromHex(0xFFF8EA);
    Color PeraStone = Color::FromHex(0xCBBFA9);
    Color BankStone = Color::FromHex(0xD8CDB6);
    Color BankShade = Color::FromHex(0xB0A48C);
    Color RoofSlate = Color::FromHex(0x59626F);
    Color ShopWood = Color::FromHex(0x7C4E33);
    Color ShopAccent = Color::FromHex(0x2E9C8F);
    Color Shutter = Color::FromHex(0x4C8C7A);
    Color GlassPale = Color::FromHex(0xCFE8F0);
    Color CatTabby = Color::FromHex(0xB08A62);
    Color CatStripe = Color::FromHex(0x7C5C3E);
    Color CatBlack = Color::FromHex(0x34303C);
    Color CatPink = Color::FromHex(0xFFB0B8);
    Color Flag = Color::FromHex(0xE3262E);
    Color MonPink = Color::FromHex(0xFF9EC2);
    Color MonGreen = Color::FromHex(0x79C77A);
    Color StatueBronze = Color::FromHex(0x6F8A72);
    Color Rope = Color::FromHex(0xC9A46A);
    Color CowRed = Color::FromHex(0xA6502F);
    Color SwanShade = Color::FromHex(0xDCE6F0);

    // Runners and items.
    std::array<Color, 4> EntrantColors = {Color::FromHex(0xFF6FB5), Color::FromHex(0x4CD6A0), Color::FromHex(0x59B8FF),
                                          Color::FromHex(0xB48CFF)};
    Color EyeWhite = Color::FromHex(0xFFFFFF);
    Color Ink = Color::FromHex(0x2B1E33);
    Color RockBody = Color::FromHex(0xA39BAA);
    Color RockBodyDark = Color::FromHex(0x787080);
    Color Balloon = Color::FromHex(0xFF6F7D);
    Color Ghost = {0.91f, 0.94f, 1, 0.55f};
    Color Shield = {0.48f, 0.91f, 1, 0.35f};
    Color Stun = Color::FromHex(0xFFE14D);
    Color ItemBoxBase = Color::FromHex(0xFFC93C);
    Color ItemBoxBand = Color::FromHex(0xF28C26);
    Color BoxAtk = Color::FromHex(0xFF5A4D);
    Color BoxAtkBand = Color::FromHex(0xFFC93C);
    Color BoxDef = Color::FromHex(0x2F86E0);
    Color BoxDefBand = Color::FromHex(0xFFC93C);
    Color BoxGlyph = Color::FromHex(0xFFFFFF);
    Color SawSteel = Color::FromHex(0xC8D2DC);
    Color SawTeeth = Color::FromHex(0xF2F6FA);
    Color SawHub = Color::FromHex(0xE8433A);
    Color TrapPlate = Color::FromHex(0x6A6478);
    Color TrapStripe = Color::FromHex(0xFFC93C);
    Color TrapSpike = Color::FromHex(0xD8DCE6);
    Color TopacRed = Color::FromHex(0xE8433A);
    Color TopacYellow = Color::FromHex(0xFFCF3F);
    Color TopacBlue = Color::FromHex(0x3C8FE0);
    Color TopacWood = Color::FromHex(0xC98B52);

    // Toon shading, outlines and edges.
    Color ShadeTint = {0.46f, 0.4f, 0.74f, 1};
    float ShadeThreshold = 0.56f;
    float ShadeSaturate = 0.6f;
    float ShadeSoftness = 0.04f;
    float AmbientStrength = 0.18f;
    float AoStrength = 0.85f;
    Color RimColor = {1, 1, 1, 0.42f};
    float RimThreshold = 0.74f;
    Color SpecColor = {1, 1, 1, 0.35f};
    float SpecPower = 32;
    Color OutlineColor = Color::FromHex(0x2B1E33);
    float OutlineWidth = 0.072f;
    float OutlineWidthThin = 0.04f;
    bool ScreenSpaceOutline = true;
    float EdgeThickness = 2;
    float EdgeDepthThreshold = 0.02f;
    float EdgeMaxDistance = 60;
    float EdgeDarken = 0.55f;
    float EdgeInkMix = 0.65f;
};
}
