#include "UI/Results/ClanLine.h"

#include <algorithm>

#include "Base/Text.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"

namespace Tornik::UI
{
using Core::Net::RoomResult;

ClanLine::ClanLine(const ResultsRace& race, Ui::Element& panel)
{
    const auto& clan = race.Room().Clan;
    if (!clan)
        return;
    _clan = clan->Name;
    Ui::Element* const line = Kit::Box(panel, "rc-clan");
    AddClanFlag(*line, clan->Flag, "rc-clan__flag");
    _text = Kit::Text(*line, {}, "rc-clan__text");
    Show(race.Room().ClanPoints);
    if (const auto* const net = race.Net())
        _result = Services::Net::NetService::ResultArrived().Subscribe(
            [this, net](const RoomResult& result)
            {
                if (result.Rid == net->RaceRid())
                    Show(ResultsRace::ClanPointsIn(result));
            });
}

void ClanLine::Show(std::int32_t points)
{
    _text->SetText(points < 0 ? L::F("Puanlar {0} sandığına yazılıyor…", Genitive(_clan))
                              : L::F("Hepiniz {0} sandığına yazdınız: +{1}", Genitive(_clan), points));
}

std::string ClanLine::Genitive(std::string_view name)
{
    if (name.empty() || L::English())
        return std::string(name) + (name.empty() ? "" : "'s");
    if (name.back() >= '0' && name.back() <= '9') // the ending would be that of the number, as it is read
        return std::string(name);
    constexpr std::u32string_view vowels = U"aeıioöuüâîû";
    const std::u32string letters = Text::CodePoints(Text::ToLowerTurkish(name));
    const std::size_t last = letters.find_last_of(vowels);
    const char32_t vowel = last == std::u32string::npos ? U'a' : letters[last];
    const auto isOneOf = [vowel](std::u32string_view some) { return some.find(vowel) != some.npos; };
    const std::string_view suffix = isOneOf(U"eiî") ? "in" : isOneOf(U"ouû") ? "un" : isOneOf(U"öü") ? "ün" : "ın";
    return std::string(name) + "'" + (last + 1 == letters.size() ? "n" : "") + std::string(suffix);
}
}
