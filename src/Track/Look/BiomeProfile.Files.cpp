#include <array>
#include <unordered_map>

#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Assets.h"
#include "Engine/Render/Shader.h"
#include "Track/Look/BiomeProfile.h"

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
void Fields(BiomeProfile& look, Visitor&& field)
{
    LOOK(Id) LOOK(DisplayName) LOOK(BoxLooseDecor) LOOK(BoxStreetKits)
    LOOK(TrackTop) LOOK(TrackInk) LOOK(SkirtA) LOOK(SkirtB) LOOK(GroundFill) LOOK(DeckTop) LOOK(DeckSide)
    LOOK(GatePost) LOOK(GateBar) LOOK(Obstacle) LOOK(ObstacleTop) LOOK(Wall) LOOK(WallTop) LOOK(Tunnel)
    LOOK(TunnelTop) LOOK(Boost) LOOK(BoostAlt) LOOK(Water) LOOK(WaterFoam) LOOK(Ice) LOOK(IceAlt) LOOK(Ash)
    LOOK(AshAlt) LOOK(GrassLip) LOOK(GrassLipDark) LOOK(Soil) LOOK(SoilDeep) LOOK(Stone) LOOK(StoneDark)
    LOOK(TrackTopAlt) LOOK(WaterDeep) LOOK(SignPlate) LOOK(SignIcon) LOOK(SignBox) LOOK(StairRiser)
    LOOK(IcicleRock) LOOK(ApronSand) LOOK(Surface) LOOK(SnowArch) LOOK(ShelfR3) LOOK(ShelfTint) LOOK(TrailSigns)
    LOOK(ClearBoxWindows) LOOK(IstanbulCity) LOOK(ColumnarFace) LOOK(LavaCrustFace) LOOK(StrataBeds)
    LOOK(StrataLenses) LOOK(StrataFace) LOOK(StrataRough) LOOK(StrataBlocks) LOOK(AshlarVary)
    LOOK(StairPlainRiser) LOOK(TrackR2) LOOK(BasaltStepsColumns) LOOK(SnowSeat) LOOK(AlpsRoutes)
    LOOK(BogazRules) LOOK(GalataGallery) LOOK(PeraRich) LOOK(IzlandaR2Views) LOOK(IcicleEave) LOOK(IcicleLedge)
    LOOK(IcicleKnoll) LOOK(SnowballCornice) LOOK(ShoreBreak) LOOK(ShelfVary) LOOK(LavaRiverCrust)
    LOOK(GroundDetailTiling) LOOK(GroundDetailStrength) LOOK(StrataSoft) LOOK(GalataFrom) LOOK(GalataTo)
    LOOK(AshlarSpans) LOOK(SandFaceSpans) LOOK(TramSpans) LOOK(TramLineSpans) LOOK(IcicleEaveSpans)
    LOOK(GroundDetail) LOOK(TrackMaterial) LOOK(WoodMaterial) LOOK(RockMaterial) LOOK(MetalMaterial)
    LOOK(LipMaterial) LOOK(IceMaterial) LOOK(LavaMaterial) LOOK(SignMaterial) LOOK(WaterMaterial)
    LOOK(FallMaterial) LOOK(FreshWaterMaterial) LOOK(SteamMaterial) LOOK(EmberMaterial) LOOK(StartGate) LOOK(FinishGate)
    LOOK(WallPrefab) LOOK(LowWallPrefab) LOOK(LowWallTop) LOOK(HurdlePrefab) LOOK(SlidePassPrefab) LOOK(PadPrefab) LOOK(ForkSignPrefab) LOOK(RouteLampPrefab)
    LOOK(CoconutPrefab) LOOK(BoulderPrefab) LOOK(GeyserPrefab) LOOK(IciclePrefab) LOOK(IcicleSource) LOOK(DrawbridgePrefab)
    LOOK(DrawbridgePier) LOOK(RackCarPrefab) LOOK(TramPrefab) LOOK(FerryPrefab) LOOK(CaravanPrefab)
    LOOK(NichePrefab) LOOK(CabinPrefab) LOOK(BombVentPrefab) LOOK(CreekPrefab) LOOK(Sparks)
    LOOK(MistPrefab) LOOK(WetStonesPrefab) LOOK(LavaCliffPrefab)
    LOOK(PloughPrefab) LOOK(ConvoyGatePrefab) LOOK(LaybyPrefab) LOOK(SnowFencePrefab) LOOK(BoardwalkPrefab)
    LOOK(FootbridgeCrowd) LOOK(StreetCrowd) LOOK(IcicleHouses) LOOK(ShelfRocks) LOOK(Districts) LOOK(AmbientSky)
    LOOK(AmbientEquator) LOOK(AmbientGround) LOOK(FogColor) LOOK(EnvTint) LOOK(SnowCover) LOOK(LightColor)
    LOOK(FogStart) LOOK(FogEnd) LOOK(EdgeFadeStart) LOOK(EdgeFadeEnd) LOOK(LightIntensity) LOOK(ShadowStrength)
    LOOK(LightEuler) LOOK(Sky) LOOK(Post) LOOK(WeatherPrefab) LOOK(MusicIntroStems) LOOK(MusicStems) LOOK(Land)
    LOOK(Slide) LOOK(WaveHit) LOOK(Backdrop) LOOK(SeaSpitRock) LOOK(PeakRock) LOOK(Apron) LOOK(HillMidA)
    LOOK(HillMidB) LOOK(HillFarA) LOOK(HillFarB) LOOK(PeakA) LOOK(PeakB) LOOK(PeakSnow) LOOK(BackdropA)
    LOOK(BackdropB) LOOK(BackdropC) LOOK(TreeLineColor) LOOK(HeroGround) LOOK(HeroPath) LOOK(ApronAlt)
    LOOK(FinishGlow) LOOK(DuskTint) LOOK(DustColor) LOOK(DustColorAlt) LOOK(PerchBody) LOOK(PerchTip)
    LOOK(CombineDecor) LOOK(Butterflies) LOOK(SeaMoatDry) LOOK(PierShore) LOOK(AshlarHarbor) LOOK(ApronHug)
    LOOK(SeaSpitShelf) LOOK(RockPits) LOOK(QuayPits) LOOK(FinishMarkClear) LOOK(MarkClearSide) LOOK(KordonLedge)
    LOOK(LooseNoSeat) LOOK(DogaVariation) LOOK(DryStoneSeat) LOOK(MarkClearance) LOOK(StreetNoOverlap)
    LOOK(StreetAlignBounds) LOOK(GullNoShadow) LOOK(MarkHillDip) LOOK(FrontRockTall) LOOK(SeaDryLow)
    LOOK(StonePier) LOOK(WharfStone) LOOK(StreetFresh2) LOOK(BoxClearSeaMarks) LOOK(BoxClearHeroFallback)
    LOOK(HighClouds) LOOK(SinkRoadKit) LOOK(LongFences) LOOK(VillageForest) LOOK(AlpsFront) LOOK(AlpsFrontHigh)
    LOOK(FrontMirrorOnly) LOOK(AlpsNoBackBand) LOOK(SideDressStoneOnly) LOOK(QuayPontoon) LOOK(WoodPiers)
    LOOK(BridgeShoreDip) LOOK(PeninsulaFinal) LOOK(AlpsFrontSteady) LOOK(GapBackRow) LOOK(SideDress)
    LOOK(FarShoreRich) LOOK(BazaarRoof) LOOK(ModelSkyline) LOOK(LandmarkLowCamFit) LOOK(FreshPick)
    LOOK(FarShoreGalata) LOOK(PitStrataTones) LOOK(SeaPatchFollowsBeach) LOOK(PitMouthRubble) LOOK(TurfSeat)
    LOOK(AtmoKeepContrast) LOOK(KitVariation) LOOK(ApronFine) LOOK(PierWalk) LOOK(MarkClearNear)
    LOOK(HarborShallow) LOOK(PitStrata) LOOK(SlopeStones) LOOK(HarborBay) LOOK(RockWharfClear)
    LOOK(CalataNoTrees) LOOK(ShelfPlain) LOOK(QuayPitR4) LOOK(HarborInset) LOOK(FarTreeClumps) LOOK(PeakMassif)
    LOOK(ClearSky) LOOK(RichHills) LOOK(AmbientLife) LOOK(GrazersFaceX) LOOK(Peaks) LOOK(CloudShadows)
    LOOK(TreeLine) LOOK(LandmarksInOrder) LOOK(HeroFlankNative) LOOK(HeroFlankBehind) LOOK(SeatLandmarks)
    LOOK(LandmarkRiseFit) LOOK(HideMassif) LOOK(FrontLake) LOOK(FrontSeaLevel) LOOK(FencesOwnMaterial)
    LOOK(DeepSnow) LOOK(FrontIce) LOOK(FrontVary) LOOK(SnowCleft) LOOK(CleftIce) LOOK(IceHole)
    LOOK(EdgeGrassClumps) LOOK(FrontIceStepped) LOOK(ClearBoxes) LOOK(FjordSpits) LOOK(FarFjordCity)
    LOOK(LandmarkStreetGap) LOOK(IceRink) LOOK(PeakMassifFjord) LOOK(StraitLandmarks) LOOK(NaturalShore)
    LOOK(FarMarkClearSky) LOOK(FrontRockSpacing) LOOK(RoofRowZ) LOOK(FrontBoatsTo) LOOK(FrontBoatSpacing)
    LOOK(DuskIntensity) LOOK(HarborBoatSpacing) LOOK(HarborBoatScale) LOOK(AccentSpacing) LOOK(SlopeRise)
    LOOK(SlopeStart) LOOK(CalataDepth) LOOK(EdgeGrassSpacing) LOOK(GroveShare) LOOK(StreetHeroSpacing)
    LOOK(StreetHeroPatience) LOOK(StreetZ) LOOK(StreetModule) LOOK(HeroGroundReach) LOOK(LandmarkSpacing)
    LOOK(FrontLakeDrop) LOOK(LandmarkScale) LOOK(LandmarkZ) LOOK(ZoneSlice) LOOK(RoadPoleClear)
    LOOK(FenceModule) LOOK(HillScale) LOOK(FrontLakeTo) LOOK(ZoneExitFrom) LOOK(GrazerScale) LOOK(FlyerScale)
    LOOK(RiftWallZ) LOOK(RiftWallHeight) LOOK(BackRowSpacing) LOOK(GrazersNearZ)
    LOOK(ValleyWallZ) LOOK(ValleyWallRise) LOOK(SeaSpitMaxRise) LOOK(HarborBollardScale) LOOK(FrontBoatsFrom) LOOK(FrontBoatMinDrop)
    LOOK(FrontLakeLead) LOOK(FrontBoatOut) LOOK(FrontBoatMaxDrop) LOOK(ApronSandFrom) LOOK(MarkDipDepth)
    LOOK(FrontRockMaxTop) LOOK(DuskFrom) LOOK(StreetGapMin) LOOK(StreetGapMax) LOOK(AlpsSnowLine)
    LOOK(AlpsFlankScale) LOOK(SkylineShoreZ) LOOK(SkylineShoreNear) LOOK(MooredFerryAt) LOOK(LowFrontRadius)
    LOOK(FarMosqueAt) LOOK(HeroSquare) LOOK(GroundEffectNear) LOOK(FinishMarkScale) LOOK(RiftNotchFrom)
    LOOK(RiftNotchTo) LOOK(FrontRockWaterTop) LOOK(SlopeRiseGrow) LOOK(FinishClearFrom) LOOK(FrontRepeatGap)
    LOOK(ApronRise) LOOK(SeaSpitReach) LOOK(SeaDrop) LOOK(QuayOpenFrom) LOOK(FarShoreZ) LOOK(FrontLakeFrom)
    LOOK(BeachSlope) LOOK(TrackLineAt) LOOK(FrontTreesFrom) LOOK(CleftFrom) LOOK(GroveLateFrom)
    LOOK(GroveLateShare) LOOK(EdgeGrassFrom) LOOK(EdgeGrassTo) LOOK(FrontBankHeight) LOOK(TreesTo)
    LOOK(GrazerGap) LOOK(FogClearFrom) LOOK(FlyerGap) LOOK(CapeFrom) LOOK(FarFjordZ) LOOK(FarFjordDrop)
    LOOK(FrontIce2From) LOOK(FrontIce2To) LOOK(BridgeHumpFrom) LOOK(BridgeHumpTo) LOOK(FarFjordDropFrom)
    LOOK(FarFjordDropTo) LOOK(RiftWallFrom) LOOK(RiftWallTo) LOOK(FarMarkMinDepth) LOOK(ZoneFlatRise)
    LOOK(FrontLakeMirrorAt) LOOK(ValleyWallFrom) LOOK(ValleyWallTo) LOOK(MassifClipReach) LOOK(CityWallStyle)
    LOOK(FrontNoRepeat) LOOK(SlopeSteps) LOOK(HeroEchoCount) LOOK(HarborBollard) LOOK(BridgeFisher)
    LOOK(MooredFerry) LOOK(QuayBoat) LOOK(FinishLandmark) LOOK(Dolphin) LOOK(Sailboat) LOOK(CapeHeadland)
    LOOK(CapeRocks) LOOK(FrontLakeMirror) LOOK(CampSignPrefab)
    LOOK(BuoyPrefab) LOOK(CavePathPrefab) LOOK(BasaltStepsPrefab)
    LOOK(BoardVentPrefab) LOOK(LavaArchPrefab) LOOK(IceFallPrefab) LOOK(IceFallPrefabB) LOOK(CoastRoadPrefab)
    LOOK(PylonPrefab) LOOK(StationLowPrefab) LOOK(StationTopPrefab) LOOK(StairsPrefab) LOOK(SnowMoundPrefab)
    LOOK(LakePlatePrefab) LOOK(SnowBridgePrefab) LOOK(FrontBoats) LOOK(ZoneNear)
    LOOK(FrontRocks) LOOK(RoofRow) LOOK(HarborBoats) LOOK(AlpsFrontKit) LOOK(ApronScatter) LOOK(FarTrees)
    LOOK(Grazers) LOOK(Swimmers) LOOK(Hares) LOOK(Lizards) LOOK(EdgeGrass) LOOK(Trees) LOOK(Pines) LOOK(Bushes)
    LOOK(Rocks) LOOK(Clouds) LOOK(Fences) LOOK(Flowers) LOOK(Landmarks) LOOK(StreetFronts) LOOK(StreetHeroes)
    LOOK(StreetProps) LOOK(Flyers) LOOK(HeroFlanks) LOOK(HeroEchoes) LOOK(ZoneDressingExit) LOOK(ZoneDressing)
    LOOK(RoadSigns) LOOK(RoadPoles) LOOK(Village) LOOK(Tykky) LOOK(GroveTrees) LOOK(FrontTrees) LOOK(LateTrees)
    LOOK(ValleyWall) LOOK(HillSteads) LOOK(CampSignTextMaterial) LOOK(HillMaterial) LOOK(ApronMaterial) LOOK(CloudMaterial)
    LOOK(PeakMaterial) LOOK(IceMassMaterial) LOOK(SnowMassMaterial) LOOK(GlowMaterial) LOOK(FrontIce2Material)
    LOOK(LightPoolMaterial) LOOK(FinishHaloMaterial) LOOK(FinishCoreMaterial) LOOK(SeaSteps)
    LOOK(FrontBoatWindows) LOOK(ApronBareSpans) LOOK(PalaceRoofSpans) LOOK(QuayOpenSpans) LOOK(HillSkylineSpans)
    LOOK(TramDecorSpans) LOOK(RoofRowSpans) LOOK(ApronSandSpans) LOOK(FarTreeSkip) LOOK(RoofRowSpan)
    LOOK(FrontLake2) LOOK(PeninsulaSpan) LOOK(SlopeSpan) LOOK(CalataSpan) LOOK(NearKitBand) LOOK(Harbors)
    LOOK(CityWallStyleSpans) LOOK(WaterPockets) LOOK(StraitFerryAt) LOOK(QuaySpanEdgeZ) LOOK(QuayBoatsAt)
    LOOK(PigeonSquaresAt) LOOK(QuaySpanDrop) LOOK(LandmarkAt) LOOK(LandmarkDepth) LOOK(LandmarkScales)
    LOOK(LandmarkYaw) LOOK(LandmarkTopFit) LOOK(GrazerAt) LOOK(LandmarkSink) LOOK(LandmarkHero)
    LOOK(LandmarkSea) LOOK(LandmarkSeat) LOOK(LandmarkFlat) LOOK(ZoneActs) LOOK(AlpsAccents) LOOK(CampSignFont)
}
// clang-format on
#undef LOOK

template <typename Record>
void ReadRecord(Node node, Record& record)
{
    int known = 0;
    Fields(record,
           [&](std::string_view name, auto& value)
           {
               if (const Node found = node.Find(name))
               {
                   ++known;
                   Read(found, value);
               }
           });
    if (const int others = node.Count() - known - (node.Find("Like") ? 1 : 0); others > 0)
        throw FormatError(std::to_string(others) + " members that a look doesn't have");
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
