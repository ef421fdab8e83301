#include "Core/Social/KeyboardLayout.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Social/NickRules.h"

namespace Tornik::Core::Social::KeyboardLayout
{
std::string NameChars()
{
    std::string chars;
    for (const std::string_view row : NameRows)
        chars += row;
    return chars += DigitRow;
}

bool CanType(std::string_view nick)
{
    const std::u32string keys = Text::CodePoints(NameChars());
    const auto hasKey = [&](char32_t c)
    {
        return c == U' ' ||
               std::ranges::any_of(keys, [c](char32_t key) { return key == c || NickRules::ToLowerTr(key) == c; });
    };
    return !nick.empty() && std::ranges::all_of(Text::CodePoints(nick), hasKey);
}
}
