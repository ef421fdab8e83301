#include "Kit/Texts/GoalText.h"

#include <algorithm>
#include <array>

#include "Services/L.h"

namespace Tornik::UI::GoalText
{
std::string Describe(const Core::Meta::GoalDef& goal)
{
    // By kind.
    constexpr std::array<std::string_view, 9> Formats = {"{0} lig yarışı",           "Ligde {0} kez ilk ikiye gir",
                                                         "Ligde {0}★ topla",         "Haftalık Kupa'da {0} deneme",
                                                         "Arkadaşınla {0} yarış",    "{0} birincilik",
                                                         "Macerada {0} yeni yıldız", "{0} mükemmel iniş",
                                                         "{0} kez yetenek kullan"};
    return L::F(Formats[std::min(static_cast<std::size_t>(goal.Kind), Formats.size() - 1)], goal.Target);
}
}
