/*
 * Lays out ten courses as scenes of piece names, levels of scenes and one BoxWorld that ties them
 * together. A scene often stands next to its own copy, so its last piece meets its first, and both
 * ends matter when it is edited. The levels share no common tail; each closes on a different
 * scene, and that scene ends on a flat piece. The unnamed namespace keeps names such as Level1,
 * Hard and Cards from clashing with the same names in another world's file.
 */
#include "Core/Levels/LevelSets.h"
#include "Core/Track/BoxTags.h"

// From the lava field to Katla, past geysers, waterfalls and the black beach.
namespace Tornik::Core
{
namespace
{
using Kind = TrackSegmentKind;
using Scene = const std::string_view[];
using Level = const BoxWorld::Scene[];

constexpr Scene Brimketill = {"Flat_16", "Gap_6", "Flat_16"};
constexpr Scene Sundhnukur = {"Flat_16", "LavaBridge_14", "Flat_16"};
constexpr Scene Geldingadalir = {"Flat_16", "LavaBomb_16", "Flat_16", "HillLarge_48", "Descent_30", "Flat_16"};
constexpr Scene Meradalir = {"Flat_16", "LavNehri_84", "Flat_16"};
constexpr Scene Hrutur = {"HillSmall_24", "Flat_16", "LavaBomb_16", "Flat_16", "Ash_24", "Flat_16"};
constexpr Scene Kirkja = {"Geyser_14", "Flat_20", "HillSmall_24", "Obstacle_20", "Flat_16"};
constexpr Scene Graenavatn = {"Flat_20", "Gap_9", "Flat_16", "Geyser_14", "Flat_16"};
// Level 2 lists this three times in a row. Each copy is 16 + 56 + 16 = 88 metres, and where two
// copies meet, their flats join to 32 metres.
constexpr Scene Seltun = {"Flat_16", "TahtaYol_56", "Flat_16"};
// Ends on a ramp, as Logberg does. The scenes that follow them, Kleifarvatn and Oxara, open with
// Flat_16.
constexpr Scene Sveifluhals = {"Flat_20", "WallLow_16", "Flat_20", "Kademe_10", "Flat_16", "HillSmall_24", "Ramp_18"};
constexpr Scene Kleifarvatn = {"Flat_16", "Geyser_14", "Flat_16", "Tunnel_14", "Flat_20"};
constexpr Scene Hakid = {"Kademe_10", "Flat_20", "WallLow_16", "Flat_16", "HillSmall_24", "Flat_20", "KademeKisa_8"};
constexpr Scene Almannagja = {"Flat_16", "FayYarigi_64", "Flat_16"};
constexpr Scene Logberg = {"Kademe_10", "Flat_20", "WallLow_16", "Flat_16", "Obstacle_20", "Flat_20", "Ramp_18"};
constexpr Scene Oxara = {"Flat_16", "KademeKisa_8", "Flat_20", "Gap_6", "Flat_16", "Gap_9", "Flat_16"};
constexpr Scene Oxararfoss = {"Flat_16", "Kademe_10", "Flat_16", "Ramp_26", "Flat_16", "Ramp_18", "Flat_16"};
constexpr Scene Blesi = {"Flat_16", "Geyser_14", "Flat_20", "Gap_6", "Flat_16"};
constexpr Scene Strokkur = {"Flat_16", "HillSmall_24", "Flat_16", "Geyser_14", "Flat_16"};
constexpr Scene Sinter = {"Flat_16", "GayzerTarlasi_84", "Flat_16"};
constexpr Scene Laugarfjall = {"Kademe_10", "Flat_16", "HillMedium_36", "Ramp_26", "Flat_16"};
constexpr Scene Litli = {"Flat_16", "Obstacle_20", "Flat_16", "Geyser_14", "Flat_20"};
constexpr Scene Stigi = {"KademeKisa_8", "Flat_16", "Obstacle_20", "Flat_16", "Kademe_10", "HillSmall_24", "Flat_20"};
constexpr Scene Foss = {"Flat_16", "Kademe_10", "Flat_16", "SisSutunu_60", "Flat_16"};
constexpr Scene Pallur = {"KademeKisa_8", "Flat_16", "Obstacle_20", "Ramp_18", "Flat_20", "WallLow_16", "Flat_20"};
constexpr Scene Gljufur = {"Flat_16", "SisSutunu_60", "Flat_16", "KademeKisa_8", "Flat_16"};
constexpr Scene Brattholt = {"Flat_20", "Kademe_10", "Flat_20", "HillMedium_36", "Flat_16"};
constexpr Scene Stong = {"LavaBomb_16", "Flat_20", "Ash_40", "Flat_20", "HillSmall_24"};
constexpr Scene Gjain = {"Flat_16", "LavSelalesi_88", "Flat_16"};
constexpr Scene Hjalparfoss = {"Flat_16", "LavaBridge_14", "Flat_16", "Tunnel_14", "Flat_16"};
// Ends on a hill and starts with a lava bomb, so between its two copies in level 6 no flat
// separates them. In level 10 Brennisteinsalda follows and opens with Flat_20.
constexpr Scene Burfell = {"LavaBomb_16", "Flat_16", "Ash_40", "Flat_20", "LavaBomb_16", "Flat_20", "HillLarge_48"};
constexpr Scene Heklugja = {"LavaBomb_16", "Flat_16", "LavaBomb_16", "Flat_16", "Ash_24", "Flat_16", "Flat_16"};
constexpr Scene Laug = {"Gap_6", "Flat_16", "Geyser_14", "HillSmall_24", "Flat_16"};
constexpr Scene Laugahraun = {"Flat_20", "Ash_40", "Flat_16", "LavaBomb_16", "Flat_16", "Obstacle_20", "Flat_20"};
// Comes three times in level 7, at 160 metres each. Hrafntinnusker brings the same
// RiyolitKaydiragi_48 twice more, so that level holds five of them.
constexpr Scene Brennisteinsalda = {"Flat_20", "Geyser_14",           "Flat_20", "Ramp_26",
                                    "Flat_16", "RiyolitKaydiragi_48", "Flat_16"};
constexpr Scene Blahnukur = {"HillLarge_48", "Flat_20", "Kademe_10", "Flat_20", "HillMedium_36"};
constexpr Scene Hrafntinnusker = {"Ramp_18", "Flat_20", "Geyser_14", "Flat_20", "RiyolitKaydiragi_48", "Flat_16"};
constexpr Scene Laugavegur = {"Flat_16", "WallLow_16", "Flat_20"};
constexpr Scene Seljaland = {"Flat_16", "PerdeArkasi_60", "Flat_16"};
constexpr Scene Gljufrabui = {"Flat_20", "KademeKisa_8", "Flat_16", "Gap_6", "Flat_20"};
constexpr Scene Hlid = {"Flat_20", "Ramp_18", "Flat_20", "HillSmall_24", "Kademe_10", "Flat_20", "Obstacle_20"};
// Opens on a gap and borrows the run-up from the scene before: Seljaland's Flat_16 in levels 8 and
// 10, or the Flat_20 that ends its own first copy.
constexpr Scene Skogafoss = {"Gap_9",        "Flat_20", "KademeKisa_8", "Flat_16",
                             "HillSmall_24", "Flat_20", "Kademe_10",    "Flat_20"};
constexpr Scene Fimmvorduhals = {"Flat_20", "Ramp_26", "Flat_20", "Gap_6", "Flat_16", "LavaBomb_16", "Flat_16"};
constexpr Scene Skogar = {"Flat_20", "HillSmall_24", "Flat_16"};
// The only scene here with Descent_40, and so the only one that this entry of Open fits. The
// descent in Geldingadalir is Descent_30.
constexpr Scene Dyrholaey = {"Ramp_26", "Flat_16",      "Kademe_10", "Flat_16",    "Tunnel_14",
                             "Flat_16", "KademeKisa_8", "Flat_16",   "Descent_40", "Flat_16"};
constexpr Scene Tabela = {"Flat_16", "IsikliTabela_64", "Flat_16"};
constexpr Scene Halsanef = {"Flat_16", "Tunnel_22", "Flat_20", "Kademe_10", "HillLarge_48"};
constexpr Scene Reynisdrangar = {"Flat_16", "IsikliTabela_64", "Flat_16", "Gap_9", "Flat_16"};
// Reynisdrangar with 30 metres of flat at its end instead of 16, 135 metres in place of 121. It
// closes level 9.
constexpr Scene ReynisdrangarSon = {"Flat_16", "IsikliTabela_64", "Flat_16", "Gap_9", "Flat_30"};
constexpr Scene Kotlujokull = {"Ash_40", "Flat_20", "Gap_6", "Flat_16", "LavaBomb_16", "Flat_16", "HillSmall_24"};
constexpr Scene Myrdalssandur = {"Flat_20", "Gap_6", "Flat_20", "LavaBridge_14", "Flat_16"};
// No other scene has IsiBacasi_88, so the ThermalCard row and the IsiBacasi_ entry below matter to
// level 10 alone.
constexpr Scene Hjorleifshofdi = {"Flat_16", "IsiBacasi_88", "Flat_16", "HillLarge_48", "Flat_16"};
constexpr Scene Vik = {"Flat_16", "LavaBomb_16", "Flat_16", "Ramp_26", "Flat_16", "Ash_24", "Flat_16"};

// The scenes add up to 38 + 46 + 142 + 116 + 112 = 454 metres before any box is added.
constexpr Level Level1 = {Brimketill, Sundhnukur, Geldingadalir, Meradalir, Hrutur};
constexpr Level Level2 = {Kirkja, Graenavatn, Seltun, Seltun, Seltun, Sveifluhals, Kleifarvatn};
constexpr Level Level3 = {Hakid, Almannagja, Almannagja, Almannagja, Logberg, Oxara, Oxara, Oxararfoss};
constexpr Level Level4 = {Blesi,    Blesi, Strokkur, Sinter,      Strokkur, Sinter,
                          Strokkur, Litli, Litli,    Laugarfjall, Sinter};
constexpr Level Level5 = {Stigi, Stigi, Foss, Foss, Pallur, Pallur, Gljufur, Gljufur, Gljufur, Brattholt};
constexpr Level Level6 = {Stong, Stong, Gjain, Gjain, Gjain, Hjalparfoss, Burfell, Burfell, Heklugja, Heklugja};
constexpr Level Level7 = {Laug,      Laug,      Laugahraun,     Brennisteinsalda, Brennisteinsalda, Brennisteinsalda,
                          Blahnukur, Blahnukur, Hrafntinnusker, Hrafntinnusker,   Laugavegur};
constexpr Level Level8 = {Seljaland, Seljaland, Seljaland, Gljufrabui, Gljufrabui,    Gljufrabui,    Hlid,  Hlid, Hlid,
                          Seljaland, Seljaland, Skogafoss, Skogafoss,  Fimmvorduhals, Fimmvorduhals, Skogar};
// The eight copies of Tabela alone run to 8 × 96 = 768 metres. With the two Reynisdrangar scenes,
// IsikliTabela_64 comes ten times.
constexpr Level Level9 = {Dyrholaey, Dyrholaey, Tabela,        Tabela,          Tabela,   Tabela,
                          Tabela,    Tabela,    Tabela,        Tabela,          Halsanef, Halsanef,
                          Halsanef,  Halsanef,  Reynisdrangar, ReynisdrangarSon};
// Takes two to four scenes from each of levels 1 to 9, in that order and without repeats, then
// adds four that no other level uses, from Kotlujokull to Vik. An edit to a shared scene changes
// the length of this level as well.
constexpr Level Level10 = {Brimketill,  Sundhnukur,       Geldingadalir,  Meradalir, Seltun,    Kleifarvatn, Almannagja,
                           Oxara,       Sinter,           Strokkur,       Foss,      Gljufur,   Stong,       Gjain,
                           Burfell,     Brennisteinsalda, Laug,           Seljaland, Skogafoss, Tabela,      Halsanef,
                           Kotlujokull, Myrdalssandur,    Hjorleifshofdi, Vik};

// How much of a name is written decides what it catches: a bare Lav would also take in LavaBomb_16
// and LavSelalesi_88. As they stand, the two entries fit pieces in levels 1, 6 and 10.
constexpr std::string_view Hard[] = {"LavaBridge_", "LavNehri_"};
// SisSutunu_ occurs in Foss and Gljufur, so it concerns levels 5 and 10.
constexpr std::string_view Open[] = {"Descent_40", "SisSutunu_", "IsiBacasi_"};

// The tags follow the order in which the note names the ways. For LavaRiverCard the ash path has a
// red pair, hence Attack, and the rafts have no box, hence Auto. ScreeCard's note is of another
// sort: it tells of one pair at the top of the slope that both ways share.
constexpr CardBoxes Cards[] = {
    {Kind::LavaRiverCard, BoxTags::Attack, BoxTags::Auto,
     "kul patikasi ikilisi kirmizi, sallar kutusuz (hiz): catal yok"},
    {Kind::GeyserFieldCard, BoxTags::Auto, BoxTags::Defense,
     "sinter rafi kutusuz (hiz), catlak alti ikilisi mavi: catal yok"},
    {Kind::LavaFallCard, BoxTags::Attack, BoxTags::Defense,
     "bazalt kemer tek kirmizi, kemer alti (cukur) ikilisi mavi (ust yola tek kirmizi, kutusuz > 8 s)"},
    {Kind::ThermalCard, BoxTags::Attack, BoxTags::Defense,
     "obsidyen raf tek kirmizi, kul seridi ikilisi mavi (ust yola tek kirmizi, kutusuz > 8 s)"},
    {Kind::BoardwalkCard, BoxTags::Attack, BoxTags::Defense,
     "tahta yol tek kirmizi, sicak camur ikilisi mavi (ust yola tek kirmizi, kutusuz > 8 s)"},
    {Kind::RiftCard, BoxTags::Attack, BoxTags::Defense,
     "yarik kenari tek kirmizi, kuytu patika ikilisi mavi (ust yola tek kirmizi, kutusuz > 8 s)"},
    {Kind::MistCard, BoxTags::Attack, BoxTags::Defense,
     "sis rafi tek kirmizi, islak kaya ikilisi mavi (ust yola tek kirmizi, kutusuz > 8 s)"},
    {Kind::CurtainCard, BoxTags::Attack, BoxTags::Auto,
     "magara yolu ikilisi kirmizi, gol kiyisi kutusuz (hiz): catal yok (Akdeniz rihtimi gibi)"},
    {Kind::SignalBeachCard, BoxTags::Attack, BoxTags::Auto,
     "bazalt basamaklar ikilisi kirmizi, islak kum kutusuz (hiz): catal yok"},
    {Kind::ScreeCard, BoxTags::Attack, BoxTags::Auto,
     "yokusun basinda iki yol ortak ikili: acik inis oncesi tek kirmizi"},
};
}

// Key becomes part of file names: TrackFile::PathOf makes tracks/izlanda-03.json of level 3, so a
// new key means renaming the track files. Name is separate from it and can carry letters such as
// İ. The extern declaration in LevelSets.h is what lets other files link to this constant, which
// would otherwise stay local to this one.
constexpr BoxWorld VolkanLevels::Box = {
    .World = 3,
    .Key = "izlanda",
    .Name = "İzlanda",
    .Chapters = {"", "Lav Alanı", "Krýsuvík", "Þingvellir", "Geysir", "Gullfoss", "Hekla", "Landmannalaugar",
                 "Seljalandsfoss ve Skógafoss", "Reynisfjara", "Katla"},
    .TargetSeconds = {60, 80, 100, 120, 135, 145, 155, 180, 210, 300},
    .Levels = {Level1, Level2, Level3, Level4, Level5, Level6, Level7, Level8, Level9, Level10},
    .HardBeats = Hard,
    .OpenBeats = Open,
    .Cards = Cards,
};
}
