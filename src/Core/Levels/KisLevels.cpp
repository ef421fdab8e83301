/*
 * Holds one hand-built world as constant data: scenes are lists of piece names, levels are lists
 * of scenes, and Box at the end gathers the ten levels with their chapter names, target times and
 * card tables. Nothing is drawn at random here, so a level's course can be read off its lists in
 * order. A scene named in several places is one array, so an edit to it changes each level that
 * uses it. The arrays are constexpr with static storage, so views into them hold for the whole
 * run.
 */
#include "Core/Levels/LevelSets.h"
#include "Core/Track/BoxTags.h"

// From Lapland to the North Cape, over ice, steps and avalanche slopes.
namespace Tornik::Core
{
namespace
{
using Kind = TrackSegmentKind;
using Scene = const std::string_view[];
using Level = const BoxWorld::Scene[];

// The Scene alias leaves the array size open, so the compiler counts the names and a scene can
// grow or shrink without a second edit. The entries are plain strings, so a misspelt piece name
// still compiles. No scene lists an ItemBox piece.
constexpr Scene Ounasjoki = {"Flat_16", "Ice_24", "Flat_16", "Icicle_14", "Flat_16"};
constexpr Scene Kemijoki = {"Flat_16", "Ice_40", "Flat_16", "Icicle_14", "Flat_16"};
constexpr Scene Ounasvaara = {"HillLarge_48", "Descent_30", "Icicle_14", "Flat_16", "Ice_40", "Flat_16"};
constexpr Scene Napapiiri = {"HillSmall_24", "Icicle_14", "Flat_16", "Ice_40", "Flat_20"};
// One of six scenes that hold a single long card between two Flat_16; the others are Jarvi,
// Lyngseidet, Solliveien, Foss and Konvoy. No level puts two of these six next to each other, so a
// plain scene stands between the cards.
constexpr Scene Tykky = {"Flat_16", "KarTuneli_76", "Flat_16"};
// Ends on ice, so what follows matters: both levels that use it go on with a scene that opens with
// Flat_16. No scene, and no join between scenes, puts a gap or a wall straight behind ice.
constexpr Scene Laavu = {"Flat_20", "Icicle_14", "HillSmall_24", "Flat_20", "Ice_24"};
constexpr Scene Taivaskero = {"HillLarge_48", "Flat_20"};
constexpr Scene Nammalakuru = {"Flat_16", "Icicle_14", "Flat_20", "Gap_9", "Flat_20"};
constexpr Scene Koy = {"Flat_16", "KarBasamagiKisa_8", "Flat_16", "Obstacle_20"};
constexpr Scene Jarvi = {"Flat_16", "CatlakGol_90", "Flat_16"};
constexpr Scene Victorialeden = {"Flat_16", "KarBasamagiKisa_8", "Flat_16", "Icicle_14"};
constexpr Scene Treriksroset = {"Flat_20", "KarBasamagiKisa_8", "HillSmall_24", "Icicle_14", "Flat_16"};
constexpr Scene Skibotndalen = {"KarBasamagi_10",    "Flat_20",    "Descent_40", "Flat_20",
                                "KarBasamagiKisa_8", "Descent_30", "Flat_20"};
// Ends on a gap, so the next scene has to offer ground to land on. Gorsa, Olderdalen and
// Lyngseidet, which follow it in levels 4 and 10, all open with Flat_16.
constexpr Scene Gorsa = {"Flat_16", "HillSmall_24", "Avalanche_24", "Flat_16", "Gap_9"};
constexpr Scene Olderdalen = {"Flat_16", "Icicle_14", "Flat_16", "KarBasamagi_10", "Descent_40"};
constexpr Scene Lyngseidet = {"Flat_16", "CigKoprusu_78", "Flat_16"};
constexpr Scene Kjosen = {"Flat_16", "Ice_40", "Flat_20", "Icicle_14", "Flat_16"};
constexpr Scene Svensby = {"Flat_16", "WallLow_16", "Flat_20", "Obstacle_20", "Flat_16", "Icicle_14"};
constexpr Scene Breivikeidet = {"Flat_16", "Avalanche_24", "Flat_16", "HillSmall_24", "Flat_20", "Flat_16"};
constexpr Scene Tromsdalen = {"Flat_20", "Icicle_14", "Flat_16", "HillSmall_24", "Icicle_14"};
constexpr Scene Solliveien = {"Flat_16", "Teleferik_88", "Flat_16"};
constexpr Scene Sherpatrappa = {"KarBasamagi_10", "Flat_16", "Icicle_14", "Flat_16", "KarBasamagiKisa_8", "Flat_20"};
constexpr Scene Bjorkelia = {"HillSmall_24", "Icicle_14", "Flat_20", "Obstacle_20", "Flat_16"};
constexpr Scene Storsteinen = {"Flat_16", "Icicle_14", "Flat_20", "HillSmall_24", "Flat_16"};
constexpr Scene Bruhode = {"Ramp_26", "Flat_20", "KarBasamagiKisa_8"};
constexpr Scene Tromsobrua = {"HillLarge_48", "Flat_16"};
constexpr Scene Prostneset = {"Flat_20", "KarBasamagiKisa_8", "Flat_20", "Gap_9"};
constexpr Scene Storgata = {"Flat_20", "KarBasamagiKisa_8", "Flat_20", "Tunnel_14",
                            "Flat_20", "Obstacle_20",       "Flat_20"};
constexpr Scene Polarmuseet = {"Wall_16", "Flat_20", "Icicle_14", "Flat_16", "Obstacle_20", "HillSmall_24", "Flat_20"};
constexpr Scene Prestvannet = {"Flat_16", "KarBasamagiKisa_8", "HillSmall_24", "Icicle_14", "Flat_16", "Ice_60"};
constexpr Scene PrestvannetSon = {"Flat_16", "Icicle_14", "Flat_20", "Ice_40", "Flat_20"};
constexpr Scene Kaldfjord = {"Icicle_14", "Flat_16", "Ice_40", "HillSmall_24", "Flat_16"};
constexpr Scene Foss = {"Flat_16", "BuzSelalesi_60", "Flat_16"};
constexpr Scene Bratt = {"Flat_16", "Descent_40", "Icicle_14", "Flat_16", "Ramp_18"};
constexpr Scene Galleri = {"Flat_20", "Tunnel_22", "Flat_20", "Avalanche_24", "Flat_20"};
constexpr Scene Botn = {"Descent_30", "Flat_16", "Icicle_14", "Flat_20", "Tunnel_14", "Flat_16"};
constexpr Scene Jiepmaluokta = {"Flat_16", "HillSmall_24", "Flat_20", "Icicle_14", "Flat_16"};
constexpr Scene Altaelva = {"Flat_20", "Ice_60", "Flat_16", "Icicle_14", "Flat_16"};
constexpr Scene Dalen = {"Flat_16", "Avalanche_24", "Descent_40", "Flat_20", "Icicle_14", "Flat_16"};
constexpr Scene DalenSon = {"Flat_16", "Tunnel_22", "Flat_20", "HillSmall_24", "Icicle_14", "Flat_16"};
constexpr Scene Sautso = {"Flat_16", "Gap_6", "Flat_20", "Icicle_14", "Flat_20", "WallLow_16", "Flat_20"};
// Opens with a gap and so depends on the scene before it. Level 8 places it behind Sautso both
// times, which ends with Flat_20.
constexpr Scene Kanten = {"Gap_9", "Flat_16", "Avalanche_24", "Ramp_26", "Flat_16"};
constexpr Scene Leirbotn = {"Icicle_14",      "Flat_20", "Obstacle_20", "Flat_20",
                            "KarBasamagi_10", "Flat_16", "HillSmall_24"};
constexpr Scene Konvoy = {"Flat_16", "Konvoy_80", "Flat_16"};
constexpr Scene Gjerde = {"Icicle_14", "Flat_16",    "Obstacle_20", "Flat_20",
                          "Flat_20",   "WallLow_16", "Flat_16",     "Obstacle_20"};
constexpr Scene Vidda = {"Flat_20", "Icicle_14", "HillSmall_24", "Flat_20",
                         "Ice_24",  "Flat_16",   "Obstacle_20",  "Flat_16"};
constexpr Scene Skaidi = {"KarBasamagi_10", "Flat_16", "Descent_40", "Flat_16", "Obstacle_20", "Flat_16"};
// The scene with the most pieces, and the one place in this world with Descent_55, which the Open
// list below names.
constexpr Scene Tunnelen = {"Icicle_14", "Flat_16", "Tunnel_22", "Descent_55", "Flat_16", "Icicle_14",
                            "Flat_16",   "Ramp_26", "Flat_16",   "Ramp_26",    "Flat_16"};
constexpr Scene Honningsvag = {"Icicle_14", "Flat_16", "WallLow_16", "Flat_20", "Gap_9", "Flat_20", "Tunnel_14"};
constexpr Scene Plataa = {"Flat_16", "Icicle_14", "Flat_16", "Ramp_26", "Flat_16", "Ramp_18", "Flat_20"};

constexpr Level Level1 = {Ounasjoki, Kemijoki, Ounasvaara, Napapiiri};
constexpr Level Level2 = {Tykky, Laavu, Tykky, Laavu, Taivaskero, Tykky, Nammalakuru};
// Levels 3, 5, 7 and 9 share one rhythm: a single card scene takes every second place, here Jarvi
// at 2, 4, 6 and 8. They have an odd number of scenes or close with a plain one, so the card is
// neither first nor last.
constexpr Level Level3 = {Koy, Jarvi, Victorialeden, Jarvi, Treriksroset, Jarvi, Victorialeden, Jarvi, Skibotndalen};
constexpr Level Level4 = {Gorsa,      Gorsa,  Olderdalen, Lyngseidet, Kjosen,
                          Lyngseidet, Kjosen, Svensby,    Lyngseidet, Breivikeidet};
constexpr Level Level5 = {Tromsdalen,   Solliveien, Sherpatrappa, Solliveien, Bjorkelia,  Solliveien,
                          Sherpatrappa, Solliveien, Sherpatrappa, Solliveien, Storsteinen};
constexpr Level Level6 = {Bruhode,  Tromsobrua,  Prostneset,  Prostneset,  Storgata,      Storgata,
                          Storgata, Polarmuseet, Polarmuseet, Prestvannet, PrestvannetSon};
constexpr Level Level7 = {Kaldfjord, Foss,    Bratt, Foss,  Galleri, Foss,    Bratt,
                          Foss,      Galleri, Foss,  Bratt, Foss,    Galleri, Botn};
constexpr Level Level8 = {Jiepmaluokta, Jiepmaluokta, Altaelva, Altaelva, Dalen,  Altaelva, Altaelva,
                          DalenSon,     Sautso,       Kanten,   Dalen,    Sautso, Kanten,   Sautso};
constexpr Level Level9 = {Leirbotn, Konvoy, Gjerde, Konvoy, Vidda, Konvoy, Gjerde, Konvoy,
                          Vidda,    Konvoy, Gjerde, Konvoy, Vidda, Konvoy, Skaidi};
// Walks through the earlier levels in order, with at least one scene from each of levels 1 to 9,
// and adds Tunnelen, Honningsvag and Plataa, which no other level uses. Changing an earlier scene
// can therefore change the finale too.
constexpr Level Level10 = {Ounasjoki,  Kemijoki,    Tykky,      Laavu,        Jarvi,      Victorialeden, Gorsa,
                           Lyngseidet, Kjosen,      Solliveien, Bruhode,      Tromsobrua, Storgata,      Foss,
                           Bratt,      Foss,        Galleri,    Jiepmaluokta, Sautso,     Vidda,         Konvoy,
                           Tunnelen,   Honningsvag, Konvoy,     Plataa};

// These entries stop at the underscore, where the scenes carry full names such as KarTuneli_76, so
// they fit as prefixes and not as whole names.
constexpr std::string_view Hard[] = {"KarTuneli_", "CatlakGol_", "CigKoprusu_"};
// Mixes a full name, Descent_55, with two prefixes, so Descent_30 and Descent_40 stay outside the
// list.
constexpr std::string_view Open[] = {"Descent_55", "Teleferik_", "Konvoy_"};

// Each row gives a segment kind, the tags of its two routes and a note that names the routes in
// the same order as the tags. In the notes a red route goes with Attack, a blue one with Defense,
// and one without boxes with Auto.
constexpr CardBoxes Cards[] = {
    {Kind::SnowTunnel, BoxTags::Attack, BoxTags::Auto,
     "tumsek ustu kirmizi, tunel kutusuz (hiz): catal yok (gocuk gibi)"},
    {Kind::CrackLake, BoxTags::Attack, BoxTags::Auto, "kiyi rafi kirmizi, catlak gol kutusuz: catal yok"},
    {Kind::ChairLift, BoxTags::Auto, BoxTags::Defense,
     "teleferik kutusuz (hiz), yamac patikasi ikilisi mavi: catal yok (disli tren gibi)"},
    {Kind::AvalancheBridge, BoxTags::Auto, BoxTags::Defense,
     "cig koprusu kutusuz, donmus dere ikilisi mavi: catal yok"},
    {Kind::IceFallCard, BoxTags::Auto, BoxTags::Defense,
     "buz sutunlari ve kas kutusuz, kiyi yolu ikilisi mavi: catal yok"},
    {Kind::ConvoyCard, BoxTags::Auto, BoxTags::Defense, "yayla kutusuz, kar yarigi ikilisi mavi: catal yok"},
};
}

// Designated initialisers must keep the order in which BoxWorld declares its members.
// TargetSeconds and Levels run in step from index 0: 60 goes with Level1 and 300 with Level10.
// Chapters has eleven entries, so Rovaniemi stands at index 1; a new level needs an entry in all
// three lists.
constexpr BoxWorld KisLevels::Box = {
    .World = 1,
    .Key = "kuzey",
    .Name = "Kuzey",
    .Chapters = {"", "Rovaniemi", "Pallas", "Kilpisjärvi", "Lyngen", "Tromsø Tepesi", "Tromsø Köprüsü", "Ersfjord",
                 "Alta", "Finnmark", "Nordkapp"},
    .TargetSeconds = {60, 80, 100, 120, 135, 145, 155, 180, 210, 300},
    .Levels = {Level1, Level2, Level3, Level4, Level5, Level6, Level7, Level8, Level9, Level10},
    .HardBeats = Hard,
    .OpenBeats = Open,
    .Cards = Cards,
};
}
