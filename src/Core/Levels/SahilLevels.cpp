/*
 * Holds the ten courses of one world as constant data in three layers. A scene is a short run of
 * catalogue piece names, a level strings scenes together, and the BoxWorld at the end gathers the
 * levels with their chapter names, target times and box rules. Many scenes serve several levels,
 * so a change to one reaches each level that lists it. The compiler doesn't check the names: a
 * misspelt one builds, and PieceLibrary::Specs then leaves the piece out. No scene names an
 * ItemBox_ piece, since the level script adds the plain ones.
 */
#include "Core/Levels/LevelSets.h"
#include "Core/Track/BoxTags.h"

// Along the Mediterranean from Málaga to Bodrum: beaches, harbours, city walls and a lot of stairs.
namespace Tornik::Core
{
namespace
{
using Kind = TrackSegmentKind;
using Scene = const std::string_view[];
using Level = const BoxWorld::Scene[];

constexpr Scene Alcazaba = {"Flat_16", "Descent_30", "Flat_16", "Merdiven_10", "Flat_16", "Tunnel_14", "Flat_16"};
constexpr Scene Kapilar = {"Descent_30", "Flat_16", "MerdivenKisa_8", "Flat_16", "Tunnel_14", "Flat_16"};
constexpr Scene Pergola = {"Flat_16", "Obstacle_20", "Flat_16"};
constexpr Scene Malagueta = {"Flat_16", "Crab_14", "Flat_16", "HillSmall_24", "Flat_16"};
constexpr Scene Liman = {"Flat_16", "Gap_6", "Flat_20"};
// Ends on a gap, so the flat behind it has to come from the next scene. Sur in level 2 and Passeig
// in level 10 both open with Flat_16.
constexpr Scene Kayalar = {"Flat_20", "Crab_14", "HillSmall_24", "Flat_16", "Crab_14", "Flat_16", "Gap_9"};
constexpr Scene Sur = {"Flat_16", "Wall_16", "Flat_30", "MerdivenKisa_8", "Ramp_18", "Flat_20"};
constexpr Scene KaleTepe = {"MerdivenKisa_8", "Flat_16", "HillMedium_36", "Ramp_26", "Flat_30"};
constexpr Scene Fosc = {"Coconut_14", "Flat_30", "Descent_30", "Flat_30", "Tunnel_14", "Flat_20", "Merdiven_10"};
constexpr Scene PlayaNorte = {"Flat_16", "Coconut_14", "Flat_30"};
constexpr Scene Passeig = {"Flat_16", "Kordon_32", "Flat_16", "Crab_14", "Flat_16"};
// Passeig with the shorter Kordon, 86 metres in place of 94. Level 3 opens with it and brings the
// full length later.
constexpr Scene PasseigKisa = {"Flat_16", "Kordon_24", "Flat_16", "Crab_14", "Flat_16"};
constexpr Scene Escullera = {"Flat_16", "Gap_12", "Flat_16", "Crab_14", "Flat_16"};
constexpr Scene Voley = {"Coconut_14", "Flat_20", "Obstacle_20", "Flat_16", "HillSmall_24", "Flat_30", "Crab_14"};
constexpr Scene Rampa = {"Flat_16", "Merdiven_10", "Ramp_18", "Flat_16"};
constexpr Scene Chiringuito = {"Coconut_14", "Flat_16", "Tunnel_14", "Flat_20", "Obstacle_20"};
constexpr Scene Koy = {"Merdiven_10", "Flat_20", "Gap_9", "Flat_30", "MerdivenKisa_8", "Flat_16"};
constexpr Scene Havuz = {"Flat_16", "KayaHavuzu_90", "Flat_16"};
constexpr Scene Ronda = {"MerdivenKisa_8", "Flat_16",      "HillMedium_36", "Flat_16",
                         "Tunnel_14",      "HillSmall_24", "Flat_20"};
constexpr Scene Kayik = {"Crab_14", "HillMedium_36", "Flat_30", "Gap_6", "Flat_16"};
constexpr Scene Hurma = {"Flat_16", "Coconut_14", "HillSmall_24", "Obstacle_20", "Flat_20"};
constexpr Scene Fener = {"Flat_20", "Merdiven_10", "Ramp_26", "Flat_30"};
// Starts on a gap and borrows its run-up from the scene before: in level 5 that is Fener's closing
// Flat_30 or Hurma's Flat_20.
constexpr Scene Gumrukcu = {"Gap_6", "Flat_20", "Crab_14", "Flat_20", "WallLow_16"};
constexpr Scene Bahce = {"Flat_16", "Coconut_14", "Flat_16", "Obstacle_20", "Flat_16", "Kordon_24", "Flat_20"};
constexpr Scene EzeSurMer = {"MerdivenKisa_8", "Flat_20", "Crab_14", "Flat_16", "Gap_9", "Flat_16", "Coconut_14"};
constexpr Scene Eze = {"Flat_16", "Merdiven_10", "Flat_16", "HillMedium_36", "Flat_16", "Wall_16"};
constexpr Scene Piazzetta = {"Flat_16", "Obstacle_20", "Flat_30", "Coconut_14", "Flat_30"};
constexpr Scene Tekneler = {"Flat_16", "Tekneler_88", "Flat_16"};
constexpr Scene Molo = {"Flat_20", "Gap_9", "Flat_16", "Kordon_24", "Flat_20"};
constexpr Scene Sirt = {"Ramp_26",       "Flat_30", "Merdiven_10", "Flat_20",
                        "HillMedium_36", "Flat_16", "Coconut_14",  "Flat_30"};
constexpr Scene Sirt2 = {"Flat_20", "Crab_14", "Flat_30", "Coconut_14", "Descent_30", "HillLarge_48", "Flat_20"};
// Built on TasIskele_84. The catalogue's Iskele_6 and Iskele_9 are gaps and play no part here.
constexpr Scene Iskele = {"Flat_16", "TasIskele_84", "Flat_16"};
constexpr Scene Teras = {"WallLow_16", "Flat_16", "MerdivenKisa_8", "Ramp_18", "Flat_20"};
constexpr Scene TrenTuneli = {"Flat_16", "MerdivenKisa_8", "Flat_30", "Tunnel_22", "Flat_30"};
constexpr Scene Lardarina = {"HillMedium_36", "Flat_16", "Merdiven_10", "Flat_16", "Descent_40", "Flat_16"};
// Lardarina without its closing flat, for level 10. Pile follows there and opens with Flat_16, so
// 16 metres of flat come after the descent; with Lardarina itself it would be 32.
constexpr Scene LardarinaTur = {"HillMedium_36", "Flat_16", "Merdiven_10", "Flat_16", "Descent_40"};
constexpr Scene Amore = {"Coconut_14", "HillSmall_24", "Flat_30", "Tunnel_14", "Flat_16"};
constexpr Scene Lovrijenac = {"Wall_16", "Flat_20", "Merdiven_10", "Ramp_26", "Flat_16"};
constexpr Scene Pile = {"Flat_16", "AsmaKopru_60", "Flat_16"};
constexpr Scene Surlar = {"Flat_16", "WallLow_16", "Flat_16", "Merdiven_10", "Ramp_18", "Flat_20"};
constexpr Scene SurlarKapi = {"MerdivenKisa_8", "Flat_16", "Tunnel_14", "Flat_20", "Wall_16"};
constexpr Scene Stradun = {"Flat_16", "Crab_14", "Flat_16", "Obstacle_20", "Flat_20"};
// Stradun without the obstacle, 60 metres instead of 86, for level 10.
constexpr Scene StradunTur = {"Flat_16", "Crab_14", "Flat_30"};
constexpr Scene Tirmanis = {"HillMedium_36", "Flat_16", "Crab_14", "Flat_20", "Ramp_26", "Flat_16", "HillLarge_48"};
constexpr Scene Meltem = {"Flat_16", "SorfDalgasi_90", "Flat_16"};
constexpr Scene EsekYolu = {"Flat_16", "EsekYolu_48", "Flat_16"};
constexpr Scene Fira = {"Descent_40", "Flat_16", "Merdiven_10", "Flat_16",
                        "Descent_40", "Flat_16", "Merdiven_10", "Flat_16"};
constexpr Scene Degirmen = {"Flat_30", "HillSmall_24", "HillMedium_36", "Flat_16", "Coconut_14", "Flat_30"};
constexpr Scene Tiyatro = {"Flat_20", "Merdiven_10", "Flat_30", "Obstacle_20", "Flat_20", "MerdivenKisa_8"};
constexpr Scene Tersane = {"Obstacle_20", "Flat_20", "Gap_6", "Flat_16", "Crab_14", "Flat_20", "Kordon_24"};
constexpr Scene KaleKapi = {"Flat_16",        "Tunnel_22", "Ramp_26", "Flat_16",
                            "MerdivenKisa_8", "Flat_30",   "Wall_16", "Flat_30"};
constexpr Scene Tail = {"Flat_16", "Crab_14", "Flat_16", "HillSmall_24", "Flat_16"};
// Tail with short stairs instead of the crab, 80 metres instead of 86. Levels 5 to 9 end on it,
// levels 1 to 4 and 10 on Tail.
constexpr Scene TailBasamak = {"Flat_16", "MerdivenKisa_8", "Flat_16", "HillSmall_24", "Flat_16"};

// The pieces add up to 118 + 100 + 52 + 86 + 86 = 442 metres before any box is added. Malagueta
// and Tail list the same five pieces, so the last stretch comes twice.
constexpr Level Level1 = {Alcazaba, Kapilar, Pergola, Malagueta, Tail};
constexpr Level Level2 = {Liman, Kayalar, Sur, KaleTepe, Fosc, PlayaNorte, Tail};
constexpr Level Level3 = {PasseigKisa, Voley,   Escullera, Rampa, Chiringuito,
                          Escullera,   Passeig, Escullera, Rampa, Tail};
constexpr Level Level4 = {Koy, Havuz, Ronda, Havuz, Kayik, Koy, Havuz, Kayik, Tail};
constexpr Level Level5 = {Hurma, Fener, Gumrukcu, Bahce,     Hurma, Gumrukcu,
                          Fener, Bahce, Hurma,    EzeSurMer, Eze,   TailBasamak};
constexpr Level Level6 = {Piazzetta, Tekneler,  Molo, Tekneler, Piazzetta,  Molo,
                          Tekneler,  Piazzetta, Sirt, Sirt2,    TailBasamak};
constexpr Level Level7 = {Iskele,    Amore,  Teras, TrenTuneli, Iskele, Teras,      Amore,
                          Lardarina, Iskele, Amore, Teras,      Iskele, TailBasamak};
constexpr Level Level8 = {Lovrijenac, Pile,    Surlar, Stradun, Pile,    Surlar, Stradun, Pile,       SurlarKapi,
                          Pile,       Stradun, Surlar, Pile,    Stradun, Surlar, Pile,    TailBasamak};
constexpr Level Level9 = {Tirmanis, EsekYolu, Meltem,   EsekYolu, Tirmanis, Meltem, EsekYolu, Meltem,
                          EsekYolu, Meltem,   EsekYolu, Meltem,   EsekYolu, Fira,   Fira,     TailBasamak};
// Visits scenes of levels 1 to 9 in that order, then adds Degirmen, Tiyatro, Tersane and KaleKapi,
// which no other level uses.
constexpr Level Level10 = {Alcazaba, Kayalar,  Passeig,      Escullera, Havuz,   Hurma,      Fener, Tekneler, Molo,
                           Iskele,   Amore,    LardarinaTur, Pile,      Surlar,  StradunTur, Pile,  Meltem,   EsekYolu,
                           Fira,     Degirmen, Tiyatro,      Degirmen,  Tersane, KaleKapi,   Tail};

// The entries are beginnings of names: no catalogue piece is called just AsmaKopru_. They occur in
// levels 3, 6, 8 and 10, by way of Escullera, Tekneler and Pile.
constexpr std::string_view Hard[] = {"Gap_12", "AsmaKopru_", "Tekneler_"};
constexpr std::string_view Open[] = {"Descent_40", "SorfDalgasi_"};

// Each row holds a kind, two box tags and a note that names the two ways in the order of the tags.
// Red (kirmizi) goes with Attack, blue (mavi) with Defense, and "kutusuz (hiz)", no box but speed,
// with Auto. For BoatCard that reads: quay red, boats without a box. Tag and note have to change
// together.
constexpr CardBoxes Cards[] = {
    {Kind::PierCard, BoxTags::Attack, BoxTags::Defense,
     "tas iskele tek kirmizi, islak kum ikilisi mavi (ust yola tek kirmizi, kutusuz > 8 s)"},
    {Kind::RockPoolCard, BoxTags::Attack, BoxTags::Defense,
     "kaya rafi tek kirmizi, kum ikilisi mavi (ust yola tek kirmizi, kutusuz > 8 s)"},
    {Kind::BoatCard, BoxTags::Attack, BoxTags::Auto,
     "rihtim ikilisi kirmizi, tekneler kutusuz (hiz): catal yok (Istanbul vapur hatti gibi)"},
    {Kind::SurfCard, BoxTags::Auto, BoxTags::Defense, "dalga sirti kutusuz (hiz), kum ikilisi mavi: catal yok"},
    {Kind::DrawbridgeCard, BoxTags::Auto, BoxTags::Defense,
     "kopru guvertesi kutusuz (hiz), hendek kutusu mavi: catal yok"},
};
}

// Chapters has one entry more than Levels and TargetSeconds: Málaga stands at index 1, while
// Level1 and its 60 seconds stand at index 0. A new level therefore needs an entry at the matching
// place in all three. The fields must keep the order in which BoxWorld declares them, as
// designated initialisers demand.
constexpr BoxWorld SahilLevels::Box = {
    .World = 2,
    .Key = "akdeniz",
    .Name = "Akdeniz",
    .Chapters = {"", "Málaga", "Peñíscola", "Barcelona", "Costa Brava", "Cap Ferrat ve Èze", "Portofino",
                 "Cinque Terre", "Dubrovnik", "Santorini", "Bodrum"},
    .TargetSeconds = {60, 80, 100, 120, 135, 145, 155, 180, 210, 300},
    .Levels = {Level1, Level2, Level3, Level4, Level5, Level6, Level7, Level8, Level9, Level10},
    .HardBeats = Hard,
    .OpenBeats = Open,
    .Cards = Cards,
};
}
