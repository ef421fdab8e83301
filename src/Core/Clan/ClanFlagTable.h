#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// What flags are made of. A flag saves places in these lists, so their order stays.
namespace Tornik::Core::Clan::ClanFlagTable
{
constexpr std::array<std::string_view, 6> Shapes = {"flama", "sancak", "catal", "dalga", "kirlangic", "kalkan"};
constexpr std::array<std::string_view, 10> Patterns = {"duz", "yatay", "dikey",  "capraz",  "serit",
                                                       "hac", "dama",  "zikzak", "cerceve", "isin"};
constexpr std::array<std::string_view, 48> Emblems = {
    "yildiz", "marti", "elmas", "simsek", "dag", "kar", "tac", "balon", "hayalet", "kule", "dalga", "kaya", "ates",
    "yanardag", "cam", "gunes", "bulut", "cicek", "yaprak", "balik", "capa", "yelken", "kabuk", "kalp", "ok", "kupa",
    "madalya", "yay", "roket", "tekerlek", "kask", "cadir", "tramvay", "kedi", "lale", "kayak", "buz", "pusula",
    "topac", "pati",
    // Won from the clan's chests, in this order.
    "anka", "ejder", "ahtapot", "balina", "mamut", "kuyrukluyildiz", "kristal", "kasirga"};
constexpr std::array<std::string_view, 3> Frames = {"yok", "daire", "kalkan"};
constexpr std::array<std::string_view, 3> Tops = {"top", "mizrak", "yildiz"};
constexpr std::array<std::string_view, 2> Edges = {"yok", "altin"};
constexpr std::array<std::string_view, 2> Corners = {"yok", "rozet"};
constexpr std::array<std::string_view, 2> Seasons = {"yok", "doku"};

constexpr std::array<std::string_view, 9> Families = {"turkuaz",  "kirmizi", "sari",  "toprak", "yesil",
                                                      "lacivert", "mor",     "pembe", "notr"};

struct Color
{
    std::string_view Name;
    std::int32_t Family;
    std::int32_t Luminance; // relative, in thousandths
};
constexpr std::array<Color, 18> Colors = {{
    {"teal", 0, 221},
    {"dteal", 0, 103},
    {"sky", 0, 453},
    {"coral", 1, 207},
    {"dcoral", 1, 117},
    {"gold", 2, 522},
    {"orange", 2, 405},
    {"sand", 3, 681},
    {"brown", 3, 133},
    {"mint", 4, 439},
    {"forest", 4, 158},
    {"navy", 5, 19},
    {"slate", 5, 111},
    {"violet", 6, 254},
    {"plum", 6, 75},
    {"pink", 7, 349},
    {"cream", 8, 956},
    {"gray", 8, 372},
}};

constexpr std::int32_t EmblemOpenCount = 40; // everybody's
constexpr std::int32_t ChestEmblemCount = static_cast<std::int32_t>(Emblems.size()) - EmblemOpenCount;
constexpr std::int32_t ContrastMin100 = 200; // a hundred times the least contrast
constexpr std::size_t SignatureParts = 6;
constexpr std::int32_t SimilarSameMin = 5;

// Shape, pattern, emblem, and the colour families of the ground, the pattern and the emblem. Any matches all.
constexpr std::int32_t Any = -1;
using SignatureRow = std::array<std::int32_t, SignatureParts>;
// These read as the flag of a country or as somebody's logo.
constexpr std::array<SignatureRow, 15> Blacklist = {{
    {Any, 0, 0, 1, Any, 8},
    {Any, 0, 0, 1, Any, 2},
    {Any, 0, 15, 8, Any, 1},
    {Any, 0, 15, 4, Any, 1},
    {Any, 5, Any, 1, 8, Any},
    {Any, 5, Any, 8, 1, Any},
    {Any, 5, Any, 5, 2, Any},
    {Any, 5, Any, 8, 5, Any},
    {Any, 5, Any, 5, 8, Any},
    {Any, 1, Any, 8, 1, Any},
    {Any, 1, Any, 1, 8, Any},
    {Any, 1, Any, 5, 2, Any},
    {Any, 2, Any, 8, 1, Any},
    {Any, 2, Any, 2, 8, Any},
    {Any, 0, 10, 1, Any, 8},
}};

[[nodiscard]] constexpr std::int32_t FamilyOf(std::int32_t color) // -1 for none of the colours
{
    return color >= 0 && color < static_cast<std::int32_t>(Colors.size())
               ? Colors[static_cast<std::size_t>(color)].Family
               : -1;
}
}
