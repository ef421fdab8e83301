#pragma once

#include <cstdint>
#include <string>

#include "Engine/Ui/Controls.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// Tells what an item demonstration shows, who is who in it and how the player's try went, and leads to its other forms
// and back.
class DemoCard
{
public:
    DemoCard(RaceController& race, Ui::Element& root); // the race's document, which outlives the card

    void Update(); // every frame
    // The buttons, for who has no finger: always while one only watches, else from a press of pause to the next.
    [[nodiscard]] Ui::Element* Choice() const { return _isChoosing ? _row : nullptr; }

private:
    void TellMoments() const;
    void HideWhatIsNotUsed(Ui::Element& root) const;
    void BuildCard(Ui::Element& layer);
    void BuildButtons(Ui::Element& layer);
    [[nodiscard]] std::string Name() const;
    [[nodiscard]] std::string Line() const;
    void PlaceMark(Ui::Element& mark, std::int32_t entrant) const;
    void UpdateVerdict();
    void UpdateFlash();

    RaceController& _race;
    Ui::Element* _card = nullptr; // none in a race
    Ui::Label* _kicker = nullptr;
    Ui::Element* _fill = nullptr;
    Ui::Element* _row = nullptr;
    Ui::Element* _you = nullptr; // marks over the runners
    Ui::Element* _foe = nullptr;
    Ui::Label* _verdict = nullptr;
    std::int32_t _used = -1; // items and abilities, by whoever shows the item
    bool _isTold = false;    // the verdict that is on the screen
    bool _wasNow = false;    // the coach was about to press
    double _nowUntil = -1;   // real time
    bool _isChoosing = false;
};
}
