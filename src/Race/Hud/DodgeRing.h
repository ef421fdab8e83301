#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <string_view>
#include <vector>

#include "Core/Meta/Story/DodgeTiming.h"
#include "Engine/Ui/Controls.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// When to duck under what flies at the player: a ring closes around the runner and turns green at the moment. Then it
// shows how that went. Smaller rings tell whom the player's own threatens.
class DodgeRing
{
public:
    DodgeRing(const RaceController& race, Ui::Element& root); // the race's document, which outlives the ring

    // Every frame. Hinted: somebody else says what to press. What lies above `top`, in panel units, is taken.
    void Update(bool isHinted, float top);
    void Forget(); // what was done in the player's seat so far

    [[nodiscard]] bool IsGreen() const { return _isGreen; }

    std::function<void(bool isPerfect)> OnDodged;
    std::function<void(Core::Meta::DodgeTiming::Hint)> OnMistimed; // a press that came too early or too late

private:
    static constexpr std::int32_t NotWatching = std::numeric_limits<std::int32_t>::max();

    void Close(const Core::RunnerState& state, float top);
    void ShowResult(const Core::RunnerState& state);
    void EndResult();
    void Hide();
    void ShowHint(bool isShown);
    void MarkRivals() const;
    void TellDodge(const Core::RunnerState& state);
    void WatchLateDuck(const Core::RunnerState& state);

    const RaceController& _race;
    std::vector<Ui::Element*> _rings; // by entrant
    Ui::Element* _own = nullptr;
    Ui::Element* _duck = nullptr; // the button for it; none where there are no buttons
    float _metres = 0;            // across the player's own ring
    Ui::Label* _threat = nullptr; // what comes
    Ui::Label* _hint = nullptr;   // what to do, as long as the player has never done it
    Core::ItemKind _named = Core::ItemKind::None;
    bool _wasOn = false;
    bool _isGreen = false;
    std::string_view _result; // class that says how it went
    double _resultUntil = -1; // real time; -1: none is shown

    std::int32_t _dodges = -1; // seen so far; -1 before the first frame
    std::int32_t _lateThreat = -1;
    std::int32_t _lateDuck = NotWatching; // the last duck before a threat that wasn't dodged
};
}
