#include "UI/Characters/RoomText.h"

#include <array>
#include <string_view>

#include "Base/Text.h"
#include "Services/L.h"

namespace Tornik::UI::RoomText
{
namespace
{
// Turkish: the ending takes after the last vowel, with an n between two vowels.
std::string Genitive(const std::string& name)
{
    struct Harmony
    {
        std::string_view Vowel;
        std::string_view Ending;
    };
    constexpr std::array<Harmony, 8> Vowels = {
        {{"a", "ı"}, {"ı", "ı"}, {"e", "i"}, {"i", "i"}, {"o", "u"}, {"u", "u"}, {"ö", "ü"}, {"ü", "ü"}}};
    const std::string lower = Text::ToLowerTurkish(name);
    std::size_t last = 0; // where the last vowel ends
    std::string_view ending = "ı";
    for (const auto& [vowel, its] : Vowels)
        if (const std::size_t at = lower.rfind(vowel); at != std::string::npos && at + vowel.size() > last)
        {
            last = at + vowel.size();
            ending = its;
        }
    return name + "'" + (last == lower.size() && last > 0 ? "n" : "") + std::string(ending) + "n";
}
}

std::string Of(const std::string& name)
{
    return L::English() ? name + "'s" : Genitive(name);
}

std::string LookOf(const std::string& name)
{
    return L::Upper(Of(name) + (L::English() ? " look" : " görünümü"));
}
}
