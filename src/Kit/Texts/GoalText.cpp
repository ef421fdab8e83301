#include "Kit/Texts/GoalText.h"

#include "Services/L.h"

namespace Tornik::UI::GoalText
{
namespace
{
std::string_view FormatOf(Core::Meta::GoalKind kind)
{
    using enum Core::Meta::GoalKind;
    switch (kind)
    {
    case LeagueRaces:
        return "{0} lig yarışı";
    case LeagueTopTwo:
        return "Ligde {0} kez ilk ikiye gir";
    case LeagueStars:
        return "Ligde {0}★ topla";
    case CupAttempts:
        return "Haftalık Kupa'da {0} deneme";
    case FriendlyRaces:
        return "Arkadaşınla {0} yarış";
    case Wins:
        return "{0} birincilik";
    case StoryStars:
        return "Macerada {0} yeni yıldız";
    case PerfectLandings:
        return "{0} mükemmel iniş";
    case UseAbilities:
        break;
    }
    return "{0} kez yetenek kullan"; // also for a kind that a later version of the game has saved
}
}

std::string Describe(const Core::Meta::GoalDef& goal)
{
    return L::F(FormatOf(goal.Kind), goal.Target);
}
}
