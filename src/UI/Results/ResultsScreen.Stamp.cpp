#include <algorithm>
#include <array>

#include "Core/Results/RaceTime.h"
#include "Kit/Kit.h"
#include "Kit/Texts/CupText.h"
#include "Services/L.h"
#include "UI/Results/ResultsParts.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI
{
using Mode = ResultsRace::Mode;

namespace
{
std::string WordFor(std::size_t place) // from 1
{
    constexpr std::array<std::string_view, 8> places = {"BİRİNCİ!", "İKİNCİ",  "ÜÇÜNCÜ",  "DÖRDÜNCÜ",
                                                        "BEŞİNCİ",  "ALTINCI", "YEDİNCİ", "SEKİZİNCİ"};
    return place - 1 < places.size() ? L::T(places[place - 1]) : std::string();
}
}

void ResultsScreen::BuildStamp()
{
    if (_race->Kind() == Mode::Ceremony)
    {
        BuildCeremonyStamp();
        return;
    }
    const auto* const mine = _race->Mine();
    SetWord(WordFor(static_cast<std::size_t>(_race->MyRank())));
    SetPlate(PlaceText(), !mine            ? std::string()
                          : mine->Finished ? Core::Results::RaceTime::Seconds(mine->FinishTime, L::English())
                                           : L::T("bitiremedin"));
}

void ResultsScreen::BuildCeremonyStamp()
{
    const auto& series = *_race->Series();
    const auto ranked = series.Ranked();
    const auto mine = std::ranges::find(ranked, _race->LocalId(), &Core::Modes::TournamentRow::Id);
    const bool isChampion = !ranked.empty() && mine == ranked.begin();
    SetWord(isChampion             ? L::T("ŞAMPİYON")
            : mine == ranked.end() ? std::string()
                                   : WordFor(static_cast<std::size_t>(mine - ranked.begin()) + 1));
    if (ranked.empty() || isChampion)
        SetPlate(L::T("Arkadaş turnuvası"),
                 ranked.empty() ? std::string()
                                : L::F("{0} yarış · {1} puan", series.Plan.Races(), ranked.front().Points));
    else
        SetPlate(L::F("Şampiyon: {0}", ranked.front().Name), L::F("{0} puan", ranked.front().Points));
}

std::string ResultsScreen::PlaceText() const
{
    const auto& last = _race->Session().Last;
    if (const auto* const series = _race->Series(); series && series->Plan.Races() > 1)
        return L::F("Turnuva · {0}/{1} yarış", series->PlayedRaces, series->Plan.Races());
    if (_race->Kind() == Mode::LiveCup)
    {
        const auto cup = ResultsRace::CupNow();
        return ResultsParts::Join(CupText::Title(&cup), last.TrackTitle);
    }
    if (_race->Kind() == Mode::League)
        return ResultsParts::Join(L::T("Lig yarışı"), last.TrackTitle);
    return _race->Kind() == Mode::Story && !last.TrackPlace.empty() ? last.TrackPlace : last.TrackTitle;
}

void ResultsScreen::SetWord(std::string_view word)
{
    for (const char* const name : {"res-word", "res-word-low"})
        Kit::SetText(*_root, name, word);
    Kit::SetHidden(*_root, "res-word-box", word.empty());
}

void ResultsScreen::SetPlate(std::string_view where, std::string_view value)
{
    Kit::SetText(*_root, "res-sub", where);
    Kit::SetText(*_root, "res-sub-value", value);
    Kit::SetHidden(*_root, "res-sub", where.empty());
    Kit::SetHidden(*_root, "res-sub-value", value.empty());
    Kit::SetHidden(*_root, "res-sub-perf", where.empty() || value.empty());
}
}
