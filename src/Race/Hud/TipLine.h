#pragma once

#include <string>
#include <string_view>

#include "Core/Meta/Story/DodgeTiming.h"
#include "Engine/Ui/Controls.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// Short advice in a race that teaches: over a slot's button what to do with what is in it, and under the big word how
// to get away from what has just struck, or whether a press came too early.
class TipLine
{
public:
    TipLine(const RaceController& race, Ui::Element& root); // the race's document, which outlives the lines

    void Update(const Core::RunnerState& state, bool isBusy); // every frame; busy: others need the place
    void PraiseAbility(Core::ItemKind kind, std::int32_t victim);
    void NoticeHit(Core::ItemKind from); // a newcomer is told how to escape the next one
    void TellEscape(Core::ItemKind from);
    void TellUse(Core::ItemKind of);
    void Tell(Core::Meta::DodgeTiming::Hint hint);

private:
    struct Tip
    {
        std::string_view Text; // Turkish
        const Ui::Element* Over = nullptr;
        bool IsPraise = false;
    };
    void TellBelow(std::string_view text); // Turkish; under the big word
    [[nodiscard]] Tip Choose(const Core::RunnerState& state) const;

    const RaceController& _race;
    Ui::Label* _tip;
    Ui::Label* _escape;
    const Ui::Element* _power;
    const Ui::Element* _attack;
    std::string_view _shown;
    Tip _told;             // by who called for it
    double _toldUntil = 0; // game time, like the next
    double _escapeUntil = 0;
};
}
