#include "Services/ElementThemes.h"

#include <algorithm>
#include <charconv>

#include "Base/Errors.h"

namespace Tornik::Services
{
using Core::Element;

const ElementThemes& ElementThemes::Shared()
{
    static const ElementThemes themes;
    return themes;
}

ElementTheme ElementThemes::Get(Element element) const
{
    const auto theme = std::ranges::find(Themes, element, &ElementTheme::Element);
    return theme == Themes.end() ? DefaultFor(element) : *theme;
}

ElementTheme ElementThemes::DefaultFor(Element element)
{
    const auto defaults = Defaults();
    const auto index = static_cast<std::size_t>(element);
    return defaults[index < defaults.size() ? index : 0];
}

std::vector<ElementTheme> ElementThemes::Defaults()
{
    const auto row = [](Element element, std::string character, std::string name, std::string nova,
                        std::string supernova, std::string_view body, std::string_view primary,
                        std::string_view secondary, std::string icon)
    {
        return ElementTheme{element,   std::move(character), std::move(name), std::move(nova),   std::move(supernova),
                            Hex(body), Hex(primary),         Hex(secondary),  "icon--el-" + icon};
    };
    return {
        row(Element::Water, "Pipo", "Su", "DALGA", "TSUNAMİ", "59B8FF", "9ADCFF", "FFFFFF", "water"),
        row(Element::Fire, "Kıvıl", "Ateş", "NOVA", "SÜPERNOVA", "F28C26", "FFB347", "FF5A5A", "fire"),
        row(Element::Poison, "Mantu", "Zehir", "SPOR BULUTU", "ZEHİR SİSİ", "4CD6A0", "B4FF6A", "7A2FBF", "poison"),
        row(Element::Lightning, "Zıp", "Şimşek", "ŞOK", "FIRTINA", "FFD23F", "FFF1A0", "59B8FF", "lightning"),
        row(Element::Ice, "Buzi", "Buz", "BUZ MIZRAĞI", "BUZUL ÇAĞI", "1FB3A6", "D4FFF8", "FFA630", "ice"),
        row(Element::Stone, "Tosbi", "Taş", "KAYA TOPU", "DEPREM", "C8553D", "EEB892", "7FBF5A", "stone"),
        row(Element::Wind, "Fırtı", "Rüzgâr", "HORTUM", "KASIRGA", "FF8FB4", "FFC9DA", "2EC4B6", "wind"),
        row(Element::Shadow, "Gölgü", "Gölge", "GÖLGE PENÇESİ", "TUTULMA", "4A3F5C", "FF8AE6", "FFCC4D", "shadow"),
        row(Element::Metal, "Vida", "Metal", "PERÇİN", "HURDA YAĞMURU", "B8C0CC", "D7263D", "FFB020", "metal"),
        row(Element::Nature, "Dilli", "Orman", "DİL KIRBACI", "SARMAŞIK", "9B6BFF", "B6F05A", "FF7AB0", "nature"),
    };
}

Color ElementThemes::Hex(std::string_view sixDigits)
{
    std::uint32_t value = 0;
    const auto end = sixDigits.data() + sixDigits.size();
    if (sixDigits.size() != 6 || std::from_chars(sixDigits.data(), end, value, 16).ptr != end)
        throw FormatError("not a colour of six hexadecimal digits: " + std::string(sixDigits));
    return Color::FromHex(value);
}
}
