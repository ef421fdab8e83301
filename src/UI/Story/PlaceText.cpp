/*
 * Turns a place card into the title, fact and flags that screens show; texts are translated first
 * and tidied afterwards.
 */
#include "UI/Story/PlaceText.h"

#include "Base/Text.h"
#include "Kit/Painted/FlagGlyph.h"
#include "Services/L.h"

namespace Tornik::UI::PlaceText
{
using Core::Meta::PlaceCard;

namespace
{
constexpr int MaxFlags = 3;
}

std::string Title(const PlaceCard& card, std::int32_t level)
{
    const std::string title = Text::Trim(L::T(card.Title));
    // A title that opens with a digit keeps its own number: at level 3, "Old Bridge" becomes "3 ·
    // Old Bridge", but "7 Hills" stays.
    const bool hasNumber = !title.empty() && title.front() >= '0' && title.front() <= '9';
    return hasNumber ? title : Format("{0} · {1}", level, title);
}

// One line of a card ends without a period.
std::string Fact(const PlaceCard& card)
{
    std::string fact = Text::Trim(L::T(card.Fact));
    if (fact.ends_with('.') && !fact.ends_with(".."))
        fact.pop_back();
    return fact;
}

void Flags(Ui::Element* host, const PlaceCard& card, float height)
{
    if (!host)
        return;
    host->Clear();
    // The host was just emptied, so its count is that of flags added; unknown countries use up no
    // place.
    for (const auto country : card.Countries)
        if (FlagGlyph::Known(country) && host->Count() < MaxFlags)
            host->Add<FlagGlyph>(country, height);
    host->SetClass("hidden", host->Count() == 0);
}
}
