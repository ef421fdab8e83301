/*
 * Keeps the texts and style classes of the items in one constant table and looks them up by kind.
 * The public functions differ only in the column they return; all of them get their row from At.
 * The texts are literals, so the views handed out stay valid for the whole run.
 */
#include "Items/ItemLabels.h"

#include <array>
#include <cstddef>

namespace Tornik::Items::ItemLabels
{
namespace
{
struct Row
{
    std::string_view Name;
    std::string_view Icon;
    std::string_view Role;
    std::string_view Hint;
    std::string_view Escape;
};

// Classes shared by several rows, for the Role column.
constexpr std::string_view Attack = "control--attack";
constexpr std::string_view Defense = "control--defense";
constexpr std::string_view Transform = "control--transform";
constexpr std::string_view Speed = "control--speed";

// A row's position is the number of its kind, and nothing here checks that: a kind added or moved
// in ItemKind needs its row in the same place. With the size fixed at 27, a row too many doesn't
// compile, but a missing one would silently leave a blank row at the end.
constexpr std::array<Row, 27> Rows = {{
    {"", "icon--none", "", "", ""},
    {"TOPAÇ", "icon--topac", Attack, "YAKINDAN AT", "Zıpla veya kay"},
    {"TUZAK", "icon--trap", Attack, "ARKANA BIRAK", "Üstünden zıpla"},
    {"KALKAN", "icon--shield", Defense, "TEHDİTTE BAS", ""},
    {"KAYA", "icon--rock", Transform, "İNİŞTE BAS", "Üstünden zıpla"},
    {"BALON", "icon--balloon", Transform, "BOŞLUKTA BAS", ""},
    {"HAYALET", "icon--ghost", Transform, "TUZAKTA BAS", ""},
    {"YILDIRIM", "icon--lightning", Attack, "HERKESİ ÇARPAR", "Yeşil halkada EĞİL"},
    {"HIZ", "icon--boost", Speed, "GEÇERKEN BAS", ""},
    {"FÜZE", "icon--missile", Attack, "LİDERİ VURUR", "Yeşil halkada EĞİL"},
    {"NOVA", "icon--none", "", "ÖNDEKİNİ VURUR", "Kalkan veya Hayalet"},
    {"SÜPERNOVA", "icon--none", "", "HERKESİ VURUR", "Kalkan veya Hayalet"},
    {"MIKNATIS", "icon--magnet", Attack, "ÖNDEKİLERİ ÇEKER", "Kalkan veya Hayalet"},
    {"TAKAS", "icon--swap", Attack, "ÖNDEKİYLE DEĞİŞ", "Kalkan veya Hayalet"},
    {"YAĞ", "icon--oil", Defense, "ARKANA BIRAK", "Üstünden zıpla"},
    {"YAY", "icon--spring", Speed, "FIRLAT", ""},
    {"KUŞ SÜRÜSÜ", "icon--birds", Attack, "HERKESE", "Kay: yerde EĞİL"},
    {"SAKIZ YAĞMURU", "icon--gum", Attack, "HERKESE", "Gölgeyi gör, zıpla"},
    {"KUM SAATİ", "icon--hourglass", Attack, "HERKESE", "Yeşil halkada EĞİL"},
    {"KIZAK", "icon--sled", Speed, "İNİŞTE BAS", ""},
    {"MARTI", "icon--gull", Attack, "EŞYA KAPAR", "Eşyanı hemen kullan"},
    {"KARDAN ADAM", "icon--snowman", Attack, "ARKANA BIRAK", "Basılı zıpla"},
    {"DENİZ TOPU", "icon--beachball", Attack, "ÖNDEKİNE AT", "Zıpla veya kay"},
    {"KÜL BULUTU", "icon--ashcloud", Attack, "HERKESE", "Kalkan veya Hayalet"},
    {"RÜZGÂR TÜNELİ", "icon--wind", Speed, "ÖNDEKİNE YAPIŞ", ""},
    {"AYNA", "icon--mirror", Defense, "EŞYAYI KOPYALA", ""},
    {"KAPI", "icon--door", Speed, "ENGELDE BAS", ""},
}};

const Row& At(Core::ItemKind kind)
{
    const auto index = static_cast<std::size_t>(kind);
    // Numbers from 27 on get row 0 instead of reading past the table. A negative one becomes a
    // huge size_t in the cast and ends there too.
    return Rows[index < Rows.size() ? index : 0];
}
}

std::string_view Name(Core::ItemKind kind)
{
    return At(kind).Name;
}

std::string_view IconClass(Core::ItemKind kind)
{
    return At(kind).Icon;
}

std::string_view RoleClass(Core::ItemKind kind)
{
    return At(kind).Role;
}

std::string_view Hint(Core::ItemKind kind)
{
    return At(kind).Hint;
}

std::string_view Escape(Core::ItemKind kind)
{
    return At(kind).Escape;
}
}
