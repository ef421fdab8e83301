#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Render/Environment.h"
#include "Engine/Render/Material.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/AlpsAccentRun.h"
#include "Track/Look/BackdropKind.h"
#include "Track/Look/BiomeProfilePtr.h"
#include "Track/Look/StreetDistrict.h"
#include "Track/Look/SurfaceStyle.h"

namespace Tornik::Track
{
// A colour that a look may leave open: then it's clear, and its alpha is 0.
struct LookColor : Color
{
    constexpr LookColor() : Color{0, 0, 0, 0} {}
    constexpr LookColor(Color color) : Color(color) {}
};
// Whether one of the stretches that a look names holds that part of the course, from 0 to 1.
[[nodiscard]] inline bool InSpans(const std::vector<Vec2>& spans, float part)
{
    return std::ranges::any_of(spans, [part](Vec2 span) { return span.X <= part && part <= span.Y; });
}

// How a world looks and sounds: the colours and materials of its course, which way its routes are dressed, its
// ready-made objects, scenery, light, air, weather and music. One file of assets/looks per world, and one more for each
// level that has another hour of the day. Nothing changes a look once it is read.
//
// Whatever a look leaves open is left out of the picture, or the views have something plain for it.
//
// No look of the game asks for all of it yet: LookWishesTests.cpp and SceneryTests.cpp try most of the rest.
struct BiomeProfile
{
    // assets/looks/NAME.json, the same one at every call. None, and a line in the log, when it can't be read.
    [[nodiscard]] static std::shared_ptr<const BiomeProfile> Find(const std::string& name);

    // The obstacles for a wall of that height, and for a place on the course: 0 at the start, 1 at the finish. In a
    // city the last district wins that begins before the place and has one. None leaves it to the views.
    [[nodiscard]] TemplatePtr WallFor(float top) const;
    [[nodiscard]] TemplatePtr BarAt(float part) const;
    [[nodiscard]] TemplatePtr SlidePassAt(float part) const;
    // Its decks are the rock itself.
    [[nodiscard]] bool IsOfLava() const { return BoardwalkPrefab || LavaCrustFace; }

    std::string Name; // of the file; its last part tells the hour: Biome_Alpler_sabah
    std::string Id = "seker", DisplayName = "Şeker Vadisi";

    // The course.
    LookColor TrackTop, TrackInk, SkirtA, SkirtB, GroundFill, DeckTop, DeckSide, GatePost, GateBar, Obstacle,
        ObstacleTop, Wall, WallTop, Tunnel, TunnelTop, Boost, BoostAlt, Water, WaterFoam, Ice, IceAlt, Ash, AshAlt;

    // Its faces, steps and signs; one whose alpha is 0 counts as not given.
    LookColor GrassLip, GrassLipDark, Soil, SoilDeep, Stone, StoneDark, TrackTopAlt, WaterDeep, SignPlate, SignIcon,
        SignBox, StairRiser, IcicleRock, ApronSand = Color{0.9f, 0.82f, 0.64f, 1};
    SurfaceStyle Surface = SurfaceStyle::Layered;

    // How the course and its routes are dressed.
    bool SnowArch = false, ShelfR3 = false, ShelfTint = false, TrailSigns = false, ClearBoxWindows = false,
         IstanbulCity = false, ColumnarFace = false, LavaCrustFace = false, StrataBeds = false, StrataLenses = false,
         StrataFace = false, StrataRough = false, StrataBlocks = false, AshlarVary = false, StairPlainRiser = false,
         TrackR2 = false, BasaltStepsColumns = false, SnowSeat = false, AlpsRoutes = false, BogazRules = false,
         GalataGallery = false, PeraRich = false, IzlandaR2Views = false, IcicleEave = false, IcicleLedge = false,
         IcicleKnoll = false, SnowballCornice = false, ShoreBreak = false, ShelfVary = false;
    float LowWallTop = 0.6f; // metres; walls up to that are low ones
    float LavaRiverCrust = 0, GroundDetailTiling = 0, GroundDetailStrength = 0, StrataSoft = 0, GalataFrom = 0,
          GalataTo = 0;

    // Stretches are (from, to) as parts of the course, 0..1.
    std::vector<Vec2> AshlarSpans, SandFaceSpans, TramSpans, TramLineSpans;
    std::vector<Vec4> IcicleEaveSpans;
    TexturePtr GroundDetail;

    // What it is made of.
    MaterialPtr TrackMaterial, WoodMaterial, RockMaterial, MetalMaterial, LipMaterial, IceMaterial, LavaMaterial,
        SignMaterial, WaterMaterial, FallMaterial, FreshWaterMaterial, SteamMaterial, EmberMaterial;

    // Ready-made objects on the course.
    TemplatePtr StartGate, FinishGate, WallPrefab, LowWallPrefab, HurdlePrefab, SlidePassPrefab, PadPrefab,
        ForkSignPrefab, RouteLampPrefab, CoconutPrefab, BoulderPrefab, GeyserPrefab, IciclePrefab, IcicleSource,
        DrawbridgePrefab, DrawbridgePier, RackCarPrefab, TramPrefab, FerryPrefab, CaravanPrefab, NichePrefab,
        CabinPrefab, BombVentPrefab, CreekPrefab, Sparks, MistPrefab, WetStonesPrefab, LavaCliffPrefab, PloughPrefab,
        ConvoyGatePrefab, LaybyPrefab, SnowFencePrefab, BoardwalkPrefab;
    std::vector<TemplatePtr> FootbridgeCrowd, StreetCrowd, IcicleHouses, ShelfRocks;

    // Streets of a city along the course, in order.
    std::vector<StreetDistrict> Districts;

    // Light, air and weather.
    LookColor AmbientSky, AmbientEquator, AmbientGround, FogColor;
    LookColor EnvTint = Color{1, 1, 1, 0}, SnowCover = Color{1, 1, 1, 0}, LightColor = Color::White();
    float FogStart = 70, FogEnd = 190, EdgeFadeStart = 0, EdgeFadeEnd = 0, LightIntensity = 1.05f, ShadowStrength = 1;
    Vec3 LightEuler{50, -30, 0};
    MaterialPtr Sky;
    std::shared_ptr<const PostProfile> Post;
    TemplatePtr WeatherPrefab;

    // Music and sounds.
    std::vector<ClipPtr> MusicIntroStems, MusicStems, Land;
    ClipPtr Slide, WaveHit;

    // The scenery around it.
    BackdropKind Backdrop = BackdropKind::Hills;
    LookColor SeaSpitRock, PeakRock, Apron, HillMidA, HillMidB, HillFarA, HillFarB, PeakA, PeakB, PeakSnow, BackdropA,
        BackdropB, BackdropC, TreeLineColor, HeroGround, HeroPath, ApronAlt, FinishGlow,
        DuskTint = Color{0.5f, 0.58f, 0.9f, 0.4f}, DustColor = Color{1, 1, 1, 0}, DustColorAlt = Color{1, 1, 1, 0},
        PerchBody = Color::FromHex(0x604E3E), PerchTip = Color::FromHex(0xECD6AA);
    bool CombineDecor = true, Butterflies = true, SeaMoatDry = false, PierShore = false, AshlarHarbor = false,
         ApronHug = false, SeaSpitShelf = false, RockPits = false, QuayPits = false, FinishMarkClear = false,
         MarkClearSide = false, KordonLedge = false, LooseNoSeat = false, DogaVariation = false, DryStoneSeat = false,
         MarkClearance = false, StreetNoOverlap = false, StreetAlignBounds = false, GullNoShadow = false,
         MarkHillDip = false, FrontRockTall = false, SeaDryLow = false, StonePier = false, WharfStone = false,
         StreetFresh2 = false, BoxClearSeaMarks = false, BoxClearHeroFallback = false, HighClouds = false,
         SinkRoadKit = false, LongFences = false, VillageForest = false, AlpsFront = false, AlpsFrontHigh = false,
         FrontMirrorOnly = false, AlpsNoBackBand = false, SideDressStoneOnly = false, QuayPontoon = false,
         WoodPiers = false, BridgeShoreDip = false, PeninsulaFinal = false, AlpsFrontSteady = false, GapBackRow = false,
         SideDress = false, FarShoreRich = false, BazaarRoof = false, ModelSkyline = false, LandmarkLowCamFit = false,
         FreshPick = false, FarShoreGalata = false, PitStrataTones = false, SeaPatchFollowsBeach = false,
         PitMouthRubble = false, TurfSeat = false, AtmoKeepContrast = false, KitVariation = false, ApronFine = false,
         PierWalk = false, MarkClearNear = false, HarborShallow = false, PitStrata = false, SlopeStones = false,
         HarborBay = false, RockWharfClear = false, CalataNoTrees = false, ShelfPlain = false, QuayPitR4 = false,
         HarborInset = false, FarTreeClumps = false, PeakMassif = false, ClearSky = false, RichHills = false,
         AmbientLife = false, GrazersFaceX = false, Peaks = false, CloudShadows = false, TreeLine = false,
         LandmarksInOrder = false, HeroFlankNative = false, HeroFlankBehind = false, SeatLandmarks = false,
         LandmarkRiseFit = false, HideMassif = false, FrontLake = false, FrontSeaLevel = false,
         FencesOwnMaterial = false, DeepSnow = false, FrontIce = false, FrontVary = false, SnowCleft = false,
         CleftIce = false, IceHole = false, EdgeGrassClumps = false, FrontIceStepped = false, ClearBoxes = false,
         FjordSpits = false, FarFjordCity = false, LandmarkStreetGap = false, IceRink = false, PeakMassifFjord = false,
         StraitLandmarks = false, NaturalShore = false, FarMarkClearSky = false;
    float FrontRockSpacing = 30, RoofRowZ = 30, FrontBoatsTo = 1, FrontBoatSpacing = 55, DuskIntensity = 0.5f,
          HarborBoatSpacing = 18, HarborBoatScale = 0.8f, AccentSpacing = 80, SlopeRise = 2.2f, SlopeStart = 7,
          CalataDepth = 9, EdgeGrassSpacing = 0.9f, GroveShare = 0.34f, StreetHeroSpacing = 170,
          StreetHeroPatience = 150, StreetZ = 10, StreetModule = 5, HeroGroundReach = 10, LandmarkSpacing = 380,
          FrontLakeDrop = 1.4f, LandmarkScale = 1.9f, LandmarkZ = 95, ZoneSlice = 40, RoadPoleClear = 3,
          FenceModule = 2.05f, HillScale = 1, FrontLakeTo = 1, ZoneExitFrom = 1, GrazerScale = 1, FlyerScale = 1,
          RiftWallZ = 32, RiftWallHeight = 14, BackRowSpacing = 9, GrazersNearZ = 7, ValleyWallZ = 62,
          SeaSpitMaxRise = 0, HarborBollardScale = 0, FrontBoatsFrom = 0, FrontBoatMinDrop = 0, FrontLakeLead = 0,
          FrontBoatOut = 0, FrontBoatMaxDrop = 0, ApronSandFrom = 0, MarkDipDepth = 0, FrontRockMaxTop = 0,
          DuskFrom = 0, StreetGapMin = 0, StreetGapMax = 0, AlpsSnowLine = 0, AlpsFlankScale = 0, SkylineShoreZ = 0,
          SkylineShoreNear = 0, MooredFerryAt = 0, LowFrontRadius = 0, FarMosqueAt = 0, HeroSquare = 0,
          GroundEffectNear = 0, FinishMarkScale = 0, RiftNotchFrom = 0, RiftNotchTo = 0, FrontRockWaterTop = 0,
          SlopeRiseGrow = 0, FinishClearFrom = 0, FrontRepeatGap = 0, ApronRise = 0, SeaSpitReach = 0, SeaDrop = 0,
          QuayOpenFrom = 0, FarShoreZ = 0, FrontLakeFrom = 0, BeachSlope = 0, TrackLineAt = 0, FrontTreesFrom = 0,
          CleftFrom = 0, GroveLateFrom = 0, GroveLateShare = 0, EdgeGrassFrom = 0, EdgeGrassTo = 0, FrontBankHeight = 0,
          TreesTo = 0, GrazerGap = 0, FogClearFrom = 0, FlyerGap = 0, CapeFrom = 0, FarFjordZ = 0, FarFjordDrop = 0,
          FrontIce2From = 0, FrontIce2To = 0, BridgeHumpFrom = 0, BridgeHumpTo = 0, FarFjordDropFrom = 0,
          FarFjordDropTo = 0, RiftWallFrom = 0, RiftWallTo = 0, FarMarkMinDepth = 0, ZoneFlatRise = 0,
          FrontLakeMirrorAt = 0, ValleyWallFrom = 0, ValleyWallTo = 0, MassifClipReach = 0,
          ValleyWallRise = 0.72f; // part of the picture over the course that it fills
    int CityWallStyle = 0, FrontNoRepeat = 0, SlopeSteps = 0, HeroEchoCount = 8;
    TemplatePtr HarborBollard, BridgeFisher, MooredFerry, QuayBoat, FinishLandmark, Dolphin, Sailboat, CapeHeadland,
        CapeRocks, FrontLakeMirror, CampSignPrefab, BuoyPrefab, CavePathPrefab, BasaltStepsPrefab, BoardVentPrefab,
        LavaArchPrefab, IceFallPrefab, IceFallPrefabB, CoastRoadPrefab, PylonPrefab, StationLowPrefab, StationTopPrefab,
        StairsPrefab, SnowMoundPrefab, LakePlatePrefab, SnowBridgePrefab;
    std::vector<TemplatePtr> FrontBoats, ZoneNear, FrontRocks, RoofRow, HarborBoats, AlpsFrontKit, ApronScatter,
        FarTrees, Grazers, Swimmers, Hares, Lizards, EdgeGrass, Trees, Pines, Bushes, Rocks, Clouds, Fences, Flowers,
        Landmarks, StreetFronts, StreetHeroes, StreetProps, Flyers, HeroFlanks, HeroEchoes, ZoneDressingExit,
        ZoneDressing, RoadSigns, RoadPoles, Village, Tykky, GroveTrees, FrontTrees, LateTrees, ValleyWall, HillSteads;
    MaterialPtr CampSignTextMaterial, HillMaterial, ApronMaterial, CloudMaterial, PeakMaterial, IceMassMaterial,
        SnowMassMaterial, GlowMaterial, FrontIce2Material, LightPoolMaterial, FinishHaloMaterial, FinishCoreMaterial;
    std::vector<Vec2> SeaSteps, FrontBoatWindows, ApronBareSpans, PalaceRoofSpans, QuayOpenSpans, HillSkylineSpans,
        TramDecorSpans, RoofRowSpans, ApronSandSpans, FarTreeSkip;
    Vec2 RoofRowSpan, FrontLake2, PeninsulaSpan, SlopeSpan{0, 1}, CalataSpan, NearKitBand;
    std::vector<Vec4> Harbors;
    std::vector<Vec3> CityWallStyleSpans, WaterPockets;
    std::vector<float> StraitFerryAt, QuaySpanEdgeZ, QuayBoatsAt, PigeonSquaresAt, QuaySpanDrop, LandmarkAt,
        LandmarkDepth, LandmarkScales, LandmarkYaw, LandmarkTopFit, GrazerAt;
    std::vector<bool> LandmarkSink, LandmarkHero, LandmarkSea, LandmarkSeat, LandmarkFlat;
    std::vector<StreetDistrict> ZoneActs;
    std::vector<AlpsAccentRun> AlpsAccents;
    std::string CampSignFont;

    // Parts of names of what is loose or stands side by side in a street, though its file doesn't say so.
    std::vector<std::string> BoxLooseDecor, BoxStreetKits;
};
}
