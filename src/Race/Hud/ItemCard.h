#pragma once

#include "Core/Lessons/LessonDirector.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Painted/ScopeGlyph.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// Over the slots: what an item or an ability does. The coach shows it when there is something new, and holding the
// item's button shows it for a while, where the race isn't against people.
class ItemCard
{
public:
    ItemCard(const RaceController& race, Ui::Element& root); // the race's document, which outlives the card

    void Press(Core::ItemKind held) { _held = held, _heldSince = Now(); }
    void Release() { _heldSince = -1; }
    void Explain(Core::ItemKind item); // for a while
    void Update();                     // every frame
    [[nodiscard]] bool IsShown() const { return _isShown; }

private:
    void UpdatePeek();
    void ShowItem(Core::ItemKind kind);
    void ShowCoach(const Core::Lessons::CoachCard& card);
    void Show(std::string_view name, std::string_view line, std::string_view role); // Turkish; the badge's class
    static double Now();                                                            // real time

    const RaceController& _race;
    Ui::Element* _card;
    Ui::Element* _badge = nullptr; // holds the icon or a glyph, in the colour of what it is for
    Ui::Element* _icon = nullptr;
    UI::ScopeGlyph* _one = nullptr;
    UI::ScopeGlyph* _all = nullptr;
    Ui::Label* _name = nullptr;
    Ui::Label* _line = nullptr;
    Ui::Label* _more = nullptr; // the guide tells more of an item
    std::string_view _role;     // class that the badge has
    bool _isShown = false;
    double _coachSince = -1; // when the coach's card came that is shown, or was last
    Core::ItemKind _held = Core::ItemKind::None;
    double _heldSince = -1; // -1: no button is held
    double _peekUntil = -1;
};
}
