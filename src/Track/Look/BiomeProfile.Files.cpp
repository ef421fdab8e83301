#include <array>
#include <unordered_map>

#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Assets.h"
#include "Engine/Render/Shader.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Look/SoundLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/Bank/BankLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Life/LifeLook.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/Water/WaterLook.h"

// Looks as files: JSON with the fields of BiomeProfile by their names. "Like" names another look to begin with, so that
// one for another hour only says what is different.
//
//     { "Like": "Biome_Alpler", "FogColor": "FFD9B0", "WoodMaterial": "Wood", "RoofRowSpan": [0.2, 0.4],
//       "Sky": { "Shader": "Sky", "_TopColor": "F5A04F" }, "Trees": ["alps/Pine", "alps/Beech"] }
namespace Tornik::Track
{
namespace
{
using Json::Node;

void Read(Node node, std::string& value)
{
    value = node.AsText().value_or(value);
}
void Read(Node node, bool& value)
{
    value = node.AsBool().value_or(value);
}
void Read(Node node, int& value)
{
    value = Saturate<int>(node.AsInteger().value_or(value));
}
void Read(Node node, float& value)
{
    if (const auto number = node.AsNumber())
        value = static_cast<float>(*number);
}
// "FFE094", or "FFE094 0.5" with its alpha.
void Read(Node node, Color& value)
{
    const auto text = node.AsText();
    if (!text)
        return;
    const auto words = Text::Split(*text, ' ');
    const auto rgb = std::strtoul(words.front().c_str(), nullptr, 16);
    const double alpha = words.size() > 1 ? Text::ParseDouble(words[1]).value_or(1) : 1;
    value = Color::FromHex(static_cast<std::uint32_t>(rgb), static_cast<float>(alpha));
}
void Read(Node node, Vec2& value)
{
    Read(node.At(0), value.X);
    Read(node.At(1), value.Y);
}
void Read(Node node, Vec3& value)
{
    Read(node.At(0), value.X);
    Read(node.At(1), value.Y);
    Read(node.At(2), value.Z);
}
void Read(Node node, Vec4& value)
{
    Read(node.At(0), value.X);
    Read(node.At(1), value.Y);
    Read(node.At(2), value.Z);
    Read(node.At(3), value.W);
}

template <typename Kind, std::size_t Count>
void ReadName(Node node, Kind& value, const std::array<std::string_view, Count>& names)
{
    const auto found = std::ranges::find(names, node.AsText().value_or(""));
    if (found == names.end())
        throw FormatError("no such kind: " + node.AsText().value_or("(no text)"));
    value = static_cast<Kind>(found - names.begin());
}
void Read(Node node, SurfaceStyle& value)
{
    ReadName(node, value, std::array<std::string_view, 2>{"Layered", "Meadow"});
}
void Read(Node node, BackdropKind& value)
{
    ReadName(node, value, std::array<std::string_view, 5>{"Hills", "Glacier", "Sea", "Volcano", "City"});
}

// A material of the assets by its name, or a shader with values.
void Read(Node node, MaterialPtr& value)
{
    if (const auto name = node.AsText())
    {
        value = name->empty() ? nullptr : Material::Find(*name);
        return;
    }
    const std::string shader = node.Find("Shader").AsText().value_or("Toon");
    value = std::make_shared<Material>("Look" + shader, shader);
    for (const Shader::Property& property : value->GetShader()->Properties())
        if (const auto text = node.Find(property.Name.Name()).AsText())
            value->GetShader()->Read(property.Name.Name(), *text, value->Values);
}
void Read(Node node, TemplatePtr& value)
{
    const std::string name = node.AsText().value_or("");
    value = name.empty() ? nullptr : Template::Find(name);
}
void Read(Node node, TexturePtr& value)
{
    value = Texture::Find(node.AsText().value_or(""), {.Is = Texture::Content::Data, .Repeats = true});
}
void Read(Node node, ClipPtr& value)
{
    const std::string name = node.AsText().value_or("");
    value = Assets::Exists(name) ? AudioClip::FromFile(Assets::Path(name)) : nullptr;
}
void Read(Node node, std::shared_ptr<const PostProfile>& value)
{
    auto post = std::make_shared<PostProfile>();
    Read(node.Find("Tint"), post->Tint);
    Read(node.Find("Saturation"), post->Saturation);
    Read(node.Find("Contrast"), post->Contrast);
    Read(node.Find("Corners"), post->Corners);
    value = std::move(post);
}

void Read(Node node, StreetDistrict& record);
void Read(Node node, AlpsAccentRun& record);

template <typename T>
void Read(Node node, std::vector<T>& list)
{
    list.clear();
    for (int i = 0; i < node.Count(); ++i)
    {
        T item{};
        Read(node.At(i), item);
        list.push_back(std::move(item));
    }
}

template <typename Visitor>
void Fields(StreetDistrict& d, Visitor&& field)
{
    field("From", d.From);
    field("Fronts", d.Fronts);
    field("Props", d.Props);
    field("Heroes", d.Heroes);
    field("Accents", d.Accents);
    field("Gap", d.Gap);
    field("TrueScale", d.TrueScale);
    field("Bar", d.Bar);
    field("SlidePass", d.SlidePass);
    field("OnWater", d.OnWater);
    field("Park", d.Park);
}
template <typename Visitor>
void Fields(AlpsAccentRun& r, Visitor&& field)
{
    field("From", r.From);
    field("To", r.To);
    field("Z", r.Z);
    field("Spacing", r.Spacing);
    field("Kit", r.Kit);
}
#define LOOK(name) field(#name, look.name);
// clang-format off
template <typename Visitor>
void Fields(CourseLook& look, Visitor&& field)
{
    LOOK(TrackTop) LOOK(TrackInk) LOOK(SkirtA) LOOK(SkirtB) LOOK(GroundFill) LOOK(DeckTop) LOOK(DeckSide)
    LOOK(GatePost) LOOK(GateBar) LOOK(Obstacle) LOOK(ObstacleTop) LOOK(Wall) LOOK(WallTop) LOOK(Tunnel)
    LOOK(TunnelTop) LOOK(Boost) LOOK(BoostAlt) LOOK(Water) LOOK(WaterFoam) LOOK(Ice) LOOK(IceAlt) LOOK(Ash)
    LOOK(AshAlt) LOOK(GrassLip) LOOK(GrassLipDark) LOOK(Soil) LOOK(SoilDeep) LOOK(Stone) LOOK(StoneDark)
    LOOK(WaterDeep) LOOK(SignPlate) LOOK(SignIcon) LOOK(TrackTopAlt) LOOK(ApronSand) LOOK(GroundDetail)
    LOOK(GroundDetailTiling) LOOK(GroundDetailStrength) LOOK(Surface) LOOK(ColumnarFace) LOOK(LavaCrustFace)
    LOOK(StrataFace) LOOK(StrataBeds) LOOK(StrataLenses) LOOK(StrataRough) LOOK(StrataBlocks) LOOK(StrataSoft)
    LOOK(AshlarSpans) LOOK(AshlarVary) LOOK(SandFaceSpans) LOOK(CityWallStyle) LOOK(CityWallStyleSpans)
    LOOK(QuayPontoon) LOOK(StairRiser) LOOK(StairPlainRiser) LOOK(SnowCleft) LOOK(CleftFrom) LOOK(CleftIce)
    LOOK(IceHole) LOOK(QuayPits) LOOK(QuayPitR4) LOOK(PitStrata) LOOK(RockPits) LOOK(PitStrataTones)
    LOOK(PitMouthRubble) LOOK(HarborShallow) LOOK(LavaRiverCrust)
}
template <typename Visitor>
void Fields(RouteLook& look, Visitor&& field)
{
    LOOK(ForkSignPrefab) LOOK(RouteLampPrefab) LOOK(TrailSigns) LOOK(SignBox) LOOK(ShelfTint) LOOK(ShelfR3)
    LOOK(ShelfVary) LOOK(KordonLedge) LOOK(ShelfPlain) LOOK(WharfStone) LOOK(RockWharfClear) LOOK(StonePier)
    LOOK(PierShore) LOOK(PierWalk) LOOK(BoardwalkPrefab) LOOK(CavePathPrefab) LOOK(BasaltStepsPrefab)
    LOOK(LavaArchPrefab) LOOK(SinterShelfPrefab) LOOK(ScreePrefab) LOOK(SnowArch) LOOK(IceFallPrefab) LOOK(IceFallPrefabB) LOOK(CoastRoadPrefab)
    LOOK(SnowMoundPrefab) LOOK(Tykky) LOOK(LakePlatePrefab) LOOK(LakePrefab) LOOK(SnowBridgePrefab) LOOK(PylonPrefab)
    LOOK(StationLowPrefab) LOOK(StationTopPrefab) LOOK(StairsPrefab) LOOK(BazaarRoof) LOOK(PalaceRoofSpans)
    LOOK(TramLineSpans) LOOK(GalataGallery) LOOK(GalataFrom) LOOK(GalataTo) LOOK(BridgeHumpFrom) LOOK(BridgeHumpTo)
    LOOK(TrackLineAt)
}
template <typename Visitor>
void Fields(PropLook& look, Visitor&& field)
{
    LOOK(StartGate) LOOK(FinishGate) LOOK(PadPrefab) LOOK(WallPrefab) LOOK(LowWallPrefab) LOOK(HurdlePrefab)
    LOOK(SlidePassPrefab) LOOK(LowWallTop) LOOK(CoconutPrefab) LOOK(BoulderPrefab) LOOK(GeyserPrefab)
    LOOK(IciclePrefab) LOOK(LavaCliffPrefab) LOOK(BombVentPrefab) LOOK(BoardVentPrefab) LOOK(CreekPrefab)
    LOOK(VentPrefab) LOOK(SignalPrefab) LOOK(SignalLampPrefab)
    LOOK(MistPrefab) LOOK(Sparks) LOOK(IcicleLedge) LOOK(IcicleKnoll) LOOK(IcicleRock) LOOK(IcicleEave)
    LOOK(IcicleHouses) LOOK(IcicleEaveSpans) LOOK(IcicleSource) LOOK(SnowballCornice) LOOK(DrawbridgePrefab)
    LOOK(DrawbridgePier) LOOK(RackCarPrefab) LOOK(FerryPrefab) LOOK(CabinPrefab) LOOK(TramPrefab) LOOK(TramSpans)
    LOOK(CaravanPrefab) LOOK(NichePrefab) LOOK(PloughPrefab) LOOK(ConvoyGatePrefab) LOOK(LaybyPrefab)
    LOOK(SnowFencePrefab) LOOK(WetStonesPrefab) LOOK(ShelfRocks) LOOK(FootbridgeCrowd) LOOK(StreetCrowd)
}
template <typename Visitor>
void Fields(MaterialLook& look, Visitor&& field)
{
    LOOK(TrackMaterial) LOOK(WoodMaterial) LOOK(RockMaterial) LOOK(MetalMaterial) LOOK(IceMaterial)
    LOOK(WaterMaterial) LOOK(LavaMaterial) LOOK(LipMaterial) LOOK(SignMaterial) LOOK(FreshWaterMaterial)
    LOOK(FallMaterial) LOOK(SteamMaterial) LOOK(EmberMaterial) LOOK(ApronMaterial) LOOK(HillMaterial)
    LOOK(PeakMaterial) LOOK(CloudMaterial) LOOK(IceMassMaterial) LOOK(SnowMassMaterial) LOOK(GlowMaterial)
}
template <typename Visitor>
void Fields(AirLook& look, Visitor&& field)
{
    LOOK(AmbientSky) LOOK(AmbientEquator) LOOK(AmbientGround) LOOK(LightColor) LOOK(LightIntensity)
    LOOK(ShadowStrength) LOOK(LightEuler) LOOK(FogColor) LOOK(FogStart) LOOK(FogEnd) LOOK(FogClearFrom) LOOK(Sky)
    LOOK(Post) LOOK(WeatherPrefab) LOOK(EnvTint) LOOK(SnowCover) LOOK(AtmoKeepContrast) LOOK(GroundEffectNear)
    LOOK(EdgeFadeStart) LOOK(EdgeFadeEnd) LOOK(DuskFrom) LOOK(DuskIntensity) LOOK(DuskTint) LOOK(LightPoolMaterial)
    LOOK(DustColor) LOOK(DustColorAlt) LOOK(Clouds) LOOK(HighClouds) LOOK(CloudShadows) LOOK(ClearSky)
    LOOK(FarMarkClearSky) LOOK(FarMarkMinDepth) LOOK(Flyers) LOOK(FlyerGap) LOOK(FlyerScale) LOOK(GullNoShadow)
}
template <typename Visitor>
void Fields(SoundLook& look, Visitor&& field)
{
    LOOK(MusicIntroStems) LOOK(MusicStems) LOOK(Land) LOOK(Slide) LOOK(WaveHit)
}
template <typename Visitor>
void Fields(GroundLook& look, Visitor&& field)
{
    LOOK(Apron) LOOK(ApronAlt) LOOK(ApronRise) LOOK(ApronHug) LOOK(ApronFine) LOOK(ApronBareSpans)
    LOOK(ApronSandSpans) LOOK(ApronSandFrom) LOOK(SlopeSteps) LOOK(SlopeStart) LOOK(SlopeRise) LOOK(SlopeRiseGrow)
    LOOK(SlopeSpan) LOOK(SlopeStones) LOOK(CalataSpan) LOOK(CalataDepth) LOOK(CalataNoTrees) LOOK(HillMidA)
    LOOK(HillMidB) LOOK(HillFarA) LOOK(HillFarB) LOOK(HillScale) LOOK(RichHills) LOOK(MarkHillDip)
    LOOK(MarkDipDepth) LOOK(TreeLine) LOOK(TreeLineColor) LOOK(Peaks) LOOK(PeakA) LOOK(PeakB) LOOK(PeakSnow)
    LOOK(PeakRock) LOOK(PeakMassif) LOOK(HideMassif) LOOK(PeakMassifFjord) LOOK(MassifClipReach) LOOK(AlpsSnowLine)
    LOOK(RiftWallFrom) LOOK(RiftWallTo) LOOK(RiftWallZ) LOOK(RiftWallHeight) LOOK(RiftNotchFrom) LOOK(RiftNotchTo)
    LOOK(ValleyWall) LOOK(ValleyWallFrom) LOOK(ValleyWallTo) LOOK(ValleyWallZ) LOOK(ValleyWallRise)
    LOOK(ValleyWallExitFrom) LOOK(ValleyWallExit) LOOK(ValleyWallEnd)
}
template <typename Visitor>
void Fields(WaterLook& look, Visitor&& field)
{
    LOOK(BackdropA) LOOK(BackdropB) LOOK(BackdropC) LOOK(FrontLake) LOOK(FrontLakeFrom) LOOK(FrontLakeTo)
    LOOK(FrontLakeLead) LOOK(FrontLakeDrop) LOOK(FrontLake2) LOOK(FrontLakeMirror) LOOK(FrontLakeMirrorAt)
    LOOK(FrontSeaLevel) LOOK(SeaSteps) LOOK(SeaDryLow) LOOK(SeaMoatDry) LOOK(ShoreBreak) LOOK(FjordSpits)
    LOOK(WoodPiers) LOOK(SeaSpitMaxRise) LOOK(SeaSpitReach) LOOK(SeaSpitRock) LOOK(SeaSpitShelf) LOOK(AshlarHarbor)
    LOOK(FrontRocks) LOOK(FrontRockSpacing) LOOK(FrontRockMaxTop) LOOK(FrontRockWaterTop) LOOK(FrontRockTall)
    LOOK(FrontBoats) LOOK(FrontBoatsFrom) LOOK(FrontBoatsTo) LOOK(FrontBoatSpacing) LOOK(FrontBoatOut)
    LOOK(FrontBoatMinDrop) LOOK(FrontBoatMaxDrop) LOOK(FrontBoatWindows) LOOK(FrontIce) LOOK(FrontIceStepped)
    LOOK(FrontBankHeight) LOOK(FrontIce2From) LOOK(FrontIce2To) LOOK(FrontIce2Material) LOOK(IceRink) LOOK(SeaDrop)
    LOOK(BeachSlope) LOOK(SeaPatchFollowsBeach) LOOK(NaturalShore) LOOK(BridgeShoreDip) LOOK(Harbors)
    LOOK(HarborBay) LOOK(HarborInset) LOOK(HarborBollard) LOOK(HarborBollardScale) LOOK(HarborBoats)
    LOOK(HarborBoatSpacing) LOOK(HarborBoatScale) LOOK(CapeFrom) LOOK(CapeHeadland) LOOK(CapeRocks) LOOK(FarFjordZ)
    LOOK(FarFjordDrop) LOOK(FarFjordDropFrom) LOOK(FarFjordDropTo) LOOK(FarFjordCity) LOOK(StraitLandmarks)
    LOOK(WaterPockets)
}
template <typename Visitor>
void Fields(BankLook& look, Visitor&& field)
{
    LOOK(AlpsFront) LOOK(AlpsFrontHigh) LOOK(AlpsFrontKit) LOOK(AlpsFrontSteady)
}
template <typename Visitor>
void Fields(CityLook& look, Visitor&& field)
{
    LOOK(Districts) LOOK(StreetFronts) LOOK(StreetHeroes) LOOK(StreetProps) LOOK(StreetZ) LOOK(StreetModule)
    LOOK(StreetGapMin) LOOK(StreetGapMax) LOOK(StreetHeroSpacing) LOOK(StreetHeroPatience) LOOK(AccentSpacing)
    LOOK(StreetAlignBounds) LOOK(StreetNoOverlap) LOOK(LandmarkStreetGap) LOOK(FrontNoRepeat) LOOK(FrontRepeatGap)
    LOOK(FreshPick) LOOK(StreetFresh2) LOOK(FrontVary) LOOK(FrontMirrorOnly) LOOK(KitVariation) LOOK(SideDress)
    LOOK(SideDressStoneOnly) LOOK(GapBackRow) LOOK(VillageForest) LOOK(RoofRow) LOOK(RoofRowZ) LOOK(RoofRowSpan)
    LOOK(RoofRowSpans) LOOK(TramDecorSpans) LOOK(QuayOpenSpans) LOOK(QuaySpanDrop) LOOK(QuaySpanEdgeZ)
    LOOK(QuayOpenFrom) LOOK(QuayBoat) LOOK(QuayBoatsAt) LOOK(MooredFerry) LOOK(BridgeFisher) LOOK(MooredFerryAt)
    LOOK(StraitFerryAt) LOOK(FarShoreZ) LOOK(FarShoreRich) LOOK(FarShoreGalata) LOOK(FarMosqueAt)
    LOOK(PeninsulaSpan) LOOK(PeninsulaFinal) LOOK(ModelSkyline) LOOK(SkylineShoreZ) LOOK(SkylineShoreNear)
    LOOK(HillSkylineSpans) LOOK(LowFrontRadius) LOOK(Village) LOOK(AlpsAccents)
}
template <typename Visitor>
void Fields(MarkLook& look, Visitor&& field)
{
    LOOK(LandmarkSpacing) LOOK(LandmarkZ) LOOK(LandmarksInOrder) LOOK(LandmarkScale) LOOK(SeatLandmarks)
    LOOK(LandmarkRiseFit) LOOK(LandmarkLowCamFit) LOOK(HeroSquare) LOOK(MarkClearance) LOOK(MarkClearSide)
    LOOK(MarkClearNear) LOOK(FinishMarkClear) LOOK(FinishClearFrom) LOOK(HeroFlanks) LOOK(HeroFlankNative)
    LOOK(HeroFlankBehind) LOOK(AlpsFlankScale) LOOK(AlpsNoBackBand) LOOK(HeroEchoes) LOOK(HeroEchoCount)
    LOOK(HeroGround) LOOK(HeroPath) LOOK(HeroGroundReach) LOOK(CampSignPrefab) LOOK(CampSignTextMaterial)
    LOOK(CampSignFont)
}
template <typename Visitor>
void Fields(DecorLook& look, Visitor&& field)
{
    LOOK(Trees) LOOK(Pines) LOOK(Bushes) LOOK(Rocks) LOOK(Flowers) LOOK(GroveTrees) LOOK(GroveShare)
    LOOK(GroveLateFrom) LOOK(GroveLateShare) LOOK(BackRowSpacing) LOOK(TreesTo) LOOK(LateTrees) LOOK(DeepSnow)
    LOOK(FrontTrees) LOOK(FrontTreesFrom) LOOK(ApronScatter) LOOK(EdgeGrass) LOOK(EdgeGrassSpacing)
    LOOK(EdgeGrassFrom) LOOK(EdgeGrassTo) LOOK(EdgeGrassClumps) LOOK(FarTrees) LOOK(HillSteads) LOOK(FarTreeClumps)
    LOOK(FarTreeSkip) LOOK(Fences) LOOK(FenceModule) LOOK(FencesOwnMaterial) LOOK(LongFences) LOOK(ZoneDressing)
    LOOK(ZoneActs) LOOK(ZoneDressingExit) LOOK(ZoneSlice) LOOK(ZoneExitFrom) LOOK(ZoneFlatRise) LOOK(ZoneNear)
    LOOK(NearKitBand) LOOK(DogaVariation) LOOK(RoadSigns) LOOK(RoadPoles) LOOK(RoadPoleClear) LOOK(DryStoneSeat)
    LOOK(TurfSeat) LOOK(SinkRoadKit) LOOK(LooseNoSeat) LOOK(ClearBoxWindows) LOOK(BoxClearSeaMarks)
    LOOK(BoxClearHeroFallback) LOOK(ClearBoxes) LOOK(BoxLooseDecor) LOOK(BoxStreetKits) LOOK(CombineDecor)
}
template <typename Visitor>
void Fields(LifeLook& look, Visitor&& field)
{
    LOOK(AmbientLife) LOOK(Butterflies) LOOK(Grazers) LOOK(GrazerAt) LOOK(GrazerGap) LOOK(GrazersNearZ)
    LOOK(GrazerScale) LOOK(GrazersFaceX) LOOK(Hares) LOOK(Lizards) LOOK(Swimmers) LOOK(PerchBody) LOOK(PerchTip)
    LOOK(PigeonSquaresAt) LOOK(Dolphin) LOOK(Sailboat) LOOK(BuoyPrefab) LOOK(FinishLandmark) LOOK(FinishMarkScale)
    LOOK(FinishGlow) LOOK(FinishHaloMaterial) LOOK(FinishCoreMaterial)
}
template <typename Visitor>
void Fields(BiomeProfile& look, Visitor&& field)
{
    LOOK(Id) LOOK(DisplayName) LOOK(Backdrop) LOOK(AlpsRoutes) LOOK(SnowSeat) LOOK(IzlandaR2Views) LOOK(TrackR2)
    LOOK(BasaltStepsColumns) LOOK(IstanbulCity) LOOK(BogazRules) LOOK(PeraRich) LOOK(Landmarks) LOOK(LandmarkAt)
    LOOK(LandmarkDepth) LOOK(LandmarkScales) LOOK(LandmarkYaw) LOOK(LandmarkTopFit) LOOK(LandmarkSea)
    LOOK(LandmarkSink) LOOK(LandmarkSeat) LOOK(LandmarkFlat) LOOK(LandmarkHero)
    Fields(*look.Course, field);
    Fields(*look.Routes, field);
    Fields(*look.Props, field);
    Fields(*look.Materials, field);
    Fields(*look.Air, field);
    Fields(*look.Sounds, field);
    Fields(*look.Ground, field);
    Fields(*look.Waters, field);
    Fields(*look.Bank, field);
    Fields(*look.City, field);
    Fields(*look.Marks, field);
    Fields(*look.Decor, field);
    Fields(*look.Life, field);
}
// clang-format on
#undef LOOK

template <typename Record>
void ReadRecord(Node node, Record& record)
{
    std::vector<std::string> unknown = node.Names();
    std::erase(unknown, "Like");
    Fields(record,
           [&](std::string_view name, auto& value)
           {
               if (const Node found = node.Find(name))
               {
                   std::erase(unknown, name);
                   Read(found, value);
               }
           });
    if (!unknown.empty())
        throw FormatError("a look has no " + Text::Join(unknown, ", "));
}

void Read(Node node, StreetDistrict& record)
{
    ReadRecord(node, record);
}
void Read(Node node, AlpsAccentRun& record)
{
    ReadRecord(node, record);
}

BiomeProfilePtr ReadLook(const std::string& name)
{
    const Json::Document document(Assets::ReadText("looks/" + name + ".json"));
    auto look = std::make_shared<BiomeProfile>();
    if (const auto like = document.Root().Find("Like").AsText())
        if (const BiomeProfilePtr other = BiomeProfile::Find(*like))
            *look = *other;
    if (const Node id = document.Root().Find("Id"))
    {
        Read(id, look->Id);
        look->FollowWorld();
    }
    ReadRecord(document.Root(), *look);
    look->Name = name;
    return look;
}
}

BiomeProfilePtr BiomeProfile::Find(const std::string& name)
{
    static auto& known = *new std::unordered_map<std::string, BiomeProfilePtr>;
    if (const auto found = known.find(name); found != known.end())
        return found->second;
    known[name] = nullptr; // for a look that is like itself
    BiomeProfilePtr look;
    try
    {
        look = ReadLook(name);
    }
    catch (const std::exception& error)
    {
        Log::Error("looks/" + name + ".json: " + error.what());
    }
    return known[name] = look;
}
}
