/*
 * Fills one menu sheet with a level's place card and opens it. Open looks up the card before it
 * touches an element, so a false return leaves the sheet as it was. It then writes the texts,
 * hides the parts for which the card has nothing, and shows the sheet last, when its content is
 * complete.
 */
#include "UI/Story/PlaceSheet.h"

#include "Core/Meta/Story/PlaceInfo.h"
#include "Kit/Kit.h"
#include "Kit/WorldArt.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "UI/Story/PlaceText.h"

namespace Tornik::UI
{
namespace
{
constexpr float FlagHeight = 56; // panel units
}

PlaceSheet::PlaceSheet(MenuContext& context) : MenuSheet(context, "place-sheet")
{
    BindBack("place-close");
    if (auto* const around = Find("place-dim"))
        around->On(Ui::EventKind::Click, [this](Ui::UiEvent&) { Back(); });
}

bool PlaceSheet::Open(std::int32_t world, std::int32_t level)
{
    const auto* const card = Core::Meta::PlaceInfo::TryGet(world, level);
    if (!SheetElement() || !card)
        return false;
    const std::string fact = PlaceText::Fact(*card);
    WorldArt::ShowLevel(Find("place-art"), {world, level});
    SetText("place-ribbon", PlaceText::Title(*card, level));
    PlaceText::Flags(Find("place-flags"), *card, FlagHeight);
    SetText("place-name", card->Place);
    SetText("place-region", L::T(card->Region));
    SetHidden("place-region", card->Region.empty());
    SetText("place-fact", fact);
    SetHidden("place-fact", fact.empty());
    ShowChapter("place-history-box", "place-history", card->History);
    ShowChapter("place-geo-box", "place-geo", card->Geography);
    ShowLandmarks(*card);
    // The same scroll view serves one place after another, so the text has to be put back to its
    // top.
    if (auto* const body = Find<Ui::ScrollView>("place-body"))
        body->SetOffset({});
    Show();
    // World and level share one number: level 7 of world 2 is logged as 207.
    Services::Analytics::Log("place_info", {{"level", world * 100 + level}});
    return true;
}

void PlaceSheet::ShowChapter(std::string_view box, std::string_view label, std::string_view text) const
{
    SetText(label, L::T(text));
    // The box is hidden rather than the label, so that whatever else stands in it goes too.
    SetHidden(box, text.empty());
}

void PlaceSheet::ShowLandmarks(const Core::Meta::PlaceCard& card) const
{
    SetHidden("place-marks-box", card.Landmarks.empty());
    auto* const marks = Find("place-marks");
    if (!marks)
        return;
    marks->Clear();
    for (const auto& landmark : card.Landmarks)
    {
        if (landmark.Name.empty())
            continue;
        // A landmark without a name gets no mark, even if it has a note.
        auto* const mark = Kit::Box(*marks, "place__mark", true);
        mark->AddClass(Kit::FocusTarget); // so that a gamepad scrolls through them
        Kit::Box(*mark, "place__mark-dot");
        auto* const text = Kit::Box(*mark, "place__mark-text");
        Kit::Text(*text, L::T(landmark.Name), "place__mark-name", true);
        if (!landmark.Note.empty())
            Kit::Text(*text, L::T(landmark.Note), "place__mark-note");
    }
}
}
