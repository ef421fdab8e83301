#include "Core/Levels/LevelSets.h"
#include "Core/Track/BoxTags.h"

// From the old town over the Galata Bridge and up to İstiklal, along the Bosphorus and over it.
namespace Tornik::Core
{
namespace
{
using Kind = TrackSegmentKind;
using Scene = const std::string_view[];
using Level = const BoxWorld::Scene[];

constexpr Scene Meydan = {"Flat_45", "Tente_16", "Flat_30"};
constexpr Scene Ayasofya = {"Basamak_14", "Flat_30", "Tezgah_20", "Flat_45"};
constexpr Scene Cesme = {"Kirilma_10", "Flat_20", "Cumba_14", "Flat_45"};
constexpr Scene Hipodrom2 = {"Basamak_14", "Flat_20", "Kirilma_10", "Flat_45"};
constexpr Scene Divanyolu = {"Flat_45", "Kirilma_10", "Flat_45", "Tezgah_20", "Flat_45"};
constexpr Scene Cemberlitas = {"KirilmaKisa_8", "Flat_30", "Tente_16", "Flat_30", "Baba_16", "Flat_16"};
constexpr Scene CarsiIci = {"Flat_16", "Kubbe_48", "Flat_20", "KirilmaKisa_8", "Flat_30"};
constexpr Scene Nuruosmaniye = {"Cumba_14", "Flat_45", "Basamak_14", "Flat_45", "KirilmaKisa_8", "Flat_30", "Tente_16"};
constexpr Scene Mahmutpasa = {"Kirilma_10", "Flat_45", "Tezgah_20", "Flat_45", "Cumba_14", "Flat_16"};
constexpr Scene MisirCarsisi = {"Tente_16", "Flat_45", "KirilmaKisa_8", "Flat_30", "Tezgah_20", "Flat_45", "Cumba_14"};
constexpr Scene YeniCamiRihtim = {"Flat_20",  "KirilmaKisa_8", "Flat_30", "Baba_16", "Flat_20",
                                  "Ferry_18", "Flat_30",       "Olta_20", "Flat_16"};
constexpr Scene BalikEkmek = {"Flat_16", "Tente_16", "Flat_30", "Iskele_6", "Flat_20", "Ferry_18", "Flat_30"};
constexpr Scene KarakoyBakan = {"Iskele_6", "Flat_16", "Olta_20", "Flat_20", "Tente_16", "Flat_45"};
constexpr Scene EminonuRihtim = {"Flat_20", "KirilmaKisa_8", "Flat_45", "Olta_20", "Flat_45", "Iskele_6", "Flat_30"};
constexpr Scene KopruBasi = {"Flat_16", "GalataKopru_100"};
constexpr Scene KopruAyagi = {"Flat_16", "GalataKopru_100", "Flat_16"};
constexpr Scene KopruOrtasi = {"TramKarsi_60", "Olta_20", "Flat_30", "Olta_20"};
constexpr Scene KarakoyRihtim = {"Flat_16", "Ferry_18", "Flat_30", "Iskele_9", "Flat_20"};
constexpr Scene PersembePazari = {"Tezgah_20", "Flat_45", "Kirilma_10", "Flat_45", "Tente_16"};
constexpr Scene KarakoyHan = {"Flat_16", "Kubbe_48", "Flat_20"};
constexpr Scene KarakoyCarsi = {"Flat_30", "KirilmaKisa_8", "Basamak_14", "Flat_20", "Tezgah_20"};
constexpr Scene BankalarCd = {"Flat_16", "Flat_20", "TramKarsi_60", "Flat_20", "Cumba_14", "Flat_45"};
constexpr Scene KamondoCikis = {"Flat_16", "Kamondo_60", "Flat_30"};
constexpr Scene GalataSokak = {"Damlar_96", "Flat_30"};
constexpr Scene KuleMeydani = {"Tente_16", "Flat_30", "Baba_16", "Flat_45", "Kirilma_10", "Flat_45"};
constexpr Scene SerdarEkrem = {"Flat_45", "Tezgah_20", "Flat_30", "KirilmaKisa_8", "Flat_16", "Cumba_14", "Flat_45"};
constexpr Scene YuksekKaldirim = {"Basamak_14", "Flat_30", "Basamak_14", "Flat_30", "Kamondo_60", "Flat_30"};
constexpr Scene TunelMeydani = {"Tente_16", "Flat_45", "Basamak_14", "Flat_30"};
constexpr Scene NarmanliDamlar = {"Flat_16", "Kubbe_48"};
constexpr Scene TunelUcu = {"Flat_16", "Flat_20", "TramKarsi_60", "Flat_20", "Tezgah_20", "Flat_20"};
constexpr Scene Botter = {"Flat_16", "TramBin_90", "Flat_30"};
constexpr Scene Hazzopulo = {"Flat_16", "Pasaj_64", "Basamak_14", "Flat_20"};
constexpr Scene Galatasaray = {"Flat_16", "Tezgah_20", "Flat_45", "Tente_16", "Flat_45"};
constexpr Scene BalikPazari = {"Tezgah_20", "Flat_45", "Cumba_14"};
constexpr Scene CicekPasaji = {"Flat_16", "Pasaj_64", "Basamak_14", "Flat_20", "TramKarsi_60", "Flat_20"};
constexpr Scene AyaTriada = {"Flat_16", "TramBin_90", "Flat_20", "Damlar_96"};
constexpr Scene Taksim = {"TramKarsi_60", "Flat_20"};
constexpr Scene TaksimMeydan = {"Flat_16", "Baba_16", "Flat_20", "Tente_16", "Flat_16", "Tezgah_20", "Flat_45"};
constexpr Scene Gumussuyu = {"Cumba_14", "Flat_45", "KirilmaKisa_8", "Flat_45", "Tezgah_20",
                             "Flat_45",  "Flat_45", "Kirilma_10",    "Flat_45", "Baba_16"};
constexpr Scene Kabatas = {"Flat_16", "TramBin_90", "Flat_30"};
constexpr Scene SarayKapisi = {"Tente_16", "Flat_45", "KirilmaKisa_8", "Flat_30", "Cumba_14"};
constexpr Scene SaatKulesi = {"Flat_16", "Kubbe_48", "Flat_16"};
constexpr Scene SarayRihtim = {"Olta_20",  "Flat_16", "Iskele_6", "Flat_16",
                               "Ferry_18", "Flat_45", "Baba_16",  "Flat_30"};
constexpr Scene Mustemilat = {"Flat_16", "Damlar_96"};
constexpr Scene BesiktasIskele = {"Flat_20", "Iskele_9", "Flat_16", "Ferry_18", "Flat_30"};
constexpr Scene BesiktasCarsi = {"Basamak_14", "Flat_20", "Tezgah_20", "Flat_30", "Kirilma_10", "Flat_30"};
constexpr Scene BesiktasCarsi8 = {"Flat_45", "Tente_16",   "Flat_45", "Tezgah_20",
                                  "Flat_45", "Kirilma_10", "Flat_45", "Baba_16"};
constexpr Scene BesiktasIskelesi = {"Flat_16", "VapurHatti_80A", "Basamak_14", "Flat_20", "Kubbe_48", "Flat_20"};
constexpr Scene BogazGecis1 = {"Flat_20", "Iskele_9", "Flat_20", "Ferry_18", "Flat_20", "Tente_16", "Flat_30"};
constexpr Scene BogazOrta = {"Flat_16", "VapurHatti_80A", "Basamak_14", "Flat_20", "Ferry_18",
                             "Flat_20", "Olta_20",        "Flat_20",    "Flat_30"};
constexpr Scene BogazGecis2 = {"Flat_16", "VapurHatti_80A", "Flat_20", "Iskele_6", "Flat_20", "Basamak_14"};
constexpr Scene Salacak = {"Tente_16", "Flat_30", "Baba_16", "Flat_30", "Kubbe_48", "Flat_45"};
constexpr Scene UskudarIskele = {"Flat_20", "Damlar_96", "Flat_20"};
constexpr Scene UskudarMeydan = {"Flat_20", "Kirilma_10", "Flat_20", "Cumba_14", "Flat_30", "Kamondo_60"};
constexpr Scene Kuzguncuk = {"Baba_16",  "Flat_45", "Tente_16",      "Flat_20",    "Tezgah_20", "Flat_45",
                             "Cumba_14", "Flat_20", "KirilmaKisa_8", "Basamak_14", "Flat_16"};
constexpr Scene Yalilar = {"Flat_16", "Damlar_96", "Flat_20", "Tente_16", "Flat_20", "Olta_20", "Flat_20"};
constexpr Scene Beylerbeyi = {"Flat_16", "VapurHatti_80A", "Basamak_14", "Flat_20", "Kubbe_48", "Flat_20"};
constexpr Scene KopruYolu = {"Basamak_14", "Flat_16", "Tente_16", "Flat_16", "Baba_16", "Flat_45", "KirilmaKisa_8"};
constexpr Scene BeylerbeyiSaray = {"Iskele_6", "Flat_16", "KirilmaKisa_8", "Flat_20", "Baba_16"};
constexpr Scene Kopru1 = {"Ruzgar_40", "Tabliye_20", "Ruzgar_40", "Tabliye_20"};
constexpr Scene KopruOrta = {"Halat_64", "Tabliye_20", "Tabliye_20"};
constexpr Scene Kopru2 = {"Ruzgar_40", "Tabliye_40"};
constexpr Scene Ortakoy = {"Kirilma_10", "Flat_30",  "Tezgah_20", "Flat_45", "Tente_16",
                           "Flat_20",    "Iskele_6", "Flat_45",   "Olta_20"};
constexpr Scene OrtakoyMeydan = {"Flat_30", "Damlar_96", "Flat_20", "Tente_16",      "Flat_20", "Iskele_6",
                                 "Flat_30", "Olta_20",   "Flat_20", "KirilmaKisa_8", "Flat_30"};
constexpr Scene GalataDam = {"Damlar_96"};
constexpr Scene SalacakFinal = {"Tente_16", "Flat_45", "Baba_16", "Flat_45", "Kubbe_48"};
constexpr Scene ShortTail = {"Flat_20", "Flat_30"};
constexpr Scene CityTail = {"Flat_30", "Flat_30"};
constexpr Scene TailV5 = {"Flat_45", "Flat_16"};
constexpr Scene CityTailLong = {"Flat_45", "Flat_20"};

constexpr Level Level1 = {Meydan, Ayasofya, Cesme, Hipodrom2, CityTail};
constexpr Level Level2 = {Divanyolu, Cemberlitas, CarsiIci, Nuruosmaniye, CityTail};
constexpr Level Level3 = {Mahmutpasa, MisirCarsisi, YeniCamiRihtim, BalikEkmek, KarakoyBakan, CityTailLong};
constexpr Level Level4 = {EminonuRihtim,  KopruBasi,  KopruOrtasi,  KopruAyagi, KarakoyRihtim,
                          PersembePazari, KarakoyHan, KarakoyCarsi, CityTail};
constexpr Level Level5 = {BankalarCd,     KamondoCikis, GalataSokak,    KuleMeydani, SerdarEkrem,
                          YuksekKaldirim, TunelMeydani, NarmanliDamlar, CityTailLong};
constexpr Level Level6 = {TunelUcu,    Botter,    Hazzopulo, Galatasaray, BalikPazari,
                          CicekPasaji, AyaTriada, Taksim,    CityTailLong};
constexpr Level Level7 = {TaksimMeydan, Gumussuyu,  Kabatas,        SarayKapisi,   SaatKulesi,
                          SarayRihtim,  Mustemilat, BesiktasIskele, BesiktasCarsi, CityTail};
constexpr Level Level8 = {BesiktasCarsi8, BesiktasIskelesi, BogazGecis1,   BogazOrta, BogazGecis2,
                          Salacak,        UskudarIskele,    UskudarMeydan, TailV5};
constexpr Level Level9 = {Kuzguncuk, Yalilar, Beylerbeyi, BeylerbeyiSaray, KopruYolu, Kopru1,
                          KopruOrta, Kopru2,  Ortakoy,    OrtakoyMeydan,   CityTail};
constexpr Level Level10 = {Meydan,       Ayasofya,         Cesme,       Divanyolu,    CarsiIci,
                           MisirCarsisi, KopruBasi,        KopruOrtasi, KamondoCikis, GalataDam,
                           Botter,       Hazzopulo,        Taksim,      Gumussuyu,    Kabatas,
                           SaatKulesi,   BesiktasIskelesi, BogazOrta,   SalacakFinal, ShortTail};

constexpr std::string_view Hard[] = {"Ferry_", "VapurHatti_"};
constexpr std::string_view Open[] = {"TramBin_", "TramKarsi_"};

constexpr CardBoxes Cards[] = {
    {Kind::Roofs, BoxTags::Attack, BoxTags::Defense,
     "ucuncu dam kirmizi, sokak ikilisi mavi (Kubbe_48 iki dam: yalniz sokak, tek mavi)"},
    {Kind::GalataBridge, BoxTags::Attack, BoxTags::Defense, "ust kat tabliye kirmizi, lokanta galerisi ikilisi mavi"},
    {Kind::CableRoute, BoxTags::Attack, BoxTags::Defense, "ana halat kirmizi, tabliye ikilisi mavi"},
    {Kind::Kamondo, BoxTags::Auto, BoxTags::Auto, "kutusuz: sahanliklar yokustan ≤ 1,8 m, kutuya acik yer yok"},
    {Kind::Pasaj, BoxTags::Auto, BoxTags::Defense, "cadde kutusuz (tramvay, hiz), pasaj ikilisi mavi: catal yok"},
    {Kind::TramRide, BoxTags::Auto, BoxTags::Defense, "tramvay tavani kutusuz (hiz), yerdeki ikili mavi: catal yok"},
    {Kind::FerryLine, BoxTags::Attack, BoxTags::Auto,
     "rihtim ikilisi kirmizi (yalniz VapurHatti_80A), vapur kutusuz (hiz): catal yok"},
};
}

constexpr BoxWorld IstanbulLevels::Box = {
    .World = 4,
    .Key = "istanbul",
    .Name = "İstanbul",
    .Chapters = {"", "Sabah Meydanı", "Çarşı Kapısı", "Eminönü", "Galata Köprüsü", "Galata Kulesi", "İstiklal",
                 "Dolmabahçe", "Vapur İskelesi", "Boğaz Köprüsü", "Kız Kulesi"},
    .TargetSeconds = {60, 80, 100, 120, 135, 145, 155, 180, 195, 300},
    .Levels = {Level1, Level2, Level3, Level4, Level5, Level6, Level7, Level8, Level9, Level10},
    .HardBeats = Hard,
    .OpenBeats = Open,
    .Cards = Cards,
};
}
