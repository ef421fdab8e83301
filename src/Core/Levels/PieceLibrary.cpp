/*
 * Turns the piece names of a course into the measures that a track is built from. One constant
 * table holds the pieces, and a hash map over their names, built at the first lookup, points back
 * into it. Specs, LengthOf and TotalLength all go through TryGet, so they agree on what an unknown
 * name is worth: no spec and no metres. Neither table nor map changes afterwards, so the pointers
 * and spans handed out stay valid for the whole run.
 */
#include "Core/Levels/PieceLibrary.h"

#include <unordered_map>

namespace Tornik::Core
{
namespace
{
using Kind = TrackSegmentKind;

// The number in a name is the piece's length, but for "Kubbe_48". A letter behind it marks a tagged variant.
constexpr Piece Catalogue[] = {
    {"Flat_16", Kind::Flat, 16, 0, 0},
    {"Flat_20", Kind::Flat, 20, 0, 0},
    {"Flat_30", Kind::Flat, 30, 0, 0},
    {"Flat_45", Kind::Flat, 45, 0, 0},
    {"HillSmall_24", Kind::HillSmall, 24, 4.5f, 0},
    {"HillMedium_36", Kind::HillSmall, 36, 7, 0},
    {"HillLarge_48", Kind::HillLarge, 48, 10, 0},
    {"Descent_30", Kind::Descent, 30, 8, 0},
    {"Descent_40", Kind::Descent, 40, 12, 0},
    {"Descent_55", Kind::Descent, 55, 18, 0},
    {"Ramp_18", Kind::Ramp, 18, 5, 0},
    {"Ramp_26", Kind::Ramp, 26, 7, 0},
    {"Gap_6", Kind::Gap, 6, 0, 0},
    {"Gap_9", Kind::Gap, 9, 0, 0},
    {"Gap_12", Kind::Gap, 12, 0, 0},
    {"Obstacle_20", Kind::LowObstacle, 20, 1, 0},
    {"ItemBox_8", Kind::ItemBox, 8, 0, 0},
    {"ItemBox_8F", Kind::ItemBox, 8, 0, 4},
    {"ItemBox_8R", Kind::ItemBox, 8, 0, 5},
    {"ItemBox_8A", Kind::ItemBox, 8, 0, 2},
    {"ItemBox_8D", Kind::ItemBox, 8, 0, 3},
    {"ItemBox_8M", Kind::ItemBox, 8, 0, 1},
    {"Obstacle_20F", Kind::LowObstacle, 20, 1, 4},
    {"Gap_9A", Kind::Gap, 9, 0, 2},
    {"Gap_12A", Kind::Gap, 12, 0, 2},
    {"SkiJump_90A", Kind::SkiJump, 90, 4, 2},
    {"Bridge_14", Kind::Bridge, 14, 4, 0},
    {"Wall_16", Kind::Wall, 16, 1.35f, 0},
    {"WallLow_16", Kind::Wall, 16, 1, 0},
    {"Tunnel_14", Kind::Tunnel, 14, 2.8f, 0},
    {"Tunnel_22", Kind::Tunnel, 22, 2.8f, 0},
    {"Bounce_10", Kind::BouncePad, 10, 0, 0},
    {"Bounce_16", Kind::BouncePad, 16, 2.8f, 0},
    {"Boost_12", Kind::Boost, 12, 0, 0},
    {"Boost_20", Kind::Boost, 20, 0, 0},
    {"SwingSaw_14", Kind::SwingSaw, 14, 2.6f, 0},
    {"SwingSawLow_14", Kind::SwingSaw, 14, 2.2f, 0},
    {"Ice_24", Kind::Ice, 24, 0, 0},
    {"Ice_40", Kind::Ice, 40, 0, 0},
    {"Wave_12", Kind::Wave, 12, 0, 0},
    {"Wave_20", Kind::Wave, 20, 0, 0},
    {"FirtinaDalga_12", Kind::Wave, 12, 1, 0},
    {"FirtinaDalga_20", Kind::Wave, 20, 1, 0},
    {"Ice_60", Kind::Ice, 60, 0, 0},
    {"Icicle_14", Kind::Icicle, 14, 3.2f, 0},
    {"Crab_14", Kind::Crab, 14, 3, 0},
    {"Boulder_16", Kind::Boulder, 16, 5, 0},
    {"Avalanche_24", Kind::Avalanche, 24, 10, 0},
    {"Coconut_14", Kind::Coconut, 14, 4.5f, 0},
    {"Geyser_14", Kind::Geyser, 14, 3.5f, 0},
    {"LavaBridge_14", Kind::LavaBridge, 14, 4, 0},
    {"Ash_24", Kind::Ash, 24, 0, 0},
    {"Ash_40", Kind::Ash, 40, 0, 0},
    {"LavaBomb_16", Kind::LavaBomb, 16, 5, 0},
    {"Ledge_24", Kind::Ledge, 24, 2, 0},
    {"Ledge_32", Kind::Ledge, 32, 2, 0},
    {"Ridge_84", Kind::Ridge, 84, 1.8f, 0},
    {"CaveIn_90", Kind::CaveIn, 90, 3.8f, 0},
    {"SkiJump_90", Kind::SkiJump, 90, 4, 0},
    {"Lutschine_92", Kind::StreamCrossing, 92, 2.8f, 0},
    {"DisliTren_84", Kind::RackRailway, 84, 3, 0},
    {"KarTuneli_76", Kind::SnowTunnel, 76, 2.6f, 0},
    {"CatlakGol_90", Kind::CrackLake, 90, 2.4f, 0},
    {"Teleferik_88", Kind::ChairLift, 88, 3, 0},
    {"CigKoprusu_78", Kind::AvalancheBridge, 78, 1.6f, 0},
    {"TasIskele_84", Kind::PierCard, 84, 2.2f, 0},
    {"KayaHavuzu_90", Kind::RockPoolCard, 90, 2.4f, 0},
    {"Tekneler_88", Kind::BoatCard, 88, 3.2f, 0},
    {"SorfDalgasi_90", Kind::SurfCard, 90, 2.2f, 0},
    {"Merdiven_10", Kind::StairsDown, 10, 3.5f, 0},
    {"MerdivenKisa_8", Kind::StairsDown, 8, 2.4f, 0},
    {"Kordon_32", Kind::Ledge, 32, 2, 0},
    {"Kordon_24", Kind::Ledge, 24, 2, 0},
    {"AsmaKopru_60", Kind::DrawbridgeCard, 60, 3.8f, 0},
    {"EsekYolu_48", Kind::DonkeyPathCard, 48, 0, 0},
    {"GayzerTarlasi_84", Kind::GeyserFieldCard, 84, 2, 0},
    {"LavNehri_84", Kind::LavaRiverCard, 84, 2.6f, 0},
    {"LavSelalesi_88", Kind::LavaFallCard, 88, 2.2f, 0},
    {"IsiBacasi_88", Kind::ThermalCard, 88, 3.4f, 0},
    {"TahtaYol_56", Kind::BoardwalkCard, 56, 3, 0},
    {"FayYarigi_64", Kind::RiftCard, 64, 3, 0},
    {"RiyolitKaydiragi_48", Kind::ScreeCard, 48, 8, 0},
    {"PerdeArkasi_60", Kind::CurtainCard, 60, 2.4f, 0},
    {"IsikliTabela_64", Kind::SignalBeachCard, 64, 1.8f, 0},
    {"SisSutunu_60", Kind::MistCard, 60, 3.4f, 0},
    {"BuzSelalesi_60", Kind::IceFallCard, 60, 3.9f, 0},
    {"Konvoy_80", Kind::ConvoyCard, 80, 3.4f, 0},
    {"KarBasamagi_10", Kind::StairsDown, 10, 3.5f, 0},
    {"KarBasamagiKisa_8", Kind::StairsDown, 8, 2.4f, 0},
    {"Kademe_10", Kind::StairsDown, 10, 3.5f, 0},
    {"KademeKisa_8", Kind::StairsDown, 8, 2.4f, 0},
    {"Ferry_18", Kind::Ferry, 18, 0, 0},
    {"Kirilma_10", Kind::StairsDown, 10, 3.5f, 0},
    {"KirilmaKisa_8", Kind::StairsDown, 8, 2.4f, 0},
    {"Basamak_14", Kind::StairsUp, 14, 2.8f, 0},
    {"Cumba_14", Kind::Tunnel, 14, 2.8f, 0},
    {"Baba_16", Kind::Wall, 16, 1, 0},
    {"Tezgah_20", Kind::LowObstacle, 20, 1, 0},
    {"Olta_20", Kind::LowObstacle, 20, 1, 0},
    {"Tente_16", Kind::BouncePad, 16, 2.8f, 0},
    {"Iskele_6", Kind::Gap, 6, 0, 0},
    {"Iskele_9", Kind::Gap, 9, 0, 0},
    {"Damlar_96", Kind::Roofs, 96, 4, 0},
    {"Kubbe_48", Kind::Roofs, 56, 2, 0},
    {"Kamondo_60", Kind::Kamondo, 60, 3.6f, 0},
    {"Tabliye_40", Kind::Viaduct, 40, 0, 0},
    {"Tabliye_20", Kind::Viaduct, 20, 0, 0},
    {"Ruzgar_40", Kind::Wind, 40, 0, 0},
    {"Halat_64", Kind::CableRoute, 64, 2.4f, 0},
    {"VapurHatti_80", Kind::FerryLine, 80, 2.5f, 0},
    {"VapurHatti_80A", Kind::FerryLine, 80, 2.5f, 2},
    {"TramBin_90", Kind::TramRide, 90, 0, 0},
    {"Pasaj_64", Kind::Pasaj, 64, 2.6f, 0},
    {"TramKarsi_60", Kind::TramLine, 60, 0, 0},
    {"GalataKopru_100", Kind::GalataBridge, 100, 3, 0},
    {"Cadde_60", Kind::Flat, 60, 0, 0},
    {"Tram_36", Kind::Tram, 36, 0, 0},
};

// The map owns neither texts nor pieces: its keys view string literals and its values point at
// Catalogue entries, and both live as long as the program.
std::unordered_map<std::string_view, const Piece*> Build()
{
    std::unordered_map<std::string_view, const Piece*> byName;
    // The loop variable must stay a reference, because its address is stored. Of two entries with
    // one name the later would win here, while All() would still show both.
    for (const Piece& piece : Catalogue)
        byName[piece.Name] = &piece;
    return byName;
}
}

std::span<const Piece> PieceLibrary::All()
{
    // The span takes its length from the array, so a new entry needs no count elsewhere.
    return Catalogue;
}

const Piece* PieceLibrary::TryGet(std::string_view name)
{
    // Built once, on the first call, even when several threads arrive together. Later calls only
    // search.
    static const auto byName = Build();
    // The match is exact, down to case and suffix: ItemBox_8 and ItemBox_8F are two pieces that
    // differ only in their tag, 0 and 4.
    const auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}

// The result keeps the order of the names but can be shorter, so an index into one list needn't
// fit the other. Flat_16, an unknown name and Gap_6 give two specs, with the gap at index 1
// instead of 2. The names themselves are lost: Merdiven_10 and Kademe_10 come out as equal specs.
std::vector<SegmentSpec> PieceLibrary::Specs(const PieceList& names)
{
    std::vector<SegmentSpec> specs;
    specs.reserve(names.size());
    for (const auto name : names)
        if (const Piece* piece = TryGet(name))
            specs.push_back(piece->Spec());
    return specs;
}

float PieceLibrary::LengthOf(std::string_view name)
{
    const Piece* piece = TryGet(name);
    // Reads the Length field and not the digits in the name: Kubbe_48 is 56 metres long.
    return piece ? piece->Length : 0;
}

float PieceLibrary::TotalLength(const PieceList& names)
{
    // The lengths in the table are whole numbers, so adding them as floats loses nothing for
    // courses of ordinary size. Flat_16, Gap_6 and Flat_20 make 42.
    float length = 0;
    for (const auto name : names)
        length += LengthOf(name);
    return length;
}

// Looks at the name alone, without the catalogue. Tagged boxes such as ItemBox_8F count, and so
// would an unknown Flat_99, but Cadde_60 doesn't, although its kind is Flat.
bool PieceLibrary::IsConnector(std::string_view name)
{
    return name.starts_with("Flat_") || name.starts_with("ItemBox_") || name.starts_with("Boost_");
}
}
