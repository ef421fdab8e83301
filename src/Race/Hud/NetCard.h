#pragma once

#include <cstdint>
#include <functional>

#include "Core/Net/RaceReconnect.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Race
{
// Tells what becomes of an online race whose connection broke. Nothing is to be seen while all is well.
class NetCard
{
public:
    explicit NetCard(Ui::Element& root); // the race's document, which outlives the card

    void Update(Core::Net::LinkPhase phase, float progress); // every frame; how much is caught up, 0..1
    [[nodiscard]] Ui::Element* Choice() const;               // where there is something to press; none otherwise
    std::function<void()> OnLeave;                           // the player waits no longer

private:
    void ShowNet(Core::Net::LinkPhase phase, std::int32_t percent);

    Ui::Element* _netLayer;
    Ui::Element* _netDot;
    Ui::Element* _netBar;
    Ui::Element* _netFill;
    Ui::Label* _netTitle;
    Ui::Label* _netSub;
    Ui::Button* _leave;
    double _since = 0; // real time at which it broke
    Core::Net::LinkPhase _shownPhase = Core::Net::LinkPhase::Live;
    std::int32_t _shownPct = -1;
};
}
