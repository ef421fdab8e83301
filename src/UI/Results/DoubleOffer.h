#pragma once

#include <functional>

#include "Engine/Ui/Controls.h"
#include "Services/Ads/IAdsService.h"
#include "UI/Ads/TestAdOverlay.h"
#include "UI/Results/ResultsRace.h"

namespace Tornik::UI
{
// The offer to double what the place in a league race paid, for an ad. It stands beside the coins until it is taken or
// can't be any more.
class DoubleOffer
{
public:
    explicit DoubleOffer(const ResultsRace& race);

    [[nodiscard]] std::int32_t Coins() const { return _coins; } // 0: there is none
    void AddTo(Ui::Element& coinPart, std::function<bool()> isLive);
    void Reveal(); // once the coins are counted

    std::function<void(std::int32_t coins)> OnPaid;

private:
    void Watch();
    void Answer(const Services::AdReward& reward);

    const ResultsRace& _race;
    std::int32_t _coins = 0;
    std::int32_t _left = 0; // such ads today
    Ref<Ui::Button> _button;
    Ui::Label* _note = nullptr; // on the button
    std::shared_ptr<TestAdOverlay> _testAd;
};
}
