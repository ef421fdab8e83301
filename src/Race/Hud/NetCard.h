#pragma once

#include <cstdint>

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

private:
    void ShowNet(Core::Net::LinkPhase phase, std::int32_t percent);

    Ui::Element* _netLayer;
    Ui::Element* _netDot;
    Ui::Element* _netBar;
    Ui::Element* _netFill;
    Ui::Label* _netTitle;
    Ui::Label* _netSub;
    Core::Net::LinkPhase _shownPhase = Core::Net::LinkPhase::Live;
    std::int32_t _shownPct = -1;
};
}
