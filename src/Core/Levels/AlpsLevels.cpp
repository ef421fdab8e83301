#include <numeric>

#include "Core/Levels/LevelSets.h"
#include "Core/Track/TrackProfile.h"

// From the meadow path to the Matterhorn: walls, hills and boulders, a ski jump, a stream and the rack railway. The
// first level is the one that every player learns on.
namespace Tornik::Core
{
namespace
{
using Kind = TrackSegmentKind;
using Scene = const std::string_view[];
using Level = const BoxWorld::Scene[];

constexpr Scene Tutorial = {"Flat_16",    "WallLow_16",    "Flat_20",    "WallLow_16", "Flat_16",       "Obstacle_20",
                            "Flat_16",    "HillMedium_36", "Descent_30", "Flat_16",    "HillMedium_36", "Descent_30",
                            "Flat_20",    "ItemBox_8D",    "Flat_45",    "ItemBox_8A", "Flat_45",       "Flat_16",
                            "ItemBox_8D", "Flat_20",       "Flat_16",    "ItemBox_8A", "Flat_20",       "Flat_16"};
constexpr Scene Viraj = {"Ramp_18", "Flat_16",   "Bounce_10", "Flat_20",    "Obstacle_20",
                         "Flat_16", "Bounce_10", "Flat_20",   "Descent_30", "Flat_16"};
constexpr Scene Kestirme = {"Ramp_26", "Flat_16", "Bounce_10", "Flat_20", "Descent_30", "Flat_16"};
constexpr Scene Korkuluk = {"Obstacle_20F", "Flat_16", "Bounce_10", "Flat_20", "Obstacle_20F", "Flat_16"};
constexpr Scene Sur = {"Wall_16", "Flat_16", "Bounce_10", "Flat_20", "HillMedium_36", "Flat_16"};
constexpr Scene Bergisel = {"Descent_30", "SkiJump_90A", "Flat_16"};
constexpr Scene Kemer = {"Wall_16", "Flat_20", "Bounce_10", "Flat_20", "Wall_16", "Flat_16"};
constexpr Scene Sirt = {"Ridge_84", "Flat_20", "Boulder_16", "Flat_16"};
constexpr Scene Cit = {"Obstacle_20F", "Flat_20", "Boulder_16", "Flat_16"};
constexpr Scene Tabla = {"HillLarge_48", "Flat_20", "Boulder_16", "Flat_16"};
constexpr Scene Galeri = {"CaveIn_90", "Flat_16", "Boulder_16", "Flat_20"};
constexpr Scene Gecit = {"Tunnel_14", "Flat_20", "Boulder_16", "Flat_20"};
constexpr Scene KayaDuvari = {"Wall_16", "Flat_16", "Tunnel_14", "Flat_20", "Boulder_16", "Flat_20"};
constexpr Scene Moloz = {"HillMedium_36", "Flat_16", "Boulder_16", "Descent_40", "Flat_16", "Gap_9", "Flat_20"};
constexpr Scene MolozUzun = {"Flat_16", "Boulder_16", "HillSmall_24", "Descent_55",
                             "Gap_12",  "Flat_16",    "Boulder_16",   "Flat_20"};
constexpr Scene Yarik = {"Gap_9A", "Flat_20", "Boulder_16", "Flat_20"};
constexpr Scene Dere = {"Flat_16", "Lutschine_92", "Flat_16"};
constexpr Scene Vadi = {"Bounce_10", "Flat_20", "HillSmall_24", "Flat_16", "Bounce_10", "Flat_20"};
constexpr Scene BuzKoprusu = {"Ramp_26", "Flat_16", "Bridge_14", "Flat_30"};
constexpr Scene Yariklar = {"Gap_6", "Flat_20", "Bounce_16", "Gap_12", "Flat_20"};
constexpr Scene Moren = {"Gap_9", "Flat_20", "Bounce_16", "Flat_20", "Gap_6", "Flat_20"};
constexpr Scene Tren = {"Flat_16", "DisliTren_84", "Flat_16"};
constexpr Scene Firtina = {"ItemBox_8D", "Flat_16", "Boulder_16", "HillMedium_36", "Flat_16",
                           "Descent_30", "Flat_16", "Boulder_16", "Flat_20"};
constexpr Scene Riffel = {"Wall_16", "Flat_16", "Boulder_16", "Flat_20", "HillSmall_24", "Flat_16"};
constexpr Scene Tail = {"HillSmall_24", "Flat_30"};

constexpr Level Level1 = {Tutorial};
constexpr Level Level2 = {Kestirme, Korkuluk, Kestirme, Viraj, Tail};
constexpr Level Level3 = {Sur, Bergisel, Kemer, Sur, Kemer, Bergisel, Kemer, Tail};
constexpr Level Level4 = {Cit, Sirt, Tabla, Sirt, Cit, Tabla, Sirt, Tabla, Cit, Tail};
constexpr Level Level5 = {Gecit, Galeri,     KayaDuvari, Gecit, Galeri,     KayaDuvari,
                          Gecit, KayaDuvari, Galeri,     Gecit, KayaDuvari, Tail};
constexpr Level Level6 = {Yarik, Moloz, MolozUzun, Yarik, Moloz, MolozUzun, Moloz, Yarik, Moloz, Yarik, Tail};
constexpr Level Level7 = {Vadi, Dere, Vadi, Dere, Vadi, Vadi, Dere, Vadi, Dere, Vadi, Dere, Vadi, Tail};
constexpr Level Level8 = {Moren, BuzKoprusu, Yariklar, BuzKoprusu, Moren, Yariklar, BuzKoprusu,
                          Moren, BuzKoprusu, Yariklar, BuzKoprusu, Moren, Yariklar, BuzKoprusu,
                          Moren, BuzKoprusu, Yariklar, BuzKoprusu, Tail};
constexpr Level Level9 = {Riffel, Tren,    Firtina, Tren, Riffel, Tren,    Firtina, Riffel,
                          Tren,   Firtina, Riffel,  Tren, Tren,   Firtina, Tail};
constexpr Level Level10 = {Kestirme, Viraj,      Sur,     Bergisel,  Kemer,  Cit,  Sirt,  Gecit,
                           Galeri,   KayaDuvari, Moloz,   MolozUzun, Vadi,   Dere, Moren, BuzKoprusu,
                           Yariklar, Tren,       Firtina, Tren,      Riffel, Sirt, Tail};

constexpr std::string_view Hard[] = {"Gap_12", "CaveIn_", "Bridge_", "Lutschine_"};
constexpr std::string_view Open[] = {"Descent_55", "DisliTren_"};

constexpr CardBoxes Cards[] = {
    {Kind::Ridge, BoxTags::Attack, BoxTags::Defense, "sirt kutusu kirmizi, vadi ikilisi mavi"},
    {Kind::SkiJump, BoxTags::Attack, BoxTags::Defense, "atlayis yayi kirmizi (yalniz SkiJump_90A), patika mavi"},
    {Kind::StreamCrossing, BoxTags::Attack, BoxTags::Defense, "kopru kirmizi, dere ikilisi mavi"},
    {Kind::CaveIn, BoxTags::Attack, BoxTags::Auto, "tepe yolu kirmizi, tunel kutusuz (hiz): catal yok"},
    {Kind::RackRailway, BoxTags::Auto, BoxTags::Defense, "tren kutusuz (hiz), yokus ikilisi mavi: catal yok"},
};
}

constexpr BoxWorld AlpsLevels::Box = {
    .World = 0,
    .Key = "alpler",
    .Name = "Alpler",
    .Chapters = {"", "Çayır Yolu", "Grossglockner", "Innsbruck", "Seceda", "Lagazuoi", "Tre Cime", "Lauterbrunnen",
                 "Aletsch", "Gornergrat", "Matterhorn"},
    .TargetSeconds = {60, 80, 100, 120, 135, 145, 155, 180, 210, 300},
    .Levels = {Level1, Level2, Level3, Level4, Level5, Level6, Level7, Level8, Level9, Level10},
    .HardBeats = Hard,
    .OpenBeats = Open,
    .Cards = Cards,
};

std::vector<int> AlpsLevels::GuidedLessonBoxes(const TrackProfile& track)
{
    constexpr int Behind = 3;
    const int first = static_cast<int>(track.ItemBoxes().size()) - Behind - LessonStations;
    if (first < 0)
        return {};
    std::vector<int> boxes(LessonStations);
    std::iota(boxes.begin(), boxes.end(), first);
    return boxes;
}
}
